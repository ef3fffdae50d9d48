import type { StayingOccupant } from '@/areas/tenantContracts/api/changes'
import { formatDay } from '@/core/date'
import { fail, type Context } from '../../context'
import { extendStay, note } from '../checkIns/editing'
import { customerOf } from '../people/customers'
import { residentsOf } from './actions'
import { isApproved } from '../approvals/state'
import type { TenantContract } from './model'

/** Lets those who were checked in apart, and are chosen, stay as long as their contract now runs. */
export function extendResidents(
  context: Context,
  contract: TenantContract,
  chosen: readonly StayingOccupant[] = [],
  step: '延期' | '续签',
): void {
  const { store } = context
  const { end } = contract
  for (const { checkInId } of chosen) {
    const stay = residentsOf(store, contract).find(({ id }) => id === checkInId) ?? fail('入住人已退房，请重新选择')
    if (!isApproved(store, stay.id)) fail(`${customerOf(store, stay).name}的入住未审批通过，不可${step}`)
    // A stay without an end lasts as long as its contract anyway.
    if (!stay.end || stay.end >= end) continue
    extendStay(context, stay, end)
    note(context, stay, `随合同${step}至${formatDay(end)}`)
  }
}
