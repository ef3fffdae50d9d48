import { isRefused } from '@/areas/approvals/rules/audit'
import { BillParty, FeeDirection } from '@/areas/bills/codes'
import { systemMethods } from '@/areas/fees/rules/payment'
import {
  addReimbursement,
  addReimbursementBill,
  batchInvalidReimbursement,
  batchOperateReimbursement,
  deleteReimbursement,
  editReimbursement,
  invalidReimbursement,
  operateReimbursement,
  reapplyReimbursement,
  updateExpenses,
  type ClaimBillForm,
  type ClaimForm,
  type ClaimOperation,
  type ClaimPayInfo,
  type SentExpense,
} from '@/areas/payments/api/claims'
import { ClaimStatus, ClaimVerdict } from '@/areas/payments/codes'
import { awaitsVerdict, batchVoidRefusal, CLAIM_NUMBER, isBillable, isWithdrawn } from '@/areas/payments/rules/claims'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { makesNumbers } from '../../core/companySettings'
import type { Store } from '../../store'
import { colleagues, departmentsBelow, departmentTree } from '../accounts/departments'
import { approvalOf, awaitedIds } from '../approvals/state'
import { bookByHand } from '../bills/approvals'
import { payerIn, toLine } from '../bills/entering'
import { requireDay, requireMethod, requirePaidTime, requireReason } from '../bills/guards'
import { findTarget } from '../bills/targets'
import { findClaim, isOpenTo, standingOf } from './claimLists'
import { agreeToClaim, billClaim, claimStatus, completeClaim, submitClaim, summaryOfClaim, voidClaim } from './claims'
import { chosen } from './filters'
import type { Claim, ClaimLine } from './model'

function toExpenses(store: Store, sent: SentExpense[] | undefined): ClaimLine[] {
  if (!sent?.length) fail('请添加费用项')
  return sent.map(({ id, feeSubjectId = '', originalMoney = 0, beginTime, endTime, ...expense }) => {
    const spentOn = requireDay(expense.expendTime, '支出日期')
    const line = toLine({ feeSubjectId, feeDirection: FeeDirection.pay, originalMoney, beginTime, endTime })
    const { subjectId, subjectName, money, begin = spentOn, end = spentOn } = line
    const { costDescription: description = '', fileIdList: fileIds = [] } = expense
    return { id: id || store.newId(), subjectId, subjectName, money, spentOn, begin, end, description, fileIds }
  })
}

function partiesIn(context: Context, form: ClaimForm | ClaimBillForm) {
  const { store, me } = context
  const { tenantId } = me.enterprise
  const { bizType: party, applyDeptId: deptId, applyId: applicantId } = form
  const target = findTarget(context, party, party === BillParty.house ? form.houseId : form.projectId)
  if (!departmentsBelow(store, departmentTree(store, tenantId).id).includes(deptId)) fail('请选择所属门店！')
  if (!colleagues(store, tenantId).some(({ empId }) => empId === applicantId)) fail('请选择申请人')
  return { party, target, deptId, applicantId, payee: payerIn(form) }
}

function submit(form: ClaimForm, context: Context, again?: Claim) {
  const { store, me } = context
  const { target, ...parties } = partiesIn(context, form)
  const content = {
    ...parties,
    targetId: target.sourceId,
    number: makesNumbers(store, CLAIM_NUMBER, parties.deptId) ? '' : (form.reimbursementNo ?? ''),
    lines: toExpenses(store, form.feeInfoList),
    comment: form.comment ?? '',
    fileIds: form.fileIdList,
  }
  return { id: submitClaim(store, me.employee, content, again).id }
}

function paymentOf({ store, me }: Context, info: ClaimPayInfo | undefined) {
  return {
    empId: me.employee.empId,
    methodId: requireMethod(info?.paymentMethod, systemMethods),
    time: requirePaidTime(store, info?.practicalTime),
    note: info?.paymentNote,
    voucherIds: info?.voucherIdList,
  }
}

function decide(claim: Claim, operation: ClaimOperation, context: Context): void {
  const { store, me } = context
  const agrees = operation.operationResult === ClaimVerdict.agree
  requireRight(context, agrees ? 'mk_fin_reimbursement_tybx' : 'mk_fin_reimbursement_jjbx')
  if (!awaitsVerdict(standingOf(store, claim))) fail(`报销单${claim.number}已处理或尚未审批通过`)
  if (!agrees) claim.decision = { how: 'refused', reason: requireReason(operation.operationComment, '请输入拒绝理由') }
  else if (operation.isOccur) completeClaim(store, claim, paymentOf(context, operation.payInfo))
  else agreeToClaim(store, claim, me.employee)
}

