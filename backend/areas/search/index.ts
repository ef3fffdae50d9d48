/*
 * Offers the imported global search handlers as an area without records.
 */
import type { Area } from '../../area'
import { globalSearchHandlers } from './globalSearch'

export const search: Area = {
  handlers: [globalSearchHandlers],
}
