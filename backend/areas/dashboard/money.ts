import { billBizStatNew, billDetailBizStat, type DeskCriteria } from '@/areas/bills/api/desk'
import { BillKind } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { formatDate } from '@/core/date'
import { addDays, today } from '../../clock'
import { feeSubjectGroups } from '../../core/dictionaries'
import { billTests } from '../bills/filters'
import { stateOf } from '../bills/state'
import { monthOf, percent, type Span } from '../analysis/spans'
import { ask, billCriteria } from './lists'
import { sharesOf, type Figures, type Question } from './question'

/** The bills that the card's title opens. */
const criteriaOf = (question: Question): DeskCriteria =>
  billCriteria(question.placeOf(question.card.titleParams!).query)

/** Those bills in and out, for each point of the chart by the days on which they are due. */
function course(question: Question, spanAt: (index: number) => Span, sums: 'Need' | 'Unpaid') {
  const points = (question.card.option ?? []).flatMap(({ valueCode }, index) => {
    const { begin, end } = spanAt(index)
    const due = { predictTimeBegin: formatDate(begin), predictTimeEnd: formatDate(end) }
    const stat = ask(question, billBizStatNew, { ...criteriaOf(question), ...due })
    return (['income', 'expend'] as const).map(
      side => [side + valueCode, Math.abs(stat[`${side}${sums}AmountTotal`])] as const,
    )
  })
  return Object.fromEntries(points)
}

/** What quits have left open, which no list of bills shows by itself. */
function openSettlements(question: Question) {
  const { context, deptId } = question
  const suits = billTests(context, { ...criteriaOf(question), deptId })
  const open = context.store.bills
    .all()
    .filter(bill => bill.kind === BillKind.finalSettlement && suits(bill))
    .map(bill => stateOf(context.store, bill).outstanding)
  const [toReceive, toPay] = [open.filter(money => money > 0), open.filter(money => money < 0)]
  return {
    toReceive: sumOf(toReceive, Number),
    toReceiveNum: toReceive.length,
    toPay: Math.abs(sumOf(toPay, Number)),
    toPayNum: toPay.length,
  }
}

export const moneyFigures: Figures = {
  FINANCE_RENTER_QUITE_FEE: openSettlements,
  FINANCE_OWNER_QUITE_FEE: openSettlements,
  FINANCE_FEE_COLLECT_RATE(question) {
    const stat = ask(question, billBizStatNew, criteriaOf(question))
    const [all, occurred] = [stat.incomeNeedAmountTotal, stat.incomePaidAmountTotal]
    return { all, occurred, notOccurred: all - occurred, rate: percent(occurred, all) }
  },
  FINANCE_WITHIN_5_DAYS_ALL(question) {
    const dayAt = (index: number) => addDays(today(question.context.store), index)
    return course(question, index => ({ begin: dayAt(index), end: dayAt(index) }), 'Unpaid')
  },
  FINANCE_WITHIN_6_MONTHS_ALL: question =>
    course(question, index => monthOf(question.context.store.now(), index), 'Need'),
  FINANCE_OVERDUE_ALL_INCOME(question) {
    const overdue = criteriaOf(question)
    const openOf = (feeSubjectIdList: string[]) =>
      ask(question, billDetailBizStat, { ...overdue, feeSubjectIdList }).incomeUnpaidAmountTotal
    return {
      all: ask(question, billBizStatNew, overdue).incomeUnpaidAmountTotal,
      list: sharesOf(feeSubjectGroups.map(({ name, metaList }) => [name, openOf(metaList.map(({ id }) => id))])),
    }
  },
}
