/*
 * Answers the requests that read one room or home: full details, a short summary, names, fees,
 * goods, property papers and broadband. Each handler takes an id from the request, finds the room
 * through the context and hands it to a builder. Full details have two ways in: open checks that
 * the user may see the room, while openAsPartner skips that check and asks viewOf for the reduced
 * view. The summary is put together here from the current contract, the stay and the owner's
 * contract. Nothing in these handlers changes the store.
 */
import { listHouseCoupon } from '@/areas/coupons/api'
import { houseMark } from '@/areas/houses/rules/rights'
import { WaterKind } from '@/areas/meters/codes'
import { houseCentralizedRoomView, houseCentralizedRoomViews } from '@/areas/houses/api/projects'
import {
  checkRentedRoomPermission,
  getHouseAssetsDict,
  getOtherExpenses,
  getPropertyInfo,
  getRoomDetail,
  getRoomNameListById,
  getWholeHouseData,
  getWholeHouseDatas,
  housePopRoom,
  houseShareView,
  houseShareViewRoom,
  houseShareViewRooms,
  isAllowRentedDevice,
  listPayPeriodOtherFee,
  viewByHouseId,
} from '@/areas/houses/api/houses'
import type { HouseView, RoomStay, RoomSummary } from '@/areas/houses/api/view'
import { HouseType } from '@/areas/houses/codes'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import { residentWithoutContract } from '../checkIns/actions'
import { currentContract } from '../tenantContracts/actions'
import { customerOf } from '../people/customers'
import { latestOwnerContract } from '../ownerContracts/state'
import { phoneFor } from '../people/phones'
import type { Room } from './model'
import {
  addressOf,
  addressOfHome,
  basePriceFor,
  communityOf,
  findHome,
  findRoom,
  partnerRooms,
  visibleTo,
} from './rooms'
import { lockedTypeOf } from './roomLock'
import { isOccupied, statusOf } from './state'
import { goodsCounts } from '../goods/state'
import { parentOf, viewOf } from './view'
import { rentSchemes } from './pricing'
import type { CheckIn } from '../checkIns/model'
import { doorLockOf } from '../locks/doors'
import { meterOf } from '../meters/lists'
import type { TenantContract } from '../tenantContracts/model'

/** Whoever works elsewhere sees the empty houses, and those to which a work order has sent them. */
const maySee = ({ store, me }: Context, room: Room) =>
  visibleTo(store, me)(room) ||
  !isOccupied(statusOf(store, room)) ||
  store.workOrders.by('room', room.id).some(({ dispatch }) => dispatch?.handler === me.employee.empId)

/**
 * The id may be a home's as well as a room's, since houseShareView passes its housePid here. The
 * check runs before the view is built, so a refused user costs no lookups beyond it.
 */
function open(context: Context, id: string): HouseView {
  const room = findRoom(context, id)
  return maySee(context, room) ? viewOf(context, room) : fail('暂无此房源查看权限')
}

/** A partner's house, or one's own as partners see it. */
function openAsPartner(context: Context, id: string): HouseView {
  // Partners' rooms are searched first and findRoom is the fallback, so one's own house can be
  // previewed. Either way the view is the reduced one.
  const room = partnerRooms(context).find(candidate => candidate.id === id) ?? findRoom(context, id)
  return viewOf(context, room, { asPartner: true })
}

function stayOf({ store, me }: Context, record: TenantContract | CheckIn): RoomStay {
  const { name, phone } = customerOf(store, record)
  // The two kinds of record are told apart by this key alone. A check-in that gained a roomIds
  // field would be taken for a contract and lose its houseCheckIn names.
  const isContract = 'roomIds' in record
  // The kind of record goes along with the user, so phone numbers of contract tenants and of
  // people who only stay can be shown under different rules.
  const shown = phoneFor(me, isContract ? 'tenant' : 'checkIn', phone)
  if (!isContract) {
    const { begin, end, periodMonth } = record
    return {
      houseCheckInName: name,
      houseCheckInPhone: shown,
      houseCheckInBeginTime: begin,
      houseCheckInEndTime: end,
      periodMonth,
    }
  }
  // A contract fills the renter fields and adds the deposit and its months, which the result for a
  // stay doesn't have.
  const { begin, end, depositMonth, periodMonth, deposit } = record
  return {
    renterName: name,
    renterPhone: shown,
    renterBeginTime: begin,
    renterEndTime: end,
    depositMonth,
    periodMonth,
    deposit,
  }
}

function ownerOf({ store, me }: Context, room: Room): RoomSummary['ownerContract'] {
  // The owner's contract hangs on the home, so every room of a home gives the same one. This asks
  // for the latest, whereas the rent comparison in tenancyOf asks for the held one; the two need
  // not agree.
  const contract = latestOwnerContract(store, room.home.id)
  if (!contract) return undefined
  const { name, phone, managerName, managerPhone } = customerOf(store, contract)
  const { id, begin, end, depositMonth, periodMonth, deposit, mode } = contract
  return {
    contractId: id,
    name,
    phone: phoneFor(me, 'owner', phone),
    managerName,
    managerPhone: phoneFor(me, 'owner', managerPhone),
    beginTime: begin,
    endTime: end,
    depositMonth,
    periodMonth,
    deposit,
    ownerContractMode: mode,
  }
}

