/*
 * Tests the wallet from the user's side and checks the result against the store's ledger. The
 * helpers from wallet(app) carry a test to the point of confirming a withdrawal. Many tests then
 * inject faults into the back end, so that requests are cut, delayed or lose their replies, and
 * check both what the user is told and that the money has moved just once. Balances are counted in
 * fen while the screens show yuan, so the usual withdrawal of 300 lowers a total by 30,000. Faults
 * are added after the steps that must still succeed.
 */
import { hashPassword } from '../backend/areas/accounts/passwords'
import { sampleTradePassword } from '../backend/areas/wallet/seed'
import { book } from '../backend/areas/wallet/ledger'
import { amountsOf } from '../backend/areas/wallet/state'
import type { Fault } from '../backend/faults'
import { BelongType, FreeCase, TransactionStatus } from '../src/areas/wallet/codes'
import { BOOKKEEPER, expect, test, told, type App } from './app'

const CONFIRM = '/wallet/biz/transaction_confirm'
const APPLY = '/wallet/biz/withdraw_apply'
const STATUS = '/wallet/isc/biz/get_transaction_status'

// Nothing can be withdrawn at night.
test.beforeEach(({ page }) => page.addInitScript(() => (Date.prototype.getUTCHours = () => 12)))

/**
 * Gathers the actions that the tests share, bound to one app. They look up the page and the store
 * when called, so they may be taken apart freely at the start of a test.
 */
function wallet({ page, screen, store, visit }: App) {
  // Takes the last match, as several buttons on the screen may bear the same name. With a pattern
  // as the name, exact has no effect.
  const tap = (name: string | RegExp) => screen.getByRole('button', { name, exact: true }).last().click()
  return {
    tap,
    // Matches the end of data-field after a space, so only the field's own name has to be given.
    fill: (field: string, text: string) => screen.locator(`[data-field$=" ${field}"] input`).fill(text),
    sees: (text: string | RegExp) => expect(page.getByText(text).filter({ visible: true }).last()).toBeVisible(),
    // Read from the store and not from the page, so it tells what was really booked, whatever the
    // screen says.
    total: (id: string) => amountsOf(store, [{ id }]).allAmount,
    async enterCode() {
      // Counted before the tap, so the wait below ends with a new message and not with an old one.
      const sent = store.outbox.length
      await tap('获取验证码')
      await expect.poll(() => store.outbox.length).toBeGreaterThan(sent)
      await told(page, /短信发送成功|验证码获取成功/)
      await screen.getByPlaceholder('请输入验证码').fill(/验证码 (\d{6})/.exec(store.outbox.at(-1)!.text)![1]!)
    },
    // Goes from the wallet's page to the page that confirms, having entered 300 yuan. Nothing is
    // submitted yet, so a test can still add its faults.
    async beginWithdrawal(id: string) {
      await visit(`pages/wallet/index?accountId=${id}`)
      await tap('提现')
      await screen.getByPlaceholder(/可提现/).fill('300')
      await tap('下一步')
    },
    /** Not by position: the page is there while its screen still slides in. */
    async atProvider(name: string, says: string) {
      const provider = screen.frameLocator('iframe')
      const button = provider.getByRole('button', { name })
      // The button can be there before the provider's script has given it a handler, and a click
      // would then be lost.
      await expect.poll(() => button.evaluate(element => (element as HTMLElement).onclick !== null)).toBe(true)
      // Sent straight to the element, as an ordinary click would first wait for it to stand still.
      await button.dispatchEvent('click')
      await expect(provider.getByText(says)).toBeVisible()
      // This button is the app's own, outside the frame.
      await tap('返回')
    },
    async fromMenu(name: string) {
      await tap('钱包设置')
      await tap(name)
    },
  }
}

