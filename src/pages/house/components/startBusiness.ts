/*
 * Starts a contract, a reservation or a check-in for a house or one of its rooms. Each flow checks
 * the lock, settles on a room, asks `pickReservation` and then opens a form, stopping at the first
 * step that yields nothing. The answer of `pickReservation` has three cases that must stay
 * distinct: undefined ends the flow, null goes on without a reservation, and a record is handed to
 * the form.
 */
import { roomStates, RoomStatus } from '@/areas/houses/codes'
import { houseCentralizedRoomView } from '@/areas/houses/api/projects'
import { getRoomRenterList, type RoomPlace, type RoomRenter } from '@/areas/houses/api/records'
import type { BookEntry } from '@/areas/reservations/api'
import { pickReservation } from '@/areas/reservations/flows/pickReservation'
import type { HouseView } from '@/areas/houses/api/view'
import { isUnlocked, ownersAllowTenants } from '@/areas/tenantContracts/flows/guards'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { formatRent } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { buildSettings } from '@/core/settings'
import { lockRefusal, type Claim } from '@/areas/tenantContracts/rules/contractGuards'
import { isCentralized, isSharedPart, nameOfRoom } from '@/areas/houses/rules/identity'
import { placeOf } from './houseDetail'

/** The house itself, or one of its rooms where it is let by room; nobody rents what they share. */
async function pickRoom(house: HouseView, claim: Claim): Promise<RoomPlace | undefined> {
  if (!isSharedPart(house)) return placeOf(house)
  const rooms = await okReply(getRoomRenterList({ houseId: house.id }))
  if (!rooms?.data) return undefined
  // The reply can hold an entry for the house itself, which is not offered as a room.
  const offered = rooms.data.filter(room => room.houseId !== house.id)
  const statusOf = (room: RoomRenter) => {
    // A room that `roomList` doesn't know counts as closed and is refused. One marked as lived in,
    // but with neither stay nor contract, is shown as vacant.
    const { status = RoomStatus.closed } = house.roomList.find(({ id }) => id === room.houseId) ?? {}
    return status === RoomStatus.livedIn && !room.houseCheckInInfo && !room.renterContractInfo
      ? RoomStatus.vacant
      : status
  }
  const picked = await chooseRecord({
    title: '选择房间',
    tips: house.pubFullAddress,
    choices: offered.map(room => ({
      value: room,
      title: nameOfRoom(room.roomName),
      lines: [[formatRent(room.actualPrice), room.renterName].filter(Boolean).join(' · ')],
      tag: roomStates[statusOf(room)],
      refusal: statusOf(room) === RoomStatus.closed ? '房间已关闭' : lockRefusal(room, claim),
    })),
  })
  // Turns null into undefined, so that callers have one value for no room.
  return picked ?? undefined
}

async function openContractForm(room: RoomPlace, reservation?: BookEntry) {
  const { houseId } = room
  // A copy, so that the price filled in below doesn't alter the caller's room.
  const house = { ...room }
  // The list of a suite's rooms tells no preferential rents.
  if (buildSettings.isAffordableHousing && isCentralized(room) && !room.preferentialPrice)
    house.preferentialPrice = (await okReply(houseCentralizedRoomView({ houseId })))?.data?.preferentialPrice
  // The query only flags that there is a reservation; the record itself travels with the house in
  // the third argument.
  await open(
    'pages/contract/tenant/addTenantContract',
    { type: 'houseFul', houseReserve: reservation && 'houseReserve', houseId },
    { house, reservation },
  )
}

// Each begins with the `given` room, or asks for one.

export async function signContract(house: HouseView, given?: RoomPlace): Promise<void> {
  // The lock is checked first, so a locked house never gets as far as asking about its owners.
  // They are asked by `housePid`, or by the house's own id where that is empty.
  if (!isUnlocked(given ?? house, '合同') || !(await ownersAllowTenants(house.housePid || house.id))) return
  const room = given ?? (await pickRoom(house, '合同'))
  const reservation = room && (await pickReservation(room, 'sign'))
  if (room && reservation !== undefined) await openContractForm(room, reservation ?? undefined)
}

export async function reserve(house: HouseView, given?: RoomPlace): Promise<void> {
  if (!isUnlocked(given ?? house, '预定')) return
  const room = given ?? (await pickRoom(house, '预定'))
  const reservation = room && (await pickReservation(room, 'reserve'))
  if (!room || reservation === undefined) return
  // Choosing an existing reservation turns this flow into signing: the contract form opens instead
  // of the reservation form, and only then must the owners allow tenants.
  if (!reservation) await open('pages/reserve/addReserve', { type: 'houseFul', houseId: room.houseId }, { house: room })
  else if (await ownersAllowTenants(room.housePid || room.houseId)) await openContractForm(room, reservation)
}

export async function checkIn(house: HouseView, given?: RoomPlace): Promise<void> {
  if (!isUnlocked(given ?? house, '入住')) return
  const room = given ?? (await pickRoom(house, '入住'))
  const reservation = room && (await pickReservation(room, 'moveIn'))
  if (!room || reservation === undefined) return
  // The form gets undefined for no reservation, where `pickReservation` answers null.
  const input = { house: room, reservation: reservation ?? undefined }
  await open('pages/checkin/addCheckin', { type: 'houseFul', houseId: room.houseId }, input)
}
