/*
 * Puts a contract under a framework contract and takes it out again. Linking loads the framework's
 * view, writes its terms into the form, releases choices made before and then has the rent go by
 * the framework, with the rent choice beneath kept as `over`. Unlinking blanks those terms and
 * goes back to that choice.
 */
import { computed } from 'vue'
import { copyOf, update } from '@/core/copy'
import { okReply } from '@/core/request'
import { getTenantContractView, type FrameworkEntry } from '../../api/record'
import { frameworkDeposit, frameworkText, noFramework } from '../../rules/framework'
import { detailsIn } from '../../rules/record'
import type { RentChoice } from '../../rules/rentChoice'
import type { FormState } from './state'

interface Rent {
  beneath(): RentChoice | undefined
  choose(rentBy: RentChoice | undefined): void
}

/** The framework contract that a contract is signed under, and what it grants. */
export function useFramework({ form, latest, release }: FormState, rent: Rent) {
  // Undefined without a framework; a missing price counts as 0.
  const grantedDeposit = computed(() =>
    form.frameworkId ? frameworkDeposit(form.contractFeeBearerDetail, form.price ?? 0, form.depositMonth) : undefined,
  )

  /** Takes over the framework contract's terms. A renewal under it keeps its own deposit and fees where those name none. */
  function linkFramework(framework: FrameworkEntry) {
    return latest.run('framework', okReply(getTenantContractView({ id: framework.id })), reply => {
      if (!reply?.data) return
      const over = rent.beneath()
      const { feeBearer, contractFeeBearerDetail: detail } = detailsIn(copyOf(reply.data.renterContractViewDTO))
      update(form, {
        frameworkId: framework.id,
        frameworkAddress: frameworkText(framework),
        contractFeeBearerDetail: detail,
        granted: { ...detail, feeBearer },
      })
      release('feeBearer')
      // These two are released only if the framework names them: with `periodMonth` 3 and no
      // `payPattern`, the pay pattern stays as chosen.
      if (detail.periodMonth) release('periodMonth')
      if (detail.payPattern) release('payPattern')
      release('deposit')
      rent.choose({ by: 'framework', over })
    })
  }

  function unlinkFramework() {
    const over = rent.beneath()
    // The bearer isn't blanked with the rest, but released below.
    const { feeBearer: _bearer, ...none } = noFramework()
    update(form, none, { granted: undefined })
    release('feeBearer')
    rent.choose(over)
  }

  return { grantedDeposit, linkFramework, unlinkFramework }
}
