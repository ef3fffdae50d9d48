/*
 * Checks the choice of people and of a payee's account in the app's forms: a house's steward, the
 * departments for a work order, and the account for a tenant's refund. Each test acts on the
 * screen, after setting up the store where it needs a special case.
 */
import { collectBill, stateOf } from '../backend/areas/bills/bills'
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { configure } from '../backend/core/companySettings'
import { expect, test } from './app'
import { formOf } from './forms'

test('a house gets another steward from the list of staff', async ({ app }) => {
  const { screen } = app
  await app.signIn()
  await app.visit('pages/house/index/share-detail?houseId=h11')
  await screen.getByText('维护人', { exact: true }).click()
  await screen.getByPlaceholder('搜索员工姓名、电话').fill('13900010005')
  // Waits until the search has narrowed the list to one person before anyone is chosen.
  await expect(screen.getByText(/所属角色/)).toHaveCount(1)
  await screen.getByRole('button', { name: /何俊杰/ }).click()
  await expect(screen.locator('.section', { hasText: '所属门店' })).toContainText('何俊杰')
})

test('a work order is only dispatched within the departments that are set for its kind', async ({ app }) => {
  const { screen, store } = app
  // Limits repairs to one department. The test waits for its name first, as the absence of the
  // other would also hold on a page that hasn't loaded.
  configure(store, { fields: { 'workorder.repair.assignDept/dept': { deptList: [{ value: 'd120' }] } } })
  await app.signIn()
  await app.visit('pages/workorder/maintenanceMan?resMark=mk_workorder_repair')
  await expect(screen.getByText('工程维修部').first()).toBeVisible()
  await expect(screen.getByText('青禾公寓')).toHaveCount(0)
})

test('asks for the payee of a refund that is applied for, and takes it from its own screen', async ({ app }) => {
  const { store } = app
  const { row, press, type, choose, told } = formOf(app)
  const { id, signEmpId: empId } = currentContract(store, 'h6')!
  // With nothing owed, money goes back.
  for (const bill of store.bills.by('source', id))
    if (stateOf(store, bill).outstanding > 0 && !bill.closed) collectBill(store, { billId: bill.id, empId })
  await app.signIn()
  await app.visit(`pages/contract/tenant/cancelRent?id=${id}`)
  await choose('账单处理方式', '申请付款')
  await press('提交')
  await told('请完善租客退租账号信息!')

  await row('收款账户').click()
  await press('确定')
  await told('请输入收款账号!')
  await type('收款账号', '6222021202001234567')
  await press('确定')
  // The branch of the bank is still missing.
  await expect(row('收款账户')).toContainText('去完善')
  // The account number is there but not the bank's branch, so the submission is still refused.
  await press('提交')
  await told('请完善租客退租账号信息!')
  await row('收款账户').click()
  await expect(app.screen.getByText('提交退租前请补充')).toBeVisible()
  // With this type no branch is asked for, so the number alone completes the account.
  await choose('收款账号类型', '支付宝')
  await type('收款账号', '13711112222')
  await press('确定')
  await expect(row('收款账户')).toContainText('尾号2222')
  await press('提交')
  // Polls, since the request is stored only some time after the tap.
  await expect.poll(() => store.endings.get(id)?.request.paymentNo).toBe('13711112222')
})
