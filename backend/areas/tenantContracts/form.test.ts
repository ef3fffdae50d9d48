import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { loadEmployee } from '@/areas/accounts/flows/employee'
import { FreePosition, PAID_AT_ONCE, Scattered, AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { CheckInStatus } from '@/areas/checkIns/codes'
import { addDays, endOfWholeMonths } from '@/areas/billPlan/rules/dates'
import { AmountRule, FeeBearer } from '@/areas/fees/codes'
import { isDeposit } from '@/areas/fees/rules/subjects'
import { schemeRent } from '@/areas/houses/rules/prices'
import { beginRoomChange, beginSublet } from '@/areas/moves/flows/opening'
import {
  addTenantContract,
  getOwnerContractTimeLimit,
  listFrameworkContracts,
  previewContractBills,
  type ContractPayload,
} from '@/areas/tenantContracts/api/drafting'
import { listHousesByIds, listPickableHouses } from '@/areas/tenantContracts/api/houses'
import { listContractCheckIns } from '@/areas/tenantContracts/api/occupants'
import { getTenantContractView } from '@/areas/tenantContracts/api/record'
import { CONTRACT_NUMBER, ContractModel, PriceFloor, SigningKind } from '@/areas/tenantContracts/codes'
import { openForm } from '@/areas/tenantContracts/flows/form/opening'
import { useContractForm, type ContractDraft } from '@/areas/tenantContracts/flows/form/useContractForm'
import { fromView, toSignerEdit, type ContractForm } from '@/areas/tenantContracts/rules/convert'
import { keptEnd, priceFloor } from '@/areas/tenantContracts/rules/decisions'
import { modeOf, type SignedReservation } from '@/areas/tenantContracts/rules/entry'
import { draftQuery } from '@/areas/tenantContracts/rules/planQueries'
import { PeriodMode } from '@/areas/billPlan/rules/periods'
import { DynamicPricing } from '@/areas/tenantContracts/rules/rent'
import { formVariants } from '@/areas/tenantContracts/rules/variant'
import type { ContractFormQuery } from '@/areas/tenantContracts/screens'
import type { Member } from '@/areas/people/api/customers'
import { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import { pickReservation } from '@/areas/reservations/flows/pickReservation'
import { principalColumns, tenantColumns } from '@/areas/tenantContracts/components/form/signerColumns'
import { moduleMarkOf } from '@/areas/tenantContracts/rules/fields'
import { problemOf } from '@/components/configured/columns'
import { typedIn } from '@/components/form/typed'
import { isRestored, useKeptDraft } from '@/components/form/useDraft'
import { notice } from '@/components/overlay/dialogs'
import { copyOf, filledOf, pick } from '@/core/copy'
import type { FileRecord } from '@/core/api/files'
import { toastText } from '@/core/feedback'
import { formatDate, getNowDay, parseDate } from '@/core/date'
import type { Fen } from '@/core/money'
import { flag } from '@/core/number'
import { session } from '@/core/session'
import { today } from '../../clock'
import { configure, on } from '../../core/companySettings'
import { dictionaryEntries } from '../../core/dictionaries'
import { everyOrder, startForms } from '../../testForms'
import { changes, known } from '../../testPeople'
import { sampleStaff } from '../approvals/seed'
import { feeSubjects } from '../billPlan/generator'
import { endCheckIn } from '../checkIns/actions'
import { vacantRooms } from '../houses/testRooms'
import { latestOwnerContract } from '../ownerContracts/state'

vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))
vi.mock('@/components/overlay/dialogs', () => ({ confirm: async () => true, notice: vi.fn(async () => {}) }))
vi.mock('@/areas/reservations/flows/pickReservation', () => ({ pickReservation: vi.fn(async () => undefined) }))

type Act = (draft: ContractDraft) => unknown
type Kind = 'new' | 'renewal' | 'sublet' | 'roomChange'

/** The form of a contract as staff fill it in, against a back end of the test's own. */
async function startSigning() {
  const { store } = await startForms()
  const rooms = store.houses.rooms.all().filter(({ price, terms }) => price && terms.rentSchemeList.length > 3)
  const contract = store.tenantContracts
    .all()
    .find(
      ({ ended, renewedBy, end, modelType, roomIds }) =>
        !ended &&
        !renewedBy &&
        end > today(store) &&
        modelType === ContractModel.oneHouse &&
        rooms.some(({ id }) => id === roomIds[0]),
    )!
  const vacant = vacantRooms(store).find(room => rooms.includes(room))!
  const home = rooms.find(({ id }) => id === contract.roomIds[0])!
  const view = (await getTenantContractView({ id: contract.id })).data!
  const target = (await listHousesByIds({ houseIdList: [vacant.id], current: 1, size: 1 })).data!.records[0]!

  const ways: Record<
    Kind,
    { query?: ContractFormQuery; begin?: (draft: ContractDraft, left?: ContractForm, quiteDate?: string) => unknown }
  > = {
    new: { query: { houseId: vacant.id } },
    renewal: { query: { id: contract.id } },
    sublet: {
      begin: (draft, form, quiteDate = getNowDay()) =>
        beginSublet(draft, view, quiteDate, { kept: form && { chosen: typedIn(form), quiteDate: getNowDay() } }),
    },
    roomChange: {
      begin: draft =>
        beginRoomChange(draft, view, { contractId: contract.id, target, changeReasonId: '', changeReasonType: 1 }),
    },
  }

  interface Entry {
    query?: ContractFormQuery
    reservation?: SignedReservation
    /** The form of a step that was gone back from. */
    left?: ContractForm
    /** When the old tenant leaves, by now. */
    quiteDate?: string
  }

  /** Opens the form, does something there, and leaves it. Answers what it would send. */
  async function fill(
    kind: Kind,
    acts: readonly Act[],
    { query = ways[kind].query ?? {}, reservation, left, quiteDate }: Entry = {},
  ) {
    const begun = session.number()
    const scope = effectScope()
    const isMove = kind === 'sublet' || kind === 'roomChange'
    const draft = scope.run(() => useContractForm(formVariants[isMove ? kind : modeOf(query)]))!
    const restore = scope.run(() => useKeptDraft(`${kind}/${query.id ?? ''}`, draft.form))!
    await (ways[kind].begin?.(draft, left, quiteDate) ?? openForm(draft, query, { reservation }))
    await draft.latest.settled()
    restore()
    if (isRestored(draft.form)) await draft.keepAsLeft()
    for (const act of acts) {
      await draft.latest.settled()
      await act(draft)
    }
    // Nobody waits for anything once the session has ended.
    if (session.number() !== begun) return void scope.stop() as never
    const sent = await draft.finish(() => true)
    expect(sent, toastText.value).toBeTruthy()
    scope.stop()
    return { ...sent!, form: draft.form }
  }
  const priceOf = (room: typeof vacant, periodMonth: number): Fen =>
    schemeRent(
      room.price,
      room.terms.rentSchemeList.find(scheme => scheme.periodMonth === periodMonth)!,
    )
  return {
    ...{ store, fill, vacant, home, contract, view },
    listed: (kind: Kind, periodMonth: number) =>
      priceOf(kind === 'renewal' || kind === 'sublet' ? home : vacant, periodMonth),
  }
}

const pay =
  (periodMonth: number): Act =>
  ({ form, rent }) =>
    rent.pickPayment({ depositMonth: form.depositMonth, periodMonth })

const parking = feeSubjects.find(({ name }) => name === '停车费') ?? feeSubjects.at(-1)!
const ownFee = { feeSubjectId: parking.id, feeSubjectName: parking.name, type: 1, price: 12_345, periodMonth: 1 }

/** What staff choose in a contract. None of it depends on another. */
const choices = {
  payment: pay(6),
  discount: ({ rent }) => rent.pickDiscount('9.5'),
  async term({ form, term }) {
    if (!form.beginTime) await term.pickBegin(getNowDay())
    await term.pickQuick(6)
  },
  tenant: ({ form }) => void Object.assign(form.signer, { name: '沈佳宜', phone: '13612345678' }),
  deposit: ({ form }) => void (form.deposit = 555_500),
  comment: ({ form }) => void (form.internalComment = '钥匙在前台'),
  fee: ({ form, fees }) => fees.edit([...form.otherExpenses, ownFee]),
  firstBill: ({ form }) => void (form.isProduceRentDeposit = 0),
} satisfies Record<string, Act>
const all = Object.values<Act>(choices)

const sorted = ({ form: _form, ...payload }: ContractPayload & { form: ContractForm }) =>
  JSON.parse(JSON.stringify(payload)) as unknown

it.each<Kind>(['new', 'renewal', 'sublet', 'roomChange'])(
  'sends the same %s, whatever was chosen first',
  async kind => {
    const { fill, listed } = await startSigning()
    const whole = await fill(kind, all)
    const price = Math.round(listed(kind, 6) * 0.95)
    expect(whole).toMatchObject({ price, primevalPrice: listed(kind, 6), discount: '9.5', deposit: 555_500 })
    expect([whole.otherExpenses.at(-1), whole.isProduceRentDeposit]).toMatchObject([ownFee, 0])
    const detours = [pay(12), pay(6)]
    for (const acts of [...everyOrder(all), [...all, ...detours]])
      expect(sorted(await fill(kind, acts)), acts.map(String).join()).toEqual(sorted(whole))
  },
)

const retype =
  (change: (price: Fen) => Fen): Act =>
  ({ form, rent }) => {
    rent.type(change(form.price!))
    rent.finishTyping()
  }
const turn =
  (modelType: ContractModel): Act =>
  draft =>
    draft.switchModel(modelType)

it.each<[string, Act[]]>([
  ['contract of several houses', [turn(ContractModel.severalHouses), turn(ContractModel.oneHouse)]],
  ['framework contract', [turn(ContractModel.framework), turn(ContractModel.oneHouse)]],
  ['department', [draft => draft.takeDepartment('d112', ''), draft => draft.takeDepartment('d111', '')]],
  ['higher rent', [retype(price => price + 100), retype(price => price - 100)]],
])('sends the same after a slip to a %s', async (_name, slip) => {
  const { fill } = await startSigning()
  const whole: Act[] = [draft => draft.takeDepartment('d111', ''), ...all]
  expect(sorted(await fill('new', [...whole, ...slip]))).toEqual(sorted(await fill('new', whole)))
})

it('asks for another first day where the next department takes none so early', async () => {
  const { fill } = await startSigning()
  const begin: Act = ({ term }) => term.pickBegin(addDays(getNowDay(), -60))
  const problems: string[] = []
  const note: Act = ({ form, term }) => void problems.push(term.beginProblem(form.beginTime))
  const move =
    (deptId: string): Act =>
    draft =>
      draft.takeDepartment(deptId, '')
  await fill('new', [move('d111'), begin, note, move('d112'), note])
  expect(problems).toEqual(['', '开始日期不可早于当前日期30天'])
})

it('lets a contract begin with the owner’s, though the company lets none begin so late', async () => {
  const { store, fill, vacant } = await startSigning()
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { periodDate: { periods: [1] } } } })
  const first = addDays(getNowDay(), 20)
  for (const contract of store.ownerContracts.by('home', vacant.home.id)) contract.begin = parseDate(first)!.getTime()
  const begin: Act = ({ term }) => term.pickBegin(getNowDay())
  const look: Act = ({ form, term }) => expect([form.beginTime, term.beginProblem(form.beginTime)]).toEqual([first, ''])
  await fill('new', [begin, look])
})

