import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import type { MeterDetail, MeterRoom } from '../api/detail'
import { AllocationMode, type MeterKind } from '../codes'
import type { DeviceOperation } from './useDeviceOperation'
import { useMeterOperations } from './useMeterOperations'

const [confirm, chooseRecord] = vi.hoisted(() => [vi.fn(async () => true), vi.fn()])
vi.mock('@/components/overlay/dialogs', () => ({ confirm }))
vi.mock('@/components/pickers/chooseRecord', () => ({ chooseRecord }))
vi.mock('./useDeviceOperation', () => ({
  useDeviceOperation: () => ({
    chooseRoad: async () => 'bluetooth',
    follow: async ({ announce, send }: DeviceOperation, road: string) =>
      !!(await (road === 'network' ? send() : announce?.())),
  }),
}))

const room = { id: 'a', roomName: 'A', surplusBalance: 5 }

it.each<[string, MeterKind, MeterRoom | undefined, object[]]>([
  ['a phone clears an electric meter', 'electric', undefined, [{ electricMeterId: 'm', sendingMethod: 1 }]],
  ['a phone clears a water meter', 'water', undefined, []],
  ['the gateway clears the room of one', 'water', room, [{ waterMeterId: 'm', isAllocation: 1, houseId: 'a' }]],
])('%s, and nobody else does so too', async (_who, kind, of, expected) => {
  const sent: unknown[] = []
  connectEndpoints(async ({ data }) => {
    sent.push(data)
    return { code: 200, data: {} }
  })
  const meter = { id: 'm', brand: 99, runtimeMode: 0, paymentMode: 1, status: 1, overdraft: 0 } as MeterDetail
  await useMeterOperations(kind, () => meter, { changed() {}, unbound() {} }).operate('clear', of)
  expect(sent).toEqual(expected)
})

it('ends the sharing of a meter on which rooms have paid ahead only for whoever agrees', async () => {
  let changes = 0
  connectEndpoints(async () => ({ code: 200, data: changes++ }))
  confirm.mockResolvedValue(false)
  async function endSharing(...balances: number[]) {
    const roomList = balances.map(surplusBalance => ({ ...room, surplusBalance }))
    const meter = { id: 'm', paymentMode: 1, status: 1, surplusBalance: 0, roomList }
    chooseRecord.mockResolvedValueOnce(AllocationMode.none)
    const { operate } = useMeterOperations('electric', () => meter as MeterDetail, { changed() {}, unbound() {} })
    await operate('allocation')
    return changes
  }
  expect(await endSharing(5, -5)).toBe(0)
  expect(await endSharing(0)).toBe(1)
})
