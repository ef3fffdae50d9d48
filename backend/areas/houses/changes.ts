/*
 * Changes houses and rooms that already exist: their state, lock, price, tags, remarks, people and
 * goods, up to their removal. Each handler first finds the room through a lookup that is told
 * which right is needed, then checks the request and changes the room in place. Changes of state,
 * lock and maintainer also write to the room's log. Price changes and goods are passed on to
 * modules of their own.
 */
import {
  commentEdit,
  deptEdit,
  houseBizHouseMakeTag,
  houseChangeStatus,
  houseDeleteHousePid,
  houseDeleteRoom,
  houseModifyPrice,
  houseOpenClose,
  housePubLock,
  houseWholeCommentEdit,
  maintainerEdit,
  openCloseRoom,
  roomRemindContentEdit,
  updateGoodsConfig,
  type AfterRentTag,
  type HouseLock,
} from '@/areas/houses/api/houses'
import { ChangeType, OpenOrClose, RentalMode, RoomStatus, roomStates, TagType } from '@/areas/houses/codes'
import { parseDate } from '@/core/date'
import { requireAmount } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { currentContract } from '../tenantContracts/actions'
import { nameOfDepartment } from '../accounts/departments'
import { setGoodsCounts } from '../goods/actions'
import { endShares } from '../meters/closing'
import { metersServing } from '../meters/sharing'
import { logChange } from './log'
import type { Home, Room } from './model'
import { adjustPrices } from './priceAdjustments'
import { findHome, findRoom, findToChange, findToPrice, isUnallocated } from './rooms'
import { refuseWhileUsed, removeRooms } from './removal'
import { lockedTypeOf, lockReasons, lockText } from './roomLock'
import { staffOf } from './staff'

export function openOrClose({ store, me }: Context, rooms: readonly Room[], op: number): void {
  // Checked for the whole list before the loop, so that one room in use keeps all of them open
  // instead of leaving the house half closed. Opening needs no such check.
  if (op !== OpenOrClose.open) refuseWhileUsed(store, rooms, '关闭')
  for (const room of rooms) {
    // Skips a room that is already as wanted, which also keeps the log free of empty entries.
    // Closing a closed room compares true with true and goes on to the next; opening it compares
    // true with false and is carried out.
    if ((room.setStatus === RoomStatus.closed) === (op !== OpenOrClose.open)) continue
    // A room that still has to be allocated goes back to being set up when it opens; any other
    // loses its set status altogether.
    const whenOpen = isUnallocated(room) ? RoomStatus.configuring : undefined
    room.setStatus = op === OpenOrClose.open ? whenOpen : RoomStatus.closed
    logChange(store, room, ChangeType.status, op === OpenOrClose.open ? '激活房源' : '关闭房源', me.employee.empId)
  }
}

/** A whole house that the person may change: with all that belongs to it. */
const findHomeToChange = (context: Context, id: string) => findHome(context, findToChange(context, id, 'edit').id)

function lock(
  { store, me }: Context,
  room: Room,
  { lockedType, lockedReason, comment = '', periodBegin, periodEnd }: HouseLock,
): void {
  const { empId } = me.employee
  // A request without a type of lock means unlocking, and that is refused when the room has no
  // lock to lift.
  if (!lockedType) {
    if (!lockedTypeOf(store, room)) fail('房源未锁定')
    room.lock = undefined
    return logChange(store, room, ChangeType.lock, '解锁房源', empId)
  }
  const reason = lockReasons.find(({ id }) => id === lockedReason) ?? fail('请选择锁房原因')
  // Either end may be missing or unreadable, and is then kept as undefined.
  const [begin, end] = [parseDate(periodBegin)?.getTime(), parseDate(periodEnd)?.getTime()]
  room.lock = { reasonId: reason.id, comment, begin, end, empId }
  // The text is made from the lock as stored, so the log tells exactly what was kept.
  logChange(store, room, ChangeType.lock, lockText(room.lock), empId)
}

function setStatus({ store, me }: Context, room: Room, status: number): void {
  // With a running contract the state follows from the contract, so it can't be set by hand until
  // the tenant has moved out.
  if (currentContract(store, room.id)) fail('房源还有租客合同未退租，请先办理退租')
  if (status !== RoomStatus.vacant && status !== RoomStatus.let && status !== RoomStatus.configuring)
    fail('不支持变更为该状态')
  // Vacant is kept as the absence of a set status, not as a value; the same holds for a closed
  // room that opens again.
  room.setStatus = status === RoomStatus.vacant ? undefined : status
  logChange(store, room, ChangeType.status, `房态变更为${roomStates[status].text}`, me.employee.empId)
}

