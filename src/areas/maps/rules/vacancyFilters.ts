import { HouseType } from '@/areas/houses/codes'
import { VacancyLayout } from '../codes'

/** The items with this one added at the end, or taken out. */
export const toggled = <Item>(items: readonly Item[], item: Item): Item[] =>
  items.includes(item) ? items.filter(other => other !== item) : [...items, item]

export const firstHouseTypes = (layout: VacancyLayout): number[] =>
  layout === VacancyLayout.byArea ? [HouseType.whole, HouseType.shared] : []

/** The area view groups either by project or by community, so it always has house types of one of the two kinds. */
export function toggleHouseType(chosen: readonly number[], type: number, layout: VacancyLayout): readonly number[] {
  if (layout === VacancyLayout.list) return toggled(chosen, type)
  if (type === HouseType.centralized || chosen.includes(HouseType.centralized)) return [type]
  const next = toggled(chosen, type)
  return next.length ? next : chosen
}

/** A span of vacant days to which the company has given a name. */
export interface WarningLevel {
  forewarningName: string
  vacantDayMin: number
  vacantDayMax: number
}