it('has what a department fills in again after a slip to another kind of contract', async () => {
  const { fill } = await startSigning()
  const slip = [turn(ContractModel.framework), turn(ContractModel.oneHouse)]
  const { customFieldConfigList } = await fill('new', [draft => draft.takeDepartment('d112', ''), ...slip])
  expect(customFieldConfigList).toContainEqual(expect.objectContaining({ mark: 'purpose', value: '自住' }))
})

it('takes nothing along to a framework contract that was still being asked for the kind before', async () => {
  const { fill } = await startSigning()
  const [framework] = (await listFrameworkContracts()).data!
  const slip: Act = ({ term, rent, switchModel }) => {
    void term.pickRentFree({ year: 0, month: 1, day: 0 }, FreePosition.after)
    void rent.linkFramework(framework!)
    return switchModel(ContractModel.framework)
  }
  const { freeMonth, frameworkId } = (await fill('new', [choices.term, slip])).form
  expect([freeMonth, frameworkId]).toEqual([0, undefined])
})

it('bills the deposit of a framework contract, whatever was switched off for the kind before', async () => {
  const { fill } = await startSigning()
  const sent = await fill('new', [choices.firstBill, turn(ContractModel.framework)])
  expect(sent.isProduceRentDeposit).toBe(1)
})

it('lets those under a framework contract pay on the usual day of its department, unless another was agreed', async () => {
  const { fill } = await startSigning()
  const move: Act = draft => draft.takeDepartment('d112', '')
  const agree: Act = ({ form }) =>
    void Object.assign(form.contractFeeBearerDetail, { payPattern: 1, payPatternValue: 9 })
  const usual = { payPattern: 2, payPatternValue: 5 }
  const sent = await fill('new', [turn(ContractModel.framework), move])
  expect(sent).toMatchObject({ ...usual, contractFeeBearerDetail: usual, otherExpenses: [], isProduceRentDeposit: 1 })
  const agreed = await fill('new', [turn(ContractModel.framework), agree, move])
  expect(agreed.contractFeeBearerDetail).toMatchObject({ payPattern: 1, payPatternValue: 9 })
})

it.each([PeriodMode.staged, PeriodMode.scattered])(
  'lays periods out anew where the term was changed under another kind of contract: %i',
  async rentalPeriodMode => {
    const { fill } = await startSigning()
    const lay: Act = ({ form, periods }) => {
      Object.assign(form, { rentalPeriodMode, zeroRentPeriod: rentalPeriodMode === PeriodMode.scattered ? 3 : 0 })
      return periods.refresh()
    }
    const [year, longer] = [12, 24].map(
      (months): Act =>
        ({ term }) =>
          term.pickQuick(months),
    )
    const free: Act = ({ term }) => term.pickRentFree({ year: 0, month: 1, day: 0 })
    const begun = [choices.term, year!, free, lay]
    const slip = [turn(ContractModel.severalHouses), longer!, turn(ContractModel.oneHouse)]
    expect(sorted(await fill('new', [...begun, ...slip]))).toEqual(sorted(await fill('new', [...begun, longer!])))
  },
)

it.each<[string, Act]>([
  ['rent', retype(price => price + 100_000)],
  ['term', ({ term }) => term.pickQuick(24)],
])(
  'lays periods out anew for the %s that was changed last, also where the session ended on that',
  async (_name, change) => {
    const { fill } = await startSigning()
    const lay: Act = ({ form, periods }) => {
      form.rentalPeriodMode = PeriodMode.staged
      return periods.refresh()
    }
    const endHere: Act = draft => {
      void change(draft)
      session.end()
    }
    await fill('new', [choices.term, lay, endHere])
    const { price, beginTime, endTime, customizeInfoList: stages } = (await fill('new', [])).form
    expect([stages[0]!.price, stages[0]!.beginTime, stages.at(-1)!.endTime]).toEqual([price, beginTime, endTime])
  },
)

it('keeps what was settled about periods, also where the session ended after a slip or on another rent', async () => {
  const { store, fill } = await startSigning()
  const houses = vacantRooms(store).map(({ id }) => id)
  const found = (await listHousesByIds({ houseIdList: houses, current: 1, size: 2 })).data!.records
  const lay =
    (rentalPeriodMode: 2 | 3): Act =>
    ({ form, periods }) => {
      Object.assign(form, { rentalPeriodMode, zeroRentPeriod: rentalPeriodMode === PeriodMode.scattered ? 3 : 0 })
      return periods.refresh()
    }
  const agree: Act = ({ form }) => void (form.customizeInfoList[0]!.price = 123_400)
  const pickDay: Act = ({ form }) => void (form.scatteredInfoBefore!.endTime = form.beginTime)
  const end: Act = () => session.end()
  const several = [turn(ContractModel.severalHouses), (draft => draft.takeHouses(found.slice(0, 2))) satisfies Act]
  const slip = [...several, lay(PeriodMode.staged), turn(ContractModel.oneHouse)]
  await fill('new', [choices.term, lay(PeriodMode.staged), agree, ...slip, end])
  expect((await fill('new', [])).form.customizeInfoList[0]!.price).toBe(123_400)

  const raise: Act = draft => {
    void retype(price => price + 100_000)(draft)
    session.end()
  }
  await fill('new', [choices.term, lay(PeriodMode.scattered), pickDay, raise])
  const { form } = await fill('new', [])
  expect(form.scatteredInfoBefore!.endTime).toBe(form.beginTime)
})

it('lays periods out anew that were left before the terms of their contract had changed', async () => {
  const { fill, contract } = await startSigning()
  const lay: Act = ({ form, periods }) => {
    form.rentalPeriodMode = PeriodMode.staged
    return periods.refresh()
  }
  const begins = ({ beginTime, customizeInfoList }: ContractPayload) => [beginTime, customizeInfoList![0]!.beginTime]
  const { form: left } = await fill('sublet', [lay])
  const quiteDate = addDays(getNowDay(), 9)
  expect(begins(await fill('sublet', [], { left, quiteDate }))).toEqual(Array(2).fill(addDays(quiteDate, 1)))

  await fill('renewal', [lay, () => session.end()])
  contract.end = parseDate(addDays(formatDate(contract.end), 1))!.getTime()
  expect(begins(await fill('renewal', []))).toEqual(Array(2).fill(addDays(formatDate(contract.end), 1)))
})

it('sends no number that was typed before the contract moved to a department that numbers its own', async () => {
  const { store, fill } = await startSigning()
  configure(store, { departments: { d112: { autoNumbers: { [CONTRACT_NUMBER]: true } } } })
  const type: Act = ({ form }) => void (form.contractNo = 'B-7')
  expect((await fill('new', [type, draft => draft.takeDepartment('d112', '')])).contractNo).toBe('')
})

it('sends no amount that was typed before the contract moved to a department that hides it', async () => {
  const { store, fill, listed } = await startSigning()
  const hidden = { isShow: 0 }
  const settings = { price: hidden, deposit: hidden, _mode: { personalTalentInfo: hidden } }
  const setting = (fields: object) => ({ fields: { [moduleMarkOf(ContractModel.oneHouse)]: fields } })
  const withoutSubsidy = { talentInfo: { subsidyPrice: hidden } }
  configure(store, { departments: { d111: setting(withoutSubsidy), d113: setting(settings) } })
  const subsidise: Act = ({ form }) => void (form.signer.subsidyPrice = 50_000)
  const typed = [retype(price => price - 100), choices.deposit, subsidise]
  const sent = await fill('new', [...typed, draft => draft.takeDepartment('d113', '')])
  expect([sent.price, sent.deposit]).toEqual(Array(2).fill(listed('new', 1)))
  const other = await fill('new', [subsidise, draft => draft.takeDepartment('d111', '')])
  for (const { contractSignerForm } of [sent, other])
    expect(contractSignerForm).toMatchObject({ subsidyPrice: undefined, isSelectTalent: 0 })
})

it('keeps the remark that staff type where the company has locked it', async () => {
  const { store, fill } = await startSigning()
  const fields = { [moduleMarkOf(ContractModel.oneHouse)]: { remarkTag: { remark: { required: 1, unEditable: 1 } } } }
  configure(store, { fields })
  expect((await fill('new', [choices.comment])).internalComment).toBe('钥匙在前台')
})

it('prescribes no source or channel that the company has given up since', async () => {
  const { store, fill } = await startSigning()
  const [source, channel] = (['customerSource', 'transactionChannel'] as const).map(
    name => dictionaryEntries(name)[0]!.id,
  )
  const gone = { default: 'gone', unEditable: 1 }
  const fields = { [moduleMarkOf(ContractModel.oneHouse)]: { customerResource: gone, transactionChannel: gone } }
  configure(store, { fields })
  const sent = async (...acts: Act[]) => {
    const { contractSignerForm, transactionChannel } = await fill('new', [choices.tenant, ...acts])
    return [contractSignerForm.customerResource, transactionChannel]
  }
  // Saves wait for the lists; here nobody else does.
  const listed: Act = ({ form }) =>
    expect.poll(() => form.signer.customerResource || form.transactionChannel || '').toBe('')
  const choose: Act = ({ form }) => {
    form.signer.customerResource = source
    form.transactionChannel = channel!
  }
  expect(await sent(listed, choose)).toEqual([source, channel])
})

it('goes on with what was chosen, and asks for the rest anew', async () => {
  const { fill, vacant } = await startSigning()
  const [first, second] = [all.slice(0, 3), all.slice(3)]
  const whole = sorted(await fill('new', all))
  await fill('new', [...first, () => session.end()])
  expect(sorted(await fill('new', second)), 'a lost session').toEqual(whole)
  await fill('new', [pay(12), () => session.end()])
  expect((await fill('new', [pay(1)])).price, 'the price list after it').toBe(vacant.price)

  const moved = sorted(await fill('sublet', all))
  const { form: left } = await fill('sublet', first)
  expect(sorted(await fill('sublet', second, { left })), 'a step back').toEqual(moved)
})

it('lets a sublet begin when the old tenant has left by now, also where no contract may begin after today', async () => {
  const { store, fill } = await startSigning()
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { periodDate: { periods: [1] } } } })
  const quiteDate = addDays(getNowDay(), 9)
  const resident = { name: '林小满', phone: '', gender: Sex.male, beginTime: addDays(getNowDay(), 1) }
  const { form: left } = await fill('sublet', [({ form }) => void (form.signer.togetherList = [resident])])
  const { beginTime, predictBeginTime, contractSignerForm } = await fill('sublet', [], { left, quiteDate })
  const days = [beginTime, predictBeginTime ?? beginTime, contractSignerForm.togetherList[0]!.beginTime]
  expect(new Set(days)).toEqual(new Set([addDays(getNowDay(), 10)]))
})

