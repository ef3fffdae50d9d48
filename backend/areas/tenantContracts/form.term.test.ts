/*
 * Drives the tenant contract signing form through new contracts, sublets and room changes, and
 * checks the dates it settles on. Each test gets a fresh setup from startSigning, may bend the
 * store's contracts, company settings or replies, and then hands fill a kind of signing with a
 * list of acts. The acts work on one shared draft in order, so an expectation placed among them
 * sees the form midway, while the value fill resolves to shows the outcome. Dates are counted from
 * today, and settings or faults have to be in place before the act that depends on them.
 */
import { expect, it, vi } from 'vitest'
import { FreePosition } from '@/areas/billPlan/codes'
import { addDays, endOfWholeMonths } from '@/areas/billPlan/rules/dates'
import { getOwnerContractTimeLimit } from '@/areas/tenantContracts/api/drafting'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { keptEnd } from '@/areas/tenantContracts/rules/decisions'
import type { SignedReservation } from '@/areas/tenantContracts/rules/entry'
import { Sex } from '@/areas/people/codes'
import { pickReservation } from '@/areas/reservations/flows/pickReservation'
import { moduleMarkOf } from '@/areas/tenantContracts/rules/fields'
import { formatDate, getNowDay, parseDate } from '@/core/date'
import { configure, on } from '../../core/companySettings'
import { latestOwnerContract } from '../ownerContracts/state'
import { type Act, startSigning, choices } from '../../testSigning'

vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))
// Confirmations resolve to true at once, so no act waits for a click.
vi.mock('@/components/overlay/dialogs', () => ({ confirm: async () => true, notice: vi.fn(async () => {}) }))
// By default nothing is picked; a test that wants a reservation queues one itself.
vi.mock('@/areas/reservations/flows/pickReservation', () => ({ pickReservation: vi.fn(async () => undefined) }))

it('asks for another first day where the next department takes none so early', async () => {
  const { fill } = await startSigning()
  const begin: Act = ({ term }) => term.pickBegin(addDays(getNowDay(), -60))
  const problems: string[] = []
  // Acts run in order, so noting the problem after each move records one entry per department.
  const note: Act = ({ form, term }) => void problems.push(term.beginProblem(form.beginTime))
  const move =
    (deptId: string): Act =>
    draft =>
      draft.takeDepartment(deptId, '')
  await fill('new', [move('d111'), begin, note, move('d112'), note])
  // Sixty days back passes in d111 but breaks the 30-day limit of d112, with the picked day itself
  // left untouched between the two notes.
  expect(problems).toEqual(['', '开始日期不可早于当前日期30天'])
})

it('lets a contract begin with the owner’s, though the company lets none begin so late', async () => {
  const { store, fill, vacant } = await startSigning()
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { periodDate: { periods: [1] } } } })
  const first = addDays(getNowDay(), 20)
  // The store keeps times in milliseconds while the form uses day strings, hence the parsing.
  for (const contract of store.ownerContracts.by('home', vacant.home.id)) contract.begin = parseDate(first)!.getTime()
  const begin: Act = ({ term }) => term.pickBegin(getNowDay())
  // Today was picked, yet the form must show the owner's first day, 20 days ahead, and raise no
  // problem about it.
  const look: Act = ({ form, term }) => expect([form.beginTime, term.beginProblem(form.beginTime)]).toEqual([first, ''])
  await fill('new', [begin, look])
})

it('lets a sublet begin when the old tenant has left by now, also where no contract may begin after today', async () => {
  const { store, fill } = await startSigning()
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { periodDate: { periods: [1] } } } })
  const quiteDate = addDays(getNowDay(), 9)
  const resident = { name: '林小满', phone: '', gender: Sex.male, beginTime: addDays(getNowDay(), 1) }
  // This first run exists for its form, which the second run receives as the contract being left.
  // Its resident starts tomorrow, a day that must later move.
  const { form: left } = await fill('sublet', [({ form }) => void (form.signer.togetherList = [resident])])
  const { beginTime, predictBeginTime, contractSignerForm } = await fill('sublet', [], { left, quiteDate })
  // A missing predicted first day falls back to beginTime, so it counts as agreeing.
  const days = [beginTime, predictBeginTime ?? beginTime, contractSignerForm.togetherList[0]!.beginTime]
  // Leaving on day 9 makes day 10 the first free one; a set of one element proves that the three
  // dates agree.
  expect(new Set(days)).toEqual(new Set([addDays(getNowDay(), 10)]))
})

it('lets a sublet take up a reservation of its house, from the day after the old tenant leaves', async () => {
  const { fill, home } = await startSigning()
  const reservation = { id: 'b1', houseId: home.id, name: '林小满', phone: '13612345678', agreeDeposit: 120_000 }
  // The reservation's date lies 20 days ahead, so the expected start of tomorrow cannot have come
  // from it.
  const signDate = parseDate(addDays(getNowDay(), 20))!.getTime()
  vi.mocked(pickReservation).mockResolvedValueOnce({ ...reservation, signDate } as SignedReservation)
  // The reservation reaches the form asynchronously, so the act polls before the signing goes on.
  const sent = await fill('sublet', [({ form }) => expect.poll(() => form.reservation).toBeTruthy()])
  expect(sent).toMatchObject({ bookIdList: ['b1'], deposit: 120_000, beginTime: addDays(getNowDay(), 1) })
  expect(sent.contractSignerForm.name).toBe('林小满')
})

