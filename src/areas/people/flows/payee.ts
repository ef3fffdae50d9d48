import { computed } from 'vue'
import { useDecision } from '@/components/configured/useDecision'
import { open } from '@/core/navigation'
import { mayEditPayee } from '../rules/decisions'
import type { PayeeField, QuitPayee, QuitPayeeSettings } from '../rules/payee'

/** Edits the payee of a contract's end on a screen of its own; undefined when the user went back. */
export const editQuitPayee = (payee: QuitPayee, fieldsObj: QuitPayeeSettings, subletDetailInfo?: QuitPayee) =>
  open('pages/contractSubcontract/tenant/rentCollectionInfo', {}, { payee, fieldsObj, subletDetailInfo })

const guarded: PayeeField[] = ['name', 'phone', 'idNo', 'accountType', 'cardType', 'accountNo', 'bank', 'branch']

/** The `locked` of a payee block, where the department forbids changing whom a bill pays. */
export function usePayeeLock(deptId: () => string | undefined) {
  const mayEdit = useDecision(mayEditPayee, deptId)
  return computed(() => (mayEdit.value ? [] : guarded))
}
