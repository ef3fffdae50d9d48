/*
 * Answers the lists of the binding pages: the devices a vendor account holds, the houses that
 * still lack a device, and the rooms with a main electric meter of an account; it also answers the
 * vendor syncs. The vendor lists are generated per kind and vendor code, and one function serves
 * them through the vendor's dialect, which maps field names to facts. Sync and lists share the
 * isNew mark: a device stays out of the lists until a sync clears it.
 */
import { listMainMeters, listUnboundHouses, type BindableHouse, type BindableQuery } from '@/areas/binding/api/binding'
import { vendorLists, vendorSyncs, type VendorQuery, type VendorRecord } from '@/areas/binding/api/vendors'
import { DeviceType, type DeviceKind } from '@/areas/binding/codes'
import type { WaterKind } from '@/areas/meters/codes'
import { requireRight, withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { flag, is, isAmong, page } from '../../queries'
import type { Store } from '../../store'
import { findVendorAccount } from '../devices/accounts'
import { deviceMatcher } from '../devices/search'
import type { Room } from '../houses/model'
import { addressOf, isLettable } from '../houses/rooms'
import { mainMeterIn, subMetersOf } from '../meters/state'
import { bindingRights, devicesOf, isBound } from './devices'
import { dialects, factsOf, type Fact } from './dialects'

/**
 * The matcher is shared with device searches, so a room is passed with its id and an empty serial
 * number.
 */
function roomsFor(context: Context, query: BindableQuery): Room[] {
  const { store, me } = context
  const matches = deviceMatcher(context, query)
  return store.houses.rooms
    .by('tenant', me.enterprise.tenantId)
    .filter(({ id }) => isAmong(query.houseIdList, id) && matches({ roomId: id, sn: '' }))
}

const toHouse = (store: Store, room: Room): BindableHouse => ({
  houseId: room.id,
  fullAddress: addressOf(store, room),
  isPubArea: flag(!isLettable(room)),
})

/**
 * Ignores case. A criterion that was not sent becomes an empty text, which every text contains, so
 * the filters need not ask first whether a field was given.
 */
const includes = (value: unknown, wanted: unknown) =>
  String(value ?? '')
    .toLowerCase()
    .includes(String(wanted ?? '').toLowerCase())

function listVendorDevices(context: Context, kind: DeviceKind, code: string, query: VendorQuery) {
  const { store } = context
  requireRight(context, bindingRights[kind])
  const account = findVendorAccount(context, query.authAccountId)
  // Of another client the vendor tells nothing.
  if (kind === 'lock' && query.xOpenClientId !== account.xOpenClientId) return page([], query)
  const { record = {}, asks } = dialects[kind][code]!
  // Fields from both tables can be searched and sorted by, but only those of record are returned.
  const criteria: Record<string, Fact> = { ...record, ...asks }
  // Checks on the stored device come before factsOf, so facts are built only for devices that
  // passed them; the filters after it work on the facts.
  const found = devicesOf(store, kind, account.brand)
    .filter(device => device.authAccountId === account.id && !device.isNew)
    .filter(
      device => is(query.isBound as number, flag(isBound(device))) && is(query.waterMeterType as number, device.water),
    )
    .map(device => ({ ...factsOf(store, device), isBound: flag(isBound(device)) }))
    .filter(facts => Object.entries(criteria).every(([field, fact]) => includes(facts[fact], query[field])))
    .filter(({ sn, name, address }) => includes(`${sn} ${name} ${address}`, query.fuzzyKeyword ?? query.keyWord))
  // The client sorts by the vendor's field name, which the same table turns into a fact. An absent
  // or unknown name leaves the order as found.
  const order = criteria[String(query.sort)]
  if (order)
    found.sort(
      (one, other) => String(one[order]).localeCompare(String(other[order]), 'zh') * (query.order === 'desc' ? -1 : 1),
    )
  const records = found.map((facts): VendorRecord => {
    const fields = {
      ...Object.fromEntries(Object.entries(record).map(([field, fact]) => [field, facts[fact]])),
      isBound: facts.isBound,
    }
    // This vendor answers with houses that contain meters, so each meter gets a house record of
    // its own around it.
    return code === 'powerbee' ? { uuid: facts.home, houseAddress: facts.address, meterInfoList: [fields] } : fields
  })
  return page(records, query)
}

const kinds = Object.keys(DeviceType) as DeviceKind[]

const vendorListHandlers = kinds.flatMap(kind =>
  Object.entries(vendorLists[kind])
    // Narun's one list is answered once, for both kinds.
    .filter(([code]) => !(kind === 'water' && code === 'narun'))
    .map(([code, endpoint]) =>
      answer(endpoint, (query, context) =>
        listVendorDevices(context, query.energyType === 2 ? 'water' : kind, code, query),
      ),
    ),
)

/**
 * Clearing the mark on the account's unbound devices is the whole sync; the next list then
 * includes them. Devices of other accounts keep theirs.
 */
const syncHandlers = Object.values(vendorSyncs).map(endpoint =>
  answer(endpoint!, ({ id }, context) => {
    const { unboundLocks, unboundMeters } = context.store
    const account = findVendorAccount(context, id)
    for (const device of [...unboundLocks.all(), ...unboundMeters.all()])
      if (device.authAccountId === account.id) device.isNew = false
  }),
)

export const bindingListHandlers = [
  ...vendorListHandlers,
  ...withRight(Object.values(bindingRights), syncHandlers),
  answer(listUnboundHouses, (query, context) => {
    const { store } = context
    const kind = kinds.find(one => DeviceType[one] === query.deviceType) ?? fail('请选择设备类型')
    requireRight(context, bindingRights[kind])
    const water = kind === 'water' ? (Number(query.waterMeterType) as WaterKind) : undefined
    // For a lock, one lock in the room is enough to leave it out. For meters only the main meter
    // counts, looked up with an undefined water kind when electric is meant.
    const lacks = ({ id }: Room) =>
      kind === 'lock' ? !store.doorLocks.by('room', id).length : !mainMeterIn(store, id, water)
    return page(
      roomsFor(context, query)
        .filter(lacks)
        .map(room => toHouse(store, room)),
      query,
    )
  }),
  answer(listMainMeters, (query, context) => {
    const { store } = context
    requireRight(context, bindingRights.electric)
    const rows = roomsFor(context, query).flatMap(room => {
      // A room without a main meter yields undefined here, which differs from the account asked
      // for, so it drops out together with rooms metered through another account.
      const meter = mainMeterIn(store, room.id)
      if (meter?.authAccountId !== query.authAccountId) return []
      return {
        ...toHouse(store, room),
        electricMeterId: meter.id,
        meterId: meter.id,
        subMeterCount: subMetersOf(store, meter).length,
      }
    })
    return page(rows, query)
  }),
]
