/*
 * Drives the pages for leads, with their sharing, listing and coupons, and checks both what the
 * user is told and what reaches the backend. Scenes are set by changing records in the store, by
 * faults that answer a path once, or by a route that replaces the gateway's reply. Where the sent
 * data matters, the wait for the request starts before the press that sends it. Several tests
 * refuse a step first and then repeat it, to see that the form has kept its contents.
 */
import { sampleStaff } from '../backend/areas/approvals/seed'
import { dateParts, DAY } from '../src/core/date'
import { AGENT, expect, STEWARD, test, told, type App } from './app'
import { formOf } from './forms'

/**
 * Takes the last visible match on the whole page, so that a sheet or dialog that comes later in
 * the document wins over the same words beneath it.
 */
const tap = ({ page }: App, text: string) =>
  page.getByText(text, { exact: true }).locator('visible=true').last().click()
/**
 * The label matches as a part of the field's text, and fill fails when two fields match. The label
 * therefore has to be distinct within the form.
 */
const type = ({ screen }: App, label: string, text: string) =>
  screen.locator('.form-field', { hasText: label }).locator('input').fill(text)

test('a lead is entered into the public pool, taken behind the slide check, and leads to a reservation', async ({
  app,
}) => {
  const { page, screen, store } = app
  await app.signIn()
  await app.visit('pages/source/addsource/index')
  await tap(app, '公客')
  await type(app, '姓名', '林小满')
  await type(app, '手机号', '13912340001')
  await tap(app, '保存')
  await told(page, '保存成功')

  await app.visit('pages/source/index?type=2')
  // Refuses the first grab only. The second one, from the lead's own page, reaches the backend.
  store.faults.add({ path: '/app2b/renter_clue/grab', times: 1, reply: { code: '400', msg: '线索已被领取' } })
  await screen.getByRole('button', { name: '抢单' }).first().click()
  // Drags the knob with raw mouse events. The four steps give the check intermediate moves rather
  // than a single jump, and the target is in pixels of the viewport, so it depends on the size of
  // the window.
  await page.locator('.knob').hover()
  await page.mouse.down()
  await page.mouse.move(385, 420, { steps: 4 })
  await page.mouse.up()
  const question = page.getByText('确定将该线索转为您的私客吗？')
  await expect(question).toBeVisible()
  await page.getByRole('button', { name: /^确[定认]$/ }).click()
  await told(page, '线索已被领取')
  // A refused grab has to close its question as well, or it would lie over the list that is tapped
  // next.
  await expect(question).toHaveCount(0)

  await screen.getByText('林小满 139****0001').click()
  await expect(screen.getByText('录入线索')).toBeVisible()
  await tap(app, '抢单')
  await page.getByRole('button', { name: /^确[定认]$/ }).click()
  await expect(screen.getByText('私客详情')).toBeVisible()

  await tap(app, '更多')
  await tap(app, '预定')
  // Reads the inputs' values, which no text locator sees, and polls because the form fills in
  // after it opens. The full number is expected here, though the list showed it masked.
  await expect
    .poll(() => screen.locator('input').evaluateAll(inputs => inputs.map(input => (input as { value?: string }).value)))
    .toContain('13912340001')
})

test('an employee without the right sees no pool', async ({ app }) => {
  await app.signIn(STEWARD)
  await app.visit('pages/source/index?type=2')
  await told(app.page, '暂无查看权限，请向管理员申请')
})

test('leads are assigned in a batch, and one is closed by the contract made from it', async ({ app }) => {
  const { screen } = app
  const { row, press, spin, told } = formOf(app)
  const card = (name: string) => screen.locator('.list-card', { hasText: name })
  await app.signIn()
  await app.visit('pages/source/index')
  await press('批量指派')
  await press('全选')
  await press('指派')
  await row('指派员工').click()
  await screen.getByText('林晓 - ').click()
  await press('确定')
  await told('指派成功')
  const assigneeOf = (name: string) => app.store.clues.all().find(clue => clue.name === name)?.assigneeId
  expect(assigneeOf('陆明轩')).toBe(sampleStaff.administrator)
  // Selecting all must not reach this lead, so the batch is checked for what it leaves alone too.
  expect(assigneeOf('温书宁')).not.toBe(sampleStaff.administrator)

  await card('沈知意').locator('h2').click()
  await press('更多')
  await tap(app, '签约')
  await row('房源地址').click()
  await screen.getByPlaceholder('房源编号/房源地址').fill('翠苑三区1栋2单元1301')
  await screen.locator('.sheet li').first().click()
  // The rent was not typed: it comes with the chosen house.
  await expect(row('月租金').locator('input')).toHaveValue('3400')
  await spin('开始日期')
  await press('下一步')
  await press('确认保存')
  // The store changes some time after the press, hence the poll.
  await expect.poll(() => app.store.clues.all().find(({ name }) => name === '沈知意')?.closingReason).toBe('已签约')
})

test('what a lead asked for elsewhere can be seen in its form, and taken off', async ({ app }) => {
  const { press, told } = formOf(app)
  const clue = app.store.clues.all().find(({ name }) => name === '沈知意')!
  // Sets two labels directly on the record. One is taken off in the form, and the other has to
  // survive the save.
  clue.demandLabelList = ['带露台', '近公园']
  await app.signIn()
  await app.visit(`pages/source/addsource/index?id=${clue.id}`)
  await press('近公园')
  await press('保存')
  await told('保存成功')
  expect(clue.demandLabelList).toEqual(['带露台'])
})

