import { insertCommunity } from '@/core/api/regions'
import { communitySearch, listCity } from '@/areas/houses/api/houses'
import { answer, fail } from '../../context'
import { cityDetails } from '../../core/places'

export const placeHandlers = [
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
