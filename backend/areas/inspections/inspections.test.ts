/*
 * Drives the inspection handlers as staff with different rights, then reads the outcome back
 * through the list calls or straight from the store. The task tests add a fresh task to house
 * `h11` and fill in the forms from the rooms that the list returns. Dates are tried out by passing
 * `at(store, time)` to the scheduling functions. The record test takes one inspection through
 * saving, sending, invalidating and deleting, in that order.
 */
import { expect, test } from 'vitest'
import {
  addInspection,
  deleteInspection,
  finishTaskRoom,
  getHouseInspectionConfig,
  invalidateInspection,
  listInspections,
  listTasks,
  modifyInspector,
  removeInspector,
  sendInspectionResult,
  type TaskRoom,
} from '@/areas/inspections/api'
import { Finding, TaskStatus } from '@/areas/inspections/codes'
import type { FileRecord } from '@/core/api/files'
import { addDays, at } from '../../clock'
import { startWithStaff } from '../approvals/testSetup'
import { residents } from '../checkIns/actions'
import { bedroomPictures } from '../houses/seed/pictures'
import { addTask, planDueTasks } from './schedule'
import { openTaskOf, statusOf } from './state'

const firstPage = { current: 1, size: 10 }
const photos = [{ id: bedroomPictures(0)[0]!.fileId } as FileRecord]

/**
 * Turns a listed room into a form that gives each item the same finding and pictures. Without
 * `normalType` the items stay unanswered, which is how an incomplete round is made.
 */
const withFinding = (room: TaskRoom, normalType?: Finding, picList: FileRecord[] = []) => ({
  ...room,
  inspectionItem: room.inspectionItem.map(({ name, list }) => ({
    name,
    list: list.map(item => ({ ...item, normalType, picList })),
  })),
})

/**
 * `view` asks the server afresh each time, so it shows the task as it stands after the latest
 * call. Asking by id also returns before `planDueTasks` runs, so looking adds no tasks.
 */
async function startWithTask() {
  const app = await startWithStaff()
  const house = app.store.houses.rooms.get('h11')!
  const task = addTask(app.store, house.home)
  const view = async () => (await app.administrator(listTasks, { ...firstPage, id: task.id })).data.records[0]!
  return { ...app, house, task, view }
}

test('a task is done with its last room, and the next one falls due thirty days later', async () => {
  const { administrator, store, house, task, view } = await startWithTask()
  const [first, ...others] = (await view()).roomList
  // The last day counts in full: one millisecond before the next midnight the task is still
  // pending, and at midnight it is overdue.
  expect(statusOf(at(store, addDays(task.end, 1) - 1), task)).toBe(TaskStatus.pending)
  expect(statusOf(at(store, addDays(task.end, 1)), task)).toBe(TaskStatus.overdue)

  await administrator(finishTaskRoom, withFinding(first!, Finding.abnormal, photos))
  expect(await view()).toMatchObject({ status: TaskStatus.pending })
  for (const room of others) await administrator(finishTaskRoom, withFinding(room, Finding.normal))
  expect(await view()).toMatchObject({ status: TaskStatus.done, result: Finding.abnormal })

  // The thirty days run from the finish, not from the first day of the task. Day 29 has to be
  // tried before day 31, because the second pass really adds a task to the store.
  for (const [days, isDue] of [
    [29, false],
    [31, true],
  ] as const) {
    planDueTasks(at(store, addDays(store.now(), days)), house.home.tenantId)
    expect(!!openTaskOf(store, house.id)).toBe(isDue)
  }
})

