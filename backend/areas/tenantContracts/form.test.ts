/*
 * Plays staff filling in a tenant contract and checks what the form would send. `startSigning`
 * gives a test its store and a `fill`, which takes a kind of contract and a list of acts, runs
 * them on the draft and returns the values to send, with the `form` itself beside them. Many tests
 * fill twice, once straight and once with a detour, and expect equal results, so the order of the
 * acts is what they are about. Company and department settings have to be in the store before
 * `fill` is called.
 */
import { expect, it, vi } from 'vitest'
import { FreePosition } from '@/areas/billPlan/codes'
import { CheckInStatus } from '@/areas/checkIns/codes'
import { addTenantContract, listFrameworkContracts, previewContractBills } from '@/areas/tenantContracts/api/drafting'
import { listHousesByIds } from '@/areas/tenantContracts/api/houses'
import { listContractCheckIns } from '@/areas/tenantContracts/api/occupants'
import { CONTRACT_NUMBER, ContractModel } from '@/areas/tenantContracts/codes'
import type { SignedReservation } from '@/areas/tenantContracts/rules/entry'
import { draftQuery } from '@/areas/tenantContracts/rules/planQueries'
import { pickReservation } from '@/areas/reservations/flows/pickReservation'
import { moduleMarkOf } from '@/areas/tenantContracts/rules/fields'
import { pick } from '@/core/copy'
import { toastText } from '@/core/feedback'
import { session } from '@/core/session'
import { today } from '../../clock'
import { configure } from '../../core/companySettings'
import { everyOrder } from '../../testForms'
import { sampleStaff } from '../approvals/seed'
import { endCheckIn } from '../checkIns/actions'
import { vacantRooms } from '../houses/testRooms'
import { type Act, type Kind, startSigning, pay, ownFee, choices, all, sorted, retype, turn } from '../../testSigning'

// Every permission is granted and every question answered with yes, so no act stops at a dialog.
// The reservation picker finds nothing unless a test gives it another answer.
vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))
vi.mock('@/components/overlay/dialogs', () => ({ confirm: async () => true, notice: vi.fn(async () => {}) }))
vi.mock('@/areas/reservations/flows/pickReservation', () => ({ pickReservation: vi.fn(async () => undefined) }))

// One filling in the given order serves as the yardstick. The first expectations pin its amounts,
// since comparing orders alone would also pass if all of them were wrong in the same way.
it.each<Kind>(['new', 'renewal', 'sublet', 'roomChange'])(
  'sends the same %s, whatever was chosen first',
  async kind => {
    const { fill, listed } = await startSigning()
    const whole = await fill(kind, all)
    // A discount of 9.5 is counted in tenths, so 95 percent of the list price remains: 200,000
    // would become 190,000. The undiscounted price still has to go along as `primevalPrice`.
    const price = Math.round(listed(kind, 6) * 0.95)
    expect(whole).toMatchObject({ price, primevalPrice: listed(kind, 6), discount: '9.5', deposit: 555_500 })
    expect([whole.otherExpenses.at(-1), whole.isProduceRentDeposit]).toMatchObject([ownFee, 0])
    // Ends on six months again, the period that the expected list price belongs to, so the detour
    // as a whole must change nothing.
    const detours = [pay(12), pay(6)]
    // `sorted` is applied to both sides so that differences in sequence don't count. The message
    // names the acts in their order, which tells a failing permutation from the others.
    for (const acts of [...everyOrder(all), [...all, ...detours]])
      expect(sorted(await fill(kind, acts)), acts.map(String).join()).toEqual(sorted(whole))
  },
)

// Each slip goes somewhere and comes straight back, such as 100 more on the rent and then 100
// less. Whatever differs afterwards was lost or left behind on the way.
it.each<[string, Act[]]>([
  ['contract of several houses', [turn(ContractModel.severalHouses), turn(ContractModel.oneHouse)]],
  ['framework contract', [turn(ContractModel.framework), turn(ContractModel.oneHouse)]],
  ['department', [draft => draft.takeDepartment('d112', ''), draft => draft.takeDepartment('d111', '')]],
  ['higher rent', [retype(price => price + 100), retype(price => price - 100)]],
])('sends the same after a slip to a %s', async (_name, slip) => {
  const { fill } = await startSigning()
  // A discount is the department's own.
  const chosen = all.filter(act => act !== choices.discount)
  // The department is taken explicitly at the start, so that the slip to d112 and back to d111
  // ends where the contract began.
  const whole: Act[] = [draft => draft.takeDepartment('d111', ''), ...chosen]
  expect(sorted(await fill('new', [...whole, ...slip]))).toEqual(sorted(await fill('new', whole)))
})

