import type { Store } from '../../store'
import type { Account, Employee, Enterprise } from './model'

export interface AccountData {
  accounts: Account[]
  enterprises: Enterprise[]
  employees: Employee[]
}

export function seedAccounts(_store: Store): AccountData {
  return { accounts: [], enterprises: [], employees: [] }
}
