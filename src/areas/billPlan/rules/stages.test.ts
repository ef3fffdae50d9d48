/*
 * Exercises the rules that lay out rent stages, feeding plain date strings and rents in fen
 * through them and checking the days, bills, rents and waived rent that come back. The cases move
 * from a single stage to neighbours that make room, then to rent-free time spread over years,
 * rises that carry on, and stages fitted into another term. Most start from one three-year layout
 * and chain several changes, since the result of one call is the input of the next. Expected
 * values are written out by hand, so a change in rounding or month arithmetic shows up here.
 */
import { describe, expect, it } from 'vitest'
import {
  changeDays,
  changeDeduction,
  changeFreeTime,
  changeLength,
  changePrice,
  changeScale,
  changeStage,
  checkFreeTime,
  deleteStage,
  fitStages,
  newStage,
  spanOf,
  splitByYear,
  spreadFreeTime,
  type Stage,
} from './stages'

/**
 * Also passed as the rent and payment period of a new stage, which is why calls below name it
 * twice. Quarterly payment gives a full year four bills.
 */
const terms = { beginTime: '2024-01-01', endTime: '2026-12-31', price: 300_000, periodMonth: 3 }
const free = (freeMonth: number, freeDays = 0) => ({ freeMonth, freeDays })
/**
 * Shared by the tests below, which works because a change returns new stages and leaves these as
 * they are.
 */
const years = splitByYear(terms, free(0))
const length = (year: number, month = 0, day = 0) => ({ year, month, day })
/**
 * Drops the century to keep the tables short. A stage without days shows as a bare "/".
 */
const ends = (stages: Stage[]) =>
  stages.map(({ beginTime, endTime }) => `${beginTime.slice(2)}/${endTime.slice(2)}`).join(' ')

describe('a stage', () => {
  // The end of January is the delicate case: a month from the 31st is clamped to 29 February, so
  // it is complete through the 28th and the 29th counts as one more day. A begun period has its
  // own bill: 14 months and 6 days at 3 months each make 5.
  it.each([
    ['2024-01-01', '2025-12-31', length(2), 8],
    ['2024-03-15', '2025-05-20', length(1, 2, 6), 5],
    ['2024-01-31', '2024-02-28', length(0, 1), 1],
    ['2024-01-31', '2024-02-29', length(0, 1, 1), 1],
    ['2024-05-05', '2024-05-05', length(0, 0, 1), 1],
    ['2024-01-01', '2025-01-01', length(1, 0, 1), 5],
    ['2024-01-01', '', length(0), undefined],
  ])('from %s to %s has its length and periods', (begin, end, span, periodNum) => {
    expect(spanOf(begin, end)).toEqual(span)
    expect(newStage(begin, end, terms, terms).periodNum).toBe(periodNum)
  })

  // Ten days after a free January fall in February 2024: 300,000 / 29 × 10 = 103,448 on top of the
  // month's rent, or 100,000 when months count 30 days. From 27 January, five days are charged at
  // January's rate and five at February's.
  it.each([
    ['2024-01-01', free(1, 10), false, 403_448],
    ['2024-01-01', free(1, 10), true, 400_000],
    ['2024-01-27', free(0, 10), false, 48_387 + 51_724],
  ])('from %s waives the rent of %o', (begin, time, thirtyDays, waived) => {
    expect(newStage(begin, '2024-12-31', terms, { ...terms, thirtyDays }, time).exemptMoney).toBe(waived)
  })

  // The second bill starts on 1 April, and four months from there would run to 31 July. Counted
  // back from 30 June, they begin on 1 March.
  it('moves rent-free time back that would outlast it', () => {
    const stage = newStage('2024-01-01', '2024-06-30', terms, terms, free(4))
    const [moved] = changeDeduction([stage], 0, 2)
    expect(moved).toMatchObject({ periodBeginTime: '2024-03-01', periodEndTime: '2024-06-30' })
  })

  // The stage lasts 6 months and 14 days. Counted back from 4 December, that would begin on 22 May
  // and lose the first day.
  it('that is rent-free throughout is so from its first day, whichever bill that is taken off', () => {
    const [moved] = changeDeduction([newStage('2024-05-21', '2024-12-04', terms, terms, free(1))], 0, 2)
    expect(changeStage([moved!], 0, { cycleFree: 1 }, terms)[0]).toMatchObject({ periodBeginTime: '2024-05-21' })
  })

  // The stage has 6 months and 10 days. As 5 free days are already set, one month is held back for
  // them and 5 remain.
  it('refuses more rent-free time than it has room for', () => {
    expect(checkFreeTime(newStage('2024-01-01', '2024-07-10', terms, terms, free(0, 5)), free(6))).toBe('不能大于5个月')
  })
})

