import { computed, ref } from 'vue'
import { editOwnerSigner } from '@/areas/ownerContracts/api/operations'
import { OwnerStatus } from '@/areas/ownerContracts/codes'
import type { OwnerContract } from '@/areas/ownerContracts/flows/record'
import { mayEditUnsignedOwner } from '@/areas/ownerContracts/rules/decisions'
import type { OwnerFields } from '@/areas/ownerContracts/rules/fields'
import { ownerDraft, toOwnerEdit, type OwnerDraft } from '@/areas/ownerContracts/rules/owner'
import { parties } from '@/areas/contracts/rules/parties'
import { isVerified } from '@/areas/people/flows/identity'
import { rulingDepartment } from '@/areas/people/flows/ownStaff'
import { useDecision } from '@/components/configured/useDecision'
import { useForm } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import type { RecordState } from '@/components/frame/useRecord'
import { toast } from '@/core/feedback'
import { isRequired } from '@/core/fieldConfig'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'

/** The owner's tab while it is edited. It works on a copy, which outlives every reload of the contract. */
export function useOwnerEdit(record: RecordState<OwnerContract>, fields: () => OwnerFields) {
  const draft = ref<OwnerDraft>()
  const { check } = useForm({}, [])
  const allowsUnsigned = useDecision(mayEditUnsignedOwner, () => record.data && rulingDepartment(record.data.deptId))

  const mayEdit = computed(() => {
    const { status, isDelete } = record.data ?? {}
    return (
      hasMark(parties.owner.rights.edit) &&
      !isDelete &&
      status !== OwnerStatus.void &&
      (status !== OwnerStatus.toSign || allowsUnsigned.value)
    )
  })

  const { busy, submit } = useSubmit(async () => {
    if (!check()) return
    const { id: contractId, owner: before } = record.data!
    const owner = toOwnerEdit(draft.value!, before.fileDTOList)
    if (isRequired(fields().customerInfo.personal.certificateType) && !(await isVerified(owner))) return
    if (!(await okReply(editOwnerSigner({ ...owner, contractId })))) return
    toast('编辑成功')
    await record.reload()
    draft.value = undefined
  })

  return {
    draft,
    mayEdit,
    busy,
    submit,
    begin: () => (draft.value = ownerDraft(record.data!.owner, record.data!.isProxy)),
  }
}
