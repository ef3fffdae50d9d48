/*
 * Makes the display texts for leads, houses and enquiries. Many fields may be missing, so the
 * parts go through `joined`, which leaves out what isn't there.
 */
import { formatDay } from '@/core/date'
import { formatRent, formatYuan } from '@/core/money'
import type { Clue, Enquiry, Layout, OfferedHouse } from '../api'
import { PriceUnit } from '../codes'

/**
 * An undefined count is skipped, but a 0 is shown, as in "2室0厅".
 */
const counts = { room: '室', livingRoom: '厅', kitchen: '厨', toilet: '卫' } as const
/** "2室1厅", with the counts that are known. */
const layoutText = (layout: Layout) =>
  (['room', 'livingRoom', 'kitchen', 'toilet'] as const)
    .flatMap(part => (layout[part] === undefined ? [] : `${layout[part]}${counts[part]}`))
    .join('')
/**
 * Drops falsy parts, a 0 too, which lets callers write `value && text`.
 */
const joined = (...parts: unknown[]) => parts.filter(Boolean).join(' ')

export const placeText = ({ cityName, areaName, townName, address }: Partial<OfferedHouse>) =>
  joined(cityName, areaName, townName, address)
export const wantedPlace = ({ cityName, locationInfo }: Clue) => joined(cityName, locationInfo)
export const wantedTypes = ({ demandHouseTypeList }: Clue) => demandHouseTypeList.map(({ name }) => name).join('、')
/**
 * A maximum of 0 is saved for no bound, so then there is no text, even with a minimum.
 */
export const budgetText = ({ minMoney, maxMoney }: Clue) =>
  maxMoney ? `${formatYuan(minMoney)} - ${formatYuan(maxMoney)}` : ''

/**
 * 3 types with 20 rooms give "3种房型 20间"; without a number of rooms, layout and area are shown.
 */
export const sizeText = (house: OfferedHouse): string =>
  house.roomQuantity
    ? joined(house.roomTypeQuantity && `${house.roomTypeQuantity}种房型`, `${house.roomQuantity}间`)
    : joined(house.room && layoutText(house), house.area && `${house.area}㎡`)

export function priceText({ price, unit }: OfferedHouse): string {
  if (!price) return ''
  // The price is in fen: 1,500,000 gives "1.5万元/月".
  return unit === PriceUnit.tenThousand ? `${price / 1_000_000}万元/月` : formatRent(price)
}

/**
 * Compared with undefined so that hour 0 still shows, as "00:00".
 */
export const viewingTime = ({ seeTime, seeHour }: Enquiry) =>
  joined(formatDay(seeTime), seeHour !== undefined && `${String(seeHour).padStart(2, '0')}:00`)
export const delegatedHouse = (house: Enquiry) =>
  joined(
    layoutText(house),
    house.orientationName && `朝${house.orientationName}`,
    house.price && formatRent(house.price),
  )
