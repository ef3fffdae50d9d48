/*
 * Changes stays that are already registered: their terms, fees, handler, people and length.
 * Handlers fetch the stay through `stayToChange`, check what was sent and then write to the stay
 * directly. New terms go through `changeTerms`, which remakes the open bills, whereas an extension
 * goes through `extendStay`, which bills the added days only. What `note` writes goes to the
 * stay's follow-ups.
 */
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import {
  addCheckInPerson,
  editCheckIn,
  editCheckInHandler,
  editCheckInPerson,
  renewCheckIn,
  type Occupant,
} from '@/areas/checkIns/api'
import { MONTHLY, PersonRole } from '@/areas/checkIns/codes'
import { timeOfDay } from '@/areas/checkIns/rules/person'
import { runsWithStay } from '@/areas/checkIns/rules/record'
import { editOtherFee } from '@/areas/fees/api'
import { update } from '@/core/copy'
import { daysBetween, formatDate, formatDay, formatPeriod } from '@/core/date'
import { requireAmount } from '../../checks'
import { addDays } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { addFollowUp } from '../followUps/actions'
import { handOver } from '../bills/bills'
import { customerOf, isStill } from '../people/customers'
import { billOnward, billStay } from './billing'
import { isPaying } from '../bills/state'
import { requireDays, requirePlaces, stayToChange } from './guards'
import type { CheckIn, Terms } from './model'
import { admit, keepCustomer, phonesOf, updateCustomer } from './people'
import { readFees, requireHandler, requireWhole } from './registration'

/** Writes into the stay's follow-ups what was done with it. */
export const note = (
  { store, me }: Context,
  { id, tenantId }: CheckIn,
  content: string,
  fileIds: string[] = [],
): void =>
  void addFollowUp(store, { tenantId, family: 'checkIn', bizId: id, empId: me.employee.empId, content, fileIds })

/** Other terms make other bills; the same terms leave them alone. */
function changeTerms(context: Context, stay: CheckIn, terms: Partial<Terms>, what: string): void {
  const { store, me } = context
  // Both sides list the stay's keys in the same order, and JSON leaves out undefined values, so an
  // absent end equals an undefined one. Unchanged terms return here, even while a payment is being
  // processed.
  if (JSON.stringify({ ...stay, ...terms }) === JSON.stringify(stay)) return
  if (isPaying(store, stay)) fail('入住账单存在处理中的收付款，暂不可修改')
  // The terms must be on the stay before `billStay` runs, because it plans from the stay itself.
  Object.assign(stay, terms)
  billStay(store, stay, me.employee.empId)
  note(context, stay, `${what}，未收账单已重新生成`)
}

function personOf(
  { store }: Context,
  stay: CheckIn,
  sent: Occupant & { type: number; checkInId: string; rmPicVideoIdList?: string[] },
) {
  // These fields belong to the request; taking them out keeps them from being stored with the
  // person.
  const { type: _type, checkInId: _stay, rmPicVideoIdList: _removed, ...person } = sent
  return admit(store, stay.tenantId, person, phonesOf(store, stay))
}

/** Gives a stay that has an end a later one, and bills the further days. */
export function extendStay({ store, me }: Context, stay: CheckIn, end: number): void {
  // The caller must have made sure that there is an end, as the renewal handler does. The old end
  // is kept because the steps below still compare with it after `stay.end` has changed.
  const before = stay.end!
  // Under a renewed contract, it may have begun before that did.
  requireDays(store, { ...stay, begin: end, end })
  // Places are checked from the day after the old end, since the days before it are not new.
  requirePlaces(store, { ...stay, begin: addDays(before, 1), end })

  // Recurring fees that ended with the stay move along with it. This has to come before billing,
  // which cuts a fee off at its `endTime` and would leave it out of the added days.
  for (const fee of stay.otherFeeList)
    if (fee.periodMonth !== PAID_AT_ONCE && !runsWithStay(fee) && formatDate(fee.endTime) === formatDate(before))
      fee.endTime = end
  // A price for the whole stay grows by the day.
  const isOnce = stay.periodMonth === PAID_AT_ONCE
  // For 500000 over March 17 to May 15, 60 days, ten more days cost 500000 × 10 / 60 = 83333,
  // rounded. The + 1 counts the first day of the stay too.
  const price = isOnce
    ? Math.round((stay.price * daysBetween(before, end)) / (daysBetween(stay.begin, before) + 1))
    : stay.price
  // Billing runs up to the end in the terms it is given, so the new end is set before they are
  // copied.
  stay.end = end
  // The copy carries the price of the added days, so a rent paid at once isn't charged in full
  // again.
  billOnward(store, stay, me.employee.empId, { ...stay, price })
  // Added after billing, so that the stored price covers the whole longer stay and a later edit or
  // extension starts from the total.
  if (isOnce) stay.price += price
}

