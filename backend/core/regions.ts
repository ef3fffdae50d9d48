import type { City, Province } from '../../src/core/api/common'
import { fail, type Context, type Handlers } from '../context'
import { cityDetails, nations, provinces } from './places'
import { subwayLines } from './stations'

const citiesOf = (province: string) => provinces[province]!.trim().split(/\s+/)
const cities = Object.keys(provinces).flatMap(citiesOf)
export const toCity = (name: string) => ({ id: cityDetails[name]?.id ?? `city-${cities.indexOf(name) + 1}`, name })
const searchCities = (text: string) => cities.filter(name => name.includes(text)).map(toCity)

const details = Object.values(cityDetails)
const toRows = (prefix: string, names: string) =>
  names.split(' ').map((name, index) => ({ id: `${prefix}-${index + 1}`, name }))

/** A city with its place on the map; those without details lie in the middle of the country. */
function locate(name: string, { me }: Context): City {
  const { lat, lng } = cityDetails[name] ?? { lat: 34.3416, lng: 108.9398 }
  return { ...toCity(name), lat, lng, isTenantAuth: me.enterprise.cities.some(city => city.name === name) ? 1 : 0 }
}

export const regionHandlers: Handlers = {
  '/basic/tenant_city/list': (_query: object, context) =>
    context.me.enterprise.cities.map(city => ({ ...locate(city.name, context), id: city.id })),
  '/basic/region/list_area_by_city_id/': (_query: object, { tail }) =>
    details.find(({ id }) => id === tail)?.areas.map(([id, name]) => ({ id, name })) ?? [],
  '/basic/region/list_town_by_area_id/': (_query: object, { tail }) => {
    const area = details.flatMap(({ areas }) => areas).find(([id]) => id === tail)
    return area ? toRows(tail, area[2]) : []
  },
  '/basic/region/list_subway_by_city_id/': (_query: object, { tail }) => {
    const city = Object.entries(cityDetails).find(([, { id }]) => id === tail)
    return city ? subwayLines(tail, city[0]) : []
  },
  '/basic/isc/region/search_city/': (_query: object, { tail }) => searchCities(tail),
  '/basic/isc/list_city_group_py': ({ keyword }: { keyword: string }) => searchCities(keyword),

  '/basic/location_city': ({ name }: { name: string }, context) => {
    const city = cities.find(known => known === name || known === `${name}市`) ?? fail('暂未开通该城市')
    return locate(city, context)
  },

  '/basic/list_all_province_city': () => allProvinces,
  '/app2b/contract_pub/list_province_city': () => allProvinces,
  '/basic/list_nation_name': () => nations.map(name => ({ name })),
}

const allProvinces = Object.keys(provinces).map((name): Province => ({
  name,
  childList: citiesOf(name).map(city => ({ name: city })),
}))
