// @vitest-environment node
import { expect, it } from 'vitest'
import { createWireReader } from './wire'

const CONTRACT = 1
const reader = createWireReader({
  records: [
    { records: [CONTRACT], total: 'other' },
    {
      name: 'text',
      isSigned: 'flag',
      labels: ['text'],
      begin: 'day',
      signTime: 'stamp',
      'house?': 2,
      'notes?': ['text'],
      'rent?': 'number',
      'isPaid?': 'flag',
    },
    { address: 'text', fees: [3] },
    { title: 'text' },
    { begin: 'day', signTimeList: ['stamp'], name: 'text' },
    { 'paidTime?': 'stamp', '*?': 'number' },
  ],
  replies: { '/page': 0, '/view': CONTRACT, '/names': ['text'], '/figures': 5 },
  queries: { '/page': 4 },
})
const empty = { name: '', isSigned: 0, labels: [] }
const signedAt = Date.UTC(2024, 2, 5, 2)

it.each([
  ['completes what is missing', '/view', {}, empty],
  ['takes null for missing', '/view', { name: null, labels: null, house: null, notes: null, other: null }, empty],
  [
    'reads days and moments in either form',
    '/view',
    { begin: signedAt, signTime: '2024-03-05 10:00:00' },
    { ...empty, begin: '2024-03-05', signTime: signedAt },
  ],
  [
    'reads a day that comes with its time',
    '/view',
    { begin: '2024-03-05 00:00:00' },
    { ...empty, begin: '2024-03-05' },
  ],
  [
    'reads dates of long ago that come as texts',
    '/view',
    { begin: String(Date.UTC(1970, 2, 5, 16)), signTime: '-20764800000' },
    { ...empty, begin: '1970-03-06', signTime: -20_764_800_000 },
  ],
  ['reads no date that comes as the text 0', '/view', { signTime: '0' }, { ...empty, signTime: 0 }],
  [
    'completes records in records',
    '/view',
    { house: { fees: [{}] } },
    { ...empty, house: { address: '', fees: [{ title: '' }] } },
  ],
  ['reads a flag in any form', '/view', { isSigned: true }, { ...empty, isSigned: 1 }],
  ['reads a number that comes as a text', '/view', { rent: '1200.5' }, { ...empty, rent: 1200.5 }],
  ['takes an empty text for no number, and for no flag', '/view', { rent: '', isPaid: '' }, empty],
  ['takes an empty text for no date', '/view', { begin: '', signTime: '' }, empty],
  ['takes false for no record', '/view', { house: false }, empty],
  ['takes false for no reply', '/view', false, undefined],
  ['reads fields of any name', '/figures', { paidTime: '', bill: '12' }, { bill: 12 }],
  [
    'reads texts that come as numbers',
    '/view',
    { labels: [12], notes: [0] },
    { ...empty, labels: ['12'], notes: ['0'] },
  ],
  ['takes a page without records for an empty one', '/page', null, { records: [] }],
  ['takes a list for a page', '/page', [{}], { records: [empty], total: 1, pages: 1 }],
  ['takes a page for a list', '/names', { records: ['A'], pages: 1 }, ['A']],
  ['takes no list for an empty one', '/names', undefined, []],
  ['leaves a record missing that isn’t there', '/view', null, undefined],
  ['leaves what it doesn’t know, but for nulls', '/other', { list: [{ at: null, is: 1 }] }, { list: [{ is: 1 }] }],
])('%s', (_name, path, sent, reply) => {
  // Strictly: a form's usual values hold only where nothing is written over them, not even "undefined".
  expect(reader.readReply(path, sent)).toStrictEqual(reply)
})

it('lets an endpoint compare numbers that came as texts', () => {
  const read = ({ rent }: { rent: unknown }) => ({ name: rent === 12 ? 'dozen' : '' })
  expect(reader.readReply('/view', { rent: '12' }, read)).toMatchObject({ name: 'dozen' })
})

it('lets an endpoint fill in a number that came as an empty text', () => {
  const read = (contract: object) => ({ rent: 0, ...contract })
  expect(reader.readReply('/view', { rent: '' }, read)).toMatchObject({ rent: 0 })
})

it('hands lists and pages to an endpoint in its own form', () => {
  const renamed = (page: { records: { title: string }[] }) => ({
    records: page.records.map(({ title: name }) => ({ name })),
  })
  expect(reader.readReply('/page', [{ title: 'A' }], renamed)).toMatchObject({ records: [{ name: 'A' }] })
  const lower = (names: string[]) => names.map(name => name.toLowerCase())
  expect(reader.readReply('/names', { records: ['A'], pages: 1 }, lower)).toEqual(['a'])
})

it('hands a plain 0 to an endpoint that makes a record of it', () => {
  expect(reader.readReply('/view', 0, (rent: number) => ({ rent }))).toMatchObject({ rent: 0 })
})

it('writes days and moments in the form of their field, and leaves the form as it was', () => {
  const form = { begin: signedAt, signTimeList: ['2024-03-05 10:00:00', '0'], name: '', size: 10 }
  expect(reader.writeQuery('/page', form)).toEqual({ ...form, begin: '2024-03-05', signTimeList: [signedAt, '0'] })
  expect(form.begin).toBe(signedAt)
})
