import { reactive } from 'vue'
import { getTargetGrid } from '@/areas/analysis/api/targets'
import { dayOfMonth, monthsTo } from '@/areas/analysis/components/filters'
import { levelName, natureOf, toRows, type GridRow } from '@/areas/analysis/rules/targets'
import { useRecord } from '@/components/frame/useRecord'

type Query = Partial<Record<'customerNature' | 'monthOffset' | 'deptId' | 'deptName', string | number>>

/**
 * One level of a month's targets. It is loaded once, so that what is typed outlasts a look at the level below. `onLoad` runs
 * when its rows have come.
 */
export function useTargetGrid(query: Query, onLoad = () => {}) {
  const begin = dayOfMonth(Number(query.monthOffset ?? 0), 1)
  const month = {
    customerNature: natureOf(query.customerNature),
    /** Another month may have begun since this one was opened. */
    get monthOffset() {
      return monthsTo(begin)
    },
  }
  const grid = reactive({ rows: [] as GridRow[] })
  const record = useRecord(
    () => getTargetGrid({ ...month, deptId: String(query.deptId ?? '') }),
    stored => {
      grid.rows = toRows(stored)
      onLoad()
    },
  )
  const deptName = query.deptId ? String(query.deptName ?? '') : ''
  return {
    month,
    grid,
    record,
    deptName,
    name: levelName(month.customerNature, deptName),
    levelOf: ({ holder }: GridRow) => ({ ...month, deptId: holder.deptId, deptName: holder.deptName }),
  }
}
