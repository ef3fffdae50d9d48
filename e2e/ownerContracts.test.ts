import { collectBill, stateOf } from '../backend/areas/bills/bills'
import { payerOf } from '../backend/areas/bills/state'
import { addressOfHome, isCentralized, isHome } from '../backend/areas/houses/rooms'
import { latestOwnerContract } from '../backend/areas/ownerContracts/state'
import { ownerTimeLimit } from '../backend/areas/tenantContracts/calculators'
import type { Store } from '../backend/store'
import { BOOKKEEPER, expect, test, type App } from './app'
import { formOf } from './forms'

const FORM = 'pages/ownerContract/addOwnerContract'

const seeded = (store: Store, address: string) =>
  store.ownerContracts.all().find(({ details }) => details.fullAddress.startsWith(address))!
const billsOf = (store: Store, id: string) => store.bills.by('source', id).filter(({ closed }) => !closed)
const owed = (store: Store, id: string) =>
  -billsOf(store, id).reduce((sum, bill) => sum + stateOf(store, bill).total, 0)

/** A house that no owner has a contract over. */
const freeHome = (store: Store) =>
  store.houses.rooms
    .all()
    .find(room => isHome(room) && !isCentralized(room.home) && !latestOwnerContract(store, room.id))!.home

async function fillBasics(app: App, address: string, years: string) {
  const { row, type, spin, press } = formOf(app)
  await row('房源地址').click()
  await app.screen.getByPlaceholder('房源编号/房源地址').fill(address)
  await app.screen.locator('.sheet li').first().click()
  await type('业主姓名', '钱国栋')
  await app.screen
    .locator('.form-field', { hasText: /^手机号/ })
    .locator('input')
    .fill('13712340001')
  await spin('开始日期')
  await press(years)
  await type('月租金', '3000')
}

async function operate({ screen }: App, name: string) {
  const button = screen.getByRole('button', { name, exact: true })
  await expect(screen.locator('.operations')).toBeVisible()
  if (!(await button.count())) await screen.getByRole('button', { name: '更多' }).click()
  await button.click()
}

test('takes a house in for five years with a yearly rise and rent-free month, and no second time', async ({ app }) => {
  const { screen, store } = app
  const { row, press, spin, told } = formOf(app)
  const home = freeHome(store)
  await app.signIn()
  await app.visit('pages/ownerContract/index')
  await press('新增')
  await fillBasics(app, addressOfHome(store, home), '5年')
  await row('物业交割').click()
  await screen.locator('textarea').last().fill('钥匙两把')
  await press('保存')
  await row('所属门店').click()
  for (const department of ['运营中心', '财务部']) await screen.getByText(department).click()
  await press('确认')
  await expect(row('物业交割')).toContainText('已填写')
  await spin('免租期', '5个月')
  await row('自定义付款周期').click()
  await screen.getByRole('radio', { name: '自定义', exact: true }).click()
  await press('按年拆分')
  await press('免租期按年平均')
  for (const rise of await screen.locator('.form-field', { hasText: '较上阶段递增' }).locator('input').all())
    await rise.fill('5')
  await press('保存')
  await expect(row('自定义付款周期')).toContainText('5个阶段')
  await press('下一步')
  await press('确认保存')
  await told('保存业主合同成功!')

  const contract = latestOwnerContract(store, home.id)!
  expect(owed(store, contract.id)).toBe(300_000 + 11 * (300_000 + 315_000 + 330_750 + 347_288 + 364_652))
  expect(ownerTimeLimit(store, home.id)?.endTime).toBe(contract.end)
  expect(store.handovers.by('record', contract.id)).toMatchObject([{ comment: '钥匙两把' }])
  await screen.locator('.list-card', { hasText: '钱国栋' }).click()
  await press(addressOfHome(store, home))
  await expect(screen).toContainText('钱国栋')

  await app.visit(FORM)
  await fillBasics(app, addressOfHome(store, home), '1年')
  await told('该时段与房源已有的业主合同重叠')
  await press('下一步')
  await told('所选房源在该时段已有业主合同（')
})

