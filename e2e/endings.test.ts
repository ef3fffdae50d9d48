import { AuditStatus } from '../src/areas/approvals/codes'
import { playApproval, sampleStaff } from '../backend/areas/approvals/seed'
import { stateOf } from '../backend/areas/bills/bills'
import { isTenantsOwn, stepObstacle } from '../backend/areas/checkIns/guards'
import { billsOfEnding } from '../backend/areas/endings/state'
import { openContracts } from '../backend/areas/tenantContracts/actions'
import { AGENT, expect, test, type App } from './app'
import { formOf } from './forms'

const waitingQuit = ({ store }: App) =>
  store.applications.all().find(({ kind, status }) => kind === 'quit' && status === 1)!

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
  await row('物业交割').click()
  await press('保存')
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

test('an agent’s quit changes nothing until it is approved', async ({ app }) => {
  const { screen, store } = app
  const { press, told } = formOf(app)
  const contract = store.tenantContracts.get(waitingQuit(app).contractId)!
  store.houses.rooms.get(contract.roomIds[0])!.home.maintainerId = sampleStaff.agent
  const standing = () => store.bills.by('source', contract.id).map(bill => stateOf(store, bill).outstanding)
  const before = standing()
  await app.signIn(AGENT)
  async function submit(query: string) {
    await app.visit(`pages/contract/tenant/cancelRent?id=${contract.id}&${query}`)
    await expect(screen.getByText('费用合计')).toBeVisible()
    await press('提交')
    await told('已提交审批')
  }
  await submit('initFul=initFul')
  playApproval(store, contract.id, AuditStatus.rejected)
  expect([contract.ended, standing()]).toEqual([undefined, before])
  await submit('renew=cancelRent&resubmit=1')
  playApproval(store, contract.id, AuditStatus.passed)
  expect(billsOfEnding(store, contract.id)).toHaveLength(1)
})

test('an occupant checks out and pays on the spot', async ({ app }) => {
  const { screen, store } = app
  const { press, told, choose } = formOf(app)
  const stay = store.checkIns.all().find(one => one.price && !isTenantsOwn(store, one) && !stepObstacle(store, one, 1))!
  await app.signIn()
  await app.visit(`pages/checkin/quit?checkInId=${stay.id}`)
  const total = await screen.getByText('费用合计').innerText()
  await choose('账单处理方式', `线下${total.at(-1)}款`)
  await press('提交')
  await told('操作成功')
  expect(billsOfEnding(store, stay.id).map(bill => stateOf(store, bill).outstanding)).toEqual([0])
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
