import { expect, it, vi } from 'vitest'
import { ApplyStatus } from '@/areas/afterRent/codes'
import { AuditStatus } from '@/areas/approvals/codes'
import { addDays } from '@/areas/billPlan/rules/dates'
import type { QuitRequest } from '@/areas/endings/api'
import { DayOption, Handling, QuitType } from '@/areas/endings/codes'
import { useQuitForm } from '@/areas/endings/flows/form/useQuitForm'
import { savingQuit } from '@/areas/endings/flows/saving'
import type { QuitEntry } from '@/areas/endings/flows/quitValues'
import { quitVariants } from '@/areas/endings/flows/variants'
import type { QuitView } from '@/areas/endings/rules/views'
import { formatDate, getNowDay, parseDate } from '@/core/date'
import { toastText } from '@/core/feedback'
import { session } from '@/core/session'
import { buildSettings } from '@/core/settings'
import { configure } from '../../core/companySettings'
import { entryId } from '../../core/dictionaries'
import type { Store } from '../../store'
import { everyOrder, fillIn, startForms } from '../../testForms'
import { sayOther } from '../../testPeople'
import { playApproval, sampleStaff } from '../approvals/seed'
import { feeSubjects } from '../billPlan/generator'
import { collectBill, stateOf, voidBill } from '../bills/bills'
import { customerOf } from '../people/customers'
import { billsOfEnding } from './state'

vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => ({}),
  useScreenContext: () => undefined,
}))
vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))
/** Lines are worked out anew only where somebody asks for it. */
vi.mock('@/components/overlay/dialogs', () => ({ confirm: async () => false }))

type Form = ReturnType<typeof useQuitForm>
type Act = (form: Form) => unknown

const openBill = (store: Store, id: string) =>
  store.bills.by('source', id).find(bill => bill.due < store.now() && stateOf(store, bill).outstanding > 0)
const isPaid = (store: Store, billId: string) => stateOf(store, store.bills.get(billId)!).occurred > 0
/** A contract about one room, with the deposit paid and a bill open. */
const openTerms = (store: Store) =>
  store.tenantContracts
    .all()
    .find(
      ({ id, ended, renewedBy, roomIds, plannedBillIds }) =>
        !ended && !renewedBy && roomIds.length === 1 && isPaid(store, plannedBillIds[0]!) && openBill(store, id),
    )!

/** A tenant's quit, as staff go through it in the app, against a back end of the test's own. */
async function startQuitting() {
  const { store, actAs } = await startForms()
  const contract = openTerms(store)
  // What is owed stays more than the deposit, whatever is chosen.
  openBill(store, contract.id)!.lines[0]!.money = 9_000_000
  store.houses.rooms.get(contract.roomIds[0]!)!.home.maintainerId = sampleStaff.agent

  const fill = (acts: readonly Act[], entry: Partial<QuitEntry> = {}, kind: keyof typeof quitVariants = 'tenant') =>
    fillIn(
      () => useQuitForm(quitVariants[kind], { id: contract.id, ...entry }),
      acts,
      form => sayOther(form.payee.value) && form.toRequest(),
    )
  return {
    ...{ store, contract, fill },
    async save(request: QuitRequest, who: 'admin' | 'agent' = 'admin') {
      actAs(who)
      expect(await savingQuit(quitVariants.tenant, request)({} as QuitView, request), toastText.value).toBe(true)
      actAs('admin')
    },
  }
}

const lineOf = ({ own }: Form, matches: RegExp) =>
  own.lines.findIndex(({ feeSubjectName = '', comment = '' }) => matches.test(feeSubjectName + comment))
const { id: feeSubjectId, name: feeSubjectName } = feeSubjects.find(({ name }) => name === '赔偿金')!
const damage = { feeSubjectId, feeSubjectName, feeDirection: 1, systemFul: false }

