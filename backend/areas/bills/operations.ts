import * as api from '@/areas/bills/api/operations'
import { NoteType } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { billMarks, isUrgeable } from '@/areas/bills/rules/billOperations'
import { periodRefusal } from '@/areas/bills/rules/period'
import { formatDay, formatPeriod } from '@/core/date'
import { formatYuan } from '@/core/money'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import type { Store } from '../../store'
import { submitForApproval } from '../approvals/actions'
import { anyContract } from '../contracts/find'
import { addFollowUp } from '../followUps/actions'
import { claimedOf } from '../payments/claims'
import { billVoidScene, summaryOf } from './approvals'
import { logBill } from './bills'
import { refuseVoiding } from './flows'
import { billToChange } from './changing'
import { findBill, isRefusedEntry, requirePeriod, requireReason } from './guards'
import type { Bill, Charge } from './model'
import { billsWith, isOfCharge, payerOf, stateOf, validFlows } from './state'
import { toBill, toBillRecord } from './views'

const NOBODY_TO_URGE = 506

function billToVoid(context: Context, id: string): Bill {
  const bill = billToChange(context, id, 'void')
  for (const flow of validFlows(context.store, bill)) refuseVoiding(context.store, flow)
  return bill
}

/** The order, reading or claim that has made it names other bills by now. Restored, it would be owed twice. */
function isBilledAnew(store: Store, bill: Bill): boolean {
  const id = bill.cause?.id
  const [order, reading, claim] = [store.workOrders.get(id), store.meterReadings.get(id), store.claims.get(id)]
  if (claim) {
    const others = store.bills.by('cause', id).filter(one => one !== bill && one.closed !== 'void')
    const billed = sumOf([bill, ...others], one => Math.abs(stateOf(store, one).total))
    return others.length > 0 && billed > claimedOf(claim)
  }
  const charged = order ? [...order.fees, ...(order.goodsFees ?? [])] : reading?.shares
  const isOnBill = (charge: Charge) => charge.billId === bill.id || bill.lines.some(line => isOfCharge(line, charge))
  return !!charged && !charged.some(({ charges }) => charges.some(isOnBill))
}

function recover({ id }: { id: string }, context: Context): void {
  const { store, me } = context
  const bill = billToChange(context, id, 'recover')
  const source =
    anyContract(store, bill.sourceId) ?? store.checkIns.get(bill.sourceId) ?? store.reservations.get(bill.sourceId)
  if (bill.closed === 'void' && source?.ended?.how === 'void') fail('账单所属的合同已作废，不可复原')
  if (bill.gaveWay || bill.isReplaced || isBilledAnew(store, bill)) fail('账单已计入退租结算或新的账单，不可复原')
  // Otherwise the company would pay for somebody else and never ask for it back.
  if (bill.closed === 'void' && bill.advances?.some(charge => !billsWith(store, charge).length))
    fail('代付费用已随账单取消，请先复原代付账单，或重新添加账单')
  Object.assign(bill, { closed: undefined, closeReason: undefined })
  logBill(store, bill, me.employee.empId, '账单复原')
}

