import { getTenantContractView } from '@/areas/tenantContracts/api/record'
import type { Envelope } from '@/core/request'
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
