/*
 * Plays the payment flows through the app's own screens and then reads the local back end's
 * `store` to see what was really booked. `payout` wraps the app of a test in the steps that the
 * tests share, such as paying by hand or entering a code. Trouble is staged in two ways:
 * `store.faults` delays, loses or replaces the answer of one path, and a test may change a record
 * behind an open form. Both are done right before the step they are meant for, so that opening the
 * pages goes undisturbed. Amounts in the store are whole hundredths: 8850 there is 88.50 on the
 * screen.
 */
import { hashPassword } from '../backend/areas/accounts/passwords'
import { linkInto } from '../backend/areas/approvals/links'
import { approvalOf } from '../backend/areas/approvals/state'
import { addBill, methodByTag, stateOf, type NewBill } from '../backend/areas/bills/bills'
import { settleApplication } from '../backend/areas/payments/applications'
import { standingOf } from '../backend/areas/payments/claimLists'
import { agentPayStatus, applicationStatus, holderOf } from '../backend/areas/payments/state'
import { sampleTradePassword } from '../backend/areas/wallet/seed'
import { amountsOf } from '../backend/areas/wallet/state'
import type { Fault } from '../backend/faults'
import { FlowStatus } from '../src/areas/bills/codes'
import { AgentPayStatus, ApplicationStatus } from '../src/areas/payments/codes'
import { awaitsVerdict } from '../src/areas/payments/rules/claims'
import { Platform, TransactionStatus, VerifyMode } from '../src/areas/wallet/codes'
import { parseDate } from '../src/core/date'
import { ADMINISTRATOR, AGENT, BOOKKEEPER, expect, test, told, type App } from './app'

/**
 * Each helper reads the store or the page when it is called, so the same call before and after a
 * step shows what the step changed.
 */
function payout({ page, screen, store, visit }: App) {
  // The last match counts because a label can be there more than once, on a page and on the sheet
  // above it. With a string, `exact` keeps '同意' from matching '同意报销'; for a regular expression it
  // has no effect.
  const tap = (name: string | RegExp) => screen.getByRole('button', { name, exact: true }).last().click()
  const sees = (text: string | RegExp) => told(page, text)
  return {
    tap,
    sees,
    // Matches the end of `data-field`, from the space before the field's name on, so a test
    // needn't know what stands in front of it.
    fill: (field: string, text: string) => screen.locator(`[data-field$=" ${field}"] :is(input, textarea)`).fill(text),
    total: (id = 'w-main') => amountsOf(store, [{ id }]).allAmount,
    // These are the store's own records. A test takes the list once at its start and can still ask
    // the same payments for their status later, when a new call would no longer return the paid
    // ones.
    pending: () => store.agentPayments.all().filter(one => agentPayStatus(one) === AgentPayStatus.pending),
    /** Opens the form for all that wait to be paid. */
    async payAllByHand() {
      await visit('pages/paymentApply/index')
      await tap('批量线下已付')
      await tap('全选')
      await tap('批量线下已付')
      // Fails early if the sample data has other than three applications ready to be paid, on
      // which the later counts of the callers rest.
      await sees('共3笔，合计付款')
      await screen.getByText('支付途径').click()
      // Stops short of '确认已付', so that a test can change the store or add a fault while the form
      // is open.
      await tap('现金')
    },
    async agree() {
      // The page beneath may have its own '同意', which some tests tap just before. Without this
      // wait the next tap could hit that button a second time instead of the one in the dialog.
      await sees('审批意见')
      await tap('同意')
    },
    async enterCode() {
      // The code exists only after it has been asked for. Waiting for the notice makes sure that
      // the last message in the outbox is the new one, not an older one.
      await tap('获取验证码')
      await sees(/短信发送成功/)
      await screen.getByPlaceholder('请输入验证码').fill(/验证码 (\d{6})/.exec(store.outbox.at(-1)!.text)![1]!)
    },
    /** A bill of the head office's; what is negative is to be paid. */
    bill(money: number, more: Partial<NewBill> = {}) {
      // The newest bill serves as the pattern for tenant, dates and the first line, so the store
      // must already hold a bill with a line.
      const { tenantId, lines, begin, end, due } = store.bills.all().at(-1)!
      const payer = { payerName: '周建国', payerPhone: '13757120086', payerIdType: 1, payerIdNo: '11010519491231002X' }
      return addBill(store, {
        ...{ tenantId, begin, end, due, name: '维修费', source: 'other', sourceId: '', roomIds: [], customerId: '' },
        deptId: 'd100',
        address: '文三路259号2幢301',
        payer: { ...payer, paymentAccountType: 1, paymentAccount: '6222021202001234567', bankName: '中国工商银行' },
        lines: [{ ...lines[0]!, direction: money < 0 ? 2 : 1, money: Math.abs(money) }],
        ...more,
      })
    },
  }
}

