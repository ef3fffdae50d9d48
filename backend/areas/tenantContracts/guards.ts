import type { Mark } from '@/core/marks'
import type { HeldHouses } from '../../../src/areas/tenantContracts/rules/newContract'
import type {
  ChangeReason,
  ContractOperation,
  OwnerAdmission,
  PreInvoicing,
} from '../../../src/areas/tenantContracts/api/contracts'
import { fail, ownRecord, type Context, type Handlers } from '../../context'
import { flag, page } from '../../queries'
import { mayManage } from '../accounts/departments'
import { askForDecision } from '../accounts/console'
import { addressOf, anyRoom, findRoom } from '../houses/rooms'
import { ownerObstacles } from '../houses/admission'
import { depositSubject, stateOf } from '../bills/bills'
import { residentWithoutContract } from '../checkIns/actions'
import { openContracts, quitTenantContract, tenantStatus } from './actions'
import type { TenantContract } from '../business/model'

const findContract = (context: Context, id: string | undefined): TenantContract =>
  ownRecord(context, context.store.business.contracts.get(id), '合同不存在')

/** What a person needs for each operation on the contracts of a house. */
const operationMarks: Record<ContractOperation, Mark[]> = {
  1: ['mk_contract_tenant_tzbjz', 'mk_contract_tenant_xtzhxjz'],
  2: ['mk_contract_tenant_xq'],
  3: ['mk_contract_tenant_hf'],
  4: ['mk_contract_owner_ck'],
  5: ['mk_contract_owner_xq'],
}

const VOID = 'mk_contract_tenant_zf'
const VOID_SCENE = 16
const RUNNING = 1
const PASSED = 9
/** Whoever leaves soon or should have left doesn't hold the house against the next one. */
const LEAVING = [4, 5]

function voidContract(context: Context, { id, invalidReason }: { id: string; invalidReason: string }) {
  const { store, me } = context
  const contract = findContract(context, id)
  const steward = anyRoom(store, contract.roomIds[0])?.home.maintainerId
  if (!mayManage(me, VOID, steward)) fail('您无权限作废该合同')
  if (!invalidReason?.trim()) fail('请输入作废原因')
  if (contract.ended) fail('合同已退租或作废')
  if (contract.approval?.status === RUNNING) fail('合同正在审批中，不可作废')
  const { empId, name } = me.employee
  const end = () => quitTenantContract(store, { id, how: 'void', reason: invalidReason.trim(), empId })
  if (contract.approval?.status !== PASSED) {
    end()
    return { auditFlag: 0 }
  }
  // Who approved the contract has to agree that it never was.
  const before = contract.approval
  contract.approval = { ...before, instanceId: store.newId(), scene: VOID_SCENE, status: 1, submitterId: empId }
  askForDecision(store, `${name}申请作废租客合同${contract.number}：${invalidReason}`, isAccepted => {
    contract.approval = { ...before, status: PASSED }
    if (isAccepted) end()
  })
  return { auditFlag: 1 }
}

export const guardHandlers: Handlers = {
  '/app2b/owner_contract/check_renter_contract_allowed': (
    { houseIdList }: { houseIdList: string[] },
    context,
  ): OwnerAdmission => {
    const obstacles = ownerObstacles(
      context.store,
      houseIdList.map(id => findRoom(context, id).home.id),
    )
    return { isAllowedAdd: flag(obstacles.length === 0), selectedOwnerContractStatus: obstacles }
  },

  '/app2b/contract_pub/check_data_permission': (
    { houseId, type }: { houseId: string; type: ContractOperation },
    context,
  ) => {
    const { home } = findRoom(context, houseId)
    const marks = operationMarks[type] ?? []
    if (!marks.some(mark => mayManage(context.me, mark, home.maintainerId))) fail('您无权限操作该合同')
  },

  /** Money that came but hasn't been entered has to be looked at first. */
  '/app2b/renter_contract/check_can_break': ({ id }: { id: string }, context) => {
    const { bills } = context.store.business
    const isWaiting = bills
      .by('source', findContract(context, id).id)
      .some(bill => stateOf(context.store, bill).isUnderWay)
    return { isCanBreak: flag(!isWaiting), descirbe: '' }
  },

  '/app2b/renter_contract/check_renew_deposit': ({ id }: { id: string }, context) => {
    const { store } = context
    const withDeposit = store.business.bills
      .by('source', findContract(context, id).id)
      .filter(bill => bill.lines.some(line => line.subjectId === depositSubject.id))
    return flag(withDeposit.some(bill => stateOf(store, bill).status === 1))
  },

  '/app2b/renter_contract/check_framework': ({ id }: { id: string }, context) =>
    flag(findContract(context, id).modelType === 3),

  /** No invoice is ever issued before its time here. */
  '/app2b/bill_detail/handle_business_exsit_pre_invoicing': (): PreInvoicing => ({
    isAllowedHandleBusiness: true,
    isAllowedRentingOut: true,
    isAllowedChangeHouse: true,
  }),

  '/app2b/renter_contract/list_house': (
    { contractId, ...query }: { contractId: string; current: number; size: number },
    context,
  ) => {
    const rooms = findContract(context, contractId).roomIds.flatMap(id => anyRoom(context.store, id) ?? [])
    return page(
      rooms.map(room => ({ houseId: room.id, roomName: room.name, fullAddress: addressOf(context.store, room) })),
      query,
    )
  },

  '/app2b/room_change_apply/get_info_by_contract_id': ({ id }: { id: string }, context): ChangeReason | undefined => {
    const contract = findContract(context, id)
    const applications = contract.roomIds.flatMap(roomId => context.store.business.applications.by('room', roomId))
    const reason = applications.find(
      ({ kind, contractId, changeReasonId }) => kind === 'change' && contractId === id && changeReasonId,
    )?.changeReasonId
    return reason ? { changeReasonId: reason, changeReasonType: reason.startsWith('customer') ? 1 : 2 } : undefined
  },

  '/app2b/renter_contract/obsolete': (query: { id: string; invalidReason: string }, context) =>
    voidContract(context, query),

  /** What contract forms ask before they go on. */
  '/app2b/contract_pub/signed_new_add_check': (
    { houseId, houseIdList = [] }: { houseId?: string; houseIdList?: string[] },
    context,
  ): HeldHouses => {
    const { store } = context
    const ids = [houseId ?? [], houseIdList].flat().map(id => findRoom(context, id).id)
    return {
      renterContractIdList: ids.flatMap(id =>
        openContracts(store, id)
          .filter(contract => !LEAVING.includes(tenantStatus(store, contract)))
          .map(({ id }) => id),
      ),
      houseCheckIdList: ids.flatMap(id => residentWithoutContract(store, id)?.id ?? []),
      // A reservation may be made while somebody still lives there.
      allowOperationList: ['reserveAdd'],
    }
  },
}
