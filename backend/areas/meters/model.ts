import type { ExtraFee, MultiRatePrice } from '@/areas/meters/api/detail'
import type {
  AllocationMode,
  BillingMethod,
  MeterKind,
  MeterRole,
  PaymentMode,
  RechargeStatus,
  WaterKind,
} from '@/areas/meters/codes'
import type { LogEntry } from '@/areas/meters/api/records'
import type { Fen, Yuan } from '@/core/money'
import type { Charge } from '../bills/model'
import type { VendorDevice } from '../devices/model'

/** A meter as its vendor knows it, bound or not. */
export interface MeterDevice extends VendorDevice {
  /** Missing for an electric meter. */
  water?: WaterKind
  /** Of a Lumio meter: its `MeterModel`, and whether it has been given a network. */
  type?: number
  isNetworkConfigured?: boolean
  /** It can't charge by the time of day. */
  isSingleRate?: boolean
  paymentMode: PaymentMode
  overdraft: Yuan
  reading: number
}

/** What a meter charges. */
export interface MeterTerms {
  unitPrice: Yuan
  /** With it, the price follows the time of day. */
  multiRatePrice?: MultiRatePrice
  extraFees: ExtraFee[]
  billingMethod: BillingMethod
  pubAllocationMode: AllocationMode
}

export interface Meter extends MeterDevice, MeterTerms {
  /** Empty for the meter of an outdoor unit, which has a `location` instead. */
  roomId: string
  location?: string
  /** Water meters are all main ones. */
  role: MeterRole
  /** Of a sub meter: its main meter, its type from the dictionary, and the outdoor unit that it shares in. */
  pid?: string
  meterSubType?: string
  outdoorUnitId?: string
  bindTime: number
  remark: string
  balance: Yuan
  /** By room: the contracts or stays for which its account was opened last. A shared meter has an account for each room. */
  holderIds: Record<string, string[]>
  /** Of a shared meter: the parts of its balance that belong to the rooms. */
  roomBalances?: Record<string, Fen>
  /** The room whose clearing a phone is about to take to the meter. */
  roomToClear?: string
  /** Out of order: it reports nothing and takes no orders. */
  isFaulty?: boolean
  /** It takes orders and never answers them. */
  isSilent?: boolean
  /** It answers every order with a failure. */
  isFailing?: boolean
  isUninitialized?: boolean
  /** Where it isn't its account's. */
  runtimeMode?: number
  isCutOff: boolean
  /** It was cut off by its balance, and whatever lifts that restores it. */
  isCutForArrears?: boolean
  /** It was cut off by hand, but not by force. */
  isCutUntilRecharge?: boolean
  guaranteeDeadline?: number
  associationTime?: number
  /** Where the next reading counts from. */
  lastRead: { value: number; time: number }
}

interface OfMeter {
  id: string
  meterId: string
  createTime: number
}

export interface MeterLog extends OfMeter, LogEntry {
  log: 'change' | 'order' | 'alarm'
  /** Of an order that is on its way: when the meter answers, and what it does then. */
  pending?: { due: number; carryOut: () => void }
}

export interface MeterRecharge extends OfMeter {
  money: Fen
  quantity: number
  status: RechargeStatus
  /** Of a shared meter: the rooms that it was for, in equal parts. */
  roomIds: string[]
  /** The contract and the stays of that time. */
  bizIds: string[]
  createName: string
  comment: string
  billId?: string
  cancelReason?: string
  /** What its meter was, once that is unbound. `meterId` is empty then. */
  unbound?: Pick<Meter, 'tenantId' | 'roomId' | 'water'>
}

export interface Share {
  roomId: string
  usage: number
  /** The contracts or stays that used it. */
  payerIds: string[]
}

export interface Reading extends OfMeter {
  value: number
  time: number
  last: Meter['lastRead']
  usage: number
  /** Who pays for it. Under a flat's main meter, what the rooms' own meters have counted is left out. */
  shares: (Share & { charges: Charge[] })[]
  terms: MeterTerms
  /** What a prepaid meter counts has been paid from its balance. */
  isPostpaid: boolean
  /** The handover that told it. */
  handoverId?: string
  createName: string
  comment: string
  fileIds: string[]
}

/** What a meter counted in a day; `charged` is what that took from its balance. */
export interface UsageDay extends OfMeter {
  usage: number
  reading: number
  /** Nobody lived there. */
  isVacant: boolean
  charged?: { money: Fen; price: Yuan; balance: Yuan; renterName: string }
}

/** A movement of a contract's prepaid account. */
export interface AccountFlow {
  id: string
  contractId: string
  kind: MeterKind
  type: 'topUp' | 'consumption' | 'clearing'
  amount: Fen
  createTime: number
  comment: string
  createName?: string
  roomId?: string
  billId?: string
  cancelReason?: string
}
