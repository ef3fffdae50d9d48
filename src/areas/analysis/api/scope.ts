import type { DateValue } from '@/core/date'

/** Whose figures are asked for: a department with those below it, or one employee; the whole company without either. */
export interface Scope {
  deptId?: string
  empId?: string
  /** A `HouseType`; 0 or none for all. */
  houseType?: number | null
}

/** Whole days, the last one included; an empty end is none. */
export interface Period {
  beginTime?: DateValue | null
  endTime?: DateValue | null
}
