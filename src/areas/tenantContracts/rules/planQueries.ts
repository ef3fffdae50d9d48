import type { CouponHolder } from '@/areas/coupons/api'
import { formatDate, parseDate, type DateValue } from '@/core/date'
import type { ContractPayload, PlanQuery } from '../api/drafting'
import type { ContractRecord, ContractView } from '../api/record'
import { ContractModel, SigningKind } from '../codes'
import { contactPhone } from './record'

// By what the gateway works out bills that are still to be made. It wants moments there, not days.

const moment = (day: DateValue | undefined) => formatDate(day, 'start') || undefined

/** A contract that is drawn up. */
export function draftQuery(payload: Omit<ContractPayload, 'houseIdList'>): PlanQuery {
  const { contractSignerForm: signer } = payload
  const { isSelectTalent, talentCategory, talentEducationId, politicalOutlook, isHaveHouse } = signer
  const { payablePrice, subsidyPrice } = signer
  return {
    ...payload,
    ...{ isSelectTalent, talentCategory, talentEducationId, politicalOutlook, isHaveHouse, payablePrice, subsidyPrice },
    beginTime: moment(payload.beginTime),
    endTime: moment(payload.endTime),
    predictBeginTime: moment(payload.predictBeginTime),
    predictEndTime: moment(payload.predictEndTime),
    signDate: payload.signTime,
    // Of an enterprise's framework contract it wants no phone.
    phone: payload.modelType === ContractModel.framework ? signer.phone : contactPhone(signer),
  }
}

/** Further houses of a contract that exists, on its terms. */
export function additionQuery(
  { renterContractViewDTO, contractSigner }: ContractView,
  houseIdList: string[],
): PlanQuery {
  const { id, beginTime, endTime, predictEndTime, signTime, houseId, contractPid, deptId } = renterContractViewDTO
  const { price, deposit, depositMonth, periodMonth, payPattern, payPatternValue, zeroRentPeriod } =
    renterContractViewDTO
  const { signType, modelType, contractType, signArea, transactionChannel, downPaymentBillDate } = renterContractViewDTO
  const { isUseBook, isProduceRentDeposit, isRevertSign } = renterContractViewDTO
  return {
    ...{ contractId: id, isReset: 0, houseIdList, houseId, contractPid, deptId, phone: contactPhone(contractSigner) },
    ...{ price, deposit, depositMonth, periodMonth, payPattern, payPatternValue, zeroRentPeriod },
    ...{ signType, modelType, contractType, signArea, transactionChannel, downPaymentBillDate },
    ...{ isUseBook, isProduceRentDeposit, isRevertSign },
    beginTime: moment(beginTime),
    endTime: moment(endTime),
    predictEndTime: moment(predictEndTime),
    signDate: formatDate(signTime),
  }
}

/** The further time of a framework contract: its own record as it came, from its present end on. */
export function durationQuery(contract: ContractRecord, endTime: number): PlanQuery {
  const { otherExpenseDTOList: _fees, frameworkId: _id, frameworkContract: _framework, ...record } = contract
  return { ...record, signType: SigningKind.furtherTime, beginTime: contract.endTime, endTime }
}

/** Whose coupons can be laid on the bills of a contract, drawn up or saved, and on which terms. */
export function couponHolderOf(
  terms: Omit<CouponHolder, 'phone' | 'beginTime' | 'endTime'> & Record<'beginTime' | 'endTime', DateValue>,
  signer: Parameters<typeof contactPhone>[0],
): CouponHolder {
  const { houseId, signTime, price, periodMonth, signType, transactionChannel } = terms
  return {
    phone: contactPhone(signer),
    ...{ houseId, signTime, price, periodMonth, signType, transactionChannel },
    beginTime: parseDate(terms.beginTime)?.getTime(),
    endTime: parseDate(terms.endTime)?.getTime(),
  }
}
