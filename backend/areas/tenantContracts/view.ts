/*
 * Builds what the endpoints show of a tenant contract, to its readers and to its approvers.
 * `toView` puts together the contract's record, its signer and its houses; `viewOf` checks access
 * before that and trims the houses after it. Reading and approving share this path, while the
 * handler for a change of room only resolves the ids of the two contracts. Phone numbers and base
 * prices depend on who is asking, so the context is handed down to the parts that show them.
 */
import type { Audit } from '@/areas/approvals/api'
import { AuditScene } from '@/areas/approvals/codes'
import {
  getTenantContractView,
  type Companion,
  type ContractHouse,
  type ContractRecord,
  type ContractView,
  type FrameworkEntry,
  type SignerRecord,
} from '@/areas/tenantContracts/api/record'
import { auditBreakView, auditChangeRoomView, renterContrActauditView } from '@/areas/tenantContracts/api/audit'
import {
  Confirmation,
  ContractModel,
  FrameworkStage,
  ResidentStatus,
  TenantStatus,
} from '@/areas/tenantContracts/codes'
import { emptySigner } from '@/areas/tenantContracts/rules/record'
import { pick } from '@/core/copy'
import { formatDate, parseDate } from '@/core/date'
import { isOneOf } from '@/core/menu'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import { filesByIds } from '../../core/files'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { nameOfDepartment } from '../accounts/departments'
import { sceneOf } from '../approvals/scenes'
import { approvalOf, auditOf, findInstance, relationOf, takesPart, wasRefused } from '../approvals/state'
import { agreementsOf } from '../contracts/supplements'
import { askedQuitOf } from '../endings/state'
import { toRow } from '../houses/cells'
import type { Room } from '../houses/model'
import { anyRooms, basePriceFor, maySeeBasePrice } from '../houses/rooms'
import { lockedTypeOf } from '../houses/roomLock'
import { staffOf } from '../houses/staff'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { currentContract, tenantStatus } from './actions'
import type { TenantContract } from './model'
import { invoicingOf } from './invoices'

/**
 * Gives undefined where there is no date, which lets the sign time fall back to the time of
 * creation.
 */
const timeOf = (day: string | undefined) => parseDate(day)?.getTime()
const nameIn = (dictionary: Parameters<typeof dictionaryEntries>[0], id: string | undefined) =>
  dictionaryEntries(dictionary).find(entry => entry.id === id)?.name

export const roomsOf = (store: Store, { roomIds }: TenantContract): Room[] => anyRooms(store, roomIds)

/**
 * Without rooms, a framework contract gets a fixed label and any other the address written in its
 * details. Several rooms go by the first one's address and the count of all: three rooms end in
 * 等3套.
 */
export function addressOfContract(store: Store, { roomIds, modelType, details }: TenantContract): string {
  if (!roomIds.length) return modelType === ContractModel.framework ? '企业框架合同' : details.fullAddress
  const { fullAddress } = placeOf(store, roomIds[0])
  return roomIds.length > 1 ? `${fullAddress}等${roomIds.length}套` : fullAddress
}

/**
 * A preferential price or an area of 0 is sent as undefined, so it reads as not given.
 * `renterContractId` is the contract that is current for the room now, which need not be the one
 * being viewed.
 */
export function toContractHouse(context: Context, room: Room): ContractHouse {
  const { store } = context
  const { deptId, maintainerId, alias } = room.home
  return {
    ...placeOf(store, room.id),
    houseAlias: alias,
    deptId,
    deptName: nameOfDepartment(store, deptId),
    maintainerId,
    maintainerName: staffOf(store, maintainerId).name,
    actualPrice: room.price,
    basePrice: basePriceFor(context, room),
    preferentialPrice: room.preferentialPrice || undefined,
    houseArea: room.area || undefined,
    rentalMode: room.home.rentalMode,
    status: toRow(context, room).status,
    lockedType: lockedTypeOf(store, room),
    renterContractId: currentContract(store, room.id)?.id,
  }
}

