import {
  countReservations,
  houseBookList,
  listHouseReservations,
  listReservationChanges,
  listReservations,
  reservationAuditView,
  viewReservation,
  type BookCriteria,
  type BookRecord,
} from '@/areas/reservations/api'
import { BookStatus } from '@/areas/reservations/codes'
import { stayInDays } from '@/areas/reservations/rules/record'
import type { Mark } from '@/core/marks'
import { requireRight, withRight } from '../../checks'
import { answer, ownRecord, type Context } from '../../context'
import { flag, is, isAmong, isSet, isWithinDays, newestFirst, page } from '../../queries'
import { departmentOfEmployee, departmentsBelow } from '../accounts/departments'
import { takesPart } from '../approvals/state'
import { findRoom, scopeOf } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { customerOf } from '../people/customers'
import { openReservations } from './actions'
import { findReservation, GONE, visibleIn } from './guards'
import { receivedFor } from './state'
import { toBooking } from './views'

/** A day that isn't known lies in no range. */
const listedAs = ({ bookStatus }: BookRecord) => (bookStatus === BookStatus.lapsed ? BookStatus.void : bookStatus)

function matching(context: Context, query: BookCriteria): BookRecord[] {
  const { store } = context
  const keyword = query.fuzzyKeyword?.trim() ?? ''
  const departments = departmentsBelow(store, query.signEmpDeptId)
  return newestFirst(store.reservations.all().filter(visibleIn(context))).flatMap(reservation => {
    const row = toBooking(context, reservation)
    const isWanted =
      [row.name, row.houseAddress, customerOf(store, reservation).phone].some(text => text.includes(keyword)) &&
      is(query.bookStatus, listedAs(row)) &&
      is(query.houseType, row.houseType) &&
      is(query.signEmpId, row.signEmpId) &&
      isAmong(departments, departmentOfEmployee(store, row.signEmpId)) &&
      is(query.applyTypeId, row.applyTypeId) &&
      is(query.isSign, row.isSign) &&
      is(query.isPractical, flag(receivedFor(store, reservation) && row.bookStatus !== BookStatus.unpaid)) &&
      isWithinDays(row.practicalTime, query.practicalTimeBegin, query.practicalTimeEnd) &&
      isWithinDays(row.preSignDate, query.preSignDateStart, query.preSignDateEnd) &&
      isWithinDays(row.signDate, query.signDateStart, query.signDateEnd) &&
      isWithinDays(row.createTime, query.createTimeBegin, query.createTimeEnd) &&
      stayInDays(row) >= Number(query.rentTotalDayStart ?? 0) &&
      (!isSet(query.rentTotalDayEnd) || stayInDays(row) <= Number(query.rentTotalDayEnd))
    return isWanted ? [row] : []
  })
}

/** Whoever sees it in a list, or its bill, may open it, too. */
const readers: Mark[] = ['mk_house_book', 'mk_contract_reserve_ck', 'mk_fin_bill']

/** Whoever takes part in its approval may read it too, also once it is deleted. */
function reservationToRead(context: Context, id: string) {
  if (!takesPart(context, id)) requireRight(context, readers)
  return ownRecord(context, context.store.reservations.known(id), GONE)
}

export const reservationListHandlers = [
  ...withRight('mk_house_book', [
    answer(houseBookList, (query, context) => {
      const reservations = scopeOf(context, query).flatMap(id => context.store.reservations.by('room', id))
      return newestFirst(reservations).map(reservation => toBooking(context, reservation))
    }),
    // As its count does, "all" leaves the invalid ones out.
    answer(listReservations, (query, context) =>
      page(
        matching(context, query).filter(row => isSet(query.bookStatus) || listedAs(row) !== BookStatus.void),
        query,
      ),
    ),
    answer(countReservations, (query, context) => {
      const rows = matching(context, query)
      const count = (status: BookStatus) => rows.filter(row => listedAs(row) === status).length
      return {
        toBePay: count(BookStatus.unpaid),
        toBeUseQuantity: count(BookStatus.awaited),
        usedQuantity: count(BookStatus.movedIn),
        cancelQuantity: count(BookStatus.cancelled),
        invalid: count(BookStatus.void),
      }
    }),
  ]),
  answer(listHouseReservations, ({ houseId }, context) =>
    openReservations(context.store, findRoom(context, houseId).id).map(reservation => ({
      ...toBooking(context, reservation),
      // The gateway names the house alone.
      deptId: '',
    })),
  ),
  answer(viewReservation, ({ id }, context) =>
    toBooking(
      context,
      findReservation(context, id, [
        ...readers,
        'mk_contract_reserve_xgydxx',
        'mk_contract_reserve_td',
        'mk_contract_reserve_tjyd',
      ]),
    ),
  ),
  answer(reservationAuditView, ({ id }, context) => toBooking(context, reservationToRead(context, id))),
  answer(listReservationChanges, ({ id }, context) =>
    reservationToRead(context, id)
      .moves.map(({ time, empId, from, to }, index) => {
        const { name, phone } = staffOf(context.store, empId)
        const content = JSON.stringify([{ key: 'fullAddress', original: from, newValue: to }])
        return { id: `${id}-${index}`, createTime: time, empName: name, empPhone: phone, content }
      })
      .reverse(),
  ),
]
