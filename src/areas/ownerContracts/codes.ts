import type { CodeOf, StateLooks } from '@/core/codes'

export const OwnerStatus = {
  toSign: 1,
  inForce: 2,
  endsSoon: 3,
  expired: 4,
  quit: 5,
  breached: 6,
  void: 7,
  renewed: 8,
  extended: 9,
} as const
export type OwnerStatus = CodeOf<typeof OwnerStatus>

export const ownerStates: StateLooks<OwnerStatus> = {
  [OwnerStatus.toSign]: { text: '待签字', tone: 'due' },
  [OwnerStatus.inForce]: { text: '合约中', tone: 'let' },
  [OwnerStatus.endsSoon]: { text: '即将到期', tone: 'let' },
  [OwnerStatus.expired]: { text: '已到期', tone: 'due' },
  [OwnerStatus.quit]: { text: '正常退', tone: 'overdue' },
  [OwnerStatus.breached]: { text: '违约退', tone: 'off' },
  [OwnerStatus.void]: { text: '已作废', tone: 'off' },
  [OwnerStatus.renewed]: { text: '已续约', tone: 'off' },
  [OwnerStatus.extended]: { text: '续签退', tone: 'off' },
}

/** `contractStatus`: the state in broad terms. */
export const OwnerStage = { quit: 3 } as const

/** `houseScopeType`: one house, or rooms of a centralized project. */
export const HouseScope = { oneHouse: 1, project: 2 } as const
export type HouseScope = CodeOf<typeof HouseScope>

/** `ownerContractMode`: the owner gets a fixed rent, or a share of what the tenants pay. */
export const OwnerMode = { fixedRent: 1, sharedRent: 2 } as const
export type OwnerMode = CodeOf<typeof OwnerMode>
