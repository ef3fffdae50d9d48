import { isFilled } from '@/core/copy'
import { toFen } from '@/core/money'
import type { Criteria, CriterionValue, Filter, FilterOption, OptionFilter, RangeSettings } from './types'
import { same, valuesIn, write, type Choice } from './values'

/** The options of a filter, and those of the choice below them, as far as they are known by now. */
export interface KnownOptions {
  list: readonly FilterOption[]
  small: readonly FilterOption[]
}

export const isAll = (option: FilterOption) => option.label === '全部' || option.label === '不限'
export const isCustom = (option: FilterOption) => option.label === '自定义'

/** The end of a range as it is sent; an empty one is no limit. */
export function toLimit({ fen, isOpenAtZero }: RangeSettings, value: CriterionValue): number | null {
  if (value === null || value === '' || (isOpenAtZero && Number(value) === 0)) return null
  return fen ? toFen(value) : Number(value)
}

/** The one or two values that an option stands for, as they are sent. */
function valuesOf(filter: OptionFilter, option: FilterOption): readonly CriterionValue[] {
  const given = typeof option.value === 'function' ? option.value() : option.value
  const [begin = '', end = begin] = [given].flat()
  return filter.fen ? [toLimit(filter, begin), toLimit(filter, end)] : [begin, end]
}

const datedBy = (option: FilterOption): Pick<Choice, 'dated'> =>
  typeof option.value === 'function' ? { dated: option } : {}

/** The choice as of today. */
export const renewed = (filter: Filter, choice: Choice): Choice =>
  choice.dated && filter.type === undefined
    ? { ...choice, criteria: { ...choice.criteria, ...write(filter.key, valuesOf(filter, choice.dated)) } }
    : choice

const valueOf = (filter: OptionFilter, option: FilterOption) => valuesOf(filter, option)[0] ?? ''
const mainKey = (filter: OptionFilter) => [filter.key].flat()[0]!

export function emptyOption(filter: OptionFilter): Criteria {
  return {
    ...(filter.multipleChoice ? { [mainKey(filter)]: [] } : write(filter.key, [])),
    ...(filter.smallKey ? { [filter.smallKey]: [] } : {}),
    ...Object.fromEntries(filter.toggles?.map(toggle => [toggle.key, 0]) ?? []),
  }
}

/** The choice after a tap on an option. */
export function chooseOption(filter: OptionFilter, known: KnownOptions, before: Choice, option: FilterOption): Choice {
  if (filter.multipleChoice) return chooseSeveral(filter, known, before, option)
  const isTakenBack =
    filter.canTakeBack && !isCustom(option) && chosenOptions(filter, known.list, before).includes(option)
  if (isTakenBack) return { ...before, dated: undefined, criteria: { ...before.criteria, ...write(filter.key, []) } }
  const typed = before.custom
    ? Object.fromEntries([filter.key].flat().map(name => [name, before.criteria[name] ?? '']))
    : before.typed
  const criteria = { ...before.criteria, ...write(filter.key, valuesOf(filter, option)) }
  return isCustom(option)
    ? { custom: option.type ?? 'billType', criteria: { ...criteria, ...typed } }
    : { criteria, typed, ...datedBy(option) }
}

function chooseSeveral(filter: OptionFilter, known: KnownOptions, before: Choice, option: FilterOption): Choice {
  const key = mainKey(filter)
  const value = valueOf(filter, option)
  const old = valuesIn(before.criteria[key])
  const { onlyVal, smallKey } = filter
  const clash = onlyVal !== undefined && [value, ...old].some(one => same(one, onlyVal))
  const kept = clash ? [] : old
  const next = kept.some(one => same(one, value)) ? kept.filter(one => !same(one, value)) : [...kept, value]
  const after: Choice = { criteria: { ...before.criteria, [key]: isAll(option) ? [] : next } }
  if (!smallKey) return after
  if (!isSmallOpen(filter, known, after)) after.criteria[smallKey] = []
  else if (!isSmallOpen(filter, known, before))
    after.criteria[smallKey] = known.small.map(small => valueOf(filter, small))
  return after
}

/** Whether the option that brings the second choice is chosen. */
export function isSmallOpen(filter: OptionFilter, known: KnownOptions, choice: Choice): boolean {
  const opener = known.list[filter.smallTurnOnIndex ?? -1]
  return opener !== undefined && chosenOptions(filter, known.list, choice).includes(opener)
}

/** The second choice as a filter of its own. */
export const smallFilter = (filter: OptionFilter): OptionFilter => ({
  key: filter.smallKey ?? '',
  title: '',
  list: filter.smallList ?? [],
  multipleChoice: true,
})

export const flipToggle = (choice: Choice, key: string): Choice => ({
  ...choice,
  criteria: { ...choice.criteria, [key]: choice.criteria[key] === 1 ? 0 : 1 },
})

/** The options that are marked, in the order in which they were chosen. */
export function chosenOptions(filter: OptionFilter, list: readonly FilterOption[], choice: Choice): FilterOption[] {
  if (choice.custom) return list.filter(isCustom)
  if (filter.multipleChoice) {
    const chosen = valuesIn(choice.criteria[mainKey(filter)])
    if (chosen.length === 0) return list.filter(option => isAll(option) && !option.disabled)
    return chosen.flatMap(value => list.find(option => !isAll(option) && same(valueOf(filter, option), value)) ?? [])
  }
  const dated = choice.dated && list.find(({ label }) => label === choice.dated!.label)
  if (dated) return [dated]
  const matches = (option: FilterOption) => {
    const values = valuesOf(filter, option)
    return [filter.key].flat().every((name, index) => same(valuesIn(choice.criteria[name])[0], values[index]))
  }
  return list.filter(option => !isCustom(option) && matches(option)).slice(0, 1)
}

/** The words on the tab; empty while nothing but the first option is chosen. */
export function optionLabel(filter: OptionFilter, list: readonly FilterOption[], choice: Choice): string {
  const options = chosenOptions(filter, list, choice).filter(option => !isAll(option))
  const plain = !filter.multipleChoice && !filter.zeroIndexChecked && options[0] === list[0] ? [] : options
  const toggles = (filter.toggles ?? []).filter(toggle => choice.criteria[toggle.key] === 1)
  return [...plain, ...toggles].map(one => one.label).join('、')
}

/** Takes the options' own values for those that a route brought as text; what no option offers was set by "自定义". */
export function adoptOption(filter: OptionFilter, list: readonly FilterOption[], criteria: Criteria): Choice {
  const chosen = chosenOptions(filter, list, { criteria }).filter(option => !isAll(option))
  if (chosen[0]) {
    const own = filter.multipleChoice
      ? { [mainKey(filter)]: chosen.map(option => valueOf(filter, option)) }
      : write(filter.key, valuesOf(filter, chosen[0]))
    return { criteria: { ...criteria, ...own }, ...datedBy(chosen[0]) }
  }
  const custom = list.find(isCustom)
  return custom && [filter.key].flat().some(name => isFilled(criteria[name]))
    ? { criteria, custom: custom.type ?? 'billType' }
    : { criteria }
}
