import { expect, it } from 'vitest'
import { reactive } from 'vue'
import type { FileRecord } from '@/core/api/files'
import type { IdentityPhotos } from '../rules/photos'
import { personIn, usePerson, type Held } from './usePerson'

interface Person {
  name: string
  phone: string
  certificateNo: string
  birthday?: string
  paymentNo?: string
  paymentType?: number
  bank?: string
  postalAddress?: string
  photos: IdentityPhotos
  invoiceInfo?: { name: string; phone: string }
  managerName?: string
  principalIdNo?: string
  companions?: string[]
}

const fileOf = (id: string) => [{ id } as FileRecord]
const known: Partial<Person> = {
  ...{ name: '沈佳宜', phone: '13800001111', certificateNo: '330106199005011234', birthday: '1990-05-01' },
  ...{ paymentNo: '622201', paymentType: 1, bank: '工商银行', photos: { front: fileOf('card') } },
}
const other = { name: '李志强', phone: '13900002222', certificateNo: '330106198803022319' }
const card = { paymentNo: '622202', bank: '招商银行' }

function begin(record: Partial<Person> | Partial<Person>[] = known, held: Held<Person> = { typed: {} }) {
  const state = reactive(held) as Held<Person>
  const person = usePerson<Person>(state, {
    name: 'name',
    namedBy: { principalIdNo: 'managerName' },
    known: () => record,
    blank: () => ({
      ...{ name: '', phone: '', certificateNo: '', birthday: undefined, paymentNo: undefined, paymentType: undefined },
      ...{ bank: undefined, postalAddress: undefined, photos: {}, managerName: undefined, principalIdNo: undefined },
      ...{ invoiceInfo: undefined, companions: undefined },
    }),
    ofForm: ['companions'],
    photos: ['photos'],
  })
  return { state, ...person }
}

const askedIn = (form: Person) => personIn(form)!.question()

const [phone, number, account, photo] = ['手机号 尾号1111', '证件号码 尾号1234', '收款账号 尾号2201', '证件照片']
const newAccount = '收款账号 尾号2202'

it.each<[what: string, typed: Partial<Person>[], asked: string[][]]>([
  ['nothing but the name', [{ name: other.name }], [[phone, number, account, photo]]],
  ['the name and all that is known', [other, card, { photos: { front: fileOf('new') } }], []],
  ['a new account and then the name', [card, { name: other.name }], [[phone, number, photo], [newAccount]]],
  ['the name and the back of the card', [other, card, { photos: { ...known.photos, back: fileOf('b') } }], [[photo]]],
  ['a name that completes theirs', [{ name: '沈佳宜子' }], []],
  [
    'a name that shares their surname, letter by letter',
    ['沈佳', '沈', '沈立', '沈立夏'].map(name => ({ name })),
    [[phone, number, account, photo]],
  ],
  ['a name that begins as theirs does', ['沈佳', '沈佳怡'].map(name => ({ name })), [[phone, number, account, photo]]],
  ['another name, and theirs again', [{ name: other.name }, { name: '沈佳宜' }], []],
])('asks whose the details are after somebody has typed %s', (_, typed, asked) => {
  const { form, state } = begin()
  for (const patch of typed) for (const [field, value] of Object.entries(patch)) Object.assign(form, { [field]: value })
  // Also where the form was left and its draft is taken up again.
  const { question, answer } = begin(known, JSON.parse(JSON.stringify(state)) as Held<Person>)
  const questions: string[][] = []
  for (let one = question(); one; one = question()) {
    questions.push(one.words)
    answer(one, true)
  }
  expect(questions).toEqual(asked)
})

it('brings back what was cleared with the name on record, and nothing under any other', () => {
  const { form, state } = begin()
  Object.assign(form, { name: other.name })
  personIn(form)!.answer(askedIn(form)!, false)
  const blank = { certificateNo: '', birthday: undefined, paymentNo: undefined, bank: undefined, photos: { front: [] } }
  expect([{ ...form }, askedIn(form)]).toMatchObject([{ phone: '', ...blank }, undefined])
  const { form: later } = begin(known, JSON.parse(JSON.stringify(state)) as Held<Person>)
  later.name = '周立夏'
  expect([{ ...later }, askedIn(later)]).toMatchObject([{ ...blank, photos: {} }, undefined])
  later.name = known.name!
  expect([{ ...later }, askedIn(later)]).toMatchObject([known, undefined])
})

