import type { Area } from '../../area'
import { dashboardHandlers } from './dashboard'

export const home: Area = {
  handlers: [dashboardHandlers],
}
