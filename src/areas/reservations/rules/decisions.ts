import { decision, ifOn, jsonOr, numberOr, unlessOff } from '@/core/decision'
import { PaySignOrder } from '../codes'

export const paySignOrder = decision('CONTRACT', 'CONTRACT_BASE_RULE', 'BOOKING_PAY_SIGN_DECISION', decided =>
  ifOn(decided) ? numberOr(PaySignOrder.any)(decided) : PaySignOrder.any,
)

/** A typed address won't do. */
export const needsHouse = decision('CONTRACT', 'CONTRACT_BASE_RULE', 'BOOKING_MUST_RELATED', ifOn)

/** The minutes within which a deposit must be paid online; 0 without a limit. */
export const minutesToPay = decision('CONTRACT', 'CONTRACT_DATE_RULE', 'BOOKING_ONLINE_VALID_DATE', decided =>
  decided?.onOff ? numberOr(60)(decided) || 60 : 0,
)

export const overdueIsBreach = decision('CONTRACT', 'CONTRACT_DATE_RULE', 'BOOKING_OVER_DUE_NO_SIGN_BREAK', ifOn)

/** A room may be reserved while somebody still rents it or lives there. */
export const reservesLetRooms = decision('CONTRACT', 'CONTRACT_BASE_RULE', 'BOOKING_ALLOW_RENTED_HOUSE', unlessOff)

/** What a reservation keeps others from: reserving the room too, and signing for it. */
export const bookingRule = decision('HOUSE', 'HOUSE_INSPECTION', 'HOUSE_BOOK_SIGN_RULE', decided => {
  const { type, subType } = jsonOr<{ type?: unknown; subType?: unknown }>({})(decided)
  return { isExclusive: Number(type) === 2, isHolderOnly: Number(subType) === 2 }
})
