/*
 * Lets the owner of a contract be edited in place and saved. Beginning takes the owner as the
 * record has it at that moment and prepares a form around it; saving checks the form, works out
 * the edit against that same owner, has the identity verified where the setting asks for it, sends
 * the edit and reloads the record. One ref holds the whole state: while it is undefined nothing is
 * being edited and there is no party. Saving therefore needs a begun edit.
 */
import { computed, shallowRef } from 'vue'
import { editOwnerSigner } from '@/areas/ownerContracts/api/operations'
import { OwnerStatus } from '@/areas/ownerContracts/codes'
import type { OwnerContract } from '@/areas/ownerContracts/flows/record'
import { mayEditUnsignedOwner } from '@/areas/ownerContracts/rules/decisions'
import type { OwnerFields } from '@/areas/ownerContracts/rules/fields'
import { sectionOrder } from '@/areas/ownerContracts/flows/form/sectionOrder'
import {
  isToBeVerified,
  useOwner,
  type OwnerParty,
  type OwnerSetting,
} from '@/areas/ownerContracts/flows/form/useOwner'
import { isShared } from '@/areas/ownerContracts/rules/form'
import { ownerOnRecord, toOwnerEdit, type OwnerDraft } from '@/areas/ownerContracts/rules/owner'
import { ContractMedium } from '@/areas/tenantContracts/codes'
import { parties } from '@/areas/contracts/rules/parties'
import { isVerified } from '@/areas/people/flows/identity'
import type { Held } from '@/areas/people/flows/usePerson'
import { rulingDepartment } from '@/areas/people/flows/ownStaff'
import { useDecision } from '@/components/configured/useDecision'
import { useForm } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import type { RecordState } from '@/components/frame/useRecord'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'

/** The owner's tab while it is edited. It works on a copy, which outlives every reload of the contract. */
export function useOwnerEdit(record: RecordState<OwnerContract>, fields: () => OwnerFields) {
  const setting = computed((): OwnerSetting => ({
    fields: fields(),
    isShared: Boolean(record.data && isShared(record.data)),
    isElectronic: record.data?.contractMedium === ContractMedium.electronic,
    isSaved: true,
  }))
  /** `before`: as they were when the edit began: whatever a colleague has added since stays. */
  const edited = shallowRef<{ before: OwnerContract['owner']; toParty: () => OwnerParty }>()
  /** Made anew where a draft has put back what was typed. */
  const party = computed(() => edited.value?.toParty())
  const { check } = useForm({}, sectionOrder)
  const allowsUnsigned = useDecision(mayEditUnsignedOwner, () => record.data && rulingDepartment(record.data.deptId))

  const mayEdit = computed(() => {
    const { status, isDelete } = record.data ?? {}
    // Besides the right to edit, the contract must be neither deleted nor void; one still to be
    // signed also needs the decision that rules its department.
    return (
      hasMark(parties.owner.rights.edit) &&
      !isDelete &&
      status !== OwnerStatus.void &&
      (status !== OwnerStatus.toSign || allowsUnsigned.value)
    )
  })

  const { busy, submit } = useSubmit(async () => {
    if (!check()) return
    const { id: contractId } = record.data!
    const { before } = edited.value!
    const owner = toOwnerEdit(party.value!.form, before)
    if (isToBeVerified(setting.value) && !(await isVerified(owner, before.certificateNo))) return
    // Each early return leaves the edit open with everything typed, so it can be corrected and
    // sent again.
    if (!(await okReply(editOwnerSigner({ ...owner, contractId })))) return
    toast('编辑成功')
    // Reloaded before the edit closes, so that the tab does not fall back to the former owner in
    // between.
    await record.reload()
    edited.value = undefined
  })

  return {
    party,
    setting,
    mayEdit,
    busy,
    submit,
    // Needs a record that has been loaded. Called again, it starts over from the current owner and
    // drops what was typed.
    begin() {
      const { owner: before, isProxy } = record.data!
      const known = ownerOnRecord(before, isProxy, before.fileDTOList)
      // Kept outside toParty on purpose of lasting: each party made anew gets this same object and
      // so finds what was typed. Created inside, it would be empty after every recomputation.
      const held: Held<OwnerDraft> = { typed: {} }
      const toParty = () =>
        useOwner(
          before.customerType,
          held,
          () => setting.value,
          () => known,
        )
      // A shallow ref notices only its own replacement, so the edit is set as one new object.
      edited.value = { before, toParty }
    },
    cancel: () => void (edited.value = undefined),
  }
}
