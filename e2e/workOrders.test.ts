/*
 * Drives the app in a browser through the life of work orders (repairs, complaints, deliveries,
 * cleaning and orders of a general kind) and compares what the screen shows with what the
 * backend's store holds. Each test takes an `app` with a page, a screen and often that store, and
 * gets its gestures from `handsOn`. The steps within a test build on one another: a button such as
 * 验收 is there to tap because an earlier step moved the order on. Where a case needs special
 * settings or a failing connection, the test arranges them before the gesture that meets them.
 */
import { stateOf } from '../backend/areas/bills/bills'
import { goodsKinds, piecesOf, recordsIn } from '../backend/areas/goods/state'
import { toCell } from '../backend/areas/houses/cells'
import type { Context } from '../backend/context'
import { configure } from '../backend/core/companySettings'
import { AGENT, expect, STEWARD, test, type App } from './app'

/** The gestures of which every step of an order is made. */
function handsOn({ page, screen }: App) {
  // Toasts are popups too, so they are left out; otherwise a message on the screen would count as
  // an open sheet. With several sheets open, the last one is taken. The locator is looked up anew
  // at each use, so one constant serves all sheets of a test.
  const sheet = page.locator('.van-popup:visible:not(.van-toast)').last()
  // The label may be just a part of the field's text. `last` matters when a form repeats a label:
  // with two delivery lines, 调配物品 means the line added last.
  const row = (label: string) => screen.locator('.form-field', { hasText: label }).last()
  // The exact name keeps 保存 from matching 保存并派单, and 派单 from matching 重新派单.
  const tap = (name: string) => screen.getByRole('button', { name, exact: true }).last().click()
  // Retries until no sheet is visible, so that the next gesture doesn't land on one that is still
  // closing.
  const closed = () => expect(page.locator('.van-popup:visible:not(.van-toast)')).toHaveCount(0)
  async function confirm() {
    // Sheets word this button in two ways. The anchors keep longer names that contain either word
    // from matching.
    await sheet.getByRole('button', { name: /^(确定|确认)$/ }).click()
    await closed()
  }
  return {
    sheet,
    row,
    tap,
    confirm,
    told: (text: string) => expect(page.getByText(text, { exact: true }).last()).toBeVisible(),
    choose: (name: string) => screen.getByRole('radio', { name, exact: true }).last().click(),
    write: (text: string) => screen.locator('textarea').first().fill(text),
    /** Takes `option` from a list; without one, what the wheels stand on. */
    async pick(label: string, option?: string) {
      // An option closes the sheet by itself, while wheels need `confirm`. A sheet that wants both
      // a choice and a confirmation, like that of 费用科目, can't go through here and is worked by
      // hand in the tests.
      await row(label).click()
      await (option ? sheet.getByText(option, { exact: true }).click() : confirm())
      await closed()
    },
    // Searches first, then clicks the button whose name contains the person's. The name becomes a
    // regular expression, so it must hold no characters that have a meaning there.
    async pickEmployee(label: string, name: string) {
      await row(label).click()
      await screen.getByPlaceholder('搜索员工姓名、电话').fill(name)
      await screen.getByRole('button', { name: new RegExp(name) }).click()
    },
  }
}

