import { dateParts, getMonthDays, parseDate } from '../src/core/date'
import { collectBill, stateOf } from '../backend/areas/bills/bills'
import { handoverOf } from '../backend/areas/handover/actions'
import { ownerObstacles } from '../backend/areas/houses/admission'
import { emptyBefore } from '../backend/areas/houses/testRooms'
import { addCustomer } from '../backend/areas/people/customers'
import { book } from '../backend/areas/reservations/actions'
import { addDays, today } from '../backend/clock'
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { AGENT, expect, holdBack, test } from './app'
import { formOf } from './forms'

const FORM = 'pages/contract/tenant/addTenantContract'

test('signs a year from the 10th with a free week and a monthly fee, and bills it to the fen', async ({ app }) => {
  const { page, screen, store } = app
  const { row, press, type, spin, choose, told } = formOf(app)
  emptyBefore(store, ['h1'], addDays(today(store), -31))
  await app.signIn()
  await app.visit('pages/contract/tenant/index')
  await screen.getByRole('button', { name: '新增' }).click()
  await row('房源地址').click()
  await screen.getByPlaceholder('房源编号/房源地址').fill('翠苑三区1栋2单元1301室')
  await press('确定')
  await told('未选择房源，按“翠苑三区1栋2单元1301室”登记？')
  await press('确认')
  await expect(screen.getByText('该地址未关联系统内的房源')).toBeVisible()
  await row('房源地址').click()
  await screen.locator('.sheet li').first().click()
  await expect(row('月租金').locator('input')).toHaveValue('3400')

  await type('姓名', '林小满')
  await type('手机号', '13711112222')
  await spin('开始日期', '10日')
  await press('1年')
  await spin('免租期', '7天')
  await type('月租金', '3333.33')
  await press('添加其他费用')
  await row('费用科目').click()
  await screen.getByText('宽带费', { exact: true }).click()
  await press('确认')
  await choose('付款方式', '月付')
  await type('金额', '59.9')
  await press('保存')
  await press('下一步')
  await press('确认保存')
  await told('邀请租客付款')
  await page.goBack()
  await expect(screen.locator('.list-card').first()).toContainText('林小满')

  const contract = currentContract(store, 'h1')!
  const freeWeek = Math.round((333_333 * 7) / getMonthDays(contract.begin))
  const billed = store.bills.by('source', contract.id).reduce((sum, bill) => sum + stateOf(store, bill).outstanding, 0)
  expect([dateParts(contract.begin).day, billed]).toEqual([10, 13 * 333_333 - freeWeek + 12 * 5990])
})

test('asks before the bills whether somebody who has a home already signs a contract', async ({ app }) => {
  const { page, store } = app
  const { press, type, fillBasics } = formOf(app)
  const { phone = '' } = store.customers.get(currentContract(store, 'h2')!.customerId)!
  await app.signIn()
  await app.visit(`${FORM}?type=houseFul&houseId=h1`)
  await fillBasics()
  store.faults.add({ path: '/app2b/renter_contract/list_sign_period', delay: 1000 })
  await type('手机号', phone)
  await press('下一步')
  await expect(page.getByText(/是否继续办理签约/)).toBeVisible()
  await press('取消')
  await press('下一步')
  await expect(page.getByText('确认保存')).toBeVisible()
})

test('asks about the home of a tenant also where the first reply was lost', async ({ app }) => {
  const { page, store } = app
  const { press, type, fillBasics, told } = formOf(app)
  const { phone = '' } = store.customers.get(currentContract(store, 'h2')!.customerId)!
  await app.signIn()
  await app.visit(`${FORM}?type=houseFul&houseId=h1`)
  await fillBasics()
  store.faults.add({ path: '/app2b/renter_contract/list_sign_period', times: 1, loseReply: true })
  await type('手机号', phone)
  await page.keyboard.press('Tab')
  await told('网络错误')
  await press('下一步')
  await expect(page.getByText(/是否继续办理签约/)).toBeVisible()
})

test('a contract that may have been saved without a reply is to be looked up, not refused for its own sake', async ({
  app,
}) => {
  const { press, fillBasics, told } = formOf(app)
  await app.signIn()
  await app.visit(`${FORM}?type=houseFul&houseId=h1`)
  await fillBasics()
  await press('下一步')
  app.store.faults.add({ path: '/app2b/renter_contract/add', times: 1, loseReply: true })
  await press('确认保存')
  await told('未能确认是否已提交')
  await press('确认保存')
  await told('上次提交可能已经成功')
})

