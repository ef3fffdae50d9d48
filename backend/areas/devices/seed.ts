import { GuardPlace } from '@/areas/devices/codes'
import type { Store } from '../../store'
import { inRoom } from '../houses/seed/stage'

/** Gates on the way in: of the community, of a building and of one of its units. */
export function seedEntranceGuards(store: Store): void {
  const { tenantId, communityId, buildingNo, unit } = inRoom(store, 'h2').room.home
  const places = [
    [GuardPlace.community, '', ''],
    [GuardPlace.building, buildingNo, ''],
    [GuardPlace.unit, buildingNo, unit],
  ] as const
  for (const [locationType, building, door] of places) {
    const id = store.newId()
    store.entranceGuards.add({
      id,
      tenantId,
      locationType,
      communityId,
      buildingNo: building,
      unit: door,
      brand: 1,
      brandName: '大华',
      sn: `MJ${id.slice(1)}`,
      uuid: `GUARD-${id}`,
    })
  }
}
