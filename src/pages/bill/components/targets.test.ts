/*
 * Checks which contract of a house `presentOf` proposes, with periods set in days from now.
 */
import { expect, it } from 'vitest'
import type { HouseContract } from '@/areas/bills/api/editing'
import { ContractStanding } from '@/areas/bills/codes'
import { DAY } from '@/core/date'
import { presentOf } from './targets'

it('proposes the contract that runs today, after a renewal too, else the first', () => {
  const contractOf = (bizId: string, from: number, to: number, status: ContractStanding = ContractStanding.running) =>
    ({ bizId, status, beginTime: Date.now() + from * DAY, endTime: Date.now() + to * DAY }) as HouseContract
  const before = contractOf('before', -400, -35)
  const quit = contractOf('quit', -30, 300, ContractStanding.quit)
  expect(presentOf([before, quit, contractOf('present', -34, 330)])!.bizId).toBe('present')
  // The contract that was quit covers today, but its standing rules it out, so the first of the
  // list is left.
  expect(presentOf([before, quit])!.bizId).toBe('before')
})
