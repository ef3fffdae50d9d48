/*
 * Checks that the view of an application shows the bank account, or the wallet's name in its place
 * when there is one.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { AccountKind } from '@/areas/people/codes'
import ApplicationView from './ApplicationView.vue'

it('tells whoever approves it where the money goes: the account, or the wallet', () => {
  const account = { paymentAccountType: AccountKind.bankCard, bankCardNo: '6222021202007741265', bankName: '工商银行' }
  const textWith = (recvWalletAlias?: string) => {
    const application = { ...account, recvWalletAlias, annexList: [], feeList: [], sourceAddressList: [], billId: 'b' }
    return mount(ApplicationView, { props: { application: application as never, isSummedUp: true } }).text()
  }
  expect(textWith()).toMatch(/6222021202007741265.*工商银行/s)
  // The lookahead fails the match if the card number follows the wallet's name; the `s` flag lets
  // `.` run across line breaks.
  expect(textWith('青禾总账户')).toMatch(/青禾总账户(?!.*6222021202007741265)/s)
})
