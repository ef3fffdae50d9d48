import type { Handlers } from '../context'
import { configurationHandlers } from './configuration'
import { dictionaryHandlers } from './dictionaries'
import { fileHandlers } from './files'
import { lookupHandlers } from './lookups'
import { messageHandlers } from '../areas/messages/messages'
import { regionHandlers } from './regions'

/** What every area of the app asks for. */
export const commonHandlers: Handlers = {
  ...configurationHandlers,
  ...dictionaryHandlers,
  ...fileHandlers,
  ...lookupHandlers,
  ...messageHandlers,
  ...regionHandlers,
}
