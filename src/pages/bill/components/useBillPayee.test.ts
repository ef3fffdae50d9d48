/*
 * Checks that an account of another kind makes way while only cards are paid, and returns
 * afterwards.
 */
import { expect, it } from 'vitest'
import { reactive, ref } from 'vue'
import type { PayeeInfo } from '@/areas/bills/api/settlement'
import { update } from '@/core/copy'
import { useBillPayee } from './useBillPayee'

const card = { paymentAccountType: 1, bankCardNo: '6222', bankName: '工商银行' }
const alipay = { paymentAccountType: 2, bankCardNo: '138', bankName: '' }

// Each case gives the payer's account, what is typed over it, and what has to show under the
// limit.
it.each<[string, account: PayeeInfo, typed: PayeeInfo, atPlatform: PayeeInfo]>([
  ['keeps a card', card, {}, card],
  ['puts another account aside', alipay, {}, { paymentAccountType: 1, bankCardNo: '' }],
  ['puts aside what was typed', card, alipay, { paymentAccountType: 1, bankCardNo: '' }],
])('%s where only cards are paid, and has it again afterwards', (_name, account, typed, atPlatform) => {
  const takesCardsOnly = ref(false)
  const chosen = reactive({})
  const payee = useBillPayee(
    chosen,
    () => ({ name: '钱国栋', ...account }),
    () => takesCardsOnly.value,
  )
  update(payee, typed)
  // A copy is needed, as `payee` itself changes with the limit.
  const before = { ...payee }
  takesCardsOnly.value = true
  expect(payee).toMatchObject({ name: '钱国栋', ...atPlatform })
  takesCardsOnly.value = false
  expect({ ...payee }).toEqual(before)

  // A card entered under the limit replaces the account set aside, so '6217' stays once the limit
  // is gone.
  takesCardsOnly.value = true
  payee.bankCardNo = '6217'
  takesCardsOnly.value = false
  expect(payee).toMatchObject({ paymentAccountType: 1, bankCardNo: '6217', bankName: atPlatform.bankName ?? '' })
})