test('gives a save up for whoever has left its form before the bills had come once more', async ({ app }) => {
  const { page, store } = app
  const { press, fillBasics, told } = formOf(app)
  await app.signIn()
  await app.visit(`${FORM}?type=houseFul&houseId=h1`)
  await fillBasics()
  await press('下一步')
  await expect(page.getByRole('button', { name: '确认保存' })).toBeVisible()
  const answer = await holdBack(page, '/renter_contract/preview_contract_bills')
  await press('确认保存')
  await page.goBack()
  await told('正在提交，请稍候')
  await page.goBack()
  await expect(page).toHaveURL(/addTenantContract/)
  answer()
  await told('已返回，未提交')
  expect(currentContract(store, 'h1')).toBeUndefined()
  // The form below can go on.
  await press('下一步')
  await press('确认保存')
  await expect.poll(() => currentContract(store, 'h1')).toBeDefined()
})

test('finds a tenant on the blacklist also where the first reply was lost', async ({ app }) => {
  const { row, press, fillBasics, told } = formOf(app)
  await app.signIn()
  await app.visit(`${FORM}?type=houseFul&houseId=h1`)
  await expect(row('手机号')).toBeVisible()
  app.store.faults.add({ path: '/users/tenant_member/check_black_member', times: 1, loseReply: true })
  await fillBasics('13900004444')
  await told('该用户已被加入黑名单')
  await press('下一步')
  await expect(row('手机号')).toHaveClass(/failed/)
})

test('has the rent looked at again that was worked out without the prices of the house', async ({ app }) => {
  const { page, store } = app
  const { press, fillBasics, told } = formOf(app)
  await app.signIn()
  store.faults.add({ path: '/app2b/house/list_pay_period_other_fee', times: 1, status: 502 })
  await app.visit(`${FORM}?type=houseFul&houseId=h1`)
  await fillBasics()
  await press('下一步')
  await told('已取得房源的价格方案，请核对租金和费用')
  await press('下一步')
  await expect(page.getByText('确认保存')).toBeVisible()
})

test('keeps what was decided on the bills through a step back and the end of the session', async ({ app }) => {
  const { page, screen, store } = app
  const { press, fillBasics } = formOf(app)
  const paid = screen.getByRole('checkbox', { name: '第2期已收' }).first()
  const begin = () => app.follow(`${FORM}?type=houseFul&houseId=h1`)
  await app.signIn()
  await begin()
  await fillBasics()
  await press('下一步')
  await paid.click()
  await page.goBack()
  await press('下一步')
  await expect(paid).toBeChecked()
  store.faults.add({ path: '/app2b/renter_contract/add', times: 1, reply: { code: '401' } })
  await press('确认保存')
  await app.signIn()
  await begin()
  await press('下一步')
  await expect(paid).toBeChecked()
})

test('loses nothing to a blacklisted tenant, a picker or a refused save, and refuses an overlap', async ({ app }) => {
  const { page, screen, store } = app
  const { row, press, type, fillBasics, told } = formOf(app)
  await app.signIn()
  await app.visit(`${FORM}?type=houseFul&houseId=h2`)
  await fillBasics('13900004444')
  await press('下一步')
  await told('该用户已被加入黑名单')
  await type('手机号', '13711112222')
  await type('月租金', '4100')

  for (const label of ['收租日', '租期自定义', '同住人', '签约人', '物业交割']) {
    await row(label).click()
    await expect(page).not.toHaveURL(/addTenantContract/)
    await page.goBack()
    await expect(page).toHaveURL(/addTenantContract/)
  }
  await press('下一步')
  await told('租期不能重叠')
  await expect(row('姓名').locator('input')).toHaveValue('林小满')
  await expect(row('月租金').locator('input')).toHaveValue('4100')
  expect(store.tenantContracts.by('room', 'h2').some(({ price }) => price === 410_000)).toBe(false)

  await page.goBack()
  await press('继续填写')
  await expect(screen.getByText('承租人信息')).toBeVisible()
})

