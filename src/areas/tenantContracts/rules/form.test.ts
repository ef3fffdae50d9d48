/*
 * Exercises the tenant contract form's rules by calling them directly with small literal inputs
 * and comparing refusal texts, dates, amounts or payloads. The cases run roughly from term and
 * rent through framework discounts, fees, co-residents and areas to navigation, list requests and
 * the payload that is sent. Several are round trips: what one function proposes is fed to its
 * checker, or an empty form is filled and converted against field settings and a stored contract.
 * Dates are plain day texts and amounts are whole fen. The expected Chinese texts are compared
 * literally, so rewording a message breaks its case.
 */
import { expect, it } from 'vitest'
import type { RentStage } from '@/areas/billPlan/api'
import { Scattered, type FreePosition } from '@/areas/billPlan/codes'
import type { DiscountType } from '@/areas/fees/codes'
import { CertificateKind, CustomerType } from '@/areas/people/codes'
import { parseDate } from '@/core/date'
import type { ContractHouse, ContractRecord, Signer } from '../api/record'
import { ContractModel } from '../codes'
import type { ContractFormQuery } from '../screens'
import { emptyForm, toPayload } from './convert'
import { isSignerFixed, proposedSigner } from './defaults'
import { exitFor, renewalOf } from './entry'
import { carriedDeposits, markDeposits } from './fees'
import { fieldDefaults } from './fields'
import { departureText, frameworkDeposit, frameworkLines, frameworkRent } from './framework'
import { excessText } from './houses'
import { openingCriteria, stateChoices, toListQuery } from './list'
import { coResidentFailure } from './people'
import { checkLayout, checkStageFree, evenLayout, scatteredBounds } from '@/areas/billPlan/rules/periods'
import { rentBeforeDiscount } from './rent'
import {
  allowedBegin,
  checkBegin,
  checkRentFree,
  limitsOf,
  pickBegin,
  pickEnd,
  pickQuick,
  type BeginRules,
} from './term'
import { formVariants } from './variant'

/**
 * One full year with both days counted. The seven free days are there so that cases can see
 * whether picking a term clears them.
 */
const term = { beginTime: '2024-03-10', endTime: '2025-03-09', freeYear: 0, freeMonth: 0, freeDays: 7 }

// The operating day is 2024-03-10 in each row. The text '0' is a real limit of no days, whereas
// the number 0 sets no limit, so 2024-03-09 is refused in one row and accepted in the next. The
// limit of five days is inclusive: the 15th passes, the 16th doesn't.
it.each<[BeginRules, string, string]>([
  [{ periods: [1] }, '2024-03-11', '开始日期仅可早于当前操作日所有日期'],
  [{ periods: [2, 1] }, '2024-03-11', ''],
  [{ periods: [2], beforeDays: '0' }, '2024-03-09', '开始日期不可早于当前日期0天'],
  [{ periods: [2], beforeDays: 0 }, '2024-03-09', ''],
  [{ periods: [4], afterDays: '5' }, '2024-03-15', ''],
  [{ periods: [4], afterDays: '5' }, '2024-03-16', '开始日期不晚于当前日期5天'],
])('under %j, a first day of %s is told %j', (rules, day, refusal) => {
  expect(checkBegin(day, rules, '2024-03-10')).toBe(refusal)
  // The proposal must leave an acceptable day alone and replace a refused one, and whatever it
  // returns has to pass the same check. A change to one of the two functions therefore needs the
  // matching change in the other.
  const proposed = allowedBegin(day, rules, '2024-03-10')
  expect([proposed === day, checkBegin(proposed, rules, '2024-03-10')]).toEqual([!refusal, ''])
})

// A term normally ends the day before its begin recurs, but a begin that the target month lacks
// ends on that month's last day: 31 January plus one month gives 28 February, not the 27th. Twelve
// months from 2024-08-01 would reach 2025-07-31 and are cut to the owner's end; a begin after that
// end gets no end at all.
it.each([
  ['2023-01-31', 1, '2023-02-28'],
  ['2024-01-31', 1, '2024-02-29'],
  ['2024-02-29', 12, '2025-02-28'],
  ['2024-08-01', 12, '2025-06-30'],
  ['2025-07-01', 12, ''],
])('a term from %s of %i months ends on %s, within the owner’s', (beginTime, months, endTime) => {
  // The fixture's seven free days must come back as 0, since a quick term replaces whatever
  // rent-free days were set.
  expect(pickQuick({ ...term, beginTime }, months, { end: '2025-06-30' })).toMatchObject({
    endTime,
    freeDays: 0,
  })
})

