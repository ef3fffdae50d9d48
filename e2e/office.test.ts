import { notify } from '../backend/areas/messages/messages'
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { customerOf } from '../backend/areas/people/customers'
import { expect, hold, STEWARD, test, type App } from './app'

const button = ({ screen }: App, name: string | RegExp) => screen.getByRole('button', { name, exact: true })
const field = ({ screen }: App, label: string | RegExp) => screen.locator('.form-field', { hasText: label })
const told = ({ page }: App, text: string) => expect(page.getByText(text, { exact: true })).toBeVisible()
const SCRIPT =
  '<img src="x" onerror="window.hacked=1"><script>window.hacked=1</script><a href="javascript:window.hacked=1">点我</a>'
const expectUnharmed = async ({ page }: App) => expect(await page.evaluate('window.hacked')).toBeUndefined()

async function pressLong({ page, screen }: App, text: string) {
  await hold(screen.getByText(text, { exact: true }).first())
  await page.mouse.up()
}

test('messages are read and deleted, and "全选" reaches those that are not loaded', async ({ app }) => {
  const { page, screen, store } = app
  const [{ empId }] = store.accounts.employees as [(typeof store.accounts.employees)[0]]
  const mine = () => store.messages.all.filter(message => message.empId === empId && message.type === 4)
  store.messages.all = store.messages.all.filter(message => message.type !== 4)
  for (let index = 1; index <= 45; index++)
    notify(store, [empId], { type: 'house', title: `房源动态${index}`, content: '已空置' })
  store.messages.notices.all().at(-1)!.content += SCRIPT
  await app.signIn()
  await app.visit('pages/message/index?type=9')
  await screen.getByText('欢迎使用').click()
  await screen.getByText('点我').click()
  await expectUnharmed(app)
  await page.goBack()
  await expect(screen.locator('.unread', { hasText: '欢迎使用' })).toHaveCount(0)

  await app.visit('pages/message/index?type=4')
  await expect(screen.getByText('共45条')).toBeVisible()
  await pressLong(app, '房源动态45')
  await screen.getByText('房源动态44').click()
  await button(app, '标为已读').last().click()
  await told(app, '操作成功')
  expect(mine().filter(message => message.isRead)).toHaveLength(2)
  await pressLong(app, '房源动态43')
  await app.page.goBack()
  await expect(screen.getByRole('checkbox', { name: '全选' })).toBeHidden()
  await pressLong(app, '房源动态43')
  await screen.getByRole('checkbox', { name: '全选' }).click()
  await button(app, '删除').last().click()
  await told(app, '已选择45条消息，确定要删除吗')
  await app.agree()
  await told(app, '暂无消息')
  expect(mine()).toEqual([])
  await screen.getByRole('button', { name: '返回' }).click()
  await expect(screen.getByText('仅展示6个月的消息')).toBeVisible()
  await screen.getByText('消息设置').click()
  await screen.getByRole('switch').click()
  // On a slow line the second is tapped before the first is saved.
  store.faults.add({ path: '/app2b/push_message_config/edit', delay: 500 })
  for (const index of [2, 3]) await screen.getByRole('switch').nth(index).click()
  await expect(screen.getByRole('switch', { checked: true })).toHaveCount(7)
  await screen.getByText('关注公众号').click()
  await expect(page.frameLocator('iframe').getByText('关注并绑定公众号后')).toBeVisible()
})

