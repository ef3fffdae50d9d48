/*
 * Turns a stored application into the row that is shown of it. `toApplication` finds the customer
 * through the contract or the stay, and lets `phoneFor` decide what the reader sees of the number.
 */
import { applyStates } from '@/areas/afterRent/codes'
import type { Context } from '../../context'
import { anyRoom, fullNameOf } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import type { Application } from './model'
import type { Store } from '../../store'

/**
 * The stay is read only when no contract is found, and one of the two is taken to exist.
 */
export const holderOf = (store: Store, { contractId, checkInId }: Application) =>
  store.tenantContracts.get(contractId) ?? store.checkIns.get(checkInId)!

/**
 * A change shows the address of the room it leads to. A room that isn't found leaves `roomName`
 * empty, and 12 months read as 1年 but 13 as 13个月.
 */
export function toApplication({ store, me }: Context, application: Application) {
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
