import type { Store } from '../../store'

/** An employee as the records that they look after name them. */
export function staffOf({ accounts }: Store, empId: string): { name: string; phone: string } {
  const employee = accounts.employees.find(candidate => candidate.empId === empId)
  const account = accounts.accounts.find(({ id }) => id === employee?.accountId)
  return { name: employee?.name ?? '', phone: account?.phone ?? '' }
}
