import { post, type ById } from '@/core/endpoint'
import type { Fen } from '@/core/money'

/** The page on which the payer settles the bill online. */
export const getBillPayLink = post<ById, { h5PayUrl: string }>('/app2b/bill/get_bill_pay_link', { fresh: true })

export interface CustomCollection {
  houseId: string
  feeSubjectId: string
  renterName: string
  renterPhone: string
  money: Fen
}

/** `qrUrl` is the picture of a wallet's own code (`type` 1), and the text of a code for one collection (2). */
export const getCollectionQr = post<
  { type: 1 | 2; walletAccountId: string; customCollection?: CustomCollection },
  { qrUrl: string }
>('/app2b/wallet_collection/qr_code', { fresh: true })
