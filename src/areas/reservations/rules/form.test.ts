/*
 * Checks the rules of the reservation form and its neighbours on plain objects, with nothing
 * mounted or requested. Most form cases start from one `filled` form that passes and change just
 * what the case is about, so a message can be traced to that change. `problemOf` turns rules into
 * the first message that applies, or an empty string. The conversions go from a stored record
 * through the form to the payload.
 */
import { expect, test } from 'vitest'
import type { BookRecord, SavedReservation } from '../api'
import { problemOf, type FormRule } from '@/components/form/useForm'
import { usualFields } from './fields'
import {
  emptyForm,
  formRules,
  fromRecord,
  isInvited,
  termsRules,
  toPayload,
  toTermsEdit,
  type BookForm,
  type Holder,
  type HolderForm,
  type TermsForm,
} from './form'
import { orderRefusal } from './menu'
import { timeToPayText, withVouchers } from './record'

const holder: Holder = {
  ...{ name: '林小满', phone: '13711112222', gender: 2, certificateNo: '', domicileAddress: '', photos: {} },
}
/**
 * A deposit of 0 passes here because `bookType` is 1; with 2, the online kind, the same 0 is
 * refused. Both days are empty, which the terms tests rely on.
 */
const filled: BookForm = {
  ...emptyForm(),
  ...{ holder, bookType: 1, invites: false, templateId: '', otherExpenseList: [] },
  ...{ fullAddress: '云栖雅苑', money: 0, signDate: '', preSignDate: '' },
}

test.each<[Partial<Holder>, string, Partial<BookForm>?]>([
  [{}, ''],
  [{}, '请填写定金', { bookType: 2 }],
  [{ name: '林' }, '姓名长度不够，请重新输入'],
  [{ phone: '137****2222' }, '手机号码输入错误!'],
  [{ phone: '137****2222' }, '', { resubmit: 1 }],
  [{ certificateNo: 'E1234' }, '请选择证件类型'],
  [{ certificateNo: 'E1234', certificateType: 1 }, '请输入正确证件号'],
  [{ certificateNo: '330102********3045', certificateType: 1 }, '请输入正确证件号'],
  [{ certificateNo: '330102********3045', certificateType: 1 }, '', { resubmit: 1 }],
])('checks %o', (change, message, others) => {
  // `others` is spread last, so a case can also change the form around the holder, such as
  // `resubmit`, which lets masked numbers through.
  const form = { ...filled, holder: { ...holder, ...change }, ...others }
  // Entries with only a `section` have no field to check, so they are dropped before `problemOf`
  // sees the list.
  const rules = formRules(form, usualFields()).filter((rule): rule is FormRule<HolderForm> => 'field' in rule)
  expect(problemOf<HolderForm>(form, rules)).toBe(message)
})

test('takes back an agreed amount that was emptied, and sends a refused reservation anew with all that it held', () => {
  // The time is a whole second, so nothing is lost when `fromRecord` turns it into text and
  // `toPayload` turns it back.
  const refused = { id: 'r1', money: 100, bookType: 1, practicalTime: 1_700_000_000_000, picList: [] as unknown }
  const record = { ...refused, certificateNo: '', agreePrice: 5000, subsidyPrice: 300 } as unknown as BookRecord
  // The 5000 now survives only within `refused`, which `toPayload` spreads first; the expected
  // empty string proves that the emptied field wins over it.
  const form = { ...filled, ...fromRecord(record), agreePrice: undefined }
  expect(toTermsEdit('r1', form)).toMatchObject({ agreePrice: '', agreeDepositMonth: undefined })
  expect(toPayload(form)).toMatchObject({
    ...{ originalBookId: 'r1', resubmit: 1, subsidyPrice: 300, agreePrice: '' },
    practicalTime: refused.practicalTime,
  })
})

test.each<[string, number, boolean, Partial<SavedReservation>, boolean]>([
  ['a deposit to be paid online', 2, false, { h5PayUrl: 'pay' }, true],
  ['a deposit that staff have taken', 1, false, { h5PayUrl: 'pay' }, false],
  ['an agreement that is out', 1, true, { signUrl: 'sign', isSendEcontract: 1, h5PayUrl: 'pay' }, true],
  ['an agreement that is still held back', 1, true, { signUrl: 'sign', isSendEcontract: 0 }, false],
])('knows whether to invite the tenant: %s', (_name, bookType, invites, saved, expected) => {
  expect(isInvited({ bookType, invites }, saved as SavedReservation)).toBe(expected)
})

test('asks for the length of the stay when the house is under a lock', () => {
  // The day is given and no setting requires the stay, so the lock alone makes the difference.
  const problem = (isLocked: boolean) =>
    problemOf<TermsForm>({ ...filled, signDate: '2030-01-01' }, termsRules(usualFields(), { isLocked }))
  expect([problem(false), problem(true)]).toEqual(['', '请输入预计入住时长'])
})

test('asks an edit for the day of the contract before that of the move', () => {
  const fields = { ...usualFields(), predictContractDate: { required: 1 } }
  // Both days are required and empty, so the message shows which rule comes first.
  const problem = (isEdit: boolean) => problemOf<TermsForm>(filled, termsRules(fields, { isEdit }))
  expect([problem(false), problem(true)]).toEqual(['请选择预计入住日期', '请选择预计签约日期'])
})

test('invites to pay only with more than three whole minutes left', () => {
  // 239 is one second short of four minutes and counts as three.
  expect([240, 239, 0].map(timeToPayText)).toEqual([expect.stringContaining('4分钟'), undefined, ''])
})

test('shows approvers the vouchers that come beside the pictures, and each once', () => {
  const file = (id: string, subBizType?: number) => ({ id, origin: id, subBizType })
  // The voucher `paid` comes twice, once without a type; the typed one from `picList` is kept. A
  // list that is null counts as empty.
  const sent = { picList: [file('card', 3), file('paid', 1)], bookVoucherList: [file('paid')], refundVoucherList: null }
  expect(withVouchers(sent).picList).toEqual([file('card', 3), file('paid', 1)])
  expect(withVouchers({ refundVoucherList: [file('back')] }).picList).toEqual([file('back', 2)])
})

test('lets staff collect, but not invite, once a signing that comes first was cancelled', () => {
  // Both calls get the same booking, so the refusal depends on the action alone; an empty string
  // means it is allowed.
  const booking = { bookStatus: 1, paySignDecision: 2, isSign: 0, isCancelSign: 1 }
  expect([orderRefusal('collection', booking), orderRefusal('tenantCollection', booking)]).toEqual([
    '',
    expect.stringContaining('未签署'),
  ])
})
