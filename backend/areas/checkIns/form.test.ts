import { expect, it, vi } from 'vitest'
import { AuditStatus } from '@/areas/approvals/codes'
import { addCheckIn, type CheckInPayload } from '@/areas/checkIns/api'
import type { CheckInVariantName } from '@/areas/checkIns/flows/variants'
import { useCheckInForm, type CheckInDraft } from '@/areas/checkIns/flows/useCheckInForm'
import { CHECK_IN_MODULE, Settlement, STAY_MODULE } from '@/areas/checkIns/rules/fields'
import { toFeePreview } from '@/areas/checkIns/rules/payload'
import { CustomerType } from '@/areas/people/codes'
import { PayCycle } from '@/areas/fees/codes'
import { listHousesByIds } from '@/areas/tenantContracts/api/houses'
import { fromMember, newPerson } from '@/areas/checkIns/rules/person'
import type { Member } from '@/areas/people/api/customers'
import { pick } from '@/core/copy'
import { nextDays, parseDate } from '@/core/date'
import { toastText } from '@/core/feedback'
import { session } from '@/core/session'
import { addDays, today } from '../../clock'
import { configure } from '../../core/companySettings'
import { isApproved } from '../approvals/state'
import type { Store } from '../../store'
import { everyOrder, fillIn, startForms } from '../../testForms'
import { changes, known, sayOther } from '../../testPeople'
import { playApproval, sampleStaff } from '../approvals/seed'
import { feeSubjects } from '../billPlan/generator'
import { vacantRooms } from '../houses/testRooms'
import { addCustomer } from '../people/customers'
import { book } from '../reservations/actions'
import { empId, tenantId } from '../tenantContracts/testSetup'
import { residents } from './actions'
import type { CheckIn } from './model'

vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreenContext: () => undefined,
}))
vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))
/** Whoever reserved a room moves into it. */
vi.mock('@/components/pickers/chooseRecord', () => ({
  chooseRecord: async ({ choices }: { choices: { value: unknown }[] }) => choices[0]!.value,
}))

type Act = (form: CheckInDraft) => unknown

const feeOf = (name: string) => {
  const { id: feeSubjectId, name: feeSubjectName } = feeSubjects.find(one => one.name === name)!
  return { feeSubjectId, feeSubjectName }
}

const emptyRoomOf = (store: Store, { contractId }: CheckIn) =>
  store.tenantContracts.get(contractId)?.roomIds.find(id => !residents(store, id).length)

/** The form of a check-in, as staff go through it in the app, with a room that is reserved and others that aren't. */
async function startCheckingIn() {
  const { store, actAs, settled } = await startForms()
  const [reserved, free, other] = vacantRooms(store)
  for (const { home } of [reserved!, free!]) home.maintainerId = sampleStaff.agent
  free!.terms.otherExpenses = [{ ...feeOf('物业费'), type: 1, price: 6600, periodMonth: 1 }]
  const left = store.checkIns.all().find(stay => !stay.ended && emptyRoomOf(store, stay) && isApproved(store, stay.id))!
  const rooms = {
    ...{ reserved: reserved!.id, free: free!.id, other: other!.id },
    rented: emptyRoomOf(store, left)!,
  }
  book(store, {
    ...{ tenantId, roomId: rooms.reserved, money: 0, signDate: addDays(today(store), 5), signEmpId: empId },
    customerId: addCustomer(store, { tenantId, name: '林小满', phone: '13711112222' }).id,
    terms: { agreePrice: 300_000, agreeDeposit: 50_000 },
    otherExpenseList: [{ ...feeOf('物业费'), type: 1, price: 8800, periodMonth: 1 }],
  })

  const choose =
    (room: keyof typeof rooms): Act =>
    async form => {
      const found = await listHousesByIds({ houseIdList: [rooms[room]], current: 1, size: 1 })
      await form.chooseHouse(found.data!.records[0]!)
    }
  const fill = (acts: readonly Act[], variant: CheckInVariantName = 'new', checkInId?: string) =>
    fillIn(
      () => ({ ...useCheckInForm(variant, { checkInId }), settled }),
      acts,
      async ({ finish, person }) =>
        JSON.parse(JSON.stringify(await finish(() => sayOther(person.value)))) as CheckInPayload,
    )
  return { store, actAs, left, choose, fill }
}

const stamp = (day: string) => parseDate(day)!.getTime()
// Within the terms of the sample contracts.
const [begin, end] = [nextDays(60), nextDays(240)]

