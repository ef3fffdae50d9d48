/*
 * Opens the editors for the parts of a saved check-in and sends what is changed right here.
 * Occupant, terms and co-residents first need the department's field settings, and their page
 * opens only once these have come. Co-residents are saved through a callback handed to the page,
 * the handler is sent from here directly, and fees and bills go on to flows of their own areas.
 */
import { addBillFor } from '@/areas/bills/flows/openers'
import { editSavedCheckInFees } from '@/areas/fees/flows/checkInFees'
import { chooseEmployee } from '@/areas/people/flows/staff'
import { pick, withEmptied } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { toast, withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { addCheckInPerson, editCheckInHandler, editCheckInPerson, type CheckInRecord } from '../api'
import { PersonRole } from '../codes'
import { fromOccupant, removedIds, toOccupant, type Person } from '../rules/person'
import { loadCheckInFields, loadStayFields } from './fields'

// Changes to the parts of a check-in that exists. The record is to be loaded anew after each.

/** Undefined where the connection was lost, which the user has been told. */
const now = <Fields>(fields: Promise<Fields>) => withLoading(fields).catch(() => undefined)

export async function editOccupant(record: CheckInRecord): Promise<void> {
  const fields = await now(loadCheckInFields())
  if (fields) await open('pages/checkin/editInfo', {}, { record, fields })
}

export async function editTerms(record: CheckInRecord): Promise<void> {
  // An empty `deptId` has to become undefined, since only then does the default parameter of
  // `loadStayFields` take the user's own department.
  const fields = await now(loadStayFields(record.deptId || undefined))
  if (fields) await open('pages/checkin/editCheckin', {}, { record, fields })
}

export const editFees = (record: CheckInRecord) =>
  editSavedCheckInFees({ ...record, contractEndTime: record.renterContract?.endTime })

/** Without `index`, a further one is added. */
export async function editCoResident(record: CheckInRecord, index?: number): Promise<void> {
  // Compared with undefined because index 0 is a valid person. An index past the end of the list
  // finds nobody and so adds one.
  const saved = index === undefined ? undefined : record.togetherPersonList[index]
  if (saved && !hasMark('mk_house_chec_in_bjtzrxx')) return toast('没有编辑同住人的权限')

  // The page calls this with the edited person; the result is true only when the back end has
  // accepted it.
  async function save(person: Person) {
    const sent = { ...toOccupant(person, getNowDay()), type: PersonRole.coResident, checkInId: record.id }
    // An edit also compares with the saved person, to tell what was emptied and which files were
    // taken away; a new person has nothing to compare with.
    const reply = await okReply(
      saved
        ? editCheckInPerson({ ...withEmptied(sent, saved), rmPicVideoIdList: removedIds(saved.fileList, sent.fileIds) })
        : addCheckInPerson(sent),
    )
    if (reply) toast(saved ? '编辑成功！' : '添加成功！')
    return reply !== undefined
  }

  const fields = await now(loadCheckInFields())
  if (!fields) return
  // The converted list keeps the order of the record, so `index` points at the same person in
  // both.
  const people = record.togetherPersonList.map(person => fromOccupant(person, fields.togetherMoreInfo))
  await open('pages/checkin/togetherList', {}, { fields, stay: record, people, index, save })
}

export async function changeHandler({ id, isAutoSettlement, signTime }: CheckInRecord): Promise<void> {
  const employee = await chooseEmployee({ resMark: 'mk_house_check_in' })
  // The request wants all three handler fields, so the two that stay as they are go back along
  // with the new employee. Nothing is sent when no employee was chosen.
  if (employee && (await okReply(editCheckInHandler({ id, isAutoSettlement, signTime, signEmpId: employee.id }))))
    toast('编辑成功')
}

export const addCheckInBill = (record: CheckInRecord) =>
  addBillFor('checkIn', {
    ...pick(record, ['id', 'name', 'phone', 'managerPhone', 'houseId', 'housePid', 'fullAddress']),
    ...pick(record, ['beginTime', 'endTime', 'deptId']),
  })
