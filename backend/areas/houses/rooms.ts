import { houseMark, isNoteRight, seesBasePrice, type HouseRight } from '@/areas/houses/rules/rights'
import type { Fen } from '@/core/money'
import type { Mark } from '@/core/marks'
import { HouseType, RentalMode } from '@/areas/houses/codes'
import { isCentralized, isPublicPlace, nameOfRoom, PUBLIC_AREA } from '@/areas/houses/rules/identity'
import { holds } from '../../checks'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { departmentsBelow, mayManage } from '../accounts/departments'
import { roles, type Role } from '../accounts/roles'
import type { Person } from '../accounts/model'
import type { Community, Home, Room } from './model'

export { isCentralized, isPublicPlace, PUBLIC_AREA }

/** The part that the rooms of a house share, or a house let whole. */
export const isHome = (room: Room) => room.id === room.home.id
/** A unit that can be rented: a house let whole, or one room of the others. */
export const isLettable = (room: Room) =>
  !isPublicPlace(room.home) && isHome(room) === (room.home.rentalMode === RentalMode.whole)

/** A room of a project that has a number and nothing else yet. */
export const isUnallocated = (room: Room) => room.home.houseType === HouseType.centralized && !room.area

export const communityOf = (store: Store, { communityId }: { communityId: string }): Community =>
  store.houses.communities.get(communityId)!

/** "翠苑三区12栋2单元401室"; public areas end in their name. */
export function addressOfHome(store: Store, home: Home): string {
  const { buildingNo, unit, doorplate } = home
  const place = `${buildingNo && `${buildingNo}栋`}${unit && `${unit}单元`}${doorplate && `${doorplate}室`}`
  const project = home.projectId ? store.houses.projects.get(home.projectId)?.name : undefined
  return `${project ?? communityOf(store, home).name}${place}`
}

export function addressOf(store: Store, room: Room): string {
  const home = addressOfHome(store, room.home)
  if (isPublicPlace(room.home)) return `${home}${room.name}`
  return isHome(room) ? home : home + nameOfRoom(room.name)
}

/** The room with its door plate: "401-A"; a suite's rooms read "401 • A". */
export function fullNameOf({ home, name, id }: Room): string {
  if (isPublicPlace(home)) return name
  if (id === home.id) return home.doorplate
  return isCentralized(home) ? `${home.doorplate} • ${name}` : `${home.doorplate}-${name}`
}

export const nextRoomNumber = ({ houses }: Store): string =>
  `FY${String(houses.rooms.size + houses.rooms.removed().length + 1).padStart(5, '0')}`

/** The room with this id, even if it was deleted. */
export const anyRoom = (store: Store, id: string | undefined): Room | undefined => store.houses.rooms.known(id)

export const anyRooms = (store: Store, ids: readonly string[]): Room[] => ids.flatMap(id => anyRoom(store, id) ?? [])

export function seesAllHouses({ employee }: Person): boolean {
  const role: Role = roles[employee.roleId]
  return !!role.seesAll
}

/** Whose houses a person sees: those of the departments they work in, or all. */
export function visibleTo(store: Store, person: Person): (room: Room) => boolean {
  if (seesAllHouses(person)) return () => true
  const { employee } = person
  const departments = new Set(
    [employee.deptId, ...(employee.partTimeDeptIds ?? [])].flatMap(id => departmentsBelow(store, id)),
  )
  return room => departments.has(room.home.deptId)
}

/** The rooms that the person may see and somebody could rent. */
export const lettableRooms = ({ store, me }: Context): Room[] =>
  store.houses.rooms.by('tenant', me.enterprise.tenantId).filter(isLettable).filter(visibleTo(store, me))

/** What partners offer beside the company's own houses. */
export const partnerRooms = ({ store, me }: Context): Room[] =>
  (store.houses.partners.get(me.enterprise.tenantId) ?? [])
    .flatMap(id => store.houses.rooms.by('tenant', id))
    .filter(isLettable)

const GONE = '房源不存在或已删除'

/** A house, room or public area of the person's company. */
export function findRoom({ store, me }: Context, id: string | undefined): Room {
  const room = store.houses.rooms.get(id)
  return room?.home.tenantId === me.enterprise.tenantId ? room : fail(GONE, 404)
}

/** The house with all its rooms, the shared part first. */
export function findHome(context: Context, id: string | undefined): { home: Home; rooms: readonly Room[] } {
  const { home } = findRoom(context, id)
  return { home, rooms: context.store.houses.rooms.by('home', home.id) }
}

const isMark = (right: HouseRight | Mark): right is Mark => right.startsWith('mk_')

/** Finds what the person wants to change, and refuses when the house isn't theirs to change. */
export function findToChange(context: Context, id: string | undefined, right: HouseRight | Mark): Room {
  const room = findRoom(context, id)
  const mark = isMark(right) ? right : houseMark(right, room.home)
  const isAllowed = isNoteRight(right) ? holds(context, mark) : mayManage(context.me, mark, room.home.maintainerId)
  if (!isAllowed) fail('您无权限修改')
  return room
}

/** Either right will do to change what a house costs. */
export function findToPrice(context: Context, id: string | undefined): Room {
  const mayPlan = holds(context, houseMark('rentPlans', findRoom(context, id).home))
  return findToChange(context, id, mayPlan ? 'rentPlans' : 'price')
}

/** The ids whose records a question is about: of one room, or of a house with all that belongs to it. */
export function scopeOf(context: Context, { houseId, housePid }: { houseId?: string; housePid?: string }): string[] {
  if (houseId) return [findRoom(context, houseId).id]
  const { home, rooms } = findHome(context, housePid)
  const removed = context.store.houses.rooms.removed().filter(room => room.home.id === home.id)
  return [...rooms, ...removed].map(room => room.id)
}

/** The lowest rent that may be agreed; 0 for those who may neither know nor set it. */
export const basePriceFor = (context: Context, room: Room): Fen => (maySeeBasePrice(context, room) ? room.basePrice : 0)

export const maySeeBasePrice = ({ visitor }: Context, { home }: Room): boolean =>
  visitor?.enterprise.tenantId === home.tenantId && seesBasePrice(home, visitor.marks)
