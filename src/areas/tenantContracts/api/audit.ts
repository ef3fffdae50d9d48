/*
 * Requests what an approval shows: a contract or its quit as a view, each with its own `read`
 * rule, and a room change as a pair of ids.
 */
import { get, type ById } from '@/core/endpoint'
import { readForApproval, readQuitForApproval } from '../rules/view'
import type { ContractView } from './record'

export const renterContrActauditView = get<ById, ContractView>('/app2b/renter_contract/audit_view?id', {
  read: readForApproval,
})
export const auditBreakView = get<ById, ContractView>('/app2b/renter_contract/audit_break_view?id', {
  read: readQuitForApproval,
})
/**
 * Showing either contract takes a further request.
 */
export const auditChangeRoomView = get<{ instanceId: string }, { newContractId: string; originalContractId: string }>(
  '/app2b/renter_contract/audit_change_room_view?instanceId',
)
