import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { FeeDirection } from '@/areas/bills/codes'
import { later, monthsOf } from '@/areas/billPlan/rules/dates'
import type { HouseFee } from '@/areas/houses/rules/prices'
import type { CheckInFee } from '@/areas/fees/api'
import { AmountRule, PayCycle, WHOLE_SHARE } from '@/areas/fees/codes'
import type { PropertyDelivery } from '@/areas/handover/api'
import type { HouseEntry } from '@/areas/houses/api/houses'
import type { ContractHouseEntry } from '@/areas/houses/api/links'
import { CertificateKind, CustomerType } from '@/areas/people/codes'
import { photoSchemes, photosFromFiles } from '@/areas/people/rules/photos'
import type { BookEntry, BookRecord } from '@/areas/reservations/api'
import type { FileRecord } from '@/core/api/files'
import { filledOf, pick } from '@/core/copy'
import { formatDate, formatPeriod } from '@/core/date'
import { toFen } from '@/core/money'
import type { CheckInRecord } from '../api'
import { MONTHLY, stayFiles } from '../codes'
import { Settlement, type CheckInFields, type StayFields } from './fields'
import { fromOccupant, newPerson, timeOfDay, type Person } from './person'
import { filesOf, occupantOf, runsWithStay } from './record'

export type Typed = number | null | undefined

/** A registration while it is filled in. Days are "YYYY-MM-DD". */
export interface CheckInForm {
  id?: string
  house?: HouseEntry
  /** The house's contracts; where there are any, the stay belongs to one of them. */
  contracts: ContractHouseEntry[]
  contractId: string
  reservationId?: string
  person: Person
  coResidents: Person[]
  beginTime: string
  endTime: string
  periodMonth: number
  settlementDay: Typed
  settlementMonth: Typed
  prePayDays: Typed
  price: Typed
  deposit: Typed
  followRentPrice: boolean
  /** Only a move by application asks: the stay has no rent of its own then, and needs no end. */
  isAutoSettlement?: number
  priceBearPercent?: number
  otherFeeList: CheckInFee[]
  delivery?: PropertyDelivery
  addExplanation: string
  attachments: FileRecord[]
  signEmpId: string
  signEmpName: string
  signTime: string
  templateId: string
  /** What is sent anew goes back whole, also what this form doesn't show. */
  refused?: CheckInRecord
}

export type Reserved = Pick<
  BookEntry,
  | 'id'
  | 'houseId'
  | 'housePid'
  | 'houseAddress'
  | 'name'
  | 'gender'
  | 'phone'
  | 'certificateType'
  | 'certificateNo'
  | 'signDate'
  | 'picList'
> &
  Pick<BookRecord, 'agreePrice' | 'agreeDeposit' | 'agreeDepositMonth' | 'actualPrice' | 'domicileAddress'> &
  Pick<BookRecord, 'leaseDiscountValue' | 'discount'> & {
    deptId?: string
    otherExpenseList?: HouseFee[]
  }

const numberOf = (preset: number | '' | undefined) => ((preset ?? '') === '' ? undefined : Number(preset))

export function newForm(fields: CheckInFields, today: string, handler?: { empId: string; name: string }): CheckInForm {
  const fee = fields.moveInfo.moveFee?.type ? fields.moveInfo.moveFee : undefined
  const day = timeOfDay(today)
  return {
    contracts: [],
    contractId: '',
    person: newPerson(fields.checkInInfo, fields.checkInMoreInfo),
    coResidents: [],
    beginTime: today,
    endTime: '',
    periodMonth: numberOf(fee?.type) ?? MONTHLY,
    settlementDay: numberOf(fee?.date),
    settlementMonth: numberOf(fee?.mounth),
    prePayDays: numberOf(fee?.day),
    price: undefined,
    deposit: undefined,
    followRentPrice: false,
    otherFeeList: fields.otherExpenses.map(line => ({
      ...line,
      feeAmount: (line.feeAmount ?? '') === '' ? undefined : toFen(line.feeAmount),
      beginTime: day,
      endTime: day,
      bearPercent: WHOLE_SHARE,
    })),
    addExplanation: '',
    attachments: [],
    signEmpId: handler?.empId ?? '',
    signEmpName: handler?.name ?? '',
    signTime: today,
    templateId: fields.convention.default ?? '',
  }
}

