/*
 * Turns a bill into a request for an invoice, sends it for approval and shows it to those who take
 * part in that. The invoice's id is also the approval's bizId, which is how the decision finds its
 * way back to the status. The lines are worked out once, when the request is made, so later
 * changes to the bill don't reach them.
 */
import { AuditScene } from '@/areas/approvals/codes'
import { viewBillingRecord, type InvoiceLine } from '@/areas/bills/api/invoices'
import { InvoiceStatus, TaxRateType } from '@/areas/bills/codes'
import { formatMoney, toYuanText } from '@/core/money'
import { answer, fail, ownRecord } from '../../context'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { submitForApproval } from '../approvals/actions'
import { defineScene } from '../approvals/scenes'
import { takesPart } from '../approvals/state'
import { staffOf } from '../houses/staff'
import { customerOf } from '../people/customers'
import { depositSubject } from './bills'
import type { Bill, BillLine } from './model'
import { addressOfBill } from './views'

/** A request for an invoice over a bill. It is made on the web console; the app approves it. */
export interface Invoice {
  id: string
  tenantId: string
  billId: string
  status: InvoiceStatus
  lines: InvoiceLine[]
  remark: string
  empId: string
  createTime: number
}

/**
 * The invoice is there whenever these run, since requestInvoice adds it before it submits.
 */
const invoiceScene = defineScene(AuditScene.invoice, {
  passed: (store, { bizId }) => void (store.invoices.get(bizId)!.status = InvoiceStatus.issued),
  refused: (store, { bizId }) => void (store.invoices.get(bizId)!.status = InvoiceStatus.closed),
})

const TAX_PERCENT = 9

/** Amounts include their tax; a deposit bears none. */
function toLine({ subjectId, subjectName, money, exempt, coupon }: BillLine): InvoiceLine {
  const isTaxed = subjectId !== depositSubject.id
  const priceTaxTotal = money - exempt - coupon
  // The tax is taken out of the total, not added to it: 10900 holds 10900 * 9 / 109 = 900. Only
  // the tax is rounded and the net price is the remainder, so both add up exactly: 10000 gives 826
  // and 9174.
  const invoiceTax = isTaxed ? Math.round((priceTaxTotal * TAX_PERCENT) / (100 + TAX_PERCENT)) : 0
  return {
    feeSubjectName: subjectName,
    productName: isTaxed ? '不动产经营租赁' : '租赁保证金',
    itemUnit: '期',
    itemNum: 1,
    itemPrice: toYuanText(priceTaxTotal),
    ...(isTaxed ? { taxRateType: TaxRateType.rated, taxRate: TAX_PERCENT } : { taxRateType: TaxRateType.notTaxable }),
    invoicePrice: priceTaxTotal - invoiceTax,
    invoiceTax,
    priceTaxTotal,
  }
}

export function requestInvoice(store: Store, by: Employee, bill: Bill, remark = ''): Invoice {
  const invoice = store.invoices.add({
    id: store.newId(),
    tenantId: bill.tenantId,
    billId: bill.id,
    status: InvoiceStatus.requested,
    lines: bill.lines.map(toLine),
    remark,
    empId: by.empId,
    createTime: store.now(),
  })
  // The approver sees the total with tax, after exemptions and coupons.
  const total = invoice.lines.reduce((sum, line) => sum + line.priceTaxTotal, 0)
  const lines = [
    `发票抬头：${customerOf(store, bill).name}`,
    `开票金额：${formatMoney(total, { unit: true })}`,
    `账单：${bill.name}`,
  ]
  submitForApproval(store, invoiceScene, { by, bizId: invoice.id, lines })
  return invoice
}

export const invoiceHandlers = [
  answer(viewBillingRecord, ({ id }, context) => {
    const { store } = context
    const { billId, lines, remark, empId, createTime } = ownRecord(context, store.invoices.get(id), '开票记录不存在')
    // No mark is asked for here: taking part in the approval is what opens the record.
    if (!takesPart(context, id)) fail('您无权查看该开票记录')
    // The invoice keeps only the bill's id, so the bill has to be looked up anew and may be gone.
    const bill = store.bills.get(billId) ?? fail('账单不存在', 404)
    return {
      id,
      billNumber: bill.number,
      fullAddress: addressOfBill(store, bill),
      remark,
      createrName: staffOf(store, empId).name,
      createTime,
      isDelete: 0,
      billingDetailList: lines,
    }
  }),
]