/** One tag at a time: a new one takes the place of the others. */
function tag(context: Context, { houseId, tagType, bizChangeProcessTime, onOff }: AfterRentTag): void {
  // This one is no tag in the usual sense: it has a field and a right of its own, and leaves the
  // room's other tag alone.
  if (tagType === TagType.noElectricityShare) {
    const room = findToChange(context, houseId, 'mk_house_centralized_szgqdbft')
    // Asking again for what already holds ends here, so the shares are not ended a second time.
    if (room.isOutOfPublicElectricity === (onOff === 1)) return
    // Water meters are passed over, since the choice concerns electricity. The shares so far are
    // closed before the room's choice changes.
    for (const meter of metersServing(context.store, room).filter(({ water }) => !water))
      endShares(context.store, meter, [room.id], context.me.employee.name, '已调整公区电费分摊')
    room.isOutOfPublicElectricity = onOff === 1
    return
  }
  const room = findToChange(context, houseId, 'tags')
  // Switching off removes the tag only if it is of the type that was sent, so a late request can't
  // remove a newer tag of another type.
  if (onOff) room.tag = { type: tagType, time: parseDate(bizChangeProcessTime)?.getTime() }
  else if (room.tag?.type === tagType) room.tag = undefined
}

function handOver(context: Context, id: string, people: Partial<Pick<Home, 'deptId' | 'maintainerId'>>): void {
  const { store, me } = context
  const room = findToChange(context, id, 'edit')
  // Assigning to the home changes it for every room that shares it. The result is the home itself,
  // so the log names the department even when only the maintainer was sent.
  const { deptId, maintainerId } = Object.assign(room.home, people)
  logChange(
    store,
    room,
    ChangeType.steward,
    `维护人变更为${nameOfDepartment(store, deptId)} ${staffOf(store, maintainerId).name}`,
    me.employee.empId,
  )
}

export const changeHandlers = [
  answer(houseOpenClose, ({ housePid, op }, context) =>
    openOrClose(context, findHomeToChange(context, housePid).rooms, op),
  ),
  answer(openCloseRoom, ({ houseId, op }, context) =>
    openOrClose(context, [findToChange(context, houseId, 'edit')], op),
  ),
  answer(houseDeleteHousePid, ({ housePid }, context) =>
    removeRooms(context.store, findHomeToChange(context, housePid).rooms),
  ),
  answer(houseDeleteRoom, ({ id }, context) => {
    // The room with the id of its home stands for the whole house, so deleting it removes all the
    // rooms; any other id removes that room alone.
    const room = findToChange(context, id, 'edit')
    removeRooms(context.store, room.id === room.home.id ? findHome(context, id).rooms : [room])
  }),
  answer(houseChangeStatus, ({ id, status }, context) => setStatus(context, findRoom(context, id), Number(status))),
  answer(housePubLock, (query, context) => lock(context, findToChange(context, query.houseId, 'edit'), query)),

  answer(houseModifyPrice, ({ houseId, actualPrice, comment }, context) => {
    const room = findToPrice(context, houseId)
    // The amount is checked before the adjustment starts, so a bad price leaves no trace.
    const price = requireAmount(actualPrice, '新房源单价')
    // The price is not written here: the adjustment takes the room and its price together, and its
    // flag tells the caller how it stands with the approval.
    const { auditFlag } = adjustPrices(context.store, context.me.employee, [{ room, price }], comment)
    return { auditFlag }
  }),
  answer(commentEdit, ({ houseId, comment, lableList }, context) => {
    // Sending labels takes the right to edit, while a remark alone needs the lesser one. Labels
    // that are not sent stay as they were.
    const room = findToChange(context, houseId, lableList ? 'edit' : 'remark')
    Object.assign(room, { comment, labels: lableList ?? room.labels })
  }),
  answer(houseWholeCommentEdit, ({ houseId, comment }, context) => {
    // Goes into the description; the remark of the room itself is a separate field, changed by the
    // handler above.
    findToChange(context, houseId, 'remark').description = comment
  }),
  answer(roomRemindContentEdit, ({ houseId, remindContent }, context) => {
    const room = findToChange(context, houseId, 'reminder')
    room.reminder = remindContent
    // The reminder of the shared part is the one of the whole house.
    if (room.home.rentalMode === RentalMode.byRoom && room.id === room.home.id) room.home.reminder = remindContent
  }),
  answer(houseBizHouseMakeTag, (query, context) => tag(context, query)),

  answer(deptEdit, ({ housePid, deptId, maintainerId }, context) =>
    handOver(context, housePid, { deptId, maintainerId }),
  ),
  answer(maintainerEdit, ({ housePid, maintainerId }, context) => handOver(context, housePid, { maintainerId })),
  answer(updateGoodsConfig, ({ houseId, goodsList }, context) => {
    // Works on the room found with the right to edit, and passes on the employee who made the
    // change.
    setGoodsCounts(context.store, findToChange(context, houseId, 'edit'), goodsList, context.me.employee.empId)
  }),
]
