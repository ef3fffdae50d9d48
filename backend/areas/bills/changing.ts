import { billOperations, restrictionOf, type BillOperation } from '@/areas/bills/rules/billOperations'
import type { HeldMarks, Mark } from '@/core/marks'
import { holds, NO_RIGHT } from '../../checks'
import { fail, type Context } from '../../context'
import { findBill } from './guards'
import type { Bill } from './model'
import { toBillRecord } from './views'

const everyMark: HeldMarks = { has: () => true }

/** Lets nothing happen to a bill that its own screen wouldn't offer anybody. */
export function refuseRestricted(context: Context, bill: Bill): void {
  const restriction = restrictionOf(toBillRecord(context, bill))
  if (restriction) fail(restriction)
}

interface Asking {
  /** The right that counts, where it isn't the button's. */
  by?: Mark
  /** It is the person's turn to approve the bill, and they may correct it. */
  isEditable?: boolean
}

/** The bill, as long as the rule that draws its buttons offers the person this operation. */
export function billToChange(
  context: Context,
  id: string | undefined,
  operation: BillOperation,
  { by, isEditable }: Asking = {},
): Bill {
  const bill = findBill(context, id)
  const record = toBillRecord(context, bill)
  const offers = (marks: HeldMarks) =>
    billOperations(record, marks, { isEditable }).some(({ type }) => type === operation)
  if (!offers(everyMark)) fail(restrictionOf(record) ?? '账单状态已变化，不可进行此操作')
  return (by ? holds(context, by) : offers(context.me.marks)) ? bill : fail(NO_RIGHT)
}
