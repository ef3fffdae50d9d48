import { AuditScene, NodeType } from '../src/areas/approvals/codes'
import { daysBetween, getEndTimeByQuickMonth } from '../src/core/date'
import { formatAmountUnit, formatMoney } from '../src/core/money'
import { sumOf } from '../src/areas/bills/rules/amounts'
import { pressOnPage } from '../backend/areas/outside/testVisit'
import { addDays, DAY, today } from '../backend/clock'
import { expect, test, type App } from './app'
import { enterCode, take, watchRequests } from './tour/look'
import { at, from, type Step } from './tour/way'

const address = (door: number) => `文鼎苑8栋2单元${door}室`
const room = (door: number) => ['房源地址', `房源编号/房源地址=${door}`, '.sheet li']
const card = (text: string) => `.list-card:has-text("${text}") :is(h2, h3)`
const bill = (name: string) => `.bill:has-text("${name}") >> text=摘要`
const brand = (name: string) => ['品牌', `.sheet button:has-text("${name}")`, '去绑定账号']
const freeDevice = ['[role=option]:not([aria-disabled=true])', '确定']
const next = '.footer .van-button--primary'

const sees =
  (text: string | RegExp) =>
  ({ screen }: App) =>
    expect(screen).toContainText(text, { timeout: 20_000 })
const write =
  (text: string) =>
  ({ screen }: App) =>
    screen.locator('textarea').first().fill(text)

const upload = (button: string) => async (app: App) => {
  const chooser = app.page.waitForEvent('filechooser')
  await take(app, button)
  await (await chooser).setFiles({ name: '照片.png', mimeType: 'image/png', buffer: await app.page.screenshot() })
  await expect(app.screen.getByText('上传中')).toBeHidden()
}

/** What happens outside the app: the platform certifies the company, which has its signings approved from now on. */
async function setUpAtTheConsole({ page, store }: App) {
  await page.request.get(new URL(store.outbox.at(-1)!.decision!, page.url()).href)
  const { tenantId, empId } = store.accounts.employees.at(-1)!
  store.approvalRules.add({
    id: store.newId(),
    tenantId,
    roleIds: ['administrator'],
    scenes: [AuditScene.tenantContract],
    steps: [{ type: NodeType.anyOne, approverIds: [empId] }],
    copyToIds: [],
  })
}

const tenantPays = async ({ screen }: App) =>
  pressOnPage((await screen.locator('[data-link]').getAttribute('data-link'))!, 'pay')

async function payAtCashier(app: App) {
  const opened = app.page.context().waitForEvent('page')
  await take(app, '确认充值')
  const cashier = await opened
  await cashier.getByRole('button', { name: '确认支付' }).click()
  await expect(cashier.getByText('支付成功')).toBeVisible()
  await cashier.close()
}

/** In days; whatever the date, this leads into another month. */
const MONTH = 31

/** For the back end, the phone and whoever is signed in. */
const pass =
  (days: number) =>
  async ({ page, store }: App) => {
    const ahead = store.now() - Date.now() + days * DAY
    store.now = () => Date.now() + ahead
    for (const session of store.accounts.sessions.values()) session.expires += days * DAY
    await page.clock.setSystemTime(store.now())
  }

const house = (door: number, rent: number) => [
  ...['新增', '整租', '小区地址', '输入小区名称搜索=文鼎', '文鼎苑', '楼栋=8', '单元=2', `门牌号=${door}`],
  ...['所在楼层=5', '总楼层=11', '建筑面积=80', `出租价格=${rent}`, '最多入住人数=3', '保存'],
]
const devices = [...from('分散式房源'), '501', '智能设备']

