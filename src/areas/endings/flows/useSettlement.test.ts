import { reactive, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { Handling } from '../codes'
import { noSideChoices, useSettlement } from './useSettlement'

vi.mock('@/core/session', () => ({ hasMark: () => true }))

it.each([
  [Handling.bill, 1, Handling.bill],
  [Handling.badDebt, 1, undefined],
  [Handling.offline, 1, undefined],
  [Handling.apply, 2, undefined],
])('keeps way %i, or asks again, while the net has the other sign', (chosen, feeDirection, kept) => {
  const worked = ref([{ feeDirection, amount: 100 }])
  const rights = () => ({ allowed: [1, 2, 3] })
  const side = useSettlement(reactive(noSideChoices()), { rights, worked: () => worked.value, quiteDate: () => '' })
  side.handling = chosen
  worked.value = [{ feeDirection: 3 - feeDirection, amount: 100 }]
  expect(side.handling).toBe(kept)
  worked.value = [{ feeDirection, amount: 70 }]
  expect(side.handling).toBe(chosen)
})
