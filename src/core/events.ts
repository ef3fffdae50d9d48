import { onScopeDispose } from 'vue'

/** Broadcasts between screens that don't know each other. Add an event with what it carries. */
export interface AppEvents {
  /** Data that many lists show has changed. */
  globalRefresh: undefined
  refreshCheckIn: undefined
  refreshApprovalList: undefined
  refreshWorkOrder: undefined
  /** A tenant contract was made, made anew, declared void or deleted, or further houses joined it. */
  refreshContractList: undefined
  /** An owner contract was made, made anew, declared void or deleted. */
  refreshOwnerContractList: undefined
  /** A contract's bills were made anew. */
  resetBillSuccess: undefined
  /** A device was bound to the house of this id while others are still being chosen. */
  deviceBound: string
  /** Sub meters were bound to a main meter, or unbound from it. */
  subMetersChanged: undefined
  /** The bill of a meter's recharge was paid outside the platform. */
  offlinePayment_success: undefined
  /** A to-do was added, changed, done or deleted. */
  getTodoList: undefined
  /** The safe password was set or changed. */
  updatePwd: undefined
  /** The wallet's home is to show the wallet of this id; without one, all wallets. */
  showWallet: string | undefined
  /** A payment was confirmed by scanning, or that was tried. */
  refreshPaymentDetail: undefined
}

type Handler<Name extends keyof AppEvents> = (payload: AppEvents[Name]) => void
const handlers = new Map<keyof AppEvents, Set<Handler<never>>>()

export function emitEvent<Name extends keyof AppEvents>(
  name: Name,
  ...payload: AppEvents[Name] extends undefined ? [] : [AppEvents[Name]]
): void {
  for (const handler of [...(handlers.get(name) ?? [])]) (handler as (payload: unknown) => void)(payload[0])
}

/** Listens for as long as the calling component lives. */
export function useEvent<Name extends keyof AppEvents>(name: Name, handler: Handler<Name>): void {
  const all = handlers.get(name) ?? new Set()
  handlers.set(name, all.add(handler as Handler<never>))
  onScopeDispose(() => all.delete(handler as Handler<never>))
}
