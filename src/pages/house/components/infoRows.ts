/*
 * Turns the record of a house, a room type or a property into pairs of label and text for display.
 * Small builders each cover one topic, and `infoRows` combines them per section, depending on
 * whether the house is let whole, by rooms or within a project. Codes are turned into names by the
 * option tables, while ids of dictionary entries go through a lookup that the caller passes in.
 * The functions only read their arguments and keep no state.
 */
import { HouseType } from '@/areas/houses/codes'
import type { RoomType } from '@/areas/houses/api/projects'
import type { HouseView, PropertyInfo } from '@/areas/houses/api/view'
import {
  accountFields,
  checkPlatforms,
  electricityTypes,
  gasTypes,
  genderRequirements,
  heatingTypes,
  nameOf,
  orientations,
  propertyTypeOf,
  propertyTypes,
  propertyUses,
  publisherTypes,
  purposes,
  taxpayerTypes,
  viewTypes,
  waterTypes,
} from '@/areas/houses/rules/options'
import { shiftChoices } from '@/areas/houses/rules/convert'
import { areaText, layoutText, type Supplies } from '@/areas/houses/rules/records'
import { heightText } from '@/areas/houses/rules/roomNumbers'
import { formatDay } from '@/core/date'
import { formatRent } from '@/core/money'
import { maskNumber } from '@/core/text'
import { isCentralized } from '@/areas/houses/rules/identity'
import type { HouseSection } from '@/areas/houses/rules/sections'

/**
 * A row stays in the list when its value is missing, with undefined as its text, so the reader of
 * the rows decides how a gap looks.
 */
export type InfoRow = readonly [label: string, text: string | number | undefined]

/**
 * Gives undefined for an id that it doesn't know, and the rows have to bear that.
 */
type NameOfEntry = (id: string) => string | undefined
/** With the names of the dictionary entries that the house holds. */
type RowsOf = (house: HouseView, nameOfEntry: NameOfEntry) => InfoRow[]

const isWhole = ({ houseType }: HouseView) => houseType === HouseType.whole
/**
 * An empty list gives undefined rather than an empty string, so it counts as a missing value like
 * the others.
 */
const joined = (names: string[]) => names.join('、') || undefined

/**
 * Ids of requirements without a known name are dropped, so two ids of which one is known give one
 * name and no stray separator. A `userLimit` of 0 counts as not set and never reads as 0 people.
 */
const letting: RowsOf = (house, nameOfEntry) => [
  ['看房时间', nameOf(viewTypes, house.viewType)],
  ['可入住日期', formatDay(house.avaliableDate)],
  // Neither a partner's house nor a centralized one is sure to tell it.
  ['是否短租', house.isShortRent ? '支持短租' : isCentralized(house) || house.isCooperation ? undefined : '不支持短租'],
  ['性别要求', nameOf(genderRequirements, house.genderRequire)],
  ['最多入住', house.userLimit ? `${house.userLimit}人` : undefined],
  ['入住要求', joined(house.receptionRequireIdList.flatMap(id => nameOfEntry(id) ?? []))],
  ['房源特色', joined(house.tagList)],
]

const place: RowsOf = (house, nameOfEntry) => [
  ['小区', house.communityName],
  ['户型', layoutText(house)],
  ['建筑面积', areaText(house.houseArea)],
  ['套内面积', areaText(house.houseInnerArea)],
  ['朝向', nameOf(orientations, house.orientation)],
  ['楼层', heightText(house) || undefined],
  // Only the company's own whole houses are sure to tell it.
  ['电梯', house.isHaveElevator ? '有电梯' : isWhole(house) && !house.isCooperation ? '无电梯' : undefined],
  ['装修', nameOfEntry(house.decorationTypeId)],
  ['初始装修', nameOfEntry(house.initDecorationTypeId)],
  ['物业费', house.propertyFees ? formatRent(house.propertyFees) : undefined],
]

/**
 * Heating is the one supply that says it is unknown when its code has no name; the other three
 * leave the text undefined.
 */
