import type { Locator, Page } from '@playwright/test'
import type { Store } from '../backend/store'
import { ADMINISTRATOR, expect, STEWARD, test, told } from './app'

const screenOf = (page: Page) => page.locator('.screen:not(.below)')
const lastCode = (store: Store) => /\d{6}/.exec(store.outbox.at(-1)!.text)![0]

/** Another phone, on the login screen. */
async function anotherPhone(page: Page): Promise<Page> {
  const context = await page.context().browser()!.newContext()
  const other = await context.newPage()
  await other.goto(new URL('/', page.url()).href)
  return other
}

async function signIn(page: Page, phone: string, password = 'abc12345') {
  const screen = screenOf(page)
  await screen.getByPlaceholder('请输入手机号').fill(phone)
  await screen.getByPlaceholder('请输入密码').fill(password)
  await screen.locator('.agreement .van-checkbox__icon').click()
  await screen.getByRole('button', { name: '登录', exact: true }).click()
}

async function fillCode(screen: Locator, store: Store) {
  const sent = store.outbox.length
  await screen.getByRole('button', { name: '获取验证码' }).click()
  await expect.poll(() => store.outbox.length).toBeGreaterThan(sent)
  await screen.getByPlaceholder('请输入验证码').fill(lastCode(store))
}

test('a new number founds a company, and another account joins it by its number', async ({
  app: { page, store, screen },
}) => {
  await page.getByText('注册账号').click()
  await screen.getByPlaceholder('请输入手机号').fill('13700000001')
  await fillCode(screen, store)
  await screen.getByPlaceholder('请输入密码').fill('abc12345')
  await screen.getByRole('button', { name: '注册' }).click()

  await screen.getByPlaceholder('请输入负责人姓名').fill('柳青')
  await screen.getByPlaceholder('请输入公寓名称').fill('新居 公寓')
  await screen.getByText('请输入城市关键字选择城市').click()
  await screen.getByPlaceholder('输入城市名称').fill('杭州')
  await screen.getByRole('button', { name: '杭州市' }).click()
  await page.goBack()
  // The enterprise is there, but signing in to it breaks off: another try must not found a second one.
  store.faults.add({ path: '/isc/emp/app_tenant_create_login', times: 1, status: 502 })
  await screen.getByRole('button', { name: '确定创建' }).click()
  await told(page, '网络错误')
  await screen.getByRole('button', { name: '确定创建' }).click()
  await expect(page).toHaveURL(/pages\/index\/home/)
  const founded = store.accounts.enterprises.filter(({ name }) => name === '新居公寓')
  expect(founded).toHaveLength(1)

  const other = await anotherPhone(page)
  const there = screenOf(other)
  await signIn(other, '13800000003')
  await there.getByText('加入企业', { exact: true }).click()
  await there.getByRole('button', { name: '+ 通过企业号加入企业' }).click()
  await there.getByPlaceholder('请输入企业号检索企业').fill(founded[0]!.tenantId)
  await expect(there.getByText('新居公寓')).toBeVisible()
  await there.getByPlaceholder('请输入您的真实姓名').fill('赵敏')
  await there.getByRole('button', { name: '申请加入' }).click()
  await expect(there.getByRole('heading', { name: '新居公寓' })).toBeVisible()
  await other.goBack()
  await page.request.get(new URL(store.outbox.at(-1)!.decision!, page.url()).href)
  await there.getByRole('button', { name: '返回登录' }).click()
  await signIn(other, '13800000003')
  await expect(other).toHaveURL(/pages\/index\/home/)
})

test('an enterprise that was founded is entered by the next sign-in, whoever leaves its form', async ({
  app: { page, store, screen },
}) => {
  await signIn(page, '13800000003')
  await screen.getByText('创建企业', { exact: true }).click()
  await screen.getByPlaceholder('请输入公寓名称').fill('新居公寓')
  await screen.getByText('请输入城市关键字选择城市').click()
  await screen.getByPlaceholder('输入城市名称').fill('杭州')
  await screen.getByRole('button', { name: '杭州市' }).click()
  await page.goBack()
  store.faults.add({ path: '/isc/emp/app_tenant_create_login', times: 1, status: 502 })
  await screen.getByRole('button', { name: '确定创建' }).click()
  await told(page, '网络错误')
  await page.goBack()
  await signIn(page, '13800000003')
  await expect(page).toHaveURL(/pages\/index\/home/)
})

