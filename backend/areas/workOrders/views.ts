/*
 * Turns a stored order into what is sent out. `toWorkOrder` makes the short row, and `toOrderView`
 * lays it over the request, dispatch, completion and appraisal, then adds the order's standing,
 * place, files, fees and contract. Phones of the applicant and the consignee pass through
 * `phoneFor` on the way. `finisherOf` answers apart from these who is to be named as having done
 * the work.
 */
import type {
  Acceptance,
  ContractSummary,
  Finisher,
  WorkOrder as OrderView,
  WorkOrderEntry,
} from '@/areas/workOrders/api/records'
import { orderStates, OrderStatus } from '@/areas/workOrders/codes'
import { requestOf } from '@/areas/workOrders/rules/entry'
import { kinds } from '@/areas/workOrders/rules/kinds'
import { slotText } from '@/areas/workOrders/rules/visits'
import { parseDate } from '@/core/date'
import type { Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { departmentOfEmployee, nameOfDepartment } from '../accounts/departments'
import { approvalOf, isRunning } from '../approvals/state'
import { billsWith } from '../bills/state'
import { anyRoom, communityOf } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { placeOf } from '../houses/whereabouts'
import { errandLocksOf } from '../locks/doors'
import { phoneFor } from '../people/phones'
import type { WorkOrder } from './model'
import { addressOfOrder, standingOf } from './state'

/**
 * `dueDay` goes out under one of two names: the wanted date for deliveries, the visit date with
 * its hours for the other kinds.
 */
export function toWorkOrder({ store, me }: Context, order: WorkOrder): WorkOrderEntry {
  const { id, kind, roomId, applyName, applyPhone, status, createTime, dueDay } = order
  return {
    id,
    roomName: placeOf(store, roomId).roomName,
    applyName,
    applyPhone: phoneFor(me, kind, applyPhone),
    status,
    statusName: orderStates[status].text,
    createTime,
    ...(kind === 'distribution'
      ? { expectCompleteDate: dueDay }
      : { visitDate: dueDay, visitTimePart: slotText(order.visitBeginTime, order.visitEndTime) }),
  }
}

function whereOf(store: Store, order: WorkOrder) {
  const room = anyRoom(store, order.roomId)
  // The address is set after the spread, so that an order without a house still shows the typed
  // one.
  const place = { ...placeOf(store, order.roomId), fullAddress: addressOfOrder(store, order) }
  // Without a room there is no city, no locks and no `jumpHouseId` to send.
  if (!room) return place
  const { cityName, areaName } = communityOf(store, room.home)
  return {
    ...place,
    ...errandLocksOf(store, room.id),
    cityName,
    areaName,
    houseType: room.home.houseType,
    jumpHouseId: room.id,
  }
}

function contractOf(store: Store, order: WorkOrder): ContractSummary | undefined {
  // The contract is the one the order was made under, not the room's current one; an order whose
  // `bizId` matches none has no summary.
  const contract = store.tenantContracts.by('room', order.roomId).find(({ id }) => id === order.bizId)
  if (!contract) return undefined
  const { number, begin, end, price, deposit, depositMonth, periodMonth, createTime, signEmpId, details } = contract
  const [signer, steward] = [staffOf(store, signEmpId), staffOf(store, anyRoom(store, order.roomId)!.home.maintainerId)]
  // The signing time falls back to the contract's creation if no date can be read. The department
  // is that of the signer, not of the order.
  return {
    ...{ contractNo: number, beginTime: begin, endTime: end },
    signTime: parseDate(details.signTime)?.getTime() ?? createTime,
    ...{ price, deposit, depositMonth, periodMonth },
    ...{ signEmpName: signer.name, signEmpPhone: signer.phone },
    ...{ maintainerName: steward.name, maintainerPhone: steward.phone },
    deptName: nameOfDepartment(store, departmentOfEmployee(store, signEmpId)),
  }
}

/** Also the one that still waits for its approval. */
function acceptanceOf(store: Store, { id, status, acceptance }: WorkOrder): Partial<Acceptance> | undefined {
  // While acceptance is under approval, its details exist only in the approval's data. The cast
  // relies on an approval that runs at this status being the one for acceptance.
  const approval = approvalOf(store, id)
  const isAsked = status === OrderStatus.toAccept && approval && isRunning(approval)
  return isAsked ? (approval.data as Acceptance) : acceptance
}

export function toOrderView(context: Context, order: WorkOrder): OrderView {
  const { store, me } = context
  const { filesField } = kinds[order.kind]
  // Picture ids are taken out here and sent below as files.
  const { completePicIdList, ...completion } = order.completion ?? {}
  // Read from the stored acceptance, so one still under approval brings no date of its own.
  const { time: acceptDate } = order.acceptance ?? {}
  const acceptance = acceptanceOf(store, order) ?? {}
  // The stored acceptance has no fee list, so `expenseBillFormList` is set only while one is under
  // approval. Those proposed fees are then shown; otherwise the order's own fees are, each with
  // the bill of its first charge.
  const { acceptingPicIdList, acceptingResult, acceptingComment, expenseBillFormList } = acceptance
  const { acceptingIsLiable, acceptingPersonLiableId, acceptingPersonLiableName } = acceptance
  const { time: _time, ...appraisal } = order.appraisal ?? {}
  // Later spreads win, so the order matters: the row's `applyPhone` and the place's `fullAddress`
  // must come after `requestOf` to replace the values as entered. `userPhone` is set below the
  // spreads for the same reason.
  return {
    ...requestOf(order),
    ...order.dispatch,
    ...completion,
    ...{ acceptingResult, acceptingComment, acceptingIsLiable, acceptingPersonLiableId, acceptingPersonLiableName },
    ...appraisal,
    ...toWorkOrder(context, order),
    ...standingOf(context, order),
    ...whereOf(store, order),
    isDelete: flag(order.isDeleted),
    userPhone: order.userPhone && phoneFor(me, order.kind, order.userPhone),
    createrName: staffOf(store, order.createrId).name,
    maintainerName: staffOf(store, order.maintainerId ?? '').name,
    deptName: nameOfDepartment(store, order.deptId ?? ''),
    [filesField]: filesByIds(store, order.fileIds),
    completePicList: filesByIds(store, completePicIdList),
    acceptingPicList: filesByIds(store, acceptingPicIdList),
    expenseBillList:
      expenseBillFormList ??
      [...order.fees, ...(order.goodsFees ?? [])].map(({ item, charges }) => ({
        ...item,
        billId: charges[0] && (billsWith(store, charges[0])[0]?.id ?? charges[0].billId),
      })),
    distributionGoodsDTOList: order.goods,
    acceptDate,
    cancelReason: order.cancelReason,
    contractInfo: contractOf(store, order),
  }
}

/** The work is taken to be done by whoever has it now, not by whoever did it before it was sent back. */
export function finisherOf({ store }: Context, { status, dispatch, completion }: WorkOrder): Finisher {
  if (status !== OrderStatus.underWay || !dispatch) {
    // Without a completion all three fields stay undefined.
    const { finisherId, finisherName, finisherPhone } = completion ?? {}
    return { finisherId, finisherName, finisherPhone }
  }
  // The name is the one kept at dispatch, while the phone is looked up afresh.
  const { handler, handName } = dispatch
  return { finisherId: handler, finisherName: handName, finisherPhone: staffOf(store, handler).phone }
}
