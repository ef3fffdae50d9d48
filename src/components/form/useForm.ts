import {
  computed,
  inject,
  nextTick,
  onActivated,
  onDeactivated,
  onScopeDispose,
  provide,
  shallowRef,
  toRaw,
  toValue,
  useId,
  type InjectionKey,
  type MaybeRefOrGetter,
} from 'vue'
import { toast } from '@/core/feedback'
import { copyOf, isFilled, withParts } from '@/core/copy'
import { useScrollToView } from '../common/scroll'
import { putBack, refilled, written, writtenIn } from './putBack'
import { typedIn } from './typed'
import { isRestored, noteRefilled, withoutDraft } from './useDraft'
import { useLeaveQuestion } from './useLeaveQuestion'

/** One line of a form's list of rules; they are asked in order. */
export interface FormRule<Values extends object> {
  /** The field that shows the failure: a name, or the way into a list ("persons.0.phone"). */
  field: (keyof Values & string) | `${keyof Values & string}.${string}`
  message: string
  /** What must hold. Without it the field must be filled in. A field that a rule doesn't let stay empty shows a star. */
  test?: (values: Values) => boolean
  /** The rule counts only while this holds. */
  when?: (values: Values) => boolean
}

/** In a list of rules: here the section of this name is asked. Sections without a place are asked last. */
export interface SectionPlace {
  section: string
}

export type FormRules<Values extends object> = readonly (FormRule<Values> | SectionPlace)[]

interface Failure {
  message: string
  /** Brings the field into view. */
  reveal(): void
}
/** Why a form can't be saved yet: a text for the user, or a question that answers whether it may be saved now. */
type Reason = string | (() => Promise<boolean>)
type Hold = () => { reason: Reason; reveal(): void } | undefined

/** A form as the form around it sees it. */
interface Section {
  name: string | undefined
  held: Hold
  /** Marks what fails, in it and in its own sections, and answers the failures in order. */
  ask(): Failure[]
  /** Notes how it stands, if it hasn't yet: before the user does something to it for the first time. */
  note(anew?: boolean): void
  isTyped(): boolean
  /** Fills it with its record as that stands now; what the user has typed stays. `keeper`: the record that the form around keeps. */
  keepTyped(fill: () => void, keeper?: object): void
}

interface FormContext {
  id: string
  isRequired(field: string): boolean
  hasFailed(field: string): boolean
  /** What keeps the form from being saved now, as a text for the user. */
  holds: Set<Hold>
  sections: Set<Section>
  keepTyped: Section['keepTyped']
}

export interface FormOptions {
  /** The name by which the form around gives this one its place. */
  section?: string
  /** It has a save of its own and is no part of the form around it, as in a pop-up. */
  alone?: boolean
  /** All the forms of which the screen shows this one, each behind a tab: what was typed into another would be lost too. */
  among?: object
  /** It is left without a question: nothing in it is worth one. */
  leavesSilently?: boolean
  /** Called when a check finds one of its fields wrong: to unfold it. */
  onFail?: () => void
  /** Brings it into view, where its fields aren't on the screen. */
  reveal?: () => void
}

/** Under a pop-up it is undefined, where there is neither form nor pop-up it is not provided. */
const formKey: InjectionKey<FormContext | undefined> = Symbol('form')

function valueAt(values: object, path: string): unknown {
  return path.split('.').reduce<unknown>((value, key) => (value as Record<string, unknown> | undefined)?.[key], values)
}

/** Blanks alone are nothing: they don't reach the back end. 0 and false are values. */
export function isEmpty(value: unknown): boolean {
  return !isFilled(typeof value === 'string' ? value.trim() : value)
}

/** What the latest `check()` has asked in place of letting the form be saved. */
const asked: { answer?: Promise<boolean> } = {}
/** Runs a save, and again once its form has the answer that it asked for. */
export async function runAsked<Result>(save: () => Result): Promise<Awaited<Result>> {
  delete asked.answer
  const result = await save()
  return (await asked.answer) ? runAsked(save) : result
}

const breaks = <Values extends object>(values: Values, { field, test }: FormRule<Values>) =>
  test ? !test(values) : isEmpty(valueAt(values, field))

/**
 * Whether a rule turns its field away when that is empty, whatever it holds now. A test that doesn't look at the
 * values it is given can't tell.
 */
function demands<Values extends object>(values: Values, { field, test }: FormRule<Values>): boolean {
  if (!test) return true
  const value = valueAt(values, field)
  if (!test.length || field.includes('.') || typeof value === 'boolean') return false
  const empty = typeof value === 'string' ? '' : Array.isArray(value) ? [] : undefined
  return !test(withParts(values, { [field]: empty }) as Values)
}

/** What the first broken rule says, for fields that stand on another screen; empty when all hold. */
export const problemOf = <Values extends object>(values: Values, rules: readonly FormRule<NoInfer<Values>>[]): string =>
  rules.find(rule => (rule.when?.(values) ?? true) && breaks(values, rule))?.message ?? ''

/**
 * Checks a form. `check()` tells the user what is wrong first and brings it into view;
 * all fields that fail stay marked until they are mended. `check('phone')` asks only
 * the rules of that field. A form inside another is a section of it: the outer
 * `check()` asks its rules too, for as long as it is on the screen.
 *
 * A screen asks before it is left with something typed into its form. `markUntouched()` says that nothing of what
 * stands there would be lost: after a save that leaves the screen open.
 */
