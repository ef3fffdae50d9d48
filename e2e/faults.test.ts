import type { Fault } from '../backend/faults'
import { customerOf } from '../backend/areas/people/customers'
import { Brand } from '../src/areas/devices/rules/brands'
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { expect, giveUpEarly, test, type App } from './app'
import { formOf } from './forms'

const PRICE = '/app2b/house/modify_price'
const HOUSE = 'pages/house/index/whole?houseId=h1'

/** Opens the price of h1 and types a new one. */
async function typePrice({ screen, store, signIn, visit }: App) {
  await signIn()
  await visit(HOUSE)
  const before = store.houses.changes.by('room', 'h1').length
  await screen.getByRole('button', { name: '修改单价' }).click()
  const price = screen.locator('.van-popup input')
  await price.fill('4321')
  return {
    price,
    save: screen.getByRole('button', { name: '确定' }),
    records: () => store.houses.changes.by('room', 'h1').length - before,
  }
}

const certain: [name: string, told: string, fault?: Fault][] = [
  ['no connection', '网络错误'],
  ['a service that fails', '系统繁忙', { reply: { code: '500', msg: '系统繁忙' } }],
]
for (const [name, told, fault] of certain) {
  test(`after ${name} the price is still there, and is saved at the next tap`, async ({ app, context }) => {
    const { price, save, records } = await typePrice(app)
    if (fault) app.store.faults.add({ path: PRICE, times: 1, ...fault })
    else await context.setOffline(true)
    await save.click()
    await expect(app.page.getByRole('status')).toHaveText(told)
    await expect(price).toHaveValue('4321')
    await context.setOffline(false)
    await save.click()
    await expect(price).toHaveCount(0)
    expect(records()).toBe(1)
  })
}

test('after a lost reply the house is read anew, and the price is not sent again unasked', async ({ app }) => {
  const { price, save, records } = await typePrice(app)
  app.store.faults.add({ path: PRICE, times: 1, loseReply: true })
  await save.click()
  await expect(app.page.getByRole('status')).toContainText('未能确认是否已提交')
  await expect(app.screen.locator('.head .price')).toContainText('4321')
  await save.click()
  await app.page.getByRole('button', { name: '暂不提交' }).click()
  await expect(price).toHaveValue('4321')
  expect(records()).toBe(1)
})

test('a price that is never answered can be sent again once the user has agreed', async ({ app }) => {
  await giveUpEarly(app.page)
  const { price, save, records } = await typePrice(app)
  await app.page.route(`**${PRICE}`, () => {}, { times: 1 })
  await save.click()
  await expect(app.page.getByRole('status')).toContainText('未能确认是否已提交', { timeout: 8000 })
  await expect(price).toHaveValue('4321')
  await save.click()
  await app.page.getByRole('button', { name: '仍要提交' }).click()
  await expect(price).toHaveCount(0)
  expect(records()).toBe(1)
})

test('a double tap and steps back during the save make one record', async ({ app }) => {
  const { save, records } = await typePrice(app)
  app.store.faults.add({ path: PRICE, delay: 1500 })
  await save.dblclick()
  await app.page.goBack()
  await expect(app.page.getByRole('status')).toHaveText('正在提交，请稍候')
  await expect(app.screen.locator('.head .price')).toContainText('4321')
  expect(records()).toBe(1)
})

test('what was asked for a contract that the user has left opens nothing over the next one', async ({
  app: { page, screen, signIn, visit },
}) => {
  const contracts = screen.locator('.list-card')
  const quit = screen.getByRole('button', { name: '退租', exact: true })
  await signIn()
  await visit('pages/contract/tenant/index')
  await contracts.first().click()
  let goOn = () => {}
  const wait = new Promise<void>(resolve => (goOn = resolve))
  await page.route('**/check_can_break', route => wait.then(() => route.continue()))
  const asked = page.waitForResponse('**/handle_business_exsit_pre_invoicing')
  await quit.click()
  await page.goBack()
  await contracts.nth(1).click()
  await expect(quit).toBeVisible()
  goOn()
  await asked
  await page.evaluate(() => new Promise(resolve => setTimeout(resolve, 300)))
  await expect(page.locator('.van-popup:visible')).toHaveCount(0)
  await quit.click()
  await expect(page.locator('.van-popup:visible')).toHaveCount(1)
})

