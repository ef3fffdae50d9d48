/*
 * Turns a room into what the boards and lists show of it. The cell gathers the state, contract,
 * lock, meters and open work orders, and the row takes that cell and adds the address, people,
 * prices and cover. All of it is worked out from the store on each call, which makes a room costly
 * to show and is a reason to cut out the page beforehand. Phone numbers pass through a function
 * that knows who is looking.
 */
import { WaterKind } from '@/areas/meters/codes'
import { OrderStatus } from '@/areas/workOrders/codes'
import { TenantStatus } from '@/areas/tenantContracts/codes'
import { MediaType, RoomStatus } from '@/areas/houses/codes'
import type { CoverPicture, HousePicture, HouseRow, RoomCell } from '@/areas/houses/api/board'
import { getOptionLabel } from '@/core/options'
import type { Context } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { currentContract, tenantStatus } from '../tenantContracts/actions'
import { residentWithoutContract } from '../checkIns/actions'
import { contactOf, customerOf } from '../people/customers'
import { heldOwnerContract } from '../ownerContracts/state'
import { phoneFor } from '../people/phones'
import { openReservations } from '../reservations/actions'
import { nameOfDepartment } from '../accounts/departments'
import { dictionaryEntries } from '../../core/dictionaries'
import { filesByIds } from '../../core/files'
import type { Picture, Room } from './model'
import { addressOf, basePriceFor, communityOf, fullNameOf, isHome, isLettable } from './rooms'
import { vacancySign } from './seed/pictures'
import { lockOf } from './roomLock'
import { isBooked, openBills, renterRemainingDays, statusOf, vacantDays } from './state'
import { staffOf } from './staff'
import { doorLockOf } from '../locks/doors'
import { meterOf } from '../meters/lists'

/**
 * The one orientation whose label is not taken from the options.
 */
const THROUGH = 5
/** The choice is called "南北"; of a house it is said more warmly. */
const orientationName = (orientation: number) =>
  orientation === THROUGH ? '南北通透' : getOptionLabel('orientationData', orientation)

/**
 * Read once when the module loads, not for each room.
 */
const levels = dictionaryEntries('roomLevel')
/**
 * A room whose level is not in the dictionary has no level name.
 */
export const levelName = ({ levelId }: Room) => levels.find(({ id }) => id === levelId)?.name

/**
 * A picture whose file is not found is left out, but the others keep their numbers: if the second
 * of three is gone, the rest have 1 and 3.
 */
export const picturesOf = (store: Store, pictures: readonly Picture[]): HousePicture[] =>
  pictures.flatMap(({ fileId, kind }, index) =>
    filesByIds(store, [fileId]).map((file): HousePicture => {
      // Goes by the file's extension; a file without one counts as a picture.
      const isVideo = ['mp4', 'avi', 'mov'].includes(file.fileExt ?? '')
      const { origin } = file
      // There are no reduced sizes, so both smaller ones point to the original.
      return {
        ...file,
        subBizType: kind,
        orderIndex: index + 1,
        fileType: isVideo ? MediaType.video : MediaType.picture,
        middle: origin,
        small: origin,
        ...(isVideo && { videoUrl: origin }),
      }
    }),
  )

export function coverOf(store: Store, room: Room): CoverPicture | undefined {
  const type = store.houses.roomTypes.get(room.roomTypeId)
  // The room's own pictures come before those of its type. Cutting down to one before the lookup
  // means that a single file is fetched. If that one is missing there is no cover, even when
  // others follow.
  const [first] = picturesOf(store, [...room.pictures, ...(type?.pictures ?? [])].slice(0, 1))
  return first && { fileType: first.fileType, fileUrl: first.origin, small: first.small }
}

