import { isFree, type Audited } from '@/areas/approvals/rules/audit'
import { HouseType, RentalMode } from '@/areas/houses/codes'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { UseScope, type Party } from '../codes'
import { parties } from './parties'

export interface AgreementHolder extends Audited {
  status: number
  modelType?: number
  /** Of a framework contract: the rooms that are let under it. */
  roomQuantity?: number
}

/** Why no agreement can be added; empty when one can. */
export function agreementRefusal(party: Party, contract: AgreementHolder): string {
  if (!isFree(contract) || !parties[party].inForce.includes(contract.status)) return '仅支持对生效中的合同添加补充协议'
  const isEmptyFramework =
    party === 'tenant' && contract.modelType === ContractModel.framework && !contract.roomQuantity
  return isEmptyFramework ? '框架合同暂未关联入住,不支持此操作' : ''
}

export interface ScopedHouse {
  houseType?: number
  /** 1: it is let as a whole. */
  rentalMode?: number
}

function scopeOf({ houseType, rentalMode }: ScopedHouse): UseScope {
  if (houseType === HouseType.whole) return UseScope.wholeHouse
  if (houseType === HouseType.shared) return UseScope.sharedRoom
  return rentalMode === RentalMode.whole ? UseScope.centralizedWhole : UseScope.centralizedShared
}

export const scopesOf = (houses: readonly ScopedHouse[]): UseScope[] => [...new Set(houses.map(scopeOf))]
