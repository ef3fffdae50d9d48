import { expect, it } from 'vitest'
import { reactive } from 'vue'
import type { FileRecord } from '@/core/api/files'
import type { IdentityPhotos } from '../rules/photos'
import { replacedIn, takeCertificate, usePerson, type Held } from './usePerson'

interface Person {
  name: string
  phone: string
  certificateNo: string
  paymentNo?: string
  address?: string
  contacts: string[]
  photos: IdentityPhotos
}

const fileOf = (id: string) => [{ id } as FileRecord]
const known: Partial<Person> = {
  ...{ name: '沈佳宜', phone: '13800001111', certificateNo: '330106199005011234' },
  ...{ paymentNo: '6222', address: '文三路1号', contacts: ['沈父', ''], photos: { front: fileOf('card'), back: [] } },
}
const other = { name: '李志强', phone: '13900002222', certificateNo: '330106198803022319' }

function begin(held: Held<Person> = { typed: {} }, record = known) {
  const state = reactive(held) as Held<Person>
  const person = usePerson<Person>(state, {
    known: () => record,
    identityOf: ({ name, phone, certificateNo }) => ({ name, phone, certificateNo }),
    blank: () => ({
      ...{ name: '', phone: '', certificateNo: '', paymentNo: undefined, address: undefined },
      ...{ contacts: ['', ''], photos: {} },
    }),
    stays: ['name', 'phone', 'certificateNo'],
    papers: ['photos'],
    parts: ['contacts'],
  })
  return { state, ...person }
}

it('takes no detail to somebody else, and has all again after a slip', () => {
  const { form, state } = begin()
  form.address = '古墩路2号'
  form.contacts = form.contacts.with(1, '沈母')
  form.photos = { ...form.photos, held: fileOf('own') }
  const whole = { ...form }
  Object.assign(form, other)
  expect(form).toMatchObject({ ...other, paymentNo: undefined, address: undefined, contacts: ['', ''] })
  expect(Object.keys(form.photos), 'taken by staff').toEqual(['held'])
  expect(replacedIn(form)).toBe(known.name)
  const { form: later } = begin(JSON.parse(JSON.stringify(state)) as Held<Person>)
  Object.assign(later, { name: known.name, phone: known.phone })
  expect([{ ...later }, replacedIn(later)]).toEqual([{ ...whole, certificateNo: other.certificateNo }, undefined])
})

type Act = (person: ReturnType<typeof begin>) => void
const type =
  (typed: Partial<Person>): Act =>
  ({ form }) =>
    void Object.assign(form, typed)
const choose =
  (chosen: Partial<Person>): Act =>
  ({ take }) =>
    take(chosen)
const typed = { paymentNo: '6333' }
const { name, phone, certificateNo } = other

it.each<[what: string, acts: Act[], shown: Partial<Person>]>([
  [
    'whoever was typed, to a customer who was found by name',
    [type({ ...known, phone: '' }), type({ name }), choose({ name, phone })],
    { name, phone, certificateNo: '', paymentNo: undefined },
  ],
  [
    'whoever was typed, to a customer with an account',
    [type({ ...known, phone: '' }), type({ name }), choose({ name, phone, paymentNo: '6217' })],
    { certificateNo: '', paymentNo: '6217' },
  ],
  [
    'a customer, to whoever is typed over them',
    [choose({ ...known, paymentNo: '' }), type(typed), type({ name }), type({ phone }), type({ certificateNo })],
    { ...other, paymentNo: undefined },
  ],
  [
    'whoever was typed by a slip, to the right one',
    [choose(known), type(other), type(typed), type({ name: known.name, phone: known.phone })],
    { paymentNo: known.paymentNo },
  ],
  [
    'a customer, to somebody under whom their number was left',
    [choose(known), type(typed), type({ name, phone })],
    { certificateNo: known.certificateNo, paymentNo: undefined },
  ],
  [
    'whoever was only named, to somebody typed after the name was deleted',
    ['王一', '王', '', '李', '李志强'].flatMap(name => [type({ name }), ...(name === '王一' ? [type(typed)] : [])]),
    { paymentNo: undefined },
  ],
  [
    'whoever was named after it was typed, to the next one',
    [type(typed), type({ name: known.name }), type({ phone: known.phone }), type({ name, phone })],
    { paymentNo: undefined },
  ],
])('takes no account from %s', (_, acts, shown) => {
  const person = begin(undefined, {})
  for (const act of acts) act(person)
  expect(person.form).toMatchObject(shown)
})