describe('the neighbours make room', () => {
  const cleared = changeLength(years, 1, length(0), terms)
  /** Its first day was set after its last, which is to be chosen again. */
  const halfSet = years.with(1, { ...years[1]!, beginTime: '2026-03-01', endTime: '' })
  // A neighbour that is only partly overlapped is shortened, one that is covered entirely drops
  // out, and uncovered days at the ends of the term get a new stage.
  it.each([
    [
      'a later first day',
      changeDays(years, 0, '2024-03-01', '2024-12-31', terms),
      '24-01-01/24-02-29 24-03-01/24-12-31 25-01-01/25-12-31 26-01-01/26-12-31',
    ],
    ['the first day of the term', changeDays(years, 2, '2024-01-01', '2026-12-31', terms), '24-01-01/26-12-31'],
    [
      'a first day two stages back',
      changeDays(years, 2, '2024-07-01', '2026-12-31', terms),
      '24-01-01/24-06-30 24-07-01/26-12-31',
    ],
    [
      'a last day two stages on',
      changeDays(years, 0, '2024-01-01', '2026-03-31', terms),
      '24-01-01/26-03-31 26-04-01/26-12-31',
    ],
    [
      'a shorter last stage',
      changeLength(years, 2, length(0, 6), terms),
      '24-01-01/24-12-31 25-01-01/25-12-31 26-01-01/26-06-30 26-07-01/26-12-31',
    ],
    ['a length beyond the term', changeLength(years, 1, length(3), terms), '24-01-01/24-12-31 25-01-01/26-12-31'],
    ['a cleared stage', cleared, '24-01-01/24-12-31 / 25-01-01/26-12-31'],
    [
      'a cleared stage filled again',
      changeLength(cleared, 1, length(0, 2), terms),
      '24-01-01/24-12-31 25-01-01/25-02-28 25-03-01/26-12-31',
    ],
    ['a cleared stage deleted', deleteStage(cleared, 1, terms), '24-01-01/24-12-31 25-01-01/26-12-31'],
    ['a stage without a last day deleted', deleteStage(halfSet, 1, terms), '24-01-01/24-12-31 25-01-01/26-12-31'],
    [
      'a stage without a last day given a length',
      changeLength(halfSet, 1, length(0, 2), terms),
      '24-01-01/26-02-28 26-03-01/26-04-30 26-05-01/26-12-31',
    ],
    [
      'a later first day, while another stage has no last day',
      changeDays(
        years.with(0, { ...years[0]!, beginTime: '2025-03-01', endTime: '' }),
        2,
        '2026-03-01',
        '2026-12-31',
        terms,
      ),
      '24-01-01/26-02-28 26-03-01/26-12-31',
    ],
    [
      'another term, where one has no last day',
      fitStages(halfSet, { ...terms, endTime: '2027-06-30' }),
      '24-01-01/24-12-31 25-01-01/27-06-30',
    ],
    [
      'a cleared last stage filled again',
      changeLength(changeLength(years, 2, length(0), terms), 2, length(0, 3), terms),
      '24-01-01/24-12-31 25-01-01/26-09-30 26-10-01/26-12-31',
    ],
    ['the last stage deleted', deleteStage(years, 2, terms), '24-01-01/24-12-31 25-01-01/26-12-31'],
    [
      'the only stage cleared',
      changeLength([newStage('2024-01-01', '2026-12-31', terms, terms)], 0, length(0), terms),
      '24-01-01/26-12-31',
    ],
  ])('for %s', (_name, stages, expected) => expect(ends(stages)).toBe(expected))
})

