import { addMonthsWithinMonth as addMonths, daysBetween, formatDate, getMonthDays, getNowDay } from '@/core/date'
import { formatYuan, type Fen } from '@/core/money'
import { PAID_AT_ONCE } from '../codes'
import { update } from '@/core/copy'
import type { RentStage } from '../api'
import { addDays, earlier, endOfWholeMonths, later, type Length } from './dates'

// Laying out stages on the phone. Every change takes the stages and gives new ones, in which the neighbours have made
// room. A stage whose length was cleared has empty days until it is given some again.

export interface StageTerms {
  beginTime: string
  endTime: string
  /** What a new stage begins with. */
  price: Fen
  periodMonth: number
  /** Every month counts 30 days when rent is waived by the day. */
  thirtyDays?: boolean
}

export interface FreeTime {
  freeMonth: number
  freeDays: number
}

export type Stage = RentStage & FreeTime
type Stages = readonly Stage[]

const NO_FREE_TIME = { freeMonth: 0, freeDays: 0, exemptMoney: 0, periodBeginTime: '', periodEndTime: '' }

export const hasDays = ({ beginTime, endTime }: Pick<RentStage, 'beginTime' | 'endTime'>) =>
  Boolean(beginTime && endTime)
const wholeMonths = ({ year, month }: Length) => 12 * year + month
const lastDay = (begin: string, months: number, days: number) => addDays(addMonths(begin, months), days - 1)
const firstDay = (end: string, months: number, days: number) => addDays(addMonths(addDays(end, 1), -months), -days)

/** A month from the 31st is over on the day before the next month's last; the term's own calendar is more generous. */
export function spanOf(begin: string, end: string): Length {
  if (!begin || !end || end < begin) return { year: 0, month: 0, day: 0 }
  const next = addDays(end, 1)
  let months = Math.floor(daysBetween(begin, next) / 31)
  while (addMonths(begin, months + 1) <= next) months++
  return { year: Math.floor(months / 12), month: months % 12, day: daysBetween(addMonths(begin, months), next) }
}

/** Whole months cost the rent; further days cost their share of the month in which they lie. */
export function waivedRent(
  { price, freeMonth, freeDays, periodBeginTime }: Pick<Stage, 'price' | 'freeMonth' | 'freeDays' | 'periodBeginTime'>,
  thirtyDays = false,
): Fen {
  if (!periodBeginTime) return 0
  const monthsOver = lastDay(periodBeginTime, freeMonth, 0)
  const daysOf = (day: string) => (thirtyDays ? 30 : getMonthDays(day))
  const rateIn = (day: string) => Math.round((price * 100) / daysOf(day)) / 100
  const inThatMonth = Math.min(freeDays, Math.max(daysOf(monthsOver) - Number(monthsOver.slice(8)), 0))
  const byDays = inThatMonth * rateIn(monthsOver) + (freeDays - inThatMonth) * rateIn(addMonths(monthsOver, 1))
  return Math.max(Math.round(price * freeMonth + byDays), 0)
}

const priced = (stage: Stage, { thirtyDays }: StageTerms): Stage => ({
  ...stage,
  exemptMoney: waivedRent(stage, thirtyDays),
})

/** The rent-free time begins with its period, or as much earlier as it takes to end within the stage. */
function withWindow(stage: Stage): Stage {
  const { beginTime, endTime, periodMonth, periodNumValue = 1, freeMonth, freeDays } = stage
  // Counted back from its end, months of another length would leave out a day.
  if (stage.cycleFree) return { ...stage, periodBeginTime: beginTime, periodEndTime: endTime }
  const begin = periodMonth === PAID_AT_ONCE ? beginTime : addMonths(beginTime, (periodNumValue - 1) * periodMonth)
  const end = lastDay(begin, freeMonth, freeDays)
  return end <= endTime
    ? { ...stage, periodBeginTime: begin, periodEndTime: end }
    : { ...stage, periodBeginTime: later(firstDay(endTime, freeMonth, freeDays), beginTime), periodEndTime: endTime }
}