test("follows another department's form, down to the readings that its handover requires", async ({ app }) => {
  const { screen, store } = app
  const { row, press, type, choose, fillBasics, told } = formOf(app)
  const room = store.houses.rooms
    .all()
    .find(
      ({ id, home, price, genderRequire, lock, setStatus }) =>
        home.deptId === 'd112' &&
        home.id !== id &&
        price &&
        !genderRequire &&
        !lock &&
        !setStatus &&
        !currentContract(store, id) &&
        !store.reservations.by('room', id).length &&
        !ownerObstacles(store, [home.id]).length,
    )!
  store.faults.add({ path: '/app2b/renter_contract/check_tmall_trade', times: 1, reply: { code: '200', data: 1 } })
  await app.signIn()
  await app.visit(`${FORM}?type=houseFul&houseId=${room.id}`)
  await expect(row('付款方式')).toContainText('押1 付1')
  await expect(row('收租日')).toContainText('固定5号收租')
  await expect(screen.getByText('80元/月')).toBeVisible()
  await fillBasics()
  await row('月租金').locator('input').fill('1')
  await press('下一步')
  await told('租金不可低于')
  await press('下一步')
  await told('证件号不能为空')

  await choose('证件类型', '护照')
  await type('证件号', 'E12345678')
  for (const type of ['身份证', '护照']) {
    await row('天猫交易').getByRole('switch').click()
    await expect(row('证件类型')).toContainText(type)
  }
  await choose('证件类型', '身份证')
  await type('证件号', '110101199003074478')
  await row('客户来源').scrollIntoViewIfNeeded()
  await press('下一步')
  await expect(row('证件号')).toHaveClass(/failed/)
  await expect(row('证件号')).toBeInViewport()
  await type('证件号', '110101199003074477')
  await press('其他信息')
  await type('紧急联系人姓名', '林大山')
  await type('紧急联系人电话', '13711113333')
  await press('确定')
  await expect(screen.locator('.sheet')).toBeHidden()
  await choose('客户来源', '门店上门')
  await press('下一步')
  await told('请完善物业交割!')

  await row('物业交割').click()
  await press('保存')
  await told('电表信息不能为空')
  await press('更新')
  await expect(screen.getByText('更新成功')).toBeVisible()
  await expect(screen.getByText('更新成功')).toBeHidden()
  for (const name of ['电表', '水表'])
    await screen.getByRole('group', { name, exact: true }).last().getByRole('textbox').fill('88.5')
  await press('保存')
  await expect(row('物业交割')).toContainText('已填写')
  await press('下一步')
  await press('确认保存')
  await told('邀请租客付款')

  const { id, details, signer } = currentContract(store, room.id)!
  expect(details.customFieldConfigList).toMatchObject([
    { mark: 'purpose', value: '自住' },
    { mark: 'pets', value: null },
    { mark: 'plate', value: null },
  ])
  expect(signer).toMatchObject({ birthday: '1990-03-07', emergencyName: '林大山' })
  expect(JSON.stringify(handoverOf(store, { bizId: id, roomId: room.id, scene: 1 }))).toContain('88.5')

  await app.visit(`${FORM}?id=${id}&addType=addType&contractResetStatus=contractResetStatus`)
  await expect(row('物业交割')).toContainText('已填写')
  await press('下一步')
  await expect(screen.getByRole('heading', { name: '账单预览' })).toBeVisible()
})

test('has an agent fill in the template, and holds the contract back until it is approved', async ({ app }) => {
  const { screen, store } = app
  const { press, type, choose, fillBasics, told } = formOf(app)
  await app.signIn(AGENT)
  await app.visit(`${FORM}?type=houseFul&houseId=h1`)
  await fillBasics()
  await type('证件号', '110101199003074477')
  await screen.getByRole('radio', { name: '电子合同' }).click()
  await choose('合同模板', '房屋租赁合同（含补充条款）')
  await press('下一步')
  await press('确认保存')
  await screen.locator('textarea').first().fill('可养一只<b>猫</b>')
  await expect(screen.locator('article')).toContainText('补充约定：可养一只<b>猫</b>')
  await expect(screen.locator('article')).toContainText(/账单：\d+笔/)
  await press('确定')
  await told('请先完善合同信息')
  const clause = '乙方退租时须结清水电燃气费用。'.repeat(60)
  await screen.locator('textarea').last().fill(clause)
  await press('确定')
  await told('已提交审批')

  const { id, isSigned, customParamList } = currentContract(store, 'h1')!
  expect([isSigned, store.signings.by('record', id)]).toEqual([false, []])
  expect(customParamList).toContain('可养一只')
  expect(customParamList).toContain(clause)
})

