/*
 * Checks the rules that house forms work with, from the rent under a price scheme to the order in
 * which missing fields are asked for. Rents and commissions are in fen, while the company's
 * settings hold yuan. Where a form is checked, a blank record is filled with what the case types,
 * rules are built for it, and `problemOf` turns them into one message, empty when nothing is
 * wrong. The exact messages are compared, so rewording one breaks its case here.
 */
import { expect, it } from 'vitest'
import { problemOf } from '@/components/form/useForm'
import { mergeFields } from '@/core/fieldConfig'
import type { RoomType } from '../api/projects'
import { PeriodType, SchemeRule } from '../codes'
import { ENTERPRISE_CITY, filingRules, moreRules, newRoomRules, ownerRules } from './checks'
import { houseFieldDefaults, offeredModes, presetRoom } from './fields'
import {
  blankPrices,
  periodRefusal,
  periodsProblem,
  removePeriod,
  restartAfter,
  schemeRent,
  toggleScheme,
  withSentPrices,
} from './prices'
import { roomTypeFormOf, toSentRoomType, untoldCompany } from './convert'
import { blankCompany, blankFiling, blankNewHouse, blankNewRoom, blankOwner } from './records'
import { nextRoomName, planFloors, repeatedNumber, roomNumbers } from './roomNumbers'
import { filingCities } from './sections'

// 95 percent of 234_500 is 222_775, which drops to 222_000, a multiple of ten yuan; 100 percent
// keeps the odd five yuan. A percentage of 0 leaves the rent as it is, 1500 gives ten times the
// rent and not fifteen, and a deduction above the rent stops at 0.
it.each([
  [{ type: SchemeRule.percent, percent: 95 }, 222_000],
  [{ type: SchemeRule.percent, percent: 100 }, 234_500],
  [{ type: SchemeRule.percent, percent: 0 }, 234_500],
  [{ type: SchemeRule.percent, percent: 1500 }, 2_345_000],
  [{ type: SchemeRule.plus, price: 5000 }, 239_500],
  [{ type: SchemeRule.minus, price: 240_000 }, 0],
])('works out a scheme on a rent of 2345: %o', (scheme, rent) => {
  expect(schemeRent(234_500, scheme)).toBe(rent)
})

// An emptied commission amount must go out as null, an emptied scheme price as 0. `toEqual` passes
// over undefined but not null, so a null for the percentage, which this form never had, would
// fail.
it('takes away the amounts that were emptied in a commission and a scheme, and no others', () => {
  const commissionSchemeForm = { settlementMethod: 1, amount: 50_000, redEnvelopeAmount: undefined }
  const rentSchemeList = [{ ...toggleScheme([], 3)[0]!, type: SchemeRule.plus, price: undefined }]
  const sent = withSentPrices({ ...blankPrices(), commissionSchemeForm, rentSchemeList })
  expect(sent.commissionSchemeForm).toEqual({ settlementMethod: 1, amount: 50_000, redEnvelopeAmount: null })
  expect(sent.rentSchemeList).toMatchObject([{ price: 0 }])
})

it('keeps the schemes in order, and one of them the default', () => {
  // `reduce` also hands its index and the array to `toggleScheme`, so a third parameter there
  // would be filled by accident.
  const after = (...periods: number[]) =>
    periods.reduce(toggleScheme, []).map(({ periodMonth, isDefault }) => [periodMonth, isDefault])
  expect(after(12, 3)).toEqual([
    [3, 0],
    [12, 1],
  ])
  // Toggling 12 a second time removes it. It was the default, so the mark passes to the first
  // scheme left, 3.
  expect(after(12, 3, 6, 12)).toEqual([
    [3, 1],
    [6, 0],
  ])
})

it('lets each period of base prices begin the day after the one before', () => {
  const month = (number: number, last: number) => ({
    timeType: PeriodType.dated,
    beginTime: `2027-0${number}-01`,
    endTime: `2027-0${number}-${last}`,
    price: 100,
  })
  const other = { timeType: PeriodType.other, beginTime: '', endTime: '', price: 0 }
  const periods = [month(1, 31), month(2, 28), month(3, 31), other]
  // The dated periods after the first give way to one that begins the day after 2027-01-31 and has
  // no end or price yet; the undated one stays last.
  const restarted = [periods[0], { timeType: PeriodType.dated, beginTime: '2027-02-01', endTime: '' }, other]

  expect(restartAfter(periods, 0)).toEqual(restarted)
  expect(removePeriod(periods, 1)).toEqual(restarted)
  // Without the first period there is none before to continue from, so the rest stay as they are.
  expect(removePeriod(periods, 0)).toEqual(periods.slice(1))
  expect(periodRefusal(restartAfter(periods, 0))).toBe('请完善结束时间')
  // A price of 0 is where the two checks differ: `periodRefusal` objects, `periodsProblem` lets it
  // pass.
  const free = [{ ...month(1, 31), price: 0 }, other]
  expect([periodRefusal(free), periodsProblem(free)]).toEqual(['请完善底价', ''])
})

it('numbers rooms, and notices when two get the same number', () => {
  expect(roomNumbers(9, 2, { roomNoPrefix: 'A', isFloorLeadingZero: 1 })).toEqual(['A0901', 'A0902'])
  // Only the room's part of the number avoids the digit 4; the floor keeps its own.
  expect(roomNumbers(4, 4, { isExcludeFour: 1 })).toEqual(['401', '402', '403', '405'])
  // Rooms 1 to 39 hold 35 numbers without a 4, so index 34 is 39, and the next jumps over all the
  // forties to 50.
  expect(roomNumbers(1, 45, { isExcludeFour: 1 }).slice(34, 37)).toEqual(['139', '150', '151'])
  // Room 101 on floor 1 and room 01 on floor 11 both read 1101. With a leading zero the first
  // becomes 01101.
  expect(repeatedNumber(planFloors(Array(11).fill(101), {}))).toBe('1101')
  expect(repeatedNumber(planFloors(Array(11).fill(101), { isFloorLeadingZero: 1 }))).toBeUndefined()
  expect(nextRoomName(['A', 'C'])).toBe('D')
})

