import type { Store } from '../../store'
import { roles } from '../accounts/roles'
import { addressOf } from '../houses/rooms'
import { notify } from '../messages/messages'

const kinds = {
  lock: { subType: 81, title: '门锁告警', mark: 'mk_smartDevices_doorLoc_ck' },
  electric: { subType: 83, title: '电表告警', mark: 'mk_smartDevices_electric_ck' },
  water: { subType: 87, title: '水表告警', mark: 'mk_smartDevices_water_ck' },
} as const

/** Tells the administrator and the room's steward what a device reports, if they may look at it. */
export function tellOfDevice(
  store: Store,
  kind: keyof typeof kinds,
  { id, roomId }: { id: string; roomId: string },
  report: string,
): void {
  const room = store.houses.rooms.get(roomId)
  if (!room) return
  const content = `${addressOf(store, room)}：${report}`
  const { mark, ...heading } = kinds[kind]
  const readers = store.accounts.employees
    .filter(
      ({ tenantId, empId, isAdmin }) =>
        tenantId === room.home.tenantId && (isAdmin || empId === room.home.maintainerId),
    )
    .flatMap(({ empId, roleId }) => (roles[roleId].marks.has(mark) ? empId : []))
  notify(store, readers, { type: 'smartDevice', ...heading, content, about: { id } })
}
