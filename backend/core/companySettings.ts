import type { CustomFieldConfig, Decision, FieldFeatures } from '@/core/api/configuration'
import type { DecisionRule } from '@/core/decision'
import { mergeFields } from '@/core/fieldConfig'
import type { Store } from '../store'

export interface Settings {
  /** By module mark; for other features than "default", by mark and feature: "workorder.repair/subject". */
  fields?: Record<string, object>
  customFields?: Record<string, CustomFieldConfig[]>
  /** By mark. */
  decisions?: Record<string, Decision>
  /** True for the marks whose numbers the back end makes itself. */
  autoNumbers?: Record<string, boolean>
}

/** What the sample companies have set for an area, and where departments depart from it. */
export interface Configuration extends Settings {
  departments?: Record<string, Settings>
}

/** A decision that is switched on; settings travel as JSON text. */
export const on = (value: unknown = ''): Decision => ({
  onOff: 1,
  value: typeof value === 'object' ? JSON.stringify(value) : String(value),
})
export const off: Decision = { onOff: 0, value: '' }

/** Lays further settings over what the areas have brought, as an administrator would in the console. */
export function configure(store: Store, configuration: Configuration): void {
  store.configurations.push(configuration)
}

/** The company's settings first, the department's last. */
const layers = ({ configurations }: Store, deptId = ''): Settings[] => [
  ...configurations,
  ...configurations.flatMap(({ departments }) => departments?.[deptId] ?? []),
]

export function fieldsOf(store: Store, moduleMark: string, deptId?: string, features: FieldFeatures = 'default') {
  const key = features === 'default' ? moduleMark : `${moduleMark}/${features}`
  return layers(store, deptId).reduce<Record<string, unknown>>(
    (merged, { fields }) => mergeFields(merged, fields?.[key]),
    {},
  )
}

function newest<Value>(store: Store, deptId: string | undefined, of: (settings: Settings) => Value | undefined) {
  return layers(store, deptId)
    .map(of)
    .findLast(value => value !== undefined)
}

export const customFieldsOf = (store: Store, moduleMark: string, deptId?: string) =>
  newest(store, deptId, ({ customFields }) => customFields?.[moduleMark]) ?? []
export const decisionOf = (store: Store, mark: string, deptId?: string) =>
  newest(store, deptId, ({ decisions }) => decisions?.[mark])
export const makesNumbers = (store: Store, mark: string, deptId?: string) =>
  newest(store, deptId, ({ autoNumbers }) => autoNumbers?.[mark]) ?? false

/** A decision as the app reads it, for handlers that must hold to it. */
export const decided = <Value>(store: Store, rule: DecisionRule<Value>, deptId?: string): Value =>
  rule.read(decisionOf(store, rule.mark, deptId))