/**
 * Knows just two stages: a contract past its end date still counts as in force until it has been
 * ended.
 */
export function toFrameworkEntry({ store, me }: Context, contract: TenantContract): FrameworkEntry {
  const { name, phone, type } = customerOf(store, contract)
  const { id, begin, end } = contract
  return {
    id,
    name,
    phone: phoneFor(me, 'tenant', phone),
    customerType: type,
    beginTime: begin,
    endTime: end,
    contractStatus: contract.ended ? FrameworkStage.ended : FrameworkStage.inForce,
  }
}

/** The meters of a contract whose term is still to begin can be opened ahead of it. */
const mayOpenDevices = (store: Store, contract: TenantContract): boolean =>
  tenantStatus(store, contract) === TenantStatus.movingIn &&
  !contract.devicesOpenedAt &&
  contract.roomIds.some(roomId => store.meters.by('room', roomId).length)

/**
 * Contracts point to their framework through `details`, and the framework keeps no list of them,
 * so all are searched. Those that have ended don't count.
 */
const contractsUnder = (store: Store, frameworkId: string): TenantContract[] =>
  store.tenantContracts.all().filter(({ details, ended }) => details.frameworkId === frameworkId && !ended)

/**
 * Flattens the contract, its details and what other records say of it into one object. Where a key
 * occurs twice the later one wins, so the order of the spreads is part of the logic.
 */
function toRecord(context: Context, contract: TenantContract): ContractRecord {
  const { store, me } = context
  const { id, tenantId, modelType, contractType, price, deposit, depositMonth, periodMonth, signEmpId, details } =
    contract
  const rooms = roomsOf(store, contract)
  const status = tenantStatus(store, contract)
  // Other kinds of document may be filed under the same id, so the kind is checked. If there is
  // one, its template takes precedence over the one in the details.
  const signing = store.signings.by('record', id).find(({ kind }) => kind === 'tenantContract')
  const framework = store.tenantContracts.get(details.frameworkId)
  // A contract without rooms passes undefined here, and the result is destructured, so `placeOf`
  // must return an object even then.
  const { houseId, housePid } = placeOf(store, contract.roomIds[0])
  // The default applies only if the quit says nothing: an ended contract then shows `notAsked`,
  // and a running one leaves the field undefined.
  const { auditBizId, isSettlement, breakIsSyncTenant = contract.ended && Confirmation.notAsked } = contract.quit ?? {}
  // Where a request to quit is on record, its comment and files are shown in preference to those
  // of the ending itself.
  const quit = store.endings.get(id)?.request
  const { confirmedAt, awaitsConfirmation, signedHouse } = contract
  // Decided by the first room alone. Without rooms it is falsy, so the base price noted at signing
  // stays hidden.
  const seesBasePrice = rooms[0] && maySeeBasePrice(context, rooms[0])
  // Two lists go out under other names than they are stored by: the old keys are sent empty, and
  // the content follows in `otherExpenseDTOList` and `stagedList`.
  const { otherExpenses: otherExpenseDTOList, customizeInfoList: stagedList, ...terms } = details
  // The stored details come first, so they can't override the id, status or dates set below. A
  // refused move comes after the contract's own audit and replaces its fields, but only while the
  // contract is running.
  return {
    ...terms,
    ...{ otherExpenses: [], otherExpenseDTOList, customizeInfoList: [], stagedList },
    ...contract.commission,
    ...auditOf(store, me, id),
    ...(!contract.ended && refusedMoveOf(context, id)),
    id,
    tenantId,
    contractNo: contract.number,
    status,
    contractStatus: status,
    modelType,
    contractType,
    houseId,
    housePid,
    houseIdList: contract.roomIds,
    fullAddress: addressOfContract(store, contract),
    houseAlias: rooms[0]?.home.alias,
    houseType: rooms[0]?.home.houseType,
    jumpHouseId: houseId,
    roomQuantity: modelType === ContractModel.framework ? contractsUnder(store, id).length : rooms.length,
    beginTime: contract.begin,
    endTime: contract.end,
    signTime: timeOf(details.signTime) ?? contract.createTime,
    predictBeginTime: timeOf(details.predictBeginTime),
    predictEndTime: timeOf(details.predictEndTime),
    createTime: contract.createTime,
    quiteDate: contract.ended?.time,
    quiteReason: contract.ended?.reason,
    quiteComment: (quit ?? contract.ended)?.quiteComment,
    ...{ handleMethodFlag: quit?.handleMethodFlag, depositReceiptFlag: quit?.depositReceiptFlag },
    ...{ entrustUserName: quit?.entrustUserName, entrustPhone: quit?.entrustPhone },
    breakFileDTOList: filesByIds(store, (quit ?? contract.ended)?.fileIds ?? []),
    isSettlement,
    breakIsSyncTenant,
    auditBreakInstanceId: auditBizId && approvalOf(store, auditBizId)?.id,
    ...(signedHouse && {
      ...signedHouse,
      primevalBasePrice: seesBasePrice ? signedHouse.primevalBasePrice : undefined,
      roomTypeName: store.houses.roomTypes.get(rooms[0]?.roomTypeId)?.name,
    }),
    isSyncTenant: confirmedAt ? Confirmation.given : awaitsConfirmation ? Confirmation.awaited : Confirmation.notAsked,
    authFlag: 1,
    smartDeviceOpenButtonShow: flag(mayOpenDevices(store, contract)),
    isDelete: flag(!store.tenantContracts.get(id)),
    contractAddAgreementList: agreementsOf(store, id),
    invoicingList: invoicingOf(store, id),
    price,
    deposit,
    depositMonth,
    periodMonth,
    signEmpId,
    signEmpName: staffOf(store, signEmpId).name,
    deptName: nameOfDepartment(store, details.deptId),
    maintainerName: staffOf(store, details.maintainerId).name,
    assistEmpName: details.assistEmpId && staffOf(store, details.assistEmpId).name,
    isSendEcontract: flag(signing),
    templateId: signing?.templateId ?? details.templateId,
    frameworkContract: framework && toFrameworkEntry(context, framework),
    fileDTOList: filesByIds(store, details.fileIds),
  }
}

