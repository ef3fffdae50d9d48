import type { Authorisation, Terminal, WalletSetting } from '@/areas/wallet/api/accounts'
import type { BankCard } from '@/areas/wallet/api/cards'
import type { YeepayOpening } from '@/areas/wallet/api/opening'
import type { FlowNotes } from '@/areas/wallet/api/statements'
import type {
  BelongType,
  HolderType,
  PayChannel,
  TransactionStatus,
  VerifyMode,
  WalletStatus,
} from '@/areas/wallet/codes'
import type { Fen } from '@/core/money'

/** It holds no balance: that follows from its lines. */
export interface Wallet {
  id: string
  tenantId: string
  alias: string
  platform: number
  status: WalletStatus
  userType: HolderType
  ownerId: string
  /** The person or company in whose name the platform keeps it. */
  holderName: string
  idCardNo: string
  photoIds: string[]
  phone: string
  isPhoneBound: boolean
  /** Hashed. */
  tradePassword?: string
  authorisations: Omit<Authorisation, 'empName' | 'isOwner'>[]
  /** The department whose online payments come here, with those below it that have no wallet of their own. */
  deptId?: string
  setting: WalletSetting
  rejectReason?: string
  /** What was sent to open it, where the platform asks for more than a name. */
  yeepay?: YeepayOpening
  merchantNo?: string
  isClosed?: boolean
}

export interface Card extends BankCard {
  walletId: string
}

export interface KeptTerminal extends Terminal {
  walletId: string
}

/** One movement of money: out of a wallet, into one, or between two. */
export interface Transaction {
  id: string
  tenantId: string
  type: BelongType
  payerId?: string
  payeeId?: string
  /** The side that isn't a wallet: a tenant, a bank card. */
  party?: string
  amount: Fen
  /** Leaves the paying wallet on top of the amount. */
  fee: Fen
  summary: string
  detail?: string
  channel: PayChannel
  /** The bill that it pays. */
  billId?: string
  /** As stored; `statusOf` also knows when the time has run out. */
  status: TransactionStatus
  createTime: number
  completedTime?: number
  /** It lapses unless it is finished by then. */
  expires?: number
  /** Money from outside can't be used before. */
  settlesAt?: number
  /** Of a payment that an employee has applied for. */
  request?: PaymentRequest
}

export interface PaymentRequest {
  empId: string
  mode: VerifyMode
  /** What it waits for. */
  awaits: 'code' | 'password'
  /** The text of the code that confirms it by scanning. */
  traceId?: string
  /** Who is told when it is paid, and about which of their records. */
  purpose?: { name: string; bizId: string }
}

/** What a transaction means for one wallet. */
export interface Line extends FlowNotes {
  id: string
  transactionId: string
  walletId: string
  /** Negative where money leaves, and then with the fee. */
  change: Fen
  billId?: string
}
