// Bills that are entered by hand.
import type { Payer } from '@/areas/bills/api/bills'
import {
  addBillRequest,
  batchAddBills,
  getBatchAddResult,
  getTaxSubjectIds,
  listHouseContracts,
  type BillAddForm,
  type BilledParty,
  type BillTerms,
  type SentLine,
} from '@/areas/bills/api/editing'
import { relateBillTarget } from '@/areas/bills/api/operations'
import { BillParty, FeeDirection } from '@/areas/bills/codes'
import type { BillOperation } from '@/areas/bills/rules/billOperations'
import { addingMarks } from '@/areas/bills/rules/parties'
import { payMethodTag, systemMethods } from '@/areas/fees/rules/payment'
import { requireAmount, requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { feeSubjectGroups } from '../../core/dictionaries'
import { nameOfDepartment } from '../accounts/departments'
import { needsApproval, submitForApproval } from '../approvals/actions'
import { findRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { bookByHand, entryScene, summaryOf } from './approvals'
import { addBill, logBill, type NewBill, type NewLine } from './bills'
import { billToChange, refuseRestricted } from './changing'
import { findBill, requireDay, requireMethod, requirePaidTime, requirePeriod } from './guards'
import { mergeLines } from './merging'
import type { Bill } from './model'
import { stateOf } from './state'
import { findTarget, standingOf, type Target } from './targets'
import { isDepositLine } from './totals'
import { addressOfBill } from './views'

export interface BillBatch {
  id: string
  tenantId: string
}

const subjects = feeSubjectGroups.flatMap(group => group.metaList)

export function toLine(sent: SentLine, { min = 1 } = {}): NewLine {
  const subject = subjects.find(({ id }) => id === sent.feeSubjectId) ?? fail('请选择费用科目')
  return {
    subjectId: subject.id,
    subjectName: subject.name,
    direction: sent.feeDirection === FeeDirection.receive ? FeeDirection.receive : FeeDirection.pay,
    money: requireAmount(sent.originalMoney, `${subject.name}金额`, { min }),
    ...(sent.beginTime && sent.endTime && requirePeriod(sent.beginTime, sent.endTime, '费用周期')),
    comment: sent.comment,
  }
}

export const nameAfter = (lines: readonly Pick<NewLine, 'subjectName'>[]): string =>
  [...new Set(lines.map(line => line.subjectName))].join('、')

const relations: Partial<Record<BillParty, BillOperation>> = {
  [BillParty.house]: 'relateHouse',
  [BillParty.tenant]: 'relateTenant',
  [BillParty.owner]: 'relateOwner',
}

const payerFields = [
  'payerName',
  'payerPhone',
  'payerIdType',
  'payerIdNo',
  'paymentAccountType',
  'bankAccountType',
  'paymentAccount',
  'bankName',
  'branchBankName',
] as const

export const payerIn = (form: Partial<Pick<BilledParty, keyof Payer>>): Partial<Payer> =>
  Object.fromEntries(payerFields.map(field => [field, form[field] || undefined]))

export function submitEntry({ store, me }: Context, bill: Bill) {
  const lines = summaryOf(store, bill, stateOf(store, bill).total)
  return submitForApproval(store, entryScene, { by: me.employee, bizId: bill.id, lines })
}

/** Makes a bill of the lines, or adds them to the bill that the terms name. */
function place(context: Context, target: Target, terms: BillTerms, lines: NewLine[], more: Partial<NewBill>) {
  const { store, me } = context
  const { empId } = me.employee
  if (terms.ascriptionBillId) {
    // A refusal would have to take back a part of a bill.
    if (needsApproval(store, me.employee, entryScene)) fail('需要审批的账单不可合并到已有账单，请选择独立账单')
    requireRight(context, [...addingMarks.values()])
    refuseRestricted(context, findBill(context, terms.ascriptionBillId))
    const bill = mergeLines(store, target.sourceId, terms.ascriptionBillId, lines)
    Object.assign(bill, { comment: terms.comment, fileIds: [...(bill.fileIds ?? []), ...(more.fileIds ?? [])] })
    logBill(store, bill, empId, '添加费用', nameAfter(lines))
    return { bill, auditFlag: 0 as const, added: bill.lines.slice(-lines.length) }
  }
  const bill = addBill(store, {
    ...target,
    ...requirePeriod(terms.beginTime, terms.endTime),
    ...more,
    deptId: more.deptId || target.deptId,
    tenantId: me.enterprise.tenantId,
    name: nameAfter(lines),
    due: requireDay(terms.predictTime, '应收/付日期'),
    comment: terms.comment,
    empId,
    lines,
  })
  return { bill, ...submitEntry(context, bill), added: bill.lines }
}

function enter(context: Context, form: BillAddForm, target: Target, more: Partial<NewBill>) {
  const { store, me } = context
  const lines = form.feeInfoList.map(line => toLine(line))
  const { bill, added, auditFlag } = place(context, target, form, lines, { fileIds: form.fileIdList, ...more })

  const settled = added.filter((_line, index) => form.feeInfoList[index]!.isOccur)
  if (settled.length) {
    for (const { direction } of settled)
      requireRight(
        context,
        direction === FeeDirection.receive ? 'mk_finance_bill_sk' : 'mk_finance_bill_fk',
        '当前无收/付款权限，费用不可直接结算',
      )
    const settlings = settled.map(({ id, money }) => ({ billId: bill.id, lineId: id, money }))
    bookByHand(store, me.employee, settlings, {
      methodId: requireMethod(form.payInfo.paymentMethod, [...systemMethods, payMethodTag.related]),
      time: requirePaidTime(store, form.payInfo.practicalTime),
      note: form.payInfo.paymentNote,
      voucherIds: form.payInfo.voucherIdList,
    })
  }
  if (form.replacePayment && form.replaceInfo) {
    if (settled.length || lines.some(line => line.direction !== FeeDirection.pay)) fail('只有未结算的支出费用可以代付')
    const { bizType, bizId } = form.replaceInfo
    const owed = lines.map(line => ({ ...line, direction: FeeDirection.receive }))
    const advance = place(context, findTarget(context, bizType, bizId || undefined), form.replaceInfo, owed, {
      payer: bizId ? undefined : payerIn(form.replaceInfo),
    })
    const charges = advance.added.map(({ id }, index) => ({
      ...{ billId: advance.bill.id, lineId: id },
      expenseId: added[index]!.id,
    }))
    bill.advances = [...(bill.advances ?? []), ...charges]
    logBill(store, advance.bill, me.employee.empId, '代付', `由账单${bill.number}代付`)
    logBill(store, bill, me.employee.empId, '代付', `代付款项由账单${advance.bill.number}收回`)
  }
  return { id: bill.id, auditFlag }
}

const requireAdding = (context: Context, party: BillParty) =>
  requireRight(context, addingMarks.get(party) ?? fail('不支持该账单类型'))

function addOne(form: BillAddForm, context: Context) {
  requireAdding(context, form.bizType)
  const target = findTarget(context, form.bizType, form.bizType === BillParty.house ? form.houseId : form.bizId)
  return enter(context, form, target, {
    address: target.roomIds.length ? undefined : form.fullAddress,
    payer: target.customerId ? undefined : payerIn(form),
    deptId: form.deptId,
    maintainerId: form.maintainerId,
  })
}

function addBatch(form: BillAddForm, context: Context) {
  const { store, me } = context
  requireAdding(context, form.bizType)
  const targets = [...new Set(form.bizIdList)].map(id =>
    findTarget(context, form.bizType, id || fail('账单对象不存在')),
  )
  const single = { ...form, ascriptionBillId: '', replacePayment: 0 as const }
  for (const target of targets) enter(context, single, target, { payer: target.customerId ? undefined : payerIn(form) })
  const { id } = store.billBatches.add({ id: store.newId(), tenantId: me.enterprise.tenantId })
  return { id }
}

export const enteringHandlers = [
  answer(addBillRequest, addOne),
  answer(batchAddBills, addBatch),
  answer(getBatchAddResult, ({ id }, context) => {
    ownRecord(context, context.store.billBatches.get(id), '批量任务不存在')
    return { result: 2 }
  }),

  /** An owner's are asked for by the house, even where a room of it is meant. */
  answer(listHouseContracts, ({ houseId, bizType }, context) => {
    const { store, me } = context
    requireRight(context, [...addingMarks.values()])
    const { id, home } = findRoom(context, houseId)
    const isOwner = bizType === BillParty.owner
    const contracts = isOwner ? store.ownerContracts.by('home', id) : store.tenantContracts.by('room', id)
    return contracts
      .map(contract => {
        const customer = customerOf(store, contract)
        return {
          ...placeOf(store, isOwner ? home.id : id),
          bizId: contract.id,
          deptId: home.deptId,
          deptName: nameOfDepartment(store, home.deptId),
          name: customer.name,
          phone: phoneFor(me, isOwner ? 'owner' : 'tenant', contactOf(customer).phone),
          beginTime: contract.begin,
          endTime: contract.end,
          status: standingOf(store, contract),
        }
      })
      .sort((one, other) => one.status - other.status || one.beginTime - other.beginTime)
  }),

  /** A deposit bears no tax. */
  answer(getTaxSubjectIds, () => subjects.filter(({ id }) => !isDepositLine({ subjectId: id })).map(({ id }) => id)),

  answer(relateBillTarget, ({ id, relationType, houseId, bizId }, context) => {
    const { store, me } = context
    const bill = billToChange(context, id, relations[relationType] ?? fail('不支持该关联类型'))
    const target = findTarget(context, relationType, relationType === BillParty.house ? houseId : bizId)
    // A customer takes the place of the name that was typed.
    store.bills.change(bill, { ...target, address: undefined, ...(target.customerId && { payer: undefined }) })
    logBill(store, bill, me.employee.empId, '关联账单', addressOfBill(store, bill))
  }),
]
