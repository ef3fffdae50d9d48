import { GuardPlace } from '@/areas/devices/codes'
import { Brand } from '@/areas/devices/rules/brands'
import type { Store } from '../../store'
import { BUSY_ROOM, inRoom, MAIN_COMPANY, SECOND_COMPANY } from '../houses/seed/stage'
import { currentContract } from '../tenantContracts/actions'

/** Gates on the way in: of the community, of a building and of one of its units. */
function seedEntranceGuards(store: Store): void {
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

const { lumio, yunding, guojia, leqi, sciener, zhifang, vooct, weiies, hbs, sakura, linghu, fengdian, chaoyi } = Brand
const vendors = [lumio, yunding, guojia, leqi, sciener, zhifang, vooct, weiies, hbs, sakura, linghu, fengdian, chaoyi]

function seedVendorAccounts(store: Store): void {
  const add = (tenantId: string, brand: number, suffix = '', comment = '') =>
    store.vendorAccounts.add({
      id: `account_${tenantId}_${brand}${suffix}`,
      tenantId,
      brand,
      thirdPartyAccountId: `halvik${tenantId.slice(-3)}${brand}${suffix}`,
      comment,
    })
  for (const brand of vendors) add(MAIN_COMPANY, brand, '', '总部账号')
  add(MAIN_COMPANY, leqi, 'b', '滨江门店')
  for (const brand of [lumio, yunding, guojia, sciener]) add(SECOND_COMPANY, brand)
}

export function seedDevices(store: Store): void {
  seedEntranceGuards(store)
  seedVendorAccounts(store)
  for (const roomId of ['h2', BUSY_ROOM])
    store.contractAccounts.add({ id: currentContract(store, roomId)!.id, electric: 18_650, water: 4200 })
}
