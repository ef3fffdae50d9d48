import type { CodeOf, StateLooks } from '@/core/codes'

/** The payment platforms at which the app does something of its own; `walletPlatformNames` has them all. */
export const Platform = {
  allinpay: 1,
  ccb: 2,
  yeepay: 3,
  lakala: 5,
  adapay: 6,
  alipayTransfer: 8,
  citicDirect: 12,
  alipayPreAuth: 13,
  xingyi: 17,
} as const

export const walletPlatformNames: Record<number, string> = {
  1: '通联支付',
  2: '建行支付',
  3: '易宝支付',
  4: '银联支付',
  5: '拉卡拉',
  6: 'Adapay',
  8: '支付宝转账',
  9: '甘肃农信收银台',
  10: '中信全付通',
  11: '中信银行',
  12: '中信银企直联',
  13: '支付宝预授权',
  14: '光大银行云缴费收银台',
  15: '浦发银行',
  16: '杭州银行',
  17: '星驿支付',
  18: 'QFpay',
}

/** "总账户（通联支付）" */
export const walletLabel = (alias = '', platform = 0): string =>
  alias && walletPlatformNames[platform] ? `${alias}（${walletPlatformNames[platform]}）` : alias

export const WalletStatus = { inUse: 1, underReview: 3, toSign: 4, opening: 5, rejected: 6, disabled: 7 } as const
export type WalletStatus = CodeOf<typeof WalletStatus>
export const walletStates: StateLooks<WalletStatus> = {
  [WalletStatus.inUse]: { text: '正常', tone: 'let' },
  [WalletStatus.underReview]: { text: '审核中', tone: 'due' },
  [WalletStatus.toSign]: { text: '待签署协议', tone: 'info' },
  [WalletStatus.opening]: { text: '开通中', tone: 'due' },
  [WalletStatus.rejected]: { text: '审核驳回', tone: 'overdue' },
  [WalletStatus.disabled]: { text: '已停用', tone: 'off' },
}

/** What an employee has been granted on a wallet. Everybody who is authorised holds `basic`. */
export const Grant = {
  basic: 1,
  recharge: 2,
  withdraw: 3,
  transfer: 4,
  bankCard: 5,
  authorize: 6,
  terminal: 7,
} as const
export type Grant = CodeOf<typeof Grant>
export const grantNames: Record<Grant, string> = {
  [Grant.basic]: '查看',
  [Grant.recharge]: '充值',
  [Grant.withdraw]: '提现',
  [Grant.transfer]: '转账',
  [Grant.bankCard]: '银行卡',
  [Grant.authorize]: '授权',
  [Grant.terminal]: '终端',
}

export const HolderType = { person: 1, enterprise: 2 } as const
export type HolderType = CodeOf<typeof HolderType>

/** A check of the platform's on a wallet that is being opened; any other value means that it isn't asked for. */
export const OpeningCheck = { waiting: 0, passed: 1 } as const

/** How a transaction is confirmed. The trade password is typed on the provider's own page. */
export const VerifyMode = { sms: 1, password: 2, scan: 3, smsThenPassword: 9 } as const
export type VerifyMode = CodeOf<typeof VerifyMode>

export const TransactionStatus = { running: 1, failed: 2, succeeded: 3, timedOut: 5 } as const
export type TransactionStatus = CodeOf<typeof TransactionStatus>
export const transactionStates: StateLooks<TransactionStatus> = {
  [TransactionStatus.running]: { text: '交易中', tone: 'due' },
  [TransactionStatus.failed]: { text: '交易失败', tone: 'overdue' },
  [TransactionStatus.succeeded]: { text: '交易成功', tone: 'info' },
  [TransactionStatus.timedOut]: { text: '交易超时', tone: 'overdue' },
}

export const Direction = { income: 1, expense: 2 } as const
export type Direction = CodeOf<typeof Direction>

/** What a line of a statement belongs to. */
export const BelongType = {
  tenant: 2,
  owner: 3,
  house: 1,
  recharge: 11,
  withdrawal: 12,
  transfer: 13,
  refund: 14,
  split: 21,
  handlingFee: 31,
  scanPayment: 41,
  agentPayment: 62,
  serviceFee: 71,
} as const
export type BelongType = CodeOf<typeof BelongType>
/** In the order in which they are offered. */
export const belongTypeNames = new Map<BelongType, string>([
  [BelongType.tenant, '租客'],
  [BelongType.owner, '业主'],
  [BelongType.house, '房源'],
  [BelongType.recharge, '充值'],
  [BelongType.withdrawal, '提现'],
  [BelongType.transfer, '转账'],
  [BelongType.refund, '退款'],
  [BelongType.split, '分账'],
  [BelongType.handlingFee, '手续费'],
  [BelongType.scanPayment, '扫码付'],
  [BelongType.agentPayment, '代付'],
  [BelongType.serviceFee, '服务费'],
])

export const PayChannel = { wallet: 'wallet', alipay: 'VSP511', wechat: 'VSP501' } as const
export type PayChannel = CodeOf<typeof PayChannel>
export const payChannelNames: Record<PayChannel, string> = { wallet: '平台账户', VSP511: '支付宝', VSP501: '微信' }

export const Association = { linked: 1, unlinked: 2 } as const
export type Association = CodeOf<typeof Association>

/** Which lines a bill can be settled with. */
export const FlowScene = { income: 1, expense: 2, scanPayments: 3 } as const
export type FlowScene = CodeOf<typeof FlowScene>

export const WithdrawType = { normal: 1, quick: 2 } as const
export type WithdrawType = CodeOf<typeof WithdrawType>

/** The cases in which a withdrawal may go without a code. */
export const FreeCase = { personToCard: 1, enterpriseToAccount: 2, enterpriseToCard: 3 } as const
export type FreeCase = CodeOf<typeof FreeCase>

export const RechargeMethod = { alipay: 11, wechat: 22, wechatMiniProgram: 41 } as const
export type RechargeMethod = CodeOf<typeof RechargeMethod>

/** What the check and the confirmation of a scanned code answer. */
export const ScanResult = { ok: 200, lapsed: 441, noPassword: 442, locked: 443, noRight: 444, newDevice: 445 } as const
export type ScanResult = CodeOf<typeof ScanResult>

/** The kinds of scanned confirmation, by what their codes contain. */
export const scanPrefixes = {
  transfer: 'WA_TRANSFER_APPLY_SCAN_REG_',
  payment: 'WA_TRANSACTION_CONFIRM_SCAN_REG_',
  withdrawal: 'WA_WITHDRAW_APPLY_SCAN_REG_',
} as const
export type ScanKind = keyof typeof scanPrefixes

/** Where the files of a wallet's opening belong. */
export const openingFiles = { bizType: 23, licence: 1, portrait: 4, emblem: 5 } as const

/** The kinds of account that 易宝支付 pays to. */
export const bankAccountTypes = ['借记卡', '贷记卡', '准贷卡', '存折', '对公卡', '单位结算卡'].map((name, index) => ({
  id: index + 1,
  name,
}))

export const terminalTypes = [{ id: 1, name: '智能POS机' }] as const
