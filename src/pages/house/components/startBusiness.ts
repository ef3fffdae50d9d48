import { roomStates, RoomStatus } from '@/areas/houses/codes'
import { isUnderApproval, isRefused } from '@/areas/approvals/rules/audit'
import { getRoomRenterList, type RoomPlace } from '@/areas/houses/api/records'
import { listHouseReservations, type BookEntry } from '@/areas/reservations/api'
import type { HouseView } from '@/areas/houses/api/view'
import { isUnlocked, ownersAllowTenants } from '@/areas/tenantContracts/flows/guards'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { formatDay } from '@/core/date'
import { formatRent, formatYuan } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { lockRefusal, type Claim } from '@/areas/tenantContracts/rules/contractGuards'
import { isSharedPart } from '@/areas/houses/rules/identity'
import { placeOf } from './houseDetail'

/** The house itself, or one of its rooms where it is let by room. */
async function pickRoom(house: HouseView, claim: Claim): Promise<RoomPlace | undefined> {
  if (!isSharedPart(house)) return placeOf(house)
  const rooms = await okReply(getRoomRenterList({ houseId: house.id }))
  if (!rooms?.data) return undefined
  const statusOf = (room: RoomPlace) =>
    house.roomList.find(({ id }) => id === room.houseId)?.status ?? RoomStatus.closed
  const picked = await chooseRecord({
    title: '选择房间',
    tips: house.pubFullAddress,
    choices: rooms.data.map(room => ({
      value: room,
      title: `${room.roomName}间`,
      lines: [[formatRent(room.actualPrice), room.renterName].filter(Boolean).join(' · ')],
      tag: roomStates[statusOf(room)],
      refusal: statusOf(room) === RoomStatus.closed ? '房间已关闭' : lockRefusal(room, claim),
    })),
  })
  return picked ?? undefined
}

/** A reservation under approval, or one that was refused, can't be made use of. */
const bookingRefusal = (booking: BookEntry) =>
  isUnderApproval(booking) || isRefused(booking) ? '预定审批未通过，不可使用' : ''

/** Whoever reserved the room comes first; null when the user goes on without them. */
async function pickReservation(
  houseId: string,
  purpose: '签约' | '入住',
  otherwise: string,
): Promise<BookEntry | null | undefined> {
  const reply = await okReply(listHouseReservations({ houseId }))
  if (!reply) return undefined
  const reservations = reply.data ?? []
  if (reservations.length === 0) return null
  return chooseRecord({
    title: '该房源已有预定',
    tips: `选择预定后，将由预定转${purpose}`,
    choices: reservations.map(reservation => ({
      value: reservation,
      title: `${reservation.name} ${reservation.phone}`,
      lines: [`预计入住 ${formatDay(reservation.signDate)} · 定金${formatYuan(reservation.money)}`],
      tag: { tone: 'due' as const, text: reservation.bookStatusName },
      refusal: bookingRefusal(reservation),
    })),
    otherwise,
  })
}

const openContractForm = (house: RoomPlace, reservation?: BookEntry) => {
  const { houseId } = house
  return open(
    'pages/contract/tenant/addTenantContract',
    { type: 'houseFul', houseReserve: reservation && 'houseReserve', houseId },
    { house, reservation },
  )
}

export async function signContract(house: HouseView): Promise<void> {
  if (!isUnlocked(house, '合同') || !(await ownersAllowTenants(house.housePid))) return
  const room = await pickRoom(house, '合同')
  const reservation = room && (await pickReservation(room.houseId, '签约', '不使用预定，直接签约'))
  if (room && reservation !== undefined) await openContractForm(room, reservation ?? undefined)
}

export async function reserve(house: HouseView): Promise<void> {
  if (!isUnlocked(house, '预定')) return
  const room = await pickRoom(house, '预定')
  const reservation = room && (await pickReservation(room.houseId, '签约', '继续新增预定'))
  if (!room || reservation === undefined) return
  if (!reservation) await open('pages/reserve/addReserve', { type: 'houseFul', houseId: room.houseId }, { house: room })
  else if (await ownersAllowTenants(room.housePid)) await openContractForm(room, reservation)
}

export async function checkIn(house: HouseView): Promise<void> {
  if (!isUnlocked(house, '入住')) return
  const room = await pickRoom(house, '入住')
  const reservation = room && (await pickReservation(room.houseId, '入住', '不使用预定，直接入住'))
  if (!room || reservation === undefined) return
  const input = { house: room, reservation: reservation ?? undefined }
  await open('pages/checkin/addCheckin', { type: 'houseFul', houseId: room.houseId }, input)
}
