/*
 * Lists inspection tasks with their rooms, takes in the round of a single room, and changes or
 * removes inspectors. A list request first plans what has fallen due, unless it asks for one task
 * by id, then turns tasks into rows, filters, sorts and pages them, and adds the rooms last. A
 * round is checked in full before `finishRound` stores it, and the task closes with its last room.
 * Changes of inspector reach either one open task or the houses themselves, whose open tasks then
 * follow through `setRegularInspector`.
 */
import { nameOfRoom } from '@/areas/houses/rules/identity'
import { houseMark } from '@/areas/houses/rules/rights'
import {
  finishTaskRoom,
  listTasks,
  modifyInspector,
  removeInspector,
  type HouseInspectorChange,
  type InspectionTask,
  type InspectionTaskItem,
  type Inspector,
  type ItemGroup,
  type TaskQuery,
  type TaskRoom,
} from '@/areas/inspections/api'
import { findings, TaskStatus } from '@/areas/inspections/codes'
import { inspectionPhotoRule } from '@/areas/inspections/rules/decisions'
import { isOpen, roundProblem } from '@/areas/inspections/rules/tasks'
import { holds, requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { is, isAmong, page } from '../../queries'
import type { Store } from '../../store'
import { departmentOfEmployee, departmentsBelow, mayManage } from '../accounts/departments'
import type { Home, Room } from '../houses/model'
import { addressOf, anyRoom, findHome, isCentralized, isHome, isLettable, visibleTo } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { errandLocksOf } from '../locks/doors'
import { findInspector, ownFileIds } from './checks'
import type { Assignee, FoundGroup, Task } from './model'
import { finishRound, planDueTasks, scatteredHouses, setRegularInspector } from './schedule'
import {
  cancelReasonOf,
  finishTimeOf,
  itemsOf,
  resultOfRounds,
  roomsOf,
  roundOf,
  statusOf,
  timeOutTipOf,
  toInspector,
  withPhotos,
} from './state'

const TASKS = 'mk_inspection_task'
/** A house's own tasks are among its records. */
const READERS = [TASKS, 'mk_house_index_gjjl', 'mk_house_centralized_gjjl'] as const

/**
 * The room that stands for the whole house has the same id as its home.
 */
const houseOf = (store: Store, task: Task) => anyRoom(store, task.homeId)!
const findTask = (context: Context, id: string) =>
  ownRecord(context, context.store.inspections.tasks.get(id), '巡房任务不存在')

/** Names one room of a task; work orders that are raised there carry it. */
const partId = (task: Task, roomId: string) => `${task.id}-${roomId}`
/**
 * Task `t1` and room `r2` give `t1-r2`. Work orders are matched by this text, so its form must
 * stay the same wherever it is built.
 */
const ordersOf = (store: Store, task: Task, roomId: string) =>
  store.workOrders.by('room', roomId).filter(({ bizSceneId }) => bizSceneId === partId(task, roomId))

/** Its inspectors, the house's steward, and those in charge of the whole company. */
const isInCharge = ({ store, me }: Context, task: Task) =>
  [houseOf(store, task).home.maintainerId, ...task.inspectors.map(({ empId }) => empId)].some(empId =>
    mayManage(me, TASKS, empId),
  )

/** Whoever may carry out tasks may do so in a colleague's place. */
function findOpenTask(context: Context, id: string): Task {
  requireRight(context, TASKS, '您不是该任务的巡检人')
  const task = findTask(context, id)
  return isOpen({ status: statusOf(context.store, task) }) ? task : fail('巡房任务已结束')
}

type Row = Omit<InspectionTask, 'roomList'>

/**
 * The result appears only once the task is finished, so a fault found halfway does not show in the
 * row yet. Work orders are counted for rooms that have a round, and the reason for a cancellation
 * is given only to those who hold the right to it.
 */
function toRow(context: Context, task: Task): Row {
  const { store } = context
  const house = houseOf(store, task)
  const [status, finishTime] = [statusOf(store, task), finishTimeOf(store, task)]
  const inspectorList = task.inspectors.map(inspector => toInspector(store, inspector))
  return {
    id: task.id,
    housePid: task.homeId,
    fullAddress: addressOf(store, house),
    deptId: house.home.deptId,
    status,
    result: finishTime ? resultOfRounds(task.rounds) : undefined,
    finishTime,
    inspectorList,
    inspectorPhone: inspectorList[0]?.inspectorPhone,
    inspectionDateBegin: task.begin,
    inspectionDateEnd: task.end,
    timeOutTip: isOpen({ status }) ? timeOutTipOf(store, task) : undefined,
    workOrderNum: task.rounds.flatMap(({ roomId }) => ordersOf(store, task, roomId)).length,
    cancelReason: holds(context, 'mk_inspection_task_ckqxyy') ? cancelReasonOf(store, task) : undefined,
  }
}

/**
 * A room that has been gone through shows its findings as they were stored, any other the blank
 * items that apply now. A whole house is named `整套` if it can be let and `公区` if only its shared
 * part is inspected.
 */
function toTaskRoom(store: Store, task: Task, room: Room): TaskRoom {
  const round = roundOf(task, room.id)
  return {
    id: partId(task, room.id),
    detailId: task.id,
    housePid: task.homeId,
    roomId: room.id,
    roomName: !isHome(room) ? nameOfRoom(room.name) : isLettable(room) ? '整套' : '公区',
    fullAddress: addressOf(store, room),
    deptId: room.home.deptId,
    inspectorList: task.inspectors.map(inspector => toInspector(store, inspector)),
    status: statusOf(store, task, round?.finishTime),
    result: round && resultOfRounds([round]),
    finishTime: round?.finishTime,
    propose: round?.propose ?? '',
    remark: round?.remark ?? '',
    inspectionItem: withPhotos(store, round?.groups ?? itemsOf(room)),
    ...errandLocksOf(store, room.id),
  }
}

function roomsIn({ store }: Context, row: Row): TaskRoom[] {
  const task = store.inspections.tasks.get(row.id)!
  // Looked up one by one, since a room may have left the house after its round.
  const visited = task.rounds.map(({ roomId }) => anyRoom(store, roomId)!)
  const isDone = !isOpen(row) && row.status !== TaskStatus.cancelled
  // A finished task shows just the rooms that were gone through, so one added later does not look
  // forgotten. Otherwise present rooms A and B with rounds for B and C give A, B, C.
  const rooms = isDone ? visited : [...new Set([...roomsOf(store, task), ...visited])]
  return rooms.map(room => toTaskRoom(store, task, room))
}

function tasksInSight(context: Context, { id, housePid, inspectorDeptId, inspectorId }: TaskQuery): Task[] {
  const { store, me } = context
  const { tenantId } = me.enterprise
  // One task or one house may also be read with the rights to a house's records; the company-wide
  // list needs the task right.
  requireRight(context, id || housePid ? READERS : TASKS)
  if (id) return [findTask(context, id)]
  // Planning comes before the tables are read, so a task that falls due at this moment is already
  // in the answer.
  planDueTasks(store, tenantId)
  if (housePid) return [...store.inspections.tasks.by('home', findHome(context, housePid).home.id)]
  const isVisible = visibleTo(store, me)
  const departments = departmentsBelow(store, inspectorDeptId)
  // Department and inspector have to fit the same person: a task does not match when one of its
  // inspectors has the id and another belongs to the department.
  return store.inspections.tasks
    .by('tenant', tenantId)
    .filter(task => isVisible(houseOf(store, task)) || isInCharge(context, task))
    .filter(({ inspectors }) =>
      inspectors.some(
        ({ empId }) => is(inspectorId, empId) && isAmong(departments, departmentOfEmployee(store, empId)),
      ),
    )
}

/**
 * The day that `byUrgency` compares. Of two open tasks due on the 3rd and the 5th the 3rd comes
 * first, of two finished then the 5th. A cancelled task goes by its last day.
 */
const dayOf = (task: Row) => task.finishTime ?? task.inspectionDateEnd

/** What is open comes first, the most pressing on top; then the past, from the latest on. */
const byUrgency = (one: Row, other: Row) =>
  Number(isOpen(other)) - Number(isOpen(one)) || (isOpen(one) ? 1 : -1) * (dayOf(one) - dayOf(other))

function listMatching(query: TaskQuery, context: Context) {
  const { statusList, fuzzyKeyword = '', sort, order } = query
  const textsOf = ({ fullAddress, inspectorList }: Row) => [
    fullAddress,
    ...inspectorList.flatMap(({ inspectorName, inspectorPhone }) => [inspectorName, inspectorPhone]),
  ]
  const tasks = tasksInSight(context, query)
    .map(task => toRow(context, task))
    .filter(task => isAmong(statusList, task.status))
    .filter(task => textsOf(task).some(text => text.includes(fuzzyKeyword)))
    .sort(byUrgency)
  // Numbers within addresses compare by value, so room 2 comes before room 10. Equal addresses
  // stay in order of urgency, as the sort is stable.
  const { compare } = new Intl.Collator('zh', { numeric: true })
  if (sort === 'fullAddress')
    tasks.sort((one, other) => (order === 'desc' ? -1 : 1) * compare(one.fullAddress, other.fullAddress))
  const found = page(tasks, query)
  // Rooms are put together after paging, for the rows of this page only.
  return { ...found, records: found.records.map(row => ({ ...row, roomList: roomsIn(context, row) })) }
}

/** The room's own items, with what the form says of each. */
function readGroups(context: Context, room: Room, sent: ItemGroup[]): FoundGroup[] {
  // A missing item or an unknown finding leaves `normalType` undefined, which `roundProblem` then
  // has to judge.
  const readItem = (name: string, item: Partial<InspectionTaskItem> = {}) => {
    const { longitude, latitude, addressName, address } = item
    const normalType = findings.find(({ id }) => id === item.normalType)?.id
    return { name, normalType, fileIds: ownFileIds(context, item.picList), longitude, latitude, addressName, address }
  }
  // Names and order come from the room's own list, and the form is matched by position, so extra
  // entries in it are ignored.
  return itemsOf(room).map(({ name, list }, group) => ({
    name,
    list: list.map((item, index) => readItem(item.name, sent[group]?.list[index])),
  }))
}

function readAssignee(context: Context, { inspectorId, inspectorPhone }: Inspector): Assignee {
  const empId = findInspector(context, inspectorId, '请选择新巡检人')
  // The phone is stored only where it differs from the employee's own. Left undefined, it follows
  // later changes of that number.
  return { empId, phone: inspectorPhone === staffOf(context.store, empId).phone ? undefined : inspectorPhone }
}

function homesToChange(context: Context, { housePid, oldInspectorId, modifyOnlyThis }: HouseInspectorChange): Home[] {
  const { home } = findHome(context, housePid)
  // Judged for each house by its own mark and steward, as the right to one does not carry over to
  // the next.
  const mayChange = (other: Home) => mayManage(context.me, houseMark('edit', other), other.maintainerId)
  if (isCentralized(home) || !mayChange(home)) fail('您无权限修改')
  // The form names the inspector it was opened with, so a change made in the meantime is not
  // overwritten.
  if (home.inspectorId !== oldInspectorId) fail('巡检人已变更，请返回后重试')
  // An empty `oldInspectorId` would match each house that has no inspector, so such a request
  // stays with the one house.
  if (modifyOnlyThis || !oldInspectorId) return [home]
  const homes = scatteredHouses(context.store, home.tenantId).map(house => house.home)
  // Houses the caller may not change are left out without a message; only the one named in the
  // form leads to a refusal.
  return homes.filter(other => other.inspectorId === oldInspectorId && mayChange(other))
}

export const taskHandlers = [
  answer(listTasks, listMatching),
  answer(finishTaskRoom, ({ detailId, roomId, inspectionItem, propose = '', remark = '' }, context) => {
    const { store } = context
    const task = findOpenTask(context, detailId)
    // Only rooms the house has now can be gone through, even if the task began with others.
    const room = roomsOf(store, task).find(({ id }) => id === roomId) ?? fail('房间不存在或已删除')
    // A second round would not replace the first: `roundOf` finds the earlier one.
    if (roundOf(task, roomId)) fail('该房间已完成巡房')
    const groups = readGroups(context, room, inspectionItem)
    // The photo rule is the one decided for the room's department. It sees the files that were
    // accepted, not the ids that were sent.
    const problem = roundProblem(withPhotos(store, groups), decided(store, inspectionPhotoRule, room.home.deptId))
    if (problem) fail(problem.text)
    finishRound(store, task, { roomId, groups, propose, remark })
  }),
  answer(modifyInspector, (form, context) => {
    const next = readAssignee(context, form)
    // With a task's id only that task changes hands, and all its inspectors give way to the new
    // one. The house keeps its regular inspector for later tasks.
    if ('id' in form) findOpenTask(context, form.id).inspectors = [next]
    else for (const home of homesToChange(context, form)) setRegularInspector(context.store, home, next)
  }),
  answer(removeInspector, (form, context) => {
    // Without an inspector on either side the comparison in `homesToChange` would pass and the
    // removal would seem to succeed.
    if (!form.oldInspectorId) fail('该房源没有定期巡检人')
    for (const home of homesToChange(context, form)) setRegularInspector(context.store, home, undefined)
  }),
]
