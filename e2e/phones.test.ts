/*
 * Runs the app in a browser page with a simulated phone behind it, and checks what the user sees
 * as well as which plugin calls the app makes. Tests steer the phone by setting `phone.answers`
 * for a call, as a value or as a function that may throw or never settle, and by `phone.fire`,
 * which sends a plugin event to the app; `phone.callsOf` then gives the recorded calls. `store`
 * holds the data behind the app, so a test can pick real ids from it and see what arrived. An
 * answer has to be set before the step that triggers its call.
 */
import { toDataURL } from 'qrcode'
import { ADMINISTRATOR, told } from './app'
import { formOf } from './forms'
import { expect, refusal, test, type System } from './phone'

const systems: System[] = ['android', 'ios']

// Registers the whole group once per system. `system` is passed to the fixtures through `test.use`
// and is also read directly in the tests where Android and iOS are expected to differ.
for (const system of systems)
  test.describe(system, () => {
    test.use({ system })

    test('a tapped message waits for the sign-in, which outlasts the end of the app', async ({ app, phone }) => {
      const { page, screen, store } = app
      const { id } = store.houses.rooms.by('tenant', '26800138').find(({ home }) => home.houseType === 3)!
      // Waiting for this call shows that the app has started. Without it the empty list below
      // would also pass on a page that has not run any code yet.
      await expect.poll(() => phone.callsOf('App.getInfo').length).toBeGreaterThan(0)
      const asked = ['Device.getId', 'PushNotifications.register', 'LocalNotifications.requestPermissions']
      expect(phone.calls.filter(({ name }) => asked.includes(name))).toEqual([])

      // The payload is JSON text inside the data object, not a nested object. Its id comes from a
      // room in the store, so the page it leads to has something to show.
      const data = { payload: JSON.stringify({ pushMsgSubType: 41, extraParam: { id, type: 3 } }) }
      phone.fire('PushNotifications', 'pushNotificationActionPerformed', { notification: { data } })
      await page.getByPlaceholder('请输入手机号').fill(ADMINISTRATOR)
      await page.getByPlaceholder('请输入密码').fill('abc12345')
      await page.locator('.agreement .van-checkbox__icon').click()
      await page.getByRole('button', { name: '登录', exact: true }).click()
      // The message was tapped before anyone was signed in, so reaching the house instead of the
      // home page shows that it was held back and followed afterwards.
      await expect(page).toHaveURL(new RegExp(`pages/house/.*houseId=${id}`))
      // The request body is text and has to be parsed. It must already carry the push id, so
      // registration has to finish before the sign-in request goes out.
      const signIn = phone.callsOf('CapacitorHttp.request').find(({ url }) => String(url).endsWith('/emp_app_login'))
      expect(JSON.parse(String(signIn!.data))).toMatchObject({ pushClientId: 'push-1' })
      phone.fire('App', 'backButton')
      await expect(page).toHaveURL(/pages\/index\/home/)

      // A reload drops everything the page holds in memory, as the end of the app does. Landing on
      // the home page means the sign-in was read back from storage.
      await page.reload()
      await expect(page).toHaveURL(/pages\/index\/home/)
      // An event fired before its listener exists would be lost, so the links wait for all eight
      // registrations. The number has to follow when the app adds or drops a listener.
      await expect.poll(() => phone.callsOf('App.addListener').length).toBe(8)
      phone.fire('App', 'appUrlOpen', { url: 'https://link.example.com/app/wx1/oauth?code=1' })
      phone.fire('App', 'appUrlOpen', { url: 'rental://pages/plugin/webView?isDirect=1&url=https://vr.example.com/1' })
      await expect(screen.getByText('网页由 vr.example.com 提供')).toBeVisible()
      // Every frame of an iPhone's web view could speak for the app.
      const isOutside = system === 'ios'
      await expect(page.locator('iframe')).toHaveCount(isOutside ? 0 : 1)
      await expect
        .poll(() => phone.callsOf('Browser.open'))
        .toEqual(isOutside ? [{ url: 'https://vr.example.com/1' }] : [])
      // The way back depends on where the page was opened: iOS reports that the separate browser
      // was closed, while on Android the back button leaves the page with the frame. Both must end
      // on the home page.
      if (isOutside) phone.fire('Browser', 'browserFinished')
      else phone.fire('App', 'backButton')
      await expect(page).toHaveURL(/pages\/index\/home/)
      // On the home page there is nothing to go back to, so the same button sends the app to the
      // background.
      phone.fire('App', 'backButton')
      await expect.poll(() => phone.callsOf('App.minimizeApp').length).toBe(1)
    })

    test('files keep their Chinese names, and a form outlasts the end of the app behind the camera', async ({
      app,
      phone,
    }) => {
      const { page, screen, store } = app
      await app.signIn()
      await app.visit('pages/bulletin/add')
      await screen.locator('.van-field', { hasText: '公告标题' }).locator('input').fill('停水通知')
      await screen.getByRole('button', { name: '上传附件' }).click()
      await page.getByRole('button', { name: '本地相册' }).click()
      await screen.getByRole('button', { name: '上传附件' }).click()
      // The wait has to begin before the click that opens the chooser, or the event could pass
      // unnoticed.
      const chooser = page.waitForEvent('filechooser')
      await page.getByRole('button', { name: '选择文件' }).click()
      await (
        await chooser
      ).setFiles({ name: '合同“上”.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') })
      // Finding the file by its original name proves that the Chinese characters and curly quotes
      // survived the upload. Until it arrives the template below yields "undefined", which keeps
      // the poll going.
      const contract = () => [...store.common.files.values()].find(file => file.fileOriginName === '合同“上”.pdf')
      await expect.poll(() => `${contract()?.bytes}`).toBe('%PDF-1.4')

      await expect(screen.getByText('上传中')).toHaveCount(0)
      await screen.getByText('合同“上”.pdf').click()
      const viewed = 'FileViewer.openDocumentFromLocalPath'
      await expect.poll(() => JSON.stringify(phone.callsOf(viewed))).toContain('.pdf')
      // A promise that never settles keeps the download pending, so the loading notice can only go
      // away through the back button.
      phone.answers['Filesystem.downloadFile'] = () => new Promise(() => {})
      await screen.getByText('合同“上”.pdf').click()
      await expect(page.getByText('加载中')).toBeVisible()
      phone.fire('App', 'backButton')
      await expect(page.getByText('加载中')).toHaveCount(0)

      // Looks for a write to secure storage under a key containing "drafts". It must be false just
      // before the app goes inactive and true afterwards, which ties the saving to that event.
      const isKept = () =>
        phone.callsOf('SecureStorage.internalSetItem').some(one => /drafts/.test(`${one.prefixedKey}`))
      expect(isKept()).toBe(false)
      phone.fire('App', 'appStateChange', { isActive: false })
      await expect.poll(isKept).toBe(true)
      await app.visit('pages/bulletin/add')
      await expect(screen.locator('.van-field', { hasText: '公告标题' }).locator('input')).toHaveValue('停水通知')
      // Two delete buttons mean both attachments came back with the text: the picture from the
      // album and the PDF.
      await expect(screen.getByRole('button', { name: '删除' })).toHaveCount(2)

      await app.visit('pages/index/home?key=user')
      await screen.getByRole('button', { name: '退出登录' }).click()
      await app.agree()
      // Signing out has to remove the kept files too. The one-element array also demands that the
      // folder is removed exactly once.
      await expect.poll(() => phone.callsOf('Filesystem.rmdir')).toMatchObject([{ path: 'kept', recursive: true }])
    })

    test('every photo arrives within the limit of its place, and a video leaves no copy behind', async ({
      app,
      phone,
    }) => {
      const { page, screen, store } = app
      const before = new Set(store.common.files.keys())
      // Lists only files that were not in the store at the start, with their size rounded up to
      // whole megabytes. A photo of 3.2 MB gives 4, so an expected 4 means more than 3 and at most
      // 4 MB.
      const arrived = () =>
        [...store.common.files.values()]
          .filter(({ id }) => !before.has(id))
          .map(file => [file.fileExt, Math.ceil(file.bytes.length / 1024 ** 2)])
      // Presses the button, then the sources in turn, and waits until exactly one more file has
      // arrived. The count is taken before the click, and waiting here keeps the uploads in the
      // order the list below expects.
      const take = async (button: string, ...sources: string[]) => {
        const count = arrived().length
        await screen.getByRole('button', { name: button }).click()
        for (const name of sources) await page.getByRole('button', { name, exact: true }).click()
        // A large photo takes a busy machine long to shrink.
        await expect.poll(() => arrived().length, { timeout: 40_000 }).toBe(count + 1)
      }
      await app.signIn()
      await app.visit('pages/workorder/add?kind=repair')
      await take('添加图片', '本地相册')
      await take('添加图片', '拍摄')
      await take('添加视频', '本地相册')
      expect(arrived()).toEqual([
        ['jpg', 4],
        ['jpg', 4],
        ['mp4', 2],
      ])
      // A blank and a percent sign in the name would show up an encoding or decoding step too
      // many.
      expect([...store.common.files.values()].at(-1)?.fileOriginName).toBe('上门视频 100%.mp4')
      expect(phone.callsOf('Filesystem.deleteFile')).toHaveLength(system === 'ios' ? 1 : 0)
      await app.visit('pages/contract/tenant/addTenantContract?type=houseFul&houseId=h1')
      await screen.getByText('企业客户').click()
      await take('识别企业营业执照', '拍摄')
      // The same camera gave a photo of up to 4 MB above; the business licence has to fit into 1
      // MB, so the limit belongs to the place and not to the source.
      expect(arrived().at(-1)).toEqual(['jpg', 1])
    })

    test('a payment in WeChat ends with its answer, and without one when the user is back', async ({ app, phone }) => {
      const { page, screen } = app
      phone.answers['CapacitorWechat.auth'] = { code: 'code-1' }
      // The payment request stays unanswered, so the first attempt can only be ended by the user's
      // return.
      phone.answers['CapacitorWechat.sendPaymentRequest'] = () => new Promise(() => {})
      await app.signIn()
      await app.visit('pages/wallet/rechargePre?id=w-petty')
      const pay = async () => {
        await screen.getByPlaceholder('请输入充值金额').fill('100')
        await screen.getByRole('button', { name: /微信支付/ }).click()
        await screen.getByRole('button', { name: '确认充值' }).click()
      }
      await pay()
      await expect.poll(() => phone.callsOf('CapacitorWechat.sendPaymentRequest').length).toBe(1)
      // The event is dispatched by hand to play the return to the app. With no answer from the
      // payment, the user is told that no money has been received yet.
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
      await told(page, '暂未收到付款')

      // A cancelled payment must leave the form usable: the third attempt below fills in and
      // confirms the same page again.
      phone.answers['CapacitorWechat.sendPaymentRequest'] = () => {
        throw refusal('User cancelled')
      }
      await pay()
      await expect.poll(() => phone.callsOf('CapacitorWechat.sendPaymentRequest').length).toBe(2)
      phone.answers['CapacitorWechat.sendPaymentRequest'] = {}
      await pay()
      await told(page, '充值成功')
    })

    test('a video is kept in the album, and is too large to be handed over as text on Android', async ({
      app,
      phone,
    }) => {
      // The server declares a general binary type, so the `video/mp4` expected on iOS cannot be
      // taken from this header.
      await app.page.route('**/room.mp4', route =>
        route.fulfill({ contentType: 'application/octet-stream', body: 'video' }),
      )
      await app.signIn()
      await app.visit(`pages/houseExd/videoOpen?url=${new URL(app.page.url()).origin}/room.mp4`)
      await app.screen.getByRole('button', { name: '下载视频' }).click()
      await told(app.page, '保存成功')
      // iOS receives the whole video as a data URL, Android a file path together with an album.
      // Comparing the full list also rules out a second save.
      expect(phone.callsOf('Media.saveVideo')).toEqual([
        system === 'ios'
          ? { path: expect.stringMatching(/^data:video\/mp4/) }
          : { path: expect.stringMatching(/^file:.*\.mp4$/), albumIdentifier: '/albums/管家' },
      ])
    })

    test('the first start asks for the agreement, and again after a refusal; then never more', async ({
      app,
      phone,
    }) => {
      const { page } = app
      const question = page.getByText('服务协议和隐私政策')
      const press = (name: string) => page.getByRole('button', { name }).click()
      await expect(page.getByPlaceholder('请输入手机号')).toBeVisible()
      await expect(question).toHaveCount(0)
      // Without any stored keys the phone looks like one on its first start. The reload is needed
      // so that the app reads them again.
      phone.answers['Preferences.keys'] = { keys: [] }
      await page.reload()
      await press('不同意')
      await expect(question).toHaveCount(0)
      await expect.poll(() => phone.callsOf('App.exitApp').length).toBe(1)
      // The refusal is not remembered as an answer, so the question has to be there again after
      // the restart.
      await page.reload()
      await page.locator('.sheet a', { hasText: '隐私政策' }).click()
      await press('我知道了')
      // The device id may not be read while the question is still open, not even after looking at
      // the privacy policy.
      expect(phone.callsOf('Device.getId')).toEqual([])
      await press('同意并继续')
      await expect(page.getByRole('checkbox')).toBeChecked()
      expect(phone.callsOf('Preferences.set')).toContainEqual({ key: 'device.hasAgreed', value: 'true' })
    })

    test('a message of the other company and a link ask before they close a form', async ({ app, phone }) => {
      const { page, screen, store } = app
      const todo = screen.getByPlaceholder('请输入待办事项')
      const press = (name: string) => screen.getByRole('button', { name, exact: true }).last().click()
      await app.signIn()
      await app.visit('pages/todoShare/addPending')
      await todo.fill('给青禾的保洁打电话')
      // Both links would leave the half-filled form. Declining the first must not silence the
      // question for the second.
      for (const route of ['index/home', 'login/index']) {
        phone.fire('App', 'appUrlOpen', { url: `rental://pages/${route}` })
        await press('继续填写')
      }
      phone.fire('App', 'appUrlOpen', { url: 'rental://pages/login/maintain?y=请拨打 400' })
      await expect(todo).toHaveValue('给青禾的保洁打电话')

      const tenantId = '26800259'
      // Goes from the other company's rooms to their bills and takes the first. The payload has to
      // name the same tenant, since the app must switch to it before it can show this bill.
      const bill = store.houses.rooms.by('tenant', tenantId).flatMap(({ id }) => store.bills.by('room', id))[0]
      const payload = JSON.stringify({ pushMsgSubType: 21, tenantId, extraParam: { id: bill!.id } })
      phone.fire('PushNotifications', 'pushNotificationActionPerformed', { notification: { data: { payload } } })
      await press('切换')
      await expect(page).toHaveURL(new RegExp(`billDetail.*id=${bill!.id}`))
      await expect(screen.getByText('费用明细')).toBeVisible()
    })

    test('a link home and a message of the other company give up a save that still waits', async ({ app, phone }) => {
      const { page, screen, store } = app
      const { press, type } = formOf(app)
      await app.signIn()
      // A handler that neither answers nor continues leaves matching requests hanging, which keeps
      // the save waiting for as long as the test needs.
      await page.route(/tenant_city/, () => {})
      // Opens and fills the form anew, because giving up the first save has closed it.
      async function save() {
        await app.follow('pages/source/addsource/index?clueType=1')
        await type('姓名', '林小满')
        await type('手机号', '13912340001')
        await press('保存')
      }
      await save()
      phone.fire('App', 'appUrlOpen', { url: 'rental://pages/index/home' })
      await press('放弃')
      await told(page, '已返回，未提交')
      await save()
      const payload = JSON.stringify({ pushMsgSubType: 21, tenantId: '26800259', extraParam: { id: 'b1' } })
      phone.fire('PushNotifications', 'pushNotificationActionPerformed', { notification: { data: { payload } } })
      await press('切换')
      await told(page, '已返回，未提交')
      await told(page, '切换成功')
      await expect(screen.getByText('林小满')).toHaveCount(0)
      // The notice alone would not prove that nothing was sent; the store must hold no entry from
      // either attempt.
      expect(store.clues.all().filter(({ name }) => name === '林小满')).toEqual([])
    })

    test('a lock opens over Bluetooth, and a meter is read where the phone finds no position', async ({
      app,
      phone,
    }) => {
      // The phone refuses to give a position throughout this test, so the meter reading has to
      // succeed without one.
      phone.answers['Geolocation.getCurrentPosition'] = () => {
        throw refusal('Could not obtain location in time.', 'OS-PLUG-GLOC-0010')
      }
      await app.signIn()
      await app.visit('pages/plugin/smartDoorLockDetail?id=lock_h1')
      await app.screen.getByRole('button', { name: '蓝牙开门' }).click()
      await told(app.page, '开锁成功')
      await app.visit('pages/smart-meter/detail?id=electric_h12&meterType=1')
      await app.screen.getByRole('button', { name: '同步' }).click()
      await app.screen.getByText('蓝牙', { exact: true }).click()
      await told(app.page, '同步成功')
    })
  })