test('a price typed when the session ended is there again after signing in', async ({ app }) => {
  const { price, save, records } = await typePrice(app)
  app.store.faults.add({ path: PRICE, times: 1, reply: { code: '401' } })
  await save.click()
  app.store.common.settings.set('e138001/tip/app2b-house-view-tip', 'read')
  await app.signIn()
  await app.screen.getByRole('button', { name: '分散式房源' }).first().click()
  const { doorplate } = app.store.houses.rooms.get('h1')!.home
  await app.screen
    .getByRole('button', { name: new RegExp(`^${doorplate} 空置`) })
    .first()
    .click()
  await app.screen.getByRole('button', { name: '修改单价' }).click()
  await expect(price).toHaveValue('4321')
  expect(records()).toBe(0)
})

test('a session that ends under a mask leaves the sign-in free, and the next one its dashboard', async ({ app }) => {
  const { screen, store } = app
  const isDrawn = () => expect(screen.locator('.cards')).toBeVisible()
  await app.signIn()
  await isDrawn()
  store.faults.add({ path: '/bizconfig/biz_custom_view_config/detail', times: 1, reply: { code: '401' } })
  await screen.getByRole('navigation').getByRole('button', { name: '消息' }).click()
  await screen.getByRole('navigation').getByRole('button', { name: '工作台' }).click()
  await app.signIn()
  await isDrawn()

  await app.visit(`pages/bill/billDetail?id=${store.bills.all().findLast(({ empId }) => empId)!.id}`)
  store.faults.add({ path: '/app2b/bill/invalid_check', times: 1, reply: { code: '401' } })
  await screen.getByRole('button', { name: '作废账单' }).click()
  await app.signIn()
})

test('a recharge that a restart cut off is asked about before it goes out again', async ({ app }) => {
  const { page, screen, store } = app
  const meter = store.meters.all().find(({ type, roomId }) => type === 202 && currentContract(store, roomId))!
  Object.assign(meter, { brand: Brand.chaoyi, balance: 20, paymentMode: 1, isCutOff: false, isFailing: false })
  await app.signIn()
  await app.visit(`pages/smart-meter/detail?id=${meter.id}`)
  async function recharge() {
    await screen.getByRole('button', { name: '充值电量' }).click()
    await screen.locator('.form-field', { hasText: '充值金额' }).locator('input').fill('100')
    await expect(screen.getByText('可充电量 125度')).toBeVisible()
    await screen.getByRole('button', { name: '确定充值' }).click()
  }
  const path = '/app2b/sd/electric_meter/charge/charge_amount'
  await page.route(`**${path}`, async route => void (await route.fetch()), { times: 1 })
  await recharge()
  await expect.poll(() => meter.balance).toBe(120)
  await app.visit(`pages/smart-meter/detail?id=${meter.id}`)
  await recharge()
  await page.getByRole('button', { name: '暂不提交' }).click()
  expect(meter.balance).toBe(120)
})

test('an amount that is too large is turned away with a word', async ({ app }) => {
  const { price } = await typePrice(app)
  await price.fill('123456789')
  await expect(app.page.getByRole('status')).toHaveText('不能大于9999999.99')
  await expect(price).toHaveValue('4321')
})

test('a box that is fading takes no second tap', async ({ app: { page, screen, signIn, visit } }) => {
  await signIn()
  await visit('pages/house/index/whole?houseId=h3')
  await screen.getByRole('button', { name: '更多' }).click()
  await screen.getByRole('button', { name: '解锁' }).click()
  let sent = 0
  page.on('request', request => void (request.url().endsWith('/house_pub/lock') && sent++))
  const agree = await screen.getByRole('button', { name: '确认' }).elementHandle()
  await agree!.click()
  await expect(page.getByRole('status')).toHaveText('解锁成功')
  await agree!.dispatchEvent('click')
  await expect(screen.getByText('已锁房')).toHaveCount(0)
  expect(sent).toBe(1)
})

