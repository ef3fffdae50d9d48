/*
 * Fetches a bill's receipts, and the fee lines with their amounts. Receipts are asked for by a
 * single id, while both line queries take a list of ids and reply in one shape, so the same code
 * can show either result.
 */
import type { AuditStatus } from '@/areas/approvals/codes'
import { post, type ById, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { ReceiptStatus, ReceiptType } from '../codes'

export interface BillReceipt {
  id: string
  feeSubjectName: string
  /** Set where it was issued before the money came. */
  isPreIssueName?: string
  status: ReceiptStatus
  statusName?: string
  receiptType: ReceiptType
  auditStatus: AuditStatus
  applyTime?: Stamp
  totalMoney: Fen
}

/**
 * Amounts are in fen. `availableAmount` is what the popup adds up, so a line of which nothing was
 * paid can still count in full.
 */
export interface ReceiptLine {
  billDetailId: string
  feeSubjectName: string
  originalMoney: Fen
  occurredMoney: Fen
  issuedAmount: Fen
  appliedAmount: Fen
  availableAmount: Fen
  beginTime: Stamp
  endTime: Stamp
}

type LinesOf = { billDetailList: ReceiptLine[] }

export const listBillReceipts = post<ById, BillReceipt[]>('/app2b/receipt/list_by_bill')
export const listReceiptLines = post<{ idList: string[] }, LinesOf>('/app2b/receipt/list_lines')
/** The lines that flows have settled. */
export const listReceiptLinesForFlag = post<{ idList: string[] }, LinesOf>('/app2b/receipt/list_flow_lines')
