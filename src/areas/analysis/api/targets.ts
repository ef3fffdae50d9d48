import { change, post } from '@/core/endpoint'
import type { Scope } from './scope'
import type { Nature } from '../codes'

interface Counted {
  customerNature: Nature
  /** The kinds of signing that count; all where it is empty. */
  signTypeList: number[]
}

/** Rooms. A rate is a text, "-" where there is no target. */
export interface TargetStat {
  thisMonthGoal: number
  thisMonthRealize: number
  thisMonthCompleteRate: string
  thisDayRealize: number
  lastDayRealize: number
  thisWeekRealize: number
  lastWeekRealize: number
  lastMonthGoal: number
  lastMonthRealize: number
  lastMonthCompleteRate: string
}

const nothing: TargetStat = {
  thisMonthGoal: 0,
  thisMonthRealize: 0,
  thisMonthCompleteRate: '-',
  thisDayRealize: 0,
  lastDayRealize: 0,
  thisWeekRealize: 0,
  lastWeekRealize: 0,
  lastMonthGoal: 0,
  lastMonthRealize: 0,
  lastMonthCompleteRate: '-',
}

export const getTargetStat = post<Scope & Counted, TargetStat>('/app2b/da/house/stat_dept_house_rent_goal', {
  always: { deptId: '', empId: '' },
  read: sent => ({ ...nothing, ...sent }),
})

/** The house types that the enterprise has targets for in a month, which is counted from the present one. */
export const listTargets = post<Counted & { monthOffset: number }, { houseType: number }[]>(
  '/app2b/da/house/manage_dept_house_rent_goal',
)

/** Empty: no target. */
export type Goal = number | ''

/** The targets of a department or of an employee. */
export interface TargetConfig {
  deptId?: string
  deptName?: string
  empId?: string
  empName?: string
  houseTypeHouseRentParams: { houseType: number; goal: Goal }[]
}

export interface TargetGrid {
  deptConfigList?: TargetConfig[]
  empConfigList?: TargetConfig[]
}

interface OfMonth {
  customerNature: number
  monthOffset: number
}

/** What lies directly below a department, or below the enterprise. */
export const getTargetGrid = post<OfMonth & { deptId: string }, TargetGrid>('/app2b/house_rent_config/list')
export const saveTargetGrid = change<OfMonth & TargetGrid>('/app2b/house_rent_config/batch_add', { repeatable: true })
