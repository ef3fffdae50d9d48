/** What a house is wanted for. */
export type HouseClaim = 'reserveAdd' | 'contractAdd' | 'changeRoom'

/** Who holds the wanted houses already. */
export interface HeldHouses {
  renterContractIdList?: string[]
  houseCheckIdList?: string[]
  houseIdList?: string[]
  /** 1: the houses may be reserved all the same. */
  isAllowReserve?: number
}

const claims: Record<HouseClaim, string> = { reserveAdd: '添加预定', contractAdd: '添加租客合同', changeRoom: '换房' }

/** Why the houses can't be had; empty when they can. */
export function refusalOf(claim: HouseClaim, held: HeldHouses): string {
  if (claim === 'reserveAdd' && held.isAllowReserve === 1) return ''
  const hasContract = !!held.renterContractIdList?.length
  if (!hasContract && held.houseCheckIdList?.length) return `所选房源已有入住信息，无法${claims[claim]}`
  return hasContract || held.houseIdList?.length ? `所选房源已有租客合同，无法${claims[claim]}` : ''
}
