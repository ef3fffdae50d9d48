/*
 * Tests the pages of a house or room in the views for whole, shared and centralized houses:
 * records, prices, states, locks, contracts and the ways back. A test may arrange the store first,
 * at times with a fault for a reply that is lost, late or short of details, then opens a page by
 * id and works on the screen. Results are read from the screen, from the request that was sent or
 * from the store. A house that opens with a reminder has to have it dismissed before the page can
 * be used.
 */
import { addDays, today } from '../backend/clock'
import { addBill } from '../backend/areas/bills/bills'
import { vacantRooms } from '../backend/areas/houses/testRooms'
import { customerOf } from '../backend/areas/people/customers'
import { configure } from '../backend/core/companySettings'
import type { Page } from '@playwright/test'
import { HouseType } from '../src/areas/houses/codes'
import { AGENT, expect, test, told, type App } from './app'
import { formOf } from './forms'

const whole = (id: string) => `pages/house/index/whole?houseId=${id}`
const shared = (id: string) => `pages/house/index/share-detail?houseId=${id}`
const centralized = (id: string) => `pages/house/index/single-detail?houseId=${id}`

/** Opens a house and reads away what it reminds of. */
async function visitHouse({ visit, screen }: App, path: string, reminds = false) {
  await visit(path)
  await expect(screen.getByRole('tab', { name: '房源信息' })).toBeVisible()
  // Without this press the reminder stays over the page; asked for on a house that has none, the
  // press waits until the test fails.
  if (reminds) await screen.getByRole('button', { name: '我知道了' }).click()
}

/** The body of the next request to this path. */
const asked = async (page: Page, path: string) =>
  (await page.waitForRequest(request => request.url().endsWith(path))).postDataJSON()

/**
 * Adds a bill due today to the room. It borrows the tenant id and a line from the last bill in the
 * store, which must therefore hold a bill with a line already. The direction is set to 1 so that
 * it doesn't depend on the borrowed line.
 */
function billRepair({ store }: App, roomId: string) {
  const { tenantId, lines } = store.bills.all().at(-1)!
  const day = today(store)
  addBill(store, {
    ...{ tenantId, name: '维修费', source: 'other', sourceId: '', roomIds: [roomId], customerId: '' },
    ...{ begin: day, end: day, due: day, lines: [{ ...lines[0]!, direction: 1 }] },
  })
}

test('every kind of house asks for its own records', async ({ app }) => {
  // Six visits with three tabs each take long; slow() triples the time limit.
  test.slow()
  const { page, screen } = app
  await app.signIn()
  // Each row holds the address, the room id and the house id, one of the two ids being empty: a
  // room's page sends the id of the room, a house's page that of the house.
  for (const [path, room, house] of [
    [whole('h2'), '', 'h2'],
    [shared('h11'), '', 'h11'],
    [shared('h11a'), 'h11a', ''],
    [centralized('p1b1u1r101'), '', 'p1b1u1r101'],
    [centralized('p1b1u1r405'), '', 'p1b1u1r405'],
    [centralized('p1b1u1r405a'), 'p1b1u1r405a', ''],
  ] as const) {
    // Of these six only h2 opens with a reminder.
    await visitHouse(app, path, path === whole('h2'))
    // The wait for the request has to begin before the click that sends it, so the promise is kept
    // and awaited afterwards.
    const bills = asked(page, '/bill/list')
    await screen.getByRole('tab', { name: '财务账单' }).click()
    expect(await bills).toMatchObject({ bizType: 0, id: room, pid: house })
    const contracts = asked(page, '/house/renter_contract_list')
    await screen.getByRole('tab', { name: '租客合同' }).click()
    expect(await contracts).toMatchObject({ houseId: room, housePid: house })
    const owners = asked(page, '/owner_contract/list_contract_simple_for_house')
    await screen.getByRole('tab', { name: '业主合同' }).click()
    // Owner contracts are asked for by house even on a room's page, so the last letter is cut off:
    // h11a becomes h11, and p1b1u1r405a becomes p1b1u1r405.
    expect(await owners).toMatchObject({ housePid: house || room.slice(0, -1) })
  }
})

