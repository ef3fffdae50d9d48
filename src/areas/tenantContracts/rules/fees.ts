import type { ContractFee } from '@/areas/billPlan/api'
import { FeeDirection } from '@/areas/bills/codes'
import { AmountRule, PayCycle } from '@/areas/fees/codes'
import { isPropertyFee } from '@/areas/fees/rules/subjects'
import type { RentScheme } from '@/areas/houses/api/houses'
import type { Likeness } from '@/core/changes'
import { pick } from '@/core/copy'
import { depositGroup } from '@/core/dictionaries'
import { formatYuan, toFen } from '@/core/money'

const has = (lines: readonly ContractFee[], { feeSubjectId }: ContractFee) =>
  lines.some(line => line.feeSubjectId === feeSubjectId)

/** The lists one after the other, each subject once. */
export const joinFees = (...lists: (readonly ContractFee[])[]): ContractFee[] =>
  lists.flat().reduce<ContractFee[]>((lines, line) => (has(lines, line) ? lines : [...lines, { ...line }]), [])

/**
 * The company's settings keep their amounts in yuan, and leave open what each contract agrees on. Where nobody may fill it in,
 * nothing is charged.
 */
export const configuredFees = (lines: readonly ContractFee[] = []): ContractFee[] =>
  lines.map(line => {
    const open = line.unEditable === 1 ? 0 : undefined
    return { ...line, price: (line.price ?? '') === '' ? open : toFen(line.price) }
  })

/** One list of fees over another: a subject that both have takes the terms of `upper`. */
function layFees(lines: readonly ContractFee[], upper: readonly ContractFee[]): ContractFee[] {
  const updated = lines.map(line => {
    const theirs = upper.find(({ feeSubjectId }) => feeSubjectId === line.feeSubjectId)
    return theirs ? { ...line, ...pick(theirs, ['periodMonth', 'price', 'type', 'percent']), unEditable: 0 } : line
  })
  return joinFees(updated, upper)
}

export const withSchemeFees = (lines: readonly ContractFee[], scheme: RentScheme | undefined): ContractFee[] =>
  layFees(lines, scheme?.otherExpensesList ?? [])

/** With what a reservation has agreed. What the company has fixed stays. */
export function withReservedFees(lines: readonly ContractFee[], reserved: readonly ContractFee[]): ContractFee[] {
  const fixed = lines.filter(({ unEditable }) => unEditable === 1)
  const agreed = reserved.filter(fee => !has(fixed, fee))
  // A reservation needn't tell that it is the tenant who pays them.
  return layFees(
    lines,
    agreed.map(fee => ({ ...fee, feeDirection: fee.feeDirection ?? FeeDirection.receive })),
  )
}

/** One whose subject the company has given up since is known by its own line. */
const isDepositLine = (line: ContractFee, depositIds: readonly string[]) =>
  line.unchangeable || line.feeSubjectLable === depositGroup || depositIds.includes(line.feeSubjectId ?? '')

/** Deposits are paid once, and those that the contract before holds are not charged again. */
export const markDeposits = (
  lines: readonly ContractFee[],
  depositIds: readonly string[],
  carried: readonly ContractFee[] = [],
): ContractFee[] =>
  lines.map(line =>
    isDepositLine(line, depositIds)
      ? {
          ...line,
          periodMonth: PayCycle.once,
          unchangeable: true,
          ...(has(carried, line) && { unEditable: 1, isNotCalculate: 1 }),
        }
      : line,
  )

/** Those of a renewal's fees that the contract before, with the fees `former`, holds: its own record may not mark them. */
export const carriedDeposits = (
  lines: readonly ContractFee[],
  former: readonly ContractFee[],
  depositIds: readonly string[],
): ContractFee[] => lines.filter(line => line.isNotCalculate || (isDepositLine(line, depositIds) && has(former, line)))

/** The property fee, where it is worked out from the houses. */
export const followsHouses = (line: ContractFee) => line.type === AmountRule.automatic && isPropertyFee(line)

const termsOf = (line: ContractFee) => {
  const { type, periodMonth, feeDirection = FeeDirection.receive, percent, price } = line
  const amount = type === AmountRule.percentOfRent ? percent : followsHouses(line) ? undefined : price
  return [type, periodMonth, feeDirection, amount, line.beginTime, line.endTime].join()
}

/** A framework contract or the company's settings may leave an amount to be set on signing, unless it isn't charged again. */
export const isOpen = ({ type, price, isNotCalculate }: ContractFee): boolean =>
  !isNotCalculate && type === AmountRule.fixed && (price ?? '') === ''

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
  isSame: (one, other) => one.feeSubjectId === other.feeSubjectId && termsOf(one) === termsOf(other),
}

export function feeAmountText({ type, percent, price, periodMonth }: ContractFee, open = '待填写'): string {
  if (type === AmountRule.percentOfRent) return `租金的${percent ?? 0}%`
  if (price === undefined || price === null) return open
  return formatYuan(price) + (periodMonth === PayCycle.once || periodMonth === PayCycle.withFirstBill ? '' : '/月')
}

export const feeText = (fee: ContractFee) => `${fee.feeSubjectName} ${feeAmountText(fee)}`
