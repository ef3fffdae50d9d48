/*
 * Turns a form's values and the company's field settings into lists of rules. `needed` adds a rule
 * only where a setting requires the field, and `refused` adds one that can't pass, but only when
 * it is handed a message; both otherwise give an empty array, so groups can simply be spread
 * together. Since `refused` judges a value while the list is being built, the list has to be built
 * again after the form changes. Small groups shared by houses and rooms are joined by the exported
 * functions, one for each form or screen.
 */
import type { FormRule } from '@/components/form/useForm'
import { validateCertificateNo } from '@/core/certificate'
import { isRequired, type FieldSetting } from '@/core/fieldConfig'
import { hasIdCardForm } from '@/core/identity'
import { isGoodPhone, isServicePhone } from '@/core/phone'
import { BasePriceType, CommunityStatus } from '../codes'
import type {
  FilingFields,
  FloorFields,
  HouseFields,
  LettingFields,
  PriceFields,
  PropertyFields,
  RoomFields,
} from './fields'
import { lacksCommission, periodsProblem, type Prices } from './prices'
import type {
  Broadband,
  CommunityChoice,
  Door,
  Filing,
  HouseForm,
  NewHouse,
  NewRoom,
  ProjectForm,
  Property,
  PropertyOwner,
  RoomForm,
  Staff,
} from './records'
import { buildingName, parseFloor, repeatedNumber, type BuildingForm } from './roomNumbers'
import { filingCities } from './sections'

// What the house forms ask before they save, in the order in which they ask it.

/** The field must be filled in where the company says so. */
export const needed = <Field extends string>(setting: FieldSetting | undefined, field: Field, message: string) =>
  isRequired(setting) ? [{ field, message }] : []

/** A size of 0 would make a rent by the square metre 0 too. */
const neededArea = (setting: FieldSetting | undefined, area: number | undefined) => [
  ...needed(setting, 'houseArea', '请输入建筑面积!'),
  ...refused('houseArea', isRequired(setting) && area === 0 && '请输入建筑面积!'),
]

/** What is wrong with the field, if anything is. */
export const refused = <Field extends string>(field: Field, message: string | false | undefined) =>
  message ? [{ field, message, test: () => false }] : []

export const IDENTITY_CARD = 1
export const CREDIT_CODE = 5

/** There an enterprise verifies the houses, and no other kind of body. */
export const ENTERPRISE_CITY = '608986e391fe438ea42b56a6969a53db'

/**
 * A community without the flag passes whatever its status is; the status counts only for a flagged
 * one.
 */
export const isUnapproved = ({ communityInfo }: CommunityChoice): boolean =>
  Boolean(communityInfo.sensitiveWordsFlag) && communityInfo.status !== CommunityStatus.approved

/**
 * `missing` is the caller's wording for a community that hasn't been chosen. The refusal for an
 * unapproved one stands ahead of it on the same field.
 */
export const communityRules = (form: CommunityChoice, missing: string): FormRule<CommunityChoice>[] => [
  { field: 'cityId', message: '请选择城市' },
  ...refused('communityId', isUnapproved(form) && '该小区未审核通过，不可添加'),
  { field: 'communityId', message: missing },
]

export function floorRules({ currentFloor, totalFloor }: Door, fields: FloorFields): FormRule<Door>[] {
  // A total that can't be read becomes Infinity, and an unreadable floor counts as 0 in the
  // comparison below, so neither causes a second message about their order. Floor 12 of 10 is
  // refused; floor 12 with no readable total isn't.
  const [floor, floors = Infinity] = [parseFloor(currentFloor), parseFloor(totalFloor)]
  return [
    ...needed(fields.currentFloor, 'currentFloor', '请选择当前楼层!'),
    ...needed(fields.totalFloor, 'totalFloor', '请选择总楼层!'),
    ...refused('currentFloor', currentFloor && floor === undefined && '楼层应为1～99，地下楼层可用 B1 表示'),
    ...refused('currentFloor', (floor ?? 0) > floors && '所在楼层不能大于总楼层'),
  ]
}

