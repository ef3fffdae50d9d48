import { dateParts } from '../src/core/date'
import { pressOnPage } from '../backend/areas/outside/testVisit'
import { bindMeter } from '../backend/areas/meters/actions'
import { newMeter } from '../backend/areas/binding/devices'
import { addressOf } from '../backend/areas/houses/rooms'
import { mainMeterIn } from '../backend/areas/meters/state'
import { ADMINISTRATOR, expect, test, told, type App } from './app'
import { formOf } from './forms'

const tap = (app: App, name: string | RegExp) => app.screen.getByRole('button', { name, exact: true }).last().click()
const sees = (app: App, text: string | RegExp) => told(app.page, text)
const field = (app: App, label: string) => app.screen.locator('.form-field', { hasText: label }).last()
const type = (app: App, label: string, text: string) => field(app, label).locator('input').last().fill(text)
const option = (app: App, text = '') =>
  app.screen.getByRole('option', { disabled: false }).filter({ hasText: text }).first()
const withoutLock = (app: App) =>
  app.store.houses.rooms
    .by('tenant', '26800138')
    .find(({ id, home }) => home.houseType === 1 && !app.store.doorLocks.by('room', id).length)!.id

async function start(app: App, path: string) {
  await app.signIn()
  await app.visit(path)
}

async function chooseBrand(app: App, name: string) {
  await field(app, '品牌').click()
  await tap(app, new RegExp(`^${name}`))
}

async function scan(app: App, text: string) {
  await app.screen.locator('.sheet input').fill(text)
  await tap(app, '确定')
}

test('an account is added and its lock bound, which the room then shows', async ({ app }) => {
  const houseId = withoutLock(app)
  await start(app, `pages/house/detail?houseId=${houseId}`)
  await app.screen.getByRole('tab', { name: '智能设备' }).click()
  await app.screen.getByText('去绑定').first().click()
  await chooseBrand(app, '国民')
  await tap(app, '去绑定账号')
  await type(app, '账号', 'shop-7')
  await tap(app, '保存')
  await sees(app, '请输入秘钥')
  await type(app, '秘钥', 'hush-hush')
  await tap(app, '保存')
  await expect(field(app, '品牌')).toContainText('shop-7')
  await tap(app, '确定绑定')
  await sees(app, '请选择一国民门锁绑定!')
  await field(app, '门锁').click()
  await option(app).click()
  await tap(app, '确定')
  await tap(app, '确定绑定')
  await sees(app, '品牌：国民')
})

test("another company's lock is refused; a row's lock is bound at once and can be replaced", async ({ app }) => {
  const { houses, doorLocks } = app.store
  const waiting = houses.rooms.by('tenant', '26800138').filter(({ id }) => !doorLocks.by('room', id).length)
  await start(app, 'pages/smartDoorLock/bindBoor')
  await chooseBrand(app, '果加')
  const row = app.screen.locator('article').first()
  // Chosen, and then hidden by a search.
  await row.locator('.form-field').click()
  await option(app).click()
  await tap(app, '门锁编码、安装地址')
  await type(app, '门锁编码、安装地址', '二手设备')
  await tap(app, '搜索')
  await expect(app.screen.getByRole('option', { selected: true })).toHaveCount(0)
  await tap(app, '确定')
  await sees(app, '请选择一果加门锁绑定!')
  await app.page.goBack()
  for (const [device, text] of [
    ['二手设备', '此门锁已被其他公寓绑定'],
    ['文新小区', '绑定成功'],
    ['春晓园', '修改成功'],
  ] as const) {
    await row.locator('.form-field').click()
    await option(app, device).click()
    await tap(app, '确定')
    await sees(app, text)
    if (device === '二手设备') await tap(app, '关闭')
  }
  // A house fewer is waiting now, and the next page begins one further down.
  const next = app.screen.getByText(addressOf(app.store, waiting[20]!), { exact: true })
  await expect(async () => {
    await app.screen.locator('main', { hasText: '品牌' }).evaluate(main => main.scrollTo(0, main.scrollHeight))
    await expect(next).toBeAttached({ timeout: 1000 })
  }).toPass({ timeout: 10_000 })
  await tap(app, '确定绑定')
  await sees(app, '成功1个，失败0个')
  expect(app.store.doorLocks.all().flatMap(({ address }) => address ?? [])).toEqual([expect.stringContaining('春晓园')])
})

