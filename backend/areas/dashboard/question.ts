import type { CardData, Share } from '@/areas/dashboard/api'
import type { CardCode } from '@/areas/dashboard/codes'
import type { CardButton, DashboardCard, Skip } from '@/areas/dashboard/rules/card'
import type { Place } from '@/core/navigation'
import { percent } from '../analysis/spans'
import type { Asker } from './lists'

/** A card as somebody asks for it. */
export interface Question extends Asker {
  card: DashboardCard
  type?: number
  button?: CardButton
  today: string
  /** Where one of its links leads under the chosen button. */
  placeOf(skip: Skip): Place
}

/** `listed` are the figures of the card's cells that lead to lists. */
export type Figures = Partial<Record<CardCode, (question: Question, listed: CardData) => CardData>>

/** The parts that aren't empty, each with its share of them all. */
export function sharesOf(parts: [name: string, quantity: number][]): Share[] {
  const present = parts.filter(([, quantity]) => quantity > 0)
  const whole = present.reduce((sum, [, quantity]) => sum + quantity, 0)
  return present.map(([name, quantity]) => ({ name, quantity, percentage: percent(quantity, whole) }))
}
