import {
  ChangeType,
  OpenOrClose,
  RentalMode,
  RoomStatus,
  roomStatusNames,
  TagType,
} from '../../../src/areas/houses/codes'
import type { AfterRentTag, HouseLock } from '../../../src/areas/houses/api/houses'
import type { Fen } from '../../../src/core/money'
import { daysBetween, parseDate } from '../../../src/core/date'
import { fail, type Context, type Handlers } from '../../context'
import { currentContract } from '../tenantContracts/actions'
import { dictionaryEntries } from '../../core/dictionaries'
import { nameOfDepartment } from '../accounts/departments'
import { logChange } from './log'
import type { Home, Room } from './model'
import { findHome, findToChange, type MarkPair } from './rooms'
import { refuseWhileUsed, removeRooms } from './removal'
import { lockOf } from './state'
import { staffOf } from './staff'

const editMarks: MarkPair = ['mk_house_index_bjfy', 'mk_house_centralized_bjfyxx']
const priceMarks: MarkPair = ['mk_house_index_fydjxg', 'mk_house_centralized_fydjxg']
const noteMarks: MarkPair = ['mk_house_index_bjfjbz', 'mk_house_centralized_bjfjbz']
const reminderMarks: MarkPair = ['mk_house_index_szfjtx', 'mk_house_centralized_szfjtx']
const tagMarks: MarkPair = ['mk_house_index_bjtzhx', 'mk_house_centralized_bjtzhx']
const electricityMarks: MarkPair = ['mk_house_centralized_szgqdbft', 'mk_house_centralized_szgqdbft']

const lockReasons = dictionaryEntries('lockReason')

function openOrClose({ store, me }: Context, rooms: readonly Room[], op: number): void {
  if (op !== OpenOrClose.open) refuseWhileUsed(store, rooms, '关闭')
  for (const room of rooms) {
    if ((room.setStatus === RoomStatus.closed) === (op !== OpenOrClose.open)) continue
    room.setStatus = op === OpenOrClose.open ? undefined : RoomStatus.closed
    logChange(store, room, ChangeType.status, op === OpenOrClose.open ? '激活房源' : '关闭房源', me.employee.empId)
  }
}

/** A whole house that the person may change: with all that belongs to it. */
const findHomeToChange = (context: Context, id: string) => findHome(context, findToChange(context, id, editMarks).id)

function lock(
  { store, me }: Context,
  room: Room,
  { lockedType, lockedReason, comment = '', periodBegin, periodEnd }: HouseLock,
): void {
  const { empId } = me.employee
  if (!lockedType) {
    if (!lockOf(store, room)) fail('房源未锁定')
    room.lock = undefined
    return logChange(store, room, ChangeType.lock, '解锁房源', empId)
  }
  const reason = lockReasons.find(({ id }) => id === lockedReason) ?? fail('请选择锁房原因')
  const [begin, end] = [parseDate(periodBegin)?.getTime(), parseDate(periodEnd)?.getTime()]
  if (begin && end && daysBetween(begin, end) < 0) fail('开始时间不能大于结束时间')
  room.lock = { reasonId: reason.id, comment, begin, end, empId }
  logChange(store, room, ChangeType.lock, `锁定房源（${reason.name}）${comment}`, empId)
}

function setStatus({ store, me }: Context, room: Room, status: number): void {
  if (currentContract(store, room.id)) fail('房源还有租客合同未退租，请先办理退租')
  if (status !== RoomStatus.vacant && status !== RoomStatus.let && status !== RoomStatus.configuring)
    fail('不支持变更为该状态')
  room.setStatus = status === RoomStatus.vacant ? undefined : status
  logChange(store, room, ChangeType.status, `房态变更为${roomStatusNames[status]}`, me.employee.empId)
}

/** One tag at a time: a new one takes the place of the others. */
function tag(context: Context, { houseId, tagType, bizChangeProcessTime, onOff }: AfterRentTag): void {
  if (tagType === TagType.noElectricityShare) {
    findToChange(context, houseId, electricityMarks).isOutOfPublicElectricity = onOff === 1
    return
  }
  const room = findToChange(context, houseId, tagMarks)
  if (onOff) room.tag = { type: tagType, time: parseDate(bizChangeProcessTime)?.getTime() }
  else if (room.tag?.type === tagType) room.tag = undefined
}

