import { shallowReactive } from 'vue'
import { update } from '@/core/copy'
import { okReply, type Envelope } from '@/core/request'
import { companyStorage } from '@/core/storage'
import type { Position } from '@/platform/location'
import type { MapPoint } from '../api'
import { MapLayer } from '../codes'
import { centreBelow, positionOf } from '../rules/geo'
import { CITY_ZOOM, isCityLayer, needsNewBubbles, scopeAt, STREET_ZOOM } from '../rules/layers'
import type { MapScope, Viewport } from '../rules/layers'

const VISITED = 'historyList'

export const forgetVisits = () => companyStorage.remove(VISITED)

/** What is asked for, and where the map goes once the points are known. */
interface Question<Point> {
  scope: MapScope
  arrive?: (points: Point[]) => void
}

/**
 * The state of a map with bubbles: where it looks, the points of its layer, and which of them the user has opened.
 * `lineId` names the subway line whose stations take the place of the districts.
 */
export function useBubbleMap<Point extends MapPoint>(
  ask: (scope: MapScope) => Promise<Envelope<Point[]>>,
  lineId: () => string | undefined = () => undefined,
) {
  const map = shallowReactive({
    view: undefined as Viewport | undefined,
    mark: undefined as Position | undefined,
    /** What `points` stand for. */
    layer: MapLayer.districts as MapLayer,
    points: [] as readonly Point[],
    state: 'loading' as 'loading' | 'ready' | 'failed',
    visited: companyStorage.get<string[]>(VISITED) ?? [],
    /** The point whose sheet is open. */
    selected: undefined as Point | undefined,
  })
  let question: Question<Point> | undefined
  /** The view that the bubbles were asked for. */
  let askedAt: Viewport | undefined

  async function load(next: Question<Point>): Promise<void> {
    question = next
    map.state = 'loading'
    const reply = await okReply(ask(next.scope))
    if (question !== next) return
    map.state = reply ? 'ready' : 'failed'
    if (!reply) return
    const points = reply.data ?? []
    update(map, { layer: next.scope.layerLevel, points })
    question = { scope: next.scope }
    next.arrive?.(points)
  }

  const lookAt = (view: Viewport) => void (map.view = askedAt = view)

  /** Goes elsewhere. Bubbles of another kind leave at once, so that none is tapped by mistake. */
  function show(view: Viewport, scope = scopeAt(view, lineId()), arrive?: Question<Point>['arrive']): Promise<void> {
    lookAt(view)
    map.selected = undefined
    if (scope.layerLevel !== map.layer) map.points = []
    return load({ scope, arrive })
  }

  /** The communities around a place. Where nobody knows its position, the map stays and marks none. */
  function showAround(centre?: Position, zoom = STREET_ZOOM, layerLevel: MapLayer = MapLayer.communities) {
    map.mark = centre
    return show({ centre: centre ?? map.view!.centre, zoom }, { layerLevel, centre })
  }

  /** The communities of a district, or of a business area around its `centre`, beginning at the first. */
  function showWithin(part: Pick<MapScope, 'areaId' | 'townId' | 'centre'>, view: Viewport) {
    const layerLevel = MapLayer.communities
    return show(view, { layerLevel, ...part }, ([first]) => {
      const centre = (first && positionOf(first)) ?? view.centre
      lookAt({ centre, zoom: view.zoom })
      map.mark = centre
      // A business area narrows one answer only.
      if (part.townId) question = { scope: { layerLevel, centre } }
    })
  }

  /** The districts of the city or the stations of the chosen line, beginning at the middle one. */
  function showAll(centre: Position) {
    map.mark = undefined
    return show({ centre, zoom: CITY_ZOOM }, undefined, points => {
      const middle = positionOf(points[Math.floor(points.length / 2)] ?? {})
      if (middle) lookAt({ centre: middle, zoom: CITY_ZOOM })
    })
  }

  function move(view: Viewport): void {
    map.view = view
    if (askedAt && !needsNewBubbles(askedAt, view)) return
    askedAt = view
    const scope = scopeAt(view, lineId())
    if (isCityLayer(scope.layerLevel)) map.selected = undefined
    void load({ scope })
  }

  function visit(id: string): void {
    if (map.visited.includes(id)) return
    map.visited = [...map.visited, id]
    companyStorage.set(VISITED, map.visited)
  }

  /** Another map may have added to the visits, or forgotten them. */
  const recallVisits = () => void (map.visited = companyStorage.get(VISITED) ?? [])

  /** Brings the point into the middle of what a sheet of that height leaves free. */
  function select(point: Point, sheetHeight: number): void {
    const position = positionOf(point)
    const zoom = map.view?.zoom ?? STREET_ZOOM
    if (position) map.view = { centre: centreBelow(position, zoom, sheetHeight / 2), zoom }
    visit(point.id)
    map.selected = point
  }

  /** Asks for the neighbours of a point at the edge of what was asked for. The whole of a district has come already. */
  function fillAround(point: Point): void {
    const centre = positionOf(point)
    if (!centre || !question?.scope.centre || map.state === 'loading') return
    askedAt = { centre, zoom: map.view!.zoom }
    void load({ scope: { ...question.scope, centre } })
  }

  /** A district or a station leads to its communities; a community is opened. */
  function tap(id: string, sheetHeight: number): void {
    const point = map.points.find(candidate => candidate.id === id)
    const centre = point && positionOf(point)
    if (!centre) return
    if (map.layer === MapLayer.districts) void showWithin({ areaId: id }, { centre, zoom: STREET_ZOOM })
    else if (map.layer === MapLayer.stations) void showAround(centre)
    else select(point, sheetHeight)
  }

  /** Asks the same again: after a change of the filters or of the houses, or after a failure. */
  const reload = async () => question && load({ ...question })

  const actions = { show, showAround, showWithin, showAll, move, visit, recallVisits, select, fillAround, tap, reload }
  return Object.assign(map, actions)
}

export type BubbleMap<Point extends MapPoint = MapPoint> = ReturnType<typeof useBubbleMap<Point>>
