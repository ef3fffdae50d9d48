import type { Mark } from '@/core/marks'
import type { KeywordType } from '../frame/search'
import type { Picked } from '../pickers/types'
import type { StatusHelp } from './statusHelp'

export type CriterionValue = string | number | null
/** What a list's query takes: one value a name, or a list of values. */
export type Criteria = Record<string, CriterionValue | CriterionValue[]>

/** One criterion, or the two ends of a range. */
export type FilterKey = string | readonly [begin: string, end: string]

/** What is typed or picked for the two ends: dates, numbers, yuan, lengths of time, square metres. */
export type RangeType = 'billType' | 'input' | 'inputGroup' | 'money' | 'dayNum' | 'area'

type OptionValue = CriterionValue | readonly [begin: CriterionValue, end: CriterionValue]

export interface FilterOption {
  label: string
  /** Two values for a range; a function where they depend on today. Left out for "全部" and "自定义". */
  value?: OptionValue | (() => OptionValue)
  /** What "自定义" asks for; two dates when left out. */
  type?: RangeType
  disabled?: boolean
}

/** Options as they stand, or a function that asks the back end for them once they are to be seen. */
export type FilterOptions = readonly FilterOption[] | (() => Promise<readonly FilterOption[]>)

export interface RangeSettings {
  /** Offered and typed in yuan, sent in fen. */
  fen?: boolean
  /** An end of 0 is no limit. */
  isOpenAtZero?: boolean
  /** What the two inputs say while they are empty. */
  placeholderArr?: readonly [begin: string, end: string]
  /** Whole numbers only. */
  toInt?: boolean
  maxInt?: number
  /** The first and last day that can be picked, "YYYY-MM-DD". */
  dateLimit?: { start?: string; end?: string }
}

/** A choice among options: a drop-down in the bar, a row of chips in the panel. */
export interface OptionFilter extends RangeSettings {
  type?: undefined
  key: FilterKey
  title: string
  list: FilterOptions
  /** The option that is chosen at first; the first one when left out. */
  currentActiveIndex?: number
  /** The first option is a choice like any other and shows on the tab. */
  zeroIndexChecked?: boolean
  /** A tap on the chosen option takes the choice back. */
  canTakeBack?: boolean
  /** Several options at once: the criterion is a list. */
  multipleChoice?: boolean
  /** Of several options, the one that goes only by itself. */
  onlyVal?: CriterionValue
  /** Switches under the options, each a criterion of its own: 1 on, 0 off. */
  toggles?: readonly { key: string; label: string }[]
  /** A second choice, shown while the option at `smallTurnOnIndex` is chosen and ticked whole with it. */
  smallKey?: string
  smallList?: FilterOptions
  smallTurnOnIndex?: number
  /** Offered beside the options. */
  statusHelp?: StatusHelp
  /** The list's heading says what is chosen, so no tag repeats it. */
  isInHeading?: boolean
}

/** Two ends without ready-made ranges. */
export interface RangeFilter extends RangeSettings {
  type: RangeType
  key: readonly [begin: string, end: string]
  title: string
}

/** One typed number. */
export interface NumberFilter {
  type: 'numberType'
  key: string
  title: string
  placeholderTips?: string
}

/** A department or one employee: `key` takes the department, `otherKey` the employee, the other one is emptied. */
export interface PersonFilter {
  type: 'deptEmp'
  key: string
  otherKey?: string
  title: string
  titleTips?: string
  placeholderTips?: string
  onlyEmpFlag?: boolean
  /** Departments only. */
  noMaintainerFul?: boolean
  /** The name of the department or employee that the list opens with. */
  assignName?: string
  confirmText?: string
}

/** Several records by their ids; "affirmEmp" offers the employees by itself. */
export type ListFilter =
  | {
      type: 'selectMultiple'
      key: string
      title: string
      placeholderTips?: string
      selectMultipleList: () => Promise<readonly Picked[]>
    }
  | { type: 'affirmEmp'; key: string; title: string; placeholderTips?: string }

export interface FeeSubjectFilter {
  type: 'feeSubject'
  key: string
  title: string
  placeholderTips?: string
  /** Chosen at first: a category's code ("DEPOSIT"), and of it only the subjects with these tags, joined by commas. */
  defaultFeeSubType?: string
  defaultFeeChildType?: string
}

/** Writes `cityId`, `areaId`, `townId`, `cityName` and `areaName`. */
export interface CityFilter {
  type: 'cityTown'
  key: 'cityId'
  title: string
  placeholderTips?: string
  /** Areas are the last level. */
  noTown?: boolean
}

export interface GoodsFilter {
  type: 'goodsType'
  key: string
  title: string
  placeholderTips?: string
  /** The item, and its category, that are chosen at first. */
  addConfId?: string
  addConfTypeId?: string
}

/** A range of rents, in fen. */
export interface RentFilter {
  type: 'rent'
  key: readonly [begin: string, end: string]
  title: string
}

/** Hours of the day: the first from 0 to 23, the second from 1 to 24. */
export interface HoursFilter {
  type: 'dropDown'
  key: readonly [begin: string, end: string]
  title: string
}

/** One month, as its first day. */
export interface MonthFilter {
  type: 'month'
  key: string
  title: string
}

/** The screen draws the panel, in the slot of `OwnSearch` named like `key`, and writes what was chosen with `filters.write`. */
export interface CustomFilter {
  type: 'isCustom'
  key: string
  title: string
}

/** Filters whose choices are the back end's own records. */
export type RecordsFilter = PersonFilter | CityFilter | GoodsFilter | FeeSubjectFilter | ListFilter

export type Filter =
  OptionFilter | RangeFilter | NumberFilter | RecordsFilter | RentFilter | HoursFilter | MonthFilter | CustomFilter

/** The search box in the screen's bar, in place of a title. */
export interface SearchDefinition {
  placeholder?: string
  /** The fields to search in, offered by a tap. */
  keywordsList?: readonly KeywordType[]
  /** Takes all blanks out: for numbers and codes. */
  delSpace?: boolean
}

export interface FilterDefinition {
  search?: SearchDefinition
  /** The tabs of the bar, from left to right. */
  titleArr?: readonly Filter[]
  /** The sections behind "更多". */
  moreTitleArr?: readonly Filter[]
  /** Who resets the filters behind "更多" keeps the department or employee of the bar. */
  keepsStaff?: boolean
  /** Marks that decide which departments and employees are offered. */
  resMark?: readonly Mark[]
}
