import type { Route } from '@playwright/test'
import type { Fault } from '../backend/faults'
import { HouseType } from '../src/areas/houses/codes'
import { sampleStaff } from '../backend/areas/approvals/seed'
import { collectBill } from '../backend/areas/bills/bills'
import { payerOf, stateOf } from '../backend/areas/bills/state'
import { grantCoupon } from '../backend/areas/coupons/actions'
import { placeOf } from '../backend/areas/houses/whereabouts'
import { act } from '../backend/areas/outside/pages'
import { customerOf } from '../backend/areas/people/customers'
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { ADMINISTRATOR, AGENT, BOOKKEEPER, expect, giveUpEarly, test, type App } from './app'
import { formOf } from './forms'

/** The sample bills of the tenant in h2 that were entered by hand. */
const sample = ({ store }: App, name: string) => store.bills.all().findLast(bill => bill.empId && bill.name === name)!
const tenantIn = ({ store }: App, roomId: string) => customerOf(store, currentContract(store, roomId)!).name
const button = ({ screen }: App, name: string | RegExp) => screen.getByRole('button', { name, exact: true })
const field = ({ screen }: App, label: string) => screen.locator('.form-field', { hasText: label })
const told = (app: App, text: string) => formOf(app).told(text)
const head = ({ screen }: App) => screen.locator('.amount-head')

async function openBill(app: App, name: string, phone = ADMINISTRATOR) {
  await app.signIn(phone)
  await app.visit(`pages/bill/billDetail?id=${sample(app, name).id}`)
  await expect(head(app)).toBeVisible()
}

async function more(app: App, name: string) {
  await button(app, '更多').click()
  await button(app, name).click()
}

async function giveReason(app: App, reason: string) {
  await app.screen.locator('.van-popup textarea').fill(reason)
  await app.screen.locator('.van-popup .confirm').click()
}

async function addLine(app: App, subject: string, yuan: string, direction = '收入') {
  await button(app, '添加费用').click()
  await app.screen.getByRole('radio', { name: direction }).click()
  await field(app, '费用科目').click()
  await button(app, subject).click()
  await button(app, '确认').click()
  await field(app, '金额').locator('input').fill(yuan)
  await button(app, /保存|确定/).click()
  await expect(app.screen.locator('.fee-line', { hasText: subject })).toBeVisible()
}

test('a bill is added, collected in two halves, and open again once a flow is void', async ({ app }) => {
  const { screen } = app
  await app.signIn(BOOKKEEPER)
  await app.visit('pages/bill/index')
  await expect(screen.locator('.bill').first()).toBeVisible()
  await button(app, '新增').click()
  await button(app, '保存').click()
  await told(app, '请输入租客信息！')
  await field(app, '租客信息').click()
  await screen.locator('textarea').fill(tenantIn(app, 'h2'))
  await expect(screen.locator('li button').first()).toBeVisible()
  await button(app, '返回').click()
  await expect(field(app, '租客信息'), 'who was only looked for isn’t billed').not.toContainText(tenantIn(app, 'h2'))
  await field(app, '租客信息').click()
  await screen.locator('textarea').fill(tenantIn(app, 'h2'))
  await screen.locator('li button').first().click()
  await field(app, '租客信息').click()
  await button(app, '确定').click()
  await expect(field(app, '租客信息'), 'a search left as it was keeps the contract').toContainText('(20')
  await addLine(app, '停车费', '300')
  await button(app, '保存').click()
  await told(app, '添加账单成功')

  await screen.getByRole('searchbox').fill(sample(app, '停车费').number)
  await expect(screen.locator('.bill')).toHaveCount(1)
  await screen.locator('.bill').click()
  await button(app, '收款').click()
  await field(app, '本次实收').locator('input').fill('150')
  await button(app, '保存').click()
  await expect(head(app)).toContainText('待收(元)150.00')
  await button(app, '收款').click()
  await expect(field(app, '支付途径')).toContainText(/现金|支付宝/)
  await button(app, '保存').click()
  await expect(head(app)).toContainText('已结算')

  await screen.getByRole('tab', { name: '收付流水(2)' }).click()
  await button(app, '作废流水').first().click()
  await giveReason(app, '重复登记')
  await expect(head(app)).toContainText('待收(元)150.00')
  await screen.getByRole('tab', { name: '操作日志' }).click()
  await expect(screen.getByText('作废原因：重复登记')).toBeVisible()
  await button(app, '返回').click()
  await expect(screen.locator('.bill strong')).toHaveText('150.00')
  await expect(screen.locator('.amounts').first()).toContainText('待收150.00')
})

