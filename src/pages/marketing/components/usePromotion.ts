/*
 * Lists the company's houses for one platform at a time and keeps those ticked for shelving or
 * marking. The platform, the shelf state and the filter bar make up `query`, which feeds the list
 * and the figures and whose change clears the ticks. Ticks have two forms: keys in `selection`, or
 * `takesAll`, which stands for the whole query; `chosen` turns either into what a job needs. Once
 * a job has been started, `followJob` leaves the mode, reloads, and polls for the answers.
 */
import { computed, reactive, ref, watch } from 'vue'
import {
  listPromotionHouse,
  promotionListPlatform,
  statusStatPromotionHouse,
  type Platform,
  type PromotionHouse,
} from '@/areas/marketing/api/promotion'
import { accountPlatforms, PlatformCode, ShelfState } from '@/areas/marketing/codes'
import { askJob } from '@/areas/marketing/flows/job'
import type { Houses } from '@/areas/marketing/flows/shelve'
import { accountProblem } from '@/areas/marketing/rules/platforms'
import { usePoll } from '@/components/common/usePoll'
import { cityTownTab, deptEmpTab, rentTab } from '@/components/filter/tabs'
import { useFilters } from '@/components/filter/useFilters'
import { useRecord } from '@/components/frame/useRecord'
import { useFigures } from '@/components/list/useFigures'
import { usePagedList } from '@/components/list/usePagedList'
import { useSelection } from '@/components/list/useSelection'
import { useStepBack } from '@/components/overlay/useStepBack'
import { notice } from '@/components/overlay/dialogs'
import { toast } from '@/core/feedback'
import { useScreen } from '@/core/navigation'

/** The company's houses as one platform sees them, and those of them that are ticked. */
export function usePromotion() {
  const platform = ref<number>(PlatformCode.website)
  const state = ref<number>(ShelfState.all)
  const accounts = useRecord(() => promotionListPlatform())
  const platforms = computed(() => (accounts.data ?? []).filter(one => accountPlatforms.includes(one.platform)))
  const openPlatforms = computed(() => platforms.value.filter(one => !accountProblem(one)).map(one => one.platform))
  // Goes to the first platform whose account has no problem once the accounts are there. With no
  // such account the present platform stays.
  watch(openPlatforms, ([first]) => (platform.value = first ?? platform.value))

  function showPlatform(account: Platform) {
    const problem = accountProblem(account)
    if (problem) void notice(problem)
    else platform.value = account.platform
  }

  const filters = useFilters({ search: { placeholder: '房源编号/地址' }, titleArr: [cityTownTab, deptEmpTab, rentTab] })
  const query = computed(() => ({ ...filters.query, platform: platform.value, onShelfStatus: state.value }))
  const houses = usePagedList({
    fetch: page => listPromotionHouse({ ...query.value, ...page }),
    restartOn: () => query.value,
    idField: 'houseId',
  })
  const { figures, count } = useFigures(() => query.value, statusStatPromotionHouse, { onShelfStatus: ShelfState.all })
  // A pull fetches the accounts only if they aren't there yet, for example after a first request
  // that failed.
  useScreen().onPullDown(async () => accounts.data || accounts.reload())

  const mode = ref<'shelving' | 'marking'>()
  useStepBack(computed({ get: () => mode.value !== undefined, set: () => (mode.value = undefined) }))
  /** Only "全选" means the houses that aren't loaded too. */
  const takesAll = ref(false)
  // A lock matters for shelving but not for marking, where only houses that are already marked are
  // closed.
  const isFree = ({ isLocked, isFishReal }: PromotionHouse) => (mode.value === 'marking' ? !isFishReal : !isLocked)
  const selection = useSelection<PromotionHouse>({
    rows: () => houses.rows,
    key: ({ houseId }) => houseId,
    selectable: isFree,
  })
  function untick() {
    selection.clear()
    takesAll.value = false
  }
  // Which houses may be ticked depends on the mode, and which are shown on the query, so ticks
  // made under one must not be carried into another.
  watch([mode, query], untick)
  watch(platform, () => (mode.value = undefined))

  function tick(house: PromotionHouse) {
    if (mode.value === 'marking' && !house.platform.includes(PlatformCode.xianyu))
      return toast('此房源还未上架到闲鱼租房平台，请先上架')
    if (mode.value === 'marking' && house.isFishReal) return toast('此房源已是真实房源')
    // When marking, the checks above have already returned for whatever isn't free, so this
    // message is only reached because of a lock.
    if (!isFree(house)) return toast('房源处于锁房状态，不可上下架')
    // Under "全选" no single keys are held. To leave out one house, the loaded rows are ticked first
    // and the toggle below removes the tapped one: with 20 free rows loaded out of 200 that match,
    // 19 stay chosen.
    if (takesAll.value) selection.toggleAll()
    takesAll.value = false
    selection.toggle(house)
  }

  function toggleAll() {
    selection.clear()
    takesAll.value = !takesAll.value
  }

  // For "全选" the query itself is handed on, since the keys of houses not yet loaded aren't known
  // here.
  const chosen = computed((): Houses =>
    takesAll.value
      ? { query: query.value, count: houses.total }
      : { houseIdList: selection.keys, count: selection.keys.length },
  )

  const reload = () => Promise.all([count(), houses.reload()])
  const poll = usePoll()
  /** Shows the requests as waiting, and the platforms' answers when they have come. */
  async function followJob() {
    mode.value = undefined
    await reload()
    // A job without `lastNum` counts as finished too, as the comparison is then false. A poll that
    // ends in another way than "done" brings no second reload.
    if ((await poll.run({ ask: askJob, until: job => !(job.lastNum > 0), every: 3000 })).how === 'done') await reload()
  }

  const isTicked = (house: PromotionHouse) => (takesAll.value && isFree(house)) || selection.has(house)
  return reactive({
    platform,
    platforms,
    openPlatforms,
    showPlatform,
    state,
    filters,
    query,
    houses,
    figures,
    mode,
    takesAll,
    chosen,
    isTicked,
    tick,
    toggleAll,
    reload,
    followJob,
  })
}
