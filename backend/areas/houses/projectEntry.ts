/*
 * Creates and changes centralized projects, along with their buildings, rooms and public areas.
 * The handlers first settle whether the caller may change the project and then write to the store.
 * Those that add or edit buildings end with requireBuildingsApart, which compares the buildings as
 * they stand after all changes, so a number freed in a request can be used again in the same one.
 * Rooms carry copies of building and project facts, which is why edits here also run through the
 * rooms.
 */
import {
  houseBuildingEdit,
  houseCentralizedAdd,
  houseCentralizedAddExtend,
  houseCentralizedBatchAdd,
  houseCentralizedBuildingProjectPublicRoomAdd,
  houseCentralizedBuildingProjectPublicRoomEdit,
  houseCentralizedProjectEdit,
  isSaveEntranceGuard,
  type BuildingEdit,
  type PublicRoom,
} from '@/areas/houses/api/projects'
import { HouseType } from '@/areas/houses/codes'
import { blankProjectDetails, filled, type ProjectForm } from '@/areas/houses/rules/records'
import { buildingName, repeatedNumber, type BuildingForm } from '@/areas/houses/rules/roomNumbers'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import type { Store } from '../../store'
import { addDoor, findBuilding, fittingsOf, homeIn, roomsIn } from './buildings'
import { addRoom, requireStaff } from './forms'
import type { Building, Project, Room } from './model'
import { toPictures } from './pictures'
import { approvedCommunity } from './places'
import {
  DELETE_PROJECT,
  EDIT_PROJECT,
  findProjectToChange,
  handOver,
  projectsOf,
  removeBuilding,
  roomsOf,
} from './projects'
import { findToChange, isPublicPlace } from './rooms'

/**
 * Builds a full record under the given id: a new id for a new project, its own id for an edit. The
 * id also keeps a project from clashing with its own name.
 */
function readProject(context: Context, form: ProjectForm, id: string): Project {
  const { store, me } = context
  if (projectsOf(context).some(other => other.name === form.name && other.id !== id)) fail('该项目名称已存在')
  return {
    id,
    tenantId: me.enterprise.tenantId,
    name: form.name,
    communityId: approvedCommunity(store, form.communityId).id,
    ...requireStaff(context, form),
    details: filled(blankProjectDetails(), form),
    pictures: toPictures(store, form.picVideoList),
  }
}

function addBuilding(store: Store, project: Project, form: BuildingForm): void {
  const { buildingNo, unit = '', floorList = [], roomNoPrefix, isFloorLeadingZero, isExcludeFour } = form
  // Looked for before the building is stored. The numbers are compared across all floors of the
  // form.
  const repeated = repeatedNumber(floorList)
  if (repeated) fail(`房间号${repeated}重复`)
  const building = store.houses.buildings.add({
    id: store.newId(),
    projectId: project.id,
    buildingNo,
    unit,
    hasEntranceGuard: false,
    hasElevator: Boolean(form.isBuildingHaveElevator),
    numbering: { roomNoPrefix, isFloorLeadingZero, isExcludeFour },
  })
  // `floors` is how many floors were sent and not the highest number: floors 3, 4 and 5 give 3.
  for (const { floorNo, roomList } of floorList) {
    for (const { roomNo } of roomList)
      addDoor(store, building, { floor: floorNo, floors: floorList.length, doorplate: roomNo })
  }
}

function changeBuilding(
  store: Store,
  building: Building,
  { buildingNo, unit = '', isBuildingHaveElevator }: BuildingEdit,
): void {
  // The rooms go before the building, because the comparison needs the building's old unit. When
  // unit 1 becomes 2, rooms in unit 1 move to 2 and a room in unit 3 stays there. With the
  // building changed first, the rooms of unit 1 would no longer be recognized.
  for (const { home } of roomsIn(store, building)) {
    // Where a building holds several units, its rooms keep theirs.
    Object.assign(home, { buildingNo, unit: home.unit === building.unit ? unit : home.unit })
  }
  Object.assign(building, { buildingNo, unit, hasElevator: Boolean(isBuildingHaveElevator) })
}

function requireBuildingsApart(store: Store, { id }: Project): void {
  const buildings = store.houses.buildings.by('project', id)
  // A name is repeated when it first occurs at an earlier index: in A, B, A the last one has index
  // 2 but is found at 0.
  const repeated = buildings.map(buildingName).find((name, index, names) => names.indexOf(name) < index)
  if (repeated) fail(`${repeated}重复，请修改座栋或单元`)
}

