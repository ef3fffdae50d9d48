import { computed } from 'vue'
import { useAnswer } from '@/components/form/useLookup'
import { getBizDecision, type DecisionQuery } from '@/core/api/configuration'
import { isServiceFailure } from '@/core/request'

const ticking = { bizPoint: 'FINANCE_BILL', mark: 'FINANCE_BILL_ALLOW_COST_DETAIL_CHECK', module: 'FINANCE' }
const USUAL_TYPES = '[1,2,3,4]'

/**
 * Asks one decision: by default, for which types of business a fee line may be ticked as received or paid.
 * Until the company has answered, that isn't allowed.
 */
export function useBizDecision({ params = ticking, bizType }: { params?: DecisionQuery; bizType: string }) {
  const answer = useAnswer(async options => {
    const reply = await getBizDecision(params, options)
    // However often a service breaks down, it has allowed nothing.
    if (isServiceFailure(reply)) throw new Error(reply.msg)
    return reply
  })
  return {
    bizInfo: computed(() => (answer.value ? answer.value.data : { value: '' })),
    selectCheckPayReceive: computed(
      () =>
        !!answer.value &&
        params.mark === ticking.mark &&
        String(answer.value.data?.value || USUAL_TYPES).includes(bizType),
    ),
  }
}