test('a contract that is declared void behind one of its bills takes the others from the list, too', async ({
  app,
}) => {
  const { page, screen, store } = app
  await app.signIn()
  await app.visit('pages/bill/index')
  await screen.getByRole('searchbox').fill(customerOf(store, currentContract(store, 'h6')!).phone)
  await expect(screen.locator('.bill')).toHaveCount(4)
  await screen.locator('.bill').first().click()
  await screen.getByText('账单所属').click()
  await more(app, '作废')
  await screen.getByPlaceholder('请输入作废原因').fill('签错了房间')
  await button(app, '确认作废').click()
  await told(app, '作废成功')
  await expect(head(app)).toBeVisible()
  await page.goBack()
  await expect(screen.getByText('暂无数据')).toBeVisible()
})

test('a bill advanced for a former tenant stays theirs, whatever becomes of its lines and of the session', async ({
  app,
}) => {
  const { screen, store } = app
  const path = 'pages/bill/addBill?type=billFul'
  const present = currentContract(store, 'h7')!
  const former = store.tenantContracts.by('room', 'h7').find(({ id }) => id !== present.id)!
  const { name } = customerOf(store, former)
  await app.signIn()
  await app.visit(path)
  await screen.getByRole('radio', { name: '房源' }).click()
  await field(app, '房源地址').click()
  await screen.locator('textarea').fill(placeOf(store, 'h7').fullAddress)
  await screen.locator('li button').first().click()
  await addLine(app, '停车费', '321.45', '支出')
  await screen.locator('[data-field$=" payerName"] input').fill('维修公司')
  await field(app, '代他人付款').getByRole('switch').click()
  await expect(field(app, '租客信息')).toContainText(tenantIn(app, 'h7'))
  await field(app, '租客信息').click()
  await screen.getByRole('button', { name }).click()
  for (const isSettled of [true, false]) {
    await screen.locator('.fee-line').click()
    await field(app, '本次结清').getByRole('switch').click()
    await button(app, /保存|确定/).click()
    await expect(field(app, '代他人付款')).toHaveCount(isSettled ? 0 : 1)
  }
  await expect(field(app, '租客信息')).toContainText(name)
  store.faults.add({ path: '/app2b/bill/add', times: 1, reply: { code: '401' } })
  await button(app, '保存').click()
  await app.signIn()
  await app.follow(path)
  await expect(field(app, '租客信息')).toContainText(name)
  await button(app, '保存').click()
  await told(app, '添加账单成功')
  expect(store.bills.by('source', former.id).at(-1)!.lines[0]!.money).toBe(32_145)
})

test('a bill just collected offers nothing before its new state has come', async ({ app }) => {
  await openBill(app, '水费、电费')
  await button(app, '收款').click()
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  await app.page.route('**/bill/biz_view', async route => {
    await held
    await route.continue()
  })
  // Some gateways answer with nothing but the code.
  await app.page.route('**/bill/handle', async route => {
    await route.fetch()
    await route.fulfill({ json: { code: '200' } })
  })
  await button(app, '保存').click()
  await told(app, '处理成功')
  await expect(button(app, '收款')).toBeHidden()
  answer()
  await expect(head(app)).toContainText('已结算')
})