it('has under each name what was typed for it', () => {
  const { form } = begin()
  const type = (name: string) => void (form.name = name)
  type(other.name)
  form.paymentNo = card.paymentNo
  type(known.name!)
  expect(form.paymentNo).toBe(known.paymentNo)
  type(other.name)
  expect(form.paymentNo).toBe(card.paymentNo)
})

it('has what was typed for a name also when that is completed later, and asks by a name of one letter', () => {
  const { form } = begin({})
  Object.assign(form, { name: '星辰科技', ...card })
  Object.assign(form, { name: '青禾文化', paymentNo: '622203' })
  form.name = '星辰科技有限公司'
  expect(form.paymentNo).toBe(card.paymentNo)
  form.name = '青'
  expect(askedIn(form)).toMatchObject({ former: '星辰科技有限公司', now: '青' })
})

it('has the own details of whoever the form knows besides', () => {
  const { form } = begin([known, { ...other, ...card, photos: { front: fileOf('other') } }])
  form.name = other.name
  expect([{ ...form }, askedIn(form)]).toMatchObject([{ certificateNo: other.certificateNo, ...card }, undefined])
})

it('leaves what was typed before any name to the first one named', () => {
  const { form } = begin({})
  form.paymentNo = card.paymentNo
  for (const name of ['王', '王一']) form.name = name
  expect(askedIn(form)).toBeUndefined()
  for (const name of ['王', '', '李二']) form.name = name
  expect(askedIn(form)).toMatchObject({ former: '王一', now: '李二' })
})

it('has no preset in place of what was typed while a name is typed anew', () => {
  const { form } = begin({ postalAddress: '文三路1号' })
  Object.assign(form, { name: '吴海燕', postalAddress: '文三路2号' })
  for (const name of ['吴', '', '吴海琦']) form.name = name
  expect(form.postalAddress).toBe('文三路2号')
  expect(askedIn(form)).toMatchObject({ former: '吴海燕', words: ['联系地址'] })
})

it('keeps what was typed while the name on record is deleted letter by letter', () => {
  const { form } = begin(known)
  form.certificateNo = other.certificateNo
  for (const name of ['沈佳', '沈', '', other.name]) form.name = name
  expect(form.certificateNo).toBe(other.certificateNo)
  expect(askedIn(form)).toMatchObject({ former: known.name, now: other.name })
})

it('leaves a preset kind to the number that was typed before any name', () => {
  const { form } = begin({ paymentType: 1 })
  form.paymentNo = card.paymentNo
  for (const name of ['李志', other.name]) form.name = name
  expect(form).toMatchObject({ paymentNo: card.paymentNo, paymentType: 1 })
})

it('asks by the name of whoever signs about their details', () => {
  const { form } = begin({ ...known, managerName: '张三', principalIdNo: 'E12345' })
  form.managerName = '王五'
  expect(askedIn(form)).toMatchObject({ former: '张三', now: '王五', words: ['证件号码 尾号2345'] })
})

it('has what an identity number tells for as long as it stands there', () => {
  const { form } = begin()
  form.certificateNo = other.certificateNo
  personIn(form)!.keep({ birthday: '1988-03-02' })
  form.certificateNo = other.certificateNo
  expect(form.birthday).toBe('1988-03-02')
  form.certificateNo = 'E12345678'
  expect(form.birthday).toBe(known.birthday)
})

it('leaves a birthday on record with its own number when another one is kept', () => {
  const { form } = begin()
  Object.assign(form, { certificateNo: 'E12345678', name: other.name })
  personIn(form)!.answer(askedIn(form)!, false)
  personIn(form)!.answer(askedIn(form)!, true)
  expect(form).toMatchObject({ certificateNo: 'E12345678', birthday: undefined })
})

