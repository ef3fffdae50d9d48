import { isFilled } from '@/core/copy'
import type { Picked, PickedPerson } from '../pickers/types'
import type { Criteria, CriterionValue, FilterKey, FilterOption, RangeType } from './types'

/** What is chosen in one filter. */
export interface Choice {
  criteria: Criteria
  /** An option such as "今天": the criteria are those of the day on which it was chosen. */
  dated?: FilterOption
  /** The user sets the ends of the range, although they may still be empty. */
  custom?: RangeType
  /** What they had set, while one of the other options is chosen. */
  typed?: Criteria
  /** How the choice reads, where the criteria don't tell. */
  label?: string
  /** The records behind the criteria; their chooser opens on them again. */
  picked?: readonly (Picked | PickedPerson)[]
}

/** Routes bring numbers as text, and an empty value is null in one list and "" in the next. */
export const same = (one: CriterionValue | undefined, other: CriterionValue | undefined) =>
  String(one ?? '') === String(other ?? '')

/** The set values of a criterion, be it one or a list. */
export const valuesIn = (value: Criteria[string] | undefined): CriterionValue[] => [value ?? []].flat().filter(isFilled)

export const write = (key: FilterKey, [begin = '', end = '']: readonly CriterionValue[]): Criteria =>
  typeof key === 'string' ? { [key]: begin } : { [key[0]]: begin, [key[1]]: end }
