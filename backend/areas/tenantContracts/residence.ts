// Who lives in a room, a flat or an estate, and until when. Keys, passes and shared meters go by it.
import { hasMovedOut } from '@/areas/tenantContracts/rules/detail'
import { parseDate, startOfDay } from '@/core/date'
import { addDays, lastMinuteOf, today } from '../../clock'
import type { Store } from '../../store'
import { hasLeftBy } from '../checkIns/actions'
import type { CheckIn } from '../checkIns/model'
import { contactOf, customerOf } from '../people/customers'
import { latestOf } from './actions'
import type { TenantContract } from './model'

export type Residence = TenantContract | CheckIn

const isContract = (stay: Residence): stay is TenantContract => 'roomIds' in stay

/** The contracts and the stays in these rooms that last until this day or longer, upcoming ones too. */
export const residencesIn = (store: Store, roomIds: readonly string[], day: number): Residence[] =>
  roomIds
    .flatMap((roomId): Residence[] => [
      ...store.tenantContracts.by('room', roomId),
      // A contract over several rooms goes on without those that have left it.
      ...store.tenantContracts.by('leftRoom', roomId).flatMap(contract => {
        const { time } = contract.leftRooms!.findLast(room => room.roomId === roomId)!
        return contract.roomIds.includes(roomId)
          ? []
          : { ...contract, ended: { how: 'quit' as const, time, reason: '' } }
      }),
      ...store.checkIns.by('room', roomId),
    ])
    .filter(stay => !hasLeftBy(stay, day) && !(isContract(stay) && stay.renewedBy && stay.end < day))

const peopleOf = (store: Store, stay: Residence): { name?: string; phone?: string }[] => [
  contactOf(customerOf(store, stay)),
  ...(isContract(stay) ? (stay.signer.togetherList ?? []).filter(person => !hasMovedOut(person)) : stay.coResidents),
]

/** As whom something was granted. */
interface Named {
  personName: string
  personPhone: string
}

type Person = ReturnType<typeof peopleOf>[number]

/** How surely one of them was meant: a phone number tells more than a name, and both together tell apart who shares one. */
const fitOf = ({ personName, personPhone }: Named, people: readonly Person[]): number =>
  Math.max(
    0,
    ...people.map(
      ({ name, phone }) => (personPhone && phone === personPhone ? 2 : 0) + (personName && name === personName ? 1 : 0),
    ),
  )

/** Under what somebody lives, or is to live, in one of the rooms on this day or later, and how surely that is them. */
function fittingStay(store: Store, roomIds: readonly string[], person: Named, day: number) {
  const stays = residencesIn(store, roomIds, day).map(stay => ({ stay, fit: fitOf(person, peopleOf(store, stay)) }))
  const fit = Math.max(0, ...stays.map(one => one.fit))
  return { fit, stay: fit ? stays.find(one => one.fit === fit)!.stay : undefined }
}

/** Under what somebody lives, or is to live, in one of the rooms when something that is granted to them begins. */
export const residenceOf = (store: Store, roomIds: readonly string[], person: Named, begin: number) =>
  fittingStay(store, roomIds, person, Math.max(startOfDay(begin)!, today(store))).stay

/** The contract or the stay with this id. A renewal takes the place of the contract before. */
export function residenceById(store: Store, id: string): Residence | undefined {
  const contract = store.tenantContracts.known(id)
  return contract ? latestOf(store, contract) : store.checkIns.get(id)
}

/** How its people have left these rooms. Whoever goes on there under another contract hasn't. */
function leavingWith(
  store: Store,
  stay: Residence,
  roomIds: readonly string[],
): { how?: string; time: number } | undefined {
  const { roomIds: kept = [], leftRooms = [] } = isContract(stay) ? stay : {}
  const left =
    stay.ended ??
    (kept.some(roomId => roomIds.includes(roomId))
      ? undefined
      : leftRooms.findLast(one => roomIds.includes(one.roomId)))
  if (!left) return undefined
  const next = addDays(left.time, 1)
  const other = residencesIn(store, roomIds, next).find(
    one => one.id !== stay.id && one.customerId === stay.customerId && one.begin <= next,
  )
  return other ? leavingWith(store, other, roomIds) : left
}

/** A co-resident may leave before the others. */
function leavingAlone(store: Store, stay: Residence, roomIds: readonly string[], person: Named) {
  const companions = isContract(stay) ? (stay.signer.togetherList ?? []) : []
  const gone = companions.filter(hasMovedOut)
  const fit = fitOf(person, gone)
  const time = fit ? parseDate(gone.findLast(one => fitOf(person, [one]) === fit)!.endTime)?.getTime() : undefined
  const isThere = () => fittingStay(store, roomIds, person, today(store)).fit >= fit
  return time === undefined || isThere() ? undefined : { how: 'left', time }
}

/** How somebody has left these rooms, to whom something was granted for a stay. */
export function leavingOf(store: Store, grant: Named & { bizId: string }, roomIds: readonly string[]) {
  const stay = residenceById(store, grant.bizId)
  return stay && (leavingWith(store, stay, roomIds) ?? leavingAlone(store, stay, roomIds, grant))
}

/** What was granted for a stay ends with it, however long it was meant to last. */
export function endWithStay(end: number | undefined, left: ReturnType<typeof leavingOf>): number | undefined {
  return left ? Math.min(end ?? Infinity, left.how === 'void' ? left.time : lastMinuteOf(left.time)!) : end
}
