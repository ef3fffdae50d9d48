import { expect, test, told } from './app'

test('a password signs in, and a reload keeps the session', async ({ app: { page, signIn } }) => {
  await page.getByPlaceholder('请输入手机号').fill('13800000001')
  await page.getByPlaceholder('请输入密码').fill('wrong1234')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: '同意并继续' }).click()
  await told(page, '账号或密码错误')
  await page.locator('.agreement .van-checkbox__icon').click()
  await signIn()
  await page.reload()
  await expect(page).toHaveURL(/pages\/index\/home/)
})

test('an SMS code signs in', async ({ app: { page, store } }) => {
  await page.getByText('验证码登录').click()
  await page.getByPlaceholder('请输入手机号').fill('13800000002')
  await page.getByRole('button', { name: '获取验证码' }).click()
  await told(page, '短信发送成功，请注意接收！')
  await expect(page.getByRole('button', { name: /^\d+s后重新获取$/ })).toBeDisabled()
  await page.getByPlaceholder('请输入验证码').fill(/\d{6}/.exec(store.outbox.at(-1)!.text)![0])
  await page.locator('.agreement .van-checkbox__icon').click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page).toHaveURL(/pages\/index\/home/)
})

test('a disabled account is told so and can try another', async ({ app: { page, signIn } }) => {
  await page.getByPlaceholder('请输入手机号').fill('13800000004')
  await page.getByPlaceholder('请输入密码').fill('abc12345')
  await page.locator('.agreement .van-checkbox__icon').click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await page.getByRole('button', { name: '我知道了' }).click()
  await page.locator('.agreement .van-checkbox__icon').click()
  await signIn()
})

test('a service that breaks off in the middle of a request says so and lets the user try again', async ({
  app: { page, store, signIn },
}) => {
  store.faults.add({ path: '/users/isc/uaa/emp_app_login', cut: true })
  await page.getByPlaceholder('请输入手机号').fill('13800000001')
  await page.getByPlaceholder('请输入密码').fill('abc12345')
  await page.locator('.agreement .van-checkbox__icon').click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await told(page, '网络错误')
  store.faults.clear()
  await page.locator('.agreement .van-checkbox__icon').click()
  await signIn()
})

test('an expired session returns to the login screen, and the browser does not lead back', async ({
  app: { page, store, signIn },
}) => {
  await signIn()
  store.accounts.sessions.clear()
  // Back in front, the app asks for news.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await told(page, '登录超时')
  await expect(page).toHaveURL(/pages\/login\/index/)
  await page.goForward().catch(() => {})
  await expect(page).toHaveURL(/pages\/login\/index/)
})