test('a pop-up whose code does not load says so, and comes with its styles at the next try', async ({
  app: { page, screen, signIn, visit },
}) => {
  await signIn()
  await visit(HOUSE)
  const open = screen.getByRole('button', { name: '修改单价' })
  await expect(open).toBeVisible()
  await page.waitForLoadState('networkidle')
  await page.route('**/assets/**', route => route.abort())
  await open.click()
  await page.getByRole('alertdialog').getByRole('button', { name: '返回' }).click()
  await open.click()
  await expect(page.getByRole('alertdialog')).toContainText('页面加载失败')
  await page.unroute('**/assets/**')
  await page.getByRole('button', { name: '重试' }).click()
  const price = screen.locator('.van-popup input')
  await expect(async () => {
    // Most browsers have loaded the page anew.
    if (!(await price.isVisible())) await open.click({ timeout: 1000 })
    await expect(price).toBeVisible({ timeout: 2000 })
  }).toPass()
  await expect(screen.locator('textarea')).toHaveCSS('resize', 'none')
})

test('what was typed is not lost unasked where a newer build has replaced the code', async ({ app }) => {
  const { page, screen, signIn, visit } = app
  await signIn()
  await visit('pages/todoShare/addPending')
  const todo = screen.getByPlaceholder('请输入待办事项')
  await todo.fill('换门锁')
  await page.waitForLoadState('networkidle')
  await page.route('**/assets/**', route => route.fulfill({ status: 404 }))
  await screen.getByText('设置提醒时间').click()
  await page.getByRole('button', { name: '重试' }).click()
  await page.getByRole('button', { name: '暂不刷新' }).click()
  await expect(todo).toHaveValue('换门锁')
})

test('a screen whose code hangs offers the way back and another try', async ({ app: { page, screen, signIn } }) => {
  await signIn()
  await screen.getByText('全部应用').click()
  // Home loads the screens of its own tiles ahead, but not this one.
  const tile = screen.getByRole('button', { name: '线上代付' }).last()
  await expect(tile).toBeVisible()
  await page.clock.install()
  await page.route('**/assets/*.js', () => {})
  await tile.click()
  await expect(screen.getByRole('button', { name: '返回' })).toBeVisible()
  await page.clock.fastForward(11_000)
  await expect(screen.getByRole('button', { name: '重试' })).toBeVisible()
})

test('addresses and storage give nothing away', async ({ app: { page, screen, signIn, visit } }) => {
  await signIn()
  await expect(screen.getByText('青禾公寓').first()).toBeVisible()
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('330106198803152312')
  const { host } = new URL(page.url())
  for (const url of [`http://u@${host}/`, `http://\\${host}/`]) {
    await visit(`pages/plugin/webView?isDirect=1&url=${encodeURIComponent(url)}`)
    await expect(screen.locator('iframe')).toHaveAttribute('sandbox', /^(?!.*allow-same-origin)/)
  }
  await visit('constructor')
  await expect(page).toHaveURL(/pages\/index\/home/)
})

