import type { Locator } from '@playwright/test'
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { customerOf } from '../backend/areas/people/customers'
import { communityOf, fullNameOf, isCentralized, isLettable } from '../backend/areas/houses/rooms'
import { lockOf } from '../backend/areas/houses/roomLock'
import { statusOf } from '../backend/areas/houses/state'
import type { Store } from '../backend/store'
import { expect, hold, test, type App } from './app'

const BOARD = '/app2b/house_decentralized/diagram'

/** What the company lets in communities. */
const ownRooms = (store: Store) =>
  store.houses.rooms
    .by('tenant', store.houses.rooms.get('h1')!.home.tenantId)
    .filter(room => isLettable(room) && !isCentralized(room.home))
const cells = (screen: Locator) => screen.locator('[data-index]')
const count = (screen: Locator, name: string) => screen.locator('.counts button', { hasText: name })

async function openHouses({ screen, signIn }: App, kind: '分散式房源' | '集中式房源' = '分散式房源') {
  await signIn()
  await screen.getByRole('button', { name: kind }).first().click()
  await screen.getByRole('button', { name: '我知道了' }).click()
  await expect(cells(screen).first()).toBeVisible()
}

/** What a long press on the room offers. */
async function longPress(room: Locator) {
  await room.dispatchEvent('pointerdown')
  await room.evaluate(() => new Promise(done => setTimeout(done, 450)))
  await room.dispatchEvent('pointerup')
}

test.describe('among 5,000 rooms', () => {
  // Counting them all keeps the back end, and with it the test, busy for seconds.
  test.use({ seeds: 'large', actionTimeout: 60_000 })

  test('one is found by its tenant’s phone number', async ({ app }) => {
    test.slow()
    const { store, page, screen } = app
    // The app's code comes from that busy back end too.
    await page.addLocatorHandler(screen.getByText('页面加载失败'), () =>
      screen.getByRole('button', { name: '重试' }).click(),
    )
    const room = ownRooms(store).findLast(({ id }) => currentContract(store, id))!
    const { phone } = customerOf(store, currentContract(store, room.id)!)
    await openHouses(app)
    await screen.getByRole('searchbox').fill(phone)
    await expect(cells(screen)).toHaveText([fullNameOf(room)])
    await expect(count(screen, '已租')).toHaveText(/^1\D/)
  })
})

test('of two filters in quick succession the second holds', async ({ app }) => {
  const { store, screen } = app
  await openHouses(app)
  store.faults.add({ path: BOARD, times: 1, delay: 800 })
  await count(screen, '空置').click()
  await count(screen, '配置').click()
  const rooms = screen.getByRole('button', { name: /配置( |$)/ }).and(cells(screen))
  await expect(rooms.first()).toBeVisible()
  await screen.page().waitForTimeout(900)
  await expect(cells(screen)).toHaveCount(await rooms.count())
})

test('lower cards fill the screen as the high ones before them did', async ({ app }) => {
  const { screen } = app
  await openHouses(app)
  await count(screen, '空置').click()
  await expect(screen.getByRole('button', { name: /已租/ }).and(cells(screen))).toHaveCount(0)
  const endOfRows = () =>
    screen
      .locator('main .row')
      .last()
      .evaluate(row => row.getBoundingClientRect().bottom)
  await expect.poll(endOfRows).toBeGreaterThan(844)
})

test('another project is shown whole, not narrowed to a room type of the one before', async ({ app }) => {
  const { screen } = app
  const confirm = () => screen.getByRole('button', { name: '确认', exact: true }).click()
  await openHouses(app, '集中式房源')
  await screen.getByRole('button', { name: '更多' }).click()
  await screen.getByRole('button', { name: '精致单间(青禾公寓西溪店)' }).click()
  await confirm()
  await screen.getByRole('button', { name: '青禾公寓西溪店', exact: true }).click()
  await screen.locator('.projects').getByRole('button', { name: '青禾公寓西溪店' }).click()
  await screen.getByRole('button', { name: '青禾公寓滨江店' }).click()
  await confirm()
  await expect(screen.locator('main h2')).toHaveText(['青禾公寓滨江店 A栋'])
  await expect(screen.getByRole('button', { name: '更多' })).toBeVisible()
})

