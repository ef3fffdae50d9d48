import type { OrderKind } from '@/areas/workOrders/codes'
import { kindNamed } from '@/areas/workOrders/rules/kinds'
import type { DateValue } from '@/core/date'
import { eachRecord, post, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { Scope } from './scope'

export interface LetOutQuery extends Scope {
  /** Any moment of the month. */
  yearMonth?: Stamp | DateValue
  signTypeList?: number[]
}

/** Rooms by the kind of signing. */
export interface LetOutCounts {
  newQuantity: number
  extendQuantity: number
  changeQuantity: number
  turnQuantity: number
  otherQuantity: number
  totalQuantity: number
}

/** Without figures for those who may not see them. */
export interface LetOutRank extends Partial<LetOutCounts> {
  deptId?: string
  deptName?: string
  empId?: string
  empName?: string
  isMySelf: 0 | 1
}

export const listDeptLetOutRank = post<LetOutQuery, LetOutRank[]>('/app2b/da/house/list_dept_house_rent_rank')
export const listEmpLetOutRank = post<LetOutQuery, LetOutRank[]>('/app2b/da/house/list_emp_house_rent_rank')

export interface LettingQuery extends LetOutQuery {
  signType?: number | null
}

/** One room that was let. A contract about several has a record for each, with that room's share of the rent. */
export interface Letting {
  id: string
  signType: number
  fullAddress: string
  price: Fen
  deposit: Fen
  depositMonth: number
  periodMonth: number
  beginTime: Stamp
  endTime: Stamp
  houseId?: string
  houseType?: number
  /** 0: the viewer may not open the house. */
  isPrivilege?: 0 | 1
}

export const getLettingStat = post<LettingQuery, LetOutCounts>('/app2b/da/house/list_emp_house_rent_stat')
export const pageLettings = post<LettingQuery & PageQuery, Page<Letting>>('/app2b/da/house/list_emp_house_rent_view')

/** Contracts by the kind of signing. */
export interface SigningCounts {
  newSignNum: number
  extendNum: number
  changeNum: number
  subleaseNum: number
  otherNum: number
  total: number
}

export interface SigningRank extends Partial<SigningCounts> {
  id: string
  name: string
  rank: number
  isMySelf: 0 | 1
}

export const listSigningRank = post<
  Scope & { yearMonth?: Stamp | DateValue; type: number; bussinessType: number; signTimeType: number },
  SigningRank[]
>('/app2b/da/house/list_sign_rank')

export interface AchievementQuery {
  /** Any moment of the month. */
  beginTime: Stamp | DateValue
  maintainerId?: string
  deptId?: string
}

export interface Earned {
  totalOrderQuantity: number
  totalCommission: Fen
}

export interface Earner {
  employeeId: string
  employee: string
}

/** The totals are those of everybody whom the query covers. */
export const listMonthAchievement = post<AchievementQuery, Earned & { dataContent: Earner[] }>(
  '/app2b/da/afterrent/list_month_achievement',
)
export const getPersonalAchievement = post<AchievementQuery, Earned>(
  '/app2b/da/afterrent/list_personal_achievement_chart',
)

export interface EarnedOrder {
  id: string
  sourceType?: number
  applyName?: string
  applyPhone?: string
  /** Nothing where the gateway names a kind that the app doesn't know. */
  afterrentType?: OrderKind
  afterrentTypeName: string
  typeName?: string
  commissionPrice: Fen
  /** When it ended. */
  practicalTime: Stamp
  fullAddress?: string
}

export const pageEarnedOrders = post<
  { employeeId: string; beginTime: Stamp | DateValue } & PageQuery,
  Page<EarnedOrder>
>('/app2b/da/afterrent/list_achievement_detail', {
  read: eachRecord<EarnedOrder>(sent => ({ ...sent, afterrentType: kindNamed(sent.afterrentType) })),
})
