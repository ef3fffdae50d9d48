// @vitest-environment node
import { expect, it } from 'vitest'
import * as indicators from '@/areas/analysis/api/indicators'
import { getBoard, getCashFlowSummary, getRealIncome } from '@/areas/analysis/api/money'
import * as rankings from '@/areas/analysis/api/rankings'
import { getTargetGrid, getTargetStat, listTargets, saveTargetGrid } from '@/areas/analysis/api/targets'
import { breachShares, tenantShares } from '@/areas/analysis/api/tenants'
import { getVacancy } from '@/areas/analysis/api/vacancy'
import { houseTypes, Nature } from '@/areas/analysis/codes'
import { billFlowStat } from '@/areas/bills/api/flows'
import { sumOf } from '@/areas/bills/rules/amounts'
import { decentralizedStatusStat } from '@/areas/houses/api/houses'
import { pageRenterContract } from '@/areas/tenantContracts/api/list'
import { DAY, formatDate } from '@/core/date'
import type { Endpoint } from '@/core/endpoint'
import { addDays, today } from '../../clock'
import { collectBill } from '../bills/bills'
import { quitTenantContract, signTenantContract } from '../tenantContracts/actions'
import { startLetting } from '../tenantContracts/testSetup'
import { monthOf } from './spans'

/**
 * Starts a backend and wraps its requests, so that a test can ask an endpoint as the holder of a
 * token and get typed data back.
 */
async function start() {
  const backend = await startLetting()
  const askAs =
    (token: string) =>
    async <Query, Data>({ path }: Endpoint<Query, Data>, query: NoInfer<Query>) => {
      // A refusal arrives as a reply with another code. Throwing its message lets the tests match
      // the wording with `toThrow`.
      const reply = await backend.post<Data>(path, query ?? {}, token)
      if (reply.code !== '200') throw new Error(reply.msg)
      return reply.data
    }
  const daysOf = (offset: number) => {
    // Some queries take the month as a timestamp and others its first and last day as text, so
    // both forms come from the same span.
    const { begin, end } = monthOf(backend.store.now(), offset)
    return { yearMonth: begin, first: formatDate(begin), last: formatDate(end) }
  }
  return { ...backend, askAs, ask: askAs(backend.token), daysOf }
}

const letOut = { customerNature: Nature.letOut, signTypeList: [] }

it('counts the same lettings in the targets, the rankings, their details and the list of contracts', async () => {
  const { ask, daysOf } = await start()
  // Among these months is that of the contract about a dozen rooms.
  for (const monthOffset of [-5, -4, -1]) {
    const { yearMonth } = daysOf(monthOffset)
    // Only the total matters here, so a page of one row is enough.
    const { total } = await ask(rankings.pageLettings, { yearMonth, current: 1, size: 1 })
    // Guards against all the counts agreeing merely because they are zero.
    expect(total).toBeGreaterThan(0)
    // The statistic tells only of last month, so the earlier months can't be compared with it.
    if (monthOffset === -1) expect((await ask(getTargetStat, letOut)).lastMonthRealize).toBe(total)
    for (const ranking of [rankings.listDeptLetOutRank, rankings.listEmpLetOutRank]) {
      const rows = await ask(ranking, { yearMonth })
      // Every letting must land in exactly one row: one left out or counted twice would break the
      // sum.
      expect(sumOf(rows, row => row.totalQuantity!)).toBe(total)
      for (const { deptId, empId, totalQuantity } of rows) {
        // Asks for the details with the row's own department and employee, as somebody would who
        // opens that row.
        const listed = await ask(rankings.pageLettings, {
          yearMonth,
          deptId,
          empId,
          current: 1,
          size: 1,
        })
        expect(listed.total).toBe(totalQuantity)
      }
    }
  }

  const { yearMonth, first, last } = daysOf(-3)
  // The ranking takes a month while the list of contracts takes days, so this also checks that
  // both cut the month at the same place.
  for (const { id, total } of await ask(rankings.listSigningRank, {
    yearMonth,
    type: 2,
    bussinessType: 1,
    signTimeType: 2,
  })) {
    const listed = await ask(pageRenterContract, {
      signEmpId: id,
      signTimeStart: first,
      signTimeEnd: last,
      current: 1,
      size: 1,
    })
    expect(listed.total).toBe(total)
  }
})

