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

function begin(held: Held<Person> = { typed: {} }) {
  const state = reactive(held) as Held<Person>
  const person = usePerson<Person>(state, {
    known: () => known,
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

it('takes no detail to somebody else, keeps what was typed, and has all again after a slip', () => {
  const { form, state } = begin()
  form.address = '古墩路2号'
  form.contacts = form.contacts.with(1, '沈母')
  form.photos = { ...form.photos, held: fileOf('own') }
  const whole = { ...form }
  Object.assign(form, other)
  expect(form).toMatchObject({ ...other, paymentNo: undefined, address: '古墩路2号', contacts: ['', '沈母'] })
  expect(Object.keys(form.photos)).toEqual(['held'])
  expect(replacedIn(form)).toBe(known.name)
  const { form: later } = begin(JSON.parse(JSON.stringify(state)) as Held<Person>)
  expect(JSON.stringify(later), 'as a draft').toBe(JSON.stringify(form))
  Object.assign(form, { name: known.name, phone: known.phone })
  expect([{ ...form }, replacedIn(form)]).toEqual([{ ...whole, certificateNo: other.certificateNo }, undefined])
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

it('knows whose a typed number is, also where the record comes masked', () => {
  const { form, take } = begin({ typed: { phone: other.phone, address: '古墩路2号' }, record: {} })
  take({ name: other.name, phone: '' }, { name: other.name, phone: '139****2222' })
  expect(form).toMatchObject({ name: other.name, phone: other.phone, address: '古墩路2号' })
  take({ name: '周立夏', phone: '' }, { name: '周立夏', phone: '137****4321' })
  expect(form).toMatchObject({ name: '周立夏', phone: '', address: undefined })
})