/** A signer is known by an id of their own, which is no customer's. */
export const signerIdOf = ({ id }: TenantContract) => `signer~${id}`

/**
 * Name, phone and certificate are read from the customer as they are now and laid over what the
 * contract keeps. A later change to the customer therefore shows in older contracts too.
 */
function toSigner({ store, me }: Context, contract: TenantContract): SignerRecord {
  const { type, name, phone, gender, certificateType, certificateNo, managerName, managerPhone } = customerOf(
    store,
    contract,
  )
  // The empty signer fills in for contracts that have none stored, so the lists mapped below
  // exist.
  const { interest: interestIdList, ...signer } = { ...emptySigner(), ...contract.signer }
  const today = formatDate(store.now())
  // A status on record wins. Otherwise the person's begin date, or the contract's if they have
  // none, is compared with today: someone who starts tomorrow is awaited, someone who starts today
  // is living there. The dates are compared as text, which relies on `formatDate` writing them in
  // an order that sorts.
  const withFiles = ({ interest, ...person }: Companion): Companion => ({
    ...person,
    interestIdList: interest,
    checkInStatus:
      person.checkInStatus ??
      ((person.beginTime || formatDate(contract.begin)) > today ? ResidentStatus.awaited : ResidentStatus.living),
    phone: phoneFor(me, 'tenant', person.phone),
    fileDTOList: filesByIds(store, person.fileIds),
  })
  return {
    ...signer,
    id: signerIdOf(contract),
    contractId: contract.id,
    customerType: type,
    name,
    phone: phoneFor(me, 'tenant', phone),
    gender,
    certificateType,
    certificateNo,
    managerName,
    managerPhone: phoneFor(me, 'tenant', managerPhone),
    customerResourceName: nameIn('customerSource', signer.customerResource),
    interestIdList,
    togetherList: signer.togetherList.map(withFiles),
    managerList: signer.managerList.map(withFiles),
    fileDTOList: filesByIds(store, signer.fileIds),
  }
}

