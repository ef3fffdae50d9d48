// Whom or what a bill that is entered by hand belongs to.
import { AuditScene, AuditStatus } from '@/areas/approvals/codes'
import { BillParty, ContractStanding } from '@/areas/bills/codes'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { approvalOf } from '../approvals/state'
import { findRoom } from '../houses/rooms'
import type { Bill, BillSource } from './model'

export type Target = Pick<Bill, 'source' | 'sourceId' | 'roomIds' | 'customerId' | 'deptId'>

export const sourceOfParty: Partial<Record<BillParty, BillSource>> = {
  [BillParty.house]: 'house',
  [BillParty.tenant]: 'tenantContract',
  [BillParty.owner]: 'ownerContract',
  [BillParty.checkIn]: 'checkIn',
  [BillParty.employee]: 'employee',
  [BillParty.project]: 'project',
  [BillParty.other]: 'other',
}

function valid<Row extends { id: string; tenantId: string; ended?: { how: string } }>(
  context: Context,
  row: Row | undefined,
  name: string,
) {
  const record = ownRecord(context, row, `${name}不存在`)
  const standing = standingOf(context.store, record)
  if (standing === ContractStanding.unapproved) fail('合同未审批通过')
  return standing === ContractStanding.void ? fail(`${name}已作废`) : record
}

/** Without an id, the bill of a house, a tenant or an owner is tied to its record later. */
export function findTarget(context: Context, party: BillParty, id: string | undefined): Target {
  const { store } = context
  const source = sourceOfParty[party] ?? fail('不支持该账单类型')
  const target: Target = { source, sourceId: id ?? '', roomIds: [], customerId: '' }
  if (source === 'employee' || source === 'other') return { ...target, sourceId: '' }
  if (source === 'project')
    return { ...target, deptId: ownRecord(context, store.houses.projects.get(id), '请选择项目！').deptId }
  if (source === 'checkIn') {
    const { roomId, customerId } = valid(context, store.checkIns.get(id), '入住信息')
    return { ...target, roomIds: [roomId], customerId }
  }
  if (!id) return target
  if (source === 'house') return { ...target, roomIds: [findRoom(context, id).id] }
  if (source === 'ownerContract') {
    const { homeIds, customerId } = valid(context, store.ownerContracts.get(id), '业主合同')
    return { ...target, roomIds: homeIds, customerId }
  }
  // Among the tenants stand those who have checked in without a contract.
  if (store.checkIns.get(id)) return findTarget(context, BillParty.checkIn, id)
  const { roomIds, customerId } = valid(context, store.tenantContracts.get(id), '租客合同')
  return { ...target, roomIds: [...roomIds], customerId }
}

/** Whether bills can be made out to a contract: only while it runs. */
export function standingOf(store: Store, { id, ended }: { id: string; ended?: { how: string } }): ContractStanding {
  if (ended) return ended.how === 'void' ? ContractStanding.void : ContractStanding.quit
  const approval = approvalOf(store, id)
  const isSigning = approval?.scene === AuditScene.tenantContract || approval?.scene === AuditScene.ownerContract
  return isSigning && approval.status !== AuditStatus.passed ? ContractStanding.unapproved : ContractStanding.running
}
