import { addDays } from '../src/areas/billPlan/rules/dates'
import { ContractModel, ContractType } from '../src/areas/tenantContracts/codes'
import { formatDate } from '../src/core/date'
import { feeSubjects } from '../backend/areas/billPlan/generator'
import { residents } from '../backend/areas/checkIns/actions'
import { isApproved } from '../backend/areas/approvals/state'
import type { CheckIn } from '../backend/areas/checkIns/model'
import { collectBill, stateOf } from '../backend/areas/bills/bills'
import { billsOfEnding } from '../backend/areas/endings/state'
import { addressOf } from '../backend/areas/houses/rooms'
import { openContracts, quitTenantContract, residentsOf } from '../backend/areas/tenantContracts/actions'
import { AGENT, expect, holdBack, test, type App } from './app'
import { formOf } from './forms'

const waiting = ({ store }: App, kind: string, ofStay = false) =>
  store.applications.all().find(one => one.kind === kind && one.status === 1 && Boolean(one.checkInId) === ofStay)!

const companyLease = ({ store }: App) =>
  store.tenantContracts
    .all()
    .find(
      ({ modelType, contractType, ended, roomIds }) =>
        modelType === ContractModel.severalHouses &&
        contractType === ContractType.closed &&
        !ended &&
        roomIds.length > 1,
    )!

test('a contract is extended with a fee and with one of its occupants', async ({ app }) => {
  const { screen, store } = app
  const { press, told, spin, type, row } = formOf(app)
  const contract = companyLease(app)
  const { end } = contract
  await app.signIn()
  await app.visit(`pages/contractSubcontract/contract/extensionContract?id=${contract.id}`)
  await press('确认延期')
  await told('请先选择延期结束时间')
  await spin('延期结束时间')
  await row('一并延期的入住人').click()
  await screen.getByRole('checkbox').first().click()
  await press('确定')
  await press('添加延期费用')
  await row('费用类型').click()
  await screen.getByText('租金', { exact: true }).last().click()
  await press('确认')
  await type('金额', '12.34')
  await press('保存')
  await press('确认延期')
  await told('延期成功')
  const bill = store.bills.by('source', contract.id).at(-1)!
  expect([contract.end > end, bill.name, stateOf(store, bill).total]).toEqual([true, '延期费用', 1234])
})

test('a company renews its contract, and one of its occupants stays on', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row } = formOf(app)
  const contract = companyLease(app)
  const stays = residentsOf(store, contract).filter(({ end }) => end)
  const ends = () => stays.map(({ id }) => store.checkIns.get(id)!.end)
  const before = ends()
  await app.signIn()
  await app.visit(`pages/contract/tenant/addTenantContract?id=${contract.id}&addType=addType`)
  await row('一并续签的入住人').click()
  await screen.getByRole('checkbox').first().click()
  await press('确定')
  await expect(row('一并续签的入住人')).toContainText('已选1人')
  await press('下一步')
  await press('确认保存')
  await told('保存成功')
  const renewal = store.tenantContracts.get(contract.renewedBy)!
  expect(ends().filter((end, index) => end !== before[index])).toEqual([renewal.end])
  await app.visit(`pages/contract/tenant/addTenantContract?id=${renewal.id}&contractResetStatus=1&renew=renew`)
  await expect(row('一并续签的入住人')).toContainText('请选择')
})

/** Leaves the first room of a company's contract out of it, up to the last step. */
async function reduceLease(app: App) {
  const { screen } = app
  const { press, type } = formOf(app)
  const contract = companyLease(app)
  await app.signIn()
  await app.visit(`pages/contract/tenant/detail?id=${contract.id}`)
  await screen.getByText('房间管理').click()
  await press('缩租')
  await screen.getByRole('checkbox').first().click()
  await press('确定')
  await screen.getByPlaceholder('请输入缩租原因').fill('部门搬迁')
  await press('下一步：重置账单')
  await type('月租金', '5000')
  await press('下一步：核对账单')
  await expect(screen.getByText('原账单抵扣').first()).toBeVisible()
  return contract
}

test('whoever goes back while the last step still asks something gives no room back', async ({ app }) => {
  const { page, store } = app
  const { press, told } = formOf(app)
  const { id, roomIds } = await reduceLease(app)
  await press('确认缩租')
  const answer = await holdBack(page, '/renter_contract/get_rent_detail')
  await press('确认')
  await page.goBack()
  await told('正在提交，请稍候')
  await page.goBack()
  const nextAnswer = page.waitForResponse(/preview_reduction_bills/)
  answer()
  await nextAnswer
  await press('放弃')
  await told('已返回，未提交')
  expect(store.tenantContracts.get(id)!.roomIds).toEqual(roomIds)
})

