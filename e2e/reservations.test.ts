import { AuditStatus } from '../src/areas/approvals/codes'
import { auditStatusOf } from '../backend/areas/approvals/state'
import { collectBill } from '../backend/areas/bills/bills'
import { addDays, today } from '../backend/clock'
import { configure, on } from '../backend/core/companySettings'
import { pressOnPage } from '../backend/areas/outside/testVisit'
import { addCustomer } from '../backend/areas/people/customers'
import { billDeposit, book } from '../backend/areas/reservations/actions'
import { cancel } from '../backend/areas/reservations/cancelling'
import { unpaidBill } from '../backend/areas/reservations/state'
import { AGENT, expect, test, type App } from './app'
import { formOf } from './forms'

function reservePaid({ store }: App) {
  const { tenantId, maintainerId: empId } = store.houses.rooms.get('h1')!.home
  const customerId = addCustomer(store, { tenantId, name: '林小满', phone: '13711112222' }).id
  const reservation = book(store, {
    tenantId,
    customerId,
    roomId: 'h1',
    money: 50_000,
    signDate: store.now(),
    signEmpId: empId,
  })
  collectBill(store, { billId: unpaidBill(store, reservation)!.id, empId })
  return reservation
}

async function fromBubble({ page, screen }: App, role: string, operation: string) {
  await screen.getByRole('button', { name: `${role}操作` }).click()
  await page.getByRole('menuitem', { name: operation, exact: true }).click()
}

test('reserves a room from its panel, has the deposit paid online, and counts it once in the contract', async ({
  app,
}) => {
  const { page, screen, store } = app
  const { press, type, spin, told } = formOf(app)
  await app.signIn()
  await app.visit('pages/house/detail?houseId=h1')
  await press('预定')
  await type('定金', '500')
  await screen.getByText('线上支付').click()
  await type('姓名', '林小满')
  await type('手机号', '13711112222')
  await press('保存')
  await told('请选择预计入住日期')
  await spin('预计入住日期')
  await press('保存')
  await told('邀请租客付款')
  await page.goBack()
  await told('定金500元 待生效')

  await fromBubble(app, '预定', '邀请租客支付')
  await told('分钟支付时间')
  await press('发送')
  await told('发送成功')
  await pressOnPage(store.outbox.at(-1)!.text.match(/http\S+/)![0], 'pay')
  expect(store.wallet.lines.all().at(-1)!.change).toBe(50_000)

  await app.visit('pages/reserve/index')
  await screen.locator('.list-card', { hasText: '林小满' }).getByRole('heading').click()
  await press('更多')
  await press('追加定金')
  await press('取消')
  await screen.getByRole('button', { name: '签约', exact: true }).click()
  await expect(screen.getByText('林小满 · 定金500元')).toBeVisible()
  await press('1年')
  await press('下一步')
  await expect(screen.getByText('定金抵扣')).toHaveCount(1)
  await press('确认保存')
  await expect.poll(() => store.reservations.by('room', 'h1').at(-1)!.ended?.how).toBe('used')

  await app.visit('pages/house/detail?houseId=h1')
  await screen.getByRole('button', { name: '租客操作' }).click()
  await expect(page.getByRole('menuitem', { name: '续签' })).toBeVisible()
  await expect(screen.getByRole('button', { name: '预定操作' })).toBeHidden()
})

test('cancels with part of the deposit back, never with more, and restores it', async ({ app }) => {
  const { page, screen, store } = app
  const { row, press, type, told } = formOf(app)
  const reservation = reservePaid(app)
  const { id, signEmpId: empId } = reservation
  await app.signIn()
  await app.visit('pages/house/detail?houseId=h1')
  await fromBubble(app, '预定', '退定')
  await type('退还金额', '600')
  await told('最大值不能大于500')
  await expect(row('退还金额').locator('input')).toHaveValue(/^500/)
  await type('退还金额', '300')
  await told('(即扣除违约金200元)')
  await row('原路退回').getByRole('switch').click()
  await told('定金属于线下交易')
  await press('知道了')
  // An answer is repeated for a moment after it came.
  await page.waitForTimeout(1600)
  collectBill(store, { billId: billDeposit(store, reservation, 10_000).id, empId })
  await press('确定')
  await told('已收定金有变化，请核对退还金额')
  await told('(即扣除违约金300元)')
  await press('确定')
  await expect(screen.getByRole('button', { name: '预定', exact: true }).first()).toBeVisible()

  await app.visit(`pages/reserve/detail?id=${id}&tabSign=bill`)
  await told('退定退款')
  await press('还原定金')
  await screen.getByText('仅还原定金').click()
  await told('还原定金成功')
  await press('办理入住')
  await expect(row('姓名').locator('input')).toHaveValue('林小满')
})

