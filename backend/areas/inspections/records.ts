/*
 * Keeps the records of room inspections: listing, adding, editing, sending the result,
 * invalidating and deleting. A form is read by `readForm` against the items that were to be
 * checked, which are the building's checklist for a new record and the record's own items for an
 * edit. Saving sends the feedback on new faults at once, while the overall result goes out only on
 * request and is remembered in `isSent`. A record has to be made invalid before it can be deleted,
 * and an invalid one can no longer be edited or sent.
 */
import {
  addInspection,
  deleteInspection,
  editInspection,
  invalidateInspection,
  listInspections,
  sendInspectionResult,
  viewInspection,
  type ChecklistItem,
  type HouseInspectionRecord,
  type PhotoFlags,
  type RecordQuery,
  type SavedRecord,
} from '@/areas/inspections/api'
import { Finding, findings, recordStates, RecordStatus } from '@/areas/inspections/codes'
import { needsPhoto } from '@/areas/inspections/rules/records'
import { formatDay } from '@/core/date'
import type { Mark } from '@/core/marks'
import { requireRight, withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag, is, isWithinDays, page } from '../../queries'
import type { Store } from '../../store'
import { residents } from '../checkIns/actions'
import { anyRoom, findRoom, visibleTo } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { openContracts } from '../tenantContracts/actions'
import { checklistOf } from './board'
import { findInspector, ownFileIds } from './checks'
import type { CheckedItem, Inspection } from './model'
import { toInspector } from './state'

const abnormalOf = (items: readonly CheckedItem[]) => items.filter(({ status }) => status === Finding.abnormal)

/** Those who live in the room; where nobody is checked in, its tenant. */
function phonesIn(store: Store, roomId: string): string[] {
  // Open contracts count only when nobody is checked in; the two groups are not mixed.
  const living = residents(store, roomId)
  const people = (living.length ? living : openContracts(store, roomId)).map(record => customerOf(store, record))
  // The manager's number stands in for a missing one, and people with neither drop out. The set
  // keeps a shared number from getting the same message twice.
  return [...new Set(people.flatMap(({ phone, managerPhone }) => phone || managerPhone || []))]
}

/**
 * Sends one message to each number, opening with the address and the day of the inspection.
 * Without numbers nothing is sent and nothing fails, so a caller that needs a recipient has to
 * check first.
 */
function tellResidents(store: Store, { roomId, inspectionTime }: Inspection, news: string): void {
  const text = `${placeOf(store, roomId).fullAddress}${formatDay(inspectionTime)}巡检：${news}`
  for (const to of phonesIn(store, roomId)) store.send({ to, text })
}

/** The feedback on what has newly been found abnormal goes out by itself. */
function sendFeedback(store: Store, record: Inspection, before: readonly CheckedItem[] = []): void {
  // Items are compared by position, which works because an edit keeps their names and order. If
  // the first was abnormal before and now the first two are, only the second is fresh. For a new
  // record `before` is empty, so each abnormal item counts.
  const fresh = record.items.filter((_, index) => before[index]?.status !== Finding.abnormal)
  const texts = abnormalOf(fresh).flatMap(({ abnormalFeedback }) => abnormalFeedback || [])
  if (texts.length) tellResidents(store, record, texts.join('；'))
}

/**
 * Counts and sendability are worked out on each reading: five items with one abnormal give 4
 * normal and 1 abnormal. Sending is offered only while the record is valid, unsent and has a
 * number to go to.
 */
function toRecord(store: Store, record: Inspection): HouseInspectionRecord {
  const { id, roomId, inspectionTime, comment, items, abnormalMustTransmit, normalMustTransmit } = record
  const status = record.isInvalid ? RecordStatus.invalid : RecordStatus.valid
  const abnormalQuantity = abnormalOf(items).length
  return {
    id,
    houseId: roomId,
    fullAddress: placeOf(store, roomId).fullAddress,
    inspectionTime,
    ...toInspector(store, { empId: record.inspectorId }),
    comment,
    status,
    statusName: recordStates[status].text,
    isAllowSend: flag(!record.isInvalid && !record.isSent && phonesIn(store, roomId).length),
    normalQuantity: items.length - abnormalQuantity,
    abnormalQuantity,
    abnormalMustTransmit,
    normalMustTransmit,
    itemList: items.map(({ fileIds, ...item }) => ({ ...item, picList: filesByIds(store, fileIds) })),
  }
}

function listMatching(query: RecordQuery, { store, me }: Context) {
  const isVisible = visibleTo(store, me)
  // Inspectors find their own records even for rooms that are otherwise out of their sight. Status
  // and keyword are filtered after `toRecord`, since the status, address and inspector's name they
  // look at are only put together there.
  const records = store.inspections.records
    .by('tenant', me.enterprise.tenantId)
    .filter(record => {
      const room = anyRoom(store, record.roomId)!
      return (
        (isVisible(room) || record.inspectorId === me.employee.empId) &&
        is(query.id, record.id) &&
        is(query.houseId, room.id) &&
        is(query.buildingProjectId, room.home.projectId) &&
        is(query.buildingInfoId, room.home.buildingId) &&
        isWithinDays(record.inspectionTime, query.inspectionBegin, query.inspectionEnd) &&
        isWithinDays(record.createTime, query.createBeginDate, query.createEndDate)
      )
    })
    .map(record => toRecord(store, record))
    .filter(({ status }) => is(query.status, status))
    .filter(({ fullAddress, inspectorName, inspectorPhone }) =>
      [fullAddress, inspectorName, inspectorPhone].some(text => text.includes(query.fuzzyKeyword ?? '')),
    )
    .sort((one, other) => other.inspectionTime - one.inspectionTime)
  return page(records, query)
}

