import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { monthsOf } from '@/areas/billPlan/rules/dates'
import type { CardData } from '@/areas/dashboard/api'
import { figureOf } from '@/areas/dashboard/rules/card'
import { termLimits } from '@/areas/dashboard/rules/contractCards'
import { ListedState } from '@/areas/ownerContracts/codes'
import { CustomerType } from '@/areas/people/codes'
import { TenantStatus } from '@/areas/tenantContracts/codes'
import { formatDate } from '@/core/date'
import { parseIdCardNo } from '@/core/identity'
import { isIn, monthOf, percent } from '../analysis/spans'
import { selectOwnerContracts } from '../ownerContracts/search'
import { customerOf } from '../people/customers'
import type { TenantContract, Terms } from '../tenantContracts/model'
import { selectTenantContracts } from '../tenantContracts/search'
import { measure } from './lists'
import { sharesOf, type Figures, type Question } from './question'

const tenants = ({ context, deptId }: Question) => selectTenantContracts(context, { deptId, status: TenantStatus.let })
const owners = ({ context, deptId }: Question) => selectOwnerContracts(context, { deptId, status: ListedState.inForce })

/** The first step that takes the value; the one after the last where none does. */
const stepOf = (limits: number[], value: number) => limits.filter(limit => value > limit).length

function byTerm(limits: number[], months: number[]): CardData {
  const steps = months.map(count => stepOf(limits, count))
  return Object.fromEntries(
    [...limits, Infinity].map((_, step) => [`contractTerm${step}`, steps.filter(one => one === step).length]),
  )
}
const termOf = ({ begin, end }: Terms) => monthsOf(formatDate(begin), formatDate(end))

/** The tenants in force, each under one of the names. */
function divided(question: Question, names: string[], nameOf: (contract: TenantContract) => string): CardData {
  const found = tenants(question).map(nameOf)
  return { list: sharesOf(names.map(name => [name, found.filter(one => one === name).length])) }
}

const periodNames: Record<number, string> = {
  1: '月付',
  3: '季付',
  6: '半年付',
  12: '年付',
  [PAID_AT_ONCE]: '一次性付清',
}
const ageNames = ['25岁及以下', '26-30岁', '31-35岁', '36-45岁', '46岁及以上']

function ageOf({ context: { store }, today }: Question, contract: TenantContract): number | undefined {
  const { type, certificateNo } = customerOf(store, contract)
  const birthday = parseIdCardNo(certificateNo)?.birthday ?? formatDate(contract.signer.birthday)
  return type !== CustomerType.enterprise && birthday ? Math.floor(monthsOf(birthday, today) / 12) : undefined
}

/** Of those who had to decide, how many stayed and how many broke their contract. */
function rates(question: Question, listed: CardData): CardData {
  const [renewals, breaches] = [figureOf(listed, 'extendRate'), figureOf(listed, 'breakRate')]
  const quits = measure(question, question.placeOf(question.card.titleParams!))
  const whole = `（续签${renewals}份 + 退租${quits}份）`
  return {
    extendRate: percent(renewals, renewals + quits),
    extendRateNum: renewals,
    extendRateTips: `续约率 = 续签${renewals}份 ÷${whole}。续签按签约日期统计，退租按退租日期统计。`,
    breakRate: percent(breaches, renewals + quits),
    breakRateNum: breaches,
    breakRateTips: `违约率 = 违约退${breaches}份 ÷${whole}。退租含正常退和违约退。`,
  }
}

export const contractFigures: Figures = {
  RENTER_CONTRACT_LEASE_PERIOD: question =>
    byTerm(termLimits.RENTER_CONTRACT_LEASE_PERIOD, tenants(question).map(termOf)),
  OWNER_CONTRACT_LEASE_PERIOD: question => byTerm(termLimits.OWNER_CONTRACT_LEASE_PERIOD, owners(question).map(termOf)),
  OWNER_CONTRACT_LEFT_LEASE_PERIOD: question =>
    byTerm(
      termLimits.OWNER_CONTRACT_LEFT_LEASE_PERIOD,
      owners(question).map(({ end }) => monthsOf(question.today, formatDate(end))),
    ),
  RENTER_CONTRACT_WITHIN_6_MONTHS_EXPIRE(question) {
    const contracts = tenants(question)
    const months = [0, 1, 2, 3, 4, 5].map(index => monthOf(question.context.store.now(), index))
    return Object.fromEntries(
      months.map((month, index) => [`contractMonth${index}`, contracts.filter(({ end }) => isIn(month, end)).length]),
    )
  },
  RENTER_CONTRACT_PERIOD_MONTH: question =>
    divided(question, [...Object.values(periodNames), '其他'], ({ periodMonth }) => periodNames[periodMonth] ?? '其他'),
  RENTER_CONTRACT_GENDER: question =>
    divided(question, ['男', '女', '企业', '未知'], contract => {
      const { type, gender } = customerOf(question.context.store, contract)
      return type === CustomerType.enterprise ? '企业' : (['男', '女'][gender - 1] ?? '未知')
    }),
  RENTER_CONTRACT_AGE: question =>
    divided(question, [...ageNames, '未知'], contract => {
      const age = ageOf(question, contract)
      return age === undefined ? '未知' : ageNames[stepOf([25, 30, 35, 45], age)]!
    }),
  RENTER_CONTRACT_EXTEND_BREAK_RATE: rates,
  OWNER_CONTRACT_EXTEND_BREAK_RATE: rates,
}
