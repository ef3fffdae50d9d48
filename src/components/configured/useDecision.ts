import { shallowRef, toValue, watch, type MaybeRefOrGetter, type Ref } from 'vue'
import { getBizDecision } from '@/core/api/configuration'
import type { DecisionRule } from '@/core/decision'
import { isOk, isServiceFailure, type CallOptions } from '@/core/request'
import { askUntilCome } from '../form/askUntilCome'

/** The gateway expects the department of these as `empId`. */
const namedOtherwise = /_MUST_RELATED$|^RENTER_EXTEND_IS_ALLOW_EDIT_LESSEE$/

/** `hasCome` is false where the connection was lost or the service broke down; the value is then as if nothing was decided. */
async function ask<Value>({ read, ...rule }: DecisionRule<Value>, deptId?: string, options?: CallOptions) {
  const department = namedOtherwise.test(rule.mark) ? { empId: deptId } : { deptId }
  const reply = await getBizDecision({ ...rule, ...department }, options).catch(() => undefined)
  return { value: read((isOk(reply) && reply?.data) || undefined), hasCome: !!reply && !isServiceFailure(reply) }
}

/** What the department has decided, or the company where none is named. */
export const askDecision = async <Value>(rule: DecisionRule<Value>, deptId?: string): Promise<Value> =>
  (await ask(rule, deptId)).value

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
    ([asked, department], _, onCleanup) => {
      if (deptId && department === undefined) return
      let isCurrent = true
      onCleanup(() => (isCurrent = false))
      askUntilCome(async options => {
        if (!isCurrent) return true
        const { value, hasCome } = await ask(asked, department, options)
        if (isCurrent) decided.value = value
        return hasCome
      })
    },
    { immediate: true },
  )
  return decided
}