test("an owner's rent is approved and paid from the wallet by code", async ({ app }) => {
  const { screen, store, visit } = app
  const { tap, sees, total, agree, enterCode } = payout(app)
  const application = store.paymentApplications.all()[0]!
  await app.signIn()
  await visit('pages/paymentApply/index')
  await screen.getByText(application.payee.name!).click()
  await tap('审批通过')
  await agree()
  // The remark comes a second late, while the test goes on to '确认发起代付' at once. The check below
  // that `bankRemark` isn't empty therefore shows that the payment didn't start without it.
  store.faults.add({ path: '/app2b/payment_apply/get_online_pay_bank_remark', delay: 1000 })
  await tap('线上代付')
  await tap('确认发起代付')
  await tap('查看代付详情')
  // Who isn't told their rights on the wallet can pay all the same.
  store.faults.add({ path: '/wallet/wa/get_operation_auth_for_operator', reply: { code: '500', msg: '系统繁忙' } })
  await tap('付款')
  // The application refers to its agent payment only once that has been started, so this can't be
  // read at the top of the test.
  const { walletId, fee, payeeFee, bankRemark } = store.agentPayments.get(application.agentPayId)!
  expect(bankRemark).not.toBe('')
  // Taken after the payment was created but before it is confirmed, so the differences below
  // belong to the confirmation alone.
  const [before, lines] = [total(walletId), store.wallet.lines.size]
  await enterCode()
  await tap('确认付款')
  await tap('获取回单')
  await sees('预览')
  expect(stateOf(store, store.bills.get(application.billId)!).outstanding).toBe(0)
  // The wallet loses the money and the fee, less `payeeFee`, in exactly one new line. Paying twice
  // would show in both numbers.
  expect([before - total(walletId), store.wallet.lines.size - lines]).toEqual([application.money + fee - payeeFee, 1])
})

test("leaving before the code frees a batch; the provider's page keeps it and pays it", async ({ app }) => {
  const { screen, store, visit } = app
  const { tap, sees, pending, enterCode } = payout(app)
  const payments = pending()
  // A payment with a holder is reserved for whoever is paying it. The count is a function so that
  // `expect.poll` can ask again until the release has gone through.
  const held = () => payments.filter(one => holderOf(store, one)).length
  await app.signIn()
  await visit('pages/paymentBill/index')
  await tap('批量付款')
  await tap('全选')
  await tap('批量付款')
  await enterCode()
  expect(held()).toBe(2)
  // With the release half a second late, the list is back on the screen while the payments are
  // still held. It must end up without lock marks and with the two still selected.
  store.faults.add({ path: '/app2b/bill_agent_pay/release', times: 1, delay: 500 })
  await tap('返回')
  await expect.poll(held).toBe(0)
  await expect(screen.getByText('已锁定')).toHaveCount(0)
  await expect(screen.getByText('已选2笔')).toBeVisible()

  await visit('pages/onlinePayment/index')
  await tap('批量付款')
  await tap('全选')
  await tap('确定')
  await tap('使用交易密码支付')
  const provider = screen.frameLocator('iframe')
  await provider.locator('input').fill(sampleTradePassword)
  // Unlike leaving before the code, being on the provider's page must not free the batch.
  expect(held()).toBe(2)
  // Sends the click straight to the button in the frame, without Playwright's checks that it is in
  // view and not covered.
  await provider.getByRole('button', { name: '确认支付' }).dispatchEvent('click')
  await expect(provider.getByText('支付成功')).toBeVisible()
  await tap('返回')
  await sees('付款操作成功')
  expect(payments.map(agentPayStatus)).toEqual([AgentPayStatus.paid, AgentPayStatus.paid])
})

