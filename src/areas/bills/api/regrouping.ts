// One bill into several, and several into one
import { change, post, type ById, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import { FeeDirection, type SplitType } from '../codes'
import type { BillEntry, BillFee } from './bills'

export interface Period {
  beginTime: Stamp
  endTime: Stamp
}

export interface SplitLine {
  feeId: string
  feeDirection: FeeDirection
  amount: Fen
}

export interface SplitPart extends Period {
  totalDays: number
  rentalFeeList: SplitLine[]
  otherFeeList: SplitLine[]
}

export interface SplitPreview {
  splitDataList: SplitPart[]
  /** The bill's version, which goes back as it came. */
  originUpdateTime: string | number
  /** What is open of each line. Whatever was settled stays with the first part. */
  originFeeList: { feeId: string; amount: Fen }[]
}

/** `splitDataList` fixes the periods of the first parts; the rest is laid out evenly. */
export const billSplitPreview = post<
  { billId: string; splitNumber: number; splitTypeList: SplitType[]; splitDataList?: Period[] },
  SplitPreview
>('/app2b/bill/split_preview', { fresh: true })
export const splitBill = change<
  { billId: string; splitDataList: SplitPart[] } & Pick<SplitPreview, 'originUpdateTime'>
>('/app2b/bill/split')

export interface CombinableLine extends Omit<BillFee, 'feeSubjectName'> {
  feeSubjectValue: string
  predictTime?: Stamp
}

export interface CombinableBill extends Omit<BillEntry, 'feeInfoList'> {
  comment?: string
  disabled: boolean
  billDetailList: CombinableLine[]
}

/**
 * A line that doesn't say whether it is received or paid goes as its bill does. Where no bill is marked as `disabled`, those
 * are out that were paid in part, are locked or wait for a payment.
 */
function completed(bill: CombinableBill): CombinableBill {
  const usual = bill.notOccurredMoney < 0 ? FeeDirection.pay : FeeDirection.receive
  const lines: CombinableLine[] | null | undefined = bill.billDetailList
  return {
    ...bill,
    disabled: bill.disabled ?? [bill.occurredMoney, bill.isLock, bill.sceneStatus].some(Boolean),
    billDetailList: (lines ?? []).map(line => ({ ...line, feeDirection: line.feeDirection || usual })),
  }
}

/** The open bills of the same contract, the asking one among them. */
export const listCombinableBills = post<ById, CombinableBill[]>('/app2b/bill/list_for_combine', {
  read: bills => bills.map(bill => bill && completed(bill)),
})
/** The first bill takes the lines of the others. */
export const combineBills = change<{ idList: string[]; predictTime: Stamp; comment: string }>('/app2b/bill/combine')
