import type { QuitPayee } from '@/areas/people/rules/payee'
import {
  change,
  eachRecord,
  post,
  type ById,
  type Day,
  type Page,
  type PageQuery,
  type Sent,
  type Stamp,
} from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { HouseOrRoom } from '@/areas/houses/api/records'
import type { ApplyStatus } from '../codes'
import type { FollowUp } from '@/areas/followUps/api'
import type { CertificateKind, Sex } from '@/areas/people/codes'
import type { FileRecord } from '@/core/api/files'

/** Who is to take over, in a sublet. */
export interface NewRenter {
  newRenterName?: string
  newRenterPhone?: string
  certificateType?: CertificateKind
  certificateNo?: string
}

/** Why a tenant moves; type 1 is the customer's own reason, 2 another. */
export interface ChangeReason {
  changeReasonId: string
  changeReasonType: 1 | 2
}

/** Who would like to move in, and between which two hours. */
export interface Arrival {
  gender?: Sex
  applyName?: string
  applyPhone?: string
  beginTime?: Stamp
  endTime?: Stamp
}

/** What a tenant has applied for. */
export interface AfterRentApply extends QuitPayee, NewRenter, Arrival {
  id: string
  name: string
  phone: string
  roomName: string
  status: ApplyStatus
  statusName: string
  createTime: Stamp
  contractId: string
  fullAddress?: string
  /** When, of a quit. */
  quitTime?: Stamp
  /** How much longer, of an extension. */
  renewalPeriod?: string
  /** When, of a sublet. */
  subletTime?: Stamp
  /** 0 while a passed one hasn't been carried out. */
  processingStatus: number
  houseId: string
  houseType: number
  deptId: string
  tenantId: string
  checkInId?: string
  /** Where to, of a change. */
  targetFullAddress?: string
  changeReasonId?: string
  /** How much longer, of an extension. */
  rentYear?: number
  rentMonth?: number
  fileDTOList?: FileRecord[]
  recordList: { recordType: number; createTime: Stamp; name: string; comment?: string }[]
}

export interface ApplyListQuery extends PageQuery, Partial<HouseOrRoom> {
  id?: string
  status?: number | string
  houseType?: number | null
  createTimeBegin?: Day | number
  createTimeEnd?: Day | number
  completeTimeBegin?: Day | number
  completeTimeEnd?: Day | number
  /** The list of those who move in has its own names for these two, and asks for the day that was booked. */
  applyBeginTime?: Day
  applyEndTime?: Day
  processBeginTime?: Day
  processEndTime?: Day
  preBeginTime?: Day
  preEndTime?: Day
  fuzzyKeyword?: string
}

export const Verdict = { pass: 1, reject: 2 } as const

export const auditCheckInApply = change<ById & { operationType: number; rejectReason?: string }>(
  '/app2b/check_in_pre_apply/audit',
)

const endpointsOf = (family: string, invalidate = 'invalidate', always?: object) => ({
  list: post<ApplyListQuery, Page<AfterRentApply>>(`/app2b/${family}/list`, { always }),
  view: post<ById, AfterRentApply>(`/app2b/${family}/view`),
  pass: change<ById & Partial<ChangeReason>>(`/app2b/${family}/pass`),
  reject: change<ById & { rejectReason: string }>(`/app2b/${family}/reject`),
  invalidate: change<ById & { invalidReason?: string }>(`/app2b/${family}/${invalidate}`),
  remove: change<ById>(`/app2b/${family}/delete`),
})

const partly = { isCompleteMatch: 0 }

/** Nobody's tenant yet, so the gateway names them otherwise. */
const readArrival = (sent: Sent<AfterRentApply>) => ({ ...sent, name: sent.applyName, phone: sent.applyPhone })

export const applyEndpoints = {
  quit: endpointsOf('room_quit_apply'),
  change: endpointsOf('room_change_apply'),
  extend: endpointsOf('room_extend_apply'),
  sublet: endpointsOf('room_sublet_apply', 'invalid_setting', partly),
  checkIn: {
    ...endpointsOf('check_in_pre_apply', 'invalid'),
    list: post<ApplyListQuery, Page<AfterRentApply>>('/app2b/check_in_pre_apply/list', {
      always: partly,
      read: eachRecord(readArrival),
    }),
    view: post<ById, AfterRentApply>('/app2b/check_in_pre_apply/view', { read: readArrival }),
    pass: ({ id }: ById) => auditCheckInApply({ id, operationType: Verdict.pass }),
    reject: (query: ById & { rejectReason: string }) => auditCheckInApply({ ...query, operationType: Verdict.reject }),
  },
}

export const preHandleRoomChangeApply = post<
  ById,
  {
    isAllowOperation: 0 | 1
    notAllowReason?: string
    contractId?: string
    targetHouseId: string
    targetHousePid: string
    targetHouseDeptId: string
    targetHousePrice?: Fen
    targetBasePrice?: Fen
  }
>('/app2b/room_change_apply/pre_handle', { fresh: true })

export const preHandleRoomExtendApply = post<ById, { isAllowOperation: number; notAllowReason?: string }>(
  '/app2b/room_extend_apply/pre_handle',
  { fresh: true },
)

export const preHandleSubletApply = post<ById, { isAllowOperation: boolean; notAllowReason?: string }>(
  '/app2b/room_sublet_apply/pre_handle_turn',
  { fresh: true },
)

export const preHandleRoomQuitApply = post<
  ById,
  { isAllowOperation: number; notAllowReason?: string; contractId?: string; checkInId?: string; beginTime?: Stamp }
>('/app2b/room_quit_apply/pre_handle', { fresh: true })

export const listQuitApplyFollowUps = post<ById & PageQuery, Page<FollowUp>>('/app2b/room_quit_apply/follow_up/list', {
  silent: true,
})
export const addQuitApplyFollowUp = change<ById & { content: string; picIdList: string[] }>(
  '/app2b/room_quit_apply/follow_up/add',
)
