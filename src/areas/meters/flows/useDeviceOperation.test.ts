import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { connectEndpoints } from '@/core/endpoint'
import { toastText } from '@/core/feedback'
import type { MeterDetail } from '../api/detail'
import { OperationResult } from '../codes'
import { useDeviceOperation } from './useDeviceOperation'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each([
  [true, ['failed', 'running', 'done']],
  [false, ['running', 'running', 'done']],
])('a refused question about an operation, where it counts as a failure: %s', async (refusalFails, expected) => {
  const replies = [
    { code: 400, msg: '设备忙' },
    { code: 200, data: { result: OperationResult.running } },
    { code: 200, data: { result: OperationResult.done } },
  ]
  connectEndpoints(async () => replies.shift()!)
  const scope = effectScope()
  const { progress, follow } = scope.run(() =>
    useDeviceOperation('electric', () => ({ id: 'm' }) as MeterDetail, { every: 1000, times: 60, refusalFails }),
  )!
  const send = async () => ({ code: 200, data: { operationId: 'o' } })
  void follow(
    { type: 'recharge', title: '充值', running: '正在充值', send, overBluetooth: { type: 'recharge' } },
    'network',
  )
  const seen: string[] = []
  for (const time of [1000, 1000, 3000]) {
    await vi.advanceTimersByTimeAsync(time)
    if (!seen.length) expect(toastText.value).toBe('设备忙')
    seen.push(progress.state)
  }
  expect(seen).toEqual(expected)
  scope.stop()
})
