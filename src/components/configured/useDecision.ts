import { shallowRef, toValue, watch, type MaybeRefOrGetter, type Ref } from 'vue'
import { getBizDecision } from '@/core/api/configuration'
import type { DecisionRule } from '@/core/decision'
import { okReply } from '@/core/request'

/** The gateway expects the department of these as `empId`. */
const namedOtherwise = /_MUST_RELATED$|^RENTER_EXTEND_IS_ALLOW_EDIT_LESSEE$/

/** What the department has decided, or the company where none is named. */
export async function askDecision<Value>({ read, ...rule }: DecisionRule<Value>, deptId?: string): Promise<Value> {
  const department = namedOtherwise.test(rule.mark) ? { empId: deptId } : { deptId }
  return read((await okReply(getBizDecision({ ...rule, ...department })))?.data ?? undefined)
}

/**
 * The same for a screen; until the answer has come, it reads as if nothing was decided.
 * With `deptId` it follows the department, and waits while that is undefined.
 */
export function useDecision<Value>(
  rule: MaybeRefOrGetter<DecisionRule<Value>>,
  deptId?: () => string | undefined,
): Readonly<Ref<Value>> {
  const decided = shallowRef(toValue(rule).read(undefined))
  watch(
    [() => toValue(rule), () => deptId?.()],
    async ([asked, department], _, onCleanup) => {
      if (deptId && department === undefined) return
      let isCurrent = true
      onCleanup(() => (isCurrent = false))
      const value = await askDecision(asked, department)
      if (isCurrent) decided.value = value
    },
    { immediate: true },
  )
  return decided
}
