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

/** Where neither is told though not all rooms are let, nobody has counted them. */
const isCounted = (figures: HouseFigures) =>
  figures.vacantQuantity !== undefined || figures.dispositionQuantity !== undefined || !closedQuantity(figures)

/** A dash, and not 0, where they weren't counted. */
export const unletIn = (
  figures: HouseFigures | undefined,
  name: 'vacantQuantity' | 'dispositionQuantity',
): number | string => (figures && !isCounted(figures) ? '-' : figureIn(figures, name))
export const closedIn = (figures: HouseFigures | undefined): number | string =>
  figures && isCounted(figures) ? closedQuantity(figures) : '-'
