/*
 * Checks the statistics screens in a browser, from setting a target to reading it in the figures.
 * The tests work through the page as a person would, and reach into the back end's records to
 * cause a failed request or to empty the company. Signing in has to come before the first visit,
 * and figures are compared with what an earlier screen showed or what was typed.
 */
import { expect, test } from './app'

test('a target that is set shows in the figures, and a ranking leads to what it counts', async ({
  app: { page, screen, store, signIn, visit },
}) => {
  const tap = (name: string) => screen.getByRole('button', { name, exact: true }).first().click()
  await signIn()
  const refusal = { code: '500', msg: '统计失败' }
  // One failed reply is enough: the retry button appears, and pressing it must bring the figures.
  store.faults.add({ path: '/app2b/da/house/stat_dept_house_rent_goal', times: 1, reply: refusal })
  await visit('pages/exitTarget/inOutRoomTarget')
  await tap('加载失败，点击重试')
  await expect(screen.getByText(/\d+ \/ /).first()).toBeVisible()
  await tap('设定')
  await screen.getByLabel('运营中心所有房源').fill('40')
  await tap('运营中心')
  await screen.getByLabel('城西门店所有房源').fill('41')
  await tap('保存')
  // With 41 for one branch against 40 for the centre, saving brings this message. The centre's 40
  // must still be in its field afterwards.
  await expect(page.getByText('当前所有房源出房子目标高于运营中心对应目标')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(screen.getByLabel('运营中心所有房源')).toHaveValue('40')
  await tap('保存')
  await expect(screen.getByText(/^\d+ \/ 40$/)).toBeVisible()
  await tap('统计')
  await expect(screen.getByText('本月目标 40 间')).toBeVisible()

  await visit('pages/exitTarget/index')
  const best = screen.locator('tbody tr').first()
  // Read before the click, since the row is gone once the details open.
  const rooms = Number(await best.locator('.main').textContent())
  await best.click()
  await expect(screen.getByText('出房详情')).toBeVisible()
  // The counts may arrive after the heading, so their sum is polled: counts of 3 and 2 would match
  // a ranking of 5.
  await expect
    .poll(async () =>
      (await screen.locator('.counts b').allTextContents()).reduce((sum, count) => sum + Number(count), 0),
    )
    .toBe(rooms)
  await screen.locator('.list-card', { hasNotText: '望江公寓' }).first().click()
  await expect(page).toHaveURL(/pages\/house\//)
})

test('a benchmark is drawn into its chart', async ({ app: { page, screen, signIn, visit } }) => {
  await signIn()
  await visit('pages/operationalAnalysis/index')
  await screen.getByRole('button', { name: '基准配置' }).click()
  await screen.getByRole('button', { name: '编辑' }).click()
  const entry = screen.locator('section', { hasText: '企业客户占比' })
  await entry.getByRole('button', { name: '添加基准值' }).click()
  await entry.getByPlaceholder('请输入竞品项目名称').fill('邻店')
  await screen.getByRole('button', { name: '保存' }).click()
  await expect(entry.locator('.marked')).toBeVisible()
  // The match is exact because the name's placeholder begins with the same three characters. A
  // typed 1.5 is drawn as 150%.
  await entry.getByPlaceholder('请输入', { exact: true }).fill('1.5')
  await screen.getByRole('button', { name: '保存' }).click()
  await expect(screen.getByRole('button', { name: '编辑' })).toBeVisible()
  await page.goBack()
  await expect(screen.getByText('邻店 150%')).toBeVisible()
  await expect(screen.getByRole('img', { name: '企业客户占比' })).toContainText('150%')
})

test('a company without records sees calm screens', async ({ app: { screen, store, signIn, visit } }) => {
  const { houses, tenantContracts, ownerContracts, bills, billFlows, workOrders, analysis } = store
  await signIn()
  await visit('pages/dataAnalysis/vacancyRateStatistics')
  // Emptied after the sign-in, which needs its employee. The cast is there because the tables hold
  // different row types.
  for (const table of [houses.rooms, tenantContracts, ownerContracts, bills, billFlows, workOrders])
    for (const row of table.all()) table.remove(row as never)
  analysis.goals.clear()

  for (const [route, text] of [
    ['operationalAnalysis/index', '0/0'],
    ['dataAnalysis/vacancyRateStatistics', '空置(0间,占0%)'],
    ['dataAnalysis/userProfile', '暂无数据'],
    ['dataAnalysis/cashFlowSummary', '暂无数据'],
    ['dataAnalysis/inOutRoom', '本月目标 0 间'],
    ['dataAnalysis/workOrderRank', '暂无数据'],
    ['exitTarget/index', '暂无数据'],
    ['dataBoard/index', '租金0元, 0%'],
  ] as const) {
    await visit(`pages/${route}`)
    await expect(screen).toContainText(text)
    await expect(screen.locator('.skeleton')).toHaveCount(0)
    // Divisions by a total of zero would show up here. The check comes last, as a screen that is
    // still loading would pass it.
    await expect(screen).not.toContainText(/NaN|Infinity|undefined|null|加载失败/)
  }
})
