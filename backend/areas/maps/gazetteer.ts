/*
 * Knows places by position and by name for the rest of the backend. Its places come from three
 * sources: the communities in the store, a fixed table of other estates and sights, and the
 * centres of cities with a single district. allPlaces joins them anew on each call, so a community
 * added meanwhile is found at once; both lookups start from it.
 */
import { distance } from '@/areas/maps/rules/geo'
import type { Position } from '@/platform/location'
import { cityDetails } from '../../core/places'
import type { Store } from '../../store'
import type { Community } from '../houses/model'

export type KnownPlace = Omit<Community, 'cityId' | 'areaId' | 'townId'>

/** What the map knows beside the platform's communities: estates that can still be added, and sights. */
const others = `
  杭州市 西湖区 翠苑 翠苑五区 文一路298号 30.2902 120.1172
  杭州市 西湖区 文新 德加公寓 文二西路118号 30.2836 120.1052
  杭州市 西湖区 文新 桂花城 文二西路600号 30.2812 120.0921
  杭州市 西湖区 古荡 嘉绿苑 益乐路25号 30.2779 120.1128
  杭州市 西湖区 三墩 浙江大学紫金港校区 余杭塘路866号 30.3035 120.0821
  杭州市 西湖区 黄龙 黄龙体育中心 黄龙路1号 30.2669 120.1338
  杭州市 拱墅区 武林 武林广场 体育场路333号 30.2717 120.1631
  杭州市 拱墅区 湖墅 仓基新村 湖墅南路368号 30.2921 120.1489
  杭州市 上城区 四季青 杭州东站 天城路1号 30.2911 120.2129
  杭州市 上城区 望江 近江家园 望江东路266号 30.2338 120.1912
  杭州市 滨江区 长河 春江花园 闻涛路1288号 30.2052 120.1918
  杭州市 余杭区 五常 西溪北苑 文一西路899号 30.2851 120.0392
  杭州市 萧山区 北干 山北新苑 金城路450号 30.1826 120.2668
  上海市 徐汇区 田林 田林十村 田林路65弄 31.1782 121.4231
  上海市 徐汇区 徐家汇 徐家汇公园 肇嘉浜路889号 31.1985 121.4432
  上海市 静安区 大宁 大宁瑞仕花园 平型关路801弄 31.2768 121.4625
  上海市 浦东新区 张江 玉兰香苑 益江路126弄 31.1902 121.6189
  成都市 高新区 大源 南城都汇 益州大道中段199号 30.5719 104.0452
  成都市 锦江区 春熙路 春熙路步行街 春熙路8号 30.6555 104.0779
  南京市 玄武区 锁金村 锁金三村 龙蟠路171号 32.0812 118.8119`
  .trim()
  .split('\n')
  .map((line, index): KnownPlace => {
    // Single spaces divide the seven columns, so no field may contain one. The id comes from the
    // row's position: the first row is place-1, and a row put in front would renumber the rest.
    const [cityName = '', areaName = '', townName = '', name = '', address = '', lat, lng] = line.trim().split(' ')
    return { id: `place-${index + 1}`, name, address, cityName, areaName, townName, lat: Number(lat), lng: Number(lng) }
  })

/** Of cities with a single district the map knows the centre alone. */
const centres = Object.entries(cityDetails)
  .filter(([, { areas }]) => areas.length === 1)
  .map(([cityName, { id, lat, lng, areas }]): KnownPlace => {
    // The centre borrows the city's own id and the names of its only district.
    const [, areaName, townName] = areas[0]!
    return { id, name: cityName, address: '人民路1号', cityName, areaName, townName, lat, lng }
  })

/**
 * A community hides the table's row of the same name, so an estate that has been added does not
 * show up twice. Only names are compared, not cities.
 */
function allPlaces(store: Store): KnownPlace[] {
  const communities = store.houses.communities.all()
  return [...communities, ...others.filter(({ name }) => !communities.some(known => known.name === name)), ...centres]
}

/**
 * Sorts a copy, so the caller's list keeps its order.
 */
const nearestFirst = (places: KnownPlace[], from: Position) =>
  places.toSorted((one, other) => distance(from, one) - distance(from, other))

/** Further away than this, in kilometres, the map knows nothing. */
const REACH = 80

/**
 * As the list is sorted, find gives either the nearest place or, when even that is more than 80 km
 * away, undefined.
 */
export const placeAt = (store: Store, position: Position): KnownPlace | undefined =>
  nearestFirst(allPlaces(store), position).find(place => distance(position, place) <= REACH)

/**
 * The keyword may stand in the name or the address, and an empty one matches everything. Without
 * near, communities come first, then the table, then the centres.
 */
export function placesNamed(store: Store, keyword: string, cityName?: string, near?: Position): KnownPlace[] {
  const found = allPlaces(store).filter(
    place => (!cityName || place.cityName === cityName) && `${place.name} ${place.address}`.includes(keyword),
  )
  // There, any estate can be found.
  const centre = centres.find(place => place.cityName === cityName)
  // In a city known by its centre alone, an unmatched keyword comes back as a place of that name
  // at the centre. Without a cityName there is no centre, and the result stays empty.
  if (!found.length && centre) return [{ ...centre, name: keyword }]
  // Sorting comes before the cut to ten, so the nearest are the ones kept.
  return (near ? nearestFirst(found, near) : found).slice(0, 10)
}
