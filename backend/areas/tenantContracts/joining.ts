// Rooms may join a contract later, on terms and with bills of their own. When one leaves, it has a share in those alone.
import { shareOut } from '@/areas/bills/rules/amounts'
import type { Fen } from '@/core/money'
import type { Store } from '../../store'
import type { Room } from '../houses/model'
import { anyRoom } from '../houses/rooms'
import type { TenantContract } from './model'

/** The rooms share the contract's rent and deposit by their own prices, or as they did when some joined. */
export const roomShares = (store: Store, contract: TenantContract, term: 'price' | 'deposit'): Fen[] =>
  shareOut(
    contract[term],
    contract.roomIds.map(id => contract.joined?.[id]?.[term] ?? anyRoom(store, id)?.price ?? 0),
  )

/** Empty: it is one of those that the contract began with. */
export const joiningOf = ({ joined }: TenantContract, roomId: string): string => joined?.[roomId]?.joining ?? ''

/** What the rooms pay together that came in one go. */
export function rentOfJoining(store: Store, contract: TenantContract, joining: string): Fen {
  const prices = roomShares(store, contract, 'price')
  return contract.roomIds.reduce(
    (sum, id, index) => sum + (joiningOf(contract, id) === joining ? prices[index]! : 0),
    0,
  )
}

/** `joined` of the contract, once these rooms have come. */
export function withJoined(
  store: Store,
  contract: TenantContract,
  rooms: readonly Room[],
  { price, deposit }: Pick<TenantContract, 'price' | 'deposit'>,
): NonNullable<TenantContract['joined']> {
  const joining = store.newId()
  const weights = rooms.map(room => room.price)
  const [prices, deposits] = [shareOut(price, weights), shareOut(deposit, weights)]
  const [ownPrices, ownDeposits] = [roomShares(store, contract, 'price'), roomShares(store, contract, 'deposit')]
  return {
    ...contract.joined,
    ...Object.fromEntries(
      contract.roomIds.map((id, index) => [
        id,
        { ...contract.joined?.[id], price: ownPrices[index]!, deposit: ownDeposits[index]! },
      ]),
    ),
    ...Object.fromEntries(
      rooms.map(({ id }, index) => [id, { joining, price: prices[index]!, deposit: deposits[index]! }]),
    ),
  }
}

/** The bills are made anew for all rooms together. */
export function forgetJoinings(store: Store, contract: TenantContract): void {
  contract.joined = undefined
  for (const line of store.bills.by('source', contract.id).flatMap(bill => bill.lines)) line.joining = undefined
}
