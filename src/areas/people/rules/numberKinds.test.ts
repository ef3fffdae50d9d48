import { expect, it } from 'vitest'
import { CertificateKind } from '../codes'
import { kindOfNumber, type Numbered } from './numberKinds'

const { identityCard: card, passport } = CertificateKind
const onRecord = { kind: passport, number: 'E1' }

it.each<[string, Numbered, [free: number, fixed: number]]>([
  ['on record', onRecord, [passport, passport]],
  ['on record, typed over and put back', { kind: card, number: 'E1' }, [card, passport]],
  ['typed', { kind: passport, number: 'E2' }, [passport, card]],
  ['not typed yet', { kind: passport }, [passport, card]],
  ['new', {}, [card, card]],
])('knows the kind of a number that is %s', (_, present, kinds) => {
  const settings = [0, 1].map(unEditable => ({ default: card, unEditable }))
  expect(settings.map(setting => kindOfNumber(setting, present, onRecord))).toEqual(kinds)
})
