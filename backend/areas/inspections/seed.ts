/*
 * Fills the store with sample inspections whose dates count back from today, so the mix of open,
 * late and finished work stays the same whenever it runs. Records are written straight into their
 * table. Tasks go through `addTask` and `finishRound` with the store's clock set back by `at`, so
 * they follow the same rules as live ones. Each scattered house first gets a finished task, and
 * some houses of the main company then get a second one that shows a particular state.
 */
import type { HouseInspectionConfig } from '@/areas/inspections/api'
import { Finding } from '@/areas/inspections/codes'
import { addDays, at, HOUR, today } from '../../clock'
import type { Store } from '../../store'
import type { Room } from '../houses/model'
import { communityOf, isLettable } from '../houses/rooms'
import { bedroomPictures } from '../houses/seed/pictures'
import { MAIN_COMPANY, SECOND_COMPANY } from '../houses/seed/stage'
import { roomMarks, type FoundGroup, type Task } from './model'
import { addTask, finishRound, INTERVAL_DAYS, scatteredHouses } from './schedule'
import { itemsOf, roomsOf } from './state'

const checklist: HouseInspectionConfig = {
  inspectionItemList: [
    { inspectionItem: '违规电器与电池充电', abnormalFeedback: '请勿在室内使用大功率电器或为电动车电池充电' },
    { inspectionItem: '烟感与灭火器', abnormalFeedback: '请勿遮挡烟感，管家将尽快上门检修' },
    { inspectionItem: '门窗与门锁', abnormalFeedback: '' },
    { inspectionItem: '上下水', abnormalFeedback: '' },
    { inspectionItem: '室内卫生', abnormalFeedback: '请及时清理室内垃圾' },
  ],
  abnormalMustTransmit: 1,
  normalMustTransmit: 0,
}

/**
 * Half past ten in the morning, the given number of days ago.
 */
const daysAgo = (store: Store, days: number) => addDays(today(store), -days) + 10.5 * HOUR
const photo = bedroomPictures(0)
  .slice(0, 1)
  .map(({ fileId }) => fileId)

/** The first project is inspected regularly; the others have no checklist yet. */
function seedRecords(store: Store): void {
  const { checklists, marks, records } = store.inspections
  const { inspectionItemList, ...flags } = checklist
  for (const { id } of store.houses.buildings.by('project', 'p1')) checklists.set(id, checklist)
  const rooms = store.houses.rooms.all().filter(room => room.home.projectId === 'p1' && isLettable(room))
  for (let index = 0; index < 16; index++) {
    // Sixteen records over twelve rooms: indexes 12 to 15 return to the first four rooms with an
    // older inspection, 32 to 35 days back, while the others lie 1 to 12 days back.
    const room = rooms[index % 12]!
    // Each third record has one fault, at a changing place: index 3 gives item 3, index 6 gives
    // item 1. The -1 matches no place, so all items are normal.
    const faulty = index % 3 ? -1 : index % inspectionItemList.length
    const time = daysAgo(store, index < 12 ? 1 + index : 20 + index)
    records.add({
      id: store.newId(),
      tenantId: MAIN_COMPANY,
      roomId: room.id,
      inspectionTime: time,
      createTime: time,
      inspectorId: room.home.maintainerId,
      comment: faulty < 0 ? '' : '已当面提醒住户，下周复查。',
      items: inspectionItemList.map((item, place) =>
        place === faulty
          ? { ...item, status: Finding.abnormal, fileIds: photo }
          : { ...item, status: Finding.normal, fileIds: [] },
      ),
      ...flags,
      isSent: index > 2,
      ...(index === 4 && { isInvalid: true }),
    })
  }
  // Marks rooms 0, 3, 6, 9 and 12, so `p1` needs at least thirteen lettable rooms.
  roomMarks.forEach(({ id }, index) => marks.set(rooms[index * 3]!.id, id))
}

function seedTasks(store: Store): void {
  // Rooms in which all was well share one list of findings.
  const allWell = new Map<FoundGroup[], FoundGroup[]>()
  // `more` is laid over the first item of the first group only; the rest stay normal.
  const found = (items: FoundGroup[], more?: Partial<FoundGroup['list'][number]>): FoundGroup[] =>
    items.map(({ name, list }, group) => ({
      name,
      list: list.map((item, index) => ({ ...item, normalType: Finding.normal, ...(!group && !index && more) })),
    }))

  function goThrough(task: Task, days: number, { hasFault = false, rooms = roomsOf(store, task) } = {}) {
    for (const room of rooms) {
      const items = itemsOf(room)
      // `itemsOf` returns one of a few fixed lists, so the list itself can serve as the key.
      if (!allWell.has(items)) allWell.set(items, found(items))
      const round = { roomId: room.id, groups: allWell.get(items)!, propose: '', remark: '' }
      if (hasFault && room === rooms[0]) {
        const { lat, lng, name, address } = communityOf(store, room.home)
        const place = { latitude: lat, longitude: lng, addressName: name, address }
        // The fault gets its own groups, as changing the shared ones would show it in other rooms
        // too.
        round.groups = found(items, { normalType: Finding.abnormal, fileIds: photo, ...place })
        Object.assign(round, { remark: '灭火器压力不足', propose: '本周内更换灭火器' })
      }
      finishRound(at(store, daysAgo(store, days)), task, round)
    }
  }
  const begun = ({ home }: Room, days: number) => addTask(at(store, daysAgo(store, days)), home)

  // With seven days for each task these come out as open, four days overdue, open with one room
  // left, due today with two inspectors, finished late with a fault, and cancelled.
  const stories: ((house: Room) => void)[] = [
    house => begun(house, 2),
    house => begun(house, 10),
    house => goThrough(begun(house, 4), 1, { rooms: store.houses.rooms.by('home', house.id).slice(0, -1) }),
    house => begun(house, 6).inspectors.push({ empId: 'e138001' }),
    house => goThrough(begun(house, 14), 3, { hasFault: true }),
    house => (begun(house, 12).cancelReason = '业主上门装修，本期不巡检'),
  ]
  const WITH_STORY = 12
  for (const tenantId of [MAIN_COMPANY, SECOND_COMPANY])
    scatteredHouses(store, tenantId).forEach((house, index) => {
      // Picks houses 12, 15, 18 and so on up to 27; other indexes give a fraction or a negative
      // number and find no story.
      const story = tenantId === MAIN_COMPANY && stories[(index - WITH_STORY) / 3]
      // A house with a story finished its last task 44 days ago and was due again 14 days ago, the
      // earliest start of a story. The others finished 6 to 25 days ago, so none is due yet.
      const days = story ? INTERVAL_DAYS + 16 : 8 + (index % 20)
      goThrough(begun(house, days), days - 2, { hasFault: index % 9 === 1 })
      // Has to follow the finished task, because `planDueTasks` takes a house's last task as its
      // latest.
      if (story) story(house)
    })
}

export function seedInspections(store: Store): void {
  seedRecords(store)
  seedTasks(store)
}