/** Where a house in a community lies and what it is like. */
export const basicRules = (form: HouseForm, fields: HouseFields): FormRule<HouseForm>[] => [
  ...communityRules(form, '请选择小区地址'),
  { field: 'buildingNo', message: '请输入楼栋号' },
  ...needed(fields.unit, 'unit', '请输入单元号'),
  { field: 'doorplate', message: '请输入门牌号' },
  ...floorRules(form, fields),
  ...needed(fields.houseAlias, 'houseAlias', '请输入房源别名'),
  ...neededArea(fields.houseArea, form.houseArea),
  ...needed(fields.decorationType, 'decorationTypeId', '请选择装修类型!'),
]

export const userLimitRules = (fields: LettingFields) => needed(fields.userLimit, 'userLimit', '请填写最多入住人数！')

/**
 * Limit, listing, tour and remark stay separate groups because the forms order them differently:
 * `roomRules` asks for the tour before the title, `newRoomRules` after the check code.
 */
const listingRules = (fields: LettingFields) => [
  ...needed(fields.title, 'title', '请输房源标题!'),
  ...needed(fields.promotionDesc, 'promotionDesc', '请输入房源描述!'),
]

const tourRules = (fields: LettingFields) => needed(fields.vrUrl, 'vrUrl', '请输入VR看房地址!')
const remarkRules = (fields: LettingFields) => needed(fields.comment, 'comment', '请输入备注!')

/**
 * The setting is called `label` but the form's field `lableList`; the rule has to use the form's
 * spelling.
 */
const labelRules = (fields: LettingFields) => needed(fields.label, 'lableList', '请输入房源标签!')

/** `end` closes what they say. */
export const propertyRules = (
  { propertyOwnerList }: Property,
  fields: PropertyFields,
  end = '!',
): FormRule<Property>[] => [
  ...propertyOwnerList.flatMap(({ idNo, idType }) => refused('propertyOwnerList', validateCertificateNo(idNo, idType))),
  ...needed(fields.propertyNo, 'propertyNo', `请输入产权编号${end}`),
  ...needed(fields.propertyAddress, 'propertyAddress', '请输入产权地址!'),
  ...needed(fields.propertyOwnerList, 'propertyOwnerList', `请输入产权人${end}`),
  ...needed(fields.propertyPicList, 'propertyPicList', `请上传产权证照片${end}`),
]

export const verifierName = (cityId: string) => (cityId === ENTERPRISE_CITY ? '企业' : '核验机构')

export function filingRules(form: Filing & { cityId: string }, fields: FilingFields): FormRule<Filing>[] {
  const { cityId, idCard, businessLicense } = form
  // The number is judged even where the setting doesn't require it. The last rule skips an empty
  // number, which is left to the required rule before it.
  const ofFilingCity = [
    ...refused('idCard', validateCertificateNo(idCard, IDENTITY_CARD)),
    ...needed(fields.purposes, 'purposes', '请选择房屋规划用途!'),
    ...needed(fields.region, 'regionCode', '请选择核验区域!'),
    ...needed(fields.street, 'street', '请输入房源街道!'),
    ...needed(fields.idCard, 'idCard', '请输入核验经纪人身份证号!'),
    ...refused('idCard', idCard && !hasIdCardForm(idCard) && '请输入正确身份证号!'),
  ]
  // Outside `filingCities` the group above is dropped, even where settings require its fields. The
  // code, name and check code are asked in any city, and only `ENTERPRISE_CITY` goes without the
  // publisher type.
  return [
    ...refused('businessLicense', validateCertificateNo(businessLicense, CREDIT_CODE)),
    ...(filingCities.includes(cityId) ? ofFilingCity : []),
    ...(cityId === ENTERPRISE_CITY ? [] : needed(fields.publisherType, 'publisherType', '请选择核验机构主体类型')),
    ...needed(fields.organizationName, 'organizationName', `请输入${verifierName(cityId)}名称`),
    ...needed(fields.businessLicense, 'businessLicense', `请输入${verifierName(cityId)}统一社会信用代码`),
    ...needed(fields.checkCode, 'checkCode', '请输入房源核验码!'),
  ]
}

/**
 * The type may come as a number or as text, so 1 and "1" both count. A missing type turns into the
 * text "undefined" and isn't personal.
 */
export const isPersonal = ({ accountType }: { accountType?: string | number }) => String(accountType) === '1'

