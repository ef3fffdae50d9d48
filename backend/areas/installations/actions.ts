/*
 * Changes device contracts, their payment stages and installation reports in the store, and builds
 * the outside pages for signing a contract and handling a report. applyForContract stores an
 * unsigned contract; signContract stamps it and adds its stages, and only then does fileReport
 * accept rooms against it. A report is filed as pending, and dispatching, completing or cancelling
 * it moves its status on. None of these functions looks at who is asking, so callers settle rights
 * and ownership first.
 */
import { flag } from '../../queries'
import type { Application, DeviceTerms, ReportForm } from '@/areas/installations/api'
import { DeviceContractStatus, ReportStatus } from '@/areas/installations/codes'
import { describeDevices, reporterOf, reporterRules, termOf } from '@/areas/installations/rules/reports'
import { StepType } from '@/areas/workOrders/codes'
import { formatMoment } from '@/core/date'
import { formatYuan } from '@/core/money'
import { addDays, addMonths, today } from '../../clock'
import { fail } from '../../context'
import type { Store } from '../../store'
import { placeOf } from '../houses/whereabouts'
import { outsidePage } from '../outside/pages'
import type { Offer, Report, StoredContract } from './model'
import { contractStatus, isReported, reportedRooms } from './state'

/**
 * The term is counted from today at each call. Eight stages of 3 months give 24 months, shown as
 * 2年; 10 months would be shown as 10个月.
 */
export function termsOf(store: Store, { reportDeviceList, price, stageNum, payPattern, payType }: Offer): DeviceTerms {
  const months = stageNum * payPattern
  // The last day belongs to the term: twelve months from 1 March end on the last day of February.
  const term = { beginTime: today(store), endTime: addDays(addMonths(today(store), months), -1) }
  return {
    reportDeviceList,
    price,
    stageNum,
    payPattern,
    payType,
    ...term,
    signPeriod: months % 12 ? `${months}个月` : `${months / 12}年`,
  }
}

function requireReporter(form: Application | Pick<ReportForm, 'reporterName' | 'reporterPhone'>) {
  // A rule either tests the whole form or names a field that must be filled; the first one broken
  // supplies the message.
  const broken = reporterRules.find(rule => ('test' in rule ? !rule.test(form) : !form[rule.field]))
  return broken ? fail(broken.message) : { reporterName: form.reporterName, reporterPhone: form.reporterPhone }
}

/**
 * The reporter is checked while the record is being built, so a broken rule stores nothing. The
 * terms are fixed here, so a later signing doesn't move the dates.
 */
export function applyForContract(store: Store, tenantId: string, offer: Offer, form: Application): StoredContract {
  const { includeRooms, reporterCertificateType, reporterCertificateNo } = form
  return store.deviceContracts.add({
    ...{ id: store.newId(), tenantId, terms: termsOf(store, offer), createTime: store.now(), isVoid: false },
    ...{ ...requireReporter(form), includeRooms, reporterCertificateType, reporterCertificateNo },
  })
}

/** The price falls due in equal stages; the first takes what doesn't divide. */
export function signContract(store: Store, contract: StoredContract): void {
  const { price, stageNum, payPattern, beginTime } = contract.terms
  const total = price * contract.includeRooms
  contract.signTime = store.now()
  // Five rooms at 58,000 over 12 stages make 290,000: the first stage is 24,166 + 8 = 24,174 and
  // the others 24,166 each. Due dates count from beginTime, not from signing. Each call adds a
  // full set of stages, so a contract must be signed only once.
  for (let index = 0; index < stageNum; index++)
    store.deviceStages.add({
      ...{ id: store.newId(), contractId: contract.id, period: index + 1, fees: [] },
      predictTime: addMonths(beginTime, index * payPattern),
      totalMoney: Math.floor(total / stageNum) + (index ? 0 : total % stageNum),
    })
}

/** The document, which is signed there for as long as it waits for that. */
export const contractPage = outsidePage('deviceContract', (store, { id }: { id: string }) => {
  const contract = store.deviceContracts.get(id)!
  // Being void outranks being signed in the closing text. Both actions change the stored contract
  // itself.
  const { terms, includeRooms, signTime, isVoid } = contract
  return {
    title: '智能设备租赁合同',
    amount: terms.price * includeRooms,
    facts: [
      ['报装人', reporterOf(contract)],
      ['设备', describeDevices(terms.reportDeviceList)],
      ['合同周期', termOf(terms)],
      ['房源数量', `${includeRooms}间`],
      ['单价', `${formatYuan(terms.price)}/间，分${terms.stageNum}期`],
    ],
    closed: isVoid ? '合同已作废' : signTime ? `已于${formatMoment(signTime)}签署` : undefined,
    actions: {
      sign: { label: '确认签署', run: () => (signContract(store, contract), '签署成功') },
      refuse: { label: '拒绝签署', declines: true, run: () => ((contract.isVoid = true), '已拒绝签署') },
    },
  }
})

