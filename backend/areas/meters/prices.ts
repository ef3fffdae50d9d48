import type { CostLine } from '@/areas/meters/api/bills'
import { WaterKind } from '@/areas/meters/codes'
import { toFen, type Fen, type Yuan } from '@/core/money'
import { feeSubjectGroups } from '../../core/dictionaries'
import type { Meter, MeterTerms } from './model'

export const hundredths = (value: number) => Math.round(value * 100) / 100

// The simulated meters know no time of day, so all that they count goes at the flat rate.
const basePrice = ({ multiRatePrice, unitPrice }: MeterTerms): Yuan => multiRatePrice?.flatPrice ?? unitPrice

/** Of one unit, with its extra fees. */
export const priceOf = (terms: MeterTerms): Yuan =>
  hundredths(terms.extraFees.reduce((sum, { unitPrice = 0 }) => sum + unitPrice, basePrice(terms)))

export const costOf = (terms: MeterTerms, usage: number): Fen => Math.round(toFen(priceOf(terms)) * usage)

export const subjects = feeSubjectGroups.flatMap(group => group.metaList)

/** The extra fees by the quantity; the meter's own line takes the rest, so that the lines add up to `total`. */
export function feeLines({ water }: Meter, terms: MeterTerms, quantity: number, total: Fen): CostLine[] {
  const subject = subjects.find(({ name }) => name === (!water ? '电费' : water === WaterKind.hot ? '热水费' : '水费'))!
  const flag = water ? 'isWaterFee' : 'isElectricFee'
  const extras = terms.extraFees.map(({ feeSubjectId, feeSubjectName, unitPrice }) => ({
    ...{ feeSubjectId, feeSubjectName, [flag]: 0 },
    feeAmount: Math.round(toFen(unitPrice) * quantity),
  }))
  const feeAmount = extras.reduce((rest, line) => rest - line.feeAmount, total)
  const description = `${quantity}${water ? '吨' : '度'} × ${basePrice(terms)}元`
  return [{ feeSubjectId: subject.id, feeSubjectName: subject.name, feeAmount, description, [flag]: 1 }, ...extras]
}
