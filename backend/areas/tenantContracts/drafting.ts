import type { SignInfo } from '@/areas/tenantContracts/api/edits'
import type { PlanGroup } from '@/areas/billPlan/api'
import { FeeDirection } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { FeeBearer } from '@/areas/fees/codes'
import { isDeposit } from '@/areas/fees/rules/subjects'
import { GenderRequirement } from '@/areas/houses/codes'
import { CustomerType } from '@/areas/people/codes'
import type { ContractPayload } from '@/areas/tenantContracts/api/drafting'
import type { Signer } from '@/areas/tenantContracts/api/record'
import { ContractModel, SigningKind } from '@/areas/tenantContracts/codes'
import { priceFloor } from '@/areas/tenantContracts/rules/decisions'
import { frameworkShare } from '@/areas/tenantContracts/rules/framework'
import { floorOf, floorText, leastRent } from '@/areas/tenantContracts/rules/rent'
import { applyOwnerLimits, limitsOf } from '@/areas/tenantContracts/rules/term'
import type { Fen } from '@/core/money'
import { requireRight } from '../../checks'
import { fail, ownRecord, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import { colleagues, departmentsBelow, departmentTree } from '../accounts/departments'
import { earnestUsedBy, paidOn } from '../billPlan/actions'
import { feeSubjects, RECEIVED_CREDIT, EARNEST_CREDIT, planBills } from '../billPlan/generator'
import { rentSubject } from '../bills/bills'
import type { Room } from '../houses/model'
import { findRoom } from '../houses/rooms'
import { rentSchemes } from '../houses/pricing'
import { requireHolder, requireRestorable } from '../reservations/guards'
import type { Reservation } from '../reservations/model'
import { roomSettlementsOf, checkRoomIsFree, findContract } from './actions'
import { ownerTimeLimit, timeOf } from './calculators'
import { isLesseesBill } from './lessees'
import type { TenantContract } from './model'
import { requireRenewable, requireResettable } from './succession'
import { admitSigner } from './tenant'

/** A request for a contract that has passed every check, with the bills that its terms give. */
export interface Draft {
  rooms: Room[]
  signer: Signer
  /** The contract that it makes anew. */
  reset?: TenantContract
  reservation?: Reservation
  plan: PlanGroup[]
}

function contractToReset(context: Context, id: string | undefined): TenantContract {
  const contract = findContract(context, id)
  requireResettable(context, contract, 'mk_contract_tenant_cz')
  return contract
}

export function checkStaff(
  { store, me }: Context,
  { deptId, signEmpId, maintainerId, assistEmpId }: Omit<SignInfo, 'signTime'>,
): void {
  const { tenantId } = me.enterprise
  if (!departmentsBelow(store, departmentTree(store, tenantId).id).includes(deptId)) fail('请选择所属门店!')
  const isColleague = (id: string | undefined) => colleagues(store, tenantId).some(({ empId }) => empId === id)
  if (!isColleague(signEmpId)) fail('签约人不能为空')
  if ([maintainerId, assistEmpId].some(id => id && !isColleague(id))) fail('员工不存在')
}

function checkHouses(
  store: Store,
  rooms: Room[],
  payload: ContractPayload,
  signer: Signer,
  reset: TenantContract | undefined,
  replaced: TenantContract | undefined,
): void {
  const { beginTime, endTime } = payload
  const term = { begin: timeOf(beginTime), end: timeOf(endTime) }
  for (const room of rooms) {
    checkRoomIsFree(store, room.id, term, (reset ?? replaced)?.id)
    // A term that stood before the owner's changed isn't judged anew.
    const isAsBefore = reset?.roomIds.includes(room.id) && reset.begin === term.begin && reset.end === term.end
    if (isAsBefore) continue
    const { notice } = applyOwnerLimits(payload, limitsOf(ownerTimeLimit(store, room.home.id)))
    if (notice) fail(notice)
    if (signer.customerType === CustomerType.person && room.genderRequire && room.genderRequire !== signer.gender)
      fail(room.genderRequire === GenderRequirement.men ? '该房源限男生入住' : '该房源限女生入住')
  }
}

function checkFloor(store: Store, [room, ...others]: Room[], payload: ContractPayload): void {
  if (!room || others.length) return
  const housePrice = rentSchemes(room, room.basePrice).find(
    ({ periodMonth }) => periodMonth === payload.periodMonth,
  )?.actualPrice
  const floor = floorOf(decided(store, priceFloor, payload.deptId), {
    housePrice: housePrice ?? room.price,
    basePrice: room.basePrice,
  })
  if (payload.price < leastRent(payload, floor)) fail(floorText(floor))
}

/** Rent and deposit that went back with the rooms that have left. A reset doesn't credit them a second time. */
function givenBack(store: Store, contract: TenantContract | undefined): Fen {
  const lines = contract ? roomSettlementsOf(store, contract).flatMap(bill => bill.lines) : []
  const refunds = lines.filter(({ subjectId, direction }) => direction === FeeDirection.pay && isOfTerms(subjectId))
  return sumOf(refunds, ({ money }) => money)
}

const isOfTerms = (subjectId: string) =>
  subjectId === rentSubject.id || isDeposit(feeSubjects.find(({ id }) => id === subjectId))

/** The reservation that becomes the contract. One that was cancelled may be restored with it. */
function readReservation(
  context: Context,
  payload: ContractPayload,
  reset: TenantContract | undefined,
): Reservation | undefined {
  const id = reset ? reset.reservationId : payload.bookIdList?.[0]
  if (!id) return undefined
  const reservation = ownRecord(context, context.store.reservations.get(id), '预定不存在')
  const { ended, roomId } = reservation
  const restores = ended?.how === 'cancelled' && payload.isRevertSign === 1
  if (restores) requireRestorable(context, reservation)
  const isOfOther = roomId && !payload.houseIdList.includes(roomId)
  if (!reset && ((ended && !restores) || isOfOther)) fail('预定已失效，或不是该房源的预定')
  return reservation
}

/** `replaced`: the contract that gives way to it in a move, whose rights the caller has checked. */
export function readDraft(context: Context, payload: ContractPayload, replaced?: TenantContract): Draft {
  const { store, me } = context
  const reset = payload.isReset ? contractToReset(context, payload.contractId) : undefined
  const contractPid = reset ? reset.details.contractPid : payload.contractPid
  const before =
    contractPid && payload.signType === SigningKind.renewal ? findContract(context, contractPid) : undefined
  if (before && !reset) requireRenewable(context, before, timeOf(payload.beginTime), 'mk_contract_tenant_xq')
  else if (!reset && !replaced)
    requireRight(
      context,
      payload.modelType === ContractModel.oneHouse ? 'mk_contract_tenant_tjdfyht' : 'mk_contract_tenant_moretjdfyht',
    )
  const framework = payload.frameworkId ? findContract(context, payload.frameworkId) : undefined
  if (framework && (framework.modelType !== ContractModel.framework || framework.ended)) fail('框架合同不存在或已终止')

  const rooms = [...new Set(payload.houseIdList)].map(id => findRoom(context, id))
  const reservation = readReservation(context, payload, reset)
  const signer = admitSigner(store, me.enterprise.tenantId, payload, [reset, before, replaced, reservation])
  if (!reset && !before) requireHolder(store, rooms, signer)
  checkStaff(context, payload)
  checkHouses(store, rooms, payload, signer, reset, replaced)
  if (payload.price !== reset?.price) checkFloor(store, rooms, payload)

  const booked = reservation && payload.isUseBook ? store.bills.by('source', reservation.id).map(({ id }) => id) : []
  const formerBills = (ofFramework: boolean) =>
    reset?.plannedBillIds.filter(id => isLesseesBill(store, store.bills.get(id)) === ofFramework) ?? []
  const used = earnestUsedBy(store, formerBills(false))
  const plan = planBills(payload, {
    depositHeld: before?.deposit,
    credits: [
      { name: EARNEST_CREDIT, amount: Math.max(paidOn(store, booked) - used, 0) },
      { name: RECEIVED_CREDIT, amount: paidOn(store, formerBills(false)) + used - givenBack(store, reset) },
      { name: RECEIVED_CREDIT, amount: paidOn(store, formerBills(true)), feeBearer: FeeBearer.tenant },
    ],
    frameworkShare: framework && ((line, months) => frameworkShare(framework.details, line, months)),
  })
  if (reset && paidOn(store, formerBills(true)) && framework?.id !== reset.details.frameworkId)
    fail('框架合同已为该合同付款，不可更换或取消关联')
  return { rooms, signer, reset, reservation, plan }
}
