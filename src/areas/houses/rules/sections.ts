/*
 * Decides which sections a house's information page has, and in what order. The house is first
 * sorted into one of seven kinds, the kind picks a fixed list, and conditions on partnership,
 * rights and city then strike single sections from it. Names are added last.
 */
import type { HeldMarks } from '@/core/marks'
import { isCentralized, isLetByRoom, isOwnParent, isPublicPlace, type HouseIdentity } from './identity'
import { houseMark } from './rights'

/** Cities that keep a file about every house that is let there. */
export const filingCities: readonly string[] = ['e30bdb2b84d5435aa575037864c7873b']

const names = {
  rent: '租金信息',
  room: '房间信息',
  house: '房屋信息',
  area: '公区信息',
  other: '其他信息',
  goods: '房间物品配置',
  more: '扩展信息',
  property: '产权信息',
  filing: '备案信息',
  accounts: '水电燃户号信息',
  broadband: '宽带网络信息',
  inspector: '定期巡检人',
  roomTypeChoice: '所属房型',
  roomType: '房型信息',
  project: '查看公共配置及周边介绍',
  shop: '所属门店',
} as const

/**
 * Taken from the keys of the names, so a section can't be listed without having one.
 */
export type HouseSection = keyof typeof names

type Kind = 'whole' | 'shared' | 'sharedRoom' | 'centralized' | 'suite' | 'suiteRoom' | 'place'

/**
 * A public place is recognised before anything else is asked. A house that isn't its own parent is
 * a room of another one; a centralized one of these is a 'suiteRoom', however it is let.
 */
function kindOf(house: HouseIdentity): Kind {
  if (isPublicPlace(house)) return 'place'
  const isRoom = !isOwnParent(house)
  if (isCentralized(house)) return isRoom ? 'suiteRoom' : isLetByRoom(house) ? 'suite' : 'centralized'
  return isRoom ? 'sharedRoom' : isLetByRoom(house) ? 'shared' : 'whole'
}

/**
 * Common to 'centralized' and 'suite', which differ in what stands before it.
 */
const ofProject: readonly HouseSection[] = [
  'goods',
  'property',
  'filing',
  'accounts',
  'broadband',
  'roomTypeChoice',
  'roomType',
  'project',
  'shop',
]

const sections: Record<Kind, readonly HouseSection[]> = {
  whole: ['rent', 'room', 'other', 'goods', 'more', 'property', 'filing', 'accounts', 'broadband', 'inspector', 'shop'],
  shared: ['house', 'other', 'goods', 'property', 'filing', 'accounts', 'broadband', 'inspector', 'shop'],
  sharedRoom: ['rent', 'room', 'goods', 'inspector', 'shop'],
  centralized: ['rent', 'room', ...ofProject],
  suite: ['house', ...ofProject],
  suiteRoom: ['rent', 'room', 'goods', 'shop'],
  place: ['area', 'project', 'shop'],
}

/** What the information about a house is divided into, in its order. Partners see what is offered. */
export function houseSections(
  house: HouseIdentity & { cityId: string; isCooperation?: number },
  marks: HeldMarks,
): { section: HouseSection; name: string }[] {
  // Holds just the sections with a condition. A missing entry reads as undefined and becomes true
  // below, while false stays false.
  const isShown: Partial<Record<HouseSection, boolean>> = {
    property: !house.isCooperation && marks.has(houseMark('property', house)),
    filing: !house.isCooperation && filingCities.includes(house.cityId),
    accounts: !house.isCooperation,
    broadband: !house.isCooperation,
  }
  return sections[kindOf(house)]
    .filter(section => isShown[section] ?? true)
    .map(section => ({ section, name: names[section] }))
}
