import { expect, it, vi } from 'vitest'
import { PAID_AT_ONCE, Scattered, AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { addDays } from '@/areas/billPlan/rules/dates'
import { AmountRule, FeeBearer } from '@/areas/fees/codes'
import { isDeposit } from '@/areas/fees/rules/subjects'
import { listFrameworkContracts } from '@/areas/tenantContracts/api/drafting'
import { listHousesByIds, listPickableHouses } from '@/areas/tenantContracts/api/houses'
import { ContractModel, PriceFloor, SigningKind } from '@/areas/tenantContracts/codes'
import type { ContractDraft } from '@/areas/tenantContracts/flows/form/useContractForm'
import { priceFloor } from '@/areas/tenantContracts/rules/decisions'
import type { SignedReservation } from '@/areas/tenantContracts/rules/entry'
import { PeriodMode } from '@/areas/billPlan/rules/periods'
import { DynamicPricing } from '@/areas/tenantContracts/rules/rent'
import type { ContractFormQuery } from '@/areas/tenantContracts/screens'
import { moduleMarkOf } from '@/areas/tenantContracts/rules/fields'
import { copyOf, pick } from '@/core/copy'
import { toastText } from '@/core/feedback'
import { formatDate, getNowDay } from '@/core/date'
import { flag } from '@/core/number'
import { configure, on } from '../../core/companySettings'
import { feeSubjects } from '../billPlan/generator'
import { vacantRooms } from '../houses/testRooms'
import {
  type Act,
  type Kind,
  startSigning,
  pay,
  parking,
  ownFee,
  choices,
  sorted,
  retype,
  turn,
} from '../../testSigning'

vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))
vi.mock('@/components/overlay/dialogs', () => ({ confirm: async () => true, notice: vi.fn(async () => {}) }))
vi.mock('@/areas/reservations/flows/pickReservation', () => ({ pickReservation: vi.fn(async () => undefined) }))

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
  expect((await fill('renewal', [move])).otherExpenses[0]!.price).toBe(0)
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
  await fill('renewal', [look, ({ rent }) => rent.choosePreferential(false), look])
  expect(locks).toEqual([true, false])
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

it('is paid for as it was before a reservation that was chosen by mistake', async () => {
  const { fill, vacant } = await startSigning()
  const last = { id: 'b2', name: '周立夏', phone: '13687654321', houseId: vacant.id } as SignedReservation
  const mistaken: Act = draft =>
    draft.takeReservation({ ...last, id: 'b1', agreeDepositMonth: 2, agreePeriodMonth: 6, agreeDeposit: 99_900 })
  const reserve: Act = draft => draft.takeReservation(last)
  const { depositMonth, periodMonth, deposit } = await fill('new', [reserve])
  expect(await fill('new', [mistaken, reserve])).toMatchObject({ depositMonth, periodMonth, deposit })
})

it.each([
  [1, { depositMonth: 0, deposit: 0 }],
  [0, { depositMonth: 1 }],
])('takes over no deposit from a reservation that has agreed on a payment: every %i months', async (period, terms) => {
  const { fill, vacant } = await startSigning()
  const reserved = { id: 'b1', name: '周立夏', phone: '13687654321', houseId: vacant.id } as SignedReservation
  const reserve: Act = draft => draft.takeReservation({ ...reserved, agreeDepositMonth: 0, agreePeriodMonth: period })
  expect(await fill('new', [reserve])).toMatchObject(terms)
})

it('grants what the framework contract does off the price for the chosen payment', async () => {
  const { fill, listed } = await startSigning()
  const framework = (await listFrameworkContracts()).data![0]!
  const link: Act = ({ rent }) => rent.linkFramework(framework)
  expect((await fill('new', [link, pay(6)])).price).toBe(Math.round(listed('new', 6) * 0.9))
})

it('renews a contract for an address without a price list at its rent, also under a framework contract', async () => {
  const { store, fill } = await startSigning()
  const { id, price } = store.tenantContracts.all().find(({ details }) => details.frameworkId)!
  expect((await fill('renewal', [], { query: { id } })).price).toBe(price)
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
  const scatter: Act = ({ form }) => {
    Object.assign(form, { rentalPeriodMode: PeriodMode.scattered, zeroRentPeriod: Scattered.both })
  }
  const chosen = [begin, ({ term }) => term.pickQuick(12), back, choices.deposit, scatter] satisfies Act[]
  const whole = await fill('new', chosen)
  expect([whole.zeroRentPeriod, whole.deposit]).toEqual([3, 555_500])
  expect(whole.customizeInfoList).toEqual([])
  expect(sorted(await fill('new', [...chosen, slip, back]))).toEqual(sorted(whole))
  const { zeroRentPeriod, customizeInfoList } = await fill('new', [...chosen, slip])
  expect([zeroRentPeriod, customizeInfoList]).toEqual([Scattered.none, []])
})

