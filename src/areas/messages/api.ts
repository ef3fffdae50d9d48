import type { FileRecord } from '@/core/api/files'
import {
  change,
  get,
  post,
  type ById,
  type Day,
  type Page,
  type PageQuery,
  type Stamp,
  type Sent,
} from '@/core/endpoint'

export interface PushMessage {
  id: string
  type: number
  /** Selects the screen that the message opens. */
  subType: number
  title: string
  content: string
  createTime: Stamp
  isRead: 0 | 1
  /** JSON text of what that screen needs: `id`, `type`, `bizScene` … */
  extraParam: string
}

export interface MessageFilter {
  type?: number | string | null
  fuzzyKeyword?: string
  createTimeBegin?: Day
  createTimeEnd?: Stamp | ''
  isRead?: number | null
}

export const listPushMessages = post<MessageFilter & PageQuery, Page<PushMessage>>('/app2b/push_message/list', {
  fresh: true,
})

// These take the query of the list and look at all that matches it.
const always = { current: 1, size: 10 }
export const countPushMessages = post<MessageFilter, { total: number }>('/app2b/push_message/status_stat', {
  always,
  fresh: true,
})
export const readAllPushMessages = change<MessageFilter>('/app2b/push_message/one_key_read', {
  always,
  repeatable: true,
})
export const deleteAllPushMessages = change<MessageFilter>('/app2b/push_message/one_key_delete', { always })

export interface PushMessageConfig {
  id?: string
  isOn: 0 | 1
  /** The kinds of messages that are passed on to WeChat. */
  typeList: { type: number; isOn: '0' | '1' }[]
}

export const getPushMessageConfig = get<void, PushMessageConfig | undefined>('/app2b/push_message_config/get_config', {
  fresh: true,
})
export const addPushMessageConfig = change<PushMessageConfig>('/app2b/push_message_config/add')
export const editPushMessageConfig = change<PushMessageConfig>('/app2b/push_message_config/edit', { repeatable: true })

export const readPushMessage = get<ById>('/app2b/isc/push_message/read?id', { repeatable: true, change: true })
export const batchReadPushMessages = change<string[]>('/app2b/push_message/batch_read', { repeatable: true })
export const batchDeletePushMessages = change<string[]>('/app2b/push_message/batch_delete', { silent: true })

/** A notice of the platform, or a bulletin as its readers see it. */
export interface SystemNotice {
  id: string
  typeName?: string
  title: string
  summary?: string
  /** 1: it opens by itself on home until it is read. */
  isPopup?: number
  /** Of the release that it tells of. */
  version?: string
  releaseTime: Stamp
  fileList?: FileRecord[]
  /** HTML. */
  content: string
}

export const viewNoticeOfMessage = post<ById, SystemNotice>('/app2b/bulletin/view_msg')
export const viewReleaseNotice = post<ById, SystemNotice>('/app2b/release_notice/view', {
  always: { appSource: 3, releasePlatform: 3 },
})

/** A chat with somebody who is looking for a room. */
export interface ConsultConversation {
  id: string
  userId?: string
  name?: string
  avatar?: string
  /** The last message. */
  content?: string
  unReadCount?: number
  sendTimeFormat?: string
  updateTime?: Stamp
}

export interface ConsultUser {
  id?: string
  name?: string
  avatar?: string
}

export interface ConsultMessage {
  id?: string
  /** A text, or the JSON text of a card. */
  content: string
  contentType?: string
  createTime?: Stamp
  sendTimeFormat?: string
  isShowTime?: 0 | 1
  /** 1: sent by the staff. */
  direction?: number
  /** 1: only the other side sees it. */
  visiblePlatform?: number
}

/** Some services have names of their own for the list and the count of its pages, or answer with the bare list. */
type SentConversations = Sent<Page<ConsultConversation>> & { list?: ConsultConversation[]; totalPage?: number }

export const listProjectMessages = post<PageQuery & { keyword: string }, Page<ConsultConversation>>(
  '/app2b/project/msg/list',
  {
    fresh: true,
    read: (sent: SentConversations) =>
      Array.isArray(sent) ? sent : { ...sent, records: sent.records ?? sent.list, pages: sent.pages || sent.totalPage },
  },
)
export const getConsultUsers = post<ById, { currentUser?: ConsultUser; receiverUser?: ConsultUser }>(
  '/app2b/isc/project/msg/get_user_by_chat_id',
)
/** The twenty messages before `createTime`, or the latest. */
export const viewConsultMessages = post<{ id: string; userId: string; createTime?: number }, ConsultMessage[]>(
  '/app2b/project/msg/view',
  { fresh: true },
)
export const pollConsultMessages = post<{ userId: string; createTime?: number }, ConsultMessage[]>(
  '/app2b/project/msg/poll',
  { fresh: true, silent: 'wholly' },
)
export const sendConsultMessage = change<
  { content: string; contentType: 'TEXT'; receiverUser: string; createTime: Stamp },
  Partial<ConsultMessage> | undefined
>('/app2b/project/msg/send')

/** How many messages are unread. */
export const getNotReadStat = get<void, number>('/app2b/push_message/not_read_stat', { fresh: true })

/** By kind of message the unread count ("bill") and the latest line ("billContent"). */
export const getMessageFigures = get<void, Record<string, number | string>>('/app2b/push_message/status_stat_list', {
  fresh: true,
})