test('a room is closed and opened again, its house untouched', async ({ app }) => {
  const { store, screen } = app
  await app.signIn()
  const change = async (name: string) => {
    await screen.getByRole('button', { name, exact: true }).click()
    await screen.getByRole('button', { name: /仅当前房间/ }).click()
    // The page itself has a button of this name, so the confirmation is looked for in the popup
    // alone.
    await screen.locator('.van-popup').getByRole('button', { name, exact: true }).click()
  }
  // The house first, then its three rooms; undefined means that no state is set.
  const states = () => ['h5', 'h5a', 'h5b', 'h5c'].map(id => store.houses.rooms.get(id)!.setStatus)
  await visitHouse(app, shared('h5c'), true)
  await screen.getByRole('button', { name: '更多' }).click()
  await change('关闭房源')
  // Only h5c is closed here. h5b has its 8 already and must keep it when h5c is opened again.
  await expect.poll(states).toEqual([undefined, undefined, 8, 8])
  await visitHouse(app, shared('h5c'), true)
  await change('激活房源')
  await expect.poll(states).toEqual([undefined, undefined, 8, undefined])
  await expect(screen.getByText(/^空\d+天$/)).toBeVisible()
})

test('who lives in a house is asked for again where a reply was lost', async ({ app }) => {
  const { screen, store } = app
  await app.signIn()
  store.faults.add({ path: '/app2b/house/get_room_renter_list', times: 1, loseReply: true })
  await visitHouse(app, whole('h2'), true)
  // While the answer is lacking no tenant may be shown, and the page offers a retry instead of
  // passing the house off as empty.
  await expect(screen.getByText('租客', { exact: true })).toHaveCount(0)
  await screen.getByRole('button', { name: '部分信息加载失败，点击重试' }).click()
  await expect(screen.getByText('租客', { exact: true })).toBeVisible()
})

test('the owner of a shared house stands among its people once, though each room names them', async ({ app }) => {
  await app.signIn()
  await visitHouse(app, shared('h11'))
  await expect(app.screen.getByRole('button', { name: '业主操作' })).toHaveCount(1)
})

test('a lost reply about the rights to a house is no refusal', async ({ app }) => {
  const { screen, store } = app
  await app.signIn()
  // The question about the rights goes unanswered once. The page must offer to load again and not
  // take silence for a no; the button for the price shows that the rights came through.
  store.faults.add({ path: '/basic/sec/permission/check_data_permission', times: 1, loseReply: true })
  await app.visit(whole('h1'))
  await screen.getByRole('button', { name: '重新加载' }).click()
  await expect(screen.getByRole('button', { name: '修改单价' })).toBeVisible()
})

test('a new price stands on the house and in its records', async ({ app }) => {
  const { screen } = app
  await app.signIn()
  await visitHouse(app, whole('h1'))
  await screen.getByRole('button', { name: '修改单价' }).click()
  await screen.locator('.van-field', { hasText: '新房源单价' }).locator('input').fill('3599.5')
  await screen.getByRole('button', { name: '确定' }).click()
  await expect(screen.getByText('3599.5', { exact: true }).first()).toBeVisible()
  await screen.getByRole('tab', { name: '房源记录' }).click()
  await screen.getByRole('tab', { name: '租金修改' }).click()
  await expect(screen.getByText(/调整为3599.5元/)).toBeVisible()
})

test('a saved house keeps its lowest rent of 0, and needs no commission because new ones do', async ({ app }) => {
  const { screen, store } = app
  const room = store.houses.rooms.get('h1')!
  // 0 is a real value here, and the form must not take it for a missing one when it is saved.
  room.basePrice = 0
  // Commission is made compulsory and fixed for whole houses, with a default. A house that exists
  // already must be saved without picking that up.
  const commission = { required: 1, unEditable: 1, default: { settlementMethod: 2 } }
  configure(store, { fields: { 'house.whole': { commission } } })
  await app.signIn()
  await app.visit('pages/houseExd/index/rentAllocationEdit?houseId=h1&houseType=1')
  await screen.locator('.van-field', { hasText: '出租价格' }).locator('input').fill('3500')
  await screen.getByRole('button', { name: '保存' }).click()
  // Prices are kept in hundredths, so 3500 becomes 350000. The click doesn't wait for the save to
  // arrive, hence the poll.
  await expect.poll(() => room.price).toBe(350_000)
  expect(room).toMatchObject({ basePrice: 0, terms: { isCommission: 0 } })
})

