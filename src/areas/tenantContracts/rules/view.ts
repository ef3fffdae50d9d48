import { AuditRelation, AuditScene, AuditStatus } from '@/areas/approvals/codes'
import { isRefused, isSubmitter } from '@/areas/approvals/rules/audit'
import type { Sent } from '@/core/endpoint'
import type { Companion, ContractRecord, ContractView } from '../api/record'
import { TenantStatus } from '../codes'

// A contract's view as the gateway sends it.

const moves: unknown[] = [AuditScene.roomChange, AuditScene.sublet]

/** A refused room change or sublet has left the contract as it was. Whoever asked to change the room may do so again. */
export function withoutRefusedMove(contract: ContractRecord): ContractRecord {
  const { status, auditBizScene, auditInstanceId } = contract
  if (!isRefused(contract) || !moves.includes(auditBizScene) || status === TenantStatus.void) return contract
  const mayRepeat = auditBizScene === AuditScene.roomChange && isSubmitter(contract)
  return {
    ...contract,
    auditStatus: AuditStatus.none,
    auditRelationType: AuditRelation.none,
    refusedChangeId: mayRepeat ? auditInstanceId : undefined,
  }
}

// Replies name fees, rent periods and hobbies otherwise than requests.

const withTerms = (contract: ContractRecord): ContractRecord => ({
  ...contract,
  otherExpenses: contract.otherExpenseDTOList ?? contract.otherExpenses,
  customizeInfoList: contract.stagedList ?? contract.customizeInfoList,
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

/** For approvals, which look at a refused move itself. */
export const readForApproval = (sent: Sent<ContractView>): Sent<ContractView> => ({
  ...readPeople(sent),
  totalActualPrice: sent.totalActualPrice ?? sent.renterContractViewDTO?.totalActualPrice,
  renterContractViewDTO: sent.renterContractViewDTO && withTerms(sent.renterContractViewDTO),
})

export function readView(sent: Sent<ContractView>): Sent<ContractView> {
  const read = readForApproval(sent)
  return {
    ...read,
    renterContractViewDTO: read.renterContractViewDTO && withoutRefusedMove(read.renterContractViewDTO),
  }
}
