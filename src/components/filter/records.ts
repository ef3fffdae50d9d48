import { listEnableDictByLable, type DictGroup } from '@/core/api/dictionaries'
import { getEmployeeList } from '@/core/api/staff'
import type { Mark } from '@/core/marks'
import { isOk, type Envelope } from '@/core/request'
import type { Group, Picked, PickedPerson, PickedPlace } from '../pickers/types'
import type { FeeSubjectFilter, Filter, GoodsFilter, ListFilter, PersonFilter, RecordsFilter } from './types'
import type { Choice } from './values'

/** Choices among the back end's own records: what they write, and how they read. */

const recordTypes = new Set<Filter['type']>([
  'deptEmp',
  'cityTown',
  'goodsType',
  'feeSubject',
  'selectMultiple',
  'affirmEmp',
])
export const isOfRecords = (filter: Filter): filter is RecordsFilter => recordTypes.has(filter.type)

export function choosePerson(filter: PersonFilter, person: PickedPerson | undefined): Choice {
  const idOf = (type: PickedPerson['type']) => (person?.type === type ? person.id : '')
  return {
    criteria: { [filter.key]: idOf('dept'), ...(filter.otherKey ? { [filter.otherKey]: idOf('employee') } : {}) },
    picked: person && [person],
    label: person?.name ?? '',
  }
}

/** Only the last place of the way down narrows the list. */
export function choosePlace(place: PickedPlace): Choice {
  const last = place.at(-1)
  const at = (depth: number, value: string | undefined) => (place.length === depth ? (value ?? '') : '')
  return {
    criteria: {
      cityId: at(1, last?.id),
      areaId: at(2, last?.id),
      townId: at(3, last?.id),
      cityName: at(1, last?.name),
      areaName: at(2, last?.name),
    },
    picked: place,
    label: last?.name ?? '',
  }
}

export const chooseRecords = (filter: ListFilter | FeeSubjectFilter, records: readonly Picked[]): Choice => ({
  criteria: { [filter.key]: records.map(record => record.id) },
  picked: records,
  label: records.map(record => record.name).join('、'),
})

/** A kind without items stands for all that it holds. */
export function chooseGoods(filter: GoodsFilter, groups: readonly Group[], picked: readonly Picked[]): Choice {
  const [kind, ...items] = picked
  const wanted = items.length ? items : (groups.find(group => group.id === kind?.id)?.childList ?? [])
  return {
    criteria: { [filter.key]: wanted.map(item => item.id) },
    picked,
    label: items.length ? items.map(item => item.name).join('/') : (kind?.name ?? ''),
  }
}

type CategoryGroup = Group<DictGroup['metaList'][number]> & { lable: string }

/** Rejects when the list didn't come: an empty one would read as if there were nothing to choose. */
async function rowsOf<Row>(asked: Promise<Envelope<Row[]>>): Promise<Row[]> {
  const reply = await asked
  if (!isOk(reply)) throw new Error(reply.msg)
  return reply.data ?? []
}

const toGroup = ({ id, name, lable, metaList }: DictGroup): CategoryGroup => ({ id, name, lable, childList: metaList })
const loadGroups = async (lable: 'FEESUBJECT' | 'ITEMCONFIGURATION') =>
  (await rowsOf(listEnableDictByLable({ lable }))).map(toGroup)
export const loadFeeSubjects = () => loadGroups('FEESUBJECT')
export const loadGoods = () => loadGroups('ITEMCONFIGURATION')

export async function loadRecords(filter: ListFilter, resMark: readonly Mark[] = []): Promise<readonly Picked[]> {
  if (filter.type === 'selectMultiple') return filter.selectMultipleList()
  return rowsOf(getEmployeeList({ resMarkList: [...resMark] }))
}

/** What a filter opens with where only the back end's records can tell. */
export interface Opening {
  ask: () => Promise<Envelope<DictGroup[]>>
  choose: (records: DictGroup[]) => Choice | undefined
}

/** Undefined for all filters that open by themselves. */
export function openingOf(filter: Filter): Opening | undefined {
  if (filter.type === 'feeSubject' && filter.defaultFeeSubType)
    return {
      ask: () => listEnableDictByLable({ lable: 'FEESUBJECT' }),
      choose: records => openFeeSubjects(filter, records.map(toGroup)),
    }
  if (filter.type === 'goodsType' && filter.addConfTypeId)
    return {
      ask: () => listEnableDictByLable({ lable: 'ITEMCONFIGURATION' }),
      choose: records => openGoods(filter, records.map(toGroup)),
    }
}

function openFeeSubjects(filter: FeeSubjectFilter, groups: readonly CategoryGroup[]): Choice {
  const group = groups.find(one => one.lable === `FEESUBJECT@${filter.defaultFeeSubType}`)
  const tags = filter.defaultFeeChildType?.split(',')
  return chooseRecords(filter, group?.childList.filter(subject => !tags || tags.includes(subject.tag ?? '')) ?? [])
}

function openGoods(filter: GoodsFilter, groups: readonly CategoryGroup[]): Choice | undefined {
  const group = groups.find(one => one.id === filter.addConfTypeId)
  return group && chooseGoods(filter, groups, [group, ...group.childList.filter(item => item.id === filter.addConfId)])
}
