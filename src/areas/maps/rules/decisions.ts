/*
 * Decodes a decision into vacancy warning levels; whatever doesn't yield an array gives an empty
 * list.
 */
import { decision, jsonOr } from '@/core/decision'
import type { WarningLevel } from './vacancyFilters'

export const vacancyWarnings = decision('HOUSE', 'HOUSE_RULE', 'VACANT_HOUSE_FOREWARNING_STATUS_MARK', decided => {
  const levels = jsonOr<unknown>([])(decided)
  return Array.isArray(levels) ? (levels as WarningLevel[]) : []
})
