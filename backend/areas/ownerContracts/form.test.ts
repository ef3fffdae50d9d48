import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { loadEmployee } from '@/areas/accounts/flows/employee'
import type { OwnerSigner } from '@/areas/ownerContracts/api/record'
import { useOwner } from '@/areas/ownerContracts/flows/form/useOwner'
import { loadOwnerContract } from '@/areas/ownerContracts/flows/record'
import { useOwnerForm, type OwnerContractDraft } from '@/areas/ownerContracts/flows/form/useOwnerForm'
import { FreePosition, PAID_AT_ONCE, PayPattern, Scattered } from '@/areas/billPlan/codes'
import { newStage } from '@/areas/billPlan/rules/stages'
import type { HouseEntry } from '@/areas/houses/api/houses'
import type { RoomPlace } from '@/areas/houses/api/records'
import { HouseType } from '@/areas/houses/codes'
import { HouseScope, OwnerMode } from '@/areas/ownerContracts/codes'
import { OWNER_MODULE, usualOwnerFields } from '@/areas/ownerContracts/rules/fields'
import { customerAsOwner, ownerOnRecord, toOwnerEdit } from '@/areas/ownerContracts/rules/owner'
import { isCompany } from '@/areas/ownerContracts/rules/record'
import { ownerVariants } from '@/areas/ownerContracts/rules/variant'
import type { OwnerFormInput, OwnerFormQuery } from '@/areas/ownerContracts/screens'
import { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import { ResetType, SigningKind } from '@/areas/tenantContracts/codes'
import { modeOf } from '@/areas/tenantContracts/rules/entry'
import { isRestored, useKeptDraft } from '@/components/form/useDraft'
import { pick } from '@/core/copy'
import { toastText } from '@/core/feedback'
import { session } from '@/core/session'
import { configure, on } from '../../core/companySettings'
import { everyOrder, startForms } from '../../testForms'
import { changes, known, sayOther } from '../../testPeople'
import { feeSubjects } from '../billPlan/generator'
import { isHome } from '../houses/rooms'
import { ownerOf } from './owner'

const open = vi.hoisted(() => vi.fn())
vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open }))
vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))

type Act = (draft: OwnerContractDraft) => unknown

/** The form of an owner's contract as staff fill it in, against a back end of the test's own. */
async function startSigning() {
  const { store, settled } = await startForms()
  async function fill(query: OwnerFormQuery, acts: readonly Act[], input?: OwnerFormInput) {
    if (!session.employee.value) await loadEmployee()
    const scope = effectScope()
    const begun = session.number()
    const keepsDocument = query.resetType === ResetType.keepDocument
    const draft = scope.run(() => useOwnerForm({ ...ownerVariants[modeOf(query)], keepsDocument }, query.id))!
    const restore = scope.run(() => useKeptDraft(`owner/${query.id ?? ''}`, draft.form))!
    expect(await draft.begin(input)).toBe(true)
    restore()
    if (isRestored(draft.form)) await draft.keepAsLeft()
    for (const act of acts) {
      await draft.settled()
      await settled()
      await act(draft)
    }
    // Nobody waits for anything once the session has ended.
    if (session.number() === begun) {
      await draft.settled()
      await settled()
    }
    sayOther(draft.form.owner)
    const sent = draft.payload()
    scope.stop()
    return JSON.parse(JSON.stringify(sent)) as typeof sent
  }
  return { store, fill }
}

const { id: feeSubjectId, name: feeSubjectName } = feeSubjects.at(-1)!
const fee = { feeSubjectId, feeSubjectName, type: 1, price: 12_345, periodMonth: 1, feeDirection: 2 } as const
const switchTo =
  (mode: OwnerMode): Act =>
  draft =>
    draft.rent.switchMode(mode)

/** What staff choose. None of it depends on another. */
const choices = {
  async term({ rent }) {
    await rent.pickBegin('2027-01-01')
    await rent.pickYears(2)
  },
  rent({ form, rent }) {
    form.price = 400_000
    return rent.keepUp()
  },
  payment: ({ rent }) => rent.pickPayment({ depositMonth: 2, periodMonth: 6 }),
  payday: ({ form }) => void Object.assign(form, { payPattern: 2, payPatternValue: 8 }),
  fee: ({ form, fees }) => fees.edit([...form.otherExpenses, fee]),
  bills: ({ form }) => void (form.isProduceRentDeposit = 0),
} satisfies Record<string, Act>
const all = Object.values<Act>(choices)

