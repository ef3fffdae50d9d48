/*
 * Answers which rooms a contract covers, what each costs and who lives there under it. `rowsOf`
 * pairs each room with its row and its occupants, and the list of houses turns these pairs into
 * one row for each room or, if check-ins are asked for, one for each stay. The list and the counts
 * of check-ins both draw on `occupantsOf`, so they filter alike. On either path `livesUnder`
 * decides whether a stay belongs to the contract.
 */
import { CheckInStatus } from '@/areas/checkIns/codes'
import { listContractHouses, type ContractRoom } from '@/areas/tenantContracts/api/contracts'
import {
  listContractCheckIns,
  statContractCheckIns,
  type OccupantCriteria,
} from '@/areas/tenantContracts/api/occupants'
import { ResidentStatus } from '@/areas/tenantContracts/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { flag, isWithinDays, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { checkInStatus, residents } from '../checkIns/actions'
import type { CheckIn } from '../checkIns/model'
import { toCheckIn } from '../checkIns/views'
import { matcher, ofPicker } from '../houses/criteria'
import { addressOf, anyRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { findContract } from './actions'
import { roomShares } from './joining'
import type { TenantContract } from './model'
import { roomsOf } from './view'

/** A row of `listContractHouses` names the contract and the room. */
export function findContractRoom(context: Context, rowId: string): { contract: TenantContract; roomId: string } {
  // Takes apart the id that `rowsOf` puts together: `c1~r2` gives contract `c1` and room `r2`.
  // Without a `~` the room id is empty, and callers have to reckon with that.
  const [contractId, roomId = ''] = rowId.split('~')
  return { contract: findContract(context, contractId), roomId }
}

/** Those who stay on belong to the renewal once it is signed, but live under this contract until it begins. */
function livesUnder(store: Store, { id, renewedBy }: TenantContract) {
  const renewal = renewedBy ? store.tenantContracts.get(renewedBy) : undefined
  // While the renewal still lies ahead, stays filed under either id count. From the moment it
  // begins, only those under this contract's own id do.
  const ids = renewal && renewal.begin > store.now() ? [id, renewal.id] : [id]
  return ({ contractId }: CheckIn) => contractId !== undefined && ids.includes(contractId)
}

function rowsOf(store: Store, contract: TenantContract, withLeft: boolean) {
  const present = roomsOf(store, contract)
  const [prices, deposits] = [roomShares(store, contract, 'price'), roomShares(store, contract, 'deposit')]
  const isOccupant = livesUnder(store, contract)
  // A room that was left and later taken back counts as present, so it isn't listed a second time
  // as left.
  const left = withLeft ? (contract.leftRooms ?? []).filter(({ roomId }) => !contract.roomIds.includes(roomId)) : []
  // Present rooms have to come first, in the order of `roomsOf`, because prices and deposits are
  // read by index. A left room that can no longer be found is skipped.
  return [...present, ...left.flatMap(({ roomId }) => anyRoom(store, roomId) ?? [])].map((room, index) => {
    // A room given up early shows its own leaving date, the latest if there are several. The
    // others show the date on which the whole contract ended, if it has.
    const quiteDate = left.findLast(({ roomId }) => roomId === room.id)?.time ?? contract.ended?.time
    const occupants = residents(store, room.id).filter(isOccupant)
    const row: ContractRoom = {
      id: `${contract.id}~${room.id}`,
      houseId: room.id,
      houseType: room.home.houseType,
      rentalMode: room.home.rentalMode,
      houseAlias: room.home.alias,
      roomName: room.name,
      fullAddress: addressOf(store, room),
      price: prices[index] ?? 0,
      deposit: deposits[index] ?? 0,
      terminateType: flag(quiteDate),
      quiteDate,
      houseArea: room.area || undefined,
    }
    return { room, row, occupants }
  })
}

function occupantsOf(context: Context, { contractId, status, fuzzyKeyword = '', ...query }: OccupantCriteria) {
  const { store } = context
  const contract = findContract(context, contractId)
  const { roomIds, leftRooms = [] } = contract
  const isOccupant = livesUnder(store, contract)
  // Rooms the contract has left are searched too, so that former stays there still turn up.
  const stays = [...roomIds, ...leftRooms.map(({ roomId }) => roomId)].flatMap(id => store.checkIns.by('room', id))
  const { endTimeBegin, endTimeEnd } = query
  return newestFirst(stays).filter(stay => {
    const { name, phone } = customerOf(store, stay)
    const own = checkInStatus(stay)
    // Without a status everything but void stays is kept, so void ones appear only when asked for.
    // The two dates bound the end of the stay, not its beginning. An empty keyword matches every
    // stay, since every text includes the empty one.
    return (
      isOccupant(stay) &&
      (status ? own === Number(status) : own !== CheckInStatus.void) &&
      isWithinDays(stay.end, endTimeBegin, endTimeEnd) &&
      `${name} ${phone} ${placeOf(store, stay.roomId).fullAddress}`.includes(fuzzyKeyword.trim())
    )
  })
}

export const contractRoomHandlers = [
  answer(listContractHouses, (query, context) => {
    const { store, me } = context
    const { contractId, isIncludeReduceLease, isCheckIn, fuzzyKeyword = '', endTimeBegin, endTimeEnd, ...more } = query
    const rows = rowsOf(store, findContract(context, contractId), isIncludeReduceLease === 1)
    // Here the keyword and the picker's criteria are matched against the room, whereas for
    // check-ins the keyword is matched against the person.
    if (!isCheckIn) {
      const isMeant = matcher(store, { fuzzyKeyword, ...ofPicker(more) } as Parameters<typeof matcher>[1])
      const found = rows.filter(({ room }) => isMeant(room))
      return page(
        found.map(({ row }) => row),
        query,
      )
    }
    // A room with two matching occupants appears twice, an empty one not at all. The dates in the
    // row are those of the stay, not of the contract.
    const stays = rows.flatMap(({ row, occupants }) =>
      occupants
        .filter(({ end }) => isWithinDays(end, endTimeBegin, endTimeEnd))
        .map(occupant => {
          const { name, phone } = customerOf(store, occupant)
          const checkInPhone = phoneFor(me, 'tenant', phone)
          const { id: checkInId, begin: beginTime, end: endTime } = occupant
          return { ...row, checkInId, checkInName: name, checkInPhone, beginTime, endTime }
        }),
    )
    // Matched against the phone number as `phoneFor` returns it for this user, not as it is
    // stored.
    return page(
      stays.filter(({ checkInName, checkInPhone }) => `${checkInName} ${checkInPhone}`.includes(fuzzyKeyword.trim())),
      query,
    )
  }),

  ...withRight('mk_house_chec_in_ck', [
    answer(listContractCheckIns, (query, context) => {
      // Paged before the records are built, so `toCheckIn` runs only for the stays on the
      // requested page.
      const found = page(occupantsOf(context, query), query)
      // An ended stay has left even if its beginning still lies ahead, because `ended` is looked
      // at first.
      const records = found.records.map(stay => ({
        ...toCheckIn(context, stay),
        checkInId: stay.id,
        checkInStatus: stay.ended
          ? ResidentStatus.left
          : stay.begin > context.store.now()
            ? ResidentStatus.awaited
            : ResidentStatus.living,
      }))
      return { ...found, records }
    }),
    answer(statContractCheckIns, (query, context) => {
      // The argument replaces any status in the query. `count()` therefore sets it to undefined,
      // and the total covers all stays that aren't void.
      const count = (status?: number) => occupantsOf(context, { ...query, status }).length
      return {
        totalQuantity: count(),
        checkedInQuantity: count(CheckInStatus.checkedIn),
        checkedOutQuantity: count(CheckInStatus.checkedOut),
      }
    }),
  ]),
]
