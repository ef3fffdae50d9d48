import { change, get, post, type ById, type Page, type PageQuery } from '@/core/endpoint'
import type { Fen } from '@/core/money'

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

export const listWalletAuth = get<void, WalletAccount[]>('/wallet/wa/list_auth')
export const listWalletsSimple = get<void, WalletName[]>('/wallet/wa/list_simple')
export const listAllWalletAccounts = get<void, WalletName[]>('/wallet/wa/list_all_account')
export const listCollectionAccounts = post<
  PageQuery & { fuzzyKeyword?: string },
  Page<{ id: string; alias: string; name: string; phone: string }>
>('/wallet/isc/wa/list_collection_account')
export const viewWallet = post<ById, WalletAccount & { ownerName: string; bindPhone?: string }>('/wallet/wa/view')
export const createWallet = change<object, { accountId: string }>('/wallet/wa/create')
export const cancelWallet = change<{ id: string; verifyCode: string }>('/wallet/wa/cancellation')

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

export const getWalletOwnerInfo = get<ById, WalletOwner>('/wallet/wa/get_owner_info?id')
export const getWalletAuthInfo = post<ById, WalletAuthInfo>('/wallet/wa/get_wallet_auth_info')
/** No data where the wallet has no settings. */
export const getWalletAccountSetting = post<ById, WalletSetting | undefined>('/wallet/wa/get_account_setting')
/** Without a phone the code goes to the owner's. */
export const sendBindPhoneVerifyCode = change<{ id: string; phone?: string }>('/wallet/wa/send_bind_phone_verify_code')
export const bindWalletPhone = change<{ accountId: string; verifyCode: string; phone?: string }>(
  '/wallet/wa/bind_phone',
)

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

/** With an empty id, of all wallets together. */
export const getWalletAmountStat = get<ById, WalletAmounts>('/wallet/wa/amount_stat?id')
export const listWalletFlows = post<WalletFlowQuery, Page<WalletFlow>>('/wallet/tf/list')
export const getWalletFlowStat = post<WalletFlowQuery, Record<string, Fen>>('/wallet/tf/stat')
export const listWalletMonthFlows = post<WalletFlowQuery, Page<WalletMonth>>('/wallet/tf/month_list')
/** Flows that a bill can be settled with. */
export const listWalletFlowsForBiz = post<BizFlowQuery, Page<WalletFlow>>('/wallet/tf/list_4_biz')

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

export const listWalletBankCards = get<{ waId: string }, BankCard[]>('/wallet/bank_card/list_simple_by_wa_id?waId')
export const bindBankCard = change<object>('/wallet/bank_card/one_step_bind')
export const unbindBankCard = change<ById>('/wallet/bank_card/un_bind')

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

export const getTransactionVerifyMode = post<ById, { transactionVerifyMode: VerifyMode; isSetPayPwd: number }>(
  '/wallet/biz/get_transaction_verify_mode',
)
export const applyWithdraw = change<object, StartedTransaction>('/wallet/biz/withdraw_apply')
export const applyTransfer = change<object, StartedTransaction>('/wallet/biz/transfer_apply')
/** Has the verification code of a transfer sent. */
export const preApplyTransfer = change<
  { accountId: string; amount: Fen } | { accountId: string; count: number; totalAmount: Fen }
>('/wallet/biz/pre_transfer_apply')
export const applyUniversalPayment = change<object, StartedTransaction>('/wallet/biz/universal_payment_apply')
export const confirmTransaction = change<Confirmation, StartedTransaction | undefined>(
  '/wallet/biz/transaction_confirm',
)
export const resendPaySmsCode = change<{ transactionFlowId: string }>('/wallet/isc/biz/resend_pay_sms_verify_code')
export const getTransactionStatus = post<ById, TransactionStatus>('/wallet/isc/biz/get_transaction_status', {
  fresh: true,
})

/** Answers the provider's page where the password is set. */
export const applySetPayPassword = change<{ accountId: string }, string>('/wallet/wa/set_pay_pwd_apply', {
  always: { source: 2 },
})
/** 1 when the wallet has a trade password. */
export const getPayPasswordSetStatus = post<ById, number>('/wallet/wa/get_pay_pwd_set_status', { fresh: true })

export interface BillOnlinePayment {
  totalMoney: Fen
  payWalletAccountId: string
  payWalletIsBindPhone: number
}

export const getBillOnlinePayInfo = post<ById, BillOnlinePayment>('/app2b/bill/get_online_pay_info')
