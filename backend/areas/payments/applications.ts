import { AuditScene } from '@/areas/approvals/codes'
import type { PayeeInfo } from '@/areas/bills/api/settlement'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import type { Fen } from '@/core/money'
import { fail } from '../../context'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { submitForApproval } from '../approvals/actions'
import { defineScene } from '../approvals/scenes'
import { summaryOf } from '../bills/approvals'
import { checkedParts, holdBill, logBill, type Settling } from '../bills/bills'
import type { Bill } from '../bills/model'

/** A request to pay a bill. It holds the bill until it is paid or given up, also while it stands refused. */
export interface PaymentApplication {
  id: string
  tenantId: string
  billId: string
  /** What is booked on the bill once it is paid. */
  settlings: Settling[]
  /** What leaves the company; without sign. */
  money: Fen
  payee: PayeeInfo
  /** Where it is paid from the shop's wallet into another. */
  toWalletId?: string
  remarks?: string
  fileIds?: string[]
  empId: string
  createTime: number
}

export const applicationScene = defineScene(AuditScene.paymentApply)

export type NewApplication = { bill: Bill } & Pick<
  PaymentApplication,
  'settlings' | 'payee' | 'toWalletId' | 'remarks' | 'fileIds'
>

export function applyForPayment(store: Store, by: Employee, { bill, ...request }: NewApplication) {
  const net = sumOf(checkedParts(store, request.settlings), part => signed(part.direction, part.money))
  if (net >= 0) fail('申请付款金额须大于0')
  const { id } = store.paymentApplications.add({
    ...request,
    id: store.newId(),
    tenantId: bill.tenantId,
    billId: bill.id,
    money: -net,
    empId: by.empId,
    createTime: store.now(),
  })
  holdBill(store, bill.id, id)
  logBill(store, bill, by.empId, '申请付款', `收款人：${request.payee.name}`)
  const lines = summaryOf(store, bill, net)
  return { id, ...submitForApproval(store, applicationScene, { by, bizId: id, alsoAbout: [bill.id], lines }) }
}
