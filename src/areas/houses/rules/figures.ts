import type { HouseFigures } from '../api/board'

/** What is neither free, nor let, nor being set up is closed. */
export const closedQuantity = (figures: HouseFigures): number =>
  figures.totalRoomQuantity - figures.vacantQuantity - figures.rentAlreadyQuantity - figures.dispositionQuantity