it('moves the end of a quick term with its begin, but not in a sublet', () => {
  expect(pickBegin(term, '2024-04-01', 12, {}).endTime).toBe('2025-03-31')
  // With the sublet variant the end stays where it was, although the same begin and twelve months
  // are passed.
  expect(pickBegin(term, '2024-04-01', 12, {}, formVariants.sublet).endTime).toBe('2025-03-09')
})

it('leaves the expected days where the first or last day is only confirmed', () => {
  const expected = { ...term, predictBeginTime: '2024-03-15', predictEndTime: '2025-03-01' }
  const confirmed = [pickBegin(expected, term.beginTime, 12, {}), pickEnd(expected, term.endTime, {})]
  // The patch is merged before comparing, so it may be empty or repeat old values, but it must not
  // pull the differing expected days onto the confirmed ones.
  for (const patch of confirmed) expect({ ...expected, ...patch }).toEqual(expected)
})

it('renews a year for a year, though a free month had lengthened it', () => {
  // Thirteen months in all, one of them free.
  const form = { ...emptyForm(''), beginTime: '2024-03-10', endTime: '2025-04-09', freeMonth: 1 }
  const renewed = (freePeriodPosition: FreePosition) =>
    renewalOf({ ...form, freePeriodPosition }, 'c', '2025-04-01').endTime
  // Both results count on from the old end, 2025-04-09. Position 2 leaves the free month out and
  // adds twelve months; position 1 keeps it in the length and adds thirteen.
  expect([renewed(2), renewed(1)]).toEqual(['2026-04-09', '2026-05-09'])
})

it.each([
  [600_000, 660_000],
  [500_000, 500_000],
])(
  'renews at the last rent, and with a deposit of %i that was two rents or agreed on by itself',
  (deposit, expected) => {
    // The second stage's 330,000 is the rent to renew at, not the form's own price of 300,000. A
    // deposit of 600,000 equals two old rents and so becomes 2 × 330,000 = 660,000; 500,000
    // matches no such multiple and is carried over as it is.
    const customizeInfoList = [300_000, 330_000].map(price => ({ price, beginTime: '2024-03-10' }) as RentStage)
    const form = { ...emptyForm(''), ...term, price: 300_000, deposit, depositMonth: 2, customizeInfoList }
    expect(renewalOf(form, 'c', '2025-03-01')).toMatchObject({ price: 330_000, deposit: expected })
  },
)

it('keeps rent-free time within the term, within its stage, and within what the contract has', () => {
  const year = { year: 1, month: 0, day: 0 }
  // Rent-free time as long as the whole term is still accepted; a single day more is refused.
  expect(checkRentFree(year, year)).toBe('')
  expect(checkRentFree({ ...year, day: 1 }, year)).toBe('免租期不能超过合同周期')
  // The first stage, the one being edited, lasts 31 days; the other already uses 16 free days.
  const stages = [{ beginTime: '2024-12-01', endTime: '2024-12-31' }, { freeDays: 16 }] as RentStage[]
  const refusal = (freeMonth: number, freeDays: number) =>
    checkStageFree(stages[0]!, { freeMonth, freeDays }, stages, 31)
  // The contract's total is 31 days: 15 + 16 just fits and 16 + 16 = 32 doesn't. One month and one
  // day is longer than the edited stage itself, and that refusal is worded differently.
  expect([refusal(0, 15), refusal(0, 16), refusal(1, 1)]).toEqual([
    '',
    '免租天数总数不能超过免租期天数',
    '当前修改行免租天数不能超过共计时长',
  ])
})

it('holds a contract back whose periods are missing, but not one without a rent', () => {
  const even = { ...term, price: 100, periodMonth: 1, ...evenLayout() }
  const zeroRentPeriod = Scattered.both
  // The first two changes choose a layout without supplying its periods. The third is as
  // incomplete as the first, but a price of 0 lifts the demand.
  const changes = [{ zeroRentPeriod }, { rentalPeriodMode: 2 as const }, { zeroRentPeriod, price: 0 }]
  expect(changes.map(change => checkLayout({ ...even, ...change }))).toEqual([
    '请填写零散租期设置!',
    '请重新设置自定义付款周期',
    '',
  ])
})

