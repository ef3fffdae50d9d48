import type { SimulatedPhone } from '../src/platform/radio/simulated'
import { ADMINISTRATOR, expect, STEWARD, test, told, type App } from './app'

/** Connecting takes some seconds, as it does with a real lock. */
const slowly = { timeout: 15_000 }

async function visitLock(app: App, roomId: string, phone?: string) {
  await app.signIn(phone)
  await app.visit(`pages/plugin/smartDoorLockDetail?id=lock_${roomId}`)
  await expect(app.screen.getByRole('tab', { name: '授权记录' })).toBeVisible()
}

const tap = (app: App, name: string) => app.screen.getByRole('button', { name, exact: true }).last().click()
const sees = (app: App, text: string | RegExp) => told(app.page, text)
const setPhone = (app: App, changes: Partial<SimulatedPhone>) =>
  app.page.evaluate(changes => void Object.assign(window.simulatedPhone!, changes), changes)
/** The scene and step of every frame that a lock has got. */
const frames = (app: App) =>
  app.page.evaluate(() => window.simulatedPhone!.received!.map(([scene, step]) => `${scene}.${step}`))
const authsOf = (app: App, roomId: string) =>
  app.store.lockAuths.by('lock', `lock_${roomId}`).filter(one => !one.isPassing)

test('from home to a door, opened over Bluetooth, with its record', async ({ app }) => {
  const { screen } = app
  await app.signIn()
  await app.visit('pages/dashboard/applicationCenter')
  await screen.getByText('智能门锁').click()
  await screen.getByText('翠苑三区1栋2单元1301室').click()
  await tap(app, '蓝牙开门')
  await sees(app, '开锁成功')
  await screen.getByRole('tab', { name: '开门记录' }).click()
  await sees(app, '蓝牙开锁')
  expect(await frames(app)).toEqual(['9.1', '9.2', '8.1', '11.1', '1.1'])
})

test('a door is opened remotely; a 4G lock is waited for', async ({ app }) => {
  await visitLock(app, 'h2')
  await app.screen.getByRole('tab', { name: '开门记录' }).click()
  await tap(app, '远程开锁')
  await tap(app, '确认')
  await sees(app, '开锁成功')
  await expect(app.screen.locator('article', { hasText: '远程开锁' })).toHaveCount(1)

  await app.visit('pages/plugin/smartDoorLockDetail?id=lock_h3')
  await tap(app, '远程开锁')
  await tap(app, '确认')
  await sees(app, '开锁指令已下发')
  await sees(app, '开锁成功')
  await expect(app.screen.getByRole('timer')).toHaveCount(0)
})

test('a password is added, frozen and deleted', async ({ app }) => {
  const { screen } = app
  await visitLock(app, 'h2')
  const before = authsOf(app, 'h2').length
  await tap(app, '授权')
  await tap(app, '确定授权')
  await sees(app, '请输入授权结束时间!')
  const [name, phone] = ['被授权人', '手机号'].map(hasText =>
    screen.locator('.form-field', { hasText }).first().locator('input').last(),
  )
  await name!.fill('看房客')
  await expect(phone!).toHaveValue('')
  await name!.fill('林晓')
  await expect(phone!).toHaveValue(ADMINISTRATOR)
  await name!.fill('看房客')
  await tap(app, '24小时')
  await tap(app, '确定授权')
  await screen.getByText('网络下发').click()
  await sees(app, '授权结果')
  await sees(app, authsOf(app, 'h2').at(-1)!.pwd!)
  await tap(app, '完成')

  const row = screen.getByRole('link').filter({ hasText: '看房客' })
  for (const [verb, state] of [
    ['冻结', '已冻结'],
    ['删除', undefined],
  ] as const) {
    await row.click()
    await tap(app, verb)
    await app.agree()
    await sees(app, `${verb}成功`)
    await tap(app, '我知道了')
    await expect(screen.getByText('门锁详情')).toBeVisible()
    await (state ? expect(row).toContainText(state) : expect(row).toHaveCount(0))
  }
  expect(authsOf(app, 'h2')).toHaveLength(before)
})

test('a key for a day stays one, and goes to whoever was typed in', async ({ app }) => {
  const { screen } = app
  async function begin() {
    await screen.locator('.van-field', { hasText: '被授权人' }).first().locator('input').fill('王师傅')
    await tap(app, '24小时')
  }
  async function issuedFor(roomId: string) {
    await tap(app, '确定授权')
    await sees(app, '授权结果')
    const { personName, personPhone, begin, end } = authsOf(app, roomId).at(-1)!
    expect([personName, personPhone, end! - begin]).toEqual(['王师傅', '', 24 * 3_600_000])
  }
  await visitLock(app, 'h1')
  await tap(app, '授权')
  await begin()
  await tap(app, '指纹')
  await screen.getByRole('radio', { name: '长期' }).click()
  await tap(app, '数字密码')
  await issuedFor('h1')

  await app.visit('pages/smartDoorLock/addAuthorization?houseId=h15a&housePid=h15&houseType=2')
  await begin()
  await screen.getByText('大门').first().click()
  await issuedFor('h15a')
})

