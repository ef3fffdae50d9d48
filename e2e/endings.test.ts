import { AuditScene, AuditStatus } from '../src/areas/approvals/codes'
import { playApproval, sampleStaff } from '../backend/areas/approvals/seed'
import { collectBill, stateOf } from '../backend/areas/bills/bills'
import { isTenantsOwn, stepObstacle } from '../backend/areas/checkIns/guards'
import { billsOfEnding } from '../backend/areas/endings/state'
import { today } from '../backend/clock'
import { configure } from '../backend/core/companySettings'
import { openContracts, signTenantContract } from '../backend/areas/tenantContracts/actions'
import { ContractType } from '../src/areas/tenantContracts/codes'
import { SHARED_ROOM } from '../backend/areas/endings/seed'
import { vacantRooms } from '../backend/areas/houses/testRooms'
import { customerOf } from '../backend/areas/people/customers'
import { formatDate } from '../src/core/date'
import { AGENT, expect, holdBack, test, type App } from './app'
import { formOf } from './forms'

const waitingQuit = ({ store }: App) =>
  store.applications.all().find(({ kind, status }) => kind === 'quit' && status === 1)!

async function chargeDamage(app: App) {
  const { row, press, type } = formOf(app)
  await app.screen.getByText('添加费用').click()
  await row('费用类型').click()
  await app.screen.getByText('赔偿金').click()
  await expect(app.screen.getByText('滞纳金')).toHaveCount(0)
  await press('确认')
  await type('金额', '850.5')
  await press('保存')
}

test('a tenant’s application is passed, settled, confirmed and restored', async ({ app }) => {
  const { page, screen, store } = app
  const { press, told, row } = formOf(app)
  const { id, contractId } = waitingQuit(app)
  await app.signIn()
  await app.visit('pages/contractSubcontract/cancelroom/index')
  await app.visit(`pages/contractSubcontract/cancelroom/detail?id=${id}`)
  await press('申请通过')
  await press('确认')
  await press('办理退房')
  await screen.getByText('退租并结账').click()
  await expect(screen.getByText('违约金')).toBeVisible()
  await chargeDamage(app)
  await row('物业交割').click()
  await press('保存')
  await expect(screen.getByText('赔偿金')).toHaveCount(1)
  await row('账单处理方式').scrollIntoViewIfNeeded()
  await row('邀请租客确认').getByRole('switch').click()
  await press('提交')
  const outside = await page.context().newPage()
  await outside.goto((await screen.locator('[data-link]').getAttribute('data-link'))!)
  await outside.getByRole('button', { name: '确认无误' }).click()
  await expect.poll(() => store.endings.get(contractId)?.confirmation?.confirmedAt).toBeDefined()
  await outside.close()
  await press('关闭')
  await told('已退租')

  await app.visit(`pages/contract/tenant/detail?id=${contractId}`)
  await press('退租还原')
  await press('确认还原')
  await told('还原成功')
  expect(store.tenantContracts.get(contractId)!.ended).toBeUndefined()
})

test('a quit whose handover didn’t come isn’t settled without its meters', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row } = formOf(app)
  const { contractId } = waitingQuit(app)
  const path = '/app2b/renter_contract/get_property_delivery'
  store.faults.add({ path, times: 1, reply: { code: '-1', msg: '交割记录读取失败' } })
  await app.signIn()
  await app.visit(`pages/contract/tenant/cancelRent?id=${contractId}&initFul=initFul`)
  await told('交割记录读取失败')
  await press('提交')
  await told('费用未能计算，请点击重试')
  await press('重新计算')
  await expect(screen.getByText('智能水电账单及设备不做处理')).toBeVisible()
  await press('重新计算')
  await expect(screen.getByText('费用合计')).toBeVisible()
  await expect(row('物业交割')).toContainText('查看或修改')
})

test('a quit that is left while it still asks something is not saved, and what was typed is asked about', async ({
  app,
}) => {
  const { page, screen, store } = app
  const { press, told } = formOf(app)
  const { contractId } = waitingQuit(app)
  await app.signIn()
  await app.follow(`pages/contract/tenant/cancelRent?id=${contractId}&initFul=initFul`)
  await expect(screen.getByText('费用合计')).toBeVisible()
  await screen.locator('textarea').last().fill('钥匙两把已还')
  const answer = await holdBack(page, '/house_check_in/list')
  await press('提交')
  await page.goBack()
  await told('正在提交，请稍候')
  await page.goBack()
  // All is known before the user has decided.
  const lastAnswer = page.waitForResponse(/get_biz_decision/)
  answer()
  await lastAnswer
  await press('放弃')
  await told('已返回，未提交')
  expect(store.endings.get(contractId)).toBeUndefined()
})

