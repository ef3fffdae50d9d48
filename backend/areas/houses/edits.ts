/*
 * Applies the edit forms of houses and rooms to the records in the store. A handler finds the room
 * along with the right to change it, lets the take functions copy the form into room or home, and
 * for project rooms and prices also writes a log entry. Changes that can move a door run inside a
 * check on the address. Rent and base price have separate rights, so the price handler merges what
 * was sent with what must stay.
 */
import {
  editBroadInfo,
  editHouse,
  editPropertyInfo,
  feeSchemeEdit,
  hoseShareEdit,
  hoseShareEditRoom,
  houseWholeBasicEdit,
  pubAreaEdit,
  type HouseEdit,
} from '@/areas/houses/api/houses'
import { houseCentralizedShareRoomEdit, houseCentralizedWholeRoomEdit } from '@/areas/houses/api/projects'
import { BasePriceType, ChangeType, HouseType, RentalMode } from '@/areas/houses/codes'
import { blankBroadband, filled, type HouseForm, type ProjectRoomForm } from '@/areas/houses/rules/records'
import { houseMark } from '@/areas/houses/rules/rights'
import { pick } from '@/core/copy'
import { formatRent } from '@/core/money'
import { holds, requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import {
  isTaken,
  takeDoor,
  takeHouse,
  takeConditions,
  takePapers,
  takeProperty,
  takeRoom,
  takeRoomName,
  takeSpace,
} from './forms'
import { logChange } from './log'
import type { Room } from './model'
import { readPricing } from './pricing'
import { addressOfHome, findRoom, findToChange, findToPrice, isHome, isLettable } from './rooms'

/**
 * Each form fits one house type, so a form opened before the house was converted is refused here.
 * Sending owners takes the property right on top of the right to edit.
 */
function findToEdit(context: Context, form: { id: string; propertyOwnerList?: unknown }, houseType: HouseType): Room {
  const room = findToChange(context, form.id, 'edit')
  if (room.home.houseType !== houseType) fail('房源类型已变更，请重新打开')
  if (form.propertyOwnerList) requireRight(context, houseMark('property', room.home))
  return room
}

/** Refuses a change that moves the house to the address of another. */
function keepingAddressesApart({ store }: Context, { home }: Room, change: () => void): void {
  // isTaken judges the home as it stands, so the change has to come first. Comparing the address
  // before and after lets a house that stays where it is pass without that question.
  const before = addressOfHome(store, home)
  change()
  const address = addressOfHome(store, home)
  if (address !== before && isTaken(store, home)) fail(`${address}已存在`)
}

function changeHouse(context: Context, form: HouseEdit<HouseForm>, houseType: HouseType): void {
  const room = findToEdit(context, form, houseType)
  // The id of a single room gets through findToEdit too, yet this form describes the whole house.
  if (!isHome(room)) fail('请选择整套房源')
  keepingAddressesApart(context, room, () => takeHouse(context.store, room, form))
}

function changeProjectRoom(form: HouseEdit<ProjectRoomForm>, context: Context): void {
  const { store, me } = context
  const room = findToEdit(context, form, HouseType.centralized)
  keepingAddressesApart(context, room, () => takeDoor(room.home, form))
  // A single room takes its name from the form, and a house let whole is named after its door. The
  // public area of a house let by the room fits neither case and keeps its name.
  if (!isHome(room)) takeRoomName(store, room, form.roomName)
  else if (room.home.rentalMode === RentalMode.whole) room.name = form.doorplate
  takeSpace(room, form)
  takeConditions(store, room, form)
  takePapers(store, room.home, form)
  room.comment = form.comment
  logChange(store, room, ChangeType.details, '编辑房间信息', me.employee.empId)
}

export const editHandlers = [
  answer(editHouse, (form, context) => changeHouse(context, form, HouseType.whole)),
  answer(houseWholeBasicEdit, (form, context) => changeHouse(context, form, HouseType.whole)),
  answer(hoseShareEdit, (form, context) => changeHouse(context, form, HouseType.shared)),
  answer(hoseShareEditRoom, (form, context) =>
    takeRoom(context.store, findToEdit(context, form, HouseType.shared), form),
  ),
  answer(houseCentralizedWholeRoomEdit, changeProjectRoom),
  answer(houseCentralizedShareRoomEdit, changeProjectRoom),
  answer(pubAreaEdit, changeProjectRoom),

  answer(editPropertyInfo, (form, context) => {
    const { home } = findToChange(context, form.id, 'edit')
    requireRight(context, houseMark('property', home))
    takeProperty(context.store, home, form)
  }),

  answer(editBroadInfo, (form, context) => {
    const { home } = findRoom(context, form.houseId)
    // Replaces the former record instead of merging into it.
    home.broadband = filled(blankBroadband(), form)
  }),

  answer(feeSchemeEdit, (form, context) => {
    // Who may set one of the two prices leaves the other as it is. Either may set the commission.
    const room = findToPrice(context, form.houseId)
    const maySetRent = holds(context, houseMark('rentPlans', room.home))
    if (!isLettable(room)) fail('请选择具体的房间')
    // Read before anything is written: the old price goes into the log, and the other two are put
    // back if the sender may not set them.
    const { price: before, basePrice, priceRules } = room
    const maySetBase = holds(context, houseMark('price', room.home))
    // Without the right to the base price, the type that was sent has no say in how the form is
    // read.
    const sent = readPricing(maySetBase ? form : { ...form, basePriceType: BasePriceType.fixed }, room.area)
    // Rent and the remaining terms stay as they are; the commission is laid over the existing
    // terms.
    if (!maySetRent) {
      const commission = pick(sent.terms, ['isCommission', 'isCommissionImmediate', 'commissionSchemeForm'])
      Object.assign(room, pick(sent, ['basePrice', 'priceRules']), { terms: { ...room.terms, ...commission } })
    } else Object.assign(room, sent, !maySetBase && { basePrice, priceRules })

    // Here room.price is already the new rent. If it equals the old one, the log speaks of changed
    // settings rather than of a move from one amount to the same.
    const change = room.price === before ? '修改租金配置' : `租金由${formatRent(before)}调整为${formatRent(room.price)}`
    const note = form.comment ? `，备注：${form.comment}` : ''
    logChange(context.store, room, ChangeType.rent, change + note, context.me.employee.empId)
  }),
]
