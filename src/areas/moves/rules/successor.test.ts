/*
 * Exercises the two ways to prepare a next contract: successorOf from an old contract form,
 * contractAfter from a check-in record. The old forms start as emptyForm and override just the
 * fields that a case depends on.
 */
import { expect, it } from 'vitest'
import { emptyForm } from '@/areas/tenantContracts/rules/convert'
import type { CheckInRecord } from '@/areas/checkIns/api'
import { contractAfter, successorOf } from './successor'

it('charges a fee deposit anew that the contract before held, and lets it be changed', () => {
  const terms = { type: 1, price: 20_000, unEditable: 1 }
  const otherExpenses = [
    { feeSubjectId: 'held', ...terms, isNotCalculate: 1 },
    { feeSubjectId: 'fixed', ...terms },
  ]
  const old = { ...emptyForm('2026-01-01'), otherExpenses }
  // isNotCalculate tells the two fees apart: the held one loses that mark and unEditable, while
  // the other stays fixed.
  const next = successorOf('change', old, { contractPid: 'c1', beginTime: '2026-03-01', today: '2026-02-28' })
  expect(next.otherExpenses.map(fee => [fee.isNotCalculate, fee.unEditable])).toEqual([
    [undefined, undefined],
    [undefined, 1],
  ])
})

it('goes on at the rent that the contract before has come to', () => {
  const stage = { year: 1, month: 0, day: 0, periodMonth: 1 }
  const customizeInfoList = [
    { ...stage, beginTime: '2026-01-01', endTime: '2026-12-31', price: 420_000 },
    { ...stage, beginTime: '2027-01-01', endTime: '2027-12-31', price: 440_044 },
  ]
  const old = { ...emptyForm('2026-01-01'), endTime: '2027-12-31', price: 420_000, customizeInfoList }
  // Signing day and first day are the same here, so the rent depends on the beginning alone.
  const rentFrom = (beginTime: string) => successorOf('sublet', old, { contractPid: 'c1', beginTime, today: beginTime })
  expect(rentFrom('2026-06-01').price).toBe(420_000)
  // 2027-06-01 falls in the second stage, so its price replaces the 420_000 of the form, and the
  // deposit follows the new rent.
  expect(rentFrom('2027-06-01')).toMatchObject({ price: 440_044, deposit: 440_044 })
})

it('keeps the template of the contract before in a sublet alone', () => {
  const old = { ...emptyForm('2026-01-01'), templateId: 't1' }
  const terms = { contractPid: 'c1', beginTime: '2026-03-01', today: '2026-02-28' }
  expect(successorOf('sublet', old, terms).templateId).toBe('t1')
  expect(successorOf('change', old, terms).templateId).toBeUndefined()
})

it('signs with an occupant whom only the record names', () => {
  const stay = {
    perfectInfo: {},
    annexList: [],
    togetherPersonList: [],
    name: '沈佳宜',
    phone: '13612345678',
    idNo: 'E1',
  }
  // perfectInfo is empty, so the signer has to come from the top-level fields, with idNo arriving
  // as certificateNo.
  const { signer } = contractAfter(stay as unknown as CheckInRecord, '2026-03-01')
  expect(signer).toMatchObject({ name: '沈佳宜', phone: '13612345678', certificateNo: 'E1' })
})
