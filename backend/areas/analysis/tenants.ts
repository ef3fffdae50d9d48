/*
 * Works out how tenants divide by gender, age, interest and other traits, both for those who rent
 * now and for contracts that ended in a breach. `tenants` or `breaches` selects the contracts,
 * each starting from `leasesIn`, so scope and visibility apply to both alike. A `Trait` then names
 * each contract, and `sharesOf` counts the names, adds percentages and sorts them. `answersFor`
 * joins these parts into one handler per endpoint, matched to its trait by key.
 */
import type { Period, Scope } from '@/areas/analysis/api/scope'
import { breachShares, tenantShares, type Share } from '@/areas/analysis/api/tenants'
import { stayLengths } from '@/areas/analysis/codes'
import { companyFigures } from '@/areas/analysis/rules/rights'
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { lengthOf } from '@/areas/billPlan/rules/dates'
import { CustomerType } from '@/areas/people/codes'
import { formatDate } from '@/core/date'
import { parseIdCardNo } from '@/core/identity'
import { getOptionLabel } from '@/core/options'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import type { Store } from '../../store'
import { hasGivenWay } from '../tenantContracts/actions'
import type { TenantContract } from '../tenantContracts/model'
import { leasesIn } from './scope'
import { isIn, percent, spanOf } from './spans'

const UNKNOWN = '未填写'

/** One thing that tells tenants apart. Without an `order`, the most frequent name comes first. */
interface Trait {
  /**
   * Undefined or an empty name counts as `UNKNOWN`; a list counts once under each of its names.
   */
  namesOf: (contract: TenantContract, store: Store) => string | string[] | undefined
  order?: readonly string[]
  /** Names that nobody has keep their place. */
  isFixed?: boolean
}

function personOf({ customerId, signer }: TenantContract, store: Store) {
  const customer = store.customers.get(customerId)
  // Later fields win: the customer's own over the signer's, and these over the profile. Without a
  // customer, the signer's are all there is.
  return { ...customer?.profile, ...signer, ...customer }
}

const nameIn = (list: 'education' | 'hobby', id: string | undefined) =>
  dictionaryEntries(list).find(entry => entry.id === id)?.name

/**
 * Upper limits in years. They must rise, because the first that fits is taken.
 */
const ageBands = [
  [25, '25岁及以下'],
  [30, '26-30岁'],
  [40, '31-40岁'],
  [Infinity, '40岁以上'],
] as const

const age: Trait = {
  order: ageBands.map(([, name]) => name),
  namesOf(contract, store) {
    const person = personOf(contract, store)
    // The birthday on record goes first; the number of the certificate fills in where there is
    // none.
    const birthday = formatDate(person.birthday) || parseIdCardNo(person.certificateNo, store.now())?.birthday
    if (!birthday) return undefined
    // For an ended contract the age at its end counts, for a running one the age now.
    const day = formatDate(contract.ended?.time ?? store.now())
    // One year comes off before the birthday is reached: born 1990-05-20, on 2020-05-19 that is 30
    // - 1 = 29.
    const years = Number(day.slice(0, 4)) - Number(birthday.slice(0, 4)) - Number(day.slice(5) < birthday.slice(5))
    return ageBands.find(([oldest]) => years <= oldest)?.[1]
  },
}

const stay: Trait = {
  order: stayLengths,
  isFixed: true,
  // Needs an ended contract, such as `breaches` selects.
  namesOf({ begin, ended }) {
    // An end before the begin is moved up to the begin, so the length can't run backwards.
    const { year, month } = lengthOf(formatDate(begin), formatDate(Math.max(begin, ended!.time)))
    const months = 12 * year + month
    // The limit of 13 gives twelve whole months a place of their own: 11 fall in the second name,
    // 12 in the third, 13 in the fourth.
    return stayLengths[[6, 12, 13, 24, Infinity].findIndex(limit => months < limit)]
  },
}

/**
 * A missing gender looks up place -1, finds nothing and ends as `UNKNOWN`.
 */
const gender: Trait = { order: ['男', '女'], namesOf: (...of) => ['男', '女'][(personOf(...of).gender ?? 0) - 1] }
const reason: Trait = { namesOf: ({ ended }) => ended?.reason }
const period: Trait = {
  namesOf: ({ periodMonth }) => (periodMonth === PAID_AT_ONCE ? '一次性付' : `${periodMonth}月付`),
}
const education: Trait = { namesOf: (...of) => nameIn('education', personOf(...of).educationId) }
const interest: Trait = {
  namesOf: (...of) => (personOf(...of).interest ?? []).flatMap(id => nameIn('hobby', id) ?? []),
}
// Without the examples in brackets, which no axis has room for.
const profession: Trait = {
  namesOf: (...of) => getOptionLabel('professionData', personOf(...of).profession).replace(/[（(].*/, ''),
}

function sharesOf(store: Store, contracts: TenantContract[], { namesOf, order, isFixed }: Trait): Share[] {
  // Fixed names start at 0, but without any contracts the answer stays empty.
  const counts = new Map(isFixed && contracts.length ? order?.map(name => [name, 0]) : [])
  for (const name of contracts.flatMap(contract => namesOf(contract, store) || UNKNOWN))
    counts.set(name, (counts.get(name) ?? 0) + 1)
  // 99 puts `UNKNOWN` behind the rest. Without an order, the negative quantity puts 7 before 3.
  const placeOf = ({ name, quantity }: Share) => (name === UNKNOWN ? 99 : (order?.indexOf(name) ?? -quantity))
  // Shares are of the contracts, not of the names, so a trait with several names per person can
  // pass 100 in sum.
  return [...counts]
    .map(([name, quantity]) => ({ name, quantity, percentage: percent(quantity, contracts.length) }))
    .sort((one, other) => placeOf(one) - placeOf(other))
}

type Query = Scope & Period

/** People who rent now, each once, by their latest contract. */
function tenants(query: Query, context: Context): TenantContract[] {
  const { store } = context
  const span = spanOf(query)
  const running = leasesIn(context, query)
    .filter(contract => !contract.ended && !hasGivenWay(store, contract) && isIn(span, contract.begin))
    .filter(({ customerId }) => store.customers.get(customerId)?.type === CustomerType.person)
  // A later contract replaces an earlier one of the same customer, so which is the latest rests on
  // the order in the store.
  return [...new Map(running.map(contract => [contract.customerId, contract])).values()]
}

function breaches(query: Query, context: Context): TenantContract[] {
  // The span is held against the end of the contract here, while `tenants` holds it against the
  // begin.
  const span = spanOf(query)
  return leasesIn(context, query).filter(({ ended }) => ended?.how === 'breach' && isIn(span, ended.time))
}

/**
 * The keys have to match those of the endpoints: the cast in `answersFor` hides a missing one from
 * the type checker.
 */
const traits = { gender, age, interest, profession, period, education, reason, stay }

const answersFor = (endpoints: typeof tenantShares | typeof breachShares, select: typeof tenants) =>
  Object.entries(endpoints).map(([trait, endpoint]) =>
    answer(endpoint, (query, context) =>
      sharesOf(context.store, select(query, context), traits[trait as keyof typeof traits]),
    ),
  )

export const tenantHandlers = withRight(companyFigures, [
  ...answersFor(tenantShares, tenants),
  ...answersFor(breachShares, breaches),
])
