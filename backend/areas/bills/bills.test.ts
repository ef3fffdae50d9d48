// @vitest-environment node
import { expect, it } from 'vitest'
import type { Page } from '@/core/endpoint'
import type { BillCounts, BillEntry } from '@/areas/bills/api/bills'
import { startLetting } from '../tenantContracts/testSetup'

it('counts the bills of a house as it lists them', async () => {
  const { ask } = await startLetting()
  const house = { bizType: 0, id: '', pid: 'h11', current: 1, size: 1000 }
  const list = (query: object) => ask<Page<BillEntry>>('/app2b/bill/list', { ...house, ...query })
  const counts = await ask<BillCounts>('/app2b/bill/biz_stat', { ...house, billStatus: 2 })
  const states: [keyof BillCounts, object][] = [
    ['dataTotal', {}],
    ['undoneTotal', { billStatus: 1 }],
    ['completedTotal', { billStatus: 2 }],
    ['cancelTotal', { billStatus: 9 }],
    ['badDebtTotal', { billStatus: 8 }],
    ['overdueTotal', { exBillStatusList: [11] }],
    ['incomeTotal', { exBillStatusList: [12] }],
    ['expendTotal', { exBillStatusList: [13] }],
    ['inPaymentTotal', { exBillStatusList: [14] }],
  ]
  for (const [name, query] of states) {
    expect([name, (await list(query)).total]).toEqual([name, counts[name]])
    expect(counts[name], name).toBeGreaterThan(0)
  }
  const settled = (await list({ billStatus: 2 })).records
  expect(counts.amountDiffTotal).toBe(settled.reduce((sum, bill) => sum + bill.totalMoney, 0))
  const fees = await ask('/app2b/bill/get_bill_fee_simple_stat', { ...house, billStatus: 2 })
  expect(fees).toMatchObject({
    needAmountDiffTotal: counts.amountDiffTotal,
    paidAmountDiffTotal: counts.amountDiffTotal,
    unpaidAmountDiffTotal: 0,
  })
})
