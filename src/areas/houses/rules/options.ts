/*
 * Holds the fixed option lists as pairs of id and name, and the lookups that lead from a stored
 * code back to its label. An id comes from the place of a name in its list, from an object key, or
 * is written out beside the name. The first way gives numbers and the second gives text, so
 * `nameOf` compares both sides as text and finds nothing for an undefined id. The lists are built
 * once, when the module loads, and whoever imports one shares the same array.
 */
import { BusinessMode, GasSupply } from '../codes'

// The fixed choices of the house forms and details.

const named = (names: string[], first = 1) => names.map((name, index) => ({ id: index + first, name }))
/**
 * Object keys are strings, so these ids are text even where the source shows a number: `{ 1: '个人'
 * }` gives id "1", and a strict comparison with the number 1 fails. Keys that are whole numbers
 * come out in ascending order, however they are written; other keys keep the written order.
 */
const coded = (names: Record<string, string>) => Object.entries(names).map(([id, name]) => ({ id, name }))

/** Records and routes may give a code as text. */
export const nameOf = (options: readonly { id: string | number; name: string }[], id: string | number | undefined) =>
  options.find(option => String(option.id) === String(id))?.name

/**
 * The ids are taken from the enum, not from the position, so these rows can be reordered without
 * changing a code.
 */
export const businessModes = [
  { id: BusinessMode.direct, name: '直营', full: '直营(公司需向业主支付租金)' },
  { id: BusinessMode.fullFranchise, name: '加盟(全托)', full: '加盟(全托)(加盟后，房源全托给公司全权负责)' },
  { id: BusinessMode.halfFranchise, name: '加盟(半托)', full: '加盟(半托)(加盟后，房源还是由加盟商管理)' },
  { id: BusinessMode.agency, name: '代理', full: '代理(业主委托公司出房)' },
]

/**
 * Numbered from 0 by position: 无 is 0, 东 is 1, 东西 is 10. A name put in the middle would shift the
 * code of all that follow, so a new one belongs at the end.
 */
export const orientations = named(['无', '东', '南', '西', '北', '南北通透', '东南', '东北', '西南', '西北', '东西'], 0)
export const waterTypes = named(['民水', '商业用水'])
export const electricityTypes = named(['民电', '商业用电'])
/**
 * 未知 has the id 0, a real choice: a truthiness test would take it for a missing value.
 */
export const heatingTypes = named(['未知', '自采暖', '集中供暖'], 0)
export const gasTypes = [
  { id: GasSupply.present, name: '有燃气' },
  { id: GasSupply.none, name: '无燃气' },
]
export const viewTypes = named(['随时看房', '提前预约'])
export const genderRequirements = named(['不限', '限男生', '限女生'], 0)

export const priceModes = named(['月租金', '每平米单价'])
export const basePriceTypes = named(['按固定金额', '按时段设置'], 0)
/**
 * Only the first two add or take off an amount; `schemeRent` treats whatever isn't plus or minus
 * as a percentage.
 */
export const schemeRules = named(['+(上浮)', '-(下调)', 'X(百分比)'])
export const commissionMethods = named(['按固定金额', '按单月租金'])
export const schemePeriods = [1, 2, 3, 6, 12]

export const propertyTypes = [
  { id: '01', name: '房屋所有权证' },
  { id: '02', name: '不动产权证' },
  { id: '03', name: '商品房合同' },
  { id: '91', name: '人工核验码' },
  { id: '99', name: '其他' },
]
/** Some gateways send 1 for "01". */
export const propertyTypeOf = (code: string | undefined): string | undefined =>
  propertyTypes.find(({ id }) => code && Number(id) === Number(code))?.id ?? code
export const taxpayerTypes = named(['产权所有人', '经营管理人', '承典人', '房屋代管人', '房屋使用人', '融资租赁承租'])
/**
 * `withTaxCodes` puts a single "0" before the id, which gives two digits only while the list has
 * at most nine entries.
 */
export const propertyUses = named(['工业', '商业及办公', '住房', '其他'])
/** As the tax office lists them: "03住房". */
export const withTaxCodes = (options: typeof propertyUses) =>
  options.map(({ id, name }) => ({ id, name: `0${id}${name}` }))
export const ownerTitles = named(['先生', '女士'])
export const ownerIdTypes = named(['身份证', '护照', '港澳通行证', '台湾同胞证', '统一社会信用代码', '其他'])

export const purposes = coded({
  RESIDENCE: '住宅',
  APARTMENT: '公寓',
  GROGSHOP: '酒店',
  SYNTHESIZE: '综合',
  OTHER: '其他',
})
export const checkPlatforms = coded({ 1: '政府平台', 2: '建融家园', 9: '其他' })
/**
 * Counting starts at 2, so 经纪机构 is 2 and 租赁住房企业 is 3.
 */
export const publisherTypes = named(['经纪机构', '租赁住房企业'], 2)

/** The districts of the city that keeps a file about every house. */
export const filingRegions = Object.entries({
  锦江区: '510104',
  成华区: '510108',
  武侯区: '510107',
  青羊区: '510105',
  金牛区: '510106',
  高新区: '510109',
  简阳市: '510180',
  崇州市: '510184',
  龙泉驿区: '510112',
  彭州市: '510182',
  天府新区: '510142',
  邛崃市: '510183',
  金堂县: '510121',
  青白江区: '510113',
  大邑县: '510129',
  都江堰市: '510181',
  新津县: '510132',
  新都区: '510114',
  温江区: '510115',
  郫都区: '510124',
  蒲江县: '510131',
  双流县: '510122',
}).map(([name, id]) => ({ id, name }))

/**
 * Up to 12 the key is the number of months paid at once; 99 stands for payment in full and must
 * not be reckoned with as months.
 */
export const broadbandCycles = coded({
  1: '月付',
  2: '2月付',
  3: '季付',
  4: '4月付',
  6: '半年付',
  12: '年付',
  99: '全额支付',
})
export const holderTypes = coded({ 1: '个人', 2: '企业' })
export const broadbandUnits = coded({ 1: '元/月', 2: '元/年' })

/** What the pictures of a library's group show. */
export const pictureHouseTypes = named(['整租', '合租', '独栋'])
/**
 * The last id is written out because it breaks the sequence: 1, 2, 3, then 9.
 */
export const pictureLayouts = [...named(['一居', '二居', '三居']), { id: 9, name: '四居+' }]
/**
 * Reversed after the ids are given, so only the display order changes: 毛坯 comes first with id 4,
 * 豪华装 last with id 1.
 */
export const pictureDecorations = named(['豪华装', '精装', '简装', '毛坯']).toReversed()

/** The numbers under which the utilities know a house, and its Wi-Fi. */
export const accountFields = [
  { key: 'coldWaterAccountNumber', label: '水户号', maxlength: 16 },
  { key: 'electicAccountNumber', label: '电户号', maxlength: 16 },
  { key: 'gasAccountNumber', label: '燃气户号', maxlength: 16 },
  { key: 'hotWaterAccountNumber', label: '热水户号', maxlength: 16 },
  { key: 'recycledWaterAccountNumber', label: '中水户号', maxlength: 16 },
  { key: 'heatingAccountNumber', label: '热力户号', maxlength: 16 },
  { key: 'wifiAccount', label: 'Wi-Fi名称', maxlength: 30 },
  { key: 'wifiPassword', label: 'Wi-Fi密码', maxlength: 30 },
] as const
