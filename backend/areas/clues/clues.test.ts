// @vitest-environment node
import { expect, it } from 'vitest'
import type { Clue, ClueNote, Enquiry } from '@/areas/clues/api'
import { voidTenantContract } from '@/areas/tenantContracts/api/contracts'
import type { Page } from '@/core/endpoint'
import { at, DAY } from '../../clock'
import { sampleStaff } from '../approvals/seed'
import { signTenantContract } from '../tenantContracts/actions'
import { startLetting } from '../tenantContracts/testSetup'
import { sendDueReminders } from './actions'

const RENTER = '/app2b/renter_clue'
const lead = { clueType: 2, name: '林小满', phone: '13912340001', minMoney: 200_000, maxMoney: 300_000 }

it('masks a public lead, lets it be taken once, and shows no pool without the right', async () => {
  const { ask, post, token, signIn } = await startLetting()
  const id = await ask<string>(`${RENTER}/add`, lead)
  const found = async (query: object) => (await ask<Page<Clue>>(`${RENTER}/list`, { id, ...query })).records
  expect(await found({ clueType: 2, moneyBegin: 200_100, moneyEnd: 300_000 })).toMatchObject([{ phone: '139****0001' }])
  expect(await found({ clueType: 2, moneyBegin: 800_100, moneyEnd: '' })).toEqual([])

  await ask(`${RENTER}/grab`, { id })
  expect(await found({ clueType: 1 })).toMatchObject([{ phone: lead.phone }])
  expect((await post(`${RENTER}/grab`, { id }, token)).msg).toContain('状态已变更')
  const steward = await signIn('13800000002')
  expect((await post(`${RENTER}/list`, { clueType: 2 }, steward.token)).msg).toContain('暂无权限')
})

it('tells the assignee, and reminds once unless the note was removed', async () => {
  const { ask, post, store, token } = await startLetting()
  const id = await ask<string>(`${RENTER}/add`, lead)
  const told = (text: string) =>
    store.messages.all.filter(({ content }) => content.includes(text)).map(({ empId }) => empId)
  await ask(`${RENTER}/assigned`, { id, userId: sampleStaff.agent })
  expect(told('林小满指派给')).toEqual([sampleStaff.agent])
  const steward = store.accounts.employees.find(({ name }) => name === '陈浩')!.empId
  for (const asked of [{ userId: steward }, { userId: sampleStaff.agent, userIdList: [steward] }])
    expect((await post(`${RENTER}/assigned`, { id, ...asked }, token)).msg).toContain('暂无查看线索的权限')

  for (const content of ['回电', '记错了'])
    await ask(`${RENTER}/follow_up`, { renterClueId: id, content, reserveSeeTime: store.now() + DAY })
  const notes = await ask<ClueNote[]>(`${RENTER}/list_follow_up_by_id`, { id })
  await ask(`${RENTER}/follow_up/remove`, { id: notes.find(({ content }) => content === '记错了')!.id })
  for (const days of [2, 3]) sendDueReminders(at(store, store.now() + days * DAY))
  expect(told('林小满：')).toEqual([sampleStaff.administrator])
})

it('reminds whoever has the customer by now, but for what others wanted to be told', async () => {
  const { ask, post, signIn, store } = await startLetting()
  const id = await ask<string>(`${RENTER}/add`, lead)
  await ask(`${RENTER}/assigned`, { id, userId: sampleStaff.agent })
  const agent = await signIn('13800000005')
  const note = (content: string) => ({ renterClueId: id, content, reserveSeeTime: store.now() + DAY })
  await post(`${RENTER}/follow_up`, note('带看'), agent.token)
  await ask(`${RENTER}/follow_up`, note('问结果'))
  await ask(`${RENTER}/assigned`, { id, userId: sampleStaff.deputy })
  sendDueReminders(at(store, store.now() + 2 * DAY))
  const told = store.messages.all.filter(({ content }) => content.startsWith('林小满：'))
  expect(told.map(({ empId }) => empId).sort()).toEqual([sampleStaff.deputy, sampleStaff.administrator].sort())
})

it('turns a delegation into one lead with its house', async () => {
  const { ask, post, token, store } = await startLetting()
  const [{ id, fullAddress }] = (await ask<Page<Enquiry>>('/app2b/delegate/list', { status: 1 })).records as [Enquiry]
  await ask('/app2b/delegate/turn_private_clue', { id })
  const { id: clueId } = store.clues.all().at(-1)!
  expect((await ask<Clue>('/app2b/owner_clue/view', { id: clueId })).houseList).toMatchObject([
    { address: fullAddress },
  ])
  expect((await post('/app2b/delegate/turn_pub_clue', { id }, token)).msg).toContain('状态已变更')
})

it('makes no second lead of a viewing whose caller is being followed', async () => {
  const { ask, post, token } = await startLetting()
  const [{ id, phone }] = (await ask<Page<Enquiry>>('/app2b/reservation/list', { status: 1 })).records as [Enquiry]
  await ask(`${RENTER}/add`, { ...lead, phone })
  expect((await post('/app2b/reservation/turn_pub_clue', { id }, token)).msg).toBe('该手机号已有跟进中的线索')
})

it('closes a lead when a room is reserved from it, as long as the reservation or its contract stands', async () => {
  const { store, ask, terms } = await startLetting()
  const bizId = await ask<string>(`${RENTER}/add`, lead)
  const { name, phone } = lead
  const form = { houseId: 'h1', name, phone, money: 0, bookType: 1, bizId, bizType: 1 }
  const { id } = await ask<{ id: string }>('/app2b/house_book/add', form)
  const look = () => ask<Clue>(`${RENTER}/view`, { id: bizId })
  expect(await look()).toMatchObject({ status: 2, closingReason: '已预定' })
  await ask('/app2b/house_book/cancel', { id, refundMoney: 0 })
  expect((await look()).status).toBe(1)
  await ask('/app2b/house_book/cancel_revert', { id })
  expect((await look()).status).toBe(2)
  const contract = signTenantContract(store, { ...terms, roomIds: ['h1'], reservationId: id })
  expect((await look()).status).toBe(2)
  await ask(voidTenantContract.path, { id: contract.id, invalidReason: '录错了' })
  expect((await look()).status).toBe(1)
})
