// @vitest-environment node
import { expect, it } from 'vitest'
import { billOwner, billSimpleList } from '@/areas/bills/api/bills'
import { allOrNothing } from './allOrNothing'
import { signTenantContract } from './areas/tenantContracts/actions'
import { startLetting } from './areas/tenantContracts/testSetup'
import { fail } from './context'
import { handlers } from './handlers'
import type { Store } from './store'

const PRICE = '/app2b/house/modify_price'

it('takes back whatever a refused change wrote, wherever and however it wrote it', async () => {
  const { store, terms } = await startLetting()
  const written = () => JSON.stringify(store, (_key, value: unknown) => listed(value))
  const listed = (value: unknown) => (value instanceof Map || value instanceof Set ? [...value] : value)
  store.common.files.clear()
  const room = store.houses.rooms.get('h1')!
  const before = written()

  const work = () => {
    Object.assign(room, { price: 1, lock: { reasonId: 'r', comment: '', empId: 'e' } })
    room.tags.length = 0
    store.houses.rooms.remove(store.houses.rooms.get('h3')!)
    store.send({ text: '已签约' })
    signTenantContract(store, { ...terms, roomIds: ['h1'], reservationId: 'unknown' })
  }
  expect(() => allOrNothing(store, work)).toThrow()
  expect(written() === before).toBe(true)
  expect(store.houses.rooms.get('h1')).toBe(room)
})

it('does so for every change that comes as a request', async ({ onTestFinished }) => {
  const { store, post, token } = await startLetting()
  const usual = handlers[PRICE]!
  onTestFinished(() => void (handlers[PRICE] = usual))
  const halfWay = (store: Store) => (store.houses.rooms.get('h1')!.comment = '一半')
  handlers[PRICE] = { ...usual, handler: (_query, { store }) => halfWay(store) && fail('不行') }
  expect((await post(PRICE, {}, token)).msg).toBe('不行')
  expect(store.houses.rooms.get('h1')!.comment).toBe('')
})

it('takes amounts only as whole fen within bounds', async () => {
  const { post, token } = await startLetting()
  const codeOf = async (actualPrice: unknown) => (await post(PRICE, { houseId: 'h1', actualPrice }, token)).code
  for (const amount of [1e308, 1_000_000_000, true, '100', 10.5, 0, -1, null]) expect(await codeOf(amount)).toBe('400')
  expect(await codeOf(999_999_999)).toBe('200')
})

it('can act and then lose the reply', async () => {
  const { store, post, token } = await startLetting()
  store.faults.add({ path: PRICE, loseReply: true })
  await expect(post(PRICE, { houseId: 'h1', actualPrice: 123_400 }, token)).rejects.toThrow()
  expect(store.houses.rooms.get('h1')!.price).toBe(123_400)
})

it('keeps from the steward, and from outsiders, what their rights do not cover', async () => {
  const { store, post, signIn, token: administrator } = await startLetting()
  const { token: steward } = await signIn('13800000002')
  const file = { id: 'f', fileExt: 'png', bytes: Buffer.of(1), isPrivate: false, tenantId: '26800138' }
  store.common.files.set('f', { ...file, empId: 'e138001' })
  const requests: [string, object][] = [
    ['/basic/employee_view_info', { id: 'e138001' }],
    [billSimpleList.path, { bizType: billOwner.house, id: 'h2' }],
    ['/app2b/house_pub/get_house_property_info', { id: 'h2' }],
    ['/oss/file_remove', { id: 'f' }],
  ]
  for (const [path, query] of requests) {
    const codes = [(await post(path, query, steward)).code, (await post(path, query, administrator)).code]
    expect([path, ...codes]).toEqual([path, '400', '200'])
  }
  for (const [path, token] of [
    ['/app2b/isc/house_pub/get_house_view_by_id', ''],
    ['/app2b/house_whole/view', steward],
  ] as const) {
    const { data } = await post(path, { id: 'h1', houseId: 'h1' }, token)
    expect(JSON.stringify(data)).toMatch(/"actualPrice":[1-9]/)
    expect(JSON.stringify(data)).not.toMatch(/"basePrice":[1-9]/)
  }
})