export const editingHandlers = [
  answer(editCheckIn, (form, context) => {
    const stay = stayToChange(context, form.id)
    const isAuto = form.isAutoSettlement === 1 && stay.periodMonth === MONTHLY
    const days = { begin: timeOfDay(form.beginTime) ?? fail('请选择入住日期'), end: timeOfDay(form.endTime ?? '') }
    requireDays(context.store, { ...stay, ...days })
    // Places are counted again only if the days change; another price takes up no room.
    if (days.begin !== stay.begin || days.end !== stay.end) requirePlaces(context.store, { ...stay, ...days })
    // A null price means that none was sent and keeps the present one; zero is a valid price.
    const price = form.price === null ? stay.price : requireAmount(form.price, '入住租金', { min: 0 })
    if (price !== stay.price) stay.followsRent = false
    // Compares with the old end, as `stay` isn't changed until `changeTerms`. Fees that end at
    // that very time follow the stay to its new end.
    const endsWithStay = (end: number | undefined) => !!stay.end && end === stay.end
    const terms = {
      ...days,
      price,
      deposit: requireAmount(form.deposit, '入住押金', { min: 0 }),
      ...(isAuto && {
        settlementDay: requireWhole(form.settlementDay, 1, 31, '请选择自动结算日期!'),
        settlementMonth: requireWhole(form.settlementMonth, 1, 12, '请完善入住费用结算方式'),
      }),
      otherFeeList: stay.otherFeeList.map(fee =>
        endsWithStay(fee.endTime) ? { ...fee, endTime: days.end ?? fee.beginTime } : fee,
      ),
    }
    changeTerms(context, stay, terms, `修改入住信息（${formatPeriod(days.begin, days.end)}）`)
    // Written apart from the terms, so a new explanation or annex is saved without remaking bills.
    update(stay, { settlesItself: isAuto, explanation: form.addExplanation ?? '', annexIds: form.annexIdList ?? [] })
  }),

  answer(editOtherFee, ({ checkInId, otherFeeList }, context) => {
    const stay = stayToChange(context, checkInId)
    changeTerms(context, stay, { otherFeeList: readFees(context.store, stay.contractId, otherFeeList) }, '修改其他费用')
  }),

  answer(editCheckInHandler, ({ id, signEmpId }, context) => {
    // No bill is remade here, but `billOpenStays` passes `signEmpId` on for the bills it adds
    // later.
    stayToChange(context, id).signEmpId = requireHandler(context, signEmpId)
  }),

  answer(addCheckInPerson, (sent, context) => {
    const stay = stayToChange(context, sent.checkInId)
    // The person is added first so that `requirePlaces` counts them with the others.
    stay.coResidents.push({ ...personOf(context, stay, sent), id: context.store.newId() })
    requirePlaces(context.store, stay)
  }),

  answer(editCheckInPerson, (sent, context) => {
    const isOccupant = sent.type === PersonRole.occupant
    const stay = stayToChange(context, sent.checkInId, isOccupant ? undefined : 'mk_house_chec_in_bjtzrxx')
    const person = personOf(context, stay, sent)
    if (isOccupant) {
      stay.profile = person
      const { store } = context
      const customer = customerOf(store, stay)
      // A correction changes the customer's record, which their other stays share. Someone else
      // gets a record of their own below, so those stays keep the right name.
      if (isStill(customer, { ...person, certificateNo: person.idNo })) {
        updateCustomer(customer, person)
        // A registration without a number keeps the known one; here it may be taken away.
        customer.certificateNo = person.idNo
      } else {
        handOver(store, stay, keepCustomer(store, stay.tenantId, person).id)
      }
      return
    }
    // The entry is replaced whole, so the person sent must carry the id of the co-resident meant.
    const index = stay.coResidents.findIndex(({ id }) => id === person.id)
    if (index < 0) fail('同住人不存在')
    stay.coResidents[index] = person
  }),

  answer(renewCheckIn, ({ checkInId, remark, fileIdList = [], newBeginTime, newEndTime }, context) => {
    const stay = stayToChange(context, checkInId, 'mk_house_chec_in_xrz')
    const before = stay.end ?? fail('该入住无结束日期，不支持续时长')
    // The new period must begin the day after the present end. A repeated request or one from an
    // outdated page fails here instead of extending the stay twice.
    if (daysBetween(before, newBeginTime) !== 1) fail('入住周期已变更，请刷新后重试')
    const end = timeOfDay(newEndTime) ?? fail('请选择离房日期')
    if (end <= before) fail('离房日期须晚于原预计离房日期')
    extendStay(context, stay, end)
    stay.annexIds.push(...fileIdList)
    // An empty remark is filtered out, so the note then has no trailing colon.
    note(context, stay, [`续住至${formatDay(end)}`, remark?.trim()].filter(Boolean).join('：'), fileIdList)
  }),
]
