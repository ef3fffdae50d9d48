import type { NewRenter } from '@/areas/afterRent/api/applications'
import type { ApplyStatus } from '@/areas/afterRent/codes'
import type { QuitPayee } from '@/areas/people/rules/payee'

export type ApplicationKind = 'quit' | 'change' | 'extend' | 'sublet' | 'checkIn'

export interface Application {
  id: string
  tenantId: string
  kind: ApplicationKind
  contractId: string
  roomId: string
  status: ApplyStatus
  createTime: number
  /** When the tenant leaves, hands over or arrives. */
  time?: number
  /** The latest hour of an arrival. */
  until?: number
  targetRoomId?: string
  months?: number
  changeReasonId?: string
  /** Of somebody who lives there without a contract; `contractId` is empty then. */
  checkInId?: string
  /** Where a quit's refund is to go. */
  payee?: QuitPayee
  newRenter?: NewRenter
  /** What the tenant has attached. */
  fileIds?: string[]
  isCarriedOut?: boolean
  history?: { recordType: number; time: number; empId: string; comment?: string }[]
}
