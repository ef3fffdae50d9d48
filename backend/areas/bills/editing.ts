import { AuditScene } from '@/areas/approvals/codes'
import { getBillBizTerm, getBillForEdit, saveBillEdit, type BillEdit } from '@/areas/bills/api/editing'
import { formatMoney } from '@/core/money'
import { answer, fail, type Context } from '../../context'
import type { Store } from '../../store'
import { approvalOf, awaitedIds } from '../approvals/state'
import { anyContract } from '../contracts/find'
import { summaryOf } from './approvals'
import { lineOn, logBill, takeBackCharges } from './bills'
import { nameAfter, payerIn, submitEntry, toLine } from './entering'
import { billToChange } from './changing'
import { findBill, isRefusedEntry, requireDay } from './guards'
import { isMergeable } from './merging'
import type { Bill, BillLine } from './model'
import { billsWith, isOfCharge, ownPayer, payerOf, stateOf } from './state'
import { toBillRecord } from './views'

/** An approver may correct a new bill while it is their turn. */
function billToEdit(context: Context, id: string): Bill {
  const { store, me } = context
  const approval = approvalOf(store, id)
  const isEditable = approval?.scene === AuditScene.billEntry && awaitedIds(approval).includes(me.employee.empId)
  return billToChange(context, id, isRefusedEntry(store, findBill(context, id)) ? 'resubmit' : 'edit', { isEditable })
}

/** What has been settled of a line stays: the line can't go, turn round or ask for less. */
function editedLines({ store }: Context, bill: Bill, { feeInfoList, deletedFeeIdList = [] }: BillEdit): BillLine[] {
  const before = stateOf(store, bill).lines
  const ids = feeInfoList.flatMap(({ id }) => id || [])
  const isDeleted = ({ id }: BillLine) => deletedFeeIdList.includes(id)
  if (before.some(({ line, open }) => open < line.money && isDeleted(line))) fail('已有结算记录的费用不可删除')
  // The form knows nothing of a line that somebody else has added meanwhile.
  const others = before.flatMap(({ line }) => (ids.includes(line.id) || isDeleted(line) ? [] : line))
  const edited = feeInfoList.map(sent => {
    const changed = toLine(sent, { min: 0 })
    if (!sent.id) return lineOn(bill, store.newId(), changed)
    const { line, open } = before.find(({ line }) => line.id === sent.id) ?? fail('费用明细不存在，请刷新后重试')
    const settled = line.money - open
    if (changed.money < settled) fail('费用金额须大于当前费用已结算总金额')
    const isSameSubject = changed.subjectId === line.subjectId
    if (settled && (!isSameSubject || changed.direction !== line.direction))
      fail('已有结算记录的费用不可修改科目或收支类型')
    return { ...line, ...changed, subjectName: isSameSubject ? line.subjectName : changed.subjectName }
  })
  return [...edited, ...others]
}

/** What somebody else owes for an expense is corrected and deleted with it, as long as nothing has happened to it. */
function correctAdvances(store: Store, bill: Bill, lines: BillLine[], empId: string): void {
  for (const advance of bill.advances ?? []) {
    const [was, now = 0] = [bill.lines, lines].map(all => all.find(({ id }) => id === advance.expenseId)?.money)
    const [owed, ...parts] = billsWith(store, advance)
    if (!owed || was === now || parts.length || !isMergeable(store, owed)) continue
    const { line, open } = stateOf(store, owed).lines.find(one => isOfCharge(one.line, advance))!
    if (line.money !== was || open !== was) continue
    if (now) line.money = now
    else if (takeBackCharges(store, [advance])) bill.advances = bill.advances!.filter(one => one !== advance)
    else continue
    const outcome = now ? `代付费用改为 ${formatMoney(now)}` : '代付费用已取消'
    logBill(store, owed, empId, '代付', `账单${bill.number}已修改，${outcome}`)
  }
}

export const editingHandlers = [
  answer(getBillForEdit, ({ id }, context) => {
    const bill = billToEdit(context, id)
    // The form sends the number back, so it needs all of it.
    const { payerPhone } = payerOf(context.store, bill)
    return { ...toBillRecord(context, bill), payerPhone, endTime: bill.end }
  }),

  answer(getBillBizTerm, ({ bizId }, { store, me }) => {
    const contract = anyContract(store, bizId)
    return contract?.tenantId === me.enterprise.tenantId
      ? { beginTime: contract.begin, endTime: contract.end }
      : undefined
  }),

  answer(saveBillEdit, (form, context) => {
    const { store, me } = context
    const bill = billToEdit(context, form.id)
    const before = stateOf(store, bill).total
    const lines = editedLines(context, bill, form)
    correctAdvances(store, bill, lines, me.employee.empId)
    Object.assign(bill, {
      name: bill.name === nameAfter(bill.lines) ? nameAfter(lines) : bill.name,
      lines,
      payer: ownPayer(store, bill, payerIn(form)),
      due: requireDay(form.predictTime, '应收/付日期'),
      comment: form.comment,
      deptId: form.deptId,
      maintainerId: form.maintainerId,
      fileIds: form.billAnnexIdList,
    })
    const after = stateOf(store, bill).total
    const change = before === after ? '' : `账单金额由 ${formatMoney(before)} 改为 ${formatMoney(after)}`
    logBill(store, bill, me.employee.empId, '编辑账单', change)
    const approval = approvalOf(store, bill.id)
    if (approval?.scene === AuditScene.billEntry && awaitedIds(approval).length)
      approval.lines = summaryOf(store, bill, after)
    return isRefusedEntry(store, bill) ? submitEntry(context, bill) : { auditFlag: 0 as const }
  }),
]
