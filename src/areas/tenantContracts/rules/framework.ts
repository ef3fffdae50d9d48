import type { ContractFee, PlanLine } from '@/areas/billPlan/api'
import { defaultPayday, type PaydayOption } from '@/areas/billPlan/rules/payday'
import { AmountRule, DiscountType, FeeBearer, FrameworkAmount, WHOLE_SHARE } from '@/areas/fees/codes'
import { CustomerType } from '@/areas/people/codes'
import { formatDay } from '@/core/date'
import { feeSubjectTag } from '@/core/dictionaries'
import { formatMoney, formatYuan, type Fen } from '@/core/money'
import type { CheckInDiscount, ContractDetails, FeeBearerDetail, FeeShare, FrameworkEntry } from '../api/record'
import { AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { depositFor } from '@/areas/billPlan/rules/deposit'
import { BearerSide, FrameworkStage } from '../codes'

// What a contract takes over from the framework contract that it stands under.

export const frameworkBearers = [
  { id: FeeBearer.tenant, name: '框架合同承担' },
  { id: FeeBearer.occupant, name: '单房合同承担' },
  { id: FeeBearer.custom, name: '自定义设置' },
]

type Bearing = Pick<ContractDetails, 'feeBearer' | 'contractFeeBearerDetail'>
type Granted = Pick<CheckInDiscount, 'discountType' | 'discountValue'>

export const frameworkText = ({ name, phone, customerType, beginTime, endTime }: FrameworkEntry): string =>
  `${customerType === CustomerType.enterprise ? name : `${name}-${phone}`}（${formatDay(beginTime)}-${formatDay(endTime)}）`

export const hasEnded = (framework: FrameworkEntry | undefined): boolean =>
  framework?.contractStatus === FrameworkStage.ended

export const noFramework = () => ({
  frameworkId: undefined,
  frameworkAddress: undefined,
  feeBearer: undefined,
  contractFeeBearerDetail: {},
})

/** Those who move in under a framework contract pay on the department's usual day until another one is agreed. */
export const withPayday = (detail: FeeBearerDetail, options: readonly PaydayOption[]): FeeBearerDetail =>
  detail.payPattern ? detail : { ...detail, ...defaultPayday(options, detail.periodMonth) }

const reduced = (amount: Fen, { discountType, discountValue = 0 }: Granted): Fen =>
  discountType === DiscountType.tenths
    ? Math.round((amount * discountValue) / 1000)
    : Math.max(amount - Math.max(discountValue, 0), 0)

const rateText = (discountValue: number) => `${Number((discountValue / 100).toFixed(1))}折`
const grantFor = ({ checkInDiscountList = [] }: FeeBearerDetail, tag: string) =>
  checkInDiscountList.find(({ feeSubjectTag }) => feeSubjectTag === tag)

export const frameworkLines = ({ checkInOtherFeeList = [] }: FeeBearerDetail): ContractFee[] =>
  checkInOtherFeeList.map(
    ({ feeSubjectId, feeSubjectName, periodMonth, isModify, amountType, amountValue, discountType, discountValue }) => {
      const amount = Number(amountValue ?? 0)
      // A discount of nothing is stored as an empty text: in tenths, that leaves nothing to pay.
      const price = discountType ? reduced(amount, { discountType, discountValue: Number(discountValue ?? 0) }) : amount
      const line = { feeSubjectId, feeSubjectName, periodMonth, isModify, discountType, discountValue }
      if (amountType === FrameworkAmount.percent)
        return { ...line, type: AmountRule.percentOfRent, percent: price / 100 }
      return { ...line, type: AmountRule.fixed, price: amountType === FrameworkAmount.setOnSigning ? undefined : price }
    },
  )

export function frameworkRent(detail: FeeBearerDetail, origin: Fen): { price: Fen; discount?: string } {
  const grant = grantFor(detail, feeSubjectTag.rent)
  if (!grant) return { price: origin, discount: undefined }
  const { discountType, discountValue = 0 } = grant
  const off = formatMoney(Math.max(discountValue, 0), { plain: true })
  return {
    price: reduced(origin, grant),
    discount: discountType === DiscountType.tenths ? rateText(discountValue) : `减免${off}`,
  }
}

/** How a rent that was typed departs from the houses' price. */
export function departureText(price: Fen, origin: Fen): string | undefined {
  const percent = origin ? Number((Math.abs((price - origin) / origin) * 100).toFixed(1)) : 0
  return percent ? `${price < origin ? '下调' : '上浮'}${percent}%` : undefined
}

/** Undefined where nothing is granted off the deposit. */
export function frameworkDeposit(
  detail: FeeBearerDetail,
  price: Fen,
  depositMonth: number,
): { deposit: Fen; tip: string } | undefined {
  const grant = grantFor(detail, feeSubjectTag.deposit)
  if (!grant || depositMonth === AMOUNT_OF_ITS_OWN) return undefined
  const { discountType, discountValue = 0 } = grant
  const tip =
    discountType !== DiscountType.tenths
      ? `减免${formatYuan(discountValue)}`
      : discountValue
        ? rateText(discountValue)
        : '免押'
  return { deposit: reduced(depositFor(price, depositMonth), grant), tip }
}

/** Who bears the rent; empty where the occupant bears all of it. */
export function rentBearerText(feeBearer: number | undefined, detail: FeeBearerDetail): string {
  const shares = detail.feeSubjectBearerDetailList ?? []
  if (feeBearer === FeeBearer.occupant) return ''
  if (feeBearer === FeeBearer.tenant || (!shares.length && detail.notSelectFeeBearer === BearerSide.tenant))
    return '框架合同承担100%'
  const share = shares.find(line => line.feeSubjectTag === feeSubjectTag.rent)
  if (!share) return ''
  const { amountType, tenantFeePercent = 0 } = share
  return amountType === FrameworkAmount.fixed
    ? `框架合同承担${formatYuan(tenantFeePercent)}`
    : `需承担租金${(WHOLE_SHARE - tenantFeePercent) / 100}%`
}

/** What the framework contract bears of a fee that is charged for so many months. */
export function frameworkShare(
  { feeBearer, contractFeeBearerDetail: detail }: Bearing,
  { feeSubjectId, amount }: Pick<PlanLine, 'feeSubjectId' | 'amount'>,
  months: number,
): Fen {
  if (feeBearer !== FeeBearer.custom) return feeBearer === FeeBearer.tenant ? amount : 0
  const share = detail.feeSubjectBearerDetailList?.find(line => line.feeSubjectId === feeSubjectId)
  if (!share) return detail.notSelectFeeBearer === BearerSide.tenant ? amount : 0
  const { amountType, tenantFeePercent = 0 } = share
  const borne =
    amountType === FrameworkAmount.fixed ? tenantFeePercent * months : (amount * tenantFeePercent) / WHOLE_SHARE
  return Math.min(Math.round(borne), amount)
}

/** The terms as they go out. Shares that were set hold only while the fees are shared by them. */
export const sentBearing = ({ feeBearer, contractFeeBearerDetail: detail }: Bearing): FeeBearerDetail =>
  detail.feeSubjectBearerDetailList && (feeBearer === FeeBearer.tenant || feeBearer === FeeBearer.occupant)
    ? { ...detail, feeSubjectBearerDetailList: [] }
    : detail

/** Whether the lessee's side pays for the meters. These fees aren't split. */
export const bearsDeviceFees = ({ feeBearer, contractFeeBearerDetail: detail }: Bearing): boolean =>
  feeBearer === FeeBearer.custom ? detail.smartDeviceFeeBearer === BearerSide.tenant : feeBearer === FeeBearer.tenant

/** What is left of a percentage for the other side; a fixed amount has no rest. */
export const restOf = ({ amountType, tenantFeePercent }: FeeShare): number | undefined =>
  amountType === FrameworkAmount.fixed || tenantFeePercent === undefined ? undefined : WHOLE_SHARE - tenantFeePercent

/** What occupants pay of each of these fees, in hundredths of a percent; undefined where the contract says nothing. */
export function occupantShares(
  { feeBearer, contractFeeBearerDetail: detail }: Bearing,
  subjectIds: readonly string[],
): Record<string, number> | undefined {
  if (!feeBearer || feeBearer === FeeBearer.occupant) return undefined
  const shares = feeBearer === FeeBearer.custom ? (detail.feeSubjectBearerDetailList ?? []) : []
  const usual = feeBearer === FeeBearer.tenant || detail.notSelectFeeBearer === BearerSide.tenant ? 0 : WHOLE_SHARE
  const shareOf = (id: string) => restOf(shares.find(({ feeSubjectId }) => feeSubjectId === id) ?? {}) ?? usual
  return Object.fromEntries(subjectIds.map(id => [id, shareOf(id)]))
}
