// What the simulated vendors hold in an account before anything is bound.
import { vendorSyncs } from '@/areas/binding/api/vendors'
import type { DeviceKind } from '@/areas/binding/codes'
import { vendorOf, vendors } from '@/areas/binding/rules/vendors'
import { Brand, brandOf } from '@/areas/devices/rules/brands'
import { LockNetwork } from '@/areas/locks/codes'
import { MeterModel, WaterKind } from '@/areas/meters/codes'
import type { Store } from '../../store'
import type { VendorAccount } from '../devices/model'
import { newLock, newMeter } from './devices'

/** A second page for these; a few for the others. */
const plentiful: number[] = [Brand.yunding, Brand.chaoyi]
/**
 * Picked by number % 4, so five water meters come out as cold, hot, cold, reclaimed, cold.
 */
const waterKinds = [WaterKind.cold, WaterKind.hot, WaterKind.cold, WaterKind.reclaimed]
const places = ['翠苑三区', '文新小区', '春晓园']

/**
 * The first character of the new id is cut off before the prefix is added.
 */
export const serialNumber = (store: Store): string => `2607${store.newId().slice(1)}`

function stock(store: Store, account: VendorAccount, kind: DeviceKind): void {
  const { code, picker } = vendorOf({ kind, account })
  // A vendor without a picker for this kind gets no stock.
  if (!picker) return
  const { id: authAccountId, tenantId, brand } = account
  const isLumio = brand === Brand.lumio
  const count = plentiful.includes(brand) ? 14 : brand === Brand.hitachi ? 9 : isLumio && kind === 'lock' ? 2 : 5
  for (let number = 0; number < count; number++) {
    const origin = { tenantId, brand, authAccountId, sn: serialNumber(store) }
    // The counter makes the facts repeatable: number 3 gives 翠苑三区4栋502室 and is the offline one.
    // Where the vendor has a sync, the last device is marked new, so that a sync has something to
    // reveal.
    const facts = {
      address: `${places[number % 3]}${1 + (number % 5)}栋${2 + number}0${1 + (number % 2)}室`,
      isNew: !!vendorSyncs[code] && number === count - 1,
      isOnline: number !== 3,
    }
    if (kind === 'lock') {
      // For other brands this is false, and spreading false adds nothing.
      const lumio = isLumio && { mac: origin.sn, type: LockNetwork.gateway, fault: 'away' as const }
      store.unboundLocks.add(newLock(store, origin, { ...facts, ...lumio }))
      continue
    }
    const water = kind === 'water' ? waterKinds[number % 4] : undefined
    // The network state follows isOnline, so the offline meter is also the one not yet configured.
    const lumio = isLumio && { type: water ? MeterModel.water : MeterModel.wifi, isNetworkConfigured: facts.isOnline }
    store.unboundMeters.add(newMeter(store, origin, water, { ...facts, ...lumio, isSingleRate: number === 1 }))
  }
}

/**
 * Stocks the kinds the account's brand is known for, then adds what belongs to the account as a
 * whole. The gateway is added only if the account has none, but devices and guards are added on
 * every call, so call it once per account.
 */
export function stockAccount(store: Store, account: VendorAccount): void {
  for (const kind of Object.keys(vendors) as DeviceKind[]) if (vendors[kind][account.brand]) stock(store, account, kind)
  if (account.brand === Brand.leqi && !store.lockGateways.by('account', account.id).length)
    store.lockGateways.add({ id: store.newId(), authAccountId: account.id, name: `${places[0]}网关`, isNew: false })
  if (brandOf('entrance', account.brand))
    for (let number = 0; number < 12; number++) {
      const sn = serialNumber(store)
      // The guard's id uses the last six characters of the serial number, while its own sn carries
      // the whole number behind a prefix.
      store.vendorGuards.add({ id: `GUARD-${sn.slice(-6)}`, sn: `MJ${sn}`, authAccountId: account.id })
    }
}