it('lets a scattered side reach a month into the term, running over at the month’s end', () => {
  // The term is shorter than a month, so the bound stops at the term's own end.
  expect(scatteredBounds('before', { beginTime: '2024-12-20', endTime: '2025-01-05', periodMonth: 1 }).max).toBe(
    '2025-01-05',
  )
  // November has no 31st, so one month back from 31 December lands on 1 December.
  expect(scatteredBounds('after', { beginTime: '2024-01-01', endTime: '2024-12-31', periodMonth: 1 }).min).toBe(
    '2024-12-01',
  )
  const scatteredInfoAfter = { beginTime: '2025-01-01', endTime: '2025-01-05', isMerge: 0 } as const
  const short = { beginTime: '2024-12-20', endTime: '2025-01-05', periodMonth: 1, scatteredInfoAfter }
  // The side after already occupies 1 to 5 January, so the side before must stop the day before
  // it; the two may not overlap.
  expect(scatteredBounds('before', short).max).toBe('2024-12-31')
})

/**
 * Builds the least framework detail that holds one grant. The tag decides which fee the grant
 * applies to; one that matches neither rent nor deposit would be ignored.
 */
const granting = (feeSubjectTag: string, discountType: DiscountType, discountValue?: number) => ({
  checkInDiscountList: [{ feeSubjectId: '', feeSubjectName: '', feeSubjectTag, discountType, discountValue }],
})

it.each<[DiscountType, number | undefined, number, string]>([
  [2, 0, 0, '免押'],
  [2, undefined, 0, '免押'],
  [2, 850, 17_000, '8.5折'],
  [1, 500, 19_500, '减免5元'],
])('a framework’s deposit discount of type %i and value %i leaves %i fen', (type, value, deposit, tip) => {
  // The undiscounted deposit is 2 × 10,000 = 20,000 fen. Type 2 values are thousandths to be paid,
  // so 850 leaves 17,000 and a missing value counts as 0 and waives everything. Type 1 takes fen
  // off: 20,000 − 500 = 19,500.
  expect(frameworkDeposit(granting('HOUSE_DEPOSIT_FEE', type, value), 10_000, 2)).toEqual({ deposit, tip })
})

it('charges nothing for a fee at no tenths, which is stored as an empty text', () => {
  const fee = { amountType: 1, amountValue: 10_000, discountValue: '', isModify: 1 } as const
  const checkInOtherFeeList = ([1, 2] as const).map(discountType => ({ ...fee, discountType }))
  // The same stored discount reads in opposite ways: as an amount off it changes nothing, as
  // tenths it leaves nothing to pay.
  expect(frameworkLines({ checkInOtherFeeList }).map(({ price }) => price)).toEqual([10_000, 0])
})

it('never takes more off the rent than it is, and words a rent that was typed', () => {
  // Taking 400,000 off 300,000 would give −100,000; the reduction stops at zero.
  expect(frameworkRent(granting('HOUSE_RENTAL_FEE', 1, 400_000), 300_000).price).toBe(0)
  expect([315_000, 285_000, 300_000].map(price => departureText(price, 300_000))).toEqual([
    '上浮5%',
    '下调5%',
    undefined,
  ])
})

it('charges no deposit again that the contract before holds', () => {
  const [key, card, cleaning, former] = ['key', 'card', 'cleaning', 'former'].map(feeSubjectId => ({
    feeSubjectId,
    type: 1,
    periodMonth: 1,
  }))
  // Isn't among the deposit subjects handed in below, yet its unchangeable mark makes it count as
  // a deposit.
  const givenUp = { ...former!, unchangeable: true }
  const held = carriedDeposits([key!, cleaning!, givenUp], [key!, cleaning!, former!], ['key', 'card'])
  const lines = markDeposits([key!, card!, cleaning!, givenUp], ['key', 'card'], held)
  // Key and the given-up fee are held from the contract before, so they are marked as not
  // calculated. Card is a deposit too but new, so it is still charged. Cleaning stands in both
  // contracts without being a deposit and keeps its own period.
  expect(lines.map(line => [line.periodMonth, line.isNotCalculate])).toEqual([
    [99, 1],
    [99, undefined],
    [1, undefined],
    [99, 1],
  ])
})

it('asks a province only of Chinese co-residents, and checks an emergency phone that nobody requires', () => {
  const failure = (more: object) =>
    coResidentFailure({ name: '林', gender: 1, phone: '', ...more }, { togetherInfo: { nation: { required: 1 } } })
  // The last co-resident has no nation either, yet the message is about the phone: an optional
  // number is still checked once it has been typed.
  expect([{ nation: '中国' }, { nation: '法国' }, { emergencyPhone: '123' }].map(failure)).toEqual([
    '请选择同住人省份',
    '',
    '同住人紧急联系人手机号码输入错误',
  ])
})