test('a page that fails loads on the next try, and none is skipped', async ({ app }) => {
  const { store, screen } = app
  await openHouses(app)
  const seen = new Set<string>()
  const end = screen.locator('main [role=status]')
  store.faults.add({ path: BOARD, times: 1, status: 502 })
  await end.scrollIntoViewIfNeeded()
  await end.getByRole('button', { name: '加载失败，点此重试' }).click()
  await screen.locator('main').evaluate(box => box.scrollTo({ top: 0 }))
  await expect(async () => {
    for (const name of await screen.locator('main h2').allInnerTexts()) seen.add(name)
    await screen.locator('main').evaluate(box => box.scrollBy({ top: 500 }))
    expect(seen.size).toBe(23)
  }).toPass({ intervals: [50] })
  await expect(end).toHaveText('没有更多数据啦')
})

test('a room that is locked on its menu shows so everywhere, and the list stays where it was', async ({ app }) => {
  const { screen, store } = app
  const names = ownRooms(store)
    .filter(room => statusOf(store, room) === 1 && !lockOf(store, room))
    .map(fullNameOf)
  const name = names.findLast((one, index) => names.indexOf(one) === index && names.lastIndexOf(one) === index)!
  await openHouses(app)
  const before = Number.parseInt(await count(screen, '锁房').innerText())
  const scroller = screen.locator('main')
  const room = screen.getByRole('button', { name: `${name} 空置` })
  await expect(async () => {
    await scroller.evaluate(box => box.scrollBy({ top: 400 }))
    await expect(room).toBeInViewport({ timeout: 100 })
  }).toPass({ intervals: [50] })
  const place = await scroller.evaluate(box => box.scrollTop)

  await longPress(room)
  await screen.getByRole('button', { name: '锁房', exact: true }).last().click()
  await screen.getByText('锁房原因').click()
  await screen.getByRole('button', { name: '保洁整备' }).click()
  await screen.getByRole('button', { name: '确定' }).click()
  await expect(screen.getByRole('button', { name: `${name} 空置 锁` })).toBeVisible()
  await expect(count(screen, '锁房')).toHaveText(new RegExp(`^${before + 1}\\D`))
  expect(await scroller.evaluate(box => box.scrollTop)).toBe(place)

  await screen.getByRole('button', { name: '切换视图' }).click()
  await screen.getByRole('button', { name: '列表' }).click()
  await count(screen, '锁房').click()
  await expect(screen.locator('main strong')).toHaveCount(before + 1)
})

test('a long press tells where the house is, and once however often a slow line makes one press', async ({ app }) => {
  const { page, screen, store } = app
  const { cityName, areaName } = communityOf(store, store.houses.rooms.get('h1')!.home)
  await openHouses(app)
  store.faults.add({ path: '/app2b/house/pop_room', delay: 1500 })
  // A gateway may send an empty contract where there is none.
  await page.route('**/house/pop_room', async route => {
    const { data, ...reply } = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, data: { ...data, renterContract: { contractId: '' } } } })
  })
  await hold(screen.getByRole('button', { name: '1301 空置' }))
  await page.mouse.up()
  await page.mouse.down()
  await page.waitForTimeout(500)
  await page.mouse.up()
  const address = screen.getByRole('heading', { name: new RegExp(`^${cityName}${areaName}.*1301`) })
  await expect(address).toBeVisible()
  await page.waitForTimeout(1000)
  await expect(address).toHaveCount(1)
  await expect(screen.getByRole('button', { name: '签约', exact: true })).toBeVisible()
})

