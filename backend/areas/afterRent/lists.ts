/*
 * Lists the changes, quits and extensions asked for in the houses within a query's scope.
 * `listApplications` makes one handler per kind: it takes the room ids from `scopeOf`, gathers
 * their applications through the table's room index, and pages them newest first. `toApplication`
 * turns each into a row, with the customer found through `holderOf`.
 */
import {
  roomChangeApplyList,
  roomExtendApplyList,
  roomQuitApplyList,
  type ApplyQuery,
  type RoomApply,
} from '@/areas/afterRent/api/ofHouse'
import { applyStates } from '@/areas/afterRent/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { newestFirst, page } from '../../queries'
import { anyRoom, fullNameOf, scopeOf } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import type { Application, ApplicationKind } from './model'
import type { Store } from '../../store'

/**
 * The contract comes first, and the stay is tried only when there is none. An application has to
 * have one of the two, since callers use the result without a check.
 */
export const holderOf = (store: Store, { contractId, checkInId }: Application) =>
  store.tenantContracts.get(contractId) ?? store.checkIns.get(checkInId)!

/**
 * The address of a change is that of the target room, while `roomName` stays that of the present
 * one. Whole years are told in years: 24 months give 2年, 18 give 18个月.
 */
export function toApplication({ store, me }: Context, application: Application): RoomApply {
  const { id, kind, status, createTime, contractId, roomId, targetRoomId, time, months = 0 } = application
  const customer = customerOf(store, holderOf(store, application))
  const room = anyRoom(store, roomId)
  return {
    id,
    name: customer.name,
    phone: phoneFor(me, kind === 'checkIn' ? 'appointment' : 'tenant', contactOf(customer).phone),
    roomName: room ? fullNameOf(room) : '',
    status,
    statusName: applyStates[status].text,
    createTime,
    contractId,
    fullAddress: placeOf(store, kind === 'change' ? targetRoomId : roomId).fullAddress,
    ...(kind === 'quit' && { quitTime: time }),
    ...(kind === 'sublet' && { subletTime: time }),
    ...(kind === 'extend' && { renewalPeriod: months % 12 ? `${months}个月` : `${months / 12}年` }),
  }
}

const listApplications = (kind: ApplicationKind) => (query: ApplyQuery, context: Context) => {
  // Rooms outside the scope are never looked up, so the scope alone settles whose applications are
  // seen.
  const found = scopeOf(context, query)
    .flatMap(id => context.store.applications.by('room', id))
    .filter(application => application.kind === kind)
  // Sorting has to come before paging, or each page would be in order only within itself.
  return page(
    newestFirst(found).map(application => toApplication(context, application)),
    query,
  )
}

export const applicationListHandlers = [
  ...withRight('mk_room_change_apply', [answer(roomChangeApplyList, listApplications('change'))]),
  ...withRight('mk_room_quit_apply', [answer(roomQuitApplyList, listApplications('quit'))]),
  ...withRight('mk_room_extend_apply_ck', [answer(roomExtendApplyList, listApplications('extend'))]),
]