/** What the fees of a house follow from. */
export type StayCosts = Days &
  Pick<CheckInForm, 'periodMonth' | 'settlementMonth' | 'price' | 'house' | 'contractId'> &
  Partial<Pick<CheckInForm, 'followRentPrice' | 'isAutoSettlement' | 'priceBearPercent'>>

/** What a house or a reservation charges besides the rent, and after that the stay's own fees of other subjects. */
export function withHouseFees(stay: StayCosts, own: readonly CheckInFee[], ofHouse: readonly HouseFee[]): CheckInFee[] {
  const { beginTime, endTime, periodMonth: way, settlementMonth } = stay
  const days = { beginTime: timeOfDay(beginTime), endTime: timeOfDay(endTime || beginTime) }
  const cycles: Record<number, number> = {
    [PayCycle.withRent]: way === PayCycle.once ? way : (settlementMonth ?? MONTHLY),
    [PayCycle.withFirstBill]: PayCycle.once,
  }
  // What is paid at once is the price of all months, and so is what is paid with it.
  const months = (way === PayCycle.once && monthsOf(beginTime, endTime)) || 1
  // A rent that is out of sight may have been another house's.
  const rent = (hasOwnRent(stay) ? (stay.price ?? 0) / months : stay.house?.actualPrice) ?? 0
  const fees = ofHouse
    .filter(({ feeDirection }) => feeDirection !== FeeDirection.pay)
    .map(({ feeSubjectId, feeSubjectName, type, price, percent, periodMonth }) => {
      const amount = type === AmountRule.percentOfRent ? (rent * (percent ?? 0)) / 100 : (price ?? undefined)
      return {
        ...{ feeSubjectId, feeSubjectName, ...days, bearPercent: WHOLE_SHARE },
        periodMonth: cycles[periodMonth ?? 0] ?? periodMonth,
        feeAmount: amount && Math.round(amount * (periodMonth === PayCycle.withRent ? months : 1)),
      }
    })
  return [...fees, ...own.filter(one => !fees.some(fee => fee.feeSubjectId === one.feeSubjectId))]
}

/** What goes with the people, wherever they live. What was paid for a whole stay is no price of another one. */
export function carriedOver(record: CheckInRecord, fields: CheckInFields): Partial<CheckInForm> {
  const { id, deposit, addExplanation } = record
  return {
    ...{ id, deposit, addExplanation },
    price: record.periodMonth === PAID_AT_ONCE ? undefined : record.price,
    // What a stay that its contract paid for leaves open is as the company has it.
    ...filledOf(pick(record, ['settlementDay', 'settlementMonth', 'prePayDays'])),
    // Somebody who has moved by an application may have none on record.
    periodMonth: record.periodMonth || MONTHLY,
    person: fromOccupant(occupantOf(record), fields.checkInMoreInfo),
    coResidents: record.togetherPersonList.map(person => fromOccupant(person, fields.togetherMoreInfo)),
    followRentPrice: record.followRentPrice === 1,
  }
}

const attachmentsOf = (record: CheckInRecord): FileRecord[] => filesOf(record, stayFiles.attachment)

/** Only what is paid month by month settles itself. */
export const settlesItself = ({
  isAutoSettlement,
  periodMonth,
}: Pick<CheckInForm, 'isAutoSettlement' | 'periodMonth'>): boolean => !!isAutoSettlement && periodMonth === MONTHLY

/** The contract pays all of the rent. */
export const bearsNoRent = ({
  contractId,
  priceBearPercent,
}: Partial<Pick<CheckInForm, 'contractId' | 'priceBearPercent'>>): boolean => !!contractId && priceBearPercent === 0

/** A rent is agreed: the occupant neither pays what the house costs by then, nor nothing. */
export const hasOwnRent = (stay: StayCosts): boolean =>
  !stay.followRentPrice && !settlesItself(stay) && !bearsNoRent(stay)

/** How somebody who moves by an application settles: as the department does, and else as they did until now. */
export function settledBy(
  { settlementMode, settlementDay, settlementMonth }: StayFields,
  record: CheckInRecord,
): Partial<CheckInForm> {
  const isAuto = settlementMode?.default
    ? Number(settlementMode.default) === Settlement.automatic
    : !!record.isAutoSettlement
  const usualDay = Number(settlementDay?.default) || undefined
  return {
    isAutoSettlement: Number(isAuto),
    followRentPrice: false,
    ...(isAuto && { periodMonth: MONTHLY }),
    settlementDay: (isAuto && usualDay) || record.settlementDay || usualDay,
    settlementMonth: Number(settlementMonth?.default) || 1,
  }
}