test('changes the rent together with the bills, and keeps those that were paid', async ({ app }) => {
  const { screen, store } = app
  const { row, press, type, told } = formOf(app)
  const contract = store.ownerContracts.get(seeded(store, '古荡新村').renewedBy)!
  const paid = billsOf(store, contract.id)[0]!
  collectBill(store, { billId: paid.id, empId: contract.signEmpId })
  await app.signIn()
  await app.visit(`pages/ownerContract/detail?id=${contract.id}`)
  await operate(app, '变更')
  await type('现月租金', '4500')
  await press('变更并重置账单')
  await expect(screen).toContainText('重置周期')
  await type('月租金', '')
  await press('下一步')
  await told('月租金应为')
  await expect(row('月租金')).toHaveClass(/failed/)
  await type('月租金', '4500')
  await press('下一步')
  await press('确认重置')
  await told('重置成功！')
  await screen.getByRole('tab', { name: '合同记录' }).click()
  await screen.getByText('变更记录').click()
  await expect(screen).toContainText('修改为「4500元/月」')
  expect(billsOf(store, contract.id)).toContain(paid)
  // Where the term began on a month's last day, the months after the paid ones begin on a first, and one day less is left.
  expect(Math.abs(owed(store, contract.id) - 3 * 420_000 - 33 * 450_000)).toBeLessThan(450_000 / 28)
})

test('counts what is paid out while the bills are looked at towards a contract that is made anew', async ({ app }) => {
  const { screen, store } = app
  const { press, told } = formOf(app)
  const contract = store.ownerContracts.get(seeded(store, '古荡新村').renewedBy)!
  const before = owed(store, contract.id)
  const paid = billsOf(store, contract.id)[0]!
  await app.signIn()
  await app.visit(`${FORM}?id=${contract.id}&addType=addType&contractResetStatus=contractResetStatus&resetType=1`)
  await press('下一步')
  await expect(screen.getByRole('heading', { name: '账单预览' })).toBeVisible()
  collectBill(store, { billId: paid.id, empId: contract.signEmpId })
  await press('确认保存')
  await told('，请核对后再提交')
  await press('确认保存')
  await told('重置合同成功!')
  expect(owed(store, contract.id)).toBe(before)
})

test('a change of the contract leaves the rent alone that a colleague has changed meanwhile', async ({ app }) => {
  const { store } = app
  const { press, row, told } = formOf(app)
  const contract = store.ownerContracts.get(seeded(store, '古荡新村').renewedBy)!
  await app.signIn()
  await app.visit(`pages/ownerContract/contractAmendment?contractId=${contract.id}&type=1`)
  await app.screen.locator('textarea').fill('业主同意')
  contract.price = 460_000
  await press('仅变更')
  await told('合同已被修改')
  await expect(row('现月租金').locator('input')).toHaveValue('4600')
  await press('仅变更')
  await told('变更成功')
  expect(contract.price).toBe(460_000)
})

