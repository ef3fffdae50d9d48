// The promotion centre: the company's houses by how they stand on a platform, and what is done to all of a query.
import {
  listPromotionHouse,
  markFishReal,
  oneKeyMarkFishReal,
  oneKeyPutOff,
  oneKeyPutOn,
  preOneKeyMarkFishReal,
  preOneKeyValidNimcoin,
  refreshStatus,
  statusStatPromotionHouse,
  type PromotionHouse,
  type PromotionQuery,
} from '@/areas/marketing/api/promotion'
import { accountPlatforms, PlatformCode, ShelfState, Shelving, ShelvingStatus } from '@/areas/marketing/codes'
import { withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { is, page } from '../../queries'
import type { Store } from '../../store'
import { coverOf } from '../houses/cells'
import { matcher } from '../houses/criteria'
import type { Room } from '../houses/model'
import { lockOf } from '../houses/roomLock'
import { addressOf, findRoom, lettableRooms } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { isOccupied, statusOf } from '../houses/state'
import { allowanceOf } from './equity'
import { isListed, listingOf, requireDeposit, shelve, startJob, statusOfRecord } from './listings'

/** Taking off what wasn't there changes nothing. */
const latestRequest = (store: Store, room: Room, platform: number) =>
  store.listings
    .by('room', room.id)
    .findLast(record => record.platform === platform && !(record.operate === Shelving.off && record.failReason))

/**
 * The order of the checks matters. A pending request hides the earlier state; after that an
 * accepted listing wins over a newer refusal. A listed room that is put on again and refused
 * therefore still shows as listed, and refused is left for rooms that aren't on the platform.
 */
function shelfStateOf(store: Store, room: Room, platform: number): ShelfState {
  const latest = latestRequest(store, room, platform)
  // A room whose requests on this platform were all refused take-offs also ends up here. Since
  // failReason is stored when the request is made, such a take-off is passed over even while its
  // answer is pending.
  if (!latest) return ShelfState.never
  if (statusOfRecord(store, latest) === ShelvingStatus.waiting) return ShelfState.waiting
  if (isListed(store, room.id, platform)) return ShelfState.listed
  // The latest request is answered and the room isn't listed: a last "on" was refused, a last
  // "off" was carried out.
  return latest.operate === Shelving.on ? ShelfState.refused : ShelfState.takenOff
}

/** What is let stays in the list only while it is still advertised. */
function roomsOf(context: Context, query: PromotionQuery): Room[] {
  const { store } = context
  // These fields depend on the platform or the single house and are applied below; the rest are
  // ordinary room criteria for the matcher.
  const { platform: code, onShelfStatus, houseId, ...criteria } = query
  const platform = Number(code)
  // The platform decides which let rooms remain, so the same query can give different rooms on two
  // platforms. An onShelfStatus that is empty or 0 selects all states.
  return lettableRooms(context)
    .filter(matcher(store, criteria))
    .filter(room => is(houseId, room.id) && (isListed(store, room.id, platform) || !isOccupied(statusOf(store, room))))
    .filter(room => !Number(onShelfStatus) || shelfStateOf(store, room, platform) === Number(onShelfStatus))
}

/**
 * The state is that of the requested platform, while the platform field names all account
 * platforms the room is listed on, and isFishReal is read from the Xianyu listing whichever
 * platform was asked for. The reason for a refusal is given only in the refused state, because the
 * record holds it before the answer is due.
 */
function toRow(store: Store, room: Room, platform: number): PromotionHouse {
  const onShelfStatus = shelfStateOf(store, room, platform)
  return {
    houseId: room.id,
    housePid: room.home.id,
    houseType: room.home.houseType,
    fullAddress: addressOf(store, room),
    actualPrice: room.price,
    maintainerName: staffOf(store, room.home.maintainerId).name,
    coverPicture: coverOf(store, room),
    platform: accountPlatforms.filter(code => isListed(store, room.id, code)),
    onShelfStatus,
    failReason: onShelfStatus === ShelfState.refused ? latestRequest(store, room, platform)?.failReason : undefined,
    isFishReal: listingOf(store, room.id, PlatformCode.xianyu)?.isFishReal,
    isLocked: !!lockOf(store, room),
  }
}

/**
 * shelve rejects the whole batch if one room is locked, so the bulk actions leave locked rooms out
 * beforehand.
 */
const unlockedIds = (context: Context, query: PromotionQuery) =>
  roomsOf(context, query)
    .filter(room => !lockOf(context.store, room))
    .map(({ id }) => id)

/**
 * Sets the mark on the standing Xianyu listing itself and makes no new request, so nothing is
 * charged and there is no answer to wait for. One room without such a listing fails the call.
 */
function markAsReal(context: Context, rooms: Room[]): void {
  for (const room of rooms)
    (
      listingOf(context.store, room.id, PlatformCode.xianyu) ?? fail('此房源还未上架到闲鱼租房平台，请先上架')
    ).isFishReal = true
  // Has to follow the loop, since requireDeposit counts the marks in the store. Rooms that were
  // already marked don't raise the count.
  requireDeposit(context)
}

export const centreHandlers = withRight('mk_extension_promotion', [
  answer(listPromotionHouse, (query, context) => {
    // Paging comes first, so the costly row details are worked out for the rooms of one page.
    const found = page(roomsOf(context, query), query)
    return { ...found, records: found.records.map(room => toRow(context.store, room, Number(query.platform))) }
  }),
  answer(statusStatPromotionHouse, (query, context) => {
    // Each state gets its number of rooms, and a state with a falsy value gets the number of all.
    // A query that already names an onShelfStatus leaves just that state to count.
    const states = roomsOf(context, query).map(room => shelfStateOf(context.store, room, Number(query.platform)))
    return Object.fromEntries(
      Object.values(ShelfState).map(state => [state, states.filter(one => !state || one === state).length]),
    )
  }),
  answer(preOneKeyValidNimcoin, (_query, context) => allowanceOf(context)),
  answer(preOneKeyMarkFishReal, (_query, context) => allowanceOf(context)),
  answer(oneKeyPutOn, (query, context) =>
    shelve(context, unlockedIds(context, query), query.selectedPlatform, {
      operate: Shelving.on,
      isFishReal: !!query.isFishReal,
    }),
  ),
  answer(oneKeyPutOff, (query, context) =>
    shelve(context, unlockedIds(context, query), query.selectedPlatform, {
      operate: Shelving.off,
      isOffDelete: !!query.isOffDelete,
    }),
  ),
  answer(markFishReal, ({ idList }, context) =>
    markAsReal(
      context,
      idList.map(id => findRoom(context, id)),
    ),
  ),
  answer(oneKeyMarkFishReal, (query, context) =>
    markAsReal(context, roomsOf(context, { ...query, onShelfStatus: ShelfState.listed })),
  ),
  // Each platform learns which of its houses have been let meanwhile.
  answer(refreshStatus, (query, context) => {
    const { store, me } = context
    for (const platform of accountPlatforms) {
      // The platform and state of the query are replaced, while its other criteria still limit
      // which houses are refreshed. Rooms with a pending request are in the waiting state and are
      // left alone.
      const listed = roomsOf(context, { ...query, platform, onShelfStatus: ShelfState.listed })
      // roomsOf keeps let rooms as long as they are listed, which is why they can be found here.
      const letRooms = listed.filter(room => isOccupied(statusOf(store, room)))
      // Goes to startJob directly, so shelve's checks for a running job and for locked rooms don't
      // apply. With no let rooms nothing is recorded, and taking off costs no coins.
      startJob(store, letRooms, [platform], { operate: Shelving.off, empId: me.employee.empId })
    }
  }),
])
