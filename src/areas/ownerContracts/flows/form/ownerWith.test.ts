import { expect, it } from 'vitest'
import { CertificateKind, Sex } from '@/areas/people/codes'
import type { OwnerSigner } from '../../api/record'
import { usualOwnerFields } from '../../rules/fields'
import { ownerDraft, ownerToWire } from '../../rules/owner'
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
