import { listEntranceGuardsOfHouse } from '@/areas/devices/api/entrances'
import { GuardPlace } from '@/areas/devices/codes'
import { withRight } from '../../checks'
import { answer } from '../../context'
import { communityOf, findRoom } from '../houses/rooms'
import type { EntranceGuard } from './model'

export const entranceHandlers = withRight('mk_smartDevices_entranceGuard_ck', [
  answer(listEntranceGuardsOfHouse, ({ id }, context) => {
    const { store, me } = context
    const { home } = findRoom(context, id)
    const isOnTheWay = ({ tenantId, locationType, buildingNo, unit }: EntranceGuard) =>
      tenantId === me.enterprise.tenantId &&
      (locationType === GuardPlace.community ||
        (buildingNo === home.buildingNo && (locationType === GuardPlace.building || unit === home.unit)))
    return store.entranceGuards
      .by('community', home.communityId)
      .filter(isOnTheWay)
      .map(guard => ({
        ...guard,
        fullAddress: `${communityOf(store, home).name}${guard.buildingNo && `${guard.buildingNo}栋`}${guard.unit && `${guard.unit}单元`}`,
      }))
  }),
])
