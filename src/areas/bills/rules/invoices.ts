import type { Fen } from '@/core/money'
import type { InvoiceLine } from '../api/invoices'
import { TaxRateType } from '../codes'
import { sumOf } from './amounts'

export function taxRateText({ taxRateType, taxRate = 0 }: Pick<InvoiceLine, 'taxRateType' | 'taxRate'>): string {
  const texts = {
    [TaxRateType.rated]: `${taxRate}%`,
    [TaxRateType.taxFree]: '免税',
    [TaxRateType.notTaxable]: '不征税',
  }
  return texts[taxRateType] ?? ''
}

type Amounts = Pick<InvoiceLine, 'invoicePrice' | 'invoiceTax' | 'priceTaxTotal'>

/** Lines may carry fractions of a fen, so only the sums are rounded. */
export function invoiceTotals(lines: readonly Amounts[]): Amounts {
  const total = (field: keyof Amounts): Fen => Math.round(sumOf(lines, line => line[field]))
  return { invoicePrice: total('invoicePrice'), invoiceTax: total('invoiceTax'), priceTaxTotal: total('priceTaxTotal') }
}
