import { AuditStatus } from '../src/areas/approvals/codes'
import { playApproval, sampleStaff } from '../backend/areas/approvals/seed'
import { stateOf } from '../backend/areas/bills/bills'
import { rentSchemes } from '../backend/areas/houses/pricing'
import { addressOf } from '../backend/areas/houses/rooms'
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { ContractModel } from '../src/areas/tenantContracts/codes'
import { AGENT, expect, test, type App } from './app'
import { formOf } from './forms'

const waiting = ({ store }: App, wanted: string) =>
  store.applications.all().find(({ kind, status, contractId }) => {
    const contract = store.tenantContracts.get(contractId)
    return (
      kind === wanted && status === 1 && contract && !contract.ended && !store.approvals.by('record', contractId).length
    )
  })!

/** Passes the application for another room and begins with its move. */
async function beginChange(app: App, id: string) {
  const { press } = formOf(app)
  await app.visit(`pages/contractSubcontract/changeroom/detail?id=${id}`)
  await press('申请通过')
  await app.screen.locator('section button[aria-pressed]').first().click()
  await press('确定')
  await press('办理换房')
  await expect(app.screen.locator('[aria-pressed=true]')).toBeVisible()
}

test('an application for another room is passed and carried out, and no step forgets', async ({ app }) => {
  const { page, screen, store } = app
  const { press, told, row, type } = formOf(app)
  const { id, contractId, roomId, targetRoomId } = waiting(app, 'change')
  await app.signIn()
  await beginChange(app, id)
  // The new house's prices come late, and must not replace the rent that is typed meanwhile.
  store.faults.add({ path: '/app2b/house/list_pay_period_other_fee', delay: 1500 })
  await press('确定')
  await expect(row('房源地址')).toBeVisible()
  await expect(screen.getByText(/免租期|动态定价/)).toHaveCount(0)
  await type('月租金', '4200')
  await press('下一步')
  await expect(screen.getByText('费用合计')).toBeVisible()
  await row('加收房屋清洁费').getByRole('switch').click()
  await type('房屋清洁费', '88')
  await screen.locator('textarea').fill('钥匙已还')
  await press('下一步')
  await expect(screen.getByText('已结转').first()).toBeVisible()
  await screen.getByRole('checkbox', { name: '第2期已收' }).first().click()
  await screen.locator('textarea').fill('现场收款')

  await press('新房签约')
  await expect(row('月租金').locator('input')).toHaveValue('4200')
  await press('下一步')
  await expect(screen.getByText('退租加收保洁费')).toBeVisible()
  await expect(screen.locator('textarea')).toHaveValue('钥匙已还')
  await press('下一步')
  await expect(screen.getByRole('checkbox', { name: '第2期已收' }).first()).toBeChecked()
  await expect(screen.locator('textarea')).toHaveValue('现场收款')

  const carries = row('结转至新合同').getByRole('switch')
  store.faults.add({
    path: '/app2b/renter_contract/calc_change_room_bill',
    times: 1,
    reply: { code: '400', msg: '稍后再试' },
  })
  await carries.click()
  await told('稍后再试')
  await expect(carries).toBeChecked()
  await press('确认换房')
  await press('关闭')
  await expect(page).toHaveURL(/changeroom\/detail/)
  await told('已换房')

  const contract = currentContract(store, targetRoomId!)!
  expect([currentContract(store, roomId), contract.details.contractPid]).toEqual([undefined, contractId])
  expect(stateOf(store, store.bills.get(contract.plannedBillIds[2])!).outstanding).toBe(0)
  await app.visit(`pages/contract/tenant/detail?id=${contract.id}`)
  await screen.getByText('签约账单').click()
  await expect(screen.getByText('结转至新合同')).toBeVisible()
  // Only the second period was paid; the refund covered the deposit.
  await expect(screen.getByText('4200元', { exact: true })).toBeVisible()
})

test('a company exchanges the one room that was applied for, and keeps the others', async ({ app }) => {
  const { screen, store } = app
  const { press, told } = formOf(app)
  const company = store.tenantContracts
    .all()
    .find(one => one.modelType === ContractModel.severalHouses && !one.ended && one.roomIds.length > 2)!
  const [roomId, ...kept] = company.roomIds
  const given = waiting(app, 'change')
  const id = store.newId()
  store.applications.add({ ...given, id, contractId: company.id, roomId: roomId!, status: 2 })
  await app.signIn()
  await app.visit(`pages/contractSubcontract/changeroom/detail?id=${id}`)
  await press('办理换房')
  await screen.locator('section button[aria-pressed]').first().click()
  await press('确定')
  await expect(screen.getByText(`等${company.roomIds.length}套`)).toBeVisible()
  await press('下一步')
  await expect(screen.getByText('退出的房源', { exact: true })).toBeVisible()
  await expect(screen.getByText(addressOf(store, store.houses.rooms.get(roomId!)!)).last()).toBeVisible()
  await press('下一步')
  await press('确认换房')
  await told('换房成功')
  const next = currentContract(store, given.targetRoomId!)!
  expect([next.details.contractPid, [...next.roomIds].sort()]).toEqual([
    company.id,
    [...kept, given.targetRoomId!].sort(),
  ])
  expect(next.price).toBe(next.roomIds.reduce((sum, one) => sum + store.houses.rooms.get(one)!.price, 0))
  expect(currentContract(store, roomId!)).toBeUndefined()
})

