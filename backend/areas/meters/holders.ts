// Whose money is on a prepaid meter.
import { MeterChange, PaymentMode, RechargeStatus } from '@/areas/meters/codes'
import { toFen } from '@/core/money'
import type { Store } from '../../store'
import { residents } from '../checkIns/actions'
import { currentContract } from '../tenantContracts/actions'
import { occupantsPayMeters } from './billing'
import type { Meter } from './model'
import { noteChange } from './orders'

/** The contracts and stays that pay for the room's meters now. */
export function payersIn(store: Store, roomId: string): string[] {
  const [contract, stays] = [currentContract(store, roomId), residents(store, roomId)]
  const payers = contract && !(stays.length && occupantsPayMeters(store, contract)) ? [contract] : stays
  return payers.map(({ id }) => id)
}

const holdersOf = (store: Store, meter: Meter): string[] =>
  meter.holderIds ??
  store.meterRecharges.by('meter', meter.id).findLast(({ status }) => status === RechargeStatus.done)?.bizIds ??
  []

/** A renewal goes on with what was paid under the contract before. */
const withForerunners = (store: Store, id: string | undefined): string[] =>
  id ? [id, ...withForerunners(store, store.tenantContracts.get(id)?.details.contractPid)] : []

export const isHeldBy = (store: Store, meter: Meter, id: string): boolean => {
  const holders = holdersOf(store, meter)
  return withForerunners(store, id).some(one => holders.includes(one))
}

/**
 * Opens the meter's account for those who pay for it from now on. What a former tenant has left waits for their checkout;
 * once that is done, the rest is the company's.
 */
export function openAccount(store: Store, meter: Meter, ids: string[], by = ''): void {
  if (meter.paymentMode !== PaymentMode.prepaid || !ids.length || ids.some(id => isHeldBy(store, meter, id))) return
  const money = toFen(meter.balance)
  const former = holdersOf(store, meter)
    .flatMap(id => store.tenantContracts.get(id) ?? [])
    .find(({ ended, quit }) => ended && quit?.isSettlement === 0)
  if (former && money) former.keptBalances = [...(former.keptBalances ?? []), { meterId: meter.id, money }]
  if (money) noteChange(store, meter, by, MeterChange.balance, meter.balance, 0, '开户清零')
  Object.assign(meter, { holderIds: ids, balance: 0 })
}
