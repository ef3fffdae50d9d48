import type { ConfirmedPlan } from '@/areas/billPlan/api'
import { FeeDirection } from '@/areas/bills/codes'
import type { OwnerDetails } from '@/areas/ownerContracts/api/record'
import { OwnerMode } from '@/areas/ownerContracts/codes'
import { usualOwnerDetails } from '@/areas/ownerContracts/rules/record'
import { Confirmation } from '@/areas/tenantContracts/codes'
import { formatDate, formatPeriod } from '@/core/date'
import { fail } from '../../context'
import type { Store } from '../../store'
import { replacePlannedBills, addPlannedBills } from '../billPlan/actions'
import { addRentBills, dropOpenBills } from '../bills/bills'
import type { Terms } from '../tenantContracts/model'
import type { OwnerContract, OwnerEnd } from './model'
import { rivalOf, type Span } from './state'

export function checkHomesAreFree(store: Store, homeIds: readonly string[], span: Span, exceptId?: string): void {
  if (span.begin > span.end) fail('开始时间不能大于结束时间')
  const rival = rivalOf(store, homeIds, span, exceptId)
  if (rival) fail(`所选房源在该时段已有业主合同（${formatPeriod(rival.begin, rival.end)}）`)
}

export interface NewOwnerContract
  extends
    Omit<Terms, 'createTime' | 'isSigned'>,
    Pick<OwnerContract, 'tenantId' | 'homeIds'>,
    Partial<Pick<OwnerContract, 'isSigned' | 'mode' | 'signer'>> {
  details?: Partial<OwnerDetails>
  /** Its bills; without a plan, a fixed rent has one for each period, the deposit with the first. */
  plan?: ConfirmedPlan
  /** Who enters it, where that isn't who signed it. */
  empId?: string
}

/** What the terms settle of a contract. */
function fieldsOf(store: Store, { plan: _plan, empId: _empId, details, ...terms }: NewOwnerContract) {
  const home = store.houses.rooms.get(terms.homeIds[0])?.home
  const own = {
    signTime: formatDate(store.now()),
    deptId: home?.deptId ?? '',
    maintainerId: home?.maintainerId ?? terms.signEmpId,
  }
  return {
    mode: OwnerMode.fixedRent,
    isSigned: true,
    signer: {},
    ...terms,
    confirmation: Confirmation.notAsked,
    details: { ...usualOwnerDetails(), ...own, ...details },
  }
}

export function addOwnerBills(
  store: Store,
  contract: OwnerContract,
  plan: ConfirmedPlan | undefined,
  empId: string,
): void {
  const { id: sourceId, tenantId, homeIds: roomIds, customerId, begin, end, price, deposit, periodMonth } = contract
  if (!plan && contract.mode !== OwnerMode.fixedRent) return
  const owner = { tenantId, roomIds, customerId, source: 'ownerContract', sourceId } as const
  const bills = plan
    ? addPlannedBills(store, owner, plan, empId)
    : addRentBills(store, { ...owner, begin, end, price, deposit, periodMonth, direction: FeeDirection.pay })
  contract.plannedBillIds.push(...bills.map(({ id }) => id))
}

/** The company takes the houses over from their owner, whom it then owes the rent. */
export function signOwnerContract(store: Store, terms: NewOwnerContract): OwnerContract {
  checkHomesAreFree(store, terms.homeIds, terms)
  const id = store.newId()
  const contract = store.ownerContracts.add({
    splitSwitches: [],
    ...fieldsOf(store, terms),
    id,
    number: `YZ${id.slice(1)}`,
    createTime: store.now(),
    plannedBillIds: [],
  })
  addOwnerBills(store, contract, terms.plan, terms.empId ?? terms.signEmpId)
  const renewed = store.ownerContracts.get(contract.details.contractPid)
  if (renewed) renewed.renewedBy = id
  return contract
}

/** Gives the contract other terms. The bills of its former terms are dropped, and those of the plan take their place. */
export function remakeOwnerContract(store: Store, contract: OwnerContract, terms: NewOwnerContract): void {
  checkHomesAreFree(store, terms.homeIds, terms, contract.id)
  replacePlannedBills(store, contract.plannedBillIds)
  store.ownerContracts.change(contract, fieldsOf(store, terms))
  addOwnerBills(store, contract, terms.plan, terms.empId ?? terms.signEmpId)
}

/** What hasn't been paid by now is dropped. */
export function endOwnerContract(
  store: Store,
  contract: OwnerContract,
  how: OwnerEnd,
  reason: string,
  time = store.now(),
): void {
  contract.ended = { how, time, reason }
  dropOpenBills(store, contract.id)
  const renewed = store.ownerContracts.get(contract.details.contractPid)
  // A renewal that never was leaves the contract before it as it stood.
  if (how === 'void' && renewed?.renewedBy === contract.id) renewed.renewedBy = undefined
}
