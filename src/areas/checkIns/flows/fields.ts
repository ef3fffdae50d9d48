import { loadFieldConfig } from '@/components/configured/useFieldConfig'
import { session } from '@/core/session'
import { CHECK_IN_MODULE, usualFields, type CheckInFields } from '../rules/fields'

/** The department's settings; those of the user's own where none is named. */
export const loadCheckInFields = async (deptId = session.employee.value?.deptId ?? ''): Promise<CheckInFields> =>
  (await loadFieldConfig(CHECK_IN_MODULE, deptId, usualFields())).fieldsObj
