/*
 * Fills the store with two companies: their communities, flats, projects, people, contracts and
 * everything around them. `seedCompany` first builds the rooms and plays a story in each, which
 * signs contracts and pays bills, and then adds devices, orders and applications, since these ask
 * who rents the room. The flats listed in `samples` come first and so have fixed ids, on which the
 * special records at the end rely. One `chance` per company runs through all of it, so an
 * additional draw early on shifts what is drawn later.
 */
import { addDays, addMonths, at, today } from '../../../clock'
import type { SeedSize, Store } from '../../../store'
import type { Room } from '../../houses/model'
import { isLettable } from '../../houses/rooms'
import { createChance, type Chance } from '../../houses/seed/chance'
import { communitiesOf } from '../../houses/seed/communities'
import { addFlat, type Flat } from '../../houses/seed/flats'
import { createPeople, type People } from '../../houses/seed/people'
import { pictureFiles } from '../../houses/seed/pictures'
import { addProject, type ProjectPlan } from '../../houses/seed/projects'
import { signTenantContract } from '../../tenantContracts/actions'
import { endOwnerContract, signOwnerContract } from '../../ownerContracts/actions'
import {
  addApplication,
  addAppointment,
  addDevices,
  addEntranceGuards,
  addNotes,
  addWorkOrder,
  spreadBillStates,
} from './records'
import { payBills, stories, usualStory, type Stage, type Story } from './stories'

/** The first flats, so that every state can be found: h1, h2 … */
const samples: [kind: Flat['kind'], stories: Story[], owner?: 'ended' | 'none'][] = [
  ['whole', ['vacant']],
  ['whole', ['let']],
  ['whole', ['locked']],
  ['whole', ['closed']],
  ['share', ['let', 'closed', 'vacant']],
  ['whole', ['signedToday']],
  ['whole', ['nextTenant']],
  ['whole', ['neverLet'], 'ended'],
  ['whole', ['inApproval']],
  ['whole', ['rejected']],
  ['share', ['busy', 'overdue', 'lodger']],
  ['whole', ['unsigned']],
  ['whole', ['toConfirm']],
  ['share', ['booked', 'bookedUnpaid', 'configuring', 'setLet']],
  ['share', ['endsSoon', 'expired', 'dueToday', 'movesIn']],
  ['whole', ['overdue'], 'none'],
  ['whole', ['approved']],
  ['share', ['lockedForAWhile', 'let', 'let']],
]

interface Company {
  /**
   * Has to be numeric text, because `seedCompany` turns it into the number that starts the
   * company's chance.
   */
  tenantId: string
  /** Which department looks after which city. */
  cities: Record<string, string[]>
  /**
   * Collects the payments and appears as the approver of contracts.
   */
  accountantId: string
  /**
   * Goes before the running number in flat ids, which keeps the flats of the companies apart.
   */
  prefix: string
  /**
   * Counts the samples too: of 56 flats the first 18 follow the samples and 38 are drawn.
   */
  flats: number
  samples: typeof samples
  projects: Pick<ProjectPlan, 'name' | 'buildings' | 'floors' | 'roomsPerFloor'>[]
}

/**
 * The size changes only the first company; the second stays at 8 flats either way.
 */
const companies = (isLarge: boolean): Company[] => [
  {
    tenantId: '26800138',
    cities: { 杭州市: ['d111', 'd112'], 上海市: ['d113'], 成都市: ['d110'] },
    accountantId: 'e138012',
    prefix: 'h',
    flats: isLarge ? 900 : 56,
    samples,
    projects: isLarge
      ? Array.from({ length: 12 }, (_, index) => ({
          name: `青禾公寓${index + 1}号店`,
          buildings: [
            { buildingNo: '1', units: ['1', '2'] },
            { buildingNo: '2', units: [''] },
          ],
          floors: 10,
          roomsPerFloor: 7,
        }))
      : [
          {
            name: '青禾公寓西溪店',
            buildings: [
              { buildingNo: '1', units: ['1', '2'] },
              { buildingNo: '2', units: [''] },
            ],
            floors: 4,
            roomsPerFloor: 5,
          },
          { name: '青禾公寓滨江店', buildings: [{ buildingNo: 'A', units: [''] }], floors: 6, roomsPerFloor: 6 },
          { name: '青禾公寓张江店', buildings: [{ buildingNo: '3', units: [''] }], floors: 6, roomsPerFloor: 8 },
        ],
  },
  {
    tenantId: '26800259',
    cities: { 南京市: ['d210'], 杭州市: ['d210'] },
    accountantId: 'e259001',
    prefix: 'q',
    flats: 8,
    samples: [
      ['whole', ['vacant']],
      ['share', ['vacant', 'let', 'vacant']],
    ],
    projects: [],
  },
]

