import { expect, it } from 'vitest'
import { nextTick, ref } from 'vue'
import { FeeDirection } from '@/areas/bills/codes'
import { connectEndpoints } from '@/core/endpoint'
import { toastText } from '@/core/feedback'
import type { PlanGroup } from '../api'
import { planToWire, setAmount } from '../rules/plan'
import { useBillPlan } from './useBillPlan'

it("names the fees that a gateway tells by their subjects' ids alone", async () => {
  const metaList = [{ id: 'rent', name: '租金' }]
  connectEndpoints(async () => ({ code: 200, data: [{ id: 'g', name: '租金', lable: 'FEESUBJECT@RENT', metaList }] }))
  const bill = { billDetails: [{ feeSubjectId: 'rent' }, { feeSubjectId: 'net', feeSubjectName: '宽带费' }] }
  const plan = useBillPlan(() => [{ name: '租金', bills: [bill] }] as unknown as PlanGroup[])
  const names = () => plan.groups[0]!.bills[0]!.billDetails.map(({ feeSubjectName }) => feeSubjectName)
  await expect.poll(() => names()).toEqual(['租金', '宽带费'])
})

it('keeps what was decided on the bills over a look at a carry-over', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  const feeDirection = FeeDirection.receive
  const planOf = (carried: number): PlanGroup[] =>
    ['2027-01-01', '2027-02-01'].map(day => {
      const days = { beginDate: day, endDate: day }
      const carryOver = day === '2027-01-01' && carried ? { isCarryOver: 1 as const, occurredMoney: carried } : {}
      const line = { ...days, ...carryOver, feeSubjectId: 'rent', feeSubjectName: '租金', feeDirection, amount: 300 }
      return { name: day, feeDirection, bills: [{ ...days, billDate: day, totalAmount: 300, billDetails: [line] }] }
    })
  const planned = ref(planOf(0))
  const plan = useBillPlan(() => planned.value, { editable: true, settles: true })
  const [first, second] = plan.groups.map(({ bills }) => bills[0]!)
  setAmount(plan.groups, first!.billDetails, 280)
  plan.toggle(first!)
  plan.toggle(second!)
  const left = planToWire(plan.groups)
  const told = []
  for (const carried of [300, 200, 0]) {
    toastText.value = ''
    planned.value = planOf(carried)
    await nextTick()
    told.push(!!toastText.value)
  }
  expect(planToWire(plan.groups)).toEqual(left)
  expect(told).toEqual([true, false, false])
})
