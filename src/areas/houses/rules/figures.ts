import { figureIn } from '@/core/text'
import type { HouseFigures } from '../api/board'

/** The rate at which rooms are let: a dash until it is known. */
export const rentRateIn = (figures: Pick<HouseFigures, 'rentRate'> | undefined): string =>
  figures ? figures.rentRate || '0%' : '-'

/** What is neither free, nor let, nor being set up is closed. */
export const closedQuantity = ({
  totalRoomQuantity = 0,
  vacantQuantity = 0,
  rentAlreadyQuantity = 0,
  dispositionQuantity = 0,
}: Partial<HouseFigures>): number =>
  Math.max(totalRoomQuantity - vacantQuantity - rentAlreadyQuantity - dispositionQuantity, 0)

/** Where neither is told though not all rooms are let, nobody has counted them: a dash, and not 0. */
export function unletIn(
  figures: HouseFigures | undefined,
  name: 'vacantQuantity' | 'dispositionQuantity',
): number | string {
  const isCounted = figures?.vacantQuantity !== undefined || figures?.dispositionQuantity !== undefined
  return figures && !isCounted && closedQuantity(figures) ? '-' : figureIn(figures, name)
}
