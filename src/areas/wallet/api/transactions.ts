import { change, post, type ById } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import { VerifyMode, type RechargeMethod, type TransactionStatus, type WithdrawType } from '../codes'

/** What every request carries that starts a payment out of a wallet. */
export interface Authority {
  transactionVerifyMethod?: VerifyMode
  /** Where the code is sent beforehand. */
  verifyCode?: string
}

export interface StartedTransaction {
  transactionFlowId: string
  /** The provider's page that finishes it. */
  transactionJumpUrl?: string
}

export interface Withdrawal {
  accountId: string
  amount: Fen
  bankCardId: string
  bankRemark?: string
  withdrawType?: WithdrawType
}

export interface Transfer {
  accountId: string
  amount: Fen
  receiveAccountId: string
  summary?: string
}

export interface CardPayee {
  receiverName: string
  bankAccountType: number
  bankCardNo: string
  bankName: string
  bankCode: string
  amount: Fen
  summary: string | null
}

export interface BatchPayment {
  accountId: string
  platform: number
  yeepayList: CardPayee[]
}

export interface Confirmation {
  transactionFlowId: string
  smsVerifyCode?: string
  /** 1 for a payment made for others, else 2. */
  source?: 1 | 2
}

export interface Verification {
  transactionVerifyMode: VerifyMode
  isSetPayPwd: 0 | 1
}

const fromTheApp = { always: { source: 2 } }

/** Who has no way of their own confirms by SMS. */
export const getTransactionVerifyMode = post<ById, Verification>('/wallet/biz/get_transaction_verify_mode', {
  read: sent => ({ transactionVerifyMode: VerifyMode.sms, ...sent }),
})
export const applyWithdraw = change<Withdrawal & Authority, StartedTransaction>(
  '/wallet/biz/withdraw_apply',
  fromTheApp,
)
export const applyTransfer = change<(Transfer | BatchPayment) & Authority, StartedTransaction>(
  '/wallet/biz/transfer_apply',
  fromTheApp,
)
/** Has the code sent that a transfer at 易宝支付 carries. */
export const preApplyTransfer = change<
  { accountId: string; amount: Fen } | { accountId: string; count: number; totalAmount: Fen }
>('/wallet/biz/pre_transfer_apply', { repeatable: true })
/** Pays an order for promotion coins or deposit, which `equityType` tells apart. */
export const applyUniversalPayment = change<
  { accountId: string; amount: Fen; equityType: number } & Authority,
  StartedTransaction
>('/wallet/biz/universal_payment_apply')
export const confirmTransaction = change<Confirmation, StartedTransaction | undefined>(
  '/wallet/biz/transaction_confirm',
)
export const resendPaySmsCode = change<{ transactionFlowId: string }>('/wallet/isc/biz/resend_pay_sms_verify_code', {
  repeatable: true,
})
export const getTransactionStatus = post<ById, TransactionStatus>('/wallet/isc/biz/get_transaction_status', {
  fresh: true,
})

// Recharging

export interface RechargeFee {
  /** A text: "0.38%". */
  onlinePayRate: string
  handlingFee: Fen
  /** What the payer pays. */
  amountTotal: Fen
}

export interface Recharge {
  accountId: string
  amount: Fen
  paymentMethod: RechargeMethod
  wxMaAppId: string
  wxMaCode: string
}

export const getRechargeHandlingFee = post<{ amount: Fen }, RechargeFee>('/wallet/biz/get_recharge_handling_fee')
/**
 * `paymentInfo` is an address for Alipay, and otherwise JSON: the prepared payment, or the mini program with its page.
 * Nothing is paid before the user has been there, so it may be sent again.
 */
export const applyRecharge = change<Recharge, { transactionFlowId: string; paymentInfo?: string }>(
  '/wallet/biz/recharge_apply',
  { repeatable: true },
)

// Bills that a wallet pays

export interface BillOnlinePayment {
  totalMoney: Fen
  payWalletAccountId: string
  payWalletAccountAlias: string
  payWalletAccountOwnerName: string
  payWalletAccountOwnerPhone: string
  payWalletIsBindPhone: number
  recvWalletAccountAlias: string
  recvWalletAccountOwnerName: string
  recvWalletAccountOwnerPhone: string
}

export const getBillOnlinePayInfo = post<ById, BillOnlinePayment>('/app2b/bill/get_online_pay_info')
export const billOnlinePayStart = change<{ billId: string; billBizId: string } & Authority, StartedTransaction>(
  '/app2b/bill/start_online_pay',
  fromTheApp,
)
