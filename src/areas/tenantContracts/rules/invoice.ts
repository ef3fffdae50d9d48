import { filledOf, pick } from '@/core/copy'
import type { FieldSetting } from '@/core/fieldConfig'
import type { InvoiceInfo } from '../api/record'

export type InvoiceSettings = Partial<Record<keyof InvoiceInfo, FieldSetting>>

const numbered = (...names: string[]) => names.map((name, index) => ({ id: index + 1, name }))
export const invoiceKinds = numbered(
  '电子普通发票',
  '电子专用发票',
  '纸质普通发票',
  '纸质专用发票',
  '全电普通发票',
  '全电专用发票',
)
export const buyerKinds = numbered('个人', '企业', '事业单位')
/** Has no tax number. */
export const PRIVATE_BUYER = 1

const ofBuyer = ['taxNumber', 'address', 'bank', 'bankAccount'] as const
const ofInvoice = ['kind', 'name', 'type', 'phone', 'notifyPhone', 'notifyEmail'] as const

/** What a form takes from a title that was used before: nothing of another buyer may stay beside it. */
export const titleToTake = (title: InvoiceInfo): InvoiceInfo => ({
  ...pick(title, ofBuyer),
  ...filledOf(pick(title, ofInvoice)),
})

/** Invoices that were to go to the tenant's phone go to it as corrected. */
export const redirected = (invoice: InvoiceInfo, former: string, phone: string): InvoiceInfo => ({
  ...invoice,
  ...Object.fromEntries(
    (['phone', 'notifyPhone'] as const).flatMap(field =>
      former && phone && invoice[field] === former ? [[field, phone]] : [],
    ),
  ),
})

const required = { required: 1 }
/** What an invoice needs, once somebody sets out to fill one in. */
export const invoiceSettings = (configured: InvoiceSettings | undefined): InvoiceSettings =>
  configured?.kind ? configured : { kind: required, name: required, type: required, notifyPhone: required }
