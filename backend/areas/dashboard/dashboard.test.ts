// @vitest-environment node
import { expect, test } from 'vitest'
import { getConfiscatedRateStat, getHouseStat } from '@/areas/analysis/api/indicators'
import { getCashFlowSummary } from '@/areas/analysis/api/money'
import { getVacancy } from '@/areas/analysis/api/vacancy'
import { getCardData, type CardData } from '@/areas/dashboard/api'
import { CUSTOM_RANGE, type CardCode } from '@/areas/dashboard/codes'
import { openingType } from '@/areas/dashboard/rules/card'
import { dashboardDictionary, dashboardList } from '@/areas/dashboard/rules/dictionary'
import { formatDate } from '@/core/date'
import type { Endpoint } from '@/core/endpoint'
import { startBackend } from '../../testBackend'
import { personOf } from '../accounts/sessions'
import { monthOf } from '../analysis/spans'
import { collectBill } from '../bills/bills'
import { stateOf } from '../bills/state'
import { isLettable } from '../houses/rooms'
import { statusOf } from '../houses/state'
import { signTenantContract } from '../tenantContracts/actions'
import { empId, startLetting, tenantId } from '../tenantContracts/testSetup'
import { RoomStatus } from '@/areas/houses/codes'
import { dashboard } from '.'

test('a signing and a collection move the cards that they should', async () => {
  const { store, ask, terms } = await startLetting()
  const watched: [CardCode, string][] = [
    ['HOUSE_OVERVIEW', 'rentAlready'],
    ['HOUSE_OVERVIEW', 'vacant'],
    ['RENTER_CONTRACT', 'inRent'],
    ['RENTER_CONTRACT_PERFORMANCE', 'newSign'],
    ['HOUSE_RENT_RANK', 'allRealize'],
    ['FINANCE_ALL_INCOME', 'all'],
    ['FINANCE_FEE_COLLECT_RATE', 'occurred'],
    ['FINANCE_OVERDUE_ARREARS', 'age1'],
    ['FINANCE_BILL_FLOW', 'income'],
  ]
  const read = () =>
    Promise.all(watched.map(async ([mark, name]) => Number((await ask<CardData>(getCardData.path, { mark }))[name])))
  async function movedBy(change: () => unknown) {
    const before = await read()
    change()
    return (await read()).map((figure, index) => figure - before[index]!)
  }
  const room = store.houses.rooms
    .by('tenant', tenantId)
    .find(one => isLettable(one) && !one.home.projectId && statusOf(store, one) === RoomStatus.vacant)!

  const signed = await movedBy(() => signTenantContract(store, { ...terms, roomIds: [room.id] }))
  const bill = store.bills.by('room', room.id).find(({ customerId }) => customerId === terms.customerId)!
  const { total } = stateOf(store, bill)
  expect(signed.slice(0, 5)).toEqual([1, -1, 1, 1, 1])
  expect(signed[5]).toBeGreaterThanOrEqual(total)
  expect(signed.slice(6)).toEqual([0, total, 0])
  expect(await movedBy(() => collectBill(store, { billId: bill.id, empId }))).toEqual([
    0,
    0,
    0,
    0,
    0,
    0,
    total,
    -total,
    total,
  ])
})

test('cards agree with the analysis, for the company and for a department', async () => {
  const { store, ask } = await startLetting()
  const month = monthOf(store.now())
  const days = { practicalTimeBegin: formatDate(month.begin), practicalTimeEnd: formatDate(month.end) }

  for (const deptId of ['', store.houses.rooms.by('tenant', tenantId)[0]!.home.deptId]) {
    const card = (mark: CardCode) => ask<CardData>(getCardData.path, { mark, deptId })
    const stat = <Data>({ path }: Endpoint<never, Data>, query = {}) => ask<Data>(path, { deptId, ...query })
    const cashFlow = await stat(getCashFlowSummary, { groupMode: 1, ...days })
    const [scattered, projects] = [await card('HOUSE_OVERVIEW_DECENTRALIZED'), await card('HOUSE_OVERVIEW_CENTRALIZED')]

    expect((await card('HOUSE_REAL_TIME_VACANT_RATE')).realTimeVacantRatePercent).toBe(
      `${(await stat(getVacancy)).vacantRate}%`,
    )
    expect((await card('FINANCE_FEE_COLLECT_RATE')).rate).toBe((await stat(getConfiscatedRateStat)).at(-1)!.rate)
    expect(await card('FINANCE_BILL_FLOW')).toMatchObject({
      income: cashFlow.incomeSummary,
      expend: cashFlow.expendSummary,
    })
    expect(Number(scattered.houseTotal) + Number(projects.houseTotal)).toBe(
      (await stat(getHouseStat)).totalHouseQuantity,
    )
  }
})

test('a company without records has a figure in every place', async () => {
  const { store, post, signIn } = await startBackend()
  const { token } = await signIn('13800000001')
  const enterprise = store.accounts.enterprises.find(one => one.tenantId === tenantId)!
  for (const own of [enterprise, ...store.accounts.employees.filter(one => one.tenantId === tenantId)])
    own.tenantId = 'new'
  for (const session of store.accounts.sessions.values()) session.tenantId = 'new'

  for (const { code: mark, btnList = [] } of dashboardDictionary) {
    for (const type of [undefined, ...btnList.map(({ value }) => value)]) {
      const { code, data } = await post<CardData>(
        getCardData.path,
        { mark, type, beginTime: '2026-01-01', endTime: '2026-01-31' },
        token,
      )
      expect(code, mark).toBe('200')
      // What is not a number travels as null.
      expect(JSON.stringify(data), mark).not.toMatch(/null|NaN|Infinity/)
      if (mark === 'HOUSE_OVERVIEW') expect(data).toMatchObject({ roomTotal: 0, rentRatePercent: '0%' })
    }
  }
})

test('each right alone gets the figures of the cards that it opens', async () => {
  const { store } = await startLetting()
  const [answer] = dashboard.handlers!.flat()
  const person = personOf(
    store,
    store.accounts.employees.find(one => one.empId === empId)!,
  )
  for (const mark of new Set(dashboardDictionary.flatMap(card => card.mark ?? []))) {
    const me = { ...person, marks: new Set([mark]) }
    for (const { code, btnList } of dashboardList(me.marks)) {
      const read = () =>
        answer!.handler({ mark: code, type: openingType(btnList) } as never, { store, me, visitor: me })
      expect(read, `${mark} ${code}`).not.toThrow()
    }
  }
})

test.each([
  ['13800000002', { mark: 'FINANCE_ALL_INCOME' }, '暂无权限，请联系管理员'],
  ['13800000001', { mark: 'FINANCE_BILL_FLOW', type: CUSTOM_RANGE }, '请选择正确的起止日期'],
])('%s is refused %o', async (phone, query, message) => {
  const { post, signIn } = await startBackend()
  expect((await post(getCardData.path, query, (await signIn(phone)).token)).msg).toBe(message)
})
