/*
 * Compares the figures on the dashboard's cards with the lists that they open, and checks how
 * cards are arranged, narrowed, loaded and refreshed. The largest test is generated once for each
 * group of the dashboard. It brings a card into sight, taps a figure, listens to what the opened
 * list is told, and goes back home. An arrangement is written to the store before signing in, so
 * that a test deals with the cards it names.
 */
import type { Locator, Page } from '@playwright/test'
import { CUSTOM_RANGE, dashboardGroup } from '../src/areas/dashboard/codes'
import type { Skip } from '../src/areas/dashboard/rules/card'
import { dashboardDictionary } from '../src/areas/dashboard/rules/dictionary'
import { placeOfSkip } from '../src/areas/dashboard/rules/links'
import { decentralizedStatusStat } from '../src/areas/houses/api/houses'
import { centralizedStatusStat } from '../src/areas/houses/api/projects'
import { getNowDay } from '../src/core/date'
import { formatAmountUnit } from '../src/core/money'
import { ADMINISTRATOR, expect, hold, STEWARD, test, told, type App } from './app'

const cardAt = ({ screen }: App, code: string) => screen.locator(`[data-card="${code}"]`)
const shownCodes = ({ screen }: App) =>
  screen.locator('[data-card]').evaluateAll(cards => cards.map(card => card.getAttribute('data-card')))

/**
 * Goes from the phone to the account and from there to the employee, because settings are kept
 * under the employee's id.
 */
const employeeOf = ({ store: { accounts } }: App, phone: string) =>
  accounts.employees.find(({ accountId }) => accountId === accounts.accounts.find(one => one.phone === phone)!.id)!

/** As if the administrator had switched on these cards alone. */
function arrange(app: App, codes: readonly string[]) {
  const componentsData = { dashboardList: codes.map(code => ({ code, isShow: true })) }
  app.store.common.settings.set(
    `${employeeOf(app, ADMINISTRATOR).empId}/view/view-dashboard-app`,
    JSON.stringify({ id: 'view', componentsData }),
  )
}

/**
 * Cards far down don't load until they are near the screen. The figures may be read once the
 * heading is visible and nothing in the card is marked busy.
 */
async function bringIntoSight(card: Locator) {
  await card.evaluate(element => element.scrollIntoView({ block: 'center' }))
  await expect(card.getByRole('heading')).toBeVisible()
  await expect(card.locator('[aria-busy="true"]')).toHaveCount(0)
}

/** A list may have opened a hint, which takes a step back of its own. */
const backHome = (page: Page) =>
  expect(async () => {
    // Steps back only while the page is elsewhere, and the short timeout lets the next attempt
    // come soon. Two steps are thus taken where a hint was opened, and none beyond home.
    if (!page.url().includes('pages/index/home')) await page.goBack()
    await expect(page).toHaveURL(/pages\/index\/home/, { timeout: 1000 })
  }).toPass()

/** What the list that the tap opens asks for by itself, and is told: the total of that name, or the number of its rows. */
async function answerToTap(page: Page, cell: Locator, { path, total }: Skip): Promise<number> {
  // Names that end in AmountTotal or DiffTotal are sums and are read from the field of that name.
  // For the others the list is recognised by its records, and its total is the number wanted.
  const isSum = total?.endsWith('AmountTotal') || total?.endsWith('DiffTotal')
  // Listens before the tap. Only POST replies outside the dashboard that carry the wanted field
  // count, and a body that is not JSON is treated as empty instead of failing the wait. A sum of 0
  // is accepted, since only undefined is passed over.
  const answered = page.waitForResponse(async response => {
    const request = response.request()
    if (request.method() !== 'POST' || /dashboard|building_project/.test(request.url())) return false
    const { data } = (await response.json().catch(() => ({}))) as { data?: Record<string, unknown> }
    return data?.[isSum ? total! : 'records'] !== undefined
  })
  await cell.click()
  const response = await answered
  const read = async (reply: { json(): Promise<unknown> }, name: string) =>
    ((await reply.json()) as { data: Record<string, number> }).data[name]!
  if (path.route !== 'pages/house/index/index') return read(response, isSum ? total! : 'total')
  // Boards page by community or building; their rooms are counted under the same criteria.
  const request = response.request()
  const stat = request.url().includes('decentralized') ? decentralizedStatusStat : centralizedStatusStat
  const headers = await request.allHeaders()
  // Sends the board's own criteria with the headers of its request, which bring the session along,
  // because a request made from the test does not pass through the app's code.
  return read(
    await page.request.post(`${new URL(request.url()).origin}/gateway${stat.path}`, {
      headers,
      data: request.postDataJSON(),
    }),
    'totalRoomQuantity',
  )
}

