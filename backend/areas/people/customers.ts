import {
  checkBlackMember,
  enterpriseMemberview,
  getMemberAccountByPhone,
  listCustomerLable,
  listCustomerLableByPhone,
  riskControlRemindIntercept,
  searchenterpriseMember,
  searchPayers,
  searchTenantMember,
  tenantMemberview,
} from '@/areas/people/api/customers'
import { CustomerType } from '@/areas/people/codes'
import { isSamePerson } from './identity'
import type { Mark } from '@/core/marks'
import { withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { flag, page } from '../../queries'
import type { Store } from '../../store'
import type { Customer } from './model'
import { accountOf, customerTags, toEnterpriseMember, toMember } from './profiles'
import { isBlacklisted, riskOf } from './screening'

export type NewCustomer = Pick<Customer, 'tenantId' | 'name' | 'phone'> & Partial<Customer>

export const addCustomer = (store: Store, customer: NewCustomer): Customer =>
  store.customers.add({
    id: store.newId(),
    type: CustomerType.person,
    gender: 1,
    certificateType: 1,
    certificateNo: '',
    managerName: '',
    managerPhone: '',
    ...customer,
  })

export const customerOf = (store: Store, { customerId }: { customerId: string }): Customer =>
  store.customers.get(customerId)!

/** The person to call; for an enterprise, its contact person. */
export const contactOf = ({ type, name, phone, managerName, managerPhone }: Customer) =>
  type === CustomerType.enterprise ? { name: managerName, phone: managerPhone } : { name, phone }

/** Whether a corrected record is still about this customer: somebody else's name never reaches their other contracts. */
export const isStill = (customer: Customer, corrected: Pick<Customer, 'name' | 'phone' | 'certificateNo'>): boolean => {
  const isEnterprise = customer.type === CustomerType.enterprise
  const { name, certificateNo } = customer
  return isSamePerson({ name, certificateNo, phone: contactOf(customer).phone, isEnterprise }, corrected)
}

function search({ store, me }: Context, type: Customer['type'], keyword: string): Customer[] {
  return store.customers
    .all()
    .filter(
      customer =>
        customer.tenantId === me.enterprise.tenantId &&
        customer.type === type &&
        [customer.name, customer.phone, customer.certificateNo].some(text => text.includes(keyword)),
    )
}

const find = (context: Context, type: Customer['type'], id: string) =>
  search(context, type, '').find(customer => customer.id === id) ?? fail('客户不存在')

const byPhone = ({ store, me }: Context, phone: string) =>
  store.customers
    .all()
    .findLast(customer => customer.tenantId === me.enterprise.tenantId && contactOf(customer).phone === phone)

/** Customers are looked up, with their identity numbers, by those who name them in a record. */
export const partyMarks: Mark[] = [
  'mk_contract_tenant_tjdfyht',
  'mk_contract_tenant_moretjdfyht',
  'mk_contract_tenant_xq',
  'mk_contract_tenant_cz',
  'mk_contract_tenant_ckgrxx',
  'mk_contract_owner_tjht',
  'mk_contract_owner_ckgrxx',
  'mk_contract_reserve_tjyd',
  'mk_house_chec_in_xrz',
  'mk_house_chec_in_blrz',
  'mk_finance_bill_cfyk',
  'mk_finance_bill_cqtk',
  'mk_finance_bill_cygk',
  'mk_finance_bill_cxmk',
]

const persons = (context: Context, keyword = '') =>
  search(context, CustomerType.person, keyword).map(({ id, name, phone }) => ({ id, name, phone }))

export const customerHandlers = withRight(partyMarks, [
  answer(searchTenantMember, (query, context) => page(persons(context, query.fuzzyKeyword), query)),
  answer(searchPayers, (query, context) => page(persons(context, query.fuzzyKeyword), query).records),
  answer(tenantMemberview, ({ id }, context) => toMember(context.store, find(context, CustomerType.person, id))),
  answer(searchenterpriseMember, (query, context) =>
    page(
      search(context, CustomerType.enterprise, query.fuzzyKeyword).map(({ id, name, certificateNo }) => ({
        id,
        name,
        certificateNo,
      })),
      query,
    ),
  ),
  answer(enterpriseMemberview, ({ id }, context) =>
    toEnterpriseMember(context.store, find(context, CustomerType.enterprise, id)),
  ),
  answer(checkBlackMember, (query, { store, me }) => ({
    isBlack: flag(isBlacklisted(store, me.enterprise.tenantId, query)),
  })),
  answer(riskControlRemindIntercept, (query, { store }) => riskOf(store, query)),
  answer(getMemberAccountByPhone, ({ str }, context) =>
    accountOf(search(context, CustomerType.person, str).findLast(({ phone }) => phone === str)),
  ),
  answer(listCustomerLable, () => customerTags),
  answer(listCustomerLableByPhone, ({ phoneNum }, context) =>
    customerTags.filter(({ name }) => byPhone(context, phoneNum)?.profile?.customerLableList?.includes(name)),
  ),
])
