import { get, post, type ById, type IdName, type Page, type PageQuery } from '@/core/endpoint'
import type { Mark } from '@/core/marks'

export interface Department extends IdName {
  pid: string
  /** 1 for the top one. */
  level: number
  /** 0 when disabled. */
  isEnable?: number
  children: Department[]
}

export interface EmployeeEntry extends IdName {
  phone?: string
}

export interface EmployeeRow extends IdName {
  phone: string
  roleName: string
  deptName: string
}

export interface EmployeeWithDepartments extends IdName {
  phone: string
  gender?: number
  /** The account is disabled. */
  isLocked?: boolean
  empDeptList: { isMainDept: number; deptId: string; deptName: string }[]
}

export interface EmployeePayee extends IdName {
  phone: string
  idType?: number
  idCardNo?: string
  payeePaymentType?: number
  payeeBankAccountType?: number
  payeePaymentNo?: string
  payeeBank?: string
  payeeSubBank?: string
}

export interface EmployeeQuery extends PageQuery {
  fuzzyKeyword?: string
  resMark?: Mark | ''
  deptList?: string[]
  /** When it is asked whom a comment on this approval may mention. */
  auditInstanceId?: string
}

/** The top department, as far as the marks let the user see. */
export const getDeptTree = post<{ resMarkList?: Mark[] }, Department>('/basic/get_dept_tree')
export const getEmployeeList = post<{ deptId?: string; resMarkList?: Mark[]; keyword?: string }, EmployeeEntry[]>(
  '/basic/get_employee_list',
)
export const getSimpleEmpList = post<EmployeeQuery, Page<EmployeeRow>>('/basic/employee/page_list_simple_emp')
export const listEmpByDeptIds = post<EmployeeQuery & { idList: string[] }, Page<EmployeeRow>>(
  '/basic/employee/page_simple_by_dept_ids',
)
export const listEmpExtendInfo = post<
  EmployeeQuery & { matchType?: number; isLocked?: number },
  Page<EmployeeWithDepartments & EmployeePayee>
>('/basic/employee/list_emp_extend_info')
/** An employee with the account that money is paid to. */
export const employeeViewInfo = post<ById, EmployeePayee>('/basic/employee_view_info')
export const listStoreDept = get<void, IdName[]>('/basic/list_store_dept')

/** 1 when the user may change what belongs to this employee and department. */
export const checkDataPermission = post<{ resMark: Mark; resEmpId: string; resDeptId: string }, number>(
  '/basic/sec/permission/check_data_permission',
)
