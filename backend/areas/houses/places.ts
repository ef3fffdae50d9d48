/*
 * Finds the cities and communities that houses can be placed in and adds new communities. The
 * communities table is shared by the companies, so an added one turns up in everybody's search. An
 * audit is stored only for exceptions, and auditOf fills in the approved state for the rest, which
 * approvedCommunity relies on when it admits a community.
 */
import { insertCommunity } from '@/core/api/regions'
import { communitySearch, listCity, type CommunityAudit } from '@/areas/houses/api/houses'
import { CommunityStatus } from '@/areas/houses/codes'
import { answer, fail } from '../../context'
import { sensitiveWords } from '../../core/lookups'
import type { Store } from '../../store'
import type { Community } from './model'
import { cityDetails } from '../../core/places'

export const auditOf = ({ audit }: Community): CommunityAudit =>
  audit ?? { status: CommunityStatus.approved, sensitiveWordsFlag: 0 }

/** A community that houses can be placed in. */
export function approvedCommunity(store: Store, id: string): Community {
  // An unknown id and a community not yet approved fail with different messages.
  const community = store.houses.communities.get(id) ?? fail('请选择小区')
  return auditOf(community).status === CommunityStatus.approved ? community : fail('该小区未审核通过，不可添加')
}

/**
 * The search covers name and address as one string within a city. Communities under audit are
 * listed too, with their status, and an empty keyword lists the whole city.
 */
export const placeHandlers = [
  answer(communitySearch, ({ cityId, keyword = '' }, { store }) =>
    store.houses.communities
      .all()
      .filter(
        community => community.cityId === cityId && `${community.name}${community.address}`.includes(keyword.trim()),
      )
      .map(community => ({
        id: community.id,
        name: community.name,
        address: community.address,
        ...auditOf(community),
      })),
  ),

  answer(
    listCity,
    ({ authCode }, { store }) => store.accounts.enterprises.find(({ tenantId }) => tenantId === authCode)?.cities ?? [],
  ),

  answer(insertCommunity, ({ name, address, cityId, areaId, townId, lat, lng }, { store }) => {
    const [cityName, city] = Object.entries(cityDetails).find(([, { id }]) => id === cityId) ?? fail('请选择城市')
    const [, areaName, towns] = city.areas.find(([id]) => id === areaId) ?? fail('请选择区域')
    // The number after the dash in townId counts from 1 in the space-separated names, so one
    // ending in -3 picks index 2. Without a townId the index is NaN and the name stays empty.
    const townName = towns.split(' ')[Number(townId?.split('-')[1]) - 1] ?? ''
    // Names are compared trimmed and within one city, so another city may have a community of the
    // same name.
    const known = store.houses.communities
      .all()
      .some(community => community.cityId === cityId && community.name === name.trim())
    if (known) fail('该小区已存在')
    const id = store.newId()
    // A sensitive word in the name or address puts the community under audit, and
    // approvedCommunity then refuses it. Otherwise audit stays undefined, which reads as approved.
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
      audit: sensitiveWords.some(word => `${name}${address}`.includes(word))
        ? { status: CommunityStatus.underAudit, sensitiveWordsFlag: 1 }
        : undefined,
    })
    return id
  }),
]
