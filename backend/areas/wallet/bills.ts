import { BelongType } from '@/areas/wallet/codes'
import type { Fen } from '@/core/money'
import type { Store } from '../../store'
import type { Bill } from '../bills/model'
import { anyRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { receivePayment } from './ledger'

const belongTypes: Partial<Record<Bill['source'], BelongType>> = {
  house: BelongType.house,
  ownerContract: BelongType.owner,
}

/** What is paid online for a bill goes to the wallet of the department that keeps its house. */
export function receiveForBill(store: Store, bill: Bill, amount: Fen) {
  const [roomId] = bill.roomIds
  return receivePayment(store, {
    tenantId: bill.tenantId,
    deptId: anyRoom(store, roomId)?.home.deptId,
    type: belongTypes[bill.source] ?? BelongType.tenant,
    amount,
    party: store.customers.get(bill.customerId)?.name ?? '在线支付',
    summary: bill.name,
    detail: placeOf(store, roomId).fullAddress,
    billId: bill.id,
  })
}
