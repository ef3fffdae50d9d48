import { computed } from 'vue'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { rulingDepartment } from '@/areas/people/flows/ownStaff'
import type { ContractRecord } from '../api/record'
import { ContractModel } from '../codes'
import { fieldDefaults, moduleMarkOf } from '../rules/fields'

/** What the department of a saved contract has set for contracts like it. Of a framework contract it sets nothing. */
export function useContractFields(contract: () => ContractRecord | undefined) {
  const model = () => contract()?.modelType ?? ContractModel.oneHouse
  const deptId = () => contract() && rulingDepartment(contract()!.deptId)
  const isFramework = () => model() === ContractModel.framework
  const config = useFieldConfig(
    () => moduleMarkOf(model()),
    () => (isFramework() ? undefined : deptId()),
    () => fieldDefaults(model()),
  )
  return {
    fields: computed(() => (isFramework() ? fieldDefaults(ContractModel.framework) : config.fieldsObj)),
    /** Undefined until the department's settings have come. */
    customFields: computed(() => (config.isAnswered || isFramework() ? config.customFieldConfigs : undefined)),
  }
}
