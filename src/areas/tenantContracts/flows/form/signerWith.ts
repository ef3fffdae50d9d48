import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import type { Fen } from '@/core/money'
import type { SignerForm } from '../../rules/convert'
import {
  isSignerFixed,
  proposedFields,
  proposedSigner,
  type ProposedSigner,
  type SignerChoices,
} from '../../rules/defaults'
import type { ContractFields } from '../../rules/fields'
import { payable } from '../../rules/rent'

type Proposed = ProposedSigner & Pick<SignerForm, 'payablePrice'>
type Plain = Omit<SignerForm, keyof Proposed>

/**
 * The tenant as a form shows and sends them: what was filled in, and what the department's settings add to it. With `rent`,
 * what they would pay without a subsidy follows that.
 */
export function signerWith(
  chosen: SignerChoices,
  fields: () => ContractFields | undefined,
  known: () => Partial<SignerForm>,
  rent?: () => Fen | undefined,
): SignerForm {
  const choices: Choices<Plain, Proposed> = useChoices<Plain, Proposed>(
    chosen,
    {
      ...proposeFrom(proposedFields, () => proposedSigner(chosen, fields(), known())),
      payablePrice: () => rent && payable(rent(), chosen.subsidyPrice),
    },
    { isFixed: field => (field === 'payablePrice' ? !!rent : isSignerFixed(field, chosen, fields())) },
  )
  return choices.form
}
