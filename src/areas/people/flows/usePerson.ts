import { computed, reactive, toRaw } from 'vue'
import { useChoices } from '@/components/form/useChoices'
import { filledOf } from '@/core/copy'
import { fitsMasked } from '@/core/text'
import { photoSlots } from '../rules/photos'
import {
  fieldOf,
  isKind,
  isSame,
  isSameName,
  isWorthAsking,
  numberOf,
  partOf,
  questionAbout,
  recordTelling,
  tells,
  tellsApart,
  toldBy,
  wholeName,
  type Question,
  type Standing,
} from '../rules/whose'

/** Who stands in a form, as far as people have said so. It is all that a draft keeps. */
export interface Held<Person> {
  /** What was typed, as `useChoices` keeps it: each detail under the name that stood there, as in `paymentNo@吴海燕`. */
  typed: Partial<Person>
  /** Who was chosen from the books or by a reservation. */
  record?: Partial<Person>
  /** Who reserved. What they gave then stays theirs when they are chosen from the books. */
  holder?: Partial<Person>
  /** What others have left in the form when their name was typed over. */
  left?: Record<string, Standing>
}

export interface PersonOptions<Person> {
  /** The field with their name. */
  name: keyof Person
  /** Details of a second person in the same form, as of an agent: each with the field that names them. */
  namedBy?: { [Field in keyof Person]?: keyof Person }
  /** Whom the form began with, until somebody is chosen. Of several, the others are known by their names. */
  known?: () => Partial<Person> | readonly Partial<Person>[] | undefined
  /** What follows from the rest of the form, until it is typed. `given`: what stands there without typing, on record or left. */
  derived?: { [Field in keyof Person]?: (form: Person, given: Partial<Person>) => Person[Field] | undefined }
  /** Nobody yet. It names every field, since none that is left out is ever proposed. */
  blank: () => { [Field in keyof Required<Person>]: Person[Field] }
  /** What belongs to the form itself, whoever stands there. */
  ofForm?: readonly (keyof Person)[]
  /** Photos by their slots. */
  photos?: readonly (keyof Person)[]
  isFixed?: (field: keyof Person) => boolean
}

const people = new WeakMap<object, unknown>()
/** For sections that are handed only the `form` of a person. A plain record has none, and nothing is asked about it. */
export const personIn = <Person extends object>(form: Person) =>
  people.get(toRaw(form)) as ReturnType<typeof usePerson<Person>> | undefined

type Fields = Record<string, unknown>

/**
 * Somebody in a form. A detail shows
 * 1. what was typed for the name that stands there,
 * 2. or what is on record of that name,
 * 3. or what the former name left: `AskWhose` asks whose it is before it goes out.
 *
 * When a name is typed over, what goes with a number stays or goes with it, as a bank with its account.
 */
