/*
 * Drives the record behind the entry form through address choices and changes of source, and
 * checks what stays in it. Each test mounts a component that draws nothing, so that `useEntry`
 * runs inside a `setup`, and keeps the returned entry to call it directly. The endpoints are
 * connected to stubs, and a test that needs a chosen house queues the picker's answer before it
 * calls `chooseAddress`.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { HouseSearch } from '@/areas/houses/api/houses'
import { ChooseType } from '@/areas/houses/codes'
import { selectHouse } from '@/areas/houses/flows/selectHouse'
import { houseQuery } from '@/areas/houses/rules/houseSearch'
import type { WorkOrder } from '@/areas/workOrders/api/records'
import { OrderSource } from '@/areas/workOrders/codes'
import { connectEndpoints } from '@/core/endpoint'
import { useEntry, type Entry } from './useEntry'

// Vitest lifts this above the imports, so `useEntry` gets the same mock that the tests queue
// answers on.
vi.mock('@/areas/houses/flows/selectHouse', () => ({ selectHouse: vi.fn() }))

it("keeps a contract's tenant and its department's settings only as long as the order is about that house", async () => {
  connectEndpoints(async () => ({ code: 200 }))
  let entry!: Entry
  mount({ setup: () => void (entry = useEntry('repair')), render: () => null })
  const contract = { bizId: 'c1', houseId: 'h1', deptId: 'd1', name: '王芳', phone: '13800000000' }
  vi.mocked(selectHouse).mockResolvedValueOnce({ chooseType: ChooseType.picked, ...contract } as never)
  await entry.chooseAddress()
  expect([entry.form.applyName, entry.deptId()]).toEqual(['王芳', 'd1'])
  vi.mocked(selectHouse).mockResolvedValueOnce({ chooseType: ChooseType.typed, fullAddress: '待定房源' } as never)
  await entry.chooseAddress()
  const { houseId, applyName, applyPhone } = entry.form
  expect([houseId, applyName, applyPhone, entry.deptId()]).toEqual(['', '', '', undefined])
})

it('leaves whoever was typed in as asking for it where the present address is chosen again', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  let entry!: Entry
  mount({ setup: () => void (entry = useEntry('complaint')), render: () => null })
  async function choose(row: { bizId: string; name: string } | undefined) {
    const chosen = { fullAddress: '文鼎苑1002室', ...(row && { houseId: 'h1', ...row }) }
    const chooseType = row ? ChooseType.picked : ChooseType.typed
    vi.mocked(selectHouse).mockResolvedValueOnce({ ...chosen, chooseType } as never)
    await entry.chooseAddress()
    return entry.form.houseId + entry.form.applyName
  }
  const tenant = { bizId: 'c1', name: '林鹏飞' }
  await choose(tenant)
  entry.form.applyName = '室友小李'
  // The first call picks the same contract again, the second confirms the same address as typed
  // text without a `houseId`. Both count as present, so `chooseAddress` returns before it writes
  // anything.
  expect([await choose(tenant), await choose(undefined)]).toEqual(['h1室友小李', 'h1室友小李'])
  // Address and house are the same, but `c2` isn't `c1`: another tenant's row, which is taken over
  // with its name.
  expect(await choose({ bizId: 'c2', name: '王芳' })).toBe('h1王芳')
})

it('offers the tenants of the house that it is raised from, and all of them to whoever types', async () => {
  const ask = vi.fn(async (_options: { data?: unknown }) => ({ code: 200, data: [] }))
  connectEndpoints(ask as never)
  let entry!: Entry
  const house = { houseId: 'h1', housePid: 'h1', fullAddress: '文鼎苑公区' }
  mount({ setup: () => void (entry = useEntry('universal', undefined, house)), render: () => null })
  await entry.chooseAddress()
  // No answer is queued here, so the choice ends with `undefined`; only the options handed to the
  // picker matter.
  const options = vi.mocked(selectHouse).mock.lastCall![0]
  for (const typed of ['', '王芳']) await options.getList!(houseQuery(options, typed))
  expect(ask.mock.calls.slice(-2).map(([{ data }]) => (data as HouseSearch).houseId)).toEqual(['h1', undefined])
})

it("brings a tenant's repair back after a turn to the company, and sends nothing of it as the company's", async () => {
  connectEndpoints(async () => ({ code: 200 }))
  const contract = { bizId: 'c1', houseId: 'h1', fullAddress: '文鼎苑1002室', constituteType: 1 }
  const order = { ...contract, id: 'o1', sourceType: OrderSource.tenant, applyName: '王芳', applyPhone: '13800000000' }
  const visit = { visitBeginTime: '08:00', visitEndTime: '12:00' }
  let entry!: Entry
  const stored = { ...order, ...visit } as unknown as WorkOrder
  mount({ setup: () => void (entry = useEntry('repair', stored)), render: () => null })
  // A copy, because `entry.form` itself changes with each turn.
  const before = { ...entry.form }
  // The new source has to be in the form before `followSource` runs, which is told the former one.
  function turn(sourceType: OrderSource) {
    const former = entry.form.sourceType
    entry.form.sourceType = sourceType
    entry.followSource(entry.form, former)
  }
  turn(OrderSource.company)
  expect(entry.form).toMatchObject({ bizId: '', houseId: '', fullAddress: '', applyName: '', visitEndTime: '' })
  // A house taken for the company in between, which must not show up in the tenant's entry.
  const other = { chooseType: ChooseType.picked, houseId: 'h2', fullAddress: '文鼎苑1003室', name: '陈立' }
  vi.mocked(selectHouse).mockResolvedValueOnce(other as never)
  await entry.chooseAddress()
  turn(OrderSource.tenant)
  expect(entry.form).toEqual(before)
  // Reads the signer kept beside the form, so this fails if 陈立 from the company's house were still
  // there.
  entry.followRole()
  expect(entry.form.applyName).toBe('王芳')
})