/** What staff choose in a quit. None of it depends on another. */
const choices = {
  type: form => form.chooseType(QuitType.breach),
  payDay: ({ form }) => void (form.predictTime = '2030-01-15'),
  comment: ({ form }) => void (form.quiteComment = '钥匙已归还'),
  payee: ({ payee }) => void Object.assign(payee.value, { paymentName: '林小满', paymentNo: '6217' }),
  handling: ({ own }) => void (own.handling = Handling.badDebt),
  async cleaning(quit) {
    await quit.needCleaning(1)
    quit.form.cleanFee = 8800
  },
  lessRent: quit =>
    quit.own.edit(async (lines, at) => lines.with(at!, { ...lines[at!]!, amount: 100_000 }), lineOf(quit, /租金/)),
  noDeposit: quit => quit.own.remove(lineOf(quit, /退还/)),
  damage: ({ own }) => own.edit(async lines => [...lines, { ...damage, amount: 500_000, comment: '地板' }]),
} satisfies Record<string, Act>
const all = Object.values<Act>(choices)

/** Lines may stand in another order, and what is empty may be missing. */
const sorted = ({
  billDetails = [],
  originalQuitBill: _worked,
  actualQuitBill: _same,
  propertyDelivery: _record,
  ...request
}: QuitRequest) =>
  JSON.parse(
    JSON.stringify(
      { ...request, lines: billDetails.map(line => JSON.stringify(line, Object.keys(line).sort())).sort() },
      (_name, value: unknown) => (value === '' ? undefined : value),
    ),
  ) as unknown

it('sends the same, whatever was chosen first', async () => {
  const { fill } = await startQuitting()
  const whole = await fill(all)
  expect(whole).toMatchObject({ terminateType: 2, predictTime: '2030-01-15', renterPayMethodType: Handling.badDebt })
  const types = [QuitType.normal, QuitType.breach].map(type => (form: Form) => form.chooseType(type))
  for (const acts of [...everyOrder(all), [...all, ...types]])
    expect(sorted(await fill(acts)), acts.map(String).join()).toEqual(sorted(whole))
})

it('goes on with what was chosen, and asks for the rest anew', async () => {
  const { store, contract, fill, save } = await startQuitting()
  const whole = sorted(await fill(all))
  const [first, second] = [all.slice(0, 6), all.slice(6)]
  const kept = {}
  await fill(first, { kept })
  expect(sorted(await fill(second, { kept })), 'a step back').toEqual(whole)
  const sublet = sorted(await fill([], {}, 'sublet'))
  await fill([() => session.end()], { kept })
  expect(sorted(await fill([], {}, 'sublet')), 'a sublet instead').toEqual(sublet)
  expect(sorted(await fill([])), 'a lost session after a step back').toEqual(whole)
  await fill([...first, () => session.end()])
  expect(sorted(await fill(second)), 'a lost session').toEqual(whole)

  // An agent may not write anything off.
  const asked = await fill([...all, ({ own }) => void (own.handling = Handling.bill)])
  await save(asked, 'agent')
  playApproval(store, contract.id, AuditStatus.rejected)
  expect(sorted(await fill([], { again: 'refused' })), 'a refusal').toEqual(sorted(asked))
  await save({ ...(await fill(all)), badDebtReason: '失联' })
  // Why it was written off is told nowhere, and asked for again.
  expect(sorted(await fill([], { again: 'standing' })), 'an edit').toEqual(whole)
})

it('leaves the bill of a settlement as it was corrected where the quit only gets a remark', async () => {
  const { store, contract, fill, save } = await startQuitting()
  await save(await fill([]))
  const sample = store.tenantContracts.all().find(one => customerOf(store, one).name === '裴书言')!
  const moves: Act = ({ form }) => void (form.quiteReason = entryId('quitReason', '购房')!)
  for (const { id } of [contract, sample]) {
    const noteThat = async () =>
      save(Object.assign(await fill([choices.comment, moves], { id, again: 'standing' }), { again: 'standing' }))
    const [bill] = billsOfEnding(store, id)
    bill!.lines[0]!.money += 20_000
    const corrected = structuredClone(bill!)
    await noteThat()
    expect(billsOfEnding(store, id)).toEqual([corrected])
    expect(store.endings.get(id)!.request.quiteComment).toBe('钥匙已归还')
    const { residentIds } = store.endings.get(id)!
    const left = [store.tenantContracts.get(id)!, ...store.checkIns.among(residentIds)]
    expect(left.filter(({ ended }) => ended!.reason !== '购房')).toEqual([])
    voidBill(store, bill!, sampleStaff.administrator, '')
    await noteThat()
    expect(billsOfEnding(store, id).map(({ closed }) => closed)).toEqual([undefined])
  }
})

