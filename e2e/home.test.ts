/*
 * Walks through the workbench, the tab bar, the messages, the scanner and the mandatory update as
 * a signed-in user sees them. Several tests change the store or replace a reply first and then
 * read the effect off the screen. Signing out and in again serves to compare two accounts and to
 * show that the tab bar is kept.
 */
import { notify } from '../backend/areas/messages/messages'
import { ADMINISTRATOR, expect, STEWARD, test } from './app'

test('the rights decide which applications stand on the workbench and behind "更多"', async ({
  app: { page, screen, signIn },
}) => {
  const bar = screen.getByRole('navigation')
  const wallet = screen.getByRole('button', { name: '企业钱包' })
  await signIn(STEWARD)
  await bar.getByRole('button', { name: '更多' }).click()
  await bar.getByRole('button', { name: '租后服务' }).click()
  await expect(bar.getByRole('button', { name: '维修工单' })).toBeVisible()
  await expect(bar.getByRole('button', { name: '财务管理' })).toHaveCount(0)
  await expect(wallet).toHaveCount(0)

  await bar.getByRole('button', { name: '我的' }).click()
  await screen.getByRole('button', { name: '退出登录' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await signIn(ADMINISTRATOR)
  await expect(wallet).toHaveCount(1)
})

test('the dot at the messages follows what is unread', async ({ app: { store, screen, signIn } }) => {
  await signIn()
  const bar = screen.getByRole('navigation')
  const dot = bar.getByRole('img', { name: '有未读消息' })
  await expect(dot).toBeVisible()
  for (const message of store.messages.all) message.isRead = 1
  // The messages were changed in the store behind the app's back, so a switch of tabs comes before
  // the dot is looked at.
  await bar.getByRole('button', { name: '我的' }).click()
  await expect(dot).toHaveCount(0)
  notify(store, [store.accounts.employees[0]!.empId], { type: 'bill', title: '账单已逾期', content: '' })
  await bar.getByRole('button', { name: '消息' }).click()
  await expect(dot).toBeVisible()
  // The new notice is the only unread message, hence the 1 at the end.
  await expect(screen.getByRole('button', { name: /账务消息/ })).toHaveText(/账单已逾期\s*1$/)
})

test('a scanned code opens what it is for', async ({ app: { page, screen, signIn } }) => {
  await signIn()
  await screen.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  // The first code has the shape of a login code and leads to the page that grants the login; the
  // second is plain text and ends on the page for codes without a result.
  for (const [text, address] of [
    ['https://console.example/loginqrcode/emp/7?empId=other', /login\/grantwebqrcodelogin$/],
    ['a poster on the wall', /addressBook\/scanNoResult$/],
  ] as const) {
    await screen.getByRole('button', { name: '扫码' }).click()
    await page.getByPlaceholder('输入二维码或条形码的内容').fill(text)
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page).toHaveURL(address)
    await page.goBack()
  }
})

test('the arrangement of the tab bar outlives signing out, with an entry of another app', async ({
  app: { page, store, screen, signIn },
}) => {
  // This entry brings its own text and path, unlike those given by id alone, and must survive the
  // rearranging and saving.
  const other = { id: 'other-7', text: '合同台账', pagePath: '/pages/bill/index' }
  const bottomNavBar = JSON.stringify([{ id: 'message' }, { id: 'index' }, other, { id: 'user' }, { id: 'more' }])
  store.tabBars.set(store.accounts.employees[0]!.empId, { id: 'bar', bottomNavBar })
  await signIn()
  const bar = screen.getByRole('navigation')
  await bar.getByRole('button', { name: '更多' }).click()
  await screen.getByRole('button', { name: '重新排序' }).click()
  await screen.getByRole('button', { name: '账单管理' }).click()
  // Leaving with unsaved changes brings up a question; going on with the form keeps the added
  // entry.
  await page.goBack()
  await page.getByRole('button', { name: '继续填写' }).click()
  await screen.getByRole('button', { name: '保存' }).click()
  await bar.getByRole('button', { name: '我的' }).click()
  await screen.getByRole('button', { name: '退出登录' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await signIn()
  // The five from before keep their order, and the new entry goes in front of 更多, which stays
  // last.
  await expect(bar.getByRole('button')).toHaveText(['消息', '工作台', '合同台账', '我的', '账单管理', '更多'])
})

test('nobody gets past a version that is mandatory', async ({ app: { page, screen, signIn } }) => {
  const appVersion = { versionCode: 99_999, title: '全新版本', isForce: 1, downloadUrl: 'https://example.com' }
  await signIn()
  // The route is set after signing in and takes hold at the reload, when the configuration is
  // asked for again.
  await page.route('**/get_app_config', route => route.fulfill({ json: { code: '200', data: { appVersion } } }))
  await page.reload()
  await expect(screen.getByText('不升级当前版本无法使用')).toBeVisible()
  await page.goBack()
  await expect(screen.getByText('全新版本')).toBeVisible()
})
