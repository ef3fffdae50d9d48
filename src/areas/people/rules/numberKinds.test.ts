import { expect, it } from 'vitest'
import { CertificateKind } from '../codes'
import { kindOfNumber, type Numbered } from './numberKinds'

const { identityCard: card, passport } = CertificateKind
const onRecord = { kind: passport, number: 'E1' }

it.each<[string, Numbered, number | undefined, [free: number, fixed: number]]>([
  ['on record', onRecord, undefined, [passport, passport]],
  ['on record, typed over and put back', { kind: card, number: 'E1' }, undefined, [card, passport]],
  ['typed', { kind: passport, number: 'E2' }, undefined, [passport, card]],
  ['not typed yet', { kind: passport }, undefined, [passport, card]],
  ['not typed yet, with the former usual kind', { kind: passport }, passport, [card, card]],
  ['new', {}, undefined, [card, card]],
])('knows the kind of a number that is %s', (_, present, former, kinds) => {
  const settings = [0, 1].map(unEditable => ({ default: card, unEditable }))
  expect(settings.map(setting => kindOfNumber(setting, present, onRecord, former))).toEqual(kinds)
})
