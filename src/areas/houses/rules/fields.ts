import { flag } from '@/core/number'
import { copyOf } from '@/core/copy'
import type { IdName } from '@/core/endpoint'
import { isRequired, type FieldSetting } from '@/core/fieldConfig'
import { toFen, type Yuan } from '@/core/money'
import { BusinessMode, CommissionMethod, HouseType } from '../codes'
import { businessModes } from './options'
import type { HouseFee, RentTerms } from './prices'
import { blankNewHouse, blankNewRoom, type NewHouse, type NewRoom } from './records'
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

/** What fields begin with: what the company presets, or else what a blank record has. */
function presetsOver<Blank extends object>(blank: Blank, settings: Partial<Record<keyof Blank, FieldSetting>>) {
  const presets = Object.entries<FieldSetting | undefined>(settings).map(([field, setting]) => {
    const own = blank[field as keyof Blank]
    const preset = setting?.default ?? ''
    if (preset === '') return [field, own]
    return [field, typeof own === 'string' ? String(preset) : Number(preset)]
  })
  return Object.fromEntries(presets) as Partial<Blank>
}

/** How the company settles a commission; its settings may give the code as text. */
export const usualCommission = ({ commission }: PriceFields): number =>
  Number(commission?.default?.settlementMethod) || CommissionMethod.fixed

function commissionPreset(fields: PriceFields): Pick<RentTerms, 'isCommission' | 'commissionSchemeForm'> {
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

const feePresets = ({ otherExpenses = [] }: PriceFields): HouseFee[] =>
  otherExpenses.map(fee => ({
    ...copyOf(fee),
    // Their ids tell them from fees that were added, when another department has others.
    id: fee.id ?? [fee.feeSubjectId ?? ''],
    price: toFen(fee.price),
  }))

const presetTags = ({ tag }: LettingFields, tags: readonly IdName[]): string[] =>
  tags.filter(({ id }) => tag?.list?.some(wanted => String(wanted) === String(id))).map(({ name }) => name)

/** What a new house begins with. */
export function presetHouse(fields: HouseFields, tags: readonly IdName[]): Partial<NewHouse> {
  const { houseBizMode, room, livingRoom, kitchen, toilet, orientation, isShortRent, publisherType } = fields
  const { waterType, electricityType, heatingType, purposes, organizationName, businessLicense, idCard } = fields
  return {
    ...presetsOver(blankNewHouse(), {
      ...{ houseBizMode, room, livingRoom, kitchen, toilet, orientation, isShortRent, publisherType },
      ...{ waterType, electricityType, heatingType, purposes, organizationName, businessLicense, idCard },
      regionCode: fields.region,
      decorationTypeId: fields.decorationType,
      initDecorationTypeId: fields.initDecorationType,
    }),
    ...commissionPreset(fields),
    regionName: fields.region?.name ?? '',
    otherExpenses: feePresets(fields),
    tagList: presetTags(fields, tags),
  }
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
  const blank = { ...blankNewRoom(), houseArea: USUAL_AREA }
  return {
    ...blank,
    ...presetsOver(blank, { orientation, houseArea, isShortRent }),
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