/**
 * Also tells the faults below apart: one on another path strikes earlier, when the code is asked
 * for.
 */
const CONFIRM = '/wallet/biz/transaction_confirm'

test('a batch that was left without a connection or a session is freed once there is one again', async ({ app }) => {
  const { page, store, visit } = app
  const { tap, pending, enterCode } = payout(app)
  const payments = pending()
  const held = () => payments.filter(one => holderOf(store, one)).length
  // Brings both payments to the point where they are held and only the confirmation is missing. It
  // is run twice, once for each way of being cut off.
  async function hold() {
    await visit('pages/paymentBill/index')
    await tap('批量付款')
    await tap('全选')
    await tap('批量付款')
    await enterCode()
    expect(held()).toBe(2)
  }
  await app.signIn()
  await hold()
  // The release that '返回' sets off can't get out while the page is offline. Nothing is tapped
  // after the connection returns, so the app has to make up for it by itself.
  await page.context().setOffline(true)
  await tap('返回')
  await page.context().setOffline(false)
  await expect.poll(held).toBe(0)

  await hold()
  // This answer ends the session in the middle of the confirmation. The payments stay held until
  // someone signs in again, which is what has to free them.
  store.faults.add({ path: CONFIRM, times: 1, reply: { code: '401' } })
  await tap('确认付款')
  await app.signIn()
  await expect.poll(held).toBe(0)
})

/**
 * With `loseReply` the back end does its work and only the answer is missing; a `reply` is given
 * instead of the work. So the first two must not lead to a second payment, while after the last
 * one nothing has been paid yet.
 */
const faults: Record<string, Fault> = {
  'a lost reply to the application': { path: '/app2b/bill_agent_pay/apply_to_pay', times: 1, loseReply: true },
  'a lost reply to the confirmation': { path: CONFIRM, times: 1, loseReply: true },
  'a broken service': { path: CONFIRM, times: 1, reply: { code: '500', msg: '系统繁忙' } },
}

for (const [name, fault] of Object.entries(faults))
  test(`an agent payment is made once despite ${name}`, async ({ app }) => {
    const { tap, sees, total, pending, enterCode } = payout(app)
    const payment = pending()[0]!
    const before = total()
    await app.signIn(BOOKKEEPER)
    await app.visit(`pages/paymentBill/billDetail?id=${payment.id}`)
    await tap('付款')
    // Added only after the payment's page is open, since a fault with `times: 1` is used up by the
    // first request to its path.
    app.store.faults.add(fault)
    // Here the first request for a code uses up the fault and ends without a result. `enterCode`
    // then asks again, which must go on with the same payment instead of making another.
    if (fault.path !== CONFIRM) {
      await tap('获取验证码')
      await sees(/未收到结果/)
    }
    await enterCode()
    await tap('确认付款')
    // Only the broken service needs a second confirmation. After a lost reply the app has to find
    // out by itself that the payment went through, and shows the receipt without another tap.
    if (fault.reply) {
      await sees(/交易尚未完成/)
      await tap('确认付款')
    }
    await sees('付款回单')
    // Amount and fee leave the wallet once; a repeated payment would double the difference.
    expect(before - total()).toBe(payment.amount + payment.fee)
  })

