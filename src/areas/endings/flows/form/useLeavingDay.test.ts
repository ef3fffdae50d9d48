/*
 * Checks which type of quit `useLeavingDay` proposes around the last day of a term, with the clock
 * and the record changing under it.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { reactive, shallowRef } from 'vue'
import { parseDate } from '@/core/date'
import { DayOption, QuitType } from '../../codes'
import type { QuitState } from './state'
import { useLeavingDay } from './useLeavingDay'

// A faked date would otherwise last into the next case.
afterEach(() => void vi.useRealTimers())

it.each([
  ['2030-05-30', QuitType.breach],
  ['2030-05-31', QuitType.normal],
])('keeps the type that was proposed on %s when the record comes anew on another day', (opened, type) => {
  // Only `Date` is faked, so real timers go on running; another call moves the day.
  const goTo = (day: string) => vi.useFakeTimers({ toFake: ['Date'], now: parseDate(day)! })
  goTo(opened)
  // Each call makes a new object, so assigning it triggers whatever follows `record.data`, though
  // its values are equal.
  const terms = () => ({ beginTime: '2029-06-01', endTime: '2030-05-31', breakDateAllowEqual: 1 })
  const record = reactive({ data: terms() })
  const quiteDate = { selectedList: Object.values(DayOption), canBeforeCurrent: 0, canLaterCurrent: 0 }
  const state = { variant: {}, entry: {}, record, chosen: { days: {} }, config: { fieldsObj: { quiteDate } } }
  const none = shallowRef()
  const days = useLeavingDay({ ...state, has: () => true } as unknown as QuitState, {
    ...{ stored: none as never, application: none as never },
    ...{ type: () => days.proposedType(), day: () => '' },
  })
  expect(days.proposedType()).toBe(type)
  goTo(type === QuitType.breach ? '2030-05-31' : '2030-06-01')
  record.data = terms()
  expect(days.proposedType()).toBe(type)
})