test('a wallet is opened, gets a card and money, and pays it out to the fen', async ({ app }) => {
  // Triples the time limit, as this one test goes through opening, recharging, withdrawing and
  // transferring.
  test.slow()
  const { page, screen, store } = app
  const { tap, sees, fill, total, enterCode, fromMenu, atProvider } = wallet(app)
  await app.signIn()
  await app.visit('pages/wallet/index')
  await tap('开通钱包')
  await fill('idCardNo', '11010519491231002X')
  for (const side of ['身份证人像面', '身份证国徽面']) {
    // Awaited only after the click, but set up before it, or the event could be missed.
    const chooser = page.waitForEvent('filechooser')
    await screen.getByRole('group', { name: side }).getByRole('button').click()
    // A screenshot serves as the picture, as it is a real PNG and needs no file on disk.
    await (await chooser).setFiles({ name: 'card.png', mimeType: 'image/png', buffer: await page.screenshot() })
  }
  // Taps again until the next page shows. Each try gives it two seconds.
  await expect(async () => {
    await tap('提交')
    await expect(screen.getByText('此钱包账户还未绑定手机号')).toBeVisible({ timeout: 2000 })
  }).toPass()
  await enterCode()
  await tap('确定绑定')
  // The account just opened is the last in the table. Its id isn't known to the test otherwise.
  const { id, alias } = store.wallet.accounts.all().at(-1)!
  await expect(screen.getByRole('button', { name: '选择钱包' })).toHaveText(alias)

  await fromMenu('银行卡管理')
  await tap('绑定银行卡')
  await screen.getByPlaceholder('请输入手机号').fill('13800000001')
  await fill('bankCardNo', '6225885710230001')
  await fill('branchBankName', '西湖支行')
  await tap('确定绑定')
  await sees('招商银行（0001）')
  await tap('返回')

  await tap('充值')
  await screen.getByPlaceholder('请输入充值金额').fill('1000')
  // The fee of 3.80 is paid on top: 1,003.80 leaves the payer, and the wallet receives the full
  // 1,000.00, or 100,000 fen.
  await sees('合计：1,003.80元')
  await tap(/微信支付/)
  // The cashier opens as a page of its own, so it is the context that reports it. The wait has to
  // be set up before the tap.
  const cashier = page.context().waitForEvent('page')
  await tap('确认充值')
  await (await cashier).getByRole('button', { name: '确认支付' }).click()
  await expect.poll(() => total(id)).toBe(100_000)
  await (await cashier).close()
  await page.bringToFront()
  // Tells the app by hand that it is in view again, as on a return from the cashier. The new
  // balance must show after that.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(screen.locator('.total')).toContainText('1,000.00')

  await tap('提现')
  await screen.getByPlaceholder(/可提现/).fill('300')
  await tap(/快速提现/)
  await tap('下一步')
  await tap('去签署')
  await atProvider('同意并签署', '签署成功')
  await tap('下一步')
  // The fast withdrawal costs 1.80, which comes out of the wallet: 1,000.00 - 300.00 - 1.80 =
  // 698.20, the sum offered for the transfer below.
  await sees('1.80元')
  await enterCode()
  await tap('确认信息并提现')
  await sees('预计2小时内到账，实际以银行入账时间为准')
  await tap('返回钱包首页')

  // Noted just before the transfer, as the seeded wallet already holds money.
  const before = total('w-petty')
  await tap('转账')
  await screen.getByText('指定钱包账户').click()
  await tap(/维修备用金/)
  await screen.getByPlaceholder('可转账 698.20 元').fill('200')
  await tap('下一步')
  await enterCode()
  await tap('确认信息并转账')
  await tap('返回钱包首页')
  // 698.20 - 200.00 = 498.20, so the transfer itself is free of charge.
  await expect(screen.locator('.total')).toContainText('498.20')
  expect(total('w-petty')).toBe(before + 20_000)

  await fromMenu('交易流水')
  // Money in, money out and the difference: 300.00 + 1.80 + 200.00 = 501.80, and 1,000.00 - 501.80
  // = 498.20.
  await expect(screen.locator('.figures dd')).toHaveText(['+1,000.00', '-501.80', '+498.20'])
  await screen.getByRole('radio', { name: '按月汇总' }).click()
  await screen.getByText('3笔').click()
  // Newest first. The withdrawal and its fee make one entry of 301.80, which is why there are
  // three entries and not four.
  await expect(screen.locator('article .amount')).toHaveText(['-200.00', '-301.80', '+1,000.00'])
})

/**
 * What can go wrong with the confirmation, what the user must then read, and the button that leads
 * on. Without a button the app has to find out by itself how the withdrawal ended. The last entry
 * is used by a later test too.
 */
