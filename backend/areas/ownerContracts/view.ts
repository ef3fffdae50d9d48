/*
 * Turns a stored owner contract into the records that the viewing pages and approvers read. The
 * handlers find the contract, settle whether the reader takes part in its approval or needs a
 * right, and pass on how much of the owner may be shown. toOwnerView then joins the contract's
 * record, the owner and the chain of earlier contracts, using toRecord for the contract and for
 * each of its predecessors. Nothing here is written back to the contract.
 */
import {
  auditOwnerBreakView,
  listOwnerContractHouses,
  ownerContrActauditView,
  viewOwnerContract,
  viewOwnerRenewal,
  type OwnerRecord,
  type OwnerView,
} from '@/areas/ownerContracts/api/record'
import { OwnerStage, ownerStates } from '@/areas/ownerContracts/codes'
import { emptyOwner } from '@/areas/ownerContracts/rules/record'
import { parseDate } from '@/core/date'
import { holds, requireRight } from '../../checks'
import { answer, ownRecord, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag } from '../../queries'
import { nameOfDepartment } from '../accounts/departments'
import { auditOf, takesPart } from '../approvals/state'
import { agreementsOf } from '../contracts/supplements'
import { askedQuitOf } from '../endings/state'
import { anyRoom } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { phoneFor } from '../people/phones'
import { findOwnerContract, isSplitOn, ownerStatus, quitStateOf } from './state'
import type { OwnerContract } from './model'
import { ownerOf, phoneFields } from './owner'
import { addressOfOwnerContract, placesOf } from './places'
import { ownerSigning } from './signing'

export function toRecord({ store, me }: Context, contract: OwnerContract): OwnerRecord {
  const { id, tenantId, homeIds, price, deposit, depositMonth, periodMonth, signEmpId, details, ended } = contract
  // Only a contract over exactly one house has a house to point to; with several, the house fields
  // stay empty and roomQuantity tells their number.
  const home = homeIds.length === 1 ? anyRoom(store, homeIds[0])?.home : undefined
  const status = ownerStatus(store, contract)
  const signing = ownerSigning.signingOf(store, id)
  // The periods are stored as allocationDetailList but go out as allocationDetail, so they are
  // taken out here. Without a setting they are undefined, and the record then has no setting
  // either.
  const { allocationDetailList, ...split } = details.ownerContractAllocationConfig ?? {}
  // The details are spread first so that the fields below win over stored ones of the same name,
  // such as fullAddress and templateId. Further down, otherExpenses goes out empty because its
  // rows travel as otherExpenseDTOList. A contract counts as deleted when the store's get no
  // longer finds it, and a void one gets a reason instead of the quit stage.
  return {
    ...details,
    ...auditOf(store, me, id),
    ...quitStateOf(contract),
    ...{ id, tenantId, price, deposit, depositMonth, periodMonth, signEmpId, status },
    contractNo: contract.number,
    contractMode: contract.mode,
    statusName: ownerStates[status].text,
    contractStatus: ended && ended.how !== 'void' ? OwnerStage.quit : undefined,
    isDelete: flag(!store.ownerContracts.get(id)),
    houseId: home?.id ?? '',
    housePid: home?.id ?? '',
    jumpHouseId: home?.id,
    houseAlias: home?.alias,
    houseType: home?.houseType,
    fullAddress: addressOfOwnerContract(store, contract),
    // As it was sent, for which the names aren't needed.
    buildingFloorRoomList: details.buildingFloorRoomList.map(choice => ({ ...choice, address: '' })),
    roomQuantity: homeIds.length,
    beginTime: contract.begin,
    endTime: contract.end,
    signTime: parseDate(details.signTime)?.getTime() ?? contract.createTime,
    invalidReason: ended?.how === 'void' ? ended.reason : undefined,
    otherExpenseDTOList: details.otherExpenses,
    otherExpenses: [],
    deptName: nameOfDepartment(store, details.deptId),
    maintainerName: staffOf(store, details.maintainerId).name,
    signEmpName: staffOf(store, signEmpId).name,
    isSyncTenant: contract.confirmation,
    isSendEcontract: flag(signing),
    econtractId: signing?.id,
    templateId: signing?.templateId ?? details.templateId,
    isOpenAllocation: flag(isSplitOn(contract)),
    ownerContractAllocationConfig: allocationDetailList && { ...split, allocationDetail: allocationDetailList },
    contractAddAgreementList: agreementsOf(store, id),
    fileDTOList: filesByIds(store, details.fileIds),
  }
}

