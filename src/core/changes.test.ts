/*
 * Checks that people's changes to a list of lines survive newer answers of that list.
 * `withChanges` lays the changes on the newest lines and gives `rows`, which are shown, and
 * `open`, the changes that no longer fit and wait for a decision. Its methods answer the next list
 * of changes, which is laid on again before another step. Lines are written as words such as r20,
 * and `play` runs whole stories of such steps.
 */
import { expect, it } from 'vitest'
import { changesBetween, withChanges, type Change, type Likeness } from './changes'

type Line = { of: string; amount: number }
/**
 * r20 and r30 are kin but not the same, so the cases also show which of two kindred lines a change
 * belongs to.
 */
const likeness = {
  isSame: (one: Line, other: Line) => one.of === other.of && one.amount === other.amount,
  isKin: (one: Line, other: Line) => one.of === other.of,
}
/**
 * The first letter is the kind and the rest the amount. Empty text needs its own branch, because
 * splitting it gives one empty word and so a line without a kind.
 */
const lines = (text: string): Line[] =>
  text ? text.split(' ').map(word => ({ of: word[0]!, amount: Number(word.slice(1)) })) : []
const written = (list: readonly { line: Line }[]) => list.map(({ line }) => line.of + line.amount).join(' ')

/** Rent is changed from 20 to 15, the penalty struck out, and damage of 8 added. */
function changed(newest: Line[]): Change<Line>[] {
  // Each step starts from the changes so far, laid on the same lines; the answer of the last step
  // holds all three.
  const list = (changes: Change<Line>[]) => withChanges(newest, changes, likeness)
  const first = list([])
  const second = list(first.change(first.rows[0]!, { of: 'r', amount: 15 }))
  return list(second.change(second.rows[2]!)).add([{ of: 'd', amount: 8 }])
}

// The columns are the newest lines, the rows shown and what is open, "-" standing for a line that
// is gone. The rent was changed on r20: when r25 comes instead, r25 is shown and the change is
// open, but when r15 comes, the change is already met and nothing is asked.
it.each([
  ['the same lines', 'r20 r30 p17', 'r15 r30 d8', ''],
  ['another order', 'p17 r30 r20', 'r30 r15 d8', ''],
  ['a line that has come', 'r20 r30 p17 w3', 'r15 r30 w3 d8', ''],
  ['another rent', 'r25 r30 p17', 'r25 r30 d8', 'r25'],
  ['the rent that was agreed', 'r15 r30 p17', 'r15 r30 d8', ''],
  ['a rent that is gone', 'r30 p17', 'r30 d8', '-'],
  ['another penalty', 'r20 r30 p34', 'r15 r30 p34 d8', 'p34'],
  ['no penalty', 'r20 r30', 'r15 r30 d8', ''],
])('lays changes on %s', (_, newest, rows, open) => {
  const list = withChanges(lines(newest), changed(lines('r20 r30 p17')), likeness)
  expect(written(list.rows)).toBe(rows)
  expect(list.open.map(({ now }) => (now ? now.of + now.amount : '-')).join(' ')).toBe(open)
})

// A change that holds wins over the newest line, and one that doesn't gives way to it. If its line
// is gone, as in the last case, r15 comes back behind its kin r30.
it.each([
  ['r25 r30 p17', true, 'r15 r30 d8'],
  ['r25 r30 p17', false, 'r25 r30 d8'],
  ['r30 p17', true, 'r30 r15 d8'],
])('goes on from %s with a change that holds: %s', (text, holds, rows) => {
  const list = withChanges(lines(text), changed(lines('r20 r30 p17')), likeness)
  const decided = withChanges(lines(text), list.decide(list.open[0]!, holds), likeness)
  expect([written(decided.rows), decided.open]).toEqual([rows, []])
  // With a single open change, dropping all that is open equals deciding against that one.
  if (!holds) expect(list.dropOpen()).toEqual(list.decide(list.open[0]!, holds))
})

it.each<[string, string, Line | undefined, string, string]>([
  ['changed again', 'r25 r30 p17', { of: 'r', amount: 18 }, 'r18 r30 d8', ''],
  ['struck out', 'r25 r30 p17', undefined, 'r30 d8', ''],
  ['changed from what had been agreed', 'r15 r30 p17', { of: 'r', amount: 18 }, 'r18 r30 d8', ''],
])('asks nothing more about a line that was %s', (_, newest, to, rows, open) => {
  const list = withChanges(lines(newest), changed(lines('r20 r30 p17')), likeness)
  // Parsed anew, so the result can't depend on the lines being the same objects.
  const again = lines(newest)
  const next = withChanges(again, list.change(list.rows[0]!, to), likeness)
  expect(written(next.rows)).toBe(rows)
  expect(next.open.map(({ now }) => now && now.of + now.amount).join(' ')).toBe(open)
})

it('forgets a change that is taken back', () => {
  const newest = lines('r20')
  const first = withChanges(newest, [], likeness)
  const second = withChanges(newest, first.change(first.rows[0]!, { of: 'r', amount: 15 }), likeness)
  // `on` is the line beneath the change, here r20; changing r15 back to it leaves no change at
  // all.
  expect(second.change(second.rows[0]!, second.rows[0]!.on)).toEqual([])
})

