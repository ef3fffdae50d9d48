import { change, post } from '@/core/endpoint'

// What the company has configured

/** A form's fields, the subjects of its fees, or the departments that work on it. */
export type FieldFeatures = 'default' | 'subject' | 'dept'

/** A field that the company has added to a form. */
export interface CustomFieldConfig {
  mark: string
  required?: number
  unEditable?: number
  default?: string | number | string[] | null
  value?: string | number | string[] | null
  customFieldConfig: {
    name: string
    /** 1 one choice, 2 several, 3 a whole number, 4 a number with two decimals, 5 a day; any other is a text. */
    type: number
    optionValue?: string[]
  }
}

export interface FieldConfiguration {
  /** May be empty or missing: the form's own settings hold then. `useFieldConfig` gives it their type. */
  fieldsObj?: Record<string, unknown>
  customFieldConfigs?: CustomFieldConfig[]
  /** Of the feature "subject": the fee lines that a form begins with. The app finds them in `fieldsObj`. */
  subjectList?: object[]
}

export interface DecisionQuery {
  bizPoint: string
  mark: string
  module: string
  deptId?: string
  /** Some decisions take the department under this name. */
  empId?: string
}

export interface Decision {
  /** 0 off. */
  onOff: number | null
  /** A figure, or the rule's settings as JSON text. */
  value: string | number | null
}

const codes = [
  ...['required', 'isShow', 'show', 'unEditable', 'isPopup', 'isSort', 'checked'],
  ...['type', 'periodType', 'valueType', 'periods', 'templateDefaultList'],
  // Of the fees that a form begins with.
  ...['undertaker', 'feeDirection', 'periodMonth', 'undertakerUnEditable', 'feeSubjectIdUnEditable', 'moneyUnEditable'],
  // Of contracts.
  ...['sendFlag', 'depositPeriodTypeDiy', 'isWholeAllocation', 'allocationType'],
  ...['handlingFeeBearType', 'airAllocationHandlingFeeBearType'],
]
const toCode = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(toCode)
  return typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : value
}
/** Some gateways send flags and codes as "1" and "0". What people have typed stays as it is. */
const withCodes = <Settings extends object>(settings: Settings): Settings =>
  JSON.parse(JSON.stringify(settings), (name, value: unknown) =>
    codes.includes(name) ? toCode(value) : value,
  ) as Settings

export const configGet = post<{ moduleMark: string; deptId: string; features?: FieldFeatures }, FieldConfiguration>(
  '/bizconfig/module_field_config/get',
  {
    always: { features: 'default' },
    read: ({ subjectList, ...sent }) =>
      withCodes(subjectList?.length ? { ...sent, fieldsObj: { ...sent.fieldsObj, subjectList } } : sent),
  },
)
/** `data` is missing where nothing was decided. */
export const getBizDecision = post<DecisionQuery, Decision | undefined>('/bizconfig/decision/get_biz_decision')
/** 1 when the back end makes the numbers of this mark itself. */
export const bizNumberConfigVerifyIsOn = post<{ deptId: string; mark: string }, number>(
  '/bizconfig/biz_number_config_verify_is_on',
)
export const isSmsConfigEnabledByMark = post<{ tempMark: string }, { isOpen: boolean }>(
  '/message/sms_config_switch/is_sms_config_enabled_by_mark',
)

// What the user has configured

export interface ListPreference {
  mark: string
  value: string
}

export const getUserPreferenceConfig = post<{ mark: string }, ListPreference | undefined>(
  '/bizconfig/get_user_preference_config',
)
export const saveUserPreferenceConfig = change<ListPreference>('/bizconfig/save_user_preference_config', {
  repeatable: true,
})
export const getBizListSortConfig = post<{ mark: string }, ListPreference | undefined>(
  '/bizconfig/get_biz_list_sort_config',
)
export const saveBizListSortConfig = change<ListPreference>('/bizconfig/save_biz_list_sort_config', {
  repeatable: true,
})

/** 1 while a one-time tip is still to be shown. */
export const checkBizTipsRead = post<{ str: string }, number>('/bizconfig/check_biz_tips_read')
export const bizTipsReadAdd = change<{ str: string }>('/bizconfig/biz_tips_read_add', { repeatable: true })
