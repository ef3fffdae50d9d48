/*
 * Registers the messages area: its records in the store, its seed data and the handlers for pushed
 * messages and consultations, along with a stand-by page for the official account.
 */
import type { Area } from '../../area'
import { sitePage } from '../outside/pages'
import { consultHandlers } from './consult'
import { messageHandlers } from './messages'
import { createMessageData, seedMessages, type MessageData } from './seed'

declare module '../../store' {
  interface Records {
    messages: MessageData
  }
}

export const messages: Area = {
  // A function, so that each call builds fresh tables; seeding waits for the houses, since the
  // sample chats look up a room.
  records: () => ({ messages: createMessageData() }),
  seed: seedMessages,
  seedAfter: ['houses'],
  handlers: [messageHandlers, consultHandlers],
}

sitePage('/pages/focuson/toBfocusOnGZH', () => ({
  title: '关注公众号',
  paragraphs: ['关注并绑定公众号后，消息会通过微信推送给您。'],
  closed: '本地后台没有连接公众号',
}))
