import { collectBill, stateOf } from '../backend/areas/bills/bills'
import { customerOf } from '../backend/areas/people/customers'
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { CertificateKind, Sex } from '../src/areas/people/codes'
import { formatDate, formatDay } from '../src/core/date'
import { AGENT, expect, STEWARD, test, type App } from './app'
import { formOf } from './forms'

function detailOf({ page, screen, store, visit }: App) {
  const button = (name: string) => screen.getByRole('button', { name, exact: true }).last()
  const press = (name: string) => button(name).click()
  return {
    button,
    press,
    show: (id: string) => visit(`pages/contract/tenant/detail?id=${id}`),
    tab: (name: string) => screen.getByRole('tab', { name, exact: true }).click(),
    told: (text: string) => expect(page.getByText(text).last()).toBeVisible(),
    named: (name: string) =>
      store.tenantContracts.all().findLast(contract => customerOf(store, contract).name === name)!,
    async more(name: string) {
      await press('更多')
      await press(name)
    },
    /** The tenant follows the code on the screen, and the staff member closes it. */
    async follow(action: string) {
      const outside = await page.context().newPage()
      await outside.goto((await screen.locator('[data-link]').getAttribute('data-link'))!)
      await outside.getByRole('button', { name: action }).click()
      await expect(outside.getByRole('button', { name: action })).toBeHidden()
      await outside.close()
      await press('关闭')
    },
  }
}

test('an electronic contract is sent, signed and running, and so is an agreement to it', async ({ app }) => {
  const { screen, store } = app
  const { button, press, more, show, told, follow } = detailOf(app)
  const contract = store.tenantContracts.all().find(({ isSigned, roomIds }) => !isSigned && roomIds.length)!
  await app.signIn()
  await show(contract.id)
  await press('邀请签字')
  await screen.getByText('房屋租赁合同（标准版）').click()
  store.faults.add({
    ...{ path: '/app2b/renter_contract/invite_to_sign', times: 1 },
    reply: { code: '400', msg: '签章服务繁忙' },
  })
  await press('发送')
  await told('签章服务繁忙')
  await press('发送')
  await told('已发送')
  await press('提醒签字')
  await follow('确认签署')
  await expect(screen.getByText('即将搬入', { exact: true })).toBeVisible()

  await more('添加补充协议')
  await expect(button('保存协议')).toBeEnabled()
  await press('保存协议')
  await told('添加成功')
  // A code that was lost on its way is simply asked for again.
  store.faults.add({ path: '/app2b/contract_add_agreement/invite_to_sign', times: 1, loseReply: true })
  await press('邀请签字')
  await press('重新加载')
  await follow('确认签署')
  await expect(screen.getByText('已签字', { exact: true })).toBeVisible()
  await press('预览合同')
  await expect(screen.frameLocator('iframe').getByText(contract.number)).toBeVisible()
})

test('co-residents are added up to the limit of the room, and edits show in the records', async ({ app }) => {
  const { screen, store } = app
  const { press, show, tab, told } = detailOf(app)
  store.houses.rooms.get('h6')!.userLimit = 2
  const contract = currentContract(store, 'h6')!
  await app.signIn()
  await show(contract.id)
  await press('编辑合同信息')
  await screen.getByPlaceholder('仅内部可见').fill('老客户介绍')
  await press('保存')
  await expect(screen.getByText('老客户介绍')).toBeVisible()

  await tab('租客信息')
  await press('添加同住人')
  for (const [index, name] of ['林小满', '林小暑'].entries()) {
    if (index) await screen.getByText('继续添加').click()
    const card = screen.locator('section.card').filter({ hasText: `同住人${index + 1}` })
    await card.locator('input').first().fill(name)
    await card.locator('input').nth(1).fill(`1371111222${index}`)
  }
  // What was typed outlasts the session.
  await app.page.route('**/app2b/**', route => route.fulfill({ json: { code: '401' } }), { times: 1 })
  await press('保存')
  await app.signIn()
  await app.follow(`pages/contract/tenant/detail?id=${contract.id}&tabSign=tenent`)
  await press('添加同住人')
  await press('保存')
  await told('此房源同一入住周期内最多入住2人')
  await screen.getByRole('button', { name: /删除/ }).last().click()
  await press('保存')
  await expect(screen.getByRole('button', { name: /林小满.*入住中/ })).toBeVisible()

  await press('编辑承租人信息')
  await screen.getByPlaceholder('请输入姓名').fill('周改名')
  await press('保存')
  await press('是周改名的，保留')
  await told('修改成功')
  await tab('合同记录')
  await expect(screen.getByText('将合同备注「-」修改为「老客户介绍」')).toBeVisible()
  await expect(screen.getByText('将同住人「-」修改为「林小满」')).toBeVisible()
  await expect(screen.getByText('修改为「周改名」')).toBeVisible()
})

