import { accountHandlers } from './areas/accounts/handlers'
import { businessHandlers } from './areas/business/handlers'
import { commonHandlers } from './core/handlers'
import { dashboardHandlers } from './areas/home/handlers'
import { houseHandlers } from './areas/houses/handlers'
import type { Handlers, SocketHandlers } from './context'

export const areas: Handlers[] = [accountHandlers, commonHandlers, houseHandlers, businessHandlers, dashboardHandlers]

/** Every path that the back end answers. */
export const handlers: Handlers = Object.fromEntries(areas.flatMap(area => Object.entries(area)))

/** The connections that it keeps open, from the same areas. */
export const sockets: SocketHandlers = {}