export const supplyRows = ({ waterType, electricityType, heatingType, gasType }: Supplies): InfoRow[] => [
  ['用水', nameOf(waterTypes, waterType)],
  ['用电', nameOf(electricityTypes, electricityType)],
  ['采暖', nameOf(heatingTypes, heatingType) ?? '未知'],
  ['燃气', nameOf(gasTypes, gasType)],
]

const texts = (house: HouseView): InfoRow[] => [
  ['房源标题', house.title],
  ['房源描述', house.promotionDesc],
]

const notes = (house: HouseView): InfoRow[] => [
  ['房源标签', joined(house.lableList)],
  ['备注', house.comment],
]

/** What stands in the sections that only tell; the others have parts of their own. */
export const infoRows: Partial<Record<HouseSection, RowsOf>> = {
  // A whole house shows only its place here; its letting terms stand under `other`, and its texts
  // and notes under `more`. Everything else is let as a room and has its level and letting terms
  // here.
  room: (house, nameOfEntry) =>
    isWhole(house)
      ? place(house, nameOfEntry)
      : [
          ...place(house, nameOfEntry),
          ['房间等级', nameOfEntry(house.roomLevel)],
          ...letting(house, nameOfEntry),
          // The rooms of a project have no texts of their own.
          ...(isCentralized(house) ? [] : texts(house)),
        ],
  house: place,
  // The two cases mirror `room`: a whole house gets the letting terms that were left out there,
  // the others get their notes.
  other: (house, nameOfEntry) =>
    isWhole(house) ? [...letting(house, nameOfEntry), ...supplyRows(house)] : [...supplyRows(house), ...notes(house)],
  more: house => [['房源别名', house.houseAlias], ...texts(house), ...notes(house)],
  // Labels and order come from `accountFields`, whose keys are read straight from the house, so a
  // field added there appears here without further change.
  accounts: house => accountFields.map(({ key, label }) => [label, house[key]]),
  // The identity number is masked before it enters the row, so the full number doesn't reach the
  // display through here.
  filing: house => [
    ['规划用途', nameOf(purposes, house.purposes)],
    ['核验区域', house.regionName],
    ['房源街道', house.street],
    ['经纪人身份证号', maskNumber(house.idCard, 1)],
    ['核验机构类型', nameOf(publisherTypes, house.publisherType)],
    ['核验机构', house.organizationName],
    ['信用代码', house.businessLicense],
    ['法人姓名', house.legalPersonName],
    ['核验编码', house.checkCode],
    ['核验平台', nameOf(checkPlatforms, house.checkPlatform)],
    ['核验日期', formatDay(house.checkDate)],
    ['到期日期', formatDay(house.checkDueTime)],
    ['核验地址', house.checkUrl],
  ],
}

/** What the rooms of a type have in common; one of them may differ. */
export function roomTypeRows(type: RoomType, nameOfEntry: NameOfEntry): InfoRow[] {
  // A room type counts these choices from 0 and the option tables count from 1. A `waterType` of 0
  // becomes 1 and is then found; unshifted, each choice would get its neighbour's name or none.
  const { waterType, electricityType } = shiftChoices(type, 1)
  return [
    ['户型', layoutText(type)],
    ['建筑面积', areaText(type.area)],
    ['装修', nameOfEntry(type.decorationTypeId)],
    ['用水', nameOf(waterTypes, waterType)],
    ['用电', nameOf(electricityTypes, electricityType)],
    ['房型介绍', type.introduction],
  ]
}

/**
 * The list of owners may be missing, which reads the same as an empty one: no text.
 */
export const propertyRows = (property: PropertyInfo): InfoRow[] => [
  ['产权证件', nameOf(propertyTypes, propertyTypeOf(property.propertyType))],
  ['证件编号', property.propertyNo],
  ['产权地址', property.propertyAddress],
  ['纳税人类型', nameOf(taxpayerTypes, property.taxpayerType)],
  ['房屋用途', nameOf(propertyUses, property.propertyUse)],
  ['产权人', joined((property.propertyOwnerList ?? []).map(({ name }) => name))],
]