/**
 * One story for each room, drawn by the usual weights.
 */
const letUsually = (chance: Chance, count: number): Story[] => Array.from({ length: count }, () => usualStory(chance))

function signOwner(
  store: Store,
  chance: Chance,
  people: People,
  rooms: Room[],
  accountantId: string,
  owner?: 'ended' | 'none',
): void {
  const [{ home } = {}] = rooms
  // Without rooms there is no home to sign for, so the empty default above ends here as well.
  if (!home || owner === 'none') return
  const begin = addDays(today(store), -chance.between(380, 880))
  // The owner gets three quarters of the rooms' rent, rounded to whole yuan. Rooms of 300000 and
  // 200000 fen add up to 500000; times 0.0075 is 3750 yuan, times 100 is 375000 fen.
  const price = Math.round(rooms.reduce((sum, room) => sum + room.price, 0) * 0.0075) * 100
  // Signed under a clock set back to the first day, so that the contract is as old as its term.
  // The five years include both the first and the last day.
  const contract = signOwnerContract(at(store, begin), {
    tenantId: home.tenantId,
    homeId: home.id,
    customerId: people.person().id,
    begin,
    end: addDays(addMonths(begin, 60), -1),
    price,
    deposit: price,
    depositMonth: 1,
    periodMonth: 3,
    signEmpId: home.maintainerId,
  })
  // Bills due before today are paid while the contract still runs; only then may it be ended.
  payBills(store, chance, contract.id, accountantId)
  if (owner === 'ended') endOwnerContract(store, contract, 'quit', '业主自住')
}

function seedCompany(store: Store, company: Company, isLarge: boolean): void {
  const { tenantId, accountantId } = company
  const chance = createChance(Number(tenantId))
  const people = createPeople(store, tenantId, chance)
  // Pairs every community with a department. The first nine of a city go to its first department
  // and the rest to its last, which is the same one where a city has only one.
  const places = Object.entries(company.cities).flatMap(([city, deptIds]) =>
    communitiesOf(city, isLarge ? 8 : 1).map((community, index) => ({
      community: store.houses.communities.add(community),
      deptId: deptIds[index < 9 ? 0 : deptIds.length - 1]!,
    })),
  )
  // Locked employees look after nothing. Every department in use needs at least one employee left,
  // or `placeAt` finds no maintainer.
  const stewardsOf = (deptId: string) =>
    store.accounts.employees
      .filter(employee => employee.deptId === deptId && !employee.isLocked)
      .map(({ empId }) => empId)
  const stageOf = (room: Room): Stage => ({
    store,
    chance,
    people,
    room,
    signEmpId: room.home.maintainerId,
    accountantId,
  })
  // Wraps around both lists, so any index from 0 up gives a place: with 12 places, index 20 lands
  // on the ninth.
  const placeAt = (index: number) => {
    const { community, deptId } = places[index % places.length]!
    const stewards = stewardsOf(deptId)
    return { tenantId, communityId: community.id, deptId, maintainerId: stewards[index % stewards.length]! }
  }
  const play = (room: Room, story: Story) => stories[story](stageOf(room))

  for (let index = 0; index < company.flats; index++) {
    const sample = company.samples[index]
    // Beyond the samples three flats in five are shared.
    const kind = sample?.[0] ?? chance.pick(['whole', 'whole', 'share', 'share', 'share'] as const)
    // A sample has as many rooms as stories, which keeps `plan[number]` filled below.
    const roomCount = sample?.[1].length ?? (kind === 'whole' ? 1 : chance.between(3, 5))
    // The samples stand together, in the first shop's communities.
    const place = placeAt(sample ? index % 3 : index)
    const rooms = addFlat(store, chance, { id: `${company.prefix}${index + 1}`, kind, roomCount, ...place })
    const [, plan = letUsually(chance, roomCount), owner] = sample ?? []
    // An owner contract that is to end is signed and closed only after the rooms' stories; any
    // other is signed before them.
    if (owner !== 'ended') signOwner(store, chance, people, rooms, accountantId, owner)
    rooms.forEach((room, number) => play(room, plan[number]!))
    if (owner === 'ended') signOwner(store, chance, people, rooms, accountantId, owner)
  }

  company.projects.forEach((project, index) => {
    // Project ids carry no company prefix, so they stay unique only while a single company has
    // projects. The first three take fixed places, later ones every seventh: index 3 gives place
    // 21.
    const rooms = addProject(store, chance, {
      ...project,
      id: `p${index + 1}`,
      ...placeAt([1, 9, 18][index] ?? index * 7),
    })
    // `company` here hides the parameter and means the rooms let together. `splice` takes these
    // twelve out of the second project, so the loop below does not let them again.
    const company = index === 1 ? rooms.splice(0, 12) : []
    if (company.length) letToCompany(stageOf(company[0]!), company)
    for (const room of rooms) play(room, usualStory(chance))
  })

  // Runs after all stories, because applications need a current contract and work orders prefer
  // the tenant's name.
  addRecords(store.houses.rooms.by('tenant', tenantId).filter(isLettable), stageOf)
  // Compares the list itself, not its content: only the company that holds this very array has the
  // flats looked up by id there.
  if (company.samples === samples) addSpecialRecords(store, stageOf)
}

