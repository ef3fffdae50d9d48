import type { IconName } from '@/core/icons'
import type { DeviceAuthAccount } from '../api/accounts'

/** The back end's codes of the vendors. One vendor has the same code for all its kinds of devices. */
export const Brand = {
  /** A device that is linked to no vendor. */
  plain: 0,
  yunding: 1,
  guojia: 2,
  fengdian: 3,
  chaoyi: 4,
  tuya: 5,
  leqi: 6,
  dianwate: 7,
  sciener: 8,
  zhifang: 9,
  marstech: 10,
  tkaio: 11,
  vooct: 13,
  shibei: 14,
  weiies: 15,
  nayu: 16,
  xingmiao: 17,
  nanshuo: 18,
  painuo: 19,
  tuoqiang: 20,
  hbs: 21,
  adel: 22,
  dahua: 23,
  yimaxinnuo: 24,
  lifang: 25,
  sakura: 26,
  nation: 27,
  hitachi: 28,
  chidu: 29,
  lilin: 30,
  weiliu: 31,
  ruiwei: 32,
  chenyu: 33,
  linghu: 35,
  /** The one whose devices the app drives itself over Bluetooth; "star" in paths and fields. */
  lumio: 99,
} as const

export type BrandKind = 'lock' | 'electric' | 'water' | 'entrance'

export interface DeviceBrandEntry {
  brand: number
  brandName: string
  icon: IconName
  /** Its tint stands behind the icon. */
  iconColor: string
}

const table = <Code extends number>(icon: IconName, rows: [brand: Code, name: string, color: string][]) =>
  new Map(rows.map(([brand, brandName, iconColor]) => [brand, { brand, brandName, icon, iconColor }]))

/** In the order in which filters and binding screens offer them. */
const tables = {
  lock: table('lock-keyhole', [
    [Brand.plain, '普通门锁', '#23AFFA'],
    [Brand.lumio, 'Lumio', '#00C3F7'],
    [Brand.yunding, '云丁', '#14AEB8'],
    [Brand.guojia, '果加', '#424242'],
    [Brand.leqi, '乐奇', '#00449D'],
    [Brand.sciener, '科技侠', '#48B6FF'],
    [Brand.zhifang, '智房', '#48B6FF'],
    [Brand.vooct, '中泰智丰', '#0A87F8'],
    [Brand.weiies, '威司', '#0A87F8'],
    [Brand.hbs, '海贝斯', '#02519F'],
    [Brand.adel, 'ADEL', '#D52C29'],
    [Brand.sakura, '樱花', '#E81020'],
    [Brand.nation, '国民', '#033D80'],
    [Brand.chidu, '尺度', '#FFA036'],
    [Brand.ruiwei, '瑞为', '#81AC44'],
    [Brand.linghu, '领虎', '#48B6FF'],
  ]),
  electric: table('zap', [
    [Brand.plain, '普通电表', '#23AFFA'],
    [Brand.yunding, '云丁', '#14AEB8'],
    [Brand.fengdian, '蜂电', '#1EA7BB'],
    [Brand.chaoyi, '超仪', '#13C2C2'],
    [Brand.dianwate, '电瓦特', '#9CC306'],
    [Brand.zhifang, '智房', '#4C83FF'],
    [Brand.shibei, '视贝', '#00C3F7'],
    [Brand.nayu, '纳宇', '#4C83FF'],
    [Brand.lumio, 'Lumio', '#4C83FF'],
    [Brand.nanshuo, '南硕', '#4C83FF'],
    [Brand.painuo, '派诺', '#205C9C'],
    [Brand.tuoqiang, '拓强', '#25549A'],
    [Brand.hitachi, '日立空调', '#14AEB8'],
    [Brand.yimaxinnuo, '亿玛信诺', '#1B458F'],
    [Brand.weiliu, '威流', '#FF9F36'],
    [Brand.chenyu, '辰域', '#38A1EF'],
  ]),
  water: table('droplet', [
    [Brand.plain, '普通水表', '#23AFFA'],
    [Brand.yunding, '云丁', '#35B795'],
    [Brand.chaoyi, '超仪', '#13C2C2'],
    [Brand.nayu, '纳宇', '#00C3F7'],
    [Brand.xingmiao, '星杪', '#9CC306'],
    [Brand.tuoqiang, '拓强', '#25549A'],
    [Brand.fengdian, '蜂电', '#1EA7BB'],
    [Brand.yimaxinnuo, '亿玛信诺', '#1B458F'],
    [Brand.lumio, 'Lumio', '#4C83FF'],
    [Brand.weiliu, '威流', '#FF9F36'],
  ]),
  entrance: table('scan-face', [
    [Brand.dahua, '大华', '#23AFFA'],
    [Brand.lifang, '立方', '#23AFFA'],
  ]),
}
export const brandTables: Record<BrandKind, ReadonlyMap<number, DeviceBrandEntry>> = tables

type BrandIn<Kind extends BrandKind> =
  (typeof tables)[Kind] extends Map<infer Code extends number, unknown> ? Code : never
/** Something about each brand of a kind: the compiler asks for what a new one lacks. */
export type ByBrand<Kind extends BrandKind, Value> = Record<BrandIn<Kind>, Value> & Record<number, Value>

export const brandOf = (kind: BrandKind, brand: number | undefined): DeviceBrandEntry | undefined =>
  brand === undefined ? undefined : brandTables[kind].get(brand)

/** Empty for a code that the table lacks. */
export const brandName = (kind: BrandKind, brand: number | undefined): string => brandOf(kind, brand)?.brandName ?? ''

export const brandOptions = (kind: BrandKind): { label: string; value: number | null }[] => [
  { label: '全部', value: null },
  ...Array.from(brandTables[kind].values(), entry => ({ label: entry.brandName, value: entry.brand })),
]

/** A brand with one of the company's accounts there; `id` is the account's, and "0" for plain devices. */
export type AuthorisedBrand = DeviceBrandEntry & Partial<DeviceAuthAccount> & { id: string }

/** The brands that devices can be bound with, and those that would need an account first; all of them without `enabled`. */
export function splitBrands(
  kind: BrandKind,
  accounts: readonly DeviceAuthAccount[],
  enabled?: readonly number[],
): [authorised: AuthorisedBrand[], others: DeviceBrandEntry[]] {
  const withAccount = accounts.flatMap(account => {
    const entry = brandOf(kind, account.brand)
    return entry ? { ...entry, ...account } : []
  })
  if (kind === 'lock') withAccount.sort((one, other) => other.brand - one.brand)
  const others = [...brandTables[kind].values()].filter(
    ({ brand }) =>
      brand !== Brand.plain && !accounts.some(account => account.brand === brand) && (enabled?.includes(brand) ?? true),
  )
  const plain = brandOf(kind, Brand.plain)
  return [plain ? [{ ...plain, id: '0' }, ...withAccount] : withAccount, others]
}