it('lets a sublet take up a reservation of its house, from the day after the old tenant leaves', async () => {
  const { fill, home } = await startSigning()
  const reservation = { id: 'b1', houseId: home.id, name: '林小满', phone: '13612345678', agreeDeposit: 120_000 }
  const signDate = parseDate(addDays(getNowDay(), 20))!.getTime()
  vi.mocked(pickReservation).mockResolvedValueOnce({ ...reservation, signDate } as SignedReservation)
  const sent = await fill('sublet', [({ form }) => expect.poll(() => form.reservation).toBeTruthy()])
  expect(sent).toMatchObject({ bookIdList: ['b1'], deposit: 120_000, beginTime: addDays(getNowDay(), 1) })
  expect(sent.contractSignerForm.name).toBe('林小满')
})

it('proposes no longer sublet than the owner’s contract lasts where nothing is left of the old one', async () => {
  const { store, fill, home, view } = await startSigning()
  view.renterContractViewDTO.endTime = parseDate(getNowDay())!.getTime()
  const last = addDays(getNowDay(), 90)
  latestOwnerContract(store, home.home.id)!.end = parseDate(last)!.getTime()
  await fill('sublet', [({ form }) => expect.poll(() => form.endTime).toBe(last)])
})

it('says of whoever left before their time that they have moved out', async () => {
  const { store, contract } = await startSigning()
  const stay = store.checkIns.by('room', contract.roomIds[0]!).find(({ contractId }) => contractId === contract.id)!
  endCheckIn(stay, 'left', today(store), '')
  const { records } = (await listContractCheckIns({ contractId: contract.id, current: 1, size: 10 })).data!
  expect(records.map(({ status }) => status)).toEqual([CheckInStatus.checkedOut])
})

it('makes a contract anew as it was signed', async () => {
  const { store, fill } = await startSigning()
  const { form: _form, ...signed } = await fill('new', all)
  const { data: billInfos = [] } = await previewContractBills(draftQuery(signed))
  const saved = await addTenantContract({ ...signed, signEmpId: sampleStaff.administrator, billInfos })
  expect(saved.data, saved.msg).toBeTruthy()
  const { id } = saved.data!
  const { price, deposit, discount, primevalPrice, periodMonth, contractMedium } = signed
  const givenUp = { mark: 'former', name: '宠物', type: 6, value: '一只猫' }
  store.tenantContracts.get(id)!.details.customFieldConfigList!.push(givenUp)
  const again = await fill('renewal', [], { query: { id, contractResetStatus: 'contractResetStatus' } })
  expect(again).toMatchObject({ price, deposit, primevalPrice, periodMonth, contractMedium })
  expect(Number(again.discount)).toBe(Number(discount))
  expect(again.customFieldConfigList).toContainEqual(givenUp)
})

it('ends a room change on the day that staff had chosen instead of the old contract’s, also after a lost session', async () => {
  const { store, fill } = await startSigning()
  const decisions = { [keptEnd.mark]: on({ contractEndDateModificationAllowed: 1 }) }
  configure(store, { departments: { d112: { decisions } } })
  const choose: Act[] = [draft => draft.takeDepartment('d112', ''), ({ term }) => term.pickQuick(12)]
  const { endTime } = await fill('roomChange', choose)
  await fill('roomChange', [...choose, () => session.end()])
  expect((await fill('roomChange', [])).endTime).toBe(endTime)
})

it('ends a room change with the old contract again where the next department leaves no choice', async () => {
  const { store, fill, view } = await startSigning()
  const kept = (allowed: 0 | 1) => ({
    decisions: { [keptEnd.mark]: on({ contractEndDateModificationAllowed: allowed }) },
  })
  configure(store, { departments: { d112: kept(1), d113: kept(0) } })
  const old = formatDate(view.renterContractViewDTO.endTime)
  const expected = addDays(old, -3)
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
  expect(await endAfter(...slip)).toBe(await endAfter())
})

it('keeps the property fee that a contract was signed with when it is made anew', async () => {
  const { fill, contract } = await startSigning()
  const line = {
    feeSubjectId: 'service-4',
    feeSubjectName: '物业费',
    type: AmountRule.automatic,
    price: 4200,
    periodMonth: 1,
  }
  contract.details.otherExpenses = [line]
  const feeIn = async (query: ContractFormQuery) => (await fill('renewal', [], { query })).otherExpenses[0]!.price
  expect(await feeIn({ id: contract.id, contractResetStatus: 'contractResetStatus' })).toBe(4200)
  expect(await feeIn({ id: contract.id }), 'of a renewal').not.toBe(4200)
})

it('charges no other house’s property fee where that of the present one isn’t told', async () => {
  const { store, fill, vacant, contract } = await startSigning()
  const { id, name } = feeSubjects.find(({ tag }) => tag === 'PROPERTY_FEE')!
  const line = { feeSubjectId: id, feeSubjectName: name, type: AmountRule.automatic, price: 4200, periodMonth: 1 }
  contract.details.otherExpenses = [line]
  const other = (await listHousesByIds({ houseIdList: [vacant.id], current: 1, size: 1 })).data!.records[0]!
  const move: Act = async ({ form, takeHouses }) => {
    expect(form.otherExpenses[0]!.price).toBeGreaterThan(4200)
    store.faults.add({ path: '/app2b/house/get_houses_property_fee', reply: { code: '400' } })
    await takeHouses([other])
  }
  const feeAfter = async (acts: Act[]) => (await fill('renewal', acts)).otherExpenses[0]!.price
  expect(await feeAfter([move])).toBe(0)
  expect(await feeAfter([]), 'of the same house').toBe(4200)
})

it('goes on from the contract before when a renewal is made anew, with the deposits that its own record doesn’t mark', async () => {
  const { store, fill, contract, view } = await startSigning()
  const [key, card] = feeSubjects.filter(isDeposit)
  const lineOf = ({ id, name }: typeof parking) => ({ ...ownFee, feeSubjectId: id, feeSubjectName: name })
  contract.details.otherExpenses = [lineOf(key!), lineOf(parking)]
  const renewal = store.tenantContracts.all().find(({ id, ended }) => id !== contract.id && !ended)!
  Object.assign(renewal.details, {
    ...{ signType: SigningKind.renewal, contractPid: contract.id },
    otherExpenses: [key!, card!, parking].map(lineOf),
  })
  const query = { id: renewal.id, contractResetStatus: 'contractResetStatus' } as const
  const { otherExpenses } = await fill('renewal', [], { query })
  expect(otherExpenses.map(line => line.isNotCalculate)).toEqual([1, undefined, undefined])
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { periodDate: { periods: [3] } } } })
  const look: Act = ({ term }) =>
    expect(term.earliestBegin).toBe(addDays(formatDate(view.renterContractViewDTO.endTime), 1))
  await fill('renewal', [look], { query })
})

it('keeps the payment of the former room where nobody proposes another, and follows a new one that does', async () => {
  const { fill, vacant, view } = await startSigning()
  const schemes = vacant.terms.rentSchemeList
  view.renterContractViewDTO.periodMonth = 3
  for (const isDefault of [false, true]) {
    for (const scheme of schemes) scheme.isDefault = flag(isDefault && scheme.periodMonth === 12)
    expect((await fill('roomChange', [])).periodMonth).toBe(isDefault ? 12 : 3)
  }
})

it('keeps a deposit that goes by the house’s price, whatever rent is agreed for the new room', async () => {
  const { store, fill, view, listed } = await startSigning()
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { deposit: { default: 0 } } } })
  const agree: Act = ({ rent }) => {
    rent.type(123_400)
    rent.finishTyping()
  }
  const { price, deposit, depositMonth, periodMonth } = await fill('roomChange', [agree])
  expect([price, deposit]).toEqual([123_400, listed('roomChange', periodMonth) * depositMonth])
  view.renterContractViewDTO.depositMonth = AMOUNT_OF_ITS_OWN
  expect((await fill('roomChange', [agree])).deposit, 'an amount of its own').toBe(listed('roomChange', periodMonth))
})

it('takes a typed deposit that reads as proposed again for the proposed one', async () => {
  const { fill, listed } = await startSigning()
  const retype: Act = ({ form }) => {
    form.deposit = 5
    form.deposit = form.price
  }
  expect((await fill('new', [retype, pay(6)])).deposit).toBe(listed('new', 6))
})

it('leaves the rent of a house that has no price to staff, also where it is locked, and grants discounts off it', async () => {
  const { store, fill, vacant, home } = await startSigning()
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { price: { unEditable: 1 } } } })
  Object.assign(vacant, { price: undefined, terms: { ...vacant.terms, rentSchemeList: [] } })
  const agree: Act = ({ form, rent, isPriceFixed }) => {
    expect([form.price, isPriceFixed()]).toEqual([undefined, false])
    rent.type(300_000)
    rent.finishTyping()
    rent.pickDiscount('9.5')
  }
  expect((await fill('new', [agree])).price).toBe(285_000)

  Object.assign(home, { price: undefined, terms: { ...home.terms, rentSchemeList: [] } })
  const locks: boolean[] = []
  const look: Act = ({ isPriceFixed }) => void locks.push(isPriceFixed())
  await fill('renewal', [look, ({ rent }) => rent.choosePreferential(false), look, retype(() => 300_000), look])
  expect(locks).toEqual([true, false, false])
})

it('lets several houses for what they cost together, at their preferential prices or with the discount that was chosen', async () => {
  const { fill, store, vacant } = await startSigning()
  const other = vacantRooms(store).find(({ id }) => id !== vacant.id)!
  vacant.preferentialPrice = vacant.price - 10_000
  const choose: Act = async ({ takeHouses }) => {
    const { data } = await listPickableHouses({ current: 1, size: 500 })
    const chosen = data!.records.filter(({ houseId }) => [vacant.id, other.id].includes(houseId))
    await takeHouses(chosen.map(house => ({ ...house, preferentialPrice: undefined })))
  }
  const prefer: Act = ({ rent }) => rent.choosePreferential(true)
  const acts = [turn(ContractModel.severalHouses), choose, choices.term, prefer]
  const { houseIdList, price, isPreferential } = await fill('new', acts)
  expect([houseIdList.length, price, isPreferential]).toEqual([2, vacant.price + other.price - 10_000, 1])
  const discounted = [turn(ContractModel.severalHouses), choose, choices.term, pay(PAID_AT_ONCE), choices.discount]
  const tryRules: Act = ({ rent }) => rent.chooseDynamic(true)
  // No rule sets the price of what is paid at once.
  expect(sorted(await fill('new', [...discounted, tryRules]))).toEqual(sorted(await fill('new', discounted)))
})

it('lets the new house of a refused room change at its own preferential price', async () => {
  const { fill, vacant, view } = await startSigning()
  vacant.preferentialPrice = vacant.price - 10_000
  const again: Act = ({ begin, form }) => begin(copyOf(form), view)
  const { price } = await fill('roomChange', [again, ({ rent }) => rent.choosePreferential(true)])
  expect(price).toBe(vacant.preferentialPrice)
})

it('keeps the rent of a house that has no price without its framework contract, or the price rules', async () => {
  const { fill, vacant, home, contract } = await startSigning()
  const [framework] = (await listFrameworkContracts()).data!
  for (const room of [vacant, home])
    Object.assign(room, { price: undefined, terms: { ...room.terms, rentSchemeList: [] } })
  contract.details.frameworkId = framework!.id
  const query = { id: contract.id, contractResetStatus: 'contractResetStatus' } as const
  expect((await fill('renewal', [({ rent }) => rent.unlinkFramework()], { query })).price).toBe(contract.price)
  const leaveAndReturn: Act = async ({ form: { houses }, takeHouses }) => {
    await takeHouses([])
    await takeHouses(houses)
  }
  const link: Act = ({ rent }) => rent.linkFramework(framework!)
  expect((await fill('renewal', [link, leaveAndReturn], { query })).price).toBe(contract.price)

  const slip: Act[] = [({ rent }) => rent.chooseDynamic(true), ({ rent }) => rent.chooseDynamic(false)]
  expect((await fill('new', [retype(() => 300_000), choices.discount, ...slip])).price).toBe(300_000)
})

