// Ends a contract or a stay, and lets it run again.
import { randomUUID } from 'node:crypto'
import { CheckOutConfirmer } from '@/areas/checkIns/codes'
import type { QuitRequest } from '@/areas/endings/api'
import { QuitType } from '@/areas/endings/codes'
import { HandoverScene } from '@/areas/handover/codes'
import { Confirmation, QuitSync } from '@/areas/tenantContracts/codes'
import { formatDay } from '@/core/date'
import { dictionaryEntries } from '../../core/dictionaries'
import { flag } from '../../queries'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { waitingApplication, markCarriedOut, reopenApplication } from '../afterRent/actions'
import { dropOpenBills } from '../bills/bills'
import { endCheckIn } from '../checkIns/actions'
import { noteOnContract } from '../contracts/history'
import { anyContract } from '../contracts/find'
import { dropHandovers, saveHandover } from '../handover/actions'
import { logChange } from '../houses/log'
import { endOwnerContract } from '../ownerContracts/actions'
import { quitTenantContract, residentsOf, type Quit } from '../tenantContracts/actions'
import { leavingDay } from './lines'
import type { Ending, Leaver } from './model'
import { together, reckonStays, openBillsOf, reopenBills, settle, settlesAlike, unsettle } from './settlement'
import { notify } from '../messages/messages'

const parties = { tenantContract: 'tenant', ownerContract: 'owner' } as const

const reasonOf = ({ kind }: Leaver, { quiteReason }: QuitRequest) =>
  dictionaryEntries(kind === 'checkIn' ? 'checkOutReason' : 'quitReason').find(({ id }) => id === quiteReason)?.name ??
  ''

/** Writes how the ending stands into its record, where lists and details read it. */
export function mirror(store: Store, { id, kind, request, billIds, confirmation, reduction }: Ending): void {
  // A room that has left says nothing about the contract, which goes on.
  if (reduction) return
  const { terminateType, quiteComment: comment, fileIds, templateId } = request
  const isConfirmed = !!confirmation?.confirmedAt
  const breakIsSyncTenant = isConfirmed ? Confirmation.given : confirmation ? QuitSync.awaited : Confirmation.notAsked
  if (kind === 'checkIn') {
    const isRoomChange = Boolean(request.terminateBizType)
    const awaits = confirmation && !isConfirmed ? CheckOutConfirmer.occupant : undefined
    store.checkIns.get(id)!.quit = {
      terminateType,
      comment,
      fileIds,
      billIds,
      awaits,
      isConfirmed,
      templateId,
      isRoomChange,
    }
  } else if (kind === 'tenantContract') {
    store.tenantContracts.get(id)!.quit = {
      isSettlement: flag(request.isSettlement !== 0),
      breakIsSyncTenant,
      auditBizId: id,
    }
  } else {
    const breakIsSign = flag(isConfirmed && templateId)
    store.ownerContracts.get(id)!.quit = { breakIsSyncTenant, breakIsSign, breakTemplateId: templateId }
  }
}

/** The link that was given before stops working. */
export function askToConfirm(store: Store, ending: Ending): void {
  ending.confirmation = { key: randomUUID() }
  mirror(store, ending)
}

/** The contract gives way to one about another room, or with another tenant. */
type Moved = Pick<Quit, 'keptRoomIds'> & { how: 'changed' | 'sublet' }

function endRecord(store: Store, { empId }: Employee, leaver: Leaver, request: QuitRequest, moved?: Moved): void {
  const { kind, id } = leaver
  const [time, reason] = [leavingDay(request.quiteDate), reasonOf(leaver, request)]
  const how = request.terminateType === QuitType.breach ? 'breach' : 'quit'
  if (kind === 'tenantContract') return quitTenantContract(store, { id, how, time, reason, empId, ...moved })
  if (kind === 'ownerContract') return endOwnerContract(store, store.ownerContracts.get(id)!, how, reason, time)
  const stay = store.checkIns.get(id)!
  endCheckIn(stay, 'left', time, reason)
  dropOpenBills(store, id, true)
  if (!stay.contractId) logChange(store, { id: stay.roomId }, 5, '办理退房，房态变更为空置', empId)
}

function resumeRecord(store: Store, ending: Ending): void {
  const { id, residentIds } = ending
  unsettle(store, ending)
  const record = anyContract(store, id) ?? store.checkIns.get(id)!
  Object.assign(record, { ended: undefined, quit: undefined })
  for (const resident of store.checkIns.among(residentIds))
    if (resident.ended?.how === 'left') resident.ended = undefined
}

export function closeApplication(store: Store, by: Employee, id: string | undefined): void {
  const application = store.applications.get(id)
  if (application && !application.isCarriedOut) markCarriedOut(store, application, by.empId)
}

