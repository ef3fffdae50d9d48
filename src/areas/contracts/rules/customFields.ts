import type { CustomFieldValue } from '@/areas/tenantContracts/api/record'
import { CustomFieldType } from '@/areas/tenantContracts/rules/customFields'
import type { CustomFieldConfig } from '@/core/api/configuration'
import { formatDay } from '@/core/date'

/** The company's fields, and behind them those that a contract still holds after the company has given them up. */
export const fieldsOfContract = (
  values: readonly CustomFieldValue[],
  configs: readonly CustomFieldConfig[],
): CustomFieldConfig[] => [
  ...configs,
  ...values
    .filter(({ mark }) => !configs.some(config => config.mark === mark))
    .map(({ mark, name, type }) => ({ mark, customFieldConfig: { name, type } })),
]

export const customFieldText = (field: CustomFieldValue | undefined): string =>
  field?.type === CustomFieldType.day ? formatDay(field.value as number) : [field?.value ?? []].flat().join('、')