it('leaves what was read from a card with its holder, though it was known of the former one, too', () => {
  const { form } = begin({ ...known, postalAddress: '文三路1号' })
  Object.assign(form, other)
  personIn(form)!.keep({ postalAddress: '文三路1号' })
  expect(askedIn(form)?.words).toEqual([account, photo])
})

it('takes all that a chosen one’s record tells, and an account as a whole', () => {
  const { form, take } = begin({})
  form.name = other.name
  Object.assign(form, { phone: other.phone, certificateNo: other.certificateNo, ...card, paymentType: 2 })
  const { paymentNo: _none, ...rest } = known
  take({ ...rest, phone: '' })
  expect(form).toMatchObject({
    name: known.name,
    phone: '',
    certificateNo: known.certificateNo,
    ...card,
    paymentType: 2,
  })
  expect(askedIn(form)).toMatchObject({ former: other.name, words: [newAccount] })
  take(known)
  expect([{ ...form }, askedIn(form)]).toMatchObject([known, undefined])
})

it('completes a record in the books by what is known of the same one, an account as a whole, and of nobody else', () => {
  const before = { ...known, postalAddress: '文三路1号', companions: ['周一鸣'], managerName: '张三' }
  const { form, take } = begin(before)
  const told = { phone: other.phone, paymentNo: card.paymentNo, paymentType: 2 }
  take({ name: known.name, certificateNo: '', ...told, photos: { front: [], back: fileOf('back') } })
  const photos = { front: fileOf('card'), back: fileOf('back') }
  expect(form).toMatchObject({ ...before, ...told, bank: undefined, photos })
  const { name: _name, ...blank } = begin({}).form
  for (const chosen of [other, { ...other, name: known.name }]) {
    take(chosen)
    expect([{ ...form }, askedIn(form)]).toEqual([{ ...blank, ...chosen, companions: before.companions }, undefined])
  }
})

it('has what somebody gave when they reserved, but nothing of a namesake who was chosen by mistake', () => {
  const { form, take, takeHolder } = begin({})
  const { name, paymentNo: _none, ...given } = known
  takeHolder({ name, ...given })
  for (const record of [card, { phone: other.phone }]) take({ name, ...record })
  expect(form).toMatchObject({ ...given, phone: other.phone, paymentNo: undefined })
})

it('has nothing of a namesake who was chosen before it is told who reserved', () => {
  const { form, take, takeHolder } = begin({})
  const { name, phone } = known
  take({ name, certificateNo: known.certificateNo, ...card })
  takeHolder({ name, phone, certificateNo: '330106********1234' })
  expect(form).toMatchObject({ phone, ...card })
  takeHolder({ ...other, name })
  expect(form).toMatchObject({ ...other, name, paymentNo: undefined })
})

it('knows whoever reserved in the books, though their number came masked', () => {
  const { form, take, takeHolder } = begin({})
  const { name, certificateNo, phone, photos } = known
  takeHolder({ name, certificateNo: '330106********1234', phone, photos })
  take({ name, certificateNo })
  expect(form).toMatchObject({ certificateNo, phone, photos })
})

it('has the birthday that the books tell beside the number that only the form knew', () => {
  const { form, take } = begin({ name: known.name, certificateNo: known.certificateNo })
  take({ name: known.name, certificateNo: '', birthday: known.birthday })
  expect(form).toMatchObject({ certificateNo: known.certificateNo, birthday: known.birthday })
})

it('leaves what was typed with its holder, who is then found in the books', () => {
  const { form, take } = begin({})
  Object.assign(form, { certificateNo: other.certificateNo, name: '李' }, { ...card, phone: other.phone })
  take({ name: other.name })
  expect([{ ...form }, askedIn(form)]).toMatchObject([{ ...other, ...card }, undefined])
})

const letterByLetter = (form: Person, name: string) =>
  [...name].forEach((_, index) => (form.name = name.slice(0, index + 1)))

it('knows whose details were typed first, however alike the next name begins', () => {
  const { form } = begin({})
  form.paymentNo = card.paymentNo
  letterByLetter(form, '吴海燕')
  expect(askedIn(form)).toBeUndefined()
  letterByLetter(form, '吴海英')
  expect(askedIn(form)).toMatchObject({ former: '吴海燕', now: '吴海英', words: [newAccount] })
})

