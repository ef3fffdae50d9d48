import type { FileRecord } from '@/core/api/files'
import { open } from '@/core/navigation'

/** A card of the dashboard that shows a picture of the user's own. */
export interface CustomCard {
  customCard: true
  /** True for the only kind there is: a picture. */
  cardType: true
  /** 1 half as wide as the screen, 2 the whole width. */
  cardSize: '1' | '2'
  isHalfWidth: boolean
  pic: FileRecord
  id: string
  code: string
  isShow: boolean
  height: number
  data: object
}

export interface CustomCardChange {
  item: CustomCard
  /** 1 the card is new or changed, 0 it goes. */
  type: 0 | 1
}

/** A screen on which a card is made, or `card` is changed or removed; undefined when the user left it as it was. */
export const editCustomCard = (card?: CustomCard) =>
  open('pages/dashboard/addCustomIndicatorCard', card ? { type: 2 } : {}, card ?? {})