test('a switch of the company changes colour and rights, and leaves only home to go back to', async ({
  app: { page, screen, signIn },
}) => {
  const color = () => page.evaluate(() => document.documentElement.style.getPropertyValue('--themeColor'))
  await signIn(ADMINISTRATOR)
  await screen.getByText('全部应用').click()
  await expect(screen.getByText('企业钱包').last()).toBeVisible()
  await screen.getByText('我的', { exact: true }).click()
  await screen.locator('.page:not(.hidden)').getByText('青禾公寓', { exact: true }).click()
  await screen.getByText('我的其他团队(1)').click()
  await screen.getByText('栖木公寓').click()
  await screen.getByRole('button', { name: '确认' }).click()
  await told(page, '切换成功')
  expect(await color()).toBe('#00A870')
  await page.goBack()
  await expect(screen.getByText('租客合同').last()).toBeVisible()
  await expect(screen.getByText('企业钱包')).toHaveCount(0)
})

test('each tab of a browser stays in its own company, whatever the other one is told', async ({ app }) => {
  const { page, screen, store, signIn } = app
  await signIn(ADMINISTRATOR)
  const other = await page.context().newPage()
  await other.goto(page.url())
  const press = (text: string) => screenOf(other).locator('.page:not(.hidden)').getByText(text, { exact: true }).click()
  await screenOf(other).getByText('我的', { exact: true }).click()
  await press('青禾公寓')
  await screenOf(other).getByText('我的其他团队(1)').click()
  await screenOf(other).getByText('栖木公寓').click()
  await screenOf(other).getByRole('button', { name: '确认' }).click()
  await told(other, '切换成功')

  const address = page.url().replace('index/home', 'addressBook/index')
  store.faults.add({ renewToken: true, times: 1 })
  await screen.getByText('租客合同').last().click()
  await page.goBack()
  await expect(screen.getByText('全部应用')).toBeVisible()
  for (const [tab, company, colleague] of [
    [other, '栖木公寓', '谢婷'],
    [page, '青禾公寓', '陈浩'],
  ] as const) {
    await tab.goto('about:blank')
    await tab.goto(address)
    await expect(screenOf(tab).getByRole('heading', { name: company, exact: true })).toBeVisible()
    await expect(screenOf(tab).getByText(colleague).first()).toBeVisible()
  }
})

test('what is half-written or shown of one company stays out of the other', async ({ app }) => {
  const { page, store, screen, signIn, follow } = app
  const press = (name: string) => screen.getByRole('button', { name, exact: true }).last().click()
  const todo = screen.getByPlaceholder('请输入待办事项')
  const openMine = () => screen.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  const linkTo = (tenantId: string) => {
    const { id, home } = store.houses.rooms.by('tenant', tenantId)[0]!
    const house = `id=${id}&type=${home.houseType}&pushMsgSubType=41&pushMsgType=4&source=pushMsg`
    return follow(`pages/message/messageroute?${house}&tenantId=${tenantId}`)
  }
  const [own, other] = ['26800138', '26800259'] as const

  await signIn(ADMINISTRATOR)
  await openMine()
  await expect(screen.getByText('钱包总额')).toBeVisible()
  await follow('pages/todoShare/addPending')
  await todo.fill('给青禾的保洁打电话')

  await linkTo(own)
  await expect(page).toHaveURL(/pages\/house/)
  await press('返回')
  await expect(todo).toHaveValue('给青禾的保洁打电话')
  await linkTo(other)
  await press('继续填写')
  await expect(todo).toHaveValue('给青禾的保洁打电话')
  await linkTo(other)
  await press('切换')
  await expect(page).toHaveURL(/pages\/house/)
  await expect(page.locator('.screen')).toHaveCount(2)

  await follow('pages/todoShare/addPending')
  await expect(todo).toHaveValue('')
  await page.goBack()
  await page.goBack()
  await follow('pages/index/home')
  await openMine()
  await expect(screen.getByText('栖木公寓').last()).toBeVisible()
  await expect(screen.getByText('钱包总额')).toHaveCount(0)
})

test('a new password ends the session on another phone', async ({
  app: { page, store, screen, signIn: enter, visit },
}) => {
  await enter(STEWARD)
  const other = await anotherPhone(page)
  await signIn(other, STEWARD)
  await expect(other).toHaveURL(/pages\/index\/home/)

  await visit('pages/mine/change-password')
  await fillCode(screen, store)
  await screen.getByPlaceholder('请输入密码').fill('new12345')
  await screen.getByPlaceholder('请再次输入新密码').fill('new12345')
  await screen.getByRole('button', { name: '确定' }).click()
  await expect(page).toHaveURL(/pages\/login\/index/)

  // It stands for two seconds only, which a slow reload may outlast.
  await Promise.all([expect(other.getByText('登录密码已修改，请重新登录')).toBeVisible(), other.reload()])
  await signIn(other, STEWARD, 'new12345')
  await expect(other).toHaveURL(/pages\/index\/home/)
})

