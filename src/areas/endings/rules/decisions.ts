import { lineRights } from '@/areas/fees/rules/lineRights'
import { decision, jsonOr } from '@/core/decision'
import { AllowedWay } from '../codes'

export const allowedWays = decision('CONTRACT', 'CONTRACT_BASE_RULE', 'CONTRACT_BREAK_ALLOW_HANDLE_BILL', decided =>
  decided?.onOff === 0 ? [] : (jsonOr<number[] | null>(Object.values(AllowedWay))(decided) ?? []).map(Number),
)
export const quitLineRights = decision('CONTRACT', 'RENTER_CONTRACT', 'RENTER_BREAK_IS_ALLOW_EDIT_BILL', lineRights)
export const checkOutLineRights = decision('HOUSE', 'HOUSE_RULE', 'HOUSE_CHECKIN_QUIT_ALLOW_UPDATE_BILL', lineRights)
