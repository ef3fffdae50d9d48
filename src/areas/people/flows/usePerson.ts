import { computed, reactive, toRaw, type ComputedRef } from 'vue'
import { useChoices, type Choices } from '@/components/form/useChoices'
import { pick } from '@/core/copy'
import type { MemberAccount } from '../api/customers'
import { accountFields } from '../rules/details'
import { hasOtherNumber, isSamePerson, type Identity } from '../rules/identity'

/** Who stands in a form, as far as people have said so. It is all that a draft keeps. */
export interface Held<Person> {
  typed: Partial<Person>
  /** Who was chosen from the books or by a reservation. */
  record?: Partial<Person>
}

export interface PersonOptions<Person> {
  /** Whom the form began with, until another record is taken over. */
  known?: () => Partial<Person> | undefined
  /** What the present numbers tell, as the certificate's does a birthday: it goes with them, and undefined tells nothing. */
  told?: { [Field in keyof Person]?: (form: Person) => Person[Field] | undefined }
  /** Reads nothing but what tells people apart: whatever else it read would hang on its answer. */
  identityOf: (person: Partial<Person>) => Identity
  /** Nobody yet. It names every field, since none that is left out is ever proposed. */
  blank: () => { [Field in keyof Required<Person>]: Person[Field] }
  /** What stands in sight and gives way only to what is typed over it, and what belongs to the form itself. */
  stays: readonly (keyof Person)[]
  /** Photos by their slots. Those that staff have taken stay, whoever is chosen. */
  papers?: readonly (keyof Person)[]
  /** Other fields whose parts are chosen one by one. */
  parts?: readonly (keyof Person)[]
}

const replaced = new WeakMap<object, ComputedRef<string | undefined>>()
/** Whose details have left the form, since somebody else was typed over them. */
export const replacedIn = (form: object): string | undefined => replaced.get(toRaw(form))?.value

const isFilled = (value: unknown): boolean =>
  typeof value === 'object' && value ? Object.values(value).some(isFilled) : (value ?? '') !== ''
const filledOf = <Fields extends object>(fields: Fields): Partial<Fields> =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => isFilled(value))) as Partial<Fields>

/** Two records of one person: the newer one holds where it tells anything. An account is one piece, and so is a photo. */
function joined<Person extends object>(
  older: Partial<Person>,
  newer: Partial<Person>,
  papers: readonly (keyof Person)[],
): Partial<Person> {
  const account = isFilled((newer as MemberAccount).paymentNo) && pick(newer as MemberAccount, accountFields)
  const photos = papers.map(field => [
    field,
    { ...filledOf<object>(older[field] ?? {}), ...filledOf<object>(newer[field] ?? {}) },
  ])
  return { ...older, ...account, ...filledOf(newer), ...Object.fromEntries(photos) }
}

/**
 * Somebody in a form: a record proposes what it knows of them for as long as the form still holds that very person, and
 * people's own words are kept apart from that. So nobody's account or papers go out under another name, and a slip loses
 * nothing.
 */
export function usePerson<Person extends object>(held: Held<Person>, options: PersonOptions<Person>) {
  const { known = () => undefined, identityOf, blank, stays, papers = [], parts = [] } = options
  const state = reactive(held) as Held<Person>
  const nobody = computed(blank)
  const record = computed((): Partial<Person> => state.record ?? known() ?? {})
  const isTheirs = computed(() => isSamePerson(identityOf(record.value), identityOf(form)))

  const fields = Object.keys(blank()) as (keyof Person & string)[]
  const details = fields.filter(field => !stays.includes(field))
  function propose(field: keyof Person) {
    const isKnown = stays.includes(field) || isTheirs.value
    return options.told?.[field]?.(form) ?? (isKnown ? record.value[field] : undefined) ?? nobody.value[field]
  }
  const { form }: Choices<object, Person> = useChoices<object, Person>(
    state.typed,
    Object.fromEntries(fields.map(field => [field, () => propose(field)])) as {
      [Field in keyof Person]-?: () => Person[Field]
    },
    { typed: fields, parts: [...papers, ...parts] as (keyof Person & string)[] },
  )
  replaced.set(
    toRaw(form),
    computed(() => {
      const isKnown = (field: keyof Person) =>
        isFilled(record.value[field]) && JSON.stringify(record.value[field]) !== JSON.stringify(nobody.value[field])
      return !isTheirs.value && details.some(isKnown) ? identityOf(record.value).name : undefined
    }),
  )

  return {
    form,
    /**
     * Somebody was chosen. What was typed before stays if it may be theirs, and so does what was known of that very person.
     * `came`: the record with its numbers as they came, for masked ones still tell whether a typed one is theirs.
     */
    take(chosen: Partial<Person>, came: Partial<Person> = chosen) {
      const former = record.value
      const isSame = !identityOf(former).name || isSamePerson(identityOf(came), identityOf(former))
      const staysTyped = isSame && !hasOtherNumber(identityOf(came), identityOf(state.typed))
      for (const field of Object.keys(state.typed) as (keyof Person)[]) {
        const isTold = stays.includes(field) && isFilled(chosen[field]) && !String(chosen[field]).includes('*')
        if (isTold || !(staysTyped || papers.includes(field))) delete state.typed[field]
      }
      state.record = isSame ? joined(former, chosen, papers) : chosen
    },
  }
}
