import { computed, reactive, toRaw } from 'vue'
import { useChoices, type Choices } from '@/components/form/useChoices'
import { filledOf, isFilled, pick, update, withParts } from '@/core/copy'
import type { MemberAccount, Principal } from '../api/customers'
import { accountFields, agentFields } from '../rules/details'
import { completed, hasOtherNumber, isSamePerson, type Identity } from '../rules/identity'

/** Who stands in a form, as far as people have said so. It is all that a draft keeps. */
export interface Held<Person> {
  /** Who they are, and what was typed about each of `people`: `address@0` tells of the first. */
  typed: Partial<Person>
  /** Everybody who has stood there. */
  people?: Identity[]
  /** Who was chosen from the books or by a reservation. */
  record?: Partial<Person>
  /** Who was chosen before them. */
  formerRecords?: Partial<Person>[]
  /** What was read from certificates, by their numbers. */
  certificates?: Record<string, Partial<Person>>
}

export interface PersonOptions<Person> {
  /** Whom the form began with, until another record is taken over. Of several, the others come when they are typed in. */
  known?: () => Partial<Person> | readonly Partial<Person>[] | undefined
  /**
   * What follows from the rest of the form, and from what is known of whoever stands there: a number tells a birthday, which
   * goes with it. Undefined tells nothing.
   */
  told?: { [Field in keyof Person]?: (form: Person, known: Partial<Person>) => Person[Field] | undefined }
  /** Reads nothing but what tells people apart: whatever else it read would hang on its answer. */
  identityOf: (person: Partial<Person>) => Identity
  /** Fields that tell of somebody else in the form, as an agent's papers do. */
  ofOthers?: { [Field in keyof Person]?: (person: Partial<Person>) => Identity }
  /** A certificate's number that goes with whoever is on record. One that was typed stays in sight, but not once they are back. */
  number?: keyof Person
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

/** The `ofOthers` of whoever signs for them. */
export const ofAgent = <Papers extends string>(papers: Papers) =>
  Object.fromEntries([...agentFields, papers].map(field => [field, agentOf])) as Record<Papers, typeof agentOf>

/** A certificate tells the sex, though that stands in sight as who they are does. */
const sexFields: readonly PropertyKey[] = ['gender', 'principalGender']

/** Without its number, the kind of an account tells nothing of anybody. */
const accountKinds: readonly PropertyKey[] = [
  ...['paymentType', 'bankAccountType', 'payeePaymentType', 'payeeBankAccountType', 'paymentAccountType'],
]

const replaced = new WeakMap<object, (field?: string) => string | undefined>()
/** Whose details have left the form, since somebody else stands there. `field`: of those whom that detail is about. */
export const replacedIn = (form: object, field?: string): string | undefined => replaced.get(toRaw(form))?.(field)

const readers = new WeakMap<object, (number: string, told: object) => void>()
/** What a certificate tells holds over what was filled in before it, and goes with its number. */
export const takeCertificate = <Person extends object>(form: Person, number: string, told: Partial<Person>): void =>
  readers.get(toRaw(form))!(number, told)

/** Also what a list or a record holds: one of empty photos tells nothing. */
const tells = (value: unknown): boolean =>
  typeof value === 'object' && value ? Object.values(value).some(tells) : isFilled(value)
const isWhole = (value: unknown): boolean => tells(value) && !String(value).includes('*')

/** Photos slot by slot: an empty one hides nothing. */
const photosOf = (older: unknown, newer: unknown) => ({
  ...filledOf<object>(older ?? {}),
  ...filledOf<object>(newer ?? {}),
})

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
  const photos = Object.fromEntries(papers.map(field => [field, photosOf(older[field], newer[field])]))
  return { ...older, ...account, ...pick(newer, fields), ...photos }
}

/**
 * Somebody in a form. What a record knows of them and what was typed about them both hold for as long as the form still has
 * that very person, and again after a slip. So nobody's account or papers go out under another name.
 */