it('leaves what was typed before anybody had a name to the first one, through corrections', () => {
  const { form, take } = begin(undefined, {})
  Object.assign(form, typed)
  for (const name of ['李志祥', other.name]) form.name = name
  Object.assign(form, { phone: '13900002223', certificateNo })
  form.phone = phone
  expect(form).toMatchObject({ ...other, ...typed })
  take(other)
  expect(form).toMatchObject({ ...other, ...typed })
  Object.assign(form, { name: known.name, phone: known.phone })
  expect([form.paymentNo, replacedIn(form)]).toEqual([undefined, other.name])
})

it('keeps what was typed for whoever was typed over somebody through one correction', () => {
  for (const [field, corrected] of Object.entries({
    name: '李志祥',
    phone: '13900002223',
    certificateNo: 'E1234567',
  })) {
    const { form } = begin()
    for (const [key, text] of Object.entries(other))
      for (let end = 1; end <= text.length; end++) Object.assign(form, { [key]: text.slice(0, end) })
    Object.assign(form, typed, { [field]: corrected })
    expect(form.paymentNo, field).toBe(typed.paymentNo)
  }
})

it('keeps a new account that was typed before a slip in the number on record was put right', () => {
  const { form } = begin()
  Object.assign(form, { phone: '13800001112', ...typed }, { phone: known.phone, name: '沈佳怡' })
  expect([form.paymentNo, replacedIn(form)]).toEqual([typed.paymentNo, undefined])
})

it('tells whose details have gone, also where they were only typed, and of nobody who was only named', () => {
  const { form, take } = begin(undefined, {})
  Object.assign(form, { name: '周立夏', phone: '13687654321' })
  Object.assign(form, other)
  expect(replacedIn(form)).toBeUndefined()
  Object.assign(form, typed)
  take({ ...known, certificateNo: '' })
  expect([form.certificateNo, replacedIn(form)]).toEqual(['', other.name])
  take({ name: '周立夏', phone: '13687654321' })
  Object.assign(form, { name: known.name, phone: known.phone })
  expect(form.paymentNo, 'as their record tells').toBe(known.paymentNo)
})

it('lets a chosen customer keep what may be theirs, and joins what two records tell of one person', () => {
  const { form, take } = begin()
  form.paymentNo = '6333'
  take({ ...known, address: undefined, photos: { front: [], back: fileOf('back') } })
  expect(form).toMatchObject({ paymentNo: '6333', address: '文三路1号' })
  expect(form.photos).toEqual({ front: fileOf('card'), back: fileOf('back') })
  form.photos = { ...form.photos, held: fileOf('own') }
  take({ ...other, phone: '' })
  expect(form).toMatchObject({ ...other, phone: '', paymentNo: undefined, photos: { held: fileOf('own') } })
})

it('has what a certificate tells for as long as its number stands there, over what was filled in before', () => {
  const { form, state } = begin()
  Object.assign(form, { ...other, address: '古墩路2号', photos: { held: fileOf('own') } })
  const told = { address: '莫干山路3号', photos: { front: fileOf('scan') } }
  takeCertificate(form, other.certificateNo, told)
  expect(form).toMatchObject({ address: told.address, photos: { held: fileOf('own'), front: fileOf('scan') } })
  form.certificateNo = 'E12345678'
  expect({ ...form }).toMatchObject({ address: undefined, photos: { held: fileOf('own') } })
  const { form: later } = begin(JSON.parse(JSON.stringify(state)) as Held<Person>)
  later.certificateNo = other.certificateNo
  expect(later).toMatchObject(told)
})

it('gives nobody’s account to the next one whose name is deleted and typed anew', () => {
  const { form } = begin(undefined, {})
  Object.assign(form, { name: '王晓丽' }, typed)
  Object.assign(form, other)
  for (const name of ['李', '', '李', other.name]) form.name = name
  expect(form.paymentNo).toBeUndefined()
})

it('leaves a number that was typed before any name to whoever is chosen next', () => {
  const { form, take } = begin(undefined, {})
  form.certificateNo = other.certificateNo
  take({ name: other.name, phone: other.phone })
  expect(form).toMatchObject(other)
})

it('knows whose a typed number is, also where the record comes masked', () => {
  const { form, take } = begin(undefined, {})
  Object.assign(form, { phone: other.phone, address: '古墩路2号' })
  take({ name: other.name, phone: '' }, { name: other.name, phone: '139****2222' })
  expect(form).toMatchObject({ name: other.name, phone: other.phone, address: '古墩路2号' })
  take({ name: '周立夏', phone: '' }, { name: '周立夏', phone: '137****4321' })
  expect(form).toMatchObject({ name: '周立夏', phone: '', address: undefined })
})
