import { expect, it } from 'vitest'
import { AccountKind, CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import { personIn, type Held } from '@/areas/people/flows/usePerson'
import type { OwnerSigner } from '../../api/record'
import { usualOwnerFields } from '../../rules/fields'
import { customerAsOwner, ownerOnRecord, ownerToWire, toOwnerEdit, type OwnerDraft } from '../../rules/owner'
import { emptyOwner } from '../../rules/record'
import { useOwner } from './useOwner'

const { passport, identityCard } = CertificateKind
const { bankCard, alipay } = AccountKind
const own = { name: '李明', phone: '13700001234', certificateType: passport, certificateNo: 'E12345678' }
const card = { payeePaymentType: bankCard, payeePaymentNo: '6222', payeeBank: '工商银行' }

/** The form about an owner of whom `signer` is on record. */
function begin(signer?: Partial<OwnerSigner>, fields = usualOwnerFields(), isSaved = false) {
  const record = signer && ownerOnRecord({ ...emptyOwner(), ...signer })
  const held: Held<OwnerDraft> = { typed: {} }
  return useOwner(
    signer?.customerType ?? CustomerType.person,
    held,
    () => ({ fields, isShared: false, isElectronic: false, isSaved }),
    () => record,
  )
}

it.each<[string, Partial<OwnerSigner>]>([
  ['somebody else without a number', { payeeName: '王芳', payeeGender: Sex.female, payeeIdType: identityCard }],
  ['somebody else with one', { payeeName: '王芳', payeeIdType: passport, payeeIdNo: 'E2', payeePaymentNo: '6222' }],
  ['nobody', { payeeName: '' }],
  ['the owner by another phone', { payeeName: own.name, payeePhone: '13800001111', ...card }],
])('leaves a contract that pays %s as it is until somebody changes it', (_, payee) => {
  const signer = { ...own, ...payee }
  const { form } = begin(signer, usualOwnerFields(), true)
  expect(JSON.parse(JSON.stringify(ownerToWire(form)))).toMatchObject(signer)
  expect(form.payeePhone).toBe(signer.payeePhone)
})

it('names no payee where the gateway leaves an empty one out', () => {
  expect(begin({ ...own, payeeName: undefined }, usualOwnerFields(), true).form.payeeName).toBe('')
})

it('takes phone, number and account of the owner from whoever is paid in their place', () => {
  const payee = { payeeName: own.name, payeePhone: own.phone, payeeIdType: passport, payeeIdNo: own.certificateNo }
  const stored = { ...emptyOwner(), ...own, ...payee, ...card, fileDTOList: [] }
  const { form } = begin(stored, usualOwnerFields(), true)
  form.phone = '13700005678'
  expect(toOwnerEdit(form, stored)).toMatchObject({ ...payee, ...card, payeePhone: '13700005678' })
  form.payeeName = '王芳'
  expect(toOwnerEdit(form, stored)).toMatchObject({ ...card, payeePhone: '13700005678', payeeIdNo: own.certificateNo })
  expect(personIn(form)!.question()).toMatchObject({
    former: own.name,
    now: '王芳',
    words: ['手机号 尾号5678', '证件号码 尾号5678', '收款账号 尾号6222'],
  })
  form.payeeName = own.name
  expect(personIn(form)!.question()).toBeUndefined()
  expect(toOwnerEdit(form, stored)).toMatchObject(card)
})

it("pays to the owner's account until another one is entered, unless the company doesn't pay to such", () => {
  const fields = usualOwnerFields()
  const { form } = begin(own, fields)
  const paid = () => [form.payeePaymentType, form.payeePaymentNo, form.payeeBank]
  Object.assign(form, { paymentType: alipay, paymentNo: '137' })
  expect(paid()).toEqual([alipay, '137', undefined])
  fields.owner.paymentType = { default: bankCard, unEditable: 1 }
  const { form: limited } = begin({ ...own, paymentType: alipay, paymentNo: '137' }, fields)
  expect([limited.payeePaymentType, limited.payeePaymentNo]).toEqual([bankCard, undefined])
  Object.assign(form, card)
  form.paymentNo = '138'
  expect(paid()).toEqual([bankCard, '6222', '工商银行'])
})

it('leaves a payee who isn’t the owner their account, whoever owns the house', () => {
  const { form } = begin({ ...own, payeeName: '王芳', payeePhone: '13900005678', payeeIdNo: 'E2', ...card })
  Object.assign(form, { name: '周立夏', phone: '13687654321', certificateNo: 'E2' })
  expect(form).toMatchObject({ payeeName: '王芳', payeePhone: '13900005678', ...card })
  Object.assign(form, { name: '王芳', phone: '13900005678', certificateNo: 'E2' })
  expect(form, 'the payee is the owner by now').toMatchObject(card)
  form.payeeName = '韩梅'
  expect(personIn(form)!.question()).toMatchObject({
    former: '王芳',
    now: '韩梅',
    words: ['手机号 尾号5678', '证件号码 尾号E2', '收款账号 尾号6222'],
  })
})

it('pays a former owner on their account only where they are named as the payee', () => {
  const { form } = begin({ ...own, payeeName: own.name, ...card })
  Object.assign(form, { name: '周立夏', phone: '13687654321', certificateNo: 'E2' })
  expect(personIn(form)!.question()).toMatchObject({ former: own.name, now: '周立夏', words: ['收款账号 尾号6222'] })
  form.payeeName = own.name
  expect([form.payeePaymentNo, personIn(form)!.question()?.words]).toEqual([
    card.payeePaymentNo,
    ['手机号 尾号4321', '证件号码 尾号E2'],
  ])
})

it('asks about what was typed for the payee when somebody else is taken from the books in the owner’s place', () => {
  const { form, take } = begin()
  Object.assign(form, { name: '蒋立新' })
  Object.assign(form, { payeeIdNo: '330106199102030034', ...card })
  form.name = '许文娟'
  const member = { id: 'm1', name: '许文娟', phone: '13588014211' }
  take(customerAsOwner(member as never, CustomerType.person, false))
  expect(personIn(form)!.question()).toMatchObject({
    former: '蒋立新',
    now: '许文娟',
    words: ['证件号码 尾号0034', '收款账号 尾号6222'],
  })
})

it('pays whoever is chosen on their own account, though another one was typed for somebody else', () => {
  const { form, take } = begin()
  Object.assign(form, { name: '蒋立新', ...card })
  const member = { id: 'm1', name: '许文娟', phone: '13588014211', paymentType: alipay, paymentNo: '135' }
  take(customerAsOwner(member as never, CustomerType.person, false))
  expect([personIn(form)!.question(), form.payeePaymentType, form.payeePaymentNo]).toEqual([undefined, alipay, '135'])
})

it('pays an owner as the contract before until the books know an account of theirs', () => {
  const { form, take } = begin({ ...own, payeeName: own.name, ...card })
  const choose = (account: object) =>
    take(customerAsOwner({ ...own, id: 'm1', ...account } as never, CustomerType.person, false))
  choose({})
  expect(form).toMatchObject(card)
  choose({ paymentType: alipay, paymentNo: '135' })
  expect(form).toMatchObject({ payeePaymentType: alipay, payeePaymentNo: '135', payeeBank: undefined })
})

it('pays nobody on the account of a namesake who owned the house before', () => {
  const { form, take } = begin({ ...own, payeeName: own.name, payeePhone: '13800001111', ...card })
  take(customerAsOwner({ ...own, id: 'm1', certificateNo: 'E87654321' } as never, CustomerType.person, false))
  expect(form).toMatchObject({ payeeName: own.name, payeePhone: own.phone, payeePaymentNo: undefined })
})

it('asks once about what the payee only has from the owner', () => {
  const { form } = begin()
  Object.assign(form, { name: '许文娟', certificateNo: own.certificateNo, paymentNo: '6222' })
  form.name = '许文涓'
  const { question, answer } = personIn(form)!
  expect(question()?.words).toEqual(['证件号码 尾号5678', '收款账号 尾号6222'])
  answer(question()!, true)
  expect([question(), form.payeePaymentNo]).toEqual([undefined, '6222'])
})

it('has the payee follow an owner whose name is typed back', () => {
  const { form } = begin()
  const both = ['吴海燕', '吴建国'].map((name, at) => ({ name, phone: `1370000000${at}`, certificateNo: `E${at}` }))
  for (const one of both) Object.assign(form, one)
  form.name = '吴海燕'
  expect([personIn(form)!.question(), form.payeePhone, form.payeeIdNo]).toEqual([undefined, '13700000000', 'E0'])
})

it('keeps the bank of a new card, though the owner who is named last had one from the same bank', () => {
  const { form } = begin({ ...own, payeeName: own.name, ...card, postalAddress: '文三路1号' }, usualOwnerFields(), true)
  for (const typed of [
    { certificateNo: 'E2' },
    { payeePaymentNo: '6333' },
    { payeeBank: '' },
    { payeeBank: card.payeeBank },
  ])
    Object.assign(form, typed)
  form.name = '周立夏'
  const { question, answer } = personIn(form)!
  const asked: string[][] = []
  for (let one = question(); one; one = question()) {
    asked.push(one.words)
    answer(one, one.isTyped)
  }
  expect(asked).toEqual([
    ['手机号 尾号1234', '联系地址'],
    ['证件号码 尾号E2', '收款账号 尾号6333'],
  ])
  expect(form).toMatchObject({ certificateNo: 'E2', payeePaymentNo: '6333', payeeBank: card.payeeBank })
})

it('takes a company over from the books with whoever signs for it', () => {
  const [green, star] = ['青禾公司', '星辰传媒'].map((name, index) => ({
    ...{ id: name, name, certificateNo: `91330106MA2B0XYJ3${index}`, payeePaymentNo: `622${index}` },
    manageInfo: index ? undefined : { managerName: '张三', managerPhone: '13800001111', principalIdNo: 'E1' },
  }))
  const { form, take } = begin({ customerType: CustomerType.enterprise })
  take(customerAsOwner(green!, CustomerType.enterprise, false))
  expect(form).toMatchObject({
    managerName: '张三',
    principalIdNo: 'E1',
    payeeName: green!.name,
    payeePaymentNo: '6220',
  })
  take(customerAsOwner(star!, CustomerType.enterprise, false))
  expect([form.managerName, form.principalIdNo, form.payeePaymentNo]).toEqual([undefined, undefined, '6221'])
})
