import { Medium } from '@/areas/signing/rules/medium'
import type { CodeOf, StateLook, StateLooks } from '@/core/codes'

/** From `renewed` on, another contract has taken its place. */
export const TenantStatus = {
  toSign: 1,
  let: 2,
  movingIn: 3,
  movingOut: 4,
  expired: 5,
  quit: 6,
  breached: 7,
  void: 8,
  renewed: 9,
  changed: 10,
  extended: 11,
  sublet: 12,
} as const
export type TenantStatus = CodeOf<typeof TenantStatus>

export const tenantStates: StateLooks<TenantStatus> = {
  [TenantStatus.toSign]: { text: '待签字', tone: 'due' },
  [TenantStatus.let]: { text: '在租中', tone: 'info' },
  [TenantStatus.movingIn]: { text: '即将搬入', tone: 'due' },
  [TenantStatus.movingOut]: { text: '即将搬出', tone: 'let' },
  [TenantStatus.expired]: { text: '已到期', tone: 'overdue' },
  [TenantStatus.quit]: { text: '正常退', tone: 'left' },
  [TenantStatus.breached]: { text: '违约退', tone: 'left' },
  [TenantStatus.void]: { text: '已作废', tone: 'off' },
  [TenantStatus.renewed]: { text: '已续约', tone: 'off' },
  [TenantStatus.changed]: { text: '换房退', tone: 'left' },
  [TenantStatus.extended]: { text: '续签退', tone: 'left' },
  [TenantStatus.sublet]: { text: '转租退', tone: 'left' },
}

/** Quits of which something is still open. */
export const openQuits = {
  unsettled: { text: '退租待结账', tone: 'off' },
  unconfirmed: { text: '退租待确认', tone: 'due' },
  withdrawn: { text: '退租已撤回', tone: 'left' },
} as const satisfies Record<string, StateLook>

/** `checkInStatus` of a co-resident. */
export const ResidentStatus = { awaited: 1, living: 2, left: 3 } as const
export type ResidentStatus = CodeOf<typeof ResidentStatus>

/** `modelType`: how many houses a contract is about. */
export const ContractModel = { oneHouse: 1, severalHouses: 2, framework: 3 } as const
export type ContractModel = CodeOf<typeof ContractModel>

/** `contractType`: whether its houses and its end are fixed or left open. */
export const ContractType = { closed: 1, open: 2, halfOpen: 3 } as const
export type ContractType = CodeOf<typeof ContractType>

/** `openSignType`: what a contract that isn't closed is signed for. */
export const OpenSigning = { area: 1, rooms: 2 } as const
export type OpenSigning = CodeOf<typeof OpenSigning>

export const ContractMedium = Medium
export type ContractMedium = CodeOf<typeof ContractMedium>

/** `isSyncTenant` and its like: whether the other party has confirmed. */
export const Confirmation = { notAsked: 0, awaited: 1, given: 2 } as const
export type Confirmation = CodeOf<typeof Confirmation>

/** What the data permission of a house is asked for. */
export const ContractOperation = {
  quit: 1,
  renew: 2,
  changeRoom: 3,
  viewOwnerContract: 4,
  renewOwnerContract: 5,
} as const
export type ContractOperation = CodeOf<typeof ContractOperation>

/** `contractStatus` of a framework contract, as those under it tell it: its state in broad terms. */
export const FrameworkStage = { inForce: 2, ended: 3 } as const
export type FrameworkStage = CodeOf<typeof FrameworkStage>

/** `signType`: how a contract came about. */
export const SigningKind = { fresh: 1, renewal: 2, change: 3, sublet: 4, furtherTime: 5, other: 9 } as const
export type SigningKind = CodeOf<typeof SigningKind>

/** `resetType`: the contract is signed anew, or only its data and bills change while the signed document stays. */
export const ResetType = { signAnew: 1, keepDocument: 2 } as const
export type ResetType = CodeOf<typeof ResetType>

/** The lowest rent that the company lets staff agree on. */
export const PriceFloor = { none: 0, housePrice: 1, basePrice: 2 } as const

/** Whose share it is in `notSelectFeeBearer` and `smartDeviceFeeBearer`. */
export const BearerSide = { occupant: 1, tenant: 2 } as const
export type BearerSide = CodeOf<typeof BearerSide>

/** `toBeSignType`: what a contract that waits for a signature waits for. */
export const SignatureWait = { notSent: 1, sent: 2, lapsed: 3 } as const

/** `breakIsSyncTenant`: how the other side's confirmation of a quit stands. */
export const QuitSync = { ...Confirmation, stillAwaited: 4, withdrawn: 5 } as const
export type QuitSync = CodeOf<typeof QuitSync>

/** The mark under which the back end may make the numbers of tenant contracts itself. */
export const CONTRACT_NUMBER = 'renter_contract_no'

export const contractTypeNames: Record<ContractType, string> = {
  [ContractType.closed]: '闭口合同',
  [ContractType.open]: '开口合同（全开）',
  [ContractType.halfOpen]: '开口合同（半开）',
}