it('asks nothing of co-residents that their form hides', () => {
  const required = { required: 1 }
  const hidden = { isShow: 0 }
  const failure = (more: object) =>
    coResidentFailure(
      { name: '林', gender: 1, phone: '' },
      { togetherIdzhengPng: required, togetherInfo: { email: required }, ...more },
    )
  const sections = { togetherCertPic: hidden, togetherOtherInfo: hidden }
  // With everything shown, the missing photo is reported before the missing email. Hiding the two
  // sections silences both, although each field is still set as required.
  expect([failure({}), failure({ _mode: sections })]).toEqual(['请上传同住人身份证人像面', ''])
  // Hiding works for a single field as well, and outranks its required flag; the check then moves
  // on to the email.
  expect(failure({ togetherIdzhengPng: { ...required, ...hidden } })).toBe('请输入同住人邮箱')
})

it('allows an open contract its area to the hundredth', () => {
  const houses = [{ houseArea: 0.1 }, { houseArea: 0.2 }] as ContractHouse[]
  // In floating point 0.1 + 0.2 is slightly more than 0.3, so without rounding the sum to two
  // decimals this exact fit would be refused.
  expect(excessText(houses, { allowed: 0.3 })).toBe('')
  expect(excessText(houses, { allowed: 0.3, taken: 0.01 })).toContain('0.31m²,超出签约面积0.01m²')
})

// Neighbouring rows differ by one query field to show which one wins: houseAdd turns exit 2 into
// 1, and the reserve type overrides the reset status that would otherwise lead to the list.
it.each<[ContractFormQuery, number | 'list']>([
  [{}, 'list'],
  [{ type: 'houseFul', houseId: 'h' }, 1],
  [{ id: 'c', goType: 'houseFul' }, 2],
  [{ id: 'c', goType: 'houseFul', houseAdd: 'houseAdd' }, 1],
  [{ id: 'c', contractResetStatus: 'contractResetStatus' }, 'list'],
  [{ id: 'c', contractResetStatus: 'contractResetStatus', type: 'reserveOperateFul' }, 1],
])('the form opened with %j leaves by %j', (query, exit) => {
  expect(exitFor(query)).toBe(exit)
})

it('turns what the list is opened with, and what its filters hold, into its request', () => {
  const request = (query: object) => toListQuery(openingCriteria(query, '2024-03-31'), stateChoices(false))
  expect(request({ type: 11 })).toMatchObject({ status: 6, breakIsSyncTenant: 5 })
  // Counted from 31 March, the month before must be the whole of February, leap day included.
  // Merely setting the month back would overflow into March.
  expect(request({ quiteDate: '1' })).toMatchObject({ quiteDateStart: '2024-02-01', quiteDateEnd: '2024-02-29' })
  expect(request({ sourceCode: 'RENTER_CONTRACT_PERFORMANCE', status: '99' })).toMatchObject({
    terminateTypeList: [1, 2],
    terminateBizTypeList: [],
  })
})

it.each([
  ['agreed without a discount', { price: 300_000 }, undefined],
  ['at 9 tenths of the house’s price', { price: 315_000, discount: '9' }, 350_000],
  ['at 9 tenths of another rent', { price: 270_000, discount: 9 }, 300_000],
  ['under a framework contract', { price: 310_000, discount: '减免400' }, 350_000],
])('a rent %s is not mistaken for the house’s price when signed', (_case, stored, before) => {
  // Dividing by the discount gives 315,000 / 0.9 = 350,000 and 270,000 / 0.9 = 300,000; the latter
  // must win over the stored house price of 350,000. The discount may be text or a number, and
  // without one the answer is undefined.
  expect(rentBeforeDiscount({ ...stored, primevalPrice: 350_000 })).toBe(before)
})

