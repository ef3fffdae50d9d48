/*
 * Checks what useBillPlan does with answers that come after the plan is drawn: fee names are
 * filled in, and ticks carry over to bills planned anew. Endpoints are stubbed before the plan is
 * made, because making it sets up the lookup of names.
 */
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import type { PlanGroup } from '../api'
import { useBillPlan } from './useBillPlan'

it("names the fees that a gateway tells by their subjects' ids alone", async () => {
  const metaList = [{ id: 'rent', name: '租金' }]
  connectEndpoints(async () => ({ code: 200, data: [{ id: 'g', name: '租金', lable: 'FEESUBJECT@RENT', metaList }] }))
  const bill = { billDetails: [{ feeSubjectId: 'rent' }, { feeSubjectId: 'net', feeSubjectName: '宽带费' }] }
  const plan = useBillPlan(() => [{ name: '租金', bills: [bill] }] as unknown as PlanGroup[])
  const names = () => plan.groups[0]!.bills[0]!.billDetails.map(({ feeSubjectName }) => feeSubjectName)
  // Names arrive later, hence the polling; "net" isn't in metaList and keeps the name it came
  // with.
  await expect.poll(() => names()).toEqual(['租金', '宽带费'])
})

it.each([
  ['keeps a tick when money comes in', false],
  ['drops a tick that a save without a reply may have booked', true],
])('%s', async (_what, isSent) => {
  connectEndpoints(async () => ({ code: 200, data: [] }))
  const days = { beginDate: '2026-01-01', endDate: '2026-01-31' }
  const billOf = (feeSubjectId: string, credit = 0) => ({
    ...{ ...days, billDate: '2026-01-01', totalAmount: 300 - credit },
    billDetails: [
      { ...days, feeSubjectId, feeSubjectName: feeSubjectId, feeDirection: 1, amount: 300 },
      ...(credit
        ? [{ ...days, feeSubjectId, feeSubjectName: '抵扣', feeDirection: 2, amount: credit, unchangeable: 1 }]
        : []),
    ],
  })
  const planned = (credit = 0) => [{ name: '租金', feeDirection: 1, bills: [billOf('a', credit), billOf('b')] }]
  let answer = planned()
  const replan = async () => ({ code: 200, data: answer as PlanGroup[] })
  const plan = useBillPlan(() => planned() as PlanGroup[], { settles: true, replan })
  plan.toggle(plan.groups[0]!.bills[1]!)
  // An unchanged answer gives true and sets wasSent, as right before a save.
  if (isSent) expect(await plan.areNewest()).toBe(true)
  // The credit brings bill a from 300 to 0, so the plan differs and is taken in, while the ticked
  // bill b stays as it was.
  answer = planned(300)
  expect(await plan.areNewest()).toBe(false)
  expect(plan.ticked.length).toBe(isSent ? 0 : 1)
})
