import type { Day } from '@/core/endpoint'
import type { FormRule } from '@/components/form/useForm'
import type { DictEntry } from '@/core/api/dictionaries'
import type { FileRecord } from '@/core/api/files'
import { getNowDay, parseDate } from '@/core/date'
import { isRequired, type FieldSetting } from '@/core/fieldConfig'
import type { Fen } from '@/core/money'

/** How money was received or paid outside the platform. */
export interface PaymentRecord {
  paymentMethod?: string
  /** Some have " HH:mm" behind it. */
  practicalTime?: Day
  txSerialNo?: string
  paymentNote?: string
  vouchers?: FileRecord[]
}

export const payMethodTag = {
  cash: 'CRASH',
  alipay: 'ALIPAY',
  /** At any terminal, of which nothing is known here. */
  pos: 'POS',
  /** At the shop's own terminal, which scans a code. */
  terminal: 'ALLINPAY_POS',
  platform: 'PLATFORMPAY',
  carryOver: 'CARRY_OVER',
  tmall: 'TMALLPAY',
  waivedReceipt: 'PAY_METHOD_VOID',
  waivedPayment: 'PAY_METHOD_FREEPAY',
  related: 'P_M_RELATED',
} as const

export const FINANCE_MODULE = 'finance.default'

const optional: FieldSetting = { required: 0 }
const method: FieldSetting<string> = { required: 1, unEditable: 0, default: payMethodTag.cash }

export const financeFieldDefaults = {
  txSerialNoReceived: optional,
  txSerialNoPaid: optional,
  paymentNoteReceived: optional,
  paymentNotePaid: optional,
  payVoucherListReceived: optional,
  payVoucherListPaid: optional,
  collectionPaymentMethod: method,
  paymentMethod: method,
}

export type FinanceFields = typeof financeFieldDefaults

/** The settings for money that comes in, which a net of nothing counts as, or for money that goes out. */
export const paymentSettings = (fields: FinanceFields, net: Fen) =>
  net >= 0
    ? {
        method: fields.collectionPaymentMethod,
        serialNo: fields.txSerialNoReceived,
        note: fields.paymentNoteReceived,
        vouchers: fields.payVoucherListReceived,
      }
    : {
        method: fields.paymentMethod,
        serialNo: fields.txSerialNoPaid,
        note: fields.paymentNotePaid,
        vouchers: fields.payVoucherListPaid,
      }

const { terminal, platform, carryOver, tmall, waivedReceipt, waivedPayment } = payMethodTag

/** Methods that only the system itself books. */
export const systemMethods: readonly string[] = [terminal, platform, carryOver, tmall, waivedReceipt, waivedPayment]

/** The method that a record starts with: the first of `wishes`, each an id, a tag or a name, that is on offer. */
export function presetMethod(offered: readonly DictEntry[], wishes: readonly (string | null | undefined)[]) {
  return wishes.flatMap(wish => offered.filter(({ id, tag, name }) => wish && [id, tag, name].includes(wish)))[0]?.id
}

export interface PaymentWords {
  /** Behind every message. */
  mark?: string
  methodLabel?: string
  dateLabel?: string
  /** Asks for the day. */
  noDate?: string
  noteLabel?: string
  voucherLabel?: string
  /** Small, behind that label. */
  voucherNote?: string
  uploadTips?: string
  /** Said while vouchers are still being uploaded. */
  waitText?: string
}

export function paymentRules(
  settings: ReturnType<typeof paymentSettings>,
  {
    mark = '！',
    methodLabel = '支付方式',
    dateLabel = '支付日期',
    noDate = `请选择${dateLabel}`,
    noteLabel = '支付备注',
    voucherLabel = '支付凭证',
  }: PaymentWords = {},
): FormRule<PaymentRecord>[] {
  const rules: [required: boolean, field: keyof PaymentRecord, message: string][] = [
    [true, 'paymentMethod', `请选择${methodLabel}`],
    [true, 'practicalTime', noDate],
    [isRequired(settings.serialNo), 'txSerialNo', '请输入交易流水号'],
    [isRequired(settings.note), 'paymentNote', `请输入${noteLabel}`],
    [isRequired(settings.vouchers), 'vouchers', `请上传${voucherLabel}`],
  ]
  return rules.flatMap(([required, field, message]) => (required ? [{ field, message: message + mark }] : []))
}

/** When it was paid, for requests that carry the moment: one of today was paid now, one of another day at its midnight. */
export const paidAt = ({ practicalTime }: PaymentRecord): number | undefined =>
  practicalTime === getNowDay() ? Date.now() : parseDate(practicalTime)?.getTime()

/** The record as requests carry it. */
export const toPayInfo = ({ vouchers = [], paymentMethod, practicalTime, txSerialNo, paymentNote }: PaymentRecord) => ({
  paymentMethod,
  practicalTime,
  txSerialNo,
  paymentNote,
  voucherIdList: vouchers.map(({ id }) => id),
})
