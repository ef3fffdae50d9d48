/*
 * Reads the flat lists of departments and employees, in which `pid` links a department to its
 * parent, and turns them into names, lists of ids and the tree for the app. Nothing here changes
 * the store. `mayManage` joins a role's reach with the marks a person holds.
 */
import type { Mark } from '@/core/marks'
import type { Department as DepartmentNode } from '@/core/api/staff'
import type { Store } from '../../store'
import type { Department, Employee, Person } from './model'
import { roles, type Role } from './roles'

export const nameOfDepartment = (store: Store, id: string) =>
  store.accounts.departments.find(department => department.id === id)?.name ?? ''

export const departmentOfEmployee = (store: Store, empId: string | undefined): string =>
  store.accounts.employees.find(employee => employee.empId === empId)?.deptId ?? ''

/** The department with all below it; none where no department is asked for. */
export function departmentsBelow(store: Store, id: string | undefined): string[] {
  // An empty list makes `search` in the employees' handlers skip the filter by department, so
  // asking for none finds everybody.
  if (!id) return []
  return [
    id,
    ...store.accounts.departments.filter(({ pid }) => pid === id).flatMap(child => departmentsBelow(store, child.id)),
  ]
}

export function departmentTree(store: Store, tenantId: string): DepartmentNode {
  const own = store.accounts.departments.filter(department => department.tenantId === tenantId)
  const grow = ({ id, pid, name, isDisabled }: Department, level: number): DepartmentNode => ({
    id,
    pid,
    name,
    level,
    isEnable: isDisabled ? 0 : 1,
    children: own.filter(child => child.pid === id).map(child => grow(child, level + 1)),
  })
  // The root is the department without a `pid`, at level 1. Each enterprise needs one, or `grow`
  // has nothing to take apart and throws.
  return grow(
    own.find(({ pid }) => !pid)!,
    1,
  )
}

export const colleagues = (store: Store, tenantId: string): Employee[] =>
  store.accounts.employees.filter(employee => employee.tenantId === tenantId)

/** Whether the person may change what belongs to this employee. */
export function mayManage({ employee, marks }: Person, mark: Mark, ownerId: string | undefined): boolean {
  // The mark is needed in either case. Without `seesAll` the owner must be the person, so a record
  // with no owner is out of reach.
  const role: Role = roles[employee.roleId]
  return marks.has(mark) && (role.seesAll || ownerId === employee.empId)
}
