/*
 * Answers what the client asks before an operation on a contract, and hands a contract over to be
 * voided. Some handlers refuse with a message through `fail`, others return flags and leave the
 * decision to the caller. The check for voiding and the voiding itself both go through
 * `contractToVoid`, so they can't disagree about the rules. Quitting and subletting share
 * `moneyToCheck` in the same way, but each words the outcome for itself.
 */
import type { Mark } from '@/core/marks'
import { BillStatus } from '@/areas/bills/codes'
import {
  checkContractCanBreak,
  checkContractDataPermission,
  checkOwnerContractAllowed,
  checkRenewDeposit,
  checkRenterContractVoidable,
  getChangeReasonByContract,
  preInvoicingCheck,
  signedNewAddCheck,
  voidTenantContract,
} from '@/areas/tenantContracts/api/contracts'
import { reservesLetRooms } from '@/areas/reservations/rules/decisions'
import { ContractOperation } from '@/areas/tenantContracts/codes'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { mayManage } from '../accounts/departments'
import { submitForApproval } from '../approvals/actions'
import { refuseUnderApproval } from '../approvals/state'
import { depositSubject, stateOf } from '../bills/bills'
import { ownerObstacles } from '../houses/admission'
import { anyRoom, findRoom } from '../houses/rooms'
import { findContract, residentsOf } from './actions'
import { contractLines, voidScene } from './approvals'
import { latestOwnerContract } from '../ownerContracts/state'
import { holdersOf } from './holders'
import type { TenantContract } from './model'
import { isInvoicedAhead } from './invoices'
import { refuseUnlessRenewable } from './succession'
import { moneyUnderWay } from '../endings/state'

/** What a person needs for each operation on the contracts of a house. */
const operationMarks: Record<ContractOperation, Mark[]> = {
  [ContractOperation.quit]: ['mk_contract_tenant_tzbjz', 'mk_contract_tenant_xtzhxjz'],
  [ContractOperation.renew]: ['mk_contract_tenant_xq'],
  [ContractOperation.changeRoom]: ['mk_contract_tenant_hf'],
  [ContractOperation.viewOwnerContract]: ['mk_contract_owner_ck'],
  [ContractOperation.renewOwnerContract]: ['mk_contract_owner_xq'],
}

/**
 * Unlike the marks above, this one is checked against the maintainer of the contract's first room,
 * as voiding starts from a contract and not from a house.
 */
const VOID = 'mk_contract_tenant_zf'
/** What is to be done with the contract, as `preInvoicingCheck` is told. */
const SUBLET = 3

/**
 * Permission comes before the state of the contract, so whoever lacks it isn't told how the
 * contract stands. A contract that ended by quitting or breach can still be voided; one that ended
 * by a room change gets a message of its own, ahead of the general one. A renewed contract has to
 * wait until its successor is voided.
 */
function contractToVoid(context: Context, id: string): TenantContract {
  const { store, me } = context
  const contract = findContract(context, id)
  const steward = anyRoom(store, contract.roomIds[0])?.home.maintainerId
  if (!mayManage(me, VOID, steward)) fail('您无权限作废该合同')
  if (contract.ended?.how === 'changed') fail('换房退租无法作废')
  if (contract.ended && !['quit', 'breach'].includes(contract.ended.how)) fail('合同已结束或作废')
  if (contract.renewedBy) fail('该合同已续签，请先作废续签的合同')
  refuseUnderApproval(store, id, '合同正在审批中，不可作废')
  return contract
}

/**
 * Changes nothing on the contract itself but submits the request for approval, and returns the
 * flag that this yields. The rules are applied again here, because the state may have changed
 * since the client asked.
 */
function voidContract(
  context: Context,
  { id, invalidReason = '', isReductionOriginal }: Parameters<typeof voidTenantContract>[0],
): { auditFlag: 0 | 1 } {
  const { store, me } = context
  const contract = contractToVoid(context, id)
  const reason = invalidReason.trim()
  // A reason of mere spaces is empty after trimming and adds no line for the approvers.
  const lines = [...contractLines(store, contract), ...(reason ? [`作废原因：${reason}`] : [])]
  // `restores` is false for an explicit 0 alone, so a request that leaves the choice out counts as
  // yes. `wasQuit` keeps how the contract stood when this was submitted.
  return submitForApproval(store, voidScene, {
    by: me.employee,
    bizId: id,
    lines,
    data: { reason, restores: isReductionOriginal !== 0, wasQuit: !!contract.ended },
  })
}

/** Money that came but hasn't been entered has to be looked at first, also that of people who leave with the contract. */
export const moneyToCheck = (store: Store, contract: TenantContract): string =>
  [contract, ...residentsOf(store, contract)].map(({ id }) => moneyUnderWay(store, id)).find(Boolean) ?? ''