test('a repair goes from its room to a bill, is sent back, done again, accepted and rated', async ({ app }) => {
  // Triples the time limit, since this one test walks through the whole life of an order.
  test.slow()
  const { page, screen, store } = app
  const { sheet, row, tap, confirm, told, choose, write, pick, pickEmployee } = handsOn(app)
  // Asks the backend's own function for the room's cell, without the screen. The cast hides that
  // the context holds nothing but the store: if `toCell` came to read more of it, this would fail
  // at run time and not in the type check.
  const hasWrench = () => toCell({ store } as Context, store.houses.rooms.get('h6')!).isRepairUndone === 1
  const stands = (status: string) => expect(screen.locator('.head .tags')).toContainText(status)
  await app.signIn()
  await app.visit('pages/house/detail?houseId=h6')
  await screen.getByText('租后服务').click()
  await tap('添加维修工单')
  // Saved while still empty, to see that the missing address is named.
  await tap('保存')
  await told('请填写报修地址')
  await row('报修地址').click()
  // An entry with a contact is known by its mobile number: a 1 and ten more digits.
  await sheet
    .getByText(/1\d{10}/)
    .first()
    .click()
  await pick('上门日期')
  await pick('上门时间段', '13:00 - 18:00')
  await pick('维修物件类型')
  await write('厨房水龙头漏水')
  // The wait has to begin before the tap, or the event could pass unheard. It is awaited
  // afterwards, because the tap is what sets it off.
  const chooser = page.waitForEvent('filechooser')
  await tap('添加视频')
  await (await chooser).setFiles({ name: '漏水.mp4', mimeType: 'video/mp4', buffer: Buffer.from('video') })
  await expect(screen.locator('.item.video')).toBeVisible()
  // Saving waits for the end of the upload, as the order is expected to carry the id of the file.
  await expect(screen.getByText('上传中')).toBeHidden()
  await tap('保存')
  await told('添加成功')
  await screen.getByText('待处理').click()
  const [order] = store.workOrders.by('room', 'h6')
  expect(order!.fileIds).toHaveLength(1)
  expect(hasWrench()).toBe(true)

  // The order is marked urgent at the first dispatch alone, yet 加急 is looked for after both: a
  // change of handler must keep the mark.
  for (const [step, handler] of [
    ['派单', '马强'],
    ['改派', '朱师傅'],
  ] as const) {
    await tap(step)
    if (step === '派单') await row('是否加急处理').getByRole('switch').click()
    await pickEmployee('处理人', handler)
    await tap('确认')
    await told(`${step}成功！`)
    await stands('处理中')
    await stands('加急')
  }
  await tap('催单')
  await confirm()
  await told('催单成功')

  await tap('完成')
  await expect(row('维修人')).toContainText('朱师傅')
  await write('更换阀芯')
  await tap('添加费用')
  await pick('承担方', '租客')
  // `pick` doesn't fit here, since it expects the sheet to close on the choice, and this one stays
  // open until it is confirmed.
  await row('费用科目').click()
  await sheet.getByText('维修费', { exact: true }).click()
  await confirm()
  await row('金额').locator('input').fill('85.5')
  await row('费用周期').click()
  await confirm()
  // The first 保存 puts the fee into the report, where its bearer then shows; the second sends the
  // report itself.
  await tap('保存')
  await expect(screen).toContainText('承担方：租客')
  await tap('保存')
  await stands('待验收')

  await tap('验收')
  await choose('驳回')
  await write('仍在渗水')
  // Rejects and dispatches in one go, so the order is back in 处理中 without a separate 派单.
  await tap('保存并派单')
  await pickEmployee('处理人', '朱师傅')
  await tap('确认')
  await stands('处理中')
  await tap('完成')
  // No fee is entered this time. The one from the rejected report has to last, which the bills at
  // the end prove.
  await write('更换整个水龙头')
  await tap('保存')
  await tap('验收')
  await screen.getByRole('checkbox', { name: '代租客垫付' }).click()
  await expect(row('结算对象')).toContainText('供应商')
  await tap('保存')
  await stands('已完结')

  await tap('评价')
  await tap('确定')
  // Stars are required: without them the rating is refused and the form stays open for the next
  // tap.
  await told('请选择好评星级')
  // Counted from zero, so this is the fourth star.
  await screen.locator('.van-rate__item').nth(3).click()
  await tap('确定')
  await told('评价成功')
  await screen.getByText('跟进记录', { exact: true }).click()
  // The log runs from the newest entry to the oldest, so the pattern reads the test backwards.
  await expect(screen).toContainText(/评价.*验收通过.*完成工单.*重新派单.*验收驳回.*催单.*改派.*派单.*创建工单/)

  // Done twice, charged once; and what was advanced is owed to the supplier.
  const bills = store.bills.by('cause', order!.id)
  // Amounts are in cents: the 85.5 typed above becomes 8550. The tenant's contract owes it, and
  // the house's bill carries the same sum with a minus, so the two cancel out.
  expect(bills.map(bill => [bill.source, stateOf(store, bill).outstanding])).toEqual([
    ['tenantContract', 8550],
    ['house', -8550],
  ])
  await page.goBack()
  await expect(screen.getByText('已完结')).toBeVisible()
  expect(hasWrench()).toBe(false)
  await screen.getByText('财务账单').click()
  await expect(screen.getByText('维修工单-维修费')).toHaveCount(2)
})

