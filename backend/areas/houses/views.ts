import type { PartnerView } from '../../../src/areas/houses/api/houses'
import type { HouseView, RoomStay, RoomSummary } from '../../../src/areas/houses/api/view'
import { fail, type Context, type Handlers } from '../../context'
import { flag } from '../../queries'
import { residentWithoutContract } from '../checkIns/actions'
import { currentContract } from '../tenantContracts/actions'
import { customerOf } from '../people/customers'
import { doorLockOf, meterOf } from '../business/devices'
import type { CheckIn, TenantContract } from '../business/model'
import { latestOwnerContract } from '../ownerContracts/actions'
import { phoneFor } from '../people/phones'
import { dictionaryEntries } from '../../core/dictionaries'
import type { Room } from './model'
import {
  addressOf,
  communityOf,
  findHome,
  findRoom,
  findToChange,
  partnerRooms,
  visibleTo,
  type MarkPair,
} from './rooms'
import { isOccupied, lockOf, statusOf } from './state'
import { staffOf } from './staff'
import { goodsOf, parentOf, rentSchemes, viewOf } from './view'

/** Whoever works elsewhere sees the empty houses only. */
const maySee = ({ store, me }: Context, room: Room) => visibleTo(store, me)(room) || !isOccupied(statusOf(store, room))

function open(context: Context, id: string): HouseView {
  const room = findRoom(context, id)
  return maySee(context, room) ? viewOf(context, room) : fail('暂无此房源查看权限')
}

/** A partner's house, or one's own as partners see it. */
function openAsPartner(context: Context, id: string): HouseView {
  const room = partnerRooms(context).find(candidate => candidate.id === id) ?? findRoom(context, id)
  return viewOf(context, room, { asPartner: true })
}

function stayOf({ store, me }: Context, record: TenantContract | CheckIn): RoomStay {
  const { name, phone } = customerOf(store, record)
  const isContract = 'roomIds' in record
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
  const contract = currentContract(store, room.id)
  const resident = residentWithoutContract(store, room.id)
  const { cityName, areaName } = communityOf(store, home)
  return {
    id: room.id,
    houseId: room.id,
    housePid: home.id,
    houseType: home.houseType,
    renrentalMode: home.rentalMode,
    fullAddress: addressOf(store, room),
    cityName,
    areaName,
    houseInfo: parentOf(store, room),
    deptId: home.deptId,
    maintainerId: home.maintainerId,
    maintainerName: staffOf(store, home.maintainerId).name,
    houseAlias: home.alias,
    actualPrice: room.price,
    basePrice: room.basePrice,
    lockedType: flag(lockOf(store, room)),
    buildingInfoId: home.buildingId,
    remindContent: room.reminder,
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
    waterMeter: meterOf(store, room.id, 1),
  }
}

const propertyMarks: MarkPair = ['mk_house_index_bjfy', 'mk_house_centralized_bjfyxx']

export const viewHandlers: Handlers = {
  '/app2b/house_whole/view': ({ houseId }: { houseId: string }, context) => open(context, houseId),
  '/app2b/house_share/view': ({ housePid }: { housePid: string }, context) => open(context, housePid),
  '/app2b/house_share/view_room': ({ houseId }: { houseId: string }, context) => open(context, houseId),
  '/app2b/house_centralized/room_view': ({ houseId }: { houseId: string }, context) => open(context, houseId),
  '/app2b/house_whole/view_house': ({ houseId }: PartnerView, context) => openAsPartner(context, houseId),
  '/app2b/house_share/view_rooms': ({ houseId }: PartnerView, context) => openAsPartner(context, houseId),
  '/app2b/house_centralized/room_views': ({ houseId }: PartnerView, context) => openAsPartner(context, houseId),
  /** What somebody sees who was sent a link. */
  '/app2b/isc/house_pub/get_house_view_by_id': ({ id }: { id: string }, context) =>
    viewOf(context, context.store.houses.rooms.get(id) ?? fail('房源不存在或已删除', 404), { asPartner: true }),

  '/app2b/house/pop_room': ({ houseId }: { houseId: string }, context) =>
    summaryOf(context, findRoom(context, houseId)),
  '/app2b/house/get_room_name_list_by_id': ({ houseId }: { houseId: string }, context) =>
    findHome(context, houseId).rooms.map(({ id, name }) => ({ id, name })),
  '/app2b/house/check_rented_room_permission': ({ id }: { id: string }, context) =>
    flag(maySee(context, findRoom(context, id))),
  '/app2b/house/is_allow_rented_device': () => true,

  '/app2b/house/list_pay_period_other_fee': ({ id }: { id: string }, context) => rentSchemes(findRoom(context, id)),
  '/app2b/house_pub/get_other_expenses': () => [],
  /** The company has issued none. */
  '/app2b/house/list_house_coupon': () => [],
  '/app2b/house/get_house_assets_dict': ({ houseId }: { houseId: string }, context) => {
    const chosen = goodsOf(findRoom(context, houseId))
    return dictionaryEntries('roomGoods').map(
      ({ id, name }) => chosen.find(item => item.id === id) ?? { id, name, pid: '', quantity: 0 },
    )
  },

  '/app2b/house_pub/get_house_property_info': ({ id }: { id: string }, context) => findRoom(context, id).home.property,
  '/app2b/house/edit_property_info': ({ id, housePid, ...property }: { id?: string; housePid?: string }, context) => {
    const { home } = findToChange(context, housePid ?? id, propertyMarks)
    Object.assign(home.property, property)
  },
  '/app2b/house_broadband/view_by_house_id': ({ housePid }: { housePid: string }, context) =>
    findRoom(context, housePid).home.broadband,
  '/app2b/house_broadband/edit': ({ housePid, ...broadband }: { housePid: string }, context) => {
    findToChange(context, housePid, propertyMarks).home.broadband = broadband
  },
}
