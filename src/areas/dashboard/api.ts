import type { PushMessage, SystemNotice } from '@/areas/messages/api'
import type { Todo } from '@/areas/office/api/todos'
import { post, type Day } from '@/core/endpoint'
import type { Basis, CardCode } from './codes'

export interface CardQuery {
  mark: CardCode
  /** Empty for all that the person may see. */
  deptId?: string
  /** The `value` of the chosen button. */
  type?: number
  /** Only with the custom range. */
  beginTime?: Day
  endTime?: Day
  ext?: { filterField: Basis }
}

/** A card's figures under the `valueCode` of its cells; `type` says which button they belong to. */
export interface CardData {
  type?: number
  /** How the company reckons its rate of let rooms: see `RentRateTips`. */
  rentRateRule?: number
  list?: (PushMessage | Todo | Share)[]
  processEmpRankList?: RankRow[]
  processDeptRankList?: RankRow[]
  [valueCode: string]: unknown
}

/** One part of a distribution; amounts are fen. */
export interface Share {
  name: string
  quantity: number
  percentage: number
}

export interface RankRow {
  rank: number
  name: string
  isMySelf: 0 | 1
  /** Each is missing without the right to the figures. */
  newSignNum?: number
  extendNum?: number
  changeNum?: number
  subleaseNum?: number
  otherNum?: number
}

/** What the platform wants everybody to have read; with a `version` it tells what a release has brought. */
export interface Announcement extends Pick<SystemNotice, 'title' | 'content' | 'version'> {
  messageId: string
}

export interface LatestNotices extends CardData {
  list?: PushMessage[]
  announcementList?: Announcement[]
}

export const getCardData = post<CardQuery, CardData>('/app2b/dashboard/data_collection_process', { fresh: true })
