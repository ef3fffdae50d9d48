import { inject, type ComputedRef, type InjectionKey, type Ref } from 'vue'
import type { HouseCriteria, HouseFigures, RoomCell } from '@/areas/houses/api/board'
import type { HouseDetailOptions } from '@/areas/houses/screens'

/** Rooms don't say on which card they stand. */
interface OnCard {
  cardId?: string
}
export type PlacedRoom = RoomCell & OnCard
export type RoomPlace = Pick<RoomCell, 'houseId' | 'housePid' | 'houseType'> & OnCard

/** The functions that a view gives its frame. */
export interface InventoryView {
  reload(): Promise<void>
  /** Brings what holds the room up to date; the list stays where it is. */
  refresh(room: RoomPlace): Promise<void>
}

/** The functions that the frame gives its view. */
export interface Inventory {
  /** Filters and keyword; a view starts anew when they change. */
  criteria: ComputedRef<HouseCriteria>
  /** See `useLowBattery`. */
  lowBattery: Ref<number>
  /** Every view calls it once. */
  attach(view: InventoryView): void
  /** Shows a room, or the house around it, and brings the view up to date when the user comes back. */
  openRoom(room: RoomPlace, more?: HouseDetailOptions): void
  openQuickLinks(room: PlacedRoom): void
  /** For after a change: brings up to date what `refresh` names, and the counts. */
  refreshSoon(refresh: () => unknown): void
  /** For after a change: loads the whole view and the counts anew. */
  refreshAll(): void
  showRates(title: string, figures: HouseFigures): void
}

export const inventoryKey: InjectionKey<Inventory> = Symbol('inventory')

export function useInventory(): Inventory {
  const inventory = inject(inventoryKey)
  if (!inventory) throw new Error('The views of the inventory stand in its frame')
  return inventory
}
