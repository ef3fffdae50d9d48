import type { Locator } from '@playwright/test'
import { addTodo } from '../backend/areas/office/todos'
import { applicationStatus } from '../backend/areas/payments/state'
import { amountsOf } from '../backend/areas/wallet/state'
import { TodoStatus } from '../src/areas/office/codes'
import { ApplicationStatus } from '../src/areas/payments/codes'
import { TenantStatus } from '../src/areas/tenantContracts/codes'
import { expect, test, type App } from './app'

const button = ({ screen }: App, name: string) => screen.getByRole('button', { name, exact: true }).last()

/**
 * As a hurried thumb does: both times on the same spot, whatever lies there by then. What has just come into sight waits
 * longer than usual, since a busy machine can take its time for the second tap.
 */
async function tapTwice(target: Locator) {
  const page = target.page()
  await page.evaluate(() => document.documentElement.style.setProperty('--look', '3s'))
  await target.click({ trial: true })
  const { x, y, width, height } = (await target.boundingBox())!
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2)
  await tap()
  await page.waitForTimeout(300)
  await tap()
}

const bookings: Record<
  string,
  { find: (app: App) => Promise<void>; tap: string; book: string; books: (app: App) => number }
> = {
  'collects a bill': {
    async find({ store, visit }) {
      const bill = store.bills.all().findLast(({ empId, name }) => empId && name === '水费、电费')!
      await visit(`pages/bill/billDetail?id=${bill.id}`)
    },
    tap: '收款',
    book: '保存',
    books: ({ store }) => store.billFlows.all().length,
  },
  'applies for a payment again': {
    async find({ store, visit }) {
      const paid = store.paymentApplications.all().find(one => applicationStatus(one) === ApplicationStatus.paid)!
      await visit(`pages/paymentApply/detail?id=${paid.id}`)
    },
    tap: '再次付款',
    book: '提交申请',
    books: ({ store }) => store.paymentApplications.all().length,
  },
  'withdraws money': {
    async find(app) {
      // Nothing can be withdrawn at night.
      await app.page.addInitScript(() => (Date.prototype.getUTCHours = () => 12))
      await app.visit('pages/wallet/index?accountId=w-petty')
      await button(app, '提现').click()
      await app.screen.getByPlaceholder(/可提现/).fill('300')
    },
    tap: '下一步',
    book: '确认信息并提现',
    books: ({ store }) => amountsOf(store, [{ id: 'w-petty' }]).allAmount,
  },
}

for (const [what, { find, tap, book, books }] of Object.entries(bookings)) {
  test(`a double tap never ${what}, and a tap after a look does`, async ({ app }) => {
    await app.page.emulateMedia({ reducedMotion: what === 'withdraws money' ? 'reduce' : null })
    await app.signIn()
    await find(app)
    const before = books(app)
    await tapTwice(button(app, tap))
    await button(app, book).click({ trial: true })
    expect(books(app)).toBe(before)
    await button(app, book).click()
    await expect.poll(() => books(app)).not.toBe(before)
  })
}

test('on a slow line an impatient tap brings no second question', async ({ app }) => {
  const { screen, store } = app
  await app.signIn()
  await app.visit('pages/house/index/whole?houseId=h6')
  await button(app, '退租').click({ trial: true })
  store.faults.add({ delay: 1500 })
  await button(app, '退租').click()
  await button(app, '退租').click({ force: true })
  store.faults.clear()
  await screen.getByRole('button', { name: /^继续退租/ }).click()
  await expect(screen.getByText('选择退租方式')).toBeVisible()
  await expect(screen.getByText('该合同为今天签订')).toBeHidden()
})

test('on a slow line the screen is covered from a tap until what it asks for opens, also where a menu has closed', async ({
  app,
}) => {
  const { page, screen, store } = app
  const cover = page.locator('.loading-mask')
  await app.signIn()
  await app.visit('pages/houseInspection/index')
  await screen.getByRole('tab', { name: '独栋巡检', exact: true }).click()
  await screen.locator('.project .rooms button').first().click()
  store.faults.add({ path: '/app2b/house_centralized/get_house_inspection_config', delay: 6000 })
  await page.getByText('开始巡检', { exact: true }).click()
  await expect(cover).toHaveText('加载中')
  await button(app, '返回').click()
  await expect(cover).toHaveCount(0)
})

