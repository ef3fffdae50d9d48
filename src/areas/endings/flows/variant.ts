import type { QuitLineOptions } from '@/areas/fees/flows/settlementLines'
import type { LineRights } from '@/areas/fees/rules/lineRights'
import type { PaymentRecord } from '@/areas/fees/rules/payment'
import type { DeliveryQuery } from '@/areas/handover/api'
import type { HolderKind } from '@/areas/handover/screens'
import type { PayeeLayout } from '@/areas/people/rules/payee'
import type { TemplateQuery } from '@/areas/signing/api'
import type { DictionaryName } from '@/components/form/useDictionary'
import type { DecisionRule } from '@/core/decision'
import type { ById } from '@/core/endpoint'
import type { Mark } from '@/core/marks'
import type { Envelope } from '@/core/request'
import type { FeeList, FeeListQuery, QuitLine, QuitReply, QuitRequest } from '../api'
import type { Handling, QuitType } from '../codes'
import type { Settled } from '../rules/lineChanges'
import type { QuitView } from '../rules/views'
import type { QuitWords } from '../rules/words'
import type { QuitFields } from './quitValues'

/** What a form may ask for, and what it looks at before it is sent. */
type Part =
  /** Normal or a breach. */
  | 'type'
  /** A normal quit may be bound to the last day of the term. */
  | 'dayOfType'
  | 'payDay'
  | 'handling'
  /** A bank is named with its branch. */
  | 'branch'
  | 'cleaning'
  | 'files'
  | 'notifiers'
  | 'confirmation'
  | 'invitation'
  | 'billCheck'
  | 'refundCheck'
  | 'occupantsCheck'
  | 'entrusting'
  | 'application'

/** The handover that goes with an ending. */
export interface HandoverWay {
  /** Asks for the record that it begins with. `isNew`: no quit has saved one yet. */
  toQuery(view: QuitView, quiteDate: string, isNew: boolean): DeliveryQuery
  editor: 'quit' | 'checkIn'
  /** Readings of smart meters can be typed too. */
  typesAll?: boolean
  /** Its readings are those of the leaving day. */
  isOfDay?: boolean
  /** What is missing or used up is charged in the settlement. */
  isCharged?: boolean
  keepsBrands?: boolean
  /** The record that it was made from stays as it is: always, or when the quit is saved. */
  isCopy?: 'always' | 'saved'
  /** One room goes without the building's common meters, and always brings a record, be it empty. */
  isOfRoom?: boolean
}

/** What tells the forms of an ending apart. */
export interface QuitVariant {
  title: string
  holder: HolderKind
  words: QuitWords
  /** The company's settings for the form. */
  settings?: string
  /** The methods of which the first on offer is proposed where money changes hands on the spot; "first" is the list's. */
  usualMethods: (settings: QuitFields) => readonly string[]
  /** The type that it begins with, where that isn't a normal quit. */
  startsAs?: QuitType
  reasons: DictionaryName
  /** The reason that it begins with, but for a breach. Without it, a breach needs one that somebody has chosen. */
  usualReason?: string
  /** `isAlwaysView`: as it was refused, also where another quit stands. */
  view: (query: ById & { isAlwaysView?: 1 }) => Promise<Envelope<QuitView>>
  /** Without it the back end works nothing out. */
  feeList?: (query: FeeListQuery) => Promise<Envelope<FeeList>>
  /** Changes the line at `index`, or adds some. Without it the form has no lines. */
  editLines?: (
    lines: QuitLine[],
    index: number | undefined,
    options: QuitLineOptions,
  ) => Promise<QuitLine[] | undefined>
  lineRights?: DecisionRule<LineRights>
  /** The ways of dealing with the net that a department allows; without it all are. */
  allowedWays?: DecisionRule<number[]>
  /** What a quit that stands or was refused has settled. */
  settled?: (view: QuitView) => Promise<Settled>
  handover?: HandoverWay
  /** Who gets a refund that is dealt with in this way; nobody where the money has changed hands. */
  payee?: (handling: Handling | undefined) => PayeeLayout | undefined
  /** The payee is one row, which opens its editor. */
  hasPayeeRow?: boolean
  /** What is noted of money that changes hands on the spot; all that there is without it. */
  paymentRows?: readonly (keyof PaymentRecord)[]
  /** The tags of the methods that it doesn't offer. */
  droppedMethods: readonly string[]
  templates?: Pick<TemplateQuery, 'type' | 'isCertified'>
  save: (request: QuitRequest) => Promise<Envelope<QuitReply | void>>
  has: readonly Part[]
  /** A normal quit falls on the last day of the term, whatever the company has set. */
  endsOnLastDay?: boolean
  /** They have left already, and the quit that stands is settled. */
  hasLeft?: boolean
  /** The record of a quit that stands tells whether its confirmation was asked for. */
  tellsConfirmation?: boolean
  /** In a move that has begun before: what was entered stays with that when the form is left. */
  isLaterStep?: boolean
  /** Only holders of one of these get the form. */
  marks?: readonly Mark[]
}
