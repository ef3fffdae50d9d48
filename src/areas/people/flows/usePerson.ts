import { computed, reactive, toRaw, type ComputedRef } from 'vue'
import { useChoices, type Choices } from '@/components/form/useChoices'
import { filledOf, isFilled, pick, update } from '@/core/copy'
import type { MemberAccount, Principal } from '../api/customers'
import { accountFields, agentFields } from '../rules/details'
import { isSamePerson, type Identity } from '../rules/identity'

/** Who stands in a form, as far as people have said so. It is all that a draft keeps. */
export interface Held<Person> {
  typed: Partial<Person>
  /** Who was chosen from the books or by a reservation. */
  record?: Partial<Person>
  /** What was read from certificates, by their numbers. */
  certificates?: Record<string, Partial<Person>>
}

export interface PersonOptions<Person> {
  /** Whom the form began with, until another record is taken over. */
  known?: () => Partial<Person> | undefined
  /**
   * What follows from the rest of the form, and from what is known of whoever stands there: a number tells a birthday, which
   * goes with it. Undefined tells nothing.
   */
  told?: { [Field in keyof Person]?: (form: Person, known: Partial<Person>) => Person[Field] | undefined }
  /** Reads nothing but what tells people apart: whatever else it read would hang on its answer. */
  identityOf: (person: Partial<Person>) => Identity
  /** The papers of whoever signs for them. */
  agentPapers?: keyof Person
  /** Nobody yet. It names every field, since none that is left out is ever proposed. */
  blank: () => { [Field in keyof Required<Person>]: Person[Field] }
  /** What stands in sight and gives way only to what is typed over it, and what belongs to the form itself. */
  stays: readonly (keyof Person)[]
  /** Photos by their slots. Those that staff have taken stay, whoever is chosen. */
  papers?: readonly (keyof Person)[]
  /** Other fields whose parts are chosen one by one. */
  parts?: readonly (keyof Person)[]
  /** Kinds of numbers: with a number that is typed, its kind is chosen as it stands. */
  kinds?: readonly (keyof Person)[]
  isFixed?: (field: keyof Person) => boolean
}

/** The `told` of several fields that one source tells. */
export const tell = <Person extends object>(
  fields: readonly (keyof Person)[],
  source: (form: Person, known: Partial<Person>) => Partial<Person>,
) =>
  Object.fromEntries(
    fields.map(field => [field, (form: Person, known: Partial<Person>) => source(form, known)[field]]),
  ) as PersonOptions<Person>['told']

const agentOf = ({ managerName: name, managerPhone: phone, principalIdNo: certificateNo }: Principal): Identity => ({
  ...{ name, phone, certificateNo },
})

/** A certificate tells the sex, though that stands in sight as who they are does. */
const sexFields: readonly PropertyKey[] = ['gender', 'principalGender']

const replaced = new WeakMap<object, ComputedRef<string | undefined>>()
/** Whose details have left the form, since somebody else was typed over them. */
export const replacedIn = (form: object): string | undefined => replaced.get(toRaw(form))?.value

const readers = new WeakMap<object, (number: string, told: object) => void>()
/** What a certificate tells holds over what was filled in before it, and goes with its number. */
export const takeCertificate = <Person extends object>(form: Person, number: string, told: Partial<Person>): void =>
  readers.get(toRaw(form))!(number, told)

/** Also what a list or a record holds: one of empty photos tells nothing. */
const tells = (value: unknown): boolean =>
  typeof value === 'object' && value ? Object.values(value).some(tells) : isFilled(value)
const isWhole = (value: unknown): boolean => tells(value) && !String(value).includes('*')

/** Slot by slot: an empty one hides nothing. */
const photosOf = <Person extends object>(
  older: Partial<Person>,
  newer: Partial<Person>,
  papers: readonly (keyof Person)[],
) =>
  Object.fromEntries(
    papers.map(field => [field, { ...filledOf<object>(older[field] ?? {}), ...filledOf<object>(newer[field] ?? {}) }]),
  ) as Partial<Person>

/** Two records of one person: the newer one holds where it tells more. An account is one piece, and so is a photo. */
function joined<Person extends object>(
  older: Partial<Person>,
  newer: Partial<Person>,
  papers: readonly (keyof Person)[],
): Partial<Person> {
  const account = tells((newer as MemberAccount).paymentNo) && pick(newer as MemberAccount, accountFields)
  const fields = (Object.keys(newer) as (keyof Person)[]).filter(
    field => isWhole(newer[field]) || (tells(newer[field]) && !tells(older[field])),
  )
  return { ...older, ...account, ...pick(newer, fields), ...photosOf(older, newer, papers) }
}