/** How many bills it has, and the one that its rent-free time is taken off as long as it is among them. */
export function billsIn(stage: RentStage): Required<Pick<RentStage, 'periodNum' | 'periodNumValue'>> {
  const { periodMonth, periodNumValue } = stage
  const months = wholeMonths(stage)
  // A period that has only begun has a bill, too.
  const periodNum = periodMonth === PAID_AT_ONCE ? 1 : Math.ceil((months + stage.day / 31) / periodMonth)
  return { periodNum, periodNumValue: periodNumValue && periodNumValue <= periodNum ? periodNumValue : 1 }
}

/** All that follows from a stage's days, rent, payment period and rent-free time. */
export function computeStage(given: RentStage, terms: StageTerms): Stage {
  const stage: Stage = { ...given, freeMonth: given.freeMonth ?? 0, freeDays: given.freeDays ?? 0 }
  if (!hasDays(stage)) return stage
  const { beginTime, endTime } = stage
  update(stage, spanOf(beginTime, endTime))
  const months = wholeMonths(stage)
  if (stage.year) stage.cycleFree = 0
  if (stage.cycleFree || lastDay(beginTime, stage.freeMonth, stage.freeDays) > endTime)
    update(stage, { freeMonth: months, freeDays: stage.day })
  update(stage, billsIn(stage))
  return stage.freeMonth || stage.freeDays ? priced(withWindow(stage), terms) : { ...stage, ...NO_FREE_TIME }
}

/** With the rent and the payment period of `like`. */
export const newStage = (
  beginTime: string,
  endTime: string,
  { price, periodMonth }: Pick<RentStage, 'price' | 'periodMonth'>,
  terms: StageTerms,
  free?: FreeTime,
): Stage =>
  computeStage({ beginTime, endTime, year: 0, month: 0, day: 0, price, periodMonth, scale: 0, ...free }, terms)

/** For what moves no neighbour, as the payment period. */
export const changeStage = (stages: Stages, index: number, patch: Partial<Stage>, terms: StageTerms): Stage[] =>
  stages.with(index, computeStage({ ...stages[index]!, ...patch }, terms))

/** Takes the rent-free time off another bill. What it waives stays, though months differ in length. */
export const changeDeduction = (stages: Stages, index: number, periodNumValue: number): Stage[] =>
  stages.with(index, withWindow({ ...stages[index]!, periodNumValue }))

/** What a stage covers where all follow each other through the term, each up to its last day. */
const daysAmong = (stages: readonly RentStage[], index: number, terms: StageTerms) => ({
  beginTime: index ? addDays(stages[index - 1]!.endTime, 1) : terms.beginTime,
  endTime: index < stages.length - 1 ? stages[index]!.endTime : terms.endTime,
})

/** One whose days stay keeps its rent-free days where they were put. */
const withDays = (stage: Stage, days: Pick<Stage, 'beginTime' | 'endTime'>, terms: StageTerms): Stage =>
  stage.beginTime === days.beginTime && stage.endTime === days.endTime
    ? stage
    : computeStage({ ...stage, ...days }, terms)

/** Those that lack a day keep their place to be filled in, unless no other is left. */
function lineUp(stages: Stages, terms: StageTerms): Stage[] {
  const whole = stages.some(hasDays) ? stages.filter(hasDays) : stages.slice(-1)
  return stages.map(stage =>
    whole.includes(stage) ? withDays(stage, daysAmong(whole, whole.indexOf(stage), terms), terms) : stage,
  )
}

/**
 * The stage takes these days, and its neighbours make room. What nobody has of the term goes to a new stage like it. Others
 * that still lack a day give theirs up.
 */
export function changeDays(
  stages: Stages,
  index: number,
  beginTime: string,
  endTime: string,
  terms: StageTerms,
): Stage[] {
  const stage = stages[index]!
  const before = stages.slice(0, index).filter(other => hasDays(other) && other.beginTime < beginTime)
  const after = stages.slice(index + 1).filter(other => hasDays(other) && other.endTime > endTime)
  const [eve, morrow] = [addDays(beginTime, -1), addDays(endTime, 1)]
  const last = before.pop()
  if (last) before.push(withDays(last, { ...last, endTime: eve }, terms))
  else if (beginTime > terms.beginTime) before.push(newStage(terms.beginTime, eve, stage, terms))
  if (endTime < terms.endTime && !after.length) after.push(newStage(morrow, terms.endTime, stage, terms))
  return lineUp([...before, computeStage({ ...stage, beginTime, endTime }, terms), ...after], terms)
}