test('keeps the yearly rise over a lost session, and the stages while the terms change quickly', async ({ app }) => {
  const { page, screen } = app
  const { row, press, type, spin, told } = formOf(app)
  const openForm = async () => {
    await screen.getByText('业主合同', { exact: true }).first().click()
    await press('新增')
  }
  await app.signIn()
  await openForm()
  await type('月租金', '3000')
  await spin('开始日期')
  await press('2年')
  await row('自定义付款周期').click()
  await screen.getByRole('radio', { name: '自定义', exact: true }).click()
  await press('按年拆分')
  await type('月租金', '')
  await press('保存')
  await told('请输入第2阶段的月租金')
  await expect(row('月租金')).toHaveClass(/failed/)
  await type('月租金', '3000')
  await type('较上阶段递增', '5')
  await press('保存')
  await screen.getByText('电子合同').click()
  await page.route('**/app2b/**', route => route.fulfill({ json: { code: '401' } }), { times: 1 })
  await row('房源地址').click()
  await screen.getByPlaceholder('房源编号/房源地址').fill('古荡')
  await app.signIn()
  await openForm()
  await press('下一步')
  await told('请输入房源地址')
  await row('自定义付款周期').click()
  await expect(row('月租金').locator('input')).toHaveValue('3150')
  await page.goBack()
  await type('月租金', '3100')
  await row('自定义付款周期').click()
  await expect(row('月租金').locator('input')).toHaveValue('3255')
  await page.goBack()

  const answers: (() => void)[] = []
  await page.route('**/owner_customize_staged', async route => {
    await new Promise<void>(resolve => answers.push(resolve))
    await route.fallback()
  })
  await press('1年')
  await expect.poll(() => answers.length).toBe(1)
  await press('3年')
  await expect.poll(() => answers.length).toBe(2)
  for (const answer of answers) answer()
  await expect(row('自定义付款周期')).toContainText('3个阶段')
  await expect(row('合同模板')).toBeVisible()
})

test('saves no contract without the stages whose reply was lost', async ({ app }) => {
  const { screen, store } = app
  const { row, press, told } = formOf(app)
  await app.signIn()
  await app.visit(FORM)
  await fillBasics(app, addressOfHome(store, freeHome(store)), '5年')
  await row('自定义付款周期').click()
  await screen.getByRole('radio', { name: '自定义', exact: true }).click()
  await press('按年拆分')
  await press('保存')
  await expect(row('自定义付款周期')).toContainText('5个阶段')
  store.faults.add({ path: '/app2b/owner_contract/owner_customize_staged', times: 1, loseReply: true })
  await press('3年')
  await told('请重新设置自定义付款周期')
  await press('下一步')
  await expect(row('自定义付款周期')).toHaveClass(/failed/)
  await row('自定义付款周期').click()
  await press('按年拆分')
  await expect(screen.getByText('第3阶段')).toBeVisible()
  await press('保存')
  await expect(row('自定义付款周期')).toContainText('3个阶段')
})

test('has the owner sign electronically, then renews the contract and voids the renewal', async ({ app }) => {
  const { page, screen, store } = app
  const { press, told } = formOf(app)
  const contract = seeded(store, '三塘桂苑')
  await app.signIn()
  await app.visit(`pages/ownerContract/detail?id=${contract.id}`)
  await operate(app, '提醒签字')
  await press('短信邀请')
  await press('确认')
  await expect.poll(() => store.outbox.at(-1)?.text).toContain('请签署')
  const outside = await page.context().newPage()
  await outside.goto(new URL(store.outbox.at(-1)!.text.split('：').at(-1)!, page.url()).href)
  await outside.getByRole('button', { name: '确认签署' }).click()
  await outside.close()
  await page.goBack()
  await expect(screen).toContainText('合约中')

  await operate(app, '续签')
  await press('下一步')
  await told('请输入证件号')
  const number = screen.locator('.form-field', { hasText: '证件号码' }).first()
  await number.locator('input').fill('110105194912310021')
  await press('下一步')
  await told('请输入正确身份证号')
  await expect(number).toHaveClass(/failed/)
  await screen.getByText('纸质合同').click()
  await press('下一步')
  await press('确认保存')
  await expect(screen).toContainText('相关合同')
  await operate(app, '作废')
  await screen.getByPlaceholder('请输入作废原因').fill('业主反悔')
  await press('确认作废')
  await told('作废成功')
  await expect(screen).toContainText('合约中')
  expect(contract.renewedBy).toBeUndefined()
})

