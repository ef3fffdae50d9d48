import { sumOf } from '@/areas/bills/rules/amounts'
import { Deduction } from '@/areas/checkIns/codes'
import { Brand } from '@/areas/devices/rules/brands'
import { PaymentMode } from '@/areas/meters/codes'
import { addDays, at, today } from '../../clock'
import type { Store } from '../../store'
import { residents } from '../checkIns/actions'
import { isLettable } from '../houses/rooms'
import { currentContract, hasGivenWay, openContracts } from '../tenantContracts/actions'
import { allowanceLeft, runningAccount, warnOfBalance } from '../tenantContracts/totalAccount'
import { renterOf } from './billing'
import { openMeter } from './holders'
import type { Meter } from './model'
import { moveBalance } from './orders'
import { costOf, hundredths, priceOf } from './prices'
import { prepayingRooms, sharesOf } from './sharing'
import { kindOf } from './state'

export const usualUsage = ({ water }: Meter, number: number): number => (water ? 0.25 : 2 + (number % 4))

/** Occupants who are let off pay nothing. */
function isFree(store: Store, { roomId }: Meter): boolean {
  const stays = residents(store, roomId)
  return stays.length > 0 && stays.every(stay => stay.deduction === Deduction.free)
}

/** On the day before, for which usage is counted. */
const wasLivedIn = (store: Store, roomId: string) =>
  [
    ...openContracts(store, roomId),
    ...residents(store, roomId).filter(({ devicesOpenAt }) => devicesOpenAt <= store.now()),
  ].some(({ begin }) => begin < store.now())

/** A public area and an outdoor unit are always in use. */
function isInUse(store: Store, { roomId }: Meter): boolean {
  const room = store.houses.rooms.get(roomId)
  return !room || !isLettable(room) || wasLivedIn(store, roomId)
}

/** Counts a day's usage. A prepaid meter takes its cost from the balance. */
export function consume(store: Store, meter: Meter, usage: number): void {
  meter.reading = hundredths(meter.reading + usage)

  const day = store.meterDays.add({
    id: store.newId(),
    meterId: meter.id,
    createTime: store.now(),
    usage,
    reading: meter.reading,
    isVacant: !isInUse(store, meter),
  })
  if (meter.paymentMode !== PaymentMode.prepaid || isFree(store, meter)) return
  const shares = sharesOf(store, meter, usage, addDays(store.now(), -1), store.now())
  const isShared = prepayingRooms(store, meter).length > 0
  for (const share of shares)
    moveBalance(store, meter, -costOf(meter, share.usage), isShared ? [share.roomId] : undefined)
  day.charged = {
    money: sumOf(shares, share => costOf(meter, share.usage)),
    price: priceOf(meter),
    balance: meter.balance,
    renterName: renterOf(store, meter.roomId).renterName ?? '',
  }
}

/** A contract's account pays for the day as far as it may; only the rest comes off the meter's own balance. */
function drawOnAccount(store: Store, meter: Meter, usage: number): void {
  const contract = currentContract(store, meter.roomId)
  const account = contract && runningAccount(store, contract)
  if (!account || meter.paymentMode !== PaymentMode.prepaid || isFree(store, meter)) return
  const [kind, day] = [kindOf(meter), addDays(store.now(), -1)]
  const amount = Math.min(costOf(meter, usage), account[kind], allowanceLeft(store, contract, kind, meter.roomId, day))
  if (amount <= 0) return
  account[kind] -= amount
  moveBalance(store, meter, amount)
  store.accountFlows.add({
    ...{ id: store.newId(), contractId: account.id, kind, type: 'consumption', amount, roomId: meter.roomId },
    ...{ createTime: day, comment: `用量${usage}` },
  })
  warnOfBalance(store, contract, kind, amount)
}

/** What is left in the accounts of a contract goes on to its renewal, once that has begun. */
function handOnAccounts(store: Store): void {
  for (const account of store.contractAccounts.all()) {
    const contract = store.tenantContracts.get(account.id)
    if (!contract || !hasGivenWay(store, contract)) continue
    const id = contract.renewedBy!
    for (const kind of (['electric', 'water'] as const).filter(kind => account[kind])) {
      const next = store.contractAccounts.get(id) ?? store.contractAccounts.add({ id, electric: 0, water: 0 })
      const amount = account[kind]
      const flow = { kind, type: 'clearing', createTime: store.now(), comment: '续签结转' } as const
      store.accountFlows.add({ ...flow, id: store.newId(), contractId: account.id, amount })
      store.accountFlows.add({ ...flow, id: store.newId(), contractId: id, amount: -amount })
      next[kind] += amount
      account[kind] = 0
    }
  }
}

/** The simulated meters of rooms that are lived in run on, a day at a time; after a long pause only for its last week. */
export function countPastDays(store: Store): void {
  const clock = store.meterClock
  const end = today(store)
  if (clock.countedTo >= end) return
  handOnAccounts(store)
  for (let day = Math.max(addDays(clock.countedTo, 1), addDays(end, -6)); day <= end; day = addDays(day, 1)) {
    const then = at(store, day)
    for (const [index, meter] of store.meters.all().entries()) {
      openMeter(then, meter)
      if (meter.brand === Brand.plain || meter.isCutOff || meter.isFaulty || !isInUse(then, meter)) continue
      const usage = usualUsage(meter, index)
      drawOnAccount(then, meter, usage)
      consume(then, meter, usage)
    }
  }
  clock.countedTo = end
}
