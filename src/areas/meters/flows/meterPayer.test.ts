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
  let payers!: ReturnType<typeof useMeterPayer<object>>
  const setup = () =>
    void (payers = useMeterPayer(reactive<Partial<CostBearer>>({}), {
      kind: 'electric',
      meterId: 'm1',
      first,
      ...more,
    }))
  mount({ setup, render: () => null })
  await flushPromises()
  return payers
}

it.each([
  ['a vacant room', {}, '李明'],
  ['a room that is let', renter, '王芳'],
])('keeps whoever was typed in for another bearer where nobody else is known: %s', async (_room, knows, payer) => {
  gateway.knows = knows
  const payers = await start()
  Object.assign(payers.form, { payerName: '李明', payerPhone: '13800000012' })
  payers.changeBearer(Bearer.company)
  expect(payers.form).toMatchObject({ bizType: Bearer.company, payerName: payer })
})

it('brings a corrected phone back with its bearer', async () => {
  gateway.knows = renter
  const payers = await start()
  payers.form.payerPhone = '13800000099'
  payers.changeBearer(Bearer.company)
  expect(payers.form.payerPhone).toBe(renter.renterPhone)
  payers.changeBearer(Bearer.tenant)
  expect(payers.form).toMatchObject({ payerName: renter.renterName, payerPhone: '13800000099' })
})

it.each<[string, roomId: string | undefined, CurrentRenter, Partial<CostBearer>]>([
  ['names an occupant who pays', undefined, { checkInName: '李明' }, { bizType: Bearer.occupant, payerName: '李明' }],
  ['names the tenant where nobody lives there', undefined, {}, { bizType: Bearer.tenant, payerName: '王芳' }],
  ["names a room's tenant", 'r1', { checkInName: '李明' }, { bizType: Bearer.tenant, payerName: '王芳' }],
])('%s where occupants usually pay', async (_what, roomId, knows, payer) => {
  gateway.knows = { defaultType: UsualPayer.occupant, ...knows }
  const payers = await start({
    first: { bizType: Bearer.tenant, payerName: '王芳', payerPhone: '13800000011' },
    roomId,
  })
  expect(payers.form).toMatchObject(payer)
})

it.each<[string, Bearer, CurrentRenter, string]>([
  ['a tenant', Bearer.occupant, renter, '王芳'],
  ['an occupant', Bearer.company, { defaultType: UsualPayer.occupant, checkInName: '李明' }, '李明'],
])('keeps %s as payer where nobody is known for the chosen bearer', async (_who, bearer, knows, payer) => {
  gateway.knows = knows
  const payers = await start()
  payers.form.bizType = bearer
  expect(payers.form).toMatchObject({ bizType: bearer, payerName: payer })
})