it.each([
  ['a discount', { discount: 9, agreePeriodMonth: 6 }, 0.9],
  ['no discount', { leaseDiscountValue: 0, agreePeriodMonth: 6 }, undefined],
])('grants %s that was agreed in a reservation', async (_case, agreed, share) => {
  const { fill, vacant, listed } = await startSigning()
  const reservation = {
    ...{ id: 'b1', name: '林小满', phone: '13612345678', money: 50_000, houseId: vacant.id, agreePrice: 150_000 },
    ...agreed,
  } as SignedReservation
  const { price, deposit } = await fill('new', [], { query: {}, reservation })
  const expected = share ? Math.round(listed('new', 6) * share) : 150_000
  expect([price, deposit]).toEqual([expected, expected])
})

it('bills the fees that were agreed in a reservation, and the usual ones where none were', async () => {
  const { fill, vacant } = await startSigning()
  const usual = (await fill('new', [])).otherExpenses
  const agreed = { ...usual[0]!, price: 12_300 }
  const open = { ...usual[1]!, price: 0 }
  const otherExpenseList = [agreed, open, ownFee]
  const reservation = { id: 'b1', name: '林小满', phone: '13612345678', houseId: vacant.id, otherExpenseList }
  const { otherExpenses } = await fill('new', [], {
    query: {},
    reservation: reservation as unknown as SignedReservation,
  })
  const prices = [12_300, ...usual.slice(1).map(({ price }) => price), ownFee.price]
  expect(otherExpenses.map(({ price }) => price)).toEqual(prices)
})

it('knows the rent of a reserved house from the reservation where the list of houses keeps it back', async () => {
  const { store, fill, vacant } = await startSigning()
  store.faults.add({ path: '/app2b/house/list_pay_period_other_fee', reply: { code: '200', data: [] } })
  const records = [{ houseId: vacant.id, housePid: vacant.home.id, fullAddress: '青禾公寓' }]
  store.faults.add({ path: '/app2b/house_pub/list_by_ids', reply: { code: '200', data: { records } } })
  const reservation = { id: 'b1', name: '林小满', phone: '13612345678', houseId: vacant.id, actualPrice: 210_000 }
  expect((await fill('new', [], { query: {}, reservation: reservation as SignedReservation })).price).toBe(210_000)
})

it('tells what a tenant would pay without their subsidy, also where no rent was agreed in the reservation', async () => {
  const { fill, vacant } = await startSigning()
  const reservation = { id: 'b1', name: '林小满', phone: '13612345678', houseId: vacant.id, subsidyPrice: 30_000 }
  const { price, contractSignerForm } = await fill('new', [], { reservation: reservation as SignedReservation })
  expect(contractSignerForm.payablePrice).toBe(price + 30_000)
})

it('keeps each kind of customer with what is known of them, over a slip to the other one', async () => {
  const { fill, view } = await startSigning()
  const { phone } = view.contractSigner
  const person: Act[] = [
    ({ tenant }) => tenant.takeOver({ phone, nationality: '回族' }),
    ({ form }) => void (form.signer.paymentNo = '6222021202007741265'),
  ]
  const enterprise: Act[] = [
    ({ form, tenant }) => {
      form.signer.certificateNo = '11010119900307803X'
      tenant.verifyCertificate()
      tenant.switchType(CustomerType.enterprise)
    },
    ({ form, tenant }) => {
      form.signer.managerPhone = '13612345678'
      tenant.lookUpPhone()
    },
  ]
  const { nationality, birthday } = (await fill('new', [...person, ...enterprise])).contractSignerForm
  expect([nationality, birthday]).toEqual([undefined, undefined])
  const back = await fill('new', [...person, ...enterprise, ({ tenant }) => tenant.switchType(CustomerType.person)])
  expect(back.contractSignerForm).toMatchObject({ phone, nationality: '回族', paymentNo: '6222021202007741265' })
})

it('keeps a tenant’s own account while their phone number is corrected, and invoices follow it', async () => {
  const { store, fill, view } = await startSigning()
  const { phone } = view.contractSigner
  const customer = store.customers.all().find(one => one.phone === phone)!
  customer.profile = { ...customer.profile, paymentType: 1, paymentNo: '6228480402564890018' }
  const call =
    (phone: string): Act =>
    ({ form, tenant }) => {
      form.signer.phone = phone
      tenant.lookUpPhone()
    }
  const type: Act = ({ form }) => void (form.signer.paymentNo = '6222021202007741265')
  const invoice: Act = ({ form }) => void (form.invoiceInfo = { phone: '057188888888', notifyPhone: '13612345678' })
  const { contractSignerForm, invoiceInfo } = await fill('new', [call('13612345678'), type, invoice, call(phone)])
  expect(contractSignerForm.paymentNo).toBe('6222021202007741265')
  expect(invoiceInfo).toEqual({ phone: '057188888888', notifyPhone: phone })

  const unknown = call('13900000001')
  const onRecord: Act = ({ tenant }) => tenant.takeOver({ name: '林小满', phone, paymentNo: '6222021202007741265' })
  const rename: Act = ({ form }) => void (form.signer.name = '王立新')
  const accountAfter = async (...acts: Act[]) => (await fill('new', acts)).contractSignerForm.paymentNo
  expect([
    await accountAfter(onRecord, unknown),
    await accountAfter(onRecord, rename),
    await accountAfter(onRecord, unknown, rename),
    await accountAfter(call(phone)),
    await accountAfter(call(phone), unknown),
  ]).toEqual(['6222021202007741265', undefined, undefined, '6228480402564890018', undefined])

  const reserve =
    (phone: string): Act =>
    draft =>
      draft.takeReservation({ id: 'b1', name: '林小满', phone } as SignedReservation)
  const callAgent: Act = ({ form, tenant }) => {
    tenant.switchType(CustomerType.enterprise)
    form.signer.managerPhone = phone
    tenant.lookUpPhone()
  }
  expect(await accountAfter(call(phone), reserve(phone)), 'whose phone it is').toBe('6228480402564890018')
  expect(await accountAfter(callAgent, reserve('13900000001')), 'of an agent who doesn’t sign').toBeUndefined()
})

it('leaves what a number told with it, also where nobody can be asked about the next one', async () => {
  const { store, fill, view } = await startSigning()
  const { phone } = view.contractSigner
  const customer = store.customers.all().find(one => one.phone === phone)!
  customer.profile = { ...customer.profile, paymentType: 1, paymentNo: known.paymentNo }
  const call =
    (phone: string): Act =>
    ({ form, tenant }) => {
      form.signer.phone = phone
      tenant.lookUpPhone()
    }
  const certify =
    (certificateNo: string, certificateType: CertificateKind): Act =>
    ({ form, tenant }) => {
      Object.assign(form.signer, { certificateNo, certificateType })
      tenant.verifyCertificate()
    }
  const card = [call(phone), certify(known.certificateNo, CertificateKind.identityCard)]
  const told = async (...acts: Act[]) =>
    pick((await fill('new', acts)).contractSignerForm, ['birthday', 'province', 'paymentNo'])
  expect(await told(...card)).toEqual({ birthday: '1988-01-01', province: '北京市', paymentNo: known.paymentNo })
  const cut: Act = () =>
    void store.faults.add({ path: '/users/tenant_member/get_account_by_phone', times: 9, loseReply: true })
  expect(await told(...card, certify('E12345678', CertificateKind.passport), cut, call('13900000001'))).toEqual({})
})

it('knows of a customer what the identity number in the form tells, and nothing from one that was typed before', async () => {
  const { fill } = await startSigning()
  const type: Act = ({ form, tenant }) => {
    form.signer.certificateNo = '110101199003074477'
    tenant.verifyCertificate()
  }
  const birthdayOf = async (certificateNo?: string) => {
    const choose: Act = ({ tenant }) =>
      tenant.takeOver({ name: '林小满', phone: '13612345678', ...(certificateNo && { certificateNo }) })
    return (await fill('new', [type, choose])).contractSignerForm.birthday
  }
  expect([await birthdayOf(), await birthdayOf('110101198801014472')]).toEqual(['1990-03-07', undefined])
})

it('leaves what was typed for somebody else when a former customer is chosen, also a masked one', async () => {
  const { fill } = await startSigning()
  const type: Act = ({ form }) =>
    Object.assign(form.signer, {
      ...{ phone: '13612345678', certificateNo: '110101199003074477' },
      ...{ paymentNo: '6222', postalAddress: '文三路1号' },
    })
  const choose =
    (name: string, phone: string): Act =>
    ({ tenant }) =>
      tenant.takeMember({ name, phone, certificateNo: '' } as Member)
  const after = async (...acts: Act[]) => {
    const { phone, certificateNo, paymentNo, postalAddress } = (await fill('new', acts)).contractSignerForm
    return [phone, certificateNo, paymentNo, postalAddress]
  }
  const theirs = ['13612345678', '110101199003074477', '6222', '文三路1号']
  expect(await after(type, choose('林小满', '136****5678')), 'typed before they were chosen').toEqual(theirs)
  expect(await after(type, choose('周立夏', '137****4321'))).toEqual(['', '', undefined, undefined])
  expect(await after(type, choose('周立夏', '13787654321'))).toEqual(['13787654321', '', undefined, undefined])
  expect(await after(choose('林小满', ''), type, choose('周立夏', '')), 'no number told').toEqual([
    '',
    '',
    undefined,
    undefined,
  ])
})

it('knows by their number that a woman has reserved, whatever the reservation says', async () => {
  const { vacant, fill } = await startSigning()
  const number = { certificateType: CertificateKind.identityCard, certificateNo: '330106199005011229' }
  const holder = { name: '柳红红', phone: '13612345678', gender: Sex.male, ...number }
  const reservation = { id: 'b1', houseId: vacant.id, ...holder }
  const { contractSignerForm } = await fill('new', [], { reservation: reservation as SignedReservation })
  expect(contractSignerForm).toMatchObject({ gender: Sex.female, ...number })
})

it('keeps what was typed of whoever signs when they have reserved, by a masked or by another phone', async () => {
  const { fill, vacant } = await startSigning()
  const typed = { name: '林小满', phone: '13612345678', certificateNo: '110101199003074477', paymentNo: '6222' }
  const after = async (reserved: Partial<SignedReservation>) => {
    const reservation = { id: 'b1', name: typed.name, houseId: vacant.id, ...reserved } as SignedReservation
    const acts: Act[] = [({ form }) => Object.assign(form.signer, typed), draft => draft.takeReservation(reservation)]
    return (await fill('new', acts)).contractSignerForm
  }
  const masked = { phone: '136****5678', certificateNo: '110101********4477', certificateType: 1 } as const
  expect(await after(masked)).toMatchObject(typed)
  expect((await after({ phone: '13687654321' })).paymentNo).toBe(typed.paymentNo)
})

