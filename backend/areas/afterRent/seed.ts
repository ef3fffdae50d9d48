/*
 * Fills the store with sample applications. `seedApplications` walks through the rooms and picks
 * some by their index, so the same rooms get the same kinds whenever the order of rooms is the
 * same. `addApplication` and `addArrival` find the holder through `holderIn` and link the
 * application to a contract or a stay. One busy room gets extra rejected quits and an arrival in
 * each of three states. Rooms, contracts and stays have to be seeded before.
 */
import type { NewRenter } from '@/areas/afterRent/api/applications'
import { ApplyRecordType, ApplyStatus } from '@/areas/afterRent/codes'
import { RoomStatus } from '@/areas/houses/codes'
import { daysBetween } from '@/core/date'
import { addDays, HOUR, today } from '../../clock'
import type { Store } from '../../store'
import type { Room } from '../houses/model'
import { lockOf } from '../houses/roomLock'
import { isBooked, statusOf } from '../houses/state'
import { BUSY_ROOM, inEveryRoom, inRoom, type Stage } from '../houses/seed/stage'
import { currentContract } from '../tenantContracts/actions'
import { residentWithoutContract } from '../checkIns/actions'
import { noteOnApplication } from './actions'
import type { ApplicationKind } from './model'
import { customerOf } from '../people/customers'

const tagOf = { quit: 1, sublet: 2, change: 3, extend: 4 } as const
type Kind = Exclude<ApplicationKind, 'checkIn'>

const newRenter: NewRenter = {
  newRenterName: '顾念安',
  newRenterPhone: '13900007301',
  certificateType: 1,
  certificateNo: '330106199503120022',
}

/** Whoever has the room: under a contract, or checked in without one. */
function holderIn(store: Store, room: Room) {
  // The link follows the rule of the model: under a contract only `contractId` is set, otherwise
  // it is empty and `checkInId` points to the stay. An empty room gives undefined.
  const contract = currentContract(store, room.id)
  if (contract) return { ...contract, link: { contractId: contract.id } }
  const stay = residentWithoutContract(store, room.id)
  return stay && { ...stay, link: { contractId: '', checkInId: stay.id } }
}

/** Two hours in the morning of a day, asked for two days ago. */
function addArrival({ store, room, signEmpId }: Stage, daysAhead: number, status: ApplyStatus): void {
  // With `daysAhead` 1 the arrival is tomorrow from 10 to 12. The room must have a holder, which
  // isn't checked here.
  const time = addDays(today(store), daysAhead) + 10 * HOUR
  const application = store.applications.add({
    ...{ id: store.newId(), tenantId: room.home.tenantId, kind: 'checkIn', roomId: room.id, status, time },
    ...holderIn(store, room)!.link,
    until: time + 2 * HOUR,
    createTime: store.now() - 48 * HOUR,
  })
  // A passed or rejected arrival gets the history step that goes with its status; a waiting one
  // has none yet.
  if (status === ApplyStatus.passed) noteOnApplication(store, application, ApplyRecordType.passed, signEmpId)
  if (status === ApplyStatus.rejected)
    noteOnApplication(store, application, ApplyRecordType.rejected, signEmpId, '当天房间保洁，请改约其他时间')
}

/** An application that waits marks the room, as if the tenant had told the steward. */
function addApplication(
  { store, room }: Stage,
  kind: Kind,
  daysAgo: number,
  status: ApplyStatus,
  targetRoomId?: string,
): void {
  const holder = holderIn(store, room)
  // A room where nobody lives is skipped, so callers needn't check.
  if (!holder) return
  const { name, phone } = customerOf(store, holder)
  // The date is always 20 days after the asking: asked 3 days ago it lies 17 days ahead, asked 40
  // days ago it lies 20 days back.
  const time = addDays(today(store), 20 - daysAgo)
  store.applications.add({
    id: store.newId(),
    tenantId: room.home.tenantId,
    kind,
    ...holder.link,
    roomId: room.id,
    status,
    time,
    months: 12,
    payee: kind === 'quit' || kind === 'sublet' ? { paymentName: name, paymentType: 2, paymentNo: phone } : undefined,
    targetRoomId,
    fileIds: kind === 'quit' && daysAgo % 2 ? ['living-room', 'bathroom'] : [],
    newRenter: kind === 'sublet' ? newRenter : undefined,
    createTime: store.now() - daysAgo * 24 * HOUR,
  })
  // The tag carries the very time of the application, since deciding and carrying out compare the
  // two before they clear it.
  if (status === ApplyStatus.waiting) room.tag = { type: tagOf[kind], time }
}

export function seedApplications(store: Store): void {
  const { waiting, passed, rejected } = ApplyStatus
  // Booked and locked rooms are left out as well as let ones, because a change to a locked or
  // taken room would be refused later.
  const isToLet = (room: Room) =>
    statusOf(store, room) === RoomStatus.vacant && !isBooked(store, room) && !lockOf(store, room)
  const nearby = ({ home }: Room, rooms: Room[]) =>
    rooms.findLast(room => room.home.deptId === home.deptId && isToLet(room))
  inEveryRoom(store, (stage, index, rooms) => {
    // Without a contract there may still be somebody checked in, who then asks for both a quit and
    // a change. The change comes second, so its tag is the one that stays on the room.
    const contract = currentContract(store, stage.room.id)
    if (!contract) {
      addApplication(stage, 'quit', 3, waiting)
      addApplication(stage, 'change', 1, waiting, rooms.find(isToLet)?.id ?? rooms[0]!.id)
      return
    }
    // A contract that has yet to begin gets an arrival on its first day.
    if (contract.begin > today(store)) addArrival(stage, daysBetween(today(store), contract.begin), waiting)
    // Rooms 7, 28, 49 and so on. The remainder by 6 spreads the asking over the last days: room 7
    // asked 1 day ago, room 28 asked 4 days ago.
    if (index % 21 === 7) addApplication(stage, 'quit', index % 6, waiting)
    if (index % 23 === 8) addApplication(stage, 'extend', index % 6, waiting)
    // The target is preferably a free room of the same department, then a free one anywhere, and
    // the first room when none is free.
    if (index % 29 === 9)
      addApplication(
        stage,
        'change',
        index % 6,
        waiting,
        (nearby(stage.room, rooms) ?? rooms.findLast(isToLet) ?? rooms[0]!).id,
      )
    if (index % 31 === 10) addApplication(stage, 'sublet', index % 6, waiting)
  })
  const busy = inRoom(store, BUSY_ROOM)
  // Fourteen quits, asked from 40 to 27 days ago, all rejected and so without a tag.
  for (let daysAgo = 40; daysAgo > 26; daysAgo--) addApplication(busy, 'quit', daysAgo, rejected)
  // The position is the number of days ahead: passed for today, waiting for tomorrow, rejected for
  // the day after.
  for (const [daysAhead, status] of [passed, waiting, rejected].entries()) addArrival(busy, daysAhead, status)
}
