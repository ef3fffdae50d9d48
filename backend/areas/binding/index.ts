/*
 * Registers the binding area: its handlers, and the devices that wait unbound in the main
 * company's vendor accounts. Seeding stocks those accounts first, then adds one lock and one
 * electric meter that share their serial numbers with devices bound at the second company. Those
 * bound devices must exist by then, which is why the seed names the areas it follows.
 */
import { Brand } from '@/areas/devices/rules/brands'
import type { Area } from '../../area'
import type { Store } from '../../store'
import { MAIN_COMPANY, SECOND_COMPANY } from '../houses/seed/stage'
import { accountChangeHandlers } from './accounts'
import { bindHandlers } from './binding'
import { devicesOf, isBound, newLock, newMeter } from './devices'
import { bindingListHandlers } from './lists'
import { scanHandlers } from './scan'
import { stockAccount } from './stock'

/** Bought second-hand: they are in the account, and the company that had them before has never unbound them. */
function addSecondHand(store: Store): void {
  const address = '二手设备（原公寓未解绑）'
  function originOf(kind: 'lock' | 'electric', brand: number) {
    // The seed needs a bound device of this brand at the second company; if none is found, reading
    // sn throws.
    const { sn } = devicesOf(store, kind, brand).find(one => one.tenantId === SECOND_COMPANY && isBound(one))!
    return { tenantId: MAIN_COMPANY, brand, authAccountId: `account_${MAIN_COMPANY}_${brand}`, sn }
  }
  store.unboundLocks.add(newLock(store, originOf('lock', Brand.guojia), { address }))
  store.unboundMeters.add(newMeter(store, originOf('electric', Brand.fengdian), undefined, { address }))
}

export const binding: Area = {
  seed(store) {
    for (const account of store.vendorAccounts.by('tenant', MAIN_COMPANY)) stockAccount(store, account)
    addSecondHand(store)
  },
  seedAfter: ['devices', 'locks', 'meters', 'entrances'],
  handlers: [bindingListHandlers, bindHandlers, scanHandlers, accountChangeHandlers],
}
