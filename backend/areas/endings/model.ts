import type { QuitLine, QuitRequest } from '@/areas/endings/api'
import type { HolderKind } from '@/areas/handover/screens'
import type { Fen } from '@/core/money'
import type { MeterKind } from '@/areas/meters/codes'
import type { Employee } from '../accounts/model'

/** What contracts with tenants, contracts with owners and stays have in common when they end. */
export interface Leaver {
  kind: HolderKind
  id: string
  tenantId: string
  customerId: string
  roomIds: string[]
  begin: number
  end?: number
  price: Fen
  deposit: Fen
  plannedBillIds: string[]
  /** Where rooms leave a contract that goes on: with which others they had joined it. Only the bills of those are theirs. */
  joining?: string
  /** Only one room leaves the contract, and its ending has this id. Price and deposit are the room's then. */
  rowId?: string
}

/** What a quit hands in for approval. */
export interface Asked {
  by: Employee
  request: QuitRequest
  /** What the bills came to when it was asked for. */
  balance: Fen
}

/** A bill that was open when the record ended, with what had been waived of each line by then. */
export interface OpenBill {
  id: string
  exempts: Record<string, Fen>
}

/** What a settlement has added to the balance of a meter, or of one of the contract's accounts. */
export interface BalanceMove {
  meterId?: string
  /** On a shared meter: the room whose balance it is. */
  roomId?: string
  account?: MeterKind
  money: Fen
  /** Those whose money it took off the meter. */
  holderIds?: string[]
}

/** A quit that holds, under the id of its record. It keeps what is needed to take it back. */
export interface Ending {
  id: string
  tenantId: string
  kind: HolderKind
  request: QuitRequest
  /** The bills that settle it. */
  billIds: string[]
  openBills: OpenBill[]
  balanceMoves: BalanceMove[]
  /** Those who left with the contract, and by their ids what they were settled with for. */
  residentIds: string[]
  linesOfStays?: Record<string, QuitLine[]>
  /** Of one room: what it took off the contract's terms, and off the lines of its later bills. */
  reduction?: { price: Fen; laterRents: Fen[]; deposit: Fen; cuts: Record<string, Fen> }
  /** `key` is the secret in the link of the page on which it is confirmed. */
  confirmation?: { key: string; confirmedAt?: number }
}
