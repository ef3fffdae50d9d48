/*
 * Fills a store with sample figures to analyse: rooms aimed at per holder, nature and month, and
 * the benchmarks of the main company. The goals go under the same `goalKey` that `goalOf` reads
 * by, so their months follow the store's clock at the time the seed runs.
 */
import { ALL_HOUSES, Indicator, Nature } from '@/areas/analysis/codes'
import { HouseType } from '@/areas/houses/codes'
import type { Store } from '../../store'
import { MAIN_COMPANY } from '../houses/seed/stage'
import { goalKey } from './targets'

/** A month's rooms to let of each shop and its people: shared, whole, centralized. */
const letOut: Record<string, [number, number, number]> = {
  d110: [9, 3, 10],
  d111: [4, 1, 4],
  d112: [2, 1, 2],
  d113: [2, 1, 4],
  e138002: [2, 1, 0],
  e138004: [1, 0, 4],
  e138005: [1, 0, 0],
}
const takeIn: typeof letOut = { d110: [3, 1, 0], d111: [3, 0, 0], d112: [0, 1, 0] }

const benchmarks: [type: number, name: string, value: number][] = [
  [Indicator.occupancy, '同城长租均值', 0.88],
  [Indicator.occupancy, '年度目标', 0.95],
  [Indicator.collection, '年度目标', 0.98],
  [Indicator.renewal, '同城长租均值', 0.35],
  [Indicator.revpar, '同城长租均值', 2800],
]

/** Targets for this month and the two before it, and what the company measures itself against. */
export function seedAnalysis(store: Store): void {
  // The total is kept beside its parts, since a set total is read before any sum: d110 has 9 + 3 +
  // 10 = 22 to let. `takeIn` names fewer holders, and the others get no entry for that nature.
  for (const [nature, holders] of [[Nature.letOut, letOut] as const, [Nature.takeIn, takeIn] as const])
    for (const [id, [shared, whole, centralized]] of Object.entries(holders))
      for (const monthOffset of [-2, -1, 0])
        store.analysis.goals.set(goalKey(store, id, nature, monthOffset), {
          [ALL_HOUSES]: shared + whole + centralized,
          [HouseType.shared]: shared,
          [HouseType.whole]: whole,
          [HouseType.centralized]: centralized,
        })

  const items = benchmarks.map(([type, name, value], index) => ({ id: `benchmark-${index + 1}`, name, type, value }))
  const types = [...new Set(items.map(({ type }) => type))]
  // Groups keep the order in which a type first appears, so occupancy leads with its two entries.
  store.analysis.benchmarks.set(
    MAIN_COMPANY,
    types.map(type => ({ type, itemList: items.filter(item => item.type === type) })),
  )
}
