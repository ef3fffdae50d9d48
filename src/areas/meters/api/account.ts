/*
 * Covers the ledger of a contract's prepaid account through endpoints under one prefix: contract
 * and account type select the account, top-ups and consumption come page by page, clearings as one
 * unpaged list.
 */
import { change, post, type ById, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { CodeOf } from '@/core/codes'
import type { Fen } from '@/core/money'
import type { BillSet } from './bills'

/** A contract's prepaid account for electricity or for water. */
export interface OfAccount {
  contractId: string
  accountType: number
}

/**
 * `as const` keeps 1 and 4 as literals; without it the type derived below would see plain numbers.
 */
export const TopUpStatus = { done: 1, revoked: 4 } as const
export type TopUpStatus = CodeOf<typeof TopUpStatus>

export interface TopUp {
  id: string
  /**
   * In fen, whereas the recharges of a single meter count in `Yuan`: 12.50 yuan is 1250 here.
   */
  amount: Fen
  status: TopUpStatus
  settleTime: Stamp
  comment: string
  generateBill: boolean
  billId?: string
  cancelReason?: string
}

export interface Consumption {
  id: string
  /** "all" for all the contract's rooms. */
  houseId: string
  fullAddress: string
  amount: Fen
  day: Stamp
  comment: string
}

/** The account was emptied; `amount` was left on it. */
export interface Clearing extends Pick<TopUp, 'id' | 'amount' | 'settleTime' | 'comment'> {
  bizScene: number
  feeDirection: number
  createName: string
}

/** `uniqueId` is the account's `uniqueIdent`. */
export type ConsumptionQuery = OfAccount & {
  uniqueId?: string
  beginTime?: string
  endTime?: string
  fuzzyKeyword?: string
}

const prefix = '/app2b/renter_contract_detail'
export const listTopUps = post<OfAccount & PageQuery, Page<TopUp>>(`${prefix}/account_flow_charge_list`)
export const listConsumption = post<ConsumptionQuery & PageQuery, Page<Consumption>>(
  `${prefix}/account_day_consume_list`,
)
export const listClearings = post<OfAccount, Clearing[]>(`${prefix}/account_clearing_list`)
/**
 * The flag goes out as a number but comes back on a `TopUp` as the boolean `generateBill`. The
 * type doesn't tie `accountFeeBill` to it.
 */
export const topUpAccount = change<
  OfAccount & { feeAmount: Fen; comment: string; isGenBill: number; accountFeeBill?: BillSet }
>(`${prefix}/account_charge`)
export const revokeTopUp = change<ById & { cancelReason: string }>(`${prefix}/account_charge_cancel`)
