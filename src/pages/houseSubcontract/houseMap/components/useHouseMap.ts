/*
 * Ties filters, city, subway and search to one bubble map. The filters and the city make up the
 * criteria, which go with the map's own scope into each request for bubbles. Choosing a subway
 * line, finding a place and leaving the city all pass through one function that clears the traces
 * of the former way, so the subway and a searched name aren't shown together. Answers that come
 * after the map has moved on are dropped.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { getDistribution, listCommunityHouses, type ChosenLocation, type MapQuery } from '@/areas/maps/api'
import { LocationType, MapLayer } from '@/areas/maps/codes'
import { forgetVisits, useBubbleMap } from '@/areas/maps/components/useBubbleMap'
import { useMapCity } from '@/areas/maps/components/useMapCity'
import { briefHouseLines, houseLines } from '@/areas/maps/rules/bubbles'
import { positionOf } from '@/areas/maps/rules/geo'
import { CITY_ZOOM, scopeQuery } from '@/areas/maps/rules/layers'
import { useFilters } from '@/components/filter/useFilters'
import type { SubwayLine } from '@/core/api/regions'
import { toast } from '@/core/feedback'
import { open, useScreen } from '@/core/navigation'
import { okReply } from '@/core/request'
import type { Position } from '@/platform/location'
import { mapFilters, SUBWAY } from './filters'

export const SHEET_HEIGHT = 419
export const SHEET_PAGE = 10

/** A whole line, or one of its stations. */
export interface SubwayChoice {
  line: SubwayLine
  station?: SubwayLine['stationList'][number]
}

/** The house map with the three ways to a place on it: the city, the subway and the search. */
export function useHouseMap() {
  const { inWeb } = useScreen<'pages/houseSubcontract/houseMap/indexs'>().query
  const filters = useFilters(mapFilters(!!inWeb))
  const subway = shallowRef<SubwayChoice>()
  /** The name of what was searched for, until the map leaves it. */
  const searched = ref('')

  forgetVisits()
  // The map needs the criteria, these need the city, and the city needs the map. The circle holds
  // because the callback reads the criteria late; called during this setup, before they are
  // declared, it would throw.
  const map = useBubbleMap(
    scope => getDistribution({ ...criteria.value, ...scopeQuery(scope) }),
    () => subway.value?.line.id,
  )
  const cities = useMapCity(map, { beforeLeaving: () => leave(), asksForLocation: !!inWeb })
  const criteria = computed((): MapQuery => ({
    ...filters.query,
    cityId: cities.shown?.id ?? '',
    cityName: cities.shown?.name,
  }))
  // Compared as text, so a new query object with the same content doesn't load the bubbles again.
  watch(() => JSON.stringify(filters.query), map.reload)
  watch(
    () => map.selected,
    community => community && map.fillAround(community),
  )

  // The subway adds no criteria to the filters, only a caption: the station's name, else the
  // line's, else nothing.
  function leave(choice?: SubwayChoice): void {
    searched.value = ''
    subway.value = choice
    filters.write(SUBWAY, {}, choice?.station?.name ?? choice?.line.name ?? '')
  }

  /** The user's zoom stays, unless it is too far out for communities. */
  const nearZoom = () => Math.max(map.view!.zoom, CITY_ZOOM + 1)
  const showAroundPlace = (centre?: Position) => map.showAround(centre, nearZoom(), MapLayer.aroundPlace)

  // A station without a usable position is treated like a whole line. Taking the choice back
  // removes the mark and shows the present view again.
  function chooseSubway(choice: SubwayChoice | undefined): void {
    if (!map.view) return
    leave(choice)
    const station = choice?.station && positionOf(choice.station)
    if (station) void showAroundPlace(station)
    else if (choice) void map.showAll(map.view.centre)
    else {
      map.mark = undefined
      void map.show(map.view)
    }
  }

  async function showCommunity({ id, name }: ChosenLocation, centre?: Position): Promise<void> {
    void map.showAround(centre)
    map.visit(id)
    // Read after the move has begun. If it is another object when the reply arrives, the map has
    // gone elsewhere and the sheet must not open.
    const view = map.view
    const reply = await okReply(
      listCommunityHouses({ ...criteria.value, communityId: id, current: 1, size: SHEET_PAGE }),
    )
    if (!reply || map.view !== view) return
    const count = reply.data?.count
    // The zeros only fill the fields; a known centre is spread last and replaces them.
    if (count) map.select({ id, name, count, areaName: '', lat: 0, lng: 0, ...centre }, SHEET_HEIGHT)
    else toast('该小区暂无符合条件的房源')
  }

  async function search(): Promise<void> {
    if (!cities.shown) return
    const { id: cityId, name: cityName } = cities.shown
    const found = await open('pages/houseSubcontract/houseMap/search', { cityId, cityName })
    if (!found) return
    // Only now, so that coming back without a result keeps the subway choice. The name has to be
    // set afterwards, because leaving empties it.
    leave()
    searched.value = found.name
    // May be undefined. A town is then shown around the present centre of the map.
    const centre = positionOf(found)
    if (found.type === LocationType.community) await showCommunity(found, centre)
    else if (found.type === LocationType.town)
      await map.showWithin({ townId: found.id, centre }, { centre: centre ?? map.view!.centre, zoom: nearZoom() })
    else await showAroundPlace(centre)
  }

  const linesOf = inWeb ? briefHouseLines : houseLines
  return { filters, criteria, map, cities, linesOf, subway, searched, chooseSubway, search }
}
