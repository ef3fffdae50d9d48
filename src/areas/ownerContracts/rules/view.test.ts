import { expect, it } from 'vitest'
import type { OwnerRecord } from '../api/record'
import { readOwnerView } from './view'

it('reads the terms under the names of a reply, and no scattered period that is switched off', () => {
  const fee = { feeSubjectId: 'f', periodMonth: 1 }
  const period = { status: true, beginTime: '2026-01-10', endTime: '2026-01-31', isMerge: 0 }
  const sent = {
    otherExpenseDTOList: [fee],
    scatteredInfoBefore: period,
    scatteredInfoAfter: { status: false, isMerge: 0, amount: null },
  } as unknown as OwnerRecord
  expect(readOwnerView({ ownerContractViewDTO: sent }).ownerContractViewDTO).toMatchObject({
    otherExpenses: [fee],
    scatteredInfoBefore: period,
    scatteredInfoAfter: undefined,
  })
})
