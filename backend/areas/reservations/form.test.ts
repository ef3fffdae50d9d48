import { expect, it, vi } from 'vitest'
import { listPayPeriodOtherFee } from '@/areas/houses/api/houses'
import { ChooseType } from '@/areas/houses/codes'
import { BookType } from '@/areas/reservations/codes'
import { useReservationForm } from '@/areas/reservations/flows/useReservationForm'
import { BOOK_MODULE } from '@/areas/reservations/rules/fields'
import { toPayload } from '@/areas/reservations/rules/form'
import type { BookFormInput, BookFormQuery } from '@/areas/reservations/screens'
import { AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { loadHouse } from '@/areas/tenantContracts/flows/houseSearch'
import { session } from '@/core/session'
import { configure } from '../../core/companySettings'
import { everyOrder, fillIn, startForms } from '../../testForms'
import { changes, known, sayOther } from '../../testPeople'
import { feeSubjects } from '../billPlan/generator'
import { vacantRooms } from '../houses/testRooms'
import { customerOf } from '../people/customers'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), useScreenContext: () => undefined }))
vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))

type Form = ReturnType<typeof useReservationForm>
type Act = (form: Form) => unknown

const [parking, cleaning] = ['停车费', '保洁费'].map(name => feeSubjects.find(subject => subject.name === name)!)
const feeOf = ({ id, name }: (typeof feeSubjects)[number], price: number) => ({
  ...{ feeSubjectId: id, feeSubjectName: name, type: 1, periodMonth: 1, price },
})

/** The form of a reservation as staff fill it in, for a room of each of two departments. */
async function startReserving() {
  const { store, settled } = await startForms()
  const rooms = vacantRooms(store).filter(({ price }) => price)
  const ours = rooms.find(({ home }) => home.deptId !== 'd112')!
  const theirs = rooms.find(({ home }) => home.deptId === 'd112')!
  configure(store, {
    departments: {
      [ours.home.deptId]: { fields: { [BOOK_MODULE]: { otherExpenses: [feeOf(parking!, 200)] } } },
      d112: { fields: { [BOOK_MODULE]: { otherExpenses: [feeOf(cleaning!, 80)] } } },
    },
  })
  const fill = (acts: readonly Act[], query: BookFormQuery = { houseId: ours.id }, input?: BookFormInput) =>
    fillIn(
      () => {
        const form = useReservationForm(query, input)
        return { ...form, record: form.start, settled }
      },
      acts,
      ({ form, whole }) =>
        sayOther(form.holder) && (JSON.parse(JSON.stringify(toPayload(whole()))) as ReturnType<typeof toPayload>),
    )
  /** For those who pay quarterly, as most do. */
  const rentOf = async ({ id }: typeof ours) =>
    (await listPayPeriodOtherFee({ id })).data!.find(({ periodMonth }) => periodMonth === 3)!.actualPrice!
  const [ourRent, theirRent] = [await rentOf(ours), await rentOf(theirs)]
  const choose = async (id: string, form: Form) =>
    form.choose({ ...(await loadHouse(id))!, chooseType: ChooseType.picked } as never)
  return { store, ours, theirs, ourRent, theirRent, fill, choose }
}

const choices = {
  money: ({ form }) => void (form.money = 50_000),
  online: ({ form }) => void (form.bookType = BookType.online),
  passport: ({ form }) => void (form.holder.certificateType = 2),
  number: ({ form }) => void (form.holder.certificateNo = 'E12345678'),
  stay: ({ terms }) => void Object.assign(terms.form, { rentYear: 0, rentMonth: 6, rentDay: 0 }),
  rent: ({ terms }) => void (terms.form.agreePrice = 280_000),
  deposit: ({ terms }) => void (terms.form.agreeDeposit = 500_000),
  fee: ({ form, changeFees }) => changeFees(form.otherExpenseList.map(line => ({ ...line, price: 15_000 }))),
} satisfies Record<string, Act>
const all = Object.values<Act>(choices)