test('an agent’s quit changes nothing until it is approved', async ({ app }) => {
  const { screen, store } = app
  const { press, told } = formOf(app)
  const contract = store.tenantContracts.get(waitingQuit(app).contractId)!
  store.houses.rooms.get(contract.roomIds[0])!.home.maintainerId = sampleStaff.agent
  const standing = () => store.bills.by('source', contract.id).map(bill => stateOf(store, bill).outstanding)
  const before = standing()
  await app.signIn(AGENT)
  async function open(query: string) {
    await app.visit(`pages/contract/tenant/cancelRent?id=${contract.id}&${query}`)
    await expect(screen.getByText('费用合计')).toBeVisible()
  }
  async function submit() {
    await press('提交')
    await told('已提交审批')
  }
  await open('initFul=initFul')
  await chargeDamage(app)
  store.faults.add({ path: '/app2b/renter_contract/break_rent', times: 1, loseReply: true })
  await submit()
  store.faults.add({ path: '/app2b/contract_pub/get_contract_bill_snapshot', times: 1, loseReply: true })
  await app.visit(`pages/approve/tenantDetail?id=${contract.id}&bizScene=${AuditScene.tenantQuit}`)
  await press('退租费用加载失败')
  await expect(screen.getByText('赔偿金')).toBeVisible()
  playApproval(store, contract.id, AuditStatus.rejected)
  expect([contract.ended, standing()]).toEqual([undefined, before])
  await app.visit(`pages/approve/tenantDetail?id=${contract.id}&bizScene=${AuditScene.tenantQuit}`)
  await press('重新提交')
  await expect(screen.getByText('赔偿金')).toBeVisible()
  await submit()
  await expect(screen.getByRole('button', { name: '撤销', exact: true })).toBeVisible()
  playApproval(store, contract.id, AuditStatus.passed)
  expect(billsOfEnding(store, contract.id)).toHaveLength(1)
})

test('an occupant checks out and pays on the spot', async ({ app }) => {
  const { screen, store } = app
  const { press, told, choose } = formOf(app)
  // What the company demands of payments for bills isn't asked here.
  const demanded = { required: 1 }
  configure(store, {
    fields: { 'finance.default': { paymentNoteReceived: demanded, paymentNotePaid: demanded } },
  })
  const stay = store.checkIns.all().find(one => one.price && !isTenantsOwn(store, one) && !stepObstacle(store, one, 1))!
  await app.signIn()
  store.faults.add({ path: '/app2b/house_check_in/break_list', times: 1, loseReply: true })
  await app.visit(`pages/checkin/quit?checkInId=${stay.id}`)
  await press('费用未能计算')
  const total = await screen.getByText('费用合计').innerText()
  await choose('账单处理方式', `线下${total.at(-1)}款`)
  await press('提交')
  await told('操作成功')
  expect(billsOfEnding(store, stay.id).map(bill => stateOf(store, bill).outstanding)).toEqual([0])
})

test('whoever approves a check-out while looking at the bills finds its bill among them', async ({ app }) => {
  const { page, screen, store } = app
  const { press, told } = formOf(app)
  const stay = store.checkIns.all().find(one => one.price && !isTenantsOwn(store, one) && !stepObstacle(store, one, 1))!
  store.houses.rooms.get(stay.roomId)!.home.maintainerId = sampleStaff.agent
  await app.signIn(AGENT)
  await app.visit(`pages/checkin/quit?checkInId=${stay.id}`)
  await expect(screen.getByText('费用合计')).toBeVisible()
  await press('提交')
  await told('已提交审批')
  await page.evaluate(() => localStorage.clear())
  await app.visit('')
  await app.signIn()
  await app.visit(`pages/checkin/detail?id=${stay.id}&tabSign=bill`)
  await expect(screen.locator('.list .row').first()).toBeVisible()
  await press('同意')
  await screen.locator('textarea').fill('已核对')
  await press('同意')
  await expect.poll(() => billsOfEnding(store, stay.id).length).toBe(1)
  await expect(screen.locator('.list')).toContainText('退房')
})