const saves: Record<string, { path: string; find: (app: App) => Promise<void>; save: string }> = {
  screen: {
    path: '/users/employee_todo_share/insert',
    find: ({ visit }) => visit('pages/todoShare/addPending'),
    save: '保存',
  },
  sheet: {
    path: '/app2b/house/modify_price',
    async find(app) {
      await app.visit('pages/house/index/whole?houseId=h1')
      await button(app, '修改单价').click()
    },
    save: '确定',
  },
}
for (const [form, { path, find, save }] of Object.entries(saves))
  test(`a ${form} that is being saved takes no correction, which would be lost`, async ({ app }) => {
    const { page, screen } = app
    await app.signIn()
    await find(app)
    const field = screen.locator('textarea, .van-popup input').first()
    await field.fill('4321')
    const sent = page.waitForRequest(`**${path}`)
    let answer = () => {}
    await page.route(`**${path}`, async route => {
      await new Promise<void>(done => (answer = done))
      await route.continue()
    })
    await button(app, save).click()
    await sent
    const { x, y, width, height } = (await field.boundingBox())!
    await page.touchscreen.tap(x + width / 2, y + height / 2)
    await page.keyboard.type('9')
    await expect(field).toHaveValue('4321')
    answer()
    await expect(field).toHaveCount(0)
  })

test('on a slow line no claim is unticked while the sum of all is asked for', async ({ app }) => {
  const { page, screen, store } = app
  await app.signIn()
  await app.visit('pages/reimbursement/index')
  await button(app, '批量同意').click()
  await screen.getByText('全选').click()
  store.faults.add({
    path: '/app2b/reimbursement/filter_and_statistics_reimbursement_operate_by_id_list',
    delay: 4000,
  })
  await button(app, '批量同意').click()
  await expect(page.locator('.loading-mask')).toHaveCount(1)
})

test('a double tap on a card asks once, though the code of the question is slow to come', async ({ app }) => {
  const { page, screen } = app
  await page.route(/MessageBox-.*js/, async route => {
    await new Promise(done => setTimeout(done, 1500))
    await route.continue()
  })
  await app.signIn()
  await page.evaluate(() => {
    const { empId } = JSON.parse(localStorage.getItem('app.employeeObj')!) as { empId: string }
    localStorage.setItem(`app.slideVerify_${empId}`, `${Date.now()}`)
  })
  await app.visit('pages/source/index?type=2')
  await screen.getByRole('button', { name: '抢单' }).first().dblclick({ delay: 30 })
  const question = page.getByText('确定将该线索转为您的私客吗？')
  await expect(question).toBeVisible()
  await expect(question).toHaveCount(1)
})

test('a double tap on the way back leaves one screen', async ({ app }) => {
  const { screen } = app
  await app.signIn()
  await app.visit('pages/bill/index')
  await screen.locator('.bill').first().click()
  await tapTwice(button(app, '返回'))
  await screen.locator('.bill').first().click()
  await expect(screen).toHaveAttribute('data-route', 'pages/bill/billDetail')
})

test('a double tap strikes out one fee, of a quit or of those that are being added', async ({ app }) => {
  const { screen, store } = app
  const { contractId } = store.applications.all().find(({ kind, status }) => kind === 'quit' && status === 1)!
  await app.signIn()
  await app.visit(`pages/contract/tenant/cancelRent?id=${contractId}&initFul=initFul`)
  const removals = screen.getByRole('button', { name: /^删除/ })
  await expect(screen.getByText('费用合计')).toBeVisible()
  const count = await removals.count()
  await removals.first().scrollIntoViewIfNeeded()
  await tapTwice(removals.first())
  await removals.first().click({ trial: true })
  await expect(removals).toHaveCount(count - 1)

  await screen.getByText('添加费用').click()
  await button(app, '继续添加费用').click()
  await button(app, '继续添加费用').click()
  await expect(removals).toHaveCount(3)
  await tapTwice(removals.first())
  await removals.first().click({ trial: true })
  await expect(removals).toHaveCount(2)
})

test('a double tap on a to-do completes no other', async ({ app }) => {
  const { page, screen, store } = app
  const { empId } = store.accounts.employees[0]!
  for (let index = 1; index <= 4; index++) addTodo(store, empId, { content: `待办${index}`, remindWayList: [] })
  const done = () => store.todos.by('employee', empId).filter(({ status }) => status === TodoStatus.done).length
  const dashboardList = [{ code: 'OTHER_CUSTOM_TODO', isShow: true }]
  store.common.settings.set(
    `${empId}/view/view-dashboard-app`,
    JSON.stringify({ id: 'view', componentsData: { dashboardList } }),
  )
  await app.signIn()
  for (const place of ['pages/index/home', 'pages/todoShare/list']) {
    await app.visit(place)
    await page.evaluate(() => document.documentElement.style.setProperty('--look', '3s'))
    const before = done()
    const first = screen.locator('.todo').first()
    const text = await first.innerText()
    const { x, y, width, height } = (await first.getByRole('checkbox').boundingBox())!
    await first.getByRole('checkbox').click()
    await expect(first).not.toHaveText(text)
    await page.touchscreen.tap(x + width / 2, y + height / 2)
    await page.waitForTimeout(300)
    expect(done()).toBe(before + 1)
  }
})