test('a round is refused when it is incomplete, unproven, repeated or not one’s own', async () => {
  const { administrator, bookkeeper, view } = await startWithTask()
  const room = (await view()).roomList[0]!
  // The file `none` does not exist, so it is dropped and the abnormal finding has no picture. The
  // bookkeeper is stopped by the missing right. A refused form leaves no round behind, which is
  // why the same room can be finished afterwards.
  for (const [who, form, message] of [
    [administrator, withFinding(room), '尚未巡房'],
    [administrator, withFinding(room, Finding.abnormal, [{ id: 'none' } as FileRecord]), '需要上传图片'],
    [bookkeeper, withFinding(room, Finding.normal), '您不是该任务的巡检人'],
  ] as const)
    expect((await who(finishTaskRoom, form)).msg).toContain(message)
  await administrator(finishTaskRoom, withFinding(room, Finding.normal))
  expect((await administrator(finishTaskRoom, withFinding(room, Finding.normal))).msg).toBe('该房间已完成巡房')
})

test('a colleague of the inspector may carry out the task', async () => {
  const { steward, house, task, view } = await startWithTask()
  house.home.maintainerId = 'e138001'
  task.inspectors = [{ empId: 'e138001' }]
  const room = (await view()).roomList[0]!
  expect((await steward(finishTaskRoom, withFinding(room, Finding.normal))).code).toBe('200')
})

test('open tasks follow the regular inspector, and end without one', async () => {
  const { administrator, store, house, view } = await startWithTask()
  const oldInspectorId = house.home.inspectorId
  // The phone differs from the employee's own, so it is kept with the assignment and comes back in
  // the list.
  const next = { inspectorId: 'e138012', inspectorName: '', inspectorPhone: '13700000000' }
  const stillTheirs = async () =>
    (await administrator(listTasks, { ...firstPage, inspectorId: oldInspectorId, statusList: [1, 2] })).data.total

  // With `modifyOnlyThis: 0` the other houses of the old inspector move as well, so none of their
  // tasks may be left.
  await administrator(modifyInspector, { ...next, housePid: house.id, oldInspectorId, modifyOnlyThis: 0 })
  expect((await view()).inspectorList).toMatchObject([{ inspectorId: 'e138012', inspectorPhone: '13700000000' }])
  expect(await stillTheirs()).toBe(0)

  // Only this house loses its inspector; the houses that moved along before must keep theirs.
  await administrator(removeInspector, { housePid: house.id, oldInspectorId: 'e138012', modifyOnlyThis: 1 })
  expect(await view()).toMatchObject({ status: TaskStatus.cancelled })
  expect(store.houses.rooms.all().some(({ home }) => home.inspectorId === 'e138012')).toBe(true)
})

test('residents hear of faults at once and of the result once; only an invalid record can be deleted', async () => {
  const { administrator, store } = await startWithStaff()
  // The seed gives a checklist only to buildings of `p1`, and without residents there might be
  // nobody to send a message to.
  const room = store.houses.rooms.all().find(({ id, home }) => home.projectId === 'p1' && residents(store, id).length)!
  const checklist = (await administrator(getHouseInspectionConfig, { buildingInfoId: room.home.buildingId! })).data
  const save = (picVideoList: FileRecord[]) =>
    administrator(addInspection, {
      houseId: room.id,
      inspectionTime: store.now(),
      inspectorId: room.home.maintainerId,
      comment: '',
      itemList: checklist.inspectionItemList.map((item, index) => ({
        ...item,
        status: index ? Finding.normal : Finding.abnormal,
        picVideoList,
        rmPicIdList: [],
      })),
    })
  // The first item is abnormal and the seeded checklist demands a picture for that, so saving
  // without one fails.
  expect((await save([])).msg).toBe('请上传图片')
  await save(photos)
  expect(store.outbox.at(-1)!.text).toContain(checklist.inspectionItemList[0]!.abnormalFeedback)

  // Records are listed from the latest inspection on, so the one just saved comes first.
  const { id } = (await administrator(listInspections, { ...firstPage, houseId: room.id })).data.records[0]!
  await administrator(sendInspectionResult, { id })
  expect((await administrator(sendInspectionResult, { id })).msg).toBe('巡检结果已发送')
  expect((await administrator(deleteInspection, { id })).msg).toBe('请先将巡检记录置为无效')
  await administrator(invalidateInspection, { id })
  await administrator(deleteInspection, { id })
  expect(store.inspections.records.get(id)).toBeUndefined()
})
