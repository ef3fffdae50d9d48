import { computed } from 'vue'
import { loadFieldConfig, useFieldConfig } from '@/components/configured/useFieldConfig'
import { session } from '@/core/session'
import {
  CHECK_IN_MODULE,
  fromStayFields,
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

/** The same for a registration. `pickedDeptId`: whoever has applied to move goes by the terms of the house that is picked. */
export function useRegistrationFields(deptId: string | undefined, pickedDeptId?: false | (() => string | undefined)) {
  if (pickedDeptId) {
    const department = () => pickedDeptId() || (deptId ?? ownDepartment())
    const config = useFieldConfig(STAY_MODULE, department, usualStayFields, { merge: 'whole' })
    return { fields: computed(() => fromStayFields(config.fieldsObj)), loaded: config.loaded }
  }
  const config = useFieldConfig(CHECK_IN_MODULE, () => deptId ?? ownDepartment(), usualFields)
  return { fields: computed(() => config.fieldsObj), loaded: config.loaded }
}
