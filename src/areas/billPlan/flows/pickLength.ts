/*
 * Lets the user pick a length of time on three wheels and returns the numbers chosen, or undefined
 * when nothing was picked.
 */
import { pickRows } from '@/components/pickers/pick'
import type { Length } from '../rules/dates'

/**
 * Counting starts at 0, so a row's index is also its number.
 */
export const countUpTo = (last: number, unit: string) =>
  Array.from({ length: last + 1 }, (_, count) => `${count}${unit}`)

/** Years, months and days on three wheels. */
export async function pickLength(
  title: string,
  present: Length,
  mostYears: number,
  [months, days] = ['月', '天'],
): Promise<Length | undefined> {
  const columns = [countUpTo(mostYears, '年'), countUpTo(12, months!), countUpTo(31, days!)]
  const [year, month = 0, day = 0] = (await pickRows(title, columns, [present.year, present.month, present.day])) ?? []
  return year === undefined ? undefined : { year, month, day }
}
