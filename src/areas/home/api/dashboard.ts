import { change, post } from '@/core/endpoint'
import type { CustomCard } from '../flows/customCard'

/** An application among the common functions; `key` is what counts. */
export interface QuickApplication {
  key: string
  name: string
  img: string
  url: string
}

/** What is kept of a card; of a custom one its whole record. */
export type SavedCard = { code: string; name: string; isShow: boolean; checked?: boolean } | CustomCard

export interface DashboardComponents {
  /** The common functions, in the user's order. */
  applyData?: QuickApplication[]
  /** The cards, in the user's order. */
  dashboardList?: SavedCard[]
}

/** What the user's dashboard shows. */
export interface DashboardView {
  id?: string
  mark: 'view-dashboard-app'
  name: string
  isPublic: 0 | 1
  isDefault: 0 | 1
  componentsData: DashboardComponents
  /** The department whose figures the cards show; an empty id for all. */
  conditionsData: { deptId: string; deptName?: string }
}

/** Comes back with its components as JSON text; its conditions may come so, too. */
export type KeptDashboardView = Omit<DashboardView, 'componentsData' | 'conditionsData'> & {
  componentsData?: string
  conditionsData?: DashboardView['conditionsData'] | string
}

export const getDashboardView = post<void, KeptDashboardView | undefined>('/bizconfig/biz_custom_view_config/detail', {
  always: { mark: 'view-dashboard-app' },
  fresh: true,
})
/** Sent only after a look whether there is one, so it can't double. */
export const addDashboardView = change<DashboardView>('/bizconfig/biz_custom_view_config/save', { repeatable: true })
export const updateDashboardView = change<Pick<DashboardView, 'id' | 'componentsData' | 'conditionsData'>>(
  '/bizconfig/biz_custom_view_config/update',
  { repeatable: true },
)
