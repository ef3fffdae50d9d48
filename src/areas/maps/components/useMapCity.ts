import { shallowReactive } from 'vue'
import { confirm } from '@/components/overlay/dialogs'
import { getCityList, type City } from '@/core/api/regions'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { useScreen } from '@/core/navigation'
import { rememberCity, rememberedCity } from '@/core/rememberedCity'
import { okReply } from '@/core/request'
import { visitAppSettings } from '@/platform/app'
import { locate as locateDevice, type Position } from '@/platform/location'
import { CITY_UNKNOWN, cityAt, LOCATION_REFUSED } from '../flows/locateCity'
import { afterLocating } from '../rules/cities'
import { centreOf, positionOf } from '../rules/geo'
import { CITY_ZOOM } from '../rules/layers'
import type { BubbleMap } from './useBubbleMap'

interface MapCityOptions {
  /** Runs whenever the map starts anew in a city. */
  beforeLeaving?: () => void
  /** Whoever refuses their location is asked to allow it, or sees the first city; else a hint does, and the map stays. */
  asksForLocation?: boolean
}

/** The city that a map shows: at first the one shown last, then the one where the device is. */
export function useMapCity(
  map: Pick<BubbleMap, 'view' | 'mark' | 'points' | 'show' | 'showAll' | 'showAround'>,
  { beforeLeaving, asksForLocation }: MapCityOptions = {},
) {
  const { active } = useScreen()
  const cities = shallowReactive({
    open: [] as readonly City[],
    state: 'loading' as 'loading' | 'ready' | 'failed',
    shown: undefined as City | undefined,
    user: undefined as Position | undefined,
    isLocating: false,
    /** The device is in another of the company's cities. */
    offered: undefined as City | undefined,
    /** The device is in a city where the company doesn't work. */
    isClosedHere: false,
  })
  /** False while the first city only fills the map until the device has been located. */
  let isChosen = false

  function enter(city: City): Position {
    beforeLeaving?.()
    if (city.id !== cities.shown?.id) map.points = []
    cities.shown = city
    return centreOf(city)
  }

  /** Ends when the map has come to rest, which takes an answer where the gateway only names the city. */
  async function showDistricts(city: City, isMarked = false): Promise<void> {
    const centre = enter(city)
    if (!positionOf(city)) return map.showAll(centre)
    map.mark = isMarked ? centre : undefined
    void map.show({ centre, zoom: CITY_ZOOM })
  }

  function keep(city: City): void {
    isChosen = true
    update(cities, { offered: undefined, isClosedHere: false })
    rememberCity(city)
  }

  function choose(city: City): void {
    keep(city)
    void showDistricts(city, true)
  }

  function goToDevice(city: City): void {
    keep(city)
    void map.showAround(enter(city))
  }

  async function askForPermission(): Promise<void> {
    const tips = '检测到您没打开获取定位功能权限，是否去设置打开？'
    if (!(await confirm({ tips, confirmText: '确认', cancelText: '取消' }))) {
      const [first] = cities.open
      if (first && first.id !== cities.shown?.id) void showDistricts(first)
    } else if (!(await visitAppSettings()).ok) toast(LOCATION_REFUSED, 4000)
    else if (active.value) await locate(true)
  }

  /** `isAsked`: by the user, who hears also of a place that the map can't name. */
  async function locate(isAsked = false): Promise<void> {
    if (cities.isLocating) return
    const viewBefore = map.view
    cities.isLocating = true
    const position = await locateDevice()
    const here = position.ok ? await cityAt(position.value) : undefined
    cities.isLocating = false
    if (position.ok) cities.user = position.value
    if (!active.value) return
    if (!position.ok) {
      if (!asksForLocation) return toast(LOCATION_REFUSED)
      return position.reason === 'denied' ? askForPermission() : toast('频繁调用会增加电量损耗,请稍后再试')
    }
    // Locating can take seconds: whoever has gone on meanwhile keeps their place.
    if (map.view !== viewBefore) return
    if (!here) return isAsked ? toast(CITY_UNKNOWN) : undefined
    const step = afterLocating(here.id, isChosen ? cities.shown?.id : undefined, cities.open)
    if (step === 'go') return goToDevice(here)
    update(cities, { offered: step === 'offer' ? here : undefined, isClosedHere: step === 'closed' })
    if (step === 'offer' && map.view?.zoom !== CITY_ZOOM) void showDistricts(cities.shown!)
  }

  async function start(): Promise<void> {
    cities.state = 'loading'
    const reply = await okReply(getCityList())
    cities.state = reply ? 'ready' : 'failed'
    cities.open = reply?.data ?? []
    const last = rememberedCity()
    isChosen = cities.open.some(({ id }) => id === last?.id)
    const city = isChosen ? last : cities.open[0]
    if (!city) return
    await showDistricts(city)
    await locate()
  }
  void start()

  return Object.assign(cities, { start, locate, choose, goToDevice })
}

export type MapCities = ReturnType<typeof useMapCity>
