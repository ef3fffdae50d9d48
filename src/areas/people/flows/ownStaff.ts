import { pick } from '@/core/copy'
import { session } from '@/core/session'

// A new record begins with whoever enters it. Nothing changes where the employee isn't known.

function ownStaff() {
  const employee = session.employee.value
  if (!employee?.empId) return undefined
  const { empId, name, deptId, deptName, deptIsEnable } = employee
  return {
    ...{ maintainerId: empId, maintainerName: name, signEmpId: empId, signEmpName: name },
    // A disabled department takes no new records.
    ...(deptIsEnable === 1 ? { deptId, deptName } : { deptId: '', deptName: '' }),
  }
}

/** As its maintainer, in their department. */
export function ownPlace() {
  const own = ownStaff()
  return own && pick(own, ['maintainerId', 'maintainerName', 'deptId', 'deptName'])
}

/** As the one who signs it. */
export function ownSignature() {
  const own = ownStaff()
  return own && pick(own, ['signEmpId', 'signEmpName'])
}

type Care = Partial<Record<'deptId' | 'deptName' | 'maintainerId' | 'maintainerName', string>>

/** A record is in the care of the department and the steward of what it is about. Forms look up a name that is missing. */
export const careOf = ({ deptId, deptName = '', maintainerId, maintainerName = '' }: Care) => ({
  ...(deptId && { deptId, deptName }),
  ...(maintainerId && { maintainerId, maintainerName }),
})

/** The department whose settings and decisions hold: until the record has one, that of whoever enters it, even if it is disabled. */
export const rulingDepartment = (deptId: string): string => deptId || (session.employee.value?.deptId ?? '')