it('starts a room from what the company has set, and from its own settings for the rest', () => {
  const fields = mergeFields(houseFieldDefaults, {
    houseBizMode: { list: [4, 5] },
    commission: { default: { settlementMethod: 1, amount: 19.99 } },
    subRoom: { roomName: { genWay: 2 }, roomLevel: { default: 1 }, tag: { list: [12, 99] } },
  })
  const choices = { tags: [{ id: '12', name: '独卫' }], levels: [{ id: 'plain', name: '经济型' }] }
  // Two codes are set but one mode comes out, because a code without an entry in `businessModes`
  // is dropped.
  expect(offeredModes(fields).map(({ name }) => name)).toEqual(['加盟(半托)'])
  // Level 1 matches no choice, so the first level is taken; the area has no preset and falls back
  // to 15. Tag 12 matches the id '12' as text, 99 matches none, and 19.99 yuan become 1999 fen.
  expect(presetRoom(fields, choices, ['1', '2'], '2027-01-01')).toMatchObject({
    roomName: '3',
    roomLevel: 'plain',
    houseArea: 15,
    tagList: ['独卫'],
    isCommission: 1,
    commissionSchemeForm: { amount: 1999 },
  })
})

// The same short identity number is refused in a filing city and ignored elsewhere. A malformed
// licence is reported before the missing organization name.
it.each([
  [filingCities[0]!, { idCard: '123', organizationName: '青禾' }, '请输入正确身份证号!'],
  ['elsewhere', { idCard: '123', organizationName: '青禾' }, ''],
  ['elsewhere', { businessLicense: '91-33' }, '统一社会信用代码仅支持输入字母和数字'],
  ['elsewhere', {}, '请输入核验机构名称'],
  [ENTERPRISE_CITY, {}, '请输入企业名称'],
])('asks of a filing what its city asks: %s %o', (cityId, typed, problem) => {
  const form = { ...blankFiling(), cityId, ...typed }
  expect(problemOf(form, filingRules(form, { organizationName: { required: 1 } }))).toBe(problem)
})

it('asks for the pictures of a new house after its papers', () => {
  // The six names share one setting and stand in `fields` back to front, so the order of the
  // messages can come only from `moreRules`.
  const [initDecorationType, propertyNo, checkCode, label, picVideoList, comment] = Array(6).fill({ required: 1 })
  const fields = { comment, picVideoList, label, checkCode, propertyNo, initDecorationType }
  expect(moreRules(blankNewHouse(), fields, true).map(({ message }) => message)).toEqual([
    '请选择初始装修!',
    '请输入产权编号!',
    '请输入房源核验码!',
    '请输入房源标签!',
    '请上传公区图片!',
    '请输入备注!',
  ])
})

it('asks for the rent of a new room before the texts that stand below it', () => {
  const fields = { actualPrice: { required: 1 }, subRoom: { title: { required: 1 } } }
  expect(problemOf(blankNewRoom(), newRoomRules(blankNewRoom(), fields, []))).toBe('请输入出租价格!')
})

// An optional owner may stay blank, but one filled field makes the others due.
it.each([
  [{}, false, ''],
  [{ name: '王五' }, false, '请填写完整的产权人信息'],
  [{ name: '王五', phone: '123', idNo: '1' }, true, '请输入电话'],
])('takes an owner whole or not at all: %o', (typed, areRequired, problem) => {
  const owner = { ...blankOwner(), ...typed }
  expect(problemOf({ owners: [owner] }, ownerRules(owner, 0, areRequired))).toBe(problem)
})

// The zeros matter: a lowest rent, a fee or a code of 0 is a value and must not be lost as if it
// were empty. Goods are also sent as a list of their ids.
it.each([250_000, 0])('sends a room type back as it came, also with a lowest rent of %i', basePrice => {
  const kept = {
    ...{
      name: 'A',
      area: 30,
      innerArea: 25,
      propertyFees: 0,
      priceMode: 2,
      pricePerSquareMeter: 9000,
      basePrice,
    },
    ...{ rentalPrice: 280_000, viewType: 0, waterType: 1, electricityType: 0, orientation: 0, genderRequire: 2 },
    ...{
      tagList: ['tag-id'],
      receptionRequireIdList: ['rule-id'],
      goodsList: [{ id: 'bed', name: '床', quantity: 2 }],
    },
    otherExpensesList: [{ id: 'fee', price: 1010 }],
  }
  const type = { ...kept, id: 't', picList: [], priceRuleList: [], rentSchemeList: [] } as unknown as RoomType
  expect(toSentRoomType(roomTypeFormOf(type), 'project', type)).toMatchObject({ ...kept, goodList: ['bed'] })
})

it('leaves out a company that neither the project nor its form names, but not one that was emptied', () => {
  // The project has a name and the form has none, so the name was emptied and is sent as ''.
  // Fields blank in both become undefined, which `toEqual` takes as absent.
  const sent = { ...blankCompany(), ...untoldCompany({ ...blankCompany(), companyName: '星河公寓' }, blankCompany()) }
  expect(sent).toEqual({ companyName: '' })
})
