/*
 * Runs the check-in rules on small made-up forms and records, with no component rendered. Most
 * forms start from newForm and get their changes spread over it, then go through
 * registrationRules, toPayload or the fee functions. Records are partial objects cast to their
 * type, holding little more than what the tested functions read. Together the tests cover the
 * first message a user gets, the way from record to form and back, and how fees follow a stay.
 */
import { expect, test } from 'vitest'
import { toRecord } from '@/areas/handover/rules/record'
import type { HouseFee } from '@/areas/houses/rules/prices'
import type { FileRecord } from '@/core/api/files'
import { formatDate } from '@/core/date'
import type { CheckInRecord } from '../api'
import { registrationRules } from './checks'
import { fromStayFields, usualFields, usualStayFields, type CheckInFields } from './fields'
import {
  carriedFees,
  carriedOver,
  fromRecord,
  moveFees,
  newForm,
  settledBy,
  withHouseFees,
  type CheckInForm,
} from './form'
import { toPayload } from './payload'
import { ageOn, fromOccupant, timeOfDay, toOccupant, type Person } from './person'
import { occupantOf } from './record'

/**
 * Handed to the functions in place of the clock. Expected ages and fee days are worked out from
 * it, so moving it means working them out again.
 */
const TODAY = '2040-03-17'
const required = { required: 1 }

/**
 * Starts from a registration that passes, so that a message can be traced to what the case
 * changed. `person` is merged into the filled-in occupant, while `changes` comes last and replaces
 * whole fields.
 */
function firstFailure(
  changes: Partial<CheckInForm>,
  person: Partial<Person> = {},
  settings: Partial<CheckInFields> = {},
) {
  const fields = { ...usualFields(), ...settings }
  const blank = newForm(fields, TODAY, { empId: 'e1', name: '王' })
  // The zeros for deposit and prePayDays count as filled in, since only null, undefined and '' are
  // empty.
  const form: CheckInForm = {
    ...{ ...blank, house: { houseId: 'h', housePid: 'h', fullAddress: '' }, price: 1, deposit: 0 },
    ...{ settlementDay: 1, settlementMonth: 1, prePayDays: 0 },
    person: { ...blank.person, name: '沈佳宜', phone: '13612345678', ...person },
    ...changes,
  }
  // `Object(value)` turns null and undefined into an empty object, so a path through something
  // missing ends in undefined instead of throwing.
  const valueAt = (path: string) => path.split('.').reduce<unknown>((value, key) => Object(value)[key], form)
  // Section entries have no field and are dropped. A rule with a `test` fails when that returns
  // false, one without when its value is empty; the first failure in list order gives the message.
  return registrationRules(form, fields)
    .filter(rule => 'field' in rule)
    .find(({ field, test }) => (test ? !test(form) : (valueAt(field) ?? '') === ''))?.message
}

/**
 * `contractId` has to equal the contract's `bizId`, or contractOf finds nothing and the period
 * goes unchecked.
 */
const underContract = (begin: string, end: string): Partial<CheckInForm> => ({
  contracts: [{ bizId: 'c', beginTime: timeOfDay(begin), endTime: timeOfDay(end) } as never],
  contractId: 'c',
})
const moving = fromStayFields(usualStayFields())
/**
 * Requires a profession too, which is asked for before the account. The enterprise case is still
 * told about the account first, which shows that a company is not asked for a profession.
 */
const withAccount = fromStayFields({ ...usualStayFields(), paymentType: required, profession: required })

/**
 * Used with and without an `id`: the same stars pass for a recorded person and are refused for a
 * new one.
 */