it('signs for whoever reserved last, also after a slip to an enterprise', async () => {
  const { fill, vacant } = await startSigning()
  const book = (id: string, name: string, phone: string, files: string[]) =>
    ({
      ...{ id, name, phone, houseId: vacant.id },
      picList: files.map(file => ({ id: file, url: file, bizType: 12, subBizType: 3 })),
    }) as unknown as SignedReservation
  const subsidised = { ...book('b1', '林小满', '13612345678', ['card1']), subsidyPrice: 30_000 }
  const [first, last] = [subsidised, book('b2', '周立夏', '13687654321', [])]
  const {
    contractSignerForm: signer,
    invoiceInfo,
    bookIdList,
  } = await fill('new', [
    draft => draft.takeReservation(first),
    ({ form }) => (form.invoiceInfo = { name: first.name }),
    ({ tenant }) => tenant.switchType(CustomerType.enterprise),
    draft => draft.takeReservation(last),
    ({ tenant }) => tenant.switchType(CustomerType.person),
  ])
  expect(signer).toMatchObject({ name: '周立夏', phone: '13687654321', fileIds: [] })
  expect([
    signer.subsidyPrice,
    (await fill('new', [draft => draft.takeReservation(first), draft => draft.takeReservation(last)]))
      .contractSignerForm.subsidyPrice,
  ]).toEqual([undefined, undefined])
  expect(invoiceInfo).toEqual({})
  expect(bookIdList).toEqual(['b2'])

  const another = await fill('new', [
    draft => draft.takeReservation(first),
    ({ form }) => Object.assign(form.signer, { name: '沈佳宜', phone: '13600001111' }),
    ({ tenant }) => tenant.switchType(CustomerType.enterprise),
    ({ tenant }) => tenant.switchType(CustomerType.person),
  ])
  expect(another.contractSignerForm.name, 'typed over the holder').toBe('沈佳宜')

  const back = await fill('new', [
    ({ tenant }) => tenant.switchType(CustomerType.enterprise),
    draft => draft.takeReservation(first),
    draft => draft.switchModel(ContractModel.framework),
    ({ tenant }) => tenant.switchType(CustomerType.person),
    draft => draft.switchModel(ContractModel.oneHouse),
    ({ tenant }) => tenant.switchType(CustomerType.person),
  ])
  expect(back.contractSignerForm.name, 'after a slip to a framework contract').toBe(first.name)
})

it('keeps the photos that staff have taken of a tenant, whoever is chosen and however often', async () => {
  const { fill, vacant } = await startSigning()
  const fileOf = (id: string, subBizType: number, bizType = 2) => ({ id, bizType, subBizType }) as FileRecord
  const photograph: Act = ({ form }) => (form.signer.photos = { front: [fileOf('own', 1)] })
  const customer = (name: string, phone: string) =>
    ({ id: name, name, phone, fileList: [fileOf(`${name}'s`, 2)] }) as Member
  const [first, second] = [customer('林小满', '13612345678'), customer('周立夏', '13687654321')]
  const choose =
    (member: Member): Act =>
    ({ tenant }) =>
      tenant.takeMember(member)
  const reserve =
    ({ name, phone }: Member): Act =>
    draft =>
      draft.takeReservation({ id: name, name, phone, houseId: vacant.id } as SignedReservation)
  const photosAfter = async (...acts: Act[]) => (await fill('new', [photograph, ...acts])).contractSignerForm.fileIds
  expect(await photosAfter(choose(first), choose(second), choose(second))).toEqual(['own', "周立夏's"])
  expect(await photosAfter(choose(first), reserve(first), reserve(second))).toEqual(['own'])
  expect(await photosAfter(reserve(first), reserve(first), reserve(second))).toEqual(['own'])
})

it('leaves the details and papers of a former customer with them when somebody else is typed over them', async () => {
  const { fill } = await startSigning()
  const former = {
    ...{ id: 'm1', name: '林小满', phone: '13612345678', certificateNo: '110101198801014472' },
    ...{
      emergencyName: '林建国',
      postalAddress: '文三路1号',
      nationality: '回族',
      payeePaymentNo: '6222021202007741265',
      customerLable: '优质客户',
    },
    fileList: [{ id: 'card', bizType: 2, subBizType: 1 }],
  } as Member
  const choose: Act = ({ tenant }) => tenant.takeMember(former)
  const name: Act = ({ form }) => void (form.signer.name = '周立夏')
  const phone: Act = ({ form, tenant }) => {
    form.signer.phone = '13687654321'
    tenant.lookUpPhone()
  }
  const certificate: Act = ({ form, tenant }) => {
    form.signer.certificateNo = '110101199003074477'
    tenant.verifyCertificate()
  }
  const detailsAfter = async (...acts: Act[]) => {
    const { contractSignerForm: signer } = await fill('new', [choose, ...acts])
    return pick(signer, [
      ...(['emergencyName', 'postalAddress', 'nationality', 'paymentNo', 'fileIds', 'birthday'] as const),
      'customerLableList',
    ])
  }
  const { emergencyName, postalAddress, nationality } = former
  const theirs = { emergencyName, postalAddress, nationality, fileIds: ['card'] }
  expect(await detailsAfter(name, phone)).toMatchObject(theirs)
  for (const acts of everyOrder([name, phone, certificate]))
    expect(filledOf(await detailsAfter(...acts))).toEqual({ birthday: '1990-03-07' })
  const scanSpouse: Act = ({ tenant }) =>
    tenant.takeCard({ name: '周立夏', code: '110101199003074477', addr: postalAddress } as never)
  for (const acts of everyOrder([scanSpouse, phone]))
    expect(await detailsAfter(...acts)).toMatchObject({ postalAddress, emergencyName: undefined })
})

it('sends nothing that was known of somebody with whoever was typed over them, wherever that came from', async () => {
  const { store, fill, contract, view } = await startSigning()
  const { name, phone, certificateNo, paymentNo, address } = known
  const person = { name, phone, certificateNo, certificateType: 1 as const }
  Object.assign(store.customers.get(contract.customerId)!, person)
  Object.assign(contract.signer, { paymentType: 1, paymentNo, domicileAddress: address })
  const member = { ...person, id: 'm1', payeePaymentNo: paymentNo, domicileAddress: address } as Member
  const reservation = { ...person, id: 'b1', domicileAddress: address } as SignedReservation
  const enter =
    (typed: object): Act =>
    ({ form }) =>
      void Object.assign(form.signer, typed)
  const again = { id: contract.id, contractResetStatus: 'contractResetStatus' } as const
  const correct = async (typed: Act) => {
    const draft = effectScope().run(() => useContractForm(formVariants.correction))!
    const stored = (await getTenantContractView({ id: contract.id })).data!
    await draft.begin(fromView(stored), stored)
    await typed(draft)
    return toSignerEdit(draft.form.signer, stored.contractSigner)
  }
  const signerOf = async (sent: Promise<ContractPayload>) => (await sent).contractSignerForm
  const sources: Record<string, (typed: Act) => Promise<{ domicileAddress?: unknown; paymentNo?: unknown }>> = {
    'the books': typed => signerOf(fill('new', [({ tenant }) => tenant.takeMember(member), typed])),
    'a reservation': typed => signerOf(fill('new', [typed], { query: {}, reservation })),
    'the contract before': typed => signerOf(fill('renewal', [typed])),
    'a refused contract': typed => signerOf(fill('renewal', [typed], { query: { ...again, renew: 'renew' } as never })),
    'the running contract': correct,
  }
  expect(view.contractSigner.id).toBeTruthy()
  for (const [source, send] of Object.entries(sources))
    for (const { typed, isSame } of changes) {
      const signer = await send(enter(typed))
      const what = `${source}, with another ${Object.keys(typed).join()}`
      expect(signer, what).toMatchObject({ name, phone, certificateNo, ...typed })
      expect(signer.domicileAddress ?? undefined, what).toBe(isSame ? address : undefined)
      if (source !== 'a reservation') expect(signer.paymentNo ?? undefined, what).toBe(isSame ? paymentNo : undefined)
    }
})

it('pays nothing back to one enterprise of an agent for another', async () => {
  const { fill } = await startSigning()
  const company = {
    name: '云帆科技',
    certificateNo: '91330106MA2H3KXQ0X',
    paymentType: 3,
    paymentNo: '6222021202007741265',
    legalPersonName: '韩雪',
  }
  const agent = { managerName: '李雷', managerPhone: '13612345678' }
  const choose: Act = ({ tenant }) => {
    tenant.switchType(CustomerType.enterprise)
    tenant.takeCompany({ ...company, fileList: [], manageInfo: { ...agent, fileList: [] } } as never)
  }
  const type =
    (field: 'name' | 'certificateNo', text: string): Act =>
    draft => {
      draft.form.signer[field] = text
    }
  const accountAfter = async (...acts: Act[]) => (await fill('new', [choose, ...acts])).contractSignerForm.paymentNo
  const [name, licence] = [type('name', '云帆网络'), type('certificateNo', '91330106MA2H9WPT4L')]
  expect(await accountAfter(name)).toBe(company.paymentNo)
  const scan: Act = ({ tenant }) =>
    tenant.takeLicence({ enterpriseName: '云帆网络', legalPerson: '韩梅梅', regNum: '91330106MA2H9WPT4L' } as never)
  const replace: Act = ({ form, tenant }) => {
    form.signer.managerPhone = '13687654321'
    tenant.lookUpPhone()
  }
  for (const acts of [[], [replace]])
    expect((await fill('new', [choose, name, licence, ...acts])).contractSignerForm.legalPersonName).toBeUndefined()
  const scanSister: Act = ({ tenant }) =>
    tenant.takeLicence({ enterpriseName: '云帆网络', legalPerson: '韩雪', regNum: '91330106MA2H9WPT4L' } as never)
  for (const acts of everyOrder([scanSister, replace]))
    expect((await fill('new', [choose, ...acts])).contractSignerForm.legalPersonName).toBe('韩雪')
  for (const acts of [[name, licence], [licence, name], [scan]]) expect(await accountAfter(...acts)).toBeUndefined()
})

it('renews with another tenant without the education of the one before', async () => {
  const { contract, fill } = await startSigning()
  contract.signer.talentEducationId = 'doctor'
  const educationAfter = async (...acts: Act[]) => (await fill('renewal', acts)).contractSignerForm.talentEducationId
  expect(await educationAfter()).toBe('doctor')
  const choose: Act = ({ tenant }) => tenant.takeMember({ name: '周立夏', phone: '13687654321' } as Member)
  expect(await educationAfter(choose)).toBeUndefined()
})

