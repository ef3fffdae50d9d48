import { expect, it } from 'vitest'
import { FeeDirection } from '@/areas/bills/codes'
import { payableOf, planToScreen, planToWire, billsOf } from './plan'

const { receive, pay } = FeeDirection

it.each([
  [receive, 300, 300],
  [pay, 300, -300],
  [pay, -300, -300],
  [undefined, -300, -300],
])(
  'shows a total with the sign of its direction %s, and sends it back as it came',
  (feeDirection, totalAmount, shown) => {
    const bill = { billDate: '', beginDate: '', endDate: '', billDetails: [], feeDirection, totalAmount }
    const groups = planToScreen([{ name: '退款', feeDirection: pay, bills: [bill] }])
    expect([payableOf(billsOf(groups)), billsOf(planToWire(groups))[0]!.totalAmount]).toEqual([shown, totalAmount])
  },
)