/** Also what was begun from a menu answers the tenant's application for it. */
function answered(store: Store, id: string, { terminateBizType }: QuitRequest, moved?: Moved) {
  const kind = moved?.how === 'sublet' ? 'sublet' : moved || terminateBizType ? 'change' : 'quit'
  const application = waitingApplication(store, kind, id)
  return application && { bizId: application.id, mark: `room_${kind}_apply` }
}

export function noteHandover(store: Store, { kind, id, roomIds }: Leaver, { propertyDelivery }: QuitRequest): void {
  const [roomId] = roomIds
  if (propertyDelivery && roomId)
    saveHandover(store, { holder: kind, bizId: id, roomId, scene: HandoverScene.moveOut }, propertyDelivery)
}

/** The quit that stands, with its new notes, where it settles the same: its bills may have been corrected since. */
export function withNotes(store: Store, leaver: Leaver, request: QuitRequest, ending?: Ending): Ending | undefined {
  if (!ending || !settlesAlike(store, ending, request)) return undefined
  noteHandover(store, leaver, request)
  const contract = anyContract(store, leaver.id)
  if (contract?.ended)
    for (const { ended } of [contract, ...store.checkIns.among(ending.residentIds)])
      if (ended) ended.reason = reasonOf(leaver, request)
  return Object.assign(ending, { request, confirmation: undefined })
}

function settleRecord(
  store: Store,
  by: Employee,
  leaver: Leaver,
  request: QuitRequest,
  { earlier, moved }: { earlier?: Ending; moved?: Moved },
): Ending {
  const { kind, id, tenantId } = leaver
  if (earlier) resumeRecord(store, earlier)
  const contract = store.tenantContracts.get(id)
  const residents = contract ? residentsOf(store, contract) : []
  const stays = residents.filter(({ roomId }) => !moved?.keptRoomIds?.includes(roomId))
  const residentIds = stays.map(one => one.id)
  const settleStays = reckonStays(store, request.renterPayMethodType ? stays : [], request.quiteDate)
  const wereOpen = openBillsOf(store, [id, ...residentIds])
  const day = leavingDay(request.quiteDate)
  endRecord(store, by, leaver, request, moved)
  // Without a settlement that takes them over, the bills for the days that were lived are still owed.
  const isBegun = (bill: { id: string }) => store.bills.get(bill.id)!.begin <= day
  if (!request.renterPayMethodType) reopenBills(store, wereOpen.filter(isBegun))
  const ofStays = settleStays(by)
  const stillOpen = openBillsOf(store, [id, ...residentIds]).map(bill => bill.id)
  const openBills = wereOpen.filter(bill => !stillOpen.includes(bill.id))
  noteHandover(store, leaver, request)
  return store.endings.add({
    ...{ id, tenantId, kind, openBills, residentIds, request },
    ...together(settle(store, by, leaver, request), ...ofStays),
  })
}

/** Ends the record and settles it. A quit that stands already gives way, so a record never has two settlements. */
export function carryOut(store: Store, by: Employee, leaver: Leaver, sent: QuitRequest, moved?: Moved): Ending {
  const { kind, id } = leaver
  const earlier = store.endings.get(id)
  const extraScene = sent.extraScene ?? earlier?.request.extraScene ?? answered(store, id, sent, moved)
  const request = { ...sent, extraScene }
  const ending =
    withNotes(store, leaver, request, earlier) ?? settleRecord(store, by, leaver, request, { earlier, moved })

  if (request.isSendConfirm) askToConfirm(store, ending)
  else mirror(store, ending)
  closeApplication(store, by, extraScene?.bizId)
  const isSettled = ({ isSettlement }: QuitRequest) => isSettlement !== 0
  const day = leavingDay(request.quiteDate)
  const step = !earlier ? '办理退租' : isSettled(earlier.request) === isSettled(request) ? '修改退租信息' : '退租结账'
  if (kind !== 'checkIn') noteOnContract(store, parties[kind], leaver, by.empId, `${step}，离房日期${formatDay(day)}`)
  notify(store, request.notifyUserIdList ?? [], {
    ...{ type: 'contract', subType: 311, title: '租客退租', about: { id } },
    content: `${by.name}办理了合同${store.tenantContracts.get(id)?.number}的退租，离房日期${formatDay(day)}`,
  })
  return ending
}

/** Takes a quit or a check-out back. The caller has looked whether the houses are still free. */
export function takeBack(store: Store, ending: Ending, empId: string): void {
  const { id, kind, request } = ending
  resumeRecord(store, ending)
  dropHandovers(store, id, HandoverScene.moveOut)
  const application = store.applications.get(request.extraScene?.bizId)
  if (application) reopenApplication(application, '已撤销，可重新办理')
  for (const roomId of store.tenantContracts.get(id)?.roomIds ?? [])
    logChange(store, { id: roomId }, 5, '退租还原，房态变更为已租', empId)
  if (kind !== 'checkIn') noteOnContract(store, parties[kind], ending, empId, '退租还原')
}