test('an owner can’t quit while a tenant lives there', async ({ app }) => {
  const { screen, store } = app
  const { press, told } = formOf(app)
  const isLet = (homeId: string) =>
    store.houses.rooms.by('home', homeId).some(room => openContracts(store, room.id).length)
  const running = store.ownerContracts
    .all()
    .filter(({ id, ended, isSigned }) => !ended && isSigned && !store.approvals.by('record', id).length)
  await app.signIn()
  await app.visit(`pages/ownerContract/cancelRent?id=${running.find(({ homeIds }) => homeIds.some(isLet))!.id}`)
  await told('该房源还存在租客合同，无法退租')
  const { id } = running.find(({ homeIds }) => !homeIds.some(isLet))!
  await app.visit(`pages/ownerContract/cancelRent?id=${id}&type=type`)
  await expect(screen.getByText('费用合计')).toBeVisible()
  await press('提交')
  await told('操作成功')
  expect(store.ownerContracts.get(id)!.ended?.how).toBe('breach')
})

test('a bill that was collected meanwhile isn’t settled again, and an agreed amount is asked about', async ({
  app,
}) => {
  const { screen, store } = app
  const { press, told, type } = formOf(app)
  const openBill = (id: string) =>
    store.bills.by('source', id).find(bill => bill.due < store.now() && stateOf(store, bill).outstanding > 0)
  const isPaid = (billId: string) => stateOf(store, store.bills.get(billId)!).occurred > 0
  const { id } = store.tenantContracts
    .all()
    .find(one => !one.ended && !one.roomIds[1] && isPaid(one.plannedBillIds[0]!) && openBill(one.id))!
  await app.signIn()
  await app.visit(`pages/contract/tenant/cancelRent?id=${id}&initFul=initFul`)
  await screen.locator('.line', { hasText: '租金' }).first().click()
  await type('金额', '100')
  await press('保存')
  await expect(screen.getByText('+100.00')).toBeVisible()
  collectBill(store, { billId: openBill(id)!.id, empId: sampleStaff.administrator })
  await press('提交')
  await told('费用有变化，请核对后再提交')
  await press('提交')
  await told('费用有变化，请选择是否沿用您的修改')
  await press('按新结果')
  await press('提交')
  await told('操作成功')
  expect(stateOf(store, billsOfEnding(store, id)[0]!).total).toBeLessThan(0)
})

const named = ({ store }: App, name: string) =>
  store.tenantContracts.all().find(one => customerOf(store, one).name === name)!
const totalsOf = ({ store }: App, id: string) =>
  billsOfEnding(store, id).map(bill => [bill.source, stateOf(store, bill).total] as const)

const roomApplication = ({ store }: App) =>
  store.applications
    .all()
    .find(one => one.kind === 'quit' && one.status === 1 && store.tenantContracts.get(one.contractId)?.roomIds[1])!

test('an application for one room of several ends the contract for that room only', async ({ app }) => {
  const { screen, store } = app
  const { press } = formOf(app)
  const application = roomApplication(app)
  const contract = store.tenantContracts.get(application.contractId)!
  const others = contract.roomIds.filter(id => id !== application.roomId)
  await app.signIn()
  await app.visit(`pages/contractSubcontract/cancelroom/detail?id=${application.id}`)
  await press('申请通过')
  await press('确认')
  await press('办理退房')
  await expect(screen.getByText('添加费用')).toBeVisible()
  await press('提交')
  await press('确认')
  await expect.poll(() => contract.roomIds).toEqual(others)
  expect(contract.ended).toBeUndefined()
  expect(store.applications.get(application.id)!.isCarriedOut).toBe(true)
})

test('a room leaves a half-open contract without a settlement', async ({ app }) => {
  const { store } = app
  const { press, told } = formOf(app)
  const application = roomApplication(app)
  const contract = store.tenantContracts.get(application.contractId)!
  contract.contractType = ContractType.halfOpen
  const stay = store.checkIns.all().find(one => one.contractId === contract.id && !one.ended)!
  store.checkIns.change(stay, { roomId: application.roomId })
  await app.signIn()
  await app.visit(`pages/contractSubcontract/cancelroom/detail?id=${application.id}`)
  await press('申请通过')
  await press('确认')
  await press('办理退房')
  await told('半开合同仅退房间，无需结账')
  await told('还有1位入住人在住，将一并退房')
  await press('确认')
  await told('操作成功!')
  expect(contract.roomIds).not.toContain(application.roomId)
  expect(store.applications.get(application.id)!.isCarriedOut).toBe(true)
})

