/*
 * Hands the shared invitation dialog what it shows of one bill, and a callback that asks the
 * server for the payment address.
 */
import { showInvitation } from '@/areas/signing/flows/invitation'
import { okReply } from '@/core/request'
import type { BillEntry } from '../api/bills'
import { getBillPayLink } from '../api/payment'

type Payable = Pick<BillEntry, 'id' | 'billName' | 'payerName' | 'payerPhone' | 'fullAddress' | 'notOccurredMoney'>

/** Shows the code by which the payer settles the bill online, until the user closes it. */
export function showPayCode({ id, billName, payerName, payerPhone, fullAddress, notOccurredMoney }: Payable) {
  const signer = [payerName, payerPhone].filter(Boolean).join('/')
  // The sign only tells the direction, so an amount of -5000 is shown as 5000.
  const bill = { address: fullAddress || payerName, summary: billName, money: Math.abs(notOccurredMoney) }
  return showInvitation({
    purpose: 'pay',
    name: '收款码',
    async link() {
      const url = (await okReply(getBillPayLink({ id })))?.data?.h5PayUrl
      // Without an address there is no invitation to give, so the callback yields undefined.
      return url ? { url, title: `邀请租客「${signer}」支付`, signer, bill } : undefined
    },
  })
}
