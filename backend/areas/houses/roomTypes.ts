/*
 * Keeps the room types of projects and applies them to rooms. What a type gives a room falls into
 * two parts: sharedFacts are written to its rooms again whenever an edit changes them, while
 * startFrom copies the rest once and leaves it to the room. readType turns a form into a stored
 * type and toView turns it back. Rooms receive a type through configureRooms, which also sets size
 * and rent, or through roomTypeChange, which takes over less.
 */
import {
  getRoomTypeAssetsDict,
  houseCentralizedRoomConfig,
  houseRoomType,
  houseRoomUnifiedConfig,
  roomTypeAdd,
  roomTypeChange,
  roomTypeDelete,
  roomTypeEdit,
  roomTypeView,
  type RoomsConfig,
  type RoomType as RoomTypeView,
  type SentRoomType,
} from '@/areas/houses/api/projects'
import { ChangeType, RoomLevel, RoomStatus } from '@/areas/houses/codes'
import { shiftChoices } from '@/areas/houses/rules/convert'
import { blankLayout, blankRoomType, filled, type RoomSettings } from '@/areas/houses/rules/records'
import { holds, requireRightOver } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import { flag } from '../../queries'
import { setGoodsCounts } from '../goods/actions'
import { goodsCounts, goodsOf } from '../goods/state'
import { picturesOf } from './cells'
import { dayOf, takeArea, takeSpace } from './forms'
import { logChange } from './log'
import type { Project, Room, RoomType } from './model'
import { toPictures } from './pictures'
import { readPricing, storedPrices } from './pricing'
import { EDIT_PROJECT, findProject, findProjectToChange, roomsOf } from './projects'
import { findToChange, isHome, isLettable, isUnallocated } from './rooms'

const EDIT_ROOMS = 'mk_house_centralized_bjfyxx'

/**
 * The type is found by id alone; looking up its project then fails for a type of another company.
 */
function findType(context: Context, id: string): { type: RoomType; project: Project } {
  const type = context.store.houses.roomTypes.get(id) ?? fail('房型不存在', 404)
  return { type, project: findProject(context, type.projectId) }
}

/**
 * Searches the types of the room's own project, so a type from a different project is refused even
 * if it exists.
 */
function typeFor({ store }: Context, { home }: Room, id: string): RoomType {
  return store.houses.roomTypes.by('project', home.projectId).find(type => type.id === id) ?? fail('房型不存在')
}

/** Those who set up rooms from a type need its base price as well. */
const seesBasePrice = (context: Context) => holds(context, ['mk_house_centralized_ckdj', EDIT_PROJECT])

function toView(context: Context, type: RoomType): RoomTypeView {
  const { id, name, area, innerArea, orientation, userLimit, price, terms } = type
  // Shifting the choices by -1 undoes the shift by 1 that readType makes before storing. Change
  // both together, or each round of view and save would move the choices. Later spreads win over
  // earlier ones.
  return {
    ...shiftChoices(filled(blankRoomType(), type.details), -1),
    ...filled(blankLayout(), type),
    ...{ id, name, area, orientation },
    // What nobody has filled in.
    innerArea: innerArea || undefined,
    userLimit: userLimit || undefined,
    ...storedPrices(type, seesBasePrice(context)),
    rentalPrice: price,
    otherExpensesList: terms.otherExpenses,
    picList: picturesOf(context.store, type.pictures),
  }
}

function readType({ store }: Context, form: SentRoomType, id: string): RoomType {
  const { name, area = 0, orientation, buildingProjectId: projectId } = form
  // Stored as 0 when missing, which toView shows as not filled in.
  const [innerArea, userLimit] = [form.innerArea ?? 0, form.userLimit ?? 0]
  // Names are unique within a project, not across projects. The id lets a type keep its own name
  // in an edit.
  if (store.houses.roomTypes.by('project', projectId).some(other => other.name === name && other.id !== id))
    fail('该房型名称已存在')
  const { decorationTypeId, initDecorationTypeId, propertyFees, isShortRent } = form
  const { viewType, waterType, electricityType } = shiftChoices(form, 1)
  const { genderRequire, receptionRequireIdList, tagList, goodsList, introduction, vrUrl } = form
  // The form has two fields for the rent where readPricing expects actualPrice. The price per
  // square meter is taken if it is there, even as 0, and the monthly rent otherwise.
  return {
    ...{ id, projectId, name, area, innerArea, orientation, userLimit },
    ...filled(blankLayout(), form),
    ...readPricing(
      { ...form, actualPrice: form.pricePerSquareMeter ?? form.rentalPrice, otherExpenses: form.otherExpensesList },
      area,
    ),
    details: {
      ...{ decorationTypeId, initDecorationTypeId, propertyFees, isShortRent, viewType, waterType, electricityType },
      ...{ genderRequire, receptionRequireIdList, tagList, goodsList, introduction, vrUrl },
    },
    pictures: toPictures(store, form.picVideoList),
  }
}

/** What every room of a type has as the type has it. */
const sharedFacts = (type: RoomType) => ({
  ...filled(blankLayout(), type),
  decorationTypeId: type.details.decorationTypeId ?? '',
})

