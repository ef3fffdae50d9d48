import type { FrameworkAmendment } from '@/areas/tenantContracts/api/changes'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { occupantShares } from '@/areas/tenantContracts/rules/framework'
import { requireRight } from '../../checks'
import { fail, type Context } from '../../context'
import { feeSubjects } from '../billPlan/generator'
import { recordChange } from '../contracts/history'
import { findContract } from '../tenantContracts/actions'
import type { TenantContract } from '../tenantContracts/model'
import { whyNoChange } from './amending'
import { tenantSide } from './sides'

function termsOf({ begin, end, details }: TenantContract) {
  const { depositMonth, periodMonth, payPattern, payPatternValue, ...more } = details.contractFeeBearerDetail
  const { notSelectFeeBearer, smartDeviceFeeBearer } = more
  const { feeSubjectBearerDetailList = [], checkInOtherFeeList = [], checkInDiscountList = [] } = more
  return {
    ...{ beginTime: begin, endTime: end, depositMonth, periodMonth, payPattern, payPatternValue },
    ...{ feeBearer: details.feeBearer, notSelectFeeBearer, smartDeviceFeeBearer, feeSubjectBearerDetailList },
    ...{ checkInOtherFeeList, checkInDiscountList },
  }
}

/** The new terms hold for what is signed under the contract from now on. */
export function amendFrameworkTerms(context: Context, amendment: FrameworkAmendment): void {
  const { store, me } = context
  const { beginTime, endTime, feeBearer, contractFeeBearerDetail: detail, fileIdList: fileIds } = amendment
  requireRight(context, tenantSide.rights.change)
  const contract = findContract(context, amendment.id)
  if (contract.modelType !== ContractModel.framework) fail('框架合同不存在')
  const refusal = whyNoChange(context, contract)
  if (refusal) fail(refusal)

  const before = termsOf(contract)
  tenantSide.takeTerm(store, contract, { newBeginTime: beginTime, newEndTime: endTime })
  Object.assign(contract.details, { feeBearer, contractFeeBearerDetail: detail })
  const subjectIds = feeSubjects.map(({ id }) => id)
  Object.assign(contract, {
    begin: beginTime,
    end: endTime,
    occupantShares: occupantShares(contract.details, subjectIds),
  })
  recordChange(store, { contractId: contract.id, empId: me.employee.empId, fileIds }, before, termsOf(contract))
}
