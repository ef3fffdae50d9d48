import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { addDays } from '@/areas/billPlan/rules/dates'
import type { CheckInFee } from '@/areas/fees/api'
import { WHOLE_SHARE } from '@/areas/fees/codes'
import { photoSchemes } from '@/areas/people/rules/photos'
import { tenantStates } from '@/areas/tenantContracts/codes'
import type { FileRecord } from '@/core/api/files'
import { stateLook, type StateLook } from '@/core/codes'
import { filledOf } from '@/core/copy'
import { addMonthsWithinMonth, formatDate, formatDay, formatPeriod } from '@/core/date'
import { formatRent, formatYuan, type Fen } from '@/core/money'
import { payCycleText } from '@/core/options'
import type { CheckInEntry, CheckInRecord, Occupant, PersonStay, QuitConfirmation, StayTerms } from '../api'
import { CheckInModel, CheckInStatus, checkInStates, CheckInType, CheckOutConfirmer } from '../codes'
import { contactFrom } from './person'

/** A tenant's own stay: it is shown with the contract, and ends with it. */
export const isOfContract = ({ modelType, contractId }: { modelType?: number; contractId?: string }): boolean =>
  modelType === CheckInModel.ofContract && !!contractId

export const phoneMarkOf = (stay: CheckInEntry) =>
  isOfContract(stay) ? 'mk_contract_tenant_zkdh' : 'mk_house_chec_in_ckrzrdh'

/** Whom to turn to: of an enterprise, whoever acts for it. */
export const contactOf = ({
  name,
  phone,
  managerName = '',
  managerPhone = '',
}: Pick<CheckInEntry, 'name' | 'phone' | 'managerName' | 'managerPhone'>) => ({
  name: name || managerName,
  phone: phone || managerPhone,
})

export const filesOf = ({ annexList }: CheckInRecord, kind: Pick<FileRecord, 'bizType' | 'subBizType'>): FileRecord[] =>
  annexList.filter(file => file.bizType === kind.bizType && file.subBizType === kind.subBizType)

/** Theirs, and those that came with a reservation. */
const paperTypes: (number | undefined)[] = [photoSchemes.person.bizType, photoSchemes.reservation.bizType]

/** Whoever lives there, with their papers, which stand among the record's files. What the profile lacks, the record may tell. */
export function occupantOf({ perfectInfo, annexList, ...record }: CheckInRecord): Occupant {
  const { customerType, name, managerName, phone, managerPhone = '', gender, idType, idNo = '' } = record
  const { profession, employer, paymentType, paymentNo, bank } = record
  return {
    ...{ customerType, name, managerName, phone: phone || managerPhone, gender, idType, idNo },
    ...{ profession, employer, paymentType, paymentNo, bank },
    ...filledOf(perfectInfo),
    ...(!perfectInfo.emergencyList?.some(({ name }) => name) && { emergencyList: contactFrom(record) }),
    fileList: annexList.filter(({ bizType }) => paperTypes.includes(bizType)),
  }
}

export const priceText = (price: Fen | undefined, periodMonth: number): string =>
  periodMonth === PAID_AT_ONCE ? formatYuan(price) : formatRent(price)

/** A stay that follows its house's rent may have none of its own. */
export function rentText(stay: Pick<CheckInRecord, 'price' | 'periodMonth' | 'followRentPrice'>): string {
  const own = typeof stay.price === 'number' ? priceText(stay.price, stay.periodMonth) : ''
  if (!stay.followRentPrice) return own || '-'
  return own ? `${own}（随房源租金）` : '随房源租金'
}

export function settlementText(
  terms: Pick<StayTerms, 'periodMonth' | 'settlementDay' | 'settlementMonth' | 'prePayDays'>,
) {
  const { periodMonth, settlementDay, settlementMonth = 1, prePayDays } = terms
  const cycle = `每${settlementMonth > 1 ? `${settlementMonth}个` : ''}月${settlementDay ? `${settlementDay}日` : ''}结算`
  return `${periodMonth === PAID_AT_ONCE ? '一次性付' : cycle}${prePayDays ? `，提前${prePayDays}天付款` : ''}`
}

/** A recurring fee that names no span of its own runs for as long as the stay. */
export const runsWithStay = ({ beginTime = 0, endTime = 0 }: CheckInFee): boolean => endTime <= beginTime

export function describeFee(fee: CheckInFee): { terms: string; amount: string } {
  const { periodMonth = PAID_AT_ONCE, bearPercent = WHOLE_SHARE } = fee
  const span =
    periodMonth === PAID_AT_ONCE ? '' : formatPeriod(fee.beginTime, runsWithStay(fee) ? undefined : fee.endTime)
  const share = bearPercent === WHOLE_SHARE ? '' : `承担${bearPercent / 100}%`
  return {
    terms: [payCycleText(periodMonth), span, share].filter(Boolean).join(' · '),
    amount: priceText(fee.feeAmount, periodMonth),
  }
}

export const stayPeriodText = (begin: number | undefined, end: number | undefined): string =>
  !begin && end ? `${formatDay(end)}止` : formatPeriod(begin, end)

const confirmers: Record<CheckOutConfirmer, string> = {
  [CheckOutConfirmer.occupant]: '入住人',
  [CheckOutConfirmer.lessor]: '出租方',
}

const confirmerOf = ({ quiteConfirmType }: QuitConfirmation) => quiteConfirmType && confirmers[quiteConfirmType]

/** Whom a check-out waits for; empty when nobody. */
export function subStateOf(stay: CheckInEntry): string {
  const who = stay.status === CheckInStatus.checkedOut && !isOfContract(stay) && confirmerOf(stay)
  return who ? `待${who}确认` : ''
}

export const CONFIRMED = '入住人已确认'

export function quitTip(stay: QuitConfirmation): string {
  const { quiteTemplateId, quiteIsSyncTenant } = stay
  const who = confirmerOf(stay)
  if (who) return `需${who}确认退房信息${quiteTemplateId ? '（含退房协议签署）' : '（不含退房协议签署）'}`
  return quiteIsSyncTenant === 2 ? CONFIRMED : ''
}

/** In a person's history, a stay under a contract stands as its contract does. */
export function stayLook({ checkInType, contractStatus, status }: PersonStay): StateLook {
  if (checkInType !== CheckInType.noContract && contractStatus) return stateLook(tenantStates, contractStatus)
  return stateLook(checkInStates, status, status === CheckInStatus.void ? '已作废' : undefined)
}

/** The days between which an extension may end, and where so many further months end. */
export function extensionOf({ endTime, modelType, renterContract }: CheckInEntry) {
  const end = formatDate(endTime)
  return {
    first: addDays(end, 1),
    last: (modelType === CheckInModel.alone && formatDate(renterContract?.endTime)) || undefined,
    after: (months: number) => addMonthsWithinMonth(end, months),
  }
}
