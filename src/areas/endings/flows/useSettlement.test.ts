/*
 * Checks how the choices made on one side of a settlement hold up when its answer changes. The
 * first test switches the sign of the net; the others edit or strike out the balance of a meter.
 */
import { reactive, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { Handling } from '../codes'
import { noSideChoices, useSettlement } from './useSettlement'

// Every mark is held, so no way of handling drops out for want of one.
vi.mock('@/core/session', () => ({ hasMark: () => true }))

it.each([
  [Handling.badDebt, 1],
  [Handling.offline, 1],
  [Handling.apply, 2],
])('makes a bill in place of way %i while the net has the other sign', (chosen, feeDirection) => {
  // A ref, so that replacing the answer makes the side work out its net again.
  const worked = ref([{ feeDirection, amount: 100 }])
  const rights = () => ({ allowed: [1, 2, 3] })
  const side = useSettlement(reactive(noSideChoices()), { rights, worked: () => worked.value })
  // The choice is stored under the net's direction. After 1 becomes 2 the other direction has none
  // and falls back to a bill; the way back finds it again, though the amount is now 70.
  side.handling = chosen
  worked.value = [{ feeDirection: 3 - feeDirection, amount: 100 }]
  expect(side.handling).toBe(Handling.bill)
  worked.value = [{ feeDirection, amount: 70 }]
  expect(side.handling).toBe(chosen)
})

it.each([{ feeDirection: 1 }, { feeSubjectId: 'repair' }, { beginDate: '2024-04-02' }])(
  'keeps %j of a meter’s balance whose amount stays',
  async change => {
    const balance = {
      feeSubjectId: 'power',
      feeDirection: 2,
      amount: 100,
      belongingMeterId: 'm',
      beginDate: '2024-04-01',
    }
    const rights = () => ({ allowed: [] })
    const side = useSettlement(reactive(noSideChoices()), { rights, worked: () => [balance] })
    await side.edit(async () => [{ ...balance, ...change }], 0)
    expect(side.lines[0]).toMatchObject(change)
  },
)

it('moves a balance along that was struck out while it was to be paid out', () => {
  const balance = { feeSubjectId: 'power', feeDirection: 2, amount: 100, belongingMeterId: 'old' }
  const moves = ref(false)
  const side = useSettlement(reactive(noSideChoices()), {
    rights: () => ({ allowed: [] }),
    // The same balance returns with a `changeRoomMeterId` once `moves` is set, so the removal was
    // made on a line that has since changed.
    worked: () => [{ ...balance, changeRoomMeterId: moves.value ? 'new' : undefined }],
  })
  side.remove(0)
  expect(side.lines).toEqual([])
  moves.value = true
  expect(side.lines).toMatchObject([{ amount: 100, changeRoomMeterId: 'new' }])
})