/** What a room only starts with when it is given a type. */
function startFrom({ store, me }: Context, room: Room, type: RoomType): void {
  // The blanks stand in for what the type leaves open, so those fields of the room are overwritten
  // too.
  const details = filled(blankRoomType(), type.details)
  // Tags are ids on the type but names on the room; an id that the dictionary doesn't know is
  // dropped.
  Object.assign(room, {
    roomTypeId: type.id,
    initDecorationTypeId: details.initDecorationTypeId,
    tags: dictionaryEntries('houseTag').flatMap(({ id, name }) => (details.tagList.includes(id) ? name : [])),
    requirementIds: details.receptionRequireIdList,
    genderRequire: details.genderRequire,
    isShortRent: Boolean(details.isShortRent),
    viewType: details.viewType,
    description: details.introduction,
  } satisfies Partial<Room>)
  // Goods already in the room are kept; the type's list serves only a room that has none.
  if (!goodsOf(store, room.id).length) setGoodsCounts(store, room, details.goodsList, me.employee.empId)
}

/** Gives a room its size and its rent, with which it is ready to be let. */
export function takeSettings(room: Room, form: RoomSettings): void {
  if (isUnallocated(room) && room.setStatus === RoomStatus.configuring) room.setStatus = undefined
  // The room's own property fees are put over those of the form, so they survive a shared
  // configuration. This step has to precede readPricing, which works with the room's new area.
  takeSpace(room, { ...form, propertyFees: room.propertyFees })
  Object.assign(room, {
    userLimit: form.userLimit ?? 0,
    availableDate: dayOf(form.avaliableDate) ?? room.availableDate,
  })
  // A place that isn't lettable takes size, limit and date but no rent.
  if (isLettable(room)) Object.assign(room, readPricing(form, room.area))
}

function configureRooms(form: RoomsConfig, context: Context) {
  for (const id of form.houseRoomIdList) {
    const room = findToChange(context, id, EDIT_PROJECT)
    // All places in a request must fit the level it names: homes with the level for rooms, the
    // others with a different one.
    if (isHome(room) !== (form.level === RoomLevel.rooms)) fail('子间不可和合租公区、整租房源一同配置')
    // A room that already has this type skips the step, so configuring it again doesn't reset its
    // tags, description or requirements.
    if (isHome(room) && room.roomTypeId !== form.roomTypeId) {
      const type = typeFor(context, room, form.roomTypeId)
      Object.assign(room, sharedFacts(type))
      startFrom(context, room, type)
    }
    // Follows startFrom, so the form's values come last. The rent is called rentalPrice here and
    // actualPrice in the settings.
    takeSettings(room, { ...form, actualPrice: form.rentalPrice })
    logChange(context.store, room, ChangeType.details, '统一配置房间', context.me.employee.empId)
  }
  return { isRoomSync: flag(false) }
}

export const roomTypeHandlers = [
  answer(houseRoomType, ({ id }, context) =>
    context.store.houses.roomTypes.by('project', findProject(context, id).id).map(type => toView(context, type)),
  ),
  answer(roomTypeView, ({ id }, context) => toView(context, findType(context, id).type)),

  answer(getRoomTypeAssetsDict, ({ roomTypeId }, context) => {
    // Without a type the list is empty, and each kind of goods comes back with quantity 0.
    const goods = roomTypeId ? findType(context, roomTypeId).type.details.goodsList : []
    return goodsCounts(context.store, '').map(kind => ({
      ...kind,
      quantity: goods?.find(({ id }) => id === kind.id)?.quantity ?? 0,
    }))
  }),

  answer(roomTypeAdd, (form, context) => {
    findProjectToChange(context, form.buildingProjectId, EDIT_PROJECT)
    context.store.houses.roomTypes.add(readType(context, form, context.store.newId()))
  }),

  answer(roomTypeEdit, (form, context) => {
    const { type, project } = findType(context, form.id)
    requireRightOver(context, EDIT_ROOMS, project.maintainerId, '您无权限修改')
    // Kept as text because the type is changed in place below; a comparison afterwards would find
    // no difference.
    const before = JSON.stringify(sharedFacts(type))
    // Somebody who may not see the base price was shown 0 and no rules, and the form sends that
    // back. The stored values are put over it so that saving doesn't erase them.
    const kept = seesBasePrice(context) ? {} : { basePrice: type.basePrice, priceRules: type.priceRules }
    // The project id comes from the stored type and not from the form, so an edit can't move a
    // type to another project.
    Object.assign(type, readType(context, { ...form, buildingProjectId: project.id }, type.id), kept)

    const isChanged = JSON.stringify(sharedFacts(type)) !== before
    // Rooms are touched only when a shared fact differs. A new name or price leaves the list
    // empty, and isRoomSync then tells that no room was updated.
    const rooms = isChanged ? roomsOf(context.store, project).filter(room => room.roomTypeId === type.id) : []
    for (const room of rooms) Object.assign(room, sharedFacts(type))
    return { isRoomSync: flag(rooms.length) }
  }),

  answer(roomTypeDelete, ({ id }, context) => {
    const { type, project } = findType(context, id)
    findProjectToChange(context, project.id, EDIT_PROJECT)
    // Rooms refer to their type by id, so a type in use has to stay.
    if (roomsOf(context.store, project).some(room => room.roomTypeId === id)) fail('该房型下还存在房间，不可删除')
    context.store.houses.roomTypes.remove(type)
  }),

  answer(roomTypeChange, ({ id, roomTypeId }, context) => {
    const room = findToChange(context, id, EDIT_ROOMS)
    const type = typeFor(context, room, roomTypeId)
    // Takes just the shared facts and, below, the size. Rent, tags, goods and description stay as
    // they are, unlike in configureRooms, which calls startFrom for a new type.
    Object.assign(room, { roomTypeId }, sharedFacts(type))
    takeArea(room, type.area, type.innerArea)
    return { isRoomSync: flag(false) }
  }),

  answer(houseCentralizedRoomConfig, configureRooms),
  answer(houseRoomUnifiedConfig, configureRooms),
]