test('turns a reservation into a contract, which can then be made anew and renewed', async ({ app }) => {
  const { page, screen, store } = app
  const { row, press, type, told } = formOf(app)
  const { tenantId, maintainerId: signEmpId } = store.houses.rooms.get('h1')!.home
  const customerId = addCustomer(store, { tenantId, name: '沈佳宜', phone: '13612345678' }).id
  const reservation = book(store, {
    tenantId,
    roomId: 'h1',
    customerId,
    signEmpId,
    money: 50_000,
    signDate: today(store),
  })
  collectBill(store, { billId: store.bills.by('source', reservation.id)[0]!.id, empId: signEmpId })
  const owed = (id: string) =>
    store.bills.by('source', id).reduce((sum, bill) => sum + stateOf(store, bill).outstanding, 0)
  async function save() {
    await press('下一步')
    await press('确认保存')
    await told('邀请租客付款')
  }

  await app.signIn()
  await app.visit(`${FORM}?houseId=h1`)
  await screen.getByText('沈佳宜').click()
  await expect(row('手机号').locator('input')).toBeDisabled()
  await type('姓名', '沈佳怡')
  await press('3个月')
  await press('下一步')
  await expect(screen.getByRole('heading', { name: '账单预览' })).toBeVisible()
  await told('定金抵扣')
  await page.goBack()
  await save()
  const { id, price } = currentContract(store, 'h1')!
  expect([owed(id), Boolean(reservation.ended)]).toEqual([4 * price - 50_000, true])

  await app.visit(`${FORM}?id=${id}&addType=addType&contractResetStatus=contractResetStatus`)
  await type('月租金', '3000')
  await save()
  expect(owed(id)).toBe(4 * 300_000 - 50_000)

  await app.visit(`${FORM}?id=${id}&addType=addType`)
  await expect(row('月租金').locator('input')).toHaveValue('3000')
  await save()
  expect(owed(store.tenantContracts.get(id)!.renewedBy!)).toBe(3 * 300_000)
})

test('credits what is paid while the bills are looked at, and keeps what was decided on them', async ({ app }) => {
  const { page, screen, store } = app
  const { press, told } = formOf(app)
  const { tenantId, maintainerId: signEmpId } = store.houses.rooms.get('h1')!.home
  const customerId = addCustomer(store, { tenantId, name: '沈佳宜', phone: '13612345678' }).id
  const deposit = { money: 50_000, signDate: today(store) }
  const reservation = book(store, { tenantId, roomId: 'h1', customerId, signEmpId, ...deposit })
  const collect = (source: string) =>
    collectBill(store, { billId: store.bills.by('source', source)[0]!.id, empId: signEmpId })
  const owed = (id: string) =>
    store.bills.by('source', id).reduce((sum, bill) => sum + stateOf(store, bill).outstanding, 0)
  await app.signIn()
  await app.visit(`${FORM}?houseId=h1`)
  await screen.getByText('沈佳宜').click()
  await press('3个月')
  await press('下一步')
  await press('修改押金金额')
  await page.getByPlaceholder('请输入金额').fill('3000')
  await app.agree()
  await screen.getByRole('checkbox', { name: '第2期已收' }).click()
  collect(reservation.id)
  await press('确认保存')
  await told('，请核对后再提交')
  await press('确认保存')
  await told('邀请租客付款')
  const { id, price } = currentContract(store, 'h1')!
  expect(owed(id)).toBe(300_000 + 2 * price - 50_000)

  await app.visit(`${FORM}?id=${id}&addType=addType&contractResetStatus=contractResetStatus`)
  await press('下一步')
  await expect(screen.getByRole('heading', { name: '账单预览' })).toBeVisible()
  collect(id)
  await press('确认保存')
  await told('，请核对后再提交')
  await press('确认保存')
  await told('邀请租客付款')
  expect(owed(id)).toBe(3 * price - 300_000)
})

