import { confirm } from '@/components/overlay/dialogs'
import type { IdName } from '@/core/endpoint'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { clueApi, enquiryApi, type Assignment } from '../api'
import { clueKindOf, type ClueKind, type EnquiryKind } from '../codes'

export const VIEWINGS_NAME = '线上预约'

/** Hands leads to an employee; beyond the company's limit only after a warning. True when they are theirs. */
export async function assign(
  what: ClueKind | EnquiryKind,
  leads: Pick<Assignment, 'id' | 'idList'>,
  to: IdName,
  userIdList: string[] = [],
): Promise<boolean> {
  const isClue = what === 'renter' || what === 'owner'
  const kind = isClue ? what : clueKindOf[what]
  const asked = { ...leads, ...(kind === 'renter' ? { userId: to.id } : { empId: to.id }) }
  const checked = await okReply(clueApi[kind].checkLimit(asked))
  if (!checked) return false
  // A gateway may answer nothing where the company has no rule.
  const limit = checked.data
  const time = limit?.ruleLimitTime
  const span = Number(time) ? `近${time}天` : time || ''
  const tips = limit && `${to.name}${span}已有${limit.currentClueTotal}条线索，指派后将超出上限`
  if (limit && limit.result !== 1 && !(await confirm({ icon: 'warning', tips, confirmText: '仍要指派' }))) return false
  const several = leads.idList && { ...asked, userIdList }
  const request = isClue
    ? clueApi[what].assign({ ...asked, userIdList })
    : enquiryApi[what].assign({ id: leads.id, ...several, empId: to.id })
  if (!(await okReply(request))) return false
  toast('指派成功')
  return true
}
