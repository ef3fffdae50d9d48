/*
 * Fills the store with the houses of two companies and the contracts and stays that go with them.
 * A company's flats come first, the samples before the rest, then its projects; each room gets a
 * story that is played on it, apart from a block let to one company. Samples and other rooms draw
 * from separate stages. Drawn figures depend on the order of the draws, so an added or moved draw
 * changes what follows it on the same stage. Notes, entry and price adjustments are seeded once
 * both companies have their houses.
 */
import type { SeedSize, Store } from '../../../store'
import { signOwner } from '../../ownerContracts/seed'
import { letToCompany } from '../../tenantContracts/seed'
import type { Room } from '../model'
import type { Chance } from './chance'
import { communitiesOf } from './communities'
import { addFlat, type Flat } from './flats'
import { seedEntry } from './entry'
import { seedNotes } from './notes'
import { pictureFiles } from './pictures'
import { seedPriceAdjustments } from './prices'
import { addProject, type ProjectPlan } from './projects'
import { createStages, MAIN_COMPANY, SECOND_COMPANY, type Stage } from './stage'
import { stories, usualStory, type Story } from './stories'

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

/** How many rooms the flats after them have, over and over. Other areas' samples name some of these rooms. */
const roomCounts = [
  ...[4, 4, 1, 5, 1, 1, 5, 1, 1, 4, 1, 1, 3, 5, 3, 3, 5, 5, 1],
  ...[1, 4, 4, 1, 4, 4, 1, 4, 1, 5, 3, 1, 4, 5, 5, 3, 1, 5, 4],
]

/** What the flats after the samples are drawn with: under this number the rooms that other areas name are let. */
const CHANCE = 1168

interface Company {
  tenantId: string
  /** Which department looks after which city. */
  cities: Record<string, string[]>
  /**
   * Begins the ids of the flats, "h1" or "q1". Companies share one store, so theirs must differ.
   */
  prefix: string
  /**
   * Includes the samples: of 56 flats 18 are samples, and the other 38 go through `roomCounts`
   * exactly once.
   */
  flats: number
  samples: typeof samples
  /**
   * The order counts: `seedCompany` places projects by their index and lets part of the second one
   * to a company.
   */
  projects: Pick<ProjectPlan, 'name' | 'buildings' | 'floors' | 'roomsPerFloor'>[]
}

/**
 * Size changes the main company alone; the second one has the same eight flats either way.
 */
const companies = (isLarge: boolean): Company[] => [
  {
    tenantId: MAIN_COMPANY,
    cities: { 杭州市: ['d111', 'd112'], 上海市: ['d113'], 成都市: ['d110'] },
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
    tenantId: SECOND_COMPANY,
    cities: { 南京市: ['d210'], 杭州市: ['d210'] },
    prefix: 'q',
    flats: 8,
    samples: [
      ['whole', ['vacant']],
      ['share', ['vacant', 'let', 'vacant']],
    ],
    projects: [],
  },
]

const letUsually = (chance: Chance, count: number): Story[] => Array.from({ length: count }, () => usualStory(chance))

/** A room was ready before its first tenant came, and is no longer let for the first time. */
function followHistory(store: Store, room: Room): void {
  // Runs after the room's story, which is what may add these contracts and check-ins. Without any,
  // `Math.min` gets just the room's own date and the tag stays.
  const stays = [...store.tenantContracts.by('room', room.id), ...store.checkIns.by('room', room.id)]
  room.readySince = Math.min(room.readySince, ...stays.map(({ begin }) => begin))
  if (stays.length) room.tags = room.tags.filter(tag => tag !== '首次出租')
}

