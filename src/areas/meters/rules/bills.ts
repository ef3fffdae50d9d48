// The bills of meters while they are in a form.
import { paidAt, type PaymentRecord } from '@/areas/fees/rules/payment'
import { AccountKind } from '@/areas/people/codes'
import type { FileRecord } from '@/core/api/files'
import { formatDate } from '@/core/date'
import { toFen, toYuan } from '@/core/money'
import { flag } from '@/core/number'
import type { BillSet, MeterBill, MeterFeeLine, MeterPayer, Pretreatment } from '../api/bills'
import type { CalculatedFee } from '../api/recharges'
import { Bearer, type MeterKind } from '../codes'

export type LineDraft = Omit<MeterFeeLine, 'feeAmount'> & Partial<Pick<MeterFeeLine, 'feeAmount'>>
export type PayerDraft = Omit<MeterBill, 'feeList'> & { beginTime: string; endTime: string; feeList: LineDraft[] }

export interface BillDraft extends PaymentRecord {
  bills: PayerDraft[]
  /** Of a recharge: who rents what the meter serves, whoever is to pay. */
  renter?: Omit<MeterPayer, 'bizType'>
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

/** What a recharge comes to, as the lines of its bill: first the energy or the water itself, then what is added. */
export function linesOf(kind: MeterKind, fees: readonly CalculatedFee[]): LineDraft[] {
  const lines = fees
    .toSorted((one, other) => Number(isMain(other)) - Number(isMain(one)))
    .map(({ feeSubjectId, feeSubjectName, feeAmount, description }) => ({
      ...{ feeSubjectId, feeSubjectName, description, feeAmount: toFen(feeAmount) },
    }))
  // A surcharge must not be billed as the energy. For water the first line stands in.
  return kind === 'electric' && !fees.some(isMain) ? [blankLine(), ...lines] : lines
}
const isMain = ({ isElectricFee, isWaterFee }: CalculatedFee) => isElectricFee === 1 || isWaterFee === 1

export const newDraft = (today: string, bills: PayerDraft[]): BillDraft => ({
  bills,
  predictTime: today,
  comment: '',
  annexes: [],
})

export function billsOf(today: string, { bizType: usual, undertakerList, feeList = [] }: Pretreatment): PayerDraft[] {
  const shares =
    undertakerList ??
    feeList.map(({ bizId, houseId, name, phone, bizType, ...line }) => ({
      ...{ bizId, houseId, name, phone, bizType },
      feeList: [line],
    }))
  return shares.map(({ bizId, houseId, name, phone, bizType = usual, feeList }, index) =>
    newBill(today, {
      keyIndex: `key${index}`,
      ...{ bizType, bizId, houseId, payerName: name, payerPhone: phone, feeList: feeList.map(line => ({ ...line })) },
      // A meter's first reading may come with 0 for the one before.
      ...{ beginTime: formatDate(feeList.at(-1)?.beginTime || ''), endTime: formatDate(feeList.at(-1)?.endTime || '') },
    }),
  )
}

export const totalOf = (bills: readonly PayerDraft[]) =>
  bills.flatMap(bill => bill.feeList).reduce((sum, { feeAmount }) => sum + (feeAmount ?? 0), 0)

/** What was received; nothing of it belongs to bills that are still to be paid. */
const receiptOf = ({ bills, vouchers = [], paymentNote, practicalTime }: BillDraft) =>
  bills.some(bill => bill.isPaid)
    ? { practicalTime: paidAt({ practicalTime }), paymentNote, voucherIdList: vouchers.map(({ id }) => id) }
    : { voucherIdList: [] }

/** `timeOf` writes the days of a period as the request has them; a time that came with the lines stays as it is. */
export const toBillSet = (draft: BillDraft, timeOf: (day: string) => string | number = day => day): BillSet => ({
  ...receiptOf(draft),
  predictTime: draft.predictTime,
  paymentMethod: draft.paymentMethod,
  comment: draft.comment,
  annexIdList: draft.annexes.map(({ id }) => id),
  isIntoRecentBill: flag(draft.isMerged),
  billList: draft.bills.map(({ feeList, ...bill }) => {
    const given = feeList.at(-1)
    const sent = (day: string, time: string | number | undefined) => (formatDate(time) === day ? time : timeOf(day))
    const period = { beginTime: sent(bill.beginTime, given?.beginTime), endTime: sent(bill.endTime, given?.endTime) }
    return {
      ...{ ...bill, ...period },
      bankName: bill.paymentAccountType === AccountKind.bankCard ? bill.bankName : '',
      feeList: feeList.map(line => ({ ...line, ...period, feeAmount: line.feeAmount ?? 0 })),
    }
  }),
})

/** For requests in which only the lines have a period. */
export const withPeriodsInLines = (set: BillSet): BillSet => ({
  ...set,
  billList: set.billList.map(bill => ({ ...bill, beginTime: undefined, endTime: undefined })),
})

/** The bill that goes with a recharge, in the form of its kind of meter. */
export function rechargeBill(kind: MeterKind, draft: BillDraft) {
  const { billList, ...terms } = toBillSet(draft)
  const own = kind === 'water' ? 'isWaterFee' : 'isElectricFee'
  const bills = billList.map(bill => ({
    ...bill,
    feeList: bill.feeList.map((line, index) => ({ ...line, [own]: Number(index === 0) })),
  }))
  if (kind === 'electric') return { electricFeeBill: withPeriodsInLines({ ...terms, billList: bills }) }
  const [bill] = bills
  const [water, ...added] = bill!.feeList
  const { feeSubjectId, feeSubjectName } = water!
  const feeList = [{ ...water!, description: draft.comment }, ...added]
  const total = { feeSubjectId, feeSubjectName, feeAmount: toYuan(totalOf(draft.bills)) }
  return { waterFeeBill: { ...terms, ...bill!, ...total, feeList } }
}
