import type { Locator, Page } from '@playwright/test'
import { RoomStatus } from '../src/areas/houses/codes'
import type { IdName } from '../src/core/endpoint'
import { addressOf } from '../backend/areas/houses/rooms'
import type { Store } from '../backend/store'
import { expect, STEWARD, test, told } from './app'
import { formOf } from './forms'

const MAP = 'pages/houseSubcontract/houseMap/indexs'
const LIST = 'pages/houseSubcontract/houseMap/list'
const places = {
  hangzhou: { latitude: 30.286, longitude: 120.113 },
  shanghai: { latitude: 31.175, longitude: 121.415 },
  nanjing: { latitude: 32.06, longitude: 118.75 },
}

const bubbles = (screen: Locator, look = '') => screen.locator(`.bubble${look && `.${look}`}`)
const bubble = (screen: Locator, name: string) => bubbles(screen).filter({ hasText: name })
const countIn = (text: string) => Number(/(\d+)套/.exec(text)?.[1] ?? 0)
const sum = async (some: Locator) => (await some.allTextContents()).reduce((all, text) => all + countIn(text), 0)
const rooms = (screen: Locator) => screen.locator('.room')
const button = (screen: Locator, name: string) => screen.getByRole('button', { name, exact: true })

async function beIn(page: Page, place: keyof typeof places) {
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation(places[place])
}

async function drag(page: Page, [x, y]: [number, number], down: number) {
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x, y + down, { steps: 6 })
  await page.waitForTimeout(100)
  await page.mouse.up()
}

/** As some gateways do; the map then begins among the districts. */
const nameCitiesOnly = (page: Page) =>
  page.route('**/tenant_city/list', async route => {
    const reply = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, data: reply.data.map(({ id, name }: IdName) => ({ id, name })) } })
  })

/** As a colleague would on another phone. */
function letElsewhere(store: Store, address: string) {
  store.houses.rooms.all().find(room => addressOf(store, room) === address)!.setStatus = RoomStatus.let
}

test('a room is found from district to community, and leaves the map once it is let', async ({ app }) => {
  const { screen, page, store } = app
  await app.signIn()
  await app.visit(MAP)
  await expect(bubble(screen, '西湖区')).toBeVisible()
  const inDistrict = await sum(bubble(screen, '西湖区'))
  await bubble(screen, '西湖区').click()
  await expect.poll(() => sum(bubbles(screen, 'place'))).toBe(inDistrict)

  const community = bubbles(screen).first()
  const [text, count] = [(await community.textContent())!, await sum(community)]
  const name = text.slice(0, text.indexOf('('))
  await community.click()
  await expect(bubbles(screen, 'selected')).toHaveText(text)
  await expect(screen.locator('.sheet .title')).toHaveText(`${name}共${count}套`)

  const address = (await rooms(screen).nth(1).locator('strong').textContent())!
  await rooms(screen).nth(1).click()
  await expect(screen.getByText('房源信息').first()).toBeVisible()
  letElsewhere(store, address)
  // Equal questions are answered from memory for a moment.
  await page.waitForTimeout(1600)
  await page.goBack()
  await expect(bubbles(screen, 'selected')).toHaveText(`${name}(${count - 1}套)`)
  await expect(screen.locator('.sheet .title')).toHaveText(`${name}共${count - 1}套`)
  await expect(screen.getByText(address, { exact: true })).toHaveCount(0)

  await page.goBack()
  await expect(bubbles(screen, 'visited')).toHaveText(`${name}(${count - 1}套)`)
  await expect(screen.locator('.sheet')).toHaveCount(0)
})

test('whoever keeps their location to themselves stays where they are on the map', async ({ app }) => {
  const { screen } = app
  const { told } = formOf(app)
  const refused = '检测到您没打开获取定位功能权限,请去设置打开定位权限'
  await app.signIn()
  await app.visit(MAP)
  await button(screen, '杭州市').click()
  await button(screen, '上海市').click()
  await bubble(screen, '徐汇区').click()
  await expect(bubble(screen, '田林十三村')).toBeVisible()
  await button(screen, '定位').click()
  await told(refused)
  await expect(bubble(screen, '田林十三村')).toBeVisible()

  await app.visit(MAP)
  await told(refused)
  await expect(bubble(screen, '徐汇区')).toBeVisible()
})

