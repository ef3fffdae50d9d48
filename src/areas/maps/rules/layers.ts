import type { Position } from '@/platform/location'
import { MapLayer } from '../codes'
import { distance } from './geo'

/** What a map shows. */
export interface Viewport {
  centre: Position
  zoom: number
}

/** Up to this zoom the bubbles are districts or stations; above it they are communities. */
export const CITY_ZOOM = 12
export const STREET_ZOOM = 14
/** The circle around a place on the house map, in metres. The communities in it are the place's. */
export const AROUND = 3000
/** A shorter move, in kilometres, keeps the bubbles. */
const SMALL_MOVE = 0.5

/** The part of a city that bubbles are asked for. Without a centre it is all of the city, district or business area. */
export interface MapScope {
  layerLevel: MapLayer
  centre?: Position
  areaId?: string
  townId?: string
  lineId?: string
}

export const scopeQuery = ({ layerLevel, centre, areaId = '', townId = '', lineId = '' }: MapScope) => ({
  layerLevel,
  lat: centre?.lat ?? ('' as const),
  lng: centre?.lng ?? ('' as const),
  areaId,
  townId,
  lineId,
})

export const isCityLayer = (layer: MapLayer) => layer === MapLayer.districts || layer === MapLayer.stations

/** From afar, the stations of a chosen subway line take the place of the districts. */
export function scopeAt({ centre, zoom }: Viewport, lineId?: string): MapScope {
  if (zoom > CITY_ZOOM) return { layerLevel: MapLayer.communities, centre }
  return lineId ? { layerLevel: MapLayer.stations, lineId } : { layerLevel: MapLayer.districts }
}

/** Whether the user's move calls for new bubbles: it changed their kind, went far enough, or only zoomed. */
export function needsNewBubbles(asked: Viewport, now: Viewport): boolean {
  const moved = distance(asked.centre, now.centre)
  return asked.zoom > CITY_ZOOM !== now.zoom > CITY_ZOOM || moved === 0 || moved > SMALL_MOVE
}
