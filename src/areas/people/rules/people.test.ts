import { expect, test } from 'vitest'
import { payeeFilledFrom, payeeLayouts, payeeRules, quitPayeeLimits, type PayeeField } from './payee'
import { otherFiles, photoFiles, photoRules, photoSchemes, photosFromFiles } from './photos'

const must = { required: 1 }
const quitPayee = {
  paymentName: '王芳',
  paymentPhone: '13800000009',
  paymentIdType: 1,
  paymentIdNo: '1',
  paymentType: 1,
  paymentNo: '6222',
  bank: '中国银行',
}

test.each([
  ['complete', {}, undefined],
  ['a long number before all else', { paymentName: '', paymentIdNo: '1'.repeat(19) }, '身份证号不能超过18位'],
  ['a credit code with a hyphen', { paymentIdType: 5, paymentIdNo: '91-3' }, '统一社会信用代码仅支持输入字母和数字'],
  ['a name of blanks', { paymentName: ' ' }, '请输入收款人姓名!'],
  ['a wrong phone', { paymentPhone: '138' }, '收款人电话格式错误!'],
  ['no kind of account', { paymentType: 0 }, '请输入收款账号类型!'],
  ['a card without its bank', { bank: '' }, '请输入所属银行!'],
  ['Alipay without a bank', { paymentType: 2, bank: '' }, undefined],
])('the payee of a quit: %s', (_, changes, message) => {
  const { required } = quitPayeeLimits({
    paymentName: must,
    paymentPhone: must,
    paymentIdType: must,
    paymentType: must,
  })
  expect(payeeRules({ ...quitPayee, ...changes }, payeeLayouts.quit, required)[0]?.message).toBe(message)
})

test('where only bank cards are paid to, another kind of account can still become one', () => {
  const lockedOf = (paymentType: number) => quitPayeeLimits({ paymentType: { unEditable: 1 } }, { paymentType }).locked
  expect([lockedOf(1), lockedOf(2)]).toEqual([['accountType'], []])
})

test.each([
  ['the same person', { name: '王芳', accountNo: '6222', phone: '' }, ['13800000009', '330', '6222', '中国银行', 1]],
  ['another person', { name: '李雷', accountType: 2, accountNo: '139' }, ['', '', '139', '', 1]],
  ['another account of the same person', { accountType: 1, accountNo: '6333' }, ['13800000009', '330', '6333', '', 1]],
  ['a bank alone', { accountNo: '6333', bank: '招商银行' }, ['13800000009', '330', '6333', '招商银行', 1]],
])('a payee filled in from an application of %s', (_, source, expected) => {
  const present = { name: '王芳', phone: '13800000009', idType: 1, idNo: '330', accountNo: '6222', bank: '中国银行' }
  const { phone, idNo, accountNo, bank, idType } = { ...present, ...payeeFilledFrom(present, { idType: 0, ...source }) }
  expect([phone, idNo, accountNo, bank, idType]).toEqual(expected)
})

test.each<[object, PayeeField[], string | undefined]>([
  [{ payeeType: 2, idNo: '91-3' }, [], '营业执照号仅支持输入字母和数字'],
  [{ payeeType: 2 }, ['idNo'], '请输入营业执照'],
  [{ payeeType: 1 }, ['idNo'], '请输入身份证号'],
  [{ payeeType: 1, payeePhone: '' }, [], undefined],
  [{ payeeType: 1, payeePhone: '12' }, [], '电话格式错误'],
])('the payee of an application: %o', (record, required, message) => {
  expect(payeeRules(record, payeeLayouts.application, required)[0]?.message).toBe(message)
})

const file = (id: string, bizType: number, subBizType: number) => ({ id, origin: id, bizType, subBizType })

test("a reservation's photos are sent under the contract's codes", () => {
  const stored = [file('front', 12, 3), file('back', 12, 4), file('a', 12, 6), file('b', 12, 6), file('voucher', 4, 3)]
  const photos = photosFromFiles(stored, photoSchemes.reservation)
  expect(photoFiles(photos, photoSchemes.person).map(({ id, subBizType }) => `${id} ${subBizType}`)).toEqual([
    'front 1',
    'back 2',
    'a 4',
    'b 4',
  ])
  // They keep their codes there.
  const { front, others } = photosFromFiles(stored, photoSchemes.person)
  expect([front?.[0]?.id, others?.length, otherFiles(stored, photoSchemes.person).length]).toEqual(['front', 2, 1])
})

test('asks only for the photos that the holder has and the company shows', () => {
  const settings = { idzhengPng: must, idfanPng: { ...must, isShow: 0 }, businessLicensePng: must }
  const messages = (scheme: keyof typeof photoSchemes) =>
    photoRules<{ photos: object }>('photos', photoSchemes[scheme], settings).map(rule => rule.message)
  expect([messages('person'), messages('enterprise')]).toEqual([['请上传身份证人像面'], ['请上传统一社会信用代码']])
})