/** What a form says of the items that were to be checked. */
function readForm(context: Context, form: SavedRecord, wanted: readonly ChecklistItem[], flags: PhotoFlags) {
  const { inspectionTime, comment = '', itemList } = form
  const inspectorId = findInspector(context, form.inspectorId, '请选择检查人!')
  const namesOf = (items: readonly ChecklistItem[]) => items.map(({ inspectionItem }) => inspectionItem).join('\n')
  // Names must agree in number, wording and order. This also lets the code below pair the form
  // with `wanted` by index; without it a finding could land on the wrong item.
  if (namesOf(itemList) !== namesOf(wanted)) fail('巡检单已变更，请返回后重新巡检')
  // Name and feedback come from `wanted`, and the form supplies only finding and pictures, so a
  // client cannot change the text that residents receive.
  const items = wanted.map(({ inspectionItem, abnormalFeedback }, index): CheckedItem => {
    const item = itemList[index]!
    const status = findings.find(({ id }) => id === item.status)?.id ?? fail('请选择检查项目')
    const fileIds = ownFileIds(context, item.picVideoList)
    // Counts the pictures left after `ownFileIds`, so an unknown file id does not meet the demand
    // for a photo.
    if (needsPhoto(item, flags) && !fileIds.length) fail('请上传图片')
    return { inspectionItem, abnormalFeedback, status, fileIds }
  })
  return { inspectionTime, inspectorId, comment, items }
}

const findRecord = (context: Context, id: string) =>
  ownRecord(context, context.store.inspections.records.get(id), '巡检记录不存在或已删除')

/**
 * For the steps that need a valid record. Deleting uses `findRecord` instead, as it requires the
 * opposite.
 */
function findValid(context: Context, id: string, mark: Mark): Inspection {
  requireRight(context, mark)
  const record = findRecord(context, id)
  return record.isInvalid ? fail('巡检记录已置为无效') : record
}

export const recordHandlers = withRight(
  ['mk_inspection_index', 'mk_inspection_record'],
  [
    answer(listInspections, listMatching),
    answer(viewInspection, ({ id }, context) => toRecord(context.store, findRecord(context, id))),
    answer(addInspection, (form, context) => {
      requireRight(context, 'mk_inspection_index')
      const { store } = context
      const { id: roomId, home } = findRoom(context, form.houseId)
      // The photo flags are copied into the record, and a later edit is judged by them and not by
      // the current checklist.
      const { inspectionItemList, ...flags } = checklistOf(store, home.buildingId)
      // An empty form would match an empty checklist, so without this a record with no items could
      // be saved.
      if (!inspectionItemList.length) fail('请先配置巡检单')
      const checked = { ...flags, ...readForm(context, form, inspectionItemList, flags) }
      const record = { id: store.newId(), tenantId: home.tenantId, roomId, createTime: store.now(), ...checked }
      sendFeedback(store, store.inspections.records.add(record))
    }),
    answer(editInspection, (form, context) => {
      const record = findValid(context, form.id, 'mk_inspection_record_bj')
      // `readForm` builds a new array, so `before` still holds the old findings after the
      // assignment.
      const before = record.items
      Object.assign(record, readForm(context, form, before, record))
      // A changed finding makes the sent result outdated, so it may be sent again. New pictures or
      // another comment alone do not reopen it.
      if (record.items.some(({ status }, index) => status !== before[index]!.status)) record.isSent = false
      sendFeedback(context.store, record, before)
    }),
    answer(sendInspectionResult, ({ id }, context) => {
      const { store } = context
      const record = findValid(context, id, 'mk_inspection_record_fsxjjj')
      if (record.isSent) fail('巡检结果已发送')
      // Checked before sending, so that a record is not marked as sent when nobody was told.
      if (!phonesIn(store, record.roomId).length) fail('该房间暂无住户')
      const faults = abnormalOf(record.items).map(({ inspectionItem }) => inspectionItem)
      // Two faulty items A and B read as `A、B异常`; without faults the message says that all is
      // normal.
      tellResidents(store, record, faults.length ? `${faults.join('、')}异常` : '各项正常')
      record.isSent = true
    }),
    answer(invalidateInspection, ({ id }, context) => {
      findValid(context, id, 'mk_inspection_record_zwwx').isInvalid = true
    }),
    answer(deleteInspection, ({ id }, context) => {
      requireRight(context, 'mk_inspection_record_sc')
      const record = findRecord(context, id)
      if (!record.isInvalid) fail('请先将巡检记录置为无效')
      context.store.inspections.records.remove(record)
    }),
  ],
)
