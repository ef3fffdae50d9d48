import { DAY } from '../date'

/** One try to make a change. */
export interface Attempt {
  person: string
  /** See `saveKey`. */
  key: string
  url: string
  /** The screen whose form is saved. Unknown for what was sent before the app was started. */
  form?: string
  /** That screen's address, which mostly says whose form it is. */
  place: string
  sentAt: number
}

/** What the device keeps of a try that has no reply: of what was typed a digest alone. */
type Note = Omit<Attempt, 'form'>

export interface Notes {
  read(): Note[]
  write(notes: Note[]): void
}

/** A form that is sent again may differ a little, by a corrected word or a new code, and is still the same save. */
const isSameSave = (one: Attempt, other: Attempt) =>
  one.person === other.person &&
  (one.key === other.key ||
    (one.url === other.url && (other.form ? one.form === other.form : one.place === other.place)))

/**
 * Whoever has left a slow save and opens its form anew may find the record changed by it already, and sends something else
 * of what is left.
 */
const isSavedAnew = (one: Attempt, other: Attempt) =>
  one.key === other.key || (one.url === other.url && one.place === other.place && one.form !== other.form)

/**
 * The changes whose replies were lost, also to the end of the app. Each stays in doubt until the same save has
 * succeeded; one from before the start for a day at most.
 */
export function createDoubts(notes: Notes) {
  const underWay = new Set<Attempt>()
  /** Made after their form was left, each with the screens that were open by then: those began without it. */
  let unseen: (Attempt & { open: string[] })[] = []
  let known: Attempt[] | undefined

  const lost = () => (known ??= notes.read().filter(({ sentAt }) => Date.now() - sentAt < DAY))

  const isUnseenIn = (attempt: Attempt) => (other: (typeof unseen)[number]) =>
    other.open.includes(attempt.form!) && isSavedAnew(attempt, other)

  const write = () => notes.write([...lost(), ...underWay].map(({ form: _form, ...note }: Attempt) => note))

  return {
    /** An earlier try by which the same may have been saved, or is being saved: from a form that was left meanwhile. */
    find: (attempt: Attempt): Attempt | undefined =>
      lost().findLast(other => isSameSave(attempt, other)) ??
      [...underWay].find(other => other.person === attempt.person && isSavedAnew(attempt, other)) ??
      unseen.find(isUnseenIn(attempt)),
    isUnderWay: () => underWay.size > 0,
    /** Whether a save of this screen has got no reply. */
    isIn: (form: string | undefined): boolean => lost().some((other: Attempt) => other.form === form),
    /** To be called before the change is sent, for the app may end at any moment. */
    begin(attempt: Attempt): void {
      underWay.add(attempt)
      write()
    },
    /** `open` are the other screens by now, where the user has left that of the save. */
    end(attempt: Attempt, outcome: 'made' | 'notMade' | 'unknown', open: string[] = []): void {
      underWay.delete(attempt)
      if (outcome === 'unknown') known = [...lost(), attempt]
      if (outcome === 'made') {
        known = lost().filter(other => !isSameSave(attempt, other))
        const isAsked = isUnseenIn(attempt)
        unseen = unseen.filter(other => !isAsked(other))
        if (open.length) unseen.push({ ...attempt, open })
      }
      write()
    },
  }
}
