import { getTaxSubjectIds } from '@/areas/bills/api/editing'
import { dictionaryListDict, listEnableDictByLable, listFeeSubjectWithoutRentalFee } from '@/core/api/dictionaries'
import { okReply } from '@/core/request'
import { buildSettings } from '@/core/settings'
import type { WithSubject } from '../api'
import { subjectsOf } from '../rules/subjects'

/** Which fee subjects are offered. */
export interface SubjectChoice {
  withoutRent?: boolean
  /** Only the groups with these labels. */
  groups?: string[]
  /** Shown, but not to be chosen. */
  disabled?: readonly string[]
  hidden?: readonly string[]
  /** Nothing else is offered. */
  only?: readonly string[]
  /** In the edition with tax bills, only the subjects that have a tax rate. */
  isTaxed?: boolean
}

export async function askSubjects({ withoutRent, groups, isTaxed, ...choice }: SubjectChoice) {
  if (groups) return dictionaryListDict({ lableList: groups, onlyEnable: 1 })
  const only = isTaxed && buildSettings.showTaxBillFlag ? (await okReply(getTaxSubjectIds()))?.data : choice.only
  const reply = await (withoutRent ? listFeeSubjectWithoutRentalFee() : listEnableDictByLable({ lable: 'FEESUBJECT' }))
  if (!only) return reply
  const data = reply.data?.map(group => ({ ...group, metaList: group.metaList.filter(({ id }) => only.includes(id)) }))
  return { ...reply, data }
}

/** Some replies know the subjects of their lines by the ids alone. */
export async function withSubjectNames<Line extends WithSubject>(lines: readonly Line[]): Promise<Line[]> {
  if (lines.every(line => line.feeSubjectName)) return [...lines]
  const subjects = subjectsOf((await askSubjects({})).data ?? [])
  const nameOf = ({ feeSubjectId, feeSubjectName }: Line) =>
    feeSubjectName || subjects.find(({ id }) => id === feeSubjectId)?.name
  return lines.map(line => ({ ...line, feeSubjectName: nameOf(line) }))
}
