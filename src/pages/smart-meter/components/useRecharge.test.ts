/*
 * Tests how a recharge keeps its choice of a bill, and the bill itself, in step with the company's
 * settings and the typed amount. Each test mounts a bare component so that useRecharge runs inside
 * a setup, then changes the form and flushes promises to let its watchers run.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { Brand } from '@/areas/devices/rules/brands'
import { connectEndpoints } from '@/core/endpoint'
import { useRecharge } from './useRecharge'

// The user declines in both cases. An empty setting leaves that choice standing and gives 0; a
// settled one overrides it and gives 1.
it.each([
  ['the company leaves it open', '{}', 0],
  ['the company has settled it since', '{"yesValue":1}', 1],
])('a recharge that was to go without a bill, where %s', async (_where, value, isGenBill) => {
  connectEndpoints(async ({ data }) => {
    const isAsked = (data as { mark?: string }).mark === 'ELECTRIC_METER_RECHARGE_SELECT_GEN_BILL'
    return { code: 200, data: isAsked ? { onOff: 1, value } : undefined }
  })
  let recharge!: ReturnType<typeof useRecharge>
  mount({ setup: () => void (recharge = useRecharge('electric', 'm1', () => ({}) as never)), render: () => null })
  recharge.form.wantsBill = false
  await flushPromises()
  expect(recharge.order().isGenBill).toBe(isGenBill)
})

/**
 * Vitest lifts vi.mock above the imports, so the function it uses has to be hoisted as well.
 */
const open = vi.hoisted(() => vi.fn())
vi.mock(import('@/core/navigation'), async original => ({ ...(await original()), open }))

it('offers a bill as it was confirmed once its amount is another', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  let recharge!: ReturnType<typeof useRecharge>
  const meter = { brand: Brand.painuo } as never
  mount({ setup: () => void (recharge = useRecharge('electric', 'm1', () => meter)), render: () => null })
  // Plays the user on the bill page: marks the bill as paid, writes a remark and adds a line of
  // 2000.
  open.mockImplementation(async (_route, _query, { bills: [bill], ...more }) => ({
    ...more,
    comment: '已付现金',
    bills: [{ ...bill, isPaid: 1, feeList: [...bill.feeList, { feeSubjectId: 'service', feeAmount: 2000 }] }],
  }))
  for (const amount of [100, 200]) {
    recharge.form.amount = amount
    await flushPromises()
    await recharge.editBill()
  }
  // The second amount, 200 yuan, replaces the first line with 20,000 fen. The added line, the
  // payment mark and the remark come from the bill confirmed for 100.
  const offered = { comment: '已付现金', bills: [{ isPaid: 1, feeList: [{ feeAmount: 20_000 }, { feeAmount: 2000 }] }] }
  expect(open.mock.lastCall![2]).toMatchObject(offered)
})

// For painuo nothing is worked out, so the question stays empty at both amounts and only the
// amount itself can tell the watcher of the change.
it.each([Brand.chaoyi, Brand.painuo])('asks for another bill with another amount, also of brand %i', async brand => {
  connectEndpoints(async () => ({ code: 200 }))
  let recharge!: ReturnType<typeof useRecharge>
  mount({
    setup: () => void (recharge = useRecharge('electric', 'm1', () => ({ brand }) as never)),
    render: () => null,
  })
  recharge.form.amount = 100
  await flushPromises()
  // Set after the first flush, as the change to 100 would otherwise clear it before the change
  // under test.
  recharge.bill.value = { bills: [] } as never
  recharge.form.amount = 200
  await flushPromises()
  expect(recharge.bill.value).toBeUndefined()
})
