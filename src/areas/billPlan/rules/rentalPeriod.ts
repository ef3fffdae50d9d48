// The names in this file are given: other programs of the company know these functions and fields by them.
import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { formatDate, getMonthDays, type DateValue } from '@/core/date'
import { toYuan, type Fen, type Yuan } from '@/core/money'

/** How a contract lays out its rent periods: 1 evenly, 2 in stages, 3 with odd periods at its ends. */
export type RentalPeriodMode = 1 | 2 | 3
/** Where the odd periods stand: 1 before, 2 after, 3 both. */
export type OddPeriods = 1 | 2 | 3
const NO_ODD_PERIODS = 4

/** What the company offers in its contract forms. */
export interface RentalPeriodConfig {
  customModeList: RentalPeriodMode[]
  /** The mode that a new contract starts with. */
  defaultMode: RentalPeriodMode
  zeroRentPeriod: OddPeriods
}

/** What a form applies. */
export interface RentalPeriodState {
  mode: RentalPeriodMode
  custom: 1 | 2
  zeroRentPeriod: OddPeriods | typeof NO_ODD_PERIODS
  /** The stages or odd periods are shown. */
  customshow: boolean
  /** The tab of the form's rent-cycle screen. */
  customizeInfoListNum: 1 | 2 | 3
}

/** The terms as far as the form has them by now. */
export interface ContractTerms {
  beginTime?: DateValue
  endTime?: DateValue
  price?: number | string
  periodMonth?: number | string
  /** 1: newly signed. */
  signType?: number
}

const states: Record<RentalPeriodMode, RentalPeriodState> = {
  1: { mode: 1, custom: 1, zeroRentPeriod: NO_ODD_PERIODS, customshow: false, customizeInfoListNum: 2 },
  2: { mode: 2, custom: 2, zeroRentPeriod: NO_ODD_PERIODS, customshow: true, customizeInfoListNum: 1 },
  3: { mode: 3, custom: 1, zeroRentPeriod: 1, customshow: true, customizeInfoListNum: 3 },
}
const modeNames: Record<RentalPeriodMode, string> = { 1: '不自定义', 2: '自定义收款周期', 3: '零散租期设置' }
const modes: readonly RentalPeriodMode[] = [1, 2, 3]

const isMode = (value: unknown): value is RentalPeriodMode => modes.some(mode => mode === value)
const isPaidAtOnce = (terms: Pick<ContractTerms, 'periodMonth'>) => Number(terms.periodMonth) === PAID_AT_ONCE

/** A configuration as it came, completed; its other fields stay. */
export function normalizeRentalPeriodConfig(config: object = {}): RentalPeriodConfig {
  const given: { customModeList?: unknown; defaultMode?: unknown; zeroRentPeriod?: unknown } = config
  const offered = Array.isArray(given.customModeList) ? given.customModeList.map(Number).filter(isMode) : []
  const customModeList = [...new Set(offered.length ? offered : modes)]
  const defaultMode = customModeList.find(mode => mode === Number(given.defaultMode)) ?? customModeList[0]!
  const placement = Number(given.zeroRentPeriod)
  return { ...config, customModeList, defaultMode, zeroRentPeriod: isMode(placement) ? placement : 1 }
}

export function getRentalPeriodState(mode: number, zeroRentPeriod: number = 1): RentalPeriodState {
  const state = states[isMode(mode) ? mode : 1]
  return state.mode === 3 && isMode(zeroRentPeriod) ? { ...state, zeroRentPeriod } : state
}

export const getRentalPeriodModeOptions = (config?: object) =>
  normalizeRentalPeriodConfig(config).customModeList.map(mode => ({
    label: modeNames[mode],
    value: mode,
    customizeInfoListNum: states[mode].customizeInfoListNum,
  }))

/** "YYYY-MM"; empty for what is no date. */
export const getContractYearMonth = (value: DateValue | undefined): string => formatDate(value).slice(0, 7)

/** Such a contract has no room for odd periods. */
export function isSameContractMonth({ beginTime, endTime }: ContractTerms): boolean {
  const month = getContractYearMonth(beginTime)
  return month !== '' && month === getContractYearMonth(endTime)
}

/** Periods can be laid out as soon as the terms are complete. */
export const canGenerateRentalPeriod = (terms: ContractTerms): boolean =>
  !!terms.beginTime &&
  !!terms.endTime &&
  Number(terms.price) > 0 &&
  Number(terms.periodMonth) > 0 &&
  !isPaidAtOnce(terms)

/** What the contract form was opened for. */
export interface ContractFormContext {
  tenantContract?: unknown
  contractResetStatus?: unknown
  fromAduit?: unknown
  isResubmit?: unknown
  /** 1 one house, 2 several houses, 3 framework contract. */
  titleIndex?: number
  signType?: number
}

export function isNewTenantContractContext(context: ContractFormContext = {}, terms: ContractTerms = {}): boolean {
  const isOpenedAgain = context.tenantContract || context.contractResetStatus || context.fromAduit || context.isResubmit
  return !isOpenedAgain && context.titleIndex !== 3 && (terms.signType || context.signType || 1) === 1
}