test('a flow is entered into the books', async ({ app }) => {
  const { screen, store } = app
  await openBill(app, '水费、电费')
  await button(app, '收款').click()
  await screen.getByRole('button', { name: /关联钱包已收流水/ }).click()
  await screen.getByRole('checkbox').click()
  store.faults.add({ path: '/app2b/bill/relate_wallet_flow', times: 1, loseReply: true })
  await button(app, '关联流水').click()
  await expect(head(app)).toContainText('已结算')
  await app.visit('pages/bill/billwater/index')
  await screen.locator('.flow', { hasText: '+262.00' }).click()
  await screen.getByRole('tab', { name: '入账信息' }).click()
  await button(app, '确认入账').click()
  await field(app, '所属门店部门').click()
  await screen.locator('.van-popup').getByText('青禾').first().click()
  await screen.locator('.van-popup .confirm').click()
  await button(app, '确认').first().click()
  await expect(head(app)).toContainText('已入账')
  await screen.getByRole('tab', { name: '流水详情' }).click()
  await button(app, '查看所属账单').click()
  await expect(head(app)).toContainText('已结算')
  await button(app, '返回').click()
  await expect(head(app)).toContainText('已入账')
  expect(store.billFlows.by('bill', sample(app, '水费、电费').id)[0]!.entry).toBeDefined()
})

test('the parts of a split add up, and are merged again, also where a reply is lost', async ({ app }) => {
  const { screen, store } = app
  await openBill(app, '水费、电费')
  const { id } = sample(app, '水费、电费')
  await more(app, '账单拆分')
  await field(app, '电费').locator('input').first().fill('999')
  await told(app, '本期最大值不能大于213.4')
  store.bills.get(id)!.updateTime += 5000
  await button(app, '保存').click()
  await expect(screen.getByText('账单已变更')).toBeVisible()
  await app.agree()
  await field(app, '电费').locator('input').first().fill('13.4')
  await screen.getByText('其他费用').click()
  await expect(field(app, '电费').locator('input').last()).toHaveValue('200')
  await button(app, '保存').click()
  await expect(head(app)).toContainText('(1/2)')
  const totals = ['水费、电费(1/2)', '水费、电费(2/2)'].map(name => stateOf(store, sample(app, name)).total)
  expect(totals[0]! + totals[1]!).toBe(26_200)

  await more(app, '账单合并')
  await screen.locator('.tick-row', { hasText: '(2/2)' }).getByRole('checkbox').click()
  await button(app, '下一步').click()
  store.faults.add({ path: '/app2b/bill/combine', times: 1, loseReply: true })
  await button(app, '保存').click()
  await expect(head(app)).toContainText('待收(元)262.00')
  expect(store.bills.get(id)!.lines).toHaveLength(4)

  await more(app, '账单拆分')
  store.faults.add({ path: '/app2b/bill/split', times: 1, loseReply: true })
  await button(app, '保存').click()
  await told(app, '账单已更新，请核对')
  await expect(head(app)).toContainText('(1/2)')
})

test('a locked bill can only be unlocked', async ({ app }) => {
  await openBill(app, '水费、电费')
  await more(app, '锁定')
  await giveReason(app, '金额有争议')
  await expect(app.screen.locator('.operations button')).toHaveText(['解锁'])
  await app.screen.getByRole('tab', { name: '跟进记录' }).first().click()
  await expect(app.screen.getByText('锁定原因：金额有争议')).toBeVisible()
})

test("an agent's void is rejected, asked for again and approved", async ({ app }) => {
  const { page, screen, store } = app
  const { id } = sample(app, '水费、电费')
  async function become(phone: string) {
    await page.evaluate(() => localStorage.clear())
    await app.visit('pages/login/index')
    await openBill(app, '水费、电费', phone)
  }
  // Some gateways tell of the approval in the bill alone.
  await page.route('**/list_biz_audit_instance', route => route.fulfill({ json: { code: '200' } }))
  for (const [decision, state] of [
    ['审批驳回', '待收'],
    ['审批通过', '已作废'],
  ] as const) {
    await become(AGENT)
    await button(app, '作废账单').click()
    await giveReason(app, '抄表有误')
    await told(app, '作废申请已提交')
    await expect(button(app, '收款')).toHaveCount(0)
    await become(ADMINISTRATOR)
    await button(app, decision).click()
    await screen.locator('textarea').fill('已核对')
    await screen.locator('.van-popup .confirm').click()
    await expect(head(app).locator('.tag').last()).toHaveText(state)
    await expect(button(app, decision)).toHaveCount(0)
  }
  expect(store.bills.get(id)!.closed).toBe('void')
})

