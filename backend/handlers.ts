import { accountHandlers } from './areas/accounts/handlers'
import type { Handlers } from './context'

/** Every path that the back end answers, from the tables of its areas. */
export const handlers: Handlers = {
  ...accountHandlers,
}