test('a company gives a room back, and loses nothing by going through the steps again', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row } = formOf(app)
  const rooms = companyLease(app).roomIds
  const stay = store.checkIns.all().find(one => one.contractId === companyLease(app).id && !one.ended)!
  store.checkIns.change(stay, { roomId: rooms[0] })
  const contract = await reduceLease(app)
  await press('缩租结算')
  await expect(screen.getByPlaceholder('请输入缩租原因')).toHaveValue('部门搬迁')
  await press('下一步：重置账单')
  await expect(row('月租金').locator('input')).toHaveValue('5000')
  await press('下一步：核对账单')
  await press('确认缩租')
  await told('还有1位入住人在住，将一并退房')
  await press('确认')
  await told('重置成功！')
  expect([contract.price, rooms.filter(id => !openContracts(store, id).length).length]).toEqual([500_000, 1])
})

test('a framework contract is amended, and a renewal under it follows', async ({ app }) => {
  const { screen } = app
  const { row, press, told, choose, spin } = formOf(app)
  const contracts = app.store.tenantContracts.all()
  const contract = contracts.find(({ modelType }) => modelType === ContractModel.framework)!
  const under = contracts.find(one => one.modelType === ContractModel.oneHouse && !one.ended && !one.renewedBy)!
  under.details.frameworkId = contract.id
  under.details.otherExpenses = [
    { feeSubjectId: 'own', feeSubjectName: '停车费', type: 1, price: 5990, periodMonth: 1 },
  ]
  under.deposit = 123_400
  Object.assign(contract.details.contractFeeBearerDetail, { checkInOtherFeeList: [], checkInDiscountList: [] })
  await app.signIn()
  contract.details.feeBearer = undefined
  await app.visit(`pages/contractSubcontract/tenant/contractAmendment?contractId=${contract.id}`)
  await press('保存')
  await told('操作成功')
  await app.visit(`pages/contractSubcontract/tenant/contractAmendment?contractId=${contract.id}`)
  await choose('费用承担方', '框架合同承担')
  await spin('付款方式', '一次性付')
  await press('保存')
  await told('操作成功')
  expect(contract.details).toMatchObject({ feeBearer: 2, contractFeeBearerDetail: { periodMonth: 99 } })

  await app.visit(`pages/contract/tenant/addTenantContract?id=${under.id}`)
  await expect(row('付款方式')).toContainText('一次性付')
  await expect(row('月租金')).toContainText('框架合同承担100%')
  await expect(row('原合同押金转入').locator('input')).toHaveValue('1234')
  await expect(screen.getByText('停车费')).toBeVisible()
})

test('an application for a renewal is passed and carried out', async ({ app }) => {
  const { screen, store } = app
  const { press, told } = formOf(app)
  const { id, contractId, roomId } = waiting(app, 'extend')
  for (const next of openContracts(store, roomId).slice(1))
    quitTenantContract(store, { id: next.id, how: 'void', empId: next.signEmpId })
  await app.signIn()
  await app.visit(`pages/contractSubcontract/extendroom/detail?id=${id}`)
  await press('申请通过')
  await press('确认')
  await press('办理续租')
  await press('下一步')
  await press('确认保存')
  await expect.poll(() => store.tenantContracts.get(contractId)!.renewedBy).toBeDefined()
  await told('邀请租客付款')
  await app.page.goBack()
  await expect(screen.getByText('已续签').first()).toBeVisible()

  const { renewedBy, signEmpId: empId } = store.tenantContracts.get(contractId)!
  quitTenantContract(store, { id: renewedBy!, how: 'void', empId })
  await app.visit(`pages/contractSubcontract/extendroom/detail?id=${id}`)
  await told('续签合同已作废')
  await expect(screen.getByRole('button', { name: '办理续租' })).toBeVisible()
})

test('an application for moving in is rejected, set invalid and deleted', async ({ app }) => {
  const { screen } = app
  const { press, told } = formOf(app)
  await app.signIn()
  await app.visit('pages/workorder/checkInApply/index?type=2')
  await expect(screen.locator('.list-card')).toHaveCount(1)
  await app.visit('pages/workorder/checkInApply/index')
  const waiting = screen.locator('.list-card', { hasText: '待处理' }).first()
  const [name = ''] = (await waiting.locator('.person').innerText()).split('-')
  await waiting.click()
  await expect(screen.getByRole('heading', { name, exact: true })).toBeVisible()
  for (const [step, reason] of [
    ['审核驳回', '请输入驳回原因'],
    ['置为无效', '请输入无效原因'],
  ] as const) {
    await press(step)
    await app.agree()
    await told(reason)
    await screen.getByPlaceholder(reason).last().fill('房间还在维修')
    await app.agree()
    await expect(screen.getByPlaceholder(reason)).toBeHidden()
  }
  const count = app.store.applications.size
  await press('删除')
  await app.agree()
  await expect.poll(() => app.store.applications.size).toBe(count - 1)
})