test('a payment that was confirmed with the safe password is not released while the provider is slow', async ({
  app,
}) => {
  const { page, screen, store } = app
  const { tap, sees, pending, enterCode } = payout(app)
  const payment = pending()[0]!
  store.wallet.accounts.get(payment.walletId)!.platform = Platform.yeepay
  // The store keeps only the hash, so the digits typed on the keypad below have to be the same
  // '246810'.
  store.accounts.accounts[0]!.safePassword = hashPassword('246810')
  await app.signIn()
  await app.visit(`pages/onlinePayment/detail?id=${payment.id}`)
  await tap('付款')
  await tap('使用扫码确认支付')
  await sees(/首次在本设备上确认/)
  await enterCode()
  await tap('确定')
  const running = { code: '200', data: TransactionStatus.running }
  // Has no `times`, so the transaction looks unfinished for the rest of the test, however often
  // the app asks.
  store.faults.add({ path: '/wallet/isc/biz/get_transaction_status', reply: running })
  const releases: string[] = []
  // Listens from before the password is entered, so that no release after the confirmation is
  // missed. The `&&` records only addresses that end in '/release'.
  page.on('request', request => request.url().endsWith('/release') && releases.push(request.url()))
  // The password goes in by the keypad on the screen, one button for each digit. `tap` sends touch
  // events and needs a browser context with touch.
  for (const digit of '246810') await screen.getByRole('button', { name: digit, exact: true }).tap()
  await tap('完成')
  await sees('付款处理中，请稍后查看结果')
  await sees('获取回单')
  // Releasing a payment whose transaction still runs would open it for another attempt, and the
  // money could go out twice.
  expect(releases).toEqual([])
})

test('a wallet that is opened by its trade password leads to the page for it, and sends no code', async ({ app }) => {
  const { tap, pending } = payout(app)
  const payment = pending()[0]!
  // Every grant of the wallet is changed, so it doesn't matter which of them applies to the person
  // who signs in.
  for (const grant of app.store.wallet.accounts.get(payment.walletId)!.authorisations)
    grant.transactionVerifyMode = VerifyMode.password
  await app.signIn()
  await app.visit(`pages/onlinePayment/detail?id=${payment.id}`)
  await tap('付款')
  await tap('获取验证码')
  await expect(app.screen.frameLocator('iframe').getByText('验证交易密码')).toBeVisible()
})

test('where the provider has no page for a payment, the code that was sent instead confirms it', async ({ app }) => {
  const { store, screen } = app
  const { tap, sees, pending } = payout(app)
  const payment = pending()[0]!
  for (const grant of store.wallet.accounts.get(payment.walletId)!.authorisations)
    grant.transactionVerifyMode = VerifyMode.password
  // The answer names a batch and a flow but no page to open, so the app has to fall back on the
  // code although the wallet is set to the password.
  const data = { submitBatchNo: 'batch', transactionFlowId: 'flow' }
  store.faults.add({ path: '/app2b/bill_agent_pay/apply_to_pay', reply: { code: '200', data } })
  // The flow above was made up by the test, so the confirmation has to be answered here as well.
  store.faults.add({ path: CONFIRM, reply: { code: '200' } })
  await app.signIn()
  await app.visit(`pages/paymentBill/billDetail?id=${payment.id}`)
  await tap('付款')
  await tap('获取验证码')
  await sees('短信发送成功')
  // `enterCode` is no use here: the staged answer sends no message, so the outbox has no code for
  // this payment.
  await screen.getByPlaceholder('请输入验证码').fill('123456')
  await tap('确认付款')
  await sees('付款操作成功')
})

test('a bill is paid into another wallet, or handed to the agent payment', async ({ app }) => {
  const { screen, store, visit } = app
  const { tap, sees, total, bill, enterCode } = payout(app)
  const [toWallet, toCard] = [bill(-34_500), bill(-23_450)]
  // This is the wallet that receives the money, so the difference below is after minus before, the
  // other way round than for a paying wallet.
  const before = total('w-petty')
  await app.signIn()
  await visit(`pages/bill/billDetail?id=${toWallet.id}`)
  await tap('付款')
  await screen.getByRole('radio', { name: '钱包付款' }).click()
  await screen.getByText('收款钱包账号').click()
  await tap(/维修备用金/)
  await tap('保存')
  await enterCode()
  await tap('确认信息并付款')
  await sees('收付流水(1)')
  expect(total('w-petty') - before).toBe(34_500)

  await visit(`pages/bill/billDetail?id=${toCard.id}`)
  await tap('付款')
  await screen.getByRole('radio', { name: '平台代付' }).click()
  await tap('下一步')
  // The bill is over 234.50, so the page adds 2.00. The stored `amount` checked at the end is the
  // bill's money alone.
  await sees('236.50')
  await tap('确认代付')
  await sees('查看付款申请单')
  expect(store.agentPayments.all().at(-1)!.amount).toBe(23_450)
})

