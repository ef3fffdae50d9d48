// An employee's view: which cards there are for them, in which order, and which are shown.
import type { SavedCard } from '@/areas/home/api/dashboard'
import type { CustomCard } from '@/areas/home/flows/customCard'
import type { HeldMarks } from '@/core/marks'
import type { DashboardCard } from './card'

export type ViewCard = DashboardCard | CustomCard

export const isCustom = (card: ViewCard | SavedCard): card is CustomCard => 'customCard' in card && !!card.customCard
export const nameOf = (card: ViewCard): string => (isCustom(card) ? '自定义指标卡' : card.name)

/** The common functions and the latest notice stand above the list, never in it. */
export const isStandaloneDashboardCard = ({ code }: { code: string }): boolean =>
  code === 'OTHER_FEATURES' || code === 'LATEST_BULLETIN'

/** The saved cards that are still available, then the new ones: hidden at the end, or shown in front where they stand alone. */
export function paramsTurnViewData(saved: readonly SavedCard[], available: readonly DashboardCard[]): ViewCard[] {
  const kept = saved.flatMap((entry): ViewCard | ViewCard[] => {
    if (isCustom(entry)) return entry
    const card = available.find(({ code }) => code === entry.code)
    return card ? { ...card, isShow: entry.isShow } : []
  })
  const added = available
    .filter(({ code }) => !saved.some(entry => entry.code === code))
    .map(card => ({ ...card, isShow: isStandaloneDashboardCard(card) }))
  return [...added.filter(({ isShow }) => isShow), ...kept, ...added.filter(({ isShow }) => !isShow)]
}

/** Hidden cards are saved too: a custom one would be lost otherwise. */
export const viewTurnParams = (cards: readonly ViewCard[]): SavedCard[] =>
  cards.map(card =>
    isCustom(card) ? card : { code: card.code, name: card.name, isShow: card.isShow, checked: card.isShow },
  )

/** A role may name its cards by their codes, among the marks; one that names none has all that its marks open. */
export function permitted(cards: readonly ViewCard[], marks: HeldMarks): readonly ViewCard[] {
  const isNamed = ({ code }: ViewCard) => (marks as ReadonlySet<string>).has(code)
  if (!cards.some(isNamed)) return cards
  return cards.filter(card => isCustom(card) || isStandaloneDashboardCard(card) || isNamed(card))
}

/** A card that is switched on goes to the end. */
export function withSwitched(cards: readonly ViewCard[], code: string, isShow: boolean): ViewCard[] {
  const switched = cards.map(card => (card.code === code ? { ...card, isShow } : card))
  const isMoved = (card: ViewCard) => card.code === code && isShow && !isStandaloneDashboardCard(card)
  return [...switched.filter(card => !isMoved(card)), ...switched.filter(isMoved)]
}

/** Those that weren't sorted keep their places. */
export function withOrder(cards: readonly ViewCard[], sorted: readonly ViewCard[]): ViewCard[] {
  const find = (among: readonly ViewCard[], code: string) => among.find(card => card.code === code)
  const waiting = sorted.flatMap(({ code }) => find(cards, code) ?? [])
  return cards.map(card => (find(sorted, card.code) ? waiting.shift()! : card))
}

export const withCustom = (cards: readonly ViewCard[], item: CustomCard): ViewCard[] =>
  cards.some(({ code }) => code === item.code)
    ? cards.map(card => (card.code === item.code ? item : card))
    : [...cards, item]

const MENU = { height: 84, gap: 10, margin: 12 }

/** Where the menu of a long press stands: on the side of the card that has room. */
export function menuPlace(
  card: { top: number; bottom: number },
  windowHeight: number,
): { isAbove: boolean; top: number } {
  const { height, gap, margin } = MENU
  // The side with more room is also the one that has enough, if either has.
  const [above, below] = [card.top, windowHeight - card.bottom]
  const isAbove = above > below || (above === below && above >= height + gap + margin)
  const top = isAbove ? card.top - height - gap : card.bottom + gap
  return { isAbove, top: Math.max(Math.min(top, windowHeight - height - margin), margin) }
}
