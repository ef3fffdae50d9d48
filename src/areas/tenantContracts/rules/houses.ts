import { RoomStatus } from '@/areas/houses/codes'
import type { ContractHouse } from '../api/record'
import { lockRefusal, type Claim } from './contractGuards'

const areaOf = (houses: readonly ContractHouse[]): number =>
  houses.reduce((sum, { houseArea }) => sum + Number(houseArea ?? 0), 0)

/** Why a house can't be chosen for its want of an area; empty when it can. */
export function areaRefusal(
  { houseArea }: ContractHouse,
  needs: { allocatesByArea: boolean; isOpen: boolean },
): string {
  if (houseArea) return ''
  return needs.allocatesByArea ? '当前房源面积为空，不可选中!' : needs.isOpen ? '当前房源面积为空，不可选择' : ''
}

/** By how much the houses exceed the area that an open contract allows; empty when they don't. */
export function excessText(
  houses: readonly ContractHouse[],
  { allowed, taken = 0 }: { allowed: number; taken?: number },
): string {
  const total = Number((taken + areaOf(houses)).toFixed(2))
  return total > allowed
    ? `当前已选房源建筑总面积${total.toFixed(2)}m²,超出签约面积${(total - allowed).toFixed(2)}m²，请重新选择房源。`
    : ''
}

/** Why nobody can be taken into a house, as far as its row tells; empty when they can. */
export const lettingRefusal = ({ status, lockedType = 0 }: ContractHouse, claim: Claim = '合同'): string =>
  status === RoomStatus.closed ? `房源已关闭，不可添加${claim}` : lockRefusal({ lockedType }, claim)
