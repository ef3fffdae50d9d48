// @vitest-environment node
import { expect, it } from 'vitest'
import type { HouseRow } from '@/areas/houses/api/board'
import type { CommunityHouses, MapPoint, ProjectPoint, VacancyGroup } from '@/areas/maps/api'
import { roomsOf } from '@/areas/maps/rules/vacantRoom'
import type { Page } from '@/core/endpoint'
import { buildSettings, settings } from '@/core/settings'
import { reverseGeocode, suggestPlaces } from '@/platform/map'
import { startBackend } from '../../testBackend'

const HANGZHOU = '330100'
/**
 * One page large enough for all the seeded rooms, so that the length of records can be compared
 * with a count.
 */
const everything = { current: 1, size: 1000 }

/**
 * Starts a backend and signs in, so each case works on its own data. ask gives the data alone;
 * post gives the whole answer, which is needed where the code matters.
 */
async function start(phone = '13800000001') {
  const backend = await startBackend()
  const { token } = await backend.signIn(phone)
  const post = <Data>(path: string, body: object) => backend.post<Data>(`/app2b/${path}`, body, token)
  return { post, ask: async <Data>(path: string, body: object) => (await post<Data>(path, body)).data }
}

const total = (places: MapPoint[]) => places.reduce((sum, { count }) => sum + count, 0)

it.each([
  ['13800000001', {}],
  ['13800000001', { houseTypeList: [2], isHavePic: 2 }],
  ['13800000001', { fewDays: 20, actualPriceEnd: 400_000, decorationType: 2 }],
  ['13800000002', {}],
])('lets the bubbles of %s add up from level to level, with %j', async (phone, filter) => {
  const { ask } = await start(phone)
  const query = { cityId: HANGZHOU, ...filter }
  const points = (scope: object) => ask<MapPoint[]>('house_map/get_distribution', { ...query, ...scope })

  // A sum above zero is required first, since with no rooms at all the comparisons below would
  // hold without proving anything.
  const districts = await points({ layerLevel: 1 })
  expect(total(districts)).toBeGreaterThan(0)
  for (const district of districts) {
    // Going one level down within a district must split its count among the communities without
    // losing or doubling a room.
    const communities = await points({ layerLevel: 2, areaId: district.id })
    expect(total(communities)).toBe(district.count)
    for (const { id, count } of communities) {
      // The list gets the same filter as the map, so each community must list exactly as many
      // rooms as its bubble says.
      const listed = await ask<CommunityHouses>('house_map/list_house', { ...query, communityId: id, ...everything })
      expect(listed.houseMapListDTOIPage.records).toHaveLength(count)
    }
  }
  // Opening a station means asking for the communities around its position. Stations are compared
  // one by one and not with the city, as their surroundings may overlap.
  for (const { lat, lng, count } of await points({ layerLevel: 3, lineId: `${HANGZHOU}-line-2` }))
    expect(total(await points({ layerLevel: 4, lat, lng }))).toBe(count)
})

it('counts, lists, groups and maps the same vacant rooms', async () => {
  const { ask } = await start()
  const list = (query: object) =>
    ask<Page<HouseRow>>('house_map/list_vacant_house_quick', { cityId: HANGZHOU, ...everything, ...query })
  // The empty status stands for no filter and goes into all; states holds the totals of 1 to 4.
  const [all, ...states] = await Promise.all(
    ['', 1, 2, 3, 4].map(async statusList => (await list({ statusList })).total),
  )
  // Each vacant room must be in exactly one of the four states: one in two of them would raise the
  // sum, one in none would lower it.
  expect(states.reduce((sum, count) => sum + count, 0)).toBe(all)
  // states[0] is the total of status 1, the only state that the map counts when no fewDays is
  // given.
  expect(total(await ask('house_map/get_distribution', { cityId: HANGZHOU, layerLevel: 1 }))).toBe(states[0])

  for (const types of [[1, 2], [3]]) {
    const query = { cityId: HANGZHOU, houseTypeList: types, ...everything }
    const groups = await ask<Page<VacancyGroup>>('house_map/diagram_vacant_house_quick', query)
    const grouped = groups.records.flatMap(roomsOf).length
    // The list takes the house types under two names, and both must select the same rooms as the
    // grouped view.
    expect((await list({ externalHouseTypeList: types })).total).toBe(grouped)
    expect((await list({ houseType: types })).total).toBe(grouped)
  }
})

it('gives the project preview the figures of the projects’ boards', async () => {
  const { ask } = await start()
  const points = (layerLevel: number) =>
    ask<ProjectPoint[]>('house_stat_map/get_distribution', { cityId: HANGZHOU, layerLevel })
  // The map gives the rate as a number and the board as text, so a 50 here has to be '50%' there.
  for (const { id, houseCount, rentRate } of await points(2)) {
    expect(await ask('house_centralized/status_stat', { buildingProjectId: id })).toMatchObject({
      totalRoomQuantity: houseCount,
      rentRate: `${rentRate}%`,
    })
  }
  // Each project counts as 1 on its own level, so the districts together must come to the number
  // of projects.
  expect(total(await points(1))).toBe(total(await points(2)))
})

it.each([
  ['13800000006', 'house_map/list_vacant_house_quick'],
  ['13800000002', 'house_stat_map/get_distribution'],
])('refuses %s at %s', async (phone, path) => {
  const { post } = await start(phone)
  // Only the code is compared, so any refusal will do.
  expect((await post(path, { cityId: HANGZHOU })).code).not.toBe('200')
})

it.each(['TENCENT', 'GAODE'])('stands in for %s so that the app understands it', async mapType => {
  const url = `${(await startBackend()).origin}/gateway/isc/map`
  // The app's own map client is pointed at this backend. Its settings are shared objects, so they
  // are changed in place, and each case sets the provider anew.
  Object.assign(buildSettings, { mapServiceUrl: url, gaodeServiceUrl: url })
  Object.assign(settings, { mapType, mapKey: 'key', mapServiceKey: 'key' })
  const place = { lat: 31.1782, lng: 121.4231 }
  // place is the very position of 田林十村 in the gazetteer, so with near it has to lead the
  // suggestions.
  expect(await suggestPlaces('田林', { city: '上海市', near: place })).toMatchObject({
    value: [{ name: '田林十村', ...place }, { name: '田林十三村' }],
  })
  // The same keyword in another city finds nothing, which shows that city limits the search.
  expect(await suggestPlaces('田林', { city: '杭州市' })).toMatchObject({ value: [] })
  expect(await reverseGeocode(place)).toMatchObject({
    value: { city: '上海市', district: '徐汇区', businessArea: '田林' },
  })
})
