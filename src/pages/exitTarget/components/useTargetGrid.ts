import { ref } from 'vue'
import { getTargetGrid } from '@/areas/analysis/api/targets'
import { levelName, natureOf, toRows, type GridRow } from '@/areas/analysis/rules/targets'
import { useRecord } from '@/components/frame/useRecord'

type Query = Partial<Record<'customerNature' | 'monthOffset' | 'deptId' | 'deptName', string | number>>

/** One level of a month's targets. It is loaded once, so that what is typed outlasts a look at the level below. */
export function useTargetGrid(query: Query) {
  const month = { customerNature: natureOf(query.customerNature), monthOffset: Number(query.monthOffset ?? 0) }
  const rows = ref<GridRow[]>([])
  const record = useRecord(
    () => getTargetGrid({ ...month, deptId: String(query.deptId ?? '') }),
    grid => (rows.value = toRows(grid)),
  )
  const deptName = query.deptId ? String(query.deptName ?? '') : ''
  return {
    month,
    rows,
    record,
    deptName,
    name: levelName(month.customerNature, deptName),
    levelOf: ({ holder }: GridRow) => ({ ...month, deptId: holder.deptId, deptName: holder.deptName }),
  }
}
