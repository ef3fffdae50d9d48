import {
  addKingdeeCustomer,
  searchKingdeeEnterprises,
  searchKingdeePersons,
  searchTianyanchaEnterprises,
  syncKingdeeEnterprise,
  type BookSearch,
  type Found,
  type RegisteredCompany,
} from '@/areas/people/api/books'
import { CertificateKind, CustomerType } from '@/areas/people/codes'
import { parseIdCardNo } from '@/core/identity'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { page } from '../../queries'
import { addCustomer, partyMarks } from './customers'
import type { Customer } from './model'

// The company's customers stand in for its books, and a few made-up companies for the public register.

const register: RegisteredCompany[] = [
  {
    name: '杭州岚屿设计有限公司',
    creditCode: '91330108MA2H0C7L3Q',
    legalPersonName: '顾明舟',
    phone: '0571-86001234',
    regStatus: '存续',
  },
  { name: '杭州拾穗餐饮管理有限公司', creditCode: '91330102MA2J4R9P6D', legalPersonName: '谭若溪', regStatus: '存续' },
  {
    name: '上海栖木贸易有限公司',
    creditCode: '91310112MA1GC5W28N',
    legalPersonName: '贺一鸣',
    phone: '021-64005678',
    regStatus: '注销',
  },
]

const booked = ({ store, me }: Context, type: Customer['type']) =>
  store.customers.all().filter(customer => customer.tenantId === me.enterprise.tenantId && customer.type === type)

function found<Row extends { name: string }>(rows: Row[], query: BookSearch): Found<Row> {
  const matches = page(
    rows.filter(({ name }) => name.includes(query.name)),
    query,
  )
  return matches.total ? { data: matches } : {}
}

export const bookHandlers = withRight(partyMarks, [
  answer(searchKingdeePersons, (query, context) =>
    found(
      booked(context, CustomerType.person).map(({ name, phone, certificateNo }) => ({
        name,
        bizpartner_phone: phone,
        idno: certificateNo,
      })),
      query,
    ),
  ),
  answer(searchKingdeeEnterprises, (query, context) =>
    found(
      booked(context, CustomerType.enterprise).map(({ name, certificateNo, profile }) => ({
        name,
        societycreditcode: certificateNo,
        artificialperson: profile?.legalPersonName,
      })),
      query,
    ),
  ),
  answer(searchTianyanchaEnterprises, query => found(register, query)),

  answer(syncKingdeeEnterprise, ({ societyCreditCode: certificateNo }, context) => {
    const known = booked(context, CustomerType.enterprise).find(company => company.certificateNo === certificateNo)
    if (known) return { success: true, data: { number: known.id } }
    const { name, legalPersonName, regStatus } = register.find(({ creditCode }) => creditCode === certificateNo) ?? {}
    if (!name || regStatus !== '存续') return { fail: true, message: '该企业不存在或已注销，无法同步' }
    const { id } = addCustomer(context.store, {
      tenantId: context.me.enterprise.tenantId,
      type: CustomerType.enterprise,
      name,
      phone: '',
      certificateType: CertificateKind.creditCode,
      certificateNo,
      profile: { legalPersonName },
    })
    return { success: true, data: { number: id } }
  }),

  answer(addKingdeeCustomer, ({ name, phone, idNo: certificateNo }, context) => {
    const identity = parseIdCardNo(certificateNo)
    if (!name || !phone || !identity) return { fail: true, message: '客户名称、电话或身份证号不正确' }
    const known = booked(context, CustomerType.person).find(person => person.certificateNo === certificateNo)
    const { id } = known
      ? Object.assign(known, { name, phone })
      : addCustomer(context.store, {
          tenantId: context.me.enterprise.tenantId,
          name,
          phone,
          certificateNo,
          gender: identity.gender,
        })
    return { success: true, data: { number: id } }
  }),
])
