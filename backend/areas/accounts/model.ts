export interface Account {
  id: string
  phone: string
  password: string
  name: string
}

export interface Enterprise {
  /** Eight digits; also the number by which others join. */
  tenantId: string
  name: string
  color: string
  isDisabled?: boolean
}

export interface Employee {
  empId: string
  accountId: string
  tenantId: string
  deptId: string
  name: string
  isAdmin: boolean
  roleId: string
}

/** Who asks: an account in one of its enterprises, with the marks of its role there. */
export interface Person {
  account: Account
  employee: Employee
  enterprise: Enterprise
  marks: ReadonlySet<string>
}
