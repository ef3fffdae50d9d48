import { FeeDirection } from '@/areas/bills/codes'
import type { Day } from '@/core/endpoint'
import { addMonthsWithinMonth, formatDay, getNowDay, type DateValue } from '@/core/date'
import type { Fen } from '@/core/money'
import { storage } from '@/core/storage'
import type { WithSubject } from '../api'
import { CLEANING_FEE, FeeBearer } from '../codes'
import { allRights, type LineRights } from '../rules/lineRights'
import { amountColumn, commentColumn, directionColumn, periodColumns, subjectColumn } from './columns'
import type { FeeEditor } from './editor'

// The editors for the lines that settle an ending. A line keeps whatever else its record holds.

/** A line of a contract's end. */
export interface QuitFeeLine extends WithSubject {
  amount?: Fen | null
  beginDate?: Day
  endDate?: Day
  feeDirection: number
  comment?: string
  /** False: somebody has added it. A line that the system has made may not say so. */
  systemFul?: boolean
  /** Direction and subject are fixed. */
  unchangeable?: number | boolean
}

export interface CheckOutLine extends WithSubject {
  feeAmount?: Fen | null
  beginTime?: Day
  endTime?: Day
  feeDirection: number
  feeBearer?: number
  /** 1: settled now. */
  isOccur?: number
  fromSys?: boolean | number
}

export const incomplete = { message: '请填写完整的其他费用!' }
const SETTLING = '退租费用清算'

export const dayLimits = () => ({
  start: addMonthsWithinMonth(getNowDay(), -10 * 12),
  end: addMonthsWithinMonth(getNowDay(), 20 * 12),
})

/** Locks a row with this reason; none leaves it free. */
const lockedFor = (lockedTip: string | false | undefined, isLocked = Boolean(lockedTip)) => ({
  disabled: isLocked,
  lockedTip: lockedTip || undefined,
})

const GENERATED_TIP = '退租自动生成的费用不支持修改!'

function directionLock({ addList }: LineRights) {
  const tips = { [FeeDirection.receive]: '不支持添加支出账单!', [FeeDirection.pay]: '不支持添加收入账单!' }
  return lockedFor(addList.length === 1 && tips[addList[0]!], addList.length < 2)
}

const quitRemark = (quiteDate: DateValue | undefined, { feeSubjectName }: WithSubject) =>
  formatDay(quiteDate) + SETTLING + (feeSubjectName ? `"${feeSubjectName}"` : '')

/** A remark as `quitRemark` writes it, perhaps for another day; anything else was typed. */
const isQuitRemark = (comment: string) => new RegExp(`^[\\d.]*${SETTLING}(".*")?$`).test(comment)

function reductionRemark(addresses: readonly string[], { feeSubjectName = '', feeDirection }: QuitFeeLine): string {
  const what = feeSubjectName + (feeDirection === FeeDirection.receive ? '收款' : '付款')
  return `${storage.get<string>('accountName') ?? ''}于${formatDay(getNowDay())}操作“${addresses.join('，')}”缩租，新增${what}`
}

const isReductionRemark = (comment: string) => /^.*于[\d.]+操作“.*”缩租，新增.*[收付]款$/.test(comment)

/** The line is for something else now, and so is its remark, unless somebody has typed one. */
function followUp(line: QuitFeeLine, remark: (line: QuitFeeLine) => string): void {
  const { comment = '', systemFul } = line
  if (!comment || systemFul !== false || isQuitRemark(comment) || isReductionRemark(comment))
    line.comment = remark(line)
}

const newQuitLine = (feeDirection: number) => ({ feeDirection, beginDate: getNowDay(), endDate: getNowDay() })

export interface QuitLineOptions {
  operate?: LineRights
  quiteDate?: DateValue
  /** The subjects that this kind of quit doesn't offer. */
  hidden?: readonly string[]
  /** In a reduction: the houses that leave. */
  leavingAddresses?: readonly string[]
  /** The line that is changed, as it was worked out. */
  worked?: QuitFeeLine
}

