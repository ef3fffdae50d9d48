/*
 * Finds the buildings of centralized projects and creates the homes and rooms inside them. A new
 * home takes its company, community, department, maintainer and fittings from the project, then
 * whatever the building and the door say more precisely. Each door becomes a home with a room of
 * the same number.
 */
import { HouseType, RentalMode, RoomStatus } from '@/areas/houses/codes'
import { blankFittings, filled, type Fittings } from '@/areas/houses/rules/records'
import { parseFloor } from '@/areas/houses/rules/roomNumbers'
import { fail, type Context } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { addRoom, blankHome } from './forms'
import type { Building, Home, Project, Room } from './model'
import { findProject, roomsOf } from './projects'

export interface BuildingPlace {
  buildingProjectId: string
  buildingInfoId: string
}

/**
 * Looks among the buildings of the given project alone, so a building of another project is
 * answered as not found.
 */
export function findBuilding(context: Context, { buildingProjectId, buildingInfoId }: BuildingPlace): Building {
  const buildings = context.store.houses.buildings.by('project', findProject(context, buildingProjectId).id)
  return buildings.find(({ id }) => id === buildingInfoId) ?? fail('楼栋不存在或已删除', 404)
}

/**
 * Relies on every building having its project in the store; a project must not go while its
 * buildings remain.
 */
export const projectOf = (store: Store, { projectId }: Building): Project => store.houses.projects.get(projectId)!

/** With its public areas. */
export const roomsIn = (store: Store, building: Building): Room[] =>
  roomsOf(store, projectOf(store, building)).filter(({ home }) => home.buildingId === building.id)

/**
 * Text that is no valid floor ends the request here, so callers get a number.
 */
export const requireFloor = (text: string): number =>
  parseFloor(text) ?? fail('楼层号应为1～99，地下楼层请用B1、B2表示')

/**
 * The lift is a matter of the building, so it is set after the project's details and replaces
 * whatever they say. Without a building it stays undefined.
 */
export const fittingsOf = ({ details }: Project, building?: Building): Fittings =>
  filled(blankFittings(), { ...details, isHaveElevator: building && flag(building.hasElevator) })

/**
 * What is passed in `more` comes last and wins, which is how a door replaces the project's
 * fittings with those of its building.
 */
export function homeIn(store: Store, project: Project, more: Partial<Home> = {}): Home {
  const { id, tenantId, communityId, deptId, maintainerId } = project
  const kind = { houseType: HouseType.centralized, rentalMode: RentalMode.whole }
  return blankHome(store, {
    ...kind,
    projectId: id,
    tenantId,
    communityId,
    deptId,
    maintainerId,
    fittings: fittingsOf(project),
    ...more,
  })
}

/** A room that has only its number. It counts as being set up until it is given a type and a rent. */
export function addDoor(
  store: Store,
  building: Building,
  door: Pick<Home, 'floor' | 'floors' | 'doorplate'> & Partial<Home>,
): void {
  const { id: buildingId, buildingNo, unit } = building
  const project = projectOf(store, building)
  const home = homeIn(store, project, {
    buildingId,
    buildingNo,
    unit,
    fittings: fittingsOf(project, building),
    ...door,
  })
  // The state is set on the room that was just added, before anyone else can get hold of it.
  addRoom(store, home, door.doorplate).setStatus = RoomStatus.configuring
}
