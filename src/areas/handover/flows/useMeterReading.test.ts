/*
 * Runs the reading of meters on fake timers against a stub whose behaviour depends on the meter's
 * id. Reading starts with a request that may return an operation id, and further requests with
 * that id ask for the result. The tests cover the values and marks left on the lines, edits made
 * meanwhile, and the end of polling.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { connectEndpoints } from '@/core/endpoint'
import type { MeterLine } from '../api'
import { useMeterReading } from './useMeterReading'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function start(...ids: string[]) {
  const polls: string[] = []
  connectEndpoints(async ({ data }) => {
    const { id, operationId } = data as { id: string; operationId?: string }
    // 'failing' is refused at once and 'blank' gets no operation to ask about. 'slow' answers 0,
    // and 'silent' never has a reading.
    if (id === 'failing') return { code: 400, msg: '设备离线' } as never
    if (!operationId) return { code: 200, data: id === 'blank' ? {} : { operationId: 'o' } } as never
    polls.push(id)
    return { code: 200, data: { latestReading: id === 'slow' ? 0 : null, billingMethod: 1 } } as never
  })
  const lines = ids.map((meterId): MeterLine => ({ name: '水表', meterId, brand: 3, value: 7, valueType: 2 }))
  // The scope stands in for a component, so that stopping it acts like leaving the screen.
  const scope = effectScope()
  return { lines, polls, scope, reading: scope.run(() => useMeterReading(() => lines))! }
}

it('takes readings with their kind into all lines of a meter, and marks the other meters without losing their values', async () => {
  const { lines, polls, reading } = start('slow', 'slow', 'failing', 'silent', 'blank')
  void reading.readAll()
  await vi.advanceTimersByTimeAsync(35_000)
  // A reading of 0 is a real value and replaces 7, and `billingMethod` 1 changes the kind from 2
  // to 1. The other meters keep both and are only marked.
  expect(lines.map(({ value, valueType, readErrorFlag }) => [value, valueType, readErrorFlag])).toEqual([
    [0, 1, false],
    [0, 1, false],
    [7, 2, true],
    [7, 2, true],
    [7, 2, true],
  ])
  // A meter without a reading is asked ten times, then given up.
  expect(polls.filter(id => id === 'silent')).toHaveLength(10)
  expect(reading.progress.show).toBe(false)
})

it('leaves what was read by eye meanwhile', async () => {
  const { lines, reading } = start('slow')
  void reading.readAll()
  await vi.advanceTimersByTimeAsync(1000)
  // The line no longer holds the 7 it began with, so the meter's 0 must not overwrite it.
  lines[0]!.value = 9
  await vi.advanceTimersByTimeAsync(35_000)
  expect(lines[0]!.value).toBe(9)
})

it('stops asking when the screen is left', async () => {
  const { lines, polls, reading, scope } = start('silent')
  void reading.readOne(lines[0]!)
  await vi.advanceTimersByTimeAsync(2500)
  scope.stop()
  await vi.advanceTimersByTimeAsync(60_000)
  // Two polls fit into the first 2.5 seconds, and the minute after the stop adds none.
  expect(polls).toHaveLength(2)
})
