import type { PropertyDelivery } from '@/areas/handover/api'
import { hasHandedOver, toMoveInForm } from '@/areas/handover/rules/record'
import { WHOLE_SHARE } from '@/areas/fees/codes'
import { CustomerType } from '@/areas/people/codes'
import { withEmptied } from '@/core/copy'
import type { Fen } from '@/core/money'
import { getOptionLabel } from '@/core/options'
import type { CheckInPayload, FeePreviewQuery, Occupant } from '../api'
import { MONTHLY } from '../codes'
import { contractOf, hasOwnRent, settlesItself, type CheckInForm, type Typed } from './form'
import { isEnterprise, timeOfDay, toContactFields, toOccupant, type Person } from './person'
import { occupantOf } from './record'

/** Of a form that has passed its checks. */
export function toPayload(form: CheckInForm, today: string): CheckInPayload {
  const { id, contractId, periodMonth, signEmpId, signEmpName, templateId, addExplanation, otherFeeList } = form
  const { houseId, housePid, fullAddress, deptId } = form.house!
  const { refused } = form
  const toSent = (person: Person, saved: Occupant | undefined) => withEmptied(toOccupant(person, today), saved ?? {})
  const { fileIds, ...perfectInfo } = toSent(form.person, refused && occupantOf(refused))
  const { customerType, name, managerName, phone, gender, idType, idNo } = perfectInfo
  const followsRent = form.followRentPrice || settlesItself(form)
  const isApplied = form.isAutoSettlement !== undefined
  const monthly = (value: Typed) => (periodMonth === MONTHLY ? (value ?? undefined) : undefined)
  const terms = {
    endTime: timeOfDay(form.endTime),
    price: hasOwnRent(form) ? (form.price ?? undefined) : undefined,
    settlementDay: monthly(form.settlementDay),
    settlementMonth: monthly(form.settlementMonth),
  }
  return {
    ...refused,
    ...{ id, houseId, housePid, fullAddress, deptId, contractId, feeBearer: contractOf(form)?.feeBearer },
    ...{ name, phone, gender, idType, idNo, perfectInfo, certPictureIdList: fileIds },
    ...{ customerType, managerName, managerPhone: undefined },
    ...(isEnterprise(perfectInfo) && { managerPhone: phone, phone: '' }),
    ...{ periodMonth, signEmpId, signEmpName, templateId, addExplanation, otherFeeList },
    togetherPersonList: form.coResidents.map(person =>
      toSent(
        person,
        refused?.togetherPersonList.find(({ id }) => id && id === person.id),
      ),
    ),
    beginTime: timeOfDay(form.beginTime)!,
    ...withEmptied(terms, refused ?? {}),
    signTime: timeOfDay(form.signTime)!,
    deposit: form.deposit as Fen,
    followRentPrice: Number(followsRent),
    ...((refused || isApplied) && ofMover(perfectInfo)),
    ...(isApplied && { isAutoSettlement: Number(settlesItself(form)) }),
    // What was refused may have settled itself. With an end and a rent of its own, it doesn't any more.
    ...(refused && form.endTime && !followsRent && { isAutoSettlement: 0 }),
    priceBearPercent: contractId ? form.priceBearPercent : 0,
    prePayDays: form.prePayDays ?? undefined,
    annexIdList: form.attachments.map(file => file.id),
    propertyDelivery: form.delivery && toDelivery(form.delivery, isApplied),
    // One that is sent anew keeps what its record names.
    ...(form.reservationId && { extraScene: { bizId: form.reservationId, mark: 'house_book' } }),
  }
}

/** Of a mover by application nothing is kept where nothing was recorded. */
const toDelivery = (delivery: PropertyDelivery, isApplied: boolean) =>
  isApplied && !hasHandedOver(delivery) && !delivery.fileDTOList.length ? {} : toMoveInForm(delivery, { isOwn: false })

/** What gateways read of a mover by application in the record itself, and not in its profile. */
function ofMover({ customerType = CustomerType.person, ...person }: Occupant): Partial<CheckInPayload> {
  const { profession, employer, paymentType, paymentNo, bank, emergencyList: [contact] = [] } = person
  const professionName = getOptionLabel('professionData', profession) || undefined
  return {
    ...{ customerType, profession, professionName, employer, paymentType, paymentNo, bank },
    ...toContactFields(contact),
  }
}

export function toFeePreview(payload: CheckInPayload): FeePreviewQuery {
  const { id, houseId, contractId, beginTime, endTime, price, deposit, followRentPrice } = payload
  const { periodMonth, settlementDay, settlementMonth, prePayDays } = payload
  return {
    ...{ id, houseId, contractId, beginTime, endTime, price, deposit, followRentPrice },
    ...{ periodMonth, settlementDay, settlementMonth, prePayDays },
    otherFeeInfoList: payload.otherFeeList,
    houseBookId: payload.extraScene?.bizId,
    priceBearPercent: contractId ? payload.priceBearPercent : WHOLE_SHARE,
  }
}
