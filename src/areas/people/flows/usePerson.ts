import { computed, reactive, toRaw } from 'vue'
import { useChoices } from '@/components/form/useChoices'
import { filledOf } from '@/core/copy'
import { photoSlots } from '../rules/photos'
import {
  fieldOf,
  isSame,
  isSameName,
  numberOf,
  partOf,
  questionAbout,
  tells,
  toldBy,
  typedFor,
  wholeName,
  wordFor,
  type Kept,
  type Question,
} from '../rules/whose'

/** Who stands in a form, as far as people have said so. It is all that a draft keeps. */
export interface Held<Person> {
  /** Each detail under the name that it was typed for, as in `paymentNo@吴海燕`. */
  typed: Partial<Person>
  /** Who was chosen from the books or by a reservation. */
  record?: Partial<Person>
  /** What stood there when the name was last changed, and whose it was. */
  stood?: Record<string, Kept>
}

export interface PersonOptions<Person> {
  /** The field with their name. */
  name: keyof Person
  /** Of what tells of somebody else in the form, as an agent's papers do: the field with their name. */
  ofOthers?: { [Field in keyof Person]?: keyof Person }
  /** Whom the form began with, until somebody is chosen. Of several, the others are known by their names. */
  known?: () => Partial<Person> | readonly Partial<Person>[] | undefined
  /** What follows from the rest of the form and from what is known of them. Undefined tells nothing. */
  told?: { [Field in keyof Person]?: (form: Person, known: Partial<Person>) => Person[Field] | undefined }
  /** Nobody yet. It names every field, since none that is left out is ever proposed. */
  blank: () => { [Field in keyof Required<Person>]: Person[Field] }
  /** What belongs to the form itself, whoever stands there. */
  stays?: readonly (keyof Person)[]
  /** Photos by their slots. */
  photos?: readonly (keyof Person)[]
  /** Kinds of numbers: with a number that is typed, its kind is chosen as it stands. */
  kinds?: readonly (keyof Person)[]
  isFixed?: (field: keyof Person) => boolean
}

const people = new WeakMap<object, unknown>()
/** For the sections of a form, which know nothing but that. */
export const personIn = <Person extends object>(form: Person) =>
  people.get(toRaw(form)) as ReturnType<typeof usePerson<Person>> | undefined

type Fields = Record<string, unknown>

/**
 * Somebody in a form. Each detail is kept under the name that it was told about, and the form shows what is kept under the
 * name that stands there. Where nothing is, it shows what stood there last, and `AskWhose` asks before that goes out.
 */
