/*
 * Builds the full detail of a room by joining it with its home, community, room type, project,
 * staff and devices. viewOf looks up the shared records first and then fills one flat object, in
 * which later keys replace earlier ones. Status, vacant days and the date from which it is free
 * are worked out at each call, not stored. One switch, asPartner, decides which parts are blanked
 * or left out for another company, so a new internal field needs a look at that switch too.
 */
import { RentalMode } from '@/areas/houses/codes'
import type { HouseView, ParentHouse } from '@/areas/houses/api/view'
import type { Context } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { nameOfDepartment } from '../accounts/departments'
import { picturesOf } from './cells'
import type { Room } from './model'
import { addressOf, addressOfHome, communityOf, isHome, maySeeBasePrice } from './rooms'
import { auditOf } from './places'
import { storedPrices } from './pricing'
import { availableFrom } from './sorting'
import { staffOf } from './staff'
import { lockedTypeOf } from './roomLock'
import { statusOf, vacantDays } from './state'
import { noTenancy, tenancyOf } from './tenancy'
import { goodsOf } from '../goods/state'
import { openTaskOf, toInspector } from '../inspections/state'
import { meterOf } from '../meters/lists'
import { doorLockOf } from '../locks/doors'

/**
 * Describes the home that a room belongs to, whichever of its rooms is passed in. The place comes
 * from the community, the rest from the home itself. A home without a filing gets an empty
 * checkCode.
 */
export function parentOf(store: Store, { home }: Room): ParentHouse {
  const { cityName, areaName, lat, lng } = communityOf(store, home)
  return {
    id: home.id,
    lat,
    lng,
    cityName,
    areaName,
    communityId: home.communityId,
    deptId: home.deptId,
    maintainerId: home.maintainerId,
    houseAlias: home.alias,
    checkCode: home.filing?.checkCode ?? '',
    pubFullAddress: addressOfHome(store, home),
  }
}

/** All that a detail shows of a house, a room or a public area; of a partner's house only what is offered. */
export function viewOf(context: Context, room: Room, { asPartner = false } = {}): HouseView {
  const { store, visitor } = context
  const { home } = room
  const { houses, accounts } = store
  const community = communityOf(store, home)
  // All rooms of the home are needed, not just the one shown: tenancyOf sums their rents, and
  // roomList names each with its status.
  const rooms = houses.rooms.by('home', home.id)
  // A room may have no type and a home no project. Both can be undefined from here on, so each
  // later read needs its ?. or a fallback.
  const type = houses.roomTypes.get(room.roomTypeId)
  const project = houses.projects.get(home.projectId)
  const maintainer = staffOf(store, home.maintainerId)
  // The inspector's fields are spread into the view and also form the one entry of inspectorList,
  // which stays empty when the home has no inspectorId.
  const inspector = toInspector(store, { empId: home.inspectorId, phone: home.inspectorPhone })
  // The same list goes out twice, as picList and as roomPicList. Pictures of the room type and the
  // project are kept apart from it.
  const pictures = picturesOf(store, room.pictures)
  const roomTypePicList = picturesOf(store, type?.pictures ?? [])
  // The order of the spreads matters. Accounts and filing come first, so the named fields below
  // win over keys they share. In a home without a project, a room's own checkCode replaces the one
  // from the filing; the home itself keeps the filing's. isHaveElevator must follow the fittings,
  // or their raw value would stand instead of the flag. A userLimit of 0 is left out. A home let
  // as a whole has an empty roomList, and the home's own record there has an empty pubFullAddress.
  return {
    ...(asPartner
      ? {}
      : { ...home.accounts, ...home.filing, ...(!isHome(room) && !home.projectId && { checkCode: room.checkCode }) }),
    ...home.fittings,
    isHaveElevator: flag(home.fittings.isHaveElevator),
    id: room.id,
    housePid: home.id,
    houseType: home.houseType,
    rentalMode: home.rentalMode,
    isCooperation: flag(asPartner),
    apartmentName:
      home.tenantId === visitor?.enterprise.tenantId
        ? undefined
        : accounts.enterprises.find(({ tenantId }) => tenantId === home.tenantId)?.name,
    houseInfo: parentOf(store, room),

    fullAddress: addressOf(store, room),
    pubFullAddress: isHome(room) && home.rentalMode === RentalMode.whole ? '' : addressOfHome(store, home),
    cityId: community.cityId,
    cityName: community.cityName,
    areaName: community.areaName,
    communityId: community.id,
    communityName: community.name,
    communityInfo: auditOf(community),
    buildingNo: home.buildingNo,
    unit: home.unit,
    doorplate: home.doorplate,
    roomName: room.name,
    houseAlias: home.alias,
    currentFloor: home.floor,
    totalFloor: home.floors,
    lat: community.lat,
    lng: community.lng,
    buildingProjectId: project?.id,
    projectName: project?.name,
    buildingInfoId: home.buildingId,

    deptId: home.deptId,
    deptName: nameOfDepartment(store, home.deptId),
    maintainerId: home.maintainerId,
    maintainerName: maintainer.name,
    maintainerPhone: maintainer.phone,
    ...inspector,
    inspectorList: home.inspectorId ? [inspector] : [],

    room: room.room,
    livingRoom: room.livingRoom,
    kitchen: room.kitchen,
    toilet: room.toilet,
    houseArea: room.area,
    houseInnerArea: room.innerArea,
    orientation: room.orientation,
    decorationTypeId: room.decorationTypeId,
    initDecorationTypeId: room.initDecorationTypeId,
    propertyFees: room.propertyFees,
    tagList: room.tags,
    lableList: asPartner ? [] : (room.labels ?? []),
    receptionRequireIdList: room.requirementIds,
    genderRequire: room.genderRequire,
    userLimit: room.userLimit || undefined,
    isShortRent: flag(room.isShortRent),
    viewType: room.viewType,
    avaliableDate: availableFrom(store, room),
    firstAvaliableDate: room.firstAvailableDate,
    roomLevel: room.levelId ?? '',
    roomTypeId: type?.id,
    title: room.title ?? '',
    promotionDesc: room.description,
    comment: asPartner ? '' : room.comment,
    remindContent: asPartner ? '' : room.reminder,
    publicRemindContent: asPartner ? '' : home.reminder,
    goodsList: goodsOf(store, room.id),

    actualPrice: room.price,
    otherExpenses: room.terms.otherExpenses,
    ...storedPrices(room, !asPartner && maySeeBasePrice(context, room)),
    picList: pictures,
    roomPicList: pictures,
    roomTypePicList,
    projectPicList: picturesOf(store, project?.pictures ?? []),
    vrUrl: room.vrUrl,
    roomTypeVrUrl: type?.details.vrUrl ?? '',

    status: statusOf(store, room),
    vacantDays: vacantDays(store, room),
    lockedType: lockedTypeOf(store, room),
    ...(asPartner ? noTenancy : tenancyOf(context, room, rooms)),
    isInspectionUndone: flag(!asPartner && openTaskOf(store, home.id)),
    isNotPubElectricAllocation: flag(room.isOutOfPublicElectricity),

    roomList:
      home.rentalMode === RentalMode.whole
        ? []
        : rooms.map(other => ({
            id: other.id,
            roomName: other.name,
            status: statusOf(store, other),
          })),
    isBindSmartDevice: flag(doorLockOf(store, room.id) ?? meterOf(store, room.id)),
    doorLock: asPartner ? undefined : doorLockOf(store, room.id),
  }
}