it('agrees with the lists of houses and of flows', async () => {
  const { ask, daysOf } = await start()
  const listed = await ask(decentralizedStatusStat, { houseTypeList: [2] })
  const { statInfo, vacantInfo } = await ask(getVacancy, { houseType: 2 })
  // The list gives its rate as text with a percent sign and the statistic gives a bare number,
  // hence the sign added here.
  expect([statInfo.vacantNum, `${statInfo.rentAlreadyRate}%`]).toEqual([listed.vacantQuantity, listed.rentRate])
  const { num7In, num8To15, num16To30, num31To50, num50Out } = vacantInfo
  // The five bands must hold every vacant room once; a gap or an overlap between them would change
  // the sum.
  expect(num7In + num8To15 + num16To30 + num31To50 + num50Out).toBe(listed.vacantQuantity)

  const { first, last } = daysOf(-1)
  const period = { practicalTimeBegin: first, practicalTimeEnd: last, current: 1, size: 1 }
  const summary = await ask(getCashFlowSummary, { ...period, groupMode: 2 })
  // The balances of all the groups together must equal the difference that the list of flows shows
  // for the same period.
  expect(sumOf(summary.dataList, row => row.totalBalance)).toBe((await ask(billFlowStat, period)).amountDiffTotal)
  for (const { id, incomeAmount, expendAmount } of summary.dataList) {
    const flows = await ask(billFlowStat, { ...period, maintainerId: id })
    // The sign is taken off the flows' expenditure, as the summary states its amounts without one.
    // The id is the message that tells which group differs.
    expect([flows.incomeAmountTotal, Math.abs(flows.expendAmountTotal)], id).toEqual([incomeAmount, expendAmount])
  }
})

it('follows a signing, a collection and a breach', async () => {
  const { store, ask, terms } = await start()
  // Reads seven figures from separate endpoints at one moment. The monthly ones take the last
  // entry, which is the latest month.
  const look = async () => ({
    let: (await ask(getTargetStat, letOut)).thisDayRealize,
    vacant: (await ask(getVacancy, {})).vacantInfo.num,
    nights: (await ask(indicators.getRentRateStat, {})).at(-1)!.validQuantity!,
    collected: (await ask(indicators.getConfiscatedRateStat, {})).at(-1)!.validQuantity!,
    income: sumOf(await ask(getRealIncome, { type: 0 }), part => part.originalValue),
    tenants: sumOf(await ask(tenantShares.gender, {}), share => share.quantity),
    breaches: (await ask(breachShares.stay, {}))[0]!.quantity,
  })
  const before = await look()
  // Gives the differences from `before`, in the order in which `look` names them; the joined texts
  // below depend on that order.
  const changes = async () =>
    Object.entries(await look()).map(([name, value]) => `${name} ${value - before[name as keyof typeof before]}`)

  const { id } = signTenantContract(store, { ...terms, roomIds: ['h1'] })
  // Only the first bill of the new contract is collected, which accounts for the 600000 in both
  // money figures.
  collectBill(store, { billId: store.bills.by('source', id)[0]!.id, empId: terms.signEmpId })
  expect((await changes()).join()).toBe('let 1,vacant -1,nights 1,collected 600000,income 600000,tenants 1,breaches 0')
  quitTenantContract(store, { id, how: 'breach', empId: terms.signEmpId })
  // The breach frees the room and removes the tenant, but the letting and the collected money stay
  // counted.
  expect((await changes()).join()).toBe('let 1,vacant 0,nights 1,collected 600000,income 600000,tenants 0,breaches 1')
})

it('has a year behind it, in which no room was let twice at once', async () => {
  const { store, ask } = await start()
  const months = await ask(indicators.getRentRateStat, {})
  // A month without a rate counts as 0 and fails. Comparing with twelve times true also fixes the
  // number of months.
  expect(months.map(({ rate = 0 }) => rate > 65 && rate < 100)).toEqual(Array(12).fill(true))
  const yearAgo = addDays(today(store), -365)
  for (const room of store.houses.rooms.all()) {
    // A contract that ended early holds the room only until then, so that time replaces the agreed
    // end.
    const terms = store.tenantContracts
      .by('room', room.id)
      .map(({ begin, end, ended }) => ({ begin, end: ended?.time ?? end }))
      .filter(({ end }) => end > yearAgo)
      .sort((one, other) => one.begin - other.begin)
    // The first has no predecessor, and its index of 0 drops it. Beginning on the moment the last
    // one ends already counts as an overlap. Comparing neighbours is enough: sorted by beginning,
    // a term that reaches into a later one also reaches into the next.
    expect(
      terms.filter(({ begin }, index) => index && begin <= terms[index - 1]!.end),
      room.id,
    ).toEqual([])
  }
})

