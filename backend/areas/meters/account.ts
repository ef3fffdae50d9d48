/*
 * Runs the water and electricity account of a tenant contract: lists its top-ups, consumption and
 * clearings, and takes or revokes top-ups. Requests are resolved through `accountOf`, which finds
 * the contract, its account and the flows of one kind. The account holds a balance for each kind,
 * and the flows record what moved it, so a top-up or its revocation has to change both. Listing
 * needs the one right named for all handlers; changing the account asks for a further one.
 */
import { AccountType } from '@/areas/devices/rules/contractAccount'
import * as api from '@/areas/meters/api/account'
import type { CostBearer } from '@/areas/meters/api/bills'
import { Bearer, type MeterKind } from '@/areas/meters/codes'
import { requireAmount, requireRight, withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { isWithinDays, newestFirst, page } from '../../queries'
import { placeOf } from '../houses/whereabouts'
import { findContract } from '../tenantContracts/actions'
import { runningAccount } from '../tenantContracts/totalAccount'
import { makeBills, requireParty, tenantParty } from './billing'
import type { AccountFlow } from './model'

const BY_HAND = 5

/**
 * Fails when the contract has no such account, so the callers can rely on one.
 */
function accountOf(context: Context, { contractId, accountType }: api.OfAccount) {
  const contract = findContract(context, contractId)
  const account = context.store.contractAccounts.get(contract.id) ?? fail('该合同未开通水电总账户')
  // Whatever is not the water type counts as electricity.
  const kind: MeterKind = Number(accountType) === AccountType.water ? 'water' : 'electric'
  // A function, so that callers pick the type of flow and those which need none read none.
  const flows = (type: AccountFlow['type']) =>
    newestFirst(
      context.store.accountFlows.by('contract', contract.id).filter(flow => flow.kind === kind && flow.type === type),
    )
  return { contract, account, kind, flows }
}

/**
 * The place is added before the filter runs, because the keyword is looked for in the full
 * address. A missing keyword matches every row.
 */
const consumptionOf = (context: Context, query: api.ConsumptionQuery): api.Consumption[] =>
  accountOf(context, query)
    .flows('consumption')
    .map(({ id, roomId, amount, createTime: day, comment }) => ({
      id,
      amount,
      day,
      comment,
      ...placeOf(context.store, roomId),
    }))
    .filter(
      row =>
        isWithinDays(row.day, query.beginTime, query.endTime) && row.fullAddress.includes(query.fuzzyKeyword ?? ''),
    )

export const accountHandlers = withRight('mk_contract_tenant_ck', [
  answer(api.listTopUps, (query, context) => {
    // A revoked top-up stays in the list; having a `cancelReason` is what sets its status to
    // revoked.
    const rows = accountOf(context, query)
      .flows('topUp')
      .map(({ id, amount, createTime, comment, billId, cancelReason }) => ({
        ...{ id, amount, comment, billId, cancelReason, settleTime: createTime, generateBill: !!billId },
        status: cancelReason ? api.TopUpStatus.revoked : api.TopUpStatus.done,
      }))
    return page(rows, query)
  }),
  answer(api.listConsumption, (query, context) => page(consumptionOf(context, query), query)),
  answer(api.listClearings, (query, context) =>
    accountOf(context, query)
      .flows('clearing')
      .map(({ id, amount, createTime, comment, createName = '' }) => ({
        ...{ id, comment, createName, settleTime: createTime, bizScene: BY_HAND },
        ...{ amount: Math.abs(amount), feeDirection: amount < 0 ? 1 : 2 },
      })),
  ),
  answer(api.topUpAccount, (query, context) => {
    requireRight(context, 'mk_contract_tenant_sdzzhcz')
    const { store } = context
    const { contract, account, kind } = accountOf(context, query)
    // A closed account can still be listed, but takes no more money.
    if (!runningAccount(store, contract)) fail('该合同的水电总账户已关闭')
    // The id is made ahead of the flow because the bills name it as their cause. The contract's
    // first room stands for the whole contract.
    const [id, amount, roomId] = [store.newId(), requireAmount(query.feeAmount, '充值金额'), contract.roomIds[0]!]
    const tenant = tenantParty(store, contract, roomId)
    // The tenant is taken from this contract, not from whoever rents the room now; other bearers
    // are looked up by the room.
    const partyFor = ({ bizType }: CostBearer) =>
      bizType === Bearer.tenant ? tenant : requireParty(store, roomId, bizType)
    // Bills come before the flow and the balance, so one that is refused leaves the account as it
    // was. `makeBills` rejects an empty list, so there is a first bill, and the flow keeps the id
    // of that one.
    const billId = query.isGenBill ? makeBills(context, partyFor, id, query.accountFeeBill)[0]!.billId : undefined
    store.accountFlows.add({
      id,
      contractId: contract.id,
      kind,
      type: 'topUp',
      amount,
      createTime: store.now(),
      comment: query.comment,
      billId,
    })
    // Goes with the flow added above: a top-up of 100 for water raises `account.water` by 100.
    account[kind] += amount
  }),
  answer(api.revokeTopUp, ({ id, cancelReason }, context) => {
    requireRight(context, 'mk_contract_tenant_cxzzhcz')
    const flow = context.store.accountFlows.get(id)
    // Refuses unknown ids, flows of another type and top-ups already revoked; a second revocation
    // would take the amount off twice.
    if (flow?.type !== 'topUp' || flow.cancelReason) fail('该充值记录不可撤销')
    // The flow knows its kind by name, so it is turned back into the account type that `accountOf`
    // expects.
    const { account } = accountOf(context, { contractId: flow.contractId, accountType: AccountType[flow.kind] })
    flow.cancelReason = cancelReason
    // Takes off the amount stored with the flow, from the balance of the same kind.
    account[flow.kind] -= flow.amount
  }),
])
