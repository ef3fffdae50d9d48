import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import type { SignerForm } from '../../rules/convert'
import {
  isSignerFixed,
  proposedFields,
  proposedSigner,
  type ProposedSigner,
  type SignerChoices,
} from '../../rules/defaults'
import type { ContractFields } from '../../rules/fields'

type Plain = Omit<SignerForm, keyof ProposedSigner>

/** The tenant as a form shows and sends them: what was filled in, and what the department's settings add to it. */
export function signerWith(
  chosen: SignerChoices,
  fields: () => ContractFields | undefined,
  known: () => Partial<SignerForm>,
): SignerForm {
  const choices: Choices<Plain, ProposedSigner> = useChoices<Plain, ProposedSigner>(
    chosen,
    proposeFrom(proposedFields, () => proposedSigner(chosen, fields(), known())),
    { isFixed: field => isSignerFixed(field, chosen, fields()) },
  )
  return choices.form
}