for (const [group, codes] of Object.entries(dashboardGroup)) {
  test(`every figure is the count or sum of the list that it opens: ${group}`, async ({ app }) => {
    test.setTimeout(300_000)
    const { page } = app
    // The list of bills can't be narrowed to settlements, and shows all that is open.
    const cards = dashboardDictionary.filter(
      ({ code, option }) =>
        (codes as readonly string[]).includes(code) && option?.some(({ skip }) => skip) && !code.endsWith('_QUITE_FEE'),
    )
    arrange(
      app,
      cards.map(({ code }) => code),
    )
    await app.signIn()
    // Remembers when each question was last asked. Different figures can lead to the same list
    // under the same criteria.
    const askedAt = new Map<string, number>()

    for (const { code, option = [], btnList = [], unitType, type, selectType, notTips } of cards) {
      const card = cardAt(app, code)
      // The loop over the buttons below assigns this same variable, and compare reads it when it
      // runs. It is undefined for a card without buttons.
      let [button] = btnList
      async function compare(options: typeof option, basis: 'skip' | 'remainingSkip' = 'skip') {
        // The name in basis picks the property. An option without a remainingSkip falls back to
        // its usual skip.
        for (const { valueCode, label, skip: usual, [basis]: skip = usual } of options) {
          await bringIntoSight(card)
          const cell = card.locator(`[data-figure="${valueCode}"] .cell`)
          // Drops the sign, as the listed amount is compared without one too.
          const shown = (await cell.locator('b').innerText()).replace(/^[+-]/, '')
          // The app answers the same question from memory for a moment.
          const question = JSON.stringify(placeOfSkip(skip!, { type, button, today: getNowDay() }))
          // Waits until 2000 ms have passed since the same question. Asked 500 ms ago, it waits
          // 1500; never asked, the result is negative and becomes 0.
          await page.waitForTimeout(Math.max(0, (askedAt.get(question) ?? 0) + 2000 - Date.now()))
          const listed = await answerToTap(page, cell, skip!)
          askedAt.set(question, Date.now())
          await backHome(page)
          const { value, unit } = formatAmountUnit(Math.abs(listed))
          // A rate leads to the records above its fraction line, and its explanation says how many they are.
          if (unitType !== 'rate')
            expect
              .soft(shown, `${code} ${button?.label} ${label} ${basis}`)
              .toBe(unitType === 'money' ? value + unit : String(listed))
          else {
            await card.getByRole('button', { name: `${label}说明` }).click()
            await expect(page.getByText(`${listed}份 ÷`)).toBeVisible()
            await page.getByRole('button', { name: '我知道了' }).click()
          }
        }
      }
      await compare(option)
      // The first button is the one already active, and compare has just covered it. The custom
      // range is left out, since it needs days to be picked.
      for (button of btnList.slice(1).filter(({ value }) => value !== CUSTOM_RANGE)) {
        const { label, value } = button
        await bringIntoSight(card)
        // Recognises the card's own reply by a piece of the request's text. This relies on type
        // following directly after the code in the body.
        const answered = page.waitForResponse(
          response => !!response.request().postData()?.includes(`"${code}","type":${value}`),
        )
        if (selectType === 'picker' || type === 'DefaultRate') {
          // These cards offer their periods in an overlay. One that is still closing is excluded,
          // as it holds the same labels.
          await card.locator('[aria-haspopup]').click()
          await page.locator('.overlay:not(.closing)').getByText(label, { exact: true }).click()
        } else await card.getByRole('button', { name: label, exact: true }).click()
        await answered
        await compare(option.slice(0, 1))
      }
      if (!notTips) continue
      await card.getByRole('button', { name: '账面' }).click()
      // Runs under the period that was chosen last, because button keeps its value after the loop.
      await compare(option, 'remainingSkip')
    }
  })
}

