import { PaySignOrder } from '@/areas/reservations/codes'
import { BOOK_MODULE } from '@/areas/reservations/rules/fields'
import { off, on, type Configuration } from '../../core/companySettings'

const required = { required: 1 }
const pairs = [
  { deposit: 1, periodType: 3, default: 1 },
  { deposit: 2, periodType: 1 },
]

export const configuration: Configuration = {
  decisions: { HOUSE_BOOK_SIGN_RULE: on({ type: 2, subType: 1 }), BOOKING_ONLINE_VALID_DATE: on(120) },
  departments: {
    // 滨江门店 keeps only vacant rooms, briefly, and for nobody but whoever has reserved them.
    d112: {
      fields: {
        [BOOK_MODULE]: {
          money: { ...required, default: 1000 },
          certificateType: { ...required, default: 1 },
          applyTypeId: required,
          agreePrice: required,
          signDate: { ...required, limit: { limitKeeper: 15 } },
          depositPeriodType: { depositPeriodTypeDiy: 1, depositPeriodTypeList_01: pairs },
        },
      },
      decisions: {
        HOUSE_BOOK_SIGN_RULE: on({ type: 2, subType: 2 }),
        BOOKING_ALLOW_RENTED_HOUSE: off,
        BOOKING_MUST_RELATED: on(),
        BOOKING_PAY_SIGN_DECISION: on(PaySignOrder.signFirst),
        BOOKING_OVER_DUE_NO_SIGN_BREAK: on(),
      },
    },
  },
}