test('a bill that names no house is tied to one, and edited', async ({ app }) => {
  const { screen, store } = app
  const bill = store.bills.all().find(({ address }) => address)!
  await app.signIn()
  await app.visit(`pages/bill/billDetail?id=${bill.id}`)
  await more(app, '关联房源')
  await screen.locator('textarea').fill(tenantIn(app, 'h2'))
  await screen.locator('li button').first().click()
  await told(app, '关联成功')
  await button(app, '编辑').click()
  await addLine(app, '保洁费', '40', '支出')
  await button(app, '保存').click()
  await expect(head(app)).toContainText('待付(元)300.00')
  expect(bill.roomIds).toEqual(['h2'])
  await button(app, '付款').click()
  await screen.getByRole('radio', { name: '申请付款' }).click()
})

test('bills are added for several tenants at once, and their payers urged', async ({ app }) => {
  const { screen, store } = app
  await app.signIn()
  await app.visit('pages/bill/index')
  await button(app, '新增').click()
  await screen.getByRole('radio', { name: '批量' }).click()
  await field(app, '租客信息').click()
  await screen.getByRole('checkbox').nth(0).click()
  await screen.getByRole('checkbox').nth(1).click()
  await button(app, '确定').click()
  await addLine(app, '停车费', '80')
  await button(app, '保存').click()
  await button(app, '完成').click()
  expect(store.bills.all().filter(bill => bill.name === '停车费')).toHaveLength(2)

  await screen.getByRole('searchbox').fill(tenantIn(app, 'h2'))
  await expect(screen.locator('.bill').first()).toContainText(tenantIn(app, 'h2'))
  await button(app, '批量催收').click()
  await button(app, '选择全部筛选结果').click()
  await button(app, '催收').click()
  await button(app, '确定').click()
  await told(app, '催收成功！')
  expect(sample(app, '水费、电费').urges).toHaveLength(1)
})

test('a refused bill is mended and submitted anew', async ({ app }) => {
  await openBill(app, '维修费', AGENT)
  await expect(head(app)).toContainText('驳回')
  await button(app, '重新提交账单').click()
  await app.screen.locator('.fee-line').click()
  await field(app, '金额').locator('input').fill('280')
  await button(app, '保存').click()
  await expect(app.screen.locator('.fee-line')).toContainText('280.00')
  await button(app, '保存').click()
  await expect(head(app)).toContainText('待收(元)280.00')
  await expect(head(app)).toContainText('审批中')
})

test("a collection with a coupon ends at the shop's terminal", async ({ app }) => {
  const { screen, store } = app
  const [sampleCoupon] = store.heldCoupons.all().filter(({ name }) => name === '乔迁通用券')
  grantCoupon(store, { ...sampleCoupon!, phone: payerOf(store, sample(app, '水费、电费')).payerPhone })
  await openBill(app, '水费、电费')
  await button(app, '收款').click()
  await field(app, '优惠券').click()
  await screen.getByText('乔迁通用券').click()
  await screen
    .locator('.van-popup')
    .getByRole('button', { name: /确[定认]/ })
    .click()
  const received = field(app, '本次实收').locator('input').first()
  await received.fill('40')
  await expect(screen.locator('.sum')).toContainText('202.90')
  await received.fill('48.6')
  await expect(screen.locator('.sum')).toContainText('211.50')
  await field(app, '支付途径').click()
  await button(app, 'POS机').click()
  await button(app, '保存').click()
  const link = await screen.locator('[data-link]').getAttribute('data-link')
  act(store, { key: link!.split('/').at(-1) }, 'pay', {})
  await expect(head(app)).toContainText('已结算')
  await expect(head(app)).toContainText('50.50优惠')
})

test('a bill is waived by the method that stands for it', async ({ app }) => {
  await openBill(app, '水费、电费')
  await more(app, '免收')
  await field(app, '本次免收').locator('input').first().fill('10')
  await button(app, '保存').click()
  await expect(head(app)).toContainText('223.40免收')
})

