// @vitest-environment node
import { expect, it } from 'vitest'
import { batchBindDevices, bindDevice, listUnboundHouses, type BindableHouse } from '@/areas/binding/api/binding'
import { vendorLists } from '@/areas/binding/api/vendors'
import { DeviceType, type DeviceKind } from '@/areas/binding/codes'
import {
  blankFilling,
  blankTerms,
  isMainVendor,
  outdoorUnitRequest,
  singleRequest,
  subMeterRequest,
} from '@/areas/binding/rules/requests'
import { accountQuery, devicesIn, picked, typedIn, vendorOf, vendors, type Source } from '@/areas/binding/rules/vendors'
import { bindAccount, listAccounts, unbindAccount } from '@/areas/devices/api/accounts'
import { Brand } from '@/areas/devices/rules/brands'
import type { Endpoint } from '@/core/endpoint'
import { startBackend } from '../../testBackend'
import { unbindLock } from '../locks/actions'
import { unbindMeter } from '../meters/actions'
import { devicesOf } from './devices'

const terms = { ...blankTerms(), unitPrice: 1 }
const page = { current: 1, size: 50 }

/**
 * Gives a test its own back end with one employee signed in, whose token goes out with whatever
 * ask sends. The tenant number in sourceOf has to be this employee's, or the accounts it finds
 * would be refused.
 */
async function start(phone = '13800000001') {
  const backend = await startBackend()
  const { store } = backend
  const { token } = await backend.signIn(phone)
  const ask = <Query extends object, Reply>({ path }: Endpoint<Query, Reply>, query: Query) =>
    backend.post<Reply>(path, query, token)
  // Id '0' fills in where the tenant has no account of that brand, so that a request can still be
  // built.
  const sourceOf = (kind: DeviceKind, brand: number): Source => ({
    kind,
    account: store.vendorAccounts.by('tenant', '26800138').find(one => one.brand === brand) ?? { id: '0', brand },
    meterType: kind === 'water' ? 1 : undefined,
  })
  // A vendor without a picker has no list to ask, so one typed number has to do. Otherwise the
  // picker's own criteria, the account and isBound 0 make up the query, and one record may hold
  // several devices, hence flatMap.
  async function freeDevices(source: Source) {
    const { code, picker, typed } = vendorOf(source)
    if (!picker) return [typedIn(typed!, '860000000000001')!]
    const query = { ...picker.always, ...page, ...accountQuery(source), isBound: 0 }
    const { records } = (await ask(vendorLists[source.kind][code]!, query)).data
    return records.flatMap(record => devicesIn(picker, record)).map(record => picked(picker, record))
  }
  const freeHouses = async ({ kind, meterType: waterMeterType }: Source): Promise<BindableHouse[]> =>
    (
      await ask(listUnboundHouses, {
        ...page,
        deviceType: DeviceType[kind],
        waterMeterType,
        brand: 0,
        authAccountId: '0',
      })
    ).data.records
  return { store, ask, sourceOf, freeDevices, freeHouses }
}

// The back end copies its whole store before every change, so all vendors in one test would take too long.
it.each(Object.keys(vendors) as DeviceKind[])(
  "moves every vendor's %s device onto a house, only once, and back",
  async kind => {
    const { store, ask, sourceOf, freeDevices, freeHouses } = await start()
    // sourceOf looks accounts up in the store, so these have to be bound before the loop over the
    // vendors starts.
    for (const brand of [Brand.nation, Brand.chenyu, Brand.marstech, Brand.tkaio]) {
      const slots = {
        thirdPartyAppId: 'a',
        thirdPartyAppSecret: 'b',
        thirdPartyAccountId: 'c',
        thirdPartyAccountSecret: 'd',
      }
      await ask(bindAccount, { brand, ...slots, runtimeMode: 0, comment: '', ymxnType: 2 })
    }
    for (const brand of Object.keys(vendors[kind]).map(Number)) {
      if (brand === Brand.leqi || !isMainVendor({ brand })) continue
      const source = sourceOf(kind, brand)
      const [before, [house, other]] = [await freeDevices(source), await freeHouses(source)]
      // Takes the second free device where there is one, so that comparing with toSpliced(1, 1)
      // shows that exactly this one left the list and the others kept their order. A vendor with a
      // picker therefore needs at least two free devices here.
      const bind = (to = house!) =>
        ask(bindDevice[kind], singleRequest(source, { ...blankFilling(to, terms), device: before[1] ?? before[0] }))
      const { data, msg } = await bind()
      // Goes along as the message of the checks in this loop: one test runs through many vendors,
      // and a bare failure would not tell which of them it was.
      const what = `${kind} ${brand} ${msg}`
      expect(devicesOf(store, kind, brand).find(({ id }) => id === data?.deviceId)?.roomId, what).toBe(house!.houseId)
      expect(await freeHouses(source), what).not.toContainEqual(house)
      if (vendorOf(source).picker) expect(await freeDevices(source), what).toEqual(before.toSpliced(1, 1))
      // Sends the same device to a second house. The refusal is a normal reply that names the
      // first house, as requireUnbound words it.
      if (brand) expect((await bind(other)).data, what).toMatchObject({ failType: 1, message: house!.fullAddress })

      if (kind === 'lock') unbindLock(store, store.doorLocks.get(data.deviceId)!)
      else unbindMeter(store, store.meters.get(data.deviceId)!)
      expect(await freeDevices(source), what).toHaveLength(before.length)
    }
  },
)