test('back from a room its card is brought up to date, and nothing else is loaded', async ({ app }) => {
  const { page, screen, store } = app
  await openHouses(app)
  await screen.getByRole('button', { name: '1301 空置' }).click()
  await expect(screen.getByRole('tab', { name: '房源信息' })).toBeVisible()
  const room = store.houses.rooms.get('h1')!
  room.lock = { reasonId: '', comment: '', empId: room.home.maintainerId }
  const asked = page.waitForRequest(request => request.url().endsWith(BOARD))
  await page.goBack()
  expect((await asked).postDataJSON()).toMatchObject({ current: 1, communityId: room.home.communityId })
  await expect(screen.getByRole('button', { name: '1301 空置 锁' })).toBeVisible()
})

test('what is deleted is the building, and then the project, whose menu was opened', async ({ app }) => {
  const { page, screen, store } = app
  const buildings = () => store.houses.buildings.by('project', 'p1').map(({ buildingNo }) => buildingNo)
  const remove = async (card: number, name: string) => {
    await screen.getByRole('button', { name: '管理', exact: true }).nth(card).click()
    await screen.getByRole('button', { name }).click()
    await screen.getByRole('button', { name: '确认删除' }).click()
  }
  // Only what nobody uses can be deleted.
  const { applications, tenantContracts, ownerContracts, checkIns, reservations } = store
  applications.all().forEach(application => applications.remove(application))
  tenantContracts.all().forEach(contract => tenantContracts.remove(contract))
  ownerContracts.all().forEach(contract => ownerContracts.remove(contract))
  checkIns.all().forEach(stay => checkIns.remove(stay))
  reservations.all().forEach(reservation => reservations.remove(reservation))
  await openHouses(app, '集中式房源')
  await remove(1, '删除楼栋')
  await expect.poll(buildings).toEqual(['1'])
  await expect(screen.getByRole('button', { name: '管理', exact: true })).toHaveCount(1)
  await remove(0, '删除项目')
  await expect(page).toHaveURL(/index\/home/)
  expect([...'123'].filter(number => store.houses.projects.get(`p${number}`))).toEqual(['2', '3'])
})

test('back closes what lies over the houses first, and leaves them where they were', async ({ app }) => {
  const { page, screen } = app
  await openHouses(app)
  const scroller = screen.locator('main')
  await scroller.evaluate(box => box.scrollTo(0, 600))
  const isWhereItWas = () => expect.poll(() => scroller.evaluate(box => box.scrollTop)).toBe(600)

  for (const [opener, content] of [
    ['出租率', '我知道了'],
    ['更多', '重置'],
  ] as const) {
    await screen.getByRole('button', { name: opener }).first().click()
    await expect(screen.getByRole('button', { name: content })).toBeVisible()
    await page.goBack()
    await expect(screen.getByRole('button', { name: content })).toHaveCount(0)
    await isWhereItWas()
  }
  await page.goBack()
  await expect(screen.getByRole('button', { name: '分散式房源' }).first()).toBeVisible()
})

test('a figure on home opens the same figure, which stays when the board is narrowed to locked rooms', async ({
  app: { store, screen, signIn },
}) => {
  store.common.settings.set('e138001/tip/app2b-house-view-tip', 'read')
  await signIn()
  const vacant = screen.locator('[data-card="HOUSE_OVERVIEW"] [data-figure="vacant"] b')
  await expect(vacant).toHaveText(/\d/)
  const count = (await vacant.innerText()).trim()
  await vacant.click()
  const counts = screen.locator('.counts')
  await expect(counts.getByRole('button', { name: /空置/ })).toHaveText(new RegExp(`^${count}\\s*空置`))
  const before = await counts.innerText()
  await counts.getByRole('button', { name: /锁房/ }).click()
  await screen.page().waitForLoadState('networkidle')
  await expect(counts.getByRole('button', { name: /锁房/ })).toHaveAttribute('aria-pressed', 'true')
  expect(await counts.innerText()).toBe(before)
})
