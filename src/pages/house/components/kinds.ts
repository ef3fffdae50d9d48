/*
 * Gathers what differs between whole, shared and centralized houses in one object per kind, so
 * that a detail page can pick its kind once by name and then treat all houses alike. The endpoints
 * of a kind load the record, and its `pictures` function then expects a record of that same kind,
 * since each reads other picture lists.
 */
import { HouseType } from '@/areas/houses/codes'
import { houseCentralizedRoomView, houseCentralizedRoomViews } from '@/areas/houses/api/projects'
import {
  getWholeHouseData,
  getWholeHouseDatas,
  houseShareViewRoom,
  houseShareViewRooms,
  type ByHouse,
  type PartnerView,
} from '@/areas/houses/api/houses'
import type { HousePicture } from '@/areas/houses/api/board'
import type { HouseView } from '@/areas/houses/api/view'
import { inPictureOrder, withoutCertificates } from '@/areas/houses/rules/pictures'
import type { Mark } from '@/core/marks'
import type { QueryOf } from '@/core/navigation'
import type { Endpoint } from '@/core/endpoint'

/** What tells the details of the kinds of houses apart. */
export interface HouseKind {
  view: Endpoint<ByHouse, HouseView>
  /** As its partners see it. */
  partnerView: Endpoint<PartnerView, HouseView>
  /** Whose houses a person may change. */
  resMark: Mark
  /** The company's settings for such houses. */
  moduleMark: string
  /** The label for the end of a lease. */
  leaves: '到期' | '搬出'
  pictures: (house: HouseView) => HousePicture[]
  /** The list of houses that it belongs to. */
  listQuery: (pageType: string | undefined) => QueryOf<'pages/house/index/index'>
}

const centralized: HouseKind = {
  view: houseCentralizedRoomView,
  partnerView: houseCentralizedRoomViews,
  resMark: 'mk_house_centralized',
  moduleMark: 'house.centralized',
  leaves: '搬出',
  // A room's own pictures replace those of its type, but the project's are added either way. With
  // no room pictures, 3 of the type and 2 of the project, 5 go into the filter for certificates.
  pictures: house =>
    withoutCertificates([
      ...(house.roomPicList.length ? house.roomPicList : house.roomTypePicList),
      ...house.projectPicList,
    ]),
  // Ignores the page type: the list of centralized houses is found by its house type instead.
  listQuery: () => ({ houseType: HouseType.centralized }),
}

const whole: HouseKind = {
  view: getWholeHouseData,
  partnerView: getWholeHouseDatas,
  resMark: 'mk_house_decentralized',
  moduleMark: 'house.whole',
  leaves: '到期',
  pictures: house => inPictureOrder(house.picList),
  listQuery: pageType => ({ pageType }),
}

const shared: HouseKind = {
  view: houseShareViewRoom,
  partnerView: houseShareViewRooms,
  resMark: 'mk_house_decentralized',
  moduleMark: 'house.share',
  leaves: '搬出',
  pictures: house => withoutCertificates(house.roomPicList),
  listQuery: pageType => ({ pageType }),
}

/**
 * The shorthand makes the names of the constants the keys, so renaming one changes which name
 * `houseKind` accepts.
 */
const kinds = new Map<string | undefined, HouseKind>(Object.entries({ whole, shared, centralized }))

/**
 * A missing or unknown name gives the whole house, so callers always get a kind.
 */
export const houseKind = (name: string | undefined): HouseKind => kinds.get(name) ?? whole
