import { computed, reactive } from 'vue'
import { editsIn } from '@/core/copy'
import { tellTyped } from './typed'

/** `Plain` fields are filled in by people alone; for a `Proposed` one the form has a value until somebody has. */
export interface Choices<Plain, Proposed> {
  /** Reads and writes as one record of all fields. */
  form: Plain & Proposed
  isChosen(field: keyof Proposed): boolean
  /** Goes back to the proposal. */
  release(...fields: (keyof Proposed)[]): void
}

export interface ChoiceOptions<Field extends string> {
  /** Fields that make sense only as a whole. Whoever changes one of them has chosen them all as they stand. */
  together?: readonly (readonly Field[])[]
  /** The proposal holds whatever was chosen, for as long as the company says so or the choice isn't on offer. */
  isFixed?: (field: Field) => boolean
  /** What a field is filled in for. For something else it follows its proposal, and what was chosen comes back with the first. */
  per?: Partial<Record<Field, () => unknown>>
  /** Records and lists of which people choose one part at a time. The other parts follow their proposals. */
  parts?: readonly Field[]
  /** What is typed letter by letter. What reads as proposed again isn't a choice. */
  byLetters?: readonly Field[]
  /** Around each change of a field: before `write`, the form still reads as it did. */
  onWrite?: (field: string, write: () => void) => void
}

/** A proposed field that was emptied. As `undefined`, it would look untouched in a draft. */
const EMPTIED = null

function withEdits(whole: unknown, edits: unknown): unknown {
  const parts = (edits ?? {}) as Record<string, unknown>
  if (Array.isArray(whole)) return whole.map((part: unknown, index) => parts[index] ?? part)
  return { ...(whole as object), ...parts }
}

/**
 * A form that knows who chose a value. `chosen` holds what people chose and nothing else: it is all that a draft or a
 * move keeps. A proposed field follows its function until somebody writes into it. A function reads single fields of the form:
 * one that took the whole (`{ ...form }`) would ask for its own answer, which only a browser notices.
 */
export function useChoices<Plain extends object, Proposed extends object>(
  chosen: Plain & Partial<Proposed>,
  proposals: { [Field in keyof Proposed]-?: () => Proposed[Field] },
  {
    together = [],
    isFixed = () => false,
    per = {},
    parts = [],
    byLetters = [],
    onWrite = (_, write) => write(),
  }: ChoiceOptions<keyof NoInfer<Proposed> & string> = {},
): Choices<Plain, Proposed> {
  const state = reactive(chosen) as Record<string, unknown>
  const proposed = new Map(
    Object.entries<() => unknown>(proposals).map(([field, propose]) => [field, computed(propose)]),
  )
  /** A parted field as it reads: what was chosen of it, on top of what is proposed. */
  const joined = new Map(
    parts.map(field => [field as string, computed(() => withEdits(proposed.get(field)!.value, state[placeOf(field)]))]),
  )
  const groupOf = (field: string): readonly string[] =>
    together.find((fields: readonly string[]) => fields.includes(field)) ?? [field]

  /** Where a choice is kept. */
  function placeOf(field: string): string {
    const purpose = (per as Record<string, (() => unknown) | undefined>)[field]
    return purpose ? `${field}@${String(purpose())}` : field
  }

  const holds = (field: string) => state[placeOf(field)] !== undefined && !isFixed(field as keyof Proposed & string)

  function read(field: string): unknown {
    const proposal = joined.get(field) ?? proposed.get(field)
    return proposal && (joined.has(field) || !holds(field)) ? proposal.value : (state[placeOf(field)] ?? undefined)
  }

  function write(field: string, value: unknown): void {
    if (!proposed.has(field)) return void (state[field] = value)
    if ((byLetters as readonly string[]).includes(field) && value === proposed.get(field)!.value)
      return void delete state[placeOf(field)]
    if (joined.has(field))
      return void (state[placeOf(field)] = editsIn(value as object, proposed.get(field)!.value as object))
    const others = groupOf(field).filter(other => other !== field && !holds(other))
    // What is fixed may hang on the others, so all are read before any is written.
    const standing = others.map(other => [other, read(other) ?? EMPTIED] as const)
    for (const [other, shown] of standing) state[placeOf(other)] = shown
    state[placeOf(field)] = value ?? EMPTIED
  }

  const has = (field: string | symbol) => proposed.has(String(field)) || field in state
  const form = new Proxy(state, {
    // Vue must not take what was chosen for the whole form.
    get: (_, field) => (field === '__v_raw' ? undefined : read(field as string)),
    set(_, field, value) {
      onWrite(String(field), () => write(String(field), value))
      return true
    },
    has: (_, field) => has(field),
    ownKeys: () => [...new Set([...Object.keys(state).filter(key => !key.includes('@')), ...proposed.keys()])],
    getOwnPropertyDescriptor: (_, field) =>
      has(field) ? { configurable: true, enumerable: true, writable: true, value: read(String(field)) } : undefined,
  })
  tellTyped(form, state, placeOf)

  return {
    form: form as Plain & Proposed,
    isChosen: field => holds(String(field)),
    release(...fields) {
      for (const field of fields.flatMap(one => groupOf(String(one)))) delete state[placeOf(field)]
    },
  }
}

/** Proposals for several fields that one record gives. */
export const proposeFrom = <Source extends object, Field extends keyof Source, Args extends unknown[]>(
  fields: readonly Field[],
  source: (...args: Args) => Source,
) =>
  Object.fromEntries(fields.map(field => [field, (...args: Args) => source(...args)[field]])) as {
    [Name in Field]-?: (...args: Args) => Source[Name]
  }