it('finds out what was changed from two lists', () => {
  const [before, after] = [lines('r20 r30 p17'), lines('r30 r15 d8')]
  // r30 is matched as unchanged although it now comes first, so r20 became r15. The rows keep the
  // order of the list before.
  expect(written(withChanges(before, changesBetween(before, after, likeness), likeness).rows)).toBe('r15 r30 d8')
})

/**
 * An amount of 99 marks a fixed line. The change to w7 is then neither shown nor asked about, but
 * it applies again once w10 is back.
 */
const oneOfAKind = { ...likeness, standsForKind: () => true, isFixed: ({ amount }: Line) => amount === 99 }

/** "r20>r15" changes a line, "r20>" strikes it out, "+d8" adds one, "= r25" is the next answer. */
function play(story: string, like: Likeness<Line>, isWhole: boolean) {
  let newest: Line[] = []
  let changes: Change<Line>[] = []
  for (const step of story.split(', ')) {
    const list = withChanges(newest, changes, like)
    const shown = list.rows.map(({ line }) => line)
    // "+d8" gives an empty `from` and "r20>" an empty `to`; the other steps don't match and leave
    // both undefined.
    const [, from, to] = /^(.*)[>+](.*)$/.exec(step) ?? []
    const index = shown.findIndex(line => line.of + line.amount === from)
    if (step.startsWith('= ')) newest = lines(step.slice(2))
    else if (step === 'keep' || step === 'drop') changes = list.decide(list.open[0]!, step === 'keep')
    else if (isWhole) changes = list.edit(shown.toSpliced(from ? index : shown.length, 1, ...lines(to!)))
    else changes = from ? list.change(list.rows[index]!, lines(to!)[0]) : list.add(lines(to!))
  }
  const { rows, open } = withChanges(newest, changes, like)
  const asked = open.map(({ now }) => (now ? now.of + now.amount : 'nothing')).join(' ')
  return written(rows) + (asked && ` ? ${asked}`)
}

// The third column is given only where `oneOfAKind` leads to other rows.
it.each([
  ['= w10 n5, w10>w7, = w10 n5 d3', 'w7 n5 d3'],
  ['= w10 n5, w10>w7, = w12 n5', 'w12 n5 ? w12'],
  ['= w10 n5, w10>w7, = w12 n5, w12>w8', 'w8 n5'],
  // Gone, and there again, while something else is changed.
  ['= w10 n5, w10>, = n5, n5>n6, = w10 n5', 'n6'],
  ['= w10 n5, w10>w7, = w7 n5, n5>n6, = w10 n5', 'w7 n6'],
  ['= w10 n5, w10>w7, = n5, n5>n6, = w10 n5', 'w7 n6'],
  // Gone, and people want it all the same.
  ['= w10 n5, w10>w7, = n5', 'n5 ? nothing'],
  ['= w10 n5, w10>w7, = n5, keep', 'n5 w7'],
  ['= w10 n5, w10>w7, = n5, keep, = w10 n5', 'n5 w7', 'w7 n5'],
  ['= w10 n5, w10>w7, = n5, keep, w7>w8, = w10 n5', 'n5 w8', 'w8 n5'],
  ['= w10 n5, w10>w7, = n5, keep, w7>, = w10 n5', 'n5'],
  ['= w10 n5, w10>w7, = n5, +d3', 'n5 d3 ? nothing'],
  // Struck out, and added again by hand.
  ['= w10 n5, w10>, +w8', 'w8 n5'],
  ['= w10 n5, w10>, +w8, = w12 n5', 'w12 n5 ? w12'],
  ['= w10 n5, w10>, +w8, = w12 n5, keep', 'w8 n5'],
  ['= w10 n5, w10>, +w8, = w12 n5, drop', 'w12 n5'],
  ['= w10 w4 n5, w10>, +w8, = w12 w4 n5, drop', 'w12 w4 n5 w8'],
  ['= w10 n5, w10>, = n5, +w8, = w10 n5', 'n5 w8'],
  // Alike.
  ['= w10 w7, w10>w7, = w7 w7', 'w7 w7'],
  ['= w10 w4, w10>w7, = w4', 'w4 ? nothing'],
  ['= n5, +w7, = w10 n5', 'w10 n5 w7', 'w7 n5'],
  ['= n5, +w7, = w10 n5, w7>', 'w10 n5', 'n5'],
  // Fixed for a while.
  ['= w10 n5, w10>w7, = w99 n5', 'w99 n5 ? w99', 'w99 n5'],
  ['= w10 n5, w10>w7, = w99 n5, n5>n6, = w10 n5', 'w7 n6'],
  ['= n5, +w7, = w99 n5', 'w99 n5 w7', 'w99 n5'],
])('charges each fee once, as people want it: %s', (story, rows, ofAKind = rows) => {
  for (const isWhole of [false, true]) {
    expect(play(story, likeness, isWhole)).toBe(rows)
    // Stories with two w lines side by side are left out here, since `oneOfAKind` lets one line
    // stand for its kind.
    if (!/w\d+ w/.test(story)) expect(play(story, oneOfAKind, isWhole)).toBe(ofAKind)
  }
})

// Were they two changes, w8 would still be there after the drop.
it('takes what was added first and struck out then for one change, too', () =>
  expect(play('= w10 n5, +w8, w10>, = w12 n5, drop', likeness, false)).toBe('w12 n5'))
