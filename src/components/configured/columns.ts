import type { DateValue } from '@/core/date'
import { isLocked, isRequired, isShown, type FieldSetting } from '@/core/fieldConfig'
import { isEmpty, type FormRule } from '../form/useForm'
import type { UploadParams } from '../media/uploadFile'

/** A plain value, or a function of the record. */
export type Setting<Model, Value> = Value | ((model: Model) => Value)

export type FieldOf<Model> = keyof Model & string

/** Two or three choices side by side. */
export interface SwitchConfig<Model> {
  prop: FieldOf<Model>
  options: readonly { label: string; value: number }[]
  /** Called after the field has taken another value. */
  change?(value: number, model: Model): void
  /** In place of writing the field, where the screen decides whether it changes. */
  request?(value: number, model: Model): void
}

/** One row of a form: how it is drawn and what it must hold. */
export interface Column<Model> {
  /** The record's field; for a row that has none, any name that begins with "_". */
  prop: FieldOf<Model> | `_${string}`
  name?: string
  /** Small, under the name. */
  note?: string
  /** Puts a question mark behind the name, and is called when that is tapped. */
  help?(): unknown
  /**
   * money: whole fen · choice: the options side by side · toggle: 1 or 0 · link: shows `text`, a tap calls `click` ·
   * cityPicker: the fields `nation`, `province` and `city` · slot: the screen draws the whole row.
   */
  type?:
    | 'input'
    | 'textarea'
    | 'phone'
    | 'money'
    | 'number'
    | 'picker'
    | 'choice'
    | 'toggle'
    | 'date'
    | 'cityPicker'
    | 'link'
    | 'files'
    | 'slot'
  required?: Setting<Model, boolean>
  /** Only `false` hides a row, or a function that answers nothing. */
  isShow?: boolean | ((model: Model) => unknown)
  disabled?: Setting<Model, boolean>
  /** Said when the row is tapped while it is locked. */
  lockedTip?: string
  order?: number
  placeholder?: string
  unit?: string
  switchConfig?: SwitchConfig<Model>

  /** In place of "…不能为空". */
  message?: string
  /** It holds files: "请上传…". */
  isPic?: boolean
  /** What is wrong with a value that is filled in; asked on leaving the field and on saving. */
  check?(value: string, model: Model): string | undefined
  /** Said on leaving the field empty, before any save. */
  emptyTip?: string
  /** What counts as its value, where that isn't the field. */
  getVal?(model: Model): unknown

  maxlength?: Setting<Model, number>
  password?: boolean
  /** The field with the certificate's kind, whose rules the number follows. Known for `certificateNo` and `principalIdNo`. */
  certificateKind?: FieldOf<Model>
  allowPhoneSeparators?: Setting<Model, boolean>
  trimMainlandLeadingZero?: Setting<Model, boolean>

  /** An amount that may be below 0. */
  signed?: boolean
  /** Of a number. With `scale` 100, the field holds a hundred times what is typed. */
  limits?: { dot?: number; min?: number; max?: number; scale?: number; tooLarge?: string; tooFine?: string }

  /** Records, or plain values that are their own labels. */
  options?: readonly (object | string | number)[]
  /** Where an option keeps its label and value, if that is neither `label`/`value` nor `name`/`id`. */
  rangeKey?: string
  rangeValue?: string
  /** All that a locked picker offers when `allowEdit` lets it open. */
  defaultVal?: unknown
  allowEdit?: boolean
  /** What the record calls its value, for one that is no longer among the options. */
  storedName?: Setting<Model, string | undefined>

  /** The first and last day. */
  start?: Setting<Model, DateValue | undefined>
  end?: Setting<Model, DateValue | undefined>
  /** The field holds milliseconds, not "YYYY-MM-DD". */
  asTime?: boolean

  /** A toggle is on while its field holds 0. */
  inverted?: boolean

  /** Where its files are kept. */
  upload?: UploadParams

  /** What a link shows. */
  text?: Setting<Model, string | undefined>

  /** Of a cityPicker: only the nation is asked for. */
  nationOnly?: boolean

