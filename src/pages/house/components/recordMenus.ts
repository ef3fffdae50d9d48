import { viewCheckIn, type CheckInEntry } from '@/areas/checkIns/api'
import { operateCheckIn } from '@/areas/checkIns/flows/operations'
import { getCheckInPermissions, type CheckInOperation } from '@/areas/checkIns/rules/menu'
import type { RoomOwner } from '@/areas/houses/api/records'
import { operateOnOwnerContract, ownerOperations } from '@/areas/ownerContracts/flows/operations'
import { loadOwnerContract, withEntry } from '@/areas/ownerContracts/flows/record'
import { viewReservation } from '@/areas/reservations/api'
import { operateReservation } from '@/areas/reservations/flows/operations'
import { getBookingPermissions } from '@/areas/reservations/rules/menu'
import { operate } from '@/areas/tenantContracts/flows/operations'
import { loadOperableView } from '@/areas/tenantContracts/flows/record'
import { getTenantContractPermissions } from '@/areas/tenantContracts/rules/menu'
import { filledOf } from '@/core/copy'
import type { OperationItem } from '@/core/menu'
import { okReply } from '@/core/request'
import { session } from '@/core/session'

// The menus of the four kinds of record that hold a room. Each answers undefined when its record couldn't be had.

export type RecordAction = OperationItem & { run: () => Promise<unknown> }
export type MenuLoader = () => Promise<RecordAction[] | undefined>

const actionsOf = <Type extends string>(
  operations: OperationItem<Type>[],
  run: (type: Type) => Promise<unknown>,
): RecordAction[] => operations.map(operation => ({ ...operation, run: () => run(operation.type) }))

/** What no contract offers: whether its tenant's stay is charged, and what they think of it. */
const ofStayAlone: readonly string[] = ['marker', 'evaluation'] satisfies CheckInOperation[]

/** `stay`: the tenant's own, which has no row and no menu beside their contract. */
export async function contractMenu(id: string, stay?: CheckInEntry) {
  const [reply, ofStay] = await Promise.all([okReply(loadOperableView(id)), stay ? stayMenu(stay) : []])
  const view = reply?.data
  return (
    view &&
    [
      ...actionsOf(getTenantContractPermissions(view.renterContractViewDTO, session.marks.value), type =>
        operate(type, view, {}, true),
      ),
      ...ofStay.filter(({ type }) => ofStayAlone.includes(type)),
    ].sort((one, other) => one.sort - other.sort)
  )
}

export async function stayMenu(entry: CheckInEntry) {
  // Whoever may not read the check-in itself has the menu that the list tells.
  const record = (await okReply(viewCheckIn({ id: entry.id }, { silent: true })))?.data
  const stay = {
    ...entry,
    // Whether its occupant has given an opinion, only the list may tell.
    ...(record && { ...filledOf(record), isEvaluated: entry.isEvaluated || record.isEvaluated }),
  }
  return actionsOf(getCheckInPermissions(stay, session.marks.value), type => operateCheckIn(type, stay, 'houseFul'))
}

export async function reservationMenu(id: string) {
  const record = (await okReply(viewReservation({ id })))?.data
  return (
    record && actionsOf(getBookingPermissions(record, session.marks.value), type => operateReservation(type, record))
  )
}

export async function ownerMenu(id: string, entry: RoomOwner) {
  const view = (await okReply(loadOwnerContract(id)))?.data
  const contract = view && withEntry(view, entry)
  return (
    contract &&
    actionsOf<Parameters<typeof operateOnOwnerContract>[0]>(ownerOperations(contract, 'menu'), type =>
      operateOnOwnerContract(type, contract),
    )
  )
}
