import { isLocked, isOutOfReach, type FieldSetting } from '@/core/fieldConfig'
import { defaultPayday, hasNumber, offeredPatterns, type Payday, type PaydayOption } from './payday'

export interface PaydaySetting extends FieldSetting {
  payPatternList: readonly PaydayOption[]
}

/** What a department sets about the bills of its contracts, with tenants and with owners. */
export interface BillSettings {
  isProduceRentDeposit?: FieldSetting
  freePeriodPosition?: FieldSetting
  payPattern: PaydaySetting
}

/** A lock that names no number would leave a day that nobody can fill in. */
export const isPaydayFixed = (setting: PaydaySetting, periodMonth: number): boolean =>
  isLocked(setting) && hasNumber(defaultPayday(setting.payPatternList, periodMonth))

/**
 * Whether the department leaves no choice of this field, or doesn't offer what was `chosen` under another one or for another
 * payment period.
 */
export function isBillTermFixed(
  field: string,
  { isProduceRentDeposit, freePeriodPosition, payPattern }: BillSettings,
  chosen: Payday,
  periodMonth: () => number,
): boolean {
  switch (field) {
    case 'isProduceRentDeposit':
      return isOutOfReach(isProduceRentDeposit)
    case 'freePeriodPosition':
      return isLocked(freePeriodPosition)
    case 'payPattern':
    case 'payPatternValue':
      return (
        isPaydayFixed(payPattern, periodMonth()) ||
        !offeredPatterns(payPattern.payPatternList, periodMonth()).some(type => type === chosen.payPattern)
      )
    default:
      return false
  }
}