test('a complaint names who is to blame, and comes back when it is rated unsolved', async ({ app }) => {
  const { page, screen } = app
  const { sheet, row, tap, told, choose, write, pick, pickEmployee } = handsOn(app)
  await app.signIn()
  await app.visit('pages/workorder/complaint/index')
  await screen.getByRole('button', { name: /添加|新增/ }).click()
  await row('投诉地址').click()
  await sheet.getByRole('textbox').fill('文鼎苑')
  await sheet
    .getByText(/1\d{10}/)
    .first()
    .click()
  await pick('投诉类型', '服务态度')
  await write('管家答应的事没有下文')
  // Assigns straight from the form for a new complaint, which is why it is counted under 处理中 at
  // once.
  await tap('指派')
  await pickEmployee('处理人', '梁思雨')
  await tap('确认')
  await told('指派成功')
  await expect(screen.getByRole('button', { name: /处理中/ }).first()).toContainText('1')
  await screen.getByText('管家答应的事没有下文').click()
  await screen.getByText('租客合同').click()
  await expect(screen).toContainText('房源所属管家')
  await page.goBack()

  await tap('完成')
  // 有责 makes the person to blame compulsory, so the first save is refused until 责任人 is filled in.
  await choose('有责')
  await write('已致歉')
  await tap('保存')
  await told('请选择责任人！')
  await pickEmployee('责任人', '吴倩')
  await tap('保存')
  await tap('验收')
  // The acceptance form brings along the person named on completion; nothing is picked again here.
  await expect(row('责任人')).toContainText('吴倩')
  await tap('保存')
  await tap('评价')
  await screen.locator('.van-rate__item').first().click()
  await choose('未解决')
  await tap('确定')
  // The text of all buttons run together: 取消工单, 编辑 and 重新派单. 未解决 has reopened the order, so it can
  // be dispatched again.
  await expect(screen.locator('.operations')).toHaveText('取消工单编辑重新派单')
  await expect(screen.getByText('有责 / 吴倩')).toHaveCount(2)
})

test('a delivery moves goods from the warehouses into the room', async ({ app }) => {
  const { page, screen, store } = app
  const { sheet, row, tap, confirm, told, choose, pick } = handsOn(app)
  const { id: mattress } = goodsKinds.find(({ name }) => name === '床垫')!
  // Rooms and warehouses are both places with goods records, so one function counts the pieces in
  // either.
  const mattressesIn = (placeId: string) =>
    piecesOf(recordsIn(store, placeId).filter(({ details }) => details.goodsId === mattress))
  await app.signIn()
  await app.visit('pages/house/detail?houseId=h6')
  await screen.getByText('租后服务').click()
  await screen.getByText('配货', { exact: true }).click()
  await tap('添加配货工单')
  await pick('配货物品', '床垫')
  await pick('收货人类型', '员工')
  await row('收货人姓名').click()
  await screen.getByPlaceholder('员工姓名/员工电话').fill('马')
  await screen.getByText(/马强-/).click()
  await tap('保存')
  await screen.getByText('待处理').click()

  await tap('完成')
  await choose('仓库调配')
  await row('调配物品').click()
  await screen.getByText(/西湖总仓 ·/).click()
  // Clicked before the second warehouse is chosen: the locator names neither `first` nor `last`,
  // and a click refuses more than one match.
  await screen.locator('.van-stepper__plus').click()
  await screen.getByText(/滨江门店库房 ·/).click()
  await tap('确定')
  await expect(row('总价').locator('input')).toHaveValue('2580')

  // What one line takes isn't there for another.
  await tap('添加物品')
  await screen.getByText('物品', { exact: true }).last().click()
  await sheet.getByText('床垫', { exact: true }).click()
  await choose('仓库调配')
  await row('调配物品').click()
  await expect(screen.getByText('西湖总仓 · 8件')).toBeVisible()
  // Leaves the chooser without taking anything; the second line is then deleted, so that the first
  // alone is delivered.
  await page.goBack()
  await tap('删除')
  await row('费用科目').click()
  await sheet.getByText('杂费', { exact: true }).last().click()
  await confirm()
  await tap('保存')
  await tap('验收')
  await tap('保存')
  await told('工单验收成功')
  // The room has its three mattresses, and 8 is the number that the second line's chooser already
  // offered from 西湖总仓 while the first was unsaved.
  expect(['h6', 'wh1', 'wh2'].map(mattressesIn)).toEqual([3, 8, 2])
  await page.goBack()
  await screen.getByText('房源信息', { exact: true }).first().click()
  await expect(screen).toContainText(/床垫\s*X\s*3/)
})

