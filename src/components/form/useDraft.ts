import { onScopeDispose, toRaw } from 'vue'
import { copyOf, update } from '@/core/copy'
import { DAY } from '@/core/date'
import { toast } from '@/core/feedback'
import { formatPath, screens, useScreenContext } from '@/core/navigation'
import { session } from '@/core/session'
import { deviceStorage } from '@/core/storage'
import { onAppVisibility } from '@/platform/app'
import { putBack, written, writtenIn } from './putBack'
import { typedIn } from './typed'

/**
 * The form as it was left, and as it stood before anything was typed, as JSON. Without that it is filled in as a whole: so
 * are drafts from before it was kept. `since`: when the app was first started with it. `hadSecrets`: some were typed.
 */
type Draft = readonly [form: object, before?: string, since?: number, hadSecrets?: boolean]

const drafts = new Map<string, Draft>()
/** Forms in use. */
const inUse = new Set<{
  screenId?: string
  form: object
  /** Puts what was typed under the form's key, if anything was. */
  keep(into: Map<string, Draft>): void
  /** Notes how it stands without what was typed, as JSON; without an argument, nothing was. */
  note(untouched?: string): void
}>()
/** Forms, and parts of them, that hold what was typed before the session ended, each with how it stood without that. */
const restored = new WeakMap<object, string>()

/** Steps of a flow are opened again with what was done in them before: how they stood at first. */
const begunAs = new WeakMap<object, string>()

/** A form was filled anew around what was typed: how it stands without that, as JSON. */
export function noteRefilled(form: object, untouched: string): void {
  for (const used of inUse) if (used.form === toRaw(form)) used.note(untouched)
}

export const withoutDraft = (form: object): string | undefined => restored.get(toRaw(typedIn(form)))
export const isRestored = (form: object): boolean => withoutDraft(form) !== undefined

/**
 * Keeps what was typed when the session ends under the form, or maintenance begins, and fills it in when the same person
 * opens the same form in the same company again. `name` says which form and which record, also where the record came as the screen's input.
 * Only what was typed comes back, on top of the record as it is by then. Drafts stay in memory, but for what `startDrafts`
 * does on phones.
 */
export function useDraft(name: string, form: object): void {
  const typed = typedIn(form)
  if (!begunAs.has(toRaw(typed))) begunAs.set(toRaw(typed), JSON.stringify(typed))
  useKeptDraft(name, form)()
}

interface DraftOptions {
  /** Nothing of these is kept, in the form itself or in a part of it. */
  secrets?: readonly string[]
  /** What was typed fits only what it was typed over, so all of it comes back. */
  isWhole?: boolean
}

/** The paths of the screens up to this one. */
export function wayHere(): string {
  const id = useScreenContext()?.entry.id
  return screens
    .slice(0, screens.findIndex(screen => screen.id === id) + 1)
    .map(formatPath)
    .join('\n')
}

/** The form with what was typed then on top. What was emptied may be missing there, and is emptied again. */
function laidOn(form: object, [typed, before]: Draft): object {
  if (!before) return typed
  const merged = copyOf(form)
  putBack(merged, JSON.parse(before) as object, typed)
  return merged
}

/**
 * The same for a form that loads first: once it has, the function that is answered fills in what was kept. It does so
 * once, and later only takes note of how the record stands.
 */
export function useKeptDraft(
  name: string,
  record: object,
  { secrets = [], isWhole = false }: DraftOptions = {},
): () => void {
  const form = typedIn(record)
  const key = `${session.owner()}/${name}`
  const begun = session.number()
  let kept = drafts.get(key)
  drafts.delete(key)
  let untouched = ''
  const note = (standing = JSON.stringify(form)) => void (untouched = standing)
  note()
  const withoutSecrets = (values: object) =>
    JSON.stringify(values, (name, value: unknown) => (secrets.includes(name) ? undefined : value))
  const secretsIn = (values: object) => {
    const found: unknown[] = []
    JSON.stringify(values, (name, value: unknown) => (secrets.includes(name) && found.push(value), value))
    return found.join()
  }
  const keep = (into: Map<string, Draft>) => {
    if (kept) return void into.set(key, kept)
    if (JSON.stringify(form) === untouched) return
    const before = JSON.parse(untouched) as object
    const hadSecrets = secretsIn(form) !== secretsIn(before)
    into.set(key, [
      JSON.parse(withoutSecrets(form)) as object,
      isWhole ? undefined : withoutSecrets(before),
      undefined,
      hadSecrets,
    ])
  }
  const screen = useScreenContext()?.entry
  const parts = `${session.owner()}/part/${wayHere()}\n`
  const used = { screenId: screen?.id, form: toRaw(form), keep, note }
  inUse.add(used)
  onScopeDispose(() => {
    inUse.delete(used)
    // Maintenance closes all screens too, in the middle of people's work.
    if (session.number() !== begun || screens[0]?.route === 'pages/login/maintain') keep(drafts)
    // What was typed into a part goes with the form that it was typed for.
    else if (screen && !screens.some(({ id }) => id === screen.id))
      for (const name of drafts.keys()) if (name.startsWith(parts)) drafts.delete(name)
  })
  return () => {
    note(begunAs.get(toRaw(form)))
    if (!kept) return
    const before = partsOf(form).map(part => JSON.stringify(part))
    update(form, laidOn(form, kept))
    if (kept[3]) toast('密码等保密内容没有保留，请重新填写')
    kept = undefined
    partsOf(form).forEach(
      (part, index) =>
        written(part) !== writtenIn(before[index] ?? '{}') && restored.set(toRaw(part), before[index] ?? '{}'),
    )
  }
}

/**
 * For what comes up over forms that have just been saved and are still open, such as an invitation. People leave the app with
 * it for WeChat, where a phone may end it, and whoever then found the form filled in would save the same twice. `savedBy`: the
 * screen that has saved them, where it has no form of its own and isn't marked as saving.
 */
export function settleDrafts(savedBy?: string): void {
  const firstForm = screens.findLastIndex(({ id, forms, saving }) => !forms.size && !saving && id !== savedBy) + 1
  const saved = screens.slice(firstForm).map(({ id }) => id)
  for (const { screenId = '', note } of inUse) if (saved.includes(screenId)) note()
}

const STORED = 'drafts'
/** Who hasn't come back to a form by then never will, and isn't told of it at every start. */
const LONGEST = 7 * DAY

/**
 * A phone short of memory ends the app behind its own camera, or behind WeChat. So what is typed lies in the phone's
 * enciphered store while the app is at the back, and no longer: these are people's names, numbers and money.
 */
export function startDrafts(): void {
  for (const [key, stored] of Object.entries(deviceStorage.get<Record<string, object>>(STORED) ?? {})) {
    const [form, before, since, hadSecrets] = Array.isArray(stored) ? (stored as unknown as Draft) : [stored]
    const begun = since ?? Date.now()
    if (Date.now() - begun < LONGEST) drafts.set(key, [form, before, begun, hadSecrets])
  }
  deviceStorage.remove(STORED)
  if ([...drafts.keys()].some(key => key.startsWith(`${session.owner()}/`)))
    toast('上次填写的内容已保留，重新打开原页面即可继续')
  onAppVisibility(visible => {
    if (visible) return deviceStorage.remove(STORED)
    const all = new Map(drafts)
    for (const form of inUse) form.keep(all)
    if (all.size) deviceStorage.set(STORED, Object.fromEntries(all))
  })
}

/** The form, and those that it holds. */
const partsOf = (form: object): object[] => [
  form,
  ...Object.values(form).map((part: unknown) => (typeof part === 'object' && part ? part : {})),
]