test('a number is typed without looking, and a 0 that was only looked at stays', async ({ app }) => {
  const { page, screen } = app
  const { row, press, told } = formOf(app)
  reservePaid(app)
  await app.signIn()
  await app.visit('pages/house/detail?houseId=h1')
  await fromBubble(app, '预定', '退定')
  const refund = row('退还金额').locator('input')
  // Left of what stands there, where most taps land.
  const enter = () => refund.tap({ position: { x: 20, y: 22 } })
  await enter()
  await expect(refund).toHaveValue('')
  await press('返回')
  await expect(screen.getByRole('button', { name: '预定操作' })).toBeVisible()

  await fromBubble(app, '预定', '退定')
  await enter()
  await page.keyboard.type('50')
  await told('(即扣除违约金450元)')
  await refund.blur()
  await enter()
  await page.keyboard.type('80')
  await expect(refund).toHaveValue('80')
})

test('a cancellation that got no reply stays open with what was typed', async ({ app }) => {
  const { page } = app
  const { row, press, type, told } = formOf(app)
  const reservation = reservePaid(app)
  await app.signIn()
  await app.visit('pages/house/detail?houseId=h1')
  await fromBubble(app, '预定', '退定')
  await type('退还金额', '300')
  await page.route('**/app2b/house_book/cancel', route => route.abort(), { times: 1 })
  await press('确定')
  await told('未收到结果，请核对预定状态')
  await press('返回')
  await press('继续填写')
  await expect(row('退还金额').locator('input')).toHaveValue(/^300/)
  await press('确定')
  await page.getByRole('button', { name: '仍要提交' }).click()
  await told('退定成功')
  expect(reservation.ended?.how).toBe('cancelled')
})

test('a check-in into a reserved room takes up the reservation', async ({ app }) => {
  const { screen, store } = app
  const { row, press } = formOf(app)
  const reservation = reservePaid(app)
  reservation.terms = { agreePrice: 300_000, agreeDeposit: 50_000 }
  await app.signIn()
  await app.visit('pages/checkin/addCheckin')
  await screen.getByText('房源', { exact: true }).click()
  await screen.getByPlaceholder('房源编号/房源地址').fill(store.houses.rooms.get('h1')!.number)
  await screen.getByText('有预定').click()
  await screen.getByText('林小满 13711112222').click()
  await expect(row('入住租金').locator('input')).toHaveValue('3000')
  await press('下一步')
  await expect(screen.getByText('定金抵扣')).toHaveCount(1)
  await press('确认保存')
  await expect.poll(() => reservation.ended?.how).toBe('used')
})

test('an agent mends a rejected reservation, and it waits for approval again', async ({ app }) => {
  const { screen, store } = app
  const { row, press, type, told } = formOf(app)
  await app.signIn(AGENT)
  await app.visit('pages/reserve/index')
  await screen.locator('.list-card', { hasText: '温雨桐' }).getByRole('heading').click()
  await press('重新提交')
  await type('约定租金', '3400')
  store.faults.add({ path: '/app2b/house_book/add', times: 1, reply: { code: '400', msg: '预定信息已变更' } })
  await press('保存')
  await told('预定信息已变更')
  await expect(row('约定租金').locator('input')).toHaveValue('3400')
  store.faults.add({ path: '/app2b/house_book/add', times: 1, loseReply: true })
  await press('保存')
  await told('已提交审批')
  await screen.locator('.list-card', { hasText: '温雨桐' }).getByRole('heading').click()
  await expect(screen.getByRole('button', { name: '催办' })).toBeVisible()
  await expect(screen.getByText('3400元/月')).toBeVisible()
})

test('an opinion on a reservation outlives its sheet', async ({ app }) => {
  const { screen, store } = app
  const { press } = formOf(app)
  const waiting = store.reservations.all().find(({ id }) => auditStatusOf(store, id) === AuditStatus.running)!
  const opinion = screen.getByPlaceholder('请输入驳回原因')
  await app.signIn()
  await app.visit(`pages/reserve/detail?id=${waiting.id}`)
  await press('审批驳回')
  await opinion.fill('定金未到账')
  await press('关闭')
  await expect(opinion).toHaveCount(0)
  await press('审批驳回')
  await expect(opinion).toHaveValue('定金未到账')
})

