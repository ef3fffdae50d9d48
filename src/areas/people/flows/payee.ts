import { computed, toRaw } from 'vue'
import { useDecision } from '@/components/configured/useDecision'
import { mayEditPayee } from '../rules/decisions'
import { filledFields, type Payee, type PayeeField } from '../rules/payee'

const guarded: PayeeField[] = ['name', 'phone', 'idNo', 'accountType', 'cardType', 'accountNo', 'bank', 'branch']

/**
 * The `locked` of a payee block, where the department forbids changing whom a bill pays: what is `known` of them. The rest
 * was filled in here, perhaps before the session ended.
 */
export function usePayeeLock(deptId: () => string | undefined, known: () => Payee) {
  const mayEdit = useDecision(mayEditPayee, deptId)
  return computed(() => (mayEdit.value ? [] : guarded.filter(field => filledFields(known()).includes(field))))
}

const entered = new WeakMap<object, Set<PayeeField>>()

/** The fields that the user has filled in. They are theirs to correct, whatever is locked, also once their rows were out of sight. */
export function enteredIn(record: object): Set<PayeeField> {
  const fields = entered.get(toRaw(record)) ?? new Set()
  entered.set(toRaw(record), fields)
  return fields
}
