/*
 * Drives a check-in's room change from `leaveStay` to the save without any page. `open` is mocked,
 * and its recorded calls give back the callbacks meant for the pages: the first holds `next`, the
 * second `save`, so the steps have to run in that order.
 */
import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { open } from '@/core/navigation'
import type { QuitLine } from '@/areas/endings/api'
import type { LeavingQuit } from '@/areas/endings/flows/form/useQuitForm'
import type { CheckInPayload } from '@/areas/checkIns/api'
import type { StayMoveRequest } from '../api'
import { leaveStay } from './stays'
import type { MoveBillsInput, ConfirmedMove } from './useMoveBills'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

/** What is sent of a lodger's refund that the new bills take this much of. */
async function refundSent(carried: number) {
  let sent: StayMoveRequest | undefined
  connectEndpoints(async ({ url, data }) => {
    // The preview's URL goes on after `/change_room`, so this ending catches the save alone.
    if (url.endsWith('/change_room')) sent = data as StayMoveRequest
    return { code: 200, data: { feeInfoList: [], quitFeeInfoList: [] } }
  })
  const deposit: QuitLine = { feeSubjectId: 'deposit', feeDirection: 2, amount: 90_000 }
  const request = { id: 'old', quiteDate: '2024-03-05', billDetails: [deposit] }
  const untouched = { open: [], decide: () => undefined }
  const quit = { toRequest: () => request, areNewest: async () => true, own: untouched, owner: untouched }
  const opened = (index: number) => vi.mocked(open).mock.calls[index]![2] as never
  // The helper runs twice; without this, the second run would read the first one's calls.
  vi.mocked(open).mockClear()
  await leaveStay({}, { id: 'old', beginTime: '2024-03-06' } as unknown as CheckInPayload)
  await (opened(0) as { next(quit: LeavingQuit): Promise<void> }).next(quit as unknown as LeavingQuit)
  const { save } = opened(1) as MoveBillsInput
  // Both runs owe 90,000 with `isBreakDeduct` 1, so only `carried` can make the difference.
  const move = { lines: [deposit], balance: -90_000, billInfos: [], isBreakDeduct: 1, carried, payInfo: {} }
  await save({ ...move, settlesNow: false } as ConfirmedMove)
  return sent!.quitInfo.feeList.map(({ isOccur }) => isOccur)
}

it('says that a refund is settled only where the new bills take some of it', async () => {
  expect([await refundSent(500), await refundSent(0)]).toEqual([[1], [0]])
})