test('an owner, whose house has no pictures, is taken up again', async ({ app }) => {
  const { row, press, told } = formOf(app)
  const clue = app.store.clues.all().find(({ name }) => name === '龚志强')!
  await app.signIn()
  await app.visit(`pages/source/addsource/addOwner?reactivate=${clue.id}`)
  await row('当前空置').locator('.van-switch').click()
  await expect(app.screen.getByText('本地图片')).toBeVisible()
  await press('保存')
  await told('保存成功')
  // The price was never typed here, so it has to come through from the old lead, while isFree
  // comes from the switch. An array in toMatchObject must also match in length, so there is
  // exactly one house.
  expect(app.store.clues.get(clue.id)).toMatchObject({ status: 1, houseList: [{ price: 1_220_000, isFree: 1 }] })
})

test("a look at the other kind leaves the houses of an owner's lead", async ({ app }) => {
  const { screen } = app
  await app.signIn()
  await app.visit('pages/source/addsource/addOwner')
  await type(app, '期望租金', '4500')
  await screen.getByRole('radio', { name: '集中式项目' }).click()
  // Each kind keeps its own value: the rent is empty for the project and is back at 4500 after the
  // return.
  await expect(screen.locator('.form-field', { hasText: '期望租金' }).locator('input')).toHaveValue('')
  await screen.getByRole('radio', { name: '分散式房源' }).click()
  await expect(screen.locator('.form-field', { hasText: '期望租金' }).locator('input')).toHaveValue('4500')
})

test('a reminder whose time is over by the gateway keeps its form, for a later time', async ({ app }) => {
  const { page, screen } = app
  const { row, press, spin, told } = formOf(app)
  const nextYear = `${dateParts().year + 1}年`
  const clue = app.store.clues.all().find(({ name }) => name === '沈知意')!
  await app.signIn()
  await app.visit(`pages/source/follow-box/remindUp?sourceId=${clue.id}`)
  await screen.locator('textarea').fill('约好周末看房')
  await spin('提醒时间', nextYear)
  // The reply carries a success code, yet a clock 800 days ahead. The last day of next year is at
  // most 730 days away, so whatever is picked there is already past for the gateway.
  await page.route('**/renter_clue/follow_up', route =>
    route.fulfill({ json: { code: '200', isTimeOut: 0, nowTime: Date.now() + 800 * DAY } }),
  )
  await press('保存')
  await told('提醒时间已过，请重新选择')
  await expect(row('提醒时间')).toContainText('请选择提醒时间')
  await expect(screen.locator('textarea')).toHaveValue('约好周末看房')

  // The same year is now turned down as soon as it is picked, by the gateway's time from the last
  // reply. On the device's clock it would still lie ahead.
  await spin('提醒时间', nextYear)
  await told('提醒时间需大于当前时间，请重新选择！')
})

test('a refused share keeps the partners that were chosen', async ({ app }) => {
  const { press, told } = formOf(app)
  const clue = app.store.clues.all().find(({ name }) => name === '沈知意')!
  await app.signIn()
  await app.visit(`pages/source/shareList/index?id=${clue.id}`)
  for (const name of ['南山公寓', '云朵小筑']) await tap(app, name)
  app.store.faults.add({ path: '/app2b/renter_clue/share', times: 1, reply: { code: '400', msg: '繁忙' } })
  await press('确定')
  await told('繁忙')
  // Starts after the first attempt was refused, so it catches the second one. The partners are not
  // tapped again in between.
  const sent = app.page.waitForRequest('**/renter_clue/share')
  await press('确定')
  expect((await sent).postDataJSON()).toMatchObject({ partnerIdList: ['partner-1', 'partner-3'] })
  await told('共享成功')
})

test('a house leaves the platform that its history shows, though the app offers others only', async ({ app }) => {
  const { page, screen } = app
  const { press } = formOf(app)
  await app.signIn()
  await app.visit('pages/marketing/houseDropOffList?houseId=h1&fullAddress=h1')
  await press('全部平台')
  await screen.locator('.sheet').getByText('58租房').click()
  await press('下架')
  const platforms = screen.locator('.sheet [aria-pressed]')
  // The sheet doesn't offer 58租房, but the platform picked in the history stays chosen and is sent
  // as 2.
  await expect(platforms.filter({ hasText: '闲鱼租房' })).toBeVisible()
  await expect(platforms.filter({ hasText: '58租房' })).toHaveCount(0)
  await expect(screen.getByText('已选择58租房')).toBeVisible()
  const sent = page.waitForRequest('**/promotion_house/list_off_shelf')
  await press('确定')
  expect((await sent).postDataJSON()).toMatchObject({ platformList: [2] })
})

test('a withdrawn coupon is handed in again by its submitter', async ({ app }) => {
  const { press } = formOf(app)
  const { id } = app.store.couponIssues.all().find(({ name }) => name === '首月立减券')!
  await app.signIn(AGENT)
  await app.visit(`pages/coupon/couponDetail?id=${id}`)
  for (const action of ['撤销', '重新提交']) {
    await press(action)
    await app.screen.locator('.van-popup .confirm').click()
    // Waits until the popup is gone, so that the next press doesn't land on one that is still
    // closing.
    await expect(app.screen.locator('.van-popup')).toHaveCount(0)
  }
  await expect(app.screen.getByRole('button', { name: '催办' })).toBeVisible()
  await expect(app.screen.getByText('领取明细')).toBeHidden()
})
