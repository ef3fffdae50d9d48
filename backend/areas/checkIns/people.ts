/*
 * Takes a person from a request to a customer record. phonesOf gathers the numbers already known,
 * `admit` restores a masked number from them and tests certificate and blacklist, and keepCustomer
 * finds or adds the customer and has updateCustomer fill in the details. `admit` has to come
 * first, since keepCustomer matches by the full phone number.
 */
import type { Occupant } from '@/areas/checkIns/api'
import { certificateProblem } from '@/areas/checkIns/rules/checks'
import { fromOccupant, isEnterprise, sharedDetails, toContactFields } from '@/areas/checkIns/rules/person'
import { CustomerType, Sex } from '@/areas/people/codes'
import { filledOf } from '@/core/copy'
import { maskPhone } from '@/core/phone'
import { fail } from '../../context'
import type { Store } from '../../store'
import { addCustomer, contactOf, customerOf } from '../people/customers'
import type { Customer } from '../people/model'
import { isBlacklisted } from '../people/screening'

/**
 * Without a record the list is empty, and a masked number then can't be restored.
 */
export const phonesOf = (store: Store, record?: { customerId: string; coResidents?: Occupant[] }): string[] =>
  record ? [contactOf(customerOf(store, record)), ...(record.coResidents ?? [])].map(({ phone }) => phone) : []

/** Somebody of a request, once nothing speaks against them. A number that comes masked is one of the `known`. */
export function admit(store: Store, tenantId: string, sent: Occupant, known: string[]): Occupant {
  const { name = '', idNo = '', phone: typed = '' } = sent
  // The first known number that looks the same once masked is taken. If none does, the text goes
  // on as typed, asterisks included.
  const phone = typed.includes('*') ? (known.find(one => maskPhone(one) === typed) ?? typed) : typed
  // The files themselves are left out; a stay keeps only their ids, from which toRecord builds the
  // list again.
  const { fileList: _files, ...person } = { ...sent, name: name.trim(), idNo, phone }
  const problem = certificateProblem(person)
  if (problem) fail(problem)
  // Empty strings become undefined, so that a missing number isn't looked up as if it were one.
  if (isBlacklisted(store, tenantId, { phone: phone || undefined, idCardNo: idNo || undefined }))
    fail(`${person.name}已被加入黑名单`)
  return person
}

/** Brings the customer's record up to date, so that later forms can take it over. */
export function updateCustomer(customer: Customer, occupant: Occupant): void {
  const { name, phone, gender, idType: certificateType, idNo: certificateNo, fileIds } = occupant
  const { nation, birthday, maritalDate, interest, emergencyList, ...person } = fromOccupant(occupant)
  const [contact] = emergencyList
  // An enterprise is reached through its manager, so its phone goes into managerPhone and not into
  // `phone`.
  const contactFields = isEnterprise(occupant) ? { managerName: occupant.managerName, managerPhone: phone } : { phone }
  Object.assign(customer, filledOf({ name, certificateType, certificateNo, ...contactFields }))
  customer.gender = gender === Sex.female ? Sex.female : Sex.male
  // Later spreads win: new details replace stored ones, and the emergency contact is touched only
  // if the first of the list has a name.
  customer.profile = {
    ...customer.profile,
    ...filledOf({ ...sharedDetails(person), nation, birthday, maritalDate, interest, fileIds }),
    ...(contact?.name && toContactFields(contact)),
  }
}

export function keepCustomer(store: Store, tenantId: string, occupant: Occupant): Customer {
  const { name, phone, customerType: type = CustomerType.person } = occupant
  // All four have to agree, so a person who comes with a new phone number becomes a new customer
  // and the former record stays as it was.
  const isSame = (one: Customer) =>
    one.tenantId === tenantId && one.type === type && one.name === name && contactOf(one).phone === phone
  // The phone starts empty because updateCustomer decides which field it belongs in.
  const customer = store.customers.all().find(isSame) ?? addCustomer(store, { tenantId, type, name, phone: '' })
  updateCustomer(customer, occupant)
  return customer
}
