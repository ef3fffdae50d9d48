import type { HouseFigures } from '../api/board'

/** What is neither free, nor let, nor being set up is closed. */
export const closedQuantity = ({
  totalRoomQuantity = 0,
  vacantQuantity = 0,
  rentAlreadyQuantity = 0,
  dispositionQuantity = 0,
}: Partial<HouseFigures>): number => totalRoomQuantity - vacantQuantity - rentAlreadyQuantity - dispositionQuantity
