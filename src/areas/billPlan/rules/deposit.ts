import { isFilled } from '@/core/copy'
import type { Fen } from '@/core/money'
import { AMOUNT_OF_ITS_OWN } from '../codes'
import type { Payment } from './payment'

/** So many rents of deposit, paid every so many months. Some are left blank. */
interface PaymentPreset {
  deposit?: number
  periodType?: number
  default?: number
}

export interface PaymentSetting {
  /** 0: any pair can be chosen, and the first of the second list may be the usual one. Otherwise only those of the first list. */
  depositPeriodTypeDiy: number
  depositPeriodTypeList_01?: PaymentPreset[]
  depositPeriodTypeList_02?: PaymentPreset[]
}

export const usualPayment: Payment = { depositMonth: 1, periodMonth: 3 }

/** The pairs that a department limits the choice to, beside the house's `own`, and the one that a form begins with. */
export function paymentsIn(
  { depositPeriodTypeDiy: isLimited, ...lists }: PaymentSetting,
  own: readonly Payment[] = [],
): { offered?: Payment[]; usual?: Payment } {
  const list = isLimited ? lists.depositPeriodTypeList_01 : lists.depositPeriodTypeList_02?.slice(0, 1)
  // No deposit at all is a choice, too.
  const presets = (list ?? []).filter(({ deposit, periodType }) => isFilled(deposit) && periodType)
  const pair = ({ deposit, periodType }: PaymentPreset) => ({
    depositMonth: Number(deposit),
    periodMonth: Number(periodType),
  })
  const offered = isLimited ? [...own, ...presets.map(pair)] : []
  const usual = presets.findLast(preset => Number(preset.default) === 1) ?? (isLimited ? presets[0] : undefined)
  return { offered: offered.length ? offered : undefined, usual: usual && pair(usual) }
}

/** So many rents. An amount of its own is for staff to fill in. */
export const depositFor = <Rent extends Fen | undefined>(rent: Rent, depositMonth: number): Rent | Fen =>
  depositMonth === AMOUNT_OF_ITS_OWN ? 0 : rent && rent * depositMonth

interface Deposit {
  deposit?: Fen
  depositMonth: number
}

/** The deposit was agreed by itself, and outlives another rent. */
const isOwnDeposit = ({ deposit, depositMonth }: Deposit, rent: Fen = 0): boolean =>
  depositMonth === AMOUNT_OF_ITS_OWN || (deposit !== undefined && deposit !== depositFor(rent, depositMonth))

/**
 * An agreed deposit stays for its months: beside the rent that it was agreed for, and where it was agreed by itself, beside
 * any. Of one that follows the houses' prices (`mayBeOwn` is false), nothing tells that it was.
 */
export const depositStays = (
  agreed: Deposit & { price?: Fen },
  depositMonth: number,
  isSameRent: boolean,
  mayBeOwn = true,
): boolean => agreed.depositMonth === depositMonth && (isSameRent || (mayBeOwn && isOwnDeposit(agreed, agreed.price)))

/** For the contract after one whose rent rose. */
export const depositAfter = (terms: Deposit, firstRent: Fen | undefined, lastRent: Fen): Fen | undefined =>
  isOwnDeposit(terms, firstRent) ? terms.deposit : depositFor(lastRent, terms.depositMonth)
