// Those who wait for a house. They join on the tenants' side; staff can only take them off.
import {
  invalidateRoomQueueEntry,
  listRoomQueue,
  viewRoomQueueEntry,
  type RoomQueueEntry,
} from '@/areas/reservations/api'
import { queueStates, QueueStatus } from '@/areas/reservations/codes'
import { formatDate } from '@/core/date'
import { withRight } from '../../checks'
import { HOUR } from '../../clock'
import { answer, fail, ownRecord, type Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import { is, isWithinDays, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { anyRoom, isLettable, visibleTo } from '../houses/rooms'
import { createStages, MAIN_COMPANY } from '../houses/seed/stage'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { currentContract } from '../tenantContracts/actions'
import type { QueueEntry } from './model'

/**
 * Builds the row for both the list and the single view. The place in the queue is counted on each
 * call instead of being stored, so it moves up by itself when somebody ahead is taken off.
 */
function toEntry({ store }: Context, entry: QueueEntry): RoomQueueEntry {
  const { id, roomId, status, number, createTime, wish } = entry
  const { name, phone } = customerOf(store, entry)
  // Counts those for the same room who still queue and joined strictly earlier. Of three who
  // joined one after another, the third has 2 ahead, or 1 once the second is void. Entries with
  // equal times don't count each other.
  const ahead = store.roomQueue
    .by('room', roomId)
    .filter(other => other.status === QueueStatus.queuing && other.createTime < createTime)
  // The wish is spread first, so the entry's own fields win over a field of the same name in it.
  return {
    ...{ ...wish, id, name, phone, queneNo: number, queneStatus: status, queneStatusName: queueStates[status].text },
    waitingNum: ahead.length,
    fullAddress: placeOf(store, roomId).fullAddress,
    applyTypeName: dictionaryEntries('reservationType').find(type => type.id === wish.applyTypeId)?.name,
  }
}

/**
 * The entry may be undefined here; `ownRecord` gets it together with the text for its refusal.
 */
const findEntry = (context: Context, id: string) =>
  ownRecord(context, context.store.roomQueue.get(id), '排队信息不存在')

/**
 * The mark is given once for the three handlers, so none of them names it again.
 */
export const queueHandlers = withRight('mk_house_book', [
  answer(listRoomQueue, (query, context) => {
    const { store, me } = context
    // Made once per request and then asked for each entry's room.
    const isVisible = visibleTo(store, me)
    const found = store.roomQueue.all().filter(entry => {
      // An entry must keep pointing at an existing room: `room.home` is read below for each entry,
      // even before its tenant is compared.
      const room = anyRoom(store, entry.roomId)!
      const { name, phone } = customerOf(store, entry)
      // The texts are joined with spaces and searched as one, so a keyword may match any of them.
      // A missing or blank keyword becomes an empty text, which is included everywhere and filters
      // nothing.
      const texts = [room.home.alias, placeOf(store, room.id).fullAddress, name, phone, entry.number]
      return (
        entry.tenantId === me.enterprise.tenantId &&
        isVisible(room) &&
        is(query.id, entry.id) &&
        is(query.queneStatus, entry.status) &&
        is(query.applyTypeId, entry.wish.applyTypeId) &&
        isWithinDays(entry.createTime, query.createTimeBegin, query.createTimeEnd) &&
        texts.join(' ').includes(query.fuzzyKeyword?.trim() ?? '')
      )
    })
    // Paging comes before `toEntry`, so the people ahead are counted only for the rows of this
    // page.
    const rows = page(newestFirst(found), query)
    return { ...rows, records: rows.records.map(entry => toEntry(context, entry)) }
  }),
  answer(viewRoomQueueEntry, ({ id }, context) => toEntry(context, findEntry(context, id))),
  answer(invalidateRoomQueueEntry, ({ id }, context) => {
    const entry = findEntry(context, id)
    // Taking somebody off works once; a second call fails. The entry itself stays in the store,
    // where the list can still find it by its status.
    if (entry.status !== QueueStatus.queuing) fail('该排队已无效')
    entry.status = QueueStatus.void
  }),
])

/**
 * Each wish is combined with each wanted room, so a room gets as many entries as there are wishes.
 */
const wishes = [
  { rentYear: 1, rentMonth: 0, rentDay: 0, comment: '公司就在附近，空出来请第一时间联系' },
  { rentYear: 0, rentMonth: 6, rentDay: 0 },
  { rentYear: 1, rentMonth: 0, rentDay: 15, comment: '想要朝南的房间，楼层不限' },
]

/** A few people each for four rooms that are let; one has found something else. */
export function seedQueue(store: Store): void {
  const { stageOf } = createStages(store, MAIN_COMPANY)
  // At least three types are needed, as `index % 3` picks one below without a fallback.
  const types = dictionaryEntries('reservationType')
  // The index counts rooms that are already let, not all rooms: those at 0, 9, 18 and 27 are
  // taken, or fewer when the list is shorter.
  const wanted = store.houses.rooms
    .by('tenant', MAIN_COMPANY)
    .filter(room => isLettable(room) && currentContract(store, room.id))
    .filter((_, index) => index % 9 === 0)
    .slice(0, 4)
  // Wishes are the outer loop, so with four rooms the same room comes up at 0, 4 and 8, and its
  // entries lie days apart.
  const waiting = wishes.flatMap(wish => wanted.map(room => ({ room, wish })))
  for (const [index, { room, wish }] of waiting.entries()) {
    // The first entry is the oldest: of 12, index 0 joined 372 hours ago and the last one 31 hours
    // ago. A step of more than a day puts each on its own date, which keeps the numbers distinct
    // although they all end in 01.
    const createTime = store.now() - (waiting.length - index) * 31 * HOUR
    // Index 1 is the earliest entry of the second room. Being void, it isn't counted for those who
    // joined behind it.
    store.roomQueue.add({
      ...{ id: store.newId(), tenantId: MAIN_COMPANY, roomId: room.id, createTime },
      customerId: stageOf(room).people.person().id,
      number: `PD${formatDate(createTime).replaceAll('-', '')}01`,
      status: index === 1 ? QueueStatus.void : QueueStatus.queuing,
      wish: { ...wish, applyTypeId: types[index % 3]!.id },
    })
  }
}