it('has what a department fills in again after a slip to another kind of contract', async () => {
  const { fill } = await startSigning()
  const slip = [turn(ContractModel.framework), turn(ContractModel.oneHouse)]
  // The department comes before the slip, so its prefilled purpose has to survive the change to a
  // framework contract and back without the department being taken again.
  const { customFieldConfigList } = await fill('new', [draft => draft.takeDepartment('d112', ''), ...slip])
  expect(customFieldConfigList).toContainEqual(expect.objectContaining({ mark: 'purpose', value: '自住' }))
})

it('takes nothing along to a framework contract that was still being asked for the kind before', async () => {
  const { fill } = await startSigning()
  const [framework] = (await listFrameworkContracts()).data!
  // Neither of the first two calls is awaited: both are still under way when the model changes.
  // With an `await` they would be finished by then, and late answers would go untested.
  const slip: Act = ({ term, rent, switchModel }) => {
    void term.pickRentFree({ year: 0, month: 1, day: 0 }, FreePosition.after)
    void rent.linkFramework(framework!)
    return switchModel(ContractModel.framework)
  }
  const { freeMonth, frameworkId } = (await fill('new', [choices.term, slip])).form
  expect([freeMonth, frameworkId]).toEqual([0, undefined])
})

it('sends no number that was typed before the contract moved to a department that numbers its own', async () => {
  const { store, fill } = await startSigning()
  configure(store, { departments: { d112: { autoNumbers: { [CONTRACT_NUMBER]: true } } } })
  // The number is typed while the first department still lets staff number contracts. After the
  // move an empty one has to be sent, not B-7.
  const type: Act = ({ form }) => void (form.contractNo = 'B-7')
  expect((await fill('new', [type, draft => draft.takeDepartment('d112', '')])).contractNo).toBe('')
})

it('sends no amount that was typed before the contract moved to a department that hides it', async () => {
  const { store, fill, listed } = await startSigning()
  const hidden = { isShow: 0 }
  const settings = { price: hidden, deposit: hidden, _mode: { personalTalentInfo: hidden } }
  const setting = (fields: object) => ({ fields: { [moduleMarkOf(ContractModel.oneHouse)]: fields } })
  const withoutSubsidy = { talentInfo: { subsidyPrice: hidden } }
  // The subsidy is hidden in two ways: d111 hides the amount alone, d113 the whole block around
  // it, along with price and deposit. Both have to lead to the same result below.
  configure(store, { departments: { d111: setting(withoutSubsidy), d113: setting(settings) } })
  const subsidise: Act = ({ form }) => void (form.signer.subsidyPrice = 50_000)
  const typed = [retype(price => price - 100), choices.deposit, subsidise]
  const sent = await fill('new', [...typed, draft => draft.takeDepartment('d113', '')])
  // Both amounts fall back to the list price for monthly payment, the deposit being one month's
  // rent here. The 100 taken off and the chosen deposit must leave no trace.
  expect([sent.price, sent.deposit]).toEqual(Array(2).fill(listed('new', 1)))
  const other = await fill('new', [subsidise, draft => draft.takeDepartment('d111', '')])
  for (const { contractSignerForm } of [sent, other])
    expect(contractSignerForm).toMatchObject({ subsidyPrice: undefined, isSelectTalent: 0 })
})

it('keeps the remark that staff type where the company has locked it', async () => {
  const { store, fill } = await startSigning()
  // The remark is required and locked at once. If the lock discarded what staff type, nobody could
  // meet the requirement.
  const fields = { [moduleMarkOf(ContractModel.oneHouse)]: { remarkTag: { remark: { required: 1, unEditable: 1 } } } }
  configure(store, { fields })
  expect((await fill('new', [choices.comment])).internalComment).toBe('钥匙在前台')
})

it('goes on with what was chosen, and asks for the rest anew', async () => {
  const { fill, vacant } = await startSigning()
  // The first three acts are done before the interruption and the others after it. Together they
  // have to give the same as all of them in one go.
  const [first, second] = [all.slice(0, 3), all.slice(3)]
  const whole = sorted(await fill('new', all))
  await fill('new', [...first, () => session.end()])
  expect(sorted(await fill('new', second)), 'a lost session').toEqual(whole)
  // Twelve months were chosen when this session ended. The next filling chooses monthly payment
  // and must get the monthly price, not one from the list loaded for twelve.
  await fill('new', [pay(12), () => session.end()])
  expect((await fill('new', [pay(1)])).price, 'the price list after it').toBe(vacant.price)

  const moved = sorted(await fill('sublet', all))
  // Here no session ends. The form of the first filling is handed to the second as `left`, the way
  // a step back in the flow would return it.
  const { form: left } = await fill('sublet', first)
  expect(sorted(await fill('sublet', second, { left })), 'a step back').toEqual(moved)
})

