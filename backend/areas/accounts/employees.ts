/*
 * Answers questions about the staff of the asking person's enterprise: pickers, the address book,
 * payee data and a check of rights. Lists of employees come from `search`, which starts from the
 * colleagues in that enterprise, and are shaped by `toRow` or `toRowWithDepartments`. A single
 * employee comes through `findColleague`. The phone is kept with the account and the rest with the
 * employment, so the rows join the two.
 */
import type { Mark } from '@/core/marks'
import { listColleagues, viewColleague } from '@/areas/accounts/api/account'
import {
  checkDataPermission,
  employeeViewInfo,
  getDeptTree,
  getEmployeeList,
  getSimpleEmpList,
  listEmpByDeptIds,
  listEmpExtendInfo,
  listStoreDept,
  type EmployeeRow,
  type EmployeeWithDepartments,
} from '@/core/api/staff'
import { requireRight } from '../../checks'
import { answer, ownRecord, type Context } from '../../context'
import { page } from '../../queries'
import type { Store } from '../../store'
import { nameOfBank } from '../../core/lookups'
import { colleagues, departmentTree, departmentsBelow, mayManage, nameOfDepartment } from './departments'
import type { Employee } from './model'
import { roles, type Role } from './roles'

const YEAR = 365 * 86_400_000

/**
 * Several employees can share an account, one in each enterprise. The account must exist: callers
 * read its phone at once.
 */
const accountOf = (store: Store, employee: Employee) =>
  store.accounts.accounts.find(({ id }) => id === employee.accountId)!
/**
 * The main department comes first, then the part-time ones.
 */
const departmentsOf = (employee: Employee) => [employee.deptId, ...(employee.partTimeDeptIds ?? [])]

/**
 * A field left out narrows nothing, except `isLocked`: locked employees are found only when asked
 * for, and then without the others.
 */
interface Search {
  keyword?: string
  resMarks?: Mark[]
  deptIds?: string[]
  isLocked?: boolean
}

/** The enterprise's employees by name, number or phone, by the rights they hold and by department. */
function search(
  { store, me }: Context,
  { keyword = '', resMarks = [], deptIds = [], isLocked = false }: Search,
): Employee[] {
  return colleagues(store, me.enterprise.tenantId).filter(employee => {
    const { marks }: Role = roles[employee.roleId]
    // All four conditions must hold, but within each one match is enough. Somebody with main
    // department A and part-time department B is found under [B], and a keyword may be any part of
    // the name, number or phone.
    return (
      Boolean(employee.isLocked) === isLocked &&
      [employee.name, employee.empNo, accountOf(store, employee).phone].some(text => text.includes(keyword)) &&
      (resMarks.length === 0 || resMarks.some(mark => marks.has(mark))) &&
      (!deptIds.length || departmentsOf(employee).some(id => deptIds.includes(id)))
    )
  })
}

/**
 * An empty mark has to become an empty list. Passed on as a mark, it would be one that no role
 * holds, and nobody would be found.
 */
const marksFrom = (mark: Mark | '' | undefined) => (mark ? [mark] : [])

function toRow(store: Store, employee: Employee): EmployeeRow {
  const { phone } = accountOf(store, employee)
  const deptName = nameOfDepartment(store, employee.deptId)
  return { id: employee.empId, name: employee.name, phone, roleName: roles[employee.roleId].name, deptName }
}

function toRowWithDepartments(store: Store, employee: Employee): EmployeeWithDepartments & { deptName: string } {
  const { id, name, phone, deptName } = toRow(store, employee)
  const empDeptList = departmentsOf(employee).map(deptId => ({
    deptId,
    deptName: nameOfDepartment(store, deptId),
    isMainDept: deptId === employee.deptId ? 1 : 0,
  }))
  return { id, name, phone, deptName, isLocked: Boolean(employee.isLocked), empDeptList }
}

/**
 * The lookup goes over the employees of all enterprises, so its result has to pass through
 * `ownRecord` with the context before use.
 */
