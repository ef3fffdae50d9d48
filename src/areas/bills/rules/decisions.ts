import { decision, ifOn } from '@/core/decision'

/** Whether channel and time of a payment that came through a wallet may be changed. */
export const mayEditOnlinePayment = decision(
  'FINANCE',
  'FINANCE_BILL',
  'FINANCE_BILL_ALLOW_RENTER_ONLINE_PAYEDIT',
  ifOn,
)