it('splits by year and spreads the rent-free time without losing any', () => {
  const months = (stages: Stage[]) => stages.map(({ freeMonth }) => freeMonth)
  expect(months(splitByYear({ ...terms, endTime: '2026-03-31' }, free(15)))).toEqual([12, 3, 0])
  // The first year takes 11 months and up to 31 days, but its last month, February 2025, has only
  // 28. So 28 of the 40 days are used up there and 12 pass to the next year.
  const fromMarch = splitByYear({ ...terms, beginTime: '2024-03-01' }, { freeMonth: 11, freeDays: 40 })
  expect(fromMarch.map(({ freeMonth, freeDays }) => [freeMonth, freeDays])).toEqual([
    [12, 0],
    [0, 12],
    [0, 0],
  ])
  expect(splitByYear({ ...terms, endTime: '2024-11-30' }, free(0))).toEqual([])
  expect(splitByYear({ ...terms, beginTime: '' }, free(0))).toEqual([])
  const fromLeapDay = { ...terms, beginTime: '2024-02-29', endTime: '2026-02-28' }
  expect(ends(splitByYear(fromLeapDay, free(0)))).toBe('24-02-29/25-02-28 25-03-01/26-02-28')
  // Seven months over three years give two each, and the last year takes the remainder as well.
  expect(months(spreadFreeTime(years, free(7), terms))).toEqual([2, 2, 3])
  expect(months(spreadFreeTime(splitByYear(terms, free(2)), free(2), terms))).toEqual([1, 1, 0])
  const halfYear = { ...terms, endTime: '2026-06-30' }
  // The half year keeps its own month, so only two of the three are left for the two full years.
  const agreed = changeFreeTime(splitByYear(halfYear, free(2)), 2, free(1), halfYear)
  expect(months(spreadFreeTime(agreed, free(3), halfYear)), 'none is granted twice').toEqual([1, 1, 1])
})

it('raises the rent from stage to stage, and with it what is waived', () => {
  // The third stage is raised first, to 330,000. Raising the second to 315,000 must then carry the
  // 10% on: 315,000 × 1.1 = 346,500.
  const stages = changeScale(changeScale(spreadFreeTime(years, free(3), terms), 2, 10, terms), 1, 5, terms)
  expect(stages.map(({ price, exemptMoney }) => [price, exemptMoney])).toEqual([
    [300_000, 300_000],
    [315_000, 315_000],
    [346_500, 346_500],
  ])
})

it('lets rises go on from a rent that is typed, and keeps what was agreed otherwise', () => {
  const rents = (stages: Stage[]) => stages.map(({ price }) => price)
  const third = changeScale(years, 1, 5, terms)
  // The third stage has no rise of its own but cost the same as the second, so it follows to
  // 315,000.
  expect(rents(third)).toEqual([300_000, 315_000, 315_000])
  expect(rents(changePrice(third, 0, 200_000, terms))).toEqual([200_000, 210_000, 210_000])
  expect(rents(changePrice(years, 0, 200_000, terms))).toEqual([200_000, 300_000, 300_000])
  // A 5% rise would give 330,750. The typed 400,000 is more than a yuan off, so it no longer
  // counts as a rise and stays put when the second stage changes.
  const typed = changePrice(changeScale(third, 2, 5, terms), 2, 400_000, terms)
  expect(rents(changeScale(typed, 1, 10, terms))).toEqual([300_000, 330_000, 400_000])
  // With the first rent empty, a rise has nothing to be computed from. The percentage is kept and
  // takes effect once a rent is entered.
  const emptied = changeScale(changePrice(third, 0, undefined, terms), 1, 10, terms)
  expect(rents(changePrice(emptied, 0, 200_000, terms)), 'also while it was empty').toEqual([200_000, 220_000, 220_000])
})

it('fits stages into another term without granting past rent-free time again', () => {
  // Each year has its free month in January. The new term starts after January 2025, so that month
  // is gone, while January 2026 still lies inside.
  const fitted = fitStages(spreadFreeTime(years, free(3), terms), {
    ...terms,
    beginTime: '2025-04-01',
    endTime: '2027-06-30',
  })
  expect(ends(fitted)).toBe('25-04-01/25-12-31 26-01-01/27-06-30')
  expect(fitted.map(({ freeMonth }) => freeMonth)).toEqual([0, 1])
})

it('leaves a stored stage as it is where its days stay, also one that is rent-free throughout', () => {
  const short = { ...terms, endTime: '2024-03-31' }
  const [free] = changeStage([newStage(short.beginTime, short.endTime, short, short)], 0, { cycleFree: 1 }, short)
  // One free month would come to 300,000, so the odd amount of 1 survives only if nothing is
  // recomputed.
  const agreed = {
    ...newStage('2024-04-01', terms.endTime, terms, terms, { freeMonth: 1, freeDays: 0 }),
    exemptMoney: 1,
  }
  expect(fitStages([free!, agreed], terms)).toEqual([free, agreed])
})
