import { searchContracts, type ContractHouseEntry } from '@/areas/houses/api/links'
import { SearchPurpose } from '@/areas/houses/codes'
import { signedNewAddCheck } from '@/areas/tenantContracts/api/contracts'
import { listHousesByIds } from '@/areas/tenantContracts/api/houses'
import { lettingRefusal } from '@/areas/tenantContracts/rules/houses'
import { isOk, type CallOptions, type Envelope } from '@/core/request'

/** Who holds a house that somebody is to move into. */
export interface Holders {
  contracts: ContractHouseEntry[]
  isKnown: boolean
  isLivedIn: boolean
  /** Why the house itself takes nobody in. */
  refusal?: string
}

export async function listContractsOfHouse(
  houseId: string,
  options?: CallOptions,
): Promise<Envelope<ContractHouseEntry[]>> {
  const { data, ...reply } = await searchContracts({ fuzzyKeyword: '', useBiz: SearchPurpose.bill, houseId }, options)
  // The search is that of bills, for which `bizId` may name something else than the contract.
  return { ...reply, data: data?.map(row => ({ ...row, bizId: row.contractId || row.bizId })) }
}

async function findHolders(houseId: string, ownId: string | undefined): Promise<Holders> {
  // A refusal is an answer, too.
  const reply = await listContractsOfHouse(houseId, { silent: true }).catch(() => undefined)
  const contracts = reply?.data ?? []
  if (!reply || contracts.length) return { contracts, isKnown: !!reply, isLivedIn: false }
  const check = await signedNewAddCheck({ houseId }, { silent: true }).catch(() => undefined)
  const held = isOk(check) ? check?.data?.houseCheckIdList : undefined
  return { contracts, isKnown: !!check, isLivedIn: !!held?.some(id => id !== ownId) }
}

async function refusalOf(houseId: string): Promise<string> {
  const query = { houseIdList: [houseId], current: 1, size: 1 }
  const reply = await listHousesByIds(query, { silent: true }).catch(() => undefined)
  const house = isOk(reply) ? reply?.data?.records[0] : undefined
  return house ? lettingRefusal(house, '入住') : ''
}

/** `ownId`: the check-in that is sent anew holds nobody up. */
export async function askHolders(houseId: string, ownId: string | undefined): Promise<Holders> {
  const [found, refusal] = await Promise.all([findHolders(houseId, ownId), refusalOf(houseId)])
  return { ...found, refusal }
}

/** Why nobody can move into the house. */
export function obstacleOf({ contracts, isLivedIn, refusal }: Holders): string {
  if (refusal) return refusal
  if (isLivedIn) return '所选房源已有入住信息，无法办理入住'
  const isOpen = !contracts.length || contracts.some(({ disabled }) => !disabled)
  return isOpen ? '' : '所选房源已有租客入住，请在其合同中添加同住人'
}
