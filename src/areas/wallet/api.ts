import { apiChange, apiGet, apiPost, type CallOptions, type Page, type PageQuery } from '@/core/request'
import type { Fen } from '@/core/money'

const part = encodeURIComponent

/** A wallet that the signed-in employee owns or may use. */
export interface WalletAccount {
  id: string
  alias: string
  platform?: number
  /** 1 in use, 3 under review, 4 agreement to sign, 5 being opened, 6 rejected, 7 disabled. */
  status: number
  /** 2 recharge, 3 withdraw, 4 transfer, 5 bank cards, 6 authorise, 7 terminals. */
  operationList?: number[]
  isOwner: number | null
  isBindPhone: number
  isSetPayPwd: number
  ownerPhone: string
  /** 1 person, 2 enterprise. */
  userType: number
  isWxPayOpen: number
  isAliPayOpen: number
  isSignedContract: number
}

export interface WalletName {
  id: string
  alias: string
  platform: number
}

// Accounts

/** `status` 2: the company is certified, which a wallet needs. */
export const getCertificationStatus = () =>
  apiGet<{ status: number; failReason?: string }>('/basic/tenant_organization/certification_status')
export const listWalletAuth = () => apiGet<WalletAccount[]>('/wallet/wa/list_auth')
export const listWalletsSimple = () => apiGet<WalletName[]>('/wallet/wa/list_simple')
export const listAllWalletAccounts = () => apiGet<WalletName[]>('/wallet/wa/list_all_account')
export const listCollectionAccounts = (query: PageQuery & { fuzzyKeyword?: string }) =>
  apiPost<Page<{ id: string; alias: string; name: string; phone: string }>>(
    '/wallet/isc/wa/list_collection_account',
    query,
  )
export const viewWallet = (id: string) =>
  apiPost<WalletAccount & { ownerName: string; bindPhone?: string }>('/wallet/wa/view', { id })
export const createWallet = (form: object) => apiChange<{ accountId: string }>('/wallet/wa/create', form)
export const cancelWallet = (body: { id: string; verifyCode: string }) => apiChange('/wallet/wa/cancellation', body)

export interface WalletOwner {
  name: string
  /** For display. */
  idCardNo: string
  originalIdCardNo: string
  ownerPhone: string
}

export interface WalletAuthInfo {
  operations: string[]
  isSetPayPwd: number
  isOwner: number
  transactionVerifyMode: VerifyMode
}

export interface WalletSetting {
  isSupportQuickWithdraw?: number
  withdrawRate?: number
  withdrawPwdFreeVerifyList?: object[]
  isEnableUniversalCollectionCode?: number
}

export const getWalletOwnerInfo = (id: string) => apiGet<WalletOwner>(`/wallet/wa/get_owner_info?id=${part(id)}`)
export const getWalletAuthInfo = (id: string) => apiPost<WalletAuthInfo>('/wallet/wa/get_wallet_auth_info', { id })
/** No data where the wallet has no settings. */
export const getWalletAccountSetting = (id: string) =>
  apiPost<WalletSetting | undefined>('/wallet/wa/get_account_setting', { id })
/** Without a phone the code goes to the owner's. */
export const sendBindPhoneVerifyCode = (body: { id: string; phone?: string }) =>
  apiChange('/wallet/wa/send_bind_phone_verify_code', body)
export const bindWalletPhone = (body: { accountId: string; verifyCode: string; phone?: string }) =>
  apiChange('/wallet/wa/bind_phone', body)

// Balances and flows

export interface WalletAmounts {
  allAmount: Fen
  freezenAmount: Fen
  beSettledAmount: Fen
  settlementAmount: Fen
}

export interface WalletFlowQuery extends PageQuery {
  accountId?: string
  accountIdList?: string[]
  fuzzyQueryType?: number
  fuzzyKeyword?: string
  amountMin?: Fen | ''
  amountMax?: Fen | ''
  belongType?: number | ''
  payChannel?: string
  /** 1 income, 2 expense. */
  direction?: 1 | 2 | ''
  status?: number | ''
  transactionTimeBegin?: string | number
  transactionTimeEnd?: string | number
  completedTimeBegin?: string | number
  completedTimeEnd?: string | number
  associationStatus?: 1 | 2 | null
  feeSubjectIdList?: string[]
}

export interface WalletFlow {
  id: string
  /** 1 running, 2 failed, 3 succeeded. */
  status: number
  statusName: string
  direction: number
  amount: Fen
  summary: string
  belongTypeName: string
  receiveAccountName: string
  transactionChannelTypeName: string
  transactionTime: number
  completedTime?: number
  serialNumber: string
}

/** `expendTotal` is negative. */
export interface WalletMonth {
  month: string
  totalCount: number
  incomeTotal: Fen
  expendTotal: Fen
}

