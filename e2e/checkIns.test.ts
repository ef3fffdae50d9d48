/*
 * Drives the check-in pages in a browser and reads the outcome from the backend store, whose live
 * records the tests also change to set a scene. Most steps go through the helpers of formOf, while
 * store.faults makes a chosen path lose, delay or replace a reply. The tests follow a stay from
 * its entry through extension, approval and voiding, and look at what a form keeps when a session
 * ends. Faults have to be added before the step that sends the request, and values to be compared
 * later are copied before the step that changes the record.
 */
import { dateParts } from '../src/core/date'
import { AuditStatus } from '../src/areas/approvals/codes'
import { RoomStatus } from '../src/areas/houses/codes'
import { auditStatusOf } from '../backend/areas/approvals/state'
import { residents, takesOccupants } from '../backend/areas/checkIns/actions'
import { addressOf } from '../backend/areas/houses/rooms'
import { statusOf } from '../backend/areas/houses/state'
import { customerOf } from '../backend/areas/people/customers'
import { ADMINISTRATOR, AGENT, expect, STEWARD, test, type App } from './app'
import { formOf } from './forms'

/**
 * Searches by the room's number, then picks the result whose button is named by the full address.
 * The id has to exist in the store, and the check-in form has to be open.
 */
async function chooseHouse(app: App, roomId: string) {
  const { screen, store } = app
  await screen.getByText('房源', { exact: true }).click()
  await screen.getByPlaceholder('房源编号/房源地址/项目名称/门牌号信息').fill(store.houses.rooms.get(roomId)!.number)
  await screen.getByRole('button', { name: addressOf(store, store.houses.rooms.get(roomId)!) }).click()
}

/**
 * Clears localStorage before the start page is loaded, so that the next user begins without what
 * the browser kept for the last one. The store is untouched, so records made by one user are there
 * for the next.
 */
async function switchTo({ page, signIn, visit }: App, phone: string) {
  await page.evaluate(() => localStorage.clear())
  await visit('')
  await signIn(phone)
}