test('the texts of a house follow its community, however soon it is saved, and after a refusal', async ({ app }) => {
  const { page, screen, store } = app
  const tap = (name: string) => screen.getByRole('button', { name, exact: true }).last().click()
  // Picks another community and has the texts generated anew. It waits for the title only, so the
  // description may still be on its way when it returns.
  async function move(community: string) {
    await screen.locator('.form-field', { hasText: '小区地址' }).click()
    await screen.getByPlaceholder('输入小区名称搜索').fill(community)
    await screen.getByRole('button', { name: community }).click()
    await tap('重新生成')
    await expect(title).toHaveValue(new RegExp(community))
  }
  const title = screen.getByPlaceholder('请输入房源标题')
  await app.signIn()
  await app.visit('pages/houseExd/index/whole-edit?housePid=h1&houseId=h1')
  // Both texts name the old community, so a save that ran ahead of the new ones would show in what
  // is sent.
  await title.fill('翠苑三区的两居')
  await screen.getByPlaceholder('请输入房源描述').fill('翠苑三区，近地铁')
  // The generated text is held back for two seconds, while the save follows at once. What is sent
  // must name the new community all the same.
  store.faults.add({ path: '/app2b/house/auto_create_desc', times: 1, delay: 2000 })
  store.faults.add({ path: '/app2b/house_whole/edit', times: 1, reply: { code: '600', msg: '该房源已存在' } })
  await move('文鼎苑')
  const sent = asked(page, '/house_whole/edit')
  await tap('保存')
  expect((await sent).promotionDesc).toContain('文鼎苑')
  await told(page, '该房源已存在')
  // After the refusal the form is still in use, and its texts have to follow a change back.
  await move('翠苑三区')
})

test('a house that was let by hand is set vacant in spite of an open bill, and its tag is taken off', async ({
  app,
}) => {
  const { screen, store } = app
  const room = store.houses.rooms.get('h1')!
  // The room object is the store's own, so what the app changes later can be read from it.
  Object.assign(room, { setStatus: 3, tag: { type: 1, time: today(store) } })
  billRepair(app, 'h1')
  await app.signIn()
  await visitHouse(app, whole('h1'))
  // The open bill shows on the button for the state, which must still lead to the change of state.
  await expect(screen.getByRole('button', { name: '变更房态' })).toHaveText(/有(收款|欠款)/)
  await screen.getByRole('button', { name: '变更房态' }).click()
  await screen.getByRole('button', { name: '空置', exact: true }).click()
  await screen.getByRole('button', { name: '确定' }).click()
  await expect.poll(() => room.setStatus).toBeUndefined()
  // The tag is itself a button, and pressing it takes it off.
  await screen.getByRole('button', { name: '申退租' }).click()
  await expect(screen.getByRole('button', { name: '申退租' })).toHaveCount(0)
  expect(room.tag).toBeUndefined()
})

test('the state of a let house can be changed though its tag leads to its bills', async ({ app }) => {
  const { screen } = app
  billRepair(app, 'h2')
  await app.signIn()
  await visitHouse(app, whole('h2'), true)
  // In a let house the tag about the money leads to the bills and stands apart from the button for
  // the state.
  await expect(screen.getByRole('button', { name: '查看账单' })).toHaveText(/有(收款|欠款)/)
  await screen.getByRole('button', { name: '变更房态' }).click()
  await expect(screen.getByText(/的租客合同未退租/)).toBeVisible()
})

test('back leads to the houses where a contract led here', async ({ app }) => {
  await app.signIn()
  // The added parameter tells the page that a contract led to it, which changes where the back
  // button goes.
  await visitHouse(app, `${whole('h1')}&pageTypeCont=contract`)
  await app.screen.getByRole('button', { name: '返回' }).click()
  await expect(app.page).toHaveURL(/pages\/house\/index\/index/)
})

test('back from a bill leads to the bills of the contract that a house led to', async ({
  app: { page, screen, signIn, visit },
}) => {
  await signIn()
  await visit(whole('h6'))
  await screen.getByRole('tab', { name: '租客合同' }).click()
  await screen.locator('.row').first().click()
  await screen.getByRole('tab', { name: '账单信息' }).click()
  await screen.locator('.bill').first().click()
  await expect(page).toHaveURL(/billDetail/)
  await page.goBack()
  // Going back must restore the chosen tab and not just the page.
  await expect(screen.getByRole('tab', { name: '账单信息' })).toHaveAttribute('aria-selected', 'true')
})

