/*
 * Reads one batch of rent changes and, page by page, the houses in it. The batch is fetched by its
 * id; its items are asked for by `housePriceAdjustBatchId`, with optional filters.
 */
import { post, type ById, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { HouseType } from '../codes'

/** New rents that wait for their approval, or did. */
export interface PriceAdjustment {
  id: string
  houseTotal: number
  comment: string
  createrName: string
  createTime: Stamp
  isDelete: 0 | 1
}

export interface AdjustedPrice {
  id: string
  houseId: string
  houseType: HouseType
  fullAddress: string
  maintainerName: string
  maintainerPhone: string
  /**
   * May be missing, as may the new rent, so a difference can be worked out only when both are
   * there.
   */
  originalPrice?: Fen
  /** The new rent. */
  actualPrice?: Fen
}

export interface AdjustedPriceQuery extends PageQuery {
  housePriceAdjustBatchId: string
  fuzzyKeyword?: string
  houseType?: HouseType | '' | null
  cityId?: string
  areaId?: string
  communityId?: string
  deptId?: string
  maintainerId?: string
}

/** Code 404 when it is gone. */
export const auditView = post<ById, PriceAdjustment>('/app2b/house_price_adjust_batch/audit_view')
export const listItem = post<AdjustedPriceQuery, Page<AdjustedPrice>>('/app2b/house_price_adjust_batch/list_item')
