import { addDays, today } from '../../clock'
import type { Store } from '../../store'
import type { Home, Room } from '../houses/model'
import { isCentralized, isHome } from '../houses/rooms'
import type { Assignee, Round, Task } from './model'
import { finishTimeOf, openTaskOf, regularInspectors } from './state'

/** A house is inspected every thirty days, and its inspector has a week for it. */
export const INTERVAL_DAYS = 30
const WINDOW_DAYS = 7

export const scatteredHouses = (store: Store, tenantId: string): Room[] =>
  store.houses.rooms.by('tenant', tenantId).filter(room => isHome(room) && !isCentralized(room.home))

export function addTask(store: Store, home: Home): Task {
  const begin = today(store)
  return store.inspections.tasks.add({
    id: store.newId(),
    tenantId: home.tenantId,
    homeId: home.id,
    inspectors: regularInspectors(home),
    begin,
    end: addDays(begin, WINDOW_DAYS - 1),
    rounds: [],
  })
}

/** Stands in for a nightly job: whoever looks at the tasks finds those that have fallen due. */
export function planDueTasks(store: Store, tenantId: string): void {
  for (const { home, readySince } of scatteredHouses(store, tenantId)) {
    const last = store.inspections.tasks.by('home', home.id).at(-1)
    const since = last ? (finishTimeOf(store, last) ?? last.begin) : readySince
    const isDue = addDays(since, INTERVAL_DAYS) <= store.now()
    if (isDue && home.inspectorId && !openTaskOf(store, home.id)) addTask(store, home)
  }
}

export function finishRound(store: Store, task: Task, round: Omit<Round, 'finishTime'>): void {
  task.rounds.push({ ...round, finishTime: store.now() })
  task.finishTime = finishTimeOf(store, task)
}

/** The open task follows; one that is left without an inspector is cancelled. A house's first inspector starts at once. */
export function setRegularInspector(store: Store, home: Home, next: Assignee | undefined): void {
  const former = home.inspectorId
  Object.assign(home, { inspectorId: next?.empId ?? '', inspectorPhone: next?.phone })
  const task = openTaskOf(store, home.id)
  if (!task) return void (next && !former && addTask(store, home))
  if (former && !task.inspectors.some(({ empId }) => empId === former)) return
  const others = task.inspectors.filter(({ empId }) => empId !== former && empId !== next?.empId)
  if (next || others.length) task.inspectors = next ? [next, ...others] : others
  else task.cancelReason = '定期巡检人已移除'
}
