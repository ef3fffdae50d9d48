/*
 * Registers the fee handlers; the area brings no tables or seed.
 */
import type { Area } from '../../area'
import { feeHandlers } from './handlers'

export const fees: Area = {
  handlers: [feeHandlers],
}
