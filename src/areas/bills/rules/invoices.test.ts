import { expect, it } from 'vitest'
import { invoiceTotals } from './invoices'

it('rounds the totals of an invoice, not its lines', () => {
  const line = { invoicePrice: 91.4, invoiceTax: 8.6, priceTaxTotal: 100 }
  expect(invoiceTotals([line, line])).toEqual({ invoicePrice: 183, invoiceTax: 17, priceTaxTotal: 200 })
  const taxFree = { invoicePrice: 50, priceTaxTotal: 50 }
  expect(invoiceTotals([line, taxFree])).toEqual({ invoicePrice: 141, invoiceTax: 9, priceTaxTotal: 150 })
})
