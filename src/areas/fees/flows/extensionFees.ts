import { FeeDirection } from '@/areas/bills/codes'
import { formatDay } from '@/core/date'
import type { Fen } from '@/core/money'
import type { WithSubject } from '../api'
import { amountColumn, directionColumn, periodColumns, subjectColumn } from './columns'
import type { FeeEditor } from './editor'
import { dayLimits, incomplete } from './settlementLines'

/** What is charged for the days by which a contract is extended. Days are "YYYY-MM-DD". */
export interface ExtensionFee extends WithSubject {
  amount?: Fen | null
  feeDirection: number
  feeBeginTime?: string
  feeEndTime?: string
  /** The lines that are due on one day make one bill. */
  payDate: string
  detailComment: string
  billComment: string
}

const spanText = (begin: string, end: string) => `${formatDay(begin)}-${formatDay(end)}`

type Span = readonly [begin: string, end: string]

/**
 * What is charged for the whole extension still is once that begins or ends on another day. The remarks of all fees name
 * the extension's days. True where the amount was typed for other days.
 */
export function followSpan(fee: ExtensionFee, before: Span, now: Span): boolean {
  // Before the last day is chosen, its text would be found within other days.
  if (!before.every(Boolean)) return false
  for (const comment of ['detailComment', 'billComment'] as const)
    fee[comment] = fee[comment].replace(spanText(...before), spanText(...now))
  if (fee.feeBeginTime !== before[0] || fee.feeEndTime !== before[1]) return false
  if (fee.payDate === before[0]) fee.payDate = now[0]
  ;[fee.feeBeginTime, fee.feeEndTime] = now
  return before.join() !== now.join()
}

const isUsualRemark = (comment = '') => /^([\d.]*-[\d.]*合同延期产生的.*费用)?$/.test(comment)

export function extensionFeeEditor(begin: string, end: string): FeeEditor<ExtensionFee> {
  const remark = (subject = '') => `${spanText(begin, end)}合同延期产生的${subject}费用`
  return {
    route: 'pages/contractSubcontract/contract/addExtensionFee',
    titles: ['添加费用', '修改费用'],
    addText: '继续添加费用',
    newLine: (_isFirst, previous) => ({
      feeDirection: FeeDirection.receive,
      feeBeginTime: begin,
      feeEndTime: end,
      payDate: previous?.payDate ?? begin,
      detailComment: remark(),
      billComment: remark(),
    }),
    onSubject(line, { name }) {
      if (isUsualRemark(line.detailComment)) line.detailComment = remark(name)
    },
    columns: (_line, context) => [
      directionColumn(),
      subjectColumn(context, { name: '费用类型', ...incomplete }),
      amountColumn('amount', incomplete),
      ...periodColumns<ExtensionFee>(['feeBeginTime', 'feeEndTime'], { ...incomplete, ...dayLimits() }),
      { prop: 'payDate', name: '应收付日期', type: 'date', required: true, ...incomplete, ...dayLimits() },
      { prop: 'detailComment', name: '费用备注', type: 'textarea', maxlength: 100 },
    ],
  }
}
