import { searchContracts, type ContractHouseEntry } from '@/areas/houses/api/links'
import { SearchPurpose } from '@/areas/houses/codes'
import { signedNewAddCheck } from '@/areas/tenantContracts/api/contracts'
import { listHousesByIds } from '@/areas/tenantContracts/api/houses'
import { lettingRefusal } from '@/areas/tenantContracts/rules/houses'
import type { CallOptions, Envelope } from '@/core/request'

/** Who holds a house that somebody is to move into. */
interface Holders {
  contracts: ContractHouseEntry[]
  /** Why nobody can. */
  obstacle: string
}

export async function listContractsOfHouse(
  houseId: string,
  options?: CallOptions,
): Promise<Envelope<ContractHouseEntry[]>> {
  const { data, ...reply } = await searchContracts({ fuzzyKeyword: '', useBiz: SearchPurpose.bill, houseId }, options)
  // The search is that of bills, for which `bizId` may name something else than the contract.
  return { ...reply, data: data?.map(row => ({ ...row, bizId: row.contractId || row.bizId })) }
}

/** `ownId`: the check-in that is sent anew holds nobody up. What the user may not ask about holds nobody up either. */
export async function askHolders(
  houseId: string,
  ownId: string | undefined,
  options: CallOptions,
): Promise<Envelope<Holders>> {
  const silent = { silent: true, ...options }
  const [{ data: contracts = [] }, { data: listed }] = await Promise.all([
    listContractsOfHouse(houseId, silent),
    listHousesByIds({ houseIdList: [houseId], current: 1, size: 1 }, silent),
  ])
  const [house] = listed?.records ?? []
  const { data: check } = contracts.length ? {} : await signedNewAddCheck({ houseId }, silent)
  const obstacles = [
    house && lettingRefusal(house, '入住'),
    check?.houseCheckIdList?.some(id => id !== ownId) && '所选房源已有入住信息，无法办理入住',
    contracts.length > 0 &&
      contracts.every(({ disabled }) => disabled) &&
      '所选房源已有租客入住，请在其合同中添加同住人',
  ]
  return { code: 200, data: { contracts, obstacle: obstacles.find(Boolean) || '' } }
}
