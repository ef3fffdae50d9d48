import { computed } from 'vue'
import type { CheckInFee } from '@/areas/fees/api'
import { WHOLE_SHARE } from '@/areas/fees/codes'
import type { HouseFee } from '@/areas/houses/rules/prices'
import { withChanges, type Change, type Likeness, type OpenChange } from '@/core/changes'
import { pick } from '@/core/copy'
import { moveFees, withHouseFees, type CheckInForm, type Days, type StayCosts } from '../rules/form'
import { RENT, useShares } from './useShares'

export interface FeeChanges {
  changes: Change<CheckInFee>[]
  /** Those of the stay when they were made. */
  days: Days
}

interface FeeSources {
  stay: () => StayCosts
  /** Those that don't depend on the house, with the days of the stay that they were made for. */
  own: () => Days & Pick<CheckInForm, 'otherFeeList'>
  ofHouse: () => readonly HouseFee[]
}

const saysSame =
  (...names: (keyof CheckInFee)[]) =>
  (one: CheckInFee, other: CheckInFee) =>
    names.every(name => one[name] === other[name])
const isKin = saysSame('feeSubjectId')
const likeness: Likeness<CheckInFee> = {
  isSame: saysSame('feeSubjectId', 'periodMonth', 'feeAmount'),
  isKin,
  // Beside another it is a second one, for a stay may have two of a subject.
  standsForKind: ({ beside }) => !beside?.length,
}
const untouched: Likeness<CheckInFee> = {
  isSame: saysSame('feeSubjectId', 'periodMonth', 'feeAmount', 'beginTime', 'endTime'),
  isKin,
}

/** What a stay costs besides the rent: as it is worked out, with what people did to it on top. */
export function useStayFees(chosen: { fees: FeeChanges | undefined }, { stay, own, ofHouse }: FeeSources) {
  const worked = computed(() => withHouseFees(stay(), moveFees(own().otherFeeList, own(), stay()), ofHouse()))
  const list = computed(() => {
    const { changes = [], days } = chosen.fees ?? {}
    const present = changes.map(({ to, ...change }) => ({ ...change, to: to && moveFees([to], days!, stay())[0] }))
    return withChanges(worked.value, present, likeness)
  })
  const keep = (changes: Change<CheckInFee>[]) =>
    void (chosen.fees = changes.length ? { changes, days: pick(stay(), ['beginTime', 'endTime']) } : undefined)

  const { shareOf, haveCome } = useShares(
    () => stay().contractId,
    () => [RENT, ...list.value.rows.map(({ line }) => line.feeSubjectId ?? '')],
  )
  const withShare = (fee: CheckInFee): CheckInFee => ({
    ...fee,
    bearPercent: stay().contractId ? (shareOf(fee.feeSubjectId) ?? fee.bearPercent) : WHOLE_SHARE,
  })

  return {
    lines: computed(() => list.value.rows.map(({ line }) => withShare(line))),
    open: computed(() => list.value.open),
    rentShare: () => shareOf(RENT),
    haveShares: haveCome,
    change: (lines: CheckInFee[]) => keep(list.value.edit(lines, untouched)),
    decide: (open: OpenChange<CheckInFee>, holds: boolean) => keep(list.value.decide(open, holds)),
  }
}
