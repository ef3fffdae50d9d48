/*
 * Browser tests that enter rental houses through the app's forms and then compare the rows left in
 * the mock backend's store. Before each test an existing bookkeeper is moved into a new, empty
 * company and signed in, so row counts and positions in `roomsOf` start from nothing. The tests
 * drive the forms with the helpers from `hands`, read stored prices in hundredths of the typed
 * amount, and slow down or replace single replies through `store.faults`. Several finish with
 * `saveEachUnchanged`, which reopens the saved house section by section to show that an untouched
 * save alters nothing.
 */
import { configure } from '../backend/core/companySettings'
import type { Store } from '../backend/store'
import { BOOKKEEPER, expect, test, type App } from './app'

/**
 * Tenant id shared by the enterprise, its departments, the founder and the lookup in `roomsOf`;
 * all of them must agree or the tests look at another company's rows.
 */
const COMPANY = '30000001'

/** Makes the bookkeeper the founder of a company that has no house yet. */
function foundCompany({ accounts }: Store): void {
  // The assertion holds only while the seed data has an account with this phone; without one the
  // destructuring throws before any test step runs.
  const { id: accountId } = accounts.accounts.find(({ phone }) => phone === BOOKKEEPER)!
  // Copying the first seeded enterprise gives the new one every other field it carries; only the
  // id and name differ.
  accounts.enterprises.push({ ...accounts.enterprises[0]!, tenantId: COMPANY, name: '新叶公寓' })
  accounts.departments.push({ id: 'new', pid: '', tenantId: COMPANY, name: '新叶公寓' })
  const founder = accounts.employees.find(employee => employee.accountId === accountId)!
  // Changes the stored employee in place, so the account has this record moved into the new
  // company rather than gaining a second one. The `deptId` must match the department pushed above.
  Object.assign(founder, { tenantId: COMPANY, deptId: 'new', roleId: 'administrator', isAdmin: true })
}

/**
 * Binds the form helpers to one app. Locators are resolved again at every use, so the helpers keep
 * working after a page change or when a sub-form opens on top.
 */
function hands({ page, screen }: App) {
  // Matches labels by their beginning, so a label may be followed by a unit or other text. The
  // label goes into the pattern unescaped and must not contain regex characters. Several rows can
  // match, and Playwright refuses to act on more than one, hence the `last()` in the helpers
  // below.
  const row = (label: string) =>
    screen
      .locator('.form-field')
      .filter({ has: page.locator('.van-field__label', { hasText: new RegExp(`^${label}`) }) })
  // Takes the last match because forms and dialogs repeat names such as 保存, and the one wanted
  // here is the latest in the page. `exact` applies to string names only; a regex is matched as
  // written.
  const tap = (name: string | RegExp) => screen.getByRole('button', { name, exact: true }).last().click()
  return {
    row,
    tap,
    told: (text: string | RegExp) => expect(page.getByText(text).first()).toBeVisible(),
    async fill(values: Record<string, string>) {
      // Fills one field after another in the order the object lists them, so a caller can rely on
      // that order when one field affects another.
      for (const [label, value] of Object.entries(values)) await row(label).last().locator('input').fill(value)
    },
    async pick(label: string, option: string) {
      await row(label).last().click()
      await screen.locator('.sheet').getByText(option, { exact: true }).click()
      // Waits until the sheet is gone; otherwise the next click could land on it while it closes.
      await expect(screen.locator('.sheet')).toHaveCount(0)
    },
    async chooseCommunity(label: string, name: string) {
      // The city must have been filled in before the community is chosen, so this waits for it
      // first.
      await expect(row('城市')).toContainText('杭州')
      await row(label).click()
      // Searches by the first two characters only, for example 文鼎 for 文鼎苑, and then picks the full
      // name from the results.
      await screen.getByPlaceholder('输入小区名称搜索').fill(name.slice(0, 2))
      await screen.getByRole('button', { name }).click()
    },
  }
}

