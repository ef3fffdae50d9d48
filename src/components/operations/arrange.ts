import type { IconName } from '@/core/icons'

type Emphasis = 'main' | 'light' | 'red' | 'grey'

/** What the bar needs of an operation; the rules add what the screen acts on. */
export interface Operation {
  name: string
  icon?: IconName
  /** The lower, the more important. */
  sort?: number
  /** How it looks as a large button. Without it the last one is the main one and the others are light. */
  emphasis?: Emphasis
  /** It takes something away. Whatever deletes, voids, unbinds, refuses, cancels or cuts off does, without saying so. */
  danger?: boolean
  loading?: boolean
  disabled?: boolean
}

/** From left to right: more, small, large. The most important operation is the last large one; in "more" what destroys comes last. */
export interface Arranged<Item> {
  more: Item[]
  small: Item[]
  large: Item[]
}

/** With more than `limit` operations only `shown` of them stay on the bar. */
const layouts = {
  sorted: { limit: 4, shown: 4 },
  listed: { limit: 5, shown: 4 },
  three: { limit: 3, shown: 3 },
}

/** "sorted" goes by `sort`; the others keep the order of the list, the most important first. */
export type BarLayout = keyof typeof layouts

export const isDanger = ({ name, danger }: Operation): boolean =>
  danger ?? /^(删除|解绑|断[电水]|清零|冻结|取消)|作废|无效|驳回|拒绝/.test(name)

export function arrange<Item extends Operation>(
  operations: readonly Item[],
  layout: BarLayout,
  large = 2,
): Arranged<Item> {
  const { limit, shown } = layouts[layout]
  const ordered =
    layout === 'sorted' ? operations.toSorted((one, other) => (one.sort ?? 0) - (other.sort ?? 0)) : operations
  const visible = ordered.length > limit ? ordered.slice(0, shown) : ordered
  const rest = ordered.slice(visible.length)
  return {
    more: rest.toSorted((one, other) => Number(isDanger(one)) - Number(isDanger(other))),
    small: visible.slice(large).reverse(),
    large: visible.slice(0, large).reverse(),
  }
}

/** What destroys never looks like the main button, also where it is the only one. */
export const emphasisOf = (operation: Operation, isLast: boolean): Emphasis =>
  isDanger(operation) ? 'red' : (operation.emphasis ?? (isLast ? 'main' : 'light'))