test('keeps the bills of a room change open until the reply says that it was carried out', async ({ app }) => {
  const { page, screen, store } = app
  const { press, told } = formOf(app)
  const { id } = waiting(app, 'change')
  await app.signIn()
  await beginChange(app, id)
  await press('确定')
  await press('下一步')
  await expect(screen.getByText('费用合计')).toBeVisible()
  await press('下一步')
  const tick = screen.getByRole('checkbox', { name: '第3期已收' }).first()
  await tick.click()
  for (const [data, refusal] of [
    [{ isAllowedHandleBusiness: false }, '暂不可办理换房'],
    [{ isAllowedHandleBusiness: true, isCertified: 0 }, '实名认证未通过'],
  ] as const) {
    store.faults.add({ path: '/app2b/renter_contract/change_room', times: 1, reply: { code: '200', data } })
    await press('确认换房')
    await told(refusal)
    await press('知道了')
    await expect(tick).toBeChecked()
  }
  const data = { isAllowedHandleBusiness: true }
  store.faults.add({ path: '/app2b/renter_contract/change_room', times: 1, reply: { code: '200', data } })
  await press('确认换房')
  await told('换房成功')
  await expect(page).toHaveURL(/changeroom\/detail/)
})

test('a sublet is carried out from its application, with the refund paid on the spot', async ({ app }) => {
  const { page, screen, store } = app
  const { press, told, row, type } = formOf(app)
  const { id, contractId, roomId } = waiting(app, 'sublet')
  await app.signIn()
  await app.visit(`pages/workorder/subletApply/detail?id=${id}`)
  await press('申请通过')
  await press('确认')
  await press('办理转租')
  await expect(screen.getByText('费用合计')).toBeVisible()
  await press('下一步')
  await expect(row('姓名').locator('input')).toHaveValue('顾念安')
  await type('姓名', '顾念恩')
  await page.goBack()
  await expect(screen.getByText('费用合计')).toBeVisible()
  await press('下一步')
  await expect(row('姓名').locator('input')).toHaveValue('顾念恩')
  await expect(row('物业交割')).not.toContainText('已填写')
  // A carry-over may leave other lines than the quit had. Without it, these count again.
  const left = { feeSubjectId: 'rent-1', feeSubjectName: '租金', feeDirection: 2, amount: 100 }
  const data = { addCalDtoList: [], quitBillDetailList: [left], paidMoney: 100 }
  store.faults.add({ path: '/app2b/renter_contract/calc_sublet_bill', times: 1, reply: { code: '200', data } })
  await press('下一步')
  await press('是顾念恩的，保留')
  await expect(screen.getByText('原合同结算')).toBeVisible()
  await expect(screen.getByText('房屋押金')).toHaveCount(0)
  await row('结转至新合同').getByRole('switch').click()
  await screen.getByRole('checkbox', { name: '押金本次结清' }).click()
  await expect(screen.getByText('本次付款')).toBeVisible()
  await press('确认转租')
  await press('关闭')
  await told('已转租')
  const { customerId } = currentContract(store, roomId)!
  expect([store.tenantContracts.get(contractId)!.ended?.how, store.customers.get(customerId)!.name]).toEqual([
    'sublet',
    '顾念恩',
  ])
})

test('a sublet whose session ended at its last step is there again as it was entered', async ({ app }) => {
  const { screen, store } = app
  const { press, row, type } = formOf(app)
  const { id } = waiting(app, 'sublet')
  const remark = screen.locator('textarea').last()
  const carries = row('结转至新合同').getByRole('switch')
  async function begin() {
    await app.follow(`pages/workorder/subletApply/detail?id=${id}`)
    await press('办理转租')
    await expect(screen.getByText('费用合计')).toBeVisible()
  }
  await app.signIn()
  await app.follow(`pages/workorder/subletApply/detail?id=${id}`)
  await press('申请通过')
  await press('确认')
  await begin()
  await remark.fill('钥匙已归还')
  await press('下一步')
  await type('姓名', '顾念恩')
  await type('月租金', '4321')
  await press('下一步')
  await press('是顾念恩的，保留')
  await carries.click()
  await expect(carries).not.toBeChecked()
  store.faults.add({ path: '/app2b/renter_contract/sublet', times: 1, reply: { code: '401' } })
  await press('确认转租')
  await app.signIn()
  await begin()
  await expect(remark).toHaveValue('钥匙已归还')
  await press('下一步')
  await expect(row('姓名').locator('input')).toHaveValue('顾念恩')
  await expect(row('月租金').locator('input')).toHaveValue('4321')
  await press('下一步')
  await expect(carries).not.toBeChecked()
})