it.each(['new', 'renewal'])('sends the same %s contract, whatever was chosen first', async kind => {
  const { store, fill } = await startSigning()
  const former = store.ownerContracts.all().find(({ mode }) => mode === OwnerMode.fixedRent)!
  const query: OwnerFormQuery = kind === 'new' ? {} : { id: former.id }
  const whole = await fill(query, all)
  expect(whole).toMatchObject({ price: 400_000, deposit: 800_000, periodMonth: 6, payPatternValue: 8 })
  expect(whole.otherExpenses.at(-1)).toMatchObject(fee)
  const slip = [switchTo(OwnerMode.sharedRent), switchTo(OwnerMode.fixedRent)]
  for (const acts of [...everyOrder(all), [...all, ...slip], [...all.slice(0, 3), ...slip, ...all.slice(3)]])
    expect(await fill(query, acts), acts.map(String).join()).toEqual(whole)
  await fill(query, [...all.slice(0, 3), () => session.end()])
  expect(await fill(query, all.slice(3)), 'a lost session').toEqual(whole)
})

const type =
  (price: number): Act =>
  ({ form, rent }) => {
    form.price = price
    return rent.keepUp()
  }
const agree: Act = ({ form, rent }) => {
  const [begin, middle, end] = [form.beginTime, '2027-12-31', form.endTime]
  const stage = { year: 1, month: 0, day: 0, periodMonth: form.periodMonth }
  form.stagedList = [
    { ...stage, beginTime: begin, endTime: middle, price: 400_000 },
    { ...stage, beginTime: '2028-01-01', endTime: end, price: 450_000 },
  ]
  form.isStaged = true
  rent.adopt()
}

it.each<[string, Act]>([
  ['rent', ({ form }) => void (form.price = 500_000)],
  ['term', ({ rent }) => void rent.pickYears(3)],
])('pays in stages for the %s that was changed last, also where the session ended on that', async (what, change) => {
  const { fill } = await startSigning()
  const endHere: Act = draft => {
    void change(draft)
    session.end()
  }
  await fill({}, [choices.term, type(400_000), agree, endHere])
  const { price, endTime, stagedList } = await fill({}, [])
  expect(stagedList.at(-1)!.endTime).toBe(endTime)
  expect([price, ...stagedList.map(stage => stage.price)]).toEqual(
    what === 'rent' ? [500_000, 500_000, 450_000] : [400_000, 400_000, 400_000, 400_000],
  )
})

it('tells of the agreed rents that go with another payment, also where a second choice follows at once', async () => {
  const { fill } = await startSigning()
  const chooseTwice: Act = ({ rent }) => {
    void rent.pickPayment({ depositMonth: 1, periodMonth: 6 })
    return rent.pickPayment({ depositMonth: 1, periodMonth: 1 })
  }
  await fill({}, [choices.term, type(400_000), agree, chooseTwice])
  expect(toastText.value).toContain('原约定的')
})

it('waives the days of agreed stages as the company counts them, also where it had to be asked twice', async () => {
  const { store, fill } = await startSigning()
  configure(store, { decisions: { OWNER_CONTRACT_TERM_DAYS: on() } })
  const grant: Act = ({ form }) =>
    void Object.assign(form.stagedList[0]!, {
      freeDays: 15,
      periodBeginTime: '2027-01-01',
      periodEndTime: '2027-01-15',
    })
  const typeInVain: Act = draft => {
    store.faults.add({ path: '/bizconfig/decision/get_biz_decision', times: 1, cut: true })
    return expect(type(600_000)(draft)).rejects.toThrow()
  }
  const { stagedList } = await fill({}, [choices.term, type(400_000), agree, grant, typeInVain])
  expect(stagedList.map(stage => stage.exemptMoney)).toEqual([300_000, 0])
})

it('says that agreed rents are gone where another way of paying has no stages', async () => {
  const { fill } = await startSigning()
  const payOnce: Act = ({ rent }) => rent.pickPayment({ depositMonth: 1, periodMonth: PAID_AT_ONCE })
  await fill({}, [choices.term, type(400_000), agree, payOnce])
  expect(toastText.value).toContain('各阶段租金已取消')
})

