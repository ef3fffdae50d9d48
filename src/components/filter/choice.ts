import { isFilled } from '@/core/copy'
import { getNowDay } from '@/core/date'
import type { PickedPerson } from '../pickers/types'
import { adoptOption, chooseOption, emptyOption, optionLabel } from './options'
import { hoursLabel, rangeLabel } from './ranges'
import { rentLabel } from './rent'
import type { Criteria, Filter, FilterOption, OptionFilter, PersonFilter } from './types'
import { valuesIn, write, type Choice } from './values'

/** A definition that follows its screen makes its filters anew: they are the same by this. */
export const idOf = (filter: Filter): string =>
  `${[filter.key].flat().join()}/${filter.type === 'deptEmp' ? filter.otherKey : ''}`

/** Every criterion that the filter writes, with nothing chosen. */
function emptyCriteria(filter: Filter): Criteria {
  switch (filter.type) {
    case undefined:
      return emptyOption(filter)
    case 'deptEmp':
      return { [filter.key]: '', ...(filter.otherKey ? { [filter.otherKey]: '' } : {}) }
    case 'cityTown':
      return { cityId: '', areaId: '', townId: '', cityName: '', areaName: '' }
    case 'feeSubject':
    case 'selectMultiple':
    case 'affirmEmp':
    case 'goodsType':
      return { [filter.key]: [] }
    case 'month':
      return { [filter.key]: `${getNowDay().slice(0, 7)}-01` }
    case 'isCustom':
      return {}
    default:
      return write(filter.key, [])
  }
}

const standing = (filter: OptionFilter): readonly FilterOption[] =>
  typeof filter.list === 'function' ? [] : filter.list

/** The choice that a reset leaves: the first option of a list, nothing elsewhere. */
export function firstChoice(filter: Filter, index = 0): Choice {
  const empty: Choice = { criteria: emptyCriteria(filter) }
  if (filter.type !== undefined) return empty
  const option = standing(filter)[index]
  return option && !(filter.multipleChoice && index === 0)
    ? chooseOption(filter, { list: [], small: [] }, empty, option)
    : empty
}

/** Whether anything but the first option stands. */
export function isChosen(filter: Filter, choice: Choice): boolean {
  const first = firstChoice(filter).criteria
  return Object.entries(choice.criteria).some(
    ([name, value]) => String(valuesIn(value)) !== String(valuesIn(first[name])),
  )
}

/** Criteria given from outside, such as a route's query. */
export type Presets = Record<string, Criteria[string] | undefined>

/** The choice that these criteria stand for; undefined when they don't concern the filter. */
export function presetChoice(filter: Filter, presets: Presets): Choice | undefined {
  const empty = emptyCriteria(filter)
  const names = Object.keys(empty).filter(name => presets[name] !== undefined)
  if (names.length === 0) return undefined
  const adapt = (name: string) => {
    const value = presets[name]!
    if (!Array.isArray(empty[name])) return value
    return typeof value === 'string' ? value.split(',').filter(Boolean) : valuesIn(value)
  }
  const criteria = { ...empty, ...Object.fromEntries(names.map(name => [name, adapt(name)])) }
  if (filter.type === undefined) return adoptOption(filter, standing(filter), criteria)
  return filter.type === 'deptEmp' ? adoptPerson(filter, criteria) : { criteria }
}

function adoptPerson(filter: PersonFilter, criteria: Criteria): Choice {
  const [employee] = valuesIn(criteria[filter.otherKey ?? ''])
  const [id] = employee === undefined ? valuesIn(criteria[filter.key]) : [employee]
  if (id === undefined) return { criteria }
  const name = filter.assignName ?? filter.title
  const person: PickedPerson = { id: String(id), name, type: employee === undefined ? 'dept' : 'employee' }
  return { criteria, picked: [person], label: name }
}

/** The choice that a list opens with. */
export const openingChoice = (filter: Filter, presets: Presets): Choice =>
  presetChoice(filter, presets) ?? firstChoice(filter, filter.type === undefined ? filter.currentActiveIndex : 0)

/** How the choice reads on a tab; empty while nothing is chosen. */
export function labelOf(filter: Filter, list: readonly FilterOption[], choice: Choice): string {
  if (choice.label !== undefined) return choice.label
  switch (filter.type) {
    case undefined:
      return choice.custom ? rangeLabel(filter, choice.custom, choice) : optionLabel(filter, list, choice)
    case 'rent':
      return rentLabel(filter, choice)
    case 'month':
      return String(choice.criteria[filter.key] ?? '').replace(/^(\d+)-(\d+).*/, '$1年$2月')
    case 'numberType':
      return String(choice.criteria[filter.key] ?? '')
    case 'dropDown':
      return hoursLabel(filter, choice)
    case 'billType':
    case 'input':
    case 'inputGroup':
    case 'money':
    case 'dayNum':
    case 'area':
      return rangeLabel(filter, filter.type, choice)
    default:
      return ''
  }
}

/** All choices as one query. Two filters may write the same name: then the one that is set counts. */
export function queryOf(choices: readonly Choice[]): Criteria {
  const query: Criteria = {}
  for (const [name, value] of choices.flatMap(choice => Object.entries(choice.criteria))) {
    if (isFilled(value) || !(name in query)) query[name] = value
  }
  return query
}
