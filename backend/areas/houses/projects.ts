/*
 * Finds, shows, hands over and removes centralized projects. Lookups start from projectsOf, which
 * holds the projects of the caller's company alone, and changes add the check in
 * findProjectToChange. The rooms of a project repeat its department and steward, so these are
 * changed through handOver, which writes both sides. Removal works from the inside out: rooms
 * first, then buildings, then the project. The entry of a building and the view of a project are
 * worked out from the rooms at each request.
 */
import {
  houseBuildingView,
  detachedHouseInfo,
  getCentralizedHouseProSpecial,
  getProjectConfigList,
  listProjectManage,
  houseCentralizedBuildingProject,
  houseCentralizedList,
  houseCentralizedMaintainerEdit,
  houseRemoveBuilding,
  houseRoomTypeNew,
  listAllBuildingProject,
  listBuildingProjectForMulti,
  listSimpleByProjectId,
  permissionDataEdit,
  removeBuildingInfo,
  type Building as BuildingEntry,
  type Project as ProjectEntry,
} from '@/areas/houses/api/projects'
import type { ProjectView } from '@/areas/houses/api/view'
import type { Mark } from '@/core/marks'
import { toYuan } from '@/core/money'
import { answer, fail, type Context } from '../../context'
import { flag, is, isAmong, page } from '../../queries'
import type { Store } from '../../store'
import { departmentsBelow, mayManage, nameOfDepartment } from '../accounts/departments'
import { picturesOf } from './cells'
import type { Building, Project } from './model'
import { communityOf, isLettable } from './rooms'
import { auditOf } from './places'
import { removeRooms } from './removal'
import { staffOf } from './staff'

/**
 * A building can be selected once it has at least one lettable room; public areas or an empty
 * building don't make it selectable.
 */
const toBuilding = (
  store: Store,
  { id, projectId, buildingNo, unit, hasEntranceGuard, hasElevator }: Building,
): BuildingEntry => ({
  id,
  buildingNo,
  unit,
  isHasEntranceGuard: flag(hasEntranceGuard),
  isBuildingHaveElevator: flag(hasElevator),
  isCanSelect: flag(
    roomsOf(store, store.houses.projects.get(projectId)!).some(room => room.home.buildingId === id && isLettable(room)),
  ),
})

const buildingsOf = (store: Store, { id }: Project) =>
  store.houses.buildings.by('project', id).map(building => toBuilding(store, building))

function toProject(store: Store, project: Project): ProjectEntry {
  const { cityName } = communityOf(store, project)
  return {
    id: project.id,
    name: project.name,
    cityName,
    buildingInfoList: buildingsOf(store, project),
  }
}

/**
 * The name matches as a part of the project's name, after spaces around it are cut off. An empty
 * name matches all projects of the company.
 */
export const projectsOf = ({ store, me }: Context, name = '') =>
  store.houses.projects.by('tenant', me.enterprise.tenantId).filter(project => project.name.includes(name.trim()))

/**
 * A project of another company gives the same 404 as one that doesn't exist.
 */
export const findProject = (context: Context, id: string | undefined): Project =>
  projectsOf(context).find(project => project.id === id) ?? fail('项目不存在或已删除', 404)

export function findProjectToChange(context: Context, id: string | undefined, mark: Mark): Project {
  const project = findProject(context, id)
  if (!mayManage(context.me, mark, project.maintainerId)) fail('您无权限修改')
  return project
}

/**
 * Rooms of any kind are returned, public areas included. Callers that want lettable ones filter
 * for themselves.
 */
export const roomsOf = ({ houses }: Store, project: Project) =>
  houses.rooms.by('tenant', project.tenantId).filter(room => room.home.projectId === project.id)

/** The department and the steward of a project are those of all its rooms. */
export function handOver(
  { store }: Context,
  project: Project,
  people: Partial<Pick<Project, 'deptId' | 'maintainerId'>>,
): void {
  // Writes just the keys that `people` has: with maintainerId alone the department stays. A key
  // holding undefined would still overwrite, so leave out what should be kept.
  Object.assign(project, people)
  for (const { home } of roomsOf(store, project)) Object.assign(home, people)
}

export function removeBuilding(store: Store, building: Building): void {
  const project = store.houses.projects.get(building.projectId)!
  // Comes before the building is removed, because removeRooms fails while a room is in use, and
  // then the building must remain.
  removeRooms(
    store,
    roomsOf(store, project).filter(({ home }) => home.buildingId === building.id),
  )
  store.houses.buildings.remove(building)
}

export function removeProject(store: Store, project: Project): void {
  const { houses } = store
  // Fails while a room is still in use, before any room, building or the project itself has gone.
  removeRooms(store, roomsOf(store, project))
  for (const building of houses.buildings.by('project', project.id)) houses.buildings.remove(building)
  houses.projects.remove(project)
}

/**
 * Ids come from the position in the list: 公共客厅 is facility1 and 健身房 facility2. Projects store
 * these ids, so new names belong at the end; one put in between would shift the meaning of those
 * after it.
 */
const listed = (kind: string, names: string) =>
  names.split(' ').map((name, index) => ({ id: `${kind}${index + 1}`, name }))
const facilities = listed('facility', '公共客厅 健身房 洗衣房 共享厨房 自习室 快递柜 停车场 门禁 24小时安保')
const specialties = listed('specialty', '近地铁 近商圈 品牌公寓 管家服务 可养宠物 人才公寓')