test('a co-resident typed over another one takes over none of their details', async ({ app }) => {
  const { page, screen, store } = app
  const { press, show, tab, told } = detailOf(app)
  const { row, type } = formOf(app)
  const contract = currentContract(store, 'h6')!
  const stay = { beginTime: formatDate(contract.begin), endTime: formatDate(contract.end) }
  const details = { employer: '云帆科技', emergencyName: '林母', paymentNo: '6222021202001234567' }
  const first = { name: '林小满', phone: '13711112220', certificateNo: '110101199003074528' }
  const kinds = { gender: Sex.female, certificationType: CertificateKind.identityCard }
  contract.signer.togetherList = [{ id: 'first', ...first, ...kinds, ...stay, ...details }]
  const saved = () => store.tenantContracts.get(contract.id)!.signer.togetherList!
  const open = async () => {
    await app.follow(`pages/contract/tenant/detail?id=${contract.id}&tabSign=tenent`)
    await press('编辑同住人')
  }
  await app.signIn()
  await show(contract.id)
  await tab('租客信息')
  await press('编辑同住人')
  await type('电话', '13711112221')
  await press('保存')
  await told('保存成功')
  expect(saved()).toMatchObject([{ ...first, phone: '13711112221', ...stay, ...details }])

  await press('编辑同住人')
  const next = { name: '黄磊', phone: '13899990000', certificateNo: '330106199102030034' }
  await type('姓名', next.name)
  await type('电话', next.phone)
  await type('证件号码', next.certificateNo)
  await press('保存')
  await expect(
    screen.getByText('收款账号 尾号4567、工作单位、紧急联系人 登记在「林小满」名下，现在是「黄磊」'),
  ).toBeVisible()
  await press('是林小满的，清空')
  // The answer outlasts the session.
  await page.route('**/app2b/**', route => route.fulfill({ json: { code: '401' } }), { times: 1 })
  await press('保存')
  await app.signIn()
  await open()
  await expect(row('姓名').locator('input')).toHaveValue(next.name)
  await press('保存')
  await told('保存成功')
  expect(saved()).toMatchObject([{ id: 'first', ...next, ...stay }])
  for (const detail of Object.keys(details)) expect(saved()[0]).not.toHaveProperty(detail, expect.anything())
})

test('a void frees the room and its open bills, and the contract can then be deleted', async ({ app }) => {
  const { screen, store } = app
  const { press, more, show, told } = detailOf(app)
  const { id } = currentContract(store, 'h6')!
  await app.signIn()
  await show(id)
  store.faults.add({ path: '/app2b/renter_contract/pre_invalid', reply: { code: '500', msg: '系统繁忙' } })
  await more('作废')
  await screen.getByPlaceholder('请输入作废原因').fill('签错了房间')
  await press('确认作废')
  await told('作废成功')
  expect(currentContract(store, 'h6')).toBeUndefined()
  expect(store.bills.by('source', id).filter(bill => stateOf(store, bill).outstanding)).toEqual([])

  await show(id)
  await expect(screen.getByText('签错了房间')).toBeVisible()
  await press('删除')
  await screen.locator('.van-popup').getByRole('button', { name: '删除' }).click()
  await told('已删除')
  await show(id)
  await expect(screen.getByText('数据已删除')).toBeVisible()
})

test('a renewal and a reset begin only once their checks have passed', async ({ app }) => {
  const { page, screen } = app
  const { press, more, show, told, named } = detailOf(app)
  await app.signIn()
  await show(named('阮清和').id)
  await screen.getByRole('button', { name: /处差异/ }).click()
  await expect(screen.getByText('押 1 付 6')).toBeVisible()
  await press('关闭')
  await more('重置')
  await told('已产生收支无法重置')
  await press('续签')
  await expect(page).toHaveURL(/addTenantContract.*addType/)

  await show(named('宋知遥').id)
  await press('重置')
  await screen.getByText('重置并重新签署').click()
  await expect(page).toHaveURL(/addTenantContract.*resetType=1/)
})

