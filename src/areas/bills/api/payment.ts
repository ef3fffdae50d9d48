import { post, type ById } from '@/core/endpoint'

/** The page on which the payer settles the bill online. */
export const getBillPayLink = post<ById, { h5PayUrl: string }>('/app2b/bill/get_bill_pay_link', { fresh: true })
