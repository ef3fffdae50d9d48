/*
 * Draws the inspection board, a plan of projects, buildings, floors and rooms, and keeps the marks
 * and checklists behind it. drawBoard filters the rooms first and builds everything above them
 * from what is left, so a filter also shrinks counts and hides empty buildings. Marks are stored
 * by room id and checklists by building id. One right covers all the handlers, and saving a
 * checklist needs a second.
 */
import {
  editRoomInspectionType,
  getHouseInspectionConfig,
  houseInspectionConfig,
  inspectionDiagram,
  listInspectionType,
  type BoardRoom,
  type DiagramQuery,
  type HouseInspectionConfig,
  type InspectionDiagramProject,
} from '@/areas/inspections/api'
import { requireRight, withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { flag, is, isAmong, page } from '../../queries'
import type { Store } from '../../store'
import type { Project, Room } from '../houses/model'
import { addressOf, communityOf, findRoom, fullNameOf, lettableRooms } from '../houses/rooms'
import { roomMarks } from './model'

/**
 * This one object is handed out for every building without a checklist, so callers must not change
 * it.
 */
const none: HouseInspectionConfig = { inspectionItemList: [], abnormalMustTransmit: 0, normalMustTransmit: 0 }

export const checklistOf = (store: Store, buildingId = '') => store.inspections.checklists.get(buildingId) ?? none

function requireBuilding(context: Context, id: string): void {
  const { buildings, projects } = context.store.houses
  // A building has no company of its own to check, so ownership is tested on its project. An
  // unknown building leads to no project and takes the same path.
  ownRecord(context, projects.get(buildings.get(id)?.projectId), '楼栋不存在或已删除')
}

/** Where a building's units share one plan, the same number stands in each of them. */
function toCell(store: Store, room: Room, showsUnit: boolean): BoardRoom {
  // A room without a mark, or with one no longer in roomMarks, gets no name and no tag.
  const mark = roomMarks.find(({ id }) => id === store.inspections.marks.get(room.id))
  return {
    houseId: room.id,
    roomName: showsUnit ? `${room.home.unit}-${fullNameOf(room)}` : fullNameOf(room),
    fullAddress: addressOf(store, room),
    inspectionTypeName: mark?.name,
    inspectionTypeTag: mark?.tag,
  }
}

function toProject(store: Store, project: Project, rooms: readonly Room[]): InspectionDiagramProject {
  const { cityName, areaName, townName } = communityOf(store, project)
  const buildingList = store.houses.buildings.by('project', project.id).flatMap(({ id, buildingNo, unit }) => {
    const own = rooms.filter(({ home }) => home.buildingId === id)
    // Units 1, 1 and 2 make this true, and the cells then start with their unit, as in "2-"; units
    // 1 and 1 leave it out. With no rooms, some never calls its test, so own[0] isn't read.
    const hasUnits = own.some(({ home }) => home.unit !== own[0]!.home.unit)
    // The Set keeps each floor once. Without the comparison, sort would go by text and put 10
    // before 2.
    const floors = [...new Set(own.map(({ home }) => home.floor))].sort((one, other) => one - other)
    const floorList = floors.map(floor => ({
      floor,
      roomList: own.filter(({ home }) => home.floor === floor).map(room => toCell(store, room, hasUnits)),
    }))
    // A building with no matching room disappears, and roomNum counts the matches, not all its
    // rooms.
    return own.length ? { id, buildingNo, unit, roomNum: own.length, floorList } : []
  })
  return {
    buildingProjectId: project.id,
    buildingProjectName: project.name,
    cityName,
    areaName,
    townName,
    buildingList,
  }
}

function drawBoard(query: DiagramQuery, context: Context) {
  const { store, me } = context
  const { buildingProjectId, buildingInfoId, inspectionTypeIdList: markIds, fuzzyKeyword = '' } = query
  const rooms = lettableRooms(context).filter(
    room =>
      room.home.projectId &&
      is(buildingProjectId, room.home.projectId) &&
      is(buildingInfoId, room.home.buildingId) &&
      isAmong(markIds, store.inspections.marks.get(room.id)) &&
      addressOf(store, room).includes(fuzzyKeyword),
  )
  const projects = store.houses.projects.by('tenant', me.enterprise.tenantId)
  // Paging counts projects, not rooms. Those without a matching room must go first, or pages would
  // hold empty ones.
  const found = page(
    projects.filter(({ id }) => rooms.some(({ home }) => home.projectId === id)),
    query,
  )
  // Buildings and cells are worked out just for the projects on this page.
  return { ...found, records: found.records.map(project => toProject(store, project, rooms)) }
}

export const boardHandlers = withRight('mk_inspection_index', [
  answer(inspectionDiagram, drawBoard),
  answer(listInspectionType, () => roomMarks),
  answer(editRoomInspectionType, ({ id, inspectionTypeId }, context) => {
    const { marks } = context.store.inspections
    const room = findRoom(context, id)
    // Sending no type takes the mark away. An unknown type fails while the argument is still being
    // worked out, so the old mark stays.
    if (!inspectionTypeId) marks.delete(room.id)
    else marks.set(room.id, roomMarks.find(mark => mark.id === inspectionTypeId)?.id ?? fail('请选择要标记的类型'))
  }),
  answer(getHouseInspectionConfig, ({ buildingInfoId }, context) => {
    requireBuilding(context, buildingInfoId)
    return checklistOf(context.store, buildingInfoId)
  }),
  answer(houseInspectionConfig, ({ buildingInfoIdList, inspectionItemList: items, ...flags }, context) => {
    requireRight(context, 'mk_inspection_index_pzxjd')
    // Items are copied field by field, so anything else that a request sends with them isn't
    // stored.
    const checklist = {
      inspectionItemList: items.map(({ inspectionItem, abnormalFeedback }) => ({ inspectionItem, abnormalFeedback })),
      abnormalMustTransmit: flag(flags.abnormalMustTransmit),
      normalMustTransmit: flag(flags.normalMustTransmit),
    }
    for (const id of buildingInfoIdList) {
      requireBuilding(context, id)
      // All the buildings named share this one object. Replace it to change one building's list;
      // editing it in place would change the others too.
      context.store.inspections.checklists.set(id, checklist)
    }
  }),
])
