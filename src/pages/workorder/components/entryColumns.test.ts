import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { HouseSearch } from '@/areas/houses/api/houses'
import { ChooseType } from '@/areas/houses/codes'
import { selectHouse } from '@/areas/houses/flows/selectHouse'
import { houseQuery } from '@/areas/houses/rules/houseSearch'
import { Requester } from '@/areas/workOrders/codes'
import { connectEndpoints } from '@/core/endpoint'
import { requestColumns } from './entryColumns'
import { useEntry, type Entry } from './useEntry'

vi.mock('@/areas/houses/flows/selectHouse', () => ({ selectHouse: vi.fn() }))

it('gives a sort of job its address back, but not beside the house of another', () => {
  connectEndpoints(async () => ({ code: 200 }))
  let entry!: Entry
  mount({ setup: () => void (entry = useEntry('universal')), render: () => null })
  const { form } = entry
  const turnTo = (universalTypeId: string) => {
    const { cb } = requestColumns(entry, { types: [], sources: [] } as never, [])[0]!
    form.universalTypeId = universalTypeId
    cb!(form)
    return form.fullAddress
  }
  Object.assign(form, { universalTypeId: 'move', houseId: 'h1', fullAddress: '青禾公寓101' })
  expect([turnTo('check'), turnTo('move')]).toEqual(['', '青禾公寓101'])
  turnTo('check')
  Object.assign(form, { houseId: 'h2', fullAddress: '青禾公寓102' })
  expect([turnTo('move'), turnTo('check')]).toEqual(['', '青禾公寓102'])
})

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

it('brings a requester who was typed in back with their role', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  let entry!: Entry
  mount({ setup: () => void (entry = useEntry('repair')), render: () => null })
  const { form } = entry
  const together = JSON.stringify([{ name: '李明', phone: '13800000001' }])
  const contract = { bizId: 'c1', houseId: 'h1', name: '王芳', phone: '13800000000', constituteType: 2, together }
  vi.mocked(selectHouse).mockResolvedValueOnce({ chooseType: ChooseType.picked, ...contract } as never)
  await entry.chooseAddress()
  form.applyName = '李明的母亲'
  const named = [Requester.signer, Requester.occupant].map(role => {
    const before = form.belongType
    form.belongType = role
    entry.changeRole(before)
    return form.applyName
  })
  expect(named).toEqual(['王芳', '李明的母亲'])
})

it('offers the tenants of the house that it is raised from, and all of them to whoever types', async () => {
  const ask = vi.fn(async (_options: { data?: unknown }) => ({ code: 200, data: [] }))
  connectEndpoints(ask as never)
  let entry!: Entry
  const house = { houseId: 'h1', housePid: 'h1', fullAddress: '文鼎苑公区' }
  mount({ setup: () => void (entry = useEntry('universal', undefined, house)), render: () => null })
  await entry.chooseAddress()
  const options = vi.mocked(selectHouse).mock.lastCall![0]
  for (const typed of ['', '王芳']) await options.getList!(houseQuery(options, typed))
  expect(ask.mock.calls.slice(-2).map(([{ data }]) => (data as HouseSearch).houseId)).toEqual(['h1', undefined])
})

it('is raised by whoever came, once its department lets nobody else be named', async () => {
  const locked = { applyName: { unEditable: 1 }, applyPhone: { unEditable: 1 } }
  connectEndpoints(async ({ url, data }) => {
    const isStrict = url.includes('module_field_config') && (data as { deptId?: string }).deptId === 'd2'
    return { code: 200, data: isStrict ? { fieldsObj: locked } : undefined }
  })
  let entry!: Entry
  mount({ setup: () => void (entry = useEntry('distribution')), render: () => null })
  const { form, known } = entry
  Object.assign(form, Object.assign(known, { applyName: '沈佳宜', applyPhone: '13800000000' }))
  Object.assign(form, { applyName: '王芳', applyPhone: '138' })
  entry.about.deptId = 'd2'
  await expect.poll(() => [form.applyName, form.applyPhone]).toEqual(['沈佳宜', '13800000000'])
})
