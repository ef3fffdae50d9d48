import { expect, test } from 'vitest'
import type { Member } from '@/areas/people/api/customers'
import { CustomerType, MaritalStatus } from '@/areas/people/codes'
import type { ContractView, Signer, SignerRecord } from '../api/record'
import { fromView, toSignerEdit } from './convert'
import { memberPatch, movedWith, riskQueryOf } from './people'
import { emptySigner } from './record'

test.each([
  ['a person', {}, { gender: 2, birthday: '1990-05-01T00:00:00.000Z', certificateNo: '110101199005011234' }],
  ['somebody with a passport', { certificateType: 2 }, { certificateNo: null }],
  ['an enterprise', { customerType: CustomerType.enterprise, certificateType: 12 }, { gender: 1, certificateNo: null }],
  ['nobody known by birth', { birthday: '' }, { birthday: null }],
])('asks the risk rules about %s', (_who, changes: object, query) => {
  const signer: Signer = {
    ...emptySigner(),
    ...{ gender: 2, principalGender: 1, birthday: '1990-05-01' },
    ...{ certificateType: 1, certificateNo: '110101199005011234', principalIdType: 1, principalIdNo: '1' },
    ...changes,
  }
  expect(riskQueryOf(signer, 'd1')).toMatchObject(query)
})

test.each([
  ['who came before the term', { beginTime: '', endTime: '' }, { beginTime: '2024-03-10', endTime: '2025-03-09' }],
  ['whose days nobody asks for', {}, {}],
  ['who leaves earlier', { beginTime: '', endTime: '2024-08-01' }, { endTime: '2024-08-01' }],
])('gives the days of the contract to a co-resident %s', (_who, stay, expected) => {
  const person = { name: '林小暑', gender: 1 as const, phone: '', ...stay }
  const term = { beginTime: '2024-03-10', endTime: '2025-03-09' }
  expect(movedWith(person, { beginTime: '', endTime: '' }, term)).toMatchObject(expected)
})

test('has a tenant’s own account from the books, also of an owner whose rent somebody else receives', () => {
  const owner = { id: 'm1', name: '熊晓东', payeePaymentNo: '9999', paymentNo: '1111' } as Member
  const accountOf = (payeeName: string) => memberPatch({ ...owner, payeeName }).paymentNo
  expect([accountOf(''), accountOf(owner.name), accountOf('王芳')]).toEqual(['9999', '9999', '1111'])
  expect(memberPatch({ ...owner, payeeName: '王芳', paymentNo: undefined }).paymentNo).toBeUndefined()
})

test('corrects a signer without touching what nobody has edited', () => {
  const stored: SignerRecord = {
    ...emptySigner(),
    ...{ id: 's1', contractId: 'c1', fileDTOList: [], phone: '13800001111' },
    ...{ educationId: 'master', talentEducationId: 'doctor', talentCategory: 'A', payablePrice: 200000 },
  }
  const married = {
    ...stored,
    maritalStatus: MaritalStatus.married,
    maritalDate: '2020-05-20',
    paymentType: 1,
    bank: '工商银行',
  }
  const changed = {
    maritalStatus: MaritalStatus.divorced,
    maritalDate: undefined,
    paymentType: 2,
    photos: {},
    principalPhotos: {},
  }
  expect(toSignerEdit({ ...married, ...changed }, married)).toMatchObject({ maritalDate: null, bank: '' })
  const edit = (changes: Partial<SignerRecord>) =>
    toSignerEdit({ ...stored, ...changes, photos: {}, principalPhotos: {} }, stored)
  expect(edit({})).toMatchObject({ talentEducationId: 'doctor', payablePrice: 200000, subsidyPrice: null })
  expect(edit({ educationId: 'bachelor' })).toMatchObject({ talentEducationId: 'bachelor' })
  const company = edit({ customerType: CustomerType.enterprise, managerPhone: '13900002222' })
  expect(company).toMatchObject({ phone: '13800001111', managerPhone: '13900002222' })
  expect(company).not.toHaveProperty('talentCategory')
})

test.each([
  [{ talentEducationId: 'doctor' }, 'doctor'],
  [{ educationId: 'master', talentEducationId: 'doctor' }, 'master'],
])('shows the education of a signer stored with %o', (stored, educationId) => {
  const view = {
    renterContractViewDTO: { customFieldConfigList: [] },
    renterContractViewDTOList: [],
    contractSigner: { ...emptySigner(), fileDTOList: [], ...stored },
  } as unknown as ContractView
  expect(fromView(view).signer.educationId).toBe(educationId)
})
