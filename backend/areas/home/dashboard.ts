/*
 * Keeps one dashboard view for each employee as JSON text in the common settings. Reading parses
 * that text, adding gives the view a new id, and updating needs the id of the view that is kept.
 */
import { addDashboardView, getDashboardView, updateDashboardView, type DashboardView } from '@/areas/home/api/dashboard'
import { answer, fail, type Context } from '../../context'

/** Each employee has a view of their own, kept as it was sent. */
const keyOf = ({ me }: Context) => `${me.employee.empId}/view/view-dashboard-app`

function readView(context: Context): DashboardView | undefined {
  const text = context.store.common.settings.get(keyOf(context))
  return text === undefined ? undefined : (JSON.parse(text) as DashboardView)
}

const keepView = (context: Context, view: DashboardView) =>
  void context.store.common.settings.set(keyOf(context), JSON.stringify(view))

export const dashboardHandlers = [
  answer(getDashboardView, (_query, context) => {
    const view = readView(context)
    // The components go out as JSON text of their own, though they are kept as a part of the view.
    return view && { ...view, componentsData: JSON.stringify(view.componentsData) }
  }),
  answer(addDashboardView, (view, context) => keepView(context, { ...view, id: context.store.newId() })),
  answer(updateDashboardView, ({ id, componentsData, conditionsData }, context) => {
    const view = readView(context)
    // Without this check an outdated id could overwrite a view that was added later.
    if (!view || view.id !== id) return fail('视图不存在')
    keepView(context, { ...view, componentsData, conditionsData })
  }),
]
