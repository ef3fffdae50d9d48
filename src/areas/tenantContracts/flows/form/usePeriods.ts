import type { ScatteredPeriod } from '@/areas/billPlan/api'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import type { Fen } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { calcScatteredRent, splitRentPeriods } from '../../api/drafting'
import {
  evenLayout,
  noSegments,
  planRefresh,
  scatteredRecord,
  sideFields,
  sidesOf,
  whyNoPeriods,
} from '../../rules/periods'
import {
  resolveConfiguredEchoRentalPeriod,
  resolveRentalPeriodDefault,
  resolveRentalPeriodDefaultAfterDeptChange,
  type RentalPeriodState,
} from '../../rules/rentalPeriod'
import type { FormState } from './state'

/** The side with its rent; without one where that couldn't be had. */
export async function withAmount(side: ScatteredPeriod, price: Fen): Promise<ScatteredPeriod> {
  const worked = (await okReply(calcScatteredRent({ ...side, price })))?.data
  return { ...side, amount: worked?.amount, ratio: worked?.ratio }
}

export type Periods = ReturnType<typeof usePeriods>

/** Keeps the custom and the scattered periods in step with term, rent and payment period. */
export function usePeriods({ form, fields, latest, isStored, isFramework, variant }: FormState) {
  /** The department's default waits for complete terms. */
  let isDefaultPending = !isStored
  const config = () => fields.value.rentalPeriodDefaultConfig

  function rebuildScattered(tell: (text: string) => void) {
    const sides = sidesOf(form.zeroRentPeriod).map(side => ({
      field: sideFields[side],
      record: scatteredRecord(side, form, form[sideFields[side]]),
    }))
    for (const { field, record } of sides) form[field] = record
    return latest.run('periods', Promise.all(sides.map(({ record }) => withAmount(record, form.price!))), records => {
      sides.forEach(({ field }, index) => (form[field] = records[index]))
      tell('零散租期已同步更改')
    })
  }

  function rebuildStages(tell: (text: string) => void) {
    const { beginTime, endTime, price, periodMonth, freeYear, freeMonth, freeDays } = form
    const request = splitRentPeriods({
      beginTime,
      endTime,
      price: price!,
      periodMonth,
      freeYear,
      freeMonth,
      freeDays,
      stagedList: [],
    })
    return latest.run('periods', okReply(request), reply => {
      // Stages of other terms must not be saved with these.
      form.customizeInfoList = reply?.data ?? []
      tell(reply ? '自定义付款周期已同步更改' : '请重新设置自定义付款周期')
    })
  }

  function applyState({ mode, zeroRentPeriod }: RentalPeriodState) {
    isDefaultPending = false
    update(form, noSegments(), { rentalPeriodMode: mode, zeroRentPeriod })
    return refresh(false)
  }

  async function refresh(notifies = true): Promise<void> {
    if (isFramework.value) return
    const tell = (text: string) => notifies && toast(text)
    latest.drop('periods')
    switch (planRefresh(form)) {
      case 'reset':
        isDefaultPending = false
        return void update(form, evenLayout())
      case 'scattered':
        return rebuildScattered(tell)
      case 'custom':
        return rebuildStages(tell)
      case 'clear':
        if (form.customizeInfoList.length) tell('请重新设置自定义付款周期')
        if (form.scatteredInfoBefore ?? form.scatteredInfoAfter) tell('请重新设置零散租期')
        return void update(form, noSegments())
      case 'pendingDefault': {
        const state = isDefaultPending && resolveRentalPeriodDefault({ config: config(), form }).state
        if (state) return applyState(state)
      }
    }
  }

  return {
    refresh,

    /** With whole terms the layout was settled before, also where that is an even one. */
    keepAsLeft: () => void (isDefaultPending &&= planRefresh(form) === 'clear'),

    /** Another kind of contract begins with the department's default again. */
    restart() {
      isDefaultPending = !isStored
      update(form, evenLayout())
    },

    /** A contract keeps its periods as long as the department offers their kind; a renewal has them worked out anew. */
    async adopt(isRenewal: boolean) {
      const source = { ...form, custom: form.rentalPeriodMode }
      const { shouldKeepDetails, state } = resolveConfiguredEchoRentalPeriod({ source, config: config() })
      isDefaultPending = false
      if (isRenewal || !shouldKeepDetails) await applyState(state)
    },

    followDepartment: () => applyState(resolveRentalPeriodDefaultAfterDeptChange({ config: config(), form }).state!),

    async edit(floor: Fen) {
      const refusal = whyNoPeriods(form)
      if (refusal) return toast(refusal)
      await latest.settled()
      const input = { terms: form, config: config(), floor, hasRentFree: variant.hasRentFree }
      const layout = await open('pages/contract/tenant/hierarchical', {}, input)
      if (!layout) return
      isDefaultPending = false
      update(form, layout)
    },
  }
}