function invalidate(idList: string[], context: Context): void {
  const { store, me } = context
  requireRight(context, 'mk_fin_reimbursement_zf')
  const claims = chosen(idList, id => findClaim(context, id))
  const refusal = batchVoidRefusal(claims.map(claim => standingOf(store, claim)))
  if (refusal) fail(refusal)
  for (const claim of claims) voidClaim(store, claim, me.employee.empId)
}

/** The approval of the claim, while it waits for this person. */
function awaitingMe({ store, me }: Context, { id }: Claim) {
  const approval = approvalOf(store, id)
  return approval && awaitedIds(approval).includes(me.employee.empId) ? approval : undefined
}

export const claimHandlers = [
  answer(addReimbursement, (form, context) => {
    requireRight(context, 'mk_fin_reimbursement')
    return submit(form, context)
  }),

  answer(reapplyReimbursement, (form, context) => {
    const claim = findClaim(context, form.id)
    const standing = standingOf(context.store, claim)
    if (!isWithdrawn(standing)) requireRight(context, 'mk_fin_reimbursement_cxsqbx')
    const isOver =
      standing.status === ClaimStatus.refused || standing.status === ClaimStatus.void || isRefused(standing)
    return isOver && isOpenTo(context, claim) ? submit(form, context, claim) : fail('该报销单不可重新申请')
  }),

  answer(editReimbursement, ({ id, comment, fileIdList }, context) => {
    const claim = findClaim(context, id)
    if (!isOpenTo(context, claim) && !awaitingMe(context, claim)) fail('暂无权限，请联系管理员')
    if (claimStatus(context.store, claim) !== ClaimStatus.pending) fail('已处理的报销单不可修改')
    Object.assign(claim, { comment: comment ?? claim.comment, fileIds: fileIdList ?? claim.fileIds })
  }),

  answer(updateExpenses, ({ reimbursementId, feeInfoList }, context) => {
    const claim = findClaim(context, reimbursementId)
    const approval = awaitingMe(context, claim) ?? fail('只有当前审批人可以修改费用项')
    claim.lines = toExpenses(context.store, feeInfoList)
    approval.lines = summaryOfClaim(context.store, claim)
  }),

  answer(operateReimbursement, ({ id, ...operation }, context) => {
    const claim = findClaim(context, id)
    const isAgreed = claimStatus(context.store, claim) === ClaimStatus.processing
    if (!isAgreed || !operation.isOccur) return decide(claim, operation, context)
    requireRight(context, 'mk_fin_reimbursement_wcbx')
    completeClaim(context.store, claim, paymentOf(context, operation.payInfo))
  }),
  answer(batchOperateReimbursement, ({ idList, ...operation }, context) => {
    for (const claim of chosen(idList, id => findClaim(context, id))) decide(claim, operation, context)
  }),

  answer(invalidReimbursement, ({ id }, context) => invalidate([id], context)),
  answer(batchInvalidReimbursement, ({ idList }, context) => invalidate(idList, context)),

  answer(deleteReimbursement, ({ id }, context) => {
    requireRight(context, 'mk_fin_reimbursement_sc')
    const claim = findClaim(context, id)
    if (claim.decision?.how !== 'void') fail('只有已作废的报销单可以删除')
    claim.isDeleted = true
  }),

  answer(addReimbursementBill, ({ reimbursementId, billAddForm: form }, context) => {
    const { store, me } = context
    requireRight(context, 'mk_fin_reimbursement_tybx')
    const claim = findClaim(context, reimbursementId)
    if (!isBillable(standingOf(store, claim))) fail('该报销单不可再生成账单')
    const { target, deptId, applicantId, payee } = partiesIn(context, form)
    const bill = billClaim(store, claim, me.employee.empId, {
      ...target,
      deptId,
      maintainerId: applicantId,
      payer: payee,
      due: requireDay(form.predictTime, '预计付款日期'),
      comment: form.comment,
      fileIds: form.fileIdList,
      lines: form.feeInfoList.map(line => toLine({ ...line, feeDirection: FeeDirection.pay })),
    })
    const paid = bill.lines.filter((_line, index) => form.feeInfoList[index]!.isOccur)
    const settlings = paid.map(({ id, money }) => ({ billId: bill.id, lineId: id, money }))
    if (paid.length) bookByHand(store, me.employee, settlings, paymentOf(context, form.payInfo))
  }),
]
