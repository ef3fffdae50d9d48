import { addDays, today } from '../../../clock'
import { dictionaryEntries } from '../../../core/dictionaries'
import { checkInStories } from '../../checkIns/seed'
import { reservationStories } from '../../reservations/seed'
import { leaseStories } from '../../tenantContracts/seed'
import type { Chance } from './chance'
import type { Stories } from './stage'

const lockReasons = dictionaryEntries('lockReason').map(({ id }) => id)

/** The stories that a seeded room can have. */
export const stories = {
  ...leaseStories,
  ...reservationStories,
  ...checkInStories,
  neverLet: () => {},
  setLet: ({ room }) => void (room.setStatus = 3),
  configuring: ({ room }) => void (room.setStatus = 4),
  closed: ({ room }) => void (room.setStatus = 8),
  locked: ({ room, signEmpId }) =>
    void (room.lock = { reasonId: lockReasons[0]!, comment: '卫生间漏水，维修后再出租', empId: signEmpId }),
  lockedForAWhile: ({ store, room, signEmpId }) => {
    const day = today(store)
    room.lock = {
      reasonId: lockReasons[4]!,
      comment: '为老客户预留',
      begin: addDays(day, -2),
      end: addDays(day, 5),
      empId: signEmpId,
    }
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

const usualStories = usual.flatMap(([story, times]) => Array.from({ length: times }, () => story))

export const usualStory = (chance: Chance): Story => chance.pick(usualStories)
