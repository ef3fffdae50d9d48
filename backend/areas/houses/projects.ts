import type {
  Building as BuildingEntry,
  Project as ProjectEntry,
  RoomType as RoomTypeEntry,
} from '../../../src/areas/houses/api/projects'
import type { HouseCriteria } from '../../../src/areas/houses/api/board'
import type { ProjectView } from '../../../src/areas/houses/api/view'
import { fail, type Context, type Handlers } from '../../context'
import { flag, page } from '../../queries'
import type { Store } from '../../store'
import { mayManage, nameOfDepartment } from '../accounts/departments'
import { picturesOf } from './cells'
import type { Building, Project, Room } from './model'
import { communityOf, findToChange } from './rooms'
import { removeRooms } from './removal'
import { staffOf } from './staff'

const toBuilding = ({ id, buildingNo, unit, hasEntranceGuard }: Building) =>
  ({ id, buildingNo, unit, isHasEntranceGuard: flag(hasEntranceGuard) }) satisfies BuildingEntry

function toProject(store: Store, project: Project): ProjectEntry {
  const { cityName } = communityOf(store, project)
  return {
    id: project.id,
    name: project.name,
    cityName,
    buildingInfoList: store.houses.buildings.by('project', project.id).map(toBuilding),
  }
}

const projectsOf = ({ store, me }: Context, name = '') =>
  store.houses.projects.by('tenant', me.enterprise.tenantId).filter(project => project.name.includes(name.trim()))

const findProject = (context: Context, id: string | undefined): Project =>
  projectsOf(context).find(project => project.id === id) ?? fail('项目不存在或已删除', 404)

function findProjectToChange(context: Context, id: string | undefined, mark: string): Project {
  const project = findProject(context, id)
  if (!mayManage(context.me, mark, project.maintainerId)) fail('您无权限修改')
  return project
}

const roomsOf = ({ houses }: Store, project: Project) =>
  houses.rooms.by('tenant', project.tenantId).filter(room => room.home.projectId === project.id)

/** The department and the steward of a project are those of all its rooms. */
function handOver(
  { store }: Context,
  project: Project,
  people: Partial<Pick<Project, 'deptId' | 'maintainerId'>>,
): void {
  Object.assign(project, people)
  for (const { home } of roomsOf(store, project)) Object.assign(home, people)
}

function view({ store }: Context, project: Project): ProjectView {
  const { cityName, areaName, name: communityName, address, lat, lng } = communityOf(store, project)
  return {
    id: project.id,
    name: project.name,
    cityName,
    areaName,
    communityName,
    fullAddress: `${cityName}${areaName}${address}`,
    lat,
    lng,
    deptId: project.deptId,
    deptName: nameOfDepartment(store, project.deptId),
    maintainerId: project.maintainerId,
    maintainerName: staffOf(store, project.maintainerId).name,
    introduction: project.introduction,
    waterType: 2,
    electricityType: 2,
    heatingType: 1,
    gasType: 2,
    buildingInfoList: store.houses.buildings.by('project', project.id).map(toBuilding),
    picList: picturesOf(store, project.pictures),
  }
}

const DELETE_PROJECT = 'mk_house_centralized_scxm'
const EDIT_PROJECT = 'mk_house_centralized_bjxm'

/** The place that a public area belongs to comes with the edit but never changes. */
interface PublicRoomEdit {
  id: string
  name: string
  description: string
}

export const projectHandlers: Handlers = {
  '/app2b/house_centralized/list_building_project_for_multi': (
    query: { name?: string; current: number; size: number },
    context,
  ) =>
    page(
      projectsOf(context, query.name).map(project => toProject(context.store, project)),
      query,
    ),
  '/app2b/house_centralized/list_all_building_project': ({ name }: { name?: string }, context) =>
    projectsOf(context, name).map(project => toProject(context.store, project)),
  '/app2b/house_centralized/list_simple_by_project_id': ({ id }: { id: string }, context) =>
    context.store.houses.buildings.by('project', findProject(context, id).id).map(toBuilding),
  '/app2b/house_centralized/building_view': ({ id }: { id: string }, context) =>
    view(context, findProject(context, id)),

  '/app2b/house_centralized/room_type_new': (
    { buildProjectList }: Pick<HouseCriteria, 'buildProjectList'>,
    context,
  ) => {
    const wanted = buildProjectList?.map(({ buildingProjectId }) => buildingProjectId)
    return projectsOf(context)
      .filter(({ id }) => !wanted?.length || wanted.includes(id))
      .flatMap(project =>
        context.store.houses.roomTypes.by('project', project.id).map(({ id, name }) => ({
          roomTypeId: id,
          roomTypeName: name,
          buildingProjectId: project.id,
          buildingProjectName: project.name,
        })),
      )
  },
  '/app2b/house_centralized/room_type': ({ id }: { id: string }, context): RoomTypeEntry[] =>
    context.store.houses.roomTypes
      .by('project', findProject(context, id).id)
      .map(({ price, ...type }) => ({ ...type, priceMode: 1, rentalPrice: price })),
  '/app2b/house_centralized/room_type_change': ({ id, roomTypeId }: { id: string; roomTypeId: string }, context) => {
    const room = findToChange(context, id, [EDIT_PROJECT, 'mk_house_centralized_bjfyxx'])
    const type =
      context.store.houses.roomTypes
        .by('project', room.home.projectId)
        .find(candidate => candidate.id === roomTypeId) ?? fail('房型不存在')
    const { room: bedrooms, livingRoom, kitchen, toilet, area, innerArea } = type
    Object.assign(room, {
      roomTypeId,
      room: bedrooms,
      livingRoom,
      kitchen,
      toilet,
      area,
      innerArea,
    } satisfies Partial<Room>)
    return { isRoomSync: 0 }
  },

  '/app2b/house_centralized/remove_building': ({ id }: { id: string }, context) => {
    const { houses } = context.store
    const project = findProjectToChange(context, id, DELETE_PROJECT)
    removeRooms(context.store, roomsOf(context.store, project))
    for (const building of houses.buildings.by('project', id)) houses.buildings.remove(building)
    houses.projects.remove(project)
  },
  '/app2b/house_centralized/remove_building_info': ({ id }: { id: string }, context) => {
    const { houses } = context.store
    const building = houses.buildings.get(id) ?? fail('楼栋不存在或已删除', 404)
    const project = findProjectToChange(context, building.projectId, DELETE_PROJECT)
    removeRooms(
      context.store,
      roomsOf(context.store, project).filter(room => room.home.buildingId === id),
    )
    houses.buildings.remove(building)
  },

  '/app2b/house_centralized/permission_data_edit': (
    { id, deptId, maintainerId }: { id: string; deptId: string; maintainerId: string },
    context,
  ) => handOver(context, findProjectToChange(context, id, EDIT_PROJECT), { deptId, maintainerId }),
  '/app2b/house_centralized/maintainer_edit': ({ id, maintainerId }: { id: string; maintainerId: string }, context) =>
    handOver(context, findProjectToChange(context, id, EDIT_PROJECT), { maintainerId }),

  '/app2b/house_centralized/building_project_public_room_edit': (
    { id, name, description }: PublicRoomEdit,
    context,
  ) => {
    const room = findToChange(context, id, [EDIT_PROJECT, EDIT_PROJECT])
    if (!name?.trim()) fail('请输入公区名称')
    Object.assign(room, { name: name.trim(), description })
  },
}
