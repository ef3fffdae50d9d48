/*
 * Builds the client's record of a reservation from the store. `toBooking` joins the partial
 * records of money, agreement, successor, approval and place with the reservation's own fields,
 * and works them out anew on each call. The menu rules in the operations and the global search
 * read this same record, so a changed field reaches them as well.
 */
import { sumOf } from '@/areas/bills/rules/amounts'
import type { BookRecord, OnlinePayInfo } from '@/areas/reservations/api'
import { bookFiles, BookStatus, bookStates } from '@/areas/reservations/codes'
import { toYuan } from '@/core/money'
import { addMonths } from '../../clock'
import type { Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { nameOfDepartment } from '../accounts/departments'
import { auditOf } from '../approvals/state'
import { anyRoom } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { isDepositUnderApproval } from './guards'
import type { Reservation } from './model'
import { reservationSigning } from './signing'
import {
  addressOf,
  bookStatus,
  depositBills,
  depositFlows,
  keepersOf,
  onlinePayments,
  receivedFor,
  unpaidBill,
} from './state'

export function onlinePayInfo(store: Store, reservation: Reservation): OnlinePayInfo | null {
  const payments = onlinePayments(store, reservation)
  // Null tells a deposit that staff collected, or none at all, from one paid online.
  if (!payments.length) return null
  // The sum goes out in yuan, though it is kept in fen. One old payment is enough for the flag:
  // with one made 13 months ago and one last week it is set.
  return {
    amount: toYuan(sumOf(payments, ({ amount }) => amount)),
    isOverOneYear: flag(payments.some(({ createTime }) => addMonths(createTime, 12) < store.now())),
    // Only rents are shared with owners.
    isAllocationTx: 0,
  }
}

function moneyOf(store: Store, reservation: Reservation) {
  // The first flow stands for the whole deposit; its method and time are undefined while nothing
  // has been paid.
  const [flow] = depositFlows(store, reservation)
  // While a bill is open the agreed money is shown. Once none is, what came in replaces it: of
  // 50,000 agreed with 30,000 received and the rest waived, 30,000 is shown. If nothing was
  // received, the agreed sum stays.
  const due = unpaidBill(store, reservation)
  return {
    // What was waived of it is no deposit any more.
    money: (!due && receivedFor(store, reservation)) || reservation.money,
    billId: (due ?? depositBills(store, reservation)[0])?.id ?? '',
    paymentMethod: flow?.methodId,
    practicalTime: flow?.practicalTime,
    billFlowAuditStatus: flag(isDepositUnderApproval(store, reservation)),
    onlinePayInfo: onlinePayInfo(store, reservation),
  }
}

function agreementOf(store: Store, { id, templateId, cancelSignReason, paySignDecision }: Reservation) {
  // The signing is kept apart from the reservation, so whether it was sent or signed is read from
  // there.
  const signing = reservationSigning.signingOf(store, id)
  // The template noted at the invitation stands in when there is no signing. A cancelled signing
  // shows only until the next invitation, although the old reason stays on the reservation.
  return {
    templateId: signing?.templateId ?? templateId,
    econtractId: signing?.id,
    isSign: flag(signing?.signedAt),
    isSendEcontract: flag(signing),
    isCancelSign: flag(cancelSignReason && !signing),
    cancelSignReason,
    paySignDecision,
  }
}

function successorOf(store: Store, { id, ended }: Reservation) {
  // Only a used reservation has a successor, so the others skip both searches.
  if (ended?.how !== 'used') return {}
  // Asks for nothing but the shared field, so one test fits both contracts and check-ins. The one
  // that isn't found stays undefined.
  const follows = ({ reservationId }: { reservationId?: string }) => reservationId === id
  return {
    contractId: store.tenantContracts.all().find(follows)?.id,
    checkInId: store.checkIns.all().find(follows)?.id,
  }
}

export function toBooking({ store, me }: Context, reservation: Reservation): BookRecord {
  const {
    id,
    roomId,
    bookType,
    signDate,
    preSignDate,
    createTime,
    signEmpId,
    terms,
    otherExpenseList,
    comment,
    domicileAddress,
  } = reservation
  const { name, phone, gender, certificateType, certificateNo } = customerOf(store, reservation)
  const { deptId, maintainerId } = keepersOf(store, reservation)
  const status = bookStatus(store, reservation)
  // Undefined for a reservation with just a typed address; the house type and actual price are
  // then undefined too.
  const room = anyRoom(store, roomId)
  // The refund's files get their own kind, because they share `picList` with the reservation's
  // files.
  const refundVouchers = filesByIds(store, reservation.refund?.fileIds).map(file => ({ ...file, ...bookFiles.refund }))
  // Later spreads win over earlier ones, so the reservation's own fields stand after the partial
  // records; keep that order when adding a field. The reason for an ending goes under one of two
  // names: `refundComment` when cancelled, `obsoleteReason` otherwise.
  return {
    ...auditOf(store, me, id),
    ...placeOf(store, roomId),
    ...moneyOf(store, reservation),
    ...agreementOf(store, reservation),
    ...successorOf(store, reservation),
    ...terms,
    ...{ id, bookType, signDate, preSignDate, createTime, otherExpenseList, comment },
    ...{ name, gender, phone: phoneFor(me, 'reservation', phone), certificateType, certificateNo, domicileAddress },
    ...{ houseAddress: addressOf(store, reservation), houseType: room?.home.houseType, actualPrice: room?.price },
    ...{ cityName: '', areaName: '', townName: '' },
    ...{
      deptId,
      deptName: nameOfDepartment(store, deptId),
      maintainerId,
      maintainerName: staffOf(store, maintainerId).name,
    },
    ...{
      signEmpId,
      signEmpName: staffOf(store, signEmpId).name,
      bookStatus: status,
      bookStatusName: bookStates[status].text,
    },
    [status === BookStatus.cancelled ? 'refundComment' : 'obsoleteReason']: reservation.ended?.reason,
    picList: [...filesByIds(store, reservation.fileIds), ...refundVouchers],
    isDelete: flag(!store.reservations.get(id)),
  }
}