/** A public area belongs to the project, to one of its buildings or to one floor. */
function placeArea(
  context: Context,
  room: Room,
  { name, description = '', buildingInfoId, floorNo }: PublicRoom,
): void {
  const { home } = room
  Object.assign(room, { name, description })
  // Looked up together with the area's own project, so the building has to be one of that
  // project's.
  const building = buildingInfoId
    ? findBuilding(context, { buildingProjectId: home.projectId!, buildingInfoId })
    : undefined
  // A floor counts only within a building, and 0 stands for no floor.
  const floor = (building && floorNo) || 0
  // Number and unit are copies of the building's, rewritten when the area moves and emptied when
  // it leaves its buildings.
  if (building?.id !== home.buildingId)
    Object.assign(home, {
      buildingId: building?.id,
      buildingNo: building?.buildingNo ?? '',
      unit: building?.unit ?? '',
    })
  home.floor = floor
  // The kind follows from the place: a building with floor 3 gives a floor area, a building with
  // floor 0 a building area, and no building a project area.
  home.houseType = floor ? HouseType.floorArea : building ? HouseType.buildingArea : HouseType.projectArea
}

function addProject(context: Context, form: ProjectForm, buildings: BuildingForm[] = []): string {
  const { store } = context
  requireRight(context, 'mk_house_centralized_tjxm')
  // The project comes first, since its buildings refer to it by id.
  const project = store.houses.projects.add(readProject(context, form, store.newId()))
  for (const building of buildings) addBuilding(store, project, building)
  requireBuildingsApart(store, project)
  return project.id
}

/**
 * A project sent with a single building carries the building's fields in the form itself, so that
 * form is passed on as a list of one.
 */
export const projectEntryHandlers = [
  answer(houseCentralizedBatchAdd, (form, context) => addProject(context, form, form.buildingInfoFormList)),
  answer(houseCentralizedAdd, (form, context) => addProject(context, form, [form])),

  answer(houseCentralizedAddExtend, (form, context) => {
    const project = findProjectToChange(context, form.buildingProjectId, EDIT_PROJECT)
    addBuilding(context.store, project, form)
    requireBuildingsApart(context.store, project)
  }),

  answer(houseBuildingEdit, ({ buildingProjectId, ...edit }, context) => {
    const project = findProjectToChange(context, buildingProjectId, EDIT_PROJECT)
    changeBuilding(context.store, findBuilding(context, { buildingProjectId, buildingInfoId: edit.id }), edit)
    requireBuildingsApart(context.store, project)
  }),

  answer(houseCentralizedProjectEdit, (form, context) => {
    const { store } = context
    const project = findProjectToChange(context, form.id, EDIT_PROJECT)
    const buildingOf = (buildingInfoId: string) =>
      findBuilding(context, { buildingProjectId: project.id, buildingInfoId })
    // Department and steward are split off, because handOver has to pass them on to the rooms as
    // well.
    const { deptId, maintainerId, ...changes } = readProject(context, form, project.id)
    Object.assign(project, changes)
    handOver(context, project, { deptId, maintainerId })

    for (const id of form.rmBuildingInfoIdList ?? []) {
      // Asked inside the loop, so a form that removes nothing needs only the right to edit.
      requireRight(context, DELETE_PROJECT, '您没有删除楼栋的权限')
      removeBuilding(store, buildingOf(id))
    }
    for (const edit of form.buildingInfoEditList ?? []) changeBuilding(store, buildingOf(edit.id), edit)
    for (const building of form.buildingInfoAddList ?? []) addBuilding(store, project, building)
    requireBuildingsApart(store, project)

    // Runs after the additions so that the rooms of new buildings are covered too. Community and
    // fittings are copies on each room and would otherwise keep the values from before the edit.
    for (const { home } of roomsOf(store, project))
      Object.assign(home, {
        communityId: project.communityId,
        fittings: fittingsOf(project, store.houses.buildings.get(home.buildingId)),
      })
  }),

  answer(isSaveEntranceGuard, ({ id, isHasEntranceGuard }, context) => {
    const building = context.store.houses.buildings.get(id) ?? fail('楼栋不存在或已删除', 404)
    // The building was found by its id alone; this step ties it to a project of the caller's
    // company that the caller may change.
    findProjectToChange(context, building.projectId, EDIT_PROJECT)
    building.hasEntranceGuard = Boolean(isHasEntranceGuard)
  }),

  answer(houseCentralizedBuildingProjectPublicRoomAdd, (form, context) => {
    const { store } = context
    const project = findProjectToChange(context, form.buildingProjectId, EDIT_PROJECT)
    // The room starts without a name in the project, and placeArea then gives it name, place and
    // kind.
    placeArea(context, addRoom(store, homeIn(store, project), ''), form)
  }),

  answer(houseCentralizedBuildingProjectPublicRoomEdit, (form, context) => {
    const room = findToChange(context, form.id, EDIT_PROJECT)
    // Needed because an ordinary room can be found by its id as well, and placeArea would turn it
    // into a public area.
    if (!isPublicPlace(room.home)) fail('公区不存在或已删除', 404)
    placeArea(context, room, form)
  }),
]
