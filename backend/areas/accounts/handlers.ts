/*
 * Gathers the handler groups of the accounts area, from sign-in to console, into one exported
 * value; the work itself stays in the groups' own modules.
 */
import type { Handlers } from '../../context'
import { consoleHandlers } from './console'
import { employeeHandlers } from './employees'
import { enterpriseHandlers } from './enterprises'
import { profileHandlers } from './profile'
import { signInHandlers } from './signIn'
import { smsCodeHandlers } from './smsCodes'

export const accountHandlers: Handlers = {
  ...signInHandlers,
  ...smsCodeHandlers,
  ...profileHandlers,
  ...employeeHandlers,
  ...enterpriseHandlers,
  ...consoleHandlers,
}