test('those behind an entry of the queue move up when it is set invalid', async ({ app }) => {
  const { screen } = app
  const { press } = formOf(app)
  await app.signIn()
  await app.visit('pages/contractSubcontract/queue/index?status=2')
  await expect(screen.getByText('前面还有2人')).toHaveCount(3)
  await screen.getByText('前面还有1人').last().click()
  await press('置为无效')
  await app.agree()
  await expect(screen.getByRole('button', { name: '置为无效' })).toHaveCount(0)
  await app.page.goBack()
  await expect(screen.getByText('前面还有2人')).toHaveCount(2)
  await expect(screen.locator('.list-card').getByText('无效')).toHaveCount(1)
})

test('a lodger moves to the room that was applied for, with the refund carried over', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row, type } = formOf(app)
  const application = waiting(app, 'change', true)
  const left = store.checkIns.get(application.checkInId)!
  for (const billId of left.plannedBillIds) collectBill(store, { billId, empId: left.signEmpId })
  await app.signIn()
  await app.visit(`pages/contractSubcontract/changeroom/detail?id=${application.id}`)
  await press('申请通过')
  await screen.getByText('换房需求').click()
  await press('确定')
  await press('办理换房')
  await type('入住押金', '500')
  await press('下一步：办理退房')
  await expect(row('实际离房日期')).toBeVisible()
  await press('下一步')
  await row('结转至新入住').getByRole('switch').click()
  await expect(screen.getByText('已结转').first()).toBeVisible()
  await press('新房签约')
  await press('下一步：办理退房')
  await expect(row('实际离房日期')).toBeVisible()
  await press('下一步')
  await screen.getByText('已结转').first().scrollIntoViewIfNeeded()
  const saving = app.page.waitForRequest(/house_check_in\/change_room$/)
  await press('确认换房')
  await told('已换房')

  // Gateways know a carry-over by the lines that it settles.
  const { feeList } = (await saving).postDataJSON().quitInfo
  expect(feeList.map(({ isOccur }: { isOccur: number }) => isOccur)).not.toContain(0)
  const [stay] = residents(store, application.targetRoomId!)
  const carried = store.bills.by('source', stay!.id).reduce((sum, bill) => sum + stateOf(store, bill).occurred, 0)
  expect([residents(store, left.roomId), left.quit?.isRoomChange, carried > 0]).toEqual([[], true, true])
  expect(stateOf(store, billsOfEnding(store, left.id)[0]!).occurred).toBe(-carried)
})

/** The first step of a lodger's room change, from the application. All bills of the stay are paid. */
async function beginMove(app: App) {
  const { store } = app
  const application = waiting(app, 'change', true)
  const left = store.checkIns.get(application.checkInId)!
  const room = store.houses.rooms.get(application.targetRoomId)!
  const { id: feeSubjectId, name: feeSubjectName } = feeSubjects.find(({ name }) => name === '物业费')!
  // All rooms share their usual terms, in other tests too.
  room.terms = {
    ...room.terms,
    otherExpenses: [{ feeSubjectId, feeSubjectName, type: 1, price: 8800, periodMonth: 1 }],
  }
  for (const billId of left.plannedBillIds) collectBill(store, { billId, empId: left.signEmpId })
  application.status = 2
  await app.signIn()
  await app.visit(`pages/contractSubcontract/changeroom/detail?id=${application.id}`)
  await formOf(app).press('办理换房')
  return { left, room }
}

