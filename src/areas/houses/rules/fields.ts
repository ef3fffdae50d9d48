import { flag } from '@/core/number'
import { copyOf, pick } from '@/core/copy'
import type { IdName } from '@/core/endpoint'
import { isLocked, isRequired, isShown, type FieldSetting } from '@/core/fieldConfig'
import { toFen, type Yuan } from '@/core/money'
import { BusinessMode, CommissionMethod, HouseType } from '../codes'
import { businessModes } from './options'
import { blankPrices, type HouseFee, type Prices, type RentTerms } from './prices'
import { blankNewRoom, type NewHouse, type NewRoom } from './records'
import { nextRoomName } from './roomNumbers'

// What a company can set for its house forms, what holds until it does, and what new records take from it.

type Settings<Key extends string> = Partial<Record<Key, FieldSetting>>
type Generated = FieldSetting & { autoGen?: number }

/** Of whatever is let: a whole house, or a room. */
export interface LettingFields extends Settings<
  | 'orientation'
  | 'houseArea'
  | 'isShortRent'
  | 'userLimit'
  | 'vrUrl'
  | 'picVideoList'
  | 'checkCode'
  | 'comment'
  | 'label'
> {
  title?: Generated
  promotionDesc?: Generated
  /** The ids of the tags that a new record starts with. */
  tag?: { list: (string | number)[] }
}

export interface RoomFields extends LettingFields, Settings<'roomLevel'> {
  /** `genWay` 1 names rooms by letters, any other by numbers. */
  roomName?: FieldSetting & { genWay?: number }
}

export type PropertyFields = Settings<'propertyNo' | 'propertyAddress' | 'propertyOwnerList' | 'propertyPicList'>
export type FilingFields = Settings<
  'purposes' | 'region' | 'street' | 'publisherType' | 'organizationName' | 'businessLicense' | 'idCard' | 'checkCode'
>

export type FloorFields = Settings<'currentFloor' | 'totalFloor'>

/** Settings hold amounts in yuan. */
export interface PriceFields extends Settings<'actualPrice' | 'basePrice'> {
  commission?: FieldSetting<{ settlementMethod: number; amount?: Yuan | ''; percent?: number | '' }>
  otherExpenses?: (Omit<HouseFee, 'price'> & { price?: Yuan })[]
}

export interface HouseFields
  extends
    LettingFields,
    PropertyFields,
    FilingFields,
    PriceFields,
    FloorFields,
    Settings<'city' | 'houseAlias' | 'unit' | 'room' | 'livingRoom' | 'kitchen' | 'toilet'>,
    Settings<'waterType' | 'electricityType' | 'heatingType' | 'decorationType' | 'initDecorationType'> {
  houseBizMode?: FieldSetting & { list?: number[] }
  subRoom?: RoomFields
}

const required = (preset?: unknown): FieldSetting => ({ required: 1, default: preset })

const priceFieldDefaults: PriceFields = {
  actualPrice: required(),
  basePrice: required(),
  commission: { default: { settlementMethod: CommissionMethod.fixed } },
}

/** What isn't named here is optional. */
export const houseFieldDefaults: HouseFields = {
  ...priceFieldDefaults,
  houseBizMode: {
    ...required(BusinessMode.direct),
    isShow: 0,
    list: [BusinessMode.direct, BusinessMode.fullFranchise, BusinessMode.halfFranchise, BusinessMode.agency],
  },
  currentFloor: required(),
  totalFloor: required(),
  room: required(2),
  houseArea: required(),
  decorationType: required(),
  subRoom: { roomName: { required: 1, genWay: 1 }, roomLevel: required(), houseArea: required() },
}

export const moduleMarkOf = (houseType: number): string =>
  ({ [HouseType.whole]: 'house.whole', [HouseType.shared]: 'house.share' })[houseType] ?? 'house.centralized'

export const offeredModes = ({ houseBizMode }: HouseFields) =>
  houseBizMode?.list?.flatMap(code => businessModes.filter(({ id }) => id === Number(code))) ?? businessModes

/** Of the settings that have a default, that default, under the field's name. */
function defaultsOf(settings: Record<string, FieldSetting | undefined>, read: (value: unknown) => unknown) {
  const set = Object.entries(settings).filter(([, setting]) => (setting?.default ?? '') !== '')
  return Object.fromEntries(set.map(([field, setting]) => [field, read(setting!.default)]))
}

/** How the company settles a commission; its settings may give the code as text. */
export const usualCommission = ({ commission }: PriceFields): number =>
  Number(commission?.default?.settlementMethod) || CommissionMethod.fixed

/** Whether there is a commission and what it comes to: one choice. */
export type CommissionTerms = Pick<RentTerms, 'isCommission' | 'commissionSchemeForm'>

export function commissionPreset(fields: PriceFields): CommissionTerms {
  const { amount, percent } = fields.commission?.default ?? {}
  const settlementMethod = usualCommission(fields)
  const isFixed = settlementMethod === CommissionMethod.fixed
  const value = (isFixed ? amount : percent) ?? ''
  return {
    isCommission: flag(value !== '' || isRequired(fields.commission)),
    commissionSchemeForm: {
      settlementMethod,
      ...(value !== '' && (isFixed ? { amount: toFen(value) } : { percent: Number(value) })),
    },
  }
}

