/*
 * Puts two customers into a store and signs a framework contract for the second, the company. The
 * tenancy, employee and department come from one sample administrator, so everything seeded
 * belongs together. The customer has to be added before the signing, which refers to it by id, and
 * the fee terms are built by `forEmployees` with subjects looked up in the generator's list.
 */
import { FeeBearer, DiscountType, FrameworkAmount, PayCycle } from '@/areas/fees/codes'
import { CustomerType } from '@/areas/people/codes'
import { PayPattern, AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import type { FeeBearerDetail } from '@/areas/tenantContracts/api/record'
import { BearerSide, ContractModel } from '@/areas/tenantContracts/codes'
import { feeSubjectTag } from '@/core/dictionaries'
import { addDays, addMonths, at, today } from '../../clock'
import type { Store } from '../../store'
import { sampleEmployee } from '../approvals/seed'
import { feeSubjects } from '../billPlan/generator'
import { addCustomer } from '../people/customers'
import { signTenantContract } from './actions'

/**
 * `wanted` may be a subject's name or its tag. The lookup is asserted to succeed, so a value that
 * matches neither throws here at the destructuring.
 */
function subject(wanted: string) {
  const { id, name } = feeSubjects.find(({ name, tag }) => name === wanted || tag === wanted)!
  return { feeSubjectId: id, feeSubjectName: name }
}

/**
 * A function, so that each call builds fresh lists and no two contracts share one.
 */
const forEmployees = (): FeeBearerDetail => ({
  depositMonth: 1,
  periodMonth: 1,
  payPattern: PayPattern.dayOfMonth,
  payPatternValue: 10,
  checkInOtherFeeList: [
    {
      ...subject('服务费'),
      periodMonth: PayCycle.withRent,
      amountType: FrameworkAmount.fixed,
      amountValue: 10_000,
      discountType: DiscountType.amountOff,
      discountValue: 4000,
      isModify: 0,
    },
  ],
  checkInDiscountList: [
    {
      ...subject(feeSubjectTag.rent),
      feeSubjectTag: feeSubjectTag.rent,
      discountType: DiscountType.tenths,
      discountValue: 900,
    },
    {
      ...subject(feeSubjectTag.deposit),
      feeSubjectTag: feeSubjectTag.deposit,
      discountType: DiscountType.tenths,
      discountValue: 0,
    },
  ],
  notSelectFeeBearer: BearerSide.occupant,
})

/** Those who have no room yet: a company whose people rent under its framework contract, and a tenant who isn't wanted back. */
export function seedTenants(store: Store): void {
  const { tenantId, empId, deptId } = sampleEmployee(store, 'administrator')
  addCustomer(store, { tenantId, name: '钱守义', phone: '13900004444', isBlacklisted: true })
  // Kept in a variable because the contract below needs its id; the blacklisted tenant above signs
  // nothing.
  const company = addCustomer(store, {
    tenantId,
    type: CustomerType.enterprise,
    name: '杭州澄川网络科技有限公司',
    phone: '',
    certificateType: 5,
    certificateNo: '91330106MA2KD8T57X',
    managerName: '蒋文澜',
    managerPhone: '13900005566',
  })
  // The term began 60 days ago and runs 24 months with both ends included: one that begins on 1
  // March ends on the last day of February two years later.
  const begin = addDays(today(store), -60)
  signTenantContract(at(store, begin), {
    tenantId,
    roomIds: [],
    modelType: ContractModel.framework,
    customerId: company.id,
    begin,
    end: addDays(addMonths(begin, 24), -1),
    price: 0,
    deposit: 0,
    depositMonth: AMOUNT_OF_ITS_OWN,
    signEmpId: empId,
    details: { deptId, feeBearer: FeeBearer.occupant, contractFeeBearerDetail: forEmployees() },
    plan: { billInfos: [] },
  })
}
