import {
  houseModifyRecordList,
  houseRoomFollowUpAdd,
  houseRoomFollowUpList,
  houseRoomFollowUpRemove,
  houseStatusUpdateRecords,
  type FollowUp as FollowUpEntry,
  type HouseChange,
  type HouseChangeQuery,
} from '@/areas/houses/api/records'
import { ChangeType } from '@/areas/houses/codes'
import { answer, fail, type Context } from '../../context'
import { page } from '../../queries'
import type { Store } from '../../store'
import { filesByIds } from '../../core/files'
import type { FollowUp, Room, RoomChange } from './model'
import { findRoom, markOf, type MarkPair } from './rooms'
import { staffOf } from './staff'

export function logChange(
  store: Store,
  { id }: Pick<Room, 'id'>,
  type: ChangeType,
  content: string,
  empId: string,
): void {
  store.houses.changes.add({ id: store.newId(), roomId: id, type, content, createTime: store.now(), empId })
}

const newestFirst = <Row extends { createTime: number }>(rows: readonly Row[]): Row[] =>
  [...rows].reverse().sort((one, other) => other.createTime - one.createTime)

const listChanges = (context: Context, { houseId, ...query }: HouseChangeQuery, type: number | undefined) => {
  const { store } = context
  const changes = newestFirst(store.houses.changes.by('room', findRoom(context, houseId).id)).filter(
    change => !type || change.type === type,
  )
  const toEntry = ({ id, createTime, content, empId }: RoomChange): HouseChange => ({
    id,
    createTime,
    content,
    createrName: staffOf(store, empId).name,
  })
  return page(changes.map(toEntry), query)
}

const toFollowUp = (store: Store, { id, content, createTime, empId, isManual, fileIds }: FollowUp): FollowUpEntry => ({
  id,
  content,
  createTime,
  createrId: empId,
  createrName: staffOf(store, empId).name,
  isManual: isManual ? 1 : 0,
  picList: filesByIds(store, fileIds),
})

const writeMarks: MarkPair = ['mk_house_index_gjjl', 'mk_house_centralized_gjjl']
const removeMarks: MarkPair = ['mk_house_index_scbrgjjl', 'mk_house_centralized_scbrgjjl']

export const logHandlers = [
  answer(houseModifyRecordList, (query, context) => listChanges(context, query, query.operationType)),
  answer(houseStatusUpdateRecords, (query, context) => listChanges(context, query, ChangeType.status)),

  answer(houseRoomFollowUpList, ({ houseId, ...query }, context) => {
    const { store } = context
    return page(
      newestFirst(store.houses.followUps.by('room', findRoom(context, houseId).id)).map(followUp =>
        toFollowUp(store, followUp),
      ),
      query,
    )
  }),
  answer(houseRoomFollowUpAdd, ({ houseId, content, picIdList = [] }, context) => {
    const { store, me } = context
    const room = findRoom(context, houseId)
    if (!me.marks.has(markOf(room.home, writeMarks))) fail('您无权限添加跟进记录')
    if (!content?.trim()) fail('请输入跟进内容')
    store.houses.followUps.add({
      id: store.newId(),
      roomId: room.id,
      content: content.trim(),
      fileIds: picIdList,
      createTime: store.now(),
      empId: me.employee.empId,
      isManual: true,
    })
  }),
  answer(houseRoomFollowUpRemove, ({ id }, context) => {
    const { store, me } = context
    const followUp = store.houses.followUps.get(id) ?? fail('跟进记录不存在')
    const room = findRoom(context, followUp.roomId)
    const isOwn = followUp.isManual && followUp.empId === me.employee.empId
    if (!isOwn || !me.marks.has(markOf(room.home, removeMarks))) fail('只能删除本人添加的跟进记录')
    store.houses.followUps.remove(followUp)
  }),
]