test('a locked house takes no contract', async ({ app: { page, screen, signIn, visit } }) => {
  await signIn()
  await visit(whole('h3'))
  await screen.getByRole('button', { name: '签约' }).last().click()
  await told(page, '房源处于锁房状态，不可添加合同')
})

test('a house and a room of one are reserved at the rents that a colleague has just set', async ({ app }) => {
  const { page, screen, store } = app
  await app.signIn()
  // Rooms with a reminder, on themselves or on their house, are left out because the visit below
  // doesn't dismiss one.
  const free = vacantRooms(store).filter(({ reminder, home }) => !reminder && !home.reminder)
  for (const [type, view] of [
    [HouseType.whole, whole],
    [HouseType.shared, shared],
  ] as const) {
    const room = free.find(({ home }) => home.houseType === type)!
    await visitHouse(app, view(room.home.id))
    // A whole house shows one vacant place; in a shared one the place is named after the room.
    const offer = screen.locator('.person', { hasText: type === HouseType.whole ? '暂无' : `${room.name}间 暂无` })
    await expect(offer).toBeVisible()
    // The price changes after the page was opened, so the reservation has to show 4321, from
    // 432100 hundredths, and not the price that was loaded before.
    Object.assign(room, { price: 432_100, terms: { ...room.terms, rentSchemeList: [] } })
    // Until then the reply from before is taken again.
    await page.waitForTimeout(1600)
    await offer.getByRole('button', { name: '预定' }).click()
    await expect(formOf(app).row('约定租金').locator('input')).toHaveValue('4321')
  }
})

test('a contract that the agent voids stands until that is approved', async ({
  app: { page, store, screen, signIn, visit },
}) => {
  await signIn(AGENT)
  const [contract] = store.tenantContracts.by('room', 'h6')
  // A gateway's list may tell neither whose contract it is nor whether it may be voided.
  const { id, createTime } = contract!
  const data = [{ id, createTime, status: 2, auditStatus: 9 }]
  store.faults.add({ path: '/app2b/house/list_no_break_by_house_id', reply: { code: '200', data } })
  await visit(whole('h6'))
  await screen.getByRole('button', { name: '退租', exact: true }).click()
  // The name isn't in the list's reply, so the app has to get it elsewhere before it offers the
  // contract.
  await expect(screen.getByText(/^吕春梅-/)).toBeVisible()
  await screen.getByRole('button', { name: /作废合同/ }).click()
  await screen.getByRole('button', { name: '确认作废' }).click()
  await told(page, '请输入作废原因')
  await screen.getByPlaceholder('请输入作废原因').fill('签错了房间')
  await screen.getByRole('button', { name: '确认作废' }).click()
  await told(page, '作废申请已提交，审批通过后将自动作废')
  // The request alone ends nothing: the contract in the store stays as it was.
  expect(contract!.ended).toBeUndefined()
})

test('a refused contract that is still to begin can be quit, though its list tells nobody who submitted it', async ({
  app: { page, store, screen, signIn, visit },
}) => {
  await signIn()
  // The id belongs to a contract of h6 though the page is that of h16; the list's reply decides
  // which contract is offered.
  const [{ id } = { id: '' }] = store.tenantContracts.by('room', 'h6')
  const data = [{ id, status: 2, auditStatus: 5 }]
  store.faults.add({ path: '/app2b/house/list_no_break_by_house_id', reply: { code: '200', data } })
  await visit(whole('h16'))
  await screen.getByRole('button', { name: '退租', exact: true }).click()
  // It was signed today.
  await screen.getByRole('button', { name: /^继续退租/ }).click()
  await screen.getByText('退租并结账').click()
  await expect(page).toHaveURL(/cancelRent/)
})

test('of two contracts each is named before one is quit, though their list tells no names', async ({
  app: { store, screen, signIn, visit },
}) => {
  const [present] = store.tenantContracts.by('room', 'h16')
  const [next] = store.tenantContracts.by('room', 'h2')
  // Two entries make the app ask which contract is meant. With only ids, dates and states in the
  // reply, it must look up the names itself.
  const data = [present!, next!].map(({ id, createTime }) => ({ id, createTime, status: 3 }))
  store.faults.add({ path: '/app2b/house/list_no_break_by_house_id', reply: { code: '200', data } })
  await signIn()
  await visit(whole('h16'))
  await screen.getByRole('button', { name: '退租', exact: true }).click()
  for (const contract of [present!, next!])
    await expect(screen.getByRole('button', { name: customerOf(store, contract).name })).toContainText(' - ')
})

