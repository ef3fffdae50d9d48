import { lineRights } from '@/areas/fees/rules/lineRights'
import { decision, ifOn, jsonOr } from '@/core/decision'
import { AllowedWay } from '../codes'

export const allowedWays = decision('CONTRACT', 'CONTRACT_BASE_RULE', 'CONTRACT_BREAK_ALLOW_HANDLE_BILL', decided =>
  decided?.onOff === 0 ? [] : (jsonOr<number[] | null>(Object.values(AllowedWay))(decided) ?? []).map(Number),
)
export const quitLineRights = decision('CONTRACT', 'RENTER_CONTRACT', 'RENTER_BREAK_IS_ALLOW_EDIT_BILL', lineRights)
export const checkOutLineRights = decision('HOUSE', 'HOUSE_RULE', 'HOUSE_CHECKIN_QUIT_ALLOW_UPDATE_BILL', lineRights)

/** The kinds of balance that move along in a room change, and whether staff may choose others. */
export const meterCarryOver = decision('CONTRACT', 'RENTER_CONTRACT', 'CHANGE_ROOM_DEVICE_CARRY_OVER', decided => {
  const { deviceList = [], isEdit } = jsonOr<{ deviceList?: unknown[]; isEdit?: unknown } | null>({})(decided) ?? {}
  return { deviceList: deviceList.map(Number), isEdit: Boolean(Number(isEdit)) }
})
/** A refund is read back to the staff member before it is sent. */
export const confirmsRefund = decision('CONTRACT', 'RENTER_CONTRACT', 'RENTER_CONTRACT_IS_POP_CONFIRM_REFUND', ifOn)
/** A normal quit that settles nothing needs the bills that are due paid first. */
export const needsBillsSettled = decision('CONTRACT', 'RENTER_CONTRACT', 'RENTER_BREAK_IS_NEED_SETTLED', ifOn)
