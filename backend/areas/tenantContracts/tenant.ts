/*
 * Takes the tenant from a contract form, checks them and keeps them as a customer. `readSigner`
 * restores masked numbers and then checks the certificate, `admitSigner` adds the blacklist and
 * the risk check, and `keepSigner` divides the result between customer and contract. Numbers have
 * to be restored first, because the blacklist check and the customer lookup work with the phone.
 * `keepSigner` checks nothing itself, so it should be given a signer that has been read already.
 */
import { CustomerType, Sex } from '@/areas/people/codes'
import type { ContractPayload } from '@/areas/tenantContracts/api/drafting'
import type { Companion, Signer } from '@/areas/tenantContracts/api/record'
import { certificateProblem } from '@/areas/tenantContracts/rules/people'
import { contactPhone, emptySigner } from '@/areas/tenantContracts/rules/record'
import { filledOf } from '@/core/copy'
import { maskPhone } from '@/core/phone'
import { fail } from '../../context'
import type { Store } from '../../store'
import { addCustomer, contactOf, customerOf } from '../people/customers'
import type { Customer } from '../people/model'
import { isBlacklisted, riskOf } from '../people/screening'
import type { TenantContract } from './model'

/** The records that a form was filled from. */
type Origin = { customerId: string; signer?: TenantContract['signer']; coResidents?: { phone: string }[] } | undefined

/** Staff who see numbers masked send them back so; those are the ones on record. */
export function unmasked(store: Store, signer: Signer, origins: Origin[]): Signer {
  // Gathers every number a form could have shown: the customer's, their manager's and those of the
  // people named with the contract. An origin that is undefined adds none.
  const known = origins.flatMap(origin => {
    if (!origin) return []
    const { phone, managerPhone } = customerOf(store, origin)
    const { togetherList = [], managerList = [] } = origin.signer ?? {}
    return [
      phone,
      managerPhone,
      ...[...togetherList, ...managerList, ...(origin.coResidents ?? [])].map(person => person.phone),
    ]
  })
  // A number without an asterisk passes as typed, and a missing one becomes an empty string. A
  // masked one is compared with the mask of each known number, and the first match wins, in the
  // order of `origins`; with no match the request fails.
  const whole = (phone = '') =>
    phone.includes('*') ? (known.find(one => maskPhone(one) === phone) ?? fail('手机号码格式不正确')) : phone
  const ofCompanion = (person: Companion) => ({ ...person, phone: whole(person.phone) })
  return {
    ...signer,
    phone: whole(signer.phone),
    managerPhone: whole(signer.managerPhone),
    togetherList: signer.togetherList.map(ofCompanion),
    managerList: signer.managerList.map(ofCompanion),
  }
}

type Signing = Pick<ContractPayload, 'contractSignerForm' | 'contractMedium' | 'modelType'>

/** The tenant of a request, once their certificate is in order. */
export function readSigner(store: Store, payload: Signing, origins: Origin[]): Signer {
  // The empty signer lies underneath, so fields that the form leaves out take its defaults.
  const signer = unmasked(store, { ...emptySigner(), ...payload.contractSignerForm }, origins)
  const problem = certificateProblem(signer)
  if (problem) fail(problem)
  return signer
}

/** The same of a new contract, once nothing speaks against them. */
export function admitSigner(store: Store, tenantId: string, payload: Signing, origins: Origin[]): Signer {
  const signer = readSigner(store, payload, origins)
  const isEnterprise = signer.customerType === CustomerType.enterprise
  // For a company it is the principal's id number that is screened, not the number of the
  // company's own certificate.
  const idCardNo = isEnterprise ? signer.principalIdNo : signer.certificateNo
  if (isBlacklisted(store, tenantId, { phone: contactPhone(signer), idCardNo })) fail('该用户已被加入黑名单')
  if (riskOf(store, { birthday: signer.birthday ?? null, certificateNo: idCardNo ?? null }).sign)
    fail('该用户触发风险拦截，不可签约')
  return signer
}

/**
 * Tenancy, type, name and contact phone must all agree. The same person with another phone is
 * therefore not found, and `keepSigner` adds a new customer for them.
 */
export const findCustomer = (store: Store, tenantId: string, signer: Signer): Customer | undefined =>
  store.customers
    .all()
    .find(
      customer =>
        customer.tenantId === tenantId &&
        customer.type === signer.customerType &&
        customer.name === signer.name &&
        contactOf(customer).phone === contactPhone(signer),
    )

/** The signer's record as a customer, made or brought up to date, and what stays with the contract alone. */
export function keepSigner(
  store: Store,
  tenantId: string,
  signer: Signer,
): { customerId: string; signer: TenantContract['signer'] } {
  const {
    customerType: type,
    name,
    phone,
    gender,
    certificateType,
    certificateNo,
    managerName,
    managerPhone,
    ...own
  } = signer
  // `own` goes to the contract whole, with its lists of people; the customer's profile gets the
  // same fields without those lists.
  const { togetherList, managerList, ...profile } = own
  const customer = findCustomer(store, tenantId, signer) ?? addCustomer(store, { tenantId, type, name, phone })
  // An existing customer is changed in place, so other contracts that refer to this record see the
  // new values too. Any gender but female, a missing one included, is stored as male.
  Object.assign(
    customer,
    filledOf({
      gender: gender === Sex.female ? Sex.female : Sex.male,
      certificateType,
      certificateNo,
      managerName,
      managerPhone,
    }),
  )
  // New values win, and entries of the profile that this form doesn't bring stay as they were.
  customer.profile = { ...customer.profile, ...filledOf(profile) }
  // People who come with an id keep it, so they can still be recognised after an edit; only new
  // ones are given one.
  const withId = (person: Companion) => ({ ...person, id: person.id ?? store.newId() })
  return {
    customerId: customer.id,
    signer: { ...own, togetherList: togetherList.map(withId), managerList: managerList.map(withId) },
  }
}
