import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import type { IdName } from '@/core/endpoint'
import { open } from '@/core/navigation'
import type { StaffQuery } from '../screens'

const EmployeesPopup = lazy(() => import('../components/EmployeesPopup.vue'))

/** One employee, from a list with a search; undefined when the user went back. */
export const chooseEmployee = (query: StaffQuery = {}) => open('pages/contract/tenant/maintenanceMan', query)

interface SeveralEmployees extends StaffQuery {
  title?: string
  chosen?: readonly IdName[]
  max?: number
}

export const chooseEmployees = ({ title = '选择人员', chosen = [], max, ...query }: SeveralEmployees = {}) =>
  openPopup(EmployeesPopup, { title, chosen, max, query })