export interface BizFlowQuery extends PageQuery {
  /** 1 ordinary flows, 2 for a bill that pays out, 3 scanned payments. */
  bizScene: 1 | 2 | 3
  deptId?: string
  amountMin?: Fen
  amountMax?: Fen
  amountLimitMax?: Fen
  transactionTimeBegin?: string
  transactionTimeEnd?: string
  fuzzyQueryType?: number
  fuzzyKeyword?: string
}

/** Without an id, of all wallets together. */
export const getWalletAmountStat = (id = '', options?: CallOptions) =>
  apiGet<WalletAmounts>(`/wallet/wa/amount_stat?id=${part(id)}`, undefined, options)
export const listWalletFlows = (query: WalletFlowQuery) => apiPost<Page<WalletFlow>>('/wallet/tf/list', query)
export const getWalletFlowStat = (query: WalletFlowQuery) => apiPost<Record<string, Fen>>('/wallet/tf/stat', query)
export const listWalletMonthFlows = (query: WalletFlowQuery) =>
  apiPost<Page<WalletMonth>>('/wallet/tf/month_list', query)
/** Flows that a bill can be settled with. */
export const listWalletFlowsForBiz = (query: BizFlowQuery) => apiPost<Page<WalletFlow>>('/wallet/tf/list_4_biz', query)

// Bank cards

export interface BankCard {
  id: string
  bankCardNo: string
  bankName: string
  cardholder?: string
  bankAccountName?: string
  branchBankName?: string
  branchNumber?: string
  /** 1: an account of a company. */
  isPublicAccount: number
  isAllowUnbind: number
}

export const listWalletBankCards = (walletId: string) =>
  apiGet<BankCard[]>(`/wallet/bank_card/list_simple_by_wa_id?waId=${part(walletId)}`)
export const bindBankCard = (card: object) => apiChange('/wallet/bank_card/one_step_bind', card)
export const unbindBankCard = (id: string) => apiChange('/wallet/bank_card/un_bind', { id })
/** An empty name when no bank knows the card. */
export const getBankNameCode = (bankCardNo: string) =>
  apiPost<{ bankName: string; bankCode: string }>('/basic/isc/common/get_bank_name_code', { bankCardNo })

// Moving money

/** 1 SMS code, 2 password on the provider's page, 3 scan, 9 SMS code and then the provider's page. */
export type VerifyMode = 1 | 2 | 3 | 9

export interface StartedTransaction {
  transactionFlowId: string
  /** The provider's page that finishes it. */
  transactionJumpUrl?: string
}

export interface Confirmation {
  transactionFlowId: string
  smsVerifyCode?: string
  /** 1 payment for others, 2 bill. */
  source?: 1 | 2
}

/** 1 running, 2 failed, 3 succeeded, 5 timed out. */
export type TransactionStatus = 1 | 2 | 3 | 5

export const getTransactionVerifyMode = (id: string) =>
  apiPost<{ transactionVerifyMode: VerifyMode; isSetPayPwd: number }>('/wallet/biz/get_transaction_verify_mode', { id })
export const applyWithdraw = (withdrawal: object) =>
  apiChange<StartedTransaction>('/wallet/biz/withdraw_apply', withdrawal)
export const applyTransfer = (transfer: object) => apiChange<StartedTransaction>('/wallet/biz/transfer_apply', transfer)
/** Has the verification code of a transfer sent. */
export const preApplyTransfer = (
  transfer: { accountId: string; amount: Fen } | { accountId: string; count: number; totalAmount: Fen },
) => apiChange('/wallet/biz/pre_transfer_apply', transfer)
export const applyUniversalPayment = (order: object) =>
  apiChange<StartedTransaction>('/wallet/biz/universal_payment_apply', order)
export const confirmTransaction = (confirmation: Confirmation) =>
  apiChange<StartedTransaction | undefined>('/wallet/biz/transaction_confirm', confirmation)
export const resendPaySmsCode = (transactionFlowId: string) =>
  apiChange('/wallet/isc/biz/resend_pay_sms_verify_code', { transactionFlowId })
export const getTransactionStatus = (id: string) =>
  apiPost<TransactionStatus>('/wallet/isc/biz/get_transaction_status', { id }, { fresh: true })

/** Answers the provider's page where the password is set. */
export const applySetPayPassword = (accountId: string) =>
  apiChange<string>('/wallet/wa/set_pay_pwd_apply', { accountId, source: 2 })
/** 1 when the wallet has a trade password. */
export const getPayPasswordSetStatus = (id: string) =>
  apiPost<number>('/wallet/wa/get_pay_pwd_set_status', { id }, { fresh: true })

export interface BillOnlinePayment {
  totalMoney: Fen
  payWalletAccountId: string
  payWalletIsBindPhone: number
}

export const getBillOnlinePayInfo = (id: string) =>
  apiPost<BillOnlinePayment>('/app2b/bill/get_online_pay_info', { id })