test("holds the end that a renewal proposes to the back end's calendar", async ({ app }) => {
  const { row } = formOf(app)
  await app.signIn()
  app.store.faults.add({
    path: '/app2b/renter_contract/cal_between_date',
    times: 1,
    reply: { code: '200', data: { endDate: parseDate('2030-05-20')!.getTime(), year: 3, mon: 1, day: 2 } },
  })
  await app.visit(`${FORM}?id=${currentContract(app.store, 'h2')!.id}&addType=addType`)
  await expect(row('结束日期')).toContainText('2030.05.20')
})

test('saves no rent periods of a rent before the present one', async ({ app }) => {
  const { page, screen, store } = app
  const { row, press, type, fillBasics, told } = formOf(app)
  await app.signIn()
  await app.visit(`${FORM}?type=houseFul&houseId=h1`)
  await fillBasics()
  await row('租期自定义').click()
  await press('自定义收款周期')
  await expect(screen.getByText('第1段')).toBeVisible()
  await press('保存')
  store.faults.add({ path: '/app2b/renter_contract/split_rent_periods', times: 1, reply: { code: '506', msg: '' } })
  await type('月租金', '3500')
  await press('下一步')
  await told('请重新设置自定义付款周期')
  await type('月租金', '3600')
  await press('下一步')
  await expect(page.getByText('确认保存')).toBeVisible()
})

test('keeps the discount of several houses when another one joins them', async ({ app }) => {
  const { screen } = app
  const { row, press, choose } = formOf(app)
  const vacant = screen.locator('[role=checkbox][aria-disabled=false]').filter({ hasText: '空置' })
  const priceOf = async (index: number) => Number(/([\d.]+)元\/月/.exec(await vacant.nth(index).innerText())![1])
  await app.signIn()
  await app.visit(FORM)
  await press('多房源合同')
  await row('签约房源').click()
  await vacant.nth(0).click()
  await vacant.nth(1).click()
  const [first, second, third] = [await priceOf(0), await priceOf(1), await priceOf(2)]
  await press('确定')
  await expect(row('月租金').locator('input')).toHaveValue(String(first + second))
  await choose('签约折扣', '9折')

  await row('签约房源').click()
  await vacant.nth(2).click()
  await press('确定')
  await expect(row('月租金').locator('input')).toHaveValue(String((9 * (first + second + third)) / 10))
  await expect(row('签约折扣')).toContainText('9折')
})

test("takes over another department's discount, but not over a rent that was typed", async ({ app }) => {
  const { screen, store } = app
  const { row, press, type } = formOf(app)
  const rent = row('月租金').locator('input')
  const grant = (defaultDiscountValue: number) =>
    store.faults.add({
      path: '/app2b/renter_contract/list_lease_discount_options',
      times: 1,
      reply: { code: '200', data: { defaultDiscountValue, options: [{ value: defaultDiscountValue }] } },
    })
  async function moveTo(department: string) {
    await row('所属门店').click()
    await screen.locator('.van-popup').last().getByText(department).last().click()
    await press('确认')
    await expect(row('所属门店')).toContainText(department)
  }
  await app.signIn()
  grant(9.5)
  await app.visit(`${FORM}?type=houseFul&houseId=h1`)
  await expect(rent).toHaveValue('3230')
  grant(9)
  await moveTo('滨江门店')
  await expect(rent).toHaveValue('3060')

  await type('月租金', '3100')
  grant(9.5)
  await moveTo('城西门店')
  await expect(row('收租日')).toContainText('提前5天')
  await expect(rent).toHaveValue('3100')
})

test('bills scattered rent for the days that were chosen', async ({ app }) => {
  const { screen } = app
  const { row, press, spin, fillBasics, told } = formOf(app)
  await app.signIn()
  await app.visit(`${FORM}?type=houseFul&houseId=h1`)
  await fillBasics()
  await spin('开始日期', '10日')
  await row('租期自定义').click()
  await press('零散租期设置')
  await row('零散租期前置').getByRole('switch').click()
  await spin('结束日期', '20日')
  // The rent of these days got lost, and is asked for again by the save.
  app.store.faults.add({ path: '/app2b/renter_contract/calc_scattered_rent', times: 1, loseReply: true })
  await spin('开始日期', '15日')
  await told('网络错误')
  await expect(screen.locator('.form-field', { hasText: '开始日期' }).first()).toContainText(/\.15$/)
  await expect(screen.locator('.form-field', { hasText: '结束日期' }).first()).toContainText(/\.20$/)
  await press('保存')
  await expect(row('租期自定义')).toContainText('零散租期前置')
})
