import type { HouseOrRoom } from '@/areas/houses/api/records'
import type { Sex } from '@/areas/people/codes'
import { change, get, post, type ById, type IdName, type Page, type PageQuery } from '@/core/endpoint'
import type {
  Acceptance,
  Appraisal,
  Completion,
  Dispatch,
  Finisher,
  OrderEntry,
  OrderFollowUp,
  Person,
  Settlement,
  WorkOrder,
  WorkOrderEntry,
} from './records'

type Criterion = string | number | null
type DayRange = 'visitDate' | 'expectCompleteDate' | 'submitTime' | 'completeDate' | 'acceptDate' | 'practicalTime'

export type OrderCriteria = Partial<
  Record<`${DayRange}${'Start' | 'End'}` | `${'repair' | 'clean' | 'complaint' | 'universal'}TypeId`, string> &
    Record<'searchDeptId' | 'searchEmpId' | 'finisherDeptId' | 'finisherId' | 'acceptDeptId' | 'acceptUserId', string> &
    Record<'id' | 'channelSourceId' | 'fuzzyKeyword' | 'sort' | 'order', string> &
    Record<
      'status' | 'sourceType' | 'fuzzyQueryType' | 'searchDeptEmpType' | 'visitBeginTime' | 'visitEndTime',
      Criterion
    > &
    Record<'promotAuditStatus' | 'auditStatus' | 'isAppraisal' | 'settlementStatus', Criterion> &
    Record<'appraiseResult' | 'isLiable', Criterion> &
    Record<'goodsSubIdList' | 'bizSceneIdList', string[]>
>

/** The counts know some criteria of the list by other names. */
export type CountCriteria = Omit<OrderCriteria, 'searchDeptId' | 'searchEmpId' | 'goodsSubIdList'> & {
  deptId?: string
  maintainerId?: string
  goodsIdList?: string[]
}

export type OrderCounts = Record<'total' | 'pending' | 'processing' | 'acceptance' | 'completed' | 'cancel', number>

export type HouseOrderQuery = PageQuery & Partial<HouseOrRoom>

export type SlotQuery = Pick<
  OrderEntry,
  'sourceType' | 'houseId' | 'bizId' | 'subBizId' | 'visitDate' | 'visitBeginTime' | 'visitEndTime'
> & { workOrderId: string }

/** `auditFlag` 1: it waits for an approval. */
type Submitted = { auditFlag?: 0 | 1 } | undefined

/** General orders are read with POST, the others with GET. */
const reading = <Reply>(kind: string, name: string) =>
  kind === 'universal' ? post<ById, Reply>(`/app2b/${kind}/${name}`) : get<ById, Reply>(`/app2b/${kind}/${name}?id`)

const family = (kind: string) => ({
  list: post<OrderCriteria & PageQuery, Page<WorkOrder>>(`/app2b/${kind}/list`),
  counts: post<CountCriteria, OrderCounts>(`/app2b/${kind}/status_stat`),
  view: reading<WorkOrder>(kind, 'view'),
  add: change<OrderEntry, Submitted>(`/app2b/${kind}/add`),
  edit: change<OrderEntry, Submitted>(`/app2b/${kind}/edit`),
  /** With an id it edits the order first. */
  addDispatch: change<OrderEntry & Dispatch, Submitted>(`/app2b/${kind}/add_dispatch`, {
    extends: `/app2b/${kind}/add`,
  }),
  dispatch: change<ById & Dispatch>(`/app2b/${kind}/dispatch`),
  complete: change<Completion>(`/app2b/${kind}/complete`),
  /** A rejection may name the next handler. */
  accepting: change<Acceptance & Partial<Dispatch>, Submitted>(`/app2b/${kind}/accepting`),
  appraise: change<ById & Appraisal>(`/app2b/${kind}/appraise`),
  cancel: change<ById & { reason: string }>(`/app2b/${kind}/cancel`),
  remove: change<ById>(`/app2b/${kind}/delete?id`),
  followUps: post<PageQuery & { bizId: string }, Page<OrderFollowUp>>(`/app2b/${kind}_follow_up/list`),
  addFollowUp: change<{ bizId: string; comment: string; picVideoIdList: string[] }>(`/app2b/${kind}_follow_up/add`, {
    always: { isManual: 1 },
  }),
})

const jobFamily = (kind: string, resubmit = 'resubmit') => ({
  ...family(kind),
  listForHouse: post<HouseOrderQuery, Page<WorkOrderEntry>>(`/app2b/${kind}/list_for_house`),
  auditView: post<ById, WorkOrder>(`/app2b/${kind}/audit_view`),
  /** Who is taken to have done the work, for its completion. */
  get: reading<Finisher | undefined>(kind, 'get'),
  resubmit: change<OrderEntry, Submitted>(`/app2b/${kind}/${resubmit}`),
})

export const orderApi = {
  repair: jobFamily('repair'),
  clean: jobFamily('clean'),
  distribution: jobFamily('distribution', 'again_submit_audit'),
  universal: jobFamily('universal'),
  complaint: {
    ...family('complaint'),
    /** Edits a complaint and gives it a handler. */
    reassign: change<OrderEntry & Dispatch, Submitted>('/app2b/complaint/reassign'),
    anewDispatch: change<ById & Dispatch>('/app2b/complaint/anew_dispatch'),
  },
}

const slotCheck = (kind: string) => post<SlotQuery, boolean>(`/app2b/${kind}/upperLimitCheck`, { fresh: true })

/** True when the visit's slot is full. */
export const upperLimitCheck = {
  repair: slotCheck('repair'),
  clean: slotCheck('clean'),
  universal: slotCheck('universal'),
}

/** A report for the installation of devices is dispatched like an order. Its records come without `typeName`. */
export const listInstallationFollowUps = post<
  PageQuery & { bizId: string; deviceReportId: string },
  Page<OrderFollowUp>
>('/app2b/device_report_follow_up/list')

export const isAcceptanceInUse = post<void, number>('/app2b/repair/is_acceptance', { silent: true })

/** True when the user's deliveries must be approved before they are dispatched. */
export const enableApproval = post<{ deptId: string }, boolean>('/app2b/distribution/enable_approval', { silent: true })

export type NoticeType = 'sms' | 'pushMsg'

/** No `recordId` comes when the last urge was too recent. */
export const sendUrge = change<
  { workOrderId: string; workOrderType: number; noticeTypeList: NoticeType[] },
  { recordId?: string } | undefined
>('/app2b/work_order_urge_record/send', { silent: true })

export const repairTypeTree = get<{ pid: string }, (IdName & { articleList?: IdName[] })[]>(
  '/app2b/dictionary/get_dict_repair_type_by_pid?pid',
)

/** The supplier that an employee works for, if any. */
export const viewSupplier = post<{ empId: string }, (IdName & Settlement) | undefined>(
  '/basic/isc/supplier/view_simple',
)

export const listTenantMembers = post<PageQuery & { fuzzyKeyword: string }, Page<ById & Person & { gender: Sex }>>(
  '/users/tenant_member/list',
)
