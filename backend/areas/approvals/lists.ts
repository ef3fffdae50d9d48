/*
 * Answers the lists of the approval centre: to decide, decided, submitted and copied. They share
 * one path: select filters the tenant's instances, newest first, page cuts out the wanted part,
 * and toRow shapes what is left. What tells the lists apart is their entry in belongs. The unread
 * count and marking as read use the same select, so they follow the same filters as the list of
 * copies.
 */
import {
  getCcmeDataStat,
  instanceKeyRead,
  listCcMeInstance,
  listMySubmitInstance,
  listMyTask,
  type ApprovalListQuery,
  type ApprovalRow,
} from '@/areas/approvals/api'
import { ApprovalList } from '@/areas/approvals/codes'
import { answer, type Context } from '../../context'
import { flag, is, isAmong, isWithinDays, newestFirst, page } from '../../queries'
import { departmentsBelow } from '../accounts/departments'
import type { ApprovalInstance } from './model'
import { sceneOf } from './scenes'
import { approvalOf, awaitedIds, currentNode } from './state'
import { toHead } from './views'

const copyFor = ({ copies }: ApprovalInstance, empId: string) => copies.find(copy => copy.empId === empId)

/**
 * The Record type demands an entry for each list, so a new ApprovalList value doesn't compile
 * until its test is written here.
 */
const belongs: Record<ApprovalList, (instance: ApprovalInstance, empId: string) => boolean> = {
  [ApprovalList.toDecide]: (instance, empId) => awaitedIds(instance).includes(empId),
  // One verdict in any node is enough. After an approval was sent back, it can therefore stand in
  // this list and in toDecide at the same time.
  [ApprovalList.decided]: ({ nodes }, empId) => nodes.some(({ verdicts }) => verdicts.some(one => one.empId === empId)),
  [ApprovalList.submitted]: ({ submitterId }, empId) => submitterId === empId,
  [ApprovalList.copied]: (instance, empId) => !!copyFor(instance, empId),
}

function select({ store, me }: Context, list: ApprovalList, query: ApprovalListQuery): ApprovalInstance[] {
  const { empId, tenantId } = me.employee
  const departments = departmentsBelow(store, query.submitterDeptId)
  // The trimmed keyword must occur whole, in the same case, in the title or in a single line; it
  // isn't matched across two of them.
  const keyword = query.fuzzyKeyword?.trim() ?? ''
  const found = store.approvals
    .by('tenant', tenantId)
    .filter(
      instance =>
        belongs[list](instance, empId) &&
        is(query.id, instance.id) &&
        is(query.bizScene, instance.scene) &&
        is(query.status, instance.status) &&
        is(query.submitterId, instance.submitterId) &&
        is(query.isViewed, flag(copyFor(instance, empId)?.isViewed)) &&
        is(query.isAuditReject, flag(currentNode(instance)?.sentBackBy)) &&
        isAmong(departments, instance.submitterDeptId) &&
        isWithinDays(instance.createTime, query.createTimeBegin, query.createTimeEnd) &&
        [instance.title, ...instance.lines].some(text => text.includes(keyword)),
    )
  // Sorted here, before paging, so that page one holds the newest of all matches.
  return newestFirst(found)
}

/**
 * The scene's facts are spread first, so the common fields win where names clash. The status is
 * that of this instance, while auditBizScene comes from the approval that approvalOf finds for the
 * record, which may be another one. Without a copy for the viewer, isViewed stays undefined.
 */
function toRow(context: Context, instance: ApprovalInstance): ApprovalRow {
  const { store, me } = context
  const copy = copyFor(instance, me.employee.empId)
  return {
    ...sceneOf(instance).facts?.(store, instance),
    ...toHead(context, instance),
    auditInstanceId: instance.id,
    bizId: instance.bizId,
    auditBizScene: approvalOf(store, instance.bizId)?.scene,
    auditStatus: instance.status,
    submitterDeptId: instance.submitterDeptId,
    isViewed: copy && flag(copy.isViewed),
  }
}

function pageOf(context: Context, list: ApprovalList, query: ApprovalListQuery) {
  // Only the records of the wanted page become rows, so scene facts aren't gathered for the
  // others.
  const { records, ...totals } = page(select(context, list, query), query)
  return { ...totals, records: records.map(instance => toRow(context, instance)) }
}

/**
 * The zero comes after the spread and so overrides any isViewed in the query.
 */
const unreadCopies = (context: Context, query: ApprovalListQuery) =>
  select(context, ApprovalList.copied, { ...query, isViewed: 0 })

/**
 * listType goes through Number, so text works as well as a number. Any value other than decided
 * gives the list of open tasks.
 */
export const listHandlers = [
  answer(listMyTask, (query, context) =>
    pageOf(
      context,
      Number(query.listType) === ApprovalList.decided ? ApprovalList.decided : ApprovalList.toDecide,
      query,
    ),
  ),
  answer(listMySubmitInstance, (query, context) => pageOf(context, ApprovalList.submitted, query)),
  answer(listCcMeInstance, (query, context) => pageOf(context, ApprovalList.copied, query)),
  answer(getCcmeDataStat, (query, context) => ({ notViewTotal: unreadCopies(context, query).length })),
  answer(instanceKeyRead, (query, context) => {
    // The filtered array is complete before the first copy is marked, so the marking can't change
    // what is selected. The copied list holds only instances with a copy for this person, so the
    // lookup finds one.
    for (const instance of unreadCopies(context, query)) copyFor(instance, context.me.employee.empId)!.isViewed = true
  }),
]
