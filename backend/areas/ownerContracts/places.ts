/*
 * Resolves the houses chosen for an owner contract to ids, and turns a contract's ids and details
 * back into an address and a list of covered places. The ids alone can't name the chosen
 * buildings, so the last two functions also read details.buildingFloorRoomList, and the two have
 * to agree.
 */
import { includesRoom } from '@/areas/houses/rules/buildingChoice'
import type { Coverage } from '@/areas/ownerContracts/api/drafting'
import type { CoveredPlace } from '@/areas/ownerContracts/api/record'
import { HouseScope, PlaceScope } from '@/areas/ownerContracts/codes'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { addressOfHome, anyRoom, findRoom, isHome, isPublicPlace } from '../houses/rooms'
import type { OwnerContract } from './model'

/** The houses that a request means; none for a typed address. */
export function coveredHomes(
  context: Context,
  { houseScopeType, houseId, buildingFloorRoomList = [] }: Coverage,
): string[] {
  if (houseScopeType !== HouseScope.project) {
    const home = houseId ? findRoom(context, houseId).home : undefined
    if (home && isPublicPlace(home)) fail('公区不可关联业主合同')
    return home ? [home.id] : []
  }
  const { store, me } = context
  const homeIds = store.houses.rooms
    .by('tenant', me.enterprise.tenantId)
    .filter(room => isHome(room) && !isPublicPlace(room.home))
    .filter(({ id, home }) =>
      buildingFloorRoomList.some(
        choice => choice.buildingInfoId === home.buildingId && includesRoom(choice, home.floor, id),
      ),
    )
    .map(({ id }) => id)
  // An empty choice fails under project scope, so an empty list from here can only mean a request
  // without a house.
  return homeIds.length ? homeIds : fail('请选择项目/楼层/房间号')
}

type Placed = Pick<OwnerContract, 'homeIds' | 'details'>

export function addressOfOwnerContract(store: Store, { homeIds, details }: Placed): string {
  // Two chosen entries that cover five homes read "A、B（5套）". A project contract with just one home
  // takes the path below and shows that home's own address.
  if (homeIds.length > 1)
    return `${details.buildingFloorRoomList.map(({ address }) => address).join('、')}（${homeIds.length}套）`
  const home = anyRoom(store, homeIds[0])?.home
  return home ? addressOfHome(store, home) : details.fullAddress
}

export function placesOf(store: Store, contract: Placed): CoveredPlace[] {
  const { houseScopeType, buildingFloorRoomList } = contract.details
  // Under project scope houseId carries a building's id, not a room's. Floor 3 taken whole and
  // room 401 alone give floorList [3] and doorplateList ['401'].
  if (houseScopeType === HouseScope.project)
    return buildingFloorRoomList.map(({ buildingInfoId, address, isAll, floorList }) => ({
      houseId: buildingInfoId,
      address,
      contractScopeType: isAll ? PlaceScope.building : PlaceScope.partOfBuilding,
      floorList: floorList.flatMap(one => (one.isAll ? one.floor : [])),
      doorplateList: floorList.flatMap(one => (one.isAll ? [] : one.roomList.map(room => room.doorplate))),
    }))
  // A contract without home ids gives no places at all, even if it has a typed address.
  return contract.homeIds.map(houseId => ({
    houseId,
    houseType: anyRoom(store, houseId)?.home.houseType,
    rentalMode: anyRoom(store, houseId)?.home.rentalMode,
    houseAlias: anyRoom(store, houseId)?.home.alias,
    address: addressOfOwnerContract(store, contract),
    contractScopeType: PlaceScope.house,
    floorList: [],
    doorplateList: [],
  }))
}