test('a link to a message of the other company switches there and opens the record', async ({ app }) => {
  const { screen, store } = app
  const tenantId = '26800259'
  const { empId } = store.accounts.employees.find(one => one.tenantId === tenantId)!
  const room = store.houses.rooms.by('tenant', tenantId)[0]!
  notify(store, [empId], { type: 'house', subType: 41, title: '房源动态', content: '已空置' })
  const message = store.messages.all.at(-1)
  await app.signIn()
  const link = `pages/message/messageroute?id=${room.id}&type=${room.home.houseType}&pushMsgType=4&source=pushMsg&msgId=${message!.id}`
  await app.visit(`${link}&tenantId=${tenantId}&pushMsgSubType=41`)
  await expect(app.page).toHaveURL(/pages\/house/)
  await expect.poll(() => message!.isRead).toBe(1)
  await screen.getByRole('button', { name: '返回' }).click()
  await expect(screen.getByText('房源动态')).toBeVisible()
  await app.visit(`${link}&tenantId=1&pushMsgSubType=41`)
  await expect(button(app, '返回首页')).toBeVisible()
})

test('a consult chat keeps a refused text, and hears the answer', async ({ app }) => {
  const { page, screen, store } = app
  await app.signIn()
  await app.visit('pages/message/tamsinRentConsult')
  await screen.getByText('王女士').click()
  await expect(screen.getByText('这套周六上午可以看房吗？')).toBeInViewport()
  store.faults.add({ path: '/app2b/project/msg/send', times: 1, reply: { code: '400', msg: '发送失败' } })
  await screen.getByPlaceholder('请输入消息').fill(SCRIPT)
  await button(app, '发送').click()
  await told(app, '发送失败')
  await button(app, '发送').click()
  await expect(screen.getByText('好的，收到，谢谢！')).toBeInViewport({ timeout: 15_000 })
  await expect(screen.getByText(SCRIPT)).toHaveCount(1)
  await expectUnharmed(app)
  await page.goBack()
  await expect(screen.locator('.van-badge')).toHaveCount(0)
})

test("a tenant's phone number finds room, contract and bills", async ({ app }) => {
  const { screen, store } = app
  const contract = store.houses.rooms
    .all()
    .map(room => currentContract(store, room.id))
    .find(Boolean)!
  const { phone } = customerOf(store, contract)
  await app.signIn()
  await screen.getByText('全局搜索').click()
  await screen.getByRole('searchbox').fill(phone)
  await screen.getByRole('searchbox').press('Enter')
  for (const name of ['房源', '租客合同', '账单'])
    await expect(screen.getByRole('heading', { name, exact: true })).toBeVisible()
  await app.visit('pages/globalSearch/index')
  await expect(button(app, phone)).toBeVisible()
})

test('a to-do is shared, and done by the colleague', async ({ app }) => {
  const { page, screen, store } = app
  await app.signIn()
  await app.visit('pages/todoShare/list')
  await button(app, '添加待办').click()
  await button(app, '保存').click()
  await told(app, '请填写待办事项')
  await screen.getByPlaceholder('请输入待办事项').fill('更换楼道灯泡')
  await screen.getByText('设置提醒时间').click()
  await button(app, '确定').click()
  await button(app, '保存').click()
  await screen.locator('.todo', { hasText: '更换楼道灯泡' }).getByLabel('更多操作').click()
  await button(app, '共享').click()
  await screen.getByText('林晓').click()
  await button(app, /确定共享/).click()
  await told(app, '共享接收人不能是本人')
  await screen.getByText('陈浩').click()
  await button(app, /确定共享/).click()
  await told(app, '未能共享给：林晓')

  await page.evaluate(() => localStorage.clear())
  await app.visit('')
  await app.signIn(STEWARD)
  await app.visit('pages/message/index?type=9')
  await screen.getByText('林晓向您共享了一条待办').click()
  await screen.getByRole('checkbox', { name: '完成' }).click()
  await expect(screen.getByRole('checkbox', { name: '完成' })).toBeChecked()
  expect(
    store.todos
      .all()
      .filter(todo => todo.content === '更换楼道灯泡')
      .map(todo => todo.status),
  ).toEqual([1, 2])
})