test('an occupant’s application is followed up and carried out', async ({ app }) => {
  const { screen, store } = app
  const { press, told } = formOf(app)
  const application = store.applications.all().find(({ kind, checkInId }) => kind === 'quit' && checkInId)!
  await app.signIn()
  await app.visit(`pages/contractSubcontract/cancelroom/detail?id=${application.id}`)
  await screen.getByText('添加跟进记录').click()
  await screen.locator('textarea').fill('周日上午验房')
  await press('保存')
  await expect(screen.getByText('周日上午验房')).toBeVisible()
  await press('申请通过')
  await press('确认')
  await press('办理退房')
  await expect(screen.getByText('添加费用')).toBeVisible()
  await press('提交')
  await told('已退租')
  expect(store.checkIns.get(application.checkInId)!.ended?.time).toBe(application.time)
})

test('an owner who shares in the rent has a side in the quit, and a refund that turns into a debt is billed', async ({
  app,
}) => {
  const { screen, store } = app
  const { press, told, row, type } = formOf(app)
  const { id } = openContracts(store, SHARED_ROOM)[0]!
  await app.signIn()
  await app.visit(`pages/contract/tenant/cancelRent?id=${id}`)
  await expect(screen.getByText('退租费用明细（业主）')).toBeVisible()
  await screen.locator('.form-field', { hasText: '账单处理方式' }).first().click()
  await screen.locator('.sheet').getByText('申请付款').click()
  await row('加收房屋清洁费').getByRole('switch').click()
  await type('房屋清洁费', '90000')
  await told('生成待收账单')
  await press('提交')
  await told('操作成功')
  expect(totalsOf(app, id).map(([source]) => source)).toEqual(['tenantContract', 'ownerContract'])
  await app.visit(`pages/contract/tenant/detail?id=${id}`)
  await told('退租信息')
  await press('退租还原')
  await told('结算了业主账单的租客合同不支持退租还原!')
})

test('a quit is settled later, corrected, and its snapshots are read', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row, choose } = formOf(app)
  const { id, ended } = named(app, '贺云帆')
  await app.signIn()
  await app.visit(`pages/contract/tenant/detail?id=${id}`)
  await press('修改退租信息')
  await choose('退租原因', '购房')
  await press('提交')
  await told('购房')
  await told('未结账')
  await press('结账')
  await expect(screen.getByText('费用合计')).toBeVisible()
  // They have left, whatever type of quit that was, so neither day nor refund may follow the type to another day.
  const leftOn = formatDate(ended!.time).replaceAll('-', '.')
  for (const type of ['违约退', '正常退']) {
    await screen.getByText(type).click()
    await expect(screen.getByText('违约金')).toHaveCount(Number(type === '违约退'))
    await expect(row('实际离房日期')).toContainText(leftOn)
  }
  await press('提交')
  await told('已结账')
  await screen.getByText('退租备注').click()
  await screen.locator('textarea').fill('钥匙已归还')
  await press('保存')
  await expect(screen.getByText('钥匙已归还')).toBeVisible()
  await screen.getByText('退租账单').click()
  await told('退租费用清单查看')
  await screen.getByText('退还房屋押金').click()
  await told('退租结算金额')
  store.bills.get(store.tenantContracts.get(id)!.plannedBillIds[0])!.lines[0]!.money = 1
  await app.visit(`pages/contract/tenant/detail?id=${id}`)
  await screen.getByText('签约账单').click()
  await expect(screen.getByText('11,200')).toBeVisible()
})

