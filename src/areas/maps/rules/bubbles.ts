/*
 * Turns the points of a map layer into bubbles ready to draw. `toBubbles` keeps the order of the
 * points, drops those without a usable position, and takes the text from the function it is given,
 * so that houses and projects share the rest. The layer decides whether a look tells the kind of
 * point or what the user did with it.
 */
import type { Position } from '@/platform/location'
import type { MapPoint, ProjectPoint } from '../api'
import { MapLayer, ProjectPointType } from '../codes'
import { positionOf } from './geo'
import { isCityLayer } from './layers'

export type BubbleLook = 'district' | 'station' | 'place' | 'visited' | 'selected'

export interface Bubble {
  id: string
  position: Position
  /** Lines of text. */
  lines: string[]
  look: BubbleLook
  /** Where bubbles overlap, the larger count lies on top. */
  count: number
}

/** What the user has opened. */
export interface Visits {
  visited: readonly string[]
  selectedId?: string
}

const LONG_NAME = 5
/**
 * A name of exactly five characters gets the dots too, though nothing is cut off.
 */
const shortName = (name: string) => (name.length >= LONG_NAME ? `${name.slice(0, LONG_NAME)}...` : name)
const shortCount = (count: number) => (count >= 1000 ? '999+' : String(count))

function lookOf(id: string, layer: MapLayer, { visited, selectedId }: Visits): BubbleLook {
  if (isCityLayer(layer)) return layer === MapLayer.districts ? 'district' : 'station'
  // Comes before the visits, since an opened point can be in both and should show as selected.
  if (id === selectedId) return 'selected'
  return visited.includes(id) ? 'visited' : 'place'
}

function placeLines(name: string, count: number | string, layer: MapLayer): string[] {
  // Zero must arrive as a number, because the text "0" would count as something. That is why
  // `briefHouseLines` shortens a count only when it isn't zero.
  if (!count) return [name]
  return layer === MapLayer.districts ? [name, `(${count}套)`] : [`${name}(${count}套)`]
}

export const houseLines = ({ name, count }: MapPoint, layer: MapLayer) => placeLines(name, count, layer)

/** Districts and stations in a few signs. */
export const briefHouseLines = (point: MapPoint, layer: MapLayer): string[] =>
  isCityLayer(layer)
    ? placeLines(shortName(point.name), point.count && shortCount(point.count), layer)
    : houseLines(point, layer)

export function projectLines(point: ProjectPoint, layer: MapLayer): string[] {
  const { type, count = 0, houseCount = 0 } = point
  const [name, projects] = isCityLayer(layer) ? [shortName(point.name), shortCount(count)] : [point.name, count]
  if (type === ProjectPointType.district) return [`${projects} 个 ${houseCount}间`, name]
  if (type === ProjectPointType.project) return [`${name} ${houseCount}间`]
  // Other types are written on one line on each layer, with the full name and count.
  return houseLines(point, MapLayer.communities)
}

/** A project counts by its rooms. */
export const isBare = ({ count, houseCount }: MapPoint & Pick<Partial<ProjectPoint>, 'houseCount'>): boolean =>
  count === 0 && !houseCount

/** One bubble for each point that has a position. */
export function toBubbles<Point extends MapPoint>(
  { layer, points }: { layer: MapLayer; points: readonly Point[] },
  linesOf: (point: Point, layer: MapLayer) => string[],
  visits: Visits,
): Bubble[] {
  return points.flatMap(point => {
    const { id, count = 0 } = point
    const position = positionOf(point)
    return position ? [{ id, position, count, lines: linesOf(point, layer), look: lookOf(id, layer, visits) }] : []
  })
}
