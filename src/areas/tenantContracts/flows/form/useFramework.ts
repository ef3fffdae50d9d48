import { computed } from 'vue'
import { typedIn } from '@/components/form/typed'
import { copyOf, pick, update } from '@/core/copy'
import type { Fen } from '@/core/money'
import { okReply } from '@/core/request'
import { getTenantContractView, type FrameworkEntry } from '../../api/record'
import { frameworkDeposit, frameworkText, noFramework } from '../../rules/framework'
import type { DraftForm } from '../../rules/proposedTerms'
import { detailsIn } from '../../rules/record'
import type { AgreedRent, RentChoice } from '../../rules/rentChoice'
import type { FormState } from './state'
import type { Periods } from './usePeriods'

interface Rent {
  agreed(): AgreedRent | undefined
  choose(rentBy: RentChoice): void
  former(): RentChoice | undefined
  giveBack(price?: Fen): void
}

const payment = ['depositMonth', 'periodMonth'] as const
const payday = ['payPattern', 'payPatternValue'] as const

/** The framework contract that a contract is signed under, and what it grants. */
export function useFramework({ form, latest, isChosen, release }: FormState, periods: Periods, rent: Rent) {
  const chosen: NonNullable<DraftForm['unlinked']> = typedIn(form)

  const grantedDeposit = computed(() =>
    form.frameworkId ? frameworkDeposit(form.contractFeeBearerDetail, form.price ?? 0, form.depositMonth) : undefined,
  )

  /** Takes over the framework contract's terms. A renewal under it keeps its own deposit and fees where those name none. */
  function linkFramework(framework: FrameworkEntry) {
    return latest.run('framework', okReply(getTenantContractView({ id: framework.id })), reply => {
      if (!reply?.data) return
      if (!form.frameworkId) form.unlinked = pick(chosen, [...payment, ...payday])
      const [agreed, before] = [rent.agreed(), rent.former()]
      const { feeBearer, contractFeeBearerDetail: detail } = detailsIn(copyOf(reply.data.renterContractViewDTO))
      update(form, {
        frameworkId: framework.id,
        frameworkAddress: frameworkText(framework),
        contractFeeBearerDetail: detail,
        granted: { ...detail, feeBearer },
      })
      release('feeBearer')
      if (detail.periodMonth) release('periodMonth')
      if (detail.payPattern) release('payPattern')
      rent.choose({ by: 'framework', agreed, before })
      return periods.resume()
    })
  }

  function unlinkFramework() {
    const { price, deposit, depositMonth, periodMonth, unlinked: own = {} } = form
    const hadDeposit = isChosen('deposit')
    const { feeBearer: _bearer, ...none } = noFramework()
    update(form, none, { granted: undefined, unlinked: undefined })
    release('feeBearer')
    update(chosen, !isChosen('periodMonth') && pick(own, payment), !isChosen('payPattern') && pick(own, payday))
    rent.giveBack(price)
    // One that was filled in beside the grants stays.
    if (hadDeposit && form.depositMonth === depositMonth) form.deposit = deposit
    if (form.periodMonth !== periodMonth) void periods.refresh()
  }

  return { grantedDeposit, linkFramework, unlinkFramework }
}
