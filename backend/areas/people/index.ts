import type { Area } from '../../area'
import { customerHandlers } from './customers'

export const people: Area = {
  handlers: [customerHandlers],
}