export type RentalPeriodReason =
  'oncePay' | 'notNewTenantContract' | 'waitingContractTerms' | 'sameMonthScatteredFallback' | 'applied' | 'deptChanged'

export interface RentalPeriodDecision {
  config: RentalPeriodConfig
  /** Ask again once the terms have changed. */
  pending: boolean
  reason: RentalPeriodReason
  /** Without one the form keeps what it has. */
  state?: RentalPeriodState
}

interface Drawn {
  config?: object
  form: ContractTerms
  context?: ContractFormContext
}

function decide(config: RentalPeriodConfig, terms: ContractTerms, reason: RentalPeriodReason): RentalPeriodDecision {
  const even = { config, pending: false, state: states[1] }
  if (isPaidAtOnce(terms)) return { ...even, reason: 'oncePay' }
  const state = getRentalPeriodState(config.defaultMode, config.zeroRentPeriod)
  if (state.mode === 3 && isSameContractMonth(terms)) return { ...even, reason: 'sameMonthScatteredFallback' }
  const pending = !canGenerateRentalPeriod(terms)
  return { config, pending, reason: pending ? 'waitingContractTerms' : reason, state }
}

/** What a contract that is being drawn up starts with. */
export function resolveRentalPeriodDefault({ config: given, form, context }: Drawn): RentalPeriodDecision {
  const config = normalizeRentalPeriodConfig(given)
  if (!isPaidAtOnce(form)) {
    if (!isNewTenantContractContext(context, form)) return { config, pending: false, reason: 'notNewTenantContract' }
    if (!canGenerateRentalPeriod(form)) return { config, pending: true, reason: 'waitingContractTerms' }
  }
  return decide(config, form, 'applied')
}

export const resolveRentalPeriodDefaultAfterDeptChange = ({ config, form }: Omit<Drawn, 'context'>) =>
  decide(normalizeRentalPeriodConfig(config), form, 'deptChanged')

export interface OddPeriod {
  /** Fen in a saved contract, yuan in a form. */
  amount?: number
  beginTime?: DateValue
  endTime?: DateValue
}

export interface SavedContractPeriods extends ContractTerms {
  custom?: number
  zeroRentPeriod?: number
  stagedList?: object[]
  customizeInfoList?: object[]
  /** The stages as JSON text. */
  sublevelContract?: string
  scatteredInfoBefore?: OddPeriod & { amount?: Fen }
  scatteredInfoAfter?: OddPeriod & { amount?: Fen }
}

/** The mode that a saved contract was signed with. */
export function resolveEchoRentalPeriodMode(contract: SavedContractPeriods = {}): RentalPeriodState {
  if (isPaidAtOnce(contract)) return getRentalPeriodState(1)
  if (isMode(contract.zeroRentPeriod)) return getRentalPeriodState(3, contract.zeroRentPeriod)
  const { custom, stagedList, customizeInfoList, sublevelContract = '' } = contract
  const hasStages = stagedList?.length || customizeInfoList?.length || !['', '[]'].includes(sublevelContract)
  return getRentalPeriodState(custom === 2 || hasStages ? 2 : 1)
}

export function getEchoRentalPeriodDetails(contract: SavedContractPeriods = {}) {
  const inYuan = ({ amount, ...days }: OddPeriod = {}): OddPeriod & { amount?: Yuan } =>
    amount === undefined ? days : { ...days, amount: toYuan(amount) }
  return {
    stagedList: contract.stagedList ?? contract.customizeInfoList ?? [],
    scatteredInfoBefore: inYuan(contract.scatteredInfoBefore),
    scatteredInfoAfter: inYuan(contract.scatteredInfoAfter),
  }
}

/** What a saved contract opens with under the company's present configuration. */
export function resolveConfiguredEchoRentalPeriod({
  source,
  config: given,
}: {
  source: SavedContractPeriods
  config?: object
}) {
  const config = normalizeRentalPeriodConfig(given)
  const saved = resolveEchoRentalPeriodMode(source)
  const even = { config, state: states[1], shouldKeepDetails: false, shouldUseDefault: false }
  if (isPaidAtOnce(source)) return { ...even, reason: 'oncePay' }
  if (saved.mode === 3 && isSameContractMonth(source)) return { ...even, reason: 'sameMonthScatteredFallback' }
  if (config.customModeList.includes(saved.mode))
    return { ...even, state: saved, shouldKeepDetails: true, reason: 'echoModeAvailable' }
  const state = getRentalPeriodState(config.defaultMode, config.zeroRentPeriod)
  return { ...even, state, shouldUseDefault: true, reason: 'echoModeUnavailable' }
}

/** The odd period at the start ends with its month, or with the contract. */
export function getScatteredBeforeEndTime(beginTime: string, endTime: string): string {
  const monthEnd = `${beginTime.slice(0, 7)}-${getMonthDays(beginTime)}`
  return monthEnd > endTime ? endTime : monthEnd
}

/** The odd period at the end begins with its month, or with the contract. */
export function getScatteredAfterBeginTime(beginTime: string, endTime: string): string {
  const monthStart = `${endTime.slice(0, 7)}-01`
  return monthStart < beginTime ? beginTime : monthStart
}
