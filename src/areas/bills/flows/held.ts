import { okReply } from '@/core/request'
import { getBillDetail } from '../api/bills'
import { isHeld } from '../rules/billOperations'

/** Without a reply to a payment the bill itself tells whether it has begun: then nobody can begin another. */
export async function isHeldNow(id: string): Promise<boolean> {
  const bill = (await okReply(getBillDetail({ id }, { silent: true })))?.data
  return !!bill && isHeld(bill)
}
