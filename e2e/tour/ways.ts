import type { Store } from '../../backend/store'
import { contractWays } from './contractWays'
import { deviceWays } from './deviceWays'
import { houseWays } from './houseWays'
import { moneyWays } from './moneyWays'
import { officeWays } from './officeWays'
import { samplesOf } from './samples'
import type { Stop, Ways } from './way'

export const outOfReach: Stop[] = [
  // Every other test begins there.
  'login/index',
  // Only on an iPhone.
  'smartDoorLockSubcontract/networkConfigIOS',
  // Only after a lock has been searched for in vain, which takes too long.
  'smartDoorLockSubcontract/errorTipZero',
  // Only in the edition that takes accounts from its own books.
  'bill/skipBankCardNo',
  // Nothing leads there yet.
  'wallet/imgQrCode',
]

/** A screen that isn't named here opens by its bare address. */
export function waysIn(store: Store): Ways {
  const samples = samplesOf(store)
  const tables = [officeWays, houseWays, contractWays, moneyWays, deviceWays]
  return Object.assign({}, ...tables.map(table => table(store, samples))) as Ways
}
