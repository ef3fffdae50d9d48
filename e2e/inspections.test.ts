/*
 * Browser tests of house inspections, run from the screens of the people who set them up and carry
 * them out. One configures a checklist and records, marks and withdraws a check; one completes a
 * scheduled task with a photo and a location; one replaces a house's inspector. Refused steps are
 * tried on purpose before the valid ones, and results are read from the screens, including other
 * screens that show the same inspection.
 */
import { addTask } from '../backend/areas/inspections/schedule'
import { expect, STEWARD, test, told, type App } from './app'

/**
 * Takes the first button of that name on the screen, so a step relies on the wanted button coming
 * before others with the same label.
 */
const tap = ({ screen }: App, name: string) => screen.getByRole('button', { name, exact: true }).first().click()

/**
 * Works for any button that opens a file chooser. It returns only when the image is shown and the
 * upload has ended, so a following save does not run into a pending upload.
 */
async function upload(app: App, button: string) {
  // The wait begins before the tap, since the chooser event would otherwise be missed.
  const chooser = app.page.waitForEvent('filechooser')
  await tap(app, button)
  // A screenshot of the page serves as a real PNG, so no image file has to be kept beside the
  // tests.
  await (await chooser).setFiles({ name: '现场.png', mimeType: 'image/png', buffer: await app.page.screenshot() })
  await expect(app.screen.locator('img')).toBeVisible()
  await expect(app.screen.getByText('上传中')).toBeHidden()
}

test('applies a checklist to a second building, and records and withdraws a check there', async ({ app }) => {
  const { page, screen } = app
  const project = (name: string) => screen.locator('.project', { hasText: name })
  // A locator is looked up again at each use, so this one stays valid after the list is filtered
  // or reopened.
  const room = project('张江店').locator('.rooms button').first()
  async function find(name: string) {
    await screen.getByRole('searchbox').fill(name)
    // An array with one entry demands exactly one project, which means the search has finished
    // filtering before the next click.
    await expect(screen.locator('.project h2')).toHaveText([new RegExp(name)])
  }
  await app.signIn()
  await app.visit('pages/houseInspection/index')
  await screen.getByRole('tab', { name: '独栋巡检', exact: true }).click()
  await find('张江店')
  await room.click()
  await tap(app, '开始巡检')
  await told(page, '请先配置巡检单')

  await find('滨江店')
  await project('滨江店').getByRole('button', { name: '配置巡检单' }).click()
  await tap(app, '添加配置')
  // Saving without a name must be refused before the item is completed.
  await tap(app, '保存到当前项目')
  await told(page, '请输入项目名称')
  await screen.getByPlaceholder('请输入项目名称').fill('烟感')
  await screen.getByRole('switch').first().click()
  // The checklist is made for 滨江店 and applied to 张江店, the building whose check was refused above
  // for lack of one.
  await tap(app, '保存并应用到其他项目')
  await screen.getByRole('checkbox', { name: '选择青禾公寓张江店' }).click()
  await tap(app, '保存')

  await expect(project('滨江店')).toBeVisible()
  await find('张江店')
  await room.click()
  await tap(app, '开始巡检')
  await screen.getByRole('radio', { name: '异常' }).click()
  // An abnormal result needs a picture, so this first save is refused.
  await tap(app, '保存')
  await told(page, '请上传图片')
  await tap(app, '图片/视频（必传）')
  await upload(app, '添加图片')
  await tap(app, '保存')
  // The first save closes only the single item. Waiting for the list of items makes sure the
  // second 保存 belongs to the whole check.
  await expect(screen.getByText('检查项目', { exact: true })).toBeVisible()
  await tap(app, '保存')

  await room.click()
  await screen.getByRole('button', { name: '标记房间' }).click()
  await tap(app, '高风险')
  await tap(app, '确认')
  await expect(room).toContainText('高风险')
  await room.click()
  await tap(app, '巡检历史')
  // Exactly one abnormal item and no normal one: the refused attempts left nothing behind in the
  // history.
  await expect(screen.getByText('正常(0) 异常(1)')).toBeVisible()
  await tap(app, '查看详情')
  // The record is first made invalid and then deleted, each step with its own confirmation.
  for (const operation of ['置为无效', '删除']) {
    await tap(app, operation)
    await app.agree()
  }
  await expect(screen.getByText('暂无巡房记录')).toBeVisible()
})