const findColleague = (context: Context, id: string): Employee =>
  ownRecord(
    context,
    context.store.accounts.employees.find(({ empId }) => empId === id),
    '员工不存在',
  )

const checkAddressBook = (context: Context) => requireRight(context, 'mk_address_book_emp_info', '您无权限查看通讯录')

/** Those who pay colleagues, or ask for them to be paid, need their identity and card numbers. */
const payerMarks: Mark[] = ['mk_finance_bill_fk', 'mk_finance_bill_sqfk', 'mk_fin_reimbursement_wcbx']

export const employeeHandlers = [
  answer(getDeptTree, (_query, { store, me }) => departmentTree(store, me.enterprise.tenantId)),

  answer(listStoreDept, (_query, { store, me }) =>
    store.accounts.departments
      .filter(({ tenantId, isStore, isDisabled }) => tenantId === me.enterprise.tenantId && isStore && !isDisabled)
      .map(({ id, name }) => ({ id, name })),
  ),

  answer(getEmployeeList, ({ deptId, resMarkList, keyword }, context) =>
    search(context, {
      keyword,
      resMarks: resMarkList,
      deptIds: departmentsBelow(context.store, deptId),
    }).map(employee => ({
      id: employee.empId,
      name: employee.name,
      phone: accountOf(context.store, employee).phone,
    })),
  ),

  answer(getSimpleEmpList, (query, context) =>
    page(
      search(context, { keyword: query.fuzzyKeyword, resMarks: marksFrom(query.resMark) }).map(found =>
        toRow(context.store, found),
      ),
      query,
    ),
  ),

  answer(listEmpByDeptIds, (query, context) => {
    // Takes the given departments as they are, without those below them; `getEmployeeList` is the
    // one that adds these through `departmentsBelow`.
    const found = search(context, {
      keyword: query.fuzzyKeyword,
      resMarks: marksFrom(query.resMark),
      deptIds: query.idList,
    })
    return page(
      found.map(employee => toRow(context.store, employee)),
      query,
    )
  }),

  answer(listEmpExtendInfo, (query, context) =>
    page(
      search(context, { keyword: query.fuzzyKeyword, isLocked: query.isLocked === 1 }).map(found =>
        toRowWithDepartments(context.store, found),
      ),
      query,
    ),
  ),

  answer(employeeViewInfo, ({ id }, context) => {
    const employee = findColleague(context, id)
    // One's own data needs no right. The comparison is by object and not by id, so `me.employee`
    // has to be the record in the store and not a copy.
    if (employee !== context.me.employee) requireRight(context, payerMarks)
    return {
      id,
      name: employee.name,
      phone: accountOf(context.store, employee).phone,
      idType: 1,
      idCardNo: employee.idCardNo,
      payeePaymentType: 1,
      payeeBankAccountType: 1,
      payeePaymentNo: employee.bankCardNo,
      payeeBank: nameOfBank(employee.bankCardNo),
    }
  }),

  answer(listColleagues, ({ keyword }, context) => {
    checkAddressBook(context)
    return search(context, { keyword }).map(employee => toRowWithDepartments(context.store, employee))
  }),

  answer(viewColleague, ({ id }, context) => {
    // The right is checked before the lookup, so without it the answer is the same whether or not
    // the id exists.
    checkAddressBook(context)
    const employee = findColleague(context, id)
    // A year counts as 365 days: 800 days give 2.19 and are shown as 2年, 300 days give 0.82 and
    // are shown as 不足1年.
    const years = (context.store.now() - employee.since) / YEAR
    // `isLocked` has to follow the spread, which brings it as a boolean, while this answer carries
    // 1 or 0.
    return {
      ...toRowWithDepartments(context.store, employee),
      isLocked: employee.isLocked ? 1 : 0,
      empNo: employee.empNo,
      email: employee.email,
      workingYears: years < 1 ? '不足1年' : `${Math.floor(years)}年`,
    }
  }),

  answer(checkDataPermission, ({ resMark, resEmpId }, { me }) => (mayManage(me, resMark, resEmpId) ? 1 : 0)),
]