const faults: Record<string, { faults: Fault[]; says: string; button?: string }> = {
  'no answer': { faults: [{ path: CONFIRM, cut: true }], says: '交易尚未完成', button: '确认信息并提现' },
  'a broken service': {
    faults: [{ path: CONFIRM, reply: { code: '500' } }],
    says: '交易尚未完成',
    button: '确认信息并提现',
  },
  'a lost reply': { faults: [{ path: CONFIRM, times: 1, loseReply: true }], says: '预计24小时内到账' },
  'a lost reply and no status': {
    faults: [
      { path: CONFIRM, loseReply: true },
      { path: STATUS, cut: true },
    ],
    says: '暂时无法确认交易结果',
    button: '查询交易结果',
  },
}
for (const [name, { faults: met, says, button }] of Object.entries(faults)) {
  test(`a withdrawal moves the money once after ${name}`, async ({ app }) => {
    const { tap, sees, total, enterCode, beginWithdrawal } = wallet(app)
    const before = total('w-main')
    await app.signIn()
    await beginWithdrawal('w-main')
    await enterCode()
    // Added after the code has been entered, so that only the confirmation and what follows meet
    // them.
    for (const fault of met) app.store.faults.add(fault)
    await tap('确认信息并提现')
    await sees(says)
    // Cleared before the button is tapped, so the second attempt gets through.
    app.store.faults.clear()
    if (button) await tap(button)
    await sees('返回钱包首页')
    // The end has been shown by now, so a second payment from the repeated attempt would appear
    // here as 60,000 fen less.
    expect(total('w-main')).toBe(before - 30_000)
  })
}

test('whoever leaves a withdrawal that is being confirmed is kept from making it again until it has ended', async ({
  app,
}) => {
  const { page, store } = app
  const { tap, sees, total, enterCode, beginWithdrawal } = wallet(app)
  const before = total('w-main')
  // A locator is looked up anew at each use, so it can be defined before the notice exists.
  const underWay = page.getByText('「青禾公寓总账户」提现300元尚未确认完成，请勿重复提交。')
  await app.signIn()
  await beginWithdrawal('w-main')
  await enterCode()
  // Holds the confirmation back for five seconds, long enough to leave the page while it is under
  // way.
  store.faults.add({ path: CONFIRM, times: 1, delay: 5000 })
  await tap('确认信息并提现')
  await tap('返回')
  await sees('正在提交，请稍候')
  // The first tap only brought the request to wait. The second one leaves.
  await tap('返回')
  await expect(underWay).toBeVisible()
  // Allows ten seconds, more than the five by which the reply is delayed.
  await expect(underWay).toBeHidden({ timeout: 10_000 })
  await sees('「青禾公寓总账户」提现300元已成功，请勿重复提交。')
  expect(total('w-main')).toBe(before - 30_000)
})

test('whoever leaves a withdrawal of which nobody can tell is warned, and told as soon as somebody can', async ({
  app,
}) => {
  const { tap, sees, total, enterCode, beginWithdrawal } = wallet(app)
  const before = total('w-main')
  await app.signIn()
  await beginWithdrawal('w-main')
  await enterCode()
  // The confirmation arrives but its reply is lost, and the status can't be asked for either. So
  // the money has moved while the app can't know it.
  for (const fault of faults['a lost reply and no status']!.faults) app.store.faults.add(fault)
  await tap('确认信息并提现')
  await sees('暂时无法确认交易结果')
  await tap('返回')
  await sees('「青禾公寓总账户」提现300元尚未确认完成，请勿重复提交。')
  app.store.faults.clear()
  // Nothing is tapped or reloaded after the faults are cleared. The app must ask again of its own
  // accord.
  await sees('「青禾公寓总账户」提现300元已成功，请勿重复提交。')
  expect(total('w-main')).toBe(before - 30_000)
})

