/*
 * Tests how the replies for a meter's logs and records turn into the titles, lines, tags and tips
 * of their rows. Each test connects a stub in place of the endpoints, finds a tab by its name or
 * position, calls its fetch and looks at the rows that come back. The stub has to be connected
 * before fetch runs.
 */
import { expect, it } from 'vitest'
import type { MeterDetail } from '@/areas/meters/api/detail'
import { connectEndpoints } from '@/core/endpoint'
import { logTabs, recordTabs } from './recordTabs'

// The case with prices by period drops two of its three: the sharp price is empty and the flat
// price stays 1, so the peak price, 2 to 3, makes the first line. The empty entry falls back on
// the name of its tab.
it.each<[log: string, change: object, title: string, first?: string[]]>([
  ['修改单价', { originValue: 1.2, newValue: 1.3 }, '由「1.2元/度」修改为「1.3元/度」'],
  [
    '修改单价',
    { originValue: { flatPrice: 1, peakPrice: 2 }, newValue: '{"sharpPrice":"","flatPrice":1,"peakPrice":3}' },
    '修改分时电价',
    ['峰', '由「2元/度」修改为「3元/度」'],
  ],
  ['调整付费模式', { originValue: 1, newValue: 2 }, '由「预付费」修改为「后付费」'],
  ['调整付费模式', {}, '调整付费模式'],
])('%s: %j reads "%s"', async (log, change, title, first = ['操作时间', '']) => {
  // The entries above hold numbers, while the log code calls startsWith on the new value. So the
  // page goes through the endpoint's own read where it has one.
  connectEndpoints(async ({ read }) => {
    const page = { records: [change], total: 1, pages: 1 }
    return { code: '200', data: read ? read(page as never) : page }
  })
  // The tab for the payment mode exists because that operation is among those offered; the price
  // tab depends on the meter alone.
  const tab = logTabs('electric', { id: 'm1', brand: 1 } as MeterDetail, ['paymentMode']).find(
    ({ name }) => name === log,
  )
  const reply = await tab!.fetch({ current: 1, size: 10 }, {})
  expect(reply.data?.records[0]).toMatchObject({ title })
  expect(reply.data?.records[0]?.lines[0]).toEqual(first)
})

it('draws of the further columns of a day only those that have a name', async () => {
  const dataContent = { records: [{ day: 0, totalUsage: 3, subUsage: 1 }], total: 1, pages: 1 }
  // The second column has no label and must not show up as a line.
  const dynamicColumnList = [{ prop: 'subUsage', label: '子表' }, { field: 'other' }]
  connectEndpoints(async () => ({ code: '200', data: { dataContent, dynamicColumnList } }))
  const tab = recordTabs('electric', { id: 'm1', brand: 1 } as MeterDetail).find(({ name }) => name === '日用量')
  const reply = await tab!.fetch({ current: 1, size: 10 }, {})
  expect(reply.data?.records[0]?.lines).toEqual([
    ['用电量(度)', 3],
    ['子表', 1],
  ])
})

it('explains what an empty room has used on the days on which it used something', async () => {
  // Months count from 0 in Date.UTC, so this is 5 March. Both days carry the sum of 5, but the
  // second has no usage of its own and gets no tip.
  const vacant = { day: Date.UTC(2024, 2, 5), vacantTotalUsage: 5 }
  const dataContent = { records: [{ ...vacant, totalUsage: 2 }, vacant], total: 2, pages: 1 }
  connectEndpoints(async () => ({ code: '200', data: { dataContent } }))
  const tab = recordTabs('electric', { id: 'm1', brand: 1 } as MeterDetail).find(({ name }) => name === '日用量')
  const reply = await tab!.fetch({ current: 1, size: 10 }, {})
  expect(reply.data?.records.map(row => row.vacancyTip)).toEqual([
    '-2024.03.05 00:00:00，产生异常用电2度，累计空房用电量5度',
    undefined,
  ])
})

it.each([
  [{ feeAmount: 100, chargeAmount: 125, status: 4 }, '100元 · 125度', 'off'],
  [{ feeAmount: 100 }, '100元', 'let'],
])('tells of the recharge %j what is known', async (recharge, title, tone) => {
  connectEndpoints(async () => ({ code: '200', data: { records: [recharge], total: 1, pages: 1 } }))
  // A prepaid meter opens on its recharges, hence the first tab.
  const [recharges] = recordTabs('electric', { id: 'm1', brand: 1, paymentMode: 1 } as MeterDetail)
  const reply = await recharges!.fetch({ current: 1, size: 10 }, {})
  expect(reply.data?.records[0]).toMatchObject({ title, tag: { tone } })
})