test('a contract that is saved is no draft any more, though its invitation leads to another app', async ({
  app,
  phone,
}) => {
  const { press, told, fillBasics } = formOf(app)
  const countOf = (call: string) =>
    phone.callsOf(`SecureStorage.${call}`).filter(one => /drafts/.test(`${one.prefixedKey}`)).length
  // Sends the app away and back, then waits for one more removal of a draft. That removal marks
  // the return as handled, so the number of writes can be read afterwards without a race.
  async function leaveApp() {
    const times = countOf('internalRemoveItem')
    for (const isActive of [false, true]) phone.fire('App', 'appStateChange', { isActive })
    await expect.poll(() => countOf('internalRemoveItem')).toBe(times + 1)
  }
  await app.signIn()
  await app.visit('pages/contract/tenant/addTenantContract?type=houseFul&houseId=h1')
  await fillBasics()
  await leaveApp()
  expect(countOf('internalSetItem')).toBe(1)
  await press('下一步')
  await press('确认保存')
  await told('邀请租客付款')
  await leaveApp()
  // The first absence wrote one draft. After saving, the second still brings a removal but no
  // write, so the count stays at 1; a 2 would mean the saved contract was kept as a draft again.
  expect(countOf('internalSetItem')).toBe(1)
})

test('a code is read from a picture of the album', async ({ app, phone }) => {
  const { page, screen } = app
  // The QR code is generated here and handed over as the chosen photo, so the app has to decode a
  // real picture.
  phone.answers['Camera.getPhoto'] = { dataUrl: await toDataURL('https://console.example.com/loginqrcode/emp/7') }
  await app.signIn()
  await screen.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  await screen.getByRole('button', { name: '扫码' }).click()
  await page.getByRole('button', { name: '从相册选择' }).click()
  await expect(page).toHaveURL(/login\/grantwebqrcodelogin$/)
})