it('leaves an agent’s papers with them when another one signs for the enterprise', async () => {
  const { fill } = await startSigning()
  const choose: Act = ({ tenant }) => {
    tenant.switchType(CustomerType.enterprise)
    const agent = {
      managerName: '李雷',
      managerPhone: '13612345678',
      fileList: [{ id: 'card', bizType: 2, subBizType: 1 }],
    }
    tenant.takeCompany({
      name: '云帆科技',
      certificateNo: '91330106MA2H3KXQ0X',
      fileList: [],
      manageInfo: agent,
    } as never)
  }
  const type =
    (field: 'managerName' | 'managerPhone', text: string): Act =>
    draft => {
      draft.form.signer[field] = text
      principalColumns(draft)
        .find(({ prop }) => prop === field)!
        .blur?.(draft.form.signer)
    }
  const papersAfter = async (...acts: Act[]) => (await fill('new', [choose, ...acts])).contractSignerForm.fileIds
  const [name, phone] = [type('managerName', '韩梅梅'), type('managerPhone', '13687654321')]
  expect(await papersAfter(type('managerName', '李磊')), 'a name that was corrected').toEqual(['card'])
  for (const acts of everyOrder([name, phone])) expect(await papersAfter(...acts)).toEqual([])

  const scan: Act = ({ tenant }) => {
    tenant.switchType(CustomerType.enterprise)
    tenant.takeCard({ name: '韩梅梅', sex: 2, code: '110101198801014472', addr: '' } as never)
  }
  const { principalIdNo, principalGender } = (await fill('new', [scan, choose])).contractSignerForm
  expect([principalIdNo, principalGender], 'of an agent before').toEqual(['', 1])
})

it('warns once of every tenant whom the risk rules object to, also for the same reason', async () => {
  const { store, fill } = await startSigning()
  const reply = { code: '200', data: { gender: '女', sign: 0 } }
  store.faults.add({ path: '/app2b/contract_pub/risk_control_remind_intercept', times: 9, reply })
  const choose =
    (name: string): Act =>
    ({ tenant }) =>
      tenant.takeOver({ name, phone: '13612345678' })
  vi.mocked(notice).mockClear()
  await fill('new', [choose('林小满'), ({ tenant }) => tenant.screen(), choose('周立夏')])
  expect(notice).toHaveBeenCalledTimes(2)
})

it('is paid for as it was before a reservation that was chosen by mistake', async () => {
  const { fill, vacant } = await startSigning()
  const last = { id: 'b2', name: '周立夏', phone: '13687654321', houseId: vacant.id } as SignedReservation
  const mistaken: Act = draft =>
    draft.takeReservation({ ...last, id: 'b1', agreeDepositMonth: 2, agreePeriodMonth: 6, agreeDeposit: 99_900 })
  const reserve: Act = draft => draft.takeReservation(last)
  const { depositMonth, periodMonth, deposit } = await fill('new', [reserve])
  expect(await fill('new', [mistaken, reserve])).toMatchObject({ depositMonth, periodMonth, deposit })
})

it('lets whoever reserved sign for the enterprise that was chosen before or after, which stays the tenant', async () => {
  const { fill, vacant } = await startSigning()
  const company = { id: 'c1', name: '星河科技', certificateNo: '91330100MA2AAAAA1X', paymentNo: '6222021202007741265' }
  const reservation = { id: 'b1', name: '林小满', phone: '13612345678', houseId: vacant.id } as SignedReservation
  const toEnterprise: Act = ({ tenant }) => tenant.switchType(CustomerType.enterprise)
  const choose: Act = ({ tenant }) => tenant.takeCompany(company)
  const reserve: Act = draft => draft.takeReservation(reservation)
  const { id: _id, ...known } = company
  for (const acts of [
    [choose, reserve],
    [reserve, choose],
  ])
    expect((await fill('new', [toEnterprise, ...acts])).contractSignerForm).toMatchObject({
      ...known,
      ...{ managerName: reservation.name, managerPhone: reservation.phone },
    })
})

it('lays the periods out anew when what the rent was settled by is given up', async () => {
  const { fill, listed, vacant } = await startSigning()
  const framework = (await listFrameworkContracts()).data![0]!
  const staged: Act = ({ form, periods }) => {
    form.rentalPeriodMode = PeriodMode.staged
    return periods.refresh(false)
  }
  const { customizeInfoList, price } = await fill('new', [
    choices.term,
    ({ rent }) => rent.linkFramework(framework),
    pay(6),
    staged,
    ({ rent }) => rent.unlinkFramework(),
  ])
  expect(price).toBe(listed('new', 6))
  expect(customizeInfoList!.map(stage => stage.price)).toEqual(customizeInfoList!.map(() => price))

  const reservation = { id: 'b1', houseId: vacant.id, agreePrice: 150_000, agreePeriodMonth: 6 } as SignedReservation
  const kept = await fill('new', [draft => draft.leaveReservation()], { query: {}, reservation })
  expect([kept.price, kept.bookIdList]).toEqual([150_000, []])
  const underFramework = await fill('new', [
    ({ rent }) => rent.linkFramework(framework),
    draft => draft.takeReservation(reservation),
    draft => draft.leaveReservation(),
  ])
  expect(underFramework.price).toBe(150_000)
})

it.each([PeriodMode.staged, PeriodMode.scattered])(
  'lays a new contract out as its department does, whatever was filled in first: %i',
  async defaultMode => {
    const { store, fill } = await startSigning()
    const rentalPeriodDefaultConfig = { defaultMode, zeroRentPeriod: 3 }
    configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig } } })
    const laidOut = async (...acts: Act[]) => {
      const { customizeInfoList, zeroRentPeriod, scatteredInfoBefore, scatteredInfoAfter } = await fill('new', acts)
      return { customizeInfoList, zeroRentPeriod, scatteredInfoBefore, scatteredInfoAfter }
    }
    const signed =
      (signType: SigningKind): Act =>
      ({ form }) =>
        void (form.signType = signType)
    const usual = await laidOut(choices.term, pay(6))
    expect([usual.customizeInfoList!.length > 0, usual.zeroRentPeriod]).toEqual(
      defaultMode === PeriodMode.staged ? [true, 4] : [false, 3],
    )
    expect(await laidOut(pay(6), choices.term)).toEqual(usual)
    const other = signed(SigningKind.other)
    expect(await laidOut(choices.term, pay(6), other)).toEqual(await laidOut(other, choices.term, pay(6)))
    expect(await laidOut(choices.term, pay(6), other, signed(SigningKind.fresh))).toEqual(usual)
  },
)

it('tells of periods that follow another term, but not of the first ones', async () => {
  const { store, fill } = await startSigning()
  const rentalPeriodDefaultConfig = { defaultMode: PeriodMode.staged }
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig } } })
  const told: string[] = []
  const listen: Act = () => void told.push(toastText.value)
  toastText.value = ''
  await fill('new', [choices.term, listen, ({ term }) => term.pickQuick(24), listen])
  expect(told).toEqual(['', '自定义付款周期已同步更改'])
})

it('holds a term to the owner’s contract once its end is known, though the first reply was lost', async () => {
  const { store, fill } = await startSigning()
  const ends: string[] = []
  const outlast: Act = async ({ form, term }) => {
    const limit = (await getOwnerContractTimeLimit({ housePid: form.houses[0]!.housePid })).data!
    const last = formatDate(limit.lateEndDate)
    await term.pickBegin(getNowDay())
    await term.pickEnd(addDays(last, 400))
    ends.push(form.endTime > last ? 'beyond' : '')
    dispatchEvent(new Event('pointerdown'))
    await expect.poll(() => form.endTime).toBe(last)
  }
  store.faults.add({ path: '/app2b/owner_contract/get_owner_base_simple', times: 1, status: 502 })
  await fill('new', [choices.tenant, outlast])
  expect(ends).toEqual(['beyond'])
})

it('renews a contract also where the service refuses to tell what the tenant has wished for', async () => {
  const { store, fill, contract } = await startSigning()
  store.faults.add({ path: '/app2b/renter_contract/extend/view', reply: { code: '-1', msg: '无权限' } })
  const { form } = await fill('renewal', [choices.term])
  expect(form.houses.map(({ houseId }) => houseId)).toEqual(contract.roomIds)
})

it('tells of a blacklisted tenant, though the first reply was lost', async () => {
  const { store, fill } = await startSigning()
  const { phone } = store.customers.all().find(({ isBlacklisted }) => isBlacklisted)!
  const meet: Act = async ({ form, tenant, latest }) => {
    form.signer.phone = phone
    tenant.lookUpPhone()
    await latest.settled()
    expect(tenant.isBlacklisted).toBe(false)
    dispatchEvent(new Event('pointerdown'))
    await expect.poll(() => tenant.isBlacklisted).toBe(true)
  }
  store.faults.add({ path: '/users/tenant_member/check_black_member', times: 1, status: 502 })
  await fill('new', [choices.term, choices.tenant, meet, () => session.end()])
  await fill('new', [({ tenant }) => expect(tenant.isBlacklisted, 'after a lost session').toBe(true)])
})

it('grants what the framework contract does off the price for the chosen payment', async () => {
  const { fill, listed } = await startSigning()
  const framework = (await listFrameworkContracts()).data![0]!
  const link: Act = ({ rent }) => rent.linkFramework(framework)
  expect((await fill('new', [link, pay(6)])).price).toBe(Math.round(listed('new', 6) * 0.9))
})

it('pays as was chosen before a framework contract was linked, also where the session ended under it', async () => {
  const { fill } = await startSigning()
  const framework = (await listFrameworkContracts()).data![0]!
  await fill('new', [pay(6), ({ rent }) => rent.linkFramework(framework), () => session.end()])
  expect((await fill('new', [({ rent }) => rent.unlinkFramework()])).periodMonth).toBe(6)
})

it('charges a fee as the framework contract has fixed it, whatever was agreed before', async () => {
  const { fill } = await startSigning()
  const framework = (await listFrameworkContracts()).data![0]!
  const { id, name } = feeSubjects.find(subject => subject.name === '服务费')!
  const add: Act = ({ form, fees }) =>
    fees.edit([...form.otherExpenses, { ...ownFee, feeSubjectId: id, feeSubjectName: name }])
  const link: Act = ({ rent }) => rent.linkFramework(framework)
  const priceAfter = async (...acts: Act[]) =>
    (await fill('new', acts)).otherExpenses.filter(fee => fee.feeSubjectId === id).map(({ price }) => price)
  expect(await priceAfter(add, link)).toEqual([6000])
  expect(await priceAfter(add, link, ({ rent }) => rent.unlinkFramework())).toEqual([ownFee.price])
})

it.each([AMOUNT_OF_ITS_OWN, 2])(
  'keeps a deposit that was filled in when the framework contract is given up: %i months',
  async months => {
    const { fill } = await startSigning()
    const framework = (await listFrameworkContracts()).data![0]!
    const { depositMonth, deposit } = await fill('new', [
      ({ rent }) => rent.linkFramework(framework),
      ({ rent }) => rent.pickPayment({ depositMonth: months, periodMonth: 3 }),
      choices.deposit,
      ({ rent }) => rent.unlinkFramework(),
    ])
    expect([depositMonth, deposit]).toEqual([months, 555_500])
  },
)

