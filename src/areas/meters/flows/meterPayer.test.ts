import { flushPromises, mount } from '@vue/test-utils'
import { reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import type { CostBearer, CurrentRenter } from '../api/bills'
import { Bearer, UsualPayer } from '../codes'
import { useMeterPayer } from './meterPayer'

const gateway = vi.hoisted(() => ({ knows: {} as CurrentRenter }))
vi.mock('../api/bills', () => ({ viewCurrentRenterInfo: async () => ({ code: 200, data: gateway.knows }) }))

const renter = { defaultType: UsualPayer.tenant, renterName: '王芳', renterPhone: '13800000011' }

async function start(more: { roomId?: string; first?: CostBearer } = {}) {
  const first = { bizType: Bearer.tenant, payerName: '', payerPhone: '' }
  let payer!: ReturnType<typeof useMeterPayer<object>>
  const setup = () =>
    void (payer = useMeterPayer(reactive<Partial<CostBearer>>({}), {
      kind: 'electric',
      meterId: 'm1',
      first,
      ...more,
    }))
  mount({ setup, render: () => null })
  await flushPromises()
  return payer
}

it('brings a corrected phone back with its bearer', async () => {
  gateway.knows = renter
  const payer = await start()
  payer.payerPhone = '13800000099'
  payer.bizType = Bearer.company
  expect(payer.payerPhone).toBe(renter.renterPhone)
  payer.bizType = Bearer.tenant
  expect(payer).toMatchObject({ payerName: renter.renterName, payerPhone: '13800000099' })
})

it.each<[string, roomId: string | undefined, CurrentRenter, Partial<CostBearer>]>([
  ['names an occupant who pays', undefined, { checkInName: '李明' }, { bizType: Bearer.occupant, payerName: '李明' }],
  ['names the tenant where nobody lives there', undefined, {}, { bizType: Bearer.tenant, payerName: '王芳' }],
  ["names a room's tenant", 'r1', { checkInName: '李明' }, { bizType: Bearer.tenant, payerName: '王芳' }],
])('%s where occupants usually pay', async (_what, roomId, knows, expected) => {
  gateway.knows = { defaultType: UsualPayer.occupant, ...knows }
  const payer = await start({
    first: { bizType: Bearer.tenant, payerName: '王芳', payerPhone: '13800000011' },
    roomId,
  })
  expect(payer).toMatchObject(expected)
})
