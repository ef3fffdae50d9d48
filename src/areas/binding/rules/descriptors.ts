// How the devices of one vendor are found and named in a binding. The tables are `lockVendors` and `meterVendors`.
import type { OptionFilter } from '@/components/filter/types'
import type { PickerRoute } from '../screens'

export type Labelled = readonly [field: string, label: string]
export type Fields = Record<string, string | number | undefined>

/** Its devices are chosen from the list of the company's account there. */
export interface Picker {
  route: PickerRoute
  /** The field that tells its records apart. */
  key: string
  /** What a row shows; the first is what the device goes by. */
  shows: readonly [Labelled, ...Labelled[]]
  /** The fields of the binding, each with the record's field that fills it; "" leaves it empty. */
  takes: Record<string, string>
  /** The records are houses, whose devices stand in this field. */
  nested?: string
  /** The search box, and further fields that can be searched together. */
  keyword?: Labelled
  search?: readonly Labelled[]
  filters?: readonly OptionFilter[]
  /** Goes with every request for the list. */
  always?: Fields
  /** Its list of water meters is asked for those of one kind. */
  ofWaterKind?: true
  size?: number
  /** Its `isBound` doesn't keep a device from being chosen. */
  ignoresBound?: true
  /** A chosen device that its list doesn't show counts as none; with the other vendors nothing changes then. */
  forgetsHidden?: true
  /** Said where the picker can't be left without a choice. */
  required?: string
}

/** Its devices are named by something that is typed. */
export interface Typed {
  label: string
  placeholder?: string
  /** All of them carry the text. */
  fields: readonly string[]
  maxlength?: number
  isDigits?: boolean
  /** Without it the text may be left out. */
  missing?: string
  /** Where the form of a batch's row says it otherwise. */
  missingInRow?: string
  shortest?: readonly [length: number, message: string]
}

export interface Vendor {
  /** Its name in paths and keys. */
  code: string
  picker?: Picker
  typed?: Typed
}

/** A device as the user has named it. */
export interface Choice {
  key: string
  label: string
  fields: Fields
  /** By hand, so a vendor that can confirm it is asked. */
  isTyped?: boolean
  /** A meter that can't charge by the time of day. */
  isFlatOnly?: boolean
}

/** Fields that the binding calls as the record does. */
export const same = (...fields: string[]) => Object.fromEntries(fields.map(field => [field, field]))

/** The options are numbered from `first` on. */
export const stateFilter = (title: string, labels: string[], first = 0): OptionFilter => ({
  key: 'status',
  title,
  list: [{ label: '全部' }, ...labels.map((label, index) => ({ label, value: first + index }))],
})

export const boundFilter: OptionFilter = {
  key: 'isBound',
  title: '绑定情况',
  list: [{ label: '全部' }, { label: '已绑定', value: 1 }, { label: '未绑定', value: 0 }],
}

export const sortBy = (field: string, name: string): OptionFilter => ({
  key: ['sort', 'order'],
  title: '排序',
  list: [
    { label: '综合排序', value: ['', ''] },
    { label: `${name}(升序)`, value: [field, 'asc'] },
    { label: `${name}(倒序)`, value: [field, 'desc'] },
  ],
})
