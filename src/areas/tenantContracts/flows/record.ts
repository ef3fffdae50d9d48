import { okReply, type Envelope } from '@/core/request'
import { pageRenterContract } from '../api/list'
import { getTenantContractView, type ContractView } from '../api/record'
import { isQuit } from '../rules/menu'

/** With how its tenant's confirmation of the quit stands: where the view leaves that out, its row in the list tells. */
export async function loadOperableView(id: string): Promise<Envelope<ContractView>> {
  const { data, ...reply } = await getTenantContractView({ id })
  const contract = data?.renterContractViewDTO
  if (!contract || !isQuit(contract) || contract.breakIsSyncTenant !== undefined) return { ...reply, data }
  const rows = (await okReply(pageRenterContract({ id, current: 1, size: 10 }, { silent: true })))?.data?.records
  const breakIsSyncTenant = rows?.find(row => row.id === id)?.breakIsSyncTenant
  return { ...reply, data: { ...data, renterContractViewDTO: { ...contract, breakIsSyncTenant } } }
}
