/*
 * Joins the paged list of flows with its three sums, both driven by one query, so that the figures
 * describe the same selection as the rows.
 */
import { computed } from 'vue'
import type { Filters } from '@/components/filter/useFilters'
import { useFigures } from '@/components/list/useFigures'
import { usePagedList } from '@/components/list/usePagedList'
import { formatMoney, type Fen } from '@/core/money'
import { figureIn } from '@/core/text'
import { billFlowList, billFlowStat, type BillFlowQuery } from '../api/flows'

/**
 * Zero gives a bare '0' and '-' stays as it is; other amounts are formatted as money.
 */
const format = (figure: Fen | '-') => (figure ? (figure === '-' ? figure : formatMoney(figure)) : '0')

/** Flows and their sums, of the company or of the house that `scope` names. */
export function useFlowList(filters: Filters, scope: () => Pick<BillFlowQuery, 'houseId' | 'housePid'> = () => ({})) {
  // `scope()` is spread last of the two, so the house it names wins over a filter of the same
  // name.
  const query = () => ({ ...filters.query, ...scope(), current: 1, size: 10 })
  // `page` comes after the query and so replaces its `current: 1, size: 10`.
  const list = usePagedList({ fetch: page => billFlowList({ ...query(), ...page }), restartOn: query })
  const { figures: totals, count } = useFigures(query, asked => billFlowStat(asked))
  const figures = computed(() => [
    { label: '收入(元)', value: format(figureIn(totals.value, 'incomeAmountTotal')), color: 'var(--info)' },
    { label: '支出(元)', value: format(figureIn(totals.value, 'expendAmountTotal')), color: 'var(--danger)' },
    { label: '差值(元)', value: format(figureIn(totals.value, 'amountDiffTotal')) },
  ])
  return { list, figures, reload: () => Promise.all([list.reload(), count()]) }
}