/**
 * Somebody in a form: a record proposes what it knows of them for as long as the form still holds that very person, and
 * people's own words are kept apart from that. So nobody's account or papers go out under another name, and a slip loses
 * nothing.
 */
export function usePerson<Person extends object>(held: Held<Person>, options: PersonOptions<Person>) {
  const { known: begunWith = () => undefined, identityOf, agentPapers, blank, stays } = options
  const { papers = [], parts = [], kinds = [], isFixed } = options
  const state = reactive(held) as Held<Person>
  const nobody = computed(blank)
  const record = computed((): Partial<Person> => state.record ?? begunWith() ?? {})
  const isTheirs = computed(() => isSamePerson(identityOf(record.value), identityOf(form)))
  const isAgents = computed(() => isSamePerson(agentOf(record.value), agentOf(form)))
  /** What the record tells of whoever stands in the form, and what their certificate does. */
  const known = computed(() => {
    const isKnown = (field: keyof Person) =>
      stays.includes(field) || (field === agentPapers ? isAgents.value : isTheirs.value)
    const ofRecord = pick(
      record.value,
      (Object.keys(record.value) as (keyof Person)[]).filter(isKnown),
    ) as Partial<Person>
    const readFrom = ({ certificateNo = '' }: Identity) => state.certificates?.[certificateNo]
    const read = { ...readFrom(identityOf(form)), ...readFrom(agentOf(form)) } as Partial<Person>
    return { ...ofRecord, ...read, ...photosOf(ofRecord, read, papers) }
  })

  const fields = Object.keys(blank()) as (keyof Person & string)[]
  const details = fields.filter(field => !stays.includes(field))
  const propose = (field: keyof Person) => {
    const tell = options.told?.[field]
    // Who they are is read before anything is known of them.
    const told = tell?.(form, known.value)
    const isInSight = stays.includes(field) && !sexFields.includes(field)
    return told ?? (isInSight ? record.value[field] : known.value[field]) ?? nobody.value[field]
  }
  const { form }: Choices<object, Person> = useChoices<object, Person>(
    state.typed,
    Object.fromEntries(fields.map(field => [field, () => propose(field)])) as {
      [Field in keyof Person]-?: () => Person[Field]
    },
    {
      isFixed,
      typed: fields.filter(field => !kinds.includes(field)),
      parts: [...papers, ...parts] as (keyof Person & string)[],
    },
  )
  replaced.set(
    toRaw(form),
    computed(() => {
      const isDetail = (field: keyof Person) =>
        tells(record.value[field]) && JSON.stringify(record.value[field]) !== JSON.stringify(nobody.value[field])
      return !isTheirs.value && details.some(isDetail) ? identityOf(record.value).name : undefined
    }),
  )

  readers.set(toRaw(form), (number, told: Partial<Person>) => {
    state.certificates = { ...state.certificates, [number]: { ...state.certificates?.[number], ...told } }
    const photos = papers.filter(field => field in told).map(field => [field, { ...form[field], ...told[field] }])
    update(form, told, Object.fromEntries(photos) as Partial<Person>)
  })

  return {
    form,
    known,
    /**
     * Somebody was chosen. What was typed before stays if it may be theirs, and so does what is known of that very person.
     * `came`: the record with its numbers as they came, for masked ones still tell whether a typed one is theirs.
     */
    take(chosen: Partial<Person>, came: Partial<Person> = chosen) {
      const isOf = (one: Partial<Person>) => isSamePerson(identityOf(came), identityOf(one))
      const [staysTheirs, staysAgents] = [isOf(form), isSamePerson(agentOf(came), agentOf(form))]
      for (const field of Object.keys(state.typed) as (keyof Person)[]) {
        const isTold = stays.includes(field) && isWhole(chosen[field])
        const isTheirs = (agentFields as readonly PropertyKey[]).includes(field) ? staysAgents : staysTheirs
        if (isTold || !(isTheirs || papers.includes(field))) delete state.typed[field]
      }
      const records = [begunWith(), state.record].flatMap(one => (one && isOf(one) ? [one] : []))
      state.record = [...records, chosen].reduce((older, newer) => joined(older, newer, papers))
    },
  }
}