test('a department narrows the cards and the lists that they open, and is kept', async ({ app }) => {
  test.setTimeout(180_000)
  const { page, screen } = app
  const oneForEachList = [
    ...[
      'HOUSE_OVERVIEW',
      'HOUSE_OVERVIEW_CENTRALIZED',
      'RENTER_CONTRACT',
      'OWNER_CONTRACT',
      'HOUSE_BOOK',
      'HOUSE_CHECK_IN',
    ],
    ...['AFTER_RENT_REPAIR', 'FINANCE_ALL_INCOME', 'FINANCE_BILL_FLOW', 'SMART_DEVICE_RISK_DOOR_LOCK'],
  ]
  arrange(app, oneForEachList)
  await app.signIn()
  const houses = cardAt(app, 'HOUSE_OVERVIEW')
  await bringIntoSight(houses)
  // Kept for comparison: the text has to differ once the department is chosen.
  const ofCompany = await houses.innerText()
  await screen.getByRole('button', { name: '全部部门' }).click()
  for (const text of ['运营中心', '城西门店', '确认']) await page.locator('.overlay').getByText(text).click()
  await expect(screen.locator('.department')).toHaveText('城西门店')
  await bringIntoSight(houses)
  expect(await houses.innerText()).not.toBe(ofCompany)
  // From here on the department comes from what was kept, not from the choice just made.
  await page.reload()

  for (const code of oneForEachList) {
    const { option, unitType } = dashboardDictionary.find(card => card.code === code)!
    // For HOUSE_BOOK the second figure is followed; the other cards use their first.
    const { valueCode, skip } = option![code === 'HOUSE_BOOK' ? 1 : 0]!
    await bringIntoSight(cardAt(app, code))
    const cell = cardAt(app, code).locator(`[data-figure="${valueCode}"] .cell`)
    const shown = await cell.locator('b').innerText()
    const listed = await answerToTap(page, cell, skip!)
    const { value, unit } = formatAmountUnit(listed)
    expect.soft(shown, code).toBe(unitType === 'money' ? value + unit : String(listed))
    expect(page.url()).toContain('narrowedTo')
    await backHome(page)
  }
})

test('the arrangement outlives signing out', async ({ app }) => {
  const { page, screen } = app
  await app.signIn()
  // The hold leaves the mouse button down, so each one is followed by a release, or by a drag and
  // then a release.
  await hold(cardAt(app, 'HOUSE_OVERVIEW').getByRole('heading'))
  await page.mouse.up()
  await page.getByRole('menuitem', { name: '移除指标卡' }).click()
  await expect(cardAt(app, 'HOUSE_OVERVIEW')).toHaveCount(0)

  await screen.getByRole('button', { name: '配置' }).first().click()
  await screen.getByRole('group', { name: '空置预警' }).getByRole('switch').click()
  await expect(screen.getByRole('group', { name: '空置预警' }).getByRole('switch')).toBeChecked()
  await page.goBack()

  await hold(cardAt(app, 'FINANCE_OVERDUE_INCOME_UN_PAID').getByRole('heading'))
  await page.mouse.up()
  await page.getByRole('menuitem', { name: '编辑排序' }).click()
  const rows = page.locator('.overlay li')
  // A sheet that still slides in would take the row away from under the finger.
  await expect(page.locator('.van-popup', { hasText: '指标卡排序' })).not.toHaveClass(/enter-active/)
  await hold(rows.filter({ hasText: '我的审批' }))
  const top = (await rows.filter({ hasText: '逾期未收' }).boundingBox())!
  // Ends 10 pixels below the upper edge of the row 逾期未收, which puts the dragged row first.
  await page.mouse.move(top.x + 100, top.y + 10, { steps: 4 })
  await page.mouse.up()
  // The first save is refused. The second is pressed without dragging again, so the sheet must
  // have kept the new order.
  app.store.faults.add({
    path: '/bizconfig/biz_custom_view_config/update',
    times: 1,
    reply: { code: '400', msg: '繁忙' },
  })
  await page.getByRole('button', { name: '保存' }).click()
  await told(page, '排序保存失败')
  await page.getByRole('button', { name: '保存' }).click()
  await told(page, '排序保存成功')
  const arranged = await shownCodes(app)
  // The dragged card comes first, and the one switched on in the settings has joined at the end.
  expect([arranged[0], arranged.at(-1)]).toEqual(['OTHER_WORKFLOW_AUDIT', 'VACANT_HOUSE_WARN'])

  // With the browser's memory gone, the order can only come back from the backend.
  await page.evaluate(() => localStorage.clear())
  await app.visit('')
  await app.signIn()
  await expect.poll(() => shownCodes(app)).toEqual(arranged)
})

