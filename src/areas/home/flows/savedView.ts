// One view for each employee holds both the common functions and the cards.
import { inBackground } from '@/core/background'
import { parseJsonSafe } from '@/core/text'
import {
  addDashboardView,
  getDashboardView,
  updateDashboardView,
  type DashboardComponents,
  type DashboardView,
} from '../api/dashboard'

/** Without an id while the employee has none; undefined when it couldn't be read. */
export async function readView() {
  const reply = await inBackground(getDashboardView())
  if (!reply) return undefined
  const { id, componentsData, conditionsData } = reply.data ?? {}
  return {
    id,
    conditions: { deptId: '', ...parseJsonSafe<object>(conditionsData, {}) },
    components: parseJsonSafe<DashboardComponents>(componentsData, {}),
  }
}

/** Replaces these parts and keeps the others. False, and the user knows why, when it could not be saved. */
export async function saveView(
  parts: DashboardComponents,
  conditions?: DashboardView['conditionsData'],
): Promise<boolean> {
  const view = await readView()
  if (!view) return false
  const componentsData = { applyData: [], ...view.components, ...parts }
  const conditionsData = conditions ?? view.conditions
  const request = view.id
    ? updateDashboardView({ id: view.id, componentsData, conditionsData })
    : addDashboardView({
        mark: 'view-dashboard-app',
        name: '默认视图',
        isPublic: 0,
        isDefault: 1,
        componentsData,
        conditionsData,
      })
  return !!(await inBackground(request))
}
