import { expect, it } from 'vitest'
import type { EnterpriseMember, Principal } from '@/areas/people/api/customers'
import { AccountKind, CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import { typedIn } from '@/components/form/typed'
import type { FileRecord } from '@/core/api/files'
import type { OwnerSigner } from '../../api/record'
import { usualOwnerFields } from '../../rules/fields'
import {
  fillPayeeAccount,
  leaveAccount,
  ownerDraft,
  ownerToWire,
  switchKind,
  toOwnerEdit,
  withCustomer,
  type OwnerDraft,
} from '../../rules/owner'
import { choicesIn } from '../../rules/proposedOwner'
import { emptyOwner } from '../../rules/record'
import { ownerWith } from './ownerWith'

const { passport, identityCard } = CertificateKind
const own = { name: '李明', phone: '13700001234', certificateType: passport, certificateNo: 'E12345678' }

it.each<[string, Partial<OwnerSigner>]>([
  ['somebody else without a number', { payeeName: '王芳', payeeGender: Sex.female, payeeIdType: identityCard }],
  ['somebody else with one', { payeeName: '王芳', payeeIdType: passport, payeeIdNo: 'E2', payeePaymentNo: '6222' }],
  ['nobody', { payeeName: '' }],
])('leaves a contract that pays %s as it is until somebody changes it', (_, payee) => {
  const draft = ownerDraft({ ...emptyOwner(), payeePhone: '', payeeIdNo: '', ...own, ...payee })
  const setting = { fields: usualOwnerFields(), isShared: false, isElectronic: false, isSaved: true }
  const { payeePhone = '', payeeIdNo = '', ...sent } = ownerToWire(ownerWith(choicesIn(draft), () => setting))
  expect({ ...sent, payeePhone, payeeIdNo }).toEqual(ownerToWire(draft))
})

it('takes phone and number of the owner from whoever is paid in their place', () => {
  const payee = { payeeName: own.name, payeePhone: own.phone, payeeIdType: passport, payeeIdNo: own.certificateNo }
  const stored = { ...emptyOwner(), ...own, ...payee, fileDTOList: [] }
  const setting = { fields: usualOwnerFields(), isShared: false, isElectronic: false, isSaved: true }
  const owner = ownerWith(choicesIn(ownerDraft(stored)), () => setting)
  expect(toOwnerEdit(owner, stored)).toMatchObject(payee)
  owner.payeeName = '王芳'
  expect(toOwnerEdit(owner, stored)).toMatchObject({ payeeName: '王芳', payeePhone: null, payeeIdNo: '' })
})

const { bankCard, alipay } = AccountKind
const card = { payeePaymentType: bankCard, payeePaymentNo: '6222', payeeBank: '工商银行' }

it.each<[string, Partial<OwnerSigner>, object, (string | number | undefined)[]]>([
  ['of its own kind', {}, {}, [alipay, '137', '']],
  ['that was corrected', card, { former: { paymentNo: '6222' } }, [alipay, '137', '']],
  ['unless the payee has another', card, { former: { paymentNo: '6333' } }, [bankCard, '6222', '工商银行']],
  ['unless the company pays to bank cards alone', {}, { keepsKind: true }, [bankCard, '', '']],
])("takes the owner's account for the payee, %s", (_, payee, options, expected) => {
  const fields = usualOwnerFields()
  fields.owner.paymentType = { ...fields.owner.paymentType, default: bankCard }
  const draft = ownerDraft({ ...emptyOwner(), ...own, ...payee, paymentType: alipay, paymentNo: '137' })
  const owner = ownerWith(choicesIn(draft), () => ({ fields, isShared: false, isElectronic: false }))
  Object.assign(owner, payee)
  fillPayeeAccount(owner, options)
  const { payeePaymentType, payeePaymentNo = '', payeeBank = '' } = owner
  expect([payeePaymentType, payeePaymentNo, payeeBank]).toEqual(expected)
})

it("takes another department's usual kind of account also after an owner without one was filled in", () => {
  const setting = { fields: usualOwnerFields(), isShared: false, isElectronic: false }
  const owner = ownerWith(choicesIn(ownerDraft({ ...emptyOwner(), ...own })), () => setting)
  fillPayeeAccount(owner)
  setting.fields.owner.paymentType.default = bankCard
  const later = ownerWith(JSON.parse(JSON.stringify(typedIn(owner))), () => setting)
  expect(later.payeePaymentType).toBe(bankCard)
})

it('corrects the bank of the account that owner and payee share, and leaves what was typed for the payee alone', () => {
  const own = { paymentType: bankCard, paymentNo: '6222', bank: '工商银行', subBank: '西湖支行' }
  const shared = { ...card, payeeSubBank: '西湖支行' }
  const after = (correction: object, payee: object) => {
    const owner = { ...emptyOwner(), ...own, ...shared, ...payee, ...correction }
    fillPayeeAccount(owner, { former: own })
    return [owner.payeeBank, owner.payeeSubBank]
  }
  const corrected = { bank: '建设银行', subBank: '' }
  expect(after(corrected, {})).toEqual(['建设银行', ''])
  expect(after(corrected, { payeePaymentNo: '6333' })).toEqual(['工商银行', '西湖支行'])
  expect(after({}, { payeeSubBank: '文三支行' })).toEqual(['工商银行', '文三支行'])
})

const wang = { name: '王芳', phone: '13900005678', certificateNo: '' }
it.each<[string, Partial<OwnerSigner>, Partial<OwnerSigner>, unknown[]]>([
  ['goes when somebody else owns the house', {}, wang, [undefined, undefined, undefined, undefined, []]],
  [
    ...(['stays where name and phone are corrected', {}, { ...wang, certificateNo: own.certificateNo }] as const),
    ['6222', '6222', '学校', '学校路1号', ['front']],
  ],
  [
    'stays with a payee who isn’t the owner',
    { payeeName: '李芳' },
    wang,
    [undefined, '6222', undefined, undefined, []],
  ],
])('what is on record of the owner %s', (_, payee, entered, expected) => {
  const known = {
    ...own,
    paymentNo: '6222',
    payeeName: own.name,
    employer: '学校',
    postalAddress: '学校路1号',
    ...card,
    ...payee,
    fileDTOList: [{ id: 'front', bizType: 2, subBizType: 1 } as FileRecord],
  }
  const setting = { fields: usualOwnerFields(), isShared: false, isElectronic: false }
  const owner = ownerWith(choicesIn(ownerDraft({ ...emptyOwner(), ...known })), () => setting)
  Object.assign(owner, entered)
  leaveAccount(owner, typedIn(owner) as OwnerDraft)
  const { paymentNo, payeePaymentNo, employer, postalAddress } = owner
  expect([paymentNo, payeePaymentNo, employer, postalAddress, ownerToWire(owner).fileIds]).toEqual(expected)
})

it('pays another company on no account of the one before it, though the same person signs for both', () => {
  const payee = { ...card, payeeName: '青禾公司', payeePhone: '13500009999' }
  const company = {
    customerType: CustomerType.enterprise,
    name: '青禾公司',
    certificateNo: '91330106MA2B0XYJ3K',
    ...payee,
  }
  const stored = { ...emptyOwner(), ...company, managerName: '张三', managerPhone: '13800001111' }
  const setting = { fields: usualOwnerFields(), isShared: false, isElectronic: false }
  const owner = ownerWith(choicesIn(ownerDraft(stored)), () => setting)
  const correct = (entered: Partial<OwnerSigner>) => {
    Object.assign(owner, entered)
    leaveAccount(owner, typedIn(owner) as OwnerDraft)
    return [owner.payeeName, owner.payeePhone, owner.payeePaymentNo]
  }
  expect(correct({ name: '青禾科技' })).toEqual(['青禾科技', '13500009999', '6222'])
  expect(correct({ certificateNo: '91330106MA2C1ABCX1' })).toEqual(['青禾科技', '13800001111', undefined])
})

it('sends nothing of the person who was entered first with a company, and brings them back', () => {
  const account = { payeePaymentType: alipay, payeePaymentNo: '137' }
  const draft = ownerDraft({ ...emptyOwner(), ...own, ...account, payeeName: own.name, employer: '学校' })
  switchKind(draft, CustomerType.enterprise)
  expect(ownerToWire(draft)).toMatchObject({ name: '李明', phone: '', certificateNo: '', employer: undefined })
  expect(ownerToWire(draft).payeePaymentNo).toBeUndefined()
  const payee = { payeeName: '王五', payeePaymentNo: '6222' }
  const company = { id: 'c1', name: '青禾公司', certificateNo: '91330106MA2B0XYJ3K', ...payee }
  const fields = usualOwnerFields()
  const setting = { fields, isShared: false, isElectronic: false }
  const taken = ownerWith(choicesIn(withCustomer(draft, company, false)), () => setting)
  switchKind(taken, CustomerType.person)
  const { name, phone, certificateNo } = own
  expect(ownerToWire(taken)).toMatchObject({ name, phone, certificateNo, employer: '学校', ...account })
  expect(taken).toMatchObject({ certificateType: passport, payeeName: name })
  switchKind(taken, CustomerType.enterprise)
  expect(taken).toMatchObject({ name: company.name, certificateNo: company.certificateNo, ...payee })
})

it('leaves the account of somebody else who is paid when the owner becomes a person again', () => {
  const draft = ownerDraft({ ...emptyOwner(), ...own, payeeName: own.name, payeePaymentNo: '137' })
  switchKind(draft, CustomerType.enterprise)
  const somebody = { payeeName: '王五', ...card }
  Object.assign(draft, { name: '青禾公司' }, somebody)
  switchKind(draft, CustomerType.person)
  expect(draft).toMatchObject({ ...own, ...somebody })
})

it('never pays the owner on the account of somebody else who was paid before a company was entered', () => {
  const setting = { fields: usualOwnerFields(), isShared: false, isElectronic: false }
  const owner = ownerWith(choicesIn(ownerDraft()), () => setting)
  const turn = (type: CustomerType) => switchKind(owner, type, typedIn(owner) as OwnerDraft)
  Object.assign(owner, own, { payeeName: '王五', ...card })
  turn(CustomerType.enterprise)
  Object.assign(owner, { name: '青禾公司', payeeName: '青禾公司', payeePaymentNo: '6333' })
  turn(CustomerType.person)
  expect(ownerToWire(owner)).toMatchObject({ ...own, payeeName: '王五', payeePaymentNo: '6222' })
})

const green = { id: 'c1', name: '青禾公司', certificateNo: '91330106MA2B0XYJ3K' }
const star = { id: 'c2', name: '星辰传媒', certificateNo: '91330106MA2C1ABCX1' }
const zhang = { managerName: '张三', managerPhone: '13800001111', principalIdNo: 'E1' }
const li = { managerName: '李四', managerPhone: '13800002222' }

it.each<[string, EnterpriseMember, Principal, EnterpriseMember, (string | undefined)[]]>([
  ['forgets who signs for the former one', { ...green, manageInfo: zhang }, {}, star, [undefined, undefined]],
  [
    'leaves their number to nobody else',
    { ...green, manageInfo: zhang },
    {},
    { ...star, manageInfo: li },
    ['李四', undefined],
  ],
  ['keeps who was entered', green, zhang, star, ['张三', 'E1']],
  ['keeps who signs for that very company', { ...green, manageInfo: zhang }, {}, green, ['张三', 'E1']],
])('%s when a company on record becomes the owner', (_, former, entered, next, expected) => {
  const setting = { fields: usualOwnerFields(), isShared: false, isElectronic: false }
  const take = (draft: OwnerDraft, company: EnterpriseMember) =>
    ownerWith(choicesIn(withCustomer(draft, company, false)), () => setting)
  const owner = take(ownerDraft({ ...emptyOwner(), customerType: CustomerType.enterprise }), former)
  Object.assign(owner, entered)
  const { managerName, principalIdNo } = ownerToWire(take(owner, next))
  expect([managerName, principalIdNo || undefined]).toEqual(expected)
})

it('leaves a typed number with its owner where a former customer brings none', () => {
  const setting = { fields: usualOwnerFields(), isShared: true, isElectronic: false }
  const take = (draft: OwnerDraft, name: string) => {
    const customer = { ...own, id: name, name, phone: '', gender: Sex.male, certificateNo: name, ...card }
    return ownerWith(choicesIn(withCustomer(draft, customer, true)), () => setting)
  }
  const owner = take(ownerDraft({ ...emptyOwner(), ...own }), '王芳')
  expect(owner.certificateNo).toBe(own.certificateNo)
  expect(take(owner, '张三').certificateNo).toBe('')
  Object.assign(owner, own)
  leaveAccount(owner, typedIn(owner) as OwnerDraft)
  expect(owner.payeePaymentNo).toBeUndefined()
})
