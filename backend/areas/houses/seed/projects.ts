/*
 * Builds whole projects of centrally run flats: the project, its room types, its buildings, and
 * then every unit floor by floor. Each place gets a home from `homeAt` and one or more rooms from
 * `newRoom`, including the shared places that have no rent. Ids grow from the outside in, from
 * project to building, unit, doorplate and letter, so they stay unique as long as the plan's own
 * id is. The community named in the plan is only referred to by its id here.
 */
import { HouseType, RentalMode } from '../../../../src/areas/houses/codes'
import { blankFittings, blankProjectDetails } from '../../../../src/areas/houses/rules/records'
import { entryId } from '../../../core/dictionaries'
import type { Store } from '../../../store'
import type { Home, Project, Room, RoomType } from '../model'
import { isLettable } from '../rooms'
import type { Chance } from './chance'
import { letters, newRoom, usualTerms } from './flats'
import { bedroomPictures, projectPictures } from './pictures'

const yuan = 100
/**
 * Goes into both the project's details and the fittings of every home, so that the two agree.
 */
const supplies = { waterType: 2, electricityType: 2, heatingType: 1, gasType: 2 }

export interface ProjectPlan {
  id: string
  name: string
  tenantId: string
  communityId: string
  deptId: string
  maintainerId: string
  /** Each building with its units; one unit alone has no name. */
  buildings: { buildingNo: string; units: string[] }[]
  /**
   * Both numbers hold for every unit of every building in the plan.
   */
  floors: number
  roomsPerFloor: number
}

/**
 * Prices are in yuan here. The order counts: `addRoomTypes` gives a kitchen to all but the first
 * and a living room to the third only.
 */
const roomTypes = [
  { name: '精致单间', area: 22, price: 1650 },
  { name: '阳光大单间', area: 28, price: 1980 },
  { name: '一室一厅', area: 38, price: 2680 },
]

/**
 * `raise` is in yuan and lifts all three types alike. With a raise of 100 the first costs 1750
 * yuan, stored as 175000, and its base price is 200 yuan lower, 155000.
 */
function addRoomTypes(store: Store, projectId: string, raise: number): RoomType[] {
  return roomTypes.map(({ name, area, price }, index) =>
    store.houses.roomTypes.add({
      id: `${projectId}t${index + 1}`,
      projectId,
      name,
      area,
      innerArea: area - 4,
      room: 1,
      livingRoom: index === 2 ? 1 : 0,
      kitchen: index ? 1 : 0,
      toilet: 1,
      orientation: 2,
      userLimit: 2,
      price: (price + raise) * yuan,
      basePrice: (price + raise - 200) * yuan,
      preferentialPrice: 0,
      terms: usualTerms,
      details: {
        decorationTypeId: entryId('decoration', '精装'),
        initDecorationTypeId: entryId('initialDecoration', '毛坯交付'),
      },
      pictures: bedroomPictures(index),
    }),
  )
}

