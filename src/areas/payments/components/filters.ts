/*
 * Turns the area's code tables into filter definitions. The builders take titles, labels or query
 * keys and answer plain objects, so a list can use its own words and keys without touching the
 * shared tables.
 */
import { AuditStatus } from '@/areas/approvals/codes'
import { all, custom, days } from '@/components/filter/quickOptions'
import type { FilterOption, OptionFilter, RangeFilter } from '@/components/filter/types'
import type { StateLooks } from '@/core/codes'
import { payeeParties } from '../codes'

// What the lists of this area narrow by.

export const option = (label: string, value: number): FilterOption => ({ label, value })

/**
 * `Object.keys` puts whole-number keys in ascending order, however they were written:
 * `applicationStates` is written as 1, 2, 9, 5 but gives 1, 2, 5, 9. Pass `codes` for another
 * order or a subset.
 */
export const stateOptions = (looks: StateLooks<never>, codes = Object.keys(looks).map(Number)): FilterOption[] =>
  codes.map(code => option((looks as StateLooks<number>)[code]!.text, code))

export const payeePartyFilter: OptionFilter = {
  key: 'bizType',
  title: '收款对象',
  list: [{ label: '全部', value: null }, ...Array.from(payeeParties, ([party, name]) => option(name, party))],
}

const { running, passed, rejected, withdrawn } = AuditStatus

/** Every list has words of its own for the same four states. */
export const auditFilter = (names = ['审批中', '已通过', '已驳回', '已撤销']): OptionFilter => ({
  key: 'auditStatus',
  title: '审批状态',
  list: [all, ...names.map((name, index) => option(name, [running, passed, rejected, withdrawn][index]!))],
})

/**
 * Offsets count from today, both ends included: -2 to 0 is three days, -6 to 0 is seven.
 */
export const recentDays = [days('今日', 0), days('3天内', -2, 0), days('7天内', -6, 0)]

export const daysFilter = (title: string, begin: string, end: string, options = recentDays): OptionFilter => ({
  key: [begin, end],
  title,
  list: [all, ...options, custom],
})

export const moneyFilter = (title: string, min = 'amountMin', max = 'amountMax'): RangeFilter => ({
  type: 'money',
  key: [min, max],
  title,
  fen: true,
})