test('of two contracts with owners each is named before one is opened, though their list tells no names', async ({
  app: { store, screen, signIn, visit },
}) => {
  const contracts = store.ownerContracts.all().slice(0, 2)
  // The reply holds nothing but ids, so the names on the buttons must come from elsewhere.
  const data = contracts.map(({ id }) => ({ id }))
  store.faults.add({ path: '/app2b/owner_contract/list_contract_simple_by_housePId', reply: { code: '200', data } })
  await signIn()
  await visit(whole('h1'))
  await screen.getByRole('button', { name: '更多' }).click()
  await screen.getByRole('button', { name: '查看业主合同' }).click()
  for (const contract of contracts)
    await expect(screen.getByRole('button', { name: customerOf(store, contract).name })).toContainText(' - ')
})

test('the contracts of a house are named on its tabs, though their lists tell no names', async ({
  app: { store, screen, signIn, visit },
}) => {
  const [tenants] = store.tenantContracts.by('room', 'h2')
  const [owners] = store.ownerContracts.all()
  await signIn()
  for (const [path, tab, contract] of [
    ['/app2b/house/renter_contract_list', '租客合同', tenants!],
    ['/app2b/owner_contract/list_contract_simple_for_house', '业主合同', owners!],
  ] as const) {
    // The fault goes in before the visit, so that the page can't have loaded the full list
    // already.
    store.faults.add({ path, reply: { code: '200', data: [{ id: contract.id }] } })
    await visit(whole('h16'))
    await screen.getByRole('tab', { name: tab }).click()
    await expect(screen.getByRole('link', { name: customerOf(store, contract).name })).toContainText(' - ')
  }
})

test('a contract under a framework contract keeps its house, though no list tells what it follows', async ({
  app: { page, store, screen, signIn, visit },
}) => {
  // The framework contract stands in the contract's details, so the app has to look there before
  // it lets the tenant change houses.
  store.tenantContracts.by('room', 'h16')[0]!.details.frameworkId = 'f1'
  await signIn()
  await visit(whole('h16'))
  await screen.getByRole('button', { name: '换房', exact: true }).click()
  await told(page, '该租客合同已关联框架合同，暂不支持此类操作!')
})

test('a let house leads to the renewal and the quit of its contract', async ({ app }) => {
  const { page, store, screen } = app
  const { id, customerId } = store.tenantContracts.by('room', 'h16')[0]!
  await app.signIn()
  await visitHouse(app, whole('h16'))
  await screen.getByRole('button', { name: '续签', exact: true }).click()
  await expect(page).toHaveURL(new RegExp(`addTenantContract\\?id=${id}&addType=addType`))
  await visitHouse(app, whole('h16'))
  // Quitting asks about invoices first, and the body of that request shows that the right contract
  // and customer were handed on.
  const invoices = asked(page, '/handle_business_exsit_pre_invoicing')
  await screen.getByRole('button', { name: '退租', exact: true }).click()
  expect(await invoices).toMatchObject({ contractId: id, tenantId: customerId, type: 1 })
})

test('a house that was deleted meanwhile is said to be gone', async ({
  app: { page, store, screen, signIn, visit },
}) => {
  await signIn()
  await visit(whole('h1'))
  await screen.getByRole('button', { name: '编辑', exact: true }).first().click()
  await expect(screen.getByText('房间图片')).toBeVisible()
  // A reply that was just read is kept for a moment.
  await page.waitForTimeout(1600)
  // The house vanishes while the edit page is open, so the page behind it has to notice on return.
  store.houses.rooms.remove(store.houses.rooms.get('h1')!)
  await screen.getByRole('button', { name: '返回' }).click()
  await expect(screen.getByText('数据已删除')).toBeVisible()
  await expect(screen.getByRole('button', { name: '签约' })).toHaveCount(0)
})