function view({ store }: Context, project: Project): ProjectView {
  const community = communityOf(store, project)
  const { cityId, cityName, areaName, name: communityName, address, lat, lng } = community
  const picList = picturesOf(store, project.pictures)
  // The first picture is the cover; without pictures it is undefined.
  const [cover] = picList
  // Rooms without a price are left out, or the lowest rent would be 0. Rents of 0, 180000 and
  // 250000 fen give 1800 yuan. If none remains the view shows 0, as Math.min of nothing is
  // Infinity.
  const prices = roomsOf(store, project)
    .filter(isLettable)
    .map(({ price }) => price)
    .filter(Boolean)
  // The details are spread first, so the fields named below win over any of the same name.
  return {
    ...project.details,
    projectConfig: facilities.filter(({ id }) => project.details.projectConfigIdList.includes(id)),
    cityId,
    communityId: community.id,
    communityInfo: auditOf(community),
    id: project.id,
    name: project.name,
    cityName,
    areaName,
    communityName,
    address,
    lat,
    lng,
    deptId: project.deptId,
    deptName: nameOfDepartment(store, project.deptId),
    maintainerId: project.maintainerId,
    maintainerName: staffOf(store, project.maintainerId).name,
    maintainerPhone: staffOf(store, project.maintainerId).phone,
    coverPicture: cover && { fileType: cover.fileType, fileUrl: cover.origin, small: cover.small },
    minActualPrice: prices.length ? toYuan(Math.min(...prices)) : 0,
    buildingInfoList: buildingsOf(store, project),
    picList,
  }
}

/**
 * Also asked for when a single building is removed.
 */
export const DELETE_PROJECT = 'mk_house_centralized_scxm'
export const EDIT_PROJECT = 'mk_house_centralized_bjxm'

const projectsNamed = ({ name }: { name?: string }, context: Context) =>
  projectsOf(context, name).map(project => toProject(context.store, project))

export const projectHandlers = [
  answer(houseCentralizedBuildingProject, projectsNamed),
  answer(houseCentralizedList, (query, context) => page(projectsNamed(query, context), query)),
  answer(listBuildingProjectForMulti, (query, context) => page(projectsNamed(query, context), query)),
  answer(listAllBuildingProject, ({ name, filterBuildingInfoId }, context) =>
    projectsOf(context, name).flatMap(project => {
      const entry = toProject(context.store, project)
      // Leaves out one building, for instance the one already chosen. A project whose last
      // building goes this way is dropped, but without a filter a project with no buildings stays
      // in the list.
      const buildingInfoList = entry.buildingInfoList?.filter(({ id }) => id !== filterBuildingInfoId)
      return filterBuildingInfoId && !buildingInfoList?.length ? [] : { ...entry, buildingInfoList }
    }),
  ),
  answer(listSimpleByProjectId, ({ id }, context) => buildingsOf(context.store, findProject(context, id))),
  answer(houseBuildingView, ({ id }, context) => view(context, findProject(context, id))),

  answer(houseRoomTypeNew, ({ buildProjectList }, context) => {
    const wanted = buildProjectList?.map(({ buildingProjectId }) => buildingProjectId)
    // Starting from the caller's own projects means that ids of other companies in the request
    // match nothing.
    return projectsOf(context)
      .filter(({ id }) => isAmong(wanted, id))
      .flatMap(project =>
        context.store.houses.roomTypes.by('project', project.id).map(({ id, name }) => ({
          roomTypeId: id,
          roomTypeName: name,
          buildingProjectId: project.id,
          buildingProjectName: project.name,
        })),
      )
  }),
  answer(houseRemoveBuilding, ({ id }, context) =>
    removeProject(context.store, findProjectToChange(context, id, DELETE_PROJECT)),
  ),

  answer(removeBuildingInfo, ({ id }, context) => {
    const building = context.store.houses.buildings.get(id) ?? fail('楼栋不存在或已删除', 404)
    // The building was fetched by id without regard to the company, so its project decides whether
    // the caller may remove it.
    findProjectToChange(context, building.projectId, DELETE_PROJECT)
    removeBuilding(context.store, building)
  }),

  answer(permissionDataEdit, ({ id, deptId, maintainerId }, context) =>
    handOver(context, findProjectToChange(context, id, EDIT_PROJECT), { deptId, maintainerId }),
  ),
  answer(houseCentralizedMaintainerEdit, ({ id, maintainerId }, context) =>
    handOver(context, findProjectToChange(context, id, EDIT_PROJECT), { maintainerId }),
  ),

  answer(listProjectManage, (query, context) => {
    const { store } = context
    const isWanted = (project: Project) => {
      // Place and address belong to the community, which the project only refers to.
      const { cityId, areaId, townId, name, address } = communityOf(store, project)
      const facts = { cityId, areaId, townId, maintainerId: project.maintainerId, buildingProjectId: project.id }
      // All filters have to hold. The keyword is looked for in one text made of project name,
      // project number, community name and address.
      return (
        (Object.keys(facts) as (keyof typeof facts)[]).every(key => is(query[key], facts[key])) &&
        isAmong(departmentsBelow(store, query.deptId), project.deptId) &&
        `${project.name} ${project.details.no} ${name} ${address}`.includes(query.fuzzyKeyword ?? '')
      )
    }
    // Paged before the views are built, so pictures, rents and buildings are gathered just for the
    // projects on the page.
    const { records, ...counts } = page(projectsOf(context).filter(isWanted), query)
    return { ...counts, records: records.map(project => view(context, project)) }
  }),

  answer(detachedHouseInfo, ({ id }, context) => {
    const project = findProject(context, id)
    const buildingInfoList = buildingsOf(context.store, project)
    // The project can be selected as soon as one of its buildings can.
    return {
      name: project.name,
      isCanSelect: flag(buildingInfoList.some(({ isCanSelect }) => isCanSelect)),
      buildingInfoList,
    }
  }),

  answer(getProjectConfigList, () => facilities),
  answer(getCentralizedHouseProSpecial, () => specialties),
]
