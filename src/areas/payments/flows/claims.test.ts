/*
 * Runs the claim flows against mocked requests, popups and navigation, and checks which claims are
 * sent and what limit a new bill gets. The first case shows no popup: it takes the props that
 * `openPopup` received and calls their `send` as the popup would. The second feeds its bills
 * through `connectEndpoints` and looks at the parameters given to `open`.
 */
import { expect, it, vi } from 'vitest'
import { BillStatus } from '@/areas/bills/codes'
import { openPopup } from '@/components/overlay/dialogs'
import { connectEndpoints } from '@/core/endpoint'
import { open } from '@/core/navigation'
import { UnknownOutcome } from '@/core/request/types'
import { batchOperateReimbursement, summariseReimbursements, type ClaimRecord } from '../api/claims'
import { ClaimStatus } from '../codes'
import { addClaimBill, decideClaims } from './claims'

vi.mock('../api/claims', async original => ({
  ...(await original<object>()),
  batchOperateReimbursement: vi.fn(),
  summariseReimbursements: vi.fn(),
}))
vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))
vi.mock('@/components/overlay/dialogs', async original => ({ ...(await original<object>()), openPopup: vi.fn() }))
vi.mock('@/components/configured/useDecision', async original => ({
  ...(await original<object>()),
  askDecision: async () => false,
}))

it('agrees to no claim twice where the reply for some of them was lost', async () => {
  // Plays the stored state: the claims that still wait for a verdict, from which each summary is
  // worked out.
  let waiting = ['a', 'b', 'c']
  vi.mocked(summariseReimbursements).mockImplementation(async ({ idList }) => {
    const left = idList.filter(id => waiting.includes(id))
    return { code: 200, data: { isOperate: true, idList: left, reimbursementMoney: 100 * left.length } as never }
  })
  vi.mocked(batchOperateReimbursement)
    .mockImplementationOnce(async () => {
      // The verdict on 'a' takes effect before the error, as when only the reply is lost.
      waiting = ['b', 'c']
      throw new UnknownOutcome('No reply came')
    })
    .mockResolvedValue({ code: 200 })
  await decideClaims(
    waiting.map(id => ({ id, status: ClaimStatus.pending }) as ClaimRecord),
    'agree',
  )
  const { send, about } = vi.mocked(openPopup).mock.lastCall![1] as unknown as {
    send(operation: object): Promise<boolean>
    about: { money: number }
  }
  // The elements are evaluated from left to right, so the second `about.money` is read after the
  // first `send` has lowered it from 3 × 100 to 2 × 100.
  expect([about.money, await send({}), about.money, await send({})]).toEqual([300, false, 200, true])
  expect(vi.mocked(batchOperateReimbursement).mock.calls.map(([{ idList }]) => idList)).toEqual([
    ['a', 'b', 'c'],
    ['b', 'c'],
  ])
})

it('bills a claim again after its bill was voided', async () => {
  // Only the settled bill counts, by its absolute amount: 8800 - 4400 leaves 4400.
  const records = [BillStatus.void, BillStatus.settled].map(billStatus => ({ billStatus, totalMoney: -4400 }))
  connectEndpoints(async () => ({ code: 200, data: { records } }))
  await addClaimBill({ id: 'r1', feeInfoList: [{ originalMoney: 8800 }] } as ClaimRecord)
  expect(open).toHaveBeenCalledWith('pages/reimbursement/addBill', { id: 'r1', most: 4400 })
})