const masked = '330102********3045'
// Undefined means that nothing is missing. The case with two gaps, contract and name, pins the
// order of the rules. The last two cases differ in the way of paying: settling by itself excuses a
// missing rent month by month, but not at `periodMonth` 99.
test.each<[string | undefined, Parameters<typeof firstFailure>]>([
  [undefined, [{}, { idNo: '330102 19920508 3045' }]],
  ['请选择所属合同', [{ contracts: [{} as never] }, { name: '' }]],
  ['入住日期不在所属合同的周期内', [{ ...underContract('2040-04-01', '2041-03-31') }]],
  ['预计离房日期不能晚于所属合同的结束日期', [{ ...underContract(TODAY, '2040-06-30'), endTime: '2040-07-01' }]],
  ['请输入证件号码', [{ templateId: 't' }]],
  ['请输入正确的证件号码', [{}, { idNo: '330102199205083046' }]],
  ['请输入正确的证件号码', [{}, { idNo: masked, certificate: { number: masked } }]],
  [undefined, [{}, { id: 'o1', idNo: masked, certificate: { number: masked } }]],
  [undefined, [{}, { maritalStatus: 0 }, { checkInMoreInfo: { marriage: required } }]],
  ['请完善更多信息', [{}, {}, { checkInMoreInfo: { people: required } }]],
  ['请选择预计离房日期', [{ periodMonth: 99 }]],
  [undefined, [{ price: undefined, contractId: 'c', priceBearPercent: 0 }]],
  ['请填写入住租金', [{ price: undefined, priceBearPercent: 0 }]],
  ['请输入姓名!', [{}, { name: '' }, moving]],
  ['请输入证件号!', [{}, {}, moving]],
  ['请选择账号类型!', [{}, { customerType: 2, managerName: '何', idNo: '91330106MA2CFXXX0B' }, withAccount]],
  ['请选择结束日期!', [{ isAutoSettlement: 0 }, { idNo: '330102199205083045' }, moving]],
  [undefined, [{ isAutoSettlement: 1, price: undefined }, { idNo: '330102199205083045' }, moving]],
  [
    '请填写入住租金',
    [
      { isAutoSettlement: 1, periodMonth: 99, endTime: '2040-06-30', price: undefined },
      { idNo: '330102199205083045' },
      moving,
    ],
  ],
])('a registration is told: %s', (message, given) => expect(firstFailure(...given)).toBe(message))

test('the ethnic group and the native country keep apart on their way out and back', () => {
  const person = { ...newForm(usualFields(), TODAY).person, nationality: '汉族', birthday: '2000-03-18' }
  // The names cross on the way out: the form's `nationality` becomes the occupant's `nation`, and
  // its `nation` becomes `country`. '中国' comes from the blank form.
  const occupant = toOccupant(person, TODAY)
  expect(occupant).toMatchObject({ nation: '汉族', country: '中国', age: 39 })
  const { nationality, nation, birthday, photos } = person
  expect(fromOccupant(occupant)).toMatchObject({ nationality, nation, birthday, photos })
  // A year counts from the birthday itself: 39 on 2040-03-17, 40 a day later.
  expect(ageOn('2040-03-18', person.birthday)).toBe(40)
})

test('what was entered for another account, or before the contract bore the rent, stays behind', () => {
  const blank = newForm(usualFields(), TODAY)
  // Holds a bank beside `paymentType` 2, and a typed rent beside a contract, as if both had been
  // entered before the choice was changed.
  const form = {
    ...{ ...blank, house: { houseId: 'h', housePid: 'h', fullAddress: '' }, price: 300000, contractId: 'c' },
    person: { ...blank.person, paymentType: 2, paymentNo: '13612345678', bank: '工商银行' },
  }
  // With a contract, a share of 0 means that the occupant bears no rent, so the typed 300000 is
  // not sent.
  expect(toPayload({ ...form, priceBearPercent: 0 }, TODAY)).toMatchObject({
    price: undefined,
    perfectInfo: { bank: '' },
  })
  // At a share other than 0 the same rent goes out unchanged.
  expect(toPayload({ ...form, priceBearPercent: 5000 }, TODAY).price).toBe(300000)
})

test('papers of a kind that no form shows stay with the person', () => {
  // Kind 1 has a slot among the photos, kind 9 has none. Emptying the photos therefore removes f1
  // and has to keep f9.
  const fileList = [1, 9].map(subBizType => ({ id: `f${subBizType}`, bizType: 2, subBizType }) as FileRecord)
  const person = fromOccupant({ name: '林小满', phone: '', idNo: '', fileList })
  expect(toOccupant(person, TODAY).fileIds).toEqual(['f1', 'f9'])
  expect(toOccupant({ ...person, photos: {} }, TODAY).fileIds).toEqual(['f9'])
})

test('a person whom the profile leaves out is taken from the record itself', () => {
  // `perfectInfo` is empty, so name, phone and emergency contact can come only from the record's
  // own fields.
  const record = { perfectInfo: {}, annexList: [], name: '沈佳宜', phone: '13612345678', emergencyName: '沈母' }
  expect(fromOccupant(occupantOf(record as unknown as CheckInRecord))).toMatchObject({
    ...{ name: '沈佳宜', phone: '13612345678', idNo: '' },
    emergencyList: [{ name: '沈母', phone: '' }, { name: '' }],
  })
})