it('refunds nobody else to the account of a tenant who was typed over', async () => {
  const { fill } = await startQuitting()
  const rename =
    (name: string) =>
    ({ payee }: Form) =>
      void (payee.value.paymentName = name)
  const own = await fill([])
  expect(own.paymentIdNo).toBeTruthy()
  expect(await fill([rename('欧阳小满')])).toMatchObject({ paymentIdNo: '', paymentNo: '' })
  expect(sorted(await fill([rename('欧阳小满'), rename(own.paymentName!)]))).toEqual(sorted(own))
})

it('goes on with a settlement that only the cleaning fee was left of', async () => {
  const { fill, save } = await startQuitting()
  const strikeOut: Act = ({ own }) => own.rows.forEach(() => own.remove(0))
  const whole = await fill([strikeOut, choices.cleaning, choices.handling])
  await save({ ...whole, badDebtReason: '失联' })
  expect(sorted(await fill([], { again: 'standing' }))).toEqual(sorted(whole))
})

it('follows the first day in a new house until somebody has chosen when the old one is left', async () => {
  const { store, fill } = await startQuitting()
  const kept = {}
  const leaveFor = async (quiteDate: string, acts: Act[] = []) =>
    (await fill(acts, { kept, start: { quiteDate } }, 'roomChange')).quiteDate
  expect(await leaveFor('2030-12-04')).toBe('2030-12-04')
  expect(await leaveFor('2031-01-04', [choices.type])).toBe('2031-01-04')
  expect(await leaveFor('2031-01-04', [form => form.chooseDay('2031-01-02')])).toBe('2031-01-02')
  expect(await leaveFor('2031-02-04')).toBe('2031-01-02')
  configure(store, { fields: { 'contract.cancelByMaintainer': { quiteDate: { canBeforeCurrent: 0 } } } })
  const start = { quiteDate: addDays(getNowDay(), -1) }
  for (const again of [undefined, 'refused'] as const) {
    const { quiteDate } = await fill([], { start, again, nextBegin: getNowDay() }, 'roomChange')
    expect(quiteDate, 'where no quit is dated back').toBe(getNowDay())
  }
})

it('stops once where a bill was collected meanwhile, and asks what holds of the changes', async () => {
  const { store, contract, fill } = await startQuitting()
  await fill([
    choices.lessRent,
    async form => {
      expect(await form.areNewest()).toBe(true)
      collectBill(store, { billId: openBill(store, contract.id)!.id, empId: sampleStaff.administrator })
      expect(await form.areNewest()).toBe(false)
      const [open] = form.own.open
      const net = form.own.net
      form.own.decide(open!, true)
      expect([await form.areNewest(), form.own.net - net]).toEqual([true, 100_000])
    },
  ])
})

it('gives up what was changed by hand, also where the new lines come only at the second try', async () => {
  const { store, fill } = await startQuitting()
  const worked = sorted(await fill([]))
  const path = '/app2b/renter_contract/break_list'
  const sent = await fill([
    choices.damage,
    () => store.faults.add({ path, times: 1, reply: { code: '400', msg: '计算失败' } }),
    form => form.workOutAnew(),
    form => form.workOut(),
  ])
  expect(sorted(sent)).toEqual(worked)
})

it('settles a corrected quit for its new day once its type was tried otherwise, whatever was kept before that', async () => {
  const { fill, save } = await startQuitting()
  await save(await fill([]))
  const slip = [QuitType.breach, QuitType.normal].map(type => (form: Form) => form.chooseType(type))
  const compare: Act = ({ own, worked }) =>
    expect(own.lines.map(line => line.amount)).toEqual(worked.value!.answer.detailList.map(line => line.amount))
  await fill([form => form.chooseDay(addDays(getNowDay(), 3)), ...slip, compare], { again: 'standing' })
})

it('keeps a chosen leaving day with either kind of quit, unless one is bound to the last day', async () => {
  const { store, contract, fill } = await startQuitting()
  const [day, lastDay] = [addDays(getNowDay(), 3), formatDate(contract.end)]
  const { normal, breach } = QuitType
  const leavesOn = async (first: QuitType, then: QuitType, entry = {}, kind?: 'owner') => {
    const acts: Act[] = [form => form.chooseType(first), form => form.chooseDay(day), form => form.chooseType(then)]
    return (await fill(acts, entry, kind)).quiteDate
  }
  expect([await leavesOn(normal, breach), await leavesOn(breach, normal)]).toEqual([day, day])
  const { id } = store.ownerContracts.all().find(one => !one.ended)!
  expect(await leavesOn(normal, breach, { id }, 'owner'), 'an owner’s').toBe(day)
  const quiteDate = { unEditable: 1, selectedList: Object.values(DayOption).filter(option => option % 3) }
  configure(store, { fields: { 'contract.cancelByMaintainer': { quiteDate } } })
  expect(await leavesOn(breach, normal)).toBe(lastDay)
})

