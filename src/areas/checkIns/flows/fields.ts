import { loadFieldConfig } from '@/components/configured/useFieldConfig'
import { session } from '@/core/session'
import {
  CHECK_IN_MODULE,
  STAY_MODULE,
  usualFields,
  usualStayFields,
  type CheckInFields,
  type StayFields,
} from '../rules/fields'

const ownDepartment = () => session.employee.value?.deptId ?? ''

/** The department's settings; those of the user's own where none is named. */
export const loadCheckInFields = async (deptId = ownDepartment()): Promise<CheckInFields> =>
  (await loadFieldConfig(CHECK_IN_MODULE, deptId, usualFields())).fieldsObj

export const loadStayFields = async (deptId = ownDepartment()): Promise<StayFields> =>
  (await loadFieldConfig(STAY_MODULE, deptId, usualStayFields(), { merge: 'whole' })).fieldsObj