it('proposes no longer sublet than the owner’s contract lasts where nothing is left of the old one', async () => {
  const { store, fill, home, view } = await startSigning()
  // With the old contract ending today, no remaining days can supply the sublet's end, which
  // leaves the owner's last day, 90 days ahead.
  view.renterContractViewDTO.endTime = parseDate(getNowDay())!.getTime()
  const last = addDays(getNowDay(), 90)
  latestOwnerContract(store, home.home.id)!.end = parseDate(last)!.getTime()
  await fill('sublet', [({ form }) => expect.poll(() => form.endTime).toBe(last)])
})

it('ends a room change with the old contract again where the next department leaves no choice', async () => {
  const { store, fill, view } = await startSigning()
  // 1 lets the department change the end date, 0 ties it to the old contract.
  const kept = (allowed: 0 | 1) => ({
    decisions: { [keptEnd.mark]: on({ contractEndDateModificationAllowed: allowed }) },
  })
  configure(store, { departments: { d112: kept(1), d113: kept(0) } })
  const old = formatDate(view.renterContractViewDTO.endTime)
  const expected = addDays(old, -3)
  // The 12-month pick first moves the end away, so its return under d113 is a real change. The
  // expected leaving day, three days before the old end, is set while the end is locked and must
  // survive going back to d112.
  await fill('roomChange', [
    draft => draft.takeDepartment('d112', ''),
    ({ term }) => term.pickQuick(12),
    ({ form }) => expect(form.endTime).not.toBe(old),
    draft => draft.takeDepartment('d113', ''),
    ({ form }) => expect.poll(() => form.endTime).toBe(old),
    ({ term }) => expect(term.latestBegin).toBe(old),
    ({ form }) => void (form.predictEndTime = expected),
    draft => draft.takeDepartment('d112', ''),
    ({ term }) => expect.poll(() => term.isEndLocked).toBe(false),
    ({ form }) => expect(form.predictEndTime).toBe(expected),
  ])
})

it('ends a room change with the old contract whatever its first day, also where a quick term had ended there', async () => {
  const { store, fill, view } = await startSigning()
  // Six whole months from tomorrow make the old end coincide with a quick term, so quickMonth is 6
  // before the department locks anything.
  const old = endOfWholeMonths(addDays(getNowDay(), 1), 6)
  view.renterContractViewDTO.endTime = parseDate(old)!.getTime()
  const decisions = { [keptEnd.mark]: on({ contractEndDateModificationAllowed: 0 }) }
  configure(store, { departments: { d113: { decisions } } })
  const { endTime } = await fill('roomChange', [
    ({ term }) => expect(term.quickMonth).toBe(6),
    draft => draft.takeDepartment('d113', ''),
    ({ term }) => expect.poll(() => term.isEndLocked).toBe(true),
    // Whatever that calendar makes of the shorter term.
    () => {
      // The reply is one day short of the old end, so a form that took its end from the calendar
      // would fail the last expectation.
      const endDate = parseDate(addDays(old, -1))!.getTime()
      store.faults.add({ path: '/app2b/renter_contract/cal_between_date', reply: { code: '200', data: { endDate } } })
    },
    ({ term, form }) => term.pickBegin(addDays(form.beginTime, 3)),
  ])
  expect(endTime).toBe(old)
})

it('keeps the rent-free time after the old contract’s last day in a room change, whatever the department', async () => {
  const { fill } = await startSigning()
  const free: Act = ({ term }) => term.pickRentFree({ year: 0, month: 0, day: 10 }, FreePosition.after)
  const endAfter = async (...acts: Act[]) => (await fill('roomChange', [free, ...acts])).endTime
  const slip = ['d112', 'd111'].map(
    (id): Act =>
      draft =>
        draft.takeDepartment(id, ''),
  )
  // The run without department changes serves as the yardstick, so no date has to be worked out
  // here.
  expect(await endAfter(...slip)).toBe(await endAfter())
})

it('holds a term to the owner’s contract once its end is known, though the first reply was lost', async () => {
  const { store, fill } = await startSigning()
  const ends: string[] = []
  const outlast: Act = async ({ form, term }) => {
    const limit = (await getOwnerContractTimeLimit({ housePid: form.houses[0]!.housePid })).data!
    const last = formatDate(limit.lateEndDate)
    await term.pickBegin(getNowDay())
    await term.pickEnd(addDays(last, 400))
    // Noted before the limit takes hold: without this, the poll below could pass on an end that
    // had never gone past it. Comparing strings relies on the day format sorting by date.
    ends.push(form.endTime > last ? 'beyond' : '')
    // The end is expected to fall back to the owner's last day after this event, without another
    // pick.
    dispatchEvent(new Event('pointerdown'))
    await expect.poll(() => form.endTime).toBe(last)
  }
  // Fails a single request, so a later one can still bring the limit.
  store.faults.add({ path: '/app2b/owner_contract/get_owner_base_simple', times: 1, status: 502 })
  await fill('new', [choices.tenant, outlast])
  expect(ends).toEqual(['beyond'])
})

it('keeps the day on which the tenant is expected to leave, unless rent-free time moves the end', async () => {
  const { fill } = await startSigning()
  const leaving = addDays(getNowDay(), 90)
  const expectLeaving: Act = ({ form }) => void (form.predictEndTime = leaving)
  const leavingWith = async (position: FreePosition) => {
    const grant: Act = ({ term }) => term.pickRentFree({ year: 0, month: 1, day: 0 }, position)
    // The leaving day is set before the rent-free time, so the grant is the step that could
    // overwrite it.
    const { form, endTime } = await fill('new', [choices.term, expectLeaving, grant])
    return { endTime, expected: form.predictEndTime }
  }
  expect((await leavingWith(FreePosition.inside)).expected).toBe(leaving)
  const { endTime, expected } = await leavingWith(FreePosition.after)
  // Free time after the term moves the end, and the leaving day follows it instead of staying at
  // day 90.
  expect(expected).toBe(endTime)
})
