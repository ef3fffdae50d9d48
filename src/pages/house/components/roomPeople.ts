/*
 * Turns the records of a room into the people listed for it. Each of four functions takes one kind
 * of record and answers a `Person`, or undefined where the record gives nobody to show. A `Person`
 * holds finished texts, the marks for viewing and phoning, the place of the detail screen and a
 * loader for the menu. Building one fetches nothing: the menu's code and its record are asked for
 * when `menu` is called. `tenant` and `occupant` read the same room entry and must agree on
 * `isOfContract`, or a stay would be listed twice or not at all.
 */
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { contactOf, isOfContract, stayPeriodText } from '@/areas/checkIns/rules/record'
import type { RoomBooking, RoomOwner, RoomRenter } from '@/areas/houses/api/records'
import type { HouseView } from '@/areas/houses/api/view'
import { isSharedPart, nameOfRoom } from '@/areas/houses/rules/identity'
import { maySeeOwnerEnd } from '@/areas/ownerContracts/components/houseRecords'
import { CustomerType } from '@/areas/people/codes'
import { bookStates } from '@/areas/reservations/codes'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { rentTermsText } from '@/areas/billPlan/rules/payment'
import { stateLook } from '@/core/codes'
import { formatDay, formatPeriod } from '@/core/date'
import { loadCode } from '@/core/loadCode'
import type { Mark } from '@/core/marks'
import { formatRent, formatYuan } from '@/core/money'
import { placeAt, type Place } from '@/core/navigation'
import type { MenuLoader } from './recordMenus'

/** Somebody who holds a room, with the record by which they do. */
export interface Person {
  /**
   * The prefix keeps the tenant, the stay and the booking of one house apart, since their keys all
   * end in the same `houseId`.
   */
  key: string
  role: string
  name: string
  phone?: string
  phoneMark: Mark
  about: string
  viewMark: Mark
  place: Place
  auditStatus?: number
  menu: MenuLoader
}

/** A menu brings all that its operations need, so it is only fetched when one is opened. */
const menus = () => loadCode(() => import('./recordMenus'))

/** The name of a room, where the house has several. */
export const inRoom = (house: HouseView, roomName: string) => (isSharedPart(house) ? `${nameOfRoom(roomName)} ` : '')

export function tenant(
  house: HouseView,
  { houseId, roomName, renterContractInfo: contract, houseCheckInInfo: stay, renterName = '', renterPhone }: RoomRenter,
): Person | undefined {
  if (!contract) return undefined
  const { contractId, contractMainId, modelType, auditStatus } = contract
  // A contract over several houses is opened and operated by its main contract. With `contractId`
  // 7 and `contractMainId` 3 the id is 3 for that model and 7 for the others; 7 also stands in
  // where the main id is empty.
  const id = (modelType === ContractModel.severalHouses && contractMainId) || contractId
  // A customer who is no person is named and phoned through the manager. Where the chosen field is
  // empty, the room's own `renterName` and `renterPhone` step in.
  const isPerson = contract.customerType === CustomerType.person
  return {
    key: `tenant ${houseId}`,
    role: '租客',
    name: `${inRoom(house, roomName)}${(isPerson ? contract.name : contract.managerName) || renterName}`,
    phone: (isPerson ? contract.phone : contract.managerPhone) || renterPhone,
    phoneMark: 'mk_contract_tenant_zkdh',
    about: [
      stayPeriodText(contract.beginTime, contract.endTime),
      contract.periodMonth ? rentTermsText(contract) : formatRent(contract.contractPrice),
    ].join(' '),
    viewMark: 'mk_contract_tenant_ck',
    place: placeAt('pages/contract/tenant/detail', { goType: 'contractFul', id }),
    auditStatus,
    // A stay of this contract goes along, so that its operations join the contract's menu; any
    // other stay is left to `occupant`.
    menu: async () => (await menus())?.contractMenu(id, stay && isOfContract(stay) ? stay : undefined),
  }
}

/** A tenant who lives there under their own contract stands in the list once. */
export function occupant(
  house: HouseView,
  { houseId, roomName, renterContractInfo: contract, houseCheckInInfo: stay }: RoomRenter,
): Person | undefined {
  // A stay beside a contract that isn't its own still gets an entry here.
  if (!stay || (contract && isOfContract(stay))) return undefined
  const { name, phone } = contactOf(stay)
  return {
    key: `stay ${houseId}`,
    role: '入住',
    name: `${inRoom(house, roomName)}${name}`,
    phone,
    phoneMark: 'mk_house_chec_in_ckrzrdh',
    about: `${stayPeriodText(stay.beginTime, stay.endTime)} ${stay.periodMonth === PAID_AT_ONCE ? '一次性付' : '每月结算'}`,
    viewMark: 'mk_house_chec_in_ck',
    place: placeAt('pages/checkin/detail', { id: stay.id }),
    auditStatus: stay.auditStatus,
    menu: async () => (await menus())?.stayMenu(stay),
  }
}

export function booker(
  house: HouseView,
  { id, houseId, roomName, name = '', phone, signDate, money, bookStatus, bookStatusName, auditStatus }: RoomBooking,
): Person | undefined {
  // Both the detail screen and the menu are reached by the id, so a booking without one has
  // nothing to open.
  if (!id) return undefined
  return {
    key: `booking ${houseId}`,
    role: '预定',
    name: `${inRoom(house, roomName)}${name}`,
    phone,
    phoneMark: 'mk_contract_reserve_zkdh',
    about: `预计${formatDay(signDate || undefined) || '-'}入住 定金${formatYuan(money)} ${stateLook(bookStates, bookStatus, bookStatusName).text}`,
    viewMark: 'mk_contract_reserve_ck',
    place: placeAt('pages/reserve/detail', { id }),
    auditStatus,
    menu: async () => (await menus())?.reservationMenu(id),
  }
}

export function owner(contract: RoomOwner, fromPage?: string): Person | undefined {
  const { id, auditStatus, statusName, beginTime, ownerEndTime, betweenDateDTO: left } = contract
  if (!id) return undefined
  const { ownerName, managerName, ownerPhone, managerPhone } = contract
  // Parts that are zero or absent drop out: 1 year, 0 months and 5 days give 1年5日. If all are zero
  // the text is empty, and `about` shows `statusName` instead.
  const rest =
    left &&
    [left.year && `${left.year}年`, left.mon && `${left.mon}月`, left.day && `${left.day}日`].filter(Boolean).join('')
  // Without this right the time left is withheld along with the end date, because the one would
  // tell the other.
  const seesEnd = maySeeOwnerEnd(fromPage)
  return {
    key: `owner ${id}`,
    role: '业主',
    name: ownerName || managerName || '',
    phone: ownerPhone || managerPhone,
    phoneMark: 'mk_contract_owner_yzdh',
    about: seesEnd
      ? [stayPeriodText(beginTime, ownerEndTime), rest ? `剩${rest}` : statusName].filter(Boolean).join(' ')
      : formatPeriod(beginTime, undefined, { openEnd: '****' }),
    viewMark: 'mk_contract_owner_ck',
    place: placeAt('pages/ownerContract/detail', { id, fromPage }),
    auditStatus,
    // The entry goes along because `ownerMenu` joins it to the contract that it loads by id.
    menu: async () => (await menus())?.ownerMenu(id, contract),
  }
}