it('has no scattered periods where the payment or the term leaves no room for them', async () => {
  const { fill } = await startSigning()
  const scatter: Act = ({ form, rent }) => {
    form.zeroRentPeriod = Scattered.both
    return rent.keepUp()
  }
  const chosen = [choices.term, type(400_000), choices.payment, scatter]
  const { zeroRentPeriod, scatteredInfoBefore } = await fill({}, chosen)
  expect([zeroRentPeriod, scatteredInfoBefore?.endTime]).toEqual([Scattered.both, '2027-01-31'])
  const changes: Act[] = [
    ({ rent }) => rent.pickPayment({ depositMonth: 1, periodMonth: PAID_AT_ONCE }),
    ({ rent }) => rent.pickEnd('2027-01-20'),
  ]
  for (const change of changes) expect((await fill({}, [...chosen, change])).zeroRentPeriod).toBe(Scattered.none)
})

it('bills a scattered period up to the day that was chosen for it also at another rent', async () => {
  const { fill } = await startSigning()
  const scatter: Act = ({ rent }) => {
    const scatteredInfoBefore = { beginTime: '2027-01-01', endTime: '2027-01-20', amount: 200_000, isMerge: 1 }
    open.mockResolvedValueOnce({ zeroRentPeriod: Scattered.before, scatteredInfoBefore })
    return rent.editScattered()
  }
  const { scatteredInfoBefore } = await fill({}, [choices.term, type(310_000), scatter, type(620_000)])
  expect(scatteredInfoBefore).toMatchObject({ endTime: '2027-01-20', amount: 400_000, isMerge: 1 })
})

it('ends on the day that was picked once a rent-free time after the term is taken back', async () => {
  const { fill } = await startSigning()
  const grant =
    (freeMonth: number): Act =>
    ({ rent }) =>
      rent.pickFreeTime({ freeMonth, freeDays: 0 }, FreePosition.after)
  const end: Act = ({ rent }) => rent.pickEnd('2029-01-29')
  expect((await fill({}, [choices.term, end, grant(1)])).endTime).toBe('2029-02-28')
  expect((await fill({}, [choices.term, end, grant(1), grant(0)])).endTime).toBe('2029-01-29')
})

it('has no rent-free time beside a shared income, nor its days, and has them back after a slip', async () => {
  const { fill } = await startSigning()
  const grant: Act = ({ rent }) => rent.pickFreeTime({ freeMonth: 1, freeDays: 0 }, FreePosition.after)
  const slip = [switchTo(OwnerMode.sharedRent), switchTo(OwnerMode.fixedRent)]
  const termAfter = async (...acts: Act[]) =>
    pick(await fill({}, [choices.term, grant, ...acts]), ['endTime', 'freeMonth'])
  expect(await termAfter(slip[0]!)).toEqual({ endTime: '2028-12-31', freeMonth: 0 })
  expect(await termAfter(...slip)).toEqual({ endTime: '2029-01-31', freeMonth: 1 })
})

it('renews with the deposit that is held, and with what the company has set for another kind of rent', async () => {
  const { store, fill } = await startSigning()
  const contractMode1 = { isProduceRentDeposit: { isShow: 1, default: 0 } }
  const contractMode2 = { isWholeAllocation: 1, wholeAllocationPercent: 80 }
  configure(store, { fields: { [OWNER_MODULE]: { contractMode: { contractMode1, contractMode2 } } } })
  const [fixed, shared] = [OwnerMode.fixedRent, OwnerMode.sharedRent].map(kind =>
    store.ownerContracts.all().find(({ mode }) => mode === kind)!,
  )
  const { deposit, wholeAllocationPercent } = await fill({ id: fixed!.id }, [switchTo(OwnerMode.sharedRent)])
  expect([deposit, wholeAllocationPercent]).toEqual([fixed!.deposit, 8000])
  const { isProduceRentDeposit } = await fill({ id: shared!.id }, [switchTo(OwnerMode.fixedRent)])
  expect(isProduceRentDeposit).toBe(0)
})

