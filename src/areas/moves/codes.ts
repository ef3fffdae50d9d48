import { SigningKind } from '@/areas/tenantContracts/codes'

/**
 * What tells the moves of a contract apart. `terminateBizType` marks the quit as a part of the move,
 * and `tickingType` is its number among the businesses whose bills may be settled on the spot.
 */
export const moveKinds = {
  change: {
    word: '换房',
    done: '换房成功!',
    mark: 'mk_contract_tenant_hf',
    signType: SigningKind.change,
    terminateBizType: 1,
    tickingType: 5,
  },
  sublet: {
    word: '转租',
    done: '转租成功',
    mark: 'mk_contract_tenant_zkzz',
    signType: SigningKind.sublet,
    terminateBizType: 3,
    tickingType: 6,
  },
} as const

export type MoveKind = keyof typeof moveKinds
