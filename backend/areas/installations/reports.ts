/*
 * Answers requests about installation reports, from filing and viewing to withdrawing, voiding and
 * deleting. A request for one report goes through findReport, which checks ownership and, for a
 * change, whether the operation is open to this user on this report. New and repeated filings
 * share file, which stores the report and then messages the supplier.
 */
import {
  addReport,
  countReports,
  deleteReport,
  listReports,
  resubmitReport,
  viewReport,
  voidReport,
  withdrawReport,
  type DeviceReport,
  type ReportForm,
} from '@/areas/installations/api'
import { ReportStatus } from '@/areas/installations/codes'
import { reporterOf, reportMarks, reportOperations, type ReportOperation } from '@/areas/installations/rules/reports'
import { listInstallationFollowUps } from '@/areas/workOrders/api/orders'
import { pick } from '@/core/copy'
import { requireRight, withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { is, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { findRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { cancelReport, fileReport, tellSupplier } from './actions'
import { findDeviceContract } from './contracts'
import type { Report } from './model'
import { holdsRooms, isReported, reportedRooms } from './state'

function findReport(context: Context, id: string, operation?: ReportOperation): Report {
  const report = ownRecord(context, context.store.deviceReports.get(id), '报装申请不存在')
  // Plain reading passes no operation and skips this test. The list of operations doesn't say why
  // one is absent, hence the message that covers both reasons.
  const isAllowed = !operation || reportOperations(report, context.me.marks).some(({ type }) => type === operation)
  return isAllowed ? report : fail('暂无权限，或报装申请的状态已变化')
}

/**
 * Only fields named here are copied to the view, so tenantId and steps stay out of it.
 */
const shown = [
  ...(['id', 'status', 'contractId', 'reporterName', 'reporterPhone'] as const),
  ...(['visitFinishTime', 'applyComment', 'createTime'] as const),
]

function toView(store: Store, report: Report): DeviceReport {
  const { contractId, roomIds } = report
  // In the view includeRooms means what the contract has left: 8 with 5 held gives 3.
  // dealHouseIdList names rooms of a withdrawn or voided report that another report has since
  // taken; a report still holding its rooms would find itself, so it gets an empty list.
  const contract = store.deviceContracts.get(contractId)!
  const houseInfoList = roomIds.map(id => ({ id, fullAddress: placeOf(store, id).fullAddress }))
  return {
    ...pick(report, shown),
    bizType: 1,
    houseIdList: roomIds,
    houseInfoList,
    signTime: contract.signTime,
    reportDeviceList: contract.terms.reportDeviceList,
    includeRooms: contract.includeRooms - reportedRooms(store, contract).length,
    fullAddressList: houseInfoList.map(({ fullAddress }) => fullAddress),
    dealHouseIdList: holdsRooms(report) ? [] : roomIds.filter(roomId => isReported(store, roomId)),
  }
}

/**
 * The view is built before filtering because the keyword is also matched against the addresses,
 * which only the view has.
 */
const select = ({ store, me }: Context, { id, fuzzyKeyword = '' }: { id?: string; fuzzyKeyword?: string }) =>
  newestFirst(store.deviceReports.by('tenant', me.enterprise.tenantId))
    .map(report => toView(store, report))
    .filter(report => is(id, report.id) && `${reporterOf(report)} ${report.fullAddressList}`.includes(fuzzyKeyword))

function file(context: Context, form: ReportForm, before?: Report): string {
  // The result is dropped; the call serves to check each room against the user before anything is
  // stored.
  for (const id of form.houseIdList) findRoom(context, id)
  const report = fileReport(context.store, findDeviceContract(context, form.contractId), form, before)
  tellSupplier(context.store, report)
  return report.id
}

export const reportHandlers = withRight(reportMarks, [
  answer(listReports, (query, context) =>
    page(
      select(context, query).filter(({ status }) => is(query.status, status)),
      query,
    ),
  ),
  answer(countReports, (query, context) => {
    // Every status gets an entry under its name, even at zero. The query's own status is not
    // applied, so total covers all of them.
    const reports = select(context, query)
    const counts = Object.entries(ReportStatus).map(([name, code]) => [
      name,
      reports.filter(({ status }) => status === code).length,
    ])
    return { ...Object.fromEntries(counts), total: reports.length }
  }),
  answer(viewReport, ({ id }, context) => toView(context.store, findReport(context, id))),
  answer(listInstallationFollowUps, ({ deviceReportId, ...query }, context) =>
    page(findReport(context, deviceReportId).steps, query),
  ),

  answer(addReport, (form, context) => {
    // Filing needs this right besides the group's own check; filing again relies on findReport
    // instead.
    requireRight(context, 'mk_smartdevice_reportingInstallation_tjbzsq')
    file(context, form)
  }),
  answer(resubmitReport, (form, context) => file(context, form, findReport(context, form.id, 'resubmit'))),
  answer(
    withdrawReport,
    ({ id }, context) => void (findReport(context, id, 'withdraw').status = ReportStatus.withdraw),
  ),
  answer(voidReport, ({ id, reason }, context) =>
    cancelReport(context.store, findReport(context, id, 'void'), reason, context.me.employee.name),
  ),
  answer(deleteReport, ({ id }, context) => context.store.deviceReports.remove(findReport(context, id, 'delete'))),
])
