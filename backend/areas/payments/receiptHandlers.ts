import { ReceiptStatus, ReceiptType } from '@/areas/bills/codes'
import {
  applyReceipt,
  getReceiptAuditView,
  getReceiptView,
  invalidReceipt,
  issueReceipt,
  listBillViewByIds,
  listReceipt,
  listReceiptItems,
  previewReceiptApply,
  rejectReceipt,
  removeReceipt,
  type ReceiptQuery,
  type ReceiptRecord,
} from '@/areas/payments/api/receipts'
import { PreIssue } from '@/areas/payments/codes'
import { receiptMarks } from '@/areas/payments/marks'
import { isRemovable } from '@/areas/payments/rules/receipts'
import type { ById } from '@/core/endpoint'
import type { Mark } from '@/core/marks'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { flag, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { needsApproval } from '../approvals/actions'
import { auditOf, auditStatusOf, takesPart } from '../approvals/state'
import { allOf, withinAmounts, withinDays } from '../bills/filters'
import { requireReason } from '../bills/guards'
import type { Receipt } from '../bills/records'
import { keepersOf, payerOf } from '../bills/state'
import { billToRead } from '../bills/viewHandlers'
import { addressOfBill, partyOf, toBillRecord } from '../bills/views'
import { anyRoom } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { departmentOfEmployee } from '../accounts/departments'
import { chosen, equal, inDepartment, mentioning } from './filters'
import {
  applyForReceipt,
  billWithLine,
  issue,
  itemOf,
  receiptScene,
  requireAwaitingIssue,
  totalOf,
  voidReceipt,
} from './receipts'

const applyingMarks: Mark[] = ['mk_finance_bill_ksj', 'mk_finance_bill_flow_ksj']

const firstBill = (store: Store, { lines }: Receipt) => store.bills.known(lines[0]!.billId)!
const preIssueOf = ({ isPreIssued }: Receipt) => (isPreIssued ? PreIssue.yes : PreIssue.no)

const signet = (text: string, color: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200" fill="${color}" text-anchor="middle">` +
      `<circle cx="100" cy="100" r="94" fill="none" stroke="${color}" stroke-width="6"/>` +
      `<text x="100" y="98" font-size="56">★</text><text x="100" y="142" font-size="26">${text}</text></svg>`,
  )}`

function toReceipt({ store, me }: Context, receipt: Receipt): ReceiptRecord {
  const bill = firstBill(store, receipt)
  const room = anyRoom(store, bill.roomIds[0])
  return {
    ...receipt.customer,
    ...receipt.notice,
    ...auditOf(store, me, receipt.id),
    id: receipt.id,
    status: receipt.status,
    receiptType: receipt.type,
    isPreIssue: preIssueOf(receipt),
    isDelete: flag(receipt.isDeleted),
    comment: receipt.comment,
    [receipt.status === ReceiptStatus.void ? 'invalidComment' : 'rejectComment']: receipt.reason,
    deptId: keepersOf(store, bill).deptId,
    applyEmpName: staffOf(store, receipt.empId).name,
    applyTime: receipt.createTime,
    billInfoList: [...new Set(receipt.lines.map(line => line.billId))].map(billId => ({ billId })),
    jumpHouseId: room?.id,
    houseType: room?.home.houseType,
    issueSignet: signet('收据专用章', '#d9272e'),
    invalidSignet: signet('已作废', '#777777'),
    receiptDetailList: receipt.lines.map(({ billId, lineId, subjectName, money, measurementInfo }) => ({
      occurredMoney: 0,
      availableAmount: 0,
      ...itemOf(store, store.bills.known(billId)!, lineId, receipt),
      id: lineId,
      feeSubjectName: subjectName,
      issueMoney: money,
      measurementInfo,
    })),
  }
}

function select({ store, me }: Context, query: ReceiptQuery): Receipt[] {
  const keepers = (one: Receipt) => keepersOf(store, firstBill(store, one))
  return newestFirst(store.receipts.all()).filter(
    allOf<Receipt>(
      one => one.tenantId === me.enterprise.tenantId && !one.isDeleted,
      equal(query.id, one => one.id),
      equal(query.status, one => one.status),
      equal(query.receiptType, one => one.type),
      equal(query.isPreIssue, preIssueOf),
      equal(query.auditStatus, one => auditStatusOf(store, one.id)),
      equal(query.billType, one => partyOf[firstBill(store, one).source]),
      equal(query.billMaintainerId, one => keepers(one).maintainerId),
      equal(query.receiptApplyEmpId, one => one.empId),
      inDepartment(store, query.billDeptId, one => keepers(one).deptId),
      inDepartment(store, query.receiptApplyDeptId, one => departmentOfEmployee(store, one.empId)),
      withinAmounts(query.minTotalMoney, query.maxTotalMoney, totalOf),
      withinDays(query.applyBeginTime, query.applyEndTime, one => one.createTime),
      withinDays(query.issueBeginTime, query.issueEndTime, one => one.issued?.time),
      mentioning(query.fuzzyKeyword, one => [...Object.values(one.customer), one.id]),
    ),
  )
}

function view({ id }: ById, context: Context): ReceiptRecord {
  const receipt = ownRecord(context, context.store.receipts.get(id), '收据不存在')
  if (!takesPart(context, id)) requireRight(context, [...receiptMarks, ...applyingMarks])
  return toReceipt(context, receipt)
}

function receiptToChange(context: Context, id: string, mark: Mark): Receipt {
  requireRight(context, mark)
  const receipt = ownRecord(context, context.store.receipts.get(id), '收据不存在')
  return receipt.isDeleted ? fail('收据已删除', 404) : receipt
}

export const receiptHandlers = [
  answer(listReceipt, (query, context) => {
    requireRight(context, receiptMarks)
    const found = page(select(context, query), query)
    return { ...found, records: found.records.map(one => toReceipt(context, one)) }
  }),
  answer(getReceiptView, view),
  answer(getReceiptAuditView, view),
  answer(listReceiptItems, (query, context) => view(query, context).receiptDetailList),
  answer(listBillViewByIds, ({ idList }, context) =>
    chosen(idList, id => toBillRecord(context, billToRead(context, id))),
  ),

  answer(previewReceiptApply, ({ idList }, context) => {
    const { store, me } = context
    requireRight(context, applyingMarks)
    const lines = chosen(idList, id => ({ id, bill: billWithLine(store, me.enterprise.tenantId, id) }))
    const { bill } = lines[0]!
    const { payerName, payerPhone, enterpriseName } = payerOf(store, bill)
    return {
      receiptType: ReceiptType.electronic,
      customerName: enterpriseName ?? payerName,
      customerPhone: payerPhone,
      fullAddress: addressOfBill(store, bill),
      isSmsNotify: 0,
      isEmailNotify: 0,
      notifyPhone: payerPhone,
      deptId: keepersOf(store, bill).deptId,
      isApprovalFlow: flag(needsApproval(store, me.employee, receiptScene)),
      receiptDetailList: lines.map(line => itemOf(store, line.bill, line.id)!),
    }
  }),

  answer(applyReceipt, (form, context) => {
    requireRight(context, applyingMarks)
    return applyForReceipt(context.store, context.me.employee, form, form.receiptApplyDetailList).id
  }),

  answer(issueReceipt, (form, context) => {
    const receipt = receiptToChange(context, form.id, 'mk_finance_receipt_sjgl_qrkj')
    issue(context.store, receipt, context.me.employee.empId, form, form.receiptIssueDetailList)
  }),

  answer(rejectReceipt, ({ idList, rejectComment }, context) => {
    for (const receipt of chosen(idList, id => receiptToChange(context, id, 'mk_finance_receipt_sjgl_jjkj'))) {
      requireAwaitingIssue(context.store, receipt)
      Object.assign(receipt, { status: ReceiptStatus.refused, reason: requireReason(rejectComment, '请输入拒绝原因') })
    }
  }),

  answer(invalidReceipt, ({ id, invalidComment, ...notice }, context) => {
    const receipt = receiptToChange(context, id, 'mk_finance_receipt_sjgl_zf')
    voidReceipt(context.store, receipt, requireReason(invalidComment, '请输入作废原因'), notice)
  }),

  answer(removeReceipt, ({ id }, context) => {
    const receipt = receiptToChange(context, id, 'mk_finance_receipt_sjgl_sc')
    if (!isRemovable({ status: receipt.status, auditStatus: auditStatusOf(context.store, id) })) fail('该收据不可删除')
    receipt.isDeleted = true
  }),
]