test('a report that was written when the session ended is there again, with its fees once', async ({ app }) => {
  const { screen, store } = app
  const { tap, write } = handsOn(app)
  const report = screen.locator('textarea').first()
  const order = store.workOrders.all().find(({ kind, status }) => kind === 'repair' && status === 2)!
  const subjectList = [{ undertaker: 1, feeSubjectId: 'service-5', feeSubjectName: '维修费', money: '60' }]
  // With this setting the form brings a fee of 60 by itself, so a restored draft could end up with
  // it twice.
  configure(store, { fields: { 'workorder.repair/subject': { subjectList } } })
  // Runs before and after the session ends. The sum is expected in two places both times; a fee
  // added to the draft again would raise that count.
  async function begin() {
    await app.signIn(STEWARD)
    await app.follow(`pages/workorder/completeClean?kind=repair&id=${order.id}`)
    await expect(screen.getByText('+60.00')).toHaveCount(2)
  }
  await begin()
  await write('更换阀芯')
  // Answers the next completion with 401, once, so the report is lost on its way and signing in
  // again has to bring it back.
  store.faults.add({ path: '/app2b/repair/complete', times: 1, reply: { code: '401' } })
  await tap('保存')
  await begin()
  await expect(report).toHaveValue('更换阀芯')
})

test('a delivery that failed brings nothing and costs nothing', async ({ app }) => {
  const { screen, store } = app
  const { tap, told, choose, write } = handsOn(app)
  const order = store.workOrders.all().find(({ kind, status }) => kind === 'distribution' && status === 2)!
  await app.signIn()
  await app.visit(`pages/workorder/distribution/detail?id=${order.id}`)
  await tap('完成')
  await choose('未完成')
  await tap('保存')
  await told('请填写未完成原因')
  await write('供应商缺货')
  await tap('保存')
  // The step itself succeeds although the delivery failed: the order is completed with the outcome
  // 未完成.
  await told('完成工单成功')
  await expect(screen).toContainText('未完成')
  expect(store.workOrders.get(order.id)!.completion).toMatchObject({ completeIsSolve: 0, actualGoodsList: [] })
})

test('a refused order is mended and goes back into its approval', async ({ app }) => {
  const { screen, store } = app
  const { tap, told, write } = handsOn(app)
  const { id } = store.workOrders.by('room', 'h2').findLast(({ kind }) => kind === 'clean')!
  await app.signIn(AGENT)
  await app.visit(`pages/plugin/cleaningDetail?id=${id}`)
  await expect(screen.locator('.operations')).toHaveText('重新提交取消工单')
  // The same order, opened as an approval: the buttons come in another order and 评论 joins them.
  await app.visit(`pages/plugin/cleaningDetail?id=${id}&isApprove=1`)
  await expect(screen.locator('.operations')).toHaveText('取消工单评论重新提交')
  await tap('重新提交')
  await write('租客退租，需再做一次')
  // The reply is lost once, yet the user must hear of success and the order must be in approval
  // again, with 撤销 on offer.
  store.faults.add({ path: '/app2b/clean/resubmit', times: 1, loseReply: true })
  await tap('保存')
  await told('重新提交成功')
  await expect(screen.locator('.operations')).toHaveText('撤销评论催办')
  await tap('撤销')
  await app.agree()
  await told('撤销成功')
  await expect(screen.locator('.operations')).toHaveCount(0)
})

test('an approver lets a delivery through, which can then be dispatched', async ({ app }) => {
  const { screen, store } = app
  const { sheet, tap } = handsOn(app)
  const { id } = store.workOrders.by('room', 'h2').findLast(({ kind }) => kind === 'distribution')!
  await app.signIn()
  await app.visit('pages/approve/index')
  await screen.getByText(/配货/).first().click()
  await expect(screen).toContainText('原床垫塌陷，申请更换')
  // Approval is given on the order's own page, and 派单 is expected there right after it.
  await app.visit(`pages/workorder/distribution/detail?id=${id}`)
  await tap('审批通过')
  await sheet.getByRole('button', { name: '同意' }).click()
  await expect(screen.locator('.operations')).toContainText('派单')
})

