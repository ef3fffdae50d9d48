// The bank accounts that the company's own books keep for a payee
import { change, post } from '@/core/endpoint'

export interface BookedAccount {
  bankaccount: string
  bank_name?: string
  bank_number?: string
}

export interface BookedPayee {
  /** Theirs in those books. */
  number: string
  /** 1 a person, 4 a company. */
  type: 1 | 4
  name: string
  phone?: string
  idNo?: string
}

export const listBookedAccounts = post<{ number: string }, BookedAccount[]>('/app2b/kingdee/list_bank_account')
export const addBookedAccount = change<
  BookedPayee & { accountName: string; bankAccount: string; branchBankName: string; defaultBankCard: 0 | 1 },
  { success?: boolean; fail?: boolean; message?: string }
>('/app2b/kingdee/add_bank_account')
