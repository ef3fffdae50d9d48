/*
 * Joins the parts of the office area into one object for the backend: its tables, sample data,
 * timed work, request handlers and sockets. The declared record types and the `records` function
 * describe the same set of tables and have to change together.
 */
import type { WebSocket } from 'ws'
import type { Area } from '../../area'
import { Table } from '../../table'
import { assistantHandlers, assistantSockets } from './assistant'
import { bulletinHandlers, releaseDueBulletins, type KeptBulletin } from './bulletins'
import { feedbackHandlers, type KeptFeedback } from './feedback'
import { knowledgeHandlers, type KeptArticle, type KeptLabel } from './knowledge'
import { seedOffice } from './seed'
import { remindOfTodos, todoHandlers, type KeptTodo } from './todos'

/**
 * Declaration merging adds these fields to the store's own type, so other modules can use them
 * without importing this one.
 */
declare module '../../store' {
  interface Records {
    todos: Table<KeptTodo, 'employee'>
    bulletins: Table<KeptBulletin, 'tenant'>
    feedbacks: Table<KeptFeedback, 'employee'>
    knowledge: { labels: Table<KeptLabel, 'tenant'>; articles: Table<KeptArticle, 'tenant'> }
    /** The open chats with the assistant, by their session id. */
    assistantChats: Map<string, WebSocket>
  }
}

/**
 * The property name under which a function is passed to a table is the name used in lookups such
 * as `by('tenant', id)`.
 */
const tenant = ({ tenantId }: { tenantId: string }) => tenantId
const employee = ({ empId }: { empId: string }) => empId

/**
 * Seeding waits for the messages area because it releases a bulletin, which sends messages to
 * staff.
 */
export const office: Area = {
  records: () => ({
    todos: new Table<KeptTodo, 'employee'>({ employee }),
    bulletins: new Table<KeptBulletin, 'tenant'>({ tenant }),
    feedbacks: new Table<KeptFeedback, 'employee'>({ employee }),
    knowledge: {
      labels: new Table<KeptLabel, 'tenant'>({ tenant }),
      articles: new Table<KeptArticle, 'tenant'>({ tenant }),
    },
    assistantChats: new Map(),
  }),
  seed: seedOffice,
  seedAfter: ['messages'],
  // Both steps may run again without sending anything twice: a to-do remembers the reminder it
  // had, and a released bulletin is no longer waiting.
  catchUp(store) {
    remindOfTodos(store)
    releaseDueBulletins(store)
  },
  handlers: [assistantHandlers, bulletinHandlers, feedbackHandlers, knowledgeHandlers, todoHandlers],
  sockets: assistantSockets,
}
