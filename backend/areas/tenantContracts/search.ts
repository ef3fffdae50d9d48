import {
  getRenterContractStatusCount,
  pageRenterContract,
  type ContractCounts,
  type ContractCriteria,
  type ContractRow,
} from '@/areas/tenantContracts/api/list'
import { ContractModel, ContractType, OpenSigning, SignatureWait, TenantStatus } from '@/areas/tenantContracts/codes'
import { stateChoices } from '@/areas/tenantContracts/rules/list'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { flag, is, isAmong, isSet, isWithinDays, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { departmentOfEmployee, departmentsBelow } from '../accounts/departments'
import { approvalOf, auditStatusOf } from '../approvals/state'
import { visibleTo } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { hasLapsed, LINK_LIFE } from '../signing/actions'
import { tenantStatus } from './actions'
import { isContractMentioned } from './keywords'
import { toContract } from './lists'
import type { TenantContract, TenantEnd } from './model'
import { tenantSigning } from './signing'
import { roomsOf } from './view'

const { toSign, movingIn, movingOut, expired, quit, breached, renewed, changed, extended, sublet } = TenantStatus
const statesOf: Partial<Record<number, number[]>> = {
  [TenantStatus.let]: [TenantStatus.let, movingIn, movingOut, expired],
  [quit]: [quit, breached, renewed, changed, extended, sublet],
}
const terminateTypes: Partial<Record<TenantEnd, number>> = { quit: 1, breach: 2, sublet: 3 }
const terminateBizTypes: Partial<Record<TenantEnd, number>> = { changed: 1, extended: 2, sublet: 3 }

function signatureWait(store: Store, { id }: TenantContract): number {
  const signing = tenantSigning.signingOf(store, id)
  return !signing ? SignatureWait.notSent : hasLapsed(store, signing) ? SignatureWait.lapsed : SignatureWait.sent
}

function houseSignType({ modelType, contractType, details }: TenantContract): number {
  if (modelType === ContractModel.oneHouse) return 1
  if (modelType === ContractModel.framework) return 6
  if (contractType === ContractType.halfOpen) return details.openSignType === OpenSigning.rooms ? 4 : 3
  return contractType === ContractType.open ? 5 : 2
}

function hasState(
  store: Store,
  contract: TenantContract,
  { status, isSettlement, breakIsSyncTenant, authFlag }: ContractCriteria,
): boolean {
  const own = tenantStatus(store, contract)
  if (!isSet(status)) return own !== TenantStatus.void
  return (
    (statesOf[status] ?? [Number(status)]).includes(own) &&
    is(isSettlement, contract.quit?.isSettlement) &&
    is(breakIsSyncTenant, contract.quit?.breakIsSyncTenant) &&
    // Nobody's face is verified here.
    is(authFlag, 1)
  )
}

/** The contracts that meet everything but the state. */
function contractsFor({ store, me }: Context, query: ContractCriteria): TenantContract[] {
  const { tenantId } = me.enterprise
  const isVisible = visibleTo(store, me)
  const depts = departmentsBelow(store, query.deptId)
  const signDepts = departmentsBelow(store, query.signDeptId)
  const { terminateTypeList: types, terminateBizTypeList: bizTypes, quiteDateStart, quiteDateEnd } = query
  return store.tenantContracts.all().filter(contract => {
    if (contract.tenantId !== tenantId || !is(query.id, contract.id)) return false
    const { details, ended } = contract
    const rooms = roomsOf(store, contract)
    const left = ended?.how === 'void' ? undefined : ended
    return (
      (!rooms.length || rooms.some(isVisible)) &&
      isAmong(depts, details.deptId) &&
      is(query.frameworkId, details.frameworkId) &&
      isAmong(signDepts, departmentOfEmployee(store, contract.signEmpId)) &&
      is(query.maintainerId, details.maintainerId) &&
      is(query.signEmpId, contract.signEmpId) &&
      isAmong(query.signTypeList, details.signType) &&
      is(query.contractHouseSignType, houseSignType(contract)) &&
      is(query.periodMonth, contract.periodMonth) &&
      is(query.customerResource, contract.signer.customerResource) &&
      is(query.transactionChannel, details.transactionChannel) &&
      (!query.roomTypeIdList?.length || rooms.some(room => isAmong(query.roomTypeIdList, room.roomTypeId))) &&
      (!query.toBeSignType ||
        (tenantStatus(store, contract) === toSign && is(query.toBeSignType, signatureWait(store, contract)))) &&
      is(query.auditStatus, auditStatusOf(store, contract.id)) &&
      is(query.quiteAuditStatus, auditStatusOf(store, contract.quit?.auditBizId ?? '')) &&
      isWithinDays(details.signTime, query.signTimeStart, query.signTimeEnd) &&
      isWithinDays(contract.begin, query.effectiveTimeStart, query.effectiveTimeEnd) &&
      isWithinDays(left?.time, quiteDateStart, quiteDateEnd) &&
      (!(types?.length || bizTypes?.length) ||
        (!!left &&
          !!(types?.includes(terminateTypes[left.how]!) || bizTypes?.includes(terminateBizTypes[left.how]!)))) &&
      isContractMentioned(
        store,
        contract,
        { address: contract.details.fullAddress, rooms: roomsOf(store, contract) },
        query,
      )
    )
  })
}

function toRow(context: Context, contract: TenantContract): ContractRow {
  const { store } = context
  const { signType, contractMedium, lableList } = contract.details
  const { auditBizId, ...quitState } = contract.quit ?? {}
  const signing = contract.isSigned ? undefined : tenantSigning.signingOf(store, contract.id)
  return {
    ...toContract(context, contract),
    ...{ signType, contractMedium, lableList },
    ...quitState,
    isPartBreak: flag(contract.leftRooms?.some(({ roomId }) => !contract.roomIds.includes(roomId))),
    signEmpName: staffOf(store, contract.signEmpId).name,
    auditBreakInstanceId: auditBizId && approvalOf(store, auditBizId)?.id,
    signTimeoutSeconds:
      signing && !hasLapsed(store, signing) ? Math.floor((signing.sentAt + LINK_LIFE - store.now()) / 1000) : undefined,
  }
}

/** The rows of the list. */
export const selectTenantContracts = (context: Context, query: ContractCriteria): TenantContract[] =>
  contractsFor(context, query).filter(contract => hasState(context.store, contract, query))

export const contractSearchHandlers = withRight('mk_contract_renter', [
  answer(pageRenterContract, (query, context) => {
    const found = page(newestFirst(selectTenantContracts(context, query)), query)
    return { ...found, records: found.records.map(contract => toRow(context, contract)) }
  }),
  answer(getRenterContractStatusCount, (query, context) => {
    const contracts = contractsFor(context, query)
    const counts = stateChoices(true).map(({ count, criteria }) => [
      count,
      contracts.filter(contract => hasState(context.store, contract, criteria)).length,
    ])
    return Object.fromEntries(counts) as ContractCounts
  }),
])
