import type { Area } from '../../area'
import { guardHandlers } from './guards'

export const tenantContracts: Area = {
  handlers: [guardHandlers],
}