test("the company's usual fees are set in yuan, and charged in fen", () => {
  // 60.5 yuan become 6050 fen. The fee without an amount has to stay undefined and not turn into
  // 0, or feeRules would take it for complete.
  const otherExpenses = [{ feeSubjectId: 'service', feeAmount: 60.5 }, { feeSubjectId: 'open' }]
  const { otherFeeList } = newForm({ ...usualFields(), otherExpenses }, TODAY)
  expect(otherFeeList.map(({ feeAmount }) => feeAmount)).toEqual([6050, undefined])
})

test('a refused check-in goes back with what the form leaves out and empties, but not with the handover of another record', () => {
  // `deduction` is no field of the form; it gets back into the payload through `refused`, where
  // fromRecord keeps the whole record.
  const saved = {
    id: 's',
    name: '林小满',
    phone: '',
    houseId: 'h',
    beginTime: timeOfDay(TODAY),
    signTime: timeOfDay(TODAY),
    endTime: timeOfDay('2040-09-16'),
    deduction: 2,
  }
  // carriedOver and fromRecord map over the people and the fees, so these lists have to be there
  // even when empty.
  const lists = { perfectInfo: {}, annexList: [], togetherPersonList: [], otherFeeList: [] }
  const fields = usualFields()
  const form = { ...newForm(fields, TODAY), ...fromRecord({ ...saved, ...lists } as unknown as CheckInRecord, fields) }
  // Stands for a handover taken from elsewhere, whose id must not be sent along.
  form.delivery = { ...toRecord(), id: 'd' }
  // The saved record still has an end, so the emptied day has to go out as null to override it.
  form.endTime = ''
  const sent = toPayload(form, TODAY)
  expect(sent).toMatchObject({ id: 's', deduction: 2, endTime: null })
  expect(sent.propertyDelivery?.id).toBeUndefined()
})

test('fees follow the days of the stay, unless they have days of their own', () => {
  const span = (begin: string, end: string) => ({ beginTime: timeOfDay(begin), endTime: timeOfDay(end) })
  const own = span('2040-04-01', '2040-04-30')
  const after = { beginTime: '2040-03-20', endTime: '2040-06-19' }
  const over = span(TODAY, '2040-03-19')
  // Before the move the stay has no end, so its last day is its first. The first fee matches both
  // and takes on the new days. The last one ended on 2040-03-19, before the new beginning on
  // 2040-03-20, and is returned as it was.
  expect(moveFees([span(TODAY, TODAY), own, over], { beginTime: TODAY, endTime: '' }, after)).toEqual([
    span(after.beginTime, after.endTime),
    own,
    over,
  ])
  const later = { ...after, beginTime: '2040-04-10' }
  // A fee of a single day runs with the stay and moves to 2040-04-10 whole. The other began on
  // 2040-04-01, before the new beginning, so its start is pulled up while its own end stays.
  expect(moveFees([span('2040-03-20', '2040-03-20'), own], after, later)).toEqual([
    span('2040-04-10', '2040-04-10'),
    span('2040-04-10', '2040-04-30'),
  ])
})

// Amounts are in fen. In the second case 1,200,000 for six months is 200,000 a month, so ten
// percent is 20,000. Fees charged with the rent, `periodMonth` 100, are multiplied by six:
// 120,000, and 30,000 for the fixed 5,000. In the last two cases the stay has no rent of its own,
// so the percentage is taken of the house's 300,000.
test.each<[Partial<CheckInForm>, number[]]>([
  [{ price: 200_000 }, [20_000, 20_000, 20_000, 5000]],
  // All six months at once.
  [{ price: 1_200_000, periodMonth: 99 }, [20_000, 120_000, 20_000, 30_000]],
  // The rent that was typed for another house is out of sight.
  [{ price: 200_000, isAutoSettlement: 1 }, [30_000, 30_000, 30_000, 5000]],
  [{ price: 200_000, contractId: 'c', priceBearPercent: 0 }, [30_000, 30_000, 30_000, 5000]],
])('what a house charges besides the rent of %j', (terms, amounts) => {
  const house = { houseId: 'h', housePid: 'h', fullAddress: '', actualPrice: 300_000 }
  const days = { beginTime: '2040-03-01', endTime: '2040-08-31' }
  const stay = { ...newForm(usualFields(), TODAY), ...days, house, ...terms }
  const fees = [
    ...[1, 100, 101].map(periodMonth => ({ feeSubjectId: `${periodMonth}`, type: 2, percent: 10, periodMonth })),
    { feeSubjectId: 'fixed', type: 1, price: 5000, periodMonth: 100 },
  ] as HouseFee[]
  expect(withHouseFees(stay, [], fees).map(({ feeAmount }) => feeAmount)).toEqual(amounts)
})