test('a subway line shows its stations, and a station its communities', async ({ app }) => {
  const { screen, page } = app
  await beIn(page, 'hangzhou')
  await app.signIn(STEWARD)
  await app.visit('pages/houseSubcontract/houseMap/index')
  await expect(bubble(screen, '翠苑三区')).toBeVisible()

  await button(screen, '地铁找房').click()
  await button(screen, '2号线').click()
  await button(screen, '确认').click()
  await expect(bubbles(screen, 'station')).toHaveCount(11)
  const atStation = await sum(bubble(screen, '三坝'))
  await bubble(screen, '三坝').click()
  await expect.poll(() => sum(bubbles(screen, 'place'))).toBe(atStation)

  await expect(bubble(screen, '祥符嘉苑')).toHaveCount(0)
  await bubble(screen, '都市水乡').click()
  await expect(bubble(screen, '祥符嘉苑')).toBeAttached()
  await page.goBack()

  await page.mouse.move(195, 600)
  await expect(async () => {
    await page.mouse.wheel(0, 200)
    await expect(bubbles(screen, 'station')).toHaveCount(11, { timeout: 700 })
  }).toPass()

  await button(screen, '2号线').click()
  await button(screen, '重置').click()
  await expect(bubble(screen, '西湖区')).toBeVisible()

  await button(screen, '租金').click()
  await button(screen, '重置').click()
  await button(screen, '查看房源').click()
  await expect(button(screen, '不限')).toBeVisible()
})

test('the search leads to a community or to any place, and remembers both', async ({ app }) => {
  const { screen, page } = app
  await app.signIn()
  await app.visit(MAP)
  const box = screen.getByPlaceholder('输入小区/商圈/地铁站名搜索')
  await screen.locator('header .search').click()
  await box.fill('没有这个地方')
  await expect(screen.getByText('换个词试试')).toBeVisible()
  await box.fill('文鼎')
  await button(screen, '文鼎苑').click()
  await expect(screen.locator('.sheet h2')).toHaveText('文鼎苑')
  await expect(bubbles(screen, 'selected')).toContainText('文鼎苑')

  await screen.locator('header .search').click()
  await box.fill('黄龙')
  await box.press('Enter')
  await expect(bubble(screen, '古荡新村西区')).toBeAttached()
  await expect(screen.locator('header .search')).toHaveText('黄龙')
  await drag(page, [60, 600], 120)
  await expect(screen.locator('header .search')).toHaveText('输入小区/商圈/地铁站名搜索')

  await screen.locator('header .search').click()
  await expect(screen.locator('.row')).toHaveText(['黄龙', '文鼎苑小区'])
})

test('the map keeps the chosen city, and says where the device is', async ({ app }) => {
  const { screen, page } = app
  await nameCitiesOnly(page)
  await beIn(page, 'nanjing')
  await app.signIn()
  await app.visit(MAP)
  await expect(screen.getByText('您所处的城市未开放，请联系管理员开放')).toBeVisible()
  await button(screen, '杭州市').click()
  await button(screen, '成都市').click()
  await expect(bubble(screen, '高新区')).toBeVisible()

  await beIn(page, 'shanghai')
  await app.visit(MAP)
  await expect(screen.getByText('定位显示您在“上海市”')).toBeVisible()
  await expect(bubble(screen, '高新区')).toBeVisible()
  await button(screen, '切换到上海市').click()
  await expect(bubble(screen, '田林十三村')).toBeVisible()
})

test('a late answer does not replace newer bubbles, and a failed one can be asked again', async ({ app }) => {
  const { screen, page, store } = app
  const path = '/app2b/house_map/get_distribution'
  await app.signIn()
  await app.visit(MAP)
  store.faults.add({ path, times: 1, delay: 1500 })
  await bubble(screen, '西湖区').click()
  await button(screen, '杭州市').click()
  await button(screen, '上海市').click()
  await page.waitForTimeout(1600)
  await expect(bubble(screen, '徐汇区')).toBeVisible()

  store.faults.add({ path, times: 1, status: 502 })
  await bubble(screen, '徐汇区').click()
  await button(screen, '重试').click()
  await expect(bubble(screen, '田林十三村')).toBeVisible()
})

test('the map can be left in the middle of a zoom', async ({ app }) => {
  const { screen, page } = app
  await app.signIn()
  await button(screen, '地图找房').first().click()
  await expect(bubble(screen, '西湖区')).toBeVisible()
  await page.mouse.dblclick(100, 700)
  await page.waitForTimeout(60)
  await page.goBack()
  await page.waitForTimeout(600)
})