export function useForm<Values extends object>(
  source: MaybeRefOrGetter<Values>,
  rules: MaybeRefOrGetter<FormRules<NoInfer<Values>>>,
  options: FormOptions = {},
) {
  type Rule = FormRule<Values>
  const id = useId()
  const scrollToView = useScrollToView()
  const checked = shallowRef<string[] | 'all'>([])
  const holds = new Set<Hold>()
  const sections = new Set<Section>()

  const counts = (line: Rule | SectionPlace): line is Rule => 'field' in line && (line.when?.(toValue(source)) ?? true)
  const fails = (rule: Rule) => breaks(toValue(source), rule)
  const isChecked = ({ field }: Rule) => checked.value === 'all' || checked.value.includes(field)

  const active = computed(() => toValue(rules).filter(counts))
  const required = computed(
    () => new Set<string>(active.value.filter(rule => demands(toValue(source), rule)).map(rule => rule.field)),
  )
  const failed = computed(() => active.value.filter(rule => isChecked(rule) && fails(rule)))

  const failureOf = ({ field, message }: Rule): Failure => ({
    message,
    reveal: options.reveal ?? (() => scrollToView(`[data-field="${id} ${field}"]`)),
  })

  function held(): ReturnType<Hold> {
    return [...holds, ...[...sections].map(section => section.held)].map(hold => hold()).find(Boolean)
  }

  function ask(): Failure[] {
    checked.value = 'all'
    const lines = toValue(rules)
    const placed = (name: string | undefined) => lines.some(line => 'section' in line && line.section === name)
    const ofSections = (wanted: (name: string | undefined) => boolean) =>
      [...sections].filter(({ name }) => wanted(name)).flatMap(section => section.ask())
    const failures = lines.flatMap(line => {
      if ('section' in line) return ofSections(name => name === line.section)
      return counts(line) && fails(line) ? [failureOf(line)] : []
    })
    if (failed.value.length) options.onFail?.()
    else checked.value = []
    return [...failures, ...ofSections(name => !placed(name))]
  }

  function askFields(fields: string[]): Failure[] {
    checked.value = fields
    const failures = failed.value.map(failureOf)
    if (!failures.length) checked.value = []
    return failures
  }

  function check(...fields: Rule['field'][]): boolean {
    const hold = fields.length ? undefined : held()
    if (hold) {
      if (typeof hold.reason === 'string') toast(hold.reason)
      else asked.answer = hold.reason()
      hold.reveal()
      return false
    }
    const [failure] = fields.length ? askFields(fields) : ask()
    if (!failure) return true
    toast(failure.message)
    void nextTick(failure.reveal)
    return false
  }

  /** Values that are worked out are nobody's work. */
  const own = () => typedIn(options.among ?? toValue(source))
  let untouched: string | undefined

  function note(anew = false): void {
    if (anew || untouched === undefined) untouched = (anew ? undefined : withoutDraft(own())) ?? JSON.stringify(own())
    for (const section of sections) section.note(anew)
  }

  const isTyped = (): boolean =>
    (untouched === undefined ? isRestored(own()) : written(own()) !== writtenIn(untouched)) ||
    [...sections].some(section => section.isTyped())

  function keepTyped(fill: () => void, keeper?: object): void {
    const before = untouched ?? withoutDraft(own())
    const typed = copyOf(own())
    for (const section of sections) fill = section.keepTyped.bind(undefined, fill, toRaw(own()))
    fill()
    if (before === undefined) return
    const [now, old] = [own(), JSON.parse(before) as object]
    untouched = JSON.stringify(refilled(now, old, typed))
    noteRefilled(now, untouched)
    // Put back twice, what was added would push out what a colleague has added.
    if (toRaw(now) !== keeper) putBack(now, old, typed)
  }

  const around = inject(formKey, null)
  const outer = options.alone ? undefined : around
  const self: Section = { name: options.section, held, ask, note, isTyped, keepTyped }
  outer?.sections.add(self)
  onScopeDispose(() => outer?.sections.delete(self))
  if (outer === null && !options.leavesSilently) useLeaveQuestion(isTyped, note)

  provide(formKey, {
    id,
    holds,
    sections,
    keepTyped,
    isRequired: field => required.value.has(field),
    hasFailed: field => failed.value.some(rule => rule.field === field),
  })

  return {
    check,
    hasFailed: computed(() => failed.value.length > 0),
    isTyped,
    keepTyped,
    markUntouched: () => note(true),
  }
}

/** See `Section.keepTyped`; of the form that the component stands in. */
export const useKeepTyped = () => inject(formKey, undefined)?.keepTyped

/** Forms below this component are no sections of the form above it: a pop-up has its own save. */
export function endForm(): void {
  provide(formKey, undefined)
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

/**
 * Keeps the form around from being saved while there is a `reason`, and then shows `place`: files under way, for one. Once a
 * question answers true, the save goes on by itself.
 */
export function holdForm(reason: () => Reason | undefined, place?: () => Element | null): void {
  const holds = inject(formKey, undefined)?.holds
  const reveal = () => place?.()?.scrollIntoView({ block: 'center', behavior: 'smooth' })
  const hold: Hold = () => {
    const present = reason()
    return present ? { reason: present, reveal } : undefined
  }
  holds?.add(hold)
  // A part that is kept behind a tab isn't saved.
  onActivated(() => holds?.add(hold))
  onDeactivated(() => holds?.delete(hold))
  onScopeDispose(() => holds?.delete(hold))
}