test('an agent’s quit of one room is refused, sent again and approved', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row } = formOf(app)
  const roomIds = vacantRooms(store)
    .filter(({ home }) => home.buildingId)
    .slice(0, 2)
    .map(room => Object.assign(room.home, { maintainerId: sampleStaff.agent }) && room.id)
  const { tenantId, customerId, end } = named(app, '闻人越')
  const contract = signTenantContract(store, {
    tenantId,
    customerId,
    begin: today(store),
    end,
    roomIds,
    price: 500_000,
    signEmpId: sampleStaff.agent,
  })
  for (const billId of contract.plannedBillIds.slice(0, 3))
    collectBill(store, { billId, empId: sampleStaff.administrator })
  await app.signIn(AGENT)
  await app.visit(`pages/contract/tenant/detail?id=${contract.id}`)
  await screen.getByRole('tab', { name: '房间管理' }).click()
  await screen.locator('.screen-body, main').getByRole('button', { name: '退租' }).first().click()
  await screen.getByText('仅退该房间').click()
  await press('确定')
  await chargeDamage(app)
  await row('物业交割').click()
  await press('保存')
  await row('邀请租客确认').getByRole('switch').click()
  await press('提交')
  await told('已提交审批')
  await app.visit(`pages/approve/tenantDetail?id=${contract.id}&bizScene=${AuditScene.tenantQuit}`)
  await expect(screen.getByText('退租房间')).toBeVisible()
  playApproval(store, contract.id, AuditStatus.rejected)
  // As long as nobody knows which rooms were meant, nothing is quit.
  store.faults.add({ path: '/app2b/renter_contract/list_house', times: 1, status: 502 })
  await app.visit(`pages/contract/tenant/cancelRent?id=${contract.id}&renew=cancelRent&resubmit=1`)
  await press('重新加载')
  await expect(app.page).toHaveURL(/roomCancelRent/)
  await expect(screen.getByText('赔偿金')).toBeVisible()
  await press('提交')
  await told('已提交审批')
  playApproval(store, contract.id, AuditStatus.passed)
  expect([contract.ended, contract.roomIds]).toEqual([undefined, [roomIds[1]]])
  await app.page.goto(/http\S+/.exec(store.outbox.at(-1)!.text)![0])
  await expect(app.page.getByRole('button', { name: '确认签署' })).toBeVisible()
})

test('an owner’s quit is edited and restored', async ({ app }) => {
  const { screen, store } = app
  const { press, told } = formOf(app)
  const { id } = store.ownerContracts.all().find(one => customerOf(store, one).name === '吴雅琴')!
  await app.signIn()
  for (const query of ['type=type', 'type=type&othernessType=true']) {
    await app.visit(`pages/ownerContract/cancelRent?id=${id}&${query}`)
    await expect(screen.getByText('费用合计')).toBeVisible()
    if (query === 'type=type') await screen.locator('textarea').first().fill('房屋已验收')
    await press('提交')
    await told('操作成功')
  }
  expect(totalsOf(app, id)).toHaveLength(1)
  await app.visit(`pages/ownerContract/detail?id=${id}`)
  // The edit began with what the quit had.
  await told('房屋已验收')
  await press('退租还原')
  await press('确认还原')
  await expect.poll(() => store.ownerContracts.get(id)!.ended).toBeUndefined()
})

test('an owner who signs only after the approval is not invited at once', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row } = formOf(app)
  const { id } = store.ownerContracts.all().find(one => customerOf(store, one).name === '吴雅琴')!
  await app.signIn()
  await app.visit(`pages/ownerContract/detail?id=${id}`)
  await app.visit(`pages/ownerContract/cancelRent?id=${id}&type=type`)
  await row('邀请业主确认').getByRole('switch').click()
  const data = { quiteConfirmId: 'q', signDecision: '{"type":1}' }
  store.faults.add({ path: '/app2b/owner_contract/break_owner', times: 1, reply: { code: '200', data } })
  await press('提交')
  await told('操作成功')
  await expect(screen.getByText('费用合计')).toBeHidden()
  await expect(screen.locator('[data-link]')).toHaveCount(0)
})

test('where only the last day is a normal quit, an early one is a breach, and its refund is read back', async ({
  app,
}) => {
  const { screen, store } = app
  const { press, told } = formOf(app)
  const contract = named(app, '闻人越')
  contract.details.deptId = 'd112'
  await app.signIn()
  await app.visit(`pages/contract/tenant/detail?id=${contract.id}`)
  await press('退租')
  await press('继续退租')
  await screen.getByText('退租并结账').click()
  await expect(screen.getByText('违约金')).toBeVisible()
  await screen.getByText('正常退').click()
  await told('当前日期不可进行正常退租，仅支持违约退租')
  await press('提交')
  await told('确认退款')
  await press('确认')
  await expect.poll(() => store.tenantContracts.get(contract.id)!.ended?.how).toBe('breach')
})
