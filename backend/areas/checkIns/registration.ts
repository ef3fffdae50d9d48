/*
 * Turns a registration, new or submitted again after a refusal, into a stay with its customer,
 * bills and handover. readTerms checks room and terms for the fee preview as well as for
 * `register`, so both work from the same figures. `register` then admits the people, compares the
 * bills sent with the planned ones, and writes the stay before its bills. Only after that does
 * `submit` start the approval, from the stay that `register` returned.
 */
import type { ConfirmedPlan } from '@/areas/billPlan/api'
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { monthsOf } from '@/areas/billPlan/rules/dates'
import {
  addCheckIn,
  previewCheckInFees,
  resubmitCheckIn,
  type CheckInPayload,
  type FeePreviewQuery,
} from '@/areas/checkIns/api'
import { MONTHLY } from '@/areas/checkIns/codes'
import { devicesOpenWithStay } from '@/areas/checkIns/rules/fields'
import { toFeePreview } from '@/areas/checkIns/rules/payload'
import { timeOfDay } from '@/areas/checkIns/rules/person'
import type { CheckInFee } from '@/areas/fees/api'
import { WHOLE_SHARE } from '@/areas/fees/codes'
import { HandoverScene } from '@/areas/handover/codes'
import { feesOfPlan, planOfFees } from '@/areas/checkIns/rules/stayFees'
import { TemplateType } from '@/areas/signing/codes'
import { formatDate } from '@/core/date'
import { feeSubjectTag } from '@/core/dictionaries'
import { requireAmount, withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import { colleagues } from '../accounts/departments'
import { submitForApproval } from '../approvals/actions'
import { approvalOf, wasRefused } from '../approvals/state'
import { requireCredits, requireRightToTick, requireUnchanged } from '../billPlan/actions'
import { feeSubjects } from '../billPlan/generator'
import { dropOpenBills } from '../bills/bills'
import { saveHandover } from '../handover/actions'
import { claimRoom } from '../houses/admission'
import { logChange } from '../houses/log'
import { findRoom } from '../houses/rooms'
import { payersIn } from '../meters/billing'
import { openAccountsOf } from '../meters/holders'
import { findTemplate } from '../signing/templates'
import { checkIn, roomObstacle, takesOccupants } from './actions'
import { checkInScene, stayLines } from './approvals'
import { billStay, planStay } from './billing'
import { conventionSigning } from './documents'
import { findCheckIn, requireDays, requirePlaces } from './guards'
import type { CheckIn } from './model'
import { admit, keepCustomer, phonesOf } from './people'

const RIGHT = 'mk_house_chec_in_blrz'
/**
 * Found once, when the module loads. The fee subjects have to include one with the rent tag, or
 * loading throws.
 */
const rentSubjectId = feeSubjects.find(({ tag }) => tag === feeSubjectTag.rent)!.id

/**
 * Nothing is converted: the text "5" fails just as undefined does. Both bounds belong to the
 * range, so 1 and 31 are valid settlement days.
 */
export const requireWhole = (value: unknown, min: number, max: number, message: string): number =>
  Number.isInteger(value) && Number(value) >= min && Number(value) <= max ? Number(value) : fail(message)

/**
 * The handler has to be a colleague within the caller's own enterprise; an id from elsewhere is
 * refused.
 */
export const requireHandler = ({ store, me }: Context, empId: string): string =>
  colleagues(store, me.enterprise.tenantId).some(employee => employee.empId === empId)
    ? empId
    : fail('请选择入住办理人')

/** Shares are the contract's to say, whatever a request carries. */
const shareUnder = (store: Store, contractId: string | undefined, subjectId = '') =>
  store.tenantContracts.get(contractId)?.occupantShares?.[subjectId] ?? WHOLE_SHARE

export function readFees(store: Store, contractId: string | undefined, fees: CheckInFee[] = []): CheckInFee[] {
  return fees.map(fee => {
    const { name } = feeSubjects.find(({ id }) => id === fee.feeSubjectId) ?? fail('请选择费用科目')
    requireAmount(fee.feeAmount, `${name}金额`, { min: 0 })
    // The name and the share come after the spread, so they replace whatever the request says. A
    // subject for which the contract sets no share is borne whole.
    return { ...fee, feeSubjectName: name, bearPercent: shareUnder(store, contractId, fee.feeSubjectId) }
  })
}

/**
 * Knows two ways to pay, monthly and all at once, and fails on any other period.
 */
function readSettlement({ periodMonth, settlementDay, settlementMonth, prePayDays = 0 }: FeePreviewQuery) {
  const incomplete = '请完善入住费用结算方式'
  const isMonthly = periodMonth === MONTHLY
  if (!isMonthly && periodMonth !== PAID_AT_ONCE) fail(incomplete)
  // For a stay paid at once, day and month are set to undefined even if they were sent. As the
  // keys are present, Object.assign in `register` also clears them on a stay that was monthly
  // before its refusal.
  return {
    periodMonth,
    settlementDay: isMonthly ? requireWhole(settlementDay, 1, 31, incomplete) : undefined,
    settlementMonth: isMonthly ? requireWhole(settlementMonth, 1, 12, incomplete) : undefined,
    prePayDays: requireWhole(prePayDays, 0, 90, incomplete),
  }
}

/** Room and terms of a request, once they have passed every check. `refused` is the stay that is submitted anew. */
export function readTerms(context: Context, query: FeePreviewQuery, refused?: CheckIn) {
  const { store } = context
  // The first day is required, while the end may be missing for a stay without a fixed end.
  const begin = timeOfDay(query.beginTime) ?? fail('请选择入住日期')
  const end = timeOfDay(query.endTime)
  const room = claimRoom(store, findRoom(context, query.houseId).id, '入住', { begin, end })
  if (refused && refused.roomId !== room.id) fail('重新提交不能更换房源')
  const contractId = query.contractId || undefined
  if (contractId) {
    const contract = ownRecord(context, store.tenantContracts.get(contractId), '合同不存在')
    // The contract has to be running and to cover this very room; being the company's own isn't
    // enough.
    if (contract.ended || !contract.roomIds.includes(room.id)) fail('所属合同已失效，或不包含该房源')
    if (!takesOccupants(store, contract)) fail('所选房源已有租客入住，请在其合同中添加同住人')
  }
  // A resubmitted stay sends its own id along, so that it can be told apart from the other stays
  // in the room. A new one has no id yet.
  const obstacle = roomObstacle(store, { id: refused?.id, roomId: room.id, contractId, begin })
  if (obstacle) fail(obstacle)

  // A resubmission keeps the reservation that it had, whatever the request carries, and that
  // reservation isn't tested again below.
  const reservationId = refused ? refused.reservationId : query.houseBookId || undefined
  const reservation =
    !refused && reservationId && ownRecord(context, store.reservations.get(reservationId), '预定不存在')
  // A reservation without a room of its own fits any room, because the fallback makes the
  // comparison equal.
  if (reservation && (reservation.ended || (reservation.roomId ?? room.id) !== room.id))
    fail('预定已失效，或不是该房源的预定')

  const isOnce = query.periodMonth === PAID_AT_ONCE
  requireDays(store, { begin, end, contractId })

  const share = shareUnder(store, contractId, rentSubjectId)
  // Paid at once, the price covers the whole stay: where monthsOf gives 1.5, a monthly 200 000
  // becomes 300 000, rounded to a whole number. Otherwise it stays a month's.
  const listed = isOnce ? Math.round(room.price * monthsOf(formatDate(begin), formatDate(end))) : room.price
  const followsRent = query.followRentPrice === 1
  // A price that follows the rent comes from the room, and the one sent is ignored. Without that
  // the price has to be sent, unless the contract gives the occupant a rent share of 0; a missing
  // price then counts as 0. The planned bill ids are carried over, so that a resubmission doesn't
  // lose track of the bills made before.
  return {
    ...{ roomId: room.id, contractId, reservationId, begin, end, share, followsRent },
    ...readSettlement(query),
    price: followsRent ? listed : requireAmount(query.price ?? (share ? undefined : 0), '入住租金', { min: 0 }),
    deposit: requireAmount(query.deposit, '入住押金', { min: 0 }),
    otherFeeList: readFees(store, contractId, query.otherFeeInfoList),
    plannedBillIds: refused?.plannedBillIds ?? [],
  }
}

/**
 * With no field set it is a plain new registration. `refused` has its record overwritten, while
 * `left` only lends its known phone numbers and changes the form of the plan.
 */
export interface Origin {
  /** The stay that is submitted anew. */
  refused?: CheckIn
  /** The stay that the people come from, in a room change. */
  left?: CheckIn
  /** The bills may depart from what the terms give. */
  mayEditBills?: boolean
}

/** Checks a registration and carries it out, with its bills and its handover. Its approval is the caller's to start. */
export function register(
  context: Context,
  payload: CheckInPayload & Partial<ConfirmedPlan>,
  { refused, left, mayEditBills }: Origin = {},
): CheckIn {
  const { store, me } = context
  const { tenantId } = me.enterprise
  const { empId } = me.employee
  const terms = readTerms(context, toFeePreview(payload), refused)
  // Masked numbers are restored from a single source: the refused stay, else the one left, else
  // the reservation.
  const known = phonesOf(store, refused ?? left ?? store.reservations.get(terms.reservationId))
  const profile = admit(store, tenantId, { ...payload.perfectInfo, fileIds: payload.certPictureIdList }, known)
  // The list replaces the former one as a whole, so co-residents get new ids on a resubmission
  // too.
  const coResidents = (payload.togetherPersonList ?? []).map(person => ({
    ...admit(store, tenantId, person, known),
    id: store.newId(),
  }))
  requirePlaces(store, { ...terms, id: refused?.id, coResidents })
  const templateId = payload.templateId ? findTemplate(payload.templateId, TemplateType.checkIn).id : undefined

  const plan = planStay(store, terms)
  const planned = left ? planOfFees(feesOfPlan(plan)) : plan
  // A request without bills takes the plan itself, so the comparisons below then set the plan
  // against itself.
  const { billInfos = planned, paymentMethod } = payload
  requireCredits(billInfos, planned)
  if (!mayEditBills) requireUnchanged(billInfos, planned)
  requireRightToTick(context, billInfos)

  const room = findRoom(context, terms.roomId)
  // Without the flag, settlesItself stays undefined and toRecord goes by whether the stay has an
  // end. Where the setting lets devices open with the stay, the later of first day and now counts:
  // a stay that begins in three days opens then, one that began yesterday opens now.
  const record = {
    ...{ ...terms, tenantId, profile, coResidents, templateId },
    customerId: keepCustomer(store, tenantId, profile).id,
    signEmpId: requireHandler(context, payload.signEmpId),
    signTime: timeOfDay(payload.signTime) ?? fail('请选择办理日期'),
    settlesItself: payload.isAutoSettlement === 1 || undefined,
    explanation: payload.addExplanation ?? '',
    annexIds: payload.annexIdList ?? [],
    devicesOpenAt: decided(store, devicesOpenWithStay, room.home.deptId)
      ? Math.max(terms.begin, store.now())
      : store.now(),
  }
  // The refused stay is overwritten in place and keeps its id, under which its approvals are
  // found, as well as fields that the record lacks, such as createTime.
  const stay = refused ? Object.assign(refused, record) : checkIn(store, record)
  // The terms may have changed since the refusal, so a signing that goes with the earlier ones is
  // withdrawn.
  conventionSigning.withdraw(store, stay.id)
  // What wasn't paid for the reservation is now owed for the stay.
  if (stay.reservationId) dropOpenBills(store, stay.reservationId, true)
  billStay(store, stay, empId, { billInfos, paymentMethod })
  // A stay that begins later is passed over here; its accounts can still be opened early through
  // openSmartDeviceAccounts.
  if (stay.devicesOpenAt <= store.now()) openAccountsOf(store, room.id, payersIn(store, room.id), me.employee.name)
  // An empty object counts as no handover, just like a missing one.
  if (Object.keys(payload.propertyDelivery ?? {}).length)
    saveHandover(
      store,
      { holder: 'checkIn', bizId: stay.id, roomId: room.id, scene: HandoverScene.moveIn },
      payload.propertyDelivery!,
    )
  // A resubmission has been through here before, so only a first registration without a contract
  // turns the room to let.
  if (!refused && !stay.contractId) {
    room.setStatus = undefined
    logChange(store, room, 5, '办理入住，房态变更为已租', empId)
  }
  return stay
}

function refusedStay(context: Context, id: string | undefined): CheckIn {
  const stay = findCheckIn(context, id, RIGHT)
  const approval = approvalOf(context.store, stay.id)
  // The approval of a check-out is kept under the same stay id, so the scene is compared too: a
  // refused check-out doesn't open the way to a resubmission.
  const isRefused = wasRefused(approval) && approval.scene === checkInScene.id
  return isRefused && !stay.ended ? stay : fail('只有被驳回或已撤销的入住才可重新提交')
}

/**
 * The approval's lines are read from the stored stay, so this has to come after `register`.
 */
function submit({ store, me }: Context, stay: CheckIn) {
  const submission = { by: me.employee, bizId: stay.id, lines: stayLines(store, stay) }
  return { id: stay.id, ...submitForApproval(store, checkInScene, submission) }
}

/**
 * The right is asked for all three requests. A preview that names an id is held to the rules of a
 * resubmission, so it fails for a stay that wasn't refused.
 */
export const registrationHandlers = withRight(RIGHT, [
  answer(previewCheckInFees, (query, context) => ({
    feeInfoList: planStay(
      context.store,
      readTerms(context, query, query.id ? refusedStay(context, query.id) : undefined),
    ),
  })),
  answer(addCheckIn, (payload, context) => submit(context, register(context, payload))),
  answer(resubmitCheckIn, (payload, context) =>
    submit(context, register(context, payload, { refused: refusedStay(context, payload.id) })),
  ),
])
