import { FeeDirection } from '@/areas/bills/codes'
import type { Column, FieldOf } from '@/components/configured/columns'
import { turnTo } from '@/components/form/turnTo'
import { update } from '@/core/copy'
import { formatDate, type DateValue } from '@/core/date'
import { toast } from '@/core/feedback'
import type { WithSubject } from '../api'
import { PayCycle } from '../codes'
import type { LineContext } from './editor'

// The rows that the variants of the fee-line editor are made of. What a variant says in `own` comes last.

type Own<Line> = Partial<Column<Line>>

export const subjectColumn = <Line extends WithSubject>(
  context: LineContext<Line>,
  own: Own<Line> = {},
): Column<Line> => ({
  prop: 'feeSubjectId',
  name: '费用科目',
  type: 'link',
  text: line => line.feeSubjectName ?? '',
  required: true,
  message: '请选择费用科目',
  click: context.chooseSubject,
  ...own,
})

export const directionColumn = <Line extends { feeDirection?: number }>(own: Own<Line> = {}): Column<Line> => ({
  prop: 'feeDirection',
  name: '收支类型',
  type: 'choice',
  options: [
    { id: FeeDirection.receive, name: '收入' },
    { id: FeeDirection.pay, name: '支出' },
  ],
  ...own,
})

export const cycleColumn = <Line extends { periodMonth?: number }>(own: Own<Line>): Column<Line> => ({
  prop: 'periodMonth',
  name: '支付方式',
  type: 'picker',
  required: true,
  message: '请选择支付方式',
  ...own,
})

/**
 * Some subjects are paid once, whatever was chosen for the fee before. After a slip to one of them, that holds again;
 * where nothing was chosen, it stays so. `terms`: what else they fix.
 */
export function payOnce<Line extends { periodMonth?: number }>(
  line: Line,
  was: boolean,
  is: boolean,
  terms?: Partial<Line>,
): void {
  if (was === is) return
  turnTo<{ periodMonth?: number }>(line, was, is, { periodMonth: PayCycle.once, ...terms })
  line.periodMonth ??= PayCycle.once
}

export const amountColumn = <Line>(prop: FieldOf<Line>, own: Own<Line> = {}): Column<Line> => ({
  prop,
  name: '金额',
  type: 'money',
  required: true,
  message: '请输入金额',
  ...own,
})

export const percentColumn = <Line extends { percent?: number | null }>(own: Own<Line> = {}): Column<Line> => ({
  prop: 'percent',
  name: '租金百分比',
  type: 'number',
  unit: '%',
  limits: { dot: 3, max: 100, tooLarge: '百分比只能在0-100之间' },
  required: true,
  message: '请输入租金百分比',
  ...own,
})

export const commentColumn = <Line extends { comment?: string }>(own: Own<Line> = {}): Column<Line> => ({
  prop: 'comment',
  name: '费用备注',
  type: 'textarea',
  maxlength: 100,
  ...own,
})

const REVERSED = '开始日期不能大于结束日期'

/** The two ends of a period. A day that crosses the other end empties that one; with `keepsBegin`, always the last day. */
export function periodColumns<Line>(
  [begin, end]: [FieldOf<Line>, FieldOf<Line>],
  both: Own<Line> = {},
  [ofBegin, ofEnd]: [Own<Line>, Own<Line>] = [{}, {}],
  { keepsBegin = false } = {},
): Column<Line>[] {
  const emptying = (emptied: FieldOf<Line>) => (line: Line) => {
    const [first, last] = [begin, end].map(prop => formatDate(line[prop] as DateValue | undefined))
    if (!first || !last || first <= last) return
    toast(REVERSED)
    update(line as object, { [emptied]: undefined })
  }
  return [
    { prop: begin, name: '费用周期开始日期', type: 'date', required: true, cb: emptying(end), ...both, ...ofBegin },
    {
      prop: end,
      name: '费用周期结束日期',
      type: 'date',
      required: true,
      cb: emptying(keepsBegin ? end : begin),
      ...both,
      ...ofEnd,
    },
  ]
}