it('sends the same, whatever was chosen first, and after a lost session too', async () => {
  const { ours, fill } = await startReserving()
  const whole = await fill(all)
  expect(whole).toMatchObject({ money: 50_000, bookType: 2, agreePrice: 280_000, agreeDeposit: 500_000 })
  expect(whole).toMatchObject({ certificateType: 2, certificateNo: 'E12345678', otherExpenseList: [{ price: 15_000 }] })
  for (const acts of everyOrder(all)) expect(await fill(acts), acts.map(String).join()).toEqual(whole)
  // A reload leaves no more than the address of what the form was opened with.
  const house = (await loadHouse(ours.id)) as BookFormInput['house']
  await fill([...all.slice(0, 5), () => session.end()], undefined, { house })
  expect(await fill(all.slice(5))).toEqual(whole)
})

it('follows the house and its department, and keeps only what holds there', async () => {
  const { ours, theirs, fill, choose, ourRent, theirRent } = await startReserving()
  const take = (id: string) => (form: Form) => choose(id, form)
  const own = { agreePrice: ourRent, agreeDeposit: ourRent, bookType: BookType.offline }
  const plain = await fill([])
  expect(plain).toMatchObject({ ...own, otherExpenseList: [{ feeSubjectId: parking!.id, price: 20_000 }] })
  // There the holder signs before paying, and one fee is another.
  const there = await fill([choices.rent, choices.fee, choices.number, take(theirs.id)])
  expect(there).toMatchObject({ agreePrice: theirRent, bookType: BookType.online, certificateNo: 'E12345678' })
  expect(there.otherExpenseList.map(({ price }) => price)).toEqual([8000, 15_000])
  expect(await fill([take(theirs.id), take(ours.id)])).toEqual(plain)

  const another = { fullAddress: '待定房源', chooseType: ChooseType.typed }
  const alone = await fill([choices.rent, choices.deposit, form => form.choose(another as never)])
  expect(alone).toMatchObject({ fullAddress: '待定房源', houseId: '', agreePrice: '', agreeDeposit: '' })
})

it('keeps what was chosen for another department, but for the way of the deposit that this one has fixed', async () => {
  const { store, fill } = await startReserving()
  const fields = { [BOOK_MODULE]: { bookType: { default: BookType.offline, unEditable: 1 } } }
  configure(store, { departments: { d113: { fields } } })
  const pay: Act = ({ terms }) => terms.pickPayment({ depositMonth: 2, periodMonth: 1 })
  const sent = await fill([choices.online, pay, ({ form }) => void (form.deptId = 'd113')])
  expect(sent).toMatchObject({ deptId: 'd113', bookType: BookType.offline, agreeDepositMonth: 2, agreePeriodMonth: 1 })
})

it('has a typed deposit again with its months, but not for another house', async () => {
  const { theirs, fill, choose, ourRent, theirRent } = await startReserving()
  const pay =
    (depositMonth: number): Act =>
    ({ terms }) =>
      terms.pickPayment({ depositMonth, periodMonth: 3 })
  const depositAfter = async (...acts: Act[]) => (await fill([pay(1), choices.deposit, ...acts])).agreeDeposit
  expect(await depositAfter(pay(2))).toBe(2 * ourRent)
  expect(await depositAfter(pay(2), pay(1))).toBe(500_000)
  expect(await depositAfter(pay(2), form => choose(theirs.id, form), pay(1))).toBe(theirRent)
})

it('takes any of the pairs that a department limits its payments to', async () => {
  const { theirs, fill } = await startReserving()
  const pay: Act = ({ terms }) => terms.pickPayment({ depositMonth: 2, periodMonth: 1 })
  const agreed = { agreeDepositMonth: 2, agreePeriodMonth: 1, agreeDeposit: 2 * theirs.price }
  expect(await fill([pay], { houseId: theirs.id })).toMatchObject(agreed)
})