test('a reset of bills begins after what the tenant has paid meanwhile', async ({ app }) => {
  const { page, store } = app
  const { row, press, type, told } = formOf(app)
  const { id, signEmpId: empId } = currentContract(store, 'h2')!
  const open = () =>
    store.bills
      .by('source', id)
      .filter(bill => bill.begin > store.now() && !bill.closed && stateOf(store, bill).outstanding)
      .sort((one, other) => one.begin - other.begin)
  await app.signIn()
  await app.visit(`pages/ownerContract/resetBill?contractId=${id}&type=2`)
  await type('房屋租金', '3456')
  await row('收租日').click()
  await type('天数', '3')
  await press('保存')
  await press('下一步')
  await expect(page.getByText('确认重置')).toBeVisible()
  // A reply that was just read is kept for a moment.
  await page.waitForTimeout(1600)
  const [next, second] = open()
  collectBill(store, { billId: next!.id, empId })
  await press('确认重置')
  await told('不能包含已收付的账单')
  await page.goBack()
  await expect(row('开始日期')).toContainText(formatDay(second!.begin))
  await press('下一步')
  await press('确认重置')
  await told('重置成功')
  expect(open().map(bill => stateOf(store, bill).outstanding)).toContain(345_600)
})

test('a change that needs the whole contract anew leaves no form behind', async ({ app }) => {
  const { page, screen, store } = app
  const { press, more, show, told } = detailOf(app)
  const contract = currentContract(store, 'h6')!
  contract.details.isProduceRentDeposit = 0
  store.faults.add({ path: '/app2b/renter_contract/check_resettable', times: 1, reply: { code: '200', data: 1 } })
  await app.signIn()
  await show(contract.id)
  await more('变更')
  await press('变更并重置账单')
  await app.agree()
  await screen.getByText('重置并重新签署').click()
  await press('下一步：预览账单')
  await press('确认保存')
  await expect(page).toHaveURL(/tenant\/index/)
  await page.goBack()
  await expect(page).toHaveURL(/tenant\/detail/)
  await told(contract.number)
})

test('the tenant confirms a paper contract and its handover', async ({ app }) => {
  const { screen, store } = app
  const { press, more, show, tab, follow } = detailOf(app)
  await app.signIn()
  await show(currentContract(store, 'h11a')!.id)
  await more('邀请确认')
  await follow('确认无误')
  await expect(screen.getByText('租客已确认')).toBeVisible()

  await tab('物业交割')
  await press('发送给租客确认')
  await follow('确认交割')
  await expect(screen.getByText('租客已确认')).toBeVisible()
})

test('the agreement of a quit is made anew from its own template', async ({ app }) => {
  const { press, show, told, named, follow } = detailOf(app)
  const contract = named('凌若溪')
  contract.details.templateId = 'tpl-lease'
  app.store.endings.get(contract.id)!.request.templateId = 'tpl-quit'
  await app.signIn()
  await show(contract.id)
  await press('邀请确认')
  await press('重新生成电子合同，邀请签字')
  await told('生成成功')
  await follow('确认签署')
})

test('an automatic rule keeps its own settings', async ({ app }) => {
  const { screen, store } = app
  const { press, show, tab, told } = detailOf(app)
  await app.signIn()
  await show(currentContract(store, 'h6')!.id)
  await tab('合同配置')
  await screen.getByRole('switch', { name: '租客账单逾期后，自动断电' }).click()
  await screen.getByText('按公司配置执行').click()
  await screen.getByText('本合同单独配置').click()
  await press('保存')
  await told('设置逾期天数')
  await expect(screen.locator('.sheet .van-field__control--error')).toBeVisible()
  await screen.locator('.sheet input').fill('7')
  await press('保存')
  await expect(screen.getByText('任一费用逾期7天后执行')).toBeVisible()
})

test('a steward reads a contract and changes nothing', async ({ app }) => {
  const { screen, store } = app
  await app.signIn(STEWARD)
  await detailOf(app).show(currentContract(store, 'h6')!.id)
  await expect(screen.getByRole('tab')).toHaveText(['合同详情', '物业交割', '合同记录', '合同配置'])
  await expect(screen.getByRole('button', { name: /编辑|退租|续签|更多/ })).toHaveCount(0)
})

test('the agent is led from a rejected contract back into its form', async ({ app }) => {
  const { page, store } = app
  const { bizId } = store.approvals.all().find(({ scene, status }) => scene === 10 && status === 5)!
  await app.signIn(AGENT)
  await detailOf(app).show(bizId)
  await detailOf(app).press('重新提交')
  await expect(page).toHaveURL(/addTenantContract.*renew=renew/)
})
