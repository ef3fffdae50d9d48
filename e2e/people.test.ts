import { configure } from '../backend/core/companySettings'
import { expect, test } from './app'

test('a house gets another steward from the list of staff', async ({ app }) => {
  const { screen } = app
  await app.signIn()
  await app.visit('pages/house/index/share-detail?houseId=h11')
  await screen.getByText('维护人', { exact: true }).click()
  await screen.getByPlaceholder('搜索员工姓名、电话').fill('13900010005')
  await expect(screen.getByText(/所属角色/)).toHaveCount(1)
  await screen.getByRole('button', { name: /何俊杰/ }).click()
  await expect(screen.locator('.section', { hasText: '所属门店' })).toContainText('何俊杰')
})

test('a work order is only dispatched within the departments that are set for its kind', async ({ app }) => {
  const { screen, store } = app
  configure(store, { fields: { 'workorder.repair.assignDept/dept': { deptList: [{ value: 'd120' }] } } })
  await app.signIn()
  await app.visit('pages/workorder/maintenanceMan?resMark=mk_workorder_repair')
  await expect(screen.getByText('工程维修部').first()).toBeVisible()
  await expect(screen.getByText('青禾公寓')).toHaveCount(0)
})
