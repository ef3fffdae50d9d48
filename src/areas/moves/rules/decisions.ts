import { decision, jsonOr, unlessOff, type DecisionRule } from '@/core/decision'
import type { Decision } from '@/core/api/configuration'

/** Whether what is due back on the old contract pays bills of the new one: usually, only where staff say so, or never. */
export const carryOver = decision(
  'CONTRACT',
  'RENTER_CONTRACT',
  'RENTER_CONTRACT_CHANGE_ROOM_CARRY_OVER',
  (decided): 'usual' | 'onRequest' | 'never' =>
    typeof decided?.onOff !== 'number' ? 'onRequest' : decided.onOff ? 'usual' : 'never',
)

export interface NewBillRights {
  edit: boolean
  /** They may be marked as paid. */
  settles: boolean
}

const newBillRights = (decided: Decision | undefined): NewBillRights => ({
  edit: unlessOff(decided),
  settles: String(decided?.value) !== '0',
})

export const contractBillRights: DecisionRule<NewBillRights> = decision(
  'CONTRACT',
  'RENTER_CONTRACT',
  'RENTER_ADD_IS_ALLOW_EDIT_BILL',
  newBillRights,
)

export const stayBillRights = decision('HOUSE', 'HOUSE_RULE', 'HOUSE_CHECKIN_ALLOW_UPDATE_BILL', newBillRights)

/** Whether anything may be settled on the spot in this type of business. */
export const allowsTicking = (type: number) =>
  decision('FINANCE', 'FINANCE_BILL', 'FINANCE_BILL_ALLOW_COST_DETAIL_CHECK', decided =>
    [jsonOr<unknown>([type])(decided)].flat().map(Number).includes(type),
  )
