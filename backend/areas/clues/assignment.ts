import type { Assignment, LimitCheck } from '@/areas/clues/api'
import { ClueStatus, type ClueKind, type EnquiryKind } from '@/areas/clues/codes'
import { addDays } from '../../clock'
import { fail, type Context } from '../../context'
import { flag } from '../../queries'
import { colleagues } from '../accounts/departments'
import type { Employee } from '../accounts/model'
import { roles, type Role } from '../accounts/roles'
import { notify } from '../messages/messages'
import { heldBy, subTypes } from './actions'
import type { Held } from './model'

/** How many open leads an employee should get within so many days. */
const LIMIT = { leads: 10, days: 7 }

export const idsOf = ({ id, idList = [] }: Assignment) =>
  id ? [id] : idList.length ? [...new Set(idList)] : fail('至少选择一条线索')

function colleagueWithLeads({ store, me }: Context, empId: string | undefined): Employee {
  const colleague = colleagues(store, me.enterprise.tenantId).find(one => one.empId === empId) ?? fail('请选择指派员工')
  const { marks }: Role = roles[colleague.roleId]
  return marks.has('mk_source_tenant_ck') ? colleague : fail(`${colleague.name}暂无查看线索的权限，请选择其他员工`)
}

const assigneeOf = (context: Context, { userId, empId = userId }: Assignment) => colleagueWithLeads(context, empId)

export function checkLimit(context: Context, kind: ClueKind, asked: Assignment): LimitCheck {
  const { store } = context
  const { empId, tenantId } = assigneeOf(context, asked)
  const since = addDays(store.now(), -LIMIT.days)
  const held = store.clues
    .by('tenant', tenantId)
    .filter(
      clue =>
        clue.kind === kind && clue.assigneeId === empId && clue.status === ClueStatus.open && clue.assignedAt! > since,
    )
  const after = new Set([...held.map(({ id }) => id), ...idsOf(asked)])
  return { result: flag(after.size <= LIMIT.leads), currentClueTotal: held.length, ruleLimitTime: LIMIT.days }
}

/** Answers the new assignee's name. */
export function handOver(
  context: Context,
  lead: Held & { name: string; kind: ClueKind | EnquiryKind },
  asked: Assignment,
): string {
  const { store, me } = context
  const to = assigneeOf(context, asked)
  Object.assign(lead, heldBy(store, to), { dispatcherId: me.employee.empId })
  const told = new Set([to, ...(asked.userIdList ?? []).map(id => colleagueWithLeads(context, id))])
  notify(
    store,
    [...told].map(({ empId }) => empId),
    {
      type: 'clue',
      title: '线索指派',
      content: `${me.employee.name}将客户${lead.name}指派给了${to.name}`,
      ...(lead.kind !== 'delegate' && { subType: subTypes[lead.kind], about: { id: lead.id } }),
    },
  )
  return to.name
}
