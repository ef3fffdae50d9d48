import { decision, unlessOff } from '@/core/decision'

export const mayEditPayee = decision('FINANCE', 'FINANCE_BILL', 'FINANCE_BILL_ALLOW_RECEIVE_PAYMENT_EDIT', unlessOff)
