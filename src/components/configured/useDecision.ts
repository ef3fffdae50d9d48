import { shallowRef, toValue, type MaybeRefOrGetter, type Ref } from 'vue'
import { getBizDecision } from '@/core/api/configuration'
import type { DecisionRule } from '@/core/decision'
import { okReply, type CallOptions } from '@/core/request'
import { askUntilCome } from '../form/askUntilCome'

/** The gateway expects the department of these as `empId`. */
const namedOtherwise = /_MUST_RELATED$|^RENTER_EXTEND_IS_ALLOW_EDIT_LESSEE$/

function ask<Value>({ read: _read, ...rule }: DecisionRule<Value>, deptId?: string, options?: CallOptions) {
  const department = namedOtherwise.test(rule.mark) ? { empId: deptId } : { deptId }
  return getBizDecision({ ...rule, ...department }, options)
}

/** What the department has decided, or the company where none is named. */
export const askDecision = async <Value>(rule: DecisionRule<Value>, deptId?: string): Promise<Value> =>
  rule.read((await okReply(ask(rule, deptId)))?.data)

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
    options => (deptId && department() === undefined ? undefined : ask(toValue(rule), department(), options)),
    reply => (decided.value = toValue(rule).read(reply?.data)),
    { on: [() => toValue(rule), department] },
  )
  return decided
}
