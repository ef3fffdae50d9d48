import {
  getSelectHouseData,
  listSelectHouse,
  listSelectOwners,
  listSelectTenants,
  type PartySelectQuery,
  type PartyRow,
} from '@/areas/bills/api/pickers'
import { ContractStanding, OwnerStanding, type PartyStanding, TenantStanding } from '@/areas/bills/codes'
import { RoomStatus, roomStates, SearchPurpose } from '@/areas/houses/codes'
import { stateLook } from '@/core/codes'
import { answer, type Context } from '../../context'
import { page } from '../../queries'
import { departmentOfEmployee, departmentsBelow } from '../accounts/departments'
import { checkInStatus, modelUnder, residents } from '../checkIns/actions'
import { toRow as toHouseRow } from '../houses/cells'
import { mentions } from '../houses/keywords'
import type { Room } from '../houses/model'
import { lockOf } from '../houses/roomLock'
import { anyRoom, isHome, isLettable, isPublicPlace, visibleTo } from '../houses/rooms'
import { isBooked, isOccupied, statusOf } from '../houses/state'
import { placeOf } from '../houses/whereabouts'
import { isReported } from '../installations/state'
import { customerOf } from '../people/customers'
import { phoneFor, type PhoneOf } from '../people/phones'
import { currentContract } from '../tenantContracts/actions'
import { allOf, withinAmounts, withinDays } from './filters'
import { standingOf } from './targets'

/** A contract or a stay. */
interface Party {
  id: string
  tenantId: string
  customerId: string
  roomId: string | undefined
  begin: number
  end?: number
  createTime: number
  signEmpId: string
  status: PartyStanding
  ended?: { how: string }
  /** Contracts may name a house that isn't among those kept here. */
  details?: { fullAddress?: string }
}

/** Whom no bill can be made out to. */
const refusals: Partial<Record<ContractStanding, string>> = {
  [ContractStanding.void]: '已作废',
  [ContractStanding.unapproved]: '合同未审批通过',
}

function listParties({ store, me }: Context, query: PartySelectQuery, whose: PhoneOf, parties: Party[]) {
  const isVisible = visibleTo(store, me)
  const keyword = query.fuzzyKeyword?.trim()
  const departments = departmentsBelow(store, query.signDeptId)
  const roomOf = (party: Party) => anyRoom(store, party.roomId)
  const addressOf = (party: Party) => placeOf(store, party.roomId).fullAddress || party.details?.fullAddress || ''
  const textOf = (party: Party) => {
    const { name, phone, managerName, managerPhone } = customerOf(store, party)
    return [name, phone, managerName, managerPhone, roomOf(party)?.number, addressOf(party)].join(' ')
  }
  const found = parties.filter(
    allOf<Party>(
      party => party.tenantId === me.enterprise.tenantId && (!roomOf(party) || isVisible(roomOf(party)!)),
      query.status && (party => party.status === Number(query.status)),
      query.signEmpId && (party => party.signEmpId === query.signEmpId),
      departments.length && (party => departments.includes(departmentOfEmployee(store, party.signEmpId))),
      withinDays(query.beginTime, '', party => party.begin),
      withinDays('', query.endTime, party => party.end),
      withinDays(query.signTimeStart, query.signTimeEnd, party => party.createTime),
      keyword && (party => textOf(party).includes(keyword)),
    ),
  )
  const { records, ...totals } = page(
    found.sort((one, other) => Number(!!one.ended) - Number(!!other.ended) || other.createTime - one.createTime),
    query,
  )
  const toRow = (party: Party): PartyRow => {
    const { type, name, phone, managerName, managerPhone } = customerOf(store, party)
    return {
      ...placeOf(store, party.roomId),
      fullAddress: addressOf(party),
      id: party.id,
      houseAlias: roomOf(party)?.home.alias,
      customerType: type,
      name,
      phone: phoneFor(me, whose, phone),
      managerName,
      managerPhone: phoneFor(me, whose, managerPhone),
      beginTime: party.begin,
      endTime: party.end,
      status: party.status,
      statusName: refusals[standingOf(store, party)],
    }
  }
  return { ...totals, records: records.map(toRow) }
}

export const pickerHandlers = [
  answer(listSelectHouse, (query, context) => {
    const { store, me } = context
    const keyword = query.fuzzyKeyword?.trim()
    const departments = departmentsBelow(store, query.deptId)
    const standing = (room: Room) => (isOccupied(statusOf(store, room)) ? RoomStatus.let : statusOf(store, room))
    const rooms = store.houses.rooms.by('tenant', me.enterprise.tenantId).filter(
      allOf<Room>(
        visibleTo(store, me),
        query.mainRoom ? isHome : room => isLettable(room) || (!!query.isIncludePubArea && isPublicPlace(room.home)),
        query.houseType && (room => room.home.houseType === Number(query.houseType)),
        departments.length && (room => departments.includes(room.home.deptId)),
        query.maintainerId && (room => room.home.maintainerId === query.maintainerId),
        withinAmounts(query.actualPriceBegin || '', query.actualPriceEnd || '', room => room.price),
        query.status && (room => isLettable(room) && standing(room) === Number(query.status)),
        query.isHasBook && (room => isBooked(store, room)),
        query.isLocked && (room => !!lockOf(store, room)),
        query.isUnDeviceReport && (room => !isReported(store, room.id)),
        keyword && (room => mentions(store, room, keyword, 0)),
      ),
    )
    const { records, ...totals } = page(rooms, query)
    function toRow(room: Room) {
      const contract = currentContract(store, room.id)
      return {
        ...toHouseRow(context, room),
        id: room.id,
        statusName: stateLook(roomStates, statusOf(store, room)).text,
        houseCheckId: residents(store, room.id)[0]?.id,
        renterContractId: contract?.id,
        renterModelType: contract && modelUnder(store, contract),
      }
    }
    return { ...totals, records: records.map(toRow) }
  }),

  answer(getSelectHouseData, ({ houseIdList }, { store, me }) => ({
    houseIdList: houseIdList.filter(id => store.houses.rooms.get(id)?.home.tenantId === me.enterprise.tenantId),
  })),

  answer(listSelectTenants, (query, context) => {
    const { checkIns, tenantContracts } = context.store
    const stays = checkIns
      .all()
      .filter(stay => !stay.isDeleted)
      .map(stay => ({ ...stay, status: checkInStatus(stay) }))
    if (Number(query.useBiz) === SearchPurpose.bill) return listParties(context, query, 'checkIn', stays)
    const tenants = [
      ...tenantContracts.all().map(contract => ({ ...contract, roomId: contract.roomIds[0] })),
      ...stays.filter(stay => !stay.contractId),
    ]
    return listParties(
      context,
      query,
      'tenant',
      tenants.map(tenant => ({ ...tenant, status: tenant.ended ? TenantStanding.left : TenantStanding.underContract })),
    )
  }),

  answer(listSelectOwners, (query, context) => {
    const owners = context.store.ownerContracts.all().map(contract => ({
      ...contract,
      roomId: contract.homeIds[0],
      status: contract.ended
        ? OwnerStanding.left
        : contract.isSigned
          ? OwnerStanding.underContract
          : OwnerStanding.toSign,
    }))
    return listParties(context, query, 'owner', owners)
  }),
]
