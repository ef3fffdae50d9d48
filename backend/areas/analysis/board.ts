/*
 * Answers two requests about income: a board for the year to date, with a row for each department
 * and its projects, and a breakdown of what came in today or this month. Both begin with incomeIn,
 * which turns cash flows into lines marked with kind, department and project. From there partsOf
 * adds the lines up by kind, and figuresOf sets them beside the present state of the rooms.
 * Nothing is kept between requests: the figures are worked out from the store each time.
 */
import { getBoard, getRealIncome, type BoardFigures, type RevenuePart } from '@/areas/analysis/api/money'
import { IncomePeriod } from '@/areas/analysis/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import { dateParts, midnightOf } from '@/core/date'
import { toYuan, type Fen } from '@/core/money'
import { withRight } from '../../checks'
import { today } from '../../clock'
import { answer, type Context } from '../../context'
import type { Store } from '../../store'
import { nameOfDepartment } from '../accounts/departments'
import { keepersOf } from '../bills/state'
import { cashOf } from '../bills/views'
import { isDepositLine, isRentLine } from '../bills/totals'
import type { Room } from '../houses/model'
import { anyRoom } from '../houses/rooms'
import { isOccupied, statusOf } from '../houses/state'
import { currentContract } from '../tenantContracts/actions'
import { flowsIn } from './money'
import { occupancyIn, openRoomsIn } from './occupancy'
import { monthOf, percent, type Span } from './spans'

const TEN_THOUSAND: Fen = 1_000_000
/**
 * Rounds to two decimals: 1,234,567 fen become 1.23.
 */
const inTenThousands = (fen: Fen) => Math.round((fen / TEN_THOUSAND) * 100) / 100

/** The money that came in, line by line. */
function incomeIn(context: Context, span: Span) {
  const { store } = context
  // The test is on the flow as a whole. The parts of a flow that passes are all taken, each with
  // the sign of its own direction.
  const flows = flowsIn(context, {}, span).filter(flow => cashOf(flow) > 0)
  return flows
    .flatMap(({ parts }) => parts)
    .map(part => {
      const bill = store.bills.known(part.billId)!
      const line = bill.lines.find(({ id }) => id === part.lineId)
      // A part whose line is not found on the bill counts as 'other'. The project is that of the
      // bill's first room, even if the bill covers several; without one, the money shows in the
      // department's row but in none of its projects.
      return {
        kind: line && isRentLine(line) ? 'rent' : line && isDepositLine(line) ? 'deposit' : 'other',
        money: signed(part.direction, part.money),
        deptId: keepersOf(store, bill).deptId,
        projectId: anyRoom(store, bill.roomIds[0])?.home.projectId,
      }
    })
}
type Income = ReturnType<typeof incomeIn>

const moneyOf = (income: Income) => sumOf(income, ({ money }) => money)

/** All in one unit, so that they add up before the eye. */
function partsOf(income: Income, names: Record<string, string>): RevenuePart[] {
  // The total covers every line passed in, also of a kind that `names` leaves out, so the caller
  // filters out beforehand what must not weigh on the rates.
  const total = moneyOf(income)
  // The total decides for all parts: with 1,500,000 fen in all, a part of 30,000 reads 0.03 万 and
  // not 300 元.
  const isLarge = total >= TEN_THOUSAND
  return Object.entries(names).map(([kind, name]) => {
    const fen = moneyOf(income.filter(line => line.kind === kind))
    const value = isLarge ? inTenThousands(fen) : toYuan(fen)
    return { name, value, unit: isLarge ? '万' : '元', rate: percent(fen, total), originalValue: fen }
  })
}

function figuresOf(store: Store, name: string, rooms: Room[], revenue: Income): BoardFigures {
  const rentCount = rooms.filter(room => isOccupied(statusOf(store, room))).length
  const leases = rooms.flatMap(room => currentContract(store, room.id) ?? [])
  // A contract for several rooms comes up once for each room it is current for, so each takes only
  // its share: 3,000 for two rooms goes in as 1,500 twice, and the average stays 1,500.
  const rents = sumOf(leases, ({ price, roomIds }) => price / roomIds.length)
  // The average divides by the leases found, not by rentCount, and is 0 where there are none.
  return {
    name,
    houseCount: rooms.length,
    rentCount,
    rentRate: percent(rentCount, rooms.length),
    incomeAmount: inTenThousands(moneyOf(revenue)),
    avgRentAmount: leases.length && Math.round(toYuan(rents / leases.length)),
  }
}

export const boardHandlers = withRight('mk_projectPreview_ck', [
  answer(getBoard, (_query, context) => {
    const { store } = context
    const year = { begin: midnightOf(dateParts(store.now()).year, 1, 1), end: today(store) }
    // A deposit is held, not earned.
    const revenue = incomeIn(context, year).filter(({ kind }) => kind !== 'deposit')
    const rooms = openRoomsIn(context, {})
    // Departments are gathered from the income too, so that one with income but no open room still
    // gets its row.
    const deptIds = new Set([...rooms.map(({ home }) => home.deptId), ...revenue.map(({ deptId }) => deptId)])

    const detailDataList = [...deptIds].map(deptId => {
      const own = rooms.filter(({ home }) => home.deptId === deptId)
      const earned = revenue.filter(line => line.deptId === deptId)
      // Only projects with an open room in this department are listed; homes outside any project
      // drop out here.
      const itemList = [...new Set(own.flatMap(({ home }) => home.projectId ?? []))].map(projectId => ({
        projectId,
        ...figuresOf(
          store,
          store.houses.projects.get(projectId)!.name,
          own.filter(({ home }) => home.projectId === projectId),
          earned.filter(line => line.projectId === projectId),
        ),
      }))
      const name = nameOfDepartment(store, deptId) || '未分配'
      return { ...figuresOf(store, name, own, earned), value: itemList.length || -1, itemList }
    })
    // Nights over the whole year so far, unlike the rentRate of the rows, which is a count of
    // rooms as they stand now.
    const nights = occupancyIn(context, {}, year)
    return {
      yearIncome: partsOf(revenue, { rent: '租金', other: '其他收入' }),
      yearRentRate: percent(nights.let, nights.all),
      detailDataList: detailDataList.sort((one, other) => other.incomeAmount - one.incomeAmount),
    }
  }),

  answer(getRealIncome, ({ type }, context) => {
    const day = today(context.store)
    // Any type other than thisMonth is read as today alone.
    const span = Number(type) === IncomePeriod.thisMonth ? monthOf(day) : { begin: day, end: day }
    return partsOf(incomeIn(context, span), { rent: '租金', deposit: '押金', other: '其他收入' })
  }),
])
