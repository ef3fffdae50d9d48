import type { FollowUp as FollowUpEntry, FollowUpFamily } from '@/areas/followUps/api'
import { mayRemove } from '@/areas/followUps/rules/removal'
import type { Mark } from '@/core/marks'
import { fail, ownRecord, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag, newestFirst } from '../../queries'
import type { Store } from '../../store'
import { staffOf } from '../houses/staff'

/** What else a kind of note carries, such as a lead's reminder; it is given back as it was stored. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- each area declares its own fields
export interface FollowUpExtras {}

export interface FollowUp {
  id: string
  tenantId: string
  family: FollowUpFamily | 'bill' | 'checkIn' | 'installation' | 'application'
  /** The record that it is about. */
  bizId: string
  content: string
  fileIds: string[]
  createTime: number
  empId: string
  isManual: boolean
  extras: Partial<FollowUpExtras>
}

export type NewFollowUp = Pick<FollowUp, 'tenantId' | 'family' | 'bizId' | 'empId'> & Partial<FollowUp>

/** For what the system notes by itself, and for seeds. */
export const addFollowUp = (store: Store, note: NewFollowUp): FollowUp =>
  store.followUps.add({
    id: store.newId(),
    content: '',
    fileIds: [],
    createTime: store.now(),
    isManual: false,
    extras: {},
    ...note,
  })

/** A note by the person who asks; the caller has checked the record and the right. */
export function writeFollowUp(
  { store, me }: Context,
  {
    content = '',
    fileIds = [],
    ...note
  }: Pick<FollowUp, 'family' | 'bizId'> & Partial<Pick<FollowUp, 'content' | 'fileIds' | 'extras'>>,
): FollowUp {
  if (!content.trim() && !fileIds.length && !note.extras) fail('请输入跟进内容')
  const writer = { tenantId: me.enterprise.tenantId, empId: me.employee.empId }
  return addFollowUp(store, { ...note, ...writer, content: content.trim(), fileIds, isManual: true })
}

/** The notes on a record as lists show them, newest first. */
export const followUpsOf = (
  store: Store,
  family: FollowUp['family'],
  bizId: string,
): (Required<FollowUpEntry> & FollowUp['extras'])[] =>
  newestFirst(store.followUps.by('record', bizId))
    .filter(note => note.family === family)
    .map(({ id, content, createTime, empId, isManual, fileIds, extras }) => ({
      ...extras,
      id,
      content,
      createTime,
      createrId: empId,
      createrName: staffOf(store, empId).name,
      isManual: flag(isManual),
      picList: filesByIds(store, fileIds),
    }))

/** `markOf` names the right that it takes, by the record that the note is about. */
export function removeOwnFollowUp(
  context: Context,
  family: FollowUp['family'],
  id: string,
  markOf: (bizId: string) => Mark | undefined,
): void {
  const { store, me } = context
  const note = ownRecord(context, store.followUps.get(id), '跟进记录不存在')
  if (note.family !== family) fail('跟进记录不存在', 404)
  const written = { isManual: flag(note.isManual), createrId: note.empId }
  if (!mayRemove(written, markOf(note.bizId), me.employee.empId, me.marks)) fail('只能删除本人添加的跟进记录')
  store.followUps.remove(note)
}