/**
 * Checks no rights, so callers have to do that first, as `viewOf` does. A room without a price
 * adds 0: one at 300_000 and one unpriced make 300_000.
 */
export function toView(context: Context, contract: TenantContract): ContractView {
  const houses = roomsOf(context.store, contract).map(room => toContractHouse(context, room))
  return {
    renterContractViewDTO: toRecord(context, contract),
    contractSigner: toSigner(context, contract),
    renterContractViewDTOList: houses,
    totalActualPrice: houses.reduce((sum, house) => sum + (house.actualPrice ?? 0), 0),
    auditingAllowModify: 0,
  }
}

/** The contract that was to give way tells of the refusal too. */
function refusedMoveOf({ store, me }: Context, id: string): Partial<Audit> | undefined {
  // Only the last approval on record counts, so a refusal is no longer told once another approval
  // follows it. A `bizId` other than this id means that the approval was about a different
  // contract, the one meant to replace this.
  const last = store.approvals.by('record', id).at(-1)
  const isMove = last && last.bizId !== id && isOneOf<number>(last.scene, AuditScene.roomChange, AuditScene.sublet)
  return isMove && wasRefused(last)
    ? {
        auditStatus: last.status,
        auditInstanceId: last.id,
        auditBizScene: last.scene,
        auditRelationType: relationOf(last, me.employee.empId),
      }
    : undefined
}

function viewOf(context: Context, found: TenantContract | undefined): ContractView {
  // Ownership is settled before the rights, and a contract that wasn't found is refused at this
  // point.
  const contract = ownRecord(context, found, '合同不存在')
  // Taking part in the approval is enough to read the contract, even without the usual marks.
  if (!takesPart(context, contract.id)) requireRight(context, ['mk_contract_renter', 'mk_contract_tenant_ck'])
  const view = toView(context, contract)
  // Of one house the contract itself tells; of several, the view says which they are.
  const houses = contract.modelType === ContractModel.severalHouses ? view.renterContractViewDTOList : []
  // The houses are cut down only now, after `toView` has summed them, so `totalActualPrice` still
  // covers all rooms even when the list is left empty.
  return {
    ...view,
    renterContractViewDTOList: houses.map(house =>
      pick(house, ['houseId', 'housePid', 'fullAddress', 'houseAlias', 'rentalMode']),
    ),
  }
}

/**
 * Looks the contract up with `known`, where plain reading uses `get`. `toRecord` sets `isDelete`
 * for a contract that `get` doesn't find, which matters for those that come this way.
 */
const viewForApproval = ({ id }: { id: string }, context: Context): ContractView =>
  viewOf(context, context.store.tenantContracts.known(id))

export const viewHandlers = [
  answer(getTenantContractView, ({ id }, context) => viewOf(context, context.store.tenantContracts.get(id))),
  answer(renterContrActauditView, viewForApproval),
  answer(auditBreakView, ({ id }, context) => {
    // The access checks run inside this call, so the request to quit is looked up only for those
    // who may see the contract.
    const view = viewForApproval({ id }, context)
    const quit = askedQuitOf(context.store, { id, kind: 'tenantContract' })
    // What was asked for in the quit is spread last and so wins over the same fields of the
    // record; if nothing was asked, the record stays as it is.
    return { ...view, renterContractViewDTO: { ...view.renterContractViewDTO, ...quit } }
  }),
  answer(auditChangeRoomView, ({ instanceId }, context) => {
    const instance = findInstance(context, instanceId)
    // Not every scene has a `contracts` function, and one that has it may still return nothing.
    // Both cases fail here instead of answering without ids.
    const { originalBizId, newBizId } = sceneOf(instance).contracts?.(instance) ?? fail('该审批不涉及换房或转租')
    return { newContractId: newBizId, originalContractId: originalBizId }
  }),
]