export const changeEnd = (stages: Stages, index: number, endTime: string, terms: StageTerms): Stage[] =>
  changeDays(stages, index, stages[index]!.beginTime, endTime, terms)

/** Its days go to the next stage, or from the last one to the stage before. */
export const deleteStage = (stages: Stages, index: number, terms: StageTerms): Stage[] =>
  lineUp(stages.toSpliced(index, 1), terms)

/** Without a length it loses its days as if it was deleted, and no other may lack any then. */
export function changeLength(stages: Stages, index: number, length: Length, terms: StageTerms): Stage[] {
  const stage = stages[index]!
  const months = wholeMonths(length)
  if (!months && !length.day) {
    const empty = { ...stage, ...NO_FREE_TIME, beginTime: '', endTime: '', ...length, cycleFree: 0 }
    const others = stages.with(index, empty).filter(other => other === empty || hasDays(other))
    return lineUp(others, terms)
  }
  const begin = stage.beginTime || stages[index + 1]?.beginTime
  const [beginTime, endTime] = begin
    ? [begin, earlier(lastDay(begin, months, length.day), terms.endTime)]
    : [later(firstDay(terms.endTime, months, length.day), terms.beginTime), terms.endTime]
  return changeDays(stages, index, beginTime, endTime, terms)
}

const risen = (rent: Fen, scale = 0): Fen => Math.round((rent * (100 + scale)) / 100)

type Rent = Pick<RentStage, 'price' | 'scale'>

/** Less than a yuan is rounding. Further off, somebody has typed the rent over, unless the one before is empty. */
const isRise = (before: Rent | undefined, { price, scale }: Rent) =>
  !!before && !!scale && (before.price === undefined || Math.abs(price - risen(before.price, scale)) < 100)

/** What a stage costs once the one before it costs `rent`: its rise goes on from there, and so does the same rent. */
function rentAfter(before: Rent, rent: Fen | undefined, stage: Rent): Fen {
  if (rent === undefined || rent === before.price) return stage.price
  if (isRise(before, stage)) return risen(rent, stage.scale)
  return !stage.scale && stage.price === before.price ? rent : stage.price
}

/** What the stages cost once some have another rent. Those after them follow as they did before; what was agreed otherwise stands. */
const rentsWith = (stages: readonly Rent[], changed: Readonly<Record<number, Fen | undefined>>): Fen[] =>
  stages.reduce<Fen[]>((rents, stage, index) => {
    const before = stages[index - 1]
    const followed = before ? rentAfter(before, rents.at(-1), stage) : stage.price
    return [...rents, changed[index] ?? followed]
  }, [])

const atRents = (stages: Stages, rents: readonly Fen[], terms: StageTerms): Stage[] =>
  stages.map((stage, index) =>
    stage.price === rents[index] ? stage : priced({ ...stage, price: rents[index]! }, terms),
  )

/** Where the next stage rises from this one, it still does; any other keeps its rent. */
export const changePrice = (stages: Stages, index: number, price: Fen | undefined, terms: StageTerms): Stage[] =>
  price !== undefined && stages[index + 1]?.scale
    ? atRents(stages, rentsWith(stages, { [index]: price }), terms)
    : stages.with(index, priced({ ...stages[index]!, price: price! }, terms))

/**
 * What the stages cost when the rent is another one: those at the former rent take it, or the first where none has that.
 * `takes`: others that do so, too.
 */
export function rentsAfter<Stage extends Rent>(
  stages: readonly Stage[],
  former: Fen | undefined,
  rent: Fen | undefined,
  takes: (stage: Stage) => boolean = () => false,
): Fen[] {
  const present = (stages.find(({ price }) => price === former) ?? stages[0])?.price
  const changed = stages.map((stage, index) =>
    (stage.price === present || takes(stage)) && !isRise(stages[index - 1], stage) ? rent : undefined,
  )
  return rentsWith(stages, rent === former ? {} : changed)
}

