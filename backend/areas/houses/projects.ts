import {
  houseBuildingView,
  houseCentralizedBuildingProjectPublicRoomEdit,
  houseCentralizedMaintainerEdit,
  houseRemoveBuilding,
  houseRoomType,
  houseRoomTypeNew,
  listAllBuildingProject,
  listBuildingProjectForMulti,
  listSimpleByProjectId,
  permissionDataEdit,
  removeBuildingInfo,
  roomTypeChange,
  type Building as BuildingEntry,
  type Project as ProjectEntry,
} from '@/areas/houses/api/projects'
import type { ProjectView } from '@/areas/houses/api/view'
import type { Mark } from '@/core/marks'
import { toYuan } from '@/core/money'
import { answer, fail, type Context } from '../../context'
import { flag, page } from '../../queries'
import type { Store } from '../../store'
import { mayManage, nameOfDepartment } from '../accounts/departments'
import { picturesOf } from './cells'
import type { Building, Project, Room } from './model'
import { communityOf, findToChange, isLettable } from './rooms'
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

function findProjectToChange(context: Context, id: string | undefined, mark: Mark): Project {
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
  const picList = picturesOf(store, project.pictures)
  const [cover] = picList
  const prices = roomsOf(store, project)
    .filter(isLettable)
    .map(({ price }) => price)
  return {
    id: project.id,
    name: project.name,
    cityName,
    areaName,
    communityName,
    address,
    fullAddress: `${cityName}${areaName}${address}`,
    lat,
    lng,
    deptId: project.deptId,
    deptName: nameOfDepartment(store, project.deptId),
    maintainerId: project.maintainerId,
    maintainerName: staffOf(store, project.maintainerId).name,
    maintainerPhone: staffOf(store, project.maintainerId).phone,
    coverPicture: cover && { fileType: cover.fileType, fileUrl: cover.origin, small: cover.small },
    minActualPrice: prices.length ? toYuan(Math.min(...prices)) : 0,
    introduction: project.introduction,
    waterType: 2,
    electricityType: 2,
    heatingType: 1,
    gasType: 2,
    buildingInfoList: store.houses.buildings.by('project', project.id).map(toBuilding),
    picList,
  }
}

const DELETE_PROJECT = 'mk_house_centralized_scxm'
const EDIT_PROJECT = 'mk_house_centralized_bjxm'

export const projectHandlers = [
  answer(listBuildingProjectForMulti, (query, context) =>
    page(
      projectsOf(context, query.name).map(project => toProject(context.store, project)),
      query,
    ),
  ),
  answer(listAllBuildingProject, ({ name, filterBuildingInfoId }, context) =>
    projectsOf(context, name).flatMap(project => {
      const entry = toProject(context.store, project)
      const buildingInfoList = entry.buildingInfoList?.filter(({ id }) => id !== filterBuildingInfoId)
      return filterBuildingInfoId && !buildingInfoList?.length ? [] : { ...entry, buildingInfoList }
    }),
  ),
  answer(listSimpleByProjectId, ({ id }, context) =>
    context.store.houses.buildings.by('project', findProject(context, id).id).map(toBuilding),
  ),
  answer(houseBuildingView, ({ id }, context) => view(context, findProject(context, id))),

  answer(houseRoomTypeNew, ({ buildProjectList }, context) => {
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
  }),
  answer(houseRoomType, ({ id }, context) =>
    context.store.houses.roomTypes
      .by('project', findProject(context, id).id)
      .map(({ price, ...type }) => ({ ...type, priceMode: 1, rentalPrice: price })),
  ),
  answer(roomTypeChange, ({ id, roomTypeId }, context) => {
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
  }),

  answer(houseRemoveBuilding, ({ id }, context) => {
    const { houses } = context.store
    const project = findProjectToChange(context, id, DELETE_PROJECT)
    removeRooms(context.store, roomsOf(context.store, project))
    for (const building of houses.buildings.by('project', id)) houses.buildings.remove(building)
    houses.projects.remove(project)
  }),
  answer(removeBuildingInfo, ({ id }, context) => {
    const { houses } = context.store
    const building = houses.buildings.get(id) ?? fail('楼栋不存在或已删除', 404)
    const project = findProjectToChange(context, building.projectId, DELETE_PROJECT)
    removeRooms(
      context.store,
      roomsOf(context.store, project).filter(room => room.home.buildingId === id),
    )
    houses.buildings.remove(building)
  }),

  answer(permissionDataEdit, ({ id, deptId, maintainerId }, context) =>
    handOver(context, findProjectToChange(context, id, EDIT_PROJECT), { deptId, maintainerId }),
  ),
  answer(houseCentralizedMaintainerEdit, ({ id, maintainerId }, context) =>
    handOver(context, findProjectToChange(context, id, EDIT_PROJECT), { maintainerId }),
  ),

  // The place that a public area belongs to comes with the edit but never changes.
  answer(houseCentralizedBuildingProjectPublicRoomEdit, ({ id, name, description }, context) => {
    const room = findToChange(context, id, [EDIT_PROJECT, EDIT_PROJECT])
    if (!name?.trim()) fail('请输入公区名称')
    Object.assign(room, { name: name.trim(), description })
  }),
]
