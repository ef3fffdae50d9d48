import { change, get, post, type ById, type Day, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { DeviceContractStatus, ReportStatus, StageStatus } from './codes'

/** Who has applied for the installation. */
export interface Reporter {
  reporterName: string
  reporterPhone: string
}

export interface OrderedDevice {
  name: string
  num: number
}

// Device contracts

/** What is delivered, and for how long. */
export interface DeviceTerm {
  reportDeviceList: OrderedDevice[]
  beginTime: Stamp
  endTime: Stamp
  signPeriod: string
}

/** What the supplier offers. */
export interface DeviceTerms extends DeviceTerm {
  /** For one room, over the whole term. */
  price: Fen
  stageNum: number
  payPattern: number
  payType: number
}

export type DeviceInvitation = DeviceTerms & ById & { certPlatform: number }

export interface Application extends Reporter {
  reporterCertificateType: number
  reporterCertificateNo: string
  includeRooms: number
}

export interface DeviceContract extends DeviceTerm, Reporter {
  id: string
  contractStatus: DeviceContractStatus
  signTime?: Stamp
  fullAddressList: string[]
}

/** A contract from which houses can be reported. */
export interface UsableContract extends Reporter {
  id: string
  signTime?: Stamp
  reportDeviceList: OrderedDevice[]
  includeRooms: number
  /** Missing before the first report. */
  reportedRooms?: number
}

export const scanInvitation = post<ById, DeviceInvitation>('/app2b/device_contract/invite_scan')
export const addDeviceContract = change<
  DeviceInvitation & Application & { inviteId: string },
  { beSignedDocUrl?: string; appTicket?: string }
>('/app2b/device_contract/add')

type ContractCriteria = { id?: string; fuzzyKeyword?: string; contractStatus?: number | '' }

export const listDeviceContracts = post<ContractCriteria & PageQuery, Page<DeviceContract>>(
  '/app2b/device_contract/list',
)
export const countDeviceContracts = post<
  ContractCriteria,
  Record<`${keyof typeof DeviceContractStatus}Quantity`, number>
>('/app2b/device_contract/stat')
export const viewDeviceContract = post<ById, DeviceContract>('/app2b/device_contract/view')
/** Those that are running. */
export const listUsableContracts = post<void, UsableContract[]>('/app2b/device_contract/drop_down_list')
/** Empty when there is no document. */
export const getDeviceContractUrl = get<ById, string>('/app2b/device_contract/get_econtact_url?id')

export interface DeviceStagePlan {
  id: string
  period: number
  status: StageStatus
  predictTime: Stamp
  totalMoney: Fen
  occurredMoney: Fen
  notOccurredMoney: Fen
}

export interface DeviceStageFee {
  id: string
  paymentType: number
  occurredMoney: Fen
  practicalTime: Stamp
  comment?: string
}

export const listStages = post<PageQuery & { contractId: string }, Page<DeviceStagePlan>>(
  '/app2b/device_stage_plan/list',
)
export const sumStages = post<
  { contractId: string },
  Record<'originMoneyTotal' | 'occurredMoneyTotal' | 'notOccurredMoneyTotal', Fen>
>('/app2b/device_stage_plan/stat')
export const listStageFees = post<PageQuery & { planId: string }, Page<DeviceStageFee>>(
  '/app2b/device_stage_plan_fee/list',
)

// Installation reports

export interface ReportForm extends Reporter {
  /** 1: houses. */
  bizType: number
  contractId: string
  /** How many rooms the contract has left for it. */
  includeRooms: number
  houseIdList: string[]
  fullAddressList: string[]
  reportDeviceList: OrderedDevice[]
  visitFinishTime: Day
  applyComment: string
}

export interface DeviceReport extends ReportForm {
  id: string
  status: ReportStatus
  createTime: Stamp
  signTime?: Stamp
  houseInfoList: { id: string; fullAddress: string }[]
  /** Its houses that another report covers. */
  dealHouseIdList: string[]
}

type ReportCriteria = { id?: string; fuzzyKeyword?: string; status?: number | '' }
type SentReport = ReportForm & { bizIdList: string[]; sourceType: 1 }

export const listReports = post<ReportCriteria & PageQuery, Page<DeviceReport>>('/app2b/device_report/list')
export const countReports = post<ReportCriteria, Record<keyof typeof ReportStatus | 'total', number>>(
  '/app2b/device_report/stat',
)
export const viewReport = post<ById, DeviceReport>('/app2b/device_report/view')
export const addReport = change<SentReport>('/app2b/device_report/add')
/** Answers the id under which the report goes on. */
export const resubmitReport = change<SentReport & ById & { isResubmit: 1 }, string>('/app2b/device_report/edit')
export const withdrawReport = change<ById>('/app2b/device_report/withdraw')
export const voidReport = change<ById & { reason: string }>('/app2b/device_report/invalid')
export const deleteReport = change<ById>('/app2b/device_report/delete')