test('a payout whose reply was lost is found on its bill, and not begun twice', async ({ app }) => {
  const { screen, store, visit } = app
  const { tap, sees, bill } = payout(app)
  const [toWallet, toCard] = [bill(-34_500), bill(-23_450)]
  // Counts what was started for these two bills only, whatever else the sample data holds.
  const begun = () => store.paymentApplications.all().filter(one => [toWallet.id, toCard.id].includes(one.billId))
  await app.signIn()
  await visit(`pages/bill/billDetail?id=${toWallet.id}`)
  await tap('付款')
  await screen.getByRole('radio', { name: '钱包付款' }).click()
  await screen.getByText('收款钱包账号').click()
  await tap(/维修备用金/)
  // The back end begins the payout although the app hears nothing. The page must then point to the
  // application that exists, instead of offering to pay again.
  store.faults.add({ path: '/app2b/bill/handle', times: 1, loseReply: true })
  await tap('保存')
  await sees('该账单已有进行中的付款或审批，请核对')
  await sees('查看付款申请单')

  await visit(`pages/bill/billDetail?id=${toCard.id}`)
  await tap('付款')
  await screen.getByRole('radio', { name: '平台代付' }).click()
  await tap('下一步')
  store.faults.add({ path: '/app2b/bill_agent_pay/apply', times: 1, loseReply: true })
  await tap('确认代付')
  await sees('查看付款申请单')
  // One application for each bill. A request that was repeated after its lost reply would make it
  // three or more.
  expect(begun()).toHaveLength(2)
})

test('a batch pays offline what is still open; a paid application is paid again, a refused one restarted', async ({
  app,
}) => {
  const { page, screen, store, visit } = app
  const { tap, sees, payAllByHand } = payout(app)
  const all = () => store.paymentApplications.all()
  // Two applications to the same payee, both ready to be paid by hand.
  const [one, other] = all().filter(({ payee }) => payee.name === '钱国栋')
  await app.signIn()
  await payAllByHand()
  const withdrawn = all().find(({ money }) => money === 30_000)!
  // Withdrawn behind the open form, which still counts three. The confirmation has to name the 300
  // (30_000 in the store) as void and go on with two.
  withdrawn.ended = { time: 1, reason: '不再需要' }
  await tap('确认已付')
  await sees(/300元无效，还有2笔待确认/)
  await sees('共2笔，合计付款')
  await tap('返回')
  await app.agree()
  // The list still has all three selected after the way back; the form opened from it must leave
  // out the withdrawn one.
  await expect(screen.getByText(/已选3笔/)).toBeVisible()
  await tap('批量线下已付')
  await sees('共2笔，合计付款')
  await screen.getByText('支付途径').click()
  await tap('现金')
  await tap('确认已付')
  await sees('操作成功')
  const { pending, paid } = ApplicationStatus
  // The first application of the store is still under approval, so it wasn't in the batch and
  // stays pending.
  expect([one!, other!, all()[0]!].map(applicationStatus)).toEqual([paid, paid, pending])

  // A paid application is paid again with a new bill, a refused one is restarted on its old bill.
  for (const [old, operation] of [
    [one!, '再次付款'],
    [all().find(({ ended }) => ended?.reason === '审批驳回')!, '重新发起'],
  ] as const) {
    const remindAt = parseDate('2030-01-01 09:30')!.getTime()
    // Set on the old bill in both cases, to show that the reminder survives the form and also
    // reaches a bill that is newly made.
    store.bills.get(old.billId)!.remindAt = remindAt
    await visit(`pages/paymentApply/detail?id=${old.id}`)
    await tap(operation)
    await tap('提交申请')
    await sees('操作成功')
    const made = all().at(-1)!
    expect(store.bills.get(made.billId)!.remindAt).toBe(remindAt)
    // Only the paid one has a `flowId`, so `!old.flowId` says whether the bill must be the same:
    // false for the repeated payment, true for the restarted one.
    expect([made.money, applicationStatus(made), made.billId === old.billId]).toEqual([old.money, pending, !old.flowId])
    if (!old.flowId) await expect(page).toHaveURL(new RegExp(`id=${made.id}`))
  }
})

