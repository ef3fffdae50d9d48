import type { StateLook, StateTone } from '@/core/codes'
import { TenantStatus } from '@/areas/tenantContracts/codes'
import { BusinessStatus, RoomStatus } from '../codes'

/** What the tag over a house is made from. */
export interface HouseState {
  status: number
  bizStatus?: number
  /** A `TenantStatus`. */
  contractStatus?: number
  /** Empty while no contract is in force. */
  contractId?: string
  renterRemainingDays?: number
  vacantDays?: number
  isHasBook?: number
  isContractBeSigned?: number
  isSyncTenant?: number
  isBillReceivable?: number
  isBillOverdue?: number
  isExtendApplyUndone?: number
  isQuitApplyUndone?: number
  isSubletApplyUndone?: number
  isChangeApplyUndone?: number
  isInspectionUndone?: number
  /** Somebody lives there without a contract. */
  isLivedIn?: boolean
}

const flags: [flag: keyof HouseState, text: string, tone: StateTone][] = [
  ['isHasBook', '有预定', 'due'],
  ['isContractBeSigned', '待签字', 'due'],
  ['isSyncTenant', '待确认', 'due'],
  ['isBillReceivable', '有收款', 'overdue'],
  ['isBillOverdue', '有欠款', 'overdue'],
  ['isExtendApplyUndone', '有申续', 'let'],
  ['isQuitApplyUndone', '有申退', 'due'],
  ['isSubletApplyUndone', '有转租', 'let'],
  ['isChangeApplyUndone', '有换房', 'let'],
  ['isInspectionUndone', '有巡检', 'due'],
]

/** Whether the tag speaks of money, which the bills of the house explain. */
export const isAboutMoney = ({ text }: StateLook): boolean => text === '有收款' || text === '有欠款'

/** The most pressing thing about a house; `leaves` says what happens when its lease ends: "到期" of a house, "搬出" of a room. */
export function houseStateTip(house: HouseState, leaves: '到期' | '搬出'): StateLook {
  const flagged = flags.find(([flag]) => house[flag] === 1)
  if (flagged) return { text: flagged[1], tone: flagged[2] }
  const { status, bizStatus, contractStatus, renterRemainingDays: days } = house
  const endsSoon = status === RoomStatus.let && bizStatus === BusinessStatus.endsSoon && !!days && days < 30
  if (contractStatus === TenantStatus.movingOut)
    return { text: endsSoon ? `${days}天后${leaves}` : '预到期', tone: 'due' }
  if (contractStatus === TenantStatus.expired) return { text: '已到期', tone: 'overdue' }
  if (house.isLivedIn) return { text: '已入住', tone: 'let' }
  if (status === RoomStatus.vacant || status === RoomStatus.livedIn)
    return { text: `空${Math.max(house.vacantDays ?? 0, 0)}天`, tone: 'free' }
  if (status === RoomStatus.let) return { text: house.contractId === '' ? '已租' : '履约中', tone: 'let' }
  return status === RoomStatus.configuring ? { text: '配置中', tone: 'due' } : { text: '已关闭', tone: 'off' }
}