/** `path`: the way from the form to the record. */
export const broadbandRules = <Path extends string>(form: Broadband, path: Path) => [
  ...refused(
    `${path}accountNo` as const,
    isPersonal(form) && validateCertificateNo(form.accountNo, IDENTITY_CARD, '开户人身份证号'),
  ),
  ...refused(
    `${path}repairPhone` as const,
    form.repairPhone && !isServicePhone(form.repairPhone) && '宽带维修手机号格式不正确',
  ),
  ...refused(
    `${path}overdueTime` as const,
    form.overdueTime && form.overdueTime < form.beginUseTime && '到期日期不能早于启用日期',
  ),
]

/**
 * A shared house skips the limit, title and description here, because `roomRules` and
 * `newRoomRules` ask for them room by room.
 */
const furnishingRules = (fields: HouseFields, isShared: boolean) => [
  ...(isShared ? [] : [...userLimitRules(fields), ...listingRules(fields)]),
  ...needed(fields.initDecorationType, 'initDecorationTypeId', '请选择初始装修!'),
]

export const otherRules = (fields: HouseFields, isShared: boolean): FormRule<HouseForm>[] => [
  ...furnishingRules(fields, isShared),
  ...labelRules(fields),
  ...tourRules(fields),
  ...remarkRules(fields),
]

/** What a new house keeps on its second screen. */
export const moreRules = (form: NewHouse, fields: HouseFields, isShared: boolean): FormRule<NewHouse>[] => [
  ...broadbandRules(form.houseBroadbandForm, 'houseBroadbandForm.'),
  ...furnishingRules(fields, isShared),
  ...propertyRules(form, fields),
  ...filingRules(form, fields),
  ...labelRules(fields),
  ...needed(fields.picVideoList, 'picVideoList', isShared ? '请上传公区图片!' : '请上传房源图片!'),
  ...tourRules(fields),
  ...remarkRules(fields),
]

/**
 * A rent of 0 is filled in as far as a required rule may tell, so it is refused separately, but
 * only where the rent is required; an optional rent may be 0.
 */
export const rentRules = (form: Prices, fields: PriceFields): FormRule<Prices>[] => [
  ...needed(fields.actualPrice, 'actualPrice', '请输入出租价格!'),
  ...refused('actualPrice', isRequired(fields.actualPrice) && form.actualPrice === 0 && '请输入出租价格!'),
]

/**
 * Takes no field settings, so a company's configuration can't switch this check off.
 */
export const commissionRules = (form: Prices) => refused('commissionSchemeForm', lacksCommission(form) && '请输入佣金!')

export function priceRules(form: Prices, fields: PriceFields, withBasePrice = true): FormRule<Prices>[] {
  // By period, the base price lies in `priceRuleList` and is checked whatever the settings say.
  // For other types the single `basePrice` is asked for only where its setting requires it.
  const ofBasePrice =
    form.basePriceType === BasePriceType.byPeriod
      ? refused('priceRuleList', periodsProblem(form.priceRuleList))
      : needed(fields.basePrice, 'basePrice', '请输入租金底价!')
  // With `withBasePrice` false only the base price goes unasked; rent and commission are still
  // checked.
  return [...rentRules(form, fields), ...(withBasePrice ? ofBasePrice : []), ...commissionRules(form)]
}

/**
 * Only the typed name is trimmed, so `otherNames` must come trimmed, and without this room's own
 * name, or it would clash with itself. A blank name is no repeat.
 */
const roomNameRules = ({ roomName }: RoomForm, fields: RoomFields, otherNames: readonly string[]) => [
  ...needed(fields.roomName, 'roomName', '请输入房间名称!'),
  ...refused('roomName', roomName.trim() && otherNames.includes(roomName.trim()) && '房间名称不能重复'),
]

/** One room of a shared house. */
export const roomRules = (form: RoomForm, fields: RoomFields, otherNames: readonly string[]): FormRule<RoomForm>[] => [
  ...roomNameRules(form, fields, otherNames),
  ...neededArea(fields.houseArea, form.houseArea),
  ...userLimitRules(fields),
  ...tourRules(fields),
  ...listingRules(fields),
  ...remarkRules(fields),
]

