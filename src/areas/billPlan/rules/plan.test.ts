/*
 * Takes small plans through the round trip of the screen: `planToScreen` gives totals their shown
 * sign and clears the ticks, the cases then change amounts, ticks or coupons in place, and
 * `planToWire` turns the result back into what is sent. That result, kept as `before` beside the
 * plan it came from, is what `asGoneThrough` lays on a newly made plan and what `lacksDecisions`
 * measures it by. Lines and bills are found by identity, so the cases pick them out of the shown
 * groups and not out of their own fixtures.
 */
import { expect, it } from 'vitest'
import { FeeDirection } from '@/areas/bills/codes'
import { asGoneThrough, gistOfPlan, lacksDecisions } from './goneThrough'
import { FeeBearer } from '@/areas/fees/codes'
import type { PlanLine } from '../api'
import { payableOf, planToScreen, planToWire, billsOf, laterLines, setAmount, totalOf } from './plan'

const { receive, pay } = FeeDirection

const days = { beginDate: '2027-01-01', endDate: '2027-01-31' }
const line = { ...days, feeSubjectId: 'parking', feeSubjectName: '停车费', feeDirection: receive, amount: 300 }

// In the last row the bill names no direction, but its line pays out 300, so `totalOf` gives -300
// and the sent 300 is shown as -300. `isTurned` remembers the change, and the way back yields 300
// again. A total that came as -300 isn't turned and goes back untouched.
it.each([
  [receive, 300, 300],
  [pay, 300, -300],
  [pay, -300, -300],
  [undefined, -300, -300],
  [undefined, 300, -300],
])(
  'shows a total with the sign of its direction %s, or of its lines, and sends it back as it came',
  (feeDirection, totalAmount, shown) => {
    // Lines are consulted where the bill has no direction of its own; the direction of the group
    // doesn't count.
    const billDetails = feeDirection ? [] : [{ ...line, feeDirection: pay }]
    const bill = { ...days, billDate: '', billDetails, feeDirection, totalAmount }
    const groups = planToScreen([{ name: '退款', feeDirection: pay, bills: [bill] }])
    expect([payableOf(billsOf(groups)), billsOf(planToWire(groups))[0]!.totalAmount]).toEqual([shown, totalAmount])
  },
)

// The lines give -300 + 100 = -200, so the 200 that came is shown turned. With 500 on the second
// line the total is 200, to be paid. Merely negating a turned total would send -200; `sentTotal`
// takes the absolute value because the bill names no direction.
it('sends no refund for a bill that has become one to be paid', () => {
  const billDetails = [
    { ...line, feeDirection: pay },
    { ...line, amount: 100 },
  ]
  const groups = planToScreen([
    { name: '退款', feeDirection: pay, bills: [{ ...days, billDate: '', billDetails, totalAmount: 200 }] },
  ])
  setAmount(groups, [billsOf(groups)[0]!.billDetails[1]!], 500)
  expect([payableOf(billsOf(groups)), billsOf(planToWire(groups))[0]!.totalAmount]).toEqual([200, 200])
})

// Name, direction and bills are equal in both groups, so their order is all that tells them apart.
// A match by name or content alone could put the tick on the first.
it('gives back the decisions on two groups of the same name to each its own', () => {
  const bill = { ...days, billDate: '2027-01-01', totalAmount: 300, billDetails: [line] }
  const planned = [0, 1].map(() => ({ name: '停车费', feeDirection: receive, bills: [bill] }))
  const gone = planToScreen(planned)
  gone[1]!.bills[0]!.checked = true
  const before = { billInfos: planToWire(gone), planned }
  const again = asGoneThrough(planToScreen(planned), before, { settles: true, editable: true })
  expect(billsOf(again).map(({ checked }) => checked)).toEqual([false, true])
  expect(lacksDecisions(again, before)).toBe(false)
})

// With the same phone the bill stays ticked and costs 300 - 100 = 200. With another one the tick
// goes, the filter leaves no bill, and the sum over none is 0.
it.each([
  ['13655550001', true],
  ['13655550002', false],
])('keeps the tick of a bill that was paid with a coupon for whom that was chosen: %s', (phone, isKept) => {
  const bill = { ...days, billDate: '2027-01-01', totalAmount: 300, billDetails: [line] }
  const planned = [{ name: '停车费', feeDirection: receive, bills: [bill] }]
  const gone = planToScreen(planned)
  Object.assign(gone[0]!.bills[0]!, { checked: true, coupons: { couponIdList: ['c'], couponAmount: 100 } })
  const before = { billInfos: planToWire(gone), planned, couponHolder: { phone: '13655550001' } }
  const again = asGoneThrough(planToScreen(planned), before, { settles: true, couponHolder: { phone } })
  expect(payableOf(billsOf(again).filter(({ checked }) => checked))).toBe(isKept ? 200 : 0)
  expect(lacksDecisions(again, before)).toBe(!isKept)
})