/** A project with its buildings, floors and rooms; every building has one suite that is let by room. Answers what can be let. */
export function addProject(
  store: Store,
  chance: Chance,
  { buildings, floors, roomsPerFloor, ...plan }: ProjectPlan,
): Room[] {
  const { rooms } = store.houses
  // `plan` holds what is left after buildings, floors and rooms per floor were taken out, so those
  // three aren't stored on the project.
  const project: Project = store.houses.projects.add({
    ...plan,
    details: {
      ...blankProjectDetails(),
      ...supplies,
      contactNumber: '13800000002',
      projectIntro: '地铁口品质公寓，公共客厅、健身房、洗衣房齐全。',
      projectConfigIdList: ['facility1', 'facility2', 'facility3'],
      projectTagList: ['近地铁', '管家服务'],
    },
    pictures: projectPictures(),
  })
  // One draw for the whole project, in steps of 50 yuan, so the types keep their distance from
  // each other.
  const types = addRoomTypes(store, project.id, chance.between(0, 6) * 50)

  // Makes a new home on each call, with `more` spread last. The empty building, unit and floor
  // suit the lobby, which belongs to the project as a whole.
  const homeAt = (id: string, more: Partial<Home>): Home => ({
    id,
    tenantId: plan.tenantId,
    houseType: HouseType.centralized,
    rentalMode: RentalMode.whole,
    communityId: plan.communityId,
    projectId: plan.id,
    buildingNo: '',
    unit: '',
    floor: 0,
    floors,
    doorplate: '',
    alias: '',
    deptId: plan.deptId,
    maintainerId: plan.maintainerId,
    inspectorId: plan.maintainerId,
    reminder: '',
    property: { taxpayerType: 2, propertyUse: 2 },
    fittings: { ...blankFittings(), ...supplies },
    accounts: {},
    ...more,
  })
  // For places that aren't rented out: price 0, and an empty description and picture list in place
  // of the defaults from `newRoom`.
  const addPlace = (id: string, name: string, more: Partial<Home>) =>
    rooms.add(newRoom(store, chance, homeAt(id, more), { id, name, price: 0, description: '', pictures: [] }))

  addPlace(`${plan.id}lobby`, '公共客厅', { houseType: HouseType.projectArea })
  for (const [number, { buildingNo, units }] of buildings.entries()) {
    // Stored before its units because the homes below carry its id.
    const building = store.houses.buildings.add({
      id: `${plan.id}b${number + 1}`,
      projectId: plan.id,
      buildingNo,
      unit: '',
      hasEntranceGuard: true,
      hasElevator: true,
    })
    // A building with one nameless unit lists an empty string, so the loop still runs once; an
    // empty list would leave the building without rooms.
    for (const unit of units) {
      const place = { buildingId: building.id, buildingNo, unit }
      // An empty unit adds nothing to the id: building `b1` of project `x` gives `xb1`, and its
      // unit 2 gives `xb1u2`.
      const prefix = `${building.id}${unit && `u${unit}`}`
      addPlace(`${prefix}hall`, '门厅', { ...place, houseType: HouseType.buildingArea })
      addPlace(`${prefix}laundry`, '洗衣房', { ...place, houseType: HouseType.floorArea, floor: 1 })
      for (let floor = 1; floor <= floors; floor++) {
        for (let column = 1; column <= roomsPerFloor; column++) {
          // Floor 3 and column 2 give 302.
          const doorplate = `${floor}0${column}`
          // True for the last room on the top floor, once for each unit.
          const isSuite = floor === floors && column === roomsPerFloor
          const home = homeAt(`${prefix}r${doorplate}`, {
            ...place,
            floor,
            doorplate,
            rentalMode: isSuite ? RentalMode.byRoom : RentalMode.whole,
          })
          const type = chance.pick(types)
          const { room, livingRoom, kitchen, toilet, area, innerArea, orientation, price } = type
          // Copies the measures of the type and links to it. The empty picture list replaces the
          // default bedroom pictures, so the room has none of its own.
          const layout = {
            room,
            livingRoom,
            kitchen,
            toilet,
            area,
            innerArea,
            orientation,
            roomTypeId: type.id,
            pictures: [],
          }
          // This record takes the id of the home. In a suite it stands for the shared part, with
          // price 0, and the rooms to let follow below.
          rooms.add(
            newRoom(store, chance, home, {
              id: home.id,
              name: isSuite ? '公区' : doorplate,
              price: isSuite ? 0 : price,
              ...layout,
            }),
          )
          // Loops over characters: a suite gives A and B, while the empty string gives no pass at
          // all.
          for (const name of isSuite ? letters.slice(0, 2) : '') {
            // The shared `home` makes both rooms part of one suite. Their own area comes after the
            // layout and replaces it, and the rent is 600 yuan below the type's: 1650 becomes
            // 1050.
            rooms.add(
              newRoom(store, chance, home, {
                ...layout,
                id: `${home.id}${name.toLowerCase()}`,
                name,
                price: price - 600 * yuan,
                area: 14,
                innerArea: 13,
              }),
            )
          }
        }
      }
    }
  }
  // Reads the rooms back from the store rather than collecting them on the way. The tenant may
  // have other projects, hence the check on the project id.
  return rooms.by('tenant', plan.tenantId).filter(found => found.home.projectId === plan.id && isLettable(found))
}
