import type { DiffValues } from '@/areas/contracts/api'
import type { ContractFee } from '@/areas/billPlan/api'
import { AmountRule } from '@/areas/fees/codes'
import type { OwnerPayee, PersonDetails, Principal } from '@/areas/people/api/customers'
import { dictionaryEntries } from '../../core/dictionaries'
import type { Store } from '../../store'
import { customerOf } from '../people/customers'
import type { Terms } from '../tenantContracts/model'

type Signer = PersonDetails & Principal & OwnerPayee

const prefixed = (prefix: string, record: object): DiffValues =>
  Object.fromEntries(
    Object.entries(record).map(([key, value]) => [prefix + key[0]!.toUpperCase() + key.slice(1), value]),
  )

/** Nobody's gender, and the kind of a certificate without a number, say nothing. */
const withoutDefaults = <Party extends Signer>({
  principalGender,
  principalIdType,
  payeeIdType,
  ...signer
}: Party) => ({
  ...signer,
  principalGender: signer.managerName ? principalGender : undefined,
  principalIdType: signer.principalIdNo ? principalIdType : undefined,
  payeeIdType: signer.payeeIdNo ? payeeIdType : undefined,
})

/** A contract under the keys of the comparison: the details' `payPattern` is "contractPayPattern", `payeeName` "signerPayeeName". */
export function diffValues(
  store: Store,
  contract: Terms,
  details: { otherExpenses?: readonly ContractFee[] },
  signer: Signer,
): DiffValues {
  const { price, deposit, depositMonth, periodMonth } = contract
  const { type: customerType, profile: _profile, ...customer } = customerOf(store, contract)
  const fees = (details.otherExpenses ?? []).map(({ feeSubjectName, feeDirection, periodMonth, ...fee }) => ({
    feeSubjectName,
    feeDirection,
    periodMonth,
    price: fee.type === AmountRule.percentOfRent ? Math.round((price * (fee.percent ?? 0)) / 100) : fee.price,
  }))
  const hobbies = dictionaryEntries('hobby').filter(({ id }) => signer.interest?.includes(id))
  return structuredClone({
    ...prefixed('contract', { ...details, price, deposit, depositMonth, periodMonth }),
    ...prefixed('signer', withoutDefaults({ ...signer, ...customer, customerType })),
    contractOtherExpenses: JSON.stringify(fees),
    signerEducationName: dictionaryEntries('education').find(({ id }) => id === signer.educationId)?.name,
    signerInterest: hobbies.map(({ name }) => name).join('、'),
  })
}