function summaryOf(context: Context, room: Room): RoomSummary {
  const { store } = context
  const { home } = room
  // Contract and stay are looked up separately, and each part of the summary is undefined when its
  // record is missing.
  const contract = currentContract(store, room.id)
  const resident = residentWithoutContract(store, room.id)
  const { cityName, areaName } = communityOf(store, home)
  // id and houseId both carry the room's id; the home's is in housePid. houseInfo is left out for
  // a whole house, which has no parent to describe. The same lookup serves both meters: without a
  // kind it gives the electric one, with WaterKind.cold the water meter.
  return {
    id: room.id,
    houseId: room.id,
    housePid: home.id,
    houseType: home.houseType,
    renrentalMode: home.rentalMode,
    fullAddress: addressOf(store, room),
    cityName,
    areaName,
    houseInfo: home.houseType === HouseType.whole ? undefined : parentOf(store, room),
    deptId: home.deptId,
    maintainerId: home.maintainerId,
    lockedType: lockedTypeOf(store, room),
    renterContract: contract && {
      ...stayOf(context, contract),
      renterContractId: contract.id,
      renterContractMainId: contract.id,
      renterModelType: contract.modelType,
      customerType: customerOf(store, contract).type,
    },
    checkInInfo: resident && { ...stayOf(context, resident), houseCheckInId: resident.id },
    ownerContract: ownerOf(context, room),
    doorLock: doorLockOf(store, room.id),
    electricMeter: meterOf(store, room.id),
    waterMeter: meterOf(store, room.id, WaterKind.cold),
  }
}

/**
 * The first four requests differ in name and in which id they send, but share open; the next three
 * share openAsPartner. A change to either helper therefore reaches all of its requests.
 */
export const viewHandlers = [
  answer(getWholeHouseData, ({ houseId }, context) => open(context, houseId)),
  answer(houseShareView, ({ housePid }, context) => open(context, housePid)),
  answer(houseShareViewRoom, ({ houseId }, context) => open(context, houseId)),
  answer(houseCentralizedRoomView, ({ houseId }, context) => open(context, houseId)),
  answer(getWholeHouseDatas, ({ houseId }, context) => openAsPartner(context, houseId)),
  answer(houseShareViewRooms, ({ houseId }, context) => openAsPartner(context, houseId)),
  answer(houseCentralizedRoomViews, ({ houseId }, context) => openAsPartner(context, houseId)),
  /** What somebody sees who was sent a link. */
  answer(getRoomDetail, ({ id }, context) =>
    viewOf(context, context.store.houses.rooms.get(id) ?? fail('房源不存在或已删除', 404), { asPartner: true }),
  ),

  answer(housePopRoom, ({ houseId }, context) => summaryOf(context, findRoom(context, houseId))),
  answer(getRoomNameListById, ({ houseId }, context) =>
    findHome(context, houseId).rooms.map(({ id, name }) => ({ id, name })),
  ),
  answer(checkRentedRoomPermission, ({ id }, context) => flag(maySee(context, findRoom(context, id)))),
  answer(isAllowRentedDevice, () => true),

  answer(listPayPeriodOtherFee, ({ id }, context) => {
    // The room is kept because it is needed twice: for its schemes and for the base price, which
    // depends on who asks.
    const room = findRoom(context, id)
    return rentSchemes(room, basePriceFor(context, room))
  }),
  answer(getOtherExpenses, ({ houseId }, context) => ({
    otherExpenses: findRoom(context, houseId).terms.otherExpenses,
  })),
  /** The company has issued none. */
  answer(listHouseCoupon, () => []),
  answer(getHouseAssetsDict, ({ houseId }, context) =>
    goodsCounts(context.store, houseId ? findRoom(context, houseId).id : ''),
  ),

  answer(getPropertyInfo, ({ id }, context) => {
    const { home } = findRoom(context, id)
    // houseMark may give one mark or several; flat makes a single list of them and the owner
    // contract's mark. The check has to stay ahead of the return, as the property data goes out
    // whole.
    requireRight(context, [houseMark('property', home), 'mk_contract_owner_tjht' as const].flat())
    // The id comes last so that the home's own id wins over one in the property data.
    return { ...home.property, id: home.id }
  }),
  answer(viewByHouseId, ({ housePid, houseId }, context) => {
    // With || an empty housePid also gives way to houseId, which ?? would not do.
    const { home } = findRoom(context, housePid || houseId)
    const { id, broadband } = home
    // Without broadband the answer is undefined. Otherwise id and houseId are both the home's,
    // whichever id was sent.
    return broadband && { ...broadband, id, houseId: id, fullAddress: addressOfHome(context.store, home) }
  }),
]