test('a contract that is taken up again after the session has ended keeps its reservation', async ({ app }) => {
  const { screen, store, follow, signIn } = app
  const { press, row } = formOf(app)
  const reservation = reservePaid(app)
  const begin = () => follow('pages/contract/tenant/addTenantContract?type=houseFul&houseId=h1')
  await signIn()
  await begin()
  await screen.getByRole('button', { name: /林小满/ }).click()
  await press('1年')
  await press('下一步')
  store.faults.add({ path: '/app2b/renter_contract/add', times: 1, reply: { code: '401' } })
  await press('确认保存')
  await signIn()
  await begin()
  await expect(row('姓名').locator('input')).toHaveValue('林小满')
  await press('下一步')
  await press('确认保存')
  await expect.poll(() => reservation.ended?.how).toBe('used')
})

test('restores a cancelled deposit with the contract that it goes into', async ({ app }) => {
  const { screen, store } = app
  const { press } = formOf(app)
  const reservation = reservePaid(app)
  cancel(
    store,
    reservation,
    { refundMoney: 30_000, refundMode: 1, refundComment: '', picIdList: [] },
    reservation.signEmpId,
  )
  const refund = store.bills.get(reservation.refund!.billId)!
  await app.signIn()
  await app.visit(`pages/reserve/detail?id=${reservation.id}`)
  await press('还原定金')
  await screen.getByText('还原定金并签约').click()
  await press('1年')
  await press('下一步')
  await expect(screen.getByText('-500.00')).toBeVisible()
  expect(reservation.ended?.how).toBe('cancelled')
  await press('确认保存')
  await expect.poll(() => [reservation.ended?.how, refund.closed]).toEqual(['used', 'void'])
})

test('lets nobody but the holder sign, where the company has decided so', async ({ app }) => {
  const { screen, store } = app
  const { press, fillBasics, told } = formOf(app)
  configure(store, { decisions: { HOUSE_BOOK_SIGN_RULE: on({ type: 2, subType: 2 }) } })
  reservePaid(app)
  await app.signIn()
  await app.visit('pages/contract/tenant/addTenantContract?houseId=h1')
  await told('仅允许预定人签约')
  await expect(screen.getByText('不使用预定')).toBeHidden()
  await press('关闭')
  await fillBasics('13733334444')
  await press('下一步')
  await told('该房源已被预定')
})

test('takes no locked room, and one that is locked for some days only with its own days', async ({ app }) => {
  const { store } = app
  const { row, press, type, told } = formOf(app)
  await app.signIn()
  await app.visit('pages/reserve/addReserve?houseId=h3')
  await told('房源处于锁房状态，不可添加预定')
  await expect(row('房源地址')).toContainText('请选择')

  const room = store.houses.rooms.get('h1')!
  const [begin, end] = [addDays(today(store), 10), addDays(today(store), 20)]
  room.lock = { reasonId: '', comment: '', empId: room.home.maintainerId, begin, end }
  await app.visit('pages/reserve/addReserve?houseId=h1')
  await type('定金', '500')
  await type('姓名', '林小满')
  await type('手机号', '13711112222')
  await press('保存')
  await told('请选择预计入住日期')
})

test('closes the form of a saved reservation, also when the reply says nothing more', async ({ app }) => {
  const { press, type, spin, told } = formOf(app)
  await app.signIn()
  app.store.faults.add({ path: '/app2b/house_pub/list_by_ids', times: 1, loseReply: true })
  await app.visit('pages/reserve/addReserve?houseId=h1')
  await press('重新加载')
  await type('定金', '500')
  await type('姓名', '林小满')
  await type('手机号', '13711112222')
  await spin('预计入住日期')
  app.store.faults.add({ path: '/app2b/house_book/add', times: 1, reply: { code: '200' } })
  await press('保存')
  await told('预定成功')
  await expect(app.screen.getByText('预定', { exact: true })).toBeHidden()
})

test('a search for a house begins with its best match, and reaches down to the last', async ({ app }) => {
  const { page, screen } = app
  await page.setViewportSize({ width: 320, height: 480 })
  await app.signIn()
  await app.visit('pages/reserve/houseAddress')
  const typed = screen.getByPlaceholder('房源编号/房源地址')
  const found = screen.getByRole('listitem')
  await typed.fill('室')
  await found.last().scrollIntoViewIfNeeded()
  await expect(found.last()).toBeInViewport()
  await typed.fill('1')
  await expect(found.first()).toBeInViewport()
})
