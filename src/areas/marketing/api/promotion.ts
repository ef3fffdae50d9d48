import { apiChange, apiPost, type Page, type PageQuery } from '@/core/request'
import type { HouseEntry } from '@/areas/houses/api/houses'

/** One outside platform as the company stands with it. */
export interface Platform {
  platform: number
  /** 1 open, 2 frozen, 3 not activated. */
  status: number
  userStatus?: number
  auditStatus?: number
}

export interface PromotionQuery extends PageQuery {
  platform?: number | string
  onShelfStatus?: number | string
}

export interface PromotionHouse extends HouseEntry {
  houseType: number
  /** Where the house is listed now. */
  platform: number[]
}

export interface PromotionRecord {
  id: string
  platform: number
  /** 1 put on, 3 taken off. */
  operate: number
  createTime: number
}

export interface PromotionHistoryQuery extends PageQuery {
  houseId?: string
  platform?: number | string
  status?: number | string
  operate?: number | null
  fuzzyKeyword?: string
}

type WholeQuery = PromotionQuery & { selectedPlatform: number }
/** 1 deletes the listing for good. */
type TakeOff = { isOffDelete?: 0 | 1 }

export const promotionListPlatform = () => apiPost<Platform[] | null>('/app2b/promotion_house/list_platform')
export const listPromotionHouse = (query: PromotionQuery) =>
  apiPost<Page<PromotionHouse>>('/app2b/promotion_house/list', query)
export const statusStatPromotionHouse = (query: PromotionQuery) =>
  apiPost<Record<string, number>>('/app2b/promotion_house/status_stat', query)
export const listPromotionHistory = (query: PromotionHistoryQuery) =>
  apiPost<Page<PromotionRecord>>('/app2b/promotion_house/list_history', { ...query, isSearchCount: 1 })

/** How far the running batch has come; `lastNum` houses are still to do. */
export const getFishPromotionNum = () =>
  apiPost<{ totalNum: number; lastNum: number }>('/app2b/promotion_house/get_fish_promotion_num', undefined, {
    fresh: true,
  })

export const listPutOn = (body: { houseIdList: string[]; platformList: number[]; isFishReal: 0 | 1 }) =>
  apiChange('/app2b/promotion_house/list_put_on', body)
export const listOffShelf = (body: { houseIdList: string[]; platformList: number[] } & TakeOff) =>
  apiChange('/app2b/promotion_house/list_off_shelf', body)
export const refreshStatus = (query: PromotionQuery) => apiChange('/app2b/promotion_house/refresh_status', query)

// The same for every house of a query

export const oneKeyPutOn = (query: WholeQuery & { isFishReal: 0 | 1 }) =>
  apiChange('/app2b/promotion_house/one_key_put_on', query)
export const oneKeyPutOff = (query: WholeQuery & TakeOff) => apiChange('/app2b/promotion_house/one_key_put_off', query)
export const preOneKeyMarkFishReal = (query: WholeQuery) =>
  apiPost<Record<string, number>>('/app2b/promotion_house/pre_one_key_mark_fish_real', query)
export const oneKeyMarkFishReal = (query: WholeQuery) =>
  apiChange('/app2b/promotion_house/one_key_mark_fish_real', query)

// Sharing

export const addShareRecord = (record: object) => apiChange<string>('/app2b/share_record/add', record)
export const editShareRecord = (record: object) => apiChange('/app2b/share_record/edit', record)
export const getCouponShareLink = (id: string) => apiPost<string>('/app2b/coupon/get_coupon_share_link', { id })
/** A short link into the mini program. */
export const getShortLinkUrl = (target: object) => apiPost<string>('/users/wx/ma/short_link_gen', target)