function handOver(context: Context, id: string, people: Partial<Pick<Home, 'deptId' | 'maintainerId'>>): void {
  const { store, me } = context
  const room = findToChange(context, id, editMarks)
  const { deptId, maintainerId } = Object.assign(room.home, people)
  logChange(
    store,
    room,
    ChangeType.steward,
    `维护人变更为${nameOfDepartment(store, deptId)} ${staffOf(store, maintainerId).name}`,
    me.employee.empId,
  )
}

const yuan = (fen: Fen) => `${fen / 100}元/月`

export const changeHandlers: Handlers = {
  '/app2b/house/house_open_close': ({ housePid, op }: { housePid: string; op: number }, context) =>
    openOrClose(context, findHomeToChange(context, housePid).rooms, op),
  '/app2b/house/open_close_room': ({ houseId, op }: { houseId: string; op: number }, context) =>
    openOrClose(context, [findToChange(context, houseId, editMarks)], op),
  '/app2b/house/delete_house_pid': ({ housePid }: { housePid: string }, context) =>
    removeRooms(context.store, findHomeToChange(context, housePid).rooms),
  '/app2b/house/delete_room': ({ id }: { id: string }, context) => {
    const room = findToChange(context, id, editMarks)
    removeRooms(context.store, room.id === room.home.id ? findHome(context, id).rooms : [room])
  },
  '/app2b/house/change_status': ({ id, status }: { id: string; status: number }, context) =>
    setStatus(context, findToChange(context, id, editMarks), Number(status)),
  '/app2b/house_pub/lock': (query: HouseLock, context) =>
    lock(context, findToChange(context, query.houseId, editMarks), query),

  '/app2b/house/modify_price': (
    { houseId, actualPrice, comment }: { houseId: string; actualPrice: Fen; comment?: string },
    context,
  ) => {
    const room = findToChange(context, houseId, priceMarks)
    if (!(actualPrice > 0)) fail('请输入新房源单价')
    const note = comment ? `，备注：${comment}` : ''
    logChange(
      context.store,
      room,
      ChangeType.rent,
      `租金由${yuan(room.price)}调整为${yuan(actualPrice)}${note}`,
      context.me.employee.empId,
    )
    room.price = Math.round(actualPrice)
  },
  '/app2b/house/comment_edit': ({ houseId, comment }: { houseId: string; comment: string }, context) => {
    findToChange(context, houseId, noteMarks).comment = comment
  },
  '/app2b/house_whole/comment_edit': ({ houseId, comment }: { houseId: string; comment: string }, context) => {
    findToChange(context, houseId, noteMarks).description = comment
  },
  '/app2b/house/room_remind_content_edit': (
    { houseId, remindContent }: { houseId: string; remindContent: string },
    context,
  ) => {
    const room = findToChange(context, houseId, reminderMarks)
    room.reminder = remindContent
    // The reminder of the shared part is the one of the whole house.
    if (room.home.rentalMode === RentalMode.byRoom && room.id === room.home.id) room.home.reminder = remindContent
  },
  '/app2b/house/biz_house_make_tag': (query: AfterRentTag, context) => tag(context, query),

  '/app2b/house/dept_edit': (
    { housePid, deptId, maintainerId }: { housePid: string; deptId: string; maintainerId: string },
    context,
  ) => handOver(context, housePid, { deptId, maintainerId }),
  '/app2b/house/maintainer_edit': ({ housePid, maintainerId }: { housePid: string; maintainerId: string }, context) =>
    handOver(context, housePid, { maintainerId }),
  '/app2b/house/update_goods_config': (
    { houseId, goodsList }: { houseId: string; goodsList: Room['goods'] },
    context,
  ) => {
    findToChange(context, houseId, editMarks).goods = goodsList.map(({ id, quantity }) => ({ id, quantity }))
  },
}
