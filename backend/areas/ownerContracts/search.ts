/*
 * Lists and counts the owner contracts of the user's own company. The page and the counts start
 * from the same filtered set, so they agree on everything but the state: the list then keeps one
 * state, sorts, cuts out a page and builds rows for that page, while the counts tally the states
 * of the whole set. Whether a contract has been left is worked out from its records and today's
 * date, and both the state and the filters on leaving rely on that one answer.
 */
import {
  countOwnerContracts,
  pageOwnerContracts,
  type OwnerCounts,
  type OwnerCriteria,
  type OwnerRow,
} from '@/areas/ownerContracts/api/list'
import { ListedState, OwnerStatus } from '@/areas/ownerContracts/codes'
import { listedStates } from '@/areas/ownerContracts/rules/list'
import { SignatureWait } from '@/areas/tenantContracts/codes'
import { parseDate } from '@/core/date'
import { withRight } from '../../checks'
import { today } from '../../clock'
import { answer, type Context } from '../../context'
import { is, isAmong, isWithinDays, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { departmentOfEmployee, departmentsBelow } from '../accounts/departments'
import { auditStatusOf } from '../approvals/state'
import { anyRooms, visibleTo } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { hasLapsed, LINK_LIFE } from '../signing/actions'
import { isContractMentioned } from '../tenantContracts/keywords'
import { ownerStatus } from './state'
import { toOwnerContract } from './lists'
import type { OwnerContract } from './model'
import { addressOfOwnerContract } from './places'
import { ownerSigning } from './signing'

/** How and when it was left: `type` 1 as agreed, 2 in breach; `bizType` 2 for its renewal. */
function leavingOf(
  store: Store,
  { ended, renewedBy, end }: OwnerContract,
): { time: number; type?: number; bizType?: number } | undefined {
  // A void contract was never left in this sense, so it has no leaving time or type.
  if (ended) return ended.how === 'void' ? undefined : { time: ended.time, type: ended.how === 'breach' ? 2 : 1 }
  // A renewed contract counts as left once its end has passed, though nothing marks it as ended.
  // One that ends today is not left yet.
  return renewedBy && end < today(store) ? { time: end, bizType: 2 } : undefined
}

function statesOf(store: Store, contract: OwnerContract): number[] {
  // This comes before the status, so that a renewed contract past its end is listed as ended and
  // not as expired.
  if (leavingOf(store, contract)) return [ListedState.ended]
  const status = ownerStatus(store, contract)
  if (status === OwnerStatus.void) return [ListedState.void]
  if (status === OwnerStatus.toSign) return [ListedState.toSign]
  // Contracts that end soon or have expired are in force too, so they carry two states and the
  // counts can add up to more than the number of contracts.
  if (status === OwnerStatus.endsSoon) return [ListedState.inForce, ListedState.endsSoon]
  return status === OwnerStatus.expired ? [ListedState.inForce, ListedState.expired] : [ListedState.inForce]
}

/**
 * Without a status, or with 0, all but void contracts pass; void ones show only when their state
 * is asked for.
 */
const hasState = (store: Store, contract: OwnerContract, status: number | undefined) =>
  status ? statesOf(store, contract).includes(Number(status)) : contract.ended?.how !== 'void'

function signatureWait(store: Store, { id, isSigned, ended }: OwnerContract): number | undefined {
  // Signed and ended contracts wait for nothing, so a filter on toBeSignType can't match them by
  // any of the waits below.
  if (isSigned || ended) return undefined
  const signing = ownerSigning.signingOf(store, id)
  return !signing ? SignatureWait.notSent : hasLapsed(store, signing) ? SignatureWait.lapsed : SignatureWait.sent
}

const roomsOf = (store: Store, { homeIds }: OwnerContract) => anyRooms(store, homeIds)

/** The contracts that meet everything but the state. */
function contractsFor({ store, me }: Context, query: OwnerCriteria): OwnerContract[] {
  const { tenantId } = me.enterprise
  const isVisible = visibleTo(store, me)
  const depts = departmentsBelow(store, query.deptId)
  const signDepts = departmentsBelow(store, query.signDeptId)
  const { terminateTypeList: types, terminateBizTypeList: bizTypes, quiteDateStart, quiteDateEnd } = query
  return store.ownerContracts.all().filter(contract => {
    // Company and id are tested first, which spares the lookups of rooms and leaving for contracts
    // that can't match.
    if (contract.tenantId !== tenantId || !is(query.id, contract.id)) return false
    const { details } = contract
    const rooms = roomsOf(store, contract)
    const left = leavingOf(store, contract)
    // One visible room is enough, and a contract without rooms is open to everyone who may use the
    // list. The two lists of leaving types are alternatives: [2] in both keeps breaches as well as
    // renewals. A contract that wasn't left counts as 0 in each.
    return (
      (!rooms.length || rooms.some(isVisible)) &&
      isAmong(depts, details.deptId) &&
      isAmong(signDepts, departmentOfEmployee(store, contract.signEmpId)) &&
      is(query.maintainerId, details.maintainerId) &&
      is(query.signEmpId, contract.signEmpId) &&
      isAmong(query.signTypeList, details.signType) &&
      is(query.contractMode, contract.mode) &&
      is(query.contractMedium, details.contractMedium) &&
      (!query.toBeSignType || is(query.toBeSignType, signatureWait(store, contract))) &&
      is(query.auditStatus, auditStatusOf(store, contract.id)) &&
      isWithinDays(details.signTime, query.signTimeStart, query.signTimeEnd) &&
      isWithinDays(left?.time, quiteDateStart, quiteDateEnd) &&
      (!(types?.length || bizTypes?.length) ||
        !!(types?.includes(left?.type ?? 0) || bizTypes?.includes(left?.bizType ?? 0))) &&
      isContractMentioned(
        store,
        contract,
        { address: addressOfOwnerContract(store, contract), rooms: roomsOf(store, contract) },
        query,
      )
    )
  })
}

function inOrder(contracts: OwnerContract[], { sort, order }: OwnerCriteria): OwnerContract[] {
  if (!sort) return newestFirst(contracts)
  // A signing date that can't be parsed counts as 0, so it comes first in ascending order and last
  // in descending.
  const keyOf = ({ details, end, price }: OwnerContract) =>
    ({ signTime: parseDate(details.signTime)?.getTime() ?? 0, endTime: end, price })[sort]
  // Any order but 'desc' sorts ascending. toSorted returns a new array and leaves the one passed
  // in unchanged.
  return contracts.toSorted((one, other) => (order === 'desc' ? -1 : 1) * (keyOf(one) - keyOf(other)))
}

function toRow(context: Context, contract: OwnerContract): OwnerRow {
  const { store } = context
  const { signType, contractMedium, lableList } = contract.details
  // Only a link that was sent and hasn't lapsed is kept, so signTimeoutSeconds stays undefined for
  // other rows. With 90500 milliseconds left it is 90.
  const signing =
    signatureWait(store, contract) === SignatureWait.sent ? ownerSigning.signingOf(store, contract.id) : undefined
  return {
    ...toOwnerContract(context, contract),
    ...{ signType, contractMedium, lableList },
    fullAddress: addressOfOwnerContract(store, contract),
    signEmpName: staffOf(store, contract.signEmpId).name,
    signTimeoutSeconds: signing && Math.floor((signing.sentAt + LINK_LIFE - store.now()) / 1000),
  }
}

/** The rows of the list. */
export const selectOwnerContracts = (context: Context, query: OwnerCriteria): OwnerContract[] =>
  contractsFor(context, query).filter(contract => hasState(context.store, contract, query.status))

export const ownerSearchHandlers = withRight('mk_contract_owner', [
  answer(pageOwnerContracts, (query, context) => {
    // Sorting has to come before paging, or each page would be ordered only within itself.
    const found = page(inOrder(selectOwnerContracts(context, query), query), query)
    return { ...found, records: found.records.map(contract => toRow(context, contract)) }
  }),
  answer(countOwnerContracts, (query, context) => {
    // The status in the query is not applied here, so the counts stay the same whichever state the
    // list shows. A contract that ends soon adds one to two counts.
    const states = contractsFor(context, query).flatMap(contract => statesOf(context.store, contract))
    return Object.fromEntries(
      listedStates.map(({ value, count }) => [count, states.filter(state => state === value).length]),
    ) as OwnerCounts
  }),
])
