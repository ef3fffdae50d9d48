/*
 * Adds twelve flats, one for every 30 days, and signs the contracts that go with them. Each flat
 * borrows its place from an existing one, gets its owner contract first, and then a lease for each
 * of its lettable rooms. The flats `h24` to `h46` with even numbers must therefore be in the store
 * already.
 */
import { addDays, today } from '../../../clock'
import type { Store } from '../../../store'
import { signOwner } from '../../ownerContracts/seed'
import { lease } from '../../tenantContracts/seed'
import { addFlat } from './flats'
import { createStages, MAIN_COMPANY } from './stage'

/** The company has grown by a flat a month, each next to one that it had: y1, y2 … Enterprises took some of them. */
export function seedNewFlats(store: Store): void {
  const { chance, stageOf } = createStages(store, MAIN_COMPANY, 12)
  for (let number = 1; number <= 12; number++) {
    // Number 1 looks at `h24` and number 12 at `h46`. Only the four fields of the place are taken
    // over; building, floor and the rest are drawn anew.
    const { tenantId, communityId, deptId, maintainerId } = store.houses.rooms.get(`h${22 + 2 * number}`)!.home
    const place = { tenantId, communityId, deptId, maintainerId }
    // Every third flat is shared and gives three rooms to let; the others are let whole.
    const kind = number % 3 ? 'whole' : 'share'
    const rooms = addFlat(store, chance, { id: `y${number}`, kind, roomCount: 3, ...place })
    // Number 12 began 14 days ago and number 1 began 344 days ago.
    const since = addDays(today(store), -(12 - number) * 30 - 14)
    signOwner(stageOf(rooms[0]!), rooms, undefined, since)
    for (const room of rooms) {
      const stage = stageOf(room)
      // The room is ready from the day the owner's contract begins, replacing the random date from
      // `newRoom`, which could lie before it.
      room.readySince = since
      room.tags = room.tags.filter(tag => tag !== '首次出租')
      // Flats 1, 4, 7 and 10 go to a company customer. These are all let whole, so each takes one
      // such customer.
      const more = number % 3 === 1 ? { customerId: stage.people.company().id } : {}
      // The lease starts some days after `since`, so it never comes before the owner's contract.
      lease(stage, { begin: addDays(since, chance.between(3, 12)), more: { periodMonth: 3, ...more } })
    }
  }
}