it('says of whoever left before their time that they have moved out', async () => {
  const { store, contract } = await startSigning()
  // The stay is looked up through the room and then by contract, since a room may also have stays
  // that belong to other contracts.
  const stay = store.checkIns.by('room', contract.roomIds[0]!).find(({ contractId }) => contractId === contract.id)!
  endCheckIn(stay, 'left', today(store), '')
  const { records } = (await listContractCheckIns({ contractId: contract.id, current: 1, size: 10 })).data!
  expect(records.map(({ status }) => status)).toEqual([CheckInStatus.checkedOut])
})

it('makes a contract anew as it was signed', async () => {
  const { store, fill } = await startSigning()
  const { form: _form, ...signed } = await fill('new', all)
  // The bills are planned from the very values that were sent, so the contract is saved with bills
  // that match its terms.
  const { data: billInfos = [] } = await previewContractBills(draftQuery(signed))
  const saved = await addTenantContract({ ...signed, signEmpId: sampleStaff.administrator, billInfos })
  expect(saved.data, saved.msg).toBeTruthy()
  const { id } = saved.data!
  const { price, deposit, discount, primevalPrice, periodMonth, contractMedium } = signed
  const givenUp = { mark: 'former', name: '宠物', type: 6, value: '一只猫' }
  // Put straight into the saved contract, as a field that the form's own settings don't offer. The
  // new form has to carry it along all the same.
  store.tenantContracts.get(id)!.details.customFieldConfigList!.push(givenUp)
  // No acts are played, so whatever the form holds afterwards comes from the saved contract.
  const again = await fill('renewal', [], { query: { id, contractResetStatus: 'contractResetStatus' } })
  expect(again).toMatchObject({ price, deposit, primevalPrice, periodMonth, contractMedium })
  // Compared as numbers, because 9.5 and 9.50 are the same discount but not the same text.
  expect(Number(again.discount)).toBe(Number(discount))
  expect(again.customFieldConfigList).toContainEqual(givenUp)
})

it('renews a contract also where the service refuses to tell what the tenant has wished for', async () => {
  const { store, fill, contract } = await startSigning()
  // Just this one request is refused. The houses must still arrive from the contract, so the form
  // may not depend on every answer succeeding.
  store.faults.add({ path: '/app2b/renter_contract/extend/view', reply: { code: '-1', msg: '无权限' } })
  const { form } = await fill('renewal', [choices.term])
  expect(form.houses.map(({ houseId }) => houseId)).toEqual(contract.roomIds)
})

it('takes along nothing of what another department leaves out or has fixed', async () => {
  const { store, fill } = await startSigning()
  const hidden = { isShow: 0 }
  const fixed = { unEditable: 1 }
  // Two ways for a department to overrule the form: hidden fields are left out, fixed ones keep
  // the department's value. Neither may let through what was chosen before the move.
  const settings = { freeOfRent: hidden, isProduceRentDeposit: hidden, payPattern: fixed, price: fixed, deposit: fixed }
  const fields = { [moduleMarkOf(ContractModel.oneHouse)]: settings }
  configure(store, { departments: { d112: { fields } } })
  const move: Act = draft => draft.takeDepartment('d112', '')
  const grant: Act = ({ term }) => term.pickRentFree({ year: 0, month: 1, day: 0 }, FreePosition.after)
  const choosePayday: Act = ({ form }) => void Object.assign(form, { payPattern: 2, payPatternValue: 5 })
  const termsIn = async (...acts: Act[]) => {
    const { endTime, freeMonth, isProduceRentDeposit, payPattern, payPatternValue, ...more } = await fill('new', acts)
    return {
      endTime,
      freeMonth,
      isProduceRentDeposit,
      payPattern,
      payPatternValue,
      ...pick(more, ['price', 'deposit']),
    }
  }
  // The yardstick: a contract that moved to d112 with nothing chosen but its term.
  const usual = await termsIn(choices.term, move)
  const agree: Act = ({ rent }) => {
    rent.type(654_300)
    rent.finishTyping()
  }
  // The choices are first checked without the move. Had they never taken effect, the comparison
  // after it would pass without proving anything.
  const chosen = [choices.term, grant, choices.firstBill, choosePayday, agree, choices.deposit]
  expect(await termsIn(...chosen)).toMatchObject({ freeMonth: 1, isProduceRentDeposit: 0, price: 654_300 })
  expect(await termsIn(...chosen, move)).toEqual(usual)
})

