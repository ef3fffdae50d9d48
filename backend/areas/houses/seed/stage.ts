import { addDays, today } from '../../../clock'
import type { Store } from '../../../store'
import type { Room } from '../model'
import { isLettable } from '../rooms'
import { createChance, type Chance } from './chance'
import { createPeople, type People } from './people'

/** A room, with all that a sample story needs to play in it. */
export interface Stage {
  store: Store
  chance: Chance
  people: People
  room: Room
  signEmpId: string
  accountantId: string
}

export type Stories = Record<string, (stage: Stage) => void>

/** The sample company that has one record in each state. */
export const MAIN_COMPANY = '26800138'
export const SECOND_COMPANY = '26800259'
const accountants: Record<string, string> = { [MAIN_COMPANY]: 'e138012', [SECOND_COMPANY]: 'e259001' }

/** Stages for the rooms of a company. Their chance is their own, so that one area's seed doesn't move another's. */
export function createStages(store: Store, tenantId: string, seed = Number(tenantId)) {
  const chance = createChance(seed)
  const people = createPeople(store, tenantId, chance)
  const accountantId = accountants[tenantId]!
  const stageOf = (room: Room): Stage => ({
    store,
    chance,
    people,
    room,
    signEmpId: room.home.maintainerId,
    accountantId,
  })
  return { chance, stageOf }
}

/** Plays in every room that can be let; `index` counts the rooms of each company. */
export function inEveryRoom(store: Store, play: (stage: Stage, index: number, rooms: Room[]) => void): void {
  for (const tenantId of Object.keys(accountants)) {
    const { stageOf } = createStages(store, tenantId)
    const rooms = store.houses.rooms.by('tenant', tenantId).filter(isLettable)
    rooms.forEach((room, index) => play(stageOf(room), index, rooms))
  }
}

const SAMPLE_FLAT = /^h([1-9]|1[0-8])$/
const ROOMS_WITH_A_PAST = 320

/** Rooms of the main company that have no fixed story. Large seeds have no more of them, or they would take long. */
export function stagesWithAPast(store: Store, seed: number): Stage[] {
  const { stageOf } = createStages(store, MAIN_COMPANY, seed)
  const rooms = store.houses.rooms.by('tenant', MAIN_COMPANY).filter(isLettable)
  return rooms
    .filter(({ home }) => !SAMPLE_FLAT.test(home.id))
    .slice(0, ROOMS_WITH_A_PAST)
    .map(stageOf)
}

/** One room of the main company: h2, h11a … */
export const inRoom = (store: Store, roomId: string): Stage =>
  createStages(store, MAIN_COMPANY).stageOf(store.houses.rooms.get(roomId)!)

/** In this room every list has a second page. */
export const BUSY_ROOM = 'h11a'

export const inDays = ({ store }: Stage, days: number) => addDays(today(store), days)
