import { TenantStatus } from '@/areas/tenantContracts/codes'
import type { HeldMarks, Mark } from '@/core/marks'
import { LockType, RoomStatus } from '../codes'
import { buildMenu, type MenuEntry, type OperationItem } from '@/core/menu'
import { isLetByRoom, isPublicPlace, isSharedPart, type HouseIdentity } from './identity'
import { houseMark, isNoteRight, rentMarks, type HouseRight } from './rights'

/** What decides which business can start from a house. */
export interface OperableHouse extends HouseIdentity {
  status: number
  lockedType: number
  isCooperation: 0 | 1
  /** A `TenantStatus`. */
  contractStatus?: number
  /** The person may change what belongs to the house's steward. */
  mayEdit: boolean
  hasTenantContract: boolean
  hasOwnerContract: boolean
  hasDoorLock: boolean
  /** Somebody lives there without a contract. */
  isLivedIn?: boolean
}

export type HouseOperation =
  | 'signContract'
  | 'reserve'
  | 'checkIn'
  | 'renew'
  | 'quit'
  | 'changeRoom'
  | 'addBill'
  | 'addOwnerContract'
  | 'renewOwnerContract'
  | 'ownerContracts'
  | 'price'
  | 'remark'
  | 'reminder'
  | 'share'
  | 'authorizeLock'
  | 'lock'
  | 'unlock'
  | 'activate'
  | 'close'
  | 'toShared'
  | 'toWhole'
  | 'delete'
  | 'configureAreas'

/** In force, or set to begin later: either can be lifted, and a new one would take its place. */
export const hasLock = ({ lockedType }: Pick<OperableHouse, 'lockedType'>): boolean => !!lockedType

const isOpen = (house: OperableHouse) => house.status !== RoomStatus.closed
/** Somebody can move in now, or soon; for a house with rooms one of them is picked. */
const isOffered = (house: OperableHouse) =>
  isOpen(house) &&
  (isSharedPart(house) ||
    house.status !== RoomStatus.let ||
    // Set to "已租" by hand: the contract is still to be entered.
    !house.hasTenantContract ||
    house.contractStatus === TenantStatus.movingOut ||
    house.contractStatus === TenantStatus.expired)
/** A room that was lived in may count as such for a while after it has fallen vacant. */
const isVacant = ({ status, isLivedIn }: OperableHouse) =>
  status === RoomStatus.vacant || (status === RoomStatus.livedIn && !isLivedIn)
const isLet = (house: OperableHouse) => house.hasTenantContract
const isLettable = (house: OperableHouse) => !isSharedPart(house)

type Entry = Omit<MenuEntry<OperableHouse, HouseOperation>, 'marks'> & {
  marks?: readonly Mark[]
  /** A right to change the house itself; but for notes, it counts only where the house is the person's to change. */
  right?: HouseRight
}

const unlock = { type: 'unlock', name: '解锁', icon: 'lock-open', right: 'edit' } as const