test('a steward works from the list, whose counts follow, and is offered only what the role may do', async ({
  app,
}) => {
  const { page, screen } = app
  const { sheet, tap, told, write } = handsOn(app)
  const count = (name: string) => screen.getByRole('button', { name }).first()
  await app.signIn(STEWARD)
  await app.visit('pages/plugin/repairIndex?type=2')
  // The number leads the button's text. `\D` after it keeps 10 or 12 from passing for 1.
  await expect(count('待验收')).toHaveText(/^1\D/)
  await expect(screen.getByRole('button', { name: '改派' })).toHaveCount(0)
  await screen.getByRole('button', { name: '开门' }).first().click()
  await expect(sheet).toContainText('临时密码')
  // Going back closes the sheet with the password and leaves the list in place, where the next
  // line goes on.
  await page.goBack()
  // `tap` would take the last such button; in a list of orders the first is wanted.
  await screen.getByRole('button', { name: '完成', exact: true }).first().click()
  await write('已修好')
  await tap('保存')
  await told('完成工单成功')
  await expect(count('待验收')).toHaveText(/^2\D/)
  await count('待验收').click()
  await screen.getByText('维修内容').first().click()
  await expect(screen.getByText('报修信息')).toBeVisible()
  // An order awaiting acceptance offers this role no operations, but a follow-up record can still
  // be added below.
  await expect(screen.locator('.operations')).toHaveCount(0)
  await screen.getByText('跟进记录', { exact: true }).click()
  await tap('添加跟进记录')
  await write('已电话回访')
  await tap('保存')
  await expect(screen.getByText('已电话回访')).toBeVisible()
})

test('an order with a typed address is asked about after a lost reply, and tied to its house later', async ({
  app,
}) => {
  const { page, screen, store } = app
  const { sheet, row, tap, confirm, told, choose, write, pick, pickEmployee } = handsOn(app)
  // The first span is limited to 0 visits and thus full from the start; the second has no limit.
  const list = [
    { minValue: 9, maxValue: 12, restriction: 1, upperLimit: 0 },
    { minValue: 14, maxValue: 18, restriction: 0 },
  ]
  configure(store, { fields: { 'workorder.universal': { visitTimeNew: { required: 1, list } } } })
  await app.signIn()
  await app.visit('pages/workorder/universal/add')
  await choose('公司')
  await row('申请地址').click()
  await sheet.getByRole('textbox').fill('门店后院')
  await confirm()
  await pick('来源渠道', '电话登记')
  await pick('上门日期')
  await pick('上门时间段', '09:00 - 12:00')
  // A full span can be picked, but its row says so. The next `pick` replaces it.
  await expect(row('上门时间段')).toContainText('该时段已约满')
  await pick('上门时间段', '14:00 - 18:00')
  // Cuts off one request before it reaches the backend. The app can't tell whether the order
  // arrived, so it asks: first the answer is not to submit, and after the next save it is to
  // submit all the same.
  await page.route('**/universal/add', route => route.abort(), { times: 1 })
  await tap('保存')
  await write('换一把门锁')
  await tap('派单')
  await pickEmployee('处理人', '马强')
  await tap('确认')
  await page.getByRole('button', { name: '暂不提交' }).click()
  await page.goBack()
  await tap('放弃')
  await tap('保存')
  await page.getByRole('button', { name: '仍要提交' }).click()
  // A click refuses more than one match, so this also shows that a single order came of the two
  // attempts.
  await screen.getByText('门店后院').click()
  await tap('关联房源')
  await screen.getByRole('textbox').fill('文鼎苑')
  await screen.getByText(/302室/).first().click()
  await tap('关联房源')
  await told('关联房源成功')
  await expect(screen.locator('.card.head')).toContainText('302室')
  await tap('取消工单')
  // The page's button and the sheet's bear the same name, so the confirming one is sought in the
  // sheet. 删除 is tapped after the cancellation, and asks in the same way.
  await sheet.getByRole('button', { name: '取消工单' }).click()
  await tap('删除')
  await sheet.getByRole('button', { name: '删除' }).click()
  await told('已删除')
  await expect(screen.getByText('门店后院')).toHaveCount(0)
})

test('rows and counts follow the filters alike', async ({ app }) => {
  const { page, screen } = app
  const { tap } = handsOn(app)
  const total = screen.getByRole('button', { name: /\d+\s*全部/ })
  await app.signIn()
  await app.visit('pages/plugin/repairIndex')
  await tap('更多')
  await tap('待结算')
  await tap('确认')
  await expect(total).toHaveText(/^1\D/)
  // Each row bears this label once, so counting labels counts rows, to be compared with the total
  // in the button.
  await expect(screen.getByText('维修内容')).toHaveCount(1)
  await screen.getByPlaceholder('搜索维修工单').fill('门店仓库')
  await page.keyboard.press('Enter')
  await expect(total).toHaveText(/^0\D/)
  await expect(screen.getByText('维修内容')).toHaveCount(0)
})