test('a lock found nearby replaces the one on the door, and keeps the remark', async ({ app }) => {
  const { screen, store } = app
  await start(app, 'pages/smartDoorLock/bindBoor')
  await chooseBrand(app, 'Lumio')
  const row = screen.locator('article').first()
  await row.locator('.form-field').click()
  await option(app).click()
  await tap(app, '确定')
  await sees(app, '绑定成功')
  const { roomId, sn } = store.doorLocks.all().at(-1)!
  await row.getByRole('button', { name: '备注' }).click()
  await screen.locator('.sheet textarea').fill('北门')
  await tap(app, '确定')
  await sees(app, '修改成功')
  await row.locator('.form-field').click()
  await tap(app, '蓝牙绑定')
  await screen.getByText('点击绑定').first().click({ timeout: 15_000 })
  await screen.getByPlaceholder('请输入6位管理员密码').fill('246810', { timeout: 15_000 })
  await tap(app, '绑定')
  await expect.poll(() => store.doorLocks.by('room', roomId)[0]?.sn, { timeout: 15_000 }).not.toBe(sn)
  expect(store.doorLocks.by('room', roomId)).toMatchObject([{ adminPwd: '246810', remark: '北门' }])
})

test('a batch over two pages keeps its choices by house, and lists the one that fails', async ({ app }) => {
  const { screen, store } = app
  await start(app, 'pages/smart-meter/bindMeter')
  await field(app, '批量设置单价').click()
  await type(app, '电费单价', '1')
  await tap(app, '确定')
  await screen.getByRole('searchbox').fill('没有这个地址')
  await sees(app, '暂无待绑定的房源')
  await tap(app, '确定绑定')
  await sees(app, /其中(\d+)间不在当前列表中，可点“已填写\1间”核对/)
  await tap(app, '取消')
  await screen.getByRole('searchbox').fill('')
  await chooseBrand(app, '超仪')
  await tap(app, '更换')
  const rows = screen.locator('article')
  const free = store.houses.rooms.by('tenant', '26800138').filter(({ id }) => !mainMeterIn(store, id))
  const [first, second] = [free[0]!, free[11]!].map(room => addressOf(store, room)) as [string, string]
  async function pick(address: string) {
    await rows
      .filter({ has: app.page.getByText(address, { exact: true }) })
      .locator('.form-field')
      .first()
      .click()
    await option(app).click()
    await tap(app, '确定')
  }
  await pick(first)
  await screen
    .locator('main', { has: app.page.getByText('批量设置单价') })
    .evaluate(main => main.scrollTo(0, main.scrollHeight))
  await pick(second)
  await chooseBrand(app, '亿玛信诺')
  await sees(app, '已填写的2间尚未绑定，更换后需重新填写')
  await tap(app, '取消')
  await sees(app, '已填写2间')
  for (const name of ['尖峰平谷', '统一单价']) await screen.getByRole('radio', { name }).click()
  await tap(app, '确定绑定')
  await sees(app, `${first}：请完善电费单价`)
  await field(app, '批量设置单价').click()
  await type(app, '电费单价', '0.85')
  await tap(app, '确定')
  await screen.getByRole('searchbox').fill('没有这个地址')
  await sees(app, '暂无待绑定的房源')

  // Meanwhile a colleague puts the first of the two meters into another house.
  const taken = store.unboundMeters.all().find(({ brand, water }) => brand === 4 && !water)!
  bindMeter(store, '', newMeter(store, taken, undefined), { unitPrice: 1, role: 3, location: '仓库' })
  await tap(app, '确定绑定')
  await sees(app, '成功1个，失败1个')
  await tap(app, '查看绑定失败房源')
  await expect(rows.locator('h2')).toHaveText([first])
  const bound = store.meters.all().filter(({ unitPrice }) => unitPrice === 0.85)
  expect(bound.map(({ roomId }) => roomId)).toEqual([free[11]!.id])
})

