// A list that is worked out, and what people did to it. Only their changes are kept: the list itself is asked for anew,
// and the changes are laid on top of whatever it is by then.

/** A line was changed (both), struck out (`on` alone) or added (`to` alone). */
export interface Change<Line> {
  /** The line as it was worked out then. */
  on?: Line
  to?: Line
  /** Those of its kind that stood beside it then: what is like them now isn't what has become of `on`. */
  beside?: readonly Line[]
}

/** How the lines of a list are known again. */
export interface Likeness<Line> {
  /** The same line, and as it was. */
  isSame(one: Line, other: Line): boolean
  /** The one may be what has become of the other. */
  isKin(one: Line, other: Line): boolean
}

/** A line as people see it. */
export interface Row<Line> {
  line: Line
  /** What is worked out beneath it; nothing is beneath a line that was added. */
  on?: Line
  change?: Change<Line>
}

/** A change whose line is no longer as it was, so people decide whether it holds. `now`: what has become of that line. */
export interface OpenChange<Line> {
  change: Change<Line>
  now?: Line
  /** No other line may be what has become of it. */
  isSure: boolean
}

/** Each function answers the changes as they are after it. */
export interface ChangedList<Line> {
  rows: Row<Line>[]
  open: OpenChange<Line>[]
  /** Without `to` the row is struck out. One that reads as it was worked out is unchanged again. */
  change(row: Row<Line>, to?: Line): Change<Line>[]
  add(lines: readonly Line[]): Change<Line>[]
  decide(open: OpenChange<Line>, holds: boolean): Change<Line>[]
  /** None of those that are open holds any more. */
  dropOpen(): Change<Line>[]
}

/** Lets each line be found once. */
function finderIn<Line>(lines: readonly Line[]) {
  const left = [...lines]
  const find = (matches: (line: Line) => boolean) => {
    const index = left.findIndex(matches)
    return index < 0 ? undefined : left.splice(index, 1)[0]
  }
  return { left, find }
}

export function withChanges<Line>(
  newest: readonly Line[],
  changes: readonly Change<Line>[],
  { isSame, isKin }: Likeness<Line>,
): ChangedList<Line> {
  const { left, find } = finderIn(newest)
  const held = new Map<Line, Change<Line>>()
  const lost = changes.filter(change => {
    const line = change.on && find(one => isSame(one, change.on!))
    if (line) held.set(line, change)
    return change.on && !line
  })
  /** The lines that other changes are about by now. */
  const about = new Map<Change<Line>, Line>()
  const mayBe =
    ({ on, beside }: Change<Line>) =>
    (one: Line) =>
      isKin(one, on!) && !beside?.some(other => isSame(one, other))
  const asked = lost.flatMap(change => {
    // The line has become what people made of it.
    const same = change.to && find(one => isSame(one, change.to!))
    if (same) about.set(change, same)
    if (same) return []
    const now = find(mayBe(change))
    // Of a line that was struck out and is gone, nothing is left to decide.
    return now || change.to ? [{ change, now }] : []
  })
  const open = asked.map(one => ({ ...one, isSure: !left.some(mayBe(one.change)) }))
  for (const { change, now, isSure } of open) if (now && isSure) about.set(change, now)
  const worked = newest.flatMap((on): Row<Line>[] => {
    const change = held.get(on)
    if (!change) return [{ line: on, on }]
    return change.to ? [{ line: change.to, on, change }] : []
  })
  const added = changes.flatMap(change => (change.to && !change.on ? [{ line: change.to, change }] : []))

  const changeOf = (on: Line | undefined, to: Line | undefined): Change<Line> =>
    on ? { on, to, beside: newest.filter(one => one !== on && isKin(one, on)) } : { to }
  const replace = (change: Change<Line>, next: Change<Line>[]) =>
    changes.flatMap(one => (one === change ? next : [one]))

  return {
    rows: [...worked, ...added],
    open,
    change({ on, change }, to) {
      const next = on === to ? [] : [changeOf(on, to)]
      if (change) return replace(change, next)
      // Whoever changes the line itself has decided on it.
      return next.length ? [...changes.filter(one => about.get(one) !== on), ...next] : [...changes]
    },
    add: lines => [...changes, ...lines.map(to => ({ to }))],
    decide: ({ change, now }, holds) => replace(change, holds ? [changeOf(now, change.to)] : []),
    dropOpen: () => changes.filter(change => !open.some(one => one.change === change)),
  }
}

/** What was done to `before` to make `after` of it, where only the two lists are known. */
export function changesBetween<Line>(
  before: readonly Line[],
  after: readonly Line[],
  likeness: Likeness<Line>,
): Change<Line>[] {
  const { left, find } = finderIn(before)
  const made = after
    .filter(to => !find(one => likeness.isSame(one, to)))
    .map(to => ({ on: find(one => likeness.isKin(one, to)), to }))
  const list = withChanges(before, [], likeness)
  return [...made, ...left.map(on => ({ on, to: undefined }))].flatMap(({ on, to }) =>
    on ? list.change({ line: on, on }, to) : list.add([to!]),
  )
}

/** Those still to be decided once `made` was changed: whoever changes a line itself has decided on it. */
export const undecided = <Line>(open: readonly OpenChange<Line>[], made: readonly Change<Line>[]): Change<Line>[] =>
  open.flatMap(({ change, now, isSure }) => (isSure && now && made.some(({ on }) => on === now) ? [] : change))