it('has the stages that the company prescribes again once nothing is scattered', async () => {
  const { store, fill } = await startSigning()
  const contractMode1 = { customizePaymentPeriod: { default: 2, unEditable: 1 } }
  configure(store, { fields: { [OWNER_MODULE]: { contractMode: { contractMode1 } } } })
  const scatter =
    (zeroRentPeriod: Scattered): Act =>
    ({ rent }) => {
      open.mockResolvedValueOnce({ zeroRentPeriod, scatteredInfoBefore: { endTime: '2027-01-31', amount: 1 } })
      return rent.editScattered()
    }
  const stagesAfter = async (...acts: Act[]) =>
    (await fill({}, [choices.term, choices.rent, ...acts])).stagedList.length
  expect(await stagesAfter(scatter(Scattered.before))).toBe(0)
  expect(await stagesAfter(scatter(Scattered.before), scatter(Scattered.none))).toBe(2)
})

it('has the rent-free time of its stages, also where that usually lies outside the term', async () => {
  const { store, fill } = await startSigning()
  const contractMode1 = { freePeriodPosition: { default: FreePosition.after } }
  configure(store, { fields: { [OWNER_MODULE]: { contractMode: { contractMode1 } } } })
  open.mockImplementationOnce(async (_route, _query, { terms }) => [
    newStage(terms.beginTime, terms.endTime, terms, terms, { freeMonth: 1, freeDays: 0 }),
  ])
  const staged = await fill({}, [choices.term, choices.rent, ({ rent }) => rent.editStages()])
  expect(staged).toMatchObject({ freeMonth: 1, freePeriodPosition: FreePosition.inside, endTime: '2028-12-31' })
})

it('charges a fee beside a shared income for as long as the contract lasts', async () => {
  const { fill } = await startSigning()
  const share: Act = ({ form, fees }) => {
    const { beginTime, endTime } = form
    fees.edit([{ ...fee, beginTime, endTime }])
  }
  const longer: Act = ({ rent }) => rent.pickYears(3)
  const { otherExpenses, deposit } = await fill({}, [
    ...[choices.term, choices.rent, switchTo(OwnerMode.sharedRent)],
    ...[share, longer],
  ])
  expect([otherExpenses, deposit]).toMatchObject([[{ beginTime: '2027-01-01', endTime: '2029-12-31' }], 0])
})

it('keeps the kind of a certificate over a slip to shared income and a lost session, and the owner as their payee', async () => {
  const { fill } = await startSigning()
  const { passport, identityCard } = CertificateKind
  const name: Act = ({ form }) =>
    void Object.assign(form.owner, {
      ...{ name: '李明', phone: '13700001234', certificateType: passport, certificateNo: 'E12345678' },
    })
  const correct: Act = ({ form }) => void Object.assign(form.owner, { name: '黎明', certificateNo: 'E12345679' })
  const { contractSignerForm: shared } = await fill({}, [
    ...[name, switchTo(OwnerMode.sharedRent), () => session.end()],
  ])
  expect(shared.certificateType).toBe(identityCard)
  const { contractSignerForm: owner } = await fill({}, [switchTo(OwnerMode.fixedRent), correct])
  expect(owner).toMatchObject({
    ...{ certificateType: passport, payeeName: '黎明', payeePhone: '13700001234' },
    ...{ payeeIdType: passport, payeeIdNo: 'E12345679' },
  })
  const { contractSignerForm: apart } = await fill({}, [
    name,
    ({ form }) => void (form.owner.payeeName = '王芳'),
    correct,
  ])
  expect(apart).toMatchObject({ payeeName: '王芳', payeeIdNo: '' })
})

it('keeps who bears what an online split costs, also beside a department that proposes the same', async () => {
  const { store, fill } = await startSigning()
  const contractMode2 = { airAllocationHandlingFeeBearType: 3 }
  configure(store, { departments: { d112: { fields: { [OWNER_MODULE]: { contractMode: { contractMode2 } } } } } })
  const move =
    (deptId: string): Act =>
    ({ form }) =>
      void (form.deptId = deptId)
  const choose: Act = ({ form }) => void (form.splitFeeBearer = 3)
  const bearerAfter = async (...acts: Act[]) =>
    (await fill({}, [switchTo(OwnerMode.sharedRent), ...acts])).airAllocationHandlingFeeBearType
  expect(await bearerAfter(move('d112'))).toBe(3)
  expect(await bearerAfter(move('d112'), move(''))).toBe(1)
  expect(await bearerAfter(choose, move('d112'), move(''))).toBe(3)
})