test('checks somebody in from a photo of their card, refuses one person too many, and extends the stay', async ({
  app,
}) => {
  const { page, screen, store } = app
  const { row, press, type, spin, told } = formOf(app)
  const room = store.houses.rooms.get('h1')!
  // With a limit of 2, the occupant and one co-resident fit. The second co-resident makes three,
  // and the save further down is refused.
  room.userLimit = 2
  await app.signIn()
  await app.visit('pages/checkin/index')
  await expect(screen.locator('.list-card').first()).toBeVisible()
  await press('新增')
  // Pressed before a house is chosen, to see the form hold the user back with a message.
  await press('下一步')
  await told('请选择房源')
  await chooseHouse(app, room.id)

  // The wait starts before the press and is awaited after it, because the event could otherwise
  // pass before anybody listens.
  const chooser = page.waitForEvent('filechooser')
  await press('识别身份证')
  // The picture is merely a screenshot of the page. The test needs a PNG to upload, and expects a
  // fixed card number in return.
  await (await chooser).setFiles({ name: '身份证.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await expect(row('证件号码').locator('input')).toHaveValue('330102199205083045')
  await type('手机号', '13711112222')

  await press('添加同住人')
  await type('姓名', '周一鸣')
  await press('继续添加同住人')
  await type('姓名', '周二宝')
  await press('保存')
  await told('此房源同一入住周期内最多入住2人')
  // Takes away one co-resident, which brings the stay back to exactly 2 people. That 周一鸣 is still
  // listed after the save shows that the other one went.
  await press('删除')
  await row('更多信息').click()
  await type('工作单位', '云帆科技')
  await press('确定')
  await expect(row('更多信息')).toContainText('已填写')
  await press('保存')
  await expect(row('周一鸣')).toBeVisible()

  await spin('预计离房日期', `${dateParts().year + 1}年`)
  await type('入住押金', '1000')
  await row('入住公约').scrollIntoViewIfNeeded()
  await press('下一步')
  await expect(screen.getByText('首期合计')).toBeVisible()
  await press('确认保存')
  await screen.locator('.list-card', { hasText: '沈佳宜' }).getByRole('heading').click()
  // This is the record in the store itself, so later reads of its fields see what the extension
  // has changed.
  const [stay] = residents(store, room.id)
  expect(statusOf(store, room)).toBe(RoomStatus.livedIn)
  await expect(screen.getByText('云帆科技')).toBeVisible()
  await screen.getByText('云帆科技').scrollIntoViewIfNeeded()

  // Copies the end and the number of bills as plain values. The extension changes the record, and
  // comparing it with itself afterwards would prove nothing.
  const [end, bills] = [stay!.end!, stay!.plannedBillIds.length]
  await press('续住')
  await press('2月')
  await press('确定')
  await told('操作成功')
  expect(stay!.end).toBeGreaterThan(end)
  expect(stay!.plannedBillIds.length).toBeGreaterThan(bills)
  await screen.getByText('跟进记录', { exact: true }).click()
  await expect(screen.getByText(/^续住至/)).toBeVisible()
  await screen.getByText('入住账单', { exact: true }).click()

  // The stay began today, so checking out is answered with a pointer to voiding instead. The
  // record has to be void before the test deletes it.
  await press('退房')
  await told('系统自动检测到此人为今天入住')
  await press('去作废')
  await told('作废后不可恢复，请谨慎操作')
  await app.agree()
  await expect(screen.locator('section.head')).toContainText('无效')
  await press('删除')
  await app.agree()
  await expect(page).toHaveURL(/checkin\/index/)
  await expect(screen.getByText('沈佳宜')).toBeHidden()
})

test('asks about another home of an occupant also where the first reply was lost', async ({ app }) => {
  const { page, store } = app
  const { press, type, told } = formOf(app)
  // Needs a running stay whose customer has a phone, since the phone is what the form asks about.
  const stay = store.checkIns.all().find(one => !one.ended && customerOf(store, one).phone)!
  await app.signIn()
  await app.visit('pages/checkin/addCheckin')
  // Only one reply is lost, and the fault has to be in place before the phone is typed, which
  // sends the question.
  store.faults.add({ path: '/app2b/house_check_in/check_in_period', times: 1, loseReply: true })
  await type('手机号', customerOf(store, stay).phone)
  await told('网络错误')
  // The lost reply must not count as "no other home". Going on has to ask again, and the second
  // answer brings up the question to the user.
  await press('下一步')
  await expect(page.getByText(/是否继续办理入住/)).toBeVisible()
})

test("the agent's check-in under a company's contract is rejected, resubmitted whole and approved", async ({ app }) => {
  const { screen, store } = app
  const { row, press, type, choose, told } = formOf(app)
  // The contract must still run, accept occupants and have at least one room without residents.
  // The same vacancy check then picks the room, so that search can't come back empty.
  const contract = store.tenantContracts
    .all()
    .find(
      one =>
        !one.ended &&
        one.end > store.now() &&
        takesOccupants(store, one) &&
        one.roomIds.some(id => !residents(store, id).length),
    )!
  const roomId = contract.roomIds.find(id => !residents(store, id).length)!
  await app.signIn(AGENT)
  await app.visit('pages/checkin/addCheckin')
  await chooseHouse(app, roomId)
  await expect(row('所属合同')).toContainText(customerOf(store, contract).name)
  await type('姓名', '林小满')
  await type('手机号', '13711112222')
  await type('证件号码', '330102199205083045')
  await type('入住租金', '800')
  // In floating point 0.29 * 100 is 28.999999999999996, so a conversion that cuts off decimals
  // would lose a cent. The resubmitted form is expected to show 0.29 again.
  await type('入住押金', '0.29')
  await choose('结算日', '每月5日')
  await choose('入住公约', '公寓入住公约')
  await screen.getByPlaceholder('请输入补充说明').fill('公司员工')
  await press('下一步')
  await press('确认保存')
  await told('添加成功，已提交审批')
  const stay = residents(store, roomId)[0]!
  // A deep copy, because the resubmission works on the same record and the fields are compared
  // with their first values.
  const saved = structuredClone(stay)

  // The verdict is pressed twice: first to open the remark, then to send it with the text. Polling
  // the store until the audit has left the running state keeps the next change of user from
  // cutting the request off. The administrator stays signed in afterwards.
  async function decide(verdict: string) {
    await switchTo(app, ADMINISTRATOR)
    await app.visit('pages/approve/index')
    await screen.locator('.summary', { hasText: '林小满' }).first().click()
    await expect(screen.getByText('公司员工')).toBeVisible()
    await press(verdict)
    await screen.locator('textarea').fill('请核对')
    await press(verdict)
    await expect.poll(() => auditStatusOf(store, stay.id)).not.toBe(AuditStatus.running)
  }
  await decide('驳回')

  await switchTo(app, AGENT)
  await app.visit(`pages/checkin/detail?id=${stay.id}`)
  await told('审批驳回')
  await press('重新提交')
  await expect(row('入住押金').locator('input')).toHaveValue('0.29')
  await press('下一步')
  // The resubmission goes through but its reply is lost, and the page must still end up showing
  // the approval as running.
  store.faults.add({ path: '/app2b/house_check_in/resubmit', times: 1, loseReply: true })
  await press('确认保存')
  await expect(screen.locator('section.head')).toContainText('审批中')
  const { contractId, begin, price, deposit, settlementDay, templateId, explanation, customerId } = saved
  expect(stay).toMatchObject({ contractId, begin, price, deposit, settlementDay, templateId, explanation, customerId })
  // Counts the open bills alone. If the first set stayed open beside a second one, the number
  // would be twice that of the plan.
  expect(store.bills.by('source', stay.id).filter(bill => !bill.closed)).toHaveLength(saved.plannedBillIds.length)

  await decide('同意')
  // Still opened as the administrator, whose session decide has left in place.
  await app.visit(`pages/checkin/detail?id=${stay.id}`)
  await press('更多')
  await press('邀请签字')
  await told('扫码即可完成签字')
})

test('a handover that was filled in when the session ended is there again', async ({ app }) => {
  const { screen, store } = app
  const { row, press, type } = formOf(app)
  async function openForm() {
    await screen.getByText('入住管理', { exact: true }).first().click()
    await press('新增')
  }
  await app.signIn()
  await openForm()
  await chooseHouse(app, 'h1')
  await type('姓名', '林小满')
  await type('手机号', '13711112222')
  await type('入住押金', '100')
  await row('物业交割').click()
  await screen.locator('textarea').last().fill('钥匙两把')
  await press('保存')
  await expect(row('物业交割')).toContainText('已填写')
  // The answer 401 ends the session once, at the fee preview, when the whole form is already
  // filled in.
  store.faults.add({ path: '/app2b/house_check_in/add/fee_preview', times: 1, reply: { code: '401' } })
  await press('下一步')
  await app.signIn()
  await openForm()
  // No house is chosen and nothing typed after the second sign-in, so the text can only come from
  // what was kept.
  await row('物业交割').click()
  await expect(screen.locator('textarea').last()).toHaveValue('钥匙两把')
})

test('a co-resident that was typed when the session ended is there again, until the check-in is given up', async ({
  app,
}) => {
  const { screen, store } = app
  const { row, press, type } = formOf(app)
  // A locator is looked up anew at each use, so this one serves every form opened later.
  const name = row('姓名').locator('input')
  async function openForm() {
    await screen.getByText('入住管理', { exact: true }).first().click()
    await press('新增')
  }
  async function addCoResident() {
    await press('添加同住人')
    await expect(screen.getByText('同住人1', { exact: true })).toBeVisible()
  }
  async function giveUp() {
    await press('返回')
    await press('放弃')
  }
  await app.signIn()
  await openForm()
  await chooseHouse(app, 'h1')
  await addCoResident()
  await type('姓名', '周小满')
  // Saving a co-resident asks for the limit first. The session therefore ends while the name is
  // typed but not yet part of the check-in.
  store.faults.add({ path: '/app2b/house_check_in_person/check_user_limit', times: 1, reply: { code: '401' } })
  await press('保存')
  await app.signIn()
  await openForm()
  await addCoResident()
  await expect(name).toHaveValue('周小满')
  // Ends the session a second time, so that a typed co-resident is waiting again when the check-in
  // is given up.
  store.faults.add({ path: '/app2b/house_check_in_person/check_user_limit', times: 1, reply: { code: '401' } })
  await press('保存')
  await app.signIn()
  await openForm()
  await expect(row('房源')).toBeVisible()
  await giveUp()
  await expect(screen.getByRole('button', { name: '新增' })).toBeVisible()
  await press('新增')
  await chooseHouse(app, 'h1')
  await addCoResident()
  // Giving up the check-in has to drop the co-resident too, or the name would turn up in the next
  // one.
  await expect(name).toHaveValue('')
})

test('closes the form of a saved check-in, also when the reply says nothing more', async ({ app }) => {
  const { press, type, told } = formOf(app)
  await app.signIn()
  // Smart meters take their time, and the save waits for them.
  app.store.faults.add({ path: '/app2b/house_check_in/get_property_delivery', times: 1, delay: 2500 })
  // The $ keeps the fee preview, whose path goes on after add, from being taken for the save.
  const sent = app.page.waitForRequest(/house_check_in\/add$/)
  await app.visit('pages/house/detail?houseId=h1')
  await press('办理入住')
  await type('姓名', '林小满')
  await type('手机号', '13711112222')
  await type('证件号码', '330102199205083045')
  await type('入住押金', '3400')
  await press('下一步')
  // Replaces the reply by a bare code without data. The form has to close on that alone.
  app.store.faults.add({ path: '/app2b/house_check_in/add', times: 1, reply: { code: '200' } })
  await press('确认')
  await told('添加成功')
  await expect(app.screen.getByText('入住押金')).toBeHidden()
  // The delivery list was delayed by 2.5 seconds, so its presence in the body shows that the save
  // waited.
  expect((await sent).postDataJSON()).toHaveProperty('propertyDelivery.roomGoodsDeliveryList')
})

test('a stay that is settled by hand keeps its day when something else is edited', async ({ app }) => {
  const { press, told } = formOf(app)
  // A day above 1 is needed, since a form that fell back to 1 would otherwise go unnoticed. A stay
  // without a day fails the comparison and is passed over.
  const { id, settlementDay, settlementMonth } = app.store.checkIns
    .all()
    .find(one => !one.ended && !one.contractId && !one.settlesItself && one.settlementDay! > 1)!
  await app.signIn()
  await app.visit(`pages/checkin/detail?id=${id}`)
  await app.screen.getByText('编辑', { exact: true }).first().click()
  await app.screen.locator('textarea').fill('养了一只猫')
  const sent = app.page.waitForRequest(/house_check_in\/edit$/)
  await press('保存')
  await told('编辑成功!')
  expect((await sent).postDataJSON()).toMatchObject({ settlementDay, settlementMonth })
})

test('a link leads to no form that the user may not send', async ({ app }) => {
  const { screen, store } = app
  const { id } = store.checkIns.all().find(stay => !stay.ended)!
  await app.signIn(STEWARD)
  for (const [path, refusal] of [
    ['checkin/addCheckin', '您无权限办理入住'],
    [`checkin/quit?checkInId=${id}`, '您无权限办理退房'],
    [`checkin/property-edit?bizId=${id}&sceneType=1`, '您无权限编辑物业交割'],
    ['contractSubcontract/contract/extensionContract?id=1', '您无权限办理合同延期'],
    ['contractSubcontract/tenant/contractAmendment?contractId=1', '您无权限变更合同'],
  ] as const) {
    await app.visit(`pages/${path}`)
    await expect(screen.getByText(refusal)).toBeVisible()
    // Checked after the refusal is visible. On a page that is still loading, no buttons would be
    // found either.
    await expect(screen.locator('.van-button')).toHaveCount(0)
  }
})
