import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import type { MeterDetail } from '../api/detail'
import type { MeterKind } from '../codes'
import type { DeviceOperation } from './useDeviceOperation'
import { useMeterOperations } from './useMeterOperations'

vi.mock('@/components/overlay/dialogs', () => ({ confirm: async () => true }))
vi.mock('./useDeviceOperation', () => ({
  useDeviceOperation: () => ({
    chooseRoad: async () => 'bluetooth',
    follow: async ({ announce }: DeviceOperation) => !!(await announce?.()),
  }),
}))

it.each<[MeterKind, object[]]>([
  ['electric', [{ electricMeterId: 'm', sendingMethod: 1 }]],
  ['water', []],
])('a phone clears a %s meter, and the gateway does not do so too', async (kind, expected) => {
  const sent: unknown[] = []
  connectEndpoints(async ({ data }) => {
    sent.push(data)
    return { code: 200, data: {} }
  })
  const meter = { id: 'm', brand: 99, runtimeMode: 0, paymentMode: 1, status: 1, overdraft: 0 } as MeterDetail
  await useMeterOperations(kind, () => meter, { changed() {}, unbound() {} }).operate('clear')
  expect(sent).toEqual(expected)
})
