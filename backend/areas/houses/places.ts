import { SearchPurpose } from '../../../src/areas/houses/codes'
import type { NewCommunity } from '../../../src/core/api/common'
import type { HouseEntry, HouseSearch } from '../../../src/areas/houses/api/houses'
import { fail, type Handlers } from '../../context'
import { page } from '../../queries'
import { cityDetails } from '../../core/places'
import { toRow } from './cells'
import { mentions } from './keywords'
import { isHome, isPublicPlace, lettableRooms } from './rooms'

export const placeHandlers: Handlers = {
  '/app2b/house_pub/list_auto_complete_search': (
    { fuzzyKeyword = '', useBiz, current, size }: HouseSearch,
    context,
  ): HouseEntry[] => {
    const { store, me } = context
    // Contracts with owners are about whole houses.
    const houses =
      Number(useBiz) === SearchPurpose.ownerContract
        ? store.houses.rooms
            .by('tenant', me.enterprise.tenantId)
            .filter(room => isHome(room) && !isPublicPlace(room.home))
        : lettableRooms(context)
    const found = houses.filter(room => mentions(store, room, fuzzyKeyword.trim(), 0))
    return page(found, { current, size: size ?? 20 }).records.map(room => toRow(context, room))
  },

  '/app2b/house/community_search': ({ cityId, keyword = '' }: { cityId: string; keyword?: string }, { store }) =>
    store.houses.communities
      .all()
      .filter(
        community => community.cityId === cityId && `${community.name}${community.address}`.includes(keyword.trim()),
      )
      .map(({ id, name, address }) => ({ id, name, address })),

  '/app2b/house/list_city': ({ authCode }: { authCode: string }, { store }) =>
    store.accounts.enterprises.find(({ tenantId }) => tenantId === authCode)?.cities ?? [],

  '/app2b/insert_community': ({ name, address, cityId, areaId, townId, lat, lng }: NewCommunity, { store }) => {
    const [cityName, city] = Object.entries(cityDetails).find(([, { id }]) => id === cityId) ?? fail('请选择城市')
    const [, areaName, towns] = city.areas.find(([id]) => id === areaId) ?? fail('请选择区域')
    const townName = towns.split(' ')[Number(townId?.split('-')[1]) - 1] ?? ''
    const known = store.houses.communities
      .all()
      .some(community => community.cityId === cityId && community.name === name.trim())
    if (!name?.trim()) fail('请输入小区名称')
    if (known) fail('该小区已存在')
    const id = store.newId()
    store.houses.communities.add({
      id,
      name: name.trim(),
      address,
      cityId,
      cityName,
      areaId,
      areaName,
      townId,
      townName,
      lat: Number(lat),
      lng: Number(lng),
    })
    return id
  },
}