/** What staff enter in a check-in. None of it depends on another. */
const acts: Act[] = [
  ({ person }) => void Object.assign(person.value, { name: '沈佳宜', phone: '13612345678' }),
  ({ form }) => void (form.coResidents = [{ ...newPerson({}, {}), name: '周一鸣' }]),
  ({ form }) => void (form.beginTime = begin),
  ({ form }) => void (form.endTime = end),
  ({ form }) => void (form.price = 195_050),
  ({ form }) => void (form.deposit = 100_000),
  ({ form }) => void Object.assign(form, { settlementDay: 5, prePayDays: 2 }),
  ({ form, fees }) => fees.change([...form.otherFeeList, { ...feeOf('宽带费'), feeAmount: 6200, periodMonth: 1 }]),
  ({ form }) => void Object.assign(form, { signEmpId: empId, addExplanation: '公司员工' }),
]

it('sends the same, whatever was chosen first and whichever room was looked at before', async () => {
  const { choose, fill } = await startCheckingIn()
  const plain = await fill([choose('free')])
  for (const room of ['reserved', 'rented'] as const)
    expect(await fill([choose(room), choose('free')]), `after a ${room} room`).toEqual(plain)
  const whole = await fill([choose('free'), ...acts])
  expect(whole).toMatchObject({ name: '沈佳宜', beginTime: stamp(begin), endTime: stamp(end), price: 195_050 })
  for (const order of everyOrder([choose('free'), ...acts]))
    expect(await fill(order), order.map(String).join()).toEqual(whole)
  await fill([choose('reserved'), ...acts.slice(4), () => session.end()])
  expect(await fill([choose('free'), ...acts.slice(0, 4)]), 'a lost session').toEqual(whole)
})

it('has the person again after a slip to an enterprise, also over a lost session', async () => {
  const { choose, fill } = await startCheckingIn()
  const holder = { name: '沈佳宜', phone: '13800000011', idNo: 'E12345678', idType: 2, employer: '云栖设计' }
  const enter =
    (entered: object): Act =>
    ({ person }) =>
      void Object.assign(person.value, entered)
  const slip: Act = ({ switchType }) => switchType(CustomerType.enterprise)
  const enterprise = await fill([
    choose('free'),
    enter(holder),
    slip,
    enter({ name: '云栖', phone: '13800000012' }),
    () => session.end(),
  ])
  expect(enterprise.perfectInfo.name).toBe('云栖')
  expect(enterprise.perfectInfo).not.toHaveProperty('employer')
  const { perfectInfo } = await fill([({ switchType }) => switchType(CustomerType.person)])
  expect(perfectInfo).toMatchObject(holder)
})

it('sends nothing that was known of somebody with whoever was typed over them, wherever that came from', async () => {
  const { store, actAs, choose, fill } = await startCheckingIn()
  const { name, phone, certificateNo, paymentNo, address } = known
  const reservation = store.reservations.all().at(-1)!
  const holder = store.customers.get(reservation.customerId)!
  Object.assign(holder, { name, phone, certificateNo, certificateType: 1 })
  reservation.domicileAddress = address
  const member = { id: 'm1', ...pick(known, ['name', 'phone', 'certificateNo', 'paymentNo']), domicileAddress: address }
  const choosePerson: Act = ({ takePerson }) => takePerson(fromMember({ ...member, certificateType: 1 } as Member))
  const enter =
    ({ certificateNo: idNo, ...typed }: (typeof changes)[number]['typed']): Act =>
    ({ person }) =>
      void Object.assign(person.value, typed, idNo && { idNo })

  actAs('agent')
  const { data, msg } = await addCheckIn(await fill([choose('other'), choosePerson, ...acts.slice(2)]))
  const { id } = data ?? expect.fail(msg)
  playApproval(store, id, AuditStatus.rejected)
  actAs('admin')
  const sources: Record<string, (typed: Act) => Promise<CheckInPayload>> = {
    'the books': typed => fill([choose('free'), choosePerson, typed]),
    'a reservation': typed => fill([choose('reserved'), typed]),
    'a refused check-in': typed => fill([typed], 'resubmit', id),
  }
  for (const [source, send] of Object.entries(sources))
    for (const { typed, isSame, sent } of changes) {
      const { perfectInfo } = await send(enter(typed))
      const what = `${source}, with another ${Object.keys(typed).join()}`
      expect(perfectInfo, what).toMatchObject({ name: sent.name, phone: sent.phone, idNo: sent.certificateNo })
      expect(perfectInfo.domicileAddress ?? undefined, what).toBe(isSame ? address : undefined)
      if (source !== 'a reservation')
        expect(perfectInfo.paymentNo ?? undefined, what).toBe(isSame ? paymentNo : undefined)
    }
})