test('long forms are there again after the session has ended, in their own company', async ({ app }) => {
  const { page, screen, store, signIn, follow } = app
  const room = store.houses.rooms.get('h1')!
  const refused = store.paymentApplications.all().find(({ ended }) => ended?.reason === '审批驳回')!
  const forms: [path: string, label: string, typed: string][] = [
    ['pages/houseExd/addhouse/whole', '房源别名', '河边的那套'],
    ['pages/houseExd/addhouse/single-building', '项目名称', '青禾西溪店'],
    ['pages/source/addsource/index?clueType=1', '姓名', '看房的周先生'],
    [`pages/houseExd/index/whole-edit?housePid=${room.id}&houseId=${room.id}`, '房源别名', '带院子'],
    ['pages/smartDoorLock/addAuthorization?houseId=h15a&housePid=h15&houseType=2', '被授权人', '王师傅'],
    ['pages/wallet/addBankCard?id=w-main', '银行卡号', '6222020200112233445'],
    ['pages/broadband/add?houseId=h1', '服务商名称', '城东宽带'],
    [`pages/contractSubcontract/tenant/editInfo?id=${currentContract(store, 'h6')!.id}`, '姓名', '周改名'],
    [`pages/paymentApply/restartApply?id=${refused.id}`, '费用明细', '2500'],
    ['pages/bulletin/add', '公告标题', '停水通知'],
  ]
  const field = (label: string) =>
    screen.locator('[data-field], .form-field', { hasText: label }).locator('input, textarea').first()
  async function openRoom() {
    await follow('pages/houseExd/addhouse/whole?isShared=1')
    await screen.getByRole('button', { name: /^房间A/ }).click()
  }
  await signIn()
  for (const [path, label, typed] of forms) {
    await follow(path)
    if (path.includes('bulletin')) await screen.getByRole('tab', { name: '租客公告' }).click()
    await field(label).fill(typed)
  }
  await openRoom()
  await field('建筑面积').fill('17')
  store.faults.add({ path: '/basic/employee/me', times: 1, reply: { code: '401' } })
  await follow('pages/mine/myEnterprise')
  await expect(screen.getByText('忘记密码')).toBeVisible()
  // Meanwhile a colleague changes what nobody has typed here.
  room.home.unit = '7'
  await signIn()
  await expect(screen.getByText('青禾公寓').first()).toBeVisible()
  await openRoom()
  await expect(field('建筑面积')).toHaveValue('17')
  for (const [path, label, typed] of forms) {
    await follow(path)
    await expect(field(label)).toHaveValue(typed)
    if (path.includes('whole-edit')) await expect(field('单元')).toHaveValue('7')
  }
  await expect(screen.getByRole('tab', { name: '租客公告', selected: true })).toBeVisible()
  await page.goBack()
  await expect(screen.getByText('确定放弃填写吗？')).toBeVisible()
})

test('fee lines are there again after the session has ended, and leave no trace once they are given up', async ({
  app,
}) => {
  const { page, screen, store, signIn, follow } = app
  const amounts = screen.locator('.form-field', { hasText: '金额' }).locator('input')
  async function open() {
    await follow('pages/bill/addBill')
    await screen.getByText('添加费用').click()
    await expect(amounts).not.toHaveCount(0)
  }
  await signIn()
  await open()
  await amounts.fill('321')
  await screen.getByText('继续添加费用').click()
  await amounts.last().fill('55')
  store.faults.add({ path: '/basic/employee/me', times: 1, reply: { code: '401' } })
  await follow('pages/mine/myEnterprise')
  await signIn()
  await open()
  await expect(amounts).toHaveCount(2)
  await expect(amounts.last()).toHaveValue('55')
  await page.goBack()
  await screen.getByText('放弃', { exact: true }).click()
  await open()
  await expect(amounts).toHaveCount(1)
})

const moneyForms = [
  { record: '账单', begin: ['收款'], path: '/app2b/bill/handle', save: '保存', label: '本次实收', typed: '1234' },
  {
    record: '租客合同',
    begin: ['退租', '继续退租', '退租并结账'],
    path: '/app2b/renter_contract/break_rent',
    save: '提交',
    label: '退租备注',
    typed: '提前搬离',
  },
]
for (const { record, begin, path, save, label, typed } of moneyForms) {
  test(`what was typed when the session ended at ${path} is there again, and is not left unasked`, async ({ app }) => {
    const { page, screen, store } = app
    const { press } = formOf(app)
    const { contractId } = store.applications.all().find(({ kind, status }) => kind === 'quit' && status === 1)!
    const { phone } = customerOf(store, store.tenantContracts.get(contractId)!)
    const field = screen.locator('[data-field], .form-field', { hasText: label }).locator('input, textarea').first()
    async function openForm() {
      await screen.getByText('全局搜索').click()
      await screen.getByRole('searchbox').fill(phone)
      await screen.getByRole('searchbox').press('Enter')
      await screen
        .locator('section', { hasText: record })
        .getByText(/^20\d\d\.\d\d\.\d\d - /)
        .last()
        .click()
      for (const name of begin) await press(name)
    }
    await app.signIn()
    await openForm()
    await field.fill(typed)
    store.faults.add({ path, times: 1, reply: { code: '401' } })
    await press(save)
    await app.signIn()
    await openForm()
    await expect(field).toHaveValue(typed)
    await page.goBack()
    await expect(screen.getByText('确定放弃填写吗？')).toBeVisible()
    await press('继续填写')
    await press('返回')
    await press('放弃')
    await expect(field).toHaveCount(0)
  })
}