const SUPPLIER = { name: '设备供应商', phone: '13700002000' }

function addStep(
  store: Store,
  report: Report,
  type: StepType,
  comment: string,
  currentHandlerName?: string,
  createrName = SUPPLIER.name,
): void {
  const author = { createrId: '', createrName, isManual: flag(false), createTime: store.now() }
  // New steps go to the front, so the history reads newest first.
  report.steps.unshift({ id: store.newId(), type, comment, currentHandlerName, picVideoList: [], ...author })
}

export function dispatchReport(store: Store, report: Report, installer: string): void {
  // Read this before the status changes below: it tells a first dispatch from a hand-over to
  // another installer.
  const isFirst = report.status === ReportStatus.pending
  addStep(store, report, isFirst ? StepType.dispatched : StepType.handedOn, '安排上门安装', installer)
  report.status = ReportStatus.processing
}

/**
 * The rooms are freed by the status alone; roomIds stays as it was.
 */
export function cancelReport(store: Store, report: Report, reason: string, employee: string): void {
  addStep(store, report, StepType.note, `作废原因：${reason}`, undefined, employee)
  report.status = ReportStatus.invalid
}

/**
 * Adds no step, and a completed report goes on holding its rooms.
 */
export const completeReport = (report: Report): void => void (report.status = ReportStatus.completed)

/** The supplier handles reports outside the app. */
const supplierPage = outsidePage('deviceReport', (store, { id }: { id: string }) => {
  const report = store.deviceReports.get(id) ?? fail('报装申请已删除', 404)
  // A pending report can only be dispatched; one under way can be reassigned or completed.
  const isUnderWay = report.status === ReportStatus.processing
  return {
    title: '报装申请',
    facts: [
      ['报装人', reporterOf(report)],
      ['期望完成日期', report.visitFinishTime],
    ],
    paragraphs: report.roomIds.map(roomId => placeOf(store, roomId).fullAddress),
    closed: isUnderWay || report.status === ReportStatus.pending ? undefined : '该申请无需再处理',
    isReusable: true,
    fields: [{ name: 'installer', label: '安装师傅' }],
    actions: {
      dispatch: {
        label: isUnderWay ? '改派' : '指派',
        run: ({ installer = '' }) => (dispatchReport(store, report, installer), '已派单'),
      },
      ...(isUnderWay && { complete: { label: '安装完成', run: () => (completeReport(report), '已完成') } }),
    },
  }
})

/**
 * The link carries only the id, so the report must be stored before this is called.
 */
export const tellSupplier = (store: Store, { id }: Report): void =>
  store.send({ to: SUPPLIER.phone, text: `收到报装申请：${supplierPage.link(store, { id })}` })

type Filed = Pick<ReportForm, 'houseIdList' | 'reporterName' | 'reporterPhone' | 'visitFinishTime' | 'applyComment'>

/** With `before` that report is filed again. */
export function fileReport(store: Store, contract: StoredContract, form: Filed, before?: Report): Report {
  // A room listed twice counts once.
  const roomIds = [...new Set(form.houseIdList)]
  const left = contract.includeRooms - reportedRooms(store, contract).length
  // This looks across all contracts, and a report being filed again is still in the store, so its
  // rooms are free only if it was withdrawn or voided.
  const taken = roomIds.find(id => isReported(store, id))
  if (contractStatus(store, contract) !== DeviceContractStatus.inRent) fail('设备合同不在合约中')
  if (taken) fail(`${placeOf(store, taken).fullAddress}已报装`)
  if (roomIds.length > left) fail(`选择房源数不能超过${left}间！`)
  // The earlier report has to go first, as the new one takes over its id and steps. Links to it
  // therefore still work, while status and createTime start afresh.
  if (before) store.deviceReports.remove(before)
  return store.deviceReports.add({
    ...{
      id: before?.id ?? store.newId(),
      tenantId: contract.tenantId,
      contractId: contract.id,
      roomIds,
      ...requireReporter(form),
    },
    ...{ status: ReportStatus.pending, createTime: store.now(), steps: before?.steps ?? [] },
    ...{ visitFinishTime: form.visitFinishTime, applyComment: form.applyComment },
  })
}