it('takes a rent and deposit that a contract bore for nothing agreed in a house without one', async () => {
  const { left, choose, fill } = await startCheckingIn()
  Object.assign(left, { periodMonth: 1, price: 0, deposit: 0, followsRent: false })
  const termsIn = async (...rooms: ('free' | 'rented')[]) => {
    const { price, deposit } = await fill(rooms.map(choose), 'changeRoom', left.id)
    return { price, deposit }
  }
  expect(await termsIn('free', 'rented')).toEqual({ price: 0, deposit: 0 })
  expect(await termsIn('rented', 'free')).toEqual({ price: (await fill([choose('free')])).price, deposit: undefined })
})

it('tells that a typed rent stays when the house is another', async () => {
  const { choose, fill } = await startCheckingIn()
  const { price } = await fill([
    choose('free'),
    ({ form }) => void (form.price = 195_050),
    choose('free'),
    () => expect(toastText.value, 'the same house').not.toContain('入住租金'),
    choose('other'),
    () => expect(toastText.value).toContain('入住租金仍是之前填写的金额'),
  ])
  expect(price).toBe(195_050)
})

it('asks what holds of a changed fee when the house is another', async () => {
  const { choose, fill } = await startCheckingIn()
  const { otherFeeList } = await fill([
    choose('reserved'),
    ({ form, fees }) => fees.change(form.otherFeeList.map(fee => ({ ...fee, feeAmount: 5000 }))),
    choose('free'),
    ({ fees }) => fees.decide(fees.open.value[0]!, true),
  ])
  expect(otherFeeList).toMatchObject([{ ...feeOf('物业费'), feeAmount: 5000 }])
})

it('charges once for a fee that was added before the room asked for it, and twice where it was added beside that', async () => {
  const { choose, fill } = await startCheckingIn()
  const add: Act = ({ form, fees }) =>
    fees.change([...form.otherFeeList, { ...feeOf('物业费'), feeAmount: 6000, periodMonth: 1 }])
  const amounts = async (...acts: Act[]) => (await fill(acts)).otherFeeList.map(({ feeAmount }) => feeAmount)
  expect(await amounts(add, choose('reserved'))).toEqual([6000])
  expect(await amounts(choose('reserved'), add)).toEqual([8800, 6000])
})

it("never takes a month's rent for the price of a whole stay", async () => {
  const { store, left, choose, fill } = await startCheckingIn()
  const [monthly, once] = [1, 99].map(
    (way): Act =>
      ({ form }) =>
        void (form.periodMonth = way),
  )
  const typing: Act = ({ form }) => void (form.price = 195_050)
  const plain = await fill([choose('free')])
  expect(plain.price).toBeGreaterThan(0)
  expect(await fill([choose('free'), once!])).not.toHaveProperty('price')
  expect(await fill([choose('free'), typing, once!])).not.toHaveProperty('price')
  expect((await fill([choose('free'), typing, once!, monthly!])).price).toBe(195_050)
  expect((await fill([choose('free'), once!, monthly!])).price).toBe(plain.price)
  // So isn't what is charged with each rent.
  const fee = store.reservations.all().at(-1)!.otherExpenseList[0]!
  fee.periodMonth = PayCycle.withRent
  expect((await fill([choose('reserved'), once!])).otherFeeList).toMatchObject([{ periodMonth: PayCycle.once }])
  fee.price = 0
  expect((await fill([choose('reserved')])).otherFeeList, 'left open').toEqual([])
  Object.assign(left, { periodMonth: 99, price: 1_800_000, end: stamp(end) })
  expect(await fill([choose('rented')], 'changeRoom', left.id)).not.toHaveProperty('price')
})

it('goes on with a refused check-in as it was sent', async () => {
  const { store, actAs, choose, fill } = await startCheckingIn()
  const sent = await fill([choose('reserved'), ...acts])
  actAs('agent')
  const { data, msg } = await addCheckIn(sent)
  const { id } = data ?? expect.fail(msg)
  playApproval(store, id, AuditStatus.rejected)
  actAs('admin')
  const again = await fill([], 'resubmit', id)
  expect({ ...toFeePreview(again), id: undefined }).toEqual({ ...toFeePreview(sent), houseBookId: undefined })
  for (const order of everyOrder(acts.slice(2, 7)))
    expect(await fill(order, 'resubmit', id), order.map(String).join()).toEqual(again)
})

it('agrees on a rent in a refused check-in that had settled itself without an end', async () => {
  const { store, actAs, choose, fill } = await startCheckingIn()
  actAs('agent')
  const { data, msg } = await addCheckIn(await fill([choose('free'), ...acts.filter((_, index) => index !== 3)]))
  const { id } = data ?? expect.fail(msg)
  playApproval(store, id, AuditStatus.rejected)
  actAs('admin')
  expect(await fill([], 'resubmit', id)).toMatchObject({ isAutoSettlement: 1 })
  expect(await fill([acts[3]!], 'resubmit', id)).toMatchObject({ price: 195_050, isAutoSettlement: 0 })
})

