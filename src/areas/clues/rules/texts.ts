import { formatDay } from '@/core/date'
import { formatRent, formatYuan } from '@/core/money'
import type { Clue, Enquiry, Layout, OfferedHouse } from '../api'
import { PriceUnit } from '../codes'

const counts = { room: '室', livingRoom: '厅', kitchen: '厨', toilet: '卫' } as const
/** "2室1厅", with the counts that are known. */
const layoutText = (layout: Layout) =>
  (['room', 'livingRoom', 'kitchen', 'toilet'] as const)
    .flatMap(part => (layout[part] === undefined ? [] : `${layout[part]}${counts[part]}`))
    .join('')
const joined = (...parts: unknown[]) => parts.filter(Boolean).join(' ')

export const placeText = ({ cityName, areaName, townName, address }: Partial<OfferedHouse>) =>
  joined(cityName, areaName, townName, address)
export const wantedPlace = ({ cityName, locationInfo }: Clue) => joined(cityName, locationInfo)
export const wantedTypes = ({ demandHouseTypeList }: Clue) => demandHouseTypeList.map(({ name }) => name).join('、')
export const budgetText = ({ minMoney, maxMoney }: Clue) =>
  maxMoney ? `${formatYuan(minMoney)} - ${formatYuan(maxMoney)}` : ''

/** What was entered of the size, however little. */
export function sizeText(house: OfferedHouse): string {
  const { roomTypeQuantity, roomQuantity, room, livingRoom, kitchen, toilet, area } = house
  return roomTypeQuantity || roomQuantity
    ? joined(roomTypeQuantity && `${roomTypeQuantity}种房型`, roomQuantity && `${roomQuantity}间`)
    : joined(
        (room || livingRoom || kitchen || toilet) && layoutText({ ...house, room: room || 0 }),
        area && `${area}㎡`,
      )
}

export function priceText({ price, unit }: OfferedHouse): string {
  if (!price) return ''
  return unit === PriceUnit.tenThousand ? `${price / 1_000_000}万元/月` : formatRent(price)
}

export const viewingTime = ({ seeTime, seeHour }: Enquiry) =>
  joined(formatDay(seeTime), seeHour !== undefined && `${String(seeHour).padStart(2, '0')}:00`)
export const delegatedHouse = (house: Enquiry) =>
  joined(
    layoutText(house),
    house.orientationName && `朝${house.orientationName}`,
    house.price && formatRent(house.price),
  )