it('shares the income as the department has set it, whoever was chosen to bear the fees', async () => {
  const { store, fill } = await startSigning()
  const sharing = (wholeAllocationPercent: number) => ({
    fields: { [OWNER_MODULE]: { contractMode: { contractMode2: { isWholeAllocation: 1, wholeAllocationPercent } } } },
  })
  configure(store, { ...sharing(60), departments: { d112: sharing(70) } })
  const sent = await fill({}, [
    switchTo(OwnerMode.sharedRent),
    ({ form }) => void (form.handlingFeeBearType = 3),
    ({ form }) => void (form.deptId = 'd112'),
  ])
  expect(sent).toMatchObject({ handlingFeeBearType: 3, wholeAllocationPercent: 7000 })
})

it('renews a contract over a part of a building by its rooms alone, and asks for its name', async () => {
  const { store, fill } = await startSigning()
  const { id: buildingInfoId, projectId } = store.houses.buildings.all()[0]!
  const room = { id: 'r', doorplate: '301' }
  const former = store.ownerContracts.all().find(({ mode }) => mode === OwnerMode.fixedRent)!
  Object.assign(former.details, {
    houseScopeType: HouseScope.project,
    buildingFloorRoomList: [
      { buildingInfoId, address: '', isAll: 0, floorList: [{ floor: 3, isAll: 0, roomList: [room] }] },
    ],
  })
  const { buildingFloorRoomList: rooms, ...sent } = await fill({ id: former.id }, [])
  expect(sent).toMatchObject({ houseId: '', housePid: '', fullAddress: '' })
  expect(rooms[0]!.address).toContain(store.houses.projects.get(projectId)!.name)
})

it('keeps what was typed of a house’s certificate with that house, and asks again for what got lost', async () => {
  const { store, fill } = await startSigning()
  const [first, second] = store.houses.rooms
    .all()
    .filter(isHome)
    .map(({ id, home }) => ({ houseId: id, housePid: home.id, fullAddress: home.id }))
  const take =
    (house: HouseEntry): Act =>
    draft =>
      draft.scope.takeHouse(house)
  const rename: Act = ({ form }) =>
    void (form.property = { ...form.property!, info: { ...form.property!.info, propertyNo: '浙1' } })
  const numberAfter = async (...acts: Act[]) => (await fill({}, acts)).housePropertyInfo?.propertyNo

  expect(await numberAfter(take(first!), rename, take(second!))).not.toBe('浙1')
  expect(await numberAfter(take(first!), rename, take(second!), take(first!), () => session.end())).toBe('浙1')
  expect(await numberAfter()).toBe('浙1')
  store.faults.add({ path: '/app2b/house_pub/get_house_property_info', times: 1, reply: { code: '500' } })
  expect(await numberAfter(take(second!), () => dispatchEvent(new Event('pointerdown')))).toBeDefined()
})

it('keeps rent, deposit and department when a typed address is corrected or the house chosen again', async () => {
  const { store, fill } = await startSigning()
  const type =
    (address: string): Act =>
    draft =>
      draft.scope.takeAddress(address)
  const move: Act = ({ form }) => void (form.deptId = 'd112')
  const acts = [type('文三路1号'), choices.term, choices.rent, move, type('文三路10号')]
  const { fullAddress, price, deposit, deptId } = await fill({}, acts)
  expect([fullAddress, price, deposit, deptId]).toEqual(['文三路10号', 400_000, 400_000, 'd112'])
  const { id: houseId, home } = store.houses.rooms.all().find(isHome)!
  const take: Act = ({ scope }) =>
    scope.takeHouse({ houseId, housePid: home.id, fullAddress: home.id, deptId: home.deptId })
  expect(await fill({}, [take, move, take])).toMatchObject({ houseId, deptId: 'd112' })
})

it('drops a payment that another department doesn’t offer with the deposit that was filled in for it, and says so', async () => {
  const { fill } = await startSigning()
  const fillIn: Act = ({ form }) => void (form.deposit = 900_000)
  const move: Act = ({ form }) => void (form.deptId = 'd112')
  const { depositMonth, deposit } = await fill({}, [choices.term, choices.rent, choices.payment, fillIn, move])
  expect([depositMonth, deposit, toastText.value]).toEqual([1, 400_000, '付款方式已随门店更新，请核对'])
})

