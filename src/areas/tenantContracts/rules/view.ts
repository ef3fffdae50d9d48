import { AuditRelation, AuditScene, AuditStatus } from '@/areas/approvals/codes'
import { isRefused, isSubmitter } from '@/areas/approvals/rules/audit'
import { onlySet } from '@/areas/billPlan/rules/scattered'
import { stagesAt } from '@/areas/billPlan/rules/stages'
import { pick } from '@/core/copy'
import type { Sent } from '@/core/endpoint'
import type { Companion, ContractRecord, ContractView } from '../api/record'
import { ContractModel, ContractType, TenantStatus } from '../codes'

// A contract's view as the gateway sends it.

const moves: unknown[] = [AuditScene.roomChange, AuditScene.sublet]

/** Like a refused voiding, a refused move has left the contract as it was. Whoever asked for the move may do so again. */
function withoutRefusedChange(contract: ContractRecord): ContractRecord {
  const { status, auditBizScene, auditInstanceId } = contract
  const isMove = moves.includes(auditBizScene)
  if (!isRefused(contract) || !(isMove || auditBizScene === AuditScene.tenantVoid) || status === TenantStatus.void)
    return contract
  return {
    ...contract,
    auditStatus: AuditStatus.none,
    auditRelationType: AuditRelation.none,
    refusedMoveId: isMove && isSubmitter(contract) ? auditInstanceId : undefined,
  }
}

/** A quit has an approval apart from that of the signing. */
const withPresentApproval = (contract: ContractRecord): ContractRecord =>
  contract.auditBizScene === AuditScene.tenantQuit && contract.auditBreakInstanceId
    ? { ...contract, auditInstanceId: contract.auditBreakInstanceId }
    : contract

// Replies name fees, rent periods and hobbies otherwise than requests. A contract that names no kind is about one house,
// and only one about several houses need say whether these are fixed.

const withTerms = (contract: ContractRecord): ContractRecord => ({
  ...contract,
  modelType: contract.modelType ?? ContractModel.oneHouse,
  contractType: contract.contractType || ContractType.closed,
  scatteredInfoBefore: onlySet(contract.scatteredInfoBefore),
  scatteredInfoAfter: onlySet(contract.scatteredInfoAfter),
  otherExpenses: contract.otherExpenseDTOList ?? contract.otherExpenses,
  customizeInfoList: stagesAt(
    contract.price,
    contract.stagedList?.length ? contract.stagedList : contract.customizeInfoList,
  ),
})

const withHobbies = <Person extends Companion>(person: Person): Person => ({
  ...person,
  interest: person.interestIdList ?? person.interest,
})

const readPeople = (sent: Sent<ContractView>): Sent<ContractView> => {
  const { contractSigner: signer } = sent
  return {
    ...sent,
    contractSigner: signer && {
      ...withHobbies(signer),
      togetherList: signer.togetherList?.map(withHobbies),
      managerList: signer.managerList?.map(withHobbies),
    },
  }
}

const placeFields = [
  ...(['houseId', 'housePid', 'fullAddress', 'houseAlias'] as const),
  ...(['deptId', 'deptName', 'maintainerId', 'maintainerName'] as const),
]

/** Only a contract about several houses brings a list of them. Of its one house any other tells itself. */
function housesIn(sent: Sent<ContractView>): Sent<ContractView>['renterContractViewDTOList'] {
  const { renterContractViewDTO: contract, renterContractViewDTOList: houses, houseData } = sent
  if (houses?.length || !contract?.houseId || contract.modelType !== ContractModel.oneHouse) return houses
  return [{ actualPrice: sent.totalActualPrice || undefined, ...pick(contract, placeFields), ...houseData }]
}

/** For approvals, which look at a refused move itself. */
export function readForApproval(sent: Sent<ContractView>): Sent<ContractView> {
  const totalActualPrice = sent.totalActualPrice ?? sent.renterContractViewDTO?.totalActualPrice
  const renterContractViewDTO = sent.renterContractViewDTO && withTerms(sent.renterContractViewDTO)
  return {
    ...readPeople(sent),
    totalActualPrice,
    renterContractViewDTO,
    renterContractViewDTOList: housesIn({ ...sent, renterContractViewDTO, totalActualPrice }),
  }
}

/** What is to be approved is the quit, also where the contract doesn't say so. */
export function readQuitForApproval(sent: Sent<ContractView>): Sent<ContractView> {
  const { renterContractViewDTO: contract, ...read } = readForApproval(sent)
  const auditBizScene = contract?.auditBizScene || AuditScene.tenantQuit
  return { ...read, renterContractViewDTO: contract && { ...contract, auditBizScene } }
}

export function readView(sent: Sent<ContractView>): Sent<ContractView> {
  const read = readForApproval(sent)
  return {
    ...read,
    renterContractViewDTO:
      read.renterContractViewDTO && withoutRefusedChange(withPresentApproval(read.renterContractViewDTO)),
  }
}

const isDay = (name: string) => /(Date|Time)$/.test(name)
const inSeconds = (value: unknown) => /^-?\d{10}$/.test(String(value))

/** The days in a snapshot of bills may come in seconds. */
export function withMilliseconds<Value>(sent: Value): Value {
  if (Array.isArray(sent)) return sent.map(withMilliseconds) as Value
  if (typeof sent !== 'object' || sent === null) return sent
  const read = ([name, value]: [string, unknown]) =>
    [name, isDay(name) && inSeconds(value) ? Number(value) * 1000 : withMilliseconds(value)] as const
  return Object.fromEntries(Object.entries(sent).map(read)) as Value
}