test('a batch that was paid in part when its reply was lost goes on with the rest', async ({ app }) => {
  const { page, store } = app
  const { tap, sees, payAllByHand } = payout(app)
  await app.signIn()
  await payAllByHand()
  const chosen = store.paymentApplications.all().filter(one => applicationStatus(one) === ApplicationStatus.pending)
  const paid = chosen.find(one => one.payee.name === '钱国栋')!
  const methodId = methodByTag('CRASH')
  // Settles one of the three directly in the store while the form is open, which leaves the state
  // of a batch that stopped after its first payment.
  settleApplication(store, paid, { methodId, empId: paid.empId, time: store.now(), status: FlowStatus.toEnter })
  // Kept to compare at the end: a second payment of the same application would give it another
  // flow.
  const { flowId } = paid
  store.faults.add({ path: '/app2b/payment_apply/batch_offline_pay', times: 1, loseReply: true })
  await tap('确认已付')
  await sees(/钱国栋.*已付款，还有2笔待确认/)
  await sees('共2笔，合计付款')
  await tap('确认已付')
  await page.getByRole('button', { name: '仍要提交' }).click()
  await sees('操作成功')
  // `chosen` also holds the application under approval, since that counts as pending too. Only the
  // three of the batch may have got a flow.
  expect(chosen.filter(one => one.flowId)).toHaveLength(3)
  expect(paid.flowId).toBe(flowId)
})

test('whoever pays what a colleague is paying or has paid learns which of the two it is', async ({ app }) => {
  const { screen, store, visit } = app
  const { tap, sees } = payout(app)
  const [one, other] = store.paymentApplications.all().filter(({ payee }) => payee.name === '钱国栋')
  const title = (name: string) => screen.getByRole('heading', { name, exact: true })
  await app.signIn()
  await visit(`pages/paymentApply/detail?id=${one!.id}`)
  await tap('线下已付')
  await screen.getByText('支付途径').click()
  await tap('现金')
  // From here on the application belongs to an agent payment, as if a colleague had started one
  // while this form was open.
  one!.agentPayId = store.agentPayments.all()[0]!.id
  await tap('确认已付')
  await sees(/「付款中」/)
  await expect(title('线下已付')).toBeVisible()

  // Takes the colleague's payment back, so that the application can be chosen again for the second
  // half.
  one!.agentPayId = undefined
  await visit(`pages/paymentApply/detail?id=${one!.id}`)
  await tap('线上代付')
  await tap('继续付款')
  await tap('全选')
  await sees('共2笔')
  // Ends one of the two chosen after the form has counted them. Starting must then drop it and
  // show the one that is left, not begin with a stale list.
  other!.ended = { time: 1, reason: '已转账' }
  await tap('确认发起代付')
  await sees('共1笔')
  // Waits until the app has finished with the first change. Otherwise the next tap could meet a
  // button that is still busy.
  await expect(screen.locator('.van-button--loading')).toHaveCount(0)
  // Now none of the chosen can be paid, so the form has to close and say why.
  one!.ended = { time: 1, reason: '已转账' }
  await tap('确认发起代付')
  await expect(title('合并付款')).toBeHidden()
  await sees(/「无效」/)
})