const story: Record<string, Step[]> = {
  company: [
    ...['注册账号', '请输入手机号=13700000001', enterCode, '请输入密码=abc12345', '注册'],
    ...[
      '请输入负责人姓名=柳青',
      '请输入公寓名称=新居公寓',
      '请输入城市关键字选择城市',
      '输入城市名称=杭州',
      '杭州市',
      '确定',
      '确定创建',
    ],
  ],
  certification: [
    ...[
      ...from('企业钱包'),
      '查看企业认证',
      '去认证',
      '需提供营业执照',
      '法人姓名=柳青',
      '法人身份证号=330106198803152312',
    ],
    ...[
      '营业执照号=91330106MA2B0K7T3X',
      '企业注册地址=文三路478号',
      upload('上传图片'),
      '下一步',
      enterCode,
      '提交认证',
    ],
    setUpAtTheConsole,
  ],
  wallet: [
    ...[...from('企业钱包'), '开通钱包', '身份证号=330106198803152312'],
    ...[
      upload('[aria-label=身份证人像面] button'),
      upload('[aria-label=身份证国徽面] button'),
      '提交',
      enterCode,
      '确定绑定',
    ],
    ...['充值', '请输入充值金额=10000', '微信支付', payAtCashier],
  ],
  houses: [...from('分散式房源'), '我知道了', ...house(501, 3000), ...house(502, 3600)],
  'owner contract': [
    ...[...from('业主合同'), '新增', ...room(501), '业主姓名=钱国栋', '手机号=13712340001'],
    ...['开始日期', '确定', '1年', '月租金=2000', next, '确认保存'],
  ],
  lead: [...from('租客线索'), '新增', '姓名=林小满', '手机号=13711112222', '保存'],
  reservation: [
    ...[card('林小满'), '更多', '预定', '房源地址', '房源编号/房源地址=501', address(501), '定金=500'],
    ...['预计入住日期', '确定', '保存', sees('关闭（我签）')],
  ],
  'tenant contract': [
    ...from('预定管理'),
    card('林小满'),
    '签约',
    '1年',
    '证件号=330102199205083045',
    next,
    '确认保存',
  ],
  approval: [...from('审批中心'), '.summary', '同意', '同意'],
  collection: [
    ...[...from('账单管理'), bill('押金'), '收款', '保存'],
    ...[...from('账单管理'), bill('第1期'), '更多', '收款码', tenantPays],
  ],
  // The tenant moves in with the contract.
  'check-in': [...from('入住管理'), sees(/501室\s*已入住.*林小满/)],
  'lock password': [
    ...[
      ...devices,
      '去绑定',
      ...brand('国民'),
      '账号=shop-7',
      '秘钥=hush-hush',
      '保存',
      '门锁',
      ...freeDevice,
      '确定绑定',
    ],
    ...['品牌：国民', '授权', '授权类型', '入住', '确定授权', sees(/授权结果\D+\d{6}/)],
  ],
  'meter recharge': [
    ...[...devices, '电表', '去绑定', ...brand('超仪'), '应用ID=shop-7', '应用秘钥=hush-hush', '保存'],
    ...['电表', ...freeDevice, '电费单价=0.8', '确定绑定'],
    ...['供电中', '调整付费模式', '付费模式', '预付费', '确定', '切换并断电', '返回查看'],
    ...[
      '充值电量',
      '充值金额=100',
      sees('125'),
      '[role=switch]',
      '.form-field:has-text("已收款") [role=switch]',
      '确定',
    ],
    ...['确定充值', sees('查看账单')],
  ],
  repair: [
    ...[...from('分散式房源'), '501', '租后服务', '添加维修工单', '报修地址', '.sheet >> text=13711112222'],
    ...['上门日期', '确定', '上门时间段', '13:00 - 18:00', '维修物件类型', '确定', write('水龙头漏水'), '保存'],
    ...['待处理', '完成', write('更换阀芯'), '添加费用', '承担方', '.sheet >> text=租客', '费用科目', '维修费', '确认'],
    ...['金额=85.5', '费用周期', '确定', '保存', '保存', '验收', '保存', sees('已完结')],
  ],
  month: [pass(MONTH)],
  'room change': [
    ...[...from('租客合同'), card('林小满'), '换房', '[aria-pressed]:not([role=tab])', '确定'],
    ...[...room(502), next, next, '确认换房', '关闭'],
  ],
  quit: [
    ...[...from('租客合同'), card('502'), '退租', '继续退租', '退租并结账', '违约退', '账单处理方式', '申请付款'],
    ...[
      '收款账户',
      '收款账号=6222021202001234567',
      '支行名称',
      '如:软件园支行=西湖支行',
      '确定',
      next,
      '提交',
      sees('退租还原'),
    ],
  ],
  refund: [
    ...[...from('付款申请'), address(502), '线上代付', '确认发起代付', '查看代付详情'],
    ...['付款', enterCode, '确认付款', sees('已付款')],
  ],
  "owner's rent": [...from('账单管理'), '待付', bill('第1期'), '付款', '保存'],
}

test.use({ reducedMotion: 'reduce' })

test('a new company lets a flat from the first lead to the last refund, and its books agree', async ({ app }) => {
  test.setTimeout(600_000)
  const { page, screen, store } = app
  const { refusals, settled } = watchRequests(page)
  async function walk(...steps: Step[]) {
    for (const step of steps) {
      await take(app, step)
      await settled()
    }
  }
  for (const [chapter, steps] of Object.entries(story)) await test.step(chapter, () => walk(...steps))
  expect(refusals).toEqual([])

  // A month in one flat and a day in the other, the repair, the power, and a month's rent for the breach. All else has gone back.
  const rentOf = (days: number, quarter: number, begin: number) =>
    Math.round((quarter * days) / (daysBetween(begin, getEndTimeByQuickMonth(begin, 3)) + 1))
  const [meter] = store.meters.all().slice(-1)
  const power = sumOf(store.meterDays.by('meter', meter!.id), day => day.charged?.money ?? 0)
  const rents =
    rentOf(MONTH + 1, 900_000, addDays(today(store), -MONTH)) + rentOf(1, 1_080_000, addDays(today(store), 1))
  const kept = rents + 8550 + power + 360_000
  const refund = 50_000 + 250_000 + 900_000 + 10_000 - kept
  const payoutFee = 200
  const balance = formatMoney(kept - 600_000)

  await walk(...from('分散式房源'), sees(/2\s*全部\s*2\s*空置/))
  await walk(...from('账单管理'), sees(/待收\s*0\.00/), '待付', sees('-20,000.00'))
  await walk(...from('收支流水'))
  await expect(screen.locator('.figures dd').last()).toHaveText(balance)
  await walk(...from('企业钱包'))
  await expect(screen.locator('.total')).toContainText(formatMoney(1_000_000 + 900_000 - refund - payoutFee))
  await walk(at('index/home'))
  const cashFlow = screen.locator('[data-card][aria-label=实际收支]')
  await cashFlow.scrollIntoViewIfNeeded()
  // What has come in came a month ago.
  await expect(cashFlow).toContainText(formatAmountUnit(-refund - 600_000).value)

  // The next tenant finds nothing of the last one: no key, no money on the meter, no bill.
  await walk(pass(1), ...from('分散式房源'), '501', '签约', '姓名=周新客', '手机号=13722223333')
  await walk('证件号=330102199205083045', '开始日期', '确定', '1年', next, '确认保存')
  const bills = store.bills.by('source', store.tenantContracts.all().at(-1)!.id)
  const subjects = new Set(bills.flatMap(({ lines }) => lines.map(({ subjectName }) => subjectName)))
  expect([[...subjects], meter!.balance]).toEqual([['房屋押金', '租金'], 0])
  await walk(...devices, '品牌：国民', sees(/林小满[^]*已过期/))
})