  /** Called after the user has changed the field, by choosing or typing; `before` is what stood there. */
  cb?(model: Model, before?: unknown): void
  click?(model: Model): unknown
  focus?(model: Model): unknown
  blur?(model: Model): unknown
  /** The keyboard's enter key. */
  confirm?(model: Model): unknown
}

export interface SectionOptions<Model> {
  title?: string
  /** In the title's row. */
  switchConfig?: SwitchConfig<Model>
  /** It can be folded; with `collapse` it starts so. */
  toggle?: boolean
  collapse?: boolean
  hideTitle?: boolean
  /** The columns follow their `order`. */
  isSort?: boolean
  columns: readonly Column<Model>[]
}

export const settingOf = <Model, Value>(setting: Setting<Model, Value>, model: Model): Value =>
  typeof setting === 'function' ? (setting as (model: Model) => Value)(model) : setting

/** What the company's setting says about a column: `{ prop: 'email', name: '邮箱', ...configured(fieldsObj.email) }`. */
export const configured = (setting: FieldSetting | undefined) => ({
  required: isRequired(setting),
  isShow: isShown(setting),
  disabled: isLocked(setting),
  order: setting?.order,
  defaultVal: setting?.default,
})

/** The rows as they stand on the screen, for drawing and for checking alike. */
export function shownColumns<Model>({ columns, isSort }: SectionOptions<Model>, model: Model): Column<Model>[] {
  const shown = columns.filter(({ isShow }) => (typeof isShow === 'function' ? isShow(model) : isShow !== false))
  return isSort ? shown.toSorted((one, other) => (one.order ?? 0) - (other.order ?? 0)) : shown
}

export interface Option {
  id: string | number
  name: string
}

export function optionsOf<Model>(column: Column<Model>, isDisabled = false): Option[] {
  const { options = [], rangeKey, rangeValue, defaultVal } = column
  const all = options.map(option => {
    if (typeof option !== 'object') return { id: option, name: String(option) }
    const fields = option as Record<string, string>
    const id = rangeValue ? fields[rangeValue] : (fields.value ?? fields.id)
    return { id: id!, name: (rangeKey ? fields[rangeKey] : (fields.label ?? fields.name)) ?? '' }
  })
  const prescribed = isDisabled && !isEmpty(defaultVal) ? all.filter(({ id }) => String(id) === String(defaultVal)) : []
  // A lock to what the list no longer has would leave nothing to choose.
  return prescribed.length ? prescribed : all
}

export const fieldOf = (model: object, prop: string) => (model as Record<string, unknown>)[prop]

export function problemOf<Model extends object>(column: Column<Model>, model: Model): string {
  const value = column.getVal ? column.getVal(model) : fieldOf(model, column.prop)
  return isEmpty(value) ? '' : (column.check?.(String(value), model) ?? '')
}

/** Only there do people name a province and a city. */
export const HOME_NATION = '中国'

const placeColumns = [
  { prop: 'province', name: '省份' },
  { prop: 'city', name: '城市' },
]

function rulesOf<Model extends object>(column: Column<Model>, model: Model): FormRule<Model>[] {
  const { name = '', getVal, isPic } = column
  const field = column.prop as FieldOf<Model>
  const rules: FormRule<Model>[] = []
  if (settingOf(column.required, model)) {
    const message = column.message ?? (isPic ? `请上传${name}` : `${name}不能为空`)
    rules.push({ field, message, ...(getVal && { test: () => !isEmpty(getVal(model)) }) })
    if (column.type === 'cityPicker' && !column.nationOnly && fieldOf(model, 'nation') === HOME_NATION)
      rules.push(
        ...placeColumns.map(place => ({ field: place.prop as typeof field, message: `${place.name}不能为空` })),
      )
  }
  const problem = problemOf(column, model)
  return problem ? [...rules, { field, message: problem, test: () => false }] : rules
}

/** The rules of a section for the record as it is now; `useForm` takes them from a getter. */
export const columnRules = <Model extends object>(options: SectionOptions<Model>, model: Model): FormRule<Model>[] =>
  shownColumns(options, model).flatMap(column => rulesOf(column, model))