it('offers the payment of the contract before again after a slip, also where the company has given it up', async () => {
  const { store, fill } = await startSigning()
  const former = store.ownerContracts.all().find(({ mode }) => mode === OwnerMode.fixedRent)!
  const depositPeriodType = { depositPeriodTypeDiy: 1, depositPeriodTypeList_01: [{ deposit: 2, periodType: 4 }] }
  configure(store, { fields: { [OWNER_MODULE]: { contractMode: { contractMode1: { depositPeriodType } } } } })
  const look: Act = ({ payments }) =>
    expect(payments()).toEqual([{ depositMonth: 2, periodMonth: 4 }, pick(former, ['depositMonth', 'periodMonth'])])
  await fill({ id: former.id }, [choices.payment, look])
})

it.each([
  [0, { depositMonth: 1, periodMonth: 3 }],
  [1, { depositMonth: 2, periodMonth: 6 }],
  [undefined, { depositMonth: 2, periodMonth: 6 }],
])('proposes a payment that a department has set unless it isn’t the usual one: %s', async (usual, expected) => {
  const { store, fill } = await startSigning()
  const depositPeriodType = {
    depositPeriodTypeDiy: 0,
    depositPeriodTypeList_02: [{ deposit: 2, periodType: 6, default: usual }],
  }
  configure(store, { fields: { [OWNER_MODULE]: { contractMode: { contractMode1: { depositPeriodType } } } } })
  expect(await fill({}, [])).toMatchObject(expected)
})

it('signs for a centralized room as a part of its building, and lets staff choose where that isn’t found', async () => {
  const { store, fill } = await startSigning()
  const room = store.houses.rooms.all().find(({ home }) => home.houseType === HouseType.centralized)!
  const { id: houseId, home } = room
  const house = {
    ...{ houseId, housePid: home.id, buildingInfoId: home.buildingId, houseType: home.houseType },
    ...{ fullAddress: room.name },
  } as RoomPlace
  const covered = async () => {
    const { houseScopeType, houseId, buildingFloorRoomList } = await fill({}, [], { house })
    return [houseScopeType, houseId, buildingFloorRoomList.length]
  }
  expect(await covered()).toEqual([HouseScope.project, '', 1])
  store.faults.add({ path: '/app2b/house_centralized/list_floors_for_picker', reply: { code: '400', msg: '无权限' } })
  expect(await covered()).toEqual([HouseScope.project, '', 0])
})

it('takes along nothing of what another department leaves out or has fixed', async () => {
  const { store, fill } = await startSigning()
  const [hidden, fixed] = [{ isShow: 0 }, { unEditable: 1 }]
  const payPatternList = [{ type: PayPattern.daysBefore, checked: 1, default: 7 }, { checked: 0 }, { checked: 0 }]
  const contractMode1 = { isProduceRentDeposit: hidden, freePeriodPosition: fixed, payPattern: { payPatternList } }
  const settings = { contractMode: { contractMode1 }, signType: fixed, fileIds: hidden }
  configure(store, {
    fields: { [OWNER_MODULE]: { contractMode: { contractMode1: { isProduceRentDeposit: { isShow: 1 } } } } },
    departments: { d112: { fields: { [OWNER_MODULE]: settings } } },
  })
  const move: Act = ({ form }) => void (form.deptId = 'd112')
  const choose: Act = ({ form }) =>
    void Object.assign(form, {
      ...{ freePeriodPosition: FreePosition.after, signType: SigningKind.other, files: [{ id: 'f1' }] },
    })
  const termsIn = async (...acts: Act[]) =>
    pick(await fill({}, [choices.term, ...acts]), [
      ...(['isProduceRentDeposit', 'payPattern', 'payPatternValue', 'freePeriodPosition', 'signType'] as const),
      'fileIds',
    ])
  const chosen = [choices.bills, choices.payday, choose]
  expect(await termsIn(...chosen)).toMatchObject({ isProduceRentDeposit: 0, payPatternValue: 8, fileIds: ['f1'] })
  expect(await termsIn(...chosen, move)).toEqual(await termsIn(move))
})

const offering = (...ids: string[]) => ({
  contractMedium: { contractMedium_02: { templateList: ids.map(id => ({ id, name: id })) } },
})

