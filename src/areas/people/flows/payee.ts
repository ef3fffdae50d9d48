import { computed } from 'vue'
import { useDecision } from '@/components/configured/useDecision'
import { mayEditPayee } from '../rules/decisions'
import type { PayeeField } from '../rules/payee'

const guarded: PayeeField[] = ['name', 'phone', 'idNo', 'accountType', 'cardType', 'accountNo', 'bank', 'branch']

/** The `locked` of a payee block, where the department forbids changing whom a bill pays. */
export function usePayeeLock(deptId: () => string | undefined) {
  const mayEdit = useDecision(mayEditPayee, deptId)
  return computed(() => (mayEdit.value ? [] : guarded))
}