export const operationHandlers = [
  answer(api.checkBillVoid, ({ id }, context) => void billToVoid(context, id)),

  answer(api.voidBill, ({ id, invalidReason }, context) => {
    const { store, me } = context
    const bill = billToVoid(context, id)
    const reason = requireReason(invalidReason, '请输入作废原因')
    const lines = [...summaryOf(store, bill, stateOf(store, bill).total), `作废原因：${reason}`]
    // What was never approved needs no approval to go.
    if (!isRefusedEntry(store, bill))
      return submitForApproval(store, billVoidScene, { by: me.employee, bizId: id, lines, data: { reason } })
    billVoidScene.passed!(store, { bizId: id, submitterId: me.employee.empId, data: { reason } })
    return { auditFlag: 0 as const }
  }),

  answer(api.markBadDebt, ({ id, badDebtReason }, context) => {
    const { store, me } = context
    const bill = billToChange(context, id, 'badDebt')
    Object.assign(bill, { closed: 'badDebt', closeReason: requireReason(badDebtReason, '请输入坏账原因') })
    logBill(store, bill, me.employee.empId, '标记坏账', `坏账原因：${bill.closeReason}`)
  }),

  answer(api.recoverBill, recover),

  answer(api.deleteBill, ({ id }, context) => {
    const bill = billToChange(context, id, 'delete')
    logBill(context.store, bill, context.me.employee.empId, '删除账单')
    context.store.bills.remove(bill)
  }),

  answer(api.lockBills, ({ billIdList, lockType, lockReason }, context) => {
    const { store, me } = context
    const reason = lockType ? requireReason(lockReason, '请输入锁定原因!') : ''
    for (const bill of billIdList.map(id => billToChange(context, id, 'lock'))) {
      if (bill.isLocked === !!lockType) fail(lockType ? '账单已锁定' : '账单未锁定')
      bill.isLocked = !!lockType
      const { empId } = me.employee
      const extras = { type: NoteType.lock, lockType, lockReason: reason }
      addFollowUp(store, {
        tenantId: bill.tenantId,
        family: 'bill',
        bizId: bill.id,
        empId,
        extras: { billNote: extras },
      })
      logBill(store, bill, empId, lockType ? '锁定账单' : '解锁账单', reason && `锁定原因：${reason}`)
    }
  }),

  answer(api.urgeBills, ({ billIdList, sendMsgType: channels }, context) => {
    const { store, me } = context
    requireRight(context, billMarks.dun)
    // Whoever has no phone number is reached by push alone.
    const bills = [...new Set(billIdList)]
      .map(id => findBill(context, id))
      .filter(bill => isUrgeable(toBill(context, { bill, state: stateOf(store, bill) })))
      .filter(bill => channels.includes('pushMsg') || payerOf(store, bill).payerPhone)
    if (!bills.length) fail('所选数据均不符合催收条件！', NOBODY_TO_URGE)
    for (const bill of bills) {
      bill.urges = [...bill.urges, { time: store.now(), empId: me.employee.empId, channels }]
      const { payerName, payerPhone } = payerOf(store, bill)
      const owed = formatYuan(stateOf(store, bill).outstanding)
      const text = `【${me.enterprise.name}】${payerName}您好，您的账单“${bill.name}”待缴${owed}，应缴日${formatDay(bill.due)}，请及时缴纳。`
      if (payerPhone && channels.includes('sms')) store.send({ to: payerPhone, text })
    }
  }),

  answer(api.editBillPeriod, ({ idList, beginTime, endTime, syncSameDetailPeriod }, context) => {
    const { store, me } = context
    const period = requirePeriod(beginTime, endTime)
    for (const id of idList) {
      const refusal = periodRefusal(toBillRecord(context, findBill(context, id)))
      if (refusal) fail(refusal)
      const bill = billToChange(context, id, 'edit')
      for (const line of bill.lines) {
        const follows = syncSameDetailPeriod && line.begin === bill.begin && line.end === bill.end
        if (follows) Object.assign(line, period)
      }
      const change = `${formatPeriod(bill.begin, bill.end)} 改为 ${formatPeriod(period.begin, period.end)}`
      Object.assign(bill, period)
      logBill(store, bill, me.employee.empId, '修改账单周期', change)
    }
  }),

  answer(api.billLabelList, (_query, { store, me }) => {
    const used = store.bills.all().flatMap(bill => (bill.tenantId === me.enterprise.tenantId ? bill.labels : []))
    return [...new Set(used)].map(name => ({ id: name, name }))
  }),

  answer(api.saveBillLabels, ({ billId, labelList }, context) => {
    requireRight(context, billMarks.edit)
    const bill = findBill(context, billId)
    if (bill.isLocked) fail('账单已锁定，请先解锁')
    bill.labels = [...new Set(labelList.map(label => label.trim()).filter(Boolean))]
  }),
]