test('a lock that was bound meanwhile is there on the way back', async ({ app }) => {
  const { page, store, screen } = app
  await app.signIn()
  await visitHouse(app, whole('h4'))
  await screen.getByRole('tab', { name: '智能设备' }).click()
  await expect(screen.getByText('未绑定')).toBeVisible()
  await screen.getByRole('button', { name: '编辑', exact: true }).first().click()
  await expect(screen.getByText('房间图片')).toBeVisible()
  await page.waitForTimeout(1600)
  // A copy of an existing lock supplies the remaining fields; a new id and h4 make it the lock of
  // this house.
  store.doorLocks.add({
    ...store.doorLocks.all()[0]!,
    id: 'new',
    roomId: 'h4',
    isOnline: true,
    power: 90,
  })
  await screen.getByRole('button', { name: '返回' }).click()
  await expect(screen.getByText('电量：90%')).toBeVisible()
})

test('a door of a suite is bound to the room behind it, not to the one on the screen', async ({ app }) => {
  const { page, screen } = app
  await app.signIn()
  // Room b is on the screen but the door pressed is that of A, so the address must carry the id
  // that ends in a.
  await visitHouse(app, `${centralized('p1b1u1r405b')}&tabIndex=10`)
  await screen.locator('.device', { hasText: /^A/ }).click()
  await expect(page).toHaveURL(/houseId=p1b1u1r405a&/)
})

test('of ten quick steps from room to room the last one counts', async ({ app: { page, screen, signIn, visit } }) => {
  await signIn()
  await visit(shared('h11a'))
  const rooms = screen.getByRole('navigation', { name: '房间' })
  await expect(rooms.getByRole('button')).toHaveCount(5)
  // The earlier the question, the later its answer.
  let delay = 1500
  await page.route('**/house_share/view_room', async route => {
    // The first answer waits 1500 - 130 = 1370 ms and the tenth 200 ms, so old answers come in
    // after newer ones.
    await new Promise(done => setTimeout(done, (delay -= 130)))
    await route.continue()
  })
  for (const name of ['B', 'C', 'A', '公区', 'B', 'C', 'B', 'A', 'B', 'C'])
    await rooms.getByRole('button', { name }).click()
  // Longer than the slowest answer of 1370 ms, so that a late one has had its chance to replace
  // room C.
  await page.waitForTimeout(1700)
  await expect(screen.getByRole('heading', { name: /室C间/ })).toBeVisible()
  await expect(rooms.getByRole('button', { name: 'C' })).toHaveAttribute('aria-pressed', 'true')
  // The last choice must also survive a reload, which would otherwise bring back room A, the one
  // first visited.
  await page.reload()
  await expect(screen.getByRole('heading', { name: /室C间/ })).toBeVisible()
})

test('a lock that begins tomorrow is shown and can be lifted', async ({ app: { store, screen, signIn, visit } }) => {
  const room = store.houses.rooms.get('h3')!
  // The lock runs from tomorrow to the fifth day from now, so a page that looked only for locks in
  // force today would leave it out.
  Object.assign(room.lock!, { begin: addDays(today(store), 1), end: addDays(today(store), 5) })
  await signIn()
  await visit('pages/house/index/whole?houseId=h3')
  await expect(screen.getByText(/限时锁房 · 锁定房源/)).toBeVisible()
  await screen.getByRole('button', { name: '更多' }).click()
  await screen.getByRole('button', { name: '解锁' }).click()
  await screen.getByRole('button', { name: '确认' }).click()
  await expect(screen.getByText(/限时锁房/)).toHaveCount(0)
})

test('a house set to let by hand can still be signed for, and its owner contract keeps it from being deleted', async ({
  app: { page, store, screen, signIn, visit },
}) => {
  store.houses.rooms.get('h1')!.setStatus = 3
  await signIn()
  await visit('pages/house/index/whole?houseId=h1')
  await expect(screen.getByRole('button', { name: '变更房态' })).toHaveText('已租')
  await expect(screen.getByRole('button', { name: '签约', exact: true }).last()).toBeVisible()
  await screen.getByRole('button', { name: '全部栏目' }).click()
  await screen.getByRole('button', { name: '业主合同', exact: true }).click()
  await expect(screen.getByRole('tab', { name: '业主合同' })).toHaveAttribute('aria-selected', 'true')
  await screen.getByRole('button', { name: '更多' }).click()
  // The last entry of the list opens a popup from which the house is deleted; the refusal comes
  // after that press.
  await screen.locator('.operations .list button').last().click()
  await screen.locator('.van-popup').getByRole('button', { name: '删除房源' }).click()
  await told(page, '房源存在未退租的业主合同，不可删除')
})
