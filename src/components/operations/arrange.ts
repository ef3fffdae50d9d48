import type { IconName } from '@/core/icons'

/** What the bar needs of an operation; the rules add what the screen acts on. */
export interface Operation {
  name: string
  icon?: IconName
  /** The lower, the more important. */
  sort?: number
  /** How it looks as a large button beside the main one. */
  emphasis?: 'red' | 'grey'
  loading?: boolean
  disabled?: boolean
}

/** From left to right: more, small, large. The most important operation is the last large one. */
export interface Arranged<Item> {
  more: Item[]
  small: Item[]
  large: Item[]
}

/** With more than `limit` operations only `shown` of them stay on the bar. */
const layouts = {
  sorted: () => ({ limit: 4, shown: 4 }),
  listed: () => ({ limit: 5, shown: 4 }),
  short: (large: number) => ({ limit: large + 3, shown: 3 }),
  three: () => ({ limit: 3, shown: 3 }),
}

/** "sorted" goes by `sort`; the others keep the order of the list, the most important first. */
export type BarLayout = keyof typeof layouts

export function arrange<Item extends Operation>(
  operations: readonly Item[],
  layout: BarLayout,
  large = 2,
): Arranged<Item> {
  const { limit, shown } = layouts[layout](large)
  const isSorted = layout === 'sorted'
  const ordered = isSorted ? operations.toSorted((one, other) => (one.sort ?? 0) - (other.sort ?? 0)) : operations
  const visible = ordered.length > limit ? ordered.slice(0, shown) : ordered
  const rest = ordered.slice(visible.length)
  return {
    more: isSorted ? rest.reverse() : rest,
    small: visible.slice(large).reverse(),
    large: visible.slice(0, large).reverse(),
  }
}
