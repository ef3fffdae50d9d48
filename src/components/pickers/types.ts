/** A record of the back end that was picked. */
export interface Picked {
  id: string
  name: string
}

/** A department, or an employee with the department that it was found in. */
export interface PickedPerson extends Picked {
  type: 'dept' | 'employee'
  phone?: string
  deptId?: string
}
