/*
 * Tells the approval process what it needs to know about tenant contracts: the lines an approver
 * reads, the state of a contract being signed, and what happens once a voiding is approved. The
 * contract is already stored while its signing is being approved, so that scene only reports
 * facts. Voiding is different, as its changes are made in `passed`.
 */
import { AuditScene } from '@/areas/approvals/codes'
import { rentTermsText } from '@/areas/billPlan/rules/payment'
import { formatPeriod } from '@/core/date'
import { formatRent } from '@/core/money'
import type { Store } from '../../store'
import { defineScene } from '../approvals/scenes'
import { handBackResidents, undoableMove, undoVoidedMove } from '../moves/undoing'
import { customerOf } from '../people/customers'
import { tenantStatus, voidTenant, type Voiding } from './actions'
import type { TenantContract } from './model'
import { addressOfContract } from './view'

/** What an approver reads of a contract. */
export const contractLines = (store: Store, contract: TenantContract): string[] => [
  `房源：${addressOfContract(store, contract)}`,
  `租客：${customerOf(store, contract).name}`,
  `租期：${formatPeriod(contract.begin, contract.end)}`,
  `租金：${formatRent(contract.price)}，${rentTermsText(contract)}`,
]

/** The contract exists from its signing on; what may be done with it follows from how its approval stands. */
export const signingScene = defineScene(AuditScene.tenantContract, {
  facts(store, { bizId }) {
    const contract = store.tenantContracts.get(bizId)
    // A contract that is not found leaves the status and sign type undefined instead of throwing.
    return {
      status: contract && tenantStatus(store, contract),
      contractId: bizId,
      signType: contract?.details.signType,
    }
  },
})

export const voidScene = defineScene<Voiding>(AuditScene.tenantVoid, {
  forgetsRefusal: true,
  passed(store, { bizId, submitterId, data }) {
    // A move is undone only if the request asks for it and the contract had not been quit before.
    // It is looked up before the voiding; with no such move the contract is simply voided.
    const move = data.restores && !data.wasQuit ? undoableMove(store, bizId) : undefined
    if (move) handBackResidents(store, move)
    voidTenant(store, bizId, submitterId, data)
    if (move) undoVoidedMove(store, move, submitterId)
  },
})
