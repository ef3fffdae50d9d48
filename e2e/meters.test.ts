import { Brand } from '../src/areas/devices/rules/brands'
import type { Meter } from '../backend/areas/meters/model'
import { configure, on } from '../backend/core/companySettings'
import { addressOf } from '../backend/areas/houses/rooms'
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { expect, holdBack, test, told, type App } from './app'

const tap = (app: App, name: string) => app.page.getByRole('button', { name, exact: true }).last().click()
const sees = (app: App, text: string | RegExp) => told(app.page, text)
const field = (app: App, label: string) => app.screen.locator('.form-field', { hasText: label })

async function openMeter(app: App, changes: Partial<Meter>) {
  const meter = app.store.meters.all().find(({ type, roomId }) => type === 202 && currentContract(app.store, roomId))!
  Object.assign(
    meter,
    { balance: 20, paymentMode: 1, isCutOff: false, isFailing: false, isUninitialized: false },
    changes,
  )
  await app.signIn()
  await app.visit(`pages/smart-meter/detail?id=${meter.id}`)
  return meter
}

async function allowLocation({ page }: App) {
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 30.2, longitude: 120.2 })
}

const billOf = (app: App, causeId: string) => app.store.bills.all().find(({ cause }) => cause?.id === causeId)

test('a recharge shows alike in the balance, the record and the bill', async ({ app }) => {
  const meter = await openMeter(app, { brand: Brand.chaoyi })
  await tap(app, '充值电量')
  // What it comes to got lost, and is asked for again with the next tap.
  app.store.faults.add({ path: '/app2b/sd/electric_meter/charge/get_charge_calc', cut: true })
  await field(app, '充值金额').locator('input').fill('100')
  await sees(app, /网络/)
  app.store.faults.clear()
  await tap(app, '确定充值')
  await sees(app, '可充电量 125度')
  const renter = { defaultType: 1, renterName: '王芳', renterPhone: '13800000011' }
  const data = { ...renter, checkInName: '李明', checkInPhone: '13800000012' }
  app.store.faults.add({ path: '/app2b/sd/view_current_renter_info', reply: { code: '200', data } })
  // Whether the bill may be marked as paid, and is merged, is asked again with the next taps.
  app.store.faults.add({ path: '/bizconfig/decision/get_biz_decision', reply: { code: '500' }, times: 2 })
  await app.screen.getByRole('switch').click()
  for (const [bearer, payer] of [
    ['入住', '李明'],
    ['租客', '王芳'],
  ] as const) {
    await field(app, '费用承担方').click()
    await tap(app, bearer)
    await expect(field(app, '姓名').locator('input')).toHaveValue(payer)
  }
  await field(app, '已收款').getByRole('switch').click()
  await expect(field(app, '支付途径')).toContainText('现金')
  await tap(app, '确定')
  await field(app, '充值金额').locator('input').fill('200')
  await sees(app, '可充电量 250度')
  await field(app, '账单信息').click()
  await tap(app, '确定')
  await tap(app, '确定充值')
  await sees(app, '查看账单')
  expect(meter.balance).toBe(220)
  const recharge = app.store.meterRecharges.by('meter', meter.id).at(-1)!
  expect(billOf(app, recharge.id)?.lines.map(({ money }) => money)).toEqual([20_000])
})

for (const road of ['远程下发', '请靠近设备'])
  test(`power is cut and restored: ${road}`, async ({ app }) => {
    await allowLocation(app)
    const meter = await openMeter(app, {})
    await tap(app, '断电')
    await app.screen.locator('.van-popup .confirm').click()
    await app.page.getByText(road).click()
    await sees(app, '断电成功')
    await tap(app, '返回查看')
    expect(meter.isCutOff).toBe(true)
    await tap(app, '启动供电')
    await app.page.getByText(road).click()
    await sees(app, '供电成功')
    expect(meter.isCutOff).toBe(false)
  })

test('a reading becomes a bill of usage times price', async ({ app }) => {
  const meter = await openMeter(app, {
    brand: Brand.plain,
    paymentMode: 2,
    reading: 100,
    lastRead: { value: 100, time: 1e12 },
  })
  await tap(app, '抄表')
  // It was bound with that, and has no record yet.
  await sees(app, '上次底数 100')
  await field(app, '底数').locator('input').fill('150')
  await tap(app, '确认')
  await app.screen.getByText('读数 150', { exact: true }).click()
  await tap(app, '生成账单')
  await field(app, '已收款').getByRole('switch').click()
  async function chargeTo(bearer: string) {
    await field(app, '费用承担方').click()
    await app.screen.getByText(bearer, { exact: true }).last().click()
  }
  await chargeTo('公司')
  await sees(app, '账单已随费用承担方重新生成，请核对')
  await chargeTo('租客')
  await field(app, '并入最近一期账单').getByRole('switch').click()
  await field(app, '已收款').getByRole('switch').click()
  await expect(field(app, '支付途径')).toContainText('现金')
  const sent = app.page.waitForRequest('**/read_record/gen_bill')
  await tap(app, '生成账单')
  const received = { paymentMethod: expect.any(String), practicalTime: expect.any(Number) }
  expect((await sent).postDataJSON()).toMatchObject(received)
  await sees(app, '已生成账单')
  expect(billOf(app, app.store.meterReadings.by('meter', meter.id)[0]!.id)?.lines[0]?.money).toBe(4000)
})

