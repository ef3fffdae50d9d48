/*
 * Puts seeded rooms into chosen states by running small named functions on a stage, each free to
 * write to its room or the store. Stories for leases, reservations and stays are spread in from
 * their own areas, and the ones written here follow, so a key repeated here would replace theirs.
 * A weighted list serves the draw for rooms without a fixed story.
 */
import { ChangeType } from '@/areas/houses/codes'
import { addDays, today } from '../../../clock'
import type { Store } from '../../../store'
import { checkInStories } from '../../checkIns/seed'
import { reservationStories } from '../../reservations/seed'
import { leaseStories } from '../../tenantContracts/seed'
import type { Lock, Room } from '../model'
import { lockReasons, lockText } from '../roomLock'
import type { Chance } from './chance'
import type { Stories } from './stage'

function lock(store: Store, room: Room, terms: Lock): void {
  room.lock = terms
  const { empId } = terms
  const entry = { roomId: room.id, type: ChangeType.lock, content: lockText(terms), empId }
  // The id comes from the room's, so a room has one such entry in its history. It is dated two
  // days back, the day on which the timed lock below begins.
  store.houses.changes.add({ ...entry, id: `${room.id}-lock`, createTime: addDays(today(store), -2) })
}

/** The stories that a seeded room can have. */
export const stories = {
  ...leaseStories,
  ...reservationStories,
  ...checkInStories,
  neverLet: () => {},
  setLet: ({ room }) => void (room.setStatus = 3),
  configuring: ({ room }) => void (room.setStatus = 4),
  closed: ({ room }) => void (room.setStatus = 8),
  locked: ({ store, room, signEmpId }) =>
    lock(store, room, { reasonId: lockReasons[0]!.id, comment: '卫生间漏水，维修后再出租', empId: signEmpId }),
  lockedForAWhile: ({ store, room, signEmpId }) => {
    // Both ends are counted from the store's today, so the lock is running whenever the seed is
    // made.
    const day = today(store)
    lock(store, room, {
      reasonId: lockReasons[4]!.id,
      comment: '为老客户预留',
      begin: addDays(day, -2),
      end: addDays(day, 5),
      empId: signEmpId,
    })
  },
} satisfies Stories

export type Story = keyof typeof stories

/** How often each story is drawn for a room that has no fixed one. */
const usual: [Story, number][] = [
  ['let', 56],
  ['overdue', 6],
  ['endsSoon', 7],
  ['expired', 3],
  ['vacant', 12],
  ['neverLet', 2],
  ['booked', 2],
  ['configuring', 3],
  ['movesIn', 2],
  ['locked', 2],
  ['closed', 1],
  ['dueToday', 2],
  ['approved', 2],
]

/**
 * Each story is repeated by its weight. The weights add up to 100, so an even pick gives "let" 56
 * times in 100.
 */
const usualStories = usual.flatMap(([story, times]) => Array.from({ length: times }, () => story))

export const usualStory = (chance: Chance): Story => chance.pick(usualStories)
