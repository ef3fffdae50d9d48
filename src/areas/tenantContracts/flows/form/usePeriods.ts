import { watch } from 'vue'
import type { ScatteredPeriod } from '@/areas/billPlan/api'
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { freeLength, lengthUnits } from '@/areas/billPlan/rules/dates'
import { isLaidOut, noSegments, PeriodMode, scatteredAgain, whyNoPeriods } from '@/areas/billPlan/rules/periods'
import { canGenerateRentalPeriod } from '@/areas/billPlan/rules/rentalPeriod'
import { lostRentsText } from '@/areas/billPlan/rules/stages'
import { pick, update } from '@/core/copy'
import { mention, toast } from '@/core/feedback'
import type { Fen } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { calcScatteredRent, splitRentPeriods } from '../../api/drafting'
import type { FormState } from './state'

/** The side with its rent; without one where that couldn't be had. */
export async function withAmount(side: ScatteredPeriod, price: Fen): Promise<ScatteredPeriod> {
  const worked = (await okReply(calcScatteredRent({ ...side, price })))?.data
  return { ...side, amount: worked?.amount, ratio: worked?.ratio }
}

/** Keeps the custom and the scattered periods in step with term, rent, payment period and layout. */
export function usePeriods({ form, fields, latest, typing, isFramework, isReady, variant }: FormState) {
  /** What the periods follow from. */
  function termsNow() {
    const { beginTime, endTime, price, periodMonth } = form
    return [beginTime, endTime, price, periodMonth, lengthUnits(freeLength(form))].join()
  }

  /** Lays them out for the present terms, unless they are. */
  async function follow(): Promise<void> {
    const terms = termsNow()
    if (isLaidOut(form) && form.laidOutFor === terms) return
    const { customizeInfoList: stages, rentalPeriodMode, periodMonth, scatteredInfoBefore, scatteredInfoAfter } = form
    const isWhole = !isFramework.value && canGenerateRentalPeriod(form)
    const sides = isWhole ? scatteredAgain(form) : []
    const isStaged = isWhole && rentalPeriodMode === PeriodMode.staged
    // Those of other terms must not be saved with these.
    const records = Object.fromEntries(sides.map(({ field, record }) => [field, record]))
    update(form, noSegments(), records, { laidOutFor: terms })
    // Rents that were agreed for some of them don't go in silence.
    const lost = lostRentsText(stages, isStaged ? undefined : '取消')
    if (lost) toast(lost, 3000)
    // The first ones that the department lays out for a new contract change nothing.
    const hadSides = Boolean(scatteredInfoBefore ?? scatteredInfoAfter)
    const tell = (text: string) => (stages.length || hadSides) && mention(text)

    if (sides.length) {
      const asked = Promise.all(sides.map(({ record }) => withAmount(record, form.price!)))
      await latest.run('periods', asked, records => {
        sides.forEach(({ field }, index) => (form[field] = records[index]))
        tell('零散租期已同步更改')
      })
    } else if (isStaged) {
      const free = pick(form, ['beginTime', 'endTime', 'periodMonth', 'freeYear', 'freeMonth', 'freeDays'])
      const request = splitRentPeriods({ ...free, price: form.price!, stagedList: [] })
      await latest.run('periods', okReply(request), reply => {
        form.customizeInfoList = reply?.data ?? []
        if (reply) tell('自定义付款周期已同步更改')
        else toast('请重新设置自定义付款周期')
      })
    } else if (!isWhole && periodMonth !== PAID_AT_ONCE)
      tell(hadSides ? '请重新设置零散租期' : '请重新设置自定义付款周期')
  }

  // A digit on the way to the rent lays out nothing.
  const isSettled = () => isReady.value && !typing.value && !variant.editsSigner
  watch(
    () => isSettled() && [termsNow(), form.rentalPeriodMode, form.zeroRentPeriod].join(),
    // Once for all that changes together.
    now => now && void latest.run('periods', Promise.resolve(), follow),
    { flush: 'sync' },
  )

  return {
    follow,
    /** A contract comes with periods for its terms. */
    begin: () => (form.laidOutFor ??= termsNow()),

    async edit(least: Fen) {
      const refusal = whyNoPeriods(form)
      if (refusal) return toast(refusal)
      await latest.settled()
      // A discount or the price rules may have granted a lower rent, which then holds for each stage.
      const floor = Math.min(least, form.price!)
      const config = fields.value.rentalPeriodDefaultConfig
      const layout = await open(
        'pages/contract/tenant/hierarchical',
        {},
        { terms: form, config, floor, hasRentFree: variant.hasRentFree },
      )
      if (layout) update(form, layout, { laidOutFor: termsNow() })
    },
  }
}
