/*
 * Answers what may still be done with a tenant contract that has been quit, changes its quit date
 * and previews the quit paper. Each handler gets its contract through findQuit, which refuses one
 * that is not quit. The two checks answer with an obstacle code, and no code means yes. Restoring
 * is the stricter question: it has grounds of its own and then ends in the same test as editing.
 * The quit date is held both on the contract's ending and in the stored request, so a change must
 * write both.
 */
import { TemplateType } from '@/areas/signing/codes'
import {
  checkQuitEditable,
  checkQuitRestorable,
  editQuitDate,
  getBreakPreviewUrl,
} from '@/areas/tenantContracts/api/afterQuit'
import { QuitObstacle } from '@/areas/tenantContracts/rules/operations'
import { daysBetween, formatDate, formatDay } from '@/core/date'
import { requireRight } from '../../checks'
import { addDays, today } from '../../clock'
import { answer, fail, type Context } from '../../context'
import type { Store } from '../../store'
import { refuseUnderApproval } from '../approvals/state'
import { editNoted } from '../contracts/edits'
import { previewOf } from '../signing/actions'
import { contractPaper } from '../signing/contractFacts'
import { findTemplate } from '../signing/templates'
import { findContract, openContracts } from './actions'
import { stateOf } from '../bills/state'
import type { TenantContract } from './model'
import { checkDay } from '../endings/limits'
import { billsOfEnding, hasSettledMoney, leaverOf } from '../endings/state'
import { residentWithoutContract } from '../checkIns/actions'

export const OLDEST_QUIT = 90

/**
 * A voided ending counts as no quit at all. Returning `ended` beside the contract spares callers
 * from testing it again.
 */
function findQuit(context: Context, id: string) {
  const contract = findContract(context, id)
  const { ended } = contract
  return ended && ended.how !== 'void' ? { contract, ended } : fail('该合同未退租')
}

/**
 * Expects an ended contract, since `ended!` is read at once. Callers test the result with
 * `!noType`, so a code of 0 would read as permission.
 */
export function editObstacle(store: Store, { id, ended }: TenantContract): number | undefined {
  // Day 90 still passes; day 91 is too old.
  if (daysBetween(ended!.time, today(store)) > OLDEST_QUIT) return QuitObstacle.tooOld
  if (!store.endings.get(id)) return QuitObstacle.history
  // Nothing has been paid yet: there are no flows that somebody could look for.
  if (billsOfEnding(store, id).some(bill => stateOf(store, bill).isUnderWay))
    fail('退租账单已申请付款或正在付款，请先取消付款申请')
  // Bills under way have thrown above, so this code only speaks of money that is already settled.
  return hasSettledMoney(store, id) ? QuitObstacle.hasFlows : undefined
}

/** Somebody else has its houses now, apart from the contract `exceptId`. */
export function isLetAgain(store: Store, contract: TenantContract, exceptId?: string): boolean {
  const from = addDays(contract.begin, 1)
  const others = contract.roomIds
    .flatMap(roomId => openContracts(store, roomId, from))
    .filter(({ id }) => id !== contract.id && id !== exceptId)
  // Both ends are inclusive: with a term up to 31 March, another contract beginning that day
  // overlaps, and one beginning on 1 April does not.
  const overlaps = others.some(({ begin, end }) => begin <= contract.end && contract.begin <= end)
  const isLivedIn = contract.roomIds.some(roomId => residentWithoutContract(store, roomId, from))
  return overlaps || isLivedIn
}

export function restoreObstacle(store: Store, contract: TenantContract): number | undefined {
  if (contract.ended!.how === 'changed') return QuitObstacle.roomChange
  if (billsOfEnding(store, contract.id).some(({ source }) => source === 'ownerContract')) return QuitObstacle.ownerPaid
  // Only a voided follow-up contract frees the way. A move whose contract is not found blocks too,
  // because undefined is not 'void'.
  const isSublet = store.moves
    .by('from', contract.id)
    .some(({ id }) => store.tenantContracts.get(id)?.ended?.how !== 'void')
  return isSublet || isLetAgain(store, contract) ? QuitObstacle.overlaps : editObstacle(store, contract)
}

export const afterQuitHandlers = [
  answer(checkQuitEditable, ({ id }, context) => {
    const noType = editObstacle(context.store, findQuit(context, id).contract)
    return { isCanEdit: !noType, noType }
  }),
  answer(checkQuitRestorable, ({ id }, context) => {
    const noType = restoreObstacle(context.store, findQuit(context, id).contract)
    return { isCanReduction: !noType, noType }
  }),

  answer(editQuitDate, ({ id, quiteDate }, context) => {
    requireRight(context, 'mk_contract_tenant_xgtzxx')
    const { contract, ended } = findQuit(context, id)
    refuseUnderApproval(context.store, id, '退租信息正在审批中，不允许修改')
    // Written as a negation so that a missing or NaN date is refused as well.
    if (!(quiteDate >= contract.begin)) fail('离房日期不能早于合同开始日期')
    const { store } = context
    const request = store.endings.get(id)?.request
    if (request && request.isSettlement !== 0) fail('该退租已结算，请通过“修改退租信息”调整离房日期')
    const day = formatDate(quiteDate)
    const leaver = leaverOf(store, 'tenantContract', id)
    // With a stored request the day must pass checkDay, run on that request with the new day in
    // it; without one, the later of contract end and today is the limit.
    if (request) checkDay(store, leaver, contract.details.deptId, { ...request, quiteDate: day, isEdit: 1 })
    else if (quiteDate > Math.max(contract.end, today(store))) fail('离房日期不能晚于合同结束日期')
    const wording = () => ({ 离房日期: formatDay(ended.time) })
    editNoted(context, 'tenant', contract, wording, () => (ended.time = quiteDate))
    // Comes last, so a refusal above leaves the request untouched. It holds the day as text, while
    // `ended.time` holds the timestamp.
    if (request) request.quiteDate = day
  }),

  answer(getBreakPreviewUrl, (query, context) => {
    requireRight(context, 'mk_contract_tenant_yldy')
    const { store } = context
    const { contract, ended } = findQuit(context, query.contractId)
    const { facts } = contractPaper(store, contract, '承租方', contract.roomIds)
    const template = findTemplate(query.templateId, TemplateType.tenantQuit)
    return previewOf(store, template, [...facts, ['退租日期', formatDay(ended.time)]], {})
  }),
]
