/*
 * Checks how gateway replies are turned into the app's own shape: fee names, periods that are
 * switched off, and amounts from yuan to fen.
 */
import { expect, it } from 'vitest'
import type { RentStage } from '@/areas/billPlan/api'
import type { OwnerRecord } from '../api/record'
import { readOwnerView, readStages } from './view'

it('reads the terms under the names of a reply, and no scattered period that is switched off', () => {
  const fee = { feeSubjectId: 'f', periodMonth: 1 }
  const period = { status: true, beginTime: '2026-01-10', endTime: '2026-01-31', isMerge: 0 }
  const sent = {
    otherExpenseDTOList: [fee],
    scatteredInfoBefore: period,
    scatteredInfoAfter: { status: false, isMerge: 0, amount: null },
  } as unknown as OwnerRecord
  // The switched-off period must come out as undefined, although the reply holds a record for it.
  expect(readOwnerView({ ownerContractViewDTO: sent }).ownerContractViewDTO).toMatchObject({
    otherExpenses: [fee],
    scatteredInfoBefore: period,
    scatteredInfoAfter: undefined,
  })
})

it('takes the stages that the gateway proposes for yuan', () => {
  // The second stage leaves out `exemptMoney`, which has to come out as 0 fen.
  const stages = [{ price: 3000.5, exemptMoney: 1034.48 }, { price: 3150 }] as RentStage[]
  expect(readStages(stages)).toMatchObject([
    { price: 300_050, exemptMoney: 103_448 },
    { price: 315_000, exemptMoney: 0 },
  ])
})
