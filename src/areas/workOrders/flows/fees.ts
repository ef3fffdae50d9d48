import { amountColumn, subjectColumn } from '@/areas/fees/flows/columns'
import type { FeeEditor } from '@/areas/fees/flows/editor'
import { lazy } from '@/components/common/lazy'
import type { Column } from '@/components/configured/columns'
import { notice, openPopup } from '@/components/overlay/dialogs'
import { update } from '@/core/copy'
import { formatPeriod, getDayStartTimestamp } from '@/core/date'
import { toast } from '@/core/feedback'
import type { ExpenseItem, Finisher, Payee } from '../api/records'
import { Undertaker, type JobKind } from '../codes'
import type { FeeStage } from '../rules/decisions'
import { isPaidOut, payeeOf, payeeText, payeeToKeep, undertakers, undertakerTips, withPeriod } from '../rules/fees'
import { kinds } from '../rules/kinds'

const FeePaymentPopup = lazy(() => import('../components/FeePaymentPopup.vue'))
const FeePeriodPopup = lazy(() => import('../components/FeePeriodPopup.vue'))

const ADVANCE =
  '勾选表示该费用由公司先支付给供应商或工人，之后再向租客、业主或入住人收回。符合结算条件时，系统会在[供应商结账]生成待付账单。'

/** Asks for the payee of a line and writes it in; false when the user gave up. */
export async function choosePayee(kind: JobKind, line: Payee, finisher: Finisher): Promise<boolean> {
  const payee = await openPopup(FeePaymentPopup, { payee: payeeOf(line, finisher), role: kinds[kind].job.finisher })
  if (payee) update<Payee>(line, payeeToKeep(payee, finisher))
  return !!payee
}

export const payeeColumn = <Line extends Payee>(kind: JobKind, finisher: Finisher, isShow: boolean): Column<Line> => ({
  prop: 'payName',
  name: '收款人',
  type: 'link',
  isShow,
  text: line => payeeText(payeeOf(line, finisher)),
  click: line => choosePayee(kind, line, finisher),
})

const periodColumn: Column<ExpenseItem> = {
  prop: 'beginTime',
  name: '费用周期',
  type: 'link',
  required: true,
  text: line => formatPeriod(line.beginTime, line.endTime, { separator: ' - ' }),
  async click(line) {
    update(line, await openPopup(FeePeriodPopup, { beginTime: line.beginTime, endTime: line.endTime }))
  },
}

/**
 * The editor of an order's fees. What the company pays goes to the `finisher` unless somebody else is named; whoever else
 * bears a fee is found by the order's house.
 */
export function orderFeeEditor(
  kind: JobKind,
  stage: FeeStage,
  finisher: Finisher,
  hasHouse: boolean,
): FeeEditor<ExpenseItem> {
  const isOccupantLeftOut = kind === 'distribution' && stage === 'acceptance'
  return {
    route: 'pages/workorder/addCost',
    titles: ['添加费用项', '编辑费用项'],
    addText: '添加费用',
    checksBeforeAdding: true,
    addsWhileChanging: true,
    newLine: () => withPeriod({ remarks: '', replacePayment: 0 }, getDayStartTimestamp()),
    onOpen: line => void update(line, withPeriod(line, getDayStartTimestamp())),
    onSubject: (line, { id, bigId }) => (line.id = bigId ? [bigId, id] : [id]),
    onSave(line) {
      line.undertakerName = undefined
      if (isPaidOut(line)) line.replacePayment = 0
    },
    columns(line, context) {
      const bearer = line.undertaker
      return [
        {
          prop: 'undertaker',
          name: '承担方',
          note: bearer && (isPaidOut(line) ? '支出' : '收入'),
          type: 'picker',
          options: undertakers.filter(
            ({ id }) => !isOccupantLeftOut || id !== Undertaker.occupant || id === context.stored?.undertaker,
          ),
          required: true,
          message: '请选择承担方',
          disabled: line.undertakerUnEditable === 1,
          help: () => notice({ title: '承担方说明', list: undertakerTips }),
          async cb() {
            if (isPaidOut(line) && !(await choosePayee(kind, line, finisher))) line.undertaker = bearer
            if (line.undertaker && !isPaidOut(line) && !hasHouse) toast('工单未关联房源，请先关联房源，或由公司承担')
          },
        },
        payeeColumn(kind, finisher, isPaidOut(line)),
        subjectColumn(context, { disabled: line.feeSubjectIdUnEditable === 1 }),
        amountColumn('money', { disabled: line.moneyUnEditable === 1 }),
        periodColumn,
        {
          prop: 'replacePayment',
          name: '公司垫付',
          type: 'toggle',
          isShow: stage === 'acceptance' && !isPaidOut(line),
          help: () => notice(ADVANCE),
        },
        { prop: 'remarks', name: '备注', type: 'textarea', maxlength: 200 },
      ]
    },
  }
}