it('has a template that was chosen again after a slip to a department without it', async () => {
  const { store, fill } = await startSigning()
  const offering = (...ids: string[]) => ({
    contractMedium: { contractMedium_02: { templateList: ids.map(id => ({ id, name: id })) } },
  })
  const mark = moduleMarkOf(ContractModel.oneHouse)
  // The two departments share no template, so moving between them makes the chosen one
  // unavailable. The department d111 offers two, which tells a remembered choice from a fallback
  // to the first.
  configure(store, {
    departments: {
      d111: { fields: { [mark]: offering('first', 'second') } },
      d112: { fields: { [mark]: offering('other') } },
    },
  })
  const choose: Act = ({ form }) => void Object.assign(form, { contractMedium: 2, templateId: 'second' })
  const [away, back] = ['d112', 'd111'].map(
    (deptId): Act =>
      draft =>
        draft.takeDepartment(deptId, ''),
  )
  // Each run starts in d111 and chooses the second template there; the given acts then move the
  // contract.
  const signedWith = async (...acts: Act[]) =>
    pick(await fill('new', [choices.term, back!, choose, ...acts]), ['contractMedium', 'templateId'])
  expect(await signedWith(away!)).toEqual({ contractMedium: 2, templateId: 'other' })
  // Coming back must bring the second template, neither the first of the list nor the one that
  // stood in for it at d112.
  expect(await signedWith(away!, back!)).toEqual({ contractMedium: 2, templateId: 'second' })
})

it('tells of a reservation that goes with another house', async () => {
  const { store, fill, vacant } = await startSigning()
  const houseIdList = vacantRooms(store).map(({ id }) => id)
  // Two records are enough: at most one of them is the vacant house, so the other can serve as the
  // different one.
  const houses = (await listHousesByIds({ houseIdList, current: 1, size: 2 })).data!.records
  const other = houses.find(({ houseId }) => houseId !== vacant.id)!
  const told: string[] = []
  // Reads the toast as an act of its own, at that point of the filling, before a later message
  // could replace it.
  const listen: Act = () => void told.push(toastText.value)
  const reservation = { id: 'b1', houseId: vacant.id, name: '林小满', phone: '13612345678' } as SignedReservation
  await fill('new', [draft => draft.takeHouses([other]), listen], { query: {}, reservation })
  expect(told).toEqual(['关联预定已随房源更新，请核对'])
})

it('offers nobody else’s house a reservation, however late it is told', async () => {
  const { store, fill, vacant } = await startSigning()
  const houseIdList = vacantRooms(store).map(({ id }) => id)
  const houses = (await listHousesByIds({ houseIdList, current: 1, size: 2 })).data!.records
  const other = houses.find(({ houseId }) => houseId !== vacant.id)!
  let tell = (_found: null) => {}
  // The promise runs its function at once, so `tell` is its resolver from here on. The first call
  // of the picker stays open until the last act answers it.
  vi.mocked(pickReservation).mockReturnValueOnce(new Promise(resolve => (tell = resolve)))
  const reservation = { id: 'b1', houseId: other.houseId, name: '林小满', phone: '13612345678' } as SignedReservation
  // The order matters: the search is still open when the reservation is taken, and its empty
  // answer comes last. That late answer must not wipe out the reservation.
  const { bookIdList } = await fill('new', [
    draft => draft.takeHouses([other]),
    draft => draft.takeReservation(reservation),
    () => tell(null),
  ])
  expect(bookIdList).toEqual(['b1'])
})

it('tells at once that a reserved room has been locked since', async () => {
  const { store, fill, vacant } = await startSigning()
  // Locked before the form opens, so the form has to notice from the house itself and not from an
  // act of the staff.
  store.houses.rooms.get(vacant.id)!.lock = { reasonId: '', comment: '', empId: '' }
  const reservation = { id: 'b1', houseId: vacant.id, name: '林小满', phone: '13612345678' } as SignedReservation
  const told: string[] = []
  // The toast is shared by the tests of this file. Without clearing it, a message from an earlier
  // one could be taken for this one's.
  toastText.value = ''
  await fill('new', [choices.term, () => void told.push(toastText.value)], { query: {}, reservation })
  expect(told).toEqual(['房源处于锁房状态，不可添加合同'])
})