/** One contract about a dozen rooms. */
function letToCompany({ store, chance, people, signEmpId, accountantId }: Stage, rooms: Room[]): void {
  // Begins 130 days ago and runs for 24 months, so some quarterly bills are behind it and others
  // still to come.
  const begin = addDays(today(store), -130)
  const contract = signTenantContract(at(store, begin), {
    tenantId: rooms[0]!.home.tenantId,
    roomIds: rooms.map(room => room.id),
    customerId: people.company().id,
    begin,
    end: addDays(addMonths(begin, 24), -1),
    price: rooms.reduce((sum, room) => sum + room.price, 0),
    depositMonth: 2,
    periodMonth: 3,
    signEmpId,
  })
  payBills(store, chance, contract.id, accountantId)
}

/**
 * Different divisors spread the kinds over the rooms, and a room can get several. Index 8 gets a
 * repair order 3 days old that is under way, and an application to extend 2 days old if it is let.
 */
function addRecords(rooms: Room[], stageOf: (room: Room) => Stage): void {
  rooms.forEach((room, index) => {
    const stage = stageOf(room)
    addDevices(stage, index)
    if (index % 7 === 1) addWorkOrder(stage, 'repair', index % 5, index % 2 ? 1 : 2)
    if (index % 9 === 2) addWorkOrder(stage, 'clean', index % 4, 1)
    if (index % 13 === 3) addWorkOrder(stage, 'distribution', index % 6, 2)
    if (index % 17 === 4) addWorkOrder(stage, 'universal', index % 8, 3)
    if (index % 19 === 5) addWorkOrder(stage, 'complaint', index % 8, 1)
    if (index % 11 === 6) addNotes(stage, 2)
    if (index % 21 === 7) addApplication(stage, 'quit', index % 6, 1)
    if (index % 23 === 8) addApplication(stage, 'extend', index % 6, 1)
    // The target is the first room. Index 0 never meets this condition, so no tenant asks to
    // change into the room they already have.
    if (index % 29 === 9) addApplication(stage, 'change', index % 6, 1, rooms[0]!.id)
    if (index % 31 === 10) addApplication(stage, 'sublet', index % 6, 1)
  })
}

/** What only a few houses have: h2 and h5 remind of something, in h11a every list has a second page. */
function addSpecialRecords({ houses }: Store, stageOf: (room: Room) => Stage): void {
  // These ids follow from positions in `samples`: the eleventh entry becomes h11, with its busy
  // room as h11a and its overdue one as h11b. Moving an entry means changing the ids here.
  const [reminded, shared, busy, overdue] = ['h2', 'h5', 'h11a', 'h11b'].map(id => stageOf(houses.rooms.get(id)!))
  reminded!.room.reminder = '租客养了一只猫，上门前请先电话联系'
  shared!.room.home.reminder = '公共区域每周三保洁'
  shared!.room.home.alias = '翠苑小筑'
  addEntranceGuards(reminded!)
  // Needs the running contract that the overdue story has signed for h11b.
  spreadBillStates(overdue!)
  // Fourteen of each, from 40 down to 27 days ago. The orders are done and the applications
  // rejected, so none of them tags the room.
  for (let daysAgo = 40; daysAgo > 26; daysAgo--) {
    addWorkOrder(busy!, 'repair', daysAgo, 4)
    addApplication(busy!, 'quit', daysAgo, 3)
  }
  addNotes(busy!, 12)
  // Appointments for today, tomorrow and the day after, with status 1, 2 and 3.
  for (const [index, status] of ([1, 2, 3] as const).entries()) addAppointment(busy!, index, status)
}

/**
 * The store has to have its employees already, because the flats are handed to them.
 */
export function seedBusiness(store: Store, size: SeedSize): void {
  store.houses.partners.set('26800138', ['26800259'])
  for (const file of pictureFiles()) store.common.files.set(file.id, file)
  for (const company of companies(size === 'large')) seedCompany(store, company, size === 'large')
}