test("a room's arrears are gone when its bill is paid", async ({ app }) => {
  const { screen, store } = app
  const [bill, ...others] = store.bills
    .all()
    .filter(one => one.source === 'tenantContract' && stateOf(store, one).overdueDays)
    .filter(({ roomIds: [id] }) => store.houses.rooms.get(id)?.home.houseType === HouseType.whole)
  for (const { id: billId } of others) collectBill(store, { billId, empId: sampleStaff.bookkeeper })
  await app.signIn()
  await app.visit(`pages/house/index/whole?houseId=${bill!.roomIds[0]}`)
  await expect(screen.getByText('有欠款')).toBeVisible()
  await screen.getByRole('tab', { name: /账单/ }).first().click()
  await screen
    .locator('.bill', { hasText: /逾期\d+天/ })
    .first()
    .click()
  await button(app, '收款').click()
  await expect(field(app, '支付途径')).toContainText(/现金|支付宝/)
  await screen.locator('[data-field$="paymentNote"] textarea').fill('上门收取')
  await button(app, '保存').click()
  await expect(head(app)).toContainText('已结算')
  await button(app, '返回').click()
  await expect(screen.getByRole('tab', { name: /账单/ }).first()).toBeVisible()
  await expect(screen.getByText('有欠款')).toHaveCount(0)
})

test('sums belong to what is chosen: none while they fail, and right with the next try', async ({ app }) => {
  await app.signIn()
  await app.visit('pages/bill/index')
  const sums = app.screen.locator('.amounts')
  await expect(sums).toContainText(/待收[\d,.]+/)
  for (const path of ['/app2b/bill/page_list', '/app2b/bill/biz_stat_new'])
    app.store.faults.add({ path, times: 1, status: 502 })
  await button(app, '已收').click()
  await expect(sums).toContainText('已收-')
  await button(app, '重新加载').click()
  await expect(sums).toContainText(/已收[\d,.]+/)
})

test('a part of a bill that got no reply is not booked again unasked from a form opened anew', async ({ app }) => {
  await giveUpEarly(app.page)
  const collectTen = async () => {
    await button(app, '收款').click()
    await field(app, '本次实收').locator('input').first().fill('10')
    await expect(field(app, '支付途径')).toContainText(/现金|支付宝/)
    await button(app, '保存').click()
  }
  await openBill(app, '水费、电费')
  const arriveLate = async (route: Route) => {
    await new Promise(done => setTimeout(done, 6000))
    await route.fetch()
  }
  await app.page.route('**/app2b/bill/handle', arriveLate, { times: 1 })
  await collectTen()
  await told(app, '未能确认是否已提交')
  await button(app, '返回').click()
  await app.agree()
  await collectTen()
  await app.page.getByRole('button', { name: '暂不提交' }).click()
  const flows = () => app.store.billFlows.by('bill', sample(app, '水费、电费').id).length
  await expect.poll(flows).toBe(1)
})

test('a form whose save is refused shows what is left of the bill, and keeps what was typed', async ({ app }) => {
  await openBill(app, '水费、电费')
  await button(app, '收款').click()
  await app.screen.locator('textarea').last().fill('已电话确认')
  await expect(field(app, '支付途径')).toContainText(/现金|支付宝/)
  collectBill(app.store, { billId: sample(app, '水费、电费').id, money: 1000, empId: sampleStaff.bookkeeper })
  await button(app, '保存').click()
  await told(app, '不能大于')
  await expect(app.screen.locator('header.head')).toContainText('待收252.00')
  await expect(field(app, '本次实收').locator('input').first()).toHaveValue(/^38.60?$/)
  await expect(app.screen.locator('textarea').last()).toHaveValue('已电话确认')
  await button(app, '保存').click()
  await expect(head(app)).toContainText('已结算')
})

const faults: [name: string, fault: Fault][] = [
  ['a service that fails', { reply: { code: '500', msg: '系统繁忙' } }],
  ['a reply that is lost', { loseReply: true }],
]
for (const [name, fault] of faults) {
  test(`after ${name} a collection is booked once`, async ({ app }) => {
    await openBill(app, '水费、电费')
    await button(app, '收款').click()
    await field(app, '本次实收').locator('input').first().fill('10')
    await expect(field(app, '支付途径')).toContainText(/现金|支付宝/)
    app.store.faults.add({ path: '/app2b/bill/handle', times: 1, ...fault })
    await button(app, '保存').dblclick()
    if (fault.reply) {
      await told(app, '系统繁忙')
      await button(app, '保存').click()
    }
    await expect(head(app)).toContainText('待收(元)38.60')
    expect(app.store.billFlows.by('bill', sample(app, '水费、电费').id)).toHaveLength(1)
  })
}
