// A list that is worked out, and what people did to it. Only their changes are kept: the list itself is asked for anew,
// and the changes are laid on top of whatever it is by then. Say that water costs 10, and somebody makes it 7:
// - By then it is 12: people decide whether their 7 holds (`open`).
// - Another water of 7 stood `beside` it, and one of 7 is left: that is the other one, so the line that was changed has gone.
// - Water isn't charged any more, and people keep their 7 all the same: it `outlives` its line, and holds should that come again.
// - There was no water, somebody has added 7, and then 10 is worked out: 7 alone is charged where it `standsForKind`, else both.

/** A line was changed (both), struck out (`on` alone) or added (`to` alone). */
export interface Change<Line> {
  /** The line as it was worked out then. */
  on?: Line
  to?: Line
  /** Those of its kind that stood beside it then: what is like them now isn't what has become of `on`. */
  beside?: readonly Line[]
  /** The line had gone, and people want `to` all the same. Should one come again, it isn't charged besides. */
  outlives?: boolean
}

/** How the lines of a list are known again. */
export interface Likeness<Line> {
  /** The same line, and as it was. */
  isSame(one: Line, other: Line): boolean
  /** The one may be what has become of the other. */
  isKin(one: Line, other: Line): boolean
  /** The line that was added stands for all of its kind, whatever is worked out by now. Otherwise it is one more. */
  standsForKind?(added: Change<Line>): boolean
  /** Nobody may change it, or have another one of its kind. What was done before holds again where it isn't fixed. */
  isFixed?(worked: Line): boolean
}

/** A line as people see it. */
export interface Row<Line> {
  line: Line
  /** What is worked out in its place; often nothing is where a line was added. */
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
  const holding = changes.filter(({ on, to = on }) => !fixed.some(line => isKin(line, to!)))
  const standsFor = (change: Change<Line>) =>
    change.to && !change.on && standsForKind(change) ? newest.filter(line => isKin(line, change.to!)) : []
  const covered = holding.flatMap(standsFor)

  const { left, find } = finderIn(newest.filter(line => !covered.includes(line)))
  const held = new Map<Line, Change<Line>>()
  const lost = holding.filter(change => {
    const line = change.on && find(one => isSame(one, change.on!))
    if (line) held.set(line, change)
    return change.on && !line
  })
  /** Where each that stood beside a changed line accounts for one, these are left. */
  function apartFrom(beside: readonly Line[] = []): readonly Line[] {
    const others = finderIn(newest)
    for (const line of beside) others.find(one => isSame(one, line))
    return others.left
  }
  const mayBe =
    ({ on, beside }: Change<Line>, others = apartFrom(beside)) =>
    (one: Line) =>
      isKin(one, on!) && others.includes(one)
  /** The lines that other changes are about by now. */
  const about = new Map<Change<Line>, Line>()
  const asked = lost.flatMap(change => {
    const others = apartFrom(change.beside)
    // The line has become what people made of it.
    const same = change.to && find(one => isSame(one, change.to!) && others.includes(one))
    if (same) about.set(change, same)
    return same ? [] : [{ change, now: find(mayBe(change)) }]
  })
  const open = asked
    // Of a line that was struck out and is gone, nothing is left to decide.
    .filter(({ change, now }) => now || (change.to && !change.outlives))
    .map(one => ({ ...one, isSure: !left.some(mayBe(one.change)) }))
  for (const { change, now, isSure } of open) if (now && isSure) about.set(change, now)

  const worked = newest.flatMap((on): Row<Line>[] => {
    if (covered.includes(on)) return []
    const change = held.get(on)
    if (!change) return [{ line: on, on }]
    return change.to ? [{ line: change.to, on, change }] : []
  })
  const gone = asked.flatMap(({ change, now }) => (now ? [] : change))
  /** What is charged though nothing like it is worked out. */
  const own = holding.filter(change => change.to && (!change.on || (change.outlives && gone.includes(change))))
  const rows = [...worked, ...own.map(change => ({ line: change.to!, on: standsFor(change)[0], change }))]

  const changeOf = (on: Line, to?: Line): Change<Line> => ({
    ...{ on, to },
    beside: newest.filter(one => one !== on && isKin(one, on)),
  })
  const replace = (change: Change<Line>, next: Change<Line>[]) =>
    changes.flatMap(one => (one === change ? next : [one]))

  return {
    rows,
    open,
    change({ on, change }, to) {
      if (on === to) return change ? replace(change, []) : [...changes]
      if (change && own.includes(change))
        return replace(change, to ? [{ ...change, to }] : standsFor(change).map(line => changeOf(line)))
      if (change) return replace(change, [changeOf(on!, to)])
      // Whoever changes the line itself has decided on it.
      return [...changes.filter(one => about.get(one) !== on), changeOf(on!, to)]
    },
    add(lines) {
      // Where there is none of its kind, it is the one that has gone or was struck out.
      const { find: findUnseen } = finderIn(
        holding.filter(change => (change.on && !change.to) || (gone.includes(change) && !own.includes(change))),
      )
      const again = lines.map(line =>
        rows.some(row => isKin(row.line, line)) ? undefined : findUnseen(({ on, to = on }) => isKin(to!, line)),
      )
      const made = lines.map((to, index): Change<Line> => {
        const change = again[index]
        return change ? { ...change, to, outlives: true } : { to, beside: newest.filter(line => isKin(line, to)) }
      })
      return [...changes.filter(change => !again.includes(change)), ...made]
    },
    edit: (lines, untouched = likeness) =>
      changesBetween(
        rows.map(({ line }) => line),
        lines,
        untouched,
      ).reduce<Change<Line>[]>(
        (after, { on, to }) => {
          const list = withChanges(newest, after, likeness)
          const row = list.rows.find(({ line }) => line === on)
          if (!row) return to ? list.add([to]) : after
          return list.change(row, to && row.on && untouched.isSame(row.on, to) ? row.on : to)
        },
        [...changes],
      ),
    decide({ change, now }, holds) {
      if (!holds) return replace(change, [])
      if (now) return replace(change, [changeOf(now, change.to)])
      const beside = newest.filter(line => isKin(line, change.on!))
      return replace(change, [{ ...change, beside, outlives: true }])
    },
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