it('charges whoever has left already no more days because their quit is corrected to a breach', async () => {
  const { store, fill, save } = await startQuitting()
  const day = addDays(getNowDay(), -3)
  await save(await fill([form => form.chooseDay(day)]))
  configure(store, { fields: { 'contract.cancelByMaintainer': { quiteDate: { unEditable: 1 } } } })
  expect((await fill([choices.type], { again: 'standing' })).quiteDate).toBe(day)
})

it('opens on the quit that stands, and on a refused correction only to hand that in again', async () => {
  const { store, contract, fill, save } = await startQuitting()
  await save(await fill([]))
  const corrects = { again: 'standing' } as const
  await save(Object.assign(await fill([choices.damage], corrects), corrects), 'agent')
  playApproval(store, contract.id, AuditStatus.rejected)
  const comments = async (again: 'standing' | 'refused') =>
    (await fill([], { again })).billDetails!.map(line => line.comment)
  expect(await comments('standing')).not.toContain('地板')
  expect(await comments('refused')).toContain('地板')
})

it('has an owner confirm a corrected quit as the company usually does, for its record doesn’t tell', async () => {
  const { store, fill } = await startQuitting()
  const setting = { templateId: { checked: 1 } }
  configure(store, { fields: { 'contract.ownerQuit': setting, 'contract.cancelByMaintainer': setting } })
  const { id } = store.ownerContracts.all().find(one => !one.ended)!
  expect(await fill([], { id, again: 'standing' }, 'owner')).toMatchObject({ isSendConfirm: 1 })
  expect(await fill([], { again: 'standing' })).toMatchObject({ isSendConfirm: 0 })
})

it('carries out the tenant’s application also where its quit was refused at first', async () => {
  const { store, contract, fill, save } = await startQuitting()
  const { tenantId, roomIds, id: contractId } = contract
  const time = parseDate(addDays(getNowDay(), 5))!.getTime()
  const passed = { tenantId, contractId, roomId: roomIds[0]!, kind: 'quit', status: ApplyStatus.passed, time } as const
  const { id: roomQuitId } = store.applications.add({ id: 'asked', createTime: store.now(), ...passed })
  const asked = await fill([], { roomQuitId })
  expect(asked.extraScene?.bizId).toBe(roomQuitId)
  await save(asked, 'agent')
  playApproval(store, contractId, AuditStatus.rejected)
  expect((await fill([], { again: 'refused' })).extraScene).toEqual(asked.extraScene)
  expect((await fill([])).extraScene, 'a quit for another day').toBeUndefined()
})

it('knows a room’s contract and house from the way there, as the room’s own record needn’t tell them', async () => {
  const { store, fill } = await startQuitting()
  const { id: contractId, roomIds } = store.tenantContracts.all().find(one => !one.ended && one.roomIds.length > 1)!
  const [houseId = ''] = roomIds
  const path = '/app2b/renter_contract_extra/break_view'
  store.faults.add({ path, reply: { code: '200', data: { name: '陈晓', beginTime: '2024-01-01' } } })
  const room = { id: `${contractId}~${houseId}`, contractId, houseId }
  await fill([({ record }) => expect(record.data).toMatchObject({ id: contractId, houseId })], room, 'room')
})

it('begins anew with whoever came to quit the last time', async () => {
  buildSettings.breakRentMoreFlag = true
  const { contract, store, fill, save } = await startQuitting()
  const entrusted = {
    handleMethodFlag: 2,
    entrustUserName: '林大山',
    entrustPhone: '13711113333',
    depositReceiptFlag: 2,
  }
  await save(await fill([({ form }) => void Object.assign(form, entrusted)]), 'agent')
  playApproval(store, contract.id, AuditStatus.rejected)
  expect(await fill([])).toMatchObject(entrusted)
})
