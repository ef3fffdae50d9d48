/*
 * Checks the inspection rules without a server: what blocks a round, how the photo setting is
 * read, how filter choices become criteria, how tasks get their rooms, and which files an edit
 * removes. Small builders supply files, items and groups with just the fields these rules read.
 */
import { expect, test } from 'vitest'
import type { FileRecord } from '@/core/api/files'
import { readTask, type InspectionTaskItem } from '../api'
import { Finding, PhotoNeed } from '../codes'
import { inspectionPhotoRule } from './decisions'
import { toFormItem, toSaved, type RecordForm } from './records'
import { roundProblem, statusCriteria } from './tasks'

const file = (id: string) => ({ id }) as FileRecord
const item = (name: string, normalType?: Finding, ...picList: FileRecord[]) => ({ name, normalType, picList })
const group = (name: string, ...list: InspectionTaskItem[]) => ({ name, list })

// The first row shows that unseen items block even when photos aren't needed, and that the
// finished group B isn't named. Rows two and three use the same groups: the normal item without a
// photo fails under `everyItem` but passes under `abnormalItems`.
test.each([
  [
    PhotoNeed.none,
    [group('A', item('门'), item('窗')), group('B', item('灯', 1)), group('C', item('床'))],
    'A、C尚未巡房，无法完成巡房~',
  ],
  [PhotoNeed.everyItem, [group('A', item('门', 2, file('1')), item('窗', 1))], '所有巡房必需上传照片'],
  [PhotoNeed.abnormalItems, [group('A', item('门', 2, file('1')), item('窗', 1))], undefined],
  [PhotoNeed.abnormalItems, [group('A', item('门', 2), item('窗', 2))], '巡房项：门异常，需要上传图片哦~'],
  [PhotoNeed.none, [group('A', item('门', 2))], undefined],
])('what keeps a round from being completed under photo rule %i (%#)', (configType, groups, text) => {
  expect(roundProblem(groups, { configType, configMode: 1 })?.text).toBe(text)
})

test.each([undefined, { onOff: 1, value: '' }, { onOff: 0, value: '{"configType":1,"configMode":2}' }] as const)(
  'photos are optional unless something else is decided: %j',
  decided => expect(inspectionPhotoRule.read(decided)).toEqual({ configType: 3, configMode: 1 }),
)

test('the photo rule may come in texts', () => {
  const decided = { onOff: 1, value: '{"configType":"3","configMode":"2"}' } as const
  expect(inspectionPhotoRule.read(decided)).toEqual({ configType: 3, configMode: 2 })
})

// Ticking 2 before 1 still gives the caption in the order of the choices, and the status codes
// come out ascending.
test.each([
  [0, [1], [], ''],
  [1, [], [1, 2], '待巡检'],
  [1, [2, 1], [1, 2], '待巡检(时效内、超时)'],
  [2, [], [3, 4], '已巡检'],
  [2, [3], [3], '已巡检(超时)'],
  [3, [4], [5], '取消巡检'],
] as const)('state %i of the filter with %j ticked', (index, ticked, statusList, caption) => {
  expect(statusCriteria({ index, ticked })).toEqual({ statusList, caption })
})

test('a task that names a room and no list of rooms is that room', () => {
  const task = { id: 't', roomId: 'r', inspectionItem: [group('A', item('门'))] }
  expect(readTask(task).roomList).toEqual([task])
})

// The room's status 3 must survive the task's 1, while `housePid` and `deptId` are filled in.
test('the rooms of a task have from it what they leave out', () => {
  const room = { id: 'tr', roomId: 'r', status: 3, inspectionItem: [group('A', item('门'))] }
  const task = { id: 't', housePid: 'h', deptId: 'd', status: 1, rooms: [room] }
  expect(readTask(task as object).roomList).toEqual([{ ...room, detailId: 't', housePid: 'h', deptId: 'd' }])
})

test('an edit names the stored files that it has taken away', () => {
  const stored = { inspectionItem: '门', abnormalFeedback: '', status: Finding.normal }
  const edited = toFormItem({ ...stored, picList: [file('1'), file('2')] })
  // Swaps file 1 for file 3 in the editable copy; `picList` must still hold 1 and 2 for the
  // removal to be noticed.
  edited.picVideoList.splice(0, 1, file('3'))
  expect(toSaved({ itemList: [edited] } as RecordForm).itemList).toEqual([
    { ...stored, picVideoList: [file('3'), file('2')], rmPicIdList: ['1'] },
  ])
})
