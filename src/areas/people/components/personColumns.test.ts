/*
 * Calls the hooks of the account columns directly, without a form: `focus`, `cb` and `blur` stand
 * for entering a row, changing it and leaving it, in that order. The bank lookup is mocked and
 * answers with whatever `gateway.reply` holds at that moment. The tests share that object, which
 * starts out as a refusal.
 */
import { expect, it, vi } from 'vitest'
import type { PersonDetails } from '../api/customers'
import { AccountKind } from '../codes'
import { accountColumns } from './personColumns'

/**
 * `vi.mock` is moved above the imports, so the object its factory refers to has to be created up
 * there as well.
 */
const gateway = vi.hoisted(() => ({ reply: { code: 403 } as object }))
vi.mock('@/core/api/lookups', () => ({ getBankName: async () => gateway.reply }))

it('keeps the bank that was typed where nobody can tell it', async () => {
  const number = accountColumns(undefined).find(({ prop }) => prop === 'paymentNo')!
  const person: PersonDetails = {
    paymentType: AccountKind.bankCard,
    paymentNo: '6222021202007741265',
    bank: '工商银行',
  }
  const bankAfter = async () => {
    await number.blur!(person)
    return person.bank
  }
  number.cb!(person)
  expect(await bankAfter()).toBe('')
  person.bank = '招商银行'
  // No `cb` came in between, so this `blur` looks nothing up and the bank typed by hand stays.
  expect(await bankAfter()).toBe('招商银行')
  number.focus!(person)
  number.cb!(person)
  expect(await bankAfter(), 'the same number typed again').toBe('招商银行')
})

it('finds the bank of a card whose number was typed before its kind was put right', async () => {
  const [kind, number] = ['paymentType', 'paymentNo'].map(name =>
    accountColumns(undefined).find(({ prop }) => prop === name)!,
  )
  const person: PersonDetails = { paymentType: AccountKind.alipay, paymentNo: '6225885710230001', bank: '工商银行' }
  gateway.reply = { code: 200, data: '招商银行' }
  number!.cb!(person)
  await number!.blur!(person)
  expect(person.bank).toBe('工商银行')
  person.paymentType = AccountKind.bankCard
  // The second argument is the kind chosen before. Turning to a bank card makes up for the lookup
  // that Alipay had no use for.
  await kind!.cb!(person, AccountKind.alipay)
  expect(person.bank).toBe('招商银行')
})

it('keeps a number that was copied in groups without its blanks, also where it is the same', async () => {
  const number = accountColumns(undefined).find(({ prop }) => prop === 'paymentNo')!
  const card = { paymentNo: '6222021202007741265', bank: '工商银行' }
  const person: PersonDetails = { paymentType: AccountKind.bankCard, ...card }
  number.focus!(person)
  person.paymentNo = '6222 0212 0200 7741 265'
  // Without blanks the number equals the one noted on `focus`, so it counts as unchanged and keeps
  // its bank.
  number.cb!(person)
  await number.blur!(person)
  expect(person).toMatchObject(card)
})

it('keeps the bank of a card on record when somebody tells its kind', async () => {
  const kind = accountColumns(undefined).find(({ prop }) => prop === 'paymentType')!
  const person: PersonDetails = {
    paymentType: AccountKind.bankCard,
    paymentNo: '9999000011112222',
    bank: '浙江农商银行',
  }
  // With no earlier kind passed there is no account to turn.
  await kind.cb!(person)
  expect(person.bank).toBe('浙江农商银行')
})

it('asks again for the bank of a number that is typed anew, and of none that staff only pass through', async () => {
  const number = accountColumns(undefined).find(({ prop }) => prop === 'paymentNo')!
  const person: PersonDetails = { paymentType: AccountKind.bankCard, paymentNo: '6225885710230001' }
  gateway.reply = { code: 200, data: '招商银行' }
  number.focus!(person)
  await number.blur!(person)
  expect(person.bank).toBeUndefined()
  number.cb!(person)
  await number.blur!(person)
  expect(person.bank).toBe('招商银行')
})

it.each(['工商银行', ''])('lets the bank and its branch go with a number that is emptied: “%s”', async bank => {
  const number = accountColumns(undefined).find(({ prop }) => prop === 'paymentNo')!
  const card = { paymentNo: '6222021202007741265', bank, subBank: '西湖支行' }
  const person: PersonDetails = { paymentType: AccountKind.bankCard, ...card }
  number.focus!(person)
  person.paymentNo = ''
  number.cb!(person)
  // Where `bank` is '' already, no change of bank gives the branch away, yet it has to go too.
  await number.blur!(person)
  expect(person).toMatchObject({ paymentNo: '', bank: '', subBank: '' })
})