/** The rent by now is another one. What was paid before a rise isn't, nor what was agreed otherwise for later. */
export function rentsFromNow(stages: readonly RentStage[], former: Fen | undefined, rent: Fen, today: string): Fen[] {
  const present = stages.findLast(({ beginTime }) => formatDate(beginTime) <= today)?.price ?? former
  // The former rent may itself begin only with the next bill.
  const isToCome = ({ price, beginTime }: RentStage) => price === former && formatDate(beginTime) > today
  return rentsAfter(stages, rent === former ? rent : present, rent, isToCome)
}

const hasRent = (stages: readonly RentStage[], price: Fen | undefined) =>
  !price || !stages.length || stages.some(stage => stage.price === price)

/** The stages of a record. Where none has its present rent, that was changed since without them, and they follow. */
export const stagesAt = (price: Fen | undefined, stages: RentStage[] = []): RentStage[] =>
  hasRent(stages, price)
    ? stages
    : rentsFromNow(stages, undefined, price!, getNowDay()).map((rent, index) => {
        const { exemptMoney, ...stage } = stages[index]!
        return { ...stage, price: rent, exemptMoney: exemptMoney && Math.round((exemptMoney * rent) / stage.price) }
      })

/** The rent that goes out beside the stages is one of theirs, or it would pass for a later change. */
export const rentBeside = (stages: RentStage[], price: Fen | undefined): Fen | undefined =>
  hasRent(stages, price) ? price : stages[0]!.price

export const changeRent = (
  stages: Stages,
  former: Fen | undefined,
  rent: Fen | undefined,
  terms: StageTerms,
): Stage[] => atRents(stages, rentsAfter(stages, former, rent), terms)

/** The stage costs so much more than the one before, and those after it go on from there. Without a rise the rents stay. */
export function changeScale(stages: Stages, index: number, percent: number | undefined, terms: StageTerms): Stage[] {
  const before = stages[index - 1]?.price
  const scale = Math.min(Math.max(percent ?? 0, 0), 100)
  const price = before === undefined || !scale ? undefined : risen(before, scale)
  return atRents(stages.with(index, { ...stages[index]!, scale }), rentsWith(stages, { [index]: price }), terms)
}

/** The most rent-free time that can be chosen, as the stage stands. */
export const freeLimits = (stage: Stage): FreeTime => ({
  freeMonth: Math.max(wholeMonths(stage) - (stage.freeDays ? 1 : 0), 0),
  freeDays: stage.freeMonth >= wholeMonths(stage) ? stage.day : 31,
})

export function checkFreeTime(stage: Stage, { freeMonth, freeDays }: FreeTime): string {
  const most = freeLimits(stage)
  if (freeMonth > most.freeMonth) return `不能大于${most.freeMonth}个月`
  return freeDays > most.freeDays ? `不能大于${most.freeDays}天` : ''
}

/** A stage that is rent-free throughout becomes as long as that time. */
export const changeFreeTime = (stages: Stages, index: number, free: FreeTime, terms: StageTerms): Stage[] =>
  stages[index]!.cycleFree
    ? changeLength(stages, index, { year: 0, month: free.freeMonth, day: free.freeDays }, terms)
    : changeStage(stages, index, free, terms)

export function changeWindow(stages: Stages, index: number, begin: string, end: string, terms: StageTerms): Stage[] {
  const length = spanOf(begin, end)
  const window = { periodBeginTime: begin, periodEndTime: end, freeMonth: wholeMonths(length), freeDays: length.day }
  return stages.with(index, priced({ ...stages[index]!, ...window }, terms))
}

export const checkCycleFree = ({ year }: Stage): string => (year ? '外置期合同时段，须＜1 年' : '')

export const freeTimeOf = (stages: Stages): FreeTime => ({
  freeMonth: stages.reduce((sum, { freeMonth }) => sum + freeMonth, 0),
  freeDays: stages.reduce((sum, { freeDays }) => sum + freeDays, 0),
})