export function toCell({ store }: Context, room: Room): RoomCell {
  const { home } = room
  const status = statusOf(store, room)
  // A room may be occupied under a contract or by a check-in without one; the two are looked up
  // separately because the cell reports them in different fields.
  const contract = currentContract(store, room.id)
  const resident = residentWithoutContract(store, room.id)
  // The contract goes before the check-in when it comes to whose customer is shown. An empty room
  // has neither and so no customer.
  const customer = (contract ?? resident) ? customerOf(store, (contract ?? resident)!) : undefined
  const days = vacantDays(store, room)
  // True while at least one order of that kind has a status below done. This relies on the
  // statuses being numbered in the order of the work, with done and whatever follows it at the
  // end.
  const undone = (kind: string) =>
    flag(store.workOrders.by('room', room.id).some(order => order.kind === kind && order.status < OrderStatus.done))
  // The vacancy sign appears just for vacant rooms that can be let; others get no icon, whatever
  // their number of vacant days.
  return {
    houseId: room.id,
    housePid: home.id,
    houseType: home.houseType,
    rentalMode: home.rentalMode,
    roomName: room.name,
    fullRoomName: fullNameOf(room),
    doorplate: home.doorplate,
    status,
    isLocked: flag(lockOf(store, room)),
    isBook: flag(isBooked(store, room)),
    actualPrice: room.price,
    vacantDays: days,
    renterRemainingDays: renterRemainingDays(store, room),
    contractStatus: contract && tenantStatus(store, contract),
    isBillOverdue: flag(openBills(store, room.id).isOverdue),
    checkInInfo: resident && { houseCheckInId: resident.id },
    gender: customer?.gender,
    renterContract: contract && customer && { customerType: customer.type },
    doorLock: doorLockOf(store, room.id),
    electricMeter: meterOf(store, room.id),
    waterMeter: meterOf(store, room.id, WaterKind.cold),
    isRepairUndone: undone('repair'),
    isCleanUndone: undone('clean'),
    isDistributionUndone: undone('distribution'),
    forewarningIcon: status === RoomStatus.vacant && isLettable(room) ? vacancySign(days) : undefined,
  }
}

export function toRow(context: Context, room: Room): HouseRow {
  const { store, me } = context
  const { home } = room
  // A house of another company is a partner's. Its contract and reservation are not looked up for
  // the row, so the renter's and booker's names and phones and the end of the owner's contract
  // stay empty.
  const isPartners = home.tenantId !== me.enterprise.tenantId
  const { name: communityName, areaName, cityName } = communityOf(store, home)
  const contract = isPartners ? undefined : currentContract(store, room.id)
  const tenant = contract && contactOf(customerOf(store, contract))
  // Of several open reservations the first one gives the booker.
  const reservation = isPartners ? undefined : openReservations(store, room.id)[0]
  const booker = reservation && customerOf(store, reservation)
  // Used twice below: on the row itself and inside its renter contract, so both places agree.
  const renter = {
    renterName: tenant?.name,
    renterPhone: tenant && phoneFor(me, 'tenant', tenant.phone),
    renterBeginTime: contract?.begin,
    renterEndTime: contract?.end,
  }
  // Taken out of the cell so that it can be put back together with the renter's details, and only
  // where there is one.
  const { renterContract, ...cell } = toCell(context, room)
  return {
    ...cell,
    ...renter,
    renterContract: renterContract && { ...renterContract, ...renter },
    fullAddress: addressOf(store, room),
    houseAlias: home.alias,
    communityName,
    areaName,
    cityName,
    deptId: home.deptId,
    deptName: nameOfDepartment(store, home.deptId),
    maintainerId: home.maintainerId,
    maintainerName: staffOf(store, home.maintainerId).name,
    basePrice: basePriceFor(context, room),
    bookName: booker?.name,
    bookPhone: booker && phoneFor(me, 'reservation', booker.phone),
    coverPicture: coverOf(store, room),
    room: room.room,
    livingRoom: room.livingRoom,
    toilet: room.toilet,
    houseArea: room.area,
    orientationName: orientationName(room.orientation),
    currentFloor: home.floor,
    totalFloor: home.floors,
    tagList: room.tags,
    genderRequire: room.genderRequire,
    roomLevelName: isHome(room) ? undefined : levelName(room),
    roomTypeName: store.houses.roomTypes.get(room.roomTypeId)?.name,
    hbizOwnerEndTime: isPartners ? undefined : heldOwnerContract(store, home.id)?.end,
    apartmentName: store.accounts.enterprises.find(({ tenantId }) => tenantId === home.tenantId)?.name,
    isCooperation: flag(isPartners),
    isContractBeExpired: flag(contract && tenantStatus(store, contract) === TenantStatus.expired),
  }
}