test('a batch that was bound without a reply counts its rooms no more', async ({ app }) => {
  const { screen, store } = app
  await start(app, 'pages/smart-meter/bindMeter')
  const first = screen.locator('article h2').first()
  const address = await first.innerText()
  await field(app, '批量设置单价').click()
  await type(app, '电费单价', '1')
  await tap(app, '确定')
  await sees(app, '已填写10间')
  store.faults.add({ path: '/app2b/sd/electric_meter/batch_bind', times: 1, loseReply: true })
  await tap(app, '确定绑定')
  await app.agree()
  await expect(first).not.toHaveText(address)
  // The next ten have come into the list.
  await expect(screen.getByRole('button', { name: '已填写10间' })).toBeVisible()
})

test('a meter is bound by scan and put on Wi-Fi; a wrong password fails and is kept nowhere', async ({ app }) => {
  const { page, screen } = app
  const addresses: string[] = []
  page.on('request', request => addresses.push(request.url()))
  page.on('framenavigated', frame => addresses.push(frame.url()))
  await start(app, 'pages/smart-meter/bindMeter')
  await chooseBrand(app, 'Lumio')
  await field(app, '批量设置单价').click()
  await type(app, '电费单价', '0.9')
  await formOf(app).choose('公区分摊模式', '不分摊')
  await tap(app, '确定')
  const row = screen.locator('article').first()
  await row.getByRole('button', { name: '备注' }).click()
  await page.locator('.van-popup:visible textarea').fill('表在楼道')
  await tap(app, '确定')
  await row.locator('.form-field').first().click()
  await tap(app, '扫码绑定')
  await tap(app, '开始扫描')
  await scan(app, 'http://m/260700112233')
  await sees(app, '支持功能')
  await type(app, '透支额度', '1200')
  await expect(field(app, '透支额度').locator('input')).toHaveValue('0')
  await tap(app, '确定绑定')
  await tap(app, '去配网')
  await tap(app, '获取附近Wi-Fi')
  async function join(password: string) {
    await screen.getByText('Halvik-2.4G').click()
    await type(app, '密码', password)
    await tap(app, '下一步')
  }
  await join('not-this-one')
  await sees(app, '设备入网失败，建议稍后重试')
  const kept = await page.evaluate(() => JSON.stringify([localStorage, sessionStorage, history.state]))
  expect(kept + addresses.join()).not.toContain('not-this-one')
  await tap(app, '重新选择网络')
  const path = '/app2b/sd/electric_meter/check_star_wifi_suc'
  app.store.faults.add({ path, times: 1, reply: { code: '500', msg: '厂商服务繁忙' } })
  await join('12345678')
  await sees(app, '设备入网成功')
  expect(app.store.meters.all().at(-1)).toMatchObject({
    sn: '260700112233',
    unitPrice: 0.9,
    pubAllocationMode: 0,
    remark: '表在楼道',
    isOnline: true,
  })
})

test('a broadband line is added to a house, and keeps its own provider when its kind changes', async ({ app }) => {
  const { screen, store } = app
  const room = store.houses.rooms.get('h1')!
  await start(app, 'pages/broadband/index')
  await tap(app, '新增')
  await field(app, '房源地址').click()
  await screen.getByPlaceholder('检索房源').fill(addressOf(store, room))
  await screen.locator('.sheet button', { hasText: addressOf(store, room) }).click()
  await tap(app, '保存')
  await sees(app, '请填写宽带信息')
  await type(app, '服务商名称', '城东营业厅')
  await field(app, '服务商类型').click()
  await screen.getByText('中国移动').click()
  await type(app, '宽带价格', '99.5')
  await tap(app, '保存')
  await screen.getByRole('searchbox').fill(addressOf(store, room))
  await screen.getByRole('searchbox').press('Enter')
  await screen.locator('article', { hasText: addressOf(store, room) }).click()
  await tap(app, '编辑')
  await type(app, '兆数', '0')
  await tap(app, '保存')
  await sees(app, '1M')
  expect(room.home.broadband).toMatchObject({ ispName: '城东营业厅', speedM: 1, price: 9950, priceType: '1' })
})

