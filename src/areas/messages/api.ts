import { change, get, post, type ById, type Page, type PageQuery } from '@/core/endpoint'

export interface PushMessage {
  id: string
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

export interface MessageFilter {
  type?: number | string | null
  fuzzyKeyword?: string
  createTimeBegin?: string | number
  createTimeEnd?: string | number
  isRead?: number | null
}

export const listPushMessages = post<MessageFilter & PageQuery, Page<PushMessage>>('/app2b/push_message/list')
export const countPushMessages = post<MessageFilter, { total: number }>('/app2b/push_message/status_stat')
export const readAllPushMessages = change<MessageFilter>('/app2b/push_message/one_key_read', { repeatable: true })
export const deleteAllPushMessages = change<MessageFilter>('/app2b/push_message/one_key_delete')

export interface PushMessageConfig {
  id?: string
  isOn: 0 | 1
  /** The kinds of messages that the user wants to hear of. */
  typeList: (string | number)[]
}

export const getPushMessageConfig = post<void, PushMessageConfig | undefined>('/app2b/push_message_config/get_config')
export const addPushMessageConfig = change<PushMessageConfig>('/app2b/push_message_config/add')
export const editPushMessageConfig = change<PushMessageConfig>('/app2b/push_message_config/edit', { repeatable: true })

export const readPushMessage = get<ById>('/app2b/isc/push_message/read?id', { repeatable: true, change: true })
export const batchReadPushMessages = change<string[]>('/app2b/push_message/batch_read', { repeatable: true })
export const batchDeletePushMessages = change<string[]>('/app2b/push_message/batch_delete', { silent: true })

/** One conversation of the message centre. */
export interface ProjectMessage {
  id: string
  [name: string]: unknown
}

export const listProjectMessages = post<PageQuery & { keyword: string }, Page<ProjectMessage>>(
  '/app2b/project/msg/list',
)

/** How many messages are unread. */
export const getNotReadStat = get<void, number>('/app2b/push_message/not_read_stat', { fresh: true })

/** By kind of message the unread count ("bill") and the latest line ("billContent"). */
export const getMessageFigures = get<void, Record<string, number | string>>('/app2b/push_message/status_stat_list', {
  fresh: true,
})
