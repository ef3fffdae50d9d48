import { HouseType } from '@/areas/houses/codes'
import { SigningKind } from '@/areas/tenantContracts/codes'
import type { CodeOf } from '@/core/codes'

/** `customerNature`: rooms are taken in from owners and let out to tenants. */
export const Nature = { takeIn: 1, letOut: 2 } as const
export type Nature = CodeOf<typeof Nature>
export const natureNames: Record<Nature, string> = { [Nature.letOut]: '出房', [Nature.takeIn]: '收房' }
export const natures = [Nature.letOut, Nature.takeIn] as const

/** `listType`: who is ranked. */
export const RankKind = { departments: 1, employees: 2 } as const
export type RankKind = CodeOf<typeof RankKind>

/** `signTimeType`: the day by which a contract falls into a period. */
export const SignBasis = { begin: 1, signing: 2 } as const

/** `bussinessType`: whose contracts are ranked. */
export const RankedContracts = { tenant: 1, owner: 2 } as const

export const ALL_HOUSES = 0
/** In the order of every grid and list. */
export const houseTypes = [
  { value: ALL_HOUSES, label: '所有房源' },
  { value: HouseType.shared, label: '合租' },
  { value: HouseType.whole, label: '整租' },
  { value: HouseType.centralized, label: '独栋' },
] as const

export const signTypes = [
  { value: SigningKind.fresh, label: '新签' },
  { value: SigningKind.renewal, label: '续签' },
  { value: SigningKind.change, label: '换签' },
  { value: SigningKind.sublet, label: '转租' },
  { value: SigningKind.other, label: '其他' },
] as const

/** What a benchmark is set for. The profit margin has no chart. */
export const Indicator = {
  occupancy: 1,
  collection: 2,
  renewal: 3,
  margin: 4,
  corporate: 5,
  ownChannel: 6,
  revpar: 7,
} as const
export const MOST_BENCHMARKS = 3
/** A benchmark of a rate is a ratio: 1 is 100 %. */
export const LARGEST_RATIO = 10

/** `type` of the data board's real income. */
export const IncomePeriod = { today: 0, thisMonth: 1 } as const

/** How long those who broke their contracts had stayed. */
export const stayLengths = ['0-6个月', '6-12个月', '12个月', '12-24个月', '24个月以上'] as const