it.each<[string, Act, Act]>([
  [
    'a payment at once',
    ({ rent }) => rent.pickPayment({ depositMonth: 2, periodMonth: PAID_AT_ONCE }),
    ({ rent }) => rent.pickPayment({ depositMonth: 1, periodMonth: 3 }),
  ],
  ['a term within a month', ({ form, term }) => term.pickEnd(form.beginTime), ({ term }) => term.pickQuick(12)],
])('keeps scattered periods and deposit through a slip to %s', async (_slip, slip, back) => {
  const { store, fill } = await startSigning()
  const rentalPeriodDefaultConfig = { defaultMode: PeriodMode.staged }
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig } } })
  const begin: Act = ({ term }) => term.pickBegin(getNowDay().slice(0, 8) + '10')
  const chooseDay: Act = ({ form, periods }) => {
    form.scatteredInfoBefore!.endTime = form.beginTime.slice(0, 8) + '20'
    return periods.refresh()
  }
  const scatter: Act = ({ form, periods }) => {
    Object.assign(form, { rentalPeriodMode: PeriodMode.scattered, zeroRentPeriod: Scattered.both })
    return periods.refresh()
  }
  const chosen = [begin, ({ term }) => term.pickQuick(12), back, choices.deposit, scatter, chooseDay] satisfies Act[]
  const whole = await fill('new', chosen)
  expect([whole.zeroRentPeriod, whole.deposit, whole.scatteredInfoBefore!.endTime.slice(8)]).toEqual([3, 555_500, '20'])
  expect(whole.customizeInfoList).toEqual([])
  expect(sorted(await fill('new', [...chosen, slip, back]))).toEqual(sorted(whole))
  const { zeroRentPeriod, customizeInfoList } = await fill('new', [...chosen, slip])
  expect([zeroRentPeriod, customizeInfoList]).toEqual([Scattered.none, []])
})

it('is as it was agreed after a slip to a framework contract or to the price rules', async () => {
  const { fill, vacant } = await startSigning()
  const framework = (await listFrameworkContracts()).data![0]!
  const detours: Act[][] = [
    [({ rent }) => rent.linkFramework(framework), ({ rent }) => rent.unlinkFramework()],
    [({ rent }) => rent.chooseDynamic(true), ({ rent }) => rent.chooseDynamic(false)],
  ]
  const agree: Act = ({ rent }) => {
    rent.type(234_500)
    rent.finishTyping()
  }
  const reservation = { id: 'b1', houseId: vacant.id, agreePrice: 150_000, agreeDeposit: 99_900 } as SignedReservation
  const choosePayday: Act = ({ form }) => void Object.assign(form, { payPattern: 2, payPatternValue: 8 })
  for (const detour of detours) {
    const typed = [choices.term, pay(6), choosePayday, agree, choices.deposit]
    expect(sorted(await fill('new', [...typed, ...detour]))).toEqual(sorted(await fill('new', typed)))
    const reserved = (...acts: Act[]) => fill('new', [choices.term, ...acts], { query: {}, reservation })
    expect(sorted(await reserved(...detour))).toEqual(sorted(await reserved()))
  }
})

it('keeps the rent that was agreed for a sublet where no price rule fits, also after a discount on it', async () => {
  const { fill } = await startSigning()
  const tryRules: Act[] = [({ rent }) => rent.pickDiscount('9'), ({ rent }) => rent.chooseDynamic(true)]
  // No rule sets the price of what is paid at once.
  expect((await fill('sublet', [pay(PAID_AT_ONCE), retype(() => 420_000), ...tryRules])).price).toBe(420_000)
})

it('grants a discount on the listed rent once a reservation is given up', async () => {
  const { fill, vacant, listed } = await startSigning()
  const reservation = { id: 'b1', houseId: vacant.id, agreePrice: 150_000 } as SignedReservation
  const retypeListed: Act = draft => retype(() => draft.rent.housePrice!)(draft)
  const acts: Act[] = [retype(price => price + 100), draft => draft.leaveReservation(), retypeListed, choices.discount]
  const { price, periodMonth } = await fill('new', acts, { query: {}, reservation })
  expect(price).toBe(Math.round(listed('new', periodMonth) * 0.95))
})

it('takes a contract that is made anew out of the price rules', async () => {
  const { fill, contract } = await startSigning()
  contract.price -= 10_000
  contract.details.isDynamicPricing = DynamicPricing.on
  const query = { id: contract.id, contractResetStatus: 'contractResetStatus' } as const
  const off: Act = ({ rent }) => rent.chooseDynamic(false)
  expect((await fill('renewal', [off], { query })).isDynamicPricing).toBe(DynamicPricing.off)
  // No rule sets the price of what is paid at once.
  const { isDynamicPricing, price } = await fill('renewal', [pay(PAID_AT_ONCE), pay(contract.periodMonth)], { query })
  expect([isDynamicPricing, price]).toEqual([DynamicPricing.off, contract.price])
  const signed = sorted(await fill('renewal', [], { query }))
  const slips: Act[][] = [
    [off, ({ rent }) => rent.chooseDynamic(true)],
    [pay(contract.periodMonth === 6 ? 3 : 6), pay(contract.periodMonth)],
  ]
  for (const slip of slips) expect(sorted(await fill('renewal', slip, { query }))).toEqual(signed)
})

it('lays a contract within one month out evenly when it is made anew, though its department has scattered periods alone', async () => {
  const { store, fill, contract } = await startSigning()
  const rentalPeriodDefaultConfig = { customModeList: [PeriodMode.scattered], zeroRentPeriod: Scattered.both }
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig } } })
  const query = { id: contract.id, contractResetStatus: 'contractResetStatus' } as const
  const shorten: Act = ({ form, term }) => term.pickEnd(form.beginTime)
  const lengthen: Act = ({ term }) => term.pickQuick(12)
  const layouts = [await fill('renewal', [shorten], { query }), await fill('renewal', [shorten, lengthen], { query })]
  expect(layouts.map(({ zeroRentPeriod }) => zeroRentPeriod)).toEqual([Scattered.none, Scattered.both])
})

it('lays a contract out as the department of its new house does, also at the same rent', async () => {
  const { store, fill, vacant } = await startSigning()
  const fields = {
    [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig: { defaultMode: PeriodMode.staged } },
  }
  configure(store, { departments: { d112: { fields } } })
  const house = (await listHousesByIds({ houseIdList: [vacant.id], current: 1, size: 1 })).data!.records[0]!
  const { customizeInfoList } = await fill('new', [
    choices.term,
    draft => draft.takeHouses([{ ...house, deptId: 'd112' }]),
  ])
  expect(customizeInfoList!.length).toBeGreaterThan(0)
})

it('tells of a rent and a deposit that were typed for other houses', async () => {
  const { store, fill } = await startSigning()
  const houseIdList = vacantRooms(store).map(({ id }) => id)
  const houses = (await listHousesByIds({ houseIdList, current: 1, size: 2 })).data!.records
  const take =
    (begin: number, end: number): Act =>
    draft =>
      draft.takeHouses(houses.slice(begin, end))
  const typed = [retype(price => price + 100), choices.deposit]
  const told: string[] = []
  const listen: Act = () => void told.push(toastText.value)
  await fill('new', [take(0, 1), ...typed, take(1, 2), listen])
  await fill('new', [turn(ContractModel.severalHouses), take(0, 1), ...typed, take(0, 2), listen])
  expect(told).toEqual(Array(2).fill('月租金、押金已随房源更新，请核对'))
})

it('takes the kinds that another department presets, but for what was chosen', async () => {
  const { store, fill } = await startSigning()
  const prescribe = (unEditable: number) => {
    const certificateType = { default: CertificateKind.passport, unEditable }
    const fields = { [moduleMarkOf(ContractModel.oneHouse)]: { customerInfo: { personal: { certificateType } } } }
    configure(store, { departments: { d112: { fields } } })
  }
  prescribe(0)
  const move: Act = draft => draft.takeDepartment('d112', '')
  const choose: Act = ({ form }) => void (form.signer.certificateType = CertificateKind.other)
  const kindAfter = async (...acts: Act[]) =>
    (await fill('new', [choices.term, choices.tenant, ...acts])).contractSignerForm.certificateType
  expect([await kindAfter(move), await kindAfter(choose, move)]).toEqual([
    CertificateKind.passport,
    CertificateKind.other,
  ])

  const numberColumn = (draft: ContractDraft) => tenantColumns(draft, {}).find(({ prop }) => prop === 'certificateNo')!
  const type: Act = draft => {
    draft.form.signer.certificateNo = '110101199003074477'
    numberColumn(draft).cb!(draft.form.signer)
  }
  const problems: string[] = []
  const check: Act = draft => void problems.push(problemOf(numberColumn(draft), draft.form.signer))
  expect(await kindAfter(type, move, check), 'a typed number').toBe(CertificateKind.identityCard)
  prescribe(1)
  await kindAfter(type, move, check, type, check)
  expect(problems).toEqual(['', '类型已变更，请重新填写号码', ''])
})

it('has a number verified anew once it is said to be an identity card’s', async () => {
  const { fill } = await startSigning()
  const { contractSignerForm } = await fill('roomChange', [
    draft => {
      const { signer } = draft.form
      Object.assign(signer, { certificateType: CertificateKind.passport, certificateNo: '110101199003074477' })
      Object.assign(signer, { gender: Sex.female, certificateType: CertificateKind.identityCard })
      tenantColumns(draft, {}).find(({ prop }) => prop === 'certificateType')!.cb!(signer)
    },
  ])
  expect(contractSignerForm.gender).toBe(Sex.male)
})

it('takes along nothing of what another department leaves out or has fixed', async () => {
  const { store, fill } = await startSigning()
  const hidden = { isShow: 0 }
  const fixed = { unEditable: 1 }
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
  const usual = await termsIn(choices.term, move)
  const agree: Act = ({ rent }) => {
    rent.type(654_300)
    rent.finishTyping()
  }
  const chosen = [choices.term, grant, choices.firstBill, choosePayday, agree, choices.deposit]
  expect(await termsIn(...chosen)).toMatchObject({ freeMonth: 1, isProduceRentDeposit: 0, price: 654_300 })
  expect(await termsIn(...chosen, move)).toEqual(usual)
})

it.each<Kind>(['renewal', 'sublet', 'roomChange'])(
  'takes no discount of a %s to a department without any',
  async kind => {
    const { store, fill } = await startSigning()
    const fields = { [moduleMarkOf(ContractModel.oneHouse)]: { discount: { isShow: 0 } } }
    configure(store, { departments: { d112: { fields } } })
    const move: Act = draft => draft.takeDepartment('d112', '')
    const { price } = await fill(kind, [move])
    expect(await fill(kind, [choices.discount, move])).toMatchObject({ price, discount: undefined })
  },
)

it('keeps the day on which the tenant is expected to leave, unless rent-free time moves the end', async () => {
  const { fill } = await startSigning()
  const leaving = addDays(getNowDay(), 90)
  const expectLeaving: Act = ({ form }) => void (form.predictEndTime = leaving)
  const leavingWith = async (position: FreePosition) => {
    const grant: Act = ({ term }) => term.pickRentFree({ year: 0, month: 1, day: 0 }, position)
    const { form, endTime } = await fill('new', [choices.term, expectLeaving, grant])
    return { endTime, expected: form.predictEndTime }
  }
  expect((await leavingWith(FreePosition.inside)).expected).toBe(leaving)
  const { endTime, expected } = await leavingWith(FreePosition.after)
  expect(expected).toBe(endTime)
})