/**
 * The address and area used for single houses. The area of 80 is also the factor in the
 * per-square-metre price below.
 */
const door = { 楼栋: '8', 单元: '2', 门牌号: '502', 所在楼层: '5', 总楼层: '11', 建筑面积: '80' }
/**
 * Reads the store afresh on each call, so call it again after a save instead of keeping an older
 * result.
 */
const roomsOf = (store: Store) => store.houses.rooms.by('tenant', COMPANY)

// The company must exist before signing in, so that the session begins in the new tenant.
test.beforeEach(async ({ app }) => {
  foundCompany(app.store)
  await app.signIn(BOOKKEEPER)
})

test('a whole house priced by the square metre is entered, refused a second time, and stays so', async ({ app }) => {
  const { page, screen, store } = app
  const { row, tap, told, fill, pick, chooseCommunity } = hands(app)
  // Fills the form up to, but not including, the final save. Its last 保存 closes the 更多信息 sub-form,
  // so the caller is back on the main form and decides what happens next. Each refused save on the
  // way is followed by the correction that lets the form continue.
  async function enter() {
    await app.visit('pages/houseExd/addhouse/whole')
    await chooseCommunity('小区地址', '文鼎苑')
    await fill({ ...door, 出租价格: '3000' })
    await tap('保存')
    await told('请填写最多入住人数！')
    await fill({ 最多入住人数: '3' })
    await row('更多信息').click()
    await fill({ 水户号: '1234' })
    await tap('自动生成')
    await expect(screen.getByPlaceholder('请输入房源描述')).toHaveValue(/文鼎苑.*支持短租/)
    await tap('素材库')
    await screen.getByText('平台素材').click()
    await screen.getByText('北欧风一居').click()
    await tap('批量使用')
    await tap(/^使用\(/)
    await screen.getByPlaceholder('请输入房源标题').fill('群租好房')
    await tap('保存')
    await told('当前房源标题「群租」存在非法，请修改后保存')
    await screen.getByPlaceholder('请输入房源标题').fill('南向两居')
    await tap('保存')
  }

  await enter()
  await row('更多租金方案配置').click()
  await pick('定价方式', '每平米单价')
  // With the pricing mode switched, this same field now holds the price of one square metre: 45.5
  // × 80 = 3640 for the whole house.
  await fill({ 出租价格: '45.5' })
  await tap('季付')
  await fill({ 百分比: '95' })
  await expect(row('方案租金')).toContainText('3450')
  // Pricing by period without an end time has to be refused; going back to a fixed amount lets the
  // dialog close.
  await pick('底价方式', '按时段设置')
  await tap('确定')
  await told('请完善结束时间')
  await pick('底价方式', '按固定金额')
  await tap('确定')
  await tap('保存')
  await expect(page).toHaveURL(/pages\/house\/index\/index/)
  await expect(screen.getByText('文鼎苑')).toBeVisible()
  const [house] = roomsOf(store)
  // Amounts are stored in hundredths: 3640 becomes 364_000 and 45.5 becomes 4550. The base price,
  // left untouched, equals the rent.
  expect(house).toMatchObject({
    price: 364_000,
    basePrice: 364_000,
    squareMeterPrice: 4550,
    title: '南向两居',
    userLimit: 3,
  })
  expect(house!.pictures.length).toBeGreaterThan(1)

  // The same address again, this time with the plain rent of 3000. The refusal therefore depends
  // on the address and not on the price.
  await enter()
  await tap('保存')
  await told('文鼎苑8栋2单元502室已存在')

  await app.visit(`pages/house/index/whole?houseId=${house!.id}`)
  await saveEachUnchanged(app, ['租金信息', '房间信息', '其他信息', '产权信息', '水电燃户号信息'])
})

test('a title that is written while further data is entered is there afterwards', async ({ app }) => {
  const { page, screen, store } = app
  const { row, tap, fill, chooseCommunity } = hands(app)
  const TITLE = '/app2b/house/auto_create_title'
  configure(store, { fields: { 'house.whole': { title: { autoGen: 1 } } } })
  await app.visit('pages/houseExd/addhouse/whole')
  // Added after the page has loaded and before the community is chosen, so the delay hits the
  // title request which that choice sets off.
  store.faults.add({ path: TITLE, times: 1, delay: 2000 })
  // Listening starts before the request can be sent, since a reply that arrives earlier would be
  // missed. The promise is awaited only further down, once the sub-form is filled.
  const written = page.waitForResponse(response => response.url().includes(TITLE), { timeout: 0 })
  await chooseCommunity('小区地址', '文鼎苑')
  await row('更多信息').click()
  await fill({ 最多入住人数: '3', 水户号: '1234' })
  // The reply has to come in while the sub-form is still open with typed values. Saving and
  // reopening then shows that neither the title nor the 水户号 overwrote the other.
  await written
  await tap('保存')
  await row('更多信息').click()
  await expect(screen.getByPlaceholder('请输入房源标题')).toHaveValue(/文鼎苑/)
  await expect(row('水户号').last().locator('input')).toHaveValue('1234')
})

test('a new house waits for its title when it is saved at once', async ({ app }) => {
  const { tap, told, fill, chooseCommunity } = hands(app)
  configure(app.store, { fields: { 'house.whole': { title: { autoGen: 1 } } } })
  await app.visit('pages/houseExd/addhouse/whole')
  await fill({ ...door, 出租价格: '3000', 最多入住人数: '3' })
  await chooseCommunity('小区地址', '滨盛家园')
  // A second choice replaces the title generated for the first community, which brings up the
  // notice that has to be dismissed.
  await chooseCommunity('小区地址', '翠苑三区')
  await told('自动生成的房源标题已按新的小区和户型更新')
  await tap('我知道了')
  // Slows only the next title request. The save is tapped while it is still running, so storing
  // the title at hand would leave 翠苑三区 in the record instead of 文鼎苑.
  app.store.faults.add({ path: '/app2b/house/auto_create_title', times: 1, delay: 2000 })
  await chooseCommunity('小区地址', '文鼎苑')
  await tap('保存')
  await told('添加成功')
  expect(roomsOf(app.store)[0]!.title).toContain('文鼎苑')
})

test("a new house follows its department's settings and keeps what was typed", async ({ app }) => {
  const { store } = app
  const { row, tap, told, fill, chooseCommunity } = hands(app)
  store.accounts.departments.push({ id: 'north', pid: 'new', tenantId: COMPANY, name: '城北店' })
  // Only the sub-department gets these settings. The founder belongs to its parent, so the form
  // opens with 2室 and changes to 4室 when 城北店 is chosen.
  configure(store, {
    departments: { north: { fields: { 'house.whole': { room: { default: 4 }, houseAlias: { required: 1 } } } } },
  })
  await app.visit('pages/houseExd/addhouse/whole')
  await expect(row('户型')).toContainText('2室')
  await chooseCommunity('小区地址', '文鼎苑')
  await fill({ ...door, 出租价格: '3000' })
  await row('所属部门').click()
  await tap('城北店')
  // Added after the first settings were loaded, so it delays those of the new department. The save
  // that follows at once must still apply them and ask for the alias.
  store.faults.add({ path: '/bizconfig/module_field_config/get', times: 1, delay: 1000 })
  await tap('确认')
  await tap('保存')
  await told('请输入房源别名')
  await expect(row('户型')).toContainText('4室')
  await expect(row('出租价格').locator('input')).toHaveValue('3000')
  await expect(row('所属部门')).toContainText('城北店')
})

test('a shared house gets as many rooms as its layout, and a further one later', async ({ app }) => {
  const { page, screen, store } = app
  const { row, tap, told, fill, chooseCommunity } = hands(app)
  await app.visit('pages/houseExd/addhouse/hezu')
  await chooseCommunity('小区地址', '文苑群租公寓')
  await fill(door)
  await tap('保存')
  await told('该小区未审核通过，不可添加')
  await chooseCommunity('小区地址', '翠苑三区')
  // Saves the shared area twice to show that the later code replaces the earlier one.
  for (const code of ['HYM-0001', 'HYM-0002']) {
    await row('公区信息').click()
    await fill({ 房源核验码: code })
    await tap('保存')
  }
  // The layout starts with rooms A and B, so the added one is named C and the layout grows to 3室.
  await tap('添加房间')
  await expect(row('房间名称').locator('input')).toHaveValue('C')
  await fill({ 出租价格: '1850.5' })
  await tap('保存')
  await expect(row('户型')).toContainText('3室')
  await row('户型').click()
  // Dispatches the event directly because the picker item may not be in a position where
  // Playwright's normal click would accept it.
  await screen.locator('.van-picker-column__item').getByText('2室', { exact: true }).dispatchEvent('click')
  await tap('确定')
  await tap(/^房间A/)
  await fill({ 出租价格: '1200' })
  await tap('保存')
  await expect(screen.getByRole('button', { name: /^房间A/ }).first()).toContainText('1200')
  await expect(row('户型')).toContainText('2室')
  await tap('保存')
  await expect(page).toHaveURL(/pages\/house\/index\/index/)
  // Setting the layout back to 2室 does not remove room C. The shared area comes first with price
  // 0, B keeps a price that was never typed here, and 1850.5 is stored as 185_050.
  expect(roomsOf(store).map(({ name, price }) => [name, price])).toEqual([
    ['公区', 0],
    ['A', 120_000],
    ['B', 100_000],
    ['C', 185_050],
  ])
  // Index 1 is room A: the code typed for the shared area is expected on the room's record too.
  expect(roomsOf(store)[1]).toMatchObject({ checkCode: 'HYM-0002' })

  await app.visit(`pages/house/index/share-detail?houseId=${roomsOf(store)[3]!.id}`)
  await saveEachUnchanged(app, ['租金信息', '房间信息'])
  await tap('公区')
  await saveEachUnchanged(app, ['房屋信息', '其他信息'])
  await tap('添加房间')
  await fill({ 出租价格: '900' })
  await tap('保存')
  await expect(screen.getByRole('navigation', { name: '房间' })).toContainText('D')
})

test('a project of two buildings is numbered, given a room type and set up', async ({ app }) => {
  const { page, screen, store } = app
  const { row, tap, told, fill, chooseCommunity } = hands(app)
  await app.visit('pages/houseExd/addhouse/single-building')
  await chooseCommunity('项目地址', '滨盛家园')
  await fill({ 项目名称: '新叶滨江店', 座栋: '1', 总楼层: '2', 每层房间数: '4' })
  // With 4 skipped, the fourth room on a floor is 105, so a floor still has four rooms.
  await row('房号跳过4').getByRole('switch').click()
  await tap('添加楼栋')
  await fill({ 座栋: '2', 总楼层: '1', 每层房间数: '3' })
  await tap('保存并配置房间')
  await expect(screen.getByRole('checkbox', { name: /^10/ })).toHaveText([/101/, /102/, /103/, /105/])

  await tap('105的更多操作')
  await screen.getByText('转为合租').click()
  await screen.getByRole('checkbox', { name: '本层' }).click()
  // A room inside a shared flat cannot join a selection of whole rooms and shared areas. The
  // message says so, and the button below must still count four.
  await screen.getByRole('checkbox', { name: /^A/ }).click()
  await told(/您当前已选择了公区\/整租间/)
  await tap('统一配置(4)')
  await tap('保存')
  await told('请先添加房型!')
  await tap('添加房型')
  await fill({ 房型名称: '大单间', 建筑面积: '25', 出租价格: '2100' })
  await tap('保存')
  await expect(screen.getByRole('radio', { name: /大单间/ })).toBeChecked()
  await fill({ 出租价格: '1900' })
  // Registered before the tap, because the request may leave at once. Area and occupant limit were
  // not entered for the rooms, so they must be sent as null.
  const sent = page.waitForRequest(/room_config$/)
  await tap('保存')
  expect((await sent).postDataJSON()).toMatchObject({ houseInnerArea: null, userLimit: null })
  await expect(screen.getByRole('checkbox', { name: /^101/ })).toContainText('大单间 · 1900')
  // The rent typed for the rooms, 1900, wins over the 2100 of the chosen room type.
  expect(roomsOf(store)[0]).toMatchObject({ price: 190_000, basePrice: 190_000 })
  await tap('新增楼层')
  await fill({ 楼层号: 'b-1', 房间数: '2' })
  await tap('保存')
  await expect(screen.getByText('B1F · 2间')).toBeVisible()
  await page.reload()
  await expect(screen.getByText('1F · 4间', { exact: true })).toBeVisible()
  await tap('返回')
  await expect(page).toHaveURL(/pages\/house\/index\/index/)
  await expect(screen.getByText('新叶滨江店').first()).toBeVisible()
  // Two floors of four, one floor of three, one extra record from turning 105 into a shared flat,
  // and the two rooms on B1F make 14.
  expect(roomsOf(store)).toHaveLength(8 + 3 + 1 + 2)

  await app.visit(`pages/house/index/single-detail?houseId=${roomsOf(store)[0]!.id}`)
  await saveEachUnchanged(app, ['租金信息', '房间信息', '房型信息'])

  // Fails the next load of the project once. The form must then offer a retry and no save button,
  // so that a project that was not loaded cannot be saved over.
  store.faults.add({
    path: '/app2b/house_centralized/building_view',
    times: 1,
    reply: { code: '500', msg: '服务繁忙' },
  })
  await app.visit(`pages/houseExd/addhouse/single-building?buildingProjectId=${roomsOf(store)[0]!.home.projectId}`)
  await expect(screen.getByRole('button', { name: /重试|重新加载/ })).toBeVisible()
  await expect(screen.getByRole('button', { name: '保存' })).toHaveCount(0)
})

test('closes the form of a saved project, also when the reply says nothing more', async ({ app }) => {
  const { tap, told, fill, chooseCommunity } = hands(app)
  await app.visit('pages/houseExd/addhouse/single-building')
  await chooseCommunity('项目地址', '滨盛家园')
  await fill({ 项目名称: '新叶滨江店', 座栋: '1', 总楼层: '2', 每层房间数: '4' })
  // Replies with a success code and no data, so the form has to close on the code alone.
  app.store.faults.add({ path: '/app2b/house_centralized/batch_add', times: 1, reply: { code: '200' } })
  await tap('保存并配置房间')
  await told('保存成功')
  await expect(app.screen.getByText('项目信息')).toBeHidden()
})

/** Opens the form of each section from the detail and saves it as it is, which must leave the records as they were. */
async function saveEachUnchanged(app: App, sections: string[]): Promise<void> {
  const { page, screen, store } = app
  // A field that was never sent and one that was sent empty are the same.
  const records = () =>
    JSON.parse(
      JSON.stringify([roomsOf(store), store.houses.roomTypes.all()], (_key, value) =>
        value === '' || value?.length === 0 ? undefined : value,
      ),
    )
  for (const name of sections) {
    const before = records()
    const section = screen.locator('.section').filter({ has: page.getByRole('heading', { name, exact: true }) })
    await section.getByRole('button', { name: '编辑' }).click()
    await screen.getByRole('button', { name: '保存' }).click()
    // The section is visible again once the form has closed, so the records are read after the
    // save and not during it.
    await expect(section).toBeVisible()
    // Fields that were there before must be the same; a save may add new ones. The section name
    // labels a failure.
    expect(records(), name).toMatchObject(before)
  }
}
