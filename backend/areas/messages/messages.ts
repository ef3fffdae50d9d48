/*
 * Keeps the messages that employees are sent, and answers the requests to list, count, read and
 * delete them. Other areas write through `notify` and take back through `retract`; the handlers
 * pick messages with `select` or `byIds` and then hand them to `markRead` or `remove`. All rows
 * lie in one array in the store, so both ways of picking compare the employee's id to keep people
 * to their own messages. Push settings are kept apart, one entry per employee.
 */
import {
  addPushMessageConfig,
  batchDeletePushMessages,
  batchReadPushMessages,
  countPushMessages,
  deleteAllPushMessages,
  editPushMessageConfig,
  getMessageFigures,
  getNotReadStat,
  getPushMessageConfig,
  listPushMessages,
  readAllPushMessages,
  readPushMessage,
  viewReleaseNotice,
  type MessageFilter,
  type PushMessage,
} from '@/areas/messages/api'
import { MessageType } from '@/areas/messages/codes'
import { addMonths } from '../../clock'
import { answer, fail } from '../../context'
import { is, isWithinDays, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { consultFigures } from './consult'

/**
 * One row belongs to one employee, so reading or deleting it leaves the copies of the others as
 * they are.
 */
export interface KeptMessage extends PushMessage {
  empId: string
}

/**
 * `type` is the name of a kind; `notify` stores the number that `MessageType` has for it.
 */
export interface Notice {
  type: keyof typeof MessageType
  subType?: number
  title: string
  content: string
  /** What the message is about. */
  about?: { id: string; type?: number; bizScene?: number; auditInstanceId?: string; title?: string }
}

/** Tells employees what happened. */
export function notify(store: Store, empIds: string[], { type, subType = 0, title, content, about }: Notice): void {
  // An empty list of employees writes nothing. `about` is stored as JSON text, '{}' where there is
  // none, so that `retract` can parse any row written here.
  for (const empId of empIds) {
    store.messages.all.push({
      id: store.newId(),
      empId,
      type: MessageType[type],
      subType,
      title,
      content,
      createTime: store.now(),
      isRead: 0,
      extraParam: JSON.stringify(about ?? {}),
    })
  }
}

const MONTHS_SHOWN = 6

/**
 * Everything that works on a query goes through here, so reading all or deleting all touches just
 * what the filter would list. With an empty filter that is all of the employee's messages from the
 * last months.
 */
function select(
  store: Store,
  empId: string,
  { type, fuzzyKeyword = '', createTimeBegin, createTimeEnd, isRead }: MessageFilter,
): KeptMessage[] {
  // Older messages stay stored but no longer turn up in lists, counts or figures.
  const oldest = addMonths(store.now(), -MONTHS_SHOWN)
  const found = store.messages.all.filter(
    message =>
      message.empId === empId &&
      message.createTime >= oldest &&
      is(type, message.type) &&
      is(isRead, message.isRead) &&
      `${message.title}${message.content}`.includes(fuzzyKeyword) &&
      isWithinDays(message.createTime, createTimeBegin, createTimeEnd),
  )
  return newestFirst(found)
}

/**
 * Ids that are unknown or belong to somebody else are passed over without an error.
 */
const byIds = (messages: KeptMessage[], empId: string, ids: string[]) =>
  messages.filter(message => message.empId === empId && ids.includes(message.id))

/**
 * Changes the stored rows themselves, which works because `select` and `byIds` hand out the rows
 * and not copies. Marking a read message again changes nothing.
 */
function markRead(messages: KeptMessage[]): void {
  for (const message of messages) message.isRead = 1
}

/**
 * Puts a new array in place of the old one, so `store.messages.all` has to be read afresh
 * afterwards. Rows are compared by identity: pass the stored objects, not copies.
 */
function remove(store: Store, messages: KeptMessage[]): void {
  store.messages.all = store.messages.all.filter(message => !messages.includes(message))
}

/** Takes back what was told of a record that its readers can no longer open. */
export function retract(store: Store, subType: number, id: string): void {
  // A message about nothing has no id in its '{}' and so never matches.
  const isAboutIt = ({ extraParam }: KeptMessage) => (JSON.parse(extraParam) as Notice['about'])?.id === id
  // Goes over the rows of all employees, unlike the handlers, which stay with one. The `subType`
  // is compared first, so an equal id under another kind does not count.
  remove(
    store,
    store.messages.all.filter(message => message.subType === subType && isAboutIt(message)),
  )
}

export const messageHandlers = [
  answer(listPushMessages, (query, { store, me }) => page(select(store, me.employee.empId, query), query)),
  answer(countPushMessages, (query, { store, me }) => ({
    total: select(store, me.employee.empId, query).length,
  })),
  answer(getNotReadStat, (_query, { store, me }) => select(store, me.employee.empId, { isRead: 0 }).length),

  /** The unread count and the latest line of each kind. */
  answer(getMessageFigures, (_query, { store, me }) => {
    // Selected once for all kinds and newest first, which is why `ofType[0]` below is the latest
    // of its kind.
    const mine = select(store, me.employee.empId, {})
    const figures = Object.entries(MessageType).flatMap(([name, type]) => {
      const ofType = mine.filter(message => message.type === type)
      // Each kind gives two entries: `systemBulletin` holds its unread count and
      // `systemBulletinContent` the title of its latest message, or '' without one.
      return [
        [name, ofType.filter(message => !message.isRead).length],
        [`${name}Content`, ofType[0]?.title ?? ''],
      ]
    })
    // The consultation figures are spread last and would win over a kind of the same name.
    return {
      ...(Object.fromEntries(figures) as object),
      ...consultFigures(store, me.employee.empId),
    }
  }),

  /** Also asked from a tapped notification, before there is a session. */
  answer(readPushMessage, ({ id }, { store, visitor }) => {
    // Without a session nothing is marked, and the request still succeeds.
    if (visitor) markRead(byIds(store.messages.all, visitor.employee.empId, [id]))
  }),
  answer(batchReadPushMessages, (ids, { store, me }) => markRead(byIds(store.messages.all, me.employee.empId, ids))),
  answer(batchDeletePushMessages, (ids, { store, me }) =>
    remove(store, byIds(store.messages.all, me.employee.empId, ids)),
  ),
  answer(readAllPushMessages, (query, { store, me }) => markRead(select(store, me.employee.empId, query))),
  answer(deleteAllPushMessages, (query, { store, me }) => remove(store, select(store, me.employee.empId, query))),

  answer(viewReleaseNotice, ({ id }, { store }) => store.messages.notices.get(id) ?? fail('该消息不存在', 404)),

  answer(getPushMessageConfig, (_query, { store, me }) => store.messages.configs.get(me.employee.empId)),
  answer(
    addPushMessageConfig,
    ({ isOn, typeList }, { store, me }) =>
      void store.messages.configs.set(me.employee.empId, { id: store.newId(), isOn, typeList }),
  ),
  answer(
    editPushMessageConfig,
    ({ id, isOn, typeList }, { store, me }) =>
      void store.messages.configs.set(me.employee.empId, { id, isOn, typeList }),
  ),
]