/**
 * The room's settings lie in `subRoom`, which may be absent and then counts as empty. The rent is
 * the exception: it follows the house's own settings, left in `fields`.
 */
export const newRoomRules = (
  form: NewRoom,
  { subRoom = {}, ...fields }: HouseFields,
  otherNames: readonly string[],
): FormRule<NewRoom>[] => [
  ...roomNameRules(form, subRoom, otherNames),
  ...needed(subRoom.roomLevel, 'roomLevel', '请选择房间等级!'),
  ...neededArea(subRoom.houseArea, form.houseArea),
  ...rentRules(form, fields),
  ...commissionRules(form),
  ...needed(subRoom.picVideoList, 'picVideoList', '请上传房间图片!'),
  ...userLimitRules(subRoom),
  ...listingRules(subRoom),
  ...needed(subRoom.checkCode, 'checkCode', '请输入房源核验码!'),
  ...tourRules(subRoom),
  ...remarkRules(subRoom),
]

/**
 * The kind of certificate doesn't count: an owner with nothing but an `idType` is still blank.
 */
export const isBlankOwner = ({ name, phone, idNo }: PropertyOwner) => !`${name}${phone}${idNo}`.trim()

/**
 * `index` places each message at its owner, as in `owners.2.phone`, so it must be the position in
 * the form's list.
 */
export function ownerRules(owner: PropertyOwner, index: number, areRequired: boolean) {
  const at = (key: keyof PropertyOwner) => `owners.${index}.${key}` as const
  // Stands first in both branches, so a wrong number is reported even when owners are optional.
  const wrongNumber = refused(at('idNo'), validateCertificateNo(owner.idNo, owner.idType))
  if (areRequired) {
    return [
      ...wrongNumber,
      { field: at('name'), message: '请输入姓名' },
      { field: at('phone'), message: '请输入电话' },
      ...refused(at('phone'), !isGoodPhone(owner.phone) && '请输入电话'),
      { field: at('idNo'), message: '请输入证件号' },
    ]
  }
  // An optional owner is all or nothing. A blank one passes, but one with only a name gets a
  // message at `phone` and another at `idNo`.
  const missing = isBlankOwner(owner) ? [] : (['name', 'phone', 'idNo'] as const).filter(key => !owner[key].trim())
  return [...wrongNumber, ...missing.flatMap(key => refused(at(key), '请填写完整的产权人信息'))]
}

/** Whoever enters a house may belong to no department. */
export const staffRules: FormRule<Staff>[] = [
  { field: 'deptId', message: '请选择所属部门' },
  { field: 'maintainerId', message: '请选择维护人' },
]

/** `end` closes what they say. */
export const storePhoneRules = ({ contactNumber }: ProjectForm, end = ''): FormRule<ProjectForm>[] => [
  { field: 'contactNumber', message: `请输入门店电话${end}` },
  ...refused('contactNumber', !isServicePhone(contactNumber) && `门店电话格式不正确${end}`),
]

/**
 * `index` must be the place of `building` in `all`, as it gives both the field paths and the
 * buildings to compare with.
 */
export function buildingRules(building: BuildingForm, index: number, all: readonly BuildingForm[]) {
  const at = (key: keyof BuildingForm) => `buildings.${index}.${key}` as const
  const name = buildingName(building)
  const repeated = repeatedNumber(building.floorList)
  // Asked only of a building that has no `id` yet; one on record isn't held to its floors and room
  // numbers here.
  const ofNewBuilding = [
    { field: at('totalFloor'), message: '请输入楼层' },
    { field: at('perFloorRoomsTotal'), message: '请输入房间数' },
    ...refused(at('perFloorRoomsTotal'), repeated && `房间号${repeated}重复，请打开楼层补0或减少房间数`),
  ]
  // A name is compared only with the buildings before it, so of two alike the later one gets the
  // message. A building whose name is still empty is never a repeat.
  return [
    { field: at('buildingNo'), message: '请输入座栋' },
    ...refused(
      at('buildingNo'),
      name && all.slice(0, index).some(other => buildingName(other) === name) && `${name}重复，请修改座栋或单元`,
    ),
    ...(building.id ? [] : ofNewBuilding),
  ]
}
