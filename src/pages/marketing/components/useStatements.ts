/*
 * Supplies a statement screen with a paged list of equity changes and the income and expense of
 * the same period. Both follow the `query` getter, so the caller only has to change what that
 * returns.
 */
import { computed } from 'vue'
import {
  getEquityInOutStat,
  listEquityChanges,
  type EquityChange,
  type EquityChangeQuery,
} from '@/areas/marketing/api/equity'
import { useFigures } from '@/components/list/useFigures'
import { usePagedList } from '@/components/list/usePagedList'
import { pick } from '@/core/copy'
import { amountIn } from '@/core/money'
import { open } from '@/core/navigation'

/** The entries of a query, and the sums of its period; `when` stands before the sums' names. */
export function useStatements(query: () => EquityChangeQuery, when = '') {
  const entries = usePagedList({ fetch: page => listEquityChanges({ ...query(), ...page }), restartOn: query })
  // Only these three fields reach the sums. Narrowing the entries by anything else leaves the
  // totals as they are.
  const period = () => pick(query(), ['equityType', 'changeTimeBegin', 'changeTimeEnd'])
  const { figures } = useFigures(period, getEquityInOutStat)
  const totals = computed(() => [
    { label: `${when}收入`, value: amountIn(figures.value, 'inTotal') },
    { label: `${when}支出`, value: amountIn(figures.value, 'outTotal') },
  ])
  const show = ({ id }: EquityChange) => open('pages/marketing/detail', { id, equityType: query().equityType })
  return { entries, totals, show }
}
