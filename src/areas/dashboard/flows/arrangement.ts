// The employee's cards as they have arranged them. Home and the screen that edits them share this one state.
import { computed, shallowRef } from 'vue'
import type { DashboardView, SavedCard } from '@/areas/home/api/dashboard'
import { readView, saveView } from '@/areas/home/flows/savedView'
import type { Picked } from '@/components/pickers/types'
import { screens } from '@/core/navigation'
import { session } from '@/core/session'
import { dashboardList } from '../rules/dictionary'
import { isStandaloneDashboardCard, paramsTurnViewData, permitted, viewTurnParams, type ViewCard } from '../rules/view'

interface View {
  /** The number of the session that read it. */
  readIn: number
  id: string | undefined
  conditions: DashboardView['conditionsData']
  saved: SavedCard[]
}

const view = shallowRef<View>()

const available = computed(() => dashboardList(session.marks.value))
const all = computed(() => (view.value ? paramsTurnViewData(view.value.saved, available.value) : []))

export const isRead = computed(() => !!view.value)
export const dashboardId = computed(() => view.value?.id)
/** Undefined while the cards show all that the person may see. */
export const department = computed((): Picked | undefined => {
  const { deptId, deptName = '所选部门' } = view.value?.conditions ?? {}
  return deptId ? { id: deptId, name: deptName } : undefined
})
export const permittedCards = computed(() =>
  session.isAdmin.value ? all.value : permitted(all.value, session.marks.value),
)
export const dashboardLists = computed(() =>
  permittedCards.value.filter(card => card.isShow && !isStandaloneDashboardCard(card)),
)
export const isNoAuth = computed(() => permittedCards.value.every(isStandaloneDashboardCard))

let underWay: Promise<unknown> = Promise.resolve()
let askedBy = ''

/**
 * Reads and saves take turns, so that none works on what another is about to replace. Nobody waits for those of an
 * earlier session or from before maintenance, which never end.
 */
function inTurn(work: () => Promise<boolean>): Promise<boolean> {
  const asker = `${session.number()}/${screens[0]?.id}`
  if (asker !== askedBy) underWay = Promise.resolve()
  askedBy = asker
  const turn = underWay.then(work, work)
  underWay = turn
  return turn
}

/** Reads the view; whoever has none gets the default one, once. False when it couldn't be read. */
export function getViewConfigDetail(): Promise<boolean> {
  if (view.value?.readIn !== session.number()) view.value = undefined
  return inTurn(async () => {
    const usual = viewTurnParams(available.value)
    let found = await readView()
    if (found && !found.components.dashboardList)
      found = (await saveView({ dashboardList: usual })) ? await readView() : undefined
    if (!found) return false
    const saved = found.components.dashboardList ?? usual
    const next = { readIn: session.number(), id: found.id, conditions: found.conditions, saved }
    // Most often nothing has changed, and no card needs drawing again.
    if (JSON.stringify(next) !== JSON.stringify(view.value)) view.value = next
    return true
  })
}

/** The change shows once it is saved. */
export const rearrange = (change: (cards: readonly ViewCard[]) => ViewCard[]) =>
  inTurn(async () => {
    const before = view.value
    const saved = viewTurnParams(change(all.value))
    if (!before || !(await saveView({ dashboardList: saved }))) return false
    view.value = { ...before, saved }
    return true
  })

export const chooseDepartment = (chosen: Picked | null) =>
  inTurn(async () => {
    const before = view.value
    const conditions = { deptId: chosen?.id ?? '', deptName: chosen?.name }
    if (!before || !(await saveView({}, conditions))) return false
    view.value = { ...before, conditions }
    return true
  })
