/*
 * Turns a table of places into the communities of a city, as many parts of each as are asked for.
 * The ids of areas and towns are looked up by name in `cityDetails`, so the names in the table
 * must be spelled as they are there. Community ids come from the position in the table, which
 * means that a place inserted in the middle renumbers those after it.
 */
import { cityDetails } from '../../../core/places'
import type { Community } from '../model'

/** By city: name, area, town, street, latitude and longitude. */
const places: Record<string, [name: string, area: string, town: string, address: string, lat: number, lng: number][]> =
  {
    杭州市: [
      ['翠苑三区', '西湖区', '翠苑', '文一路118号', 30.2849, 120.1196],
      ['文鼎苑', '西湖区', '文新', '文二西路689号', 30.2925, 120.1085],
      ['古荡新村西区', '西湖区', '古荡', '文二路385号', 30.2758, 120.1149],
      ['都市水乡', '西湖区', '三墩', '古墩路1088号', 30.3105, 120.0985],
      ['大关南九苑', '拱墅区', '大关', '大关路156号', 30.3021, 120.1557],
      ['朝晖六区', '拱墅区', '武林', '朝晖路203号', 30.2861, 120.1626],
      ['祥符嘉苑', '拱墅区', '祥符', '祥园路77号', 30.3268, 120.1215],
      ['五常乐居', '余杭区', '五常', '五常大道196号', 30.2742, 120.0428],
      ['仓前梦想苑', '余杭区', '仓前', '良睦路1399号', 30.2868, 119.9978],
      ['滨盛家园', '滨江区', '长河', '滨盛路2156号', 30.2031, 120.2042],
      ['西兴怡和苑', '滨江区', '西兴', '滨康路388号', 30.1862, 120.2181],
      ['浦沿听涛苑', '滨江区', '浦沿', '浦沿路521号', 30.1684, 120.1533],
      ['景芳六区', '上城区', '四季青', '景芳路65号', 30.2577, 120.2078],
      ['九堡格林苑', '上城区', '九堡', '九环路41号', 30.3062, 120.2601],
    ],
    上海市: [
      ['康健欣苑', '徐汇区', '漕河泾', '桂林西街85弄', 31.1692, 121.4129],
      ['田林十三村', '徐汇区', '田林', '田林路142号', 31.1758, 121.4198],
      ['七宝静安新城', '闵行区', '七宝', '漕宝路1467弄', 31.1561, 121.3579],
      ['绿梅三村', '闵行区', '莘庄', '莘松路300弄', 31.1128, 121.3789],
      ['张江汤臣苑', '浦东新区', '张江', '晨晖路825弄', 31.2041, 121.5938],
    ],
    成都市: [
      ['锦城苑', '高新区', '金融城', '天府大道北段1488号', 30.5847, 104.0589],
      ['天府怡苑', '高新区', '天府三街', '天府三街218号', 30.5486, 104.0652],
      ['桐梓林欧城', '武侯区', '桐梓林', '桐梓林北路12号', 30.6172, 104.0631],
      ['万年场东苑', '成华区', '万年场', '双庆路51号', 30.6581, 104.1139],
    ],
    南京市: [
      ['龙江阳光广场', '鼓楼区', '龙江', '龙园西路58号', 32.0631, 118.7442],
      ['湖南路丁家桥小区', '鼓楼区', '湖南路', '丁家桥87号', 32.0754, 118.7836],
      ['兴隆云锦苑', '建邺区', '兴隆', '兴隆大街188号', 32.0172, 118.7421],
    ],
  }

/**
 * Each city in `places` needs its code here. Without one the ids would begin with "undefined", and
 * the types wouldn't complain.
 */
const codes: Record<string, string> = { 杭州市: 'hz', 上海市: 'sh', 成都市: 'cd', 南京市: 'nj' }

/** Several parts of each community, where more houses have to find a place. */
const parts = ['', '东苑', '西苑', '南苑', '北苑', '一期', '二期', '三期']

/**
 * Parts of the same place stand next to each other, which matters to callers that choose by index.
 * With one part 杭州市 yields 14 communities; with eight, the first eight all belong to 翠苑三区. A count
 * above eight adds nothing.
 */
export function communitiesOf(cityName: string, partCount: number): Community[] {
  const city = cityDetails[cityName]!
  return places[cityName]!.flatMap(([name, areaName, townName, address, lat, lng], index) => {
    // An area that `cityDetails` doesn't have throws here, when the missing entry is taken apart.
    const [areaId, , towns] = city.areas.find(([, area]) => area === areaName)!
    // Towns are numbered from 1 in the order of the list. An unknown town doesn't throw: `indexOf`
    // gives -1 and the id ends in "-0".
    const townId = `${areaId}-${towns.split(' ').indexOf(townName) + 1}`
    // The first part keeps the plain name and id, such as "hz1". The fourth is "hz1p4", 翠苑三区南苑,
    // moved north by 3 × 0.0021 to 30.2912 and, as 3 % 3 is 0, not moved east.
    return parts.slice(0, partCount).map((part, number): Community => ({
      id: `${codes[cityName]}${index + 1}${number ? `p${number + 1}` : ''}`,
      name: name + part,
      address,
      cityId: city.id,
      cityName,
      areaId,
      areaName,
      townId,
      townName,
      lat: lat + number * 0.0021,
      lng: lng + (number % 3) * 0.0024,
    }))
  })
}
