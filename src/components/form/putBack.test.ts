import { expect, it } from 'vitest'
import { putBack } from './putBack'

const line = (id: string, open: number, pay = open) => ({ id, open, pay })
const before = { name: '水费', comment: '', lines: [line('a', 9), line('b', 5)], files: ['1'] }

it.each([
  ['a field that was typed', { comment: '现金' }, { comment: '现金' }],
  ['a field that was emptied', { name: '' }, { name: '' }],
  ['an amount in a row', { lines: [line('a', 9, 3), line('b', 5)] }, { lines: [line('a', 2, 3), line('c', 7)] }],
  [
    'a row that was added',
    { lines: [...before.lines, { open: 1 }] },
    { lines: [line('a', 2), line('c', 7), { open: 1 }] },
  ],
  [
    'once a row that was saved without a reply',
    { lines: [...before.lines, { open: 7, pay: 7, note: '' }, { open: 1 }] },
    { lines: [line('a', 2), line('c', 7), { open: 1 }] },
  ],
  ['a row that was removed', { lines: [line('b', 5)] }, { lines: [line('c', 7)] }],
  ['a list without ids', { files: ['1', '2'] }, { files: ['1', '2'] }],
])('keeps %s in a record that has changed meanwhile', (_what, typed, kept) => {
  const record = () => ({ name: '水电费', comment: '', lines: [line('a', 2), line('c', 7)], files: ['1'] })
  const form = record()
  putBack(form, before, { ...before, ...typed })
  expect(form).toEqual({ ...record(), ...kept })
})

it('knows a saved row by its day, which comes back as a moment', () => {
  const lines: unknown[] = [{ id: 'a', begin: Date.UTC(2027, 2, 1) }]
  putBack(lines, [], [{ begin: '2027-03-01' }, { begin: '2027-04-01' }])
  expect(lines).toEqual([{ id: 'a', begin: Date.UTC(2027, 2, 1) }, { begin: '2027-04-01' }])
})