it('goes on from whoever stood there last when a name is corrected', () => {
  const { form, take } = begin({})
  Object.assign(form, { name: other.name, phone: other.phone, ...card })
  take(known)
  form.name = '沈佳怡'
  expect(form).toMatchObject({ phone: known.phone, paymentNo: known.paymentNo })
  expect(askedIn(form)).toMatchObject({ former: known.name, now: '沈佳怡' })
})

it('takes a chosen one’s numbers, though some were typed before their whole name', () => {
  const { form, take } = begin({})
  Object.assign(form, { phone: other.phone, certificateNo: other.certificateNo })
  letterByLetter(form, '沈佳')
  take(known)
  expect([{ ...form }, askedIn(form)]).toMatchObject([known, undefined])
})

it('asks nothing about the papers of somebody who is named after them', () => {
  const { form } = begin({})
  form.name = '青禾文化'
  form.principalIdNo = 'E12345'
  form.managerName = '王五'
  expect(askedIn(form)).toBeUndefined()
})

it('takes a number that is typed again under the new name for an answer, and leaves its kind', () => {
  const { form } = begin({ name: known.name, paymentNo: known.paymentNo, paymentType: 3 })
  form.name = other.name
  for (const paymentNo of ['62220', '622201']) form.paymentNo = paymentNo
  expect([{ ...form }, askedIn(form)]).toMatchObject([{ paymentNo: '622201', paymentType: 3 }, undefined])
})

it('has under one name alone what staff have said to be theirs', () => {
  const { form } = begin({ name: known.name, paymentNo: known.paymentNo })
  Object.assign(form, card, { name: other.name })
  personIn(form)!.answer(askedIn(form)!, true)
  form.name = known.name!
  expect([form.paymentNo, askedIn(form)]).toEqual([known.paymentNo, undefined])
})

it('leaves what was read from a number on record with that, also where staff have said it to be another’s', () => {
  const { form } = begin({ name: known.name, certificateNo: known.certificateNo })
  personIn(form)!.keep({ birthday: known.birthday })
  form.name = other.name
  personIn(form)!.answer(askedIn(form)!, true)
  form.name = known.name!
  expect(form.birthday).toBe(known.birthday)
})

it('leaves a card’s photo with its holder, who was named by it', () => {
  const { form } = begin({ name: known.name, photos: known.photos })
  form.photos = { front: fileOf('new') }
  form.name = other.name
  personIn(form)!.keep({ photos: { front: fileOf('new') } })
  expect([form.photos, askedIn(form)]).toEqual([{ front: fileOf('new') }, undefined])
  form.name = known.name!
  expect(form.photos).toEqual(known.photos)
})

it('leaves a phone that was typed when the name is put right', () => {
  const { form } = begin({ name: known.name })
  for (const typed of [{ name: other.name }, { phone: other.phone }, { name: known.name }]) Object.assign(form, typed)
  expect(form.phone).toBe(other.phone)
})

it('keeps what the form shows by now of somebody whose name is put right', () => {
  const invoiceInfo = { name: known.name!, phone: known.phone! }
  const { form } = begin({ name: known.name, invoiceInfo })
  form.name = '沈佳仪'
  form.invoiceInfo = { ...invoiceInfo, phone: other.phone }
  form.name = '沈佳怡'
  personIn(form)!.answer(askedIn(form)!, true)
  expect(form.invoiceInfo).toEqual({ ...invoiceInfo, phone: other.phone })
})

it('clears with a number what was read from it under the new name', () => {
  const { form } = begin({ name: known.name, certificateNo: other.certificateNo })
  form.name = other.name
  personIn(form)!.keep({ birthday: '1988-03-02' })
  personIn(form)!.answer(askedIn(form)!, false)
  expect(form).toMatchObject({ certificateNo: '', birthday: undefined })
})

it('asks about somebody who is on record by one letter', () => {
  const { form } = begin({ ...known, name: '王' })
  letterByLetter(form, other.name)
  expect(askedIn(form)).toMatchObject({ former: '王', now: other.name })
})
