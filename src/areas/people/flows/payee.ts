import { computed, toRaw } from 'vue'
import { useDecision } from '@/components/configured/useDecision'
import { typedIn } from '@/components/form/typed'
import { withoutDraft } from '@/components/form/useDraft'
import { mayEditPayee } from '../rules/decisions'
import { filledFields, readPayee, type PayeeField, type PayeeLayout } from '../rules/payee'

const guarded: PayeeField[] = ['name', 'phone', 'idNo', 'accountType', 'cardType', 'accountNo', 'bank', 'branch']

/** The `locked` of a payee block, where the department forbids changing whom a bill pays. */
export function usePayeeLock(deptId: () => string | undefined) {
  const mayEdit = useDecision(mayEditPayee, deptId)
  return computed(() => (mayEdit.value ? [] : guarded))
}

const entered = new WeakMap<object, Set<PayeeField>>()

/** What was typed before a session was lost, and has come back. */
function restoredIn(record: object, layout: PayeeLayout): PayeeField[] {
  const before = withoutDraft(record)
  if (!before) return []
  const [known, typed] = [JSON.parse(before) as object, typedIn(record)].map(one => readPayee(one, layout))
  return filledFields(typed!).filter(field => typed![field] !== known![field])
}

/** The fields that the user has filled in. They are theirs to correct, whatever is locked, also once their rows were out of sight. */
export function enteredIn(record: object, layout: PayeeLayout): Set<PayeeField> {
  const fields = entered.get(toRaw(record)) ?? new Set(restoredIn(record, layout))
  entered.set(toRaw(record), fields)
  return fields
}
