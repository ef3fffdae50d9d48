/*
 * Checks that remarks on a delivery bill stay with the house they were made for. The bill is
 * opened for two houses of the same contract in turn, on the same screen entry, and each time the
 * first line is given a remark before the session ends.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { SettlementLine } from '@/areas/handover/api'
import { session } from '@/core/session'
import DeliveryBill from './deliveryBill.vue'

/**
 * The same `way` and `present` serve both mounts; `remark` swaps just the input.
 */
const { way, present } = vi.hoisted(() => ({
  way: [{ id: '1', route: 'pages/bill', query: {} }],
  present: { input: {} },
}))
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  screens: way,
  useScreenContext: () => ({ entry: { ...way[0], forms: new Set() }, active: { value: true }, onBack() {} }),
  useScreen: () => present,
  // Stands for the sheet on which a remark is typed, and answers at once.
  open: async () => ({ comment: '已损坏' }),
}))

/** Opens the bill for what one house lacks, and gives its first line a remark. */
async function remark(houseId: string, goodsName: string) {
  const lines = [{ goodsName, feeSubjectName: '赔偿', amount: 100 }] as SettlementLine[]
  // bizId is the same for both houses, so houseId is what tells their bills apart.
  present.input = { fullAddress: houseId, lines, settlement: { bizId: 'c1', houseId } }
  const page = mount(DeliveryBill, { global: { stubs: { AppScreen: { template: '<div><slot /></div>' } } } })
  const line = () => page.findComponent({ name: 'CellRow' })
  // Read before the click, so it shows what the bill opened with rather than what the remark made
  // of it.
  const shown = String(line().props('label'))
  await line().trigger('click')
  session.end()
  page.unmount()
  return shown
}

// If the first bill were kept under the contract alone, the second would open with 床 in place of
// 灯.
it('bills no house for what was counted in another of its contract', async () => {
  await remark('h1', '床')
  expect(await remark('h2', '灯')).toContain('灯')
})
