import type { Application, DeviceInvitation, DeviceStageFee, DeviceTerms, Reporter } from '@/areas/installations/api'
import type { ReportStatus } from '@/areas/installations/codes'
import type { OrderFollowUp } from '@/areas/workOrders/api/records'
import type { Fen } from '@/core/money'

/** Any company may take it up, as often as it likes; the term begins on the day on which it does. */
export type Offer = Omit<DeviceInvitation, 'beginTime' | 'endTime' | 'signPeriod'>

export interface StoredContract extends Application {
  id: string
  tenantId: string
  terms: DeviceTerms
  createTime: number
  signTime?: number
  isVoid: boolean
}

export interface Stage {
  id: string
  contractId: string
  period: number
  predictTime: number
  totalMoney: Fen
  fees: DeviceStageFee[]
}

export interface Report extends Reporter {
  id: string
  tenantId: string
  contractId: string
  status: ReportStatus
  roomIds: string[]
  visitFinishTime: string
  applyComment: string
  createTime: number
  steps: OrderFollowUp[]
}
