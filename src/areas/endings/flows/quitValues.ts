import type { PropertyDelivery } from '@/areas/handover/api'
import type { DeliveryConfig } from '@/areas/handover/rules/configuration'
import type { QuitPayee, QuitPayeeSettings } from '@/areas/people/rules/payee'
import type { FileRecord } from '@/core/api/files'
import type { IdName } from '@/core/endpoint'
import type { FieldSetting } from '@/core/fieldConfig'
import { toFen, type Fen } from '@/core/money'
import type { QuitHandling, QuitLine, StoredQuit } from '../api'
import { QuitType } from '../codes'
import type { DaySettings } from '../rules/days'
import type { Applied } from './lookups'
import type { NewHouse } from './useMeterCarryOver'
import type { SettlementSide } from './useSettlement'

/** How a form was opened. */
export interface QuitEntry {
  id: string
  /** It begins as a breach. */
  type?: string
  /** It is new, so the refund is proposed to go to the signer. */
  initFul?: string
  isEdit?: boolean
  resubmit?: string
  contratBreakId?: string
  /** The tenant's application that it carries out, and the day that it asks for. */
  roomQuitId?: string
  quitTime?: string
  isSublet?: boolean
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
  /** Without a `start`, it begins with the quit that the contract's view holds. */
  startsAsStored?: boolean
  /** A step of a move leaves what was entered here when the user goes back, and takes it up again. */
  kept?: KeptEntry
}

export interface KeptEntry {
  quit?: KeptQuit
}

interface KeptSide {
  /** Without them, those that are worked out anew hold. */
  lines: QuitLine[] | undefined
  entered: Pick<SettlementSide, 'handling' | 'payment' | 'badDebtReason'>
}

export interface KeptQuit {
  form: object
  application: Applied | undefined
  own: KeptSide
  owner: KeptSide
  handover?: PropertyDelivery
  balanceKinds?: number[]
}

export interface QuitFields extends QuitPayeeSettings {
  quiteDate?: DaySettings
  quiteComment?: FieldSetting
  picLists?: FieldSetting
  paymentMethod?: FieldSetting<string>
  templateId?: { checked?: number | boolean; default?: string }
  noticeOfLeaseTerminationConfig?: { checked?: number | boolean; empIds?: IdName[] }
  disabledCost?: string[]
  disabledBreachCost?: string[]
  deliveryConfig?: DeliveryConfig
}

export const emptyQuit = (entry: QuitEntry) => ({
  ...({} as QuitPayee & QuitHandling),
  terminateType: (entry.isSublet ? QuitType.sublet : entry.type ? QuitType.breach : QuitType.normal) as number,
  quiteDate: '',
  predictTime: '',
  quiteReason: undefined as string | undefined,
  quiteComment: '',
  files: [] as FileRecord[],
  notifiers: [] as IdName[],
  isSendConfirm: 0,
  templateId: undefined as string | undefined,
  isNeedCleanFee: 0,
  cleanFee: undefined as Fen | undefined,
})

/** What the form shows of a quit that was entered before. */
export function valuesOf(stored: StoredQuit) {
  const { terminateType, quiteDate, quiteReason, quiteComment = '', files, actualQuitBill } = stored
  return {
    ...{ terminateType, quiteDate, quiteReason, quiteComment, files },
    ...(stored.handleMethodFlag && {
      handleMethodFlag: stored.handleMethodFlag,
      entrustUserName: stored.entrustUserName,
      entrustPhone: stored.entrustPhone,
      depositReceiptFlag: stored.depositReceiptFlag,
    }),
    predictTime: stored.predictTime || quiteDate,
    isNeedCleanFee: actualQuitBill?.isNeedCleanFee ?? 0,
    cleanFee: toFen(actualQuitBill?.cleanFee) || undefined,
  }
}
