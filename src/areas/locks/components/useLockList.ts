/*
 * Feeds a list of locks and the status tabs above it from one set of criteria. The chosen status
 * is merged with the caller's criteria into a query, and a change of that query restarts the paged
 * list. The counts are fetched from the criteria alone, so choosing a tab leaves the numbers on
 * the others standing.
 */
import { computed, ref } from 'vue'
import { brandOptions } from '@/areas/devices/rules/brands'
import { useDecision } from '@/components/configured/useDecision'
import { all } from '@/components/filter/quickOptions'
import type { OptionFilter } from '@/components/filter/types'
import { useFigures } from '@/components/list/useFigures'
import { usePagedList } from '@/components/list/usePagedList'
import { figureIn } from '@/core/text'
import { getDoorLockListStat, listDoorLocks, type DoorLockCriteria, type DoorLockStat } from '../api/locks'
import { LockFilter } from '../codes'
import { lowBattery } from '../rules/decisions'

export const lockBrandFilter: OptionFilter = { key: 'brand', title: '门锁类型', list: brandOptions('lock') }
export const unopenedFilter: OptionFilter = {
  key: 'unlockedDays',
  title: '门锁提醒',
  list: [{ ...all, value: null }, ...[3, 7, 15].map(value => ({ label: `近${value}天未开锁`, value }))],
}

/**
 * Being falsy, it becomes null in the query, which then narrows to no status.
 */
const ALL = 0
const statuses: [value: number, name: string, count: keyof DoorLockStat][] = [
  [ALL, '全部', 'total'],
  [LockFilter.online, '在线', 'onlineTotal'],
  [LockFilter.offline, '离线', 'offlineTotal'],
  [LockFilter.lowPower, '低电量', 'lowPowerTotal'],
  [LockFilter.unopened, '3天未开锁', 'threeDaysUnlockedTotal'],
]

/** Locks with their status bar. The counts follow the criteria, but neither the status nor the order. */
export function useLockList(criteria: () => DoorLockCriteria, firstStatus = ALL) {
  const status = ref(firstStatus)
  const query = computed((): DoorLockCriteria => {
    const asked = criteria()
    // This tab narrows by days instead of by status code, and keeps a stricter filter: 7 chosen
    // days stay 7, while none chosen gives 3.
    if (status.value === LockFilter.unopened) return { ...asked, unlockedDays: Math.max(asked.unlockedDays ?? 0, 3) }
    return { ...asked, onlineStatusType: (status.value as LockFilter) || null }
  })
  const list = usePagedList({ fetch: page => listDoorLocks({ ...query.value, ...page }), restartOn: () => query.value })
  const { figures: counts } = useFigures(criteria, getDoorLockListStat)
  const tabs = computed(() =>
    statuses.map(([value, name, count]) => ({ value, name: `${name} ${figureIn(counts.value, count)}` })),
  )
  return { list, status, tabs, lowBattery: useDecision(lowBattery) }
}
