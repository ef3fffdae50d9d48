/*
 * Keeps the tab, the filters and the search of the agent payment list, and loads its rows and the
 * tabs' figures. Tab and filters are merged into one `query`, which both the list and the figures
 * follow. Pending and failed payments come as wallet groups in a single reply, the others as pages
 * of single payments. A change of tab goes through `chooseTab`, which clears the filters that
 * don't carry over.
 */
import { computed, ref } from 'vue'
import {
  countAgentPay,
  listAgentPay,
  listPendingAgentPay,
  type AgentPayRecord,
  type AgentPayWalletGroup,
} from '@/areas/payments/api/agentPay'
import { AgentPayStatus, agentPayStatusNames } from '@/areas/payments/codes'
import { agentPayTabs, type AgentPayDesk } from '@/areas/payments/rules/agentPay'
import { useFilters } from '@/components/filter/useFilters'
import { emptySearch } from '@/components/frame/search'
import { useFigures } from '@/components/list/useFigures'
import { usePagedList } from '@/components/list/usePagedList'
import { toneColor } from '@/core/codes'
import { figureIn } from '@/core/text'
import { agentPayFilters } from './agentPayFilters'

/**
 * Gives a group an `id` as a single payment has one, so that both can be rows of the same list.
 */
export type Group = AgentPayWalletGroup & { id: string }

/** The payments of one tab: those that can be paid by wallet and all at once, the others page by page. */
export function useAgentPayList(desk: AgentPayDesk) {
  const tab = ref<AgentPayStatus>(AgentPayStatus.pending)
  const filters = useFilters(() => agentPayFilters(desk, tab.value))
  const isGrouped = computed(() => tab.value === AgentPayStatus.pending || tab.value === AgentPayStatus.failed)
  // On the pending tab the state filter decides: an empty choice becomes 0 and then undefined,
  // which asks for both states. On the other tabs the tab itself overrides whatever the filter
  // holds, so `status` must stand after the spread.
  const query = computed(() => ({
    ...filters.query,
    status:
      tab.value === AgentPayStatus.pending ? (Number(filters.query.status) as AgentPayStatus) || undefined : tab.value,
  }))

  const list = usePagedList<Group | AgentPayRecord>({
    restartOn: () => query.value,
    async fetch(page) {
      if (!isGrouped.value) return listAgentPay({ ...query.value, ...page })
      // This request takes no page. The reply is passed on as page one of one, and `total` counts
      // groups, not payments.
      const reply = await listPendingAgentPay(query.value)
      const records = (reply.data ?? []).map(group => ({ ...group, id: group.walletAccountId }))
      return { ...reply, data: { records, total: records.length, pages: 1 } }
    },
  })
  const { figures, count } = useFigures(() => query.value, countAgentPay, { status: undefined })

  function chooseTab(status: AgentPayStatus) {
    // A tab shows all that it counts, also after a look at those that wait for their payee.
    filters.set({ status: '' })
    // Stands after the status is cleared, so that pressing the present tab again still brings back
    // all of its payments.
    if (status === tab.value) return
    // Here every tab has filters of its own.
    if (desk === 'managing') {
      filters.reset()
      filters.search = emptySearch()
    }
    tab.value = status
  }

  const counts = computed(() =>
    agentPayTabs.map(({ status, count: field }) => {
      const { text, tone } = agentPayStatusNames[status]
      return { key: status, name: text, color: toneColor(tone), value: figureIn(figures.value, field) }
    }),
  )
  // The payments of all loaded groups in one flat list. A row without `agentPayList` adds nothing,
  // so it is empty on the paged tabs.
  const grouped = computed(() => list.rows.flatMap(row => ('agentPayList' in row ? row.agentPayList : [])))

  return { tab, filters, query, isGrouped, list, grouped, counts, count, chooseTab }
}