it('takes nothing along that the department hides, unless the contract itself has it', () => {
  const hidden = { isShow: 0 }
  const usual = fieldDefaults(ContractModel.oneHouse)
  // Hides a whole section, while the next line hides single fields; the payload has to respect
  // both.
  const _mode = { ...usual._mode, remarkInfo: hidden }
  const fields = { ...usual, _mode, assistEmpId: hidden, contractNo: hidden }
  const filled = { assistEmpId: 'e1', contractNo: 'A1', transactionChannel: 'c1', addExplanation: '可养猫' }
  const form = { ...emptyForm('2024-03-01'), ...filled }
  const sent = (stored?: Partial<ContractRecord>) => toPayload(form, fields, [], stored as ContractRecord)
  const left = { contractNo: '', addExplanation: undefined, transactionChannel: 'c1' }
  expect(sent()).toMatchObject({ assistEmpId: undefined, ...left })
  // A number already on the stored contract survives its field being hidden. The assistant isn't
  // on record, so it is still dropped.
  expect(sent({ contractNo: 'A1' })).toMatchObject({ assistEmpId: undefined, contractNo: 'A1' })
})

it('sends nothing that was filled in for another account or another kind of contract', () => {
  const form = emptyForm('2024-03-01')
  form.signer = { ...form.signer, paymentType: 2, paymentNo: 'lin@a.cn', bank: '工商银行', subsidyPrice: 50_000 }
  const sent = (modelType: ContractModel) =>
    toPayload({ ...form, modelType }, fieldDefaults(modelType), []).contractSignerForm
  // The bank doesn't belong to payment type 2 and is emptied, while the account number stays.
  expect(sent(ContractModel.oneHouse)).toMatchObject({ paymentNo: 'lin@a.cn', bank: '', subsidyPrice: 50_000 })
  // The subsidy goes with the kind of contract: the same signer loses it once several houses are
  // let.
  expect(sent(ContractModel.severalHouses)).toMatchObject({ subsidyPrice: undefined, isSelectTalent: 0 })
})

it('takes a discount away from a contract that is made anew without it', () => {
  const stored = { discount: '9.5', primevalPrice: 300_000 } as ContractRecord
  const sent = toPayload(emptyForm('2024-03-01'), fieldDefaults(ContractModel.oneHouse), [], stored)
  // The discount and its original price go out as null, not undefined, because JSON drops
  // undefined properties and the old discount would then seem untouched.
  expect([sent.discount, sent.primevalPrice, sent.signArea]).toEqual([null, null, undefined])
  const plain = { primevalPrice: 300_000 } as ContractRecord
  const kept = toPayload(emptyForm('2024-03-01'), fieldDefaults(ContractModel.oneHouse), [], plain)
  // Without a stored discount, the original price is just the houses' price and mustn't be
  // cleared. The second argument is the label shown if this fails.
  expect(kept.primevalPrice, 'the price of its houses').toBeUndefined()
})

it('proposes the kinds that the department presets, but leaves a number on record its own', () => {
  // Known stands for what is already on record; it is merged into the signer and also passed by
  // itself, so that a recorded kind can be told from a form default.
  const kindsIn = (unEditable: number, known: Partial<Signer> = {}) => {
    const personal = { certificateType: { default: 2, unEditable } }
    const fields = { ...fieldDefaults(ContractModel.oneHouse), customerInfo: { personal, enterprise: {} } }
    const signer = { ...emptyForm('').signer, ...known }
    return [proposedSigner(signer, fields, known).certificateType, isSignerFixed('certificateType', signer, fields)]
  }
  const former = { certificateType: CertificateKind.taiwanPermit, certificateNo: 'E12345678' }
  // The preset kind 2 applies to a signer without a record, and is fixed only when the department
  // forbids editing. A recorded permit keeps its kind 4 against the preset, and stays fixed too.
  expect([kindsIn(0), kindsIn(1), kindsIn(1, former)]).toEqual([
    [2, false],
    [2, true],
    [4, true],
  ])
  const company = { ...emptyForm('').signer, customerType: CustomerType.enterprise, certificateType: undefined }
  expect(proposedSigner(company, fieldDefaults(ContractModel.oneHouse), {}).certificateType).toBe(
    CertificateKind.creditCode,
  )
})

it('lets a new contract outlast the owner’s by the days that the company adds, but no room change', () => {
  // The reply carries its days as millisecond timestamps, whereas the limits come back as day
  // texts.
  const [endTime, lateEndDate] = ['2025-06-30', '2025-07-30'].map(day => parseDate(day)!.getTime()) as [number, number]
  const reply = { beginTime: 0, endTime, isEarlyBegin: 0, isLateEnd: 1, lateEndDate, lateEndDay: 30 } as const
  expect(limitsOf(reply)).toEqual({ end: '2025-07-30', lateEndDay: 30 })
  // A room change ignores the 30 added days, so both the later end and the day count must be gone.
  expect(limitsOf(reply, formVariants.roomChange)).toEqual({ end: '2025-06-30' })
})
