// The record of one house is read and saved with the house: `viewByHouseId` and `editBroadInfo`.
import { post, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Expiry } from './codes'

export interface BroadbandRow {
  houseId: string
  fullAddress: string
  overdueStatus: Expiry
  overdueStatusName: string
  /** The days that are left. */
  statusDays?: number
  accountType?: number
  accountTypeName?: string
  accountName?: string
  /** Of a person. */
  accountNo?: string
  ispTypeName?: string
  price?: Fen
  priceTypeName?: string
  paymentModeName?: string
  beginUseTime?: Stamp
  overdueTime?: Stamp
}

export type BroadbandDay = 'installTime' | 'beginUseTime' | 'overdueTime'

export interface BroadbandCriteria extends Partial<Record<`${BroadbandDay}${'Begin' | 'End'}`, string>> {
  houseId?: string
  fuzzyKeyword?: string
  overdueStatus?: number | null
  ispTypeId?: string
  accountType?: number | string
  /** The gateway calls the house's department and maintainer so. */
  signDeptId?: string
  signEmpId?: string
  cityId?: string
  areaId?: string
  townId?: string
}

const always = { isCompleteMatch: 0 }

export const listBroadband = post<BroadbandCriteria & PageQuery, Page<BroadbandRow>>('/app2b/house_broadband/list', {
  always,
})
export const countBroadband = post<BroadbandCriteria, Record<'normalCount' | 'dueCount' | 'expiredCount', number>>(
  '/app2b/house_broadband/stat',
  { always },
)
