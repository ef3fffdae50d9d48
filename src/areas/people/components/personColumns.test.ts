import { expect, it, vi } from 'vitest'
import type { PersonDetails } from '../api/customers'
import { AccountKind } from '../codes'
import { accountColumns } from './personColumns'

const gateway = vi.hoisted(() => ({ reply: { code: 403 } as object }))
vi.mock('@/core/api/lookups', () => ({ getBankName: async () => gateway.reply }))

it('keeps the bank that was typed where nobody can tell it, and asks again', async () => {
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
  expect(await bankAfter()).toBe('招商银行')
  gateway.reply = { code: 200, data: '建设银行' }
  expect(await bankAfter()).toBe('建设银行')
})
