import type { ContractFee } from '@/areas/billPlan/api'
import { FeeDirection } from '@/areas/bills/codes'
import { AmountRule, PayCycle } from '@/areas/fees/codes'
import { isPropertyFee } from '@/areas/fees/rules/subjects'
import type { Likeness } from '@/core/changes'
import { isFilled } from '@/core/copy'
import { formatYuan, toFen } from '@/core/money'

/**
 * The company's settings keep their amounts in yuan, and leave open what each contract agrees on. Where nobody may fill it in,
 * nothing is charged.
 */
export const configuredFees = (lines: readonly ContractFee[] = []): ContractFee[] =>
  lines.map(line => ({
    ...line,
    price: isFilled(line.price) || line.unEditable === 1 ? toFen(line.price) : undefined,
  }))

/** The property fee, where it is worked out from the houses. */
export const followsHouses = (line: ContractFee) => line.type === AmountRule.automatic && isPropertyFee(line)

const termsOf = (line: ContractFee) => {
  const { feeSubjectId, type, periodMonth, feeDirection = FeeDirection.receive, percent, price } = line
  const amount = type === AmountRule.percentOfRent ? percent : followsHouses(line) ? undefined : price
  return [feeSubjectId, type, periodMonth, feeDirection, amount, line.beginTime, line.endTime].join()
}

/** A framework contract or the company's settings may leave an amount to be set on signing, unless it isn't charged again. */
export const isOpen = ({ type, price, isNotCalculate }: ContractFee): boolean =>
  !isNotCalculate && type === AmountRule.fixed && !isFilled(price)

/** Why nobody may change or remove it; empty where they may. */
export function lockOf(line: ContractFee): string {
  const { isNotCalculate, unEditable, isModify, discountType } = line
  if (isNotCalculate) return '该费用已由原合同转入'
  // An amount that was filled in here has lost the framework contract's discount, and can be corrected.
  if (isModify === 0 && discountType !== undefined && !isOpen(line)) return '该费用由框架合同约定，不可修改'
  return unEditable === 1 ? '当前数据不可修改以及删除' : ''
}

/** A contract has one line for each subject. What was added by hand has its own terms, whatever is proposed by now. */
export const feeLikeness: Likeness<ContractFee> = {
  standsForKind: () => true,
  isFixed: line => Boolean(lockOf(line)),
  isKin: (one, other) => one.feeSubjectId === other.feeSubjectId,
  isSame: (one, other) => termsOf(one) === termsOf(other),
}

export function feeAmountText({ type, percent, price, periodMonth }: ContractFee, open = '待填写'): string {
  if (type === AmountRule.percentOfRent) return `租金的${percent ?? 0}%`
  if (price === undefined) return open
  return formatYuan(price) + (periodMonth === PayCycle.once || periodMonth === PayCycle.withFirstBill ? '' : '/月')
}

export const feeText = (fee: ContractFee) => `${fee.feeSubjectName} ${feeAmountText(fee)}`
