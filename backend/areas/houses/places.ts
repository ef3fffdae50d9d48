import { insertCommunity } from '@/core/api/regions'
import { communitySearch, listCity, searchHouse } from '@/areas/houses/api/houses'
import { SearchPurpose } from '@/areas/houses/codes'
import { answer, fail } from '../../context'
import { page } from '../../queries'
import { cityDetails } from '../../core/places'
import { toRow } from './cells'
import { mentions } from './keywords'
import { isHome, isPublicPlace, lettableRooms } from './rooms'

export const placeHandlers = [
  answer(searchHouse, ({ fuzzyKeyword = '', useBiz, current, size }, context) => {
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
  }),

  answer(communitySearch, ({ cityId, keyword = '' }, { store }) =>
    store.houses.communities
      .all()
      .filter(
        community => community.cityId === cityId && `${community.name}${community.address}`.includes(keyword.trim()),
      )
      .map(({ id, name, address }) => ({ id, name, address })),
  ),

  answer(
    listCity,
    ({ authCode }, { store }) => store.accounts.enterprises.find(({ tenantId }) => tenantId === authCode)?.cities ?? [],
  ),

  answer(insertCommunity, ({ name, address, cityId, areaId, townId, lat, lng }, { store }) => {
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
  }),
]