export function usePerson<Person extends object>(held: Held<Person>, options: PersonOptions<Person>) {
  const { name, namedBy = {}, derived = {}, blank, ...rest } = options as unknown as PersonOptions<Fields>
  const { ofForm = [], photos = [], isFixed } = rest
  const state = reactive(held) as Held<Fields>
  const { typed } = state
  const fields = Object.keys(blank())
  const names = [name, ...Object.values(namedBy)] as string[]
  const personal = fields.filter(field => !ofForm.includes(field) && !names.includes(field))
  /** Each photo is a detail by itself, as in `photos.front`. */
  const details = personal.flatMap(field =>
    photos.includes(field) ? photoSlots.map(slot => `${field}.${slot}`) : field,
  )

  const namerOf = (detail: string) => namedBy[fieldOf(detail)] ?? name
  /** The name that a detail belongs to, in the form or in a record. */
  const nameFor = (detail: string, one: Fields = form) => String(one[namerOf(detail)] ?? '').trim()
  /** The number of the same person that a detail goes with. */
  const numberFor = (detail: string, among: readonly string[] = fields) =>
    numberOf(
      detail,
      among.filter(one => namerOf(one) === namerOf(detail)),
    )
  /** A detail, and all that goes with it if it is a number. */
  const withFollowers = (detail: string) => [detail, ...details.filter(other => numberFor(other, [detail]))]
  const whoIs = (detail: string, one?: Fields) => wholeName(nameFor(detail, one))
  /** Whether a detail of `who` stands there under somebody else's name. */
  const isOfOther = (detail: string, who: string) => !!who && !!nameFor(detail) && !isSameName(who, nameFor(detail))
  /** Where `useChoices` keeps what was typed of it: see `per`. */
  const placeOf = (detail: string, who = whoIs(detail)) => `${fieldOf(detail)}@${who}`
  /** Whether two records name the same one where a detail belongs. Namesakes have certificates of their own. */
  const isOne = (one: Fields, other: Fields, detail = name) =>
    nameFor(detail, one) === nameFor(detail, other) &&
    fields
      .filter(field => tellsApart(field) && namerOf(field) === namerOf(detail))
      .map(field => [String(one[field] ?? ''), String(other[field] ?? '')] as const)
      // That of whoever reserved may have come masked.
      .every(([first, second]) => !first || !second || fitsMasked(first, second) || fitsMasked(second, first))
  const records = computed(() => [state.record, state.holder, options.known?.(), {}].flat().filter(Boolean) as Fields[])
  /** A longer name may complete the one on record. A shorter one is on its way to another, and what was typed stays meanwhile. */
  function recordOf(detail: string): Fields | undefined {
    const present = whoIs(detail)
    const isPresent = (who: string) => isSameName(who, present) && who.length <= present.length
    const [first, ...others] = records.value.filter(one => isPresent(whoIs(detail, one)))
    if (!state.record || !present || !first) return first
    // What the form knew already of whoever was chosen completes their record, but nothing of somebody else's agent or payee.
    const same = others.filter(one => isOne(one, first) && isOne(one, first, detail))
    return recordTelling(detail, [first, ...same], numberFor(detail))
  }

  const shown = (detail: string) => partOf(form[fieldOf(detail)], detail)
  const recorded = (detail: string) => partOf(recordOf(detail)?.[fieldOf(detail)], detail)
  const isTyped = (detail: string) => partOf(typed[placeOf(detail)], detail) !== undefined
  /** Whether the form knows it of whoever stands there. A preset has no name beside it, and is nobody's. */
  const isOwn = (detail: string) => isTyped(detail) || (tells(recorded(detail)) && !!nameFor(detail, recordOf(detail)))

  const givenDetail = (detail: string) => state.left?.[detail]?.value ?? recorded(detail)
  function givenOf(field: string): unknown {
    // What belongs to the form stays whoever is chosen, and an agent stays with their company.
    const stays = (one: Fields) => ofForm.includes(field) || isOne(one, records.value[0]!)
    if (!personal.includes(field)) return recordTelling(field, records.value.filter(stays))![field]
    if (!photos.includes(field)) return givenDetail(field)
    return filledOf(Object.fromEntries(photoSlots.map(slot => [slot, givenDetail(`${field}.${slot}`)])))
  }
  /** What the form has of each field without typing: on record, or left by the former one. */
  const given = Object.defineProperties(
    {} as Fields,
    Object.fromEntries(fields.map(field => [field, { enumerable: true, get: () => givenOf(field) }])),
  )

  const { form, release } = useChoices<Fields, Fields>(
    typed,
    Object.fromEntries(
      fields.map(field => [field, () => derived[field]?.(form, given) ?? given[field] ?? blank()[field]]),
    ),
    {
      isFixed,
      parts: photos,
      // But what goes with a number is chosen for that, also where it reads as before.
      byLetters: fields.filter(field => !numberFor(field)),
      per: Object.fromEntries(personal.map(field => [field, () => whoIs(field)])),
      onWrite(field, write) {
        if (names.includes(field)) return rename(write)
        const before = form[field]
        write()
        if (!isSame(form[field], before)) claim(field, before)
      },
    },
  )

  /** What the form shows of a detail, and whose it is. On record, a single letter is a whole name. */
  function standing(detail: string): Standing {
    const [value, left] = [shown(detail), state.left?.[detail]]
    if (left?.who && isSame(left.value, value)) return { ...left, value }
    const who = whoIs(detail) || (isKind(detail) ? '' : nameFor(detail, recordOf(detail)))
    return { who, value, isTyped: isTyped(detail) }
  }

  /** What was typed before anybody was named, or under the beginning of a name, goes with that. */
  function bringAlong(): void {
    for (const field of personal) {
      const place = placeOf(field)
      const former = Object.keys(typed).find(one => one !== place && one.includes('@') && place.startsWith(one))
      if (!former) continue
      typed[place] = typed[former]
      delete typed[former]
    }
  }

  /** `change` may name somebody else. What they have nothing of stays as it stood. */
  function rename(change: () => void): void {
    const stood = Object.fromEntries(
      details.filter(detail => tells(shown(detail))).map(detail => [detail, standing(detail)]),
    )
    // Neither typed nor on record, nor left by anybody.
    const wasDerived = Object.keys(stood).filter(detail => !isOwn(detail) && !state.left?.[detail])
    state.left = {}
    change()
    bringAlong()
    const filled = details.filter(detail => detail in stood || isOwn(detail))
    for (const [detail, one] of Object.entries(stood)) {
      // What somebody else had goes by its number, where there is one.
      const number = isOfOther(detail, one.who) ? numberFor(detail, filled) : undefined
      if (!isOwn(number ?? detail)) state.left[detail] = one
    }
    // What is derived for the new one as well was left by nobody: see what the form shows without it.
    for (const [detail, one] of Object.entries(state.left).filter(([detail]) => derived[fieldOf(detail)])) {
      delete state.left[detail]
      const isThere = wasDerived.includes(detail) ? tells(shown(detail)) : isSame(shown(detail), one.value)
      if (!isThere) state.left[detail] = one
    }
  }

  /** What is typed over is no longer the former one's, nor is what went with it. Only the kind of a number stays. */
  function claim(detail: string, before?: unknown): void {
    const { left = {} } = state
    for (const one of withFollowers(detail)) {
      if (isKind(one) && one in left) typed[placeOf(one)] ??= left[one]!.value
      delete left[one]
    }
    // A birthday that was read from the former number goes with it.
    release(...toldBy(detail, before).filter(one => numberFor(one) === detail))
  }

  /** Keeps a detail under the name that stands there. Typed for the former one, it is no longer theirs. */
  function keepDetail(detail: string, value: unknown): void {
    const [field, slot] = detail.split('.') as [string, string?]
    const left = state.left?.[detail]
    if (left?.isTyped && isSame(left.value, value)) {
      if (slot) delete (typed[placeOf(detail, left.who)] as Fields | undefined)?.[slot]
      else for (const one of withFollowers(detail)) delete typed[placeOf(one, left.who)]
    }
    claim(detail, value === undefined && shown(detail))
    if (slot) form[field] = { ...(form[field] as object), [slot]: value ?? [] }
    else typed[placeOf(field)] = value ?? blank()[field] ?? null
  }

  /** What a certificate tells holds over what was known, and so does its photo. */
  function keep(patch: Partial<Person>): void {
    for (const [field, value] of Object.entries(patch))
      if (!photos.includes(field)) keepDetail(field, value)
      else for (const [slot, files] of Object.entries(value as object)) keepDetail(`${field}.${slot}`, files)
  }

  /** What has to be asked before their details go out. */
  function question(oneByOne = false): Question | undefined {
    const open = Object.keys(state.left ?? {}).filter(detail => isOfOther(detail, standing(detail).who))
    const left = open.map(one => ({ ...standing(one), detail: one, now: nameFor(one), number: numberFor(one, open) }))
    return questionAbout(left, oneByOne)
  }

  /** `isTheirs`: the details are theirs who stand there by now. */
  function answer({ asked, along }: Question, isTheirs: boolean): void {
    if (isTheirs) for (const { detail, value } of [...asked, ...along]) keepDetail(detail, value)
    else for (const { detail } of asked) keepDetail(detail, undefined)
  }

  /** Somebody was chosen: their record holds over what was typed for them, and nothing of another record stays. */
  function take(chosen: Partial<Person>): void {
    const record = chosen as Fields
    rename(() => {
      release(...names.filter(field => tells(record[field])))
      state.record = record
    })
    const left = Object.entries(state.left!).filter(([, { isTyped }]) => isTyped)
    const typedOnes = left.map(([detail]) => detail)
    state.left = {}
    // What nobody is asked about would go out in silence, so it isn't kept. Nor is it where the form proposes their own.
    const isOpen = (detail: string) => isWorthAsking(detail) && !tells(shown(detail))
    state.left = Object.fromEntries(left.filter(([detail]) => isOpen(numberFor(detail, typedOnes) ?? detail)))
    const isTold = (value: unknown) => tells(value) && !String(value).includes('*')
    release(...personal.filter(field => !photos.includes(field) && isTold(record[numberFor(field) ?? field])))
  }

  /** Whoever reserved may stand there already: then more is known of them. */
  function takeHolder(holder: Partial<Person>): void {
    const filled = Object.fromEntries(Object.entries(holder).filter(([, value]) => tells(value)))
    const record = records.value[0]!
    take({ ...(isOne(filled, record) && record), ...filled } as Partial<Person>)
    state.holder = filled
  }

  const acts = { take, takeHolder, question, answer, keep }
  const person = { ...acts, held: state as Held<Person>, form: form as Person, given: given as Partial<Person> }
  people.set(toRaw(form), person)
  return person
}
