// Making a reservation, and changing what was agreed.
import { AuditScene } from '@/areas/approvals/codes'
import { timeOfDay } from '@/areas/checkIns/rules/person'
import { AmountRule } from '@/areas/fees/codes'
import { systemMethods } from '@/areas/fees/rules/payment'
import {
  addReservation,
  appendDeposit,
  editReservation,
  reserveLeaseDiscountOptions,
  type BookPayload,
  type BookTerms,
  type SavedReservation,
  type SentTerms,
} from '@/areas/reservations/api'
import { BookType, DepositReceipt, PaySignOrder } from '@/areas/reservations/codes'
import { minutesToPay, needsHouse, paySignOrder } from '@/areas/reservations/rules/decisions'
import { termsIn } from '@/areas/reservations/rules/form'
import { TemplateType } from '@/areas/signing/codes'
import { formatDay, type DateValue } from '@/core/date'
import { formatYuan, LARGEST_AMOUNT } from '@/core/money'
import { requireAmount, requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { dictionaryEntries } from '../../core/dictionaries'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { departmentsBelow, departmentTree } from '../accounts/departments'
import type { Employee } from '../accounts/model'
import { submitForApproval } from '../approvals/actions'
import { defineScene } from '../approvals/scenes'
import { approvalOf, refuseUnderApproval, wasRefused } from '../approvals/state'
import { bookByHand } from '../bills/approvals'
import { requirePaidTime } from '../bills/guards'
import { spreadOver, stateOf, voidBill } from '../bills/bills'
import type { Bill } from '../bills/model'
import { billPayment } from '../bills/payment'
import { admit, keepCustomer, phonesOf } from '../checkIns/people'
import { winLead } from '../clues/actions'
import { customerOf } from '../people/customers'
import { findTemplate } from '../signing/templates'
import { billDeposit, book, moveReservation } from './actions'
import { findReservation, requireColleague, roomToReserve } from './guards'
import type { Reservation } from './model'
import { reservationSigning } from './signing'
import { addressOf, bookStatus, depositBills, onlinePayments, unpaidBill } from './state'
import { toBooking } from './views'

/** It holds its room from the start; what may be done with it follows from how its approval stands. */
const reservationScene = defineScene(AuditScene.reservation, {
  facts(store, { bizId }) {
    const reservation = store.reservations.get(bizId)
    return { bookStatus: reservation && bookStatus(store, reservation) }
  },
})

export function submitReservation(store: Store, by: Employee, reservation: Reservation) {
  const lines = [
    `房源：${addressOf(store, reservation)}`,
    `预定人：${customerOf(store, reservation).name}`,
    `定金：${formatYuan(reservation.money)}`,
    `预计入住：${formatDay(reservation.signDate || undefined) || '-'}`,
  ]
  return submitForApproval(store, reservationScene, { by, bizId: reservation.id, lines })
}

function readTerms(sent: SentTerms): BookTerms {
  const terms = termsIn(sent)
  if (terms.agreePrice) requireAmount(terms.agreePrice, '约定租金')
  if (terms.agreeDeposit) requireAmount(terms.agreeDeposit, '约定押金')
  return terms
}

function receive(
  { store, me }: Context,
  bill: Bill,
  sent: { paymentMethod?: string; practicalTime?: DateValue },
): void {
  const method = dictionaryEntries('payMethod').find(
    ({ id, tag = '' }) => id === sent.paymentMethod && !(systemMethods as readonly string[]).includes(tag),
  )
  const payment = {
    methodId: method?.id ?? fail('请选择收款方式'),
    time: requirePaidTime(store, sent.practicalTime || fail('请选择实收时间')),
  }
  bookByHand(store, me.employee, spreadOver(stateOf(store, bill), bill.id), payment)
}

function readReservation(context: Context, payload: BookPayload, refused?: Reservation) {
  const { store, me } = context
  const { tenantId } = me.enterprise
  const {
    houseId,
    fullAddress,
    name,
    phone,
    gender,
    certificateType,
    certificateNo,
    domicileAddress,
    bookType,
    otherExpenseList = [],
  } = payload
  const isKept = !!houseId && houseId === refused?.roomId
  const room = houseId && !isKept ? roomToReserve(context, houseId) : undefined
  const deptId = payload.deptId || room?.home.deptId
  if (deptId && !departmentsBelow(store, departmentTree(store, tenantId).id).includes(deptId)) fail('请选择所属部门')
  if (!houseId && (!fullAddress?.trim() || refused?.roomId || decided(store, needsHouse, deptId)))
    fail('请在检索结果中选择相应房源')

  const order = decided(store, paySignOrder, deptId)
  const isOnline = bookType === BookType.online
  if (order === PaySignOrder.signFirst && !(isOnline && payload.templateId))
    fail('租客须先签署预定协议，再线上支付定金')
  const money = requireAmount(payload.money, '定金', { min: 0 })
  const minutes = isOnline && money ? decided(store, minutesToPay) : 0
  const terms = readTerms(payload)
  const person = admit(
    store,
    tenantId,
    { name, phone, gender, idType: certificateType, idNo: certificateNo },
    phonesOf(store, refused),
  )
  return {
    ...{ tenantId, deptId, money, terms, domicileAddress, paySignDecision: order },
    roomId: houseId || undefined,
    address: houseId ? undefined : fullAddress.trim(),
    customerId: keepCustomer(store, tenantId, person).id,
    bookType: isOnline ? BookType.online : BookType.offline,
    payBy: minutes ? store.now() + minutes * 60_000 : undefined,
    signDate: timeOfDay(payload.signDate) ?? 0,
    preSignDate: timeOfDay(payload.preSignDate),
    signEmpId: requireColleague(context, payload.signEmpId || me.employee.empId, '请选择预定办理人'),
    maintainerId: payload.maintainerId && requireColleague(context, payload.maintainerId, '请选择维护人'),
    templateId: payload.templateId ? findTemplate(payload.templateId, TemplateType.reservation).id : undefined,
    otherExpenseList: otherExpenseList.map(fee => ({
      ...fee,
      price:
        fee.type === AmountRule.percentOfRent
          ? Math.round(((terms.agreePrice ?? 0) * (fee.percent ?? 0)) / 100)
          : requireAmount(fee.price, `${fee.feeSubjectName}金额`, { min: 0 }),
    })),
    comment: payload.comment ?? '',
    fileIds: [...(payload.picIdList ?? []), ...(payload.certificatePicIdList ?? [])],
  }
}

/** The refused reservation is mended in place. Its deposit is billed anew only where it has changed. */
function mend(context: Context, payload: BookPayload): Reservation {
  const { store, me } = context
  const refused = findReservation(context, payload.originalBookId, 'mk_contract_reserve_tjyd')
  const approval = approvalOf(store, refused.id)
  if (refused.ended || !wasRefused(approval)) fail('只有被驳回或已撤销的预定才可重新提交')
  const { roomId, ...record } = readReservation(context, payload, refused)
  const isOtherDeposit = record.money !== refused.money || record.bookType !== refused.bookType
  if (roomId && roomId !== refused.roomId) moveReservation(store, refused, roomId, me.employee.empId, record)
  if (isOtherDeposit && onlinePayments(store, refused).length) fail('定金已在线支付，不可修改金额和收取方式')
  Object.assign(refused, record)
  reservationSigning.withdraw(store, refused.id)
  for (const bill of depositBills(store, refused).filter(({ closed }) => !closed)) {
    if (isOtherDeposit) voidBill(store, bill, me.employee.empId, '预定重新提交')
    else bill.customerId = refused.customerId
  }
  if (isOtherDeposit && refused.money) billDeposit(store, refused, refused.money)
  return refused
}

function save(payload: BookPayload, context: Context): SavedReservation {
  const { store, me } = context
  requireRight(context, 'mk_contract_reserve_tjyd')
  const lead = payload.bizId ? { id: payload.bizId, type: Number(payload.bizType) } : undefined
  winLead(context, 'renter', lead?.id, '已预定')
  const reservation = payload.resubmit
    ? mend(context, payload)
    : book(store, { ...readReservation(context, payload), lead })
  const { id, templateId, paySignDecision } = reservation
  const due = unpaidBill(store, reservation)
  if (due && reservation.bookType === BookType.offline) receive(context, due, payload)
  const owed = unpaidBill(store, reservation)
  const signs = templateId && !(owed && paySignDecision === PaySignOrder.payFirst)
  const invitation = signs ? reservationSigning.invite(context, { id, templateId, isSendSignUrlSms: 1 }) : undefined
  const { name, phone, bookStatus } = toBooking(context, reservation)
  return {
    ...{ id, name, phone, bookStatus, templateId, ...invitation, isSendEcontract: flag(invitation) },
    h5PayUrl:
      owed && paySignDecision !== PaySignOrder.signFirst ? billPayment.link(store, { billId: owed.id }) : undefined,
    ...submitReservation(store, me.employee, reservation),
  }
}

export const bookingHandlers = [
  answer(addReservation, save),
  answer(reserveLeaseDiscountOptions, () => ({
    schemeId: 'discounts-1',
    options: [9.8, 9.5, 9].map(value => ({ value })),
  })),

  answer(editReservation, (query, context) => {
    const reservation = findReservation(context, query.id, 'mk_contract_reserve_xgydxx')
    if ('signEmpId' in query)
      return void (reservation.signEmpId = requireColleague(context, query.signEmpId, '请选择预定办理人'))
    if (reservation.ended && reservation.ended.how !== 'cancelled') fail('预定已使用或已失效')
    if (!unpaidBill(context.store, reservation))
      refuseUnderApproval(context.store, query.id, '预定正在审批中，不可修改')
    Object.assign(reservation, {
      terms: readTerms(query),
      signDate: timeOfDay(query.signDate) ?? 0,
      preSignDate: timeOfDay(query.preSignDate),
    })
  }),

  answer(appendDeposit, (query, context) => {
    const { store } = context
    const reservation = findReservation(context, query.id, 'mk_contract_reserve_zjdj')
    if (reservation.traceIds.includes(query.traceId)) return
    if (reservation.ended) fail('预定已使用或已失效')
    refuseUnderApproval(store, query.id, '预定正在审批中，不可追加定金')
    const money = requireAmount(query.money, '定金金额', { max: LARGEST_AMOUNT - reservation.money })
    const isReceived = query.receiptStatus === DepositReceipt.received
    if (!isReceived) {
      const signDate = timeOfDay(query.signDate) ?? fail('请选择预计入住日期')
      if (signDate < reservation.signDate) fail('预计入住日期不得早于原预定日期')
      reservation.signDate = signDate
    }
    const bill = billDeposit(store, reservation, money, '追加定金')
    if (isReceived) receive(context, bill, query)
    reservation.money += money
    reservation.traceIds.push(query.traceId)
  }),
]
