import { watch } from 'vue'
import type { ScatteredPeriod } from '@/areas/billPlan/api'
import { freeLength, lengthUnits } from '@/areas/billPlan/rules/dates'
import { lostRentsText } from '@/areas/billPlan/rules/stages'
import { pick, update } from '@/core/copy'
import { toast } from '@/core/feedback'
import type { Fen } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { calcScatteredRent, splitRentPeriods } from '../../api/drafting'
import {
  isLaidOut,
  noSegments,
  PeriodMode,
  planRefresh,
  scatteredAgain,
  sidesOf,
  whyNoPeriods,
  type PeriodLayout,
} from '@/areas/billPlan/rules/periods'
import { layoutOf } from '../../rules/proposedTerms'
import { resolveRentalPeriodDefaultAfterDeptChange } from '@/areas/billPlan/rules/rentalPeriod'
import type { FormState } from './state'

/** The side with its rent; without one where that couldn't be had. */
export async function withAmount(side: ScatteredPeriod, price: Fen): Promise<ScatteredPeriod> {
  const worked = (await okReply(calcScatteredRent({ ...side, price })))?.data
  return { ...side, amount: worked?.amount, ratio: worked?.ratio }
}

export type Periods = ReturnType<typeof usePeriods>

/** Keeps the custom and the scattered periods in step with term, rent and payment period. */
export function usePeriods({ form, fields, latest, isFramework, variant, release }: FormState) {
  const config = () => fields.value.rentalPeriodDefaultConfig

  /** What the periods follow from. */
  function termsNow() {
    const { beginTime, endTime, price, periodMonth } = form
    return [beginTime, endTime, price, periodMonth, lengthUnits(freeLength(form))].join()
  }
  /** Those that stand there are for these terms. */
  const note = (terms = termsNow()) => void (form.laidOutFor = terms)
  /** The same of those that the contract came with: kept in the form, it would pass for what a draft was laid out for. */
  let begunFor: string | undefined
  const laidOutFor = () => form.laidOutFor ?? begunFor

  function rebuildScattered(tell: (text: string) => void) {
    const sides = scatteredAgain(form)
    for (const { field, record } of sides) form[field] = record
    const asked = termsNow()
    return latest.run('periods', Promise.all(sides.map(({ record }) => withAmount(record, form.price!))), records => {
      sides.forEach(({ field }, index) => (form[field] = records[index]))
      note(asked)
      tell('零散租期已同步更改')
    })
  }

  /** Rents that were agreed for some of them don't go in silence. */
  function dropStages() {
    const lost = lostRentsText(form.customizeInfoList, '取消')
    if (lost) toast(lost, 3000)
    form.customizeInfoList = []
  }

  function rebuildStages(tell: (text: string) => void) {
    const lost = lostRentsText(form.customizeInfoList)
    const terms = pick(form, ['beginTime', 'endTime', 'periodMonth', 'freeYear', 'freeMonth', 'freeDays'])
    const asked = termsNow()
    const request = splitRentPeriods({ ...terms, price: form.price!, stagedList: [] })
    return latest.run('periods', okReply(request), reply => {
      // Stages of other terms must not be saved with these.
      form.customizeInfoList = reply?.data ?? []
      note(asked)
      if (reply && lost) toast(lost, 3000)
      else tell(reply ? '自定义付款周期已同步更改' : '请重新设置自定义付款周期')
    })
  }

  async function refresh(notifies = true): Promise<void> {
    if (isFramework.value) return
    // The first ones that the department lays out for a new contract change nothing.
    const areFirst = laidOutFor() === undefined
    const tell = (text: string) => notifies && !areFirst && toast(text)
    latest.drop('periods')
    switch (planRefresh(form)) {
      case 'reset':
        return dropStages()
      case 'scattered':
        // They may stand there from a slip to a term that had no room for scattered periods.
        dropStages()
        return rebuildScattered(tell)
      case 'custom':
        return rebuildStages(tell)
      case 'clear':
        if (form.customizeInfoList.length) tell('请重新设置自定义付款周期')
        if (form.scatteredInfoBefore ?? form.scatteredInfoAfter) tell('请重新设置零散租期')
        return void update(form, noSegments())
    }
  }

  /** Makes the periods of the layout that holds now. */
  function layOut() {
    dropStages()
    update(form, noSegments())
    return refresh(false)
  }

  // The department's usual layout is for new signings only.
  watch(
    () => form.signType,
    () => isLaidOut(form) || void layOut(),
    { flush: 'sync' },
  )

  /** A contract keeps its periods as long as the department offers their kind. */
  const adopt = () => (isLaidOut(form) ? undefined : layOut())

  return {
    refresh,
    layOut,
    adopt,
    begin: () => void (begunFor = termsNow()),

    /** For a form that comes back as it was left: the session may have ended before they had followed the last change. */
    resume() {
      const isEven = !form.customizeInfoList.length && !sidesOf(form.zeroRentPeriod).length
      const haveFollowed = isEven || laidOutFor() === termsNow()
      return haveFollowed || !isLaidOut(form) ? adopt() : refresh(false)
    },

    /** Another department lays contracts out in its own way. True when periods that were `before` it go with that. */
    followDepartment(before: Pick<PeriodLayout, 'rentalPeriodMode' | 'zeroRentPeriod'>): boolean {
      if (variant.follows)
        update(form, layoutOf(resolveRentalPeriodDefaultAfterDeptChange({ config: config(), form }).state!))
      else release('rentalPeriodMode')
      const isSame = form.rentalPeriodMode === before.rentalPeriodMode && form.zeroRentPeriod === before.zeroRentPeriod
      return !isSame && before.rentalPeriodMode !== PeriodMode.even
    },

    async edit(least: Fen) {
      const refusal = whyNoPeriods(form)
      if (refusal) return toast(refusal)
      await latest.settled()
      // A discount or the price rules may have granted a lower rent, which then holds for each stage.
      const floor = Math.min(least, form.price!)
      const input = { terms: form, config: config(), floor, hasRentFree: variant.hasRentFree }
      const layout = await open('pages/contract/tenant/hierarchical', {}, input)
      if (!layout) return
      update(form, layout)
      note()
    },
  }
}