test('a notification tapped without a session opens its record after the sign-in, and back leads home', async ({
  app: { page, store },
}) => {
  const { id, name } = store.houses.rooms.by('tenant', '26800138').find(({ home }) => home.houseType === 3)!
  await page.evaluate(
    id => window.injectPush!('click', { payload: { pushMsgSubType: 41, extraParam: { id, type: 3 } } }),
    id,
  )
  await page.reload()
  await signIn(page, ADMINISTRATOR)
  await expect(page).toHaveURL(new RegExp(`pages/house/.*houseId=${id}`))
  await expect(screenOf(page).getByText(name).first()).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/pages\/index\/home/)
})

test('a notification opens its record after the sign-in also when its tap found the session lapsed', async ({
  app: { page, store, signIn: enter },
}) => {
  await enter(ADMINISTRATOR)
  const { id } = store.houses.rooms.by('tenant', '26800138').find(({ home }) => home.houseType === 3)!
  store.accounts.sessions.clear()
  await page.evaluate(
    id => window.injectPush!('click', { payload: { messageId: '1', pushMsgSubType: 41, extraParam: { id, type: 3 } } }),
    id,
  )
  await expect(page).toHaveURL(/pages\/login\/index/)
  await signIn(page, ADMINISTRATOR)
  await expect(page).toHaveURL(new RegExp(`pages/house/.*houseId=${id}`))
})

test('a console code is confirmed once, and only after a scan', async ({ app: { page, screen, signIn, visit } }) => {
  await signIn(STEWARD)
  const reply = await page.request.post(new URL('/gateway/isc/console/start_sign_in', page.url()).href)
  const { data } = (await reply.json()) as { data: { text: string } }
  await visit(`pages/login/grantwebqrcodelogin?q=${encodeURIComponent(data.text)}`)
  await expect(page).toHaveURL(/pages\/index\/home/)
  await screen.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  const scan = async () => {
    await screen.getByRole('button', { name: '扫码' }).click()
    await page.getByPlaceholder('输入二维码或条形码的内容').fill(data.text)
    await page.getByRole('button', { name: '确定' }).click()
  }
  await scan()
  await screen.getByRole('button', { name: '登 录' }).click()
  await expect(screen.getByText('登录成功')).toBeVisible()
  await screen.getByRole('button', { name: '完成' }).click()
  await scan()
  await screen.getByRole('button', { name: '登 录' }).click()
  await told(page, '二维码已失效，请刷新后重新扫描')
})

test('a certification waits for its picture and goes out with it', async ({
  app: { page, store, screen, signIn, visit },
}) => {
  await signIn(ADMINISTRATOR)
  const company = store.accounts.enterprises[0]!
  company.certification = { auditStatus: 0, type: 0, contactPhone: ADMINISTRATOR, picList: [] }
  // Some gateways have no record of a company that never applied.
  store.faults.add({ path: '/basic/get_certification_info', times: 1, reply: { code: '200' } })
  await visit('pages/mine/authentication-detail')
  await screen.getByRole('button', { name: '去认证' }).click()
  await screen.getByText('需提供营业执照').click()
  const field = (label: string) => screen.locator('.form-field', { hasText: label }).locator('input, textarea')
  await field('法人姓名').fill('林晓')
  await field('法人身份证号').fill('330106198803152312')
  await field('营业执照号').fill('91330106ma2b0k7t3x')
  await field('企业注册地址').fill('文三路478号')

  store.faults.add({ path: '/oss/file_upload', delay: 1500 })
  const chooser = page.waitForEvent('filechooser')
  await screen.getByRole('button', { name: '上传图片' }).click()
  await (await chooser).setFiles({ name: '营业执照.png', mimeType: 'image/png', buffer: await page.screenshot() })
  const next = screen.getByRole('button', { name: '下一步' })
  await next.click()
  await told(page, '请等待上传完成后再操作')
  await expect(screen.getByText('上传中')).toBeHidden()
  await next.click()

  await fillCode(screen, store)
  await screen.getByRole('button', { name: '提交认证' }).click()
  await told(page, '申请认证成功')
  expect(company.certification).toMatchObject({
    auditStatus: 1,
    businessLicenseNo: '91330106MA2B0K7T3X',
    picList: [expect.any(String)],
  })
})