test('whoever has read that a withdrawal is being confirmed hears no more of it until it has failed', async ({
  app,
}) => {
  const { page, store } = app
  const { tap, sees, enterCode, beginWithdrawal } = wallet(app)
  const { running, failed } = TransactionStatus
  // Makes the back end report a given status, whatever has really become of the withdrawal.
  const standsAt = (data: number) => store.faults.add({ path: STATUS, reply: { code: '200', data } })
  await app.signIn()
  await beginWithdrawal('w-main')
  await enterCode()
  store.faults.add({ path: CONFIRM, cut: true })
  standsAt(running)
  await tap('确认信息并提现')
  await sees('交易尚未完成')
  await tap('返回')
  // Acknowledges the notice. From here on, a withdrawal still running must not be mentioned again.
  await tap('我知道了')
  // Set up before the reload, so that the answer can't slip by.
  const isAsked = page.waitForResponse(`**${STATUS}`)
  await page.reload()
  await isAsked
  await sees('提现方式')
  // An absence proves something only once the status has been answered and the page is drawn,
  // hence the two waits before it.
  await expect(page.getByText('正在确认交易结果')).toHaveCount(0)
  // A failure is news even to someone who has acknowledged the notice, so it must be told.
  standsAt(failed)
  await app.visit('pages/wallet/index')
  await sees('「青禾公寓总账户」提现300元未成功，资金未转出。')
})

test('a withdrawal that ends while its payer works for another company is told once', async ({ app }) => {
  const { page, screen } = app
  const { tap, sees, enterCode, beginWithdrawal } = wallet(app)
  // The notes on payments without a known end are kept in the browser's local storage, where they
  // outlast a change of company.
  const notes = () => page.evaluate(() => localStorage.getItem('device.unsettledPayments'))
  await app.signIn()
  await beginWithdrawal('w-main')
  await enterCode()
  // A placeholder until the promise below is made. Its executor runs at once and puts the real
  // resolve in its place.
  let answer = () => {}
  const answered = new Promise<void>(resolve => (answer = resolve))
  // Holds the confirmation until answer is called, so that the test and not a timer decides when
  // the withdrawal ends.
  await page.route(`**${CONFIRM}`, route => answered.then(() => route.continue()))
  await tap('确认信息并提现')
  await tap('返回')
  await sees('正在提交，请稍候')
  await tap('返回')
  await tap('我知道了')
  await app.follow('pages/mine/other-companies')
  await screen.getByText('栖木公寓').click()
  await app.agree()
  await sees('切换成功')
  // The note must still be there after the change of company, or nothing would be left to report
  // on.
  expect(await notes()).toContain('提现300元')
  answer()
  await sees('「青禾公寓总账户」提现300元已成功，请勿重复提交。')
  // An empty list means that the note went when the outcome was told, so it can't be told a second
  // time.
  expect(await notes()).toBe('[]')
})

test('a withdrawal without a code is made once, offline, tapped twice and with its reply lost', async ({ app }) => {
  const { page, screen, store } = app
  const { tap, sees, total, beginWithdrawal } = wallet(app)
  const before = total('w-petty')
  await app.signIn()
  await beginWithdrawal('w-petty')
  await sees('已成功开启免验证提现，无需验证')
  // Nothing leaves the device now, so the app can speak of a network error and offer the same
  // button again.
  await page.context().setOffline(true)
  await tap('确认信息并提现')
  await sees('网络错误')
  await page.context().setOffline(false)
  // This time the app is online and can't tell whether the request took effect, so it has to say
  // that the result is unknown.
  store.faults.add({ path: APPLY, cut: true })
  await tap('确认信息并提现')
  await sees('暂时无法确认交易结果')
  // Another payment of the same amount says nothing about this one.
  const { tenantId } = store.wallet.accounts.get('w-petty')!
  // A colleague's transfer of 300 yuan appears in the list just as the withdrawal would. The app
  // may not take it as proof that the withdrawal went through.
  book(store, { tenantId, type: BelongType.transfer, payerId: 'w-petty', amount: 30_000, summary: '同事付款' })
  await tap('查看交易流水')
  await sees('-300.00')
  await tap('返回')
  await sees('仅当交易流水中没有这笔交易时，才可重新发起')
  store.faults.clear()
  // The delay keeps the first request under way while the second click of the double click
  // arrives.
  store.faults.add({ path: APPLY, delay: 300, loseReply: true })
  await screen.getByRole('button', { name: '确认信息并提现' }).dblclick()
  await sees('暂时无法确认交易结果')
  // 30,000 for the colleague's transfer and 30,000 for one withdrawal. A double click that counted
  // twice would make it 90,000.
  expect(total('w-petty')).toBe(before - 60_000)
})

