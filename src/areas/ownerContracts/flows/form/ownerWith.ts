import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import type { OwnerDraft } from '../../rules/owner'
import {
  isFixed,
  payeeCertificate,
  payeeFields,
  proposedKind,
  proposedPayee,
  type OwnerChoices,
  type OwnerSetting,
  type ProposedOwner,
} from '../../rules/proposedOwner'

type Plain = Omit<OwnerDraft, keyof ProposedOwner>

/** The owner as a form shows and sends them: what was entered, and what follows from that. */
export function ownerWith(chosen: OwnerChoices, setting: () => OwnerSetting): OwnerDraft {
  const choices: Choices<Plain, ProposedOwner> = useChoices<Plain, ProposedOwner>(
    chosen,
    {
      certificateType: () => proposedKind('certificateType', owner, setting())!,
      principalIdType: () => proposedKind('principalIdType', owner, setting()),
      payeePaymentType: () => proposedKind('payeePaymentType', owner, setting()),
      payeeName: () => owner.name,
      ...proposeFrom(payeeFields, () => proposedPayee(owner)),
    },
    {
      together: [payeeCertificate],
      isFixed: field => isFixed(field, owner, setting()),
      typed: ['payeeName', 'payeePhone'],
    },
  )
  const owner: OwnerDraft = choices.form
  return owner
}