test('an agent’s room change is undone by its rejection, and submitted again as it was', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row, type } = formOf(app)
  const { contractId, roomId, targetRoomId } = waiting(app, 'change')
  const target = store.houses.rooms.get(targetRoomId)!
  // The new house's usual terms take the place of the old contract's.
  const offered = rentSchemes(target, target.basePrice).find(({ isDefault }) => isDefault)!
  for (const { home } of [target, store.houses.rooms.get(roomId)!]) home.maintainerId = sampleStaff.agent
  const tick = screen.getByRole('checkbox', { name: '第2期已收' }).first()
  async function submit(onQuit: () => Promise<void>, onBills: () => Promise<void>) {
    await press('下一步')
    await expect(screen.getByText('费用合计')).toBeVisible()
    await onQuit()
    await press('下一步')
    await onBills()
    await press('确认换房')
    await told('已提交审批')
    return currentContract(store, target.id)!
  }
  await app.signIn(AGENT)
  await app.visit(`pages/contract/tenant/detail?id=${contractId}`)
  await press('换房')
  await screen.locator('section button[aria-pressed]').first().click()
  await press('确定')
  await row('房源地址').click()
  await screen.getByPlaceholder('房源编号/房源地址').fill(addressOf(store, target))
  // A typed address isn't enough for a room change.
  await expect(screen.locator('.sheet .confirm')).toHaveCount(0)
  await screen.locator('.sheet li').first().click()
  await expect(row('月租金').locator('input')).toHaveValue(String(offered.actualPrice / 100))
  await type('月租金', '4200')
  const first = await submit(
    async () => {
      await row('加收房屋清洁费').getByRole('switch').click()
      await type('房屋清洁费', '88')
    },
    () => tick.click(),
  )

  playApproval(store, first.id, AuditStatus.rejected)
  expect(currentContract(store, roomId)?.id).toBe(contractId)
  await app.visit(`pages/contract/tenant/detail?id=${contractId}`)
  await press('重新提交')
  await press('确定')
  await expect(row('月租金').locator('input')).toHaveValue('4200')
  const second = await submit(
    () => expect(row('房屋清洁费').locator('input')).toHaveValue('88'),
    () => expect(tick).toBeChecked(),
  )
  expect(store.tenantContracts.get(contractId)!.ended?.how).toBe('changed')

  await app.visit(`pages/contract/tenant/detail?id=${second.id}`)
  await expect(screen.getByText('处差异')).toBeVisible()
  await press('撤销')
  await app.agree()
  await expect(app.page).toHaveURL(new RegExp(`id=${contractId}`))
})

test('an agent’s sublet is rejected, and submitted again with the contract of the new tenant', async ({ app }) => {
  const { screen, store } = app
  const { press, told, row, type } = formOf(app)
  const { contractId, roomId } = waiting(app, 'sublet')
  store.houses.rooms.get(roomId)!.home.maintainerId = sampleStaff.agent
  await app.signIn(AGENT)
  await app.visit(`pages/contract/tenant/cancelRent?id=${contractId}&isSublet=true`)
  async function submit(fill: () => Promise<void>) {
    await expect(screen.getByText('费用合计')).toBeVisible()
    await press('下一步')
    await fill()
    await press('下一步')
    await expect(screen.getByText('原合同结算')).toBeVisible()
    await press('确认转租')
    await told('已提交审批')
    return currentContract(store, roomId)!
  }
  const first = await submit(async () => {
    await type('姓名', '顾念恩')
    await type('手机号', '13900005555')
    await type('月租金', '4200')
  })
  playApproval(store, first.id, AuditStatus.rejected)
  expect(currentContract(store, roomId)!.id).toBe(contractId)

  await app.visit(`pages/contract/tenant/detail?id=${contractId}`)
  await press('重新提交')
  await expect(screen.getByText('原合同的退租信息和费用没有保留')).toBeVisible()
  const second = await submit(async () => {
    await expect(row('姓名').locator('input')).toHaveValue('顾念恩')
    await expect(row('月租金').locator('input')).toHaveValue('4200')
  })
  expect([second.price, second.begin, store.tenantContracts.get(contractId)!.ended?.how]).toEqual([
    first.price,
    first.begin,
    'sublet',
  ])
})

test('a rejected sublet can’t be carried out, and is set invalid only with a reason', async ({ app }) => {
  const { press, told } = formOf(app)
  await app.signIn()
  await app.visit(`pages/workorder/subletApply/detail?id=${waiting(app, 'sublet').id}`)
  await press('申请驳回')
  await app.screen.getByPlaceholder('请输入驳回原因').fill('新租客资料不全')
  await app.agree()
  await press('置为无效')
  await app.agree()
  await told('请输入无效原因')
  await expect(app.screen.getByRole('button', { name: '办理转租' })).toHaveCount(0)
})