test('a wallet that was closed counts as closed though its reply was lost', async ({ app }) => {
  const { tap, sees, enterCode } = wallet(app)
  await app.signIn()
  await app.visit('pages/wallet/logout?id=w-chengdu')
  await enterCode()
  // The wallet does get closed and only the reply is lost, so the app has to find out the state
  // before it can report success.
  app.store.faults.add({ path: '/wallet/wa/cancellation', times: 1, loseReply: true })
  await tap('确定注销')
  await sees('钱包注销成功')
})

test('after a reload or a lost session the user is told that nobody knows how the withdrawal has ended', async ({
  app,
}) => {
  const { page, store } = app
  const { tap, sees, total, beginWithdrawal } = wallet(app)
  const before = total('w-petty')
  await app.signIn()
  await beginWithdrawal('w-petty')
  // Sends the request on but never hands the reply to the page, which therefore goes on waiting.
  await page.route(`**${APPLY}`, route => void route.fetch(), { times: 1 })
  await tap('确认信息并提现')
  // The reload must come after the money has moved. Otherwise it might break off the request
  // itself.
  await expect.poll(() => total('w-petty')).toBe(before - 30_000)
  await page.reload()
  // The pattern leaves room for the time of submission, which differs with each run.
  await sees(/「维修备用金」提现300元（.*提交）未收到结果/)
  await tap('查看交易流水')
  await sees('-300.00')

  await beginWithdrawal('w-petty')
  // Here the session ends as the withdrawal is submitted. The request is answered with 401, and
  // the app must lead to the login.
  store.faults.add({ path: APPLY, times: 1, reply: { code: '401' } })
  await tap('确认信息并提现')
  await expect(page).toHaveURL(/login/)
  await app.signIn()
  await app.visit('pages/wallet/index')
  await sees(/「维修备用金」提现300元（.*提交）未收到结果/)
  // Still only the first withdrawal's 30,000, as the second was turned away with the 401.
  expect(total('w-petty')).toBe(before - 30_000)
})

test('a payment on the provider’s page can be given up, and made anew', async ({ app }) => {
  const { screen } = app
  const { tap, sees, total, enterCode, beginWithdrawal, atProvider } = wallet(app)
  const before = total('w-owners')
  const provider = screen.frameLocator('iframe')
  await app.signIn()
  await beginWithdrawal('w-owners')
  await enterCode()
  await tap('确认信息并提现')
  await atProvider('取消支付', '已取消支付')
  await sees('交易未成功，资金未转出')
  // After the cancelled attempt a new code is asked for and entered before the withdrawal is
  // confirmed again.
  await enterCode()
  await tap('确认信息并提现')
  // Only paying needs the trade password. Giving up above did without it.
  await provider.getByLabel('交易密码').fill(sampleTradePassword)
  await atProvider('确认支付', '支付成功')
  await sees('今日交易')
  expect(total('w-owners')).toBe(before - 30_000)
})

test('the code for a withdrawal at 易宝支付 goes to the owner', async ({ app }) => {
  const { tap, sees, total, enterCode, beginWithdrawal } = wallet(app)
  const before = total('w-river')
  // Set in the store before signing in, so the pages opened later work with it. A code is still
  // asked for in this withdrawal.
  app.store.wallet.accounts.get('w-river')!.setting.withdrawPwdFreeVerifyList = [FreeCase.enterpriseToCard]
  await app.signIn()
  await beginWithdrawal('w-river')
  await enterCode()
  await tap('确认信息并提现')
  await sees('返回钱包首页')
  expect(total('w-river')).toBe(before - 30_000)
})

