// One room leaves a contract that goes on.
import type { QuitRequest } from '@/areas/endings/api'
import type { Fen } from '@/core/money'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { rentSubject, touch } from '../bills/bills'
import { noteOnContract } from '../contracts/history'
import { addRent, takeRent } from '../contracts/rent'
import { placeOf } from '../houses/whereabouts'
import { contactOf, customerOf } from '../people/customers'
import { changeRooms, releaseRoom, residentsOf } from '../tenantContracts/actions'
import type { TenantContract } from '../tenantContracts/model'
import { askToConfirm, closeApplication, noteHandover, withNotes } from './actions'
import { billedLines, isDeposit, isFee, isUntouched, leavingDay, shareOfRoom, standingId, standingRents } from './lines'
import type { Ending, Leaver } from './model'
import { together, reckonStays, openBillsOf, settle, unsettle } from './settlement'
import { endingOf, quitLink } from './state'
import { FeeDirection } from '@/areas/bills/codes'

/** The room's share of the later rents, and of a deposit that hasn't been paid yet, by the bills' lines. */
function cutsFor(store: Store, leaver: Leaver, day: number): Record<string, Fen> {
  const share = shareOfRoom(store, leaver)
  const lowered = billedLines(store, leaver, day)
    .filter(isFee)
    .filter(one =>
      isDeposit(one.line)
        ? one.line.direction === FeeDirection.receive
        : one.line.subjectId === rentSubject.id && isUntouched(one),
    )
  return Object.fromEntries(
    lowered.map(({ line, charged, occurred }) => [line.id, Math.round((charged - occurred) * share)]),
  )
}

function cutLines(store: Store, contractId: string, cuts: Record<string, Fen>, sign: 1 | -1): void {
  for (const bill of store.bills.by('source', contractId))
    for (const line of bill.lines.filter(({ id }) => id in cuts)) {
      line.money -= sign * cuts[line.id]!
      touch(store, bill)
    }
}

function takeRoomBack(store: Store, contract: TenantContract, roomId: string, ending: Ending): void {
  const { price, laterRents, deposit, cuts } = ending.reduction!
  unsettle(store, ending)
  cutLines(store, contract.id, cuts, -1)
  addRent(store, contract, price, laterRents)
  changeRooms(store, contract, {
    deposit: contract.deposit + deposit,
    roomIds: [...contract.roomIds, roomId],
    leftRooms: contract.leftRooms!.slice(0, -1),
  })
  for (const resident of store.checkIns.among(ending.residentIds)) resident.ended = undefined
}

function settleRoom(store: Store, by: Employee, leaver: Leaver, request: QuitRequest, earlier?: Ending): Ending {
  const { id, tenantId, kind, price, deposit } = leaver
  const [contract, roomId, day] = [store.tenantContracts.get(id)!, leaver.roomIds[0]!, leavingDay(request.quiteDate)]
  if (earlier) takeRoomBack(store, contract, roomId, earlier)

  const cuts = cutsFor(store, leaver, day)
  const lineIds = standingRents(store, leaver, day).map(({ line }) => standingId(line))
  const stays = residentsOf(store, contract).filter(one => one.roomId === roomId)
  const residentIds = stays.map(one => one.id)
  const settleStays = reckonStays(store, stays, request.quiteDate)
  const openBills = openBillsOf(store, residentIds)
  cutLines(store, id, cuts, 1)
  const laterRents = takeRent(store, contract, price)
  contract.deposit -= deposit
  releaseRoom(store, contract, roomId, day, by.empId, { price, lineIds })
  noteHandover(store, leaver, request)

  return store.endings.add({
    ...{
      id: leaver.rowId!,
      tenantId,
      kind,
      request,
      openBills,
      residentIds,
      reduction: { price, laterRents, deposit, cuts },
    },
    ...together(settle(store, by, leaver, request), ...settleStays(by)),
  })
}

/** Frees the room, settles its share and lowers the later rents. A quit of the room that stands already gives way. */
export function carryOutRoom(store: Store, by: Employee, leaver: Leaver, request: QuitRequest): void {
  const [contract, roomId] = [store.tenantContracts.get(leaver.id)!, leaver.roomIds[0]!]
  const earlier = contract.roomIds.includes(roomId) ? undefined : endingOf(store, leaver)
  const ending = withNotes(store, leaver, request, earlier) ?? settleRoom(store, by, leaver, request, earlier)

  const { fullAddress } = placeOf(store, roomId)
  if (request.isSendConfirm) {
    askToConfirm(store, ending)
    const text = `请确认${fullAddress}的退租结算：${quitLink(store, ending)}`
    store.send({ to: contactOf(customerOf(store, leaver)).phone, text })
  }
  closeApplication(store, by, request.extraScene?.bizId)
  noteOnContract(store, 'tenant', contract, by.empId, `房间「${fullAddress}」${earlier ? '修改退租信息' : '退租'}`)
}
