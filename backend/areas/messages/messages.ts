import type { Handlers } from '../../context'
import { isWithinDays, page } from '../../queries'
import type { Store } from '../../store'

/** The message centre's kinds, in the order of its figures. */
export const messageTypes = {
  wallet: 1,
  bill: 2,
  contract: 3,
  house: 4,
  clue: 5,
  workorder: 6,
  workflow: 7,
  smartDevice: 8,
  systemBulletin: 9,
  at: 11,
} as const

export interface PushMessage {
  id: string
  empId: string
  type: number
  /** Selects the screen that the message opens. */
  subType: number
  title: string
  content: string
  createTime: number
  isRead: 0 | 1
  /** JSON text of what that screen needs: `id`, `type`, `bizScene` … */
  extraParam: string
}

export interface Notice {
  type: keyof typeof messageTypes
  subType?: number
  title: string
  content: string
  /** What the message is about. */
  about?: { id: string; type?: number; bizScene?: number; auditInstanceId?: string }
}

/** Tells employees what happened; the newest message comes first. */
export function notify(store: Store, empIds: string[], { type, subType = 0, title, content, about }: Notice): void {
  for (const empId of empIds) {
    store.messages.all.unshift({
      id: store.newId(),
      empId,
      type: messageTypes[type],
      subType,
      title,
      content,
      createTime: store.now(),
      isRead: 0,
      extraParam: JSON.stringify(about ?? {}),
    })
  }
}

interface Filter {
  type?: number | string | null
  fuzzyKeyword?: string
  createTimeBegin?: string | number
  createTimeEnd?: string | number
  isRead?: number | null
}

function select(
  messages: PushMessage[],
  empId: string,
  { type, fuzzyKeyword = '', createTimeBegin, createTimeEnd, isRead }: Filter,
): PushMessage[] {
  return messages.filter(
    message =>
      message.empId === empId &&
      (!type || message.type === Number(type)) &&
      (isRead === undefined || isRead === null || message.isRead === isRead) &&
      `${message.title}${message.content}`.includes(fuzzyKeyword) &&
      isWithinDays(message.createTime, createTimeBegin, createTimeEnd),
  )
}

const byIds = (messages: PushMessage[], empId: string, ids: string[]) =>
  messages.filter(message => message.empId === empId && ids.includes(message.id))

function markRead(messages: PushMessage[]): void {
  for (const message of messages) message.isRead = 1
}

function remove(store: Store, messages: PushMessage[]): void {
  store.messages.all = store.messages.all.filter(message => !messages.includes(message))
}

interface MessageConfig {
  id?: string
  isOn: number
  typeList: unknown[]
}

export const messageHandlers: Handlers = {
  '/app2b/push_message/list': (query: Filter & { current: number; size: number }, { store, me }) =>
    page(select(store.messages.all, me.employee.empId, query), query),
  '/app2b/push_message/status_stat': (query: Filter, { store, me }) => ({
    total: select(store.messages.all, me.employee.empId, query).length,
  }),
  '/app2b/push_message/not_read_stat': (_query: object, { store, me }) =>
    select(store.messages.all, me.employee.empId, { isRead: 0 }).length,

  /** The unread count and the latest line of each kind. */
  '/app2b/push_message/status_stat_list': (_query: object, { store, me }) => {
    const mine = select(store.messages.all, me.employee.empId, {})
    const figures = Object.entries(messageTypes).flatMap(([name, type]) => {
      const ofType = mine.filter(message => message.type === type)
      return [
        [name, ofType.filter(message => !message.isRead).length],
        [`${name}Content`, ofType[0]?.title ?? ''],
      ]
    })
    return {
      ...(Object.fromEntries(figures) as object),
      tamsinRentConsultUnreadQuantity: 0,
      tamsinRentConsultContent: '',
    }
  },

  /** Also asked from a tapped notification, before there is a session. */
  '/app2b/isc/push_message/read': ({ id }: { id: string }, { store, visitor }) => {
    if (visitor) markRead(byIds(store.messages.all, visitor.employee.empId, [id]))
  },
  '/app2b/push_message/batch_read': (ids: string[], { store, me }) =>
    markRead(byIds(store.messages.all, me.employee.empId, ids)),
  '/app2b/push_message/batch_delete': (ids: string[], { store, me }) =>
    remove(store, byIds(store.messages.all, me.employee.empId, ids)),
  '/app2b/push_message/one_key_read': (query: Filter, { store, me }) =>
    markRead(select(store.messages.all, me.employee.empId, query)),
  '/app2b/push_message/one_key_delete': (query: Filter, { store, me }) =>
    remove(store, select(store.messages.all, me.employee.empId, query)),

  '/app2b/push_message_config/get_config': (_query: object, { store, me }) =>
    store.messages.configs.get(me.employee.empId),
  '/app2b/push_message_config/add': ({ isOn, typeList }: MessageConfig, { store, me }) =>
    void store.messages.configs.set(me.employee.empId, { id: store.newId(), isOn, typeList }),
  '/app2b/push_message_config/edit': ({ id, isOn, typeList }: MessageConfig, { store, me }) =>
    void store.messages.configs.set(me.employee.empId, { id, isOn, typeList }),
}