export function usePerson<Person extends object>(held: Held<Person>, options: PersonOptions<Person>) {
  type Field = keyof Person & string
  const { identityOf, blank, stays } = options
  const number = options.number as Field | undefined
  const { papers = [], parts = [], kinds = [], isFixed } = options
  const ofOthers = (options.ofOthers ?? {}) as Record<string, typeof identityOf>
  const state = reactive(held) as Held<Person>
  const nobody = computed(blank)
  /** The newest first. */
  const records = computed((): Partial<Person>[] => [
    ...(state.record ? [state.record as Partial<Person>] : []),
    ...((state.formerRecords ?? []) as Partial<Person>[]),
    ...([options.known?.() ?? []].flat() as Partial<Person>[]),
  ])
  const record = computed((): Partial<Person> => records.value[0] ?? {})
  const fields = Object.keys(blank()) as Field[]
  const isInSight = (field: string): field is Field => stays.includes(field as Field)
  const details = fields.filter(field => !isInSight(field))

  const subjectOf = (field?: string) => ofOthers[field ?? ''] ?? identityOf
  /** Whoever is on record under the name and the phone in sight: a number that goes with them doesn't tell whose it is. */
  function recorded(): Partial<Person> | undefined {
    const named = (one: Partial<Person>) => identityOf(withParts(one, { [number!]: undefined }) as Partial<Person>)
    return records.value.find(one => named(one).name && isSamePerson(named(one), named(form)))
  }
  /** For somebody else it may have been typed before their name. */
  function knownNumber() {
    const one = recorded()
    if (one) return one[number!]
    const isTypedBefore = (key: string) => key.startsWith(`${number}@`) && key !== `${number}@`
    return state.typed[Object.keys(state.typed).findLast(isTypedBefore) as Field]
  }
  /** Whomever one record takes for its own are one person, though each has been corrected otherwise. */
  const areOfOneRecord = (...both: Identity[]) =>
    records.value.map(identityOf).some(one => one.name && both.every(other => isSamePerson(one, other)))
  const placeOf = (one: Identity) =>
    (state.people ?? []).findIndex(other => isSamePerson(other, one) || areOfOneRecord(other, one))
  /** Whoever stands there is noted before they may be typed over. The first `detail` is typed about them as they are by then. */
  function note(detail?: Field) {
    const people = (state.people ??= [])
    const isTold = (place: number) =>
      Object.keys(state.typed).some(key => key.endsWith(`@${place}`) && !accountKinds.includes(key.split('@')[0]!))
    for (const subject of new Set([identityOf, ...Object.values(ofOthers)])) {
      const present = subject(form)
      const place = placeOf(present)
      const isFirst = detail && subjectOf(detail) === subject && !isTold(place)
      if (place >= 0) update(people[place]!, isFirst ? present : completed(people[place]!, present))
      // A name alone may have been typed over another one to find somebody.
      else if (!people.length || detail || present.phone || present.certificateNo) people.push(present)
    }
  }

  function knownOf(field: Field) {
    // Who they are is read before anything is known of them.
    if (field === number) return knownNumber()
    if (isInSight(field) && !sexFields.includes(field)) return record.value[field]
    const subject = subjectOf(field)
    const present = subject(form)
    const isTheirs = (one: Partial<Person>) => sexFields.includes(field) || isSamePerson(subject(one), present)
    const recorded = records.value.find(isTheirs)?.[field]
    const read = state.certificates?.[present.certificateNo ?? '']?.[field]
    return papers.includes(field) ? photosOf(recorded, read) : (read ?? recorded)
  }
  /** What is known of whoever stands in the form, field by field: some of them tell who that is. */
  const known = Object.defineProperties(
    {},
    Object.fromEntries(fields.map(field => [field, { enumerable: true, get: () => knownOf(field) }])),
  ) as Partial<Person>

  const { form, release }: Choices<object, Person> = useChoices<object, Person>(
    state.typed,
    Object.fromEntries(
      fields.map(field => [field, () => options.told?.[field]?.(form, known) ?? known[field] ?? nobody.value[field]]),
    ) as { [Field in keyof Person]-?: () => Person[Field] },
    {
      isFixed,
      typed: fields.filter(field => !kinds.includes(field)),
      parts: [...papers, ...parts] as Field[],
      per: {
        ...Object.fromEntries(
          details.filter(field => !papers.includes(field)).map(field => [field, () => placeOf(subjectOf(field)(form))]),
        ),
        ...(number && { [number]: () => identityOf(recorded() ?? {}).name ?? '' }),
      } as Partial<Record<Field, () => unknown>>,
      onWrite(field, write) {
        note(isInSight(field) || accountKinds.includes(field) ? undefined : (field as Field))
        write()
        // All reads as it came.
        if (!Object.keys(state.typed).length) delete state.people
      },
    },
  )

  const isDetail = (field: Field, value: unknown) =>
    tells(value) && !accountKinds.includes(field) && JSON.stringify(value) !== JSON.stringify(nobody.value[field])
  replaced.set(toRaw(form), about => {
    const subject = subjectOf(about)
    const theirs = details.filter(field => subjectOf(field) === subject)
    const typed = state.typed as Record<string, unknown>
    // Whoever is back after a slip isn't told of it.
    const place = placeOf(subject(form))
    const former = (state.people ?? []).slice(0, place < 0 ? undefined : place)
    const left = former.findLast((_, index) => theirs.some(field => isDetail(field, typed[`${field}@${index}`])))
    if (left) return left.name || left.phone
    const chosen = subject(record.value)
    const isGone = !isSamePerson(chosen, subject(form)) && theirs.some(field => isDetail(field, record.value[field]))
    return isGone ? chosen.name : undefined
  })

  readers.set(toRaw(form), (number, told: Partial<Person>) => {
    state.certificates = { ...state.certificates, [number]: { ...state.certificates?.[number], ...told } }
    const photos = papers.filter(field => field in told).map(field => [field, { ...form[field], ...told[field] }])
    update(form, told, Object.fromEntries(photos) as Partial<Person>)
  })

  function takeRecord(chosen: Partial<Person>) {
    if (state.record) state.formerRecords = [state.record, ...(state.formerRecords ?? [])]
    state.record = chosen
  }

  return {
    /** What a draft keeps. It puts back another `typed`, so the person has to be made after it, or in a computed. */
    held: state,
    form,
    known,
    /** Somebody was chosen, with all that the form asks: nothing that was typed about them holds over it. */
    choose(chosen: Partial<Person>) {
      note()
      takeRecord(chosen)
      // Details are found by who stands there.
      release(...fields.filter(isInSight), ...details)
    },
    /**
     * Somebody was chosen. Of who was typed before, only what may be theirs stays in sight.
     * `came`: the record with its numbers as they came, for masked ones still tell whether a typed one is theirs.
     */
    take(chosen: Partial<Person>, came: Partial<Person> = chosen) {
      note()
      function isTheirs(subject: typeof identityOf) {
        const before = state.people![placeOf(subject(form))]
        return before && isSamePerson(subject(came), before) && !hasOtherNumber(subject(came), before)
      }
      const typed = Object.keys(state.typed).filter(isInSight)
      for (const field of typed.filter(field => isWhole(chosen[field]) || !isTheirs(subjectOf(field))))
        delete state.typed[field]
      const isOf = (one: Partial<Person>) => isSamePerson(identityOf(came), identityOf(one))
      const all = [...records.value.filter(isOf).reverse(), chosen]
      takeRecord(all.reduce((older, newer) => joined(older, newer, papers)))
    },
  }
}