test('a bulletin for one floor reaches the tenants of that floor only', async ({ app }) => {
  const { screen, store } = app
  const tenantOf = (roomId: string) => currentContract(store, roomId)
  const rooms = store.houses.rooms.by('tenant', '26800138').filter(room => room.home.buildingId && tenantOf(room.id))
  const { buildingId, floor } = rooms[0]!.home
  const contracts = rooms
    .filter(({ home }) => home.buildingId === buildingId && home.floor === floor)
    .map(room => tenantOf(room.id)!)
  await app.signIn()
  await app.visit('pages/bulletin/index')
  await button(app, '发布公告').click()
  await screen.getByText('租客公告').click()
  await field(app, '公告标题').locator('input').fill('楼道粉刷')
  await screen.getByRole('textbox', { name: '请输入公告内容' }).click()
  await button(app, '加粗').click()
  await app.page.keyboard.insertText('请勿触碰墙面')
  await field(app, '通知范围').click()
  await screen.getByText('指定项目').click()
  await button(app, '发布').click()
  await told(app, '请选择项目')
  await field(app, /^项目/).click()
  await screen.getByRole('button', { expanded: false }).first().click()
  await button(app, `勾选${floor}层`).click()
  await button(app, '确定').click()
  await button(app, '存为草稿').click()
  await screen.getByText('楼道粉刷').click()
  await expect(screen.locator('.rich-text b')).toHaveText('请勿触碰墙面')
  await button(app, '编辑').click()
  await screen.getByText('员工公告').click()
  await told(app, '编辑公告不支持切换公告分类')
  await button(app, '发布').click()
  await expect(button(app, '撤回')).toBeVisible()
  const reached = store.outbox.filter(({ text }) => text.includes('楼道粉刷'))
  expect(reached).toHaveLength(new Set(contracts.map(contract => contract.customerId)).size)
})

test('an answer is stopped half-way, and another outlives a lost connection', async ({ app }) => {
  const { screen, store } = app
  await app.signIn()
  await app.visit('pages/aiChat/index')
  await screen.getByText('万能助手').click()
  async function ask(question: string) {
    await screen.getByPlaceholder('您想问点什么呢').fill(question)
    // A question goes out only once the connection stands.
    await expect(async () => {
      await button(app, '发送').click()
      await expect(screen.getByPlaceholder('您想问点什么呢')).toHaveValue('', { timeout: 300 })
    }).toPass()
    await expect(screen.getByText(`“${question}”`)).toBeVisible()
  }
  await ask('第一问')
  await button(app, '停止输出').click()
  await ask('第二问')
  for (const socket of store.assistantChats.values()) socket.terminate()
  await expect(screen.getByText('连接已中断')).toBeVisible()
  await ask('第三问')
  await expect(button(app, '新话题')).toBeVisible({ timeout: 15_000 })
  await expect(screen.getByText('想换个问题可以点“新话题”。')).toHaveCount(1)
})

test('articles are found by label, and feedback gets its reply', async ({ app }) => {
  const { screen, store } = app
  for (const article of store.knowledge.articles.all()) article.description += SCRIPT
  await app.signIn()
  await app.visit('pages/knowledge/index')
  await button(app, '筛选').click()
  await button(app, '租后服务(2)').click()
  await button(app, '退租(1)').click()
  await button(app, '确认').click()
  await expect(screen.locator('.article')).toHaveCount(1)
  await screen.locator('.article').click()
  await screen.getByText('点我').click()
  await expectUnharmed(app)

  await app.visit('pages/problem/feedback')
  await screen.getByText('有新回复').click()
  await screen.getByText('处理中').click()
  await button(app, '回复').click()
  await screen.getByPlaceholder('请输入').fill('找到了，谢谢')
  await button(app, '立即回复').click()
  await expect(screen.locator('article', { hasText: '找到了，谢谢' })).toBeVisible()
  await app.visit('pages/problem/feedback')
  await screen.getByPlaceholder('请输入您遇到的问题').fill('扫码之后页面没有反应')
  await button(app, '提交').click()
  await expect(screen.getByText('处理中')).toHaveCount(2)
  await expect(screen.getByText('有新回复')).toHaveCount(0)
})
