import type { Goal, TargetConfig, TargetGrid } from '../api/targets'
import { sumOf } from '@/areas/bills/rules/amounts'
import { ALL_HOUSES, houseTypes, Nature, natureNames } from '../codes'

/** By house type. */
export type Goals = Record<number, Goal>

/** A department or an employee in the grid. */
export interface GridRow {
  /** The holder's, where it has one. */
  id: string
  isEmployee: boolean
  holder: Omit<TargetConfig, 'houseTypeHouseRentParams'>
  goals: Goals
}

const byNumber = houseTypes.toSorted((one, other) => one.value - other.value)

export const natureOf = (text: string | number | undefined): Nature =>
  Number(text) === Nature.takeIn ? Nature.takeIn : Nature.letOut

/** Departments first. */
export const toRows = ({ deptConfigList = [], empConfigList = [] }: TargetGrid): GridRow[] =>
  [...deptConfigList, ...empConfigList].map(({ houseTypeHouseRentParams: given, ...holder }, index) => {
    const isEmployee = index >= deptConfigList.length
    const goals = byNumber.map(({ value }) => [value, given.find(one => one.houseType === value)?.goal ?? ''])
    return {
      id: (isEmployee ? holder.empId : holder.deptId) ?? '',
      isEmployee,
      holder,
      goals: Object.fromEntries(goals),
    }
  })

export function toGrid(rows: readonly GridRow[]): TargetGrid {
  const configsOf = (chosen: readonly GridRow[]) =>
    chosen.map(({ holder, goals }) => ({
      ...holder,
      houseTypeHouseRentParams: byNumber.map(({ value }) => ({ houseType: value, goal: goals[value] ?? '' })),
    }))
  return {
    deptConfigList: configsOf(rows.filter(({ isEmployee }) => !isEmployee)),
    empConfigList: configsOf(rows.filter(({ isEmployee }) => isEmployee)),
  }
}

/** "企业出房目标", or "城西门店出房子目标". */
export const levelName = (nature: Nature, deptName: string | undefined): string =>
  deptName ? `${deptName}${natureNames[nature]}子目标` : `企业${natureNames[nature]}目标`

/** What the rows ask for together. */
export const sumOfGoals = (rows: readonly GridRow[], houseType: number): number =>
  rows.reduce((sum, { goals }) => sum + (goals[houseType] || 0), 0)

/** The target that the rows make together. One without a target for all houses is to reach those of its house types. */
export const goalOfRows = (rows: readonly GridRow[], houseType: number): number =>
  sumOf(rows, ({ goals }) => {
    const isOfTypes = houseType === ALL_HOUSES && goals[ALL_HOUSES] === ''
    return isOfTypes ? sumOf(Object.values(goals), goal => goal || 0) : goals[houseType] || 0
  })

/** Empty unless the rows together ask for more than their department has to reach. */
export function excessWarning(rows: readonly GridRow[], parent: Goals, nature: Nature, deptName: string): string {
  const names = byNumber.filter(({ value }) => sumOfGoals(rows, value) > (parent[value] || 0)).map(({ label }) => label)
  if (!names.length) return ''
  return `当前${names.join('、')}${natureNames[nature]}子目标高于${deptName}对应目标，请合理设定目标哦~`
}

/** Green once the target is met, red until then; plain without one. */
export const completionColor = (rate: string, realize: number, goal: number): string | undefined =>
  rate === '-' ? undefined : realize >= goal ? 'var(--ink-let)' : 'var(--danger)'

/** The filter's choice: 3 stands for new and renewed contracts together, 0 for every kind. */
export const toSignTypeList = (signType: number): number[] => (signType === 3 ? [1, 2] : signType ? [signType] : [])
