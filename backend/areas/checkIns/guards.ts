import { isRefused, isUnderApproval } from '@/areas/approvals/rules/audit'
import { CheckInStep } from '@/areas/checkIns/codes'
import type { Mark } from '@/core/marks'
import { requireRight } from '../../checks'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { isApproved, auditStatusOf, refuseUnderApproval } from '../approvals/state'
import { isPaying } from '../bills/state'
import { anyRoom, visibleTo } from '../houses/rooms'
import { headcount, residents, takesOccupants } from './actions'
import type { CheckIn } from './model'

const GONE = '入住信息不存在'

export const isVisible = ({ store, me }: Context, stay: CheckIn): boolean =>
  stay.signEmpId === me.employee.empId || visibleTo(store, me)(anyRoom(store, stay.roomId)!)

export function findCheckIn(context: Context, id: string | undefined, marks: Mark | Mark[]): CheckIn {
  requireRight(context, marks)
  const stay = ownRecord(context, context.store.checkIns.get(id), GONE)
  return stay.isDeleted ? fail(GONE, 404) : stay
}

/** It came with a tenant's contract, and changes and ends with that. */
export function isTenantsOwn(store: Store, { contractId }: CheckIn): boolean {
  const contract = store.tenantContracts.get(contractId)
  return !!contract && !takesOccupants(store, contract)
}

export function stayToChange(context: Context, id: string, marks: Mark | Mark[] = 'mk_house_chec_in_blrz'): CheckIn {
  const { store } = context
  const stay = findCheckIn(context, id, marks)
  if (stay.ended) fail('入住已退房或作废，不可修改')
  if (isTenantsOwn(store, stay)) fail('合同入住请在租客合同中修改')
  refuseUnderApproval(store, id, '入住正在审批中，不可修改')
  if (!isApproved(store, stay.id)) fail('入住审批未通过，请重新提交')
  return stay
}

const stepNames = { [CheckInStep.checkOut]: '退房', [CheckInStep.void]: '作废', [CheckInStep.changeRoom]: '换房' }

/** Why the step can't be taken now; empty when it can. */
export function stepObstacle(store: Store, stay: CheckIn, step: CheckInStep): string {
  const name = stepNames[step]
  const auditStatus = auditStatusOf(store, stay.id)
  if (stay.ended?.how === 'void') return `入住已作废，不可${name}`
  if (stay.ended && step !== CheckInStep.void) return `入住已退房，不可${name}`
  if (isTenantsOwn(store, stay) && step !== CheckInStep.void)
    return `合同入住请在租客合同中${step === CheckInStep.checkOut ? '退租' : name}`
  if (isUnderApproval({ auditStatus })) return `入住正在审批中，不可${name}`
  if (isRefused({ auditStatus }) && step !== CheckInStep.void) return `入住审批未通过，不可${name}`
  return isPaying(store, stay) ? `入住账单存在处理中的收付款，暂不可${name}` : ''
}

type Household = Pick<CheckIn, 'roomId' | 'begin' | 'end' | 'coResidents'> & { id?: string }

/** Refuses unless the room has places for these people beside those who live there in the same days. */
export function requirePlaces(store: Store, stay: Household): void {
  const { userLimit } = anyRoom(store, stay.roomId)!
  const others = residents(store, stay.roomId).filter(
    ({ id, begin, end = Infinity }) => id !== stay.id && begin <= (stay.end ?? Infinity) && stay.begin <= end,
  )
  if (userLimit && headcount([...others, stay]) > userLimit) fail(`此房源同一入住周期内最多入住${userLimit}人`)
}

/** Refuses days that lie outside the stay's contract. */
export function requireDays(
  store: Store,
  { begin, end, contractId }: Pick<CheckIn, 'begin' | 'end' | 'contractId'>,
): void {
  if (end && end < begin) fail('预计离房日期不能早于入住日期')
  const contract = store.tenantContracts.get(contractId)
  if (contract && (begin < contract.begin || (end ?? begin) > contract.end)) fail('不能超过合同周期')
}
