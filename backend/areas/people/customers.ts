import type { EnterpriseMember, Member, MemberQuery } from '../../../src/areas/people/api/customers'
import { fail, type Context, type Handlers } from '../../context'
import { page } from '../../queries'
import type { Store } from '../../store'
import type { Customer } from '../business/model'

const PERSON = 1
const ENTERPRISE = 2

export type NewCustomer = Pick<Customer, 'tenantId' | 'name' | 'phone'> & Partial<Customer>

export const addCustomer = (store: Store, customer: NewCustomer): Customer =>
  store.business.customers.add({
    id: store.newId(),
    type: PERSON,
    gender: 1,
    certificateType: 1,
    certificateNo: '',
    managerName: '',
    managerPhone: '',
    ...customer,
  })

export const customerOf = (store: Store, { customerId }: { customerId: string }): Customer =>
  store.business.customers.get(customerId)!

/** Whom to call: of an enterprise, who speaks for it. */
export const contactOf = ({ type, name, phone, managerName, managerPhone }: Customer) =>
  type === ENTERPRISE ? { name: managerName, phone: managerPhone } : { name, phone }

function search({ store, me }: Context, type: Customer['type'], keyword: string): Customer[] {
  return store.business.customers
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

export const customerHandlers: Handlers = {
  '/users/tenant_member/search': (query: MemberQuery, context) =>
    page(
      search(context, PERSON, query.fuzzyKeyword ?? '').map(({ id, name, phone }) => ({ id, name, phone })),
      query,
    ),
  '/users/tenant_member/view': ({ id }: { id: string }, context): Member => find(context, PERSON, id),
  '/users/enterprise_member/search': (query: MemberQuery, context) =>
    page(
      search(context, ENTERPRISE, query.fuzzyKeyword ?? '').map(({ id, name, certificateNo }) => ({
        id,
        name,
        certificateNo,
      })),
      query,
    ),
  '/users/enterprise_member/view': ({ id }: { id: string }, context): EnterpriseMember => find(context, ENTERPRISE, id),
}
