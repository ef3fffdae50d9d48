// The bills of meters while they are in a form.
import type { PaymentRecord } from '@/areas/fees/rules/payment'
import type { FileRecord } from '@/core/api/files'
import { formatDate, parseDate } from '@/core/date'
import type { BillSet, MeterBill, MeterFeeLine, Pretreatment } from '../api/bills'
import { Bearer } from '../codes'

export type LineDraft = Omit<MeterFeeLine, 'feeAmount'> & Partial<Pick<MeterFeeLine, 'feeAmount'>>
export type PayerDraft = Omit<MeterBill, 'feeList'> & { beginTime: string; endTime: string; feeList: LineDraft[] }

export interface BillDraft extends PaymentRecord {
  bills: PayerDraft[]
  predictTime: string
  comment: string
  annexes: FileRecord[]
  /** Undefined until the company's decision or the user has set it. */
  isMerged?: boolean
}

export const blankLine = (): LineDraft => ({ feeSubjectId: '', feeSubjectName: '' })

export const newBill = (today: string, known: Partial<PayerDraft>): PayerDraft => ({
  ...{ bizType: Bearer.tenant, payerName: '', payerPhone: '', paymentAccountType: 1, paymentAccount: '', bankName: '' },
  ...{ isPaid: 0, beginTime: today, endTime: today, feeList: [blankLine()] },
  ...known,
})

export const newDraft = (today: string, bills: PayerDraft[]): BillDraft => ({
  bills,
  predictTime: today,
  comment: '',
  annexes: [],
})

export function billsOf(today: string, { bizType: usual, undertakerList, feeList = [] }: Pretreatment): PayerDraft[] {
  const shares =
    undertakerList ??
    feeList.map(({ houseId, name, phone, bizType, ...line }) => ({ houseId, name, phone, bizType, feeList: [line] }))
  return shares.map(({ houseId, name, phone, bizType = usual, feeList }) =>
    newBill(today, {
      ...{ bizType, houseId, payerName: name, payerPhone: phone, feeList: feeList.map(line => ({ ...line })) },
      ...{ beginTime: formatDate(feeList.at(-1)?.beginTime), endTime: formatDate(feeList.at(-1)?.endTime) },
    }),
  )
}

export const totalOf = (bills: readonly PayerDraft[]) =>
  bills.flatMap(bill => bill.feeList).reduce((sum, { feeAmount }) => sum + (feeAmount ?? 0), 0)

export const toBillSet = (draft: BillDraft): BillSet => ({
  predictTime: draft.predictTime,
  practicalTime: draft.bills.some(bill => bill.isPaid) ? parseDate(draft.practicalTime)?.getTime() : undefined,
  paymentMethod: draft.paymentMethod,
  paymentNote: draft.paymentNote,
  comment: draft.comment,
  annexIdList: draft.annexes.map(({ id }) => id),
  voucherIdList: (draft.vouchers ?? []).map(({ id }) => id),
  isIntoRecentBill: Number(!!draft.isMerged),
  billList: draft.bills.map(({ beginTime, endTime, feeList, ...bill }) => ({
    ...bill,
    feeList: feeList.map(line => ({ ...line, beginTime, endTime, feeAmount: line.feeAmount ?? 0 })),
  })),
})