test('vacant rooms are narrowed and sorted, and a row leaves once its room is let', async ({ app }) => {
  const { screen, page, store } = app
  await app.signIn()
  await app.visit(LIST)
  await button(screen, '排序').click()
  await button(screen, '租金从低到高').click()
  await button(screen, '合租').click()
  await button(screen, '类型').click()
  await button(screen, '不限').click()
  await button(screen, '确认').click()
  await expect(button(screen, '确认')).toHaveCount(0)
  await expect(button(screen, '合租')).toHaveAttribute('aria-pressed', 'false')
  await button(screen, '整租').click()
  const vacant = screen.locator('.counts button', { hasText: '空置' })
  await vacant.click()
  await expect(screen.locator('.rows.stale')).toHaveCount(0)
  const count = Number(await vacant.locator('b').textContent())
  await expect(rooms(screen)).toHaveCount(Math.min(count, 10))
  const rents = (await rooms(screen).locator('b').allTextContents()).map(text => Number(text.slice(1)))
  expect(rents).toEqual(rents.toSorted((one, other) => one - other))

  const address = (await rooms(screen).first().locator('strong').textContent())!
  await rooms(screen).first().click()
  await expect(page).toHaveURL(/fromPage=vacantSearch/)
  letElsewhere(store, address)
  await page.waitForTimeout(1600)
  await page.goBack()
  await expect(vacant.locator('b')).toHaveText(String(count - 1))
  await expect(screen.getByText(address, { exact: true })).toHaveCount(0)

  // The order is kept, even if it comes while the view without one is on the screen.
  store.faults.add({ path: '/bizconfig/get_user_preference_config', delay: 1000 })
  const answer = page.waitForResponse(/get_user_preference_config/)
  await app.visit(LIST)
  await button(screen, '区域视图').click()
  await answer
  await button(screen, '列表视图').click()
  await expect(button(screen, '租金从低到高')).toBeVisible()
})

test('a steward ticks rooms in both views, without seeing when the owners’ contracts end', async ({ app }) => {
  const { screen } = app
  await app.signIn(STEWARD)
  await app.visit(LIST)
  await expect(screen.getByText('****(业主到期)').first()).toBeVisible()
  await button(screen, '分享').click()
  await screen.getByText('指定可租房源').click()
  await rooms(screen).first().click()

  await button(screen, '区域视图').click()
  await expect(screen.locator('.room[aria-pressed=true]')).toHaveCount(1)
  await button(screen, '独栋').click()
  await expect(button(screen, '整租')).toHaveAttribute('aria-pressed', 'false')
  await expect(screen.getByText('西湖区-青禾公寓西溪店')).toBeVisible()
  await rooms(screen).first().click()
  await expect(screen.locator('.sharing')).toContainText('已选2间')
})

test('a share that couldn’t be made at first is made with its poster', async ({ app }) => {
  const { page, screen, store } = app
  await app.signIn()
  store.faults.add({ path: '/app2b/share_record/add', times: 1, status: 502 })
  await app.visit('pages/houseExd/sharingHouse?type=1&houseId=h1')
  await told(page, '分享信息保存失败')
  await button(screen, '未生成').first().click()
  await told(page, '已保存到相册')
  expect(store.shares.all()).toMatchObject([{ selectHouseIdList: ['h1'] }])
})

test('a community is found, moved by hand and saved once', async ({ app }) => {
  const { screen, page, store } = app
  await app.signIn()
  // The keyboard is still up from the search before, and goes once the screen has opened.
  await page.setViewportSize({ width: 390, height: 464 })
  await app.visit('pages/houseSubcontract/communityMap?cityId=330100')
  await expect(screen.getByPlaceholder('搜索小区')).toBeVisible()
  await page.setViewportSize({ width: 390, height: 844 })
  await expect.poll(async () => (await screen.locator('.sheet').boundingBox())?.height).toBe(633)
  await screen.getByPlaceholder('搜索小区').fill('德加')
  await screen.getByText('文二西路118号').click()
  await expect(screen.getByText('文新', { exact: true })).toBeVisible()
  // Chosen again from close by, while the map gets its room back, it stands under the pin, too.
  await drag(page, [60, 200], 40)
  await button(screen, '展开').click()
  await button(screen, '取消').click()
  await screen.getByText('文二西路118号').click()
  await expect(screen.getByText('文新', { exact: true })).toBeVisible()
  await drag(page, [60, 200], 80)
  await button(screen, '保存小区').dblclick()
  await told(page, '添加成功')
  const saved = store.houses.communities.all().filter(({ name }) => name === '德加公寓')
  expect(saved).toMatchObject([{ areaName: '西湖区', townName: '文新', lng: expect.closeTo(120.1052, 3) }])
  expect(saved[0]!.lat).toBeGreaterThan(30.287)
})

test('the project preview leads from a district to a project’s board', async ({ app }) => {
  const { screen, page } = app
  await nameCitiesOnly(page)
  await app.signIn()
  await app.visit('pages/projectPreview/index')
  await expect(screen.getByText('检测到您没打开获取定位功能权限，是否去设置打开？')).toBeVisible()
  await button(screen, '取消').click()
  await expect(screen.locator('.totals')).toContainText('项目数量：2个')
  await bubble(screen, '滨江区').click()
  await bubble(screen, '青禾公寓滨江店').click()
  await screen.getByText('元/月起').click()
  await expect(page).toHaveURL(/buildingProjectId=p2/)
})
