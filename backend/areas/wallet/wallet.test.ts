// @vitest-environment node
import { expect, it } from 'vitest'
import { getBillPayLink } from '@/areas/bills/api/payment'
import { bindWalletPhone, listWalletAuth, sendWalletCancelVerifyCode } from '@/areas/wallet/api/accounts'
import { checkScanVerifyCode, scanEndpoints } from '@/areas/wallet/api/scan'
import { getWalletFlowStat, getWalletsAmountStat, listWalletFlows } from '@/areas/wallet/api/statements'
import { applyTransfer, applyWithdraw, confirmTransaction, preApplyTransfer } from '@/areas/wallet/api/transactions'
import { ScanResult, VerifyMode, WithdrawType } from '@/areas/wallet/codes'
import { hashPassword } from '../accounts/passwords'
import { sendSmsCode } from '../accounts/smsCodes'
import { startWithStaff } from '../approvals/testSetup'
import { stateOf } from '../bills/state'
import { pressOnPage } from '../outside/testVisit'
import { PAYMENT_LIFE } from './payments'
import { sampleTradePassword } from './seed'
import { amountsOf, availableIn, walletsOf } from './state'

/**
 * Starts a fresh backend for each test, with helpers that work on its store and act as the
 * administrator. Their total is the sum of succeeded lines, so it ignores money that is only held.
 */
async function start() {
  const backend = await startWithStaff()
  const { store, administrator } = backend
  const total = (id: string) => amountsOf(store, [{ id }]).allAmount
  // Reads the newest message at the moment of the call. A test that needs an earlier code has to
  // fetch it before the next step sends another.
  const code = () => /验证码 (\d{6})/.exec(store.outbox.at(-1)!.text)![1]!
  const withdrawal = (accountId: string, amount = 30_000) => ({
    accountId,
    amount,
    bankCardId: store.wallet.cards.by('wallet', accountId)[0]!.id,
  })
  // Without a code given, the default is read when confirm is called, so it is that of the latest
  // message.
  const confirm = (transactionFlowId: string, smsVerifyCode = code()) =>
    administrator(confirmTransaction, { transactionFlowId, smsVerifyCode })
  return { ...backend, total, code, withdrawal, confirm }
}

// Compares two separate routes to the same figure: the balance from amountsOf and the filtered
// statement from getWalletFlowStat. Each sample wallet is checked on its own, so an error in one
// can't be hidden by another.
it('has statements that add up to the balances, and no wallet in debt', async () => {
  const { store, administrator } = await start()
  for (const { id } of walletsOf(store, '26800138')) {
    const { data: amounts } = await administrator(getWalletsAmountStat, { idList: [id] })
    const { data: stat } = await administrator(getWalletFlowStat, { accountId: id })
    expect(stat.incomeTotal + stat.expendTotal).toBe(amounts.allAmount)
    expect(amounts.settlementAmount).toBeGreaterThanOrEqual(0)
  }
})

it('withdraws once with its fee, and only with the code of that withdrawal', async () => {
  const { administrator, total, code, withdrawal, confirm } = await start()
  const before = total('w-main')
  // This application serves only to get a code that belongs to another transaction.
  await administrator(applyWithdraw, withdrawal('w-main', 1))
  const otherCode = code()
  const { data } = await administrator(applyWithdraw, { ...withdrawal('w-main'), withdrawType: WithdrawType.quick })
  const ownCode = code()
  expect((await confirm(data.transactionFlowId, otherCode)).msg).toBe('验证码错误')
  // A refused code must leave the balance as it was, and must not spoil the right code used next.
  expect(total('w-main')).toBe(before)
  expect((await confirm(data.transactionFlowId, ownCode)).code).toBe('200')
  expect((await confirm(data.transactionFlowId, ownCode)).msg).toBe('该交易已完成，请勿重复确认')
  // The 30,000 withdrawn plus a fee of 180 for the quick way, taken once although the confirmation
  // was sent twice.
  expect(total('w-main')).toBe(before - 30_180)
})