/**
 * One unsettled bill with a deposit line is enough, even if other deposit bills are settled. A
 * contract without such a bill lacks nothing.
 */
export const lacksDeposit = (store: Store, contractId: string): boolean =>
  store.bills
    .by('source', contractId)
    .filter(bill => bill.lines.some(line => line.subjectId === depositSubject.id))
    .some(bill => stateOf(store, bill).status === BillStatus.unsettled)

export const guardHandlers = [
  answer(checkOwnerContractAllowed, ({ houseIdList }, context) => {
    // Obstacles belong to the home, so the ids of the rooms are first turned into those of their
    // homes. One obstacle among several houses forbids the whole selection.
    const obstacles = ownerObstacles(
      context.store,
      houseIdList.map(id => findRoom(context, id).home.id),
    )
    return { isAllowedAdd: flag(obstacles.length === 0), selectedOwnerContractStatus: obstacles }
  }),

  answer(checkContractDataPermission, ({ houseId, type }, context) => {
    const { home } = findRoom(context, houseId)
    // One of the listed marks suffices: for quitting, either of the two. It has to hold for the
    // maintainer of this house's home.
    if (!operationMarks[type].some(mark => mayManage(context.me, mark, home.maintainerId))) fail('您无权限操作该合同')
    // The house leads to its latest one, however that stands.
    const latest = type === ContractOperation.renewOwnerContract && latestOwnerContract(context.store, home.id)
    // For other operations, or a home without an owner contract, `latest` is falsy and the
    // permission alone decides.
    if (latest) refuseUnlessRenewable(context.store, latest)
  }),

  /** A stay without a contract asks too. */
  answer(checkContractCanBreak, ({ id }, context) => {
    // Without an id there is no contract to look up, and the answer is that the stay can be ended.
    // Otherwise the text about the money both forbids it and explains why.
    const paying = id && moneyToCheck(context.store, findContract(context, id))
    return { isCanBreak: flag(!paying), descirbe: paying ? `${paying}，请先处理` : '' }
  }),

  answer(checkRenewDeposit, ({ id }, context) => {
    if (findContract(context, id).renewedBy) fail('该合同已续签，请查看续签的合同')
    // The flag says that a deposit is still outstanding, not that the renewal may go ahead.
    return flag(lacksDeposit(context.store, id))
  }),

  /** The sample companies let a quit go on in spite of such invoices, but no room change. */
  answer(preInvoicingCheck, ({ contractId, type }, context) => {
    // A missing contract id is allowed and leads to permission, as no invoices can stand against
    // it.
    const contract = contractId ? findContract(context, contractId) : undefined
    if (contract?.renewedBy) fail('该合同已续签，请先作废续签的合同')
    // Nothing else is asked before a sublet's forms.
    const paying = type === SUBLET && contract && moneyToCheck(context.store, contract)
    if (paying) fail(`${paying}，暂不可转租`)
    return {
      isAllowedHandleBusiness: !contract || !isInvoicedAhead(context.store, contract.id),
      isAllowedRentingOut: true,
      isAllowedChangeHouse: false,
    }
  }),

  answer(getChangeReasonByContract, ({ id }, context) => {
    const contract = findContract(context, id)
    const applications = contract.roomIds.flatMap(roomId => context.store.applications.by('room', roomId))
    // A room's applications may belong to other contracts, hence the comparison of ids. Those
    // without a reason are passed over, so the first one that has a reason counts.
    const reason = applications.find(
      ({ kind, contractId, changeReasonId }) => kind === 'change' && contractId === id && changeReasonId,
    )?.changeReasonId
    // The type follows from the start of the reason's id: 1 for those beginning with `customer`, 2
    // for the rest.
    return reason ? { changeReasonId: reason, changeReasonType: reason.startsWith('customer') ? 1 : 2 } : undefined
  }),

  answer(checkRenterContractVoidable, ({ id }, context) => void contractToVoid(context, id)),
  answer(voidTenantContract, (query, context) => voidContract(context, query)),

  /** What contract forms ask before they go on. */
  answer(signedNewAddCheck, ({ houseId, houseIdList = [] }, context) => {
    const { store } = context
    // Takes a single house, a list or both: house a with the list b, c gives a, b, c. With
    // neither, the list is empty and `every` below is true.
    const rooms = [houseId ?? [], houseIdList].flat().map(id => findRoom(context, id))
    return {
      ...holdersOf(
        store,
        rooms.map(({ id }) => id),
      ),
      isAllowReserve: flag(rooms.every(({ home }) => decided(store, reservesLetRooms, home.deptId))),
    }
  }),
]
