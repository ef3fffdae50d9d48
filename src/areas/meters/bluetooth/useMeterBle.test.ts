import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { toHexText } from '@/areas/devices/bluetooth/bytes'
import { delay } from '@/areas/devices/bluetooth/timing'
import { connectEndpoints } from '@/core/endpoint'
import { toastText } from '@/core/feedback'
import * as platform from '@/platform/radio'
import type { SimulatedPhone } from '@/platform/radio/simulated'
import type { BleMeter } from '../rules/bluetooth'
import { useMeterBle } from './useMeterBle'

vi.mock('@/areas/devices/flows/requireLocation', () => ({ requireLocation: async () => true }))
vi.mock('@/platform/radio', async () => {
  const { createSimulatedRadio } = await import('@/platform/radio/simulated')
  const nearby = async () => [
    { name: 'LME_7', mac: 'AA:BB:CC:DD:EE:07' },
    { name: 'TW_8', mac: 'AA:BB:CC:DD:EE:08' },
  ]
  const { radio, phone } = createSimulatedRadio({ nearby })
  return { ...(await import('@/platform/radio/types')), radio, phone, getSystemSwitchState: radio.switches }
})
const { phone } = platform as unknown as { phone: SimulatedPhone }

const direct = {
  id: 'm',
  brand: 99,
  sn: '7',
  mac: 'aabbccddee07',
  extraParam: '{"supportBlueDirectCon":1}',
}
const asleep = {
  ...direct,
  type: 206,
  parentSn: '8',
  extraParam: '{"supportBlueDirectCon":1,"supportBlueBroadcast":1}',
}

let scope = effectScope()
beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
  Object.assign(phone, { received: [], advertised: [], fault: undefined, canAdvertise: true })
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

/** Cuts the power with two frames, of which the first is answered twice. */
async function cutPower(meter: BleMeter, time = 15_000) {
  const frames = ['070102', '070201']
  const operations: unknown[] = []
  connectEndpoints(async ({ url, data }) => {
    if (url.endsWith('star_blue_operation')) operations.push(data)
    if (url.endsWith('star_switch_ble_mode')) return { code: 200, data: { cmd: 'ab12' } }
    if (url.endsWith('get_star_next_cmd')) return { code: 200, data: { cmd: frames.shift() } }
    return { code: 200, data: (data as { resCmd?: string }).resCmd === '0701020101' ? null : {} }
  })
  const result = scope.run(() => useMeterBle(() => meter))!.run({ type: 'powerOff' })
  await vi.advanceTimersByTimeAsync(time)
  return { result: await result, operations, sent: phone.received.map(toHexText) }
}

it('carries every frame of an operation once, and closes without a farewell', async () => {
  expect(await cutPower(direct, 40_000)).toEqual({
    result: 'done',
    operations: [{ meterId: 'm', cmdType: 7, bleMode: 1, valveForcePowerOff: 0 }],
    sent: ['070102', '070201'],
  })
  scope.stop()
  expect(phone.received).toHaveLength(2)
})

it('wakes a meter first that needs it, and finds it under the name of its parent', async () => {
  expect((await cutPower(asleep)).result).toBe('done')
  expect(phone.advertised).toMatchObject([{ manufacturerId: 0x01bb }])
})

it('shows a link that was made ahead, and wakes the meter once', async () => {
  connectEndpoints(async ({ url }) => ({ code: 200, data: url.endsWith('switch_ble_mode') ? { cmd: 'ab12' } : {} }))
  const { connectType, goConnectBle, run } = scope.run(() => useMeterBle(() => asleep))!
  const connected = goConnectBle()
  expect(connectType.value).toBe('connecting')
  await vi.advanceTimersByTimeAsync(10_000)
  expect([await connected, connectType.value]).toEqual(['done', 'connected'])
  const synced = run({ type: 'syncByBlue' })
  await vi.advanceTimersByTimeAsync(10_000)
  expect([await synced, phone.advertised.length]).toEqual(['done', 1])
})

it('takes one operation at a time, however many are begun', async () => {
  const asked: string[] = []
  connectEndpoints(async ({ url }) => {
    asked.push(url.split('/').at(-1)!)
    await delay(100)
    return { code: 200, data: {} }
  })
  const { run } = scope.run(() => useMeterBle(() => direct))!
  const results = Promise.all([1, 2, 3].map(() => run({ type: 'syncByBlue' })))
  await vi.advanceTimersByTimeAsync(30_000)
  await results
  expect(asked).toEqual([1, 2, 3].flatMap(() => ['star_blue_operation', 'get_star_next_cmd']))
})

it('begins no operation when the phone cannot advertise', async () => {
  phone.canAdvertise = false
  expect(await cutPower(asleep)).toMatchObject({ result: 'advertisingFailed', operations: [] })
})

it.each([
  ['away', 0],
  ['silent', 1],
] as const)('gives up after 30 s on a meter that is %s', async (fault, frames) => {
  phone.fault = fault
  const { result, sent } = await cutPower(direct, 30_500)
  expect([result, sent.length, toastText.value]).toEqual(['failed', frames, '无法连接设备蓝牙，请稍后重试'])
})
