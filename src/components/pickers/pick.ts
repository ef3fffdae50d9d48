import { type Component } from 'vue'
import { lazy } from '../common/lazy'
import type { Mark } from '@/core/marks'
import { openPopup } from '../overlay/dialogs'
import type { DateRange, DateRangeOptions } from './range'
import { storedText } from './stored'
import type { PickedTime, TimeOptions } from './time'
import type { Group, Picked, PickedPerson, PickedPlace } from './types'

/**
 * Every picker by a promise. Undefined means that the user just closed it;
 * what was emptied with "重置" comes as null or an empty list.
 */

const TimePopup = lazy(() => import('./TimePopup.vue'))
const DateRangePopup = lazy(() => import('./DateRangePopup.vue'))
const OptionPopup = lazy(() => import('./OptionPopup.vue'))
const WheelPopup = lazy(() => import('./WheelPopup.vue'))
const GroupWheels = lazy(() => import('./GroupWheels.vue'))
const ChooserPopup = lazy(() => import('./ChooserPopup.vue'))
const DeptEmployeeTree = lazy(() => import('./DeptEmployeeTree.vue'))
const CityTownTree = lazy(() => import('./CityTownTree.vue'))
const CheckList = lazy(() => import('./CheckList.vue'))

/** One row of each column; what comes back are their positions. */
export const pickRows = (title: string, columns: readonly (readonly string[])[], indexes: readonly number[] = []) =>
  openPopup(columns.length === 1 ? OptionPopup : WheelPopup, { title, columns, indexes })

/** A group and one of its items; a group without items comes alone. `chosen` are the ids of both. */
export const pickInGroups = (title: string, groups: readonly Group[], chosen: readonly (string | undefined)[] = []) =>
  openPopup(GroupWheels, { title, groups, chosen })

/** Opens a component that emits `confirm` with its result. */
export const openChooser = <Result>(title: string, chooser: Component, options: object) =>
  openPopup(ChooserPopup, { title, chooser, options }) as Promise<Result | undefined>

export const pickTime = (options: TimeOptions = {}): Promise<PickedTime | undefined> =>
  openPopup(TimePopup, { options })
export const pickDateRange = (options: DateRangeOptions = {}): Promise<DateRange | undefined> =>
  openPopup(DateRangePopup, { options })

interface PersonOptions {
  title?: string
  picked?: PickedPerson
  /** Marks that decide who is offered. */
  resMark?: readonly Mark[]
}

/** With `isScope`, no choice stands for all departments. Only what was there before may belong to a disabled one. */
export const pickDepartment = ({
  title = '选择部门',
  isScope = false,
  onlyEnabled = !isScope,
  ...options
}: PersonOptions & { isScope?: boolean; onlyEnabled?: boolean } = {}) =>
  openChooser<PickedPerson | null>(title, DeptEmployeeTree, {
    ...options,
    noMaintainerFul: true,
    takesShown: !isScope,
    isFilter: isScope,
    onlyEnabled,
  })
export const pickEmployee = ({ title = '选择人员', ...options }: PersonOptions = {}) =>
  openChooser<PickedPerson | null>(title, DeptEmployeeTree, { ...options, onlyEmpFlag: true })

interface PlaceOptions {
  title?: string
  picked?: PickedPlace
  /** A city with one of its areas, and nothing less. */
  isWhole?: boolean
  /** The city stays as it is. */
  unEditable?: boolean
}

/** A city, area or town. */
export const pickPlace = ({ title = '选择区域', ...options }: PlaceOptions = {}) =>
  openChooser<PickedPlace>(title, CityTownTree, options)

interface SeveralOptions<Item extends Picked> {
  title: string
  list?: readonly Item[]
  groups?: readonly Group<Item>[]
  checkIdList?: readonly string[]
  placeholderTip?: string
}

/** Several records of a list, or of lists under headings. What was chosen before and isn't listed can only be taken away. */
export function pickSeveral<Item extends Picked>({ title, list, checkIdList = [], ...options }: SeveralOptions<Item>) {
  const namesItself = list?.some(({ id, name }) => id === name)
  const unlisted = checkIdList
    .filter(id => list && !list.some(item => item.id === id))
    .map(id => ({ id, name: storedText(id, true, namesItself ? id : undefined) }) as Item)
  return openChooser<Item[]>(title, CheckList, { ...options, checkIdList, list: list && [...list, ...unlisted] })
}