test('an entrance lets somebody in for a period that ends after it begins, once their face is known', async ({
  app,
}) => {
  const { screen, store } = app
  await start(app, 'pages/smart-entrance/detail?id=guard_3&houseId=h2')
  await tap(app, '添加授权')
  const [name, phone] = ['被授权人', '手机号'].map(label => field(app, label).locator('input').last())
  await expect(phone!).toHaveValue(ADMINISTRATOR)
  await tap(app, '选择入住人')
  await tap(app, '选择')
  await expect(phone!).not.toHaveValue(ADMINISTRATOR)
  // The number of whoever was proposed doesn't stay with somebody else, and comes back with them.
  const [tenant, number] = [await name!.inputValue(), await phone!.inputValue()]
  for (const [person, expected] of [
    ['访客甲', ''],
    [tenant, number],
    ['访客甲', ''],
  ] as const) {
    await name!.fill(person)
    await expect(phone!).toHaveValue(expected)
  }
  await type(app, '手机号', '13711112222')
  await field(app, '结束时间').click()
  await tap(app, '确定')
  await field(app, '开始时间').click()
  await screen
    .locator('.van-picker-column')
    .first()
    .getByText(`${dateParts().year + 1}年`)
    .click()
  await tap(app, '确定')
  await tap(app, '确定授权')
  await sees(app, '授权结束时间须晚于开始时间')
  await tap(app, '3个月')
  await tap(app, '确定授权')
  await expect(screen.locator('article', { hasText: '访客甲' })).toContainText('待录入人脸')
  await pressOnPage(/http\S+/.exec(store.outbox.at(-1)!.text)![0], 'enter')
  await screen.getByText('访客甲').click()
  await tap(app, '冻结')
  await screen.getByText('仅冻结此门禁的授权').click()
  await tap(app, '确定冻结')
  await expect(screen.locator('article', { hasText: '访客甲' })).toContainText('已冻结')
})

test('an invitation waits for the sign-in, is signed outside, and its rooms are reported and withdrawn', async ({
  app,
}) => {
  const { screen, page } = app
  await app.visit(`pages/reportingInstallation/add?q=${encodeURIComponent('https://h5/x?id=invite_2&a=1')}`)
  await page.getByPlaceholder('请输入手机号').fill('13800000001')
  await page.getByPlaceholder('请输入密码').fill('abc12345')
  await page.locator('.agreement .van-checkbox__icon').click()
  await tap(app, '登录')
  await type(app, '姓名', '报装甲')
  await type(app, '电话', '13912345678')
  await type(app, '身份证号', '11010519491231002X')
  await tap(app, '提交并签署')
  await screen.frameLocator('iframe').getByRole('button', { name: '确认签署' }).click()
  await expect(screen.frameLocator('iframe').getByText('签署成功')).toBeVisible()
  await page.goBack()
  await expect(screen.locator('article', { hasText: '报装甲' })).toContainText('合约中')

  await app.visit('pages/reportingInstallation/index')
  await tap(app, '新增')
  await field(app, '设备合同').click()
  await screen.getByText('可关联1间房').click()
  await field(app, '报装房源').click()
  await screen.getByRole('checkbox').first().click()
  await tap(app, '确定')
  await tap(app, '提交')
  await screen.getByText('报装甲').click()
  await tap(app, '撤回')
  await app.agree()
  await sees(app, '已撤回')
  await tap(app, '重新提交')
  await tap(app, '提交')
  await sees(app, '待处理')
})