test('shares the income of a building with an enterprise, and switches the split off', async ({ app }) => {
  const { screen, store } = app
  const { row, press, type, spin, choose, told } = formOf(app)
  await app.signIn()
  await app.visit('pages/ownerContract/index')
  await press('新增')
  await screen.getByText('集中式项目').click()
  await row('签约范围').click()
  await screen.getByRole('button', { name: '全选' }).nth(1).click()
  await press('确定')
  await screen.getByText('企业', { exact: true }).click()
  await screen.getByText('轻托管分账').click()
  await told('企业业主暂不支持实时分账，已切换为延时分账')
  await type('企业名称', '杭州安和置业有限公司')
  await type('信用代码', '91330106MA2B0XYJ3K')
  // Mistakes are told from the top down, also in a section that came later.
  await press('保存')
  await told('请输入委托人姓名')
  await type('委托人姓名', '方志远')
  await type('委托人手机号', '13712340002')
  await screen
    .locator('section', { hasText: '委托人信息' })
    .last()
    .locator('.form-field', { hasText: '证件号码' })
    .locator('input')
    .fill('11010519491231002X')
  await choose('收款账号类型', '支付宝')
  await screen
    .locator('.form-field', { hasText: /^收款账号(?!类型)/ })
    .locator('input')
    .fill('anhe@example.com')
  await spin('开始日期')
  await press('3年')
  await row('分账规则').click()
  await row('全部收入统一分账').getByRole('switch').click()
  await press('保存')
  await told('请完善分账信息!')
  await type('业主所得', '82.5')
  // A slip to another kind of share loses nothing.
  await row('分账方式').getByText('固定金额').click()
  await expect(row('业主所得').locator('input')).toHaveValue('')
  await row('分账方式').getByText('百分比').click()
  await row('业主保底').getByRole('switch').click()
  await type('保底金额', '30000')
  await type('保底周期', '1')
  await press('保存')
  await press('保存')
  await screen.locator('.list-card', { hasText: '杭州安和' }).click()
  await expect(screen).toContainText('业主得82.5%')
  await operate(app, '关闭分账')
  await press('确认')
  await press('已关闭')
  await expect(screen.locator('.event')).toContainText('关闭分账')
  expect(store.ownerContracts.all().at(-1)!.homeIds.length).toBeGreaterThan(1)
})

test('lets the bookkeeper’s contract wait for approval, and takes it back into the form', async ({ app }) => {
  const { screen, store } = app
  const { press, type, told } = formOf(app)
  const home = freeHome(store)
  await app.signIn(BOOKKEEPER)
  await app.visit('pages/ownerContract/index')
  await press('新增')
  await fillBasics(app, addressOfHome(store, home), '1年')
  const number = screen
    .locator('.form-field', { hasText: /^证件号码/ })
    .first()
    .locator('input')
  await number.fill('33010619850312001X')
  await number.blur()
  // Saved at once: the payee, who is the owner, still follows what the number tells.
  await number.fill('330106198805120023')
  await press('下一步')
  await press('修改第1期金额')
  await app.page.getByPlaceholder('请输入金额').fill('2888.88')
  await app.agree()
  await press('仅本期')
  await press('确认保存')
  await told('已提交审批')
  const { id, signer } = latestOwnerContract(store, home.id)!
  expect(signer).toMatchObject({ gender: 2, payeeIdNo: '330106198805120023', payeeGender: 2 })
  await app.visit(
    `pages/approve/ownerDetail?id=${id}&bizScene=20&auditInstanceId=${store.approvals.by('record', id)[0]!.id}`,
  )
  await expect(screen).toContainText('钱国栋')
  await app.visit('pages/ownerContract/index')
  const card = screen.locator('.list-card', { hasText: '钱国栋' })
  await card.click()
  await operate(app, '撤销')
  await app.agree()
  await expect(screen).toContainText('已撤销')
  await press('重新提交')
  await type('月租金', '2800')
  await press('下一步')
  await told('租金上次为2,888.88元')
  store.faults.add({ path: '/app2b/owner_contract/reset', times: 1, loseReply: true })
  await press('确认保存')
  await card.click()
  await expect(screen).toContainText('审批中')
  expect(owed(store, id)).toBe(13 * 280_000)

  await screen.getByRole('tab', { name: '业主信息' }).click()
  await press('编辑业主信息')
  await type('收款人姓名', '钱小芳')
  await press('保存')
  await press('是钱小芳的，保留')
  await told('编辑成功')
  expect(payerOf(store, billsOf(store, id)[0]!).payerName).toBe('钱小芳')
})

