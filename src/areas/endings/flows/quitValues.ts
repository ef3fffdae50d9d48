import type { PropertyDelivery } from '@/areas/handover/api'
import type { DeliveryConfig } from '@/areas/handover/rules/configuration'
import type { Held } from '@/areas/people/flows/usePerson'
import type { QuitPayee, QuitPayeeSettings } from '@/areas/people/rules/payee'
import type { FileRecord } from '@/core/api/files'
import type { ById, IdName } from '@/core/endpoint'
import type { FieldSetting } from '@/core/fieldConfig'
import type { Fen } from '@/core/money'
import type { QuitHandling, StoredQuit } from '../api'
import type { QuitType } from '../codes'
import type { DaySettings } from '../rules/days'
import type { NewHouse } from './useMeterCarryOver'
import { noSideChoices, type SideChoices } from './useSettlement'

/** A form may work on a quit that was entered before: correct the one that stands, or hand the refused one in again. */
export type Again = 'standing' | 'refused' | undefined

export const againFor = (corrects: unknown, resubmits: unknown): Again =>
  corrects ? 'standing' : resubmits ? 'refused' : undefined

/** How a form was opened. */
export interface QuitEntry {
  id: string
  again?: Again
  /** It begins as a breach. */
  type?: string
  /** It is new, so the refund is proposed to go to the signer. */
  initFul?: string
  contratBreakId?: string
  /** Where one room of a contract is quit: that contract, and the room's house. The room's own record needn't tell them. */
  contractId?: string
  houseId?: string
  /** The tenant's application that it carries out, and the day that it asks for. */
  roomQuitId?: string
  quitTime?: number | string
  /** The tenant's refund account as their application for a sublet names it. */
  subletDetailInfo?: QuitPayee
  /** In a room change: the new house, to whose meters the balances can move. */
  movesTo?: NewHouse
  /** In a room change: the first day that is paid for in the new house. */
  nextBegin?: string
  /** In a room change: the houses that aren't left. */
  keptHouseIdList?: string[]
  leavingHouses?: string[]
  /** What a move knows of the quit beforehand. */
  start?: Partial<StoredQuit>
  /** A step of a move keeps what was chosen here when the user goes back, and goes on with it. */
  kept?: { quit?: QuitChoices }
}

export interface QuitFields extends QuitPayeeSettings {
  quiteDate?: DaySettings
  quiteComment?: FieldSetting
  picLists?: FieldSetting
  paymentMethod?: FieldSetting<string>
  templateId?: { checked?: number | boolean; default?: string }
  noticeOfLeaseTerminationConfig?: { checked?: number | boolean; empIds?: IdName[] }
  /** The fee subjects that aren't offered for a normal quit, and for a breach. */
  disabledCost?: ById[]
  disabledBreachCost?: ById[]
  deliveryConfig?: DeliveryConfig
}

/** What the form proposes until somebody has chosen. */
export interface QuitProposals extends QuitHandling {
  terminateType: QuitType
  quiteDate: string
  predictTime: string
  quiteReason?: string
  quiteComment: string
  files: FileRecord[]
  notifiers: IdName[]
  isSendConfirm: number
  templateId?: string
  isNeedCleanFee: number
  cleanFee?: Fen
  /** The kinds of balance that move along to the new house. */
  balanceKinds: number[]
}

/** What people have done in a quit form besides. */
export interface QuitActs {
  /** The lines stay those of this day, although the leaving day is another now. */
  linesDay: string | undefined
  /** Of a quit that stands: the lines were worked out anew. */
  isRecalculated: boolean
  /** Day and payee come from the tenant's application. */
  takesApplication: boolean | undefined
  payee: Held<QuitPayee>
  /** Gone through and saved. */
  handover: PropertyDelivery | undefined
  own: SideChoices
  owner: SideChoices
}

export type QuitChoices = QuitActs & Partial<QuitProposals>

export const noChoices = (): QuitChoices => ({
  linesDay: undefined,
  isRecalculated: false,
  takesApplication: undefined,
  payee: { typed: {} },
  handover: undefined,
  own: noSideChoices(),
  owner: noSideChoices(),
})
