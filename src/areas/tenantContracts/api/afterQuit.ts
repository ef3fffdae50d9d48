import type { PreviewQuery } from '@/areas/signing/api'
import { change, post, type ById, type Day } from '@/core/endpoint'
import type { QuitBill } from '@/areas/endings/api'
import type { Fen, Yuan } from '@/core/money'
import { withMilliseconds } from '../rules/view'

// What can be done with a contract that was quit.

/** `noType` says why not. */
export const checkQuitEditable = post<ById, { isCanEdit: boolean; noType?: number }>(
  '/app2b/renter_contract/check_quit_editable',
)
export const checkQuitRestorable = post<ById, { isCanReduction: boolean; noType?: number }>(
  '/app2b/renter_contract/check_quit_restorable',
)
export const restoreQuit = change<ById>('/app2b/renter_contract/restore_quit')
export const editQuitDate = change<ById & { quiteDate: number }>('/app2b/renter_contract/edit_quit_date')

export const inviteToConfirmQuit = change<ById>('/app2b/renter_contract/invite_to_confirm_quit')
export const withdrawQuitConfirmation = change<ById>('/app2b/renter_contract/withdraw_quit_confirmation')
export const getBreakPreviewUrl = post<Pick<PreviewQuery, 'contractId' | 'templateId'>, string | undefined>(
  '/app2b/renter_contract/get_break_preview_url',
  { fresh: true },
)

interface Dated {
  feeDirection: number
  beginDate: Day
  endDate: Day
}

export interface SnapshotBill extends Dated {
  num?: number
  anotherName?: string
  totalAmount: Fen
  billDate: Day
  /** 1: it was settled when the contract was saved. */
  isDealWith?: number
  couponInfo?: { deductionAmount: Fen }
  billDetails: (Dated & {
    feeSubjectName: string
    amount: Fen
    originalPrice?: Fen
    occurredMoney?: Fen
    payDate: Day
  })[]
}

/** The bills as they were made at the signing, and at the quit. */
export interface BillSnapshot {
  actualContractBill?: {
    addBillInfoList: { name: string; feeBearer?: number; bills: SnapshotBill[] }[]
    paymentMethod?: string
    followPeriodsNum?: number
    /** Of a room change or a sublet: what the old contract's refund has paid. */
    totalBreakDeductAmount?: Yuan
  }
  actualQuitBill?: QuitBill
  /** Its lines as they were worked out, before anybody changed them. */
  originalQuitBill?: QuitBill
}

export const getContractBillSnapshot = post<
  { contractId?: string; contractPid?: string; signType?: number; contractType: 2 },
  BillSnapshot | undefined
>('/app2b/contract_pub/get_contract_bill_snapshot', { read: withMilliseconds })
