import { OwnerStatus, ownerStates } from '@/areas/ownerContracts/codes'
import { RoomStatus } from '@/areas/houses/codes'
import { fail } from '../../context'
import type { Store } from '../../store'
import type { Room } from './model'
import { isLettable } from './rooms'
import { isLockedDuring } from './roomLock'
import { isRunning, latestOwnerContract, ownerStatus } from '../ownerContracts/state'

/** The business that wants the house, as a refusal names it. */
export type Claim = '合同' | '预定' | '入住'

/** The room, unless its own state forbids what it is wanted for, in the days for which it is wanted. */
export function claimRoom(store: Store, roomId: string, claim: Claim, days: { begin: number; end?: number }): Room {
  const room = store.houses.rooms.get(roomId) ?? fail('房源不存在或已删除', 404)
  if (!isLettable(room)) fail('请选择具体的房间')
  if (isLockedDuring(room, days)) fail(`房源处于锁房状态，不可添加${claim}`)
  if (room.setStatus === RoomStatus.closed) fail(`房源已关闭，不可添加${claim}`)
  return room
}

const IN_FORCE: number[] = [OwnerStatus.inForce, OwnerStatus.endsSoon]

/** The states of the owners' contracts that keep tenants out; none when there is one in force, or none at all. */
export function ownerObstacles(store: Store, homeIds: string[]): string[] {
  const statuses = homeIds.flatMap(homeId => {
    const contract = latestOwnerContract(store, homeId)
    // A renewal that still waits for its signature keeps nobody out while the contract before it runs.
    const before = store.ownerContracts.get(contract?.details.contractPid)
    if (before && contract && !contract.ended && isRunning(store, before)) return []
    return contract ? ownerStatus(store, contract) : []
  })
  return [...new Set(statuses.filter(status => !IN_FORCE.includes(status)).map(status => ownerStates[status].text))]
}
