import type { PlanGroup } from '@/areas/billPlan/api'
import { billsOf, carriedOf, ownBillsOf } from '@/areas/billPlan/rules/plan'
import { FeeDirection } from '@/areas/bills/codes'
import type { QuitLine } from '@/areas/endings/api'
import { netOf } from '@/areas/endings/rules/settlement'
import { sumOf } from '@/areas/bills/rules/amounts'
import { copyOf, update } from '@/core/copy'
import type { Fen } from '@/core/money'

/** What is due back to whoever leaves; nothing where it is they who owe. */
export const refundOf = (lines: readonly QuitLine[]): Fen => Math.max(-netOf(lines), 0)

/** How much of the refund the new bills take. */
export const carriedIn = (groups: readonly PlanGroup[]): Fen => sumOf(billsOf(groups), carriedOf)

/** The leaver's own bills, paid from the refund as far as it reaches, in the order in which they fall due. */
export function paidFrom(refund: Fen, planned: readonly PlanGroup[]): PlanGroup[] {
  const groups = planned.map(copyOf)
  for (const bill of ownBillsOf(groups).toSorted((one, other) => one.billDate.localeCompare(other.billDate))) {
    let share = Math.max(Math.min(bill.totalAmount, refund), 0)
    refund -= share
    for (const line of bill.billDetails) {
      const occurredMoney = line.feeDirection === FeeDirection.receive ? Math.min(line.amount, share) : 0
      if (occurredMoney) update(line, { isCarryOver: 1, occurredMoney })
      share -= occurredMoney
    }
  }
  return groups
}