// The new plan has a credit of 50 on the first bill. Its amount of 280 is kept, which makes 280 -
// 50 = 230, but a tick set at 280 doesn't hold for 230. The other two bills come back as they
// were, coupon included.
it('keeps what was decided on bills that money has come in for, but for a tick on another sum', () => {
  const billOf = (month: string, ...more: object[]) => {
    const [beginDate, endDate] = [`2027-${month}-01`, `2027-${month}-28`]
    const billDetails = [{ ...line, beginDate, endDate }, ...more] as PlanLine[]
    return { beginDate, endDate, billDate: beginDate, totalAmount: totalOf(billDetails), billDetails }
  }
  const credit = { ...line, feeSubjectName: '定金抵扣', feeDirection: pay, amount: 50, unchangeable: 1 }
  const planOf = (...more: object[]) => [
    { name: '停车费', feeDirection: receive, bills: [billOf('01', ...more), billOf('02'), billOf('03')] },
  ]
  const [planned, couponHolder] = [planOf(), { phone: '13655550001' }]
  const gone = planToScreen(planned)
  const [first, second, third] = billsOf(gone)
  setAmount(gone, first!.billDetails, 280)
  Object.assign(second!, { checked: true, coupons: { couponIdList: ['C'], couponAmount: 20 } })
  // Both runs share `gone`, so the tick is set anew in each before `planToWire` records it.
  // Decisions are lacking just where a tick had to be dropped.
  const decisions = (ticksFirst: boolean) => {
    first!.checked = ticksFirst
    const before = { billInfos: planToWire(gone), planned, couponHolder }
    const again = asGoneThrough(planToScreen(planOf(credit)), before, {
      ...{ settles: true, editable: true, couponHolder },
    })
    expect(billsOf(again)).toMatchObject([{ checked: false, totalAmount: 230 }, second!, third!])
    return lacksDecisions(again, before)
  }
  expect([decisions(false), decisions(true)]).toEqual([false, true])
})

// The gist leaves out the names of groups and the order of groups and lines. Who bears the fee and
// what each line amounts to are part of it, since either changes what somebody pays.
it('knows the same bills again in another order and by other names, and sees another payer or amount', () => {
  const billOf = (...billDetails: PlanLine[]) => ({
    ...days,
    billDate: '',
    totalAmount: totalOf(billDetails),
    billDetails,
  })
  const [rent, water] = [
    { ...line, amount: 500 },
    { ...line, feeSubjectId: 'water' },
  ] as PlanLine[]
  const groupOf = (name: string, ...bills: ReturnType<typeof billOf>[]) => ({ name, feeDirection: receive, bills })
  const planned = gistOfPlan([groupOf('租金', billOf(rent!, water!)), groupOf('水费', billOf(water!))])
  const again = [groupOf('其他', billOf(water!)), groupOf('房租', billOf(water!, rent!))]
  expect(gistOfPlan(again)).toBe(planned)
  expect(gistOfPlan([{ ...again[0]!, feeBearer: FeeBearer.tenant }, again[1]!])).not.toBe(planned)
  expect(gistOfPlan([groupOf('其他', billOf({ ...water!, amount: 1 })), again[1]!])).not.toBe(planned)
})

it("gives an amount on to the same payer's later bills, and to no refund", () => {
  const groupOf = (line: object, group: object = {}) => ({
    ...{ name: '停车费', feeDirection: receive, ...group },
    bills: [{ ...days, billDate: '', billDetails: [line as never], totalAmount: 300 }],
  })
  const groups = planToScreen([
    groupOf(line),
    groupOf({ ...line, feeDirection: pay }, { name: '退款' }),
    groupOf(line, { feeBearer: FeeBearer.tenant }),
    groupOf(line),
  ])
  // The gap skips the refund. Its fee is the same, but its direction differs, so it can't follow
  // `own`.
  const [own, , lessees, last] = billsOf(groups).map(({ billDetails }) => billDetails[0]!)
  expect(laterLines(groups, own!)).toEqual([last])
  // Equal content isn't enough: `setAmount` writes into the lines it is given and finds their
  // bills with `includes`, so a copy would leave the plan unchanged.
  expect(laterLines(groups, own!)[0]).toBe(last)
  expect(laterLines(groups, lessees!)).toEqual([])
})
