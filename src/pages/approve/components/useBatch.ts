import { reactive, ref, watch } from 'vue'
import type { ApprovalRow } from '@/areas/approvals/api'
import type { AuditResult } from '@/areas/approvals/codes'
import { contentOf } from '@/areas/approvals/flows/lists'
import { decideBatch } from '@/areas/approvals/flows/perform'
import type { PagedList } from '@/components/list/usePagedList'
import { useSelection } from '@/components/list/useSelection'
import { useStepBack } from '@/components/overlay/useStepBack'
import { toast, withLoading } from '@/core/feedback'
import { useScreen } from '@/core/navigation'

/** Choosing several waiting approvals for one decision. */
export function useBatch(list: PagedList<ApprovalRow>) {
  const isOn = ref(false)
  const selection = useSelection({
    rows: () => list.rows,
    key: row => row.auditInstanceId,
    grows: true,
    onlyListed: true,
  })
  useStepBack(isOn)

  /** An opinion outlives a tap beside its sheet, as long as the choosing goes on. */
  let unsent: Partial<Record<AuditResult, object>> = {}
  watch(isOn, () => {
    selection.clear()
    unsent = {}
  })
  // One that was withdrawn meanwhile has the whole batch refused.
  useScreen().onDoubt(() => void (isOn.value && list.reload()))

  /** Newer ones push the last that were shown onto the next page, and of a long list not all comes again at once. */
  async function renew(hasAll: () => boolean) {
    const shown = list.rows.length
    await list.reload()
    while (!hasAll() && list.state === 'more' && list.rows.length <= shown) await list.loadNext()
  }

  return reactive({
    isOn,
    selection,
    async decide(result: AuditResult) {
      const { keys } = selection
      if (!keys.length) return toast('至少选择一条记录')
      const read = new Map(selection.rows.map(row => [row.auditInstanceId, contentOf(row)]))
      const waiting = () => keys.filter(id => list.rows.some(row => row.auditInstanceId === id))
      await withLoading(renew(() => waiting().length === keys.length))
      if (!isOn.value) return
      // What came again with the next page has lost its tick on the way.
      for (const row of list.rows) if (keys.includes(row.auditInstanceId) && !selection.has(row)) selection.toggle(row)
      if (list.rows.some(row => (read.get(row.auditInstanceId) ?? contentOf(row)) !== contentOf(row)))
        return toast('所选审批内容已有变化，请核对后再审批')
      if (!(await decideBatch(result, waiting, (unsent[result] ??= {})))) return
      isOn.value = false
      await list.reload()
    },
  })
}
