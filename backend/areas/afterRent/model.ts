import type { ApplyStatus } from '@/areas/afterRent/codes'

export type ApplicationKind = 'quit' | 'change' | 'extend' | 'sublet'

export interface Application {
  id: string
  tenantId: string
  kind: ApplicationKind
  contractId: string
  roomId: string
  status: ApplyStatus
  createTime: number
  /** When the tenant leaves or hands over. */
  time?: number
  targetRoomId?: string
  months?: number
  changeReasonId?: string
}
