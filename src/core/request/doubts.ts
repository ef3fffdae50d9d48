/** One try to make a change. */
interface Attempt {
  /** Equal for equal requests. */
  key: string
  url: string
  screen: string | undefined
}

/** A form that is sent again may differ a little, by a corrected word or a new code, and is still the same save. */
const isSameSave = (one: Attempt, other: Attempt) =>
  one.key === other.key || (one.url === other.url && one.screen === other.screen)

/** The changes whose replies were lost. Each stays in doubt until the same save has succeeded. */
export function createDoubts() {
  let lost: Attempt[] = []
  return {
    add: (attempt: Attempt) => void lost.push(attempt),
    has: (attempt: Attempt) => lost.some(other => isSameSave(attempt, other)),
    remove: (attempt: Attempt) => void (lost = lost.filter(other => !isSameSave(attempt, other))),
  }
}
