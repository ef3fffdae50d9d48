import { getTaxSubjectIds } from '@/areas/bills/api/editing'
import {
  dictionaryListDict,
  listEnableDictByLable,
  listFeeSubjectWithoutRentalFee,
  type DictGroup,
} from '@/core/api/dictionaries'
import { update } from '@/core/copy'
import type { IdName } from '@/core/endpoint'
import { isOk, type CallOptions, type Envelope } from '@/core/request'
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
  /** Chosen earlier; they stay on offer, though the company may have disabled them since. */
  stored?: readonly IdName[]
  /** In the edition with tax bills, only the subjects that have a tax rate. */
  isTaxed?: boolean
  /** What the button reads. */
  saveText?: string
}

export async function askSubjects(
  { withoutRent, groups, isTaxed, stored = [], ...choice }: SubjectChoice = {},
  options?: CallOptions,
): Promise<Envelope<DictGroup[]>> {
  if (groups) return dictionaryListDict({ lableList: groups, onlyEnable: 1 }, options)
  const taxed = isTaxed && buildSettings.showTaxBillFlag ? await getTaxSubjectIds(undefined, options) : undefined
  // Without them, subjects that have no tax rate would be offered too.
  if (taxed && !isOk(taxed)) return { ...taxed, data: undefined }
  const only = taxed ? taxed.data : choice.only
  const reply = await (withoutRent
    ? listFeeSubjectWithoutRentalFee(undefined, options)
    : listEnableDictByLable({ lable: 'FEESUBJECT' }, options))
  const ofKind = (group: DictGroup) => ({ ...group, metaList: group.metaList.filter(({ id }) => only!.includes(id)) })
  const offered = only ? reply.data?.map(ofKind) : reply.data
  const known = subjectsOf(offered ?? []).map(({ id }) => id)
  const metaList = stored.filter(({ id }) => !known.includes(id))
  const others = metaList.length ? [{ id: 'stored', name: '原有选项', lable: '', metaList }] : []
  return { ...reply, data: offered && [...offered, ...others] }
}

/** The gateway may tell the subject of a fee by its id alone. Undefined where all have their names. */
export function nameSubjects(
  lines: readonly WithSubject[],
  options?: CallOptions,
): Promise<Envelope<DictGroup[]>> | undefined {
  const unnamed = lines.filter(line => !line.feeSubjectName)
  if (!unnamed.length) return undefined
  return askSubjects({}, options).then(reply => {
    const subjects = subjectsOf(reply.data ?? [])
    for (const line of unnamed)
      update(line, { feeSubjectName: subjects.find(({ id }) => id === line.feeSubjectId)?.name ?? '' })
    return reply
  })
}
