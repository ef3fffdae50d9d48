/*
 * Runs the mode in which several approvals are ticked and decided together. Turning isOn either
 * way empties the selection and the opinions, so each round starts afresh. A decision that goes
 * through ends the mode and reloads the list.
 */
import { reactive, ref, watch } from 'vue'
import type { ApprovalRow } from '@/areas/approvals/api'
import type { AuditResult } from '@/areas/approvals/codes'
import { decideBatch } from '@/areas/approvals/flows/perform'
import { newOpinion, type OpinionValues } from '@/areas/approvals/flows/useOpinion'
import type { PagedList } from '@/components/list/usePagedList'
import { useSelection } from '@/components/list/useSelection'
import { useStepBack } from '@/components/overlay/useStepBack'
import { toast } from '@/core/feedback'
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

  /** They last as long as the choosing goes on. */
  let opinions: Partial<Record<AuditResult, OpinionValues>> = {}
  watch(isOn, () => {
    selection.clear()
    opinions = {}
  })
  // One that was withdrawn meanwhile has the whole batch refused.
  useScreen().onDoubt(() => void (isOn.value && list.reload()))

  return reactive({
    isOn,
    selection,
    async decide(result: AuditResult) {
      if (!selection.keys.length) return toast('至少选择一条记录')
      // A falsy answer leaves the mode and the selection as they are. Each result keeps its own
      // opinion, so text typed for one is there at the next try and doesn't turn up under another.
      if (!(await decideBatch(result, () => selection.keys, (opinions[result] ??= newOpinion())))) return
      isOn.value = false
      await list.reload()
    },
  })
}