/** The tenant's lines of a quit or a reduction. */
export function quitLineEditor(options: QuitLineOptions = {}): FeeEditor<QuitFeeLine> {
  const { operate = allRights, quiteDate, hidden, leavingAddresses } = options
  const usualRemark = (line: QuitFeeLine) => quitRemark(quiteDate, line)
  const remark = (line: QuitFeeLine) => (leavingAddresses ? reductionRemark(leavingAddresses, line) : usualRemark(line))
  const writeRemark = (line: QuitFeeLine) => followUp(line, remark)
  const { addList } = operate
  const direction = leavingAddresses && addList.includes(FeeDirection.pay) ? FeeDirection.pay : addList[0]

  return {
    titles: ['添加费用', '修改费用'],
    addText: '继续添加费用',
    subjects: { hidden },
    newLine() {
      const line = { ...newQuitLine(direction ?? FeeDirection.receive), systemFul: false }
      return { ...line, comment: remark(line) }
    },
    onOpen(line) {
      line.comment ||= usualRemark(line)
    },
    onSubject: writeRemark,
    columns(line, context) {
      const { stored } = context
      const first = options.worked ?? stored
      const cleaning = stored?.comment?.includes(CLEANING_FEE) && `${CLEANING_FEE}不支持修改!`
      const generated = line.systemFul && !operate.edit && GENERATED_TIP
      const kind = lockedFor(cleaning || generated, Boolean(cleaning || generated || line.unchangeable))
      // A line that the system has left without an amount is there to be filled in, and put right.
      const figures = lockedFor(cleaning || (Boolean(first?.amount) && generated))
      return [
        directionColumn({
          ...(kind.disabled || line.systemFul ? kind : directionLock(operate)),
          cb: leavingAddresses && writeRemark,
        }),
        subjectColumn(context, { name: '费用类型', ...incomplete, ...kind }),
        amountColumn('amount', { ...incomplete, ...figures }),
        ...periodColumns<QuitFeeLine>(['beginDate', 'endDate'], {
          ...incomplete,
          ...dayLimits(),
          ...(first?.beginDate && first.endDate ? figures : {}),
        }),
        commentColumn(lockedFor(cleaning)),
      ]
    },
  }
}

/** The owner's lines of a tenant's quit: only amount and remark can be changed. */
export function ownerShareEditor(): FeeEditor<QuitFeeLine> {
  const fixed = { disabled: true, required: false }
  return {
    route: 'pages/contractSubcontract/tenant/addExpenseAccountOwnerInTenant',
    titles: ['查看费用', '查看费用'],
    newLine: () => newQuitLine(FeeDirection.pay),
    columns: (_line, context) => [
      directionColumn(fixed),
      subjectColumn(context, { name: '费用类型', ...fixed }),
      amountColumn('amount', incomplete),
      ...periodColumns<QuitFeeLine>(['beginDate', 'endDate'], fixed),
      commentColumn(),
    ],
  }
}

/** The lines of an owner's quit. */
export function ownerQuitLineEditor(quiteDate?: DateValue): FeeEditor<QuitFeeLine> {
  const remark = (line: WithSubject) => quitRemark(quiteDate, line)
  return {
    route: 'pages/ownerContract/addExpenseAccount',
    titles: ['添加费用', line => line.feeSubjectName ?? '修改费用'],
    addText: '继续添加费用',
    newLine: () => ({ ...newQuitLine(FeeDirection.receive), systemFul: false, amount: 0, comment: remark({}) }),
    onOpen(line) {
      // The day of the quit may have changed since.
      if (!line.comment || isQuitRemark(line.comment)) line.comment = remark(line)
    },
    onSubject: line => followUp(line, remark),
    columns: (_line, context) => [
      directionColumn(),
      subjectColumn(context, { name: '费用类型', ...incomplete }),
      amountColumn('amount', incomplete),
      ...periodColumns<QuitFeeLine>(['beginDate', 'endDate'], {
        ...incomplete,
        ...dayLimits(),
        // What the system has left without a period can stay so.
        required: !context.stored || Boolean(context.stored.beginDate && context.stored.endDate),
      }),
      commentColumn(),
    ],
  }
}

/** The lines of a check-out. */
export function checkOutLineEditor({ operate = allRights } = {}): FeeEditor<CheckOutLine> {
  return {
    route: 'pages/checkin/addExpenseAccount',
    titles: ['添加费用', '修改费用'],
    addText: '继续添加费用',
    newLine: () => ({
      beginTime: getNowDay(),
      endTime: getNowDay(),
      feeBearer: FeeBearer.occupant,
      isOccur: 0,
      feeDirection: operate.addList[0] ?? FeeDirection.receive,
    }),
    columns(line, context) {
      const generated = lockedFor(Boolean(line.fromSys) && !operate.edit && GENERATED_TIP)
      const { stored } = context
      return [
        directionColumn(line.fromSys ? generated : directionLock(operate)),
        subjectColumn(context, { name: '费用类型', ...incomplete, ...generated }),
        amountColumn('feeAmount', incomplete),
        ...periodColumns<CheckOutLine>(['beginTime', 'endTime'], {
          ...incomplete,
          ...dayLimits(),
          required: !stored || Boolean(stored.beginTime && stored.endTime),
        }),
      ]
    },
  }
}
