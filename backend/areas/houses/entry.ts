/*
 * Enters new houses and rooms, and suggests titles, descriptions and labels for them. A house
 * starts as a blank home with one room record standing for it; the form is then copied in, the
 * address checked, and pictures and goods added. A whole house puts its price on that record,
 * while a shared house gets a further record with its own price for each room. Pricing comes after
 * the form has been copied, because it needs the area.
 */
import {
  autoCreateDesc,
  autoCreateTitle,
  houseShareAdd,
  houseShareAddRoom,
  houseWholeAdd,
  listHouseLable,
  type SavedHouse,
} from '@/areas/houses/api/houses'
import { HOUSE_EXISTS, HouseType, RentalMode } from '@/areas/houses/codes'
import { blankBroadband, filled, type NewHouse, type NewRoom } from '@/areas/houses/rules/records'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { furnish } from '../goods/actions'
import { addRoom, blankHome, isTaken, requireStaff, takeHouse, takeRoom } from './forms'
import type { Home, Room } from './model'
import { toPictures } from './pictures'
import { readPricing } from './pricing'
import { addressOfHome, findToChange, PUBLIC_AREA } from './rooms'

function equip(context: Context, room: Room, { picVideoList, roomGoodsList }: NewHouse | NewRoom): void {
  room.pictures = toPictures(context.store, picVideoList)
  furnish(context, room, roomGoodsList)
}

function addHouse(context: Context, form: NewHouse, houseType: HouseType): Room {
  const { store, me } = context
  requireRight(context, 'mk_house_index_tjfy')
  const isWhole = houseType === HouseType.whole
  // A broadband record is made only if at least one of its fields is filled in; otherwise the home
  // has none.
  const home = blankHome(store, {
    ...requireStaff(context, form),
    tenantId: me.enterprise.tenantId,
    houseType,
    rentalMode: isWhole ? RentalMode.whole : RentalMode.byRoom,
    broadband: Object.values(form.houseBroadbandForm).some(Boolean)
      ? filled(blankBroadband(), form.houseBroadbandForm)
      : undefined,
  })
  // In a shared house this first record is the public area, not a room to let.
  const room = addRoom(store, home, isWhole ? '整租' : PUBLIC_AREA)
  takeHouse(store, room, form)
  // The address comes from the form, so it can be compared only after takeHouse. This refusal
  // carries a code of its own, by which a caller can tell it from the others.
  if (isTaken(store, home)) fail(`${addressOfHome(store, home)}已存在`, HOUSE_EXISTS)
  equip(context, room, form)
  return room
}

function addSharedRoom(context: Context, home: Home, form: NewRoom): void {
  const room = addRoom(context.store, home, '')
  // A room sent without a check code takes the one filed for its house. The || also passes over an
  // empty string, which ?? would keep.
  takeRoom(context.store, room, { ...form, checkCode: form.checkCode || (home.filing?.checkCode ?? '') })
  // Must follow takeRoom, which sets the area that a rent by the square metre is multiplied by.
  Object.assign(room, readPricing(form, room.area))
  equip(context, room, form)
}

const saved = ({ store }: Context, home: Home): SavedHouse => ({
  housePid: home.id,
  fullAddress: addressOfHome(store, home),
  houseAlias: home.alias,
})

/**
 * An unknown id ends in a refusal, so callers can take the fields apart without a check.
 */
const communityFor = ({ store }: Context, id: string) => store.houses.communities.get(id) ?? fail('请先选择小区地址')

const usualLabels = ['急租', '业主好沟通', '钥匙在门店', '待保洁', '可议价']

export const entryHandlers = [
  answer(houseWholeAdd, (form, context) => {
    const room = addHouse(context, form, HouseType.whole)
    Object.assign(room, readPricing(form, room.area))
    return saved(context, room.home)
  }),

  answer(houseShareAdd, ({ roomList, pubAreaGoodsList: roomGoodsList, ...form }, context) => {
    // The goods of the public area go in under the name that equip reads, so they end up on the
    // record for that area.
    const { home } = addHouse(context, { ...form, roomGoodsList }, HouseType.shared)
    // One after another, so that a second room named A meets the first and is refused.
    for (const room of roomList) addSharedRoom(context, home, room)
    return saved(context, home)
  }),

  answer(houseShareAddRoom, (form, context) => {
    const { home } = findToChange(context, form.housePid, 'edit')
    if (home.houseType !== HouseType.shared) fail('只有合租房源可以添加房间')
    addSharedRoom(context, home, form)
  }),

  answer(autoCreateTitle, ({ houseType, communityId, room, livingRoom, toilet }, context) => {
    const { name, areaName } = communityFor(context, communityId)
    // Two bedrooms, one living room and one bathroom read 2室1厅1卫; other house types get the
    // wording for a single room.
    return houseType === HouseType.whole
      ? `整租 ${name} ${room}室${livingRoom}厅${toilet}卫`
      : `合租 ${name} ${areaName}品质单间`
  }),

  answer(autoCreateDesc, ({ communityId }, context) => {
    const { name, areaName, address } = communityFor(context, communityId)
    const promotionDesc = `${name}位于${areaName}${address}，交通便利，生活配套齐全，家具家电齐备，拎包即可入住。`
    return { promotionDesc, shortPromotionDesc: `${promotionDesc}支持短租，租期灵活。` }
  }),

  answer(listHouseLable, (_query, { store, me }) => {
    // Rooms without labels add nothing. The set drops repeats and keeps the order, so the usual
    // labels come first.
    const used = store.houses.rooms.by('tenant', me.enterprise.tenantId).flatMap(({ labels }) => labels ?? [])
    return [...new Set([...usualLabels, ...used])]
  }),
]
