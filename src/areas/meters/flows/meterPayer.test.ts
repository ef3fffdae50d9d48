import { flushPromises, mount } from '@vue/test-utils'
import { reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { personIn } from '@/areas/people/flows/usePerson'
import { session, type Employee } from '@/core/session'
import type { CurrentRenter, MeterPayer } from '../api/bills'
import { Bearer, UsualPayer } from '../codes'
import { newBill } from '../rules/bills'
import { newPayers, nobody, useMeterPayer, withPayer } from './meterPayer'

const gateway = vi.hoisted(() => ({ knows: {} as CurrentRenter }))
vi.mock('../api/bills', () => ({ viewCurrentRenterInfo: async () => ({ code: 200, data: gateway.knows }) }))

const renter = { defaultType: UsualPayer.tenant, renterName: '王芳', renterPhone: '13800000011' }

interface Start {
  roomId?: string
  first?: MeterPayer
  confirmed?: MeterPayer
  /** Before the gateway has answered. */
  typed?: Partial<MeterPayer>
}

async function begin({ typed, ...more }: Start = {}) {
  const first = { bizType: Bearer.tenant, ...nobody }
  let meter!: ReturnType<typeof useMeterPayer>
  const setup = () => void (meter = useMeterPayer({ kind: 'electric', meterId: 'm1', first, ...more }))
  mount({ setup, render: () => null })
  Object.assign(reactive(meter.fields), typed)
  await flushPromises()
  return meter
}
const start = async (more?: Start): Promise<MeterPayer> => reactive((await begin(more)).fields)

it('names nobody for the owner, and brings the tenant’s corrected phone and account back', async () => {
  gateway.knows = renter
  const payer = await start({ first: { ...nobody, bizType: Bearer.tenant, paymentAccount: '6222' } })
  payer.payerPhone = '13800000099'
  payer.bizType = Bearer.owner
  expect(payer).toMatchObject(nobody)
  payer.bizType = Bearer.tenant
  expect(payer).toMatchObject({ payerName: renter.renterName, payerPhone: '13800000099', paymentAccount: '6222' })
})

it('keeps a phone that was typed before the gateway has told who lives there', async () => {
  gateway.knows = renter
  expect(await start({ typed: { payerPhone: '13800000099' } })).toMatchObject({
    payerName: '',
    payerPhone: '13800000099',
  })
})

it('asks whose account stands under another name, and not again once the bill was confirmed', async () => {
  gateway.knows = renter
  const first = { ...nobody, bizType: Bearer.tenant, paymentAccount: '6222' }
  const { payer } = await begin({ first })
  payer.value.payerName = '李明'
  expect(personIn(payer.value)?.question()?.words).toContain('收款账号 尾号6222')
  const confirmed = { ...first, payerName: '李明', payerPhone: '13800000012' }
  const again = await begin({ first, confirmed })
  expect(again.payer.value).toMatchObject({ payerName: '李明', paymentAccount: '6222' })
  expect(personIn(again.payer.value)?.question()).toBeUndefined()
})

it('asks the same of a reading’s bill, also where that is taken up again', () => {
  const prepared = reactive(newBill('2027-01-01', { payerName: '王芳' }))
  const [held] = newPayers([prepared])
  withPayer(prepared, held!).bill.paymentAccount = '6222'
  withPayer(prepared, held!).bill.payerName = '李明'
  const { bill, payer } = withPayer(prepared, held!)
  expect(bill).toMatchObject({ payerName: '李明', paymentAccount: '6222' })
  expect(personIn(payer)?.question()).toMatchObject({ former: '王芳', now: '李明', words: ['收款账号 尾号6222'] })
})

it('names whoever is at work for the company', async () => {
  gateway.knows = renter
  session.employee.value = { name: '林晓', phone: '13800000001' } as Employee
  const payer = await start()
  payer.bizType = Bearer.company
  expect(payer).toMatchObject({ payerName: '林晓', payerPhone: '13800000001', paymentAccount: '' })
})

it.each<[string, roomId: string | undefined, CurrentRenter, Partial<MeterPayer>]>([
  ['names an occupant who pays', undefined, { checkInName: '李明' }, { bizType: Bearer.occupant, payerName: '李明' }],
  ['names the tenant where nobody lives there', undefined, {}, { bizType: Bearer.tenant, payerName: '王芳' }],
  ["names a room's tenant", 'r1', { checkInName: '李明' }, { bizType: Bearer.tenant, payerName: '王芳' }],
])('%s where occupants usually pay', async (_what, roomId, knows, expected) => {
  gateway.knows = { defaultType: UsualPayer.occupant, ...knows }
  const payer = await start({
    first: { ...nobody, bizType: Bearer.tenant, payerName: '王芳', payerPhone: '13800000011' },
    roomId,
  })
  expect(payer).toMatchObject(expected)
})
