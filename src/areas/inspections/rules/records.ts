/*
 * Turns inspection records into an editable form and back, and decides which operations a record
 * offers. Items enter through `toFormItem` or `toNewItem`, are checked by `recordRules`, and leave
 * through `toSaved`, which compares the edited files with the stored ones. The menu depends on the
 * record's status and the marks held.
 */
import type { FormRule } from '@/components/form/useForm'
import type { FileRecord } from '@/core/api/files'
import type { HeldMarks } from '@/core/marks'
import { buildMenu, type MenuEntry } from '@/core/menu'
import type {
  ChecklistItem,
  HouseInspectionItem,
  HouseInspectionRecord,
  PhotoFlags,
  SavedItem,
  SavedRecord,
} from '../api'
import { Finding, RecordStatus } from '../codes'

/** An item while it is being filled in; `picList` stays what was stored. */
export interface FormItem extends Omit<SavedItem, 'rmPicIdList'> {
  picList: FileRecord[]
}

export interface RecordForm extends Omit<SavedRecord, 'itemList'>, PhotoFlags {
  inspectorName: string
  fullAddress: string
  itemList: FormItem[]
}

/** The `status` of an item that has no `Finding` yet. */
const UNCHECKED = 0

/**
 * The array is copied because a shared one would let edits change `picList` too, and `toSaved`
 * would then find nothing removed.
 */
export const toFormItem = (item: HouseInspectionItem): FormItem => ({ ...item, picVideoList: [...item.picList] })

export const toNewItem = (item: ChecklistItem): FormItem => ({
  ...item,
  status: UNCHECKED,
  picList: [],
  picVideoList: [],
})

/**
 * An unchecked item matches neither case, so it is asked for a status before any photo.
 */
export const needsPhoto = ({ status }: Pick<SavedItem, 'status'>, flags: PhotoFlags): boolean =>
  (status === Finding.normal && flags.normalMustTransmit === 1) ||
  (status === Finding.abnormal && flags.abnormalMustTransmit === 1)

export const recordRules = (form: RecordForm): FormRule<RecordForm>[] => [
  { field: 'inspectionTime', message: '请输入检查时间!' },
  { field: 'inspectorId', message: '请选择检查人!' },
  ...form.itemList.flatMap((item, index): FormRule<RecordForm>[] => [
    { field: `itemList.${index}.status`, message: '请选择检查项目', test: () => item.status !== UNCHECKED },
    { field: `itemList.${index}.picVideoList`, message: '请上传图片', when: () => needsPhoto(item, form) },
  ]),
]

/**
 * Names and photo flags stay behind. With files 1 and 2 stored and 3 and 2 now listed,
 * `rmPicIdList` is 1; a new item has nothing stored, so its list is empty.
 */
export const toSaved = ({ inspectionTime, inspectorId, comment, itemList }: RecordForm): SavedRecord => ({
  inspectionTime,
  inspectorId,
  comment,
  itemList: itemList.map(({ picList, ...item }) => ({
    ...item,
    rmPicIdList: picList.map(({ id }) => id).filter(id => !item.picVideoList.some(file => file.id === id)),
  })),
})

export type RecordOperation = 'send' | 'edit' | 'invalidate' | 'delete'
type Standing = Pick<HouseInspectionRecord, 'status' | 'isAllowSend'>

const isValid = ({ status }: Standing) => status === RecordStatus.valid

const entries: readonly MenuEntry<Standing, RecordOperation>[] = [
  {
    type: 'send',
    name: '发送巡检结果',
    icon: 'send',
    sort: 1,
    marks: ['mk_inspection_record_fsxjjj'],
    when: record => isValid(record) && record.isAllowSend === 1,
  },
  { type: 'edit', name: '编辑', icon: 'pencil', sort: 2, marks: ['mk_inspection_record_bj'], when: isValid },
  { type: 'invalidate', name: '置为无效', icon: 'ban', sort: 3, marks: ['mk_inspection_record_zwwx'], when: isValid },
  {
    type: 'delete',
    name: '删除',
    icon: 'trash-2',
    sort: 4,
    marks: ['mk_inspection_record_sc'],
    // The reverse of `isValid`: a valid record has to be invalidated before deletion is offered.
    when: ({ status }) => status === RecordStatus.invalid,
  },
]

export const recordOperations = (record: Standing, marks: HeldMarks) => buildMenu(entries, record, marks)
