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
  await expect.poll(() => names()).toEqual(['租金', '宽带费'])
})
