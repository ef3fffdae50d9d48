import { ApplyStatus } from '@/areas/afterRent/codes'
import { RoomStatus } from '@/areas/houses/codes'
import { addDays, HOUR, today } from '../../clock'
import type { Store } from '../../store'
import type { Room } from '../houses/model'
import { isBooked, statusOf } from '../houses/state'
import { BUSY_ROOM, inEveryRoom, inRoom, type Stage } from '../houses/seed/stage'
import { currentContract } from '../tenantContracts/actions'
import type { ApplicationKind } from './model'
import { customerOf } from '../people/customers'

const tagOf = { quit: 1, sublet: 2, change: 3, extend: 4 } as const

const newRenter = {
  newRenterName: '顾念安',
  newRenterPhone: '13900007301',
  certificateType: 1,
  certificateNo: '330106199503120022',
}

/** An application that waits marks the room, as if the tenant had told the steward. */
function addApplication(
  { store, room }: Stage,
  kind: ApplicationKind,
  daysAgo: number,
  status: ApplyStatus,
  targetRoomId?: string,
): void {
  const contract = currentContract(store, room.id)
  if (!contract) return
  const { name } = customerOf(store, contract)
  const time = addDays(today(store), 20 - daysAgo)
  store.applications.add({
    id: store.newId(),
    tenantId: room.home.tenantId,
    kind,
    contractId: contract.id,
    roomId: room.id,
    status,
    time,
    months: 12,
    payee:
      kind === 'quit' || kind === 'sublet'
        ? { paymentName: name, paymentType: 2, paymentNo: `tenant${contract.id}@example.com` }
        : undefined,
    targetRoomId,
    newRenter: kind === 'sublet' ? newRenter : undefined,
    createTime: store.now() - daysAgo * 24 * HOUR,
  })
  if (status === ApplyStatus.waiting) room.tag = { type: tagOf[kind], time }
}

export function seedApplications(store: Store): void {
  const { waiting, rejected } = ApplyStatus
  const isToLet = (room: Room) => statusOf(store, room) === RoomStatus.vacant && !isBooked(store, room)
  inEveryRoom(store, (stage, index, rooms) => {
    if (index % 21 === 7) addApplication(stage, 'quit', index % 6, waiting)
    if (index % 23 === 8) addApplication(stage, 'extend', index % 6, waiting)
    if (index % 29 === 9)
      addApplication(stage, 'change', index % 6, waiting, rooms.findLast(isToLet)?.id ?? rooms[0]!.id)
    if (index % 31 === 10) addApplication(stage, 'sublet', index % 6, waiting)
  })
  const busy = inRoom(store, BUSY_ROOM)
  for (let daysAgo = 40; daysAgo > 26; daysAgo--) addApplication(busy, 'quit', daysAgo, rejected)
}