it('ends a term as before once its rent-free time is taken back, also where the calendar had moved that end', async () => {
  const { store, fill } = await startSigning()
  const grant: Act = ({ form, term }) => {
    const endDate = parseDate(addDays(form.endTime, 33))!.getTime()
    store.faults.add({
      path: '/app2b/renter_contract/cal_between_date',
      times: 1,
      reply: { code: '200', msg: '', data: { endDate } },
    })
    return term.pickRentFree({ year: 0, month: 1, day: 0 }, FreePosition.after)
  }
  const takeBack: Act = ({ term }) => term.pickRentFree({ year: 0, month: 0, day: 0 })
  const endAfter = async (...acts: Act[]) => (await fill('new', [choices.term, ...acts])).endTime
  const end = await endAfter()
  expect([await endAfter(grant), await endAfter(grant, takeBack)]).toEqual([addDays(end, 33), end])
})

it.each<[string, Kind]>([
  ['department', 'new'],
  ['house', 'new'],
  ['house', 'roomChange'],
])('leaves a payment that another %s does not offer: %s', async (what, kind) => {
  const { store, fill, vacant } = await startSigning()
  const depositPeriodType = {
    depositPeriodTypeDiy: 1,
    depositPeriodTypeList_01: [{ deposit: 2, periodType: 4, default: 1 }],
  }
  const fields = { [moduleMarkOf(ContractModel.oneHouse)]: { depositPeriodType } }
  configure(store, { departments: { d112: { fields } } })
  const house = (await listHousesByIds({ houseIdList: [vacant.id], current: 1, size: 1 })).data!.records[0]!
  const move: Act = draft =>
    what === 'house' ? draft.takeHouses([{ ...house, deptId: 'd112' }]) : draft.takeDepartment('d112', '')
  const paidIn = async (...acts: Act[]) => {
    const { depositMonth, periodMonth, price, deposit, payPattern } = await fill(kind, [choices.term, ...acts])
    return { depositMonth, periodMonth, price, deposit, payPattern }
  }
  expect(await paidIn(pay(5), move)).toEqual(await paidIn(move))
  const offered = { depositMonth: 2, periodMonth: 4 }
  expect(await paidIn(({ rent }) => rent.pickPayment(offered), move)).toMatchObject(offered)
})

it('is paid on the day that was chosen again after a slip to another payment period', async () => {
  const { fill } = await startSigning()
  const choose: Act = ({ form }) => void Object.assign(form, { payPattern: 2, payPatternValue: 8 })
  const dayAfter = async (...acts: Act[]) => (await fill('new', [pay(3), choose, ...acts])).payPatternValue
  const move: Act = draft => draft.takeDepartment('d112', '')
  expect([await dayAfter(move, pay(6)), await dayAfter(move, pay(6), pay(1), pay(3))]).toEqual([5, 8])
  const correct: Act = ({ form }) => void (form.payPatternValue = 10)
  expect(await dayAfter(pay(6), correct, pay(3)), 'without a usual day').toBe(10)
})

it('offers the payment of the contract before again after a slip, also where the company has given it up', async () => {
  const { store, fill, contract } = await startSigning()
  const depositPeriodType = { depositPeriodTypeDiy: 1, depositPeriodTypeList_01: [{ deposit: 2, periodType: 4 }] }
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { depositPeriodType } } })
  const look: Act = ({ rent }) => expect(rent.payments).toContainEqual(pick(contract, ['depositMonth', 'periodMonth']))
  await fill('renewal', [pay(4), look])
})

it('signs by whom and as what another department has fixed, without the attachments that it hides', async () => {
  const { store, fill } = await startSigning()
  const fixed = { unEditable: 1 }
  await loadEmployee()
  const settings = { signEmpId: fixed, signType: fixed, fileIds: { isShow: 0 } }
  const fields = { [moduleMarkOf(ContractModel.oneHouse)]: settings }
  configure(store, { departments: { d112: { fields } } })
  const choose: Act = ({ form }) =>
    void Object.assign(form, { signEmpId: 'e2', signType: SigningKind.other, files: [{ id: 'f1' }] })
  const signedIn = async (...acts: Act[]) =>
    pick(await fill('new', [choices.term, ...acts]), ['signEmpId', 'signType', 'fileIds'])
  const move: Act = draft => draft.takeDepartment('d112', '')
  expect(await signedIn(choose)).toEqual({ signEmpId: 'e2', signType: SigningKind.other, fileIds: ['f1'] })
  expect(await signedIn(choose, move)).toEqual(await signedIn())
})

it('sends the shares of fees only while the fees are shared by them', async () => {
  const { fill } = await startSigning()
  const bear =
    (feeBearer: FeeBearer): Act =>
    ({ form }) => {
      form.feeBearer = feeBearer
      form.contractFeeBearerDetail.feeSubjectBearerDetailList ??= [{ feeSubjectId: parking.id, tenantFeePercent: 3000 }]
    }
  const sharesAfter = async (...acts: Act[]) =>
    (await fill('new', [choices.term, ...acts])).contractFeeBearerDetail.feeSubjectBearerDetailList?.length
  const [shared, whole] = [bear(FeeBearer.custom), bear(FeeBearer.tenant)]
  expect([
    await sharesAfter(shared),
    await sharesAfter(shared, whole),
    await sharesAfter(shared, whole, shared),
  ]).toEqual([1, 0, 1])
})

it('asks for the dynamic price of the department that the contract moves to, and of its kind of signing', async () => {
  const { store, fill } = await startSigning()
  const wantDynamic: Act = ({ rent }) => rent.chooseDynamic(true)
  const staysOn: Act = ({ form }) => void (form.signType = SigningKind.renewal)
  const move: Act = draft => {
    store.faults.add({
      path: '/app2b/renter_contract/get_dynamic_price',
      times: 1,
      reply: { code: '200', msg: '', data: 123_400 },
    })
    return draft.takeDepartment('d112', '')
  }
  for (const kind of ['new', 'renewal'] as const)
    expect(await fill(kind, [choices.term, wantDynamic, move])).toMatchObject({ deptId: 'd112', price: 123_400 })
  const forYear = [choices.term, ({ term }: ContractDraft) => term.pickQuick(12), wantDynamic]
  expect((await fill('new', [...forYear, staysOn])).price).toBeLessThan((await fill('new', forYear)).price!)
})

it("keeps what the books leave out of a contract's tenant, and nothing of an entry that was chosen by mistake", async () => {
  const { view } = await startSigning()
  const draft = effectScope().run(() => useContractForm(formVariants.correction))!
  await draft.begin(fromView(view), view)
  const { certificateNo, phone } = draft.form.signer
  draft.tenant.takeOver({ name: '沈佳宜', certificateNo: '330106199001011234' })
  expect(draft.form.signer).toMatchObject({ name: '沈佳宜', certificateNo: '330106199001011234', phone })
  draft.tenant.takeOver({ name: '沈嘉怡', certificateNo: '' })
  expect(draft.form.signer).toMatchObject({ name: '沈嘉怡', certificateNo, phone })
})

it.each<Kind>(['renewal', 'sublet'])(
  'asks in a %s for no less than the house may be let for, also where it has no prices by period',
  async kind => {
    const { store, fill, home } = await startSigning()
    configure(store, { decisions: { [priceFloor.mark]: on(PriceFloor.basePrice) } })
    home.terms = { ...home.terms, rentSchemeList: [] }
    const isDecided = ({ rent }: ContractDraft) => expect.poll(() => rent.floor).toBeTruthy()
    expect((await fill(kind, [isDecided, retype(() => 100)])).price).toBe(home.basePrice)
  },
)

it('has a template that was chosen again after a slip to a department without it', async () => {
  const { store, fill } = await startSigning()
  const offering = (...ids: string[]) => ({
    contractMedium: { contractMedium_02: { templateList: ids.map(id => ({ id, name: id })) } },
  })
  const mark = moduleMarkOf(ContractModel.oneHouse)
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
  const signedWith = async (...acts: Act[]) =>
    pick(await fill('new', [choices.term, back!, choose, ...acts]), ['contractMedium', 'templateId'])
  expect(await signedWith(away!)).toEqual({ contractMedium: 2, templateId: 'other' })
  expect(await signedWith(away!, back!)).toEqual({ contractMedium: 2, templateId: 'second' })
})

it('tells of a reservation and of a signer that go with another house or department', async () => {
  const { store, fill, vacant } = await startSigning()
  await loadEmployee()
  const fields = { [moduleMarkOf(ContractModel.oneHouse)]: { signEmpId: { unEditable: 1 } } }
  configure(store, { departments: { d112: { fields } } })
  const houseIdList = vacantRooms(store).map(({ id }) => id)
  const houses = (await listHousesByIds({ houseIdList, current: 1, size: 2 })).data!.records
  const other = houses.find(({ houseId }) => houseId !== vacant.id)!
  const told: string[] = []
  const listen: Act = () => void told.push(toastText.value)
  const reservation = { id: 'b1', houseId: vacant.id, name: '林小满', phone: '13612345678' } as SignedReservation
  await fill('new', [draft => draft.takeHouses([other]), listen], { query: {}, reservation })
  const choose: Act = ({ form }) => void Object.assign(form, { signEmpId: 'e2', signEmpName: '' })
  await fill('new', [choose, draft => draft.takeDepartment('d112', ''), listen])
  expect(told).toEqual(['关联预定已随房源更新，请核对', '签约人已随门店更新，请核对'])
})

it('keeps stages that were set while another department lays contracts out alike, or a reservation changes no terms', async () => {
  const { store, fill, vacant } = await startSigning()
  const fields = {
    [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig: { defaultMode: PeriodMode.staged } },
  }
  configure(store, { fields })
  const set: Act = ({ form }) => void (form.customizeInfoList[0]!.periodMonth = 2)
  const reservation = { id: 'b1', houseId: vacant.id, name: '林小满', phone: '13612345678' } as SignedReservation
  const slips: Act[] = [draft => draft.takeDepartment('d112', ''), draft => draft.takeReservation(reservation)]
  for (const slip of slips)
    expect((await fill('new', [choices.term, set, slip])).customizeInfoList![0]!.periodMonth).toBe(2)
})

it('offers nobody else’s house a reservation, however late it is told', async () => {
  const { store, fill, vacant } = await startSigning()
  const houseIdList = vacantRooms(store).map(({ id }) => id)
  const houses = (await listHousesByIds({ houseIdList, current: 1, size: 2 })).data!.records
  const other = houses.find(({ houseId }) => houseId !== vacant.id)!
  let tell = (_found: null) => {}
  vi.mocked(pickReservation).mockReturnValueOnce(new Promise(resolve => (tell = resolve)))
  const reservation = { id: 'b1', houseId: other.houseId, name: '林小满', phone: '13612345678' } as SignedReservation
  const { bookIdList } = await fill('new', [
    draft => draft.takeHouses([other]),
    draft => draft.takeReservation(reservation),
    () => tell(null),
  ])
  expect(bookIdList).toEqual(['b1'])
})

it('tells at once that a reserved room has been locked since', async () => {
  const { store, fill, vacant } = await startSigning()
  store.houses.rooms.get(vacant.id)!.lock = { reasonId: '', comment: '', empId: '' }
  const reservation = { id: 'b1', houseId: vacant.id, name: '林小满', phone: '13612345678' } as SignedReservation
  const told: string[] = []
  toastText.value = ''
  await fill('new', [choices.term, () => void told.push(toastText.value)], { query: {}, reservation })
  expect(told).toEqual(['房源处于锁房状态，不可添加合同'])
})