it('refuses an overdraft, also when the money has gone since the application', async () => {
  const { store, administrator, code, withdrawal, confirm } = await start()
  // Exactly all that is available. The quick way adds a fee on top and so goes over, while the
  // ordinary one just fits.
  const all = withdrawal('w-west', availableIn(store, 'w-west'))
  expect((await administrator(applyWithdraw, { ...all, withdrawType: WithdrawType.quick })).msg).toContain('余额不足')
  const first = await administrator(applyWithdraw, all)
  // Fetched now, because the transfer below sends a code of its own.
  const firstCode = code()
  const transfer = { accountId: 'w-west', receiveAccountId: 'w-main', amount: 1 }
  // The unconfirmed withdrawal holds nothing back, so this transfer of 1 gets through and leaves
  // the wallet 1 short. That shows the balance is checked again on confirming.
  await confirm((await administrator(applyTransfer, transfer)).data.transactionFlowId)
  expect((await confirm(first.data.transactionFlowId, firstCode)).msg).toContain('余额不足')
})

it('freezes the money on the provider’s page until it is paid or the time is up', async () => {
  const { store, administrator, total, wait, confirm } = await start()
  const transfer = { accountId: 'w-owners', receiveAccountId: 'w-petty', amount: 20_000 }
  const [payer, payee] = [total('w-owners'), total('w-petty')]
  // Takes a transfer as far as the provider's page: it applies, confirms by code and returns the
  // address to pay at. Nothing is paid yet.
  const handOver = async () => {
    // Asking for the password alone doesn't get round the code.
    const { data } = await administrator(applyTransfer, { ...transfer, transactionVerifyMethod: VerifyMode.password })
    expect(data.transactionJumpUrl).toBeUndefined()
    return (await confirm(data.transactionFlowId)).data!.transactionJumpUrl!
  }
  const lapsing = await handOver()
  // The money is held but not gone: available falls by 20,000 while the transaction runs.
  expect(availableIn(store, 'w-owners')).toBe(payer - 20_000)
  // Waiting exactly this long is enough, as a transaction counts as timed out at the very moment
  // it expires.
  wait(PAYMENT_LIFE)
  expect(availableIn(store, 'w-owners')).toBe(payer)
  // The right password no longer helps once the time is up.
  expect((await pressOnPage(lapsing, 'pay', { password: sampleTradePassword })).msg).toBe('交易已失效')

  const page = await handOver()
  // One wrong password leaves the page usable, as the payment after it shows.
  expect((await pressOnPage(page, 'pay', { password: '000000' })).msg).toContain('交易密码错误')
  await pressOnPage(page, 'pay', { password: sampleTradePassword })
  // Of the two transfers only the second moved money, and it arrived in full.
  expect([total('w-owners'), total('w-petty')]).toEqual([payer - 20_000, payee + 20_000])
})

it('gives up an application once the employee has made another', async () => {
  const { administrator, code, withdrawal, confirm } = await start()
  const twoWays = withdrawal('w-west')
  const bySms = await administrator(applyWithdraw, twoWays)
  const smsCode = code()
  // The second application asks for the password instead of a code. The first one's code is still
  // correct, so the refusal can only come from the newer application.
  await administrator(applyWithdraw, { ...twoWays, transactionVerifyMethod: VerifyMode.password })
  expect((await confirm(bySms.data.transactionFlowId, smsCode)).msg).toContain('已失效')
})

it('takes a code that was sent beforehand for its amount only, and once', async () => {
  const { administrator, total, code } = await start()
  const before = total('w-river')
  // Sends a code before any transfer exists, tied to this wallet and an amount of 500.
  await administrator(preApplyTransfer, { accountId: 'w-river', amount: 500 })
  const transfer = { accountId: 'w-river', receiveAccountId: 'w-main', amount: 500, verifyCode: code() }
  const codes = []
  // The same code three times: refused for 50,000, taken for 500 since the refusal didn't use it
  // up, then refused for 500 because it is spent.
  for (const amount of [50_000, 500, 500])
    codes.push((await administrator(applyTransfer, { ...transfer, amount })).code)
  expect(codes).toEqual(['400', '200', '400'])
  expect(total('w-river')).toBe(before - 500)
})

