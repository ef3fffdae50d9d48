import type { Area } from '../../area'
import { billListHandlers } from './billLists'
import { flowListHandlers } from './flowLists'

export const bills: Area = {
  handlers: [billListHandlers, flowListHandlers],
}
