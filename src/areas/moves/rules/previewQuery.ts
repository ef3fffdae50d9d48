import { draftQuery } from '@/areas/tenantContracts/rules/planQueries'
import type { CarryOverQuery, MovePreviewQuery, NewContract } from '../api'
import type { MoveKind } from '../codes'
import { refundOf } from './carryOver'

/** From what the new bills are worked out, with what is due on the old contract. `mayCarry`: a refund can pay them. */
export function previewQuery(
  kind: MoveKind,
  payload: NewContract,
  { quitBillDetailList, isBreakDeduct }: CarryOverQuery,
  mayCarry = false,
): MovePreviewQuery {
  const { name, phone, managerPhone } = payload.contractSignerForm
  const hasRefund = kind === 'sublet' || refundOf(quitBillDetailList) > 0
  return {
    ...{ ...draftQuery(payload), name, phone, managerPhone, quitBillDetailList },
    ...(hasRefund && { isChangeRoom: 1, isBreakDeduct: mayCarry ? isBreakDeduct : undefined }),
  }
}
