/*
 * Holds the state behind the fee-line editor. Depending on `task`, lines of the opener become
 * cards or stay in `elsewhere`, which still counts for subjects in use. Entries and chosen
 * subjects change the reactive copies, and whatever they trigger is collected in `pending`. A save
 * has to await `settled` before it reads `result`, or it could miss an answer that is still on its
 * way.
 */
import { computed, reactive, shallowRef } from 'vue'
import { written } from '@/components/form/putBack'
import { useAnswer } from '@/components/form/useLookup'
import { copyOf, update } from '@/core/copy'
import type { WithSubject } from '../api'
import type { FeeLinesInput, LineContext } from '../flows/editor'
import { pickFeeSubject, pickFeeSubjects } from '../flows/subjects'
import { askSubjects } from '../flows/subjectSource'
import { subjectsOf, type FeeSubject } from '../rules/subjects'

interface Card<Line> {
  /**
   * Identifies the card for `remove`, since the computed `cards` hands out new objects each time.
   */
  key: number
  line: Line
  stored?: Line
  /** How a new line began: until it is changed, it is nobody's work. */
  begun?: string
}

/** The lines on the editor's screen: copies, until `result` hands the opener's new list back. */
export function useFeeLines<Line extends WithSubject>({ editor, lines, task }: FeeLinesInput<Line>) {
  let keys = 0
  const cardOf = (line: Line, stored?: Line): Card<Line> => ({ key: keys++, line: reactive(line) as Line, stored })
  const blankCard = (line: Line): Card<Line> => ({ ...cardOf(line), begun: written(line) })

  function opened(stored: Line): Card<Line> {
    const line = copyOf(stored)
    editor.onOpen?.(line)
    return cardOf(line, stored)
  }

  // Adding shows no stored line, a position shows just that one, and `all` shows them all.
  const isOnScreen = (index: number) => task !== 'add' && (typeof task !== 'number' || task === index)
  const elsewhere = lines.filter((_, index) => !isOnScreen(index))
  const cards = shallowRef(
    task === 'add' ? [blankCard(editor.newLine(true))] : lines.filter((_, index) => isOnScreen(index)).map(opened),
  )

  const offered = useAnswer(options => askSubjects(editor.subjects, options))
  /** Some of them may be offered no more. */
  const picked = shallowRef<FeeSubject[]>([])
  const subjectOf = ({ feeSubjectId }: Line) =>
    [...picked.value, ...subjectsOf(offered.value?.data ?? [])].find(({ id }) => id === feeSubjectId)

  // Leaves out the card's own subject, so that it isn't disabled in its own sheet. Without a card,
  // those of all lines count.
  const takenBesides = (card?: Card<Line>) =>
    [...elsewhere, ...cards.value.filter(other => other !== card).map(({ line }) => line)].flatMap(
      ({ feeSubjectId }) => feeSubjectId || [],
    )
  const choiceFor = (card?: Card<Line>) => ({
    ...editor.subjects,
    disabled: [...(editor.subjects?.disabled ?? []), ...(editor.subjects?.unique ? takenBesides(card) : [])],
  })

  /** What an entry leads to may have to be asked for; a save waits for it. */
  const pending: unknown[] = []
  const columnsOf = (card: Card<Line>) =>
    editor
      .columns(card.line, contextOf(card))
      .map(column => ({ ...column, cb: (line: Line, before: unknown) => void pending.push(column.cb?.(line, before)) }))

  function take({ line }: Card<Line>, subject: FeeSubject) {
    // Has to be looked up before the update overwrites the id.
    const before = subjectOf(line)
    picked.value = [...picked.value, subject]
    update<WithSubject>(line, { feeSubjectId: subject.id, feeSubjectName: subject.name })
    pending.push(editor.onSubject?.(line, subject, before))
  }

  const contextOf = (card: Card<Line>): LineContext<Line> => ({
    subject: subjectOf(card.line),
    stored: card.stored,
    taken: takenBesides(card),
    async chooseSubject() {
      const subject = await pickFeeSubject(card.line.feeSubjectId, choiceFor(card))
      if (subject && subject.id !== card.line.feeSubjectId) take(card, subject)
    },
  })

  async function add() {
    const previous = cards.value.at(-1)?.line
    // The line above is handed over so that a new one can continue from it.
    if (!editor.addsSeveral) return void (cards.value = [...cards.value, blankCard(editor.newLine(false, previous))])
    const chosen = (await pickFeeSubjects([], choiceFor())) ?? []
    const fresh = chosen.map(() => cardOf(editor.newLine(false)))
    fresh.forEach((card, index) => take(card, chosen[index]!))
    // A line that nobody has touched would only stand in the way of the save.
    const blank = JSON.stringify(editor.newLine(true))
    // Untouched lines go only if something was chosen; closing the sheet without a choice leaves
    // the cards as they are.
    cards.value = [...cards.value.filter(({ line }) => !fresh.length || JSON.stringify(line) !== blank), ...fresh]
  }

  function result(): Line[] {
    const edited = cards.value.map(card => {
      // Copied once more, so that `onSave` changes nothing on the screen if the save fails and the
      // user goes on.
      const line = copyOf(card.line)
      editor.onSave?.(line, contextOf(card))
      return line
    })
    // With lines a, b, c and task 1, cards b and d give a, b, d, c; without any card, b is
    // dropped.
    return typeof task === 'number' ? lines.toSpliced(task, 1, ...edited) : [...elsewhere, ...edited]
  }

  return {
    /** The lines with their places in the opener's list, as a draft keeps them. */
    entered: {
      // Stored lines have no `begun` and so are kept even when unchanged; new ones are kept once
      // they differ from their beginning.
      get cards() {
        return cards.value
          .filter(({ line, begun }) => written(line) !== begun)
          .map(({ line, stored }) => ({ line, place: stored && lines.indexOf(stored) }))
      },
      // An empty draft leaves the opening cards alone. Restored new lines get no `begun`, so they
      // count as entered from now on.
      set cards(kept: { line: Line; place?: number }[]) {
        if (kept.length)
          cards.value = kept.map(({ line, place }) => cardOf(line, place === undefined ? undefined : lines[place]))
      },
    },
    cards: computed(() => cards.value.map(card => ({ ...card, columns: columnsOf(card) }))),
    add,
    remove: (key: number) => (cards.value = cards.value.filter(card => card.key !== key)),
    // Empties the list while waiting, so nothing is awaited twice; a rejected entry doesn't reject
    // the whole.
    settled: () => Promise.allSettled(pending.splice(0)),
    result,
  }
}
