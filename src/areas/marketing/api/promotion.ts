import { change, post, type ById, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { CoverPicture } from '@/areas/houses/api/board'
import type { HouseEntry } from '@/areas/houses/api/houses'
import type { ShareScope, ShareTarget } from '@/areas/maps/codes'
import type { AccountStatus, ShelfState, Shelving, ShelvingStatus } from '../codes'

/** One outside platform as the company stands with it. */
export interface Platform {
  platform: number
  status: AccountStatus
  userStatus?: number
  auditStatus?: number
}

export interface PromotionQuery extends Partial<PageQuery> {
  platform?: number | string
  onShelfStatus?: number | string
  houseId?: string
  fuzzyKeyword?: string
}

export interface PromotionHouse extends HouseEntry {
  houseType: number
  /** Where the house is listed now. */
  platform: number[]
  /** On the platform that was asked for; else `platform` tells whether the house is listed there. */
  onShelfStatus?: ShelfState
  failReason?: string
  isFishReal?: boolean
  /** A locked room is neither listed nor taken off. */
  isLocked?: boolean
  coverPicture?: CoverPicture
}

export interface PromotionRecord {
  id: string
  platform: number
  operate: Shelving
  status: ShelvingStatus
  failReason?: string
  createTime: Stamp
  createrName: string
}

export interface PromotionHistoryQuery extends PageQuery {
  houseId?: string
  platform?: number | string
  status?: number | string
  operate?: Shelving | null
  fuzzyKeyword?: string
}

type WholeQuery = PromotionQuery & { selectedPlatform: number[] }

export const promotionListPlatform = post<void, Platform[] | null>('/app2b/promotion_house/list_platform')
export const listPromotionHouse = post<PromotionQuery, Page<PromotionHouse>>('/app2b/promotion_house/list')
export const statusStatPromotionHouse = post<PromotionQuery, Record<string, number>>(
  '/app2b/promotion_house/status_stat',
)
export const listPromotionHistory = post<PromotionHistoryQuery, Page<PromotionRecord>>(
  '/app2b/promotion_house/list_history',
  { always: { isSearchCount: 1 } },
)

/** How far the running batch has come; `lastNum` houses are still to do. */
export interface ListingJob {
  totalNum: number
  lastNum: number
}

export const getFishPromotionNum = post<void, ListingJob>('/app2b/promotion_house/get_fish_promotion_num', {
  fresh: true,
})

export const listPutOn = change<{ houseIdList: string[]; platformList: number[]; isFishReal: 0 | 1 }>(
  '/app2b/promotion_house/list_put_on',
)
/** `isOffDelete` 1 deletes the listing for good. */
export const listOffShelf = change<{ houseIdList: string[]; platformList: number[]; isOffDelete?: 0 | 1 }>(
  '/app2b/promotion_house/list_off_shelf',
)
export const markFishReal = change<{ idList: string[] }>('/app2b/promotion_house/mark_fish_real')

// The same for every house of a query, which travels as the list sends it

const whole = { always: { current: 1, size: 10 } }
export const refreshStatus = change<PromotionQuery>('/app2b/promotion_house/refresh_status', whole)
export const preOneKeyValidNimcoin = post<PromotionQuery, Record<string, number>>(
  '/app2b/promotion_house/pre_one_key_valid_nimcoin',
  { ...whole, fresh: true },
)
export const oneKeyPutOn = change<WholeQuery & { isFishReal: 0 | 1 }>('/app2b/promotion_house/one_key_put_on', whole)
export const oneKeyPutOff = change<WholeQuery & { isOffDelete?: 1 }>('/app2b/promotion_house/one_key_put_off', whole)
export const preOneKeyMarkFishReal = post<WholeQuery, Record<string, number>>(
  '/app2b/promotion_house/pre_one_key_mark_fish_real',
  whole,
)
export const oneKeyMarkFishReal = change<WholeQuery>('/app2b/promotion_house/one_key_mark_fish_real', whole)

// Sharing

export interface ShareSettings {
  title: string
  visibleScope: ShareScope
  shareTarget: ShareTarget
  /** Whom the tenants turn to. */
  empId: string
  selectHouseIdList: string[]
}

const fromApp = { always: { sourceScene: 2 }, silent: true, repeatable: true }

/** Answers the share's id. */
export const addShareRecord = change<ShareSettings, string>('/app2b/share_record/add', fromApp)
export const editShareRecord = change<ShareSettings & ById>('/app2b/share_record/edit', fromApp)
/** A short link into the mini program. */
export const getShortLinkUrl = post<object, string>('/users/wx/ma/short_link_gen')