test('a move takes over what the old stay would still have been charged', () => {
  // Paid monthly unless told otherwise; 99 stands for paid once. A fee with equal first and last
  // day runs with the stay.
  const fee = (feeSubjectId: string, begin: string, end: string, periodMonth = 1) => ({
    ...{ feeSubjectId, periodMonth, beginTime: timeOfDay(begin), endTime: timeOfDay(end) },
  })
  const otherFeeList = [
    fee('with the stay', '2040-03-01', '2040-03-01'),
    fee('to its planned end', '2040-03-01', '2040-06-30'),
    fee('from April', '2040-04-01', '2040-06-30'),
    fee('until May', '2040-03-10', '2040-05-31'),
    fee('over', '2040-03-01', '2040-03-15'),
    fee('paid once', '2040-03-01', '2040-03-01', 99),
    fee('deposit', '2040-03-01', '2040-03-01', 99),
  ]
  const stay = { otherFeeList, endTime: timeOfDay('2040-06-30') }
  const carried = carriedFees(stay, '2040-03-18', fee => fee.feeSubjectId === 'deposit')
  // The new stay begins on 2040-03-18. Fees without an end of their own, or with the old stay's
  // planned end, get their first day as their last, so that they run with the new stay. "until
  // May" keeps its end. "over" has ended by then, and "paid once" is dropped because it is no
  // deposit.
  expect(carried.map(one => [one.feeSubjectId, formatDate(one.beginTime), formatDate(one.endTime)])).toEqual([
    ['with the stay', '2040-03-18', '2040-03-18'],
    ['to its planned end', '2040-03-18', '2040-03-18'],
    ['from April', '2040-04-01', '2040-04-01'],
    ['until May', '2040-03-18', '2040-05-31'],
    ['deposit', '2040-03-18', '2040-03-18'],
  ])
})

test('whoever once moved by an application has no way of settling on record, and goes on month by month', () => {
  // Has no `periodMonth`, for which carriedOver puts in the monthly way.
  const record = {
    annexList: [],
    perfectInfo: { name: '沈佳宜', profession: '0' },
    togetherPersonList: [],
    settlementDay: 5,
  }
  const form: CheckInForm = {
    ...{ ...newForm(moving, TODAY), ...carriedOver(record as unknown as CheckInRecord, moving) },
    ...{ isAutoSettlement: 1, house: { houseId: 'h', housePid: 'h', fullAddress: '' }, delivery: toRecord() },
  }
  const sent = { periodMonth: 1, settlementDay: 5, price: undefined, propertyDelivery: {} }
  expect(toPayload(form, TODAY)).toMatchObject({ ...sent, professionName: 'IT（计算机/互联网/通讯）' })
  const automatic = { settlementMode: { default: 2 }, settlementDay: { default: 15 } }
  // Paid at once until now, with 5 as the recorded settlement day.
  const paidAtOnce = { ...record, periodMonth: 99 } as unknown as CheckInRecord
  // Settling automatically puts the department's day 15 before the recorded 5, and turns 99 into
  // monthly.
  expect(settledBy(automatic, paidAtOnce)).toMatchObject({ periodMonth: 1, settlementDay: 15 })
  const byHand = { ...automatic, settlementMode: { default: 1 } }
  // Settled by hand, a recorded day would win; 15 is used here because there is none.
  expect(settledBy(byHand, { ...paidAtOnce, settlementDay: undefined }).settlementDay).toBe(15)
  form.delivery!.comment = '钥匙两把'
  expect(toPayload(form, TODAY).propertyDelivery).toMatchObject({ comment: '钥匙两把', sceneType: 1 })
})
