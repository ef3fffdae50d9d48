/*
 * Records what staff did with a room and lists it again, and handles the follow-up notes on a
 * room. logChange adds entries to the changes table; both record lists read them through
 * listChanges and differ only in the type they ask for. Follow-ups are kept by the followUps area
 * under the family houseWhole and the room's id, while the handlers here find the room and check
 * the caller's right to add one.
 */
import { removeFollowUp } from '@/areas/followUps/api'
import { removalMark } from '@/areas/followUps/rules/removal'
import {
  houseModifyRecordList,
  houseRoomFollowUpAdd,
  houseRoomFollowUpList,
  houseStatusUpdateRecords,
  type HouseChange,
  type HouseChangeQuery,
} from '@/areas/houses/api/records'
import { ChangeType } from '@/areas/houses/codes'
import { houseMark } from '@/areas/houses/rules/rights'
import { answer, fail, type Context } from '../../context'
import { is, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { followUpsOf, removeOwnFollowUp, writeFollowUp } from '../followUps/actions'
import type { Room, RoomChange } from './model'
import { findRoom } from './rooms'
import { staffOf } from './staff'

/**
 * Id and time come from the store, so a caller supplies only the room, the type, the text and who
 * did it. The room is not looked up here; anything with its id will do.
 */
export function logChange(
  store: Store,
  { id }: Pick<Room, 'id'>,
  type: ChangeType,
  content: string,
  empId: string,
): void {
  store.houses.changes.add({ id: store.newId(), roomId: id, type, content, createTime: store.now(), empId })
}

/**
 * Taking houseId out leaves the rest of the query for page. The type comes separately because the
 * status list fixes it, whereas the general list takes it from the request.
 */
const listChanges = (context: Context, { houseId, ...query }: HouseChangeQuery, type: number | undefined) => {
  const { store } = context
  const changes = newestFirst(store.houses.changes.by('room', findRoom(context, houseId).id)).filter(change =>
    is(type, change.type),
  )
  // An entry stores only the employee's id; the name is looked up each time the list is asked for.
  const toEntry = ({ id, createTime, content, empId }: RoomChange): HouseChange => ({
    id,
    createTime,
    content,
    createrName: staffOf(store, empId).name,
  })
  return page(changes.map(toEntry), query)
}

export const logHandlers = [
  answer(houseModifyRecordList, (query, context) => listChanges(context, query, query.operationType)),
  answer(houseStatusUpdateRecords, (query, context) => listChanges(context, query, ChangeType.status)),

  answer(houseRoomFollowUpList, ({ houseId, ...query }, context) =>
    page(followUpsOf(context.store, 'houseWhole', findRoom(context, houseId).id), query),
  ),
  answer(houseRoomFollowUpAdd, ({ houseId, content, picIdList }, context) => {
    const room = findRoom(context, houseId)
    // The mark depends on the room's home, so the room has to be found first.
    if (!context.me.marks.has(houseMark('records', room.home))) fail('您无权限添加跟进记录')
    // Text of nothing but spaces counts as empty; other text is passed on untrimmed.
    if (!content?.trim()) fail('请输入跟进内容')
    writeFollowUp(context, { family: 'houseWhole', bizId: room.id, content, fileIds: picIdList })
  }),
  answer(removeFollowUp.houseWhole, ({ id }, context) =>
    removeOwnFollowUp(context, 'houseWhole', id, roomId => removalMark('houseWhole', findRoom(context, roomId).home)),
  ),
]
