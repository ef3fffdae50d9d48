/*
 * Mounts the composable in a bare component over a stubbed endpoint and reads the amounts its
 * lines begin with. Where an application is restarted (`false`), what is still open of a line
 * limits its amount; where it is paid again (`true`), it doesn't. The amounts are polled, because
 * the record arrives only after the mount.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { connectEndpoints } from '@/core/endpoint'
import { useReapplication } from './useReapplication'

it('applies for no more than a part payment has left', async () => {
  // The endpoint builds its answer at each request, so a change of this variable shows in the next
  // reply.
  let notOccurredMoney = 500
  const answer = () => ({ annexList: [], detailList: [{ id: 'l', feeSubjectName: '租金', notOccurredMoney }] })
  connectEndpoints(async () => ({ code: 200, data: answer() }))
  let again!: ReturnType<typeof useReapplication>
  mount({ setup: () => ((again = useReapplication('p', false)), () => null) })
  const { form, preview } = again
  await expect.poll(() => form.lines[0]?.money).toBe(500)
  notOccurredMoney = 200
  // After `fill()` the line has 200 open. The 400 put over it is more than that, so the watch on
  // the preview has to bring it down to 200.
  await preview.renew(fill => {
    fill()
    form.lines[0]!.money = 400
  })
  await expect.poll(() => form.lines[0]!.money).toBe(200)
})

// In the first case the rent isn't among the named lines and gets 0. In the second no line has an
// id, but there are two on either side, so they match by position. In the third one unnamed line
// faces two open ones, and each takes its open amount.
it.each([
  ['as was applied for', [{ billDetailId: 'deposit', payAmount: 400 }], [400, 0]],
  ['line by line where they aren’t named', [{ payAmount: 400 }, { payAmount: 10 }], [400, 10]],
  ['over all that is open where the old lines tell nothing', [{ billDetailId: '', payAmount: 400 }], [470, 30]],
])('begins %s', async (_, feeList, amounts) => {
  const detailList = [
    { id: 'deposit', feeSubjectName: '押金', notOccurredMoney: 470 },
    { id: 'rent', feeSubjectName: '租金', notOccurredMoney: 30 },
  ]
  connectEndpoints(async () => ({ code: 200, data: { annexList: [], detailList, feeList } }))
  let again!: ReturnType<typeof useReapplication>
  mount({ setup: () => ((again = useReapplication('p', false)), () => null) })
  await expect.poll(() => again.form.lines.map(line => line.money)).toEqual(amounts)
})

it('pays the whole again where the old bill has nothing left', async () => {
  const line = { billDetailId: 'l', money: 500, notOccurredMoney: 0 }
  connectEndpoints(async () => ({ code: 200, data: { annexInfoList: [], payeeInfo: {}, billDetailList: [line] } }))
  let again!: ReturnType<typeof useReapplication>
  mount({ setup: () => ((again = useReapplication('p', true)), () => null) })
  await expect.poll(() => again.preview.data).toBeDefined()
  // The watch on the preview runs after the data is set. Without this tick, a line wrongly cut
  // from 500 to 0 could go unnoticed.
  await nextTick()
  expect(again.form.lines[0]!.money).toBe(500)
})