/** A stage for each year of the term, and one for what is left; the rent-free time goes to the first years. None for less than a year. */
export function splitByYear(terms: StageTerms, free: FreeTime): Stage[] {
  const stages: Stage[] = []
  const left = { ...free }
  // By the term's own calendar: a year from 29 February lasts through the 28th, and the next begins in March.
  const yearAfter = (begin: string) => addDays(endOfWholeMonths(begin, 12), 1)
  let begin = terms.beginTime
  for (let next = yearAfter(begin); next && next <= addDays(terms.endTime, 1); next = yearAfter(begin)) {
    const freeMonth = Math.min(left.freeMonth, 12)
    const freeDays = freeMonth < 12 ? Math.min(left.freeDays, 31) : 0
    left.freeMonth -= freeMonth
    // Its last month may be shorter than that.
    left.freeDays -= Math.min(freeDays, daysBetween(addMonths(begin, freeMonth), next))
    stages.push(newStage(begin, addDays(next, -1), terms, terms, { freeMonth, freeDays }))
    begin = next
  }
  return stages.length && begin <= terms.endTime ? [...stages, newStage(begin, terms.endTime, terms, terms)] : stages
}

/** Every year gets as much as the others, and the last what is left over. Stages of less than a year keep theirs, which isn't granted twice. */
export function spreadFreeTime(stages: Stages, free: FreeTime, terms: StageTerms): Stage[] {
  if (stages.length < 2) return [...stages]
  const base = stages.some(stage => stage.cycleFree) ? splitByYear(terms, free) : stages
  const years = base.reduce((sum, { year }) => sum + year, 0)
  if (!years) return [...stages]
  const last = base.findLastIndex(({ year }) => year)
  const kept = freeTimeOf(base.filter(({ year }) => !year))
  const given = {
    freeMonth: Math.max(free.freeMonth - kept.freeMonth, 0),
    freeDays: Math.max(free.freeDays - kept.freeDays, 0),
  }
  const left = { ...given }
  function take(unit: keyof FreeTime, index: number) {
    const yearly = Math.max(Math.floor(given[unit] / years), 1)
    const share = index === last ? left[unit] : Math.min(base[index]!.year * yearly, left[unit])
    left[unit] -= share
    return share
  }
  return base.map((stage, index) =>
    stage.year
      ? computeStage({ ...stage, freeMonth: take('freeMonth', index), freeDays: take('freeDays', index) }, terms)
      : stage,
  )
}

/** The stage in other days. Its rent-free time stays on its own, so that none is granted twice. */
function fitStage(given: RentStage, days: Pick<RentStage, 'beginTime' | 'endTime'>, terms: StageTerms): Stage {
  const stage: RentStage = given.periodBeginTime ? given : computeStage(given, terms)
  const { periodBeginTime, periodEndTime = '', freeMonth = 0, freeDays = 0, exemptMoney, cycleFree } = stage
  const plain = computeStage({ ...stage, ...days, ...NO_FREE_TIME, cycleFree: 0 }, terms)
  const [from, to] = [later(days.beginTime, periodBeginTime), earlier(days.endTime, periodEndTime)]
  if (!periodBeginTime || from > to) return plain
  const isUntouched = from === periodBeginTime && to === periodEndTime && exemptMoney !== undefined
  const isWhollyFree = !plain.year && from === days.beginTime && to === days.endTime
  return {
    ...changeWindow([plain], 0, from, to, terms)[0]!,
    ...(isUntouched && { freeMonth, freeDays, exemptMoney }),
    ...(isWhollyFree && { cycleFree }),
  }
}

/** The stages as far as they lie in another term, the outer ones reaching to its ends, and each to the one before. */
export function fitStages(stages: readonly RentStage[], terms: StageTerms): Stage[] {
  const { beginTime, endTime } = terms
  const inside = stages.filter(stage => hasDays(stage) && stage.endTime >= beginTime && stage.beginTime <= endTime)
  if (!inside.length) return [newStage(beginTime, endTime, stages.at(-1) ?? terms, terms)]
  return inside.map((stage, index) => fitStage(stage, daysAmong(inside, index, terms), terms))
}

/** The rents that were agreed for single stages, in words, where these are made anew or given up; empty where all had the same. */
export function lostRentsText(stages: readonly Pick<RentStage, 'price'>[], fate = '重新生成'): string {
  const rents = [...new Set(stages.map(({ price }) => price))]
  return rents.length < 2
    ? ''
    : `各阶段租金已${fate}，原约定的${rents.map(rent => formatYuan(rent)).join('、')}请重新设置`
}