it('refuses those who lack the right', async () => {
  const { administrator, bookkeeper, steward, code, withdrawal } = await start()
  const { data } = await administrator(applyWithdraw, withdrawal('w-main'))
  // A list isn't refused to the steward but comes back empty, unlike the calls below.
  expect((await steward(listWalletAuth, undefined)).data).toEqual([])
  // The first refusal is for an application that the administrator made, tried with its correct
  // code. The last names no wallet at all and is refused all the same.
  const refusals = [
    await bookkeeper(confirmTransaction, { transactionFlowId: data.transactionFlowId, smsVerifyCode: code() }),
    await bookkeeper(applyWithdraw, withdrawal('w-main')),
    await bookkeeper(applyTransfer, { accountId: 'w-west', receiveAccountId: 'w-main', amount: 1 }),
    await bookkeeper(listWalletFlows, { accountId: 'w-river', current: 1, size: 10 }),
    await bookkeeper(bindWalletPhone, { accountId: 'w-chengdu', phone: '13800000006', verifyCode: '' }),
    await steward(getWalletsAmountStat, { idList: [] }),
  ]
  for (const { msg } of refusals) expect(msg).toMatch(/权限|本人/)
  // Here the right is there, but the wallet still holds money and can't be cancelled until it is
  // withdrawn or transferred.
  expect((await administrator(sendWalletCancelVerifyCode, { id: 'w-main' })).msg).toContain('请先提现或转出')
})

it('is confirmed by scanning, by a manager with a safe password on a verified phone', async () => {
  const { store, administrator, bookkeeper, total, code, withdrawal } = await start()
  const before = total('w-shanghai')
  await administrator(applyWithdraw, withdrawal('w-shanghai'))
  // The trace id stands in the message before the last, so it has to be read before anything else
  // is sent.
  const scan = { traceId: /WA_\w+/.exec(store.outbox.at(-2)!.text)![0], empId: 'e138001', deviceId: 'phone' }
  const { check, affirm } = scanEndpoints.withdrawal
  const right = { ...scan, securePassword: '246810' }
  // From here each call clears one hurdle and meets the next: no right, no safe password, a new
  // device, a wrong password, then success.
  expect((await bookkeeper(check, scan)).data).toBe(ScanResult.noRight)
  expect((await administrator(check, scan)).data).toBe(ScanResult.noPassword)
  const account = store.accounts.accounts[0]!
  account.safePassword = hashPassword(right.securePassword)
  expect((await administrator(affirm, right)).data).toBe(ScanResult.newDevice)
  // Sends the device code straight from the backend. The key names the account, and the code is
  // then used up by checkScanVerifyCode for this device.
  sendSmsCode(store, account.phone, { key: `wallet/device/${account.id}` })
  await administrator(checkScanVerifyCode, { phoneNumber: account.phone, verifyCode: code(), deviceId: 'phone' })
  expect((await administrator(affirm, { ...scan, securePassword: '111111' })).msg).toContain('安全密码错误')
  expect((await administrator(affirm, right)).data).toBe(ScanResult.ok)
  // A second scan of the same withdrawal finds it lapsed, so the balance below falls by 30,000
  // only once.
  expect((await administrator(affirm, right)).data).toBe(ScanResult.lapsed)
  expect(total('w-shanghai')).toBe(before - 30_000)
})

it('receives what a tenant pays for a bill on the outside page', async () => {
  const { store, administrator } = await start()
  const inWallets = () => amountsOf(store, walletsOf(store, '26800138')).allAmount
  const before = inWallets()
  // Takes whichever unlocked bill still has something to pay, so the test depends on the sample
  // data having one.
  const bill = store.bills
    .all()
    .find(one => one.tenantId === '26800138' && !one.isLocked && stateOf(store, one).outstanding > 0)!
  // Read before paying, since the payment changes what is outstanding.
  const { outstanding } = stateOf(store, bill)
  await pressOnPage((await administrator(getBillPayLink, { id: bill.id })).data.h5PayUrl, 'pay')
  expect(inWallets()).toBe(before + outstanding)
  // The newest ledger line has to carry the bill's id, which also keeps it out of the lines
  // offered for linking.
  expect(store.wallet.lines.all().at(-1)).toMatchObject({ billId: bill.id, change: outstanding })
})
