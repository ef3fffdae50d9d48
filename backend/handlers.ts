import { accountHandlers } from './areas/accounts/handlers'
import { businessHandlers } from './areas/business/handlers'
import { commonHandlers } from './areas/common/handlers'
import { dashboardHandlers } from './areas/dashboard/handlers'
import { houseHandlers } from './areas/houses/handlers'
import type { Handlers, SocketHandlers } from './context'

/** Every path that the back end answers, from the tables of its areas. */
export const handlers: Handlers = {
  ...accountHandlers,
  ...commonHandlers,
  ...houseHandlers,
  ...businessHandlers,
  ...dashboardHandlers,
}

/** The connections that it keeps open, from the same areas. */
export const sockets: SocketHandlers = {}
