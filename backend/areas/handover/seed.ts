import { Brand } from '@/areas/devices/rules/brands'
import { HandoverScene } from '@/areas/handover/codes'
import { goodsLists, meterLists } from '@/areas/handover/rules/record'
import { at } from '../../clock'
import type { Store } from '../../store'
import { createChance } from '../houses/seed/chance'
import { saveHandover } from './actions'
import { templateOf } from './template'

/** Enough for the contracts of the sample companies, without slowing the large seeds. */
const MOST = 150

export function seedHandovers(store: Store): void {
  const chance = createChance(14)
  const movedIn = store.tenantContracts.all().filter(({ isSigned, begin }) => isSigned && begin <= store.now())
  movedIn.slice(0, MOST).forEach(({ id: bizId, roomIds: [roomId], begin }, index) => {
    const room = store.houses.rooms.get(roomId)
    if (!room) return
    const lists = templateOf(store, room)
    for (const line of meterLists.flatMap(list => lists[list]))
      // Of a meter that is read by hand, nothing else is known than what it shows.
      line.value = line.meterRead
        ? Math.round(line.meterRead * (line.brand === Brand.plain ? 1 : 0.95))
        : chance.between(20, 900)
    const [first] = goodsLists.flatMap(list => lists[list])
    if (first && index % 4 === 0) first.comment = '边角有轻微划痕，不影响使用'
    const key = { holder: 'tenantContract', bizId, roomId: room.id, scene: HandoverScene.moveIn } as const
    const handover = saveHandover(at(store, begin), key, lists)
    if (index % 3) handover.confirmedAt = begin
  })
}
