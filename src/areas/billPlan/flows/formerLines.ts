import { billSimpleList, type BillFee, type BillOwner } from '@/areas/bills/api/bills'
import { BillStatus } from '@/areas/bills/codes'
import { okReply } from '@/core/request'

/** What a contract that is made anew has been billed so far, as far as the user may see it. */
export async function formerLines(bizType: BillOwner, id = ''): Promise<BillFee[]> {
  const query = { bizType, id, current: 1, size: 500 }
  const bills = id ? (await okReply(billSimpleList(query, { silent: true })))?.data?.records : undefined
  return (bills ?? []).flatMap(bill => (bill.billStatus === BillStatus.void ? [] : bill.feeInfoList))
}
