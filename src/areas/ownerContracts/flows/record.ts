import { isUnderApproval } from '@/areas/approvals/rules/audit'
import { getRoomOwnerList, type RoomOwner } from '@/areas/houses/api/records'
import { getTenantContractView } from '@/areas/tenantContracts/api/record'
import { ContractMedium } from '@/areas/tenantContracts/codes'
import { pick } from '@/core/copy'
import { okReply, type Envelope } from '@/core/request'
import { viewOwnerContract, type OwnerRecord, type OwnerView } from '../api/record'
import { ContractSide } from '../codes'

/** A contract with its owner, and the contracts that it follows. */
export interface OwnerContract extends OwnerRecord {
  owner: OwnerView['contractSigner']
  earlier: OwnerRecord[]
}

export async function loadOwnerContract(id: string, ask = viewOwnerContract): Promise<Envelope<OwnerContract>> {
  const { data, ...reply } = await ask({ id })
  return {
    ...reply,
    data: data && {
      ...data.ownerContractViewDTO,
      owner: data.contractSigner,
      earlier: data.ownerContractViewDTOList ?? [],
    },
  }
}

/** With what decides about its operations and its own view may leave out: its entry among the owners of the house tells. */
export const withEntry = (contract: OwnerContract, entry: RoomOwner | undefined): OwnerContract => ({
  ...(entry && pick(entry, ['isSyncTenant', 'auditingAllowBreak', 'signDecision'])),
  ...contract,
})

/** Whether it may be quit while its approval runs, and whether the owner has confirmed what stands on paper. */
const lacksFacts = (contract: OwnerContract) =>
  (isUnderApproval(contract) && contract.auditingAllowBreak === undefined) ||
  (contract.contractMedium === ContractMedium.paper && contract.isSyncTenant === undefined)

/** For the contract's own screen, with all that its operations go by. */
export async function loadOperableContract(id: string): Promise<Envelope<OwnerContract>> {
  const { data, ...reply } = await loadOwnerContract(id)
  if (!data?.houseId || !lacksFacts(data)) return { ...reply, data }
  const owners = (await okReply(getRoomOwnerList({ houseId: data.houseId }, { silent: true })))?.data
  const entry = owners?.find(owner => owner.id === data.id)
  return { ...reply, data: withEntry(data, entry) }
}

export const sideOf = (type: unknown): ContractSide => (Number(type) === ContractSide.tenant ? 'tenant' : 'owner')

/** For the screens that change contracts of both kinds. */
export async function loadContractOf(side: ContractSide, id: string) {
  if (side === 'owner') {
    const { data, ...reply } = await viewOwnerContract({ id })
    return { ...reply, data: data && { ...data.ownerContractViewDTO, side, partyName: data.contractSigner.name } }
  }
  const { data, ...reply } = await getTenantContractView({ id })
  return { ...reply, data: data && { ...data.renterContractViewDTO, side, partyName: data.contractSigner.name } }
}

export type ChangedContract = NonNullable<Awaited<ReturnType<typeof loadContractOf>>['data']>
