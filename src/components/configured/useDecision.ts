import { shallowRef, toValue, type MaybeRefOrGetter, type Ref } from 'vue'
import { getBizDecision } from '@/core/api/configuration'
import type { DecisionRule } from '@/core/decision'
import { isOk, type CallOptions } from '@/core/request'
import { askUntilCome } from '../form/askUntilCome'

/** The gateway expects the department of these as `empId`. */
const namedOtherwise = /_MUST_RELATED$|^RENTER_EXTEND_IS_ALLOW_EDIT_LESSEE$/

function requestDecision<Value>({ read: _read, ...rule }: DecisionRule<Value>, deptId?: string, options?: CallOptions) {
  const department = namedOtherwise.test(rule.mark) ? { empId: deptId } : { deptId }
  return getBizDecision({ ...rule, ...department }, options)
}

/**
 * What the department has decided, or the company where none is named. Rejects where the connection is lost: what follows may
 * be about money or rights, and mustn't rest on a guess. A service that doesn't tell has decided nothing: it may never tell.
 */
export async function askDecision<Value>(
  rule: DecisionRule<Value>,
  deptId?: string,
  options?: CallOptions,
): Promise<Value> {
  const reply = await requestDecision(rule, deptId, { silent: true, ...options })
  return rule.read(isOk(reply) ? reply.data : undefined)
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
  const department = () => deptId?.()
  askUntilCome(
    options =>
      deptId && department() === undefined ? undefined : requestDecision(toValue(rule), department(), options),
    reply => (decided.value = toValue(rule).read(reply?.data)),
    { on: [() => toValue(rule), department] },
  )
  return decided
}
