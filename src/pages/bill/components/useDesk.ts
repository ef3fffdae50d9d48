import { computed, ref, shallowRef, watch } from 'vue'
import type { BillEntry } from '@/areas/bills/api/bills'
import {
  billBizStatNew,
  billDetailBizStat,
  billDetailList,
  billList,
  type DeskCriteria,
  type FeeLineEntry,
} from '@/areas/bills/api/desk'
import { payerText, urgePayers } from '@/areas/bills/flows/operations'
import {
  choose,
  deskQuery,
  dropsOrder,
  isLine,
  openingOf,
  stateLabel,
  type DeskAction,
  type DeskRow,
} from '@/areas/bills/rules/desk'
import { isUrgeable } from '@/areas/bills/rules/billOperations'
import { useFilters } from '@/components/filter/useFilters'
import { useFigures } from '@/components/list/useFigures'
import { usePagedList } from '@/components/list/usePagedList'
import { useSelection } from '@/components/list/useSelection'
import { useStepBack } from '@/components/overlay/useStepBack'
import { daysBetween } from '@/core/date'
import { useEvent } from '@/core/events'
import { toast, withLoading } from '@/core/feedback'
import { useScreen } from '@/core/navigation'
import { changeCount, okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { buildSettings } from '@/core/settings'
import { deskFilters } from './deskFilters'

/** The company's bills or fee lines: what is chosen, and the rows and sums that follow from it. */
export function useDesk() {
  const { query: given, onPullDown } = useScreen<'pages/bill/index'>()
  const opening = openingOf(given, { opensOnMonth: buildSettings.billsOpenOnMonth })
  const choice = shallowRef({ ...opening.choice, isLines: opening.choice.isLines || !hasMark('mk_fin_bill') })
  const feeBizType = ref<number | ''>(opening.feeBizType)
  const filters = useFilters(deskFilters(opening.subjects), opening.filters)
  watch(choice, () => filters.write('state', {}, stateLabel(choice.value)), { immediate: true })

  const query = computed(() =>
    deskQuery(choice.value, { ...(filters.query as DeskCriteria), feeBizType: feeBizType.value }),
  )
  const list = usePagedList<BillEntry | FeeLineEntry>({
    // Lines of bad debts can't be asked for one by one: their first page comes again.
    fetch: page =>
      (choice.value.isLines ? billDetailList : billList)({
        ...query.value,
        ...page,
        ...(query.value.isBadDebt && { id: undefined }),
      }),
    restartOn: {
      get query() {
        return query.value
      },
      get isReady() {
        return filters.isReady
      },
    },
  })
  const { figures, count } = useFigures(
    () => (filters.isReady ? { ...query.value, isLines: choice.value.isLines } : undefined),
    ({ isLines, ...asked }) => (isLines ? billDetailBizStat : billBizStatNew)(asked),
  )
  const reload = () => Promise.all([list.reload(), count()])
  onPullDown(list.reload)
  // A contract's or an occupant's bills come and go with it.
  const events = [
    'globalRefresh',
    'resetBillSuccess',
    'refreshContractList',
    'refreshOwnerContractList',
    'refreshCheckIn',
  ] as const
  for (const event of events) useEvent(event, reload)

  async function openRow(row: DeskRow) {
    if (!isLine(row)) return list.openRow(row, 'pages/bill/billDetail', { goType: 'bill' })
    const changes = changeCount()
    await list.openRow(row, 'pages/bill/billItem')
    // Its bill may have been collected from there, with the lines beside it.
    if (changeCount() !== changes) await list.reload()
  }

  function act(action: DeskAction) {
    const before = choice.value
    choice.value = choose(before, action)
    if (dropsOrder(before, choice.value)) filters.set({ order: '' })
  }
  return { choice, act, feeBizType, filters, query, list, figures, reload, openRow }
}

/** All bills that the list's query finds and whose payers can be urged; undefined when a page of them didn't come. */
async function findUrgeable(query: DeskCriteria): Promise<BillEntry[] | undefined> {
  const found = new Map<string, BillEntry>()
  for (let current = 1, pages = 1; current <= pages; current++) {
    const page = (await okReply(billList({ ...query, current, size: 500 })))?.data
    if (!page) return undefined
    for (const bill of page.records) if (isUrgeable(bill)) found.set(bill.id, bill)
    pages = page.pages
  }
  return [...found.values()]
}

/** Of so many, one wants to know how many needn't have paid yet. */
function describeAll(bills: readonly BillEntry[]): string[] {
  const early = bills.filter(({ predictTime }) => daysBetween(Date.now(), predictTime) > 0).length
  return ['当前筛选结果中所有可催收的账单', ...(early ? [`其中${early}笔未到应收日`] : [])]
}

/** Ticking bills of the list, or all that its query finds, to urge their payers. */
export function useUrging({ list, query }: ReturnType<typeof useDesk>) {
  const isOn = ref(false)
  useStepBack(isOn)
  const isWhole = ref(false)
  const rows = () => (isOn.value ? list.rows.flatMap(row => (isLine(row) ? [] : row)) : [])
  const selection = useSelection({ rows, key: ({ id }) => id, selectable: isUrgeable, onlyListed: true })

  function clear() {
    isWhole.value = false
    selection.clear()
  }
  watch([isOn, () => JSON.stringify(query.value)], clear)

  /** Unticking anything ends the choice of the whole query; the rows at hand stay ticked. */
  function narrow(change: () => void) {
    if (isWhole.value && selection.state !== 'all') selection.toggleAll()
    isWhole.value = false
    change()
  }

  async function urge() {
    const bills = isWhole.value ? await withLoading(findUrgeable(query.value)) : selection.rows
    if (!bills) return
    if (!bills.length) return toast(isWhole.value ? '所选数据均不符合催收条件！' : '请选择催收对象!')
    const names = isWhole.value ? describeAll(bills) : bills.map(bill => payerText(bill))
    const ids = bills.map(({ id }) => id)
    if (await urgePayers(ids, names)) isOn.value = false
  }

  return {
    isOn,
    isWhole,
    selection,
    isTicked: (bill: BillEntry) => (isWhole.value ? isUrgeable(bill) : selection.has(bill)),
    toggle: (bill: BillEntry) => narrow(() => selection.toggle(bill)),
    toggleAll: () => narrow(selection.toggleAll),
    urge,
  }
}
