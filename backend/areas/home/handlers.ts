/*
 * Serves the dashboard view by request path and keeps it as JSON text under a key of the
 * employee's own. The detail reads it, a save stores it under a new id, and an update changes the
 * components of the view already there.
 */
import type { DashboardView, KeptDashboardView } from '../../../src/areas/home/api/dashboard'
import { fail, type Context, type Handlers } from '../../context'

/** Each employee has a view of their own, kept as it was sent. */
const keyOf = ({ me }: Context) => `${me.employee.empId}/view/view-dashboard-app`

function readView(context: Context): DashboardView | undefined {
  const text = context.store.common.settings.get(keyOf(context))
  // Undefined means that the employee has not saved a view yet, and the detail passes that on.
  return text === undefined ? undefined : (JSON.parse(text) as DashboardView)
}

const keepView = (context: Context, view: DashboardView) =>
  void context.store.common.settings.set(keyOf(context), JSON.stringify(view))

export const dashboardHandlers: Handlers = {
  '/bizconfig/biz_custom_view_config/detail': (_query: object, context): KeptDashboardView | undefined => {
    const view = readView(context)
    return view && { ...view, componentsData: JSON.stringify(view.componentsData) }
  },
  '/bizconfig/biz_custom_view_config/save': (view: DashboardView, context) =>
    keepView(context, { ...view, id: context.store.newId() }),
  '/bizconfig/biz_custom_view_config/update': ({ id, componentsData }: DashboardView, context) => {
    const view = readView(context)
    if (view?.id !== id) return fail('视图不存在')
    // Spreading the kept view first leaves its other fields as they were.
    keepView(context, { ...view!, componentsData })
  },
}