it('keeps targets by month, and adds up those below a department that has none', async () => {
  const { askAs, signIn, wait } = await start()
  // The offset of 0 counts from the backend's clock, so after the wait it means the month that is
  // then current.
  const month = { customerNature: Nature.letOut, monthOffset: 0 }
  // Nothing is planned yet for a month that far off.
  wait(100 * DAY)
  const ask = askAs((await signIn('13800000001')).token)
  // An empty string stands for a goal left blank, which differs from a goal of 0.
  const goals = (...pairs: [number, number | ''][]) => ({
    houseTypeHouseRentParams: pairs.map(([houseType, goal]) => ({ houseType, goal })),
  })
  const enterprise = () =>
    Promise.all(
      houseTypes.map(
        async ({ value: houseType }) => (await ask(getTargetStat, { ...letOut, houseType })).thisMonthGoal,
      ),
    )

  await ask(saveTargetGrid, {
    ...month,
    deptConfigList: [{ deptId: 'd111', ...goals([0, ''], [1, 2], [2, 3]) }],
    empConfigList: [{ empId: 'e138003', ...goals([0, 1]) }],
  })
  // The answers follow the order of `houseTypes`. The 6 is made of the department's 2 and 3, as
  // its goal for type 0 is blank, and the employee's 1.
  expect(await enterprise()).toEqual([6, 3, 2, 0])
  // A goal of 0 is a goal too: it takes the place of the 6 added up from below.
  await ask(saveTargetGrid, { ...month, deptConfigList: [{ deptId: 'd110', ...goals([0, 0]) }] })
  expect((await enterprise())[0]).toBe(0)

  const save = (deptId: string, goal: number) =>
    ask(saveTargetGrid, { ...month, deptConfigList: [{ deptId, ...goals([0, goal]) }] })
  // Three refusals: a goal that isn't whole, and departments that can't be found, both when saving
  // and when reading.
  await expect(save('d111', 1.5)).rejects.toThrow('整数')
  await expect(save('d210', 1)).rejects.toThrow('部门不存在')
  await expect(ask(getTargetGrid, { ...month, deptId: 'd200' })).rejects.toThrow('部门不存在')
})

it('shows a steward their own houses and earnings, and nothing of the whole business', async () => {
  const { ask, askAs, signIn, daysOf } = await start()
  const asSteward = askAs((await signIn('13800000002')).token)
  // Asking without a filter gives the steward just what the manager gets by asking for that one
  // department.
  expect(await asSteward(getVacancy, {})).toEqual(await ask(getVacancy, { deptId: 'd111' }))

  const beginTime = daysOf(-1).yearMonth
  const [best] = (await ask(rankings.listMonthAchievement, { beginTime })).dataContent
  // The sum below needs every order of the month on one page, so `size` must not be less than what
  // one worker earns in it.
  const orders = { employeeId: best!.employeeId, beginTime, current: 1, size: 50 }
  const own = await ask(rankings.listMonthAchievement, { beginTime, maintainerId: best!.employeeId })
  expect(sumOf((await ask(rankings.pageEarnedOrders, orders)).records, order => order.commissionPrice)).toBe(
    own.totalCommission,
  )
  const seen = await asSteward(rankings.listMonthAchievement, { beginTime })
  // Passes for an empty list too; it shows only that nobody else appears.
  expect(seen.dataContent.filter(({ employee }) => employee !== '陈浩')).toEqual([])
  // Asking for somebody else's orders isn't refused, it just finds none.
  expect((await asSteward(rankings.pageEarnedOrders, { ...orders, employeeId: 'e138010' })).total).toBe(0)

  // The right is refused whatever the query holds, so the endpoints can share one cast type and be
  // sent an empty query.
  for (const refused of [getBoard, indicators.listBenchmarks, getCashFlowSummary, listTargets, tenantShares.age])
    await expect(asSteward(refused as Endpoint<void, unknown>, undefined)).rejects.toThrow('暂无权限')
})
