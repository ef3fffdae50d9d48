import { addBookedAccount, listBookedAccounts, type BookedAccount } from '@/areas/bills/api/books'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'

export interface PayeeAccount extends BookedAccount {
  id: string
  /** The company and the payee's number in its books. */
  payee: string
}

const payeeKey = ({ me }: Context, number: string) => `${me.enterprise.tenantId}/${number}`

export const bookHandlers = withRight(
  ['mk_finance_bill_fk', 'mk_finance_bill_sqfk'],
  [
    answer(listBookedAccounts, ({ number }, context) => [
      ...context.store.payeeAccounts.by('payee', payeeKey(context, number)),
    ]),
    answer(addBookedAccount, ({ number, bankAccount, branchBankName }, context) => {
      const { store } = context
      const payee = payeeKey(context, number)
      if (!/^\d{8,30}$/.test(bankAccount)) return { fail: true, message: '银行账号格式不正确' }
      if (store.payeeAccounts.by('payee', payee).some(({ bankaccount }) => bankaccount === bankAccount))
        return { fail: true, message: '该银行账号已存在' }
      store.payeeAccounts.add({ id: store.newId(), payee, bankaccount: bankAccount, bank_name: branchBankName })
      return { success: true }
    }),
  ],
)
