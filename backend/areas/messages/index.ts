import type { Area } from '../../area'
import { messageHandlers } from './messages'
import { createMessageData, seedMessages, type MessageData } from './seed'

declare module '../../store' {
  interface Records {
    messages: MessageData
  }
}

export const messages: Area = {
  records: () => ({ messages: createMessageData() }),
  seed: seedMessages,
  handlers: [messageHandlers],
}