test('several cards are paid with one code, and none is called wrong when its bank could not be asked for', async ({
  app,
}) => {
  const { screen, store } = app
  const { tap, sees, total, enterCode } = wallet(app)
  const before = total('w-river')
  await app.signIn()
  await app.visit('pages/wallet/index?accountId=w-river')
  await tap('转账')
  await tap(/付款到银行卡/)
  await tap('添加更多收款方')
  // Cut before a card number is entered, so the bank of neither card can be looked up.
  store.faults.add({ path: '/basic/isc/common/get_bank_name_code', cut: true })
  // Fills two rows with the same name and card, and with amounts of 0.1 and 0.2.
  for (const [index, amount] of ['0.1', '0.2'].entries()) {
    await screen.getByPlaceholder('请输入姓名').nth(index).fill('顾晨')
    await screen.getByPlaceholder('收款卡号').nth(index).fill('6225885710230001')
    await screen.getByPlaceholder('请输入付款金额').nth(index).fill(amount)
  }
  // His own card, under a name that came later.
  await screen.getByPlaceholder('请输入姓名').first().fill('顾明')
  await tap('下一步')
  await sees('收款账号 尾号0001 是在「顾晨」名下填写的')
  await tap('是顾明的，保留')
  await sees('未能查询收款银行')
  // With the service back, returning to the form and going on again gives the lookup another
  // chance.
  store.faults.clear()
  await tap('返回核对')
  await tap('下一步')
  // In floating point 0.1 + 0.2 gives 0.30000000000000004, so the exact text shows that the sum is
  // worked out properly.
  await sees('共计 2 笔，合计 0.3 元')
  await enterCode()
  await tap('确认信息并转账')
  await sees('预计 2 小时内到达对方账户')
  // 0.3 yuan is 30 fen, and both payments went out on the one code.
  expect(total('w-river')).toBe(before - 30)
})

test('payments to cards that are taken up again after the session has ended are held to what the wallet has', async ({
  app,
}) => {
  const { screen, store, signIn, follow } = app
  const { tap } = wallet(app)
  const names = screen.getByPlaceholder('请输入姓名')
  await signIn()
  await follow('pages/wallet/transferPreyee?id=w-river')
  await tap('添加更多收款方')
  // The amounts stay empty here and are entered only after the second sign-in.
  for (const index of [0, 1]) {
    await names.nth(index).fill('顾晨')
    await screen.getByPlaceholder('收款卡号').nth(index).fill('6225885710230001')
  }
  // The next request for the employee's own data ends the session. Opening another page sets it
  // off.
  store.faults.add({ path: '/basic/employee/me', times: 1, reply: { code: '401' } })
  await follow('pages/mine/myEnterprise')
  await signIn()
  await follow('pages/wallet/transferPreyee?id=w-river')
  // Both rows must have outlived the lost session, and only then are the amounts filled in.
  await expect(names).toHaveCount(2)
  // Each row asks for 30,000 yuan, 60,000 together. The limit applies to the sum.
  for (const index of [0, 1]) await screen.getByPlaceholder('请输入付款金额').nth(index).fill('30000')
  await tap('下一步')
  await told(app.page, /总转账金额不能超过/)
})

test('an employee is offered only what has been granted', async ({ app }) => {
  const { screen } = app
  const { sees } = wallet(app)
  await app.signIn(BOOKKEEPER)
  await app.visit('pages/wallet/index')
  // With an array the whole list is compared, so a second operation would fail the test.
  await expect(screen.locator('.operation')).toHaveText(['转账'])
  // Opening the address directly goes round the missing button, and the page itself must refuse.
  await app.visit('pages/wallet/withdrawPre?id=w-main')
  await sees('当前钱包暂不支持该操作')
})

test('a manager confirms by scanning on a new device, and is told when the reply is lost that it may have paid', async ({
  app,
}) => {
  const { page, screen, store } = app
  const { tap, sees, total, enterCode, beginWithdrawal } = wallet(app)
  const before = total('w-shanghai')
  // The scan ends with the safe password, so the account needs one before the test starts.
  store.accounts.accounts[0]!.safePassword = hashPassword('246810')
  await app.signIn()
  await beginWithdrawal('w-shanghai')
  await enterCode()
  await app.visit('pages/index/home')
  await screen.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  await tap('扫码')
  // The message before the last holds the WA_ text. The last one brought the digits that enterCode
  // has typed.
  await page.getByPlaceholder('输入二维码或条形码的内容').fill(/WA_\w+/.exec(store.outbox.at(-2)!.text)![0])
  await tap('确定')
  await enterCode()
  await tap('确定')
  // The password is entered on the keys shown on the screen, one digit at a time.
  const type = async (password: string) => {
    for (const digit of password) await screen.getByRole('button', { name: digit, exact: true }).tap()
  }
  await type('111111')
  await sees('安全密码错误')
  // Added only after the wrong password has been refused, so that this refusal still reaches the
  // page.
  store.faults.add({ path: '/wallet/biz/withdraw_scan_affirm', loseReply: true })
  await type('246810')
  await sees(/可能已确认成功/)
  // The payment went through although the page could only say that it may have.
  expect(total('w-shanghai')).toBe(before - 30_000)
})