test('a steward carries out a task with a photo and its place, which the list and the house then show', async ({
  app,
}) => {
  const { page, screen, store } = app
  const task = addTask(store, store.houses.rooms.get('h1')!.home)
  // The task is assigned before the steward signs in, so it is already waiting when the house is
  // opened.
  task.inspectors = [{ empId: store.accounts.employees.find(({ name }) => name === '陈浩')!.empId }]
  // Permission and position are set before the page asks for them, so no prompt blocks the run.
  // The 西湖区 address expected below belongs to these coordinates.
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 30.28, longitude: 120.12 })
  await app.signIn(STEWARD)
  await app.visit('pages/house/detail?houseId=h1&tabIndex=20&listIndex=7')
  await screen.getByText('待巡检').click()
  await tap(app, '开始巡房')
  // Finishing with nothing checked must name the four areas still open.
  await tap(app, '完成巡房')
  await expect(screen.getByText('消防与燃气、厨卫、用电安全、房屋状况尚未巡房')).toBeVisible()
  await tap(app, '知道了')
  // `all()` does not wait for elements; the notice just dismissed shows that the form is already
  // there. Everything is set to normal, then the first item alone to abnormal.
  for (const choice of await screen.getByRole('radio', { name: '正常' }).all()) await choice.click()
  await screen.getByRole('radio', { name: '异常' }).first().click()
  await screen.getByText('异常备注').scrollIntoViewIfNeeded()
  await tap(app, '完成巡房')
  await expect(screen.getByText('巡房项：灭火器与烟感异常')).toBeVisible()
  await tap(app, '知道了')
  // Dismissing the notice must bring the item it complains about into view.
  await expect(screen.getByText('灭火器与烟感', { exact: true })).toBeInViewport()
  await tap(app, '上传照片')
  await upload(app, '上传附件')
  await expect(screen.getByText(/西湖区/)).toBeVisible()
  await tap(app, '保存')
  await tap(app, '完成巡房')

  await expect(screen.getByText('按时巡房')).toBeVisible()
  await screen.getByText('添加维修').click()
  // The repair form opened from the result already carries the one photo taken during the
  // inspection.
  await expect(screen.locator('.grid img')).toHaveCount(1)
  await page.goBack()
  await tap(app, '查看巡房项')
  await tap(app, '查看图片')
  // The photo's location is drawn on a Leaflet map.
  await expect(screen.locator('.leaflet-container')).toBeVisible()
  await app.visit('pages/houseInspection/index')
  // Filters by finished tasks, so the first card can show the abnormal result.
  await tap(app, '状态')
  await tap(app, '已巡房')
  await tap(app, '确认')
  await expect(screen.locator('.list-card').first()).toContainText('巡房异常')
})

test('hands a house to another inspector', async ({ app }) => {
  const { page, screen } = app
  const section = screen.locator('.section', { hasText: '定期巡检人' })
  await app.signIn()
  await app.visit('pages/house/detail?houseId=h1')
  await section.getByRole('button', { name: '编辑' }).click()
  await screen.getByRole('tab', { name: '移除巡检人' }).click()
  await tap(app, '确认移除')
  // Waits for the removal to show before the section is edited again, so the second edit starts
  // without an inspector.
  await expect(section).toContainText('未设置')
  await section.getByRole('button', { name: '编辑' }).click()
  await screen.getByText('请选择', { exact: true }).click()
  // The last column lists the people to choose from; whichever comes first will do.
  await screen.locator('.column').last().getByRole('button').first().click()
  await tap(app, '确认')
  await tap(app, '保存')
  await told(page, '操作成功')
  await expect(screen.getByText('有巡检')).toBeVisible()
})
