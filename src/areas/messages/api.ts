import { apiChange, apiGet, apiPost, type Page, type PageQuery } from '@/core/request'

export interface PushMessageConfig {
  id?: string
  isOn: 0 | 1
  /** The kinds of messages that the user wants to hear of. */
  typeList: (string | number)[]
}

export const addPushMessageConfig = (config: PushMessageConfig) => apiChange('/app2b/push_message_config/add', config)
export const editPushMessageConfig = (config: PushMessageConfig) => apiChange('/app2b/push_message_config/edit', config)

export const readPushMessage = (id: string) =>
  apiGet(`/app2b/isc/push_message/read?id=${encodeURIComponent(id)}`, undefined, { change: true })
export const batchReadPushMessages = (ids: string[]) => apiChange('/app2b/push_message/batch_read', ids)
export const batchDeletePushMessages = (ids: string[]) =>
  apiChange('/app2b/push_message/batch_delete', ids, { silent: true })

/** One conversation of the message centre. */
export interface ProjectMessage {
  id: string
  [name: string]: unknown
}

export const listProjectMessages = (query: PageQuery & { keyword: string }) =>
  apiPost<Page<ProjectMessage>>('/app2b/project/msg/list', query)

/** How many messages are unread. */
export const getNotReadStat = () => apiGet<number>('/app2b/push_message/not_read_stat', undefined, { fresh: true })

/** By kind of message the unread count ("bill") and the latest line ("billContent"). */
export const getMessageFigures = () =>
  apiGet<Record<string, number | string>>('/app2b/push_message/status_stat_list', undefined, { fresh: true })