const BATCH = '/app2b/payment_apply/batch_agent_pay_apply'
// One of the four is still under approval.
const batches: [name: string, fault: Fault, says: string][] = [
  [
    'nobody can say how they stand',
    { path: '/app2b/payment_apply/view', cut: true },
    '成功0笔，失败0笔。4笔未查到结果',
  ],
  ['the reply was lost', { path: BATCH, loseReply: true }, '成功3笔，失败1笔。'],
  ['the service is slower than its answer', { path: BATCH, reply: { code: '200' } }, '成功0笔，失败1笔。3笔未查到结果'],
]
// All four are chosen and one can't start. With a lost reply the other three are found as begun (3
// and 1); if the answer came without the work they are neither begun nor failed (0, 1 and 3
// unknown); if the look-up itself breaks off, nothing is known of the four.
for (const [name, fault, says] of batches)
  test(`of a batch for the agent payment, only what is being paid counts as started where ${name}`, async ({ app }) => {
    const { page, store, visit } = app
    const { tap } = payout(app)
    await app.signIn()
    await visit('pages/paymentApply/index')
    await tap('批量线上代付')
    await tap('全选')
    await tap('批量线上代付')
    // Either the remark field or the question whether to go on may come up, so the wait accepts
    // whichever is first. `isVisible` below doesn't wait and would otherwise answer too early.
    await page
      .getByPlaceholder('请输入银行附言')
      .or(page.getByRole('button', { name: '继续付款' }))
      .first()
      .waitFor()
    const goesOn = page.getByRole('button', { name: '继续付款' })
    if (await goesOn.isVisible()) await goesOn.click()
    await page.getByPlaceholder('请输入银行附言').fill('货款')
    // Added after the form is open, so that the look-ups needed to get there still work.
    store.faults.add(fault)
    await app.agree()
    await expect(page.locator('.van-popup').last()).toContainText(says)
  })

test("an agent's claim is approved by link, agreed, and becomes a bill", async ({ app }) => {
  // Triples the time limit, for this test goes through two people's sessions and an upload.
  test.slow()
  const { page, screen, store, visit } = app
  const { tap, sees, fill, agree } = payout(app)
  await app.signIn(AGENT)
  await visit('pages/reimbursement/index')
  await tap('新增')
  await tap('添加费用项')
  await screen.getByText('报销费用项').click()
  await screen.getByText('租金', { exact: true }).last().click()
  await tap(/^确[定认]$/)
  await fill('originalMoney', '88.5')
  await tap('保存')
  await sees('上传报销附件')
  // The wait has to begin before the click that opens the chooser, or the event could be missed.
  // It is awaited only after the click.
  const chooser = page.waitForEvent('filechooser')
  await screen.locator('[data-field$=" fileList"] button').click()
  await (await chooser).setFiles({ name: 'bill.png', mimeType: 'image/png', buffer: await page.screenshot() })
  // Saving is tried again until the claim's form is back, since one tap may come too early after
  // the file was chosen.
  await expect(async () => {
    await tap('保存')
    await expect(screen.getByText('新增报销')).toBeVisible({ timeout: 2000 })
  }).toPass()
  await fill('paymentAccount', '6222021202001234567')
  await tap('提交')
  await sees('提交成功')
  const claim = store.claims.all().at(-1)!
  await visit(`pages/reimbursement/reimbursementDetail?id=${claim.id}`)
  await sees('催办')

  // The approver's link is opened on the agent's own phone.
  const token = () =>
    page.evaluate(() => JSON.stringify(Object.entries(localStorage).filter(([key]) => /token/.test(key))))
  const own = await token()
  // Only the part behind '/#/' is the app's own route, which is what `visit` takes.
  await visit(linkInto(store, approvalOf(store, claim.id)!, 'e138001').split('/#/')[1]!)
  await tap('同意')
  await agree()
  await expect.poll(() => approvalOf(store, claim.id)!.status).toBe(9)
  await tap('返回')
  await sees('已退出该审批')
  await tap('返回')
  await expect(page).toHaveURL(/pages\/index\/home/)
  // Approving by the link must neither replace nor remove the session of the agent whose phone it
  // is.
  expect(await token()).toBe(own)

  // Removes the agent's session from the storage before the administrator signs in on the same
  // page.
  await page.evaluate(() => localStorage.clear())
  await visit('pages/login/index')
  await app.signIn(ADMINISTRATOR)
  await visit(`pages/reimbursement/reimbursementDetail?id=${claim.id}`)
  await tap('同意报销')
  await tap('确定')
  await sees('完成报销')
  await screen.getByRole('tab', { name: '账单' }).click()
  await sees('88.50')
  // The claim of 88.5 has made exactly one bill, of 8850 in the store, negative because it is to
  // be paid out.
  expect(store.bills.by('cause', claim.id).map(bill => stateOf(store, bill).outstanding)).toEqual([-8850])
})

