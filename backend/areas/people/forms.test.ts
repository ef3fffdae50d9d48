import { expect, it } from 'vitest'
import { useOccupant } from '@/areas/checkIns/flows/useOccupant'
import { useOwner } from '@/areas/ownerContracts/flows/form/useOwner'
import { usualOwnerFields } from '@/areas/ownerContracts/rules/fields'
import { ownerOnRecord } from '@/areas/ownerContracts/rules/owner'
import { emptyOwner } from '@/areas/ownerContracts/rules/record'
import { CustomerType } from '@/areas/people/codes'
import { usePayee } from '@/areas/people/flows/usePayee'
import { personIn } from '@/areas/people/flows/usePerson'
import { payeeLayouts } from '@/areas/people/rules/payee'
import { useHolder } from '@/areas/reservations/flows/useHolder'
import { usualFields } from '@/areas/reservations/rules/fields'
import { useParty } from '@/areas/tenantContracts/flows/form/useParty'
import { useCompanion } from '@/areas/tenantContracts/flows/useCompanion'
import { fieldDefaults } from '@/areas/tenantContracts/rules/fields'

type Fields = Record<string, unknown>

/** The forms about somebody, each with its names for what the story tells of them. */
const forms: Record<string, [begin: (record?: Fields) => { form: object }, names: string[]]> = {
  'a refund': [
    record => usePayee<Fields>({ typed: {} }, payeeLayouts.quit, () => record ?? {}),
    ['paymentName', 'paymentPhone', 'paymentIdNo', 'paymentNo', 'bank'],
  ],
  'a reservation': [
    record => useHolder({ typed: {} }, usualFields, () => record as never),
    ['name', 'phone', 'certificateNo', 'domicileAddress'],
  ],
  'a check-in': [
    record =>
      useOccupant(
        { typed: {} },
        () => ({ identity: {}, details: {} }) as never,
        () => (record ?? {}) as never,
      ),
    ['name', 'phone', 'idNo', 'paymentNo', 'bank', 'postalAddress'],
  ],
  'a co-resident': [
    record => useCompanion({ typed: {} }, {} as never, record as never),
    ['name', 'phone', 'certificateNo', 'paymentNo', 'bank', 'postalAddress'],
  ],
  'a tenant': [
    record =>
      useParty(
        CustomerType.person,
        { typed: {} },
        { fields: fieldDefaults as never, known: () => (record ?? {}) as never, facts: () => ({}) },
      ),
    ['name', 'phone', 'certificateNo', 'paymentNo', 'bank', 'postalAddress'],
  ],
  'an enterprise’s signer': [
    record =>
      useParty(
        CustomerType.enterprise,
        { typed: { name: '青禾文化' } },
        {
          fields: fieldDefaults as never,
          known: () => (record ? { name: '青禾文化', ...record } : {}) as never,
          facts: () => ({}),
        },
      ),
    ['managerName', 'managerPhone', 'principalIdNo', 'domicileAddress', 'emergencyPhone'],
  ],
  'an owner': [
    record =>
      useOwner(
        CustomerType.person,
        { typed: {} },
        () => ({ fields: usualOwnerFields(), isShared: false, isElectronic: false }),
        () => record && ownerOnRecord({ ...emptyOwner(), ...record, payeeName: record.name as string }),
      ),
    ['name', 'phone', 'certificateNo', 'payeePaymentNo', 'payeeBank', 'postalAddress'],
  ],
}

it.each(Object.entries(forms))('sends %s with the details of one person alone', (_, [begin, names]) => {
  const [first, second] = ['吴海燕', '吴建国'].map(name =>
    Object.fromEntries(names.map((field, index) => [field, index ? `${name}${index}` : name])),
  ) as [Fields, Fields]
  const [name] = names as [string]
  const plain = (form: object) => JSON.parse(JSON.stringify({ ...form })) as unknown
  /** Answers the questions, and which details they have named. */
  function ask(form: object, isTheirs: boolean): string[] {
    const { question, answer } = personIn(form)!
    const words: string[] = []
    for (let one = question(); one; one = question()) {
      words.push(...one.words)
      answer(one, isTheirs)
    }
    return words
  }
  const typed = (...people: Fields[]) => Object.assign(begin().form, ...people) as Fields

  const { [name]: last, ...details } = second
  const named = typed(first, details, { [name]: last })
  const words = ask(named, true)
  expect(words).toEqual([...new Set(words)])
  expect(plain(named), 'who was named last').toEqual(plain(typed(second)))

  const back = typed(first, second, { [name]: first[name] })
  expect(ask(back, true)).toEqual([])
  expect(plain(back), 'who is named again').toEqual(plain(typed(first)))

  const { form } = begin(first)
  const before = plain(form)
  Object.assign(form, { [name]: second[name] })
  ask(form, false)
  const cleared = Object.entries(form).filter(([, value]) => String(value).includes(first[name] as string))
  expect(cleared, 'who was on record').toEqual([])
  Object.assign(form, { [name]: first[name] })
  expect([ask(form, false), plain(form)]).toEqual([[], before])
})

it('leaves the phone of whoever acts for an enterprise when another one moves in', () => {
  const settings = () => ({ identity: {}, details: {} }) as never
  const { form, question, answer } = useOccupant({ typed: {} }, settings, undefined, CustomerType.enterprise)
  const phone = '13711112222'
  Object.assign(form, { name: '青禾文化', idNo: '91330106MA2B0K1X3U', managerName: '何经理', phone })
  form.name = '星辰科技'
  answer(question()!, false)
  expect(form).toMatchObject({ idNo: '', phone })
})

it('asks nothing about a contact of whom the company has preset the relation alone', () => {
  const details = { emergencyType1: { default: 2 } }
  const { form, question } = useOccupant({ typed: {} }, () => ({ identity: {}, details }) as never)
  for (const name of ['张山', '张珊']) form.name = name
  expect(question()).toBeUndefined()
})
