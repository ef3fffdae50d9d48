import { expect, it } from 'vitest'
import { isSamePerson, type Identity } from './identity'

const known = { name: '沈佳宜', phone: '13800001111', certificateNo: '330106199005011234' }
const other = { name: '李志强', phone: '13900002222', certificateNo: '330106198803022319' }
const unknown = { certificateNo: '' }

it.each<[string, Identity, boolean]>([
  ['the same', {}, true],
  ['name and phone, with a number left standing', { ...other, certificateNo: known.certificateNo }, false],
  ['the name, with the same certificate', { name: other.name }, true],
  ['the phone', { phone: other.phone }, true],
  ['the number', { certificateNo: other.certificateNo }, true],
  ['the number to that of a passport', { certificateNo: 'E12345678' }, true],
  ['the name, corrected', { ...unknown, name: '沈佳怡' }, true],
  ['the name, which was incomplete', { ...unknown, name: '沈' }, true],
  ['the name', { ...unknown, name: other.name }, false],
  ['name and certificate (a couple)', { ...other, phone: known.phone }, false],
  ['name and certificate (sisters)', { name: '沈佳音', certificateNo: other.certificateNo }, false],
  ['phone and certificate (a namesake)', { ...other, name: known.name }, false],
  ['name and phone', { ...other, ...unknown }, false],
  ['all three', other, false],
  ['the name, with numbers that came masked', { ...known, name: '李', certificateNo: '330106********1234' }, true],
  ['all three, where a number came masked', { ...other, certificateNo: '330106********2319' }, false],
  ['the name, while the phone is typed', { ...unknown, name: '沈佳怡', phone: '1390' }, true],
  ['the phone, while the number is typed', { phone: other.phone, certificateNo: '3301061990' }, true],
  ['the name, with a number in spaces', { name: other.name, certificateNo: '330106 19900501 1234' }, true],
  ['all three to a name alone', { name: known.name, phone: '', certificateNo: '' }, true],
  ['everything to nothing', { name: '', phone: '', certificateNo: '' }, true],
])('tells who it is by what was changed: %s', (_, changes, isSame) => {
  const present = { ...known, ...changes }
  expect([isSamePerson(known, present), isSamePerson(present, known)]).toEqual([isSame, isSame])
})

it('takes an enterprise of another name for another one, though the same person signs for both', () => {
  const signer = { phone: known.phone, isEnterprise: true }
  expect(isSamePerson({ name: '杭州安居', ...signer }, { name: '杭州远景', ...signer })).toBe(false)
})
