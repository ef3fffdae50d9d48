import {
  computed,
  inject,
  nextTick,
  onScopeDispose,
  provide,
  shallowRef,
  toValue,
  useId,
  type InjectionKey,
  type MaybeRefOrGetter,
} from 'vue'
import { toast } from '@/core/feedback'
import { useScrollToView } from '../common/scroll'

/** One line of a form's list of rules; they are asked in order. */
export interface FormRule<Values extends object> {
  /** The field that shows the failure: a name, or the way into a list ("persons.0.phone"). */
  field: (keyof Values & string) | `${keyof Values & string}.${string}`
  message: string
  /** What must hold. Without it the field must be filled in, and shows a star. */
  test?: (values: Values) => boolean
  /** The rule counts only while this holds. */
  when?: (values: Values) => boolean
}

interface FormContext {
  id: string
  isRequired(field: string): boolean
  hasFailed(field: string): boolean
  /** What keeps the form from being saved now, as a text for the user. */
  holds: Set<() => string | undefined>
}

const formKey: InjectionKey<FormContext> = Symbol('form')

function valueAt(values: object, path: string): unknown {
  return path.split('.').reduce<unknown>((value, key) => (value as Record<string, unknown> | undefined)?.[key], values)
}

/** Blanks alone are nothing: they don't reach the back end. 0 and false are values. */
function isEmpty(value: unknown): boolean {
  if (typeof value === 'string') return value.trim() === ''
  return value === undefined || value === null || (Array.isArray(value) && value.length === 0)
}

/**
 * Checks a form. `check()` tells the user what is wrong first and brings it into view;
 * all fields that fail stay marked until they are mended. `check('phone')` asks only
 * the rules of that field.
 */
export function useForm<Values extends object>(values: Values, rules: MaybeRefOrGetter<FormRule<NoInfer<Values>>[]>) {
  const id = useId()
  const scrollToView = useScrollToView()
  const checked = shallowRef<string[] | 'all'>([])
  const holds = new Set<() => string | undefined>()

  const active = computed(() => toValue(rules).filter(rule => rule.when?.(values) ?? true))
  const required = computed(() => new Set<string>(active.value.filter(rule => !rule.test).map(rule => rule.field)))
  const failures = computed(() =>
    active.value.filter(({ field, test }) => {
      if (checked.value !== 'all' && !checked.value.includes(field)) return false
      return test ? !test(values) : isEmpty(valueAt(values, field))
    }),
  )

  provide(formKey, {
    id,
    holds,
    isRequired: field => required.value.has(field),
    hasFailed: field => failures.value.some(rule => rule.field === field),
  })

  function check(...fields: FormRule<Values>['field'][]): boolean {
    const held = fields.length ? undefined : [...holds].map(hold => hold()).find(Boolean)
    if (held) {
      toast(held)
      return false
    }
    checked.value = fields.length ? fields : 'all'
    const failure = failures.value[0]
    if (!failure) {
      checked.value = []
      return true
    }
    toast(failure.message)
    void nextTick(() => scrollToView(`[data-field="${id} ${failure.field}"]`))
    return false
  }

  return { check }
}

/** What a row of a form knows of the rules about it. */
export function useFormField(name: () => string | undefined) {
  const form = inject(formKey, undefined)
  return {
    anchor: computed(() => form && name() && `${form.id} ${name()}`),
    required: computed(() => form?.isRequired(name() ?? '') ?? false),
    failed: computed(() => form?.hasFailed(name() ?? '') ?? false),
  }
}

/** Keeps the form around from being saved while `reason` gives a text: files under way, for one. */
export function holdForm(reason: () => string | undefined): void {
  const holds = inject(formKey, undefined)?.holds
  holds?.add(reason)
  onScopeDispose(() => holds?.delete(reason))
}
