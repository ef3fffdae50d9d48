import type { Fen } from '@/core/money'
import type { Occupant } from '@/areas/checkIns/api'
import type { CheckOutConfirmer, Deduction } from '@/areas/checkIns/codes'
import type { QuitType } from '@/areas/endings/codes'
import type { CheckInFee } from '@/areas/fees/api'
import type { TenantContract } from '../tenantContracts/model'

/** All that the bills of a stay follow from. */
export interface Terms {
  begin: number
  end?: number
  /** A month's; the whole where it is paid at once. */
  price: Fen
  deposit: Fen
  /** The occupant's share of the rent, in hundredths of a percent. */
  share: number
  periodMonth: number
  /** Without it, periods are counted from the first day. */
  settlementDay?: number
  settlementMonth?: number
  prePayDays?: number
  otherFeeList: CheckInFee[]
}

/** What a check-out has settled, besides the day and the reason in `ended`. */
export interface CheckOut {
  terminateType: QuitType
  comment?: string
  fileIds?: string[]
  /** The bills that it made. */
  billIds: string[]
  /** Whose confirmation it still waits for. */
  awaits?: CheckOutConfirmer
  isConfirmed?: boolean
  templateId?: string
  isRoomChange?: boolean
}

export interface CheckIn extends Terms {
  id: string
  tenantId: string
  roomId: string
  customerId: string
  /** Of whoever rents the room; somebody may also live there without a contract. */
  contractId?: string
  reservationId?: string
  followsRent?: boolean
  /** Settled on each settlement day and not up to a fixed end; by default those that have no end. */
  settlesItself?: boolean
  /** The occupant as the registration describes them; the customer's record has name, phone and certificate. */
  profile?: Partial<Occupant>
  coResidents: Occupant[]
  explanation: string
  annexIds: string[]
  /** Of the convention. */
  templateId?: string
  createTime: number
  signEmpId: string
  signTime: number
  deduction: Deduction
  /** The bills that its terms made, and the last day that they cover. */
  plannedBillIds: string[]
  billedUntil?: number
  /** When the accounts of the room's smart devices open. */
  devicesOpenAt: number
  /** As a contract's. */
  keptBalances?: TenantContract['keptBalances']
  evaluation?: { score: number; comment: string }
  ended?: { how: 'left' | 'void'; time: number; reason: string }
  quit?: CheckOut
  isDeleted?: boolean
}
