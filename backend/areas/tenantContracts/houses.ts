/*
 * Lists houses for contract forms, compares a selection with the houses of a contract, and adds
 * houses to a running one. For an addition, `additionOf` first settles the rooms and terms, then
 * the handler checks each room for the remaining time. Not before all are free does it change
 * rooms, bills, rent and deposit and move people in.
 */
import { later } from '@/areas/billPlan/rules/dates'
import { Scattered } from '@/areas/billPlan/codes'
import { depositFor } from '@/areas/billPlan/rules/deposit'
import {
  addContractHouses,
  checkChangeRoomHouses,
  checkReduceRentHouses,
  listHousesByIds,
  listPickableHouses,
  type AddedHouses,
} from '@/areas/tenantContracts/api/houses'
import { ContractModel, ContractType } from '@/areas/tenantContracts/codes'
import { formatDate } from '@/core/date'
import { requireRight, withRight } from '../../checks'
import { answer, fail, Refusal, type Context } from '../../context'
import { flag, page } from '../../queries'
import { refuseUnderApproval } from '../approvals/state'
import { planBills } from '../billPlan/generator'
import { addRent } from '../contracts/rent'
import { matcher, ofPicker } from '../houses/criteria'
import type { Room } from '../houses/model'
import { addressOf, findRoom, lettableRooms } from '../houses/rooms'
import { addContractBills, changeRooms, checkRoomIsFree, findContract, moveIn } from './actions'
import { priceOf, timeOf } from './calculators'
import { withJoined } from './joining'
import { roomsOf, toContractHouse } from './view'

function pageOfHouses(
  context: Context,
  rooms: Room[],
  query: Parameters<typeof matcher>[1] & Parameters<typeof page>[1],
) {
  // Filtering comes before paging, so that pages are filled with matches. The view is then built
  // for the rooms of this page alone.
  const found = page(rooms.filter(matcher(context.store, query)), query)
  return { ...found, records: found.records.map(room => toContractHouse(context, room)) }
}

/** The houses join a contract on its terms, at their own prices, until its end. */
export function additionOf(context: Context, { id, houseIdList, beginTime }: AddedHouses) {
  // Asked on top of the right that covers the handlers below, also for callers that use this
  // function directly.
  requireRight(context, 'mk_contract_tenant_moretjdfyht')
  const contract = findContract(context, id)
  if (contract.modelType !== ContractModel.severalHouses || contract.ended) fail('该合同不可添加房源')
  refuseUnderApproval(context.store, id, '合同正在审批中，不可添加房源')
  // A house named twice is taken once; otherwise its price would count twice in rent and deposit.
  const rooms = [...new Set(houseIdList)].map(houseId => findRoom(context, houseId))
  if (!rooms.length) fail('请选择房源')
  const {
    periodMonth,
    depositMonth,
    details: { payPattern, payPatternValue },
  } = contract
  const price = priceOf(rooms)
  // Price and deposit come from the joining rooms alone, while periods and payday are the
  // contract's. A house can't join before the contract begins: asked for March in a contract from
  // May, it joins in May.
  const terms = {
    beginTime: later(formatDate(beginTime), formatDate(contract.begin)),
    endTime: formatDate(contract.end),
    price,
    deposit: depositFor(price, depositMonth),
    zeroRentPeriod: Scattered.none,
    ...{ periodMonth, payPattern, payPatternValue },
  }
  // Compares text, which follows the calendar as long as `formatDate` puts the year first and pads
  // month and day. Joining on the last day is still possible.
  if (terms.beginTime > terms.endTime) fail('合同已到期，不可添加房源')
  return { contract, rooms, terms }
}

/**
 * Turns a refusal into its message, so that several rooms can be checked in a row. Other errors
 * are thrown on, or a fault in the program would look like a reason against the room.
 */
function refusalOf(check: () => void): string | undefined {
  try {
    check()
  } catch (error) {
    if (error instanceof Refusal) return error.message
    throw error
  }
}

/**
 * A change of rooms means a different set, whatever the order: a, b against b, a is none. A
 * reduction means that a room of the contract is missing from the selection: a, b against a, c is
 * one, a, b, c is not.
 */
export const contractHouseHandlers = withRight('mk_contract_renter', [
  answer(listPickableHouses, ({ contractId, ...query }, context) =>
    pageOfHouses(
      context,
      contractId ? roomsOf(context.store, findContract(context, contractId)) : lettableRooms(context),
      ofPicker(query),
    ),
  ),
  answer(listHousesByIds, ({ houseIdList, ...query }, context) =>
    pageOfHouses(
      context,
      houseIdList.map(id => findRoom(context, id)),
      query,
    ),
  ),
  answer(
    checkChangeRoomHouses,
    ({ contractId, houseIdList }, context) =>
      findContract(context, contractId).roomIds.toSorted().join() !== houseIdList.toSorted().join(),
  ),
  answer(checkReduceRentHouses, ({ id, houseIdList }, context) =>
    flag(findContract(context, id).roomIds.some(roomId => !houseIdList.includes(roomId))),
  ),

  answer(addContractHouses, (query, context) => {
    const { store, me } = context
    const { contract, rooms, terms } = additionOf(context, query)
    // Collects the reasons for all rooms instead of stopping at the first, and a free room adds no
    // entry. This has to precede every change below, as one refused room keeps the others out too.
    const errorHouseList = rooms.flatMap(room => {
      const reason = refusalOf(() =>
        checkRoomIsFree(store, room.id, { begin: timeOf(terms.beginTime), end: contract.end }),
      )
      return reason ? { fullAddress: addressOf(store, room), reason } : []
    })
    if (errorHouseList.length) return { errorHouseList }
    const added = rooms.map(({ id }) => id)
    changeRooms(store, contract, {
      roomIds: [...contract.roomIds, ...added],
      joined: withJoined(store, contract, rooms, terms),
    })
    // Whoever gives a room back a second time gets a settlement of its own.
    for (const ending of added.flatMap(id => store.endings.get(`${contract.id}~${id}`) ?? []))
      store.endings.remove(ending)
    // The rent of a half-open contract covers whatever houses it has.
    if (contract.contractType !== ContractType.halfOpen) {
      // The copy with just the added rooms keeps the new bills off the houses that were there
      // before. Bills sent along take precedence over those planned from the terms.
      addContractBills(
        store,
        { ...contract, roomIds: added },
        { billInfos: query.billInfos ?? planBills(terms), paymentMethod: query.paymentMethod },
        me.employee.empId,
      )
      // Both grow by the share of the new houses: a deposit of 200,000 with 150,000 added becomes
      // 350,000.
      addRent(store, contract, terms.price)
      contract.deposit += terms.deposit
    }
    // Stands outside the condition, because people move in under a half-open contract as well.
    moveIn(store, contract, added)
    return { errorHouseList: [] }
  }),
])
