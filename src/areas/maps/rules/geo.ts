import type { Position } from '@/platform/location'

const KM_PER_DEGREE = 111.2
const TILE_SIZE = 256

const shrinkAt = (lat: number) => Math.cos((lat * Math.PI) / 180)

/** In kilometres; exact enough within a city. */
export const distance = (one: Position, other: Position): number =>
  Math.hypot(one.lat - other.lat, (one.lng - other.lng) * shrinkAt(one.lat)) * KM_PER_DEGREE

type Degrees = number | string | null | undefined

/** Records carry their degrees as numbers or as texts, and some carry none. */
export const positionOf = ({ lat, lng }: { lat?: Degrees; lng?: Degrees }): Position | undefined =>
  Number(lat) && Number(lng) ? { lat: Number(lat), lng: Number(lng) } : undefined

const MIDDLE_OF_CHINA: Position = { lat: 34.3, lng: 108.9 }

/** Where a map of the city begins, also where the gateway only names its cities. */
export const centreOf = (city: { lat?: Degrees; lng?: Degrees }): Position => positionOf(city) ?? MIDDLE_OF_CHINA

/** The centre of a map on which the place lies so many pixels above the middle. */
export const centreBelow = ({ lat, lng }: Position, zoom: number, pixels: number): Position => ({
  lat: lat - (pixels * 360 * shrinkAt(lat)) / (TILE_SIZE * 2 ** zoom),
  lng,
})
