import { expect, it } from 'vitest'
import { FeeDirection } from '../codes'
import { paymentsOf, settledOf } from './figures'

it.each([FeeDirection.receive, FeeDirection.pay])('sums up what was paid of a line of direction %i', feeDirection => {
  const entry = { id: '', feeDirection, practicalTime: 0, paymentMethodName: '' }
  const feeInfoList = [300, 0, 200].map(occurredMoney => ({ ...entry, occurredMoney }))
  const line = { feeDirection, feeInfoList, occurredMoney: 0 }
  expect([settledOf(line), settledOf({ ...line, occurredMoney: 400 }), paymentsOf(line).length]).toEqual([500, 400, 2])
})