test('keys that did not reach the lock are not issued twice, and are brought there later', async ({ app }) => {
  await visitLock(app, 'h1')
  await setPhone(app, { fault: 'refuses' })
  await tap(app, '授权')
  await tap(app, '1个月')
  await tap(app, '确定授权')
  await sees(app, '同步失败')
  await tap(app, '稍后同步')
  await sees(app, /尚未同步到门锁，在门锁详情/)
  await tap(app, '完成')
  await setPhone(app, { fault: undefined })
  await tap(app, '立即同步')
  await sees(app, '同步成功')
  await expect(app.screen.getByText('未同步')).toHaveCount(0)
  expect(authsOf(app, 'h1')).toMatchObject([{ isSynced: true }])
})

test('a Sakura lock is asked about whoever is entered as living there, and sets the period', async ({ app }) => {
  const { screen, store } = app
  await visitLock(app, 'h15a')
  store.faults.add({ path: '/app2b/house_pub/get_house_current_renter_info', times: 1, reply: { code: '200' } })
  await tap(app, '授权')
  await screen.locator('.van-field', { hasText: '授权类型' }).first().click()
  await app.page.getByText('入住', { exact: true }).last().click()
  const phone = screen.locator('.van-field', { hasText: '手机号' }).locator('input')
  await expect(phone).toHaveValue('')
  await phone.fill('13511112222')
  await sees(app, '未办理入住无法授权入住密码')
  await tap(app, '选择入住人')
  await tap(app, '选择')
  await expect(screen.getByRole('button', { name: '3个月' })).toHaveCount(0)
  await tap(app, '确定授权')
  await sees(app, '授权结果')
  const [stay] = store.checkIns.by('room', 'h15a')
  expect(authsOf(app, 'h15a').at(-1)).toMatchObject({ begin: stay!.begin, bizId: stay!.id })
})

test('a fingerprint is enrolled, once even when its record fails at first', async ({ app }) => {
  await visitLock(app, 'h1')
  app.store.faults.add({
    path: '/app2b/sd/door_lock/add_direct_pwd_auth',
    times: 1,
    reply: { code: '400', msg: '繁忙' },
  })
  await tap(app, '授权')
  await tap(app, '指纹')
  await app.screen.getByRole('radio', { name: '长期' }).click()
  await tap(app, '确定授权')
  await tap(app, '下一步')
  await sees(app, '门锁已录入指纹，但授权未能保存')
  await tap(app, '再试一次')
  await sees(app, '指纹绑定成功')
  await tap(app, '返回')
  await sees(app, '看房 · 指纹')
  expect((await frames(app)).filter(frame => frame === '23.1')).toHaveLength(1)
})

test('a fingerprint that lacks its record gets it when the form is left', async ({ app }) => {
  await visitLock(app, 'h1')
  const path = '/app2b/sd/door_lock/add_direct_pwd_auth'
  app.store.faults.add({ path, times: 2, reply: { code: '400', msg: '繁忙' } })
  await tap(app, '授权')
  await tap(app, '1个月')
  await tap(app, '指纹')
  await tap(app, '确定授权')
  await tap(app, '下一步')
  await sees(app, '门锁已录入指纹，但授权未能保存')
  await app.page.goBack()
  await app.page.getByRole('dialog').getByRole('button', { name: '再试一次' }).click()
  await sees(app, '看房 · 指纹')
  expect(authsOf(app, 'h1')).toHaveLength(1)
})

const failures = [
  ['Bluetooth is off', 'h1', { bluetoothEnabled: false }, /请打开手机蓝牙，并开启/, []],
  ['Bluetooth is not allowed', 'h1', { isAllowed: false }, /请打开手机蓝牙，并开启/, []],
  ['the lock refuses the connection', 'h5a', {}, '开锁失败', []],
  ['the link is lost in the middle', 'h5c', {}, '开锁失败', ['9.1']],
  ['the lock is silent', 'h5b', {}, '开锁失败', ['9.1']],
] as const

for (const [when, roomId, phone, text, sent] of failures) {
  test(`no door opens and nothing hangs when ${when}`, async ({ app }) => {
    await app.page.clock.install()
    await visitLock(app, roomId)
    await setPhone(app, phone)
    await tap(app, '蓝牙开门')
    // The time limits are tens of seconds; the clock is moved on in steps shorter than a toast.
    await expect(async () => {
      await app.page.clock.runFor(800)
      expect(await app.page.getByText(text).isVisible()).toBe(true)
    }).toPass({ intervals: [50], timeout: 45_000 })
    await expect(app.page.getByText('门锁开锁中')).toHaveCount(0)
    expect(await frames(app)).toEqual(sent)
    expect(app.store.unlockings.by('lock', `lock_${roomId}`).map(({ wayName }) => wayName)).not.toContain('蓝牙开锁')
  })
}