test('the oldest web view shows the board of rooms', async ({ app, phone }) => {
  // Takes newer browser functions away to imitate an old web view. The reload below is what starts
  // the app without them.
  await phone.before(`
    for (const name of ['toSorted', 'toReversed', 'toSpliced', 'with']) delete Array.prototype[name]
    delete Element.prototype.checkVisibility
    delete HTMLElement.prototype.inert
    delete AbortSignal.timeout
    delete window.BarcodeDetector`)
  await app.page.reload()
  await app.signIn()
  await app.screen.getByText('分散式房源').first().click()
  await app.page.getByRole('button', { name: '我知道了' }).click()
  // The wheel acts on whatever lies under the pointer, so the pointer has to rest on the board
  // before scrolling.
  await app.screen.locator('.cell').first().hover()
  await app.page.mouse.wheel(0, 3000)
  await app.page.mouse.wheel(0, -3000)
  await expect(app.screen.locator('.cell').first()).toBeVisible()
})

test.describe('before the oldest web view', () => {
  // Only the user agent changes, while the browser itself stays the same, so the app has to
  // recognise the old version from this text.
  test.use({
    userAgent:
      'Mozilla/5.0 (Linux; Android 10; ELE-AL00; wv) AppleWebKit/537.36 Version/4.0 Chrome/92.0.4515.105 Mobile',
  })
  test('the app says what to update', async ({ app }) => {
    await expect(app.page.getByText('请在应用市场更新“Android System WebView”')).toBeVisible()
  })
})