/**
 * The other fees that go with the people into a stay from `begin`. Deposits are paid back with the old stay, and so
 * are due again; whatever else is paid once has been charged there.
 */
export function carriedFees(
  { otherFeeList, endTime: leaving }: Pick<CheckInRecord, 'otherFeeList' | 'endTime'>,
  begin: string,
  isDeposit: (fee: CheckInFee) => boolean,
): CheckInFee[] {
  return otherFeeList.flatMap(fee => {
    const { feeSubjectId, feeSubjectName, feeSubjectLable, feeAmount, unEditable } = fee
    const { periodMonth = PayCycle.once } = fee
    const isOnce = periodMonth === PayCycle.once
    const end = isOnce || runsWithStay(fee) || formatDate(fee.endTime) === formatDate(leaving) ? '' : fee.endTime
    if (isOnce ? !isDeposit(fee) : end && formatDate(end) <= begin) return []
    const beginTime = timeOfDay(isOnce ? begin : later(begin, formatDate(fee.beginTime)))
    const same = { feeSubjectId, feeSubjectName, feeSubjectLable, periodMonth, feeAmount, unEditable }
    return { ...same, beginTime, endTime: end || beginTime, bearPercent: WHOLE_SHARE }
  })
}

/** All of a saved check-in, to be submitted anew. */
export function fromRecord(record: CheckInRecord, fields: CheckInFields): Partial<CheckInForm> {
  const { houseId, housePid, fullAddress, deptId, price, priceBearPercent, signEmpId, signEmpName } = record
  return {
    ...carriedOver(record, fields),
    ...{ price, priceBearPercent, signEmpId, signEmpName },
    house: { houseId, housePid, fullAddress, deptId },
    contractId: record.contractId ?? '',
    beginTime: formatDate(record.beginTime),
    endTime: formatDate(record.endTime),
    signTime: formatDate(record.signTime),
    otherFeeList: record.otherFeeList.map(line => ({ ...line })),
    attachments: attachmentsOf(record),
    templateId: record.templateId ?? '',
    refused: record,
  }
}

/** The agreed end and the running fees hold on for whoever moves. `isDeposit`: see `carriedFees`. */
export function movedOn(
  record: CheckInRecord,
  fields: CheckInFields,
  beginTime: string,
  isDeposit: (fee: CheckInFee) => boolean,
): Partial<CheckInForm> {
  const endTime = formatDate(record.endTime)
  return {
    ...carriedOver(record, fields),
    endTime: endTime > beginTime ? endTime : '',
    otherFeeList: carriedFees(record, beginTime, isDeposit),
    attachments: attachmentsOf(record),
  }
}

/** Whoever has reserved the house. */
export function reservedBy(reserved: Reserved): Partial<Person> {
  const { name, gender, phone, certificateType, certificateNo = '', domicileAddress, picList } = reserved
  const idType = certificateType || CertificateKind.identityCard
  return {
    ...{ name, gender, phone, idType, idNo: certificateNo, domicileAddress },
    certificate: { kind: idType, number: certificateNo },
    photos: photosFromFiles(picList, photoSchemes.reservation),
  }
}

export const contractOf = ({ contracts, contractId }: CheckInForm) =>
  contracts.find(({ bizId }) => bizId === contractId)

export const contractText = (contract: ContractHouseEntry): string =>
  contract.customerType === CustomerType.enterprise
    ? [contract.name, contract.managerName, contract.managerPhone].filter(Boolean).join('-')
    : `${contract.name}-${contract.phone}( ${formatPeriod(contract.beginTime, contract.endTime, { separator: '-' })})`

export type Days = Pick<CheckInForm, 'beginTime' | 'endTime'>

/** Fees that began or ended with the stay go on doing so when its days change, and none begins before it. */
export function moveFees(fees: readonly CheckInFee[], before: Days, after: Days): CheckInFee[] {
  const lastDay = ({ beginTime, endTime }: Days) => endTime || beginTime
  return fees.map(fee => {
    const [begin, end] = [formatDate(fee.beginTime), formatDate(fee.endTime)]
    const first = begin === before.beginTime || begin < after.beginTime ? after.beginTime : begin
    const last = end === lastDay(before) ? lastDay(after) : runsWithStay(fee) ? first : end
    // One that is over by then is left for the user to judge.
    const isOver = !runsWithStay(fee) && last <= first && last === end
    return isOver ? fee : { ...fee, beginTime: timeOfDay(first), endTime: timeOfDay(last) }
  })
}
