/** The questions that a form asks while it is filled in. Of each kind only the newest answer is applied. */
export function useLatest<Kind extends string>() {
  const underWay = new Map<Kind, Promise<unknown>>()

  async function run<Answer>(kind: Kind, question: Promise<Answer>, apply: (answer: Answer) => unknown): Promise<void> {
    const isNewest = () => underWay.get(kind) === mine
    const mine: Promise<unknown> = question
      .then(answer => isNewest() && apply(answer))
      .finally(() => isNewest() && underWay.delete(kind))
    underWay.set(kind, mine)
    await mine
  }

  return {
    run,
    /** The answer that is under way is wanted no more. */
    drop: (kind: Kind) => void underWay.delete(kind),
    /** Waits for all answers, and for those that they ask for in turn: before a save. */
    async settled(): Promise<void> {
      while (underWay.size) await Promise.allSettled(underWay.values())
    },
  }
}

export type Latest = ReturnType<typeof useLatest<string>>