it('costs as was agreed after a look at a framework contract or at the price rules', async () => {
  const { fill, vacant } = await startSigning()
  const framework = (await listFrameworkContracts()).data![0]!
  const detours: Act[][] = [
    [({ rent }) => rent.linkFramework(framework), ({ rent }) => rent.unlinkFramework()],
    [({ rent }) => rent.chooseDynamic(true), ({ rent }) => rent.chooseDynamic(false)],
  ]
  const reservation = { id: 'b1', houseId: vacant.id, agreePrice: 150_000 } as SignedReservation
  for (const detour of detours) {
    const typed = await fill('new', [choices.term, retype(() => 234_500), ...detour])
    const reserved = await fill('new', [choices.term, ...detour], { query: {}, reservation })
    expect([typed.price, reserved.price]).toEqual([234_500, 150_000])
  }
})

it('has the discount of a sublet under the scheme that grants it by now', async () => {
  const { fill, view } = await startSigning()
  const { leaseDiscountSchemeId } = await fill('new', [choices.discount])
  Object.assign(view.renterContractViewDTO, { discount: '9.5', leaseDiscountSchemeId: 'former' })
  expect(await fill('sublet', [])).toMatchObject({ discount: '9.5', leaseDiscountSchemeId })
})

it('grants a discount on the listed rent once a reservation is given up', async () => {
  const { fill, vacant, listed } = await startSigning()
  const reservation = { id: 'b1', houseId: vacant.id, agreePrice: 150_000 } as SignedReservation
  const retypeListed: Act = draft => retype(() => draft.rent.housePrice!)(draft)
  const acts: Act[] = [
    retype(price => price + 100),
    ({ rent }) => rent.leaveReservation(),
    retypeListed,
    choices.discount,
  ]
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
  const signed = sorted(await fill('renewal', [], { query }))
  const slip = [pay(contract.periodMonth === 6 ? 3 : 6), pay(contract.periodMonth)]
  expect(sorted(await fill('renewal', slip, { query }))).toEqual(signed)
})

it.each<[string, Act]>([
  ['the price rules', ({ rent }) => rent.chooseDynamic(true)],
  ['a framework contract', async ({ rent }) => rent.linkFramework((await listFrameworkContracts()).data![0]!)],
])('costs what was typed or reserved after %s had set the rent', async (_name, rule) => {
  const { fill, vacant } = await startSigning()
  const reservation = { id: 'b1', houseId: vacant.id, agreePrice: 150_000, agreePeriodMonth: 3 } as SignedReservation
  const reserve: Act = draft => draft.takeReservation(reservation)
  for (const settle of [retype(() => 150_000), reserve]) {
    const { price, isDynamicPricing } = await fill('new', [choices.term, rule, settle])
    expect([price, isDynamicPricing]).toEqual([150_000, DynamicPricing.off])
  }
})

it('leaves several houses at the rent of the price rules where none fits by now, also in a contract made anew', async () => {
  const { store, fill } = await startSigning()
  const contract = store.tenantContracts
    .all()
    .find(({ modelType, ended, renewedBy }) => modelType === ContractModel.severalHouses && !ended && !renewedBy)!
  contract.price -= 10_000
  contract.details.isDynamicPricing = DynamicPricing.on
  const query = { id: contract.id, contractResetStatus: 'contractResetStatus' } as const
  // No rule sets the price of what is paid at once.
  const { isDynamicPricing, price } = await fill('renewal', [pay(PAID_AT_ONCE)], { query })
  expect([isDynamicPricing, price]).toEqual([DynamicPricing.off, contract.price])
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

it('is paid as was picked where the company offers some payments only', async () => {
  const { fill } = await startSigning()
  const picked = { depositMonth: 2, periodMonth: 1 }
  const move: Act = draft => draft.takeDepartment('d112', '')
  const sent = await fill('new', [choices.term, move, pay(3), ({ rent }) => rent.pickPayment(picked)])
  expect(sent).toMatchObject(picked)
})

it('is paid on the day that was chosen also by another payment period, unless that has a usual one', async () => {
  const { fill } = await startSigning()
  const choose: Act = ({ form }) => void Object.assign(form, { payPattern: 2, payPatternValue: 8 })
  const dayAfter = async (...acts: Act[]) => (await fill('new', [pay(3), choose, ...acts])).payPatternValue
  const move: Act = draft => draft.takeDepartment('d112', '')
  expect([await dayAfter(pay(6)), await dayAfter(move, pay(6))]).toEqual([8, 5])
})

it('offers the payment of the contract before again after a slip, also where the company has given it up', async () => {
  const { store, fill, contract } = await startSigning()
  const depositPeriodType = { depositPeriodTypeDiy: 1, depositPeriodTypeList_01: [{ deposit: 2, periodType: 4 }] }
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { depositPeriodType } } })
  const look: Act = ({ offered }) =>
    expect(offered.value).toContainEqual(pick(contract, ['depositMonth', 'periodMonth']))
  await fill('renewal', [pay(4), look])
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
