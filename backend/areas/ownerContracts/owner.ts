import type { OwnerSigner } from '@/areas/ownerContracts/api/record'
import { emptyOwner, isCompany, ownerCertificateProblem } from '@/areas/ownerContracts/rules/record'
import { emptySigner } from '@/areas/tenantContracts/rules/record'
import { maskPhone } from '@/core/phone'
import { fail } from '../../context'
import type { Store } from '../../store'
import { customerOf } from '../people/customers'
import { keepSigner } from '../tenantContracts/tenant'
import type { OwnerContract } from './model'

export const phoneFields = ['phone', 'managerPhone', 'payeePhone', 'emergencyPhone'] as const

/** All that a contract knows of its owner. */
export function ownerOf(store: Store, contract: OwnerContract): OwnerSigner {
  const {
    type: customerType,
    name,
    phone,
    gender,
    certificateType,
    certificateNo,
    managerName,
    managerPhone,
  } = customerOf(store, contract)
  const owner = { ...contract.signer, customerType, name, phone, gender, certificateType, certificateNo }
  return isCompany(owner) || contract.details.isProxy ? { ...owner, managerName, managerPhone } : owner
}

/** The owner of a request, once nothing speaks against them. Masked numbers are those of `origin`. */
export function admitOwner(store: Store, sent: OwnerSigner, origin: OwnerContract | undefined): OwnerSigner {
  const owner = { ...emptyOwner(), ...sent }
  const known = origin ? phoneFields.flatMap(field => ownerOf(store, origin)[field] ?? []) : []
  for (const field of phoneFields) {
    const phone = owner[field]
    if (phone?.includes('*')) owner[field] = known.find(one => maskPhone(one) === phone) ?? fail('手机号码输入错误!')
  }
  const problem = ownerCertificateProblem(owner)
  return problem ? fail(problem) : owner
}

/** The owner's record as a customer, made or brought up to date, and what stays with the contract alone. */
export function keepOwner(
  store: Store,
  tenantId: string,
  owner: OwnerSigner,
): Pick<OwnerContract, 'customerId' | 'signer'> {
  const { customerId } = keepSigner(store, tenantId, { ...emptySigner(), ...owner })
  const { managerName: _name, managerPhone: _phone, ...signer } = owner
  return { customerId, signer }
}
