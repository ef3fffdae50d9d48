import { post, type ById, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { TaxRateType } from '../codes'

export interface InvoiceLine {
  feeSubjectName: string
  productName: string
  specMode?: string
  itemUnit?: string
  itemNum?: number
  /** With tax, as the invoice prints it. */
  itemPrice?: string
  taxRateType: TaxRateType
  /** In percent. */
  taxRate?: number
  /** Without tax. These three may carry fractions of a fen. */
  invoicePrice: Fen
  /** May be missing where there is none. */
  invoiceTax?: Fen
  priceTaxTotal: Fen
}

/** A request to issue an invoice over billed amounts. What it is about may be told by its approval alone. */
export interface BillingRecord {
  id: string
  billNumber: string
  fullAddress: string
  remark?: string
  createrName: string
  createTime?: Stamp
  isDelete: 0 | 1
  billingDetailList?: InvoiceLine[]
}

/** Code 404 when it is gone. */
export const viewBillingRecord = post<ById, BillingRecord>('/app2b/billing_record/view')
