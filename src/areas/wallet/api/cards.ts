import { change, get, post, type ById } from '@/core/endpoint'

interface CardDetails {
  bankCardNo: string
  bankName: string
  cardholder?: string
  idCardNo?: string
  bankReservedPhone?: string
  /** The name of a company's account. */
  bankAccountName?: string
  branchBankName?: string
  branchNumber?: string
  /** Of a credit card: "MMYY". */
  validThru?: string
}

export interface BankCard extends CardDetails {
  id: string
  /** 1: an account of a company. */
  isPublicAccount: 0 | 1
  isAllowUnbind: 0 | 1
  /** 0: 通联支付 wants an agreement signed before it pays to the card. */
  isAgreementSigned?: number
}

export interface CardBinding extends CardDetails {
  bindAccountId: string
  isPublicAccount?: number
  bankCode?: string
  cvv2?: string
  verifyCode?: string
}

export const listWalletBankCards = get<{ waId: string }, BankCard[]>('/wallet/bank_card/list_simple_by_wa_id?waId')
export const bindBankCard = change<CardBinding>('/wallet/bank_card/one_step_bind')
/** Cards of both kinds at 通联支付. */
export const saveBindCompanyAccount = change<CardBinding>('/wallet/bank_card/save_bind_company_account')
export const unbindBankCard = change<ById>('/wallet/bank_card/un_bind')
export const applyWalletCardAgreement = post<
  { walletAccountId: string; bankCardId: string },
  { isSignedContract: number; signUrl?: string }
>('/wallet/isc/wa/sign_contract_apply', { always: { source: 2 }, change: true, repeatable: true })
