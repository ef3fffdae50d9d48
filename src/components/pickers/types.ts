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

/** A city, its area and the area's town, as far down as was chosen; empty for no place. */
export type PickedPlace = readonly Picked[]

/** Records under headings, such as fee subjects by kind. */
export interface Group<Item extends Picked = Picked> extends Picked {
  childList: readonly Item[]
}