test('saving one row of a building keeps what was typed in the others', async ({ app }) => {
  const { houses, meters } = app.store
  const room = houses.rooms.get(meters.all().find(({ brand }) => brand === Brand.plain)!.roomId)!
  await app.signIn()
  await app.visit(`pages/smart-meter/choosePower?buildingInfoId=${room.home.buildingId}&isGenBill=0`)
  await sees(app, addressOf(app.store, room))
  const inputs = field(app, '本次抄表度数').locator('input')
  await inputs.nth(0).fill('9000')
  await inputs.nth(1).fill('9001')
  await app.screen.getByRole('button', { name: '保存' }).first().click()
  await sees(app, '9000度')
  await expect(inputs.nth(1)).toHaveValue('9001')
})

test('a main meter and its sub meter lead to each other', async ({ app }) => {
  const { meters } = app.store
  const sub = meters.all().find(({ pid }) => meters.get(pid)?.brand === Brand.chaoyi)!
  await app.signIn()
  await app.visit(`pages/smart-meter/detail?id=${sub.pid}`)
  for (const [row, id] of [
    ['子表', sub.id],
    ['主表', sub.pid],
  ] as const) {
    await app.screen.getByText(row, { exact: true }).last().click()
    await expect(app.page).toHaveURL(new RegExp(`id=${id}$`))
  }
})

test('water is cut over Bluetooth', async ({ app }) => {
  await allowLocation(app)
  await app.signIn()
  await app.visit('pages/smart-meter/smartWater/detail?id=lumioWater_h8')
  await tap(app, '断水')
  await app.screen.locator('.van-popup .confirm').click()
  await sees(app, '断水成功')
  expect(app.store.meters.get('lumioWater_h8')!.isCutOff).toBe(true)
})

for (const fault of [{ loseReply: true }, { cut: true }, { status: 502 }, { reply: { code: '500', msg: '系统异常' } }])
  test(`a recharge that meets ${JSON.stringify(fault)} is booked once`, async ({ app }) => {
    const meter = await openMeter(app, { brand: Brand.chaoyi })
    await tap(app, '充值电量')
    await field(app, '充值金额').locator('input').fill('100')
    await sees(app, '可充电量 125度')
    app.store.faults.add({ path: '/app2b/sd/electric_meter/charge/charge_amount', ...fault })
    await tap(app, '确定充值')
    await sees(app, /网络错误|异常|失败/)
    if (fault.loseReply) await sees(app, '120.00')
    app.store.faults.clear()
    await tap(app, '确定充值')
    if (!fault.reply) await tap(app, fault.loseReply ? '暂不提交' : '仍要提交')
    if (!fault.loseReply) await sees(app, '100元 · 125度')
    expect(meter.balance).toBe(120)
  })

/** Up to the payer of a recharge, who has to pay first. */
async function chargePayer(app: App, setting: object = {}) {
  configure(app.store, { decisions: { SMART_DEVICES_RECHARGE_COST_SYNC: on({ list: [2], ...setting }) } })
  const meter = await openMeter(app, { brand: Brand.chaoyi })
  await tap(app, '充值电量')
  await field(app, '充值金额').locator('input').fill('100')
  await sees(app, '可充电量 125度')
  await tap(app, '确定充值')
  await expect(field(app, '付款人电话').locator('input')).not.toHaveValue('')
  return meter
}

test('whoever is invited again to pay for a recharge gets no second bill', async ({ app }) => {
  const applications: string[] = []
  app.page.on('request', request => request.url().includes('charge_amount_apply') && applications.push(request.url()))
  await chargePayer(app)
  for (let time = 0; time < 2; time++) {
    await tap(app, '确定')
    await expect(app.page.getByAltText(/^邀请租客/)).toBeVisible()
    await tap(app, '关闭')
  }
  expect(applications).toHaveLength(1)
  // The filled recharge would make another.
  await app.page.goBack()
  await expect(field(app, '充值金额')).toHaveCount(0)
})

test('whoever goes back while a recharge is billed finds it closed after the invitation', async ({ app }) => {
  const { page } = app
  await chargePayer(app)
  const answer = await holdBack(page, '/charge/charge_amount_apply')
  await tap(app, '确定')
  await page.goBack()
  await sees(app, '正在提交，请稍候')
  await page.goBack()
  await expect(field(app, '充值金额')).toBeVisible()
  answer()
  await expect(page.getByAltText(/^邀请租客/)).toBeVisible()
  await tap(app, '关闭')
  await expect(field(app, '充值金额')).toHaveCount(0)
})

test('a recharge that its payer has paid offline reaches the meter, also where the reply is lost', async ({ app }) => {
  const meter = await chargePayer(app, { offlinePay: 1 })
  await tap(app, '确定')
  await tap(app, '线下支付')
  await field(app, '实际收(付)款日期').click()
  await tap(app, '确定')
  await field(app, '交易流水号').locator('input').fill('2026-1229')
  app.store.faults.add({ path: '/app2b/bill/handle', times: 1, loseReply: true })
  await tap(app, '保存')
  await sees(app, '100元 · 125度')
  expect(meter.balance).toBe(120)
  const { billId } = app.store.meterRecharges.by('meter', meter.id).at(-1)!
  expect(app.store.billFlows.by('bill', billId)[0]?.serialNo).toBe('20261229')
})

test("a contract's consumption shows its total once that has come", async ({ app }) => {
  await app.signIn()
  app.store.faults.add({ path: '/app2b/renter_contract_detail/account_day_consume_list', delay: 500 })
  await app.visit(`pages/contractExd/consumptionRecord?contractId=${app.store.contractAccounts.all()[0]!.id}`)
  await sees(app, '累计消耗')
})
