/*
 * Provides two stories for seeded rooms, one with a paid deposit and one without. Both run through
 * `reserve`, which books with the clock set two days back and, for the paid one, collects the
 * deposit at that same time.
 */
import type { Fen } from '@/core/money'
import { addDays, at, today } from '../../clock'
import { collectBill } from '../bills/bills'
import type { Stage, Stories } from '../houses/seed/stage'
import { book } from './actions'

function reserve({ store, people, room, signEmpId, accountantId }: Stage, isPaid: boolean): void {
  // Shares its records with `store` but has an earlier clock, so bills made through it are found
  // through `store` below.
  const before = at(store, addDays(store.now(), -2))
  const money: Fen = 50_000
  const { id } = book(before, {
    tenantId: room.home.tenantId,
    roomId: room.id,
    customerId: people.person().id,
    money,
    signDate: addDays(today(store), 6),
    signEmpId,
    terms: { rentYear: 1, agreePrice: room.price, agreeDeposit: room.price, agreeDepositMonth: 1, agreePeriodMonth: 3 },
  })
  if (isPaid)
    for (const bill of store.bills.by('source', id)) collectBill(before, { billId: bill.id, empId: accountantId })
}

/**
 * `satisfies` checks the stories and types `stage`, while the exact keys stay known to importers.
 */
export const reservationStories = {
  booked: stage => reserve(stage, true),
  bookedUnpaid: stage => reserve(stage, false),
} satisfies Stories