test('enters a house that the search doesn’t find, and goes on with it', async ({ app }) => {
  const { screen } = app
  const { row, press, type, told } = formOf(app)
  await app.signIn()
  await app.visit(FORM)
  await row('房源地址').click()
  await screen.getByPlaceholder('房源编号/房源地址').fill('翠苑三区88栋')
  await press('添加房源')
  await screen.locator('.sheet').getByText('合租').click()
  await expect(row('城市')).toContainText('杭州')
  await row('小区地址').click()
  await screen.getByPlaceholder('输入小区名称搜索').fill('翠苑')
  await press('翠苑三区')
  const door = { 楼栋: '88', 单元: '2', 门牌号: '502', 所在楼层: '5', 总楼层: '11', 建筑面积: '80' }
  for (const [label, text] of Object.entries(door)) await type(label, text)
  app.store.faults.add({ path: '/app2b/house_pub/get_house_property_info', times: 1, loseReply: true })
  await press('保存')
  await told('网络错误')
  await expect(row('房源地址')).toContainText('翠苑三区88栋2单元502')
  await row('姓名').click()
  await expect(row('产权信息')).toBeVisible()
})

test('keeps a correction of the owner over a lost session', async ({ app }) => {
  const { store } = app
  const { press, row, type, told } = formOf(app)
  const contract = seeded(store, '古荡新村')
  const edit = async () => {
    await app.follow(`pages/ownerContract/detail?id=${contract.id}&tabSign=owner`)
    await press('编辑业主信息')
  }
  await app.signIn()
  await edit()
  await type('收款人姓名', '韩小英')
  store.faults.add({ path: '/app2b/owner_contract/edit_signer', times: 1, reply: { code: '401' } })
  await press('保存')
  await press('是韩小英的，保留')
  await app.signIn()
  await edit()
  await expect(row('收款人姓名').locator('input')).toHaveValue('韩小英')
  await press('保存')
  await told('编辑成功')
  expect(contract.signer.payeeName).toBe('韩小英')
})

test('links a contract to its house later, and offers the usual goods where none are on record', async ({ app }) => {
  const { screen, store } = app
  const { press, told } = formOf(app)
  await app.signIn()
  await app.visit(`pages/ownerContract/detail?id=${seeded(store, '翠苑四区').id}&tabSign=property`)
  await operate(app, '关联房源')
  await screen.getByPlaceholder('房源编号/房源地址').fill(addressOfHome(store, freeHome(store)))
  await screen.locator('li').first().click()
  await press('关联房源')
  await told('关联房源成功')
  await expect(screen).toContainText('添加交割')
  store.faults.add({ path: '/app2b/owner_contract/get_property_delivery', times: 1, reply: { code: '200', data: {} } })
  await press('添加交割')
  await screen.locator('.van-stepper__plus').first().click()
  await press('保存')
  await told('编辑成功')
  await expect(screen).toContainText('待业主确认')
})

test('names the house in the renewal of a contract that was signed for a typed address', async ({ app }) => {
  const { screen, store } = app
  const { row, press } = formOf(app)
  const before = seeded(store, '翠苑四区')
  const home = freeHome(store)
  await app.signIn()
  await app.visit(`${FORM}?id=${before.id}&addType=addType`)
  await row('房源地址').click()
  await screen.getByPlaceholder('房源编号/房源地址').fill(addressOfHome(store, home))
  await screen.locator('.sheet li').first().click()
  await press('下一步')
  await press('确认保存')
  await expect.poll(() => latestOwnerContract(store, home.id)?.details.contractPid).toBe(before.id)
})