const table: readonly Entry[] = [
  // Until then nothing can begin.
  { ...unlock, sort: 0, when: house => house.lockedType === LockType.openEnded },
  { type: 'activate', name: '激活房源', icon: 'power', sort: 1, right: 'edit', when: house => !isOpen(house) },
  { type: 'renew', name: '续签', icon: 'repeat', sort: 2, marks: ['mk_contract_tenant_xq'], when: isLet },
  {
    type: 'quit',
    name: '退租',
    icon: 'log-out',
    sort: 3,
    marks: ['mk_contract_tenant_tzbjz', 'mk_contract_tenant_xtzhxjz'],
    when: isLet,
  },
  {
    type: 'signContract',
    name: '签约',
    icon: 'file-pen',
    sort: 4,
    marks: ['mk_contract_tenant_tjdfyht'],
    when: isOffered,
  },
  {
    type: 'checkIn',
    name: '办理入住',
    icon: 'key-round',
    sort: 5,
    marks: ['mk_house_chec_in_blrz'],
    when: isOffered,
  },
  { type: 'reserve', name: '预定', icon: 'calendar-check', sort: 6, marks: ['mk_contract_reserve_tjyd'], when: isOpen },
  {
    type: 'changeRoom',
    name: '换房',
    icon: 'arrow-left-right',
    sort: 7,
    marks: ['mk_contract_tenant_hf'],
    when: isLet,
  },
  { type: 'addBill', name: '加账单', icon: 'receipt-text', sort: 8, marks: ['mk_finance_bill_cfyk'] },
  { type: 'addOwnerContract', name: '签业主合同', icon: 'handshake', sort: 9, marks: ['mk_contract_owner_tjht'] },
  {
    type: 'renewOwnerContract',
    name: '续签业主合同',
    icon: 'repeat-2',
    sort: 10,
    marks: ['mk_contract_owner_xq'],
    when: house => house.hasOwnerContract,
  },
  {
    type: 'ownerContracts',
    name: '查看业主合同',
    icon: 'file-text',
    sort: 11,
    marks: ['mk_contract_owner_ck'],
    when: house => house.hasOwnerContract,
  },
  { type: 'price', name: '修改单价', icon: 'badge-japanese-yen', sort: 12, right: 'price', when: isLettable },
  { type: 'remark', name: '房间备注', icon: 'notebook-pen', sort: 13, right: 'remark' },
  { type: 'reminder', name: '房间提醒', icon: 'bell', sort: 14, right: 'reminder' },
  {
    type: 'authorizeLock',
    name: '门锁授权',
    icon: 'lock-keyhole',
    sort: 15,
    marks: ['mk_smartDevices_doorLoc_sqmm'],
    when: house => house.hasDoorLock,
  },
  {
    type: 'share',
    name: '分享房源',
    icon: 'share-2',
    sort: 16,
    when: house => isLettable(house) && isVacant(house),
  },
  {
    type: 'lock',
    name: '锁房',
    icon: 'lock',
    sort: 17,
    right: 'edit',
    when: house => isLettable(house) && isOpen(house) && !hasLock(house),
  },
  { ...unlock, sort: 17, when: house => house.lockedType === LockType.period },
  {
    type: 'toShared',
    name: '整租转合租',
    icon: 'split',
    sort: 18,
    right: 'edit',
    when: house => isOpen(house) && !isLetByRoom(house),
  },
  {
    type: 'toWhole',
    name: '合租转整租',
    icon: 'merge',
    sort: 18,
    right: 'edit',
    when: house => isOpen(house) && isLetByRoom(house),
  },
  { type: 'close', name: '关闭房源', icon: 'power-off', sort: 19, right: 'edit', when: isOpen },
  { type: 'delete', name: '删除房源', icon: 'trash-2', sort: 20, right: 'edit' },
]

/** Nobody rents the public areas of a project. */
const areaTable: readonly Entry[] = [
  { type: 'configureAreas', name: '配置公区', icon: 'settings-2', sort: 1, right: 'edit' },
  { type: 'remark', name: '公区备注', icon: 'notebook-pen', sort: 2, right: 'remark' },
  { type: 'delete', name: '删除公区', icon: 'trash-2', sort: 3, right: 'edit' },
]

/** What the person may begin with the house now, the most usual first. */
export function houseOperations(house: OperableHouse, marks: HeldMarks): OperationItem<HouseOperation>[] {
  if (house.isCooperation) return []
  const entries = (isPublicPlace(house) ? areaTable : table)
    .filter(({ right }) => !right || house.mayEdit || isNoteRight(right))
    .map(({ right, ...entry }): MenuEntry<OperableHouse, HouseOperation> =>
      right ? { ...entry, marks: right === 'price' ? rentMarks(house) : [houseMark(right, house)] } : entry,
    )
  return buildMenu(entries, house, marks)
}
