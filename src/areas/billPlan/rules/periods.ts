import type { RentStage, ScatteredPeriod } from '../api'
import { Scattered } from '../codes'
import { addDays, earlier, endOfLength, freeLength, later, lengthUnits } from './dates'
import { pick } from '@/core/copy'
import { beforeMonths, nextMonths } from '@/core/date'
import type { Fen } from '@/core/money'
import { getOptionLabel } from '@/core/options'
import {
  canGenerateRentalPeriod,
  getScatteredAfterBeginTime,
  getScatteredBeforeEndTime,
  type RentalPeriodMode,
} from './rentalPeriod'

export const PeriodMode = { even: 1, staged: 2, scattered: 3 } as const

/** How a contract lays out its rent periods. */
export interface PeriodLayout {
  rentalPeriodMode: RentalPeriodMode
  zeroRentPeriod: Scattered
  customizeInfoList: RentStage[]
  scatteredInfoBefore?: ScatteredPeriod
  scatteredInfoAfter?: ScatteredPeriod
}

export interface PeriodTerms {
  beginTime: string
  endTime: string
  price?: Fen
  periodMonth: number
}

const allSides = ['before', 'after'] as const
export type Side = (typeof allSides)[number]
export const sideFields = { before: 'scatteredInfoBefore', after: 'scatteredInfoAfter' } as const
type Scatter = Pick<PeriodLayout, 'zeroRentPeriod' | 'scatteredInfoBefore' | 'scatteredInfoAfter'>

export const noSegments = () => ({
  customizeInfoList: [],
  scatteredInfoBefore: undefined,
  scatteredInfoAfter: undefined,
})
export const evenLayout = (): PeriodLayout => ({
  rentalPeriodMode: PeriodMode.even,
  zeroRentPeriod: Scattered.none,
  ...noSegments(),
})

export const sidesOf = (zeroRentPeriod: number | undefined): Side[] =>
  allSides.filter(side => zeroRentPeriod === Scattered[side] || zeroRentPeriod === Scattered.both)

/** Whether the periods that stand there are of the layout's kind. */
export const isLaidOut = (layout: PeriodLayout): boolean =>
  layout.customizeInfoList.length > 0 === (layout.rentalPeriodMode === PeriodMode.staged) &&
  allSides.every(side => Boolean(layout[sideFields[side]]?.beginTime) === sidesOf(layout.zeroRentPeriod).includes(side))

export const settingOfSides = (sides: readonly Side[]): Scattered =>
  sides.length > 1 ? Scattered.both : sides[0] ? Scattered[sides[0]] : Scattered.none

export function layoutText({ zeroRentPeriod, customizeInfoList, rentalPeriodMode }: PeriodLayout): string {
  if (sidesOf(zeroRentPeriod).length) return getOptionLabel('zeroRentPeriodData', zeroRentPeriod)
  if (customizeInfoList.length) return `自定义收款周期（${customizeInfoList.length}段）`
  return rentalPeriodMode === PeriodMode.staged ? '自定义收款周期' : '不自定义'
}

/** A side as the term gives it; its amount is still to be asked for. */
export function scatteredRecord(
  side: Side,
  { beginTime, endTime }: PeriodTerms,
  previous?: ScatteredPeriod,
): ScatteredPeriod {
  const isMerge = previous?.isMerge ?? 0
  return side === 'before'
    ? { beginTime, endTime: getScatteredBeforeEndTime(beginTime, endTime), isMerge }
    : { beginTime: getScatteredAfterBeginTime(beginTime, endTime), endTime, isMerge }
}

/** The end of a side that is the term's own. The other one can be chosen. */
const outerEnds = { before: 'beginTime', after: 'endTime' } as const

/**
 * The sides of a term that may have changed; their amounts are still to be asked for. A day that was chosen for one holds while
 * the term begins or ends there.
 */
export const scatteredAgain = (form: PeriodTerms & Scatter) =>
  sidesOf(form.zeroRentPeriod).map(side => {
    const field = sideFields[side]
    const [former, outer] = [form[field], outerEnds[side]]
    const holds = former?.[outer] === form[outer]
    const record = scatteredRecord(side, form, former)
    return { field, record: holds ? { ...record, ...pick(former, ['beginTime', 'endTime']) } : record }
  })

/** The days that the inner end of a side can be moved to: within a month, and not into the other side. */
export function scatteredBounds(side: Side, form: PeriodTerms & Omit<Scatter, 'zeroRentPeriod'>) {
  const { beginTime, endTime, scatteredInfoBefore: before, scatteredInfoAfter: after } = form
  return side === 'before'
    ? {
        min: before?.beginTime || beginTime,
        max: earlier(nextMonths(beginTime, 1), after?.beginTime ? addDays(after.beginTime, -1) : endTime),
      }
    : {
        min: later(beforeMonths(endTime, 1), before?.endTime ? addDays(before.endTime, 1) : beginTime),
        max: after?.endTime || endTime,
      }
}

export const checkScattered = (layout: Scatter): string =>
  sidesOf(layout.zeroRentPeriod).every(side => layout[sideFields[side]]?.amount) ? '' : '请填写零散租期设置!'

/** Why a contract can't be saved with these periods: those of its terms couldn't be worked out. Without a rent there are none. */
export function checkLayout(form: PeriodTerms & PeriodLayout): string {
  if (!canGenerateRentalPeriod(form)) return ''
  const lacksStages = form.rentalPeriodMode === PeriodMode.staged && !form.customizeInfoList.length
  return checkScattered(form) || (lacksStages ? '请重新设置自定义付款周期' : '')
}

/** Why the stage can't have so much rent-free time; `allowed` is what the contract has in all, in `lengthUnits`. */
export function checkStageFree(
  stage: RentStage,
  free: { freeMonth: number; freeDays: number },
  stages: readonly RentStage[],
  allowed: number,
): string {
  if (endOfLength(stage.beginTime, freeLength(free)) > stage.endTime) return '当前修改行免租天数不能超过共计时长'
  const total = stages.reduce((sum, other) => sum + lengthUnits(freeLength(other === stage ? free : other)), 0)
  return total > allowed ? '免租天数总数不能超过免租期天数' : ''
}

/** Why the periods can't be edited yet. */
export function whyNoPeriods({ beginTime, endTime, price }: PeriodTerms, what = '自定义付款周期设置'): string {
  if (!beginTime || !endTime) return `请选择合同期限后再设置${what}`
  return price === undefined || price < 0 ? `请设置租金后再设置${what}` : ''
}
