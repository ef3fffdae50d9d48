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
  [OwnerStatus.inForce]: { text: '合约中', tone: 'info' },
  [OwnerStatus.endsSoon]: { text: '即将到期', tone: 'let' },
  [OwnerStatus.expired]: { text: '已到期', tone: 'overdue' },
  [OwnerStatus.quit]: { text: '正常退', tone: 'left' },
  [OwnerStatus.breached]: { text: '违约退', tone: 'left' },
  [OwnerStatus.void]: { text: '已作废', tone: 'off' },
  [OwnerStatus.renewed]: { text: '已续约', tone: 'off' },
  [OwnerStatus.extended]: { text: '续签退', tone: 'left' },
}

/** `contractStatus`: the state in broad terms. */
export const OwnerStage = { quit: 3 } as const
export type OwnerStage = CodeOf<typeof OwnerStage>

/** `houseScopeType`: one house, or rooms of a centralized project. */
export const HouseScope = { oneHouse: 1, project: 2 } as const
export type HouseScope = CodeOf<typeof HouseScope>

/** `ownerContractMode`: the owner gets a fixed rent, or a share of what the tenants pay. */
export const OwnerMode = { fixedRent: 1, sharedRent: 2 } as const
export type OwnerMode = CodeOf<typeof OwnerMode>

/** The states by which the list is narrowed. They are not those of a record: `inForce` and `ended` take in several. */
export const ListedState = { toSign: 1, inForce: 2, endsSoon: 3, expired: 4, ended: 5, void: 6 } as const

/** `allocationMode`: the owner's share goes out when the tenant pays online, or later. */
export const Payout = { atOnce: 1, delayed: 2 } as const
export type Payout = CodeOf<typeof Payout>

/** How a share is reckoned. */
export const ShareType = { amount: 1, percent: 2 } as const
export type ShareType = CodeOf<typeof ShareType>

/** `commissionDetail.feeBearer`. */
export const CommissionBearer = { tenant: 1, owner: 2 } as const

/** `allocationDimension`: what is shared is each bill, or a month's income. */
export const SplitDimension = { byBill: 1, byMonth: 2 } as const
export type SplitDimension = CodeOf<typeof SplitDimension>

/** `delaySetting.type`: a delayed share waits until somebody has checked it, or becomes a bill to pay. */
export const Delay = { afterCheck: 1, byBill: 2 } as const

/** `type` of the screens that change contracts of both kinds. */
export const ContractSide = { owner: 1, tenant: 2 } as const
export type ContractSide = keyof typeof ContractSide

/**
 * `resetModel`: the same choice as a `ResetType`, numbered the other way round. A contract that is submitted again after
 * its refusal also says `keepDocument`, though it has none that was signed.
 */
export const ResetModel = { keepDocument: 1, signAnew: 2 } as const
export type ResetModel = CodeOf<typeof ResetModel>

/** `contractScopeType`: how much of a house or building a contract covers. */
export const PlaceScope = { house: 1, partOfBuilding: 2, building: 3 } as const
export type PlaceScope = CodeOf<typeof PlaceScope>
