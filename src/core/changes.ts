// A list that is worked out, and what people did to it. Only their changes are kept: the list itself is asked for anew,
// and the changes are laid on top of whatever it is by then. Say that water costs 10, and somebody makes it 7:
// - By then it is 12, or isn't charged any more: people decide whether their 7 holds (`open`).
// - Another water of 12 stood `beside` it, and is still there: that isn't what has become of the 10.
// - They struck it out and added 7: that is the same.
// - There was no water, somebody has added 7, and then 10 is worked out: 7 alone is charged where it `standsForKind`, else both.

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
  /** The line that was added takes the place of one of its kind that is worked out by now. Otherwise it is one more. */
  standsForKind?(added: Change<Line>): boolean
  /** Nobody may change it, or have another one of its kind. What was done before holds again where it isn't fixed. */
  isFixed?(worked: Line): boolean
}

/** A line as people see it. */
export interface Row<Line> {
  line: Line
  /** What is worked out in its place; often nothing is where a line was added. */
  on?: Line
  /** What was done to it, also where nobody has decided yet whether that holds. */
  change?: Change<Line>
}

/** A change whose line is no longer as it was, so people decide whether it holds. `now`: what has become of that line. */
export interface OpenChange<Line> {
  change: Change<Line>
  now?: Line
}

/** Each function answers the changes as they are after it. */
export interface ChangedList<Line> {
  rows: Row<Line>[]
  open: OpenChange<Line>[]
  /** Without `to` the row is struck out. One that reads as it was worked out is unchanged again. */
  change(row: Row<Line>, to?: Line): Change<Line>[]
  add(lines: readonly Line[]): Change<Line>[]
  /** Where an editor answers all lines. `untouched`: how those are known that nobody has changed in it. */
  edit(lines: readonly Line[], untouched?: Likeness<Line>): Change<Line>[]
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
  likeness: Likeness<Line>,
): ChangedList<Line> {
  const { isSame, isKin, standsForKind = () => false, isFixed = () => false } = likeness
  const fixed = newest.filter(isFixed)
  const free = changes.filter(({ on, to = on }) => !fixed.some(line => isKin(line, to!)))

  const { find } = finderIn(newest)
  /** The changes that find a line which is left, each with that. */
  const linesOf = (some: Change<Line>[], fits: (line: Line, change: Change<Line>) => boolean) =>
    new Map<Change<Line>, Line>(
      some.flatMap(change => {
        const line = find(one => fits(one, change))
        return line ? [[change, line]] : []
      }),
    )
  const holding = linesOf(free, (line, change) =>
    change.on ? isSame(line, change.on) : standsForKind(change) && isKin(line, change.to!),
  )
  const lost = free.filter(change => change.on && !holding.has(change))
  /** These lines have become what people made of them. */
  const met = linesOf(lost, (line, { to }) => to !== undefined && isSame(line, to))
  const outdated = linesOf(
    lost.filter(change => !met.has(change)),
    (line, { on, beside = [] }) => isKin(line, on!) && !beside.some(other => isSame(line, other)),
  )
  const open = lost
    .map(change => ({ change, now: outdated.get(change) }))
    // Of a line that was struck out and is gone, nothing is left to decide.
    .filter(({ change, now }) => !met.has(change) && (now || change.to))

  const changeOf = new Map([...holding, ...met, ...outdated].map(([change, line]) => [line, change] as const))
  const worked = newest.flatMap((on): Row<Line>[] => {
    const change = changeOf.get(on)
    if (!change || !holding.has(change)) return [{ line: on, on, change }]
    return change.to ? [{ line: change.to, on, change }] : []
  })
  const added = free.filter(({ on }) => !on).filter(change => !holding.has(change))
  const rows: Row<Line>[] = [...worked, ...added.map(change => ({ line: change.to!, change }))]

  const kinOf = (line: Line) => newest.filter(one => isKin(one, line))
  /** What was done to the row before gives way to what is done now. */
  function put(all: readonly Change<Line>[], { on, change }: Partial<Row<Line>>, to?: Line): Change<Line>[] {
    const next = on === to ? [] : [{ on, to, beside: kinOf((on ?? to)!).filter(one => one !== on) }]
    return change ? all.flatMap(one => (one === change ? next : [one])) : [...all, ...next]
  }
  /** Where a kind's only line was struck out, the one that was added has taken its place: people want one of them, not both. */
  function joined(all: Change<Line>[]): Change<Line>[] {
    const { find: findAdded } = finderIn(all.filter(({ on }) => !on))
    return all.reduce((after, change) => {
      const { on, to } = change
      const isReplaced = on && !to && kinOf(on).length === 1 && newest.some(line => isSame(line, on))
      const added = isReplaced && findAdded(one => isKin(one.to!, on))
      if (!added) return after
      return after.flatMap(one => (one === added ? [] : one === change ? { ...change, to: added.to } : one))
    }, all)
  }

  return {
    rows,
    open,
    change: (row, to) => joined(put(changes, row, to)),
    add: lines => joined(lines.reduce((all, line) => put(all, {}, line), [...changes])),
    edit(lines, untouched = likeness) {
      const { left, find: findRow } = finderIn(rows)
      const edited = lines
        .filter(to => !findRow(({ line }) => untouched.isSame(line, to)))
        .map(to => ({ ...findRow(({ line }) => untouched.isKin(line, to)), to }))
      const after = edited.reduce(
        (all, row) => put(all, row, row.on && untouched.isSame(row.on, row.to) ? row.on : row.to),
        [...changes],
      )
      return joined(left.reduce((all, row) => put(all, row), after))
    },
    decide({ change, now }, holds) {
      const decided = put(changes, { on: now, change }, holds ? change.to : now)
      // Should a line that has gone come again, it isn't charged besides what people keep of it.
      return holds && !now ? put(decided, { on: change.on }) : joined(decided)
    },
    dropOpen: () => changes.filter(change => !open.some(one => one.change === change)),
  }
}

/** What was done to `before` to make `after` of it, where only the two lists are known. */
export const changesBetween = <Line>(before: readonly Line[], after: readonly Line[], likeness: Likeness<Line>) =>
  withChanges(before, [], likeness).edit(after)
