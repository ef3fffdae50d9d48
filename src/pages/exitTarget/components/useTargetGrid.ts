import { reactive } from 'vue'
import { getTargetGrid } from '@/areas/analysis/api/targets'
import { levelName, natureOf, toRows, type GridRow } from '@/areas/analysis/rules/targets'
import { useRecord } from '@/components/frame/useRecord'

type Query = Partial<Record<'customerNature' | 'monthOffset' | 'deptId' | 'deptName', string | number>>

/**
 * One level of a month's targets. It is loaded once, so that what is typed outlasts a look at the level below. `onLoad` runs
 * when its rows have come.
 */
export function useTargetGrid(query: Query, onLoad = () => {}) {
  const month = { customerNature: natureOf(query.customerNature), monthOffset: Number(query.monthOffset ?? 0) }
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
