/*
 * Answers four map lookups from the store's own places, two in Tencent's format and two in
 * Gaode's. A request's coordinates are first brought into one position; placeAt or placesNamed
 * then finds the places, and each handler shapes them as its provider would. The two formats
 * differ in coordinate order and in how they report success, so the helpers and replies must not
 * be swapped between them.
 */
import { positionOf } from '@/areas/maps/rules/geo'
import { answerLink, FileReply, type Context } from '../../context'
import { placeAt, placesNamed, type KnownPlace } from './gazetteer'

// Stands in for the web services of both map providers, each in its own format and without the gateway's envelope.

type Query = Partial<Record<string, string>>

const json = (body: object) => new FileReply(Buffer.from(JSON.stringify(body)), 'application/json; charset=utf-8')
/**
 * Registered as a link that changes nothing, so a handler passed in here should only read the
 * store.
 */
const service = (path: string, reply: (query: Query, context: Context) => object) =>
  answerLink<Query>(`/isc/map${path}`, (query, context) => json(reply(query, context)), { isChange: false })
const fullAddress = ({ cityName, areaName, address }: KnownPlace) => `${cityName}${areaName}${address}`

/**
 * Takes "lat,lng". A missing location becomes an empty string, and callers have to cope with
 * getting no position back.
 */
function tencentPosition(location = '') {
  const [lat, lng] = location.split(',')
  return positionOf({ lat, lng })
}
/**
 * Gaode puts longitude first, so "120.1,30.2" is turned into "30.2,120.1" before it is parsed.
 */
const gaodePosition = (location = '') => tencentPosition(location.split(',').reverse().join())

export const providerHandlers = [
  service('/ws/geocoder/v1/', ({ location }, { store }) => {
    const position = tencentPosition(location)
    const place = position && placeAt(store, position)
    // Here a numeric 0 means success, whereas the Gaode replies below use the string '1' for
    // success and '0' for failure.
    if (!place) return { status: 347, message: '查询无结果' }
    const result = {
      address: fullAddress(place),
      formatted_addresses: { recommend: `${place.areaName}${place.address}` },
      address_component: { city: place.cityName, district: place.areaName },
      address_reference: { business_area: { title: place.townName } },
    }
    return { status: 0, result }
  }),

  service('/ws/place/v1/suggestion', ({ keyword = '', region, region_fix, location }, { store }) => {
    // The region limits the search only if region_fix is a number other than 0; if it is "0" or
    // missing, the region is dropped.
    const places = placesNamed(store, keyword, Number(region_fix) ? region : undefined, tencentPosition(location))
    const data = places.map(place => ({
      id: place.id,
      title: place.name,
      address: fullAddress(place),
      location: positionOf(place),
    }))
    return { status: 0, data }
  }),

  service('/v3/geocode/regeo', ({ location }, { store }) => {
    const position = gaodePosition(location)
    const place = position && placeAt(store, position)
    if (!place) return { status: '0', info: 'OUT_OF_SERVICE' }
    const addressComponent = {
      city: place.cityName,
      district: place.areaName,
      businessAreas: [{ name: place.townName }],
    }
    return { status: '1', regeocode: { formatted_address: fullAddress(place), addressComponent } }
  }),

  service('/v3/assistant/inputtips', ({ keywords = '', city, location }, { store }) => {
    const places = placesNamed(store, keywords, city, gaodePosition(location))
    // The location goes back as one string with longitude first, the order gaodePosition reads.
    const tips = places.map(({ id, name, address, lat, lng }) => ({ id, name, address, location: `${lng},${lat}` }))
    return { status: '1', tips }
  }),
]