/** It was chosen under another department, and this one asks for a commission, or settles it in another way. */
export const overrulesCommission = (
  field: keyof CommissionTerms,
  fields: PriceFields,
  { isCommission, commissionSchemeForm }: Partial<CommissionTerms>,
): boolean =>
  (isRequired(fields.commission) && isCommission === 0) ||
  (field === 'commissionSchemeForm' &&
    isLocked(fields.commission) &&
    commissionSchemeForm?.settlementMethod !== usualCommission(fields))

/** The commission of a room that was begun under another department, which had proposed `former`. */
export function commissionUnder(fields: PriceFields, room: CommissionTerms, former: CommissionTerms): CommissionTerms {
  const preset = commissionPreset(fields)
  const gist = ({ isCommission, commissionSchemeForm }: CommissionTerms) =>
    JSON.stringify([isCommission, commissionSchemeForm])
  if (gist(room) === gist(former)) return preset
  const holds = (field: keyof CommissionTerms) => !overrulesCommission(field, fields, room)
  return {
    isCommission: holds('isCommission') ? room.isCommission : preset.isCommission,
    commissionSchemeForm: holds('commissionSchemeForm') ? room.commissionSchemeForm : preset.commissionSchemeForm,
  }
}

const feePresets = ({ otherExpenses = [] }: PriceFields): HouseFee[] =>
  otherExpenses.map(fee => ({
    ...copyOf(fee),
    // Their ids tell them from fees that were added, when another department has others.
    id: fee.id ?? [fee.feeSubjectId ?? ''],
    price: toFen(fee.price),
  }))

export const presetTags = ({ tag }: LettingFields, tags: readonly IdName[]): string[] =>
  tags.filter(({ id }) => tag?.list?.some(wanted => String(wanted) === String(id))).map(({ name }) => name)

export type ProposedHouse = CommissionTerms &
  Pick<NewHouse, 'decorationTypeId' | 'organizationName' | 'businessLicense'>

/** What follows the department until somebody has chosen. `usualDecoration`: where that presets none. */
export function proposedHouse(fields: HouseFields, usualDecoration = ''): ProposedHouse {
  const presetText = (setting: FieldSetting | undefined) => String(setting?.default ?? '')
  return {
    ...commissionPreset(fields),
    decorationTypeId: presetText(fields.decorationType) || usualDecoration,
    organizationName: presetText(fields.organizationName),
    businessLicense: presetText(fields.businessLicense),
  }
}

/** What a new house begins with besides. */
export function housePresets(fields: HouseFields): Partial<NewHouse> {
  const { houseBizMode, room, livingRoom, kitchen, toilet, orientation, isShortRent, publisherType } = fields
  const { waterType, electricityType, heatingType, purposes, region, idCard } = fields
  return {
    ...defaultsOf({ houseBizMode, room, livingRoom, kitchen, toilet, orientation, isShortRent }, Number),
    ...defaultsOf({ waterType, electricityType, heatingType, publisherType }, Number),
    ...defaultsOf({ purposes, regionCode: region, idCard, initDecorationTypeId: fields.initDecorationType }, String),
    regionName: region?.name ?? '',
    otherExpenses: feePresets(fields),
  }
}

/** What staff can't choose, for it is fixed or out of sight: a choice from under another department doesn't hold. */
export function fixedChoices({ houseBizMode, isShortRent }: Pick<HouseFields, 'houseBizMode' | 'isShortRent'> = {}) {
  const choices = Object.entries({ houseBizMode, isShortRent })
  return defaultsOf(Object.fromEntries(choices.filter(([, one]) => isLocked(one) || !isShown(one))), Number)
}

/** Where nobody may set the lowest rent, it is the rent again, whatever was set under another department. */
export const fixedBasePrice = ({ basePrice }: PriceFields): Partial<Prices> =>
  isLocked(basePrice) ? pick(blankPrices(), ['basePriceType', 'basePrice', 'priceRuleList']) : {}

/** The fees of a new house, those that the company has fixed as it has set them: whatever was typed under another department. */
export function withFixedFees(fees: HouseFee[], fields: PriceFields): HouseFee[] {
  const fixed = feePresets(fields).filter(({ unEditable }) => unEditable === 1)
  const sameIn = (list: HouseFee[], { feeSubjectId }: HouseFee) => list.find(fee => fee.feeSubjectId === feeSubjectId)
  return [...fixed.filter(fee => !sameIn(fees, fee)), ...fees.map(fee => sameIn(fixed, fee) ?? fee)]
}

export interface RoomChoices {
  tags: readonly IdName[]
  levels: readonly IdName[]
}

const USUAL_AREA = 15

/** A further room of a shared house, named after those that it has. */
export function presetRoom(
  fields: HouseFields,
  { tags, levels }: RoomChoices,
  names: readonly string[],
  today: string,
): NewRoom {
  const { roomName, roomLevel, orientation, houseArea, isShortRent } = fields.subRoom ?? {}
  return {
    ...blankNewRoom(),
    houseArea: USUAL_AREA,
    ...defaultsOf({ orientation, houseArea, isShortRent }, Number),
    ...commissionPreset(fields),
    otherExpenses: feePresets(fields),
    roomName: nextRoomName(names, Number(roomName?.genWay) === 1),
    roomLevel: (levels.find(({ id }) => id === String(roomLevel?.default)) ?? levels[0])?.id ?? '',
    tagList: presetTags(fields.subRoom ?? {}, tags),
    avaliableDate: today,
  }
}

/** What a room that the form made by itself holds until the user opens it. */
export const automaticRoom = { actualPrice: 100_000, houseInnerArea: USUAL_AREA }