export function usePerson<Person extends object>(held: Held<Person>, options: PersonOptions<Person>) {
  const { name, ofOthers = {}, told = {}, blank, ...rest } = options as unknown as PersonOptions<Fields>
  const { stays = [], photos = [], kinds = [], isFixed } = rest
  const state = reactive(held) as Held<Fields>
  const { typed } = state
  const records = computed(() => [state.record ?? [], options.known?.() ?? [], {}].flat() as Fields[])
  const fields = Object.keys(blank())
  const names = [name, ...Object.values(ofOthers)] as string[]
  const personal = fields.filter(field => !stays.includes(field) && !names.includes(field))
  const slotsOf = (field: string) => photoSlots.map(slot => `${field}.${slot}`)

  const nameFor = (detail: string) => ofOthers[fieldOf(detail)] ?? name
  const whoIs = (detail: string) => wholeName(form[nameFor(detail)])
  const isTyped = (detail: string) => typedFor(typed, detail).some(({ who }) => who === whoIs(detail))

  /** Of an owner who is paid themselves, the record names no payee. */
  const nameOn = (record: Fields, detail: string) => String(record[nameFor(detail)] ?? record[name] ?? '')
  const recordOf = (detail: string) =>
    records.value.find(one => whoIs(detail) && nameOn(one, detail) && isSameName(nameOn(one, detail), whoIs(detail)))
  const onRecord = (record: Fields, detail: string): Kept => ({
    ...{ who: nameOn(record, detail), value: partOf(record[fieldOf(detail)], detail), isTyped: false },
  })

  /** What is kept under the name that stands there, but for what is typed now. */
  function ownOf(detail: string): Kept | undefined {
    const now = whoIs(detail)
    const typedOnes = typedFor(typed, detail).filter(({ who }) => now && who && who !== now && isSameName(who, now))
    const record = recordOf(detail)
    const recorded = record && onRecord(record, detail)
    return typedOnes[0] ?? (tells(recorded?.value) ? recorded : undefined)
  }
  const stoodOf = (detail: string): Kept => state.stood?.[detail] ?? onRecord(records.value[0]!, detail)
  /** Whoever is on record needs nothing of another record, nor what nobody would be asked about. */
  const mayStand = (detail: string) => !recordOf(detail) || (stoodOf(detail).isTyped && !!wordFor(detail))
  /** What the form shows of a detail until that is typed for whoever stands there. */
  function keptOf(detail: string): Kept | undefined {
    const number = numberOf(detail, fields)
    const isOfOwn = !!number && (isTyped(number) || !!ownOf(number))
    // What goes with a number is its holder's, but for mere kinds.
    if (number && !isOfOwn && mayStand(number) && tells(stoodOf(number).value)) return stoodOf(detail)
    return ownOf(detail) ?? (mayStand(detail) && !(isOfOwn && wordFor(detail)) ? stoodOf(detail) : undefined)
  }
  /** What stands there of a detail, and whose it is. What follows from the rest of the form is theirs whom that is about. */
  function shownOf(detail: string): Kept {
    const [value, kept] = [partOf(form[fieldOf(detail)], detail), keptOf(detail)]
    if (isTyped(detail)) return { who: whoIs(detail), value, isTyped: true }
    return kept && isSame(value, kept.value) ? kept : { who: String(form[name]), value, isTyped: false }
  }
  function knownOf(field: string): unknown {
    if (!personal.includes(field)) return records.value[0]![field]
    if (!photos.includes(field)) return keptOf(field)?.value
    return filledOf(Object.fromEntries(slotsOf(field).map(photo => [photo.split('.')[1], keptOf(photo)?.value])))
  }
  const known = Object.defineProperties(
    {} as Fields,
    Object.fromEntries(fields.map(field => [field, { enumerable: true, get: () => knownOf(field) }])),
  )

  const { form, release } = useChoices<Fields, Fields>(
    typed,
    Object.fromEntries(
      fields.map(field => [field, () => told[field]?.(form, known) ?? known[field] ?? blank()[field]]),
    ),
    {
      ...{ isFixed, parts: photos, typed: fields.filter(field => !kinds.includes(field) && !numberOf(field, fields)) },
      per: Object.fromEntries(personal.map(field => [field, () => whoIs(field)])),
      onWrite(field, write) {
        const before = form[field]
        if (names.includes(field)) rename(write)
        else write()
        if (form[field] !== before) release(...toldBy(field, before))
      },
    },
  )

  /** Keeps details under the name that stands there, whatever was known of them: an answer, or what a certificate tells. */
  function keep(details: Partial<Person>): void {
    for (const [detail, value] of Object.entries(details)) {
      const [place, slot] = [`${fieldOf(detail)}@${whoIs(detail)}`, detail.split('.')[1]]
      typed[place] = slot ? { ...(typed[place] as object), [slot]: value ?? [] } : (value ?? blank()[detail] ?? null)
    }
  }
  const detailsOf = (field: string) => (photos.includes(field) ? slotsOf(field) : [field])
  /** `change` may name somebody else: what stands there stays in sight, with whose it is. */
  function rename(change: () => void): void {
    const former = personal.map(field => [field, whoIs(field)] as const)
    const stood = personal.flatMap(detailsOf).map(detail => [detail, shownOf(detail)] as const)
    delete state.stood
    change()
    // What was typed before anybody was named, or under the beginning of a name, goes with that.
    for (const [field, who] of former) {
      const [from, to] = [`${field}@${who}`, `${field}@${whoIs(field)}`]
      if (from === to || !(from in typed) || !whoIs(field).startsWith(who)) continue
      typed[to] = typed[from]
      delete typed[from]
    }
    const follows = (detail: string, { value }: Kept) =>
      !!told[fieldOf(detail)] && isSame(value, partOf(form[fieldOf(detail)], detail))
    state.stood = Object.fromEntries(stood.filter(([detail, kept]) => !follows(detail, kept)))
  }

  /** What has to be asked before their details go out. */
  function question(): Question | undefined {
    const filled = personal.filter(field => tells(form[field]))
    const left = filled.flatMap(detailsOf).map(detail => ({
      ...{ ...shownOf(detail), detail, now: String(form[nameFor(detail)] ?? ''), goesWith: numberOf(detail, filled) },
    }))
    return questionAbout(left.filter(({ who, now, value }) => !isSameName(who, now) && tells(value)))
  }

  /** Somebody was chosen: their record holds over what was typed for them. */
  function take(chosen: Partial<Person>): void {
    const record = chosen as Fields
    rename(() => {
      release(...names.filter(field => tells(record[field])))
      state.record = record
    })
    state.stood = Object.fromEntries(Object.entries(state.stood!).filter(([, { isTyped }]) => isTyped))
    const isTold = (value: unknown) => tells(value) && !String(value).includes('*')
    release(...personal.filter(field => !photos.includes(field) && isTold(record[numberOf(field, fields) ?? field])))
  }

  /** Whoever reserved may stand there already: then more is known of them. */
  function takeHolder(holder: Partial<Person>): void {
    const told = Object.fromEntries(Object.entries(holder).filter(([, value]) => tells(value)))
    const record = records.value[0]!
    take({ ...(isSameName(told[name], record[name]) && record), ...told } as Partial<Person>)
  }

  const acts = { take, takeHolder, question, keep }
  const person = { ...acts, held: state as Held<Person>, form: form as Person, known: known as Partial<Person> }
  people.set(toRaw(form), person)
  return person
}