test('a decided approval leaves the list, and a tap on its way decides no other', async ({ app }) => {
  const { page, screen, store } = app
  await app.signIn()
  await app.visit('pages/approve/index')
  await page.evaluate(() => document.documentElement.style.setProperty('--look', '3s'))
  const offers = screen.getByRole('button', { name: '通过', exact: true })
  await offers.first().click()
  const count = await offers.count()
  await button(app, '同意').click({ trial: true })
  store.faults.add({ path: '/app2b/wf/operation/list_my_task', delay: 1000 })
  await button(app, '同意').click()
  await expect(offers).toHaveCount(count - 1)
  const { x, y, width, height } = (await offers.first().boundingBox())!
  await page.touchscreen.tap(x + width / 2, y + height / 2)
  await page.waitForTimeout(300)
  await expect(screen.locator('.overlay')).toHaveCount(0)
  await offers.first().click()
  await expect(screen.getByPlaceholder('请输入审批意见')).toBeVisible()
})

test('a double tap stops an answer, and keeps the conversation', async ({ app }) => {
  const { screen, store } = app
  const reply = { code: '200', data: { traceId: 'endless', isMaxTokensLimit: 0 } }
  store.faults.add({ path: '/message/openai/stream_chat', reply })
  await app.signIn()
  await app.visit('pages/aiChat/chat')
  await screen.getByPlaceholder('您想问点什么呢').fill('在吗')
  await expect.poll(() => store.assistantChats.size).toBe(1)
  await button(app, '发送').click()
  await tapTwice(button(app, '停止输出'))
  await expect(button(app, '新话题')).toBeVisible()
  await expect(screen.getByText('在吗', { exact: true })).toBeVisible()
})

test('a tap above or below the phone of a record opens the record', async ({ app }) => {
  const { page, screen } = app
  await app.signIn()
  for (const line of [-1, 1]) {
    await app.visit('pages/reserve/index')
    const phone = screen.getByRole('button', { name: '拨打电话' }).first()
    await phone.click({ trial: true })
    const { x, y, width, height } = (await phone.boundingBox())!
    await page.touchscreen.tap(x + width / 2, y + height / 2 + line * 25)
    await expect(screen).toHaveAttribute('data-route', 'pages/reserve/detail')
  }
})

const bubbles = {
  业主操作: 'pages/house/detail?houseId=h1',
  查看说明: `pages/contract/tenant/index?type=${TenantStatus.quit}`,
}
for (const [name, path] of Object.entries(bubbles))
  test(`a tap beside the bubble of ${name} closes it and opens nothing, however long it is held`, async ({ app }) => {
    const { page, screen } = app
    const bubble = page.locator('.van-popover').filter({ visible: true })
    await app.signIn()
    await app.visit(path)
    const sign = screen.getByRole('button', { name }).first()
    await sign.click()
    await expect(bubble).toHaveCount(1)
    const { y, height } = (await sign.boundingBox())!
    const finger = await page.context().newCDPSession(page)
    await finger.send('Input.dispatchTouchEvent', {
      type: 'touchStart',
      touchPoints: [{ x: 120, y: y + height / 2 }],
    })
    await page.waitForTimeout(400)
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await expect(bubble).toHaveCount(0)
    await expect(screen).toHaveAttribute('data-route', path.split('?')[0]!)
  })

test('the tap with which a text is left presses what it meets', async ({ app }) => {
  const { page, screen, store } = app
  const { id } = store.workOrders.all().find(({ kind, status }) => kind === 'repair' && status === 2)!
  await page.setViewportSize({ width: 390, height: 620 })
  await app.signIn()
  await app.visit(`pages/workorder/completeClean?kind=repair&id=${id}`)
  await screen.locator('textarea').last().fill('更换阀芯')
  const add = button(app, '添加费用')
  await add.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await add.boundingBox())!
  await page.touchscreen.tap(x + width / 2, y + height / 2)
  await expect(screen).toHaveAttribute('data-route', 'pages/contract/tenant/addExpenseAccount')
})
