import { isUnderApproval } from '@/areas/approvals/rules/audit'
import { bookingRule, reservesLetRooms } from '@/areas/reservations/rules/decisions'
import type { ContractPayload } from '@/areas/tenantContracts/api/drafting'
import { refusalOf } from '@/areas/tenantContracts/rules/newContract'
import { contactPhone } from '@/areas/tenantContracts/rules/record'
import type { Mark } from '@/core/marks'
import { requireRight } from '../../checks'
import { fail, ownRecord, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import { colleagues, mayManage } from '../accounts/departments'
import { auditStatusOf } from '../approvals/state'
import type { Room } from '../houses/model'
import { anyRoom, findRoom, visibleTo } from '../houses/rooms'
import { holdersOf } from '../tenantContracts/holders'
import { customerOf } from '../people/customers'
import { checkRestorable, openReservations } from './actions'
import type { Reservation } from './model'
import { depositFlows } from './state'

export const GONE = '预定不存在'

export function visibleIn({ store, me }: Context): (reservation: Reservation) => boolean {
  const seesRoom = visibleTo(store, me)
  return ({ tenantId, roomId, signEmpId, maintainerId }) => {
    if (tenantId !== me.enterprise.tenantId) return false
    const room = anyRoom(store, roomId)
    return (
      [signEmpId, maintainerId].includes(me.employee.empId) ||
      (room ? seesRoom(room) : mayManage(me, 'mk_house_book', signEmpId))
    )
  }
}

export function findReservation(context: Context, id: string | undefined, marks: Mark | Mark[]): Reservation {
  requireRight(context, marks)
  return ownRecord(context, context.store.reservations.get(id), GONE)
}

export const isDepositUnderApproval = (store: Store, reservation: Reservation): boolean =>
  depositFlows(store, reservation).some(({ id }) => isUnderApproval({ auditStatus: auditStatusOf(store, id) }))

export const requireColleague = ({ store, me }: Context, empId: string, message: string): string =>
  colleagues(store, me.enterprise.tenantId).some(employee => employee.empId === empId) ? empId : fail(message)

/** The room, unless it is let and its department takes no reservations for those. */
export function roomToReserve(context: Context, houseId: string): Room {
  const room = findRoom(context, houseId)
  const refusal = refusalOf('reserveAdd', holdersOf(context.store, [room.id]))
  return refusal && !decided(context.store, reservesLetRooms, room.home.deptId) ? fail(refusal) : room
}

export function requireRestorable(context: Context, reservation: Reservation): void {
  requireRight(context, 'mk_contract_reserve_hydj')
  checkRestorable(context.store, reservation)
}

/** Where the company has decided so, a reserved room is let only to whoever reserved it, under the same certificate. */
export function requireHolder(store: Store, rooms: Room[], signer: ContractPayload['contractSignerForm']): void {
  function isSigner(reservation: Reservation) {
    const { phone, certificateNo, type } = customerOf(store, reservation)
    const isOtherPerson = type === signer.customerType && certificateNo && certificateNo !== signer.certificateNo
    return phone === contactPhone(signer) && !isOtherPerson
  }
  for (const { id, home } of rooms) {
    const held = openReservations(store, id)
    if (held.length && !held.some(isSigner) && decided(store, bookingRule, home.deptId).isHolderOnly)
      fail('该房源已被预定，仅允许预定人签约（手机号、证件号须与预定一致）')
  }
}
