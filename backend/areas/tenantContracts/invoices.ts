// What a contract's bills have been invoiced for.
import { InvoiceStatus } from '@/areas/bills/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import type { InvoicingSummary } from '@/areas/tenantContracts/api/record'
import type { Store } from '../../store'
import { stateOf } from '../bills/state'

/**
 * An invoice knows its bill but not its contract, so all invoices are gone through and matched by
 * the bill's `sourceId`. One whose bill isn't found matches no contract.
 */
const invoicesOf = (store: Store, contractId: string) =>
  store.invoices
    .all()
    .filter(({ billId, status }) => status !== InvoiceStatus.closed && store.bills.get(billId)?.sourceId === contractId)

/**
 * Gives one entry for each subject name on the contract's bill lines, so a contract without lines
 * gets an empty list. A subject that stands only on an invoice has no entry.
 */
export function invoicingOf(store: Store, contractId: string): InvoicingSummary[] {
  const lines = store.bills.by('source', contractId).flatMap(bill => stateOf(store, bill).lines)
  const invoices = invoicesOf(store, contractId)
  return [...new Set(lines.map(({ line }) => line.subjectName))].map(feeSubjectName => {
    // Money is matched by the subject's name, one status at a time: a line of 500 on a requested
    // invoice adds to `invoicingPrice` alone.
    const invoiced = (status: InvoiceStatus) =>
      sumOf(
        invoices.flatMap(one => (one.status === status ? one.lines : [])),
        line => (line.feeSubjectName === feeSubjectName ? line.priceTaxTotal : 0),
      )
    return {
      feeSubjectName,
      occurredMoney: sumOf(lines, ({ line, occurred }) =>
        line.subjectName === feeSubjectName ? signed(line.direction, occurred) : 0,
      ),
      billedInvoicePrice: invoiced(InvoiceStatus.issued),
      invoicingPrice: invoiced(InvoiceStatus.requested),
    }
  })
}

/** An invoice has been issued for money that hasn't come yet. */
export const isInvoicedAhead = (store: Store, contractId: string): boolean =>
  invoicesOf(store, contractId).some(
    ({ billId, status }) => status === InvoiceStatus.issued && stateOf(store, store.bills.get(billId)!).outstanding > 0,
  )