for (const [when, roomId, text, left] of [
  ['obeys', 'h9', '删除成功', 0],
  ['refuses', 'h13', '删除失败', 1],
  ['is told nothing', 'h9', '删除失败', 1],
] as const) {
  test(`a deletion succeeds only where a Zhifang lock has forgotten the password: it ${when}`, async ({ app }) => {
    if (when === 'is told nothing')
      app.store.faults.add({ path: '/app2b/sd/door_lock/pwd_auth/remove', times: 1, reply: { code: '200' } })
    await visitLock(app, roomId)
    await app.screen.getByText('入住 · 密码').click()
    await tap(app, '删除')
    await app.agree()
    await sees(app, text)
    expect(authsOf(app, roomId).filter(({ pwd }) => pwd)).toHaveLength(left)
  })
}

test('a lock joins a network; a wrong password can be typed again and stands in no address or store', async ({
  app,
}) => {
  const { page, screen } = app
  await visitLock(app, 'h7')
  await tap(app, '更多')
  await tap(app, '配置网络')
  await tap(app, '确定')
  await screen.getByText('Halvik-2.4G').click(slowly)
  await screen.getByPlaceholder('请输入密码').fill('wrong-secret')
  await tap(app, '下一步')
  await sees(app, '设备入网中...')
  const kept = await page.evaluate(() => JSON.stringify([location.href, history.state, localStorage, sessionStorage]))
  expect(kept).not.toContain('wrong-secret')
  await sees(app, '入网失败')
  await tap(app, '重新输入WI-FI密码')
  await screen.getByPlaceholder('请输入密码').fill('12345678')
  await tap(app, '下一步')
  await sees(app, '设备入网成功')
  await tap(app, '返回')
  await expect(screen.getByText('门锁详情')).toBeVisible()
})

test('who leaves a lock that joins no network can send it another password at once', async ({ app }) => {
  const { page, screen } = app
  async function join(password: string) {
    await tap(app, '更多')
    await tap(app, '配置网络')
    await tap(app, '确定')
    await screen.getByText('Halvik-2.4G').click(slowly)
    await screen.getByPlaceholder('请输入密码').fill(password)
    await tap(app, '下一步')
    await sees(app, '设备入网中...')
  }
  await visitLock(app, 'h7')
  // From now on the lock's own screen uses the link, too.
  await tap(app, '授权')
  await sees(app, '被授权人')
  await page.goBack()
  await setPhone(app, { fault: 'silent' })
  await join('wrong-secret')
  await expect.poll(async () => (await frames(app)).at(-1), slowly).toBe('19.1')
  await page.goBack()
  await setPhone(app, { fault: undefined })
  await join('12345678')
  await sees(app, '设备入网成功')
})

test('a lock found nearby is bound; a refused binding repeats only that step', async ({ app }) => {
  const { screen, store } = app
  await app.signIn()
  await app.visit('pages/plugin/nearDoorLock?brand=99&authAccountId=account_26800138_99&houseId=h4&fullAddress=4号房')
  store.faults.add({ path: '/app2b/sd/door_lock/single_bind', times: 1, reply: { code: '400', msg: '请稍后再绑定' } })
  await expect(screen.getByText('点击绑定')).toHaveCount(3, slowly)
  await screen.getByText('点击绑定').first().click()
  await screen.getByPlaceholder('请输入6位管理员密码').fill('246810', slowly)
  await tap(app, '绑定')
  await sees(app, '请稍后再绑定')
  await tap(app, '绑定')
  await sees(app, '绑定成功')
  expect(store.doorLocks.by('room', 'h4')).toMatchObject([{ adminPwd: '246810', isAdminPwdSynced: true }])
  expect((await frames(app)).slice(0, 4)).toEqual(['1.1', '2.1', '7.1', '7.2'])
})

test('a steward gets a temporary password for an empty house only, and can change nothing', async ({ app }) => {
  const { screen } = app
  await visitLock(app, 'h3', STEWARD)
  await expect(screen.getByRole('button', { name: /授权|远程开锁|更多|解绑/ })).toHaveCount(0)
  await tap(app, '临时密码')
  await sees(app, /密码失效时间/)
  await app.visit('pages/plugin/smartDoorLockDetail?id=lock_h2')
  await tap(app, '临时密码')
  await sees(app, '租客在租期间，您没有获取临时密码的权限，请联系管理员')
})

test('a new administrator password that waits for a 4G lock to wake is brought there at the door', async ({ app }) => {
  const { screen, store } = app
  await visitLock(app, 'h3')
  await app.visit('pages/smartDoorLockSubcontract/EditAdminPwdLm?lockInfoId=lock_h3')
  await screen.getByPlaceholder('请输入6位数字').fill('135790')
  await tap(app, '确定修改')
  await screen.getByText('网络下发').click()
  await sees(app, '密码已提交')
  store.doorLocks.get('lock_h3')!.isAdminPwdSynced = false
  await screen.getByRole('button', { name: '蓝牙下发' }).last().click()
  await sees(app, '修改成功')
  expect(store.doorLocks.get('lock_h3')).toMatchObject({ adminPwd: '135790', isAdminPwdSynced: true })
})
