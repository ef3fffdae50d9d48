import { HouseType, ViewingTime } from '@/areas/houses/codes'
import type { HouseView, PropertyInfo } from '@/areas/houses/api/view'
import { formatDay } from '@/core/date'
import type { HouseSection } from '@/areas/houses/rules/sections'

export type InfoRow = readonly [label: string, text: string | number | undefined]

const genders = ['不限', '限男生', '限女生']
const certificates: Record<string, string> = {
  '01': '房屋所有权证',
  '02': '不动产权证',
  '03': '商品房合同',
  '91': '人工核验码',
  '99': '其他',
}
const taxpayers = ['', '产权所有人', '经营管理人', '承典人', '房屋代管人', '房屋使用人', '融资租赁承租']
const uses = ['', '工业', '商业及办公', '住房', '其他']
const purposes: Record<string, string> = {
  RESIDENCE: '住宅',
  APARTMENT: '公寓',
  GROGSHOP: '酒店',
  SYNTHESIZE: '综合',
  OTHER: '其他',
}
const platforms: Record<string, string> = { 1: '政府平台', 2: '建融家园', 9: '其他' }

const layout = ({ room, livingRoom, kitchen, toilet }: HouseView) => `${room}室${livingRoom}厅${kitchen}厨${toilet}卫`
const area = (size: number | undefined) => (size ? `${size}㎡` : undefined)
const joined = (names: string[]) => names.join('、') || undefined

const letting = (house: HouseView): InfoRow[] => [
  ['看房时间', house.viewType === ViewingTime.byAppointment ? '提前预约' : '随时看房'],
  ['可入住日期', formatDay(house.avaliableDate)],
  ['是否短租', house.isShortRent ? '支持短租' : '不支持短租'],
  ['性别要求', genders[house.genderRequire]],
  ['最多入住', house.userLimit ? `${house.userLimit}人` : undefined],
  ['入住要求', joined(house.receptionRequireList)],
  ['房源标签', joined(house.tagList)],
]

const place = (house: HouseView): InfoRow[] => [
  ['房源编号', house.houseNo],
  ['小区', house.communityName],
  ['户型', layout(house)],
  ['建筑面积', area(house.houseArea)],
  ['套内面积', area(house.innerArea)],
  ['朝向', house.orientationName],
  ['楼层', house.totalFloor ? `${house.currentFloor}/${house.totalFloor}层` : undefined],
  ['装修', house.decorationTypeName],
]

type RowsOf = (house: HouseView) => InfoRow[]

/** What stands in the sections that only tell; the others have parts of their own. */
export const infoRows: Partial<Record<HouseSection, RowsOf>> = {
  room: house =>
    house.houseType === HouseType.whole
      ? place(house)
      : [...place(house), ['房间等级', house.roomLevelName], ...letting(house)],
  house: place,
  other: letting,
  more: house => [
    ['房源别名', house.houseAlias],
    ['房源描述', house.promotionDesc],
    ['备注', house.comment],
  ],
  accounts: house => [
    ['水户号', house.coldWaterAccountNumber],
    ['电户号', house.electicAccountNumber],
    ['燃气户号', house.gasAccountNumber],
    ['WiFi账号', house.wifiAccount],
    ['WiFi密码', house.wifiPassword],
  ],
  filing: house => [
    ['规划用途', purposes[house.purposes ?? '']],
    ['核验区域', house.regionName],
    ['核验编码', house.checkCode],
    ['核验平台', platforms[house.checkPlatform ?? '']],
    ['核验日期', formatDay(house.checkDate)],
    ['到期日期', formatDay(house.checkDueTime)],
  ],
  roomType: house => [
    ['户型', layout(house)],
    ['建筑面积', area(house.houseArea)],
    ['装修', house.decorationTypeName],
  ],
}

export const propertyRows = (property: PropertyInfo): InfoRow[] => [
  ['产权证件', certificates[property.propertyType ?? ''] ?? '-'],
  ['证件编号', property.propertyNo],
  ['产权地址', property.propertyAddress],
  ['纳税人类型', taxpayers[property.taxpayerType ?? 0]],
  ['房屋用途', uses[property.propertyUse ?? 0]],
  ['产权人', joined((property.propertyOwnerList ?? []).map(({ name }) => name))],
]