/** `showsPapers`: the person gets more of the owner than name and phone. */
function toOwnerView(context: Context, contract: OwnerContract, showsPapers: boolean): OwnerView {
  const { store, me } = context
  const whole = ownerOf(store, contract)
  const { customerType, name, phone, managerName, managerPhone } = whole
  // Starting from an empty owner means that a field added later stays hidden from such readers
  // until it is listed here. The files follow suit, since they are looked up by the fileIds of
  // this reduced owner.
  const owner = showsPapers ? whole : { ...emptyOwner(), customerType, name, phone, managerName, managerPhone }
  // Applies to readers of the papers too: seeing them doesn't by itself settle how a phone number
  // is shown.
  for (const field of phoneFields) if (owner[field]) owner[field] = phoneFor(me, 'owner', owner[field])
  const earlier: OwnerRecord[] = []
  const before = ({ details }: OwnerContract) => store.ownerContracts.get(details.contractPid)
  // Follows contractPid back until no contract is found. If C renewed B and B renewed A, a view of
  // C lists B and then A.
  for (let one = before(contract); one; one = before(one)) earlier.push(toRecord(context, one))
  return {
    ownerContractViewDTO: toRecord(context, contract),
    contractSigner: { ...owner, fileDTOList: filesByIds(store, owner.fileIds) },
    ownerContractViewDTOList: earlier,
  }
}

/** Whoever sees its bills may follow them to it. */
const READERS = ['mk_contract_owner', 'mk_contract_owner_ck', 'mk_fin_bill'] as const

/**
 * The auditBizId is what the reader's part in an approval is judged by; it can be the id of a quit
 * instead of the contract's. Taking part replaces the reading right and also opens the owner's
 * papers, which others see only with a right of their own.
 */
function view(context: Context, contract: OwnerContract | undefined, auditBizId: string): OwnerView {
  const found = ownRecord(context, contract, '合同不存在')
  const isInvolved = takesPart(context, auditBizId)
  if (!isInvolved) requireRight(context, READERS)
  return toOwnerView(context, found, isInvolved || holds(context, 'mk_contract_owner_ckgrxx'))
}

/**
 * The contract's id serves twice, because the approval of the contract itself goes by that same
 * id.
 */
const viewById = ({ id }: { id: string }, context: Context): OwnerView =>
  view(context, context.store.ownerContracts.known(id), id)

export const ownerViewHandlers = [
  answer(viewOwnerContract, viewById),
  answer(ownerContrActauditView, viewById),
  answer(auditOwnerBreakView, ({ id }, context) => {
    const contracts = context.store.ownerContracts
    // An approver of a quit arrives with the id of that approval, which is no contract id, so the
    // contracts are searched for the quit that carries it.
    const contract = contracts.get(id) ?? contracts.all().find(({ quit }) => quit?.auditBizId === id)
    // Comes before the quit is read: view fails when there is no contract, which is what lets the
    // next line rely on one. It gets the id as asked, so that taking part in the quit's approval
    // counts.
    const shown = view(context, contract, id)
    const quit = askedQuitOf(context.store, { id: contract!.id, kind: 'ownerContract' })
    // The quit is spread last so that what was asked for replaces the quit fields toRecord took
    // from the contract.
    return { ...shown, ownerContractViewDTO: { ...shown.ownerContractViewDTO, ...quit } }
  }),
  answer(viewOwnerRenewal, ({ id }, context) => {
    const contract = findOwnerContract(context, id)
    if (!takesPart(context, id)) requireRight(context, ['mk_contract_owner_xq', 'mk_contract_owner_cz'])
    // The owner is shown in full here, whoever has passed the check above.
    return toOwnerView(context, contract, true)
  }),
  answer(listOwnerContractHouses, ({ id }, context) => {
    const contract = findOwnerContract(context, id)
    if (!takesPart(context, id)) requireRight(context, READERS)
    return placesOf(context.store, contract)
  }),
]