it('hangs at most six air conditioners on a main meter, and shares an outdoor unit among them', async () => {
  const { store, ask, sourceOf, freeDevices } = await start()
  const [hitachi, chaoyi] = [sourceOf('electric', Brand.hitachi), sourceOf('electric', Brand.chaoyi)]
  const house = { houseId: 'h1', fullAddress: '', electricMeterId: 'electric_h1' }
  const units = (await freeDevices(hitachi)).slice(0, 7)
  const request = subMeterRequest(hitachi, [{ ...blankFilling(house), units, meterSubType: 'type' }])
  // Each unit is checked after those before it were written, so six pass and the seventh meets a
  // main meter that is already full.
  expect((await ask(batchBindDevices.electric, request)).data).toMatchObject({ successTotal: 6, failTotal: 1 })

  // Main and sub meter share the room; the pid tells the sub meter apart.
  const sub = store.meters.by('room', 'h1').find(({ pid }) => pid)!
  const unit = { locat: '楼顶', device: (await freeDevices(chaoyi))[0], subtable: [{ electricMeterId: sub.id }], terms }
  await ask(batchBindDevices.electric, outdoorUnitRequest(chaoyi, unit))
  // The outdoor unit has no room to look it up by, so the test reaches it through the sub meter
  // that now points to it.
  expect(store.meters.get(sub.outdoorUnitId)).toMatchObject({ location: '楼顶', role: 3 })
})

it('keeps no secret of an account, and unbinds its devices with it', async () => {
  const { store, ask } = await start()
  await ask(bindAccount, {
    brand: Brand.nation,
    thirdPartyAppId: 'shop',
    thirdPartyAppSecret: 'hush',
    comment: '',
    ymxnType: 2,
  })
  const { records } = (await ask(listAccounts, { ...page, brand: Brand.nation })).data
  // Searches the reply and the stored rows alike, since the secret could turn up in either.
  expect(JSON.stringify([records, store.vendorAccounts.all()])).not.toContain('hush')

  const id = 'account_26800138_99'
  await ask(unbindAccount, { id })
  // devicesOf joins bound and unbound devices of all companies, so the filter narrows them to the
  // account. An empty list means that none stayed behind in either state.
  expect(
    [...devicesOf(store, 'lock', 99), ...devicesOf(store, 'electric', 99)].filter(one => one.authAccountId === id),
  ).toEqual([])
  // An id with another tenant's number is answered as not found, not as forbidden.
  expect((await ask(unbindAccount, { id: 'account_26800259_99' })).code).toBe('404')
})

it('lets nobody bind without the right', async () => {
  const { ask, sourceOf } = await start('13800000002')
  // Each kind has a right of its own in bindingRights, so a refusal for one would prove nothing
  // about the others.
  for (const kind of ['lock', 'electric', 'water'] as const) {
    const request = singleRequest(sourceOf(kind, 0), blankFilling({ houseId: 'h4', fullAddress: '' }, terms))
    expect((await ask(bindDevice[kind], request)).msg).toBe('暂无权限，请联系管理员')
  }
})
