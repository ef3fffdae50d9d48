import { computed } from 'vue'
import {
  getEquityInOutStat,
  listEquityChanges,
  type EquityChange,
  type EquityChangeQuery,
} from '@/areas/marketing/api/equity'
import { useFigures } from '@/components/list/useFigures'
import { usePagedList } from '@/components/list/usePagedList'
import { amountIn } from '@/core/money'
import { open, useScreen } from '@/core/navigation'

/** The entries of a query with their sums; `period` stands before the sums' names. */
export function useStatements(query: () => EquityChangeQuery, period = '') {
  const entries = usePagedList({ fetch: page => listEquityChanges({ ...query(), ...page }), restartOn: query })
  const { figures, count } = useFigures(query, getEquityInOutStat)
  useScreen().onPullDown(count)
  const totals = computed(() => [
    { label: `${period}收入`, value: amountIn(figures.value, 'inTotal') },
    { label: `${period}支出`, value: amountIn(figures.value, 'outTotal') },
  ])
  const show = ({ id }: EquityChange) => open('pages/marketing/detail', { id, equityType: query().equityType })
  return { entries, totals, show }
}
