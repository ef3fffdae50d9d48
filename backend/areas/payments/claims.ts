// An expense claim from its submission to its bills.
import { AuditScene } from '@/areas/approvals/codes'
import type { Payer } from '@/areas/bills/api/bills'
import { BillStatus, FeeDirection, FlowStatus } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { payeeOf } from '@/areas/bills/rules/settlement'
import { ClaimStatus } from '@/areas/payments/codes'
import { paysClaimsAtOnce } from '@/areas/payments/rules/claims'
import { formatMoney, type Fen } from '@/core/money'
import { today } from '../../clock'
import { fail } from '../../context'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { cancelApproval, submitForApproval } from '../approvals/actions'
import { defineScene } from '../approvals/scenes'
import { approvalOf } from '../approvals/state'
import { addBill, collectBill, spreadOver, stateOf, voidBill, type NewBill, type Payment } from '../bills/bills'
import { nameAfter } from '../bills/entering'
import { refuseVoiding } from '../bills/flows'
import type { Bill } from '../bills/model'
import { validFlows } from '../bills/state'
import { sourceOfParty } from '../bills/targets'
import { staffOf } from '../houses/staff'
import { applyForPayment, endApplication, requirePayable, settleApplication } from './applications'
import type { Claim } from './model'

export const claimedOf = ({ lines }: Claim): Fen => sumOf(lines, line => line.money)

const billsOf = (store: Store, { id }: Claim): Bill[] =>
  store.bills.by('cause', id).filter(bill => bill.closed !== 'void')

export const billedOf = (store: Store, claim: Claim): Fen =>
  sumOf(billsOf(store, claim), bill => Math.abs(stateOf(store, bill).total))

export function claimStatus(store: Store, claim: Claim): ClaimStatus {
  const { how = 'pending' } = claim.decision ?? {}
  if (how !== 'agreed' && how !== 'completed') return ClaimStatus[how]
  const bills = billsOf(store, claim)
  const isBilled = how === 'completed' ? bills.length > 0 : billedOf(store, claim) >= claimedOf(claim)
  const isPaid = bills.every(bill => stateOf(store, bill).status === BillStatus.settled)
  return isBilled && isPaid ? ClaimStatus.completed : ClaimStatus.processing
}

export const claimScene = defineScene(AuditScene.reimbursement, {
  refused(store, { bizId }, how) {
    if (how !== 'rejected') return
    const { reason } = approvalOf(store, bizId)!.nodes.at(-1)!.verdicts.at(-1)!
    store.claims.get(bizId)!.decision = { how: 'refused', reason }
  },
  facts: (store, { bizId }) => ({ status: claimStatus(store, store.claims.get(bizId)!) }),
  isEditable: true,
})

export const summaryOfClaim = (store: Store, claim: Claim): string[] => [
  `申请人：${staffOf(store, claim.applicantId).name}`,
  `费用项：${nameAfter(claim.lines)}`,
  `报销金额：${formatMoney(claimedOf(claim), { unit: true })}`,
]

export type ClaimContent = Omit<Claim, 'id' | 'tenantId' | 'empId' | 'createTime' | 'decision'>

/** A new claim, or with `again` one that is made anew. */
export function submitClaim(store: Store, by: Employee, content: ClaimContent, again?: Claim): Claim {
  const id = again?.id ?? store.newId()
  const number = content.number || again?.number || `BX${id.slice(1)}`
  if (
    store.claims.by('tenant', by.tenantId).some(other => other !== again && !other.isDeleted && other.number === number)
  )
    fail('报销编号已存在')
  const made = {
    ...content,
    id,
    number,
    tenantId: by.tenantId,
    empId: by.empId,
    createTime: store.now(),
    decision: undefined,
  }
  const claim = again ? Object.assign(again, made) : store.claims.add(made)
  submitForApproval(store, claimScene, { by, bizId: id, lines: summaryOfClaim(store, claim) })
  return claim
}

/** A bill for the claim: over all that it asks, unless `own` says otherwise. */
export function billClaim(store: Store, claim: Claim, empId: string, own: Partial<NewBill> = {}): Bill {
  const claimed = claim.lines.map(({ subjectId, subjectName, money, begin, end, description: comment }) => ({
    subjectId,
    subjectName,
    direction: FeeDirection.pay,
    money,
    begin,
    end,
    comment,
  }))
  const { lines = claimed } = own
  const source = sourceOfParty[claim.party]!
  const bill = addBill(store, {
    tenantId: claim.tenantId,
    name: `报销：${nameAfter(lines)}`,
    source,
    sourceId: claim.targetId,
    roomIds: source === 'house' ? [claim.targetId] : [],
    customerId: '',
    payer: { ...claim.payee },
    deptId: claim.deptId,
    maintainerId: claim.applicantId,
    begin: Math.min(...lines.map(line => line.begin ?? today(store))),
    end: Math.max(...lines.map(line => line.end ?? today(store))),
    due: today(store),
    comment: claim.comment,
    fileIds: [...claim.fileIds],
    ...own,
    cause: { kind: 'reimbursement', id: claim.id },
    empId,
    lines,
  })
  if (billedOf(store, claim) > claimedOf(claim)) fail('账单金额合计不能超过报销金额')
  claim.decision ??= { how: 'agreed' }
  return bill
}

/** Books what was paid outside the platform on its open bills, also through an application that waits for it. */
export function completeClaim(store: Store, claim: Claim, payment: Payment): void {
  const rest = claimedOf(claim) - billedOf(store, claim)
  if (!billsOf(store, claim).length) billClaim(store, claim, payment.empId)
  else if (rest > 0) {
    // What was paid is the whole claim, also where only a part of it has been billed by hand.
    const { subjectId, subjectName } = claim.lines[0]!
    billClaim(store, claim, payment.empId, {
      lines: [{ subjectId, subjectName, direction: FeeDirection.pay, money: rest }],
    })
  }
  const paid = { ...payment, status: FlowStatus.toEnter }
  for (const bill of billsOf(store, claim)) {
    const application = store.paymentApplications.get(bill.paymentId)
    if (application) {
      requirePayable(store, application)
      settleApplication(store, application, paid)
    }
    if (stateOf(store, bill).status !== BillStatus.settled) collectBill(store, { ...paid, billId: bill.id })
  }
  claim.decision = { how: 'completed' }
}

/** It becomes a bill that is to be paid. */
export function agreeToClaim(store: Store, claim: Claim, by: Employee): void {
  const bill = billClaim(store, claim, by.empId)
  const payee = payeeOf(claim.payee as Payer, false)
  if (!decided(store, paysClaimsAtOnce, claim.deptId) || !payee.bankCardNo) return
  const settlings = spreadOver(stateOf(store, bill), bill.id)
  applyForPayment(store, by, { bill, settlings, payee, remarks: `报销单${claim.number}` })
}

/** Its bills go with it, unless money has left a wallet for them. */
export function voidClaim(store: Store, claim: Claim, empId: string): void {
  const reason = '报销单已作废'
  for (const bill of billsOf(store, claim)) {
    const application = store.paymentApplications.get(bill.paymentId)
    if (bill.isLocked) fail('报销账单已锁定，请先解锁')
    if (application) endApplication(store, application, empId, reason)
    for (const flow of validFlows(store, bill)) refuseVoiding(store, flow)
    cancelApproval(store, bill.id)
    voidBill(store, bill, empId, reason)
  }
  claim.decision = { how: 'void' }
}
