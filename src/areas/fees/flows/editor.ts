import type { Ref } from 'vue'
import type { Column } from '@/components/configured/columns'
import { written } from '@/components/form/putBack'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import type { WithSubject } from '../api'
import type { FeeSubject } from '../rules/subjects'
import type { aliases } from '../screens'
import type { SubjectChoice } from './subjectSource'

/** What the editor knows of a line besides its fields. */
export interface LineContext<Line> {
  /** Undefined while none is chosen, or the subjects haven't come. */
  subject: FeeSubject | undefined
  /** The line as it came; undefined for a new one. */
  stored: Line | undefined
  /** The subjects of all other lines, on the screen or not. */
  taken: string[]
  /** Opens the sheet of subjects for this line. */
  chooseSubject(): void
}

/** One variant of the fee-line editor. */
export interface FeeEditor<Line extends WithSubject> {
  route?: keyof typeof aliases
  /** While adding, while changing a line, and while changing them all. */
  titles: [adding: string, changing: string | ((line: Line) => string), all?: string]
  addText?: string
  /** Which list it is, where a form has several of the same kind. */
  place?: string | number
  /** A further line is only added once those on the screen are complete. */
  checksBeforeAdding?: boolean
  /** While one line is changed, further ones can be added after it. */
  addsWhileChanging?: boolean
  /** Further lines begin with a choice of several subjects. */
  addsSeveral?: boolean
  /** There is always a line: the last one can't be removed. */
  keepsOne?: boolean
  subjects?: SubjectChoice & {
    /** No two lines have the same. */
    unique?: boolean
  }
  /** `isFirst`: the line that the screen opens with. `previous`: the one above it. */
  newLine(isFirst: boolean, previous?: Line): Line
  /** The rows of a line, in the order in which they are drawn and checked. */
  columns(line: Line, context: LineContext<Line>): Column<Line>[]
  /** What follows from a subject that was just chosen; the line holds its id and name already. */
  onSubject?(line: Line, subject: FeeSubject, before: FeeSubject | undefined): unknown
  /** Changes the copy of a line on its way in, and on its way out. */
  onOpen?(line: Line): void
  onSave?(line: Line, context: LineContext<Line>): void
}

export interface FeeLinesInput<Line extends WithSubject = WithSubject> {
  editor: FeeEditor<Line>
  /** The opener's whole list. */
  lines: readonly Line[]
  /** A position: that line is changed. */
  task: 'add' | 'all' | number
  /** Sends the new list; the screen stays unless it answers true. */
  save?(lines: Line[]): Promise<boolean>
}

async function openEditor<Line extends WithSubject>(input: FeeLinesInput<Line>) {
  const route = input.editor.route ?? 'pages/contract/tenant/addExpenseAccount'
  return (await open(route, {}, input as unknown as FeeLinesInput)) as Line[] | undefined
}

// Each answers the opener's whole new list, or undefined when the user went back. `lines` itself is never changed.

export const addFeeLines = <Line extends WithSubject>(
  editor: FeeEditor<Line>,
  lines: readonly Line[],
  save?: FeeLinesInput<Line>['save'],
) => openEditor({ editor, lines, task: 'add', save })

export async function changeFeeLine<Line extends WithSubject>(
  editor: FeeEditor<Line>,
  lines: readonly Line[],
  index: number,
  save?: FeeLinesInput<Line>['save'],
) {
  if (lines[index]) return openEditor({ editor, lines, task: index, save })
  toast('费用信息不存在')
}

/** All lines at once; with `save` the screen itself sends them. */
export const editFeeLines = <Line extends WithSubject>(
  editor: FeeEditor<Line>,
  lines: readonly Line[],
  save?: FeeLinesInput<Line>['save'],
) => openEditor({ editor, lines, task: 'all', save })

/** Changes a line of a form, or without `index` adds some. Lines may come, go or change while the editor is open. */
export async function editRows<Line extends WithSubject>(lines: Ref<Line[]>, editor: FeeEditor<Line>, index?: number) {
  const before = lines.value
  if (index === undefined) {
    const after = await addFeeLines(editor, before)
    if (after) lines.value = [...lines.value, ...after.slice(before.length)]
    return
  }
  const line = before[index]!
  const after = await changeFeeLine(editor, before, index)
  const edited = after?.slice(index, after.length - (before.length - index - 1))
  if (!edited || written(edited) === written([line])) return
  const tests = [(one: Line) => written(one) === written(line), (one: Line) => one.feeSubjectId === line.feeSubjectId]
  const place = tests.map(is => lines.value.findIndex(is)).find(found => found >= 0)
  lines.value = lines.value.toSpliced(place ?? lines.value.length, 1, ...edited)
}
