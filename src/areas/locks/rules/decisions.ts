import type { Decision } from '@/core/api/configuration'
import { decision, ifOn, jsonOr, numberOr } from '@/core/decision'
import type { PwdType } from '../codes'

/** The charge, in percent, from which on a door lock counts as low. A company that has emptied it wants no warning. */
export const lowBattery = decision('SMART_DEVICE', 'DOOR_LOCK', 'DOOR_LOCK_LOW_BATTERY_WARNING', decided =>
  decided ? numberOr(0)(decided) : 5,
)

/** How staff at work may get in; undefined where they may not. */
function allowedWays(decided: Decision | undefined): PwdType[] | undefined {
  if (!ifOn(decided)) return undefined
  return (
    jsonOr<{ pwdTypeList?: unknown[] } | null>({})(decided)?.pwdTypeList?.map(type => Number(type) as PwdType) ?? []
  )
}

export const workOrderAccess = decision('AFTER_RENT', 'AFTER_RENT_PROCESS', 'WORK_ORDER_LOCK_GET_PASSWORD', allowedWays)
export const inspectionAccess = decision(
  'INSPECTION',
  'HOUSE_INSPECTION',
  'HOUSE_INSPECTION_LOCK_GET_PASSWORD',
  allowedWays,
)
