import type { ContractFee } from '@/areas/billPlan/api'
import { FeeDirection } from '@/areas/bills/codes'
import { PayCycle } from '@/areas/fees/codes'
import type { RentScheme } from '@/areas/houses/api/houses'
import { pick } from '@/core/copy'
import { depositGroup } from '@/core/dictionaries'

const has = (lines: readonly ContractFee[], { feeSubjectId }: ContractFee) =>
  lines.some(line => line.feeSubjectId === feeSubjectId)

/** The lists one after the other, each subject once. */
export const joinFees = (...lists: (readonly ContractFee[])[]): ContractFee[] =>
  lists.flat().reduce<ContractFee[]>((lines, line) => (has(lines, line) ? lines : [...lines, { ...line }]), [])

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