function seedCompany(store: Store, company: Company, isLarge: boolean): void {
  const { tenantId } = company
  const ofSamples = createStages(store, tenantId)
  const ofOthers = createStages(store, tenantId, CHANCE)
  // The first nine communities of a city go to its first department and the others to its last: of
  // the 14 in 杭州市, nine to d111 and five to d112. A city with a single department gives it all of
  // them.
  const places = Object.entries(company.cities).flatMap(([city, deptIds]) =>
    communitiesOf(city, isLarge ? 8 : 1).map((community, index) => ({
      community: store.houses.communities.add(community),
      deptId: deptIds[index < 9 ? 0 : deptIds.length - 1]!,
    })),
  )
  // Locked employees and letting agents aren't given houses to look after.
  const stewardsOf = (deptId: string) =>
    store.accounts.employees
      .filter(employee => employee.deptId === deptId && employee.roleId !== 'lettingAgent' && !employee.isLocked)
      .map(({ empId }) => empId)
  // Both lists are gone through in a circle: with 23 places, index 25 lands on place 2. The
  // department needs at least one steward, or there would be no maintainer to name.
  const placeAt = (index: number) => {
    const { community, deptId } = places[index % places.length]!
    const stewards = stewardsOf(deptId)
    return { tenantId, communityId: community.id, deptId, maintainerId: stewards[index % stewards.length]! }
  }
  const play = (stage: Stage, story: Story) => {
    stories[story](stage)
    followHistory(store, stage.room)
  }

  for (let index = 0; index < company.flats; index++) {
    const sample = company.samples[index]
    const { chance, stageOf } = sample ? ofSamples : ofOthers
    // A sample has as many rooms as stories. The others start at the top of `roomCounts`: index 18
    // of the main company, which is h19, takes entry 0 and gets 4 rooms.
    const roomCount = sample?.[1].length ?? roomCounts[(index - company.samples.length) % roomCounts.length]!
    const kind = roomCount > 1 ? 'share' : 'whole'
    // The samples stand together, in the first shop's communities.
    const place = placeAt(sample ? index % 3 : index)
    const rooms = addFlat(store, chance, { id: `${company.prefix}${index + 1}`, kind, roomCount, ...place })
    // The default is worked out only when there is no sample, so samples draw no usual stories.
    // For the others these draws come after those of `addFlat`.
    const [, plan = letUsually(chance, roomCount), owner] = sample ?? []
    // The owner signs before the rooms' stories are played, except where the owner's contract is
    // to have ended; that one is signed after them. "none" is passed on to `signOwner` too.
    if (owner !== 'ended') signOwner(stageOf(rooms[0]!), rooms, owner)
    rooms.forEach((room, number) => play(stageOf(room), plan[number]!))
    if (owner === 'ended') signOwner(stageOf(rooms[0]!), rooms, owner)
  }

  // Projects go on drawing where the flats stopped, so another number of flats changes them as
  // well.
  const { chance, stageOf } = ofOthers
  company.projects.forEach((project, index) => {
    // With the 23 places of the small size, 1 and 9 are communities of d111 and d112 in 杭州市, and
    // 18 is 张江汤臣苑 in 上海市, in keeping with the projects' names. From the fourth project on the
    // index is multiplied: 3 gives 21.
    const rooms = addProject(store, chance, {
      ...project,
      id: `p${index + 1}`,
      ...placeAt([1, 9, 18][index] ?? index * 7),
    })
    // `splice` takes the first 12 rooms out of `rooms`, so they don't get a usual story as well.
    // For the other projects the block is empty. Inside this callback `company` means these rooms,
    // not the outer company.
    const company = index === 1 ? rooms.splice(0, 12) : []
    if (company.length) letToCompany(stageOf(company[0]!), company)
    // These rooms bypass `play`, so their history has to be followed here.
    for (const room of company) followHistory(store, room)
    for (const room of rooms) play(stageOf(room), usualStory(chance))
  })
}

export function seedHouses(store: Store, size: SeedSize): void {
  // Partnership goes one way: `partnerRooms` offers the second company's rooms to the main one,
  // and nothing in return.
  store.houses.partners.set(MAIN_COMPANY, [SECOND_COMPANY])
  for (const file of pictureFiles()) store.common.files.set(file.id, file)
  for (const company of companies(size === 'large')) seedCompany(store, company, size === 'large')
  seedNotes(store)
  seedEntry(store)
  seedPriceAdjustments(store)
}