it('keeps a template of another department over a lost session', async () => {
  const { store, fill } = await startSigning()
  configure(store, {
    fields: { [OWNER_MODULE]: offering('own') },
    departments: { d112: { fields: { [OWNER_MODULE]: offering('first', 'second') } } },
  })
  store.faults.add({ path: '/bizconfig/module_field_config/get', delay: 50 })
  const choose: Act = ({ form }) => void Object.assign(form, { contractMedium: 2, templateId: 'second' })
  const chosen = await fill({}, [({ form }) => void (form.deptId = 'd112'), choose, () => session.end()])
  expect(chosen).toMatchObject({ contractMedium: 2, templateId: 'second' })
  expect(await fill({}, [])).toMatchObject({ contractMedium: 2, templateId: 'second' })
})

it('knows the template of a document that stays, in whatever department', async () => {
  const { store, fill } = await startSigning()
  const { id, details } = store.ownerContracts.all().find(({ details }) => details.templateId)!
  configure(store, { departments: { d112: { fields: { [OWNER_MODULE]: offering('other') } } } })
  const query = { id, contractResetStatus: 'contractResetStatus', resetType: ResetType.keepDocument } as const
  const isKnown: Act = ({ templates }) =>
    expect(templates.value?.map(template => template.id)).toContain(details.templateId)
  const sent = await fill(query, [isKnown, ({ form }) => void (form.deptId = 'd112'), isKnown])
  expect(sent).toMatchObject({ templateId: details.templateId, certPlatform: 1 })
})

it('keeps what a contract that is made anew says in fields that the company has given up', async () => {
  const { store, fill } = await startSigning()
  const { id, details } = store.ownerContracts.all()[0]!
  const givenUp = { mark: 'former', name: '车位', type: 6, value: 'B1-12' }
  details.customFieldConfigList = [givenUp]
  const sent = await fill({ id, contractResetStatus: 'contractResetStatus' }, [])
  expect(sent.customFieldConfigList).toContainEqual(givenUp)
})

it('sends nothing that was known of an owner with whoever was typed over them, wherever that came from', async () => {
  const { store, fill } = await startSigning()
  const { address: postalAddress, ...identity } = known
  const record = { ...identity, postalAddress, certificateType: CertificateKind.identityCard }
  const choose: Act = ({ party }) =>
    party.value.take(customerAsOwner({ ...record, id: 'm1', gender: Sex.female }, CustomerType.person, false))
  const former = store.ownerContracts.all().find(contract => !isCompany(ownerOf(store, contract)))!
  const customer = store.customers.get(former.customerId)!
  Object.assign(customer, record)
  Object.assign(former.signer, record, { payeeName: known.name, payeePaymentNo: known.paymentNo })
  async function correct(typed: object) {
    const { owner: stored } = (await loadOwnerContract(former.id)).data!
    const setting = { fields: usualOwnerFields(), isShared: false, isElectronic: false, isSaved: true }
    const { form } = useOwner(
      stored.customerType,
      { typed: {} },
      () => setting,
      () => ownerOnRecord(stored),
    )
    Object.assign(form, typed)
    sayOther(form)
    return toOwnerEdit(form, stored)
  }
  const enter = async (typed: object, query: OwnerFormQuery, ...acts: Act[]) =>
    (await fill(query, [...acts, ({ form }) => void Object.assign(form.owner, typed)])).contractSignerForm
  const sources: Record<string, (typed: object) => Promise<Partial<Omit<OwnerSigner, 'fileIds'>>>> = {
    'the books': typed => enter(typed, {}, choose),
    'the contract before': typed => enter(typed, { id: former.id }),
    'a refused contract': typed =>
      enter(typed, { id: former.id, contractResetStatus: 'contractResetStatus', renew: 'renew' }),
    'the running contract': correct,
  }
  for (const [source, send] of Object.entries(sources))
    for (const { typed, isSame, sent: expected } of changes) {
      const { paymentNo, payeeName, payeePaymentNo, ...sent } = await send(typed)
      const what = `${source}, with another ${Object.keys(typed).join()}`
      expect(sent, what).toMatchObject(expected)
      expect(payeeName, what).toBe(sent.name)
      const theirs = isSame ? [known.paymentNo, known.paymentNo, postalAddress] : [undefined, undefined, undefined]
      const told = [paymentNo, payeePaymentNo, sent.postalAddress].map(value => value ?? undefined)
      expect(told, what).toEqual(theirs)
    }
})