test('a steward has only the cards that their rights open, and those far below are not asked for', async ({ app }) => {
  const asked: string[] = []
  // Registered before signing in, so that the first requests are noted as well.
  app.page.on(
    'request',
    request =>
      request.url().includes('data_collection_process') &&
      asked.push((request.postDataJSON() as { mark: string }).mark),
  )
  await app.signIn(STEWARD)
  await expect(cardAt(app, 'HOUSE_OVERVIEW')).toContainText('%')
  expect(await shownCodes(app)).toEqual([
    'HOUSE_OVERVIEW',
    'OTHER_WORKFLOW_AUDIT',
    'AFTER_RENT_TODO',
    'RENTER_CONTRACT',
    'OTHER_PERFORMANCE_OVERVIEW',
    'RENTER_CONTRACT_WITHIN_6_MONTHS_EXPIRE',
    'AFTER_RENT_REPAIR',
    'AFTER_RENT_CLEAN',
    'OTHER_CUSTOM_TODO',
    'PUSH_MESSAGE',
  ])
  // This card is last in the arrangement and nothing has scrolled to it yet. The check has to come
  // before the next card is brought into sight.
  expect(asked).not.toContain('PUSH_MESSAGE')
  await bringIntoSight(cardAt(app, 'AFTER_RENT_TODO'))
  await expect(cardAt(app, 'AFTER_RENT_TODO')).not.toContainText('退租')
})

test('a switch that fails leaves the figures under their own period', async ({ app }) => {
  arrange(app, ['FINANCE_BILL_FLOW'])
  await app.signIn()
  const card = cardAt(app, 'FINANCE_BILL_FLOW')
  await bringIntoSight(card)
  const before = await card.innerText()
  // Added once the card has loaded. It is the only card arranged, so no other request for figures
  // uses up the fault.
  app.store.faults.add({
    path: '/app2b/dashboard/data_collection_process',
    times: 1,
    reply: { code: '400', msg: '繁忙' },
  })
  await card.getByRole('button', { name: '上月' }).click()
  await told(app.page, '繁忙')
  // The old button stays pressed and the text is the same as before, so figure and period still
  // belong together.
  await expect(card.getByRole('button', { name: '本月' })).toHaveAttribute('aria-pressed', 'true')
  expect(await card.innerText()).toBe(before)

  // Days that are refused can be corrected.
  await card.getByRole('button', { name: '自定义' }).click()
  app.store.faults.add({
    path: '/app2b/dashboard/data_collection_process',
    times: 1,
    reply: { code: '400', msg: '时间跨度过长' },
  })
  // Both pickers are confirmed as they open, which gives today for each side. The request goes out
  // once both days are there.
  for (const side of ['开始日期', '结束日期']) {
    await card.getByRole('button', { name: side }).click()
    await app.page.getByRole('button', { name: '确定' }).click()
  }
  await told(app.page, '时间跨度过长')
  await expect(card).toContainText('目前仍为本月的数据')
  // Both sides now show the same day, so last picks the end. Confirming it again sends the range
  // anew, this time without a fault.
  await card.getByRole('button', { name: getNowDay() }).last().click()
  await app.page.getByRole('button', { name: '确定' }).click()
  await expect(card).toContainText(`${getNowDay()} ~ ${getNowDay()}`)
})

test('an announcement opens by itself until it is read', async ({ app }) => {
  const { page, store } = app
  Object.assign(store.messages.notices.all().at(-1)!, { isPopup: 1, version: 'V5.3' })
  await app.signIn()
  await expect(page.getByRole('heading', { name: 'V5.3 欢迎使用' })).toBeVisible()
  const read = page.waitForResponse(/push_message\/read/)
  await page.getByRole('button', { name: '我已知晓' }).click()
  // A reload before this reply could cut the request off, and the notice would still be unread.
  await read
  await page.reload()
  // Shows that the notices have loaded. Without it, the missing button could just mean that the
  // page wasn't ready.
  await expect(page.getByText('【欢迎使用】')).toBeVisible()
  await expect(page.getByRole('button', { name: '我已知晓' })).toHaveCount(0)
})
