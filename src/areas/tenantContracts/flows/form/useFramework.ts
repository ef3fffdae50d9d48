import { computed } from 'vue'
import { copyOf, update } from '@/core/copy'
import type { Fen } from '@/core/money'
import { okReply } from '@/core/request'
import { getTenantContractView, type FrameworkEntry } from '../../api/record'
import { frameworkDeposit, frameworkText, grantsDeposit, noFramework } from '../../rules/framework'
import { detailsIn } from '../../rules/record'
import type { AgreedRent, RentChoice } from '../../rules/rentChoice'
import type { FormState } from './state'
import type { Periods } from './usePeriods'

interface Rent {
  agreed(): AgreedRent | undefined
  choose(rentBy: RentChoice): void
  chooseListed(before?: Fen): void
  restartDeposit(): void
}

/** The framework contract that a contract is signed under, and what it grants. */
export function useFramework({ form, latest, release }: FormState, periods: Periods, rent: Rent) {
  const grantedDeposit = computed(() =>
    form.frameworkId ? frameworkDeposit(form.contractFeeBearerDetail, form.price ?? 0, form.depositMonth) : undefined,
  )

  /** A deposit that was filled in holds for its months, unless the framework contract grants something off it. */
  function followMonths(before: number) {
    if (form.depositMonth !== before || grantsDeposit(form.contractFeeBearerDetail)) rent.restartDeposit()
  }

  /** Takes over the framework contract's terms. A renewal under it keeps its own deposit and fees where those name none. */
  function linkFramework(framework: FrameworkEntry) {
    return latest.run('framework', okReply(getTenantContractView({ id: framework.id })), reply => {
      if (!reply?.data) return
      const isRenewed = form.frameworkId === framework.id
      const before = { depositMonth: form.depositMonth, agreed: rent.agreed() }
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
      rent.choose({ by: 'framework', agreed: before.agreed })
      if (!isRenewed || form.depositMonth !== before.depositMonth) followMonths(before.depositMonth)
      return periods.refresh(false)
    })
  }

  function unlinkFramework() {
    const { price, depositMonth } = form
    const { feeBearer: _bearer, ...unlinked } = noFramework()
    update(form, unlinked, { granted: undefined })
    release('feeBearer')
    rent.chooseListed(price)
    followMonths(depositMonth)
  }

  return { grantedDeposit, linkFramework, unlinkFramework }
}
