/*
 * Keeps monthly goals in rooms per department or employee and compares them with the rooms signed.
 * Saving and reading both go through `goalKey`, which ties a goal to a holder, a nature and the
 * first day of a month counted from the store's now. `goalOf` finds a goal, going down the
 * departments where none is set, and `targetOf` sets it against what `signingsOf` finds. The
 * handlers serve the statistics and a grid, which shows the level directly below a department and
 * saves the rows it is given.
 */
import {
  getTargetGrid,
  getTargetStat,
  listTargets,
  saveTargetGrid,
  type TargetConfig,
} from '@/areas/analysis/api/targets'
import { ALL_HOUSES, houseTypes } from '@/areas/analysis/codes'
import { companyFigures } from '@/areas/analysis/rules/rights'
import { sumOf } from '@/areas/bills/rules/amounts'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { filterRate } from '@/core/money'
import { withRight } from '../../checks'
import { addDays, today } from '../../clock'
import { answer, fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { colleagues } from '../accounts/departments'
import { roomCount, signingsOf, type SigningScope } from './signings'
import { monthOf, percent, weekOf, type Span } from './spans'

/** Rooms by house type. */
export type Goals = Partial<Record<number, number>>

/** Where the goals of a department or an employee are kept. */
export const goalKey = (store: Store, holderId: string, nature: number, monthOffset: number): string =>
  `${holderId}/${nature}/${monthOf(store.now(), monthOffset).begin}`

const LARGEST_GOAL = 99_999

const departmentsOf = ({ store, me }: Context) =>
  store.accounts.departments.filter(({ tenantId }) => tenantId === me.enterprise.tenantId)
/**
 * The first department without a parent stands for the whole company.
 */
const rootOf = (context: Context) => departmentsOf(context).find(({ pid }) => !pid)?.id ?? ''

/** Who can be given a target directly below a department. */
const levelBelow = (context: Context, id: string) => ({
  departments: departmentsOf(context).filter(({ pid, isDisabled }) => pid === id && !isDisabled),
  employees: colleagues(context.store, context.me.enterprise.tenantId).filter(
    ({ deptId, isLocked }) => deptId === id && !isLocked,
  ),
})

/** What was set counts. Without that it is the sum of the house types, and then that of everybody below. */
function goalOf(context: Context, nature: number, scope: SigningScope, monthOffset: number): number {
  const { store } = context
  const houseType = Number(scope.houseType ?? ALL_HOUSES)
  // An employee is more precise than a department and goes first; with neither, the whole company
  // is meant.
  const holderId = scope.empId || scope.deptId || rootOf(context)
  const goals = store.analysis.goals.get(goalKey(store, holderId, nature, monthOffset)) ?? {}
  // A goal of 0 is set as well and ends the search here, unlike a missing one.
  if (goals[houseType] !== undefined) return goals[houseType]
  // Types set to 4 and 1 make 5 for all houses. A single type has no parts to add, so it gets 0
  // and the search goes on below.
  const ofTypes = houseType === ALL_HOUSES ? sumOf(Object.values(goals), goal => goal ?? 0) : 0
  // An employee has nobody below, so even a sum of 0 is final.
  if (ofTypes || scope.empId) return ofTypes
  const { departments, employees } = levelBelow(context, holderId)
  const below = [...departments.map(({ id }) => ({ deptId: id })), ...employees.map(({ empId }) => ({ empId }))]
  // Those below are asked by the same rules, so a department with its own goal isn't opened
  // further: one set to 9 and an employee set to 2 make 11.
  return sumOf(below, holder => goalOf(context, nature, { ...holder, houseType }, monthOffset))
}

/** A month's target and how far it is met, in rooms. New contracts count, unless the scope names other kinds. */
export function targetOf(context: Context, nature: number, scope: SigningScope = {}, monthOffset = 0) {
  const month = monthOf(context.store.now(), monthOffset)
  // The scope is spread last, so its own `signTypeList` replaces the default.
  const realize = roomCount(signingsOf(context, nature, month, { signTypeList: [SigningKind.fresh], ...scope }))
  const goal = goalOf(context, nature, scope, monthOffset)
  // With 12 rooms signed for a goal of 10, the difference is 0 and not -2.
  return { goal, realize, diff: Math.max(goal - realize, 0) }
}

/**
 * For 3 rooms of 8, `percent` gives 37.5. A goal of 0 shows a dash, since there is nothing to
 * measure against.
 */
const completeRate = ({ goal, realize }: { goal: number; realize: number }) =>
  goal ? filterRate(percent(realize, goal)) : '-'

const monthAndNature = (query: { customerNature: number; monthOffset?: number }) => ({
  nature: Number(query.customerNature),
  offset: Number(query.monthOffset ?? 0),
})

/**
 * The search runs over the departments of every company in the store, so the result has to pass
 * `ownRecord` before its id is used.
 */
function findDepartment(context: Context, id: string | undefined): string {
  const department = context.store.accounts.departments.find(one => one.id === id)
  return ownRecord(context, department, '部门不存在').id
}

function findEmployee(context: Context, id: string | undefined): string {
  const employee = context.store.accounts.employees.find(({ empId }) => empId === id)
  return ownRecord(context, employee, '员工不存在').empId
}

function readGoals({ houseTypeHouseRentParams }: TargetConfig): Goals {
  const goals: Goals = {}
  for (const { houseType, goal } of houseTypeHouseRentParams) {
    // A blank field stores nothing, so `goalOf` goes on to the sums. A 0 is stored and counts as
    // the goal.
    if (goal === '') continue
    if (!Number.isInteger(goal) || goal < 0 || goal > LARGEST_GOAL) fail(`目标须为0-${LARGEST_GOAL}之间的整数`)
    goals[houseType] = goal
  }
  return goals
}

export const targetHandlers = withRight(companyFigures, [
  answer(getTargetStat, (query, context) => {
    const { nature } = monthAndNature(query)
    // Called for the check alone; the id it returns isn't used.
    if (query.deptId) findDepartment(context, query.deptId)
    if (query.empId) findEmployee(context, query.empId)
    const [thisMonth, lastMonth] = [targetOf(context, nature, query), targetOf(context, nature, query, -1)]
    // A single day is a span with the same begin and end, since `isIn` counts the last day in
    // full.
    const day = today(context.store)
    const realized = (span: Span) => roomCount(signingsOf(context, nature, span, query))
    return {
      thisMonthGoal: thisMonth.goal,
      thisMonthRealize: thisMonth.realize,
      thisMonthCompleteRate: completeRate(thisMonth),
      thisDayRealize: realized({ begin: day, end: day }),
      lastDayRealize: realized({ begin: addDays(day, -1), end: addDays(day, -1) }),
      thisWeekRealize: realized(weekOf(day)),
      lastWeekRealize: realized(weekOf(day, -1)),
      lastMonthGoal: lastMonth.goal,
      lastMonthRealize: lastMonth.realize,
      lastMonthCompleteRate: completeRate(lastMonth),
    }
  }),

  answer(listTargets, () => houseTypes.map(({ value: houseType }) => ({ houseType }))),

  answer(getTargetGrid, (query, context) => {
    const { store } = context
    const { nature, offset } = monthAndNature(query)
    const level = levelBelow(context, query.deptId ? findDepartment(context, query.deptId) : rootOf(context))
    // Object keys are strings, so the house types are turned back into numbers. A holder without
    // goals gets an empty list.
    const goalsOf = (id: string) => ({
      houseTypeHouseRentParams: Object.entries(store.analysis.goals.get(goalKey(store, id, nature, offset)) ?? {}).map(
        ([houseType, goal]) => ({ houseType: Number(houseType), goal: goal! }),
      ),
    })
    return {
      deptConfigList: level.departments.map(({ id, name }) => ({ deptId: id, deptName: name, ...goalsOf(id) })),
      empConfigList: level.employees.map(({ empId, name }) => ({ empId, empName: name, ...goalsOf(empId) })),
    }
  }),

  answer(saveTargetGrid, ({ deptConfigList = [], empConfigList = [], ...query }, context) => {
    const { store } = context
    const { nature, offset } = monthAndNature(query)
    // Replaces all goals of the holder for that month and nature: a house type that the row omits
    // or leaves blank is gone afterwards.
    const keep = (id: string, row: TargetConfig) =>
      store.analysis.goals.set(goalKey(store, id, nature, offset), readGoals(row))
    for (const row of deptConfigList) keep(findDepartment(context, row.deptId), row)
    for (const row of empConfigList) keep(findEmployee(context, row.empId), row)
  }),
])