it('asks the contract for the share of the rent that a refused check-in leaves out', async () => {
  const { store, actAs, choose, fill } = await startCheckingIn()
  const sent = await fill([choose('rented'), ...acts])
  expect(sent.priceBearPercent).toBeGreaterThan(0)
  actAs('agent')
  const { data, msg } = await addCheckIn(sent)
  const { id } = data ?? expect.fail(msg)
  playApproval(store, id, AuditStatus.rejected)
  actAs('admin')
  Object.assign(store.checkIns.get(id)!, { share: undefined })
  expect((await fill([], 'resubmit', id)).priceBearPercent).toBe(sent.priceBearPercent)
})

it('begins today where a refused check-in is handed in again under another contract', async () => {
  const { store, actAs, choose, fill } = await startCheckingIn()
  actAs('agent')
  const { data, msg } = await addCheckIn(await fill([choose('rented'), ...acts]))
  const { id } = data ?? expect.fail(msg)
  playApproval(store, id, AuditStatus.rejected)
  actAs('admin')
  const refused = Object.assign(store.checkIns.get(id)!, { begin: stamp(nextDays(-2)) })
  expect((await fill([], 'resubmit', id)).beginTime).toBe(refused.begin)
  refused.contractId = undefined
  expect((await fill([], 'resubmit', id)).beginTime).toBe(stamp(nextDays(0)))
})

it('moves somebody within their contract until the day that was agreed, whatever is chosen first', async () => {
  const { left, choose, fill } = await startCheckingIn()
  left.end = stamp(end)
  const move = (order: Act[]) => fill(order, 'changeRoom', left.id)
  const plain = await move([choose('rented')])
  expect([plain.contractId, plain.endTime]).toEqual([left.contractId, left.end])
  expect(await move([choose('free'), choose('rented')])).toEqual(plain)
  const whole = await move([choose('rented'), ...acts])
  for (const order of everyOrder([choose('rented'), ...acts]))
    expect(await move(order), order.map(String).join()).toEqual(whole)
})

it('charges what the house charges that is picked for an application, also after a lost session', async () => {
  const { left, choose, fill } = await startCheckingIn()
  const move = (...order: Act[]) => fill(order, 'applied', left.id)
  const plain = await move(choose('free'))
  expect(plain.otherFeeList).toMatchObject([{ ...feeOf('物业费'), feeAmount: 6600 }])
  expect(await move(choose('other'), choose('free'))).toEqual(plain)
  await move(choose('free'), () => session.end())
  expect(await move()).toEqual(plain)
})

it('settles as the department of the house that is picked for an application has it locked', async () => {
  const { store, left, choose, fill } = await startCheckingIn()
  const locked = (value: number) => ({ default: value, unEditable: 1 })
  const terms = { settlementMode: locked(Settlement.automatic), settlementDay: locked(15) }
  // The house that is picked next goes by these.
  const lock = () => void configure(store, { fields: { [STAY_MODULE]: terms } })
  const sent = await fill([lock, choose('free')], 'applied', left.id)
  expect(sent).toMatchObject({ isAutoSettlement: 1, settlementDay: 15, periodMonth: 1 })
})

it("sends no convention that the house's department doesn't have, however it was set or chosen", async () => {
  const { store, choose, fill } = await startCheckingIn()
  const sent = async (convention: object, ...before: Act[]) => {
    configure(store, { fields: { [CHECK_IN_MODULE]: { convention } } })
    return (await fill([...before, choose('free')])).templateId
  }
  const another: Act = ({ form }) => void (form.templateId = 'elsewhere')
  const [ours, theirs] = [{ default: 'tpl-convention' }, { default: 'elsewhere', unEditable: 1 }]
  expect(await sent({ ...ours, required: 1, unEditable: 1 })).toBe('tpl-convention')
  expect(await sent(ours, another)).toBe('tpl-convention')
  expect(await sent(theirs)).toBe('')
  const choosesOurs: Act = ({ form, isConventionLocked }) => {
    expect(isConventionLocked.value).toBe(false)
    form.templateId = 'tpl-convention'
  }
  expect(await sent({ ...theirs, required: 1 }, choosesOurs)).toBe('tpl-convention')
})

it('tells at once that nobody can move into a locked room', async () => {
  const { store, choose, fill } = await startCheckingIn()
  for (const room of store.houses.rooms.all()) room.lock = { reasonId: '', comment: '', empId: '' }
  const look: Act = ({ obstacle }) => expect.poll(() => obstacle.value).toBe('房源处于锁房状态，不可添加入住')
  await fill([choose('free'), look])
})
