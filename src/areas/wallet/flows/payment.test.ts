/*
 * Drives `useWalletPayment` through payments that involve both an SMS code and the provider's
 * page. The endpoints and the visit to the page are mocked, so each test steers the flow by its
 * plan, by the status reported and by what the visit answers.
 */
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { TransactionStatus, VerifyMode } from '../codes'
import { useWalletPayment, type PaymentPlan } from './payment'
import { visitProvider } from './provider'

/**
 * Hoisted because `vi.mock` factories are moved above the imports.
 */
const askStatus = vi.hoisted(() => vi.fn())
vi.mock('./provider', () => ({ visitProvider: vi.fn(async () => true), pause: async () => {} }))
vi.mock('../api/transactions', () => ({
  // The empty id makes the flow fall back on the transaction that was confirmed, `t1`.
  confirmTransaction: async () => ({ code: 200, data: { transactionFlowId: '', transactionJumpUrl: 'page' } }),
  getTransactionStatus: async () => ({ code: 200, data: askStatus() as number }),
}))

it("leads to the provider's page until it is paid there, also where the reply to the code tells the page alone", async () => {
  const onEnd = vi.fn()
  const payer = { id: 'w1', alias: '', isOwner: 1, ownerPhone: '', transactionVerifyMode: VerifyMode.smsThenPassword }
  const apply = async () => ({ code: 200, data: { transactionFlowId: 't1' } })
  const plan = { payer, label: '', source: 1, apply, onEnd } as unknown as PaymentPlan
  const payment = effectScope().run(() => useWalletPayment(plan))!
  await payment.sendCode()
  // In the first round the code is confirmed and the page visited, but "running" leaves the
  // payment open. The second goes straight back to the page it kept.
  for (const status of [TransactionStatus.running, TransactionStatus.succeeded]) {
    expect(onEnd).not.toHaveBeenCalled()
    askStatus.mockReturnValue(status)
    await payment.confirm('123456')
    expect(vi.mocked(visitProvider).mock.lastCall?.[0]).toBe('page')
  }
  expect(onEnd).toHaveBeenCalledWith('paidAtProvider')
})

it("takes the code that was sent where the provider's page can't be opened", async () => {
  const onEnd = vi.fn()
  const payer = { id: 'w1', alias: '', isSetPayPwd: 1, ownerPhone: '', transactionVerifyMode: VerifyMode.sms }
  // By SMS (1) this begins `t1` without a page, by password (2) `t2` with one.
  const apply = async ({ transactionVerifyMethod: method }: { transactionVerifyMethod: number }) => ({
    code: 200,
    data: { transactionFlowId: `t${method}`, transactionJumpUrl: method === VerifyMode.password ? 'page' : undefined },
  })
  const plan = { payer, label: '', apply, onEnd } as unknown as PaymentPlan
  const payment = effectScope().run(() => useWalletPayment(plan))!
  await payment.sendCode()
  // A visit that answers false returns before the flow would drop `t1`.
  vi.mocked(visitProvider).mockResolvedValueOnce(false)
  await payment.payByPassword()
  await payment.confirm('123456')
  expect(onEnd).toHaveBeenCalledWith('paid')
})
