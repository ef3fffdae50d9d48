import { depositAfter } from '@/areas/billPlan/rules/deposit'
import { addDays, endOfWholeMonths, lengthOf, ownEnd } from '@/areas/billPlan/rules/dates'
import { CertificateKind, type Sex } from '@/areas/people/codes'
import { photoSchemes, photosFromFiles } from '@/areas/people/rules/photos'
import type { BookEntry, BookRecord } from '@/areas/reservations/api'
import { pick } from '@/core/copy'
import type { DateValue } from '@/core/date'
import type { Mark } from '@/core/marks'
import { fitsMasked } from '@/core/text'
import type { ContractPayload } from '../api/drafting'
import { ContractModel, ResetType, SigningKind } from '../codes'
import type { ContractFormQuery } from '../screens'
import type { ContractForm, SignerForm } from './convert'
import { stayingOn } from './people'
import { noSegments } from '@/areas/billPlan/rules/periods'
import { DynamicPricing, rentBeforeDiscount } from './rent'
import { NO_RENT_FREE } from './term'

// The ways into the form, and out of it.

/** A reservation with what was agreed for the contract. */
export interface SignedReservation extends BookEntry, Partial<Omit<BookRecord, keyof BookEntry>> {
  /** 1: its deposit was refunded, and is taken back with the contract. */
  isRevertSign?: number
}

/** A tenant's lead, or a reservation that was made online. */
export interface Prospect {
  id: string
  name: string
  phone: string
  gender?: Sex
  deptId?: string
  deptName?: string
  sourceChannelId?: string
  /** 1 a month, 2 three, 3 six; anything else a year. */
  leasePeriod?: number
  predictCheckinTime?: DateValue
  houseId?: string
  fullAddress?: string
}

/** The row of `formVariants` by which the form begins, or for an owner's contract that of `ownerVariants`. */
export function modeOf({ id, contractResetStatus, renew }: Omit<ContractFormQuery, 'type'>) {
  if (!id) return 'new'
  return !contractResetStatus ? 'renewal' : renew ? 'resubmission' : 'reset'
}

/** How many screens the form goes back after its save; 'list' where the contracts' list comes next. */
export function exitFor(query: ContractFormQuery): number | 'list' {
  const { type, goType, houseAdd, houseReserve, houseId, contractResetStatus } = query
  if (contractResetStatus) return type === 'reserveOperateFul' ? 1 : 'list'
  if (houseReserve === 'indexReserve' || (goType === 'houseFul' && !houseAdd)) return 2
  return type || houseId || houseAdd || goType === 'list' || goType === 'extendroom' ? 1 : 'list'
}

export const leadMonths = ({ leasePeriod }: Prospect): number => [1, 3, 6][(leasePeriod ?? 0) - 1] ?? 12

export const depositCounts = ({ billFlowAuditStatus, feeInProcessAllDeduction }: SignedReservation): boolean =>
  !billFlowAuditStatus || feeInProcessAllDeduction === 1

/** A reservation without a number says nothing of its kind. */
const kindIn = ({ certificateNo, certificateType }: SignedReservation) =>
  certificateNo ? certificateType || CertificateKind.identityCard : undefined

/** Whoever reserved, as the tenant. */
export const reservedBy = (reservation: SignedReservation): Partial<SignerForm> => ({
  ...pick(reservation, ['name', 'phone', 'certificateNo', 'gender', 'domicileAddress', 'isHaveHouse']),
  ...pick(reservation, ['talentCategory', 'politicalOutlook', 'subsidyPrice']),
  educationId: reservation.talentEducationId,
  certificateType: kindIn(reservation),
  photos: photosFromFiles(reservation.picList, photoSchemes.reservation),
})

/** The same person, signing for an enterprise. */
export const signingFor = (reservation: SignedReservation): Partial<SignerForm> => ({
  ...{ managerName: reservation.name, managerPhone: reservation.phone, principalGender: reservation.gender },
  ...{ principalIdType: kindIn(reservation), principalIdNo: reservation.certificateNo },
})

/** The rent of a contract on that day, where it has risen since the first one. */
export function risenRent(form: ContractForm, day: string): Partial<ContractForm> {
  const { customizeInfoList } = form
  const price = customizeInfoList.findLast(({ beginTime }) => beginTime <= day)?.price
  if (price === undefined || price === form.price) return {}
  return {
    price,
    deposit: depositAfter(form, customizeInfoList[0]!.price ?? form.price, price),
    primevalPrice: rentBeforeDiscount({ ...form, price }),
  }
}

/** The contract that follows this one, at its last rent: from the day after its end, for as many whole months or those that were asked for. */
export function renewalOf(form: ContractForm, contractPid: string, today: string, wishedMonths?: number): ContractForm {
  const { year, month } = lengthOf(form.beginTime, ownEnd(form))
  const beginTime = addDays(form.endTime, 1)
  const endTime = endOfWholeMonths(beginTime, wishedMonths || 12 * year + month || 1)
  return {
    ...form,
    ...risenRent(form, form.endTime),
    ...NO_RENT_FREE,
    ...noSegments(),
    ...{ contractPid, beginTime, endTime, predictBeginTime: beginTime, predictEndTime: endTime },
    signType: SigningKind.renewal,
    contractNo: '',
    signTime: today,
    files: [],
    isRevertSign: undefined,
    isProduceRentDeposit: 1,
    isDynamicPricing: DynamicPricing.off,
    // Days that a fee may have are those of the former term.
    otherExpenses: form.otherExpenses.map(fee => ({ ...fee, beginTime: undefined, endTime: undefined })),
    signer: stayingOn(form.signer, { beginTime, endTime }),
  }
}

const models = [
  { id: ContractModel.oneHouse, name: '单房源合同', mark: 'mk_contract_tenant_tjdfyht' },
  { id: ContractModel.severalHouses, name: '多房源合同', mark: 'mk_contract_tenant_moretjdfyht' },
  { id: ContractModel.framework, name: '企业框架合同', mark: 'mk_contract_tenant_moretjdfyht' },
] as const

/** The kinds of contract that somebody may draw up. */
export const offeredModels = (holds: (mark: Mark) => boolean) => models.filter(({ mark }) => holds(mark))

/** What a save says of where the contract comes from. A lead stays open while somebody else's reservation is signed. */
export function linksOf(
  query: ContractFormQuery,
  prospect?: Prospect,
  reservation?: Pick<SignedReservation, 'name' | 'phone'>,
): Partial<ContractPayload> {
  const { id: contractId, contractResetStatus, resetType, roomExtendApplyId, type } = query
  if (contractResetStatus) return { isReset: 1, contractId, resetType: Number(resetType) || ResetType.signAnew }
  // A lead whose number is kept back is known by name.
  const isNamed = !prospect?.phone && reservation?.name === prospect?.name
  const isTheirs = !reservation || isNamed || fitsMasked(reservation.phone, prospect?.phone)
  return {
    roomExtendApplyId,
    ...(prospect && isTheirs && { bizId: prospect.id, bizType: type === 'onlineResDetail' ? 2 : 1 }),
  }
}
