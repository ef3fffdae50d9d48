import type { Scope } from '@/areas/analysis/api/scope'
import type { Context } from '../../context'
import { is, isAmong } from '../../queries'
import type { Store } from '../../store'
import { departmentsBelow } from '../accounts/departments'
import type { Room } from '../houses/model'
import { anyRooms, lettableRooms, seesAllHouses, visibleTo } from '../houses/rooms'
import type { TenantContract } from '../tenantContracts/model'

/** Whether a department and an employee, who keep a record or have signed it, are among those asked for. */
export function within(store: Store, scope: Scope): (deptId: string, empId: string) => boolean {
  const departments = departmentsBelow(store, scope.deptId)
  return (deptId, empId) => isAmong(departments, deptId) && is(scope.empId, empId)
}

export const isOfType = ({ houseType }: Scope, { home }: Room): boolean =>
  !Number(houseType) || home.houseType === Number(houseType)

export function roomsIn(context: Context, scope: Scope): Room[] {
  const isWithin = within(context.store, scope)
  return lettableRooms(context).filter(
    room => isWithin(room.home.deptId, room.home.maintainerId) && isOfType(scope, room),
  )
}

/** As in the lists of contracts: one without a house is there for everybody. */
export function seesContract({ store, me }: Context): (roomIds: readonly string[]) => boolean {
  if (seesAllHouses(me)) return () => true
  const isVisible = visibleTo(store, me)
  return roomIds => {
    const rooms = anyRooms(store, roomIds)
    return !rooms.length || rooms.some(isVisible)
  }
}

/** It was signed, and not voided. */
export const isValid = ({ isSigned, ended }: { isSigned: boolean; ended?: { how: string } }): boolean =>
  isSigned && ended?.how !== 'void'

/** The valid contracts with tenants, by who keeps them. */
export function leasesIn(context: Context, scope: Scope): TenantContract[] {
  const { store, me } = context
  const [isWithin, sees] = [within(store, scope), seesContract(context)]
  return store.tenantContracts
    .all()
    .filter(contract => contract.tenantId === me.enterprise.tenantId && isValid(contract))
    .filter(({ details, roomIds }) => isWithin(details.deptId, details.maintainerId) && sees(roomIds))
}
