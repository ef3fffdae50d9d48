import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { wireReader } from '@/core/request/wireReader'
import { getFeeLine } from '../api/desk'
import type { BillFlow } from '../api/flows'
import { FeeDirection } from '../codes'
import { flowTotals, paymentsOf, settledOf } from './figures'

it.each([FeeDirection.receive, FeeDirection.pay])('sums up what was paid of a line of direction %i', feeDirection => {
  const entry = { id: '', feeDirection, practicalTime: 0, paymentMethodName: '' }
  const feeInfoList = [300, 0, 200].map(occurredMoney => ({ ...entry, occurredMoney }))
  const line = { feeDirection, feeInfoList, occurredMoney: 0 }
  expect([settledOf(line), settledOf({ ...line, occurredMoney: 400 }), paymentsOf(line).length]).toEqual([500, 400, 2])
})

it('sums a flow up where a bill tells only its items', () => {
  const items = [
    { feeDirection: FeeDirection.pay, amount: 500, exemptAmount: 100 },
    { feeDirection: FeeDirection.receive, amount: 200 },
  ]
  expect(flowTotals({ flowItemList: items } as BillFlow)).toEqual({ money: -300, exempt: -100 })
})

it.each([
  [{ feeStatus: '待付款' }, FeeDirection.pay],
  [{ feeStatus: '已收款' }, FeeDirection.receive],
  [{ feeStatus: '已作废', feeDirection: '2' }, FeeDirection.pay],
  [{ feeStatus: '已作废', feeInfoList: [{ feeDirection: 2 }] }, FeeDirection.pay],
])('knows the direction of the line %o', async (sent, direction) => {
  connectEndpoints(async ({ url, read }) => ({ code: 200, data: wireReader.readReply(url, sent, read as never) }))
  expect((await getFeeLine({ id: '' })).data?.feeDirection).toBe(direction)
})
