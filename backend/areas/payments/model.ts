import type { Payer } from '@/areas/bills/api/bills'
import type { PayeeInfo } from '@/areas/bills/api/settlement'
import type { BillParty } from '@/areas/bills/codes'
import type { Fen } from '@/core/money'
import type { FlowPart } from '../bills/model'

/** A request to pay a bill. It holds the bill until it is paid or has ended; how it stands follows from its fields. */
export interface PaymentApplication {
  id: string
  tenantId: string
  billId: string
  /** What is booked on the bill once it is paid. */
  parts: FlowPart[]
  /** What the payee is owed; without sign. */
  money: Fen
  payee: PayeeInfo
  /** Where it is paid from the shop's wallet into another. */
  toWalletId?: string
  remarks?: string
  fileIds?: string[]
  empId: string
  createTime: number
  /** The agent payment that pays it. */
  agentPayId?: string
  /** The flow that it was booked with. */
  flowId?: string
  ended?: { time: number; reason: string }
  isDeleted?: boolean
}

/** Pays applications of one payee out of a wallet. */
export interface AgentPayment {
  id: string
  tenantId: string
  walletId: string
  applicationIds: string[]
  /** Its application was made only for it, and ends with it. */
  isDirect?: boolean
  payee: PayeeInfo
  amount: Fen
  fee: Fen
  /** The part of the fee that is taken off what the payee gets. */
  payeeFee: Fen
  bankRemark?: string
  empId: string
  createTime: number
  invitation?: 'open' | 'accepted'
  /** Its latest try. It is held for as long as that transaction runs. */
  batch?: { number: string; transactionId: string }
  /** `stranded`: the money has left the wallet, and the platform keeps it until it is given a card that takes it. */
  outcome?: { how: 'paid' | 'stranded' | 'failed' | 'cancelled'; time: number; reason?: string }
  receiptFileId?: string
  isDeleted?: boolean
}

export interface ClaimLine {
  id: string
  subjectId: string
  subjectName: string
  money: Fen
  spentOn: number
  begin: number
  end: number
  description: string
  fileIds: string[]
}

/** What an employee has laid out and wants back. Whether an agreed one is paid follows from its bills. */
export interface Claim {
  id: string
  tenantId: string
  number: string
  party: BillParty
  /** The house or project that bears the cost. */
  targetId: string
  deptId: string
  applicantId: string
  /** Who entered it. */
  empId: string
  payee: Partial<Payer>
  lines: ClaimLine[]
  comment: string
  fileIds: string[]
  createTime: number
  decision?: { how: 'agreed' | 'completed' | 'refused' | 'void'; reason?: string }
  isDeleted?: boolean
}