test('what was typed about a claim outlasts a lost request and the end of the session', async ({ app }) => {
  const { page, screen, store, visit, follow } = app
  const { tap, sees } = payout(app)
  const claim = store.claims.all().find(one => awaitsVerdict(standingOf(store, one)))!
  const path = '/app2b/reimbursement/operate'
  const note = screen.locator('[data-field$=" paymentNote"] textarea')
  const detail = `pages/reimbursement/reimbursementDetail?id=${claim.id}`
  // After a request with an unknown outcome the app asks before it sends another, so confirming
  // takes two taps.
  async function confirmAgain() {
    await tap('确定')
    await page.getByRole('button', { name: '仍要提交' }).click()
  }
  await app.signIn()
  await visit(detail)
  await tap('同意报销')
  await screen.getByText('已付款', { exact: true }).click()
  await note.fill('已用备用金支付')
  // This request never reaches the back end, unlike one with `loseReply`. The app can't tell the
  // two apart and has to keep the note in both.
  await page.route(`**${path}`, route => route.abort(), { times: 1 })
  await tap('确定')
  await sees(/未能确认/)
  await expect(note).toHaveValue('已用备用金支付')
  store.faults.add({ path, times: 1, reply: { code: '401' } })
  await confirmAgain()
  await app.signIn()
  await follow(detail)
  await tap('同意报销')
  await expect(note).toHaveValue('已用备用金支付')
  // This time the verdict is carried out and only its answer is lost. The app has to notice that,
  // and the note disappears together with the form.
  store.faults.add({ path, times: 1, loseReply: true })
  await confirmAgain()
  await expect(note).toHaveCount(0)
})

test('a receipt is issued, drawn with its amount in capitals, and voided', async ({ app }) => {
  const { page, screen, store, visit } = app
  const { tap, sees, fill, bill } = payout(app)
  // Text on a canvas can't be found in the page, so every drawn string is also gathered in
  // `data-drawn` of the body. The script is added before the app loads, so that it sees the first
  // drawing too.
  await page.addInitScript(() => {
    const { fillText } = CanvasRenderingContext2D.prototype
    CanvasRenderingContext2D.prototype.fillText = function (...args) {
      document.body.dataset.drawn += args[0]
      fillText.apply(this, args)
    }
  })
  // 1_020_405 is 10,204.05. The receipt over 1 below is issued although its reply is lost, which
  // leaves 10,203.05 for the second, the amount expected in capitals and figures.
  const { id } = bill(1_020_405)
  await app.signIn(BOOKKEEPER)
  await visit(`pages/bill/billDetail?id=${id}`)
  await tap('开收据')
  await tap('下一步')
  store.faults.add({ path: '/app2b/receipt/apply', times: 1, loseReply: true })
  await fill('lines.0.issueMoney', '1')
  await tap('申请开收据')
  await sees('网络错误，未能确认是否已提交')
  await visit(`pages/bill/billDetail?id=${id}`)
  await tap('开收据')
  await tap('下一步')
  await tap('直接开收据')
  // Declining must send nothing and say so; the same button then asks again, and only '仍要提交'
  // issues the second receipt.
  await page.getByRole('button', { name: '暂不提交' }).click()
  await expect(page.locator('.toast')).toHaveText('未再次提交，请先核对记录')
  await tap('直接开收据')
  await page.getByRole('button', { name: '仍要提交' }).click()
  await tap('查看收据')
  await expect(page.locator('body')).toHaveAttribute('data-drawn', /壹万零贰佰零叁元伍分¥10,203.05/)

  await visit('pages/receipt/index')
  await screen.getByText('10,203.05').click()
  await tap('作废收据')
  await fill('invalidComment', '抬头有误')
  await tap('作废')
  await sees('作废原因：抬头有误')
  expect(store.receipts.all().at(-1)!.status).toBe(4)
})
