import type { Employee } from '@/core/session'

/** A new record starts with whoever enters it as maintainer and signer, and with their department unless that is disabled. */
export function defaultStaff(
  employee: Pick<Employee, 'empId' | 'name' | 'deptId' | 'deptName' | 'deptIsEnable'> | undefined,
) {
  if (!employee?.empId) return undefined
  const { empId, name, deptIsEnable } = employee
  return {
    maintainerId: empId,
    maintainerName: name,
    signEmpId: empId,
    signEmpName: name,
    deptId: deptIsEnable ? employee.deptId : '',
    deptName: deptIsEnable ? employee.deptName : '',
  }
}