it('keeps the terms of a refused reservation until it is for another house', async () => {
  const { store, ours, theirs, fill, choose, ourRent, theirRent } = await startReserving()
  const refused = store.reservations.all().find(one => customerOf(store, one).name === '温雨桐')!
  refused.roomId = ours.id
  refused.terms.agreeDeposit = 500_000
  const again = (...acts: Act[]) => fill(acts, { reserveId: refused.id })
  const agreed = await again()
  const own = { agreePrice: agreed.agreePrice, agreeDeposit: agreed.agreeDeposit }
  expect(own.agreePrice).not.toBe(ourRent)
  expect(await again(form => choose(ours.id, form))).toMatchObject(own)
  const address = { fullAddress: '待定房源', chooseType: ChooseType.typed }
  expect(await again(form => form.choose(address as never))).toMatchObject({ ...own, fullAddress: '待定房源' })
  expect(await again(choices.rent)).toMatchObject({ agreePrice: 280_000, agreeDeposit: 500_000 })
  const theirOwn = { agreePrice: theirRent, agreeDeposit: theirRent }
  expect(await again(form => choose(theirs.id, form))).toMatchObject(theirOwn)
  const changed = await again(
    ({ terms }) => terms.pickPayment({ depositMonth: 2, periodMonth: 1 }),
    ({ terms }) => terms.pickDiscount('9'),
    ({ form }) => void (form.deptId = 'd112'),
  )
  expect(changed).toMatchObject({ agreeDepositMonth: 2, agreePeriodMonth: 1, leaseDiscountValue: '9' })
})

it('lets go of a house that somebody holds', async () => {
  const { store, fill } = await startReserving()
  const held = { code: '200', data: { renterContractIdList: ['c1'], isAllowReserve: 0 } }
  store.faults.add({ path: '/app2b/contract_pub/signed_new_add_check', reply: held })
  expect(await fill([])).toMatchObject({ houseId: '', fullAddress: '' })
})

it('lets an amount be filled in that is locked where there is none to keep', async () => {
  const { store, ours, fill, choose } = await startReserving()
  const locked = { required: 1, unEditable: 1 }
  const fields = { [BOOK_MODULE]: { money: { ...locked, default: 0 }, agreePrice: locked, agreeDeposit: locked } }
  configure(store, { departments: { [ours.home.deptId]: { fields } } })
  const fixed = ({ terms, isMoneyFixed }: Form) => [
    ...[isMoneyFixed.value, terms.isFixed('agreePrice'), terms.isFixed('agreeDeposit')],
  ]
  await fill([
    form => choose(ours.id, form),
    form => expect(fixed(form)).toEqual([false, true, true]),
    ({ terms }) => terms.pickPayment({ depositMonth: AMOUNT_OF_ITS_OWN, periodMonth: 1 }),
    form => expect(fixed(form)).toEqual([false, true, false]),
  ])
})

it('sends nothing that was known of a holder with whoever was typed over them, and reads the sex from a number', async () => {
  const { store, fill } = await startReserving()
  const { paymentNo: _account, address: domicileAddress, ...identity } = known
  const refused = store.reservations.all().at(-1)!
  refused.domicileAddress = domicileAddress
  Object.assign(customerOf(store, refused), { ...identity, certificateType: 1 })
  for (const { typed, isSame, sent } of changes) {
    const type: Act = ({ form }) => void Object.assign(form.holder, typed)
    const expected = { ...sent, domicileAddress: isSame ? domicileAddress : '' }
    expect(await fill([type], { reserveId: refused.id }), Object.keys(typed).join()).toMatchObject(expected)
  }
  const number: Act = ({ form }) => void (form.holder.certificateNo = '330106199005011229')
  expect(await fill([number])).toMatchObject({ gender: 2 })
})
