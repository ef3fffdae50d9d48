import { expect, it } from 'vitest'
import { FreePosition } from '@/areas/billPlan/codes'
import type { OwnerView } from '../api/record'
import { OwnerMode } from '../codes'
import { renewalOf } from './form'
import { emptyOwner, usualOwnerDetails } from './record'
import { newPeriod, newRule, newSplit } from './split'

it("renews at the owner's last share, and takes nothing again that was settled once", () => {
  const share = (value: number, beginDate: string, endDate: string) => ({
    ...{ ...newPeriod(), beginDate, endDate },
    costAllocationList: [{ ...newRule(), value }],
  })
  const { allocationDetailList: _periods, ...split } = newSplit()
  const ownerContractViewDTO = {
    ...{ ...usualOwnerDetails(), id: 'old', contractMode: OwnerMode.sharedRent, fileDTOList: [] },
    ...{ beginTime: '2026-01-01', endTime: '2027-12-31', customFieldConfigList: [] },
    otherExpenses: [99, 101, 1].map(periodMonth => ({ feeSubjectId: String(periodMonth), periodMonth })),
    ownerContractAllocationConfig: {
      ...{ ...split, isMultiCycle: 1, isApartmentFirst: 1, apartmentDetail: { amount: 1_000_000 } },
      allocationDetail: [share(7000, '2026-01-01', '2026-12-31'), share(8800, '2027-01-01', '2027-12-31')],
    },
  }
  const view = { ownerContractViewDTO, contractSigner: emptyOwner() } as unknown as OwnerView
  const { ownerContractAllocationConfig: next, otherExpenses } = renewalOf(view, '2027-12-01')
  expect([next.isApartmentFirst, next.allocationDetailList.length]).toEqual([0, 1])
  expect(next.allocationDetailList[0]).toMatchObject({
    ...{ beginDate: '2028-01-01', endDate: '2029-12-31' },
    costAllocationList: [{ value: 8800 }],
  })
  expect(otherExpenses.map(({ periodMonth }) => periodMonth)).toEqual([1])
})

it.each([
  ['that followed the first rent for the last one', 600_000, 660_000],
  ['that was agreed on by itself', 500_000, 500_000],
])('renews with a deposit %s', (_, deposit, expected) => {
  const stagedList = [300_000, 330_000].map(price => ({ price }))
  const ownerContractViewDTO = {
    ...{ ...usualOwnerDetails(), id: 'old', contractMode: OwnerMode.fixedRent, fileDTOList: [] },
    ...{ beginTime: '2026-01-01', endTime: '2027-12-31', customFieldConfigList: [] },
    ...{ price: 300_000, deposit, depositMonth: 2, periodMonth: 3, stagedList },
  }
  const view = { ownerContractViewDTO, contractSigner: emptyOwner() } as unknown as OwnerView
  expect(renewalOf(view, '2027-12-01')).toMatchObject({ price: 330_000, deposit: expected })
})

it("renews for as long as a term that began at a month's end was before rent-free time lengthened it", () => {
  const free = { freePeriodPosition: FreePosition.after, freeYear: 0, freeMonth: 1, freeDays: 0 }
  const ownerContractViewDTO = {
    ...{ ...usualOwnerDetails(), id: 'old', contractMode: OwnerMode.fixedRent, fileDTOList: [] },
    ...{ beginTime: '2025-03-31', endTime: '2026-04-30', customFieldConfigList: [], stagedList: [], ...free },
  }
  const view = { ownerContractViewDTO, contractSigner: emptyOwner() } as unknown as OwnerView
  expect(renewalOf(view, '2026-04-01')).toMatchObject({ beginTime: '2026-05-01', endTime: '2027-04-30' })
})
