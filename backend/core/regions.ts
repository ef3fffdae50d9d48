import {
  getAreaListByCityId,
  getCityList,
  getSubwayListByCityId,
  getTownListByAreaId,
  listAllProvinceCity,
  listCityGroupPy,
  listNationName,
  listProvinceCity,
  locationCity,
  searchCity,
  type City,
  type Province,
} from '@/core/api/regions'
import { answer, fail, type Context } from '../context'
import { cityDetails, nations, provinces } from './places'
import { subwayLines } from './stations'

const citiesOf = (province: string) => provinces[province]!.trim().split(/\s+/)
const cities = Object.keys(cityDetails)
export const toCity = (name: string) => ({ id: cityDetails[name]!.id, name })
const searchCities = (text: string) => cities.filter(name => name.includes(text)).map(toCity)

const details = Object.values(cityDetails)
const toRows = (prefix: string, names: string) =>
  names.split(' ').map((name, index) => ({ id: `${prefix}-${index + 1}`, name }))

/** A city with its place on the map. */
function locate(name: string, { me }: Context): City {
  const { lat, lng } = cityDetails[name]!
  return { ...toCity(name), lat, lng, isTenantAuth: me.enterprise.cities.some(city => city.name === name) ? 1 : 0 }
}

/** A district with the city that it lies in. */
export const cityNameOf = (id: string | undefined) => cities.find(name => toCity(name).id === id)

export function placeOfArea(areaId: string) {
  for (const [cityName, { id: cityId, areas }] of Object.entries(cityDetails)) {
    const area = areas.find(([id]) => id === areaId)
    if (area) return { cityId, cityName, areaId, areaName: area[1] }
  }
  return undefined
}

export const regionHandlers = [
  answer(getCityList, (_query, context) =>
    context.me.enterprise.cities.map(city => ({ ...locate(city.name, context), id: city.id })),
  ),
  answer(
    getAreaListByCityId,
    ({ cityId }) => details.find(({ id }) => id === cityId)?.areas.map(([id, name]) => ({ id, name })) ?? [],
  ),
  answer(getTownListByAreaId, ({ areaId }) => {
    const area = details.flatMap(({ areas }) => areas).find(([id]) => id === areaId)
    return area ? toRows(areaId, area[2]) : []
  }),
  answer(getSubwayListByCityId, ({ cityId }) => {
    const city = Object.entries(cityDetails).find(([, { id }]) => id === cityId)
    return city ? subwayLines(cityId, city[0]) : []
  }),
  answer(searchCity, ({ text }) => searchCities(text)),
  answer(listCityGroupPy, ({ keyword }) => searchCities(keyword)),

  answer(locationCity, ({ name }, context) => {
    const city = cities.find(known => known === name || known === `${name}市`) ?? fail('暂未开通该城市')
    return locate(city, context)
  }),

  answer(listAllProvinceCity, () => allProvinces),
  answer(listProvinceCity, () => allProvinces),
  answer(listNationName, () => nations),
]

const allProvinces = Object.keys(provinces).map((name): Province => ({
  name,
  childList: citiesOf(name).map(city => ({ name: city })),
}))