test('the new room is taken in an enterprise’s name, with the fees of its house', async ({ app }) => {
  const { page, screen, store } = app
  const { press, told, row, type } = formOf(app)
  const { left, room } = await beginMove(app)
  const { phone, certificateNo } = store.customers.get(left.customerId)!
  for (const name of ['企业客户', '个人客户']) await screen.getByRole('radio', { name }).click()
  await expect(row('证件号码').locator('input')).toHaveValue(certificateNo)
  await screen.getByRole('radio', { name: '企业客户' }).click()
  const chooser = page.waitForEvent('filechooser')
  await screen.getByRole('group', { name: '统一社会信用代码' }).getByRole('button').click()
  await (await chooser).setFiles({ name: '执照.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await expect(row('信用代码').locator('input')).not.toHaveValue('')
  await type('企业名称', '杭州云栖科技有限公司')
  await press('下一步')
  // Its name was read from the licence otherwise.
  await press('是杭州云栖科技有限公司的，保留')
  await told('请输入经办人姓名!')
  await screen.getByPlaceholder('请输入经办人姓名').fill('何经理')
  await press('下一步')
  await expect(screen.getByText('费用合计')).toBeVisible()
  await press('下一步')
  await press('确认换房')
  await told('已换房')
  const [stay] = residents(store, room.id)
  expect([store.customers.get(stay!.customerId), stay!.otherFeeList[0]]).toMatchObject([
    { type: 2, name: '杭州云栖科技有限公司', managerName: '何经理', managerPhone: phone },
    { feeAmount: 8800 },
  ])
})

test('a lodger signs a contract for the new room, and the refund pays its first bill', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row } = formOf(app)
  const { left, room } = await beginMove(app)
  await press('改签租客合同')
  await expect(row('房源地址')).toBeVisible()
  await press('下一步')
  await expect(screen.getByText('费用合计')).toBeVisible()
  await press('下一步')
  await press('确认换房')
  await press('关闭')
  await told('已换房')
  const { id, customerId } = openContracts(store, room.id)[0]!
  const carried = store.bills.by('source', id).reduce((sum, bill) => sum + stateOf(store, bill).occurred, 0)
  expect([customerId, left.ended?.how, carried > 0]).toEqual([left.customerId, 'left', true])
  expect(stateOf(store, billsOfEnding(store, left.id)[0]!).occurred).toBe(-carried)
})

test('an employee moves within the company’s contract, and no day is paid for in both rooms', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row } = formOf(app)
  const emptyRoomOf = ({ contractId }: CheckIn) =>
    store.tenantContracts.get(contractId)?.roomIds.find(id => !residents(store, id).length)
  const left = store.checkIns.all().find(stay => !stay.ended && emptyRoomOf(stay) && isApproved(store, stay.id))!
  const room = store.houses.rooms.get(emptyRoomOf(left))!
  await app.signIn()
  await app.visit(`pages/checkin/addCheckin?isChangeRoom=1&checkInId=${left.id}`)
  await screen.getByText('房源', { exact: true }).click()
  await screen.getByPlaceholder('房源编号/房源地址/项目名称/门牌号信息').fill(room.number)
  await screen.getByText(addressOf(store, room)).click()
  await expect(row('所属合同')).toBeVisible()
  await press('下一步：办理退房')
  await expect(row('实际离房日期')).toBeVisible()
  await press('下一步')
  await press('确认换房')
  await told('换房成功')
  const [next] = residents(store, room.id)
  expect([next!.contractId, formatDate(next!.begin)]).toEqual([
    left.contractId,
    addDays(formatDate(left.ended!.time), 1),
  ])
})

test('a room change that is refused at its end leaves the stay as it was', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row } = formOf(app)
  const { checkInId, targetRoomId } = waiting(app, 'change', true)
  const left = store.checkIns.get(checkInId)!
  const customer = store.customers.get(left.customerId)!
  const feeOf = (name: string, feeAmount: number, periodMonth: number) => ({
    ...{ feeSubjectId: feeSubjects.find(one => one.name === name)!.id, feeSubjectName: name, feeAmount, periodMonth },
    ...{ beginTime: left.begin, endTime: left.begin },
  })
  left.end = left.begin + 400 * 24 * 3_600_000
  left.otherFeeList = [feeOf('宽带费', 6200, 1), feeOf('服务费', 20_000, 99), feeOf('门卡押金', 10_000, 99)]
  await app.signIn(AGENT)
  await app.visit(`pages/checkin/addCheckin?isChangeRoom=1&checkInId=${checkInId}`)
  await screen.getByText('房源', { exact: true }).click()
  const room = store.houses.rooms.get(targetRoomId)!
  await screen.getByPlaceholder('房源编号/房源地址/项目名称/门牌号信息').fill(room.number)
  await screen.getByText(addressOf(store, room)).click()
  await press('下一步：办理退房')
  await expect(row('实际离房日期')).toBeVisible()
  await press('下一步')
  await row('结转至新入住').getByRole('switch').click()
  await told('收款账单无法结转入新合同，请针对原合同单独收款')
  customer.isBlacklisted = true
  await press('确认换房')
  await told('黑名单')
  expect([left.ended, store.endings.get(left.id)]).toEqual([undefined, undefined])
  customer.isBlacklisted = false
  await press('确认换房')
  await told('换房成功，新入住已提交审批')
  // What is paid once was charged in the old room, but for deposits, which go back.
  const next = residents(store, room.id)[0]!
  expect(next.otherFeeList.map(fee => fee.feeSubjectName)).toEqual(['宽带费', '门卡押金'])
  expect(formatDate(next.end)).toBe(formatDate(left.end))
})
