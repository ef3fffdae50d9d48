/*
 * Builds the table of ways to the screens for approvals, leads, work orders, messages, marketing
 * and others of the office, along with sign-in and payment by scanning. Queries are made from
 * sample records at once. What depends on the course of a walk, such as a code in the outbox or an
 * approval that has yet to be submitted, is worked out inside a step when that step runs. These
 * late steps mostly end in a call of take with the text they have found. The order within a walk
 * matters, because later steps read what earlier ones have caused.
 */
import { AuditScene } from '@/areas/approvals/codes'
import { ReceiptStatus } from '@/areas/bills/codes'
import { formatDate } from '@/core/date'
import { hashPassword } from '../../backend/areas/accounts/passwords'
import { submitForApproval } from '../../backend/areas/approvals/actions'
import { linkInto } from '../../backend/areas/approvals/links'
import { sampleEmployee } from '../../backend/areas/approvals/seed'
import { ownerSigningScene } from '../../backend/areas/ownerContracts/saving'
import { receiptScene } from '../../backend/areas/payments/receipts'
import type { Store } from '../../backend/store'
import type { App } from '../app'
import { take } from './look'
import { first, type Samples } from './samples'
import { at, type Step, type Stop, type Ways } from './way'

/**
 * The sample records are looked up during this call, so a missing one throws here and not in the
 * middle of a walk.
 */
export function officeWays(store: Store, { approval, house }: Samples): Ways {
  // An approval with status 1, shared by the screens that turn it down, comment on it or open it
  // through a link.
  const running = first(store.approvals, ({ status }) => status === 1)
  // Both a finisher and a closing time are required, because the ranking query below takes the
  // employee from the one and the month from the other. The formatted date is cut to seven
  // characters and gets "-01", which makes the period begin on the first of that month.
  const repaired = first(
    store.workOrders,
    ({ kind, completion, closedAt }) => kind === 'repair' && completion?.finisherId && closedAt,
  )
  /** For the kinds of approval that the seeds have none of. */
  const handedIn = (stop: Stop, scene: typeof receiptScene, bizId: string) => [
    (app: App) => {
      // Submitted when the walk runs, so building the table leaves the store without these
      // approvals.
      submitForApproval(store, scene, { by: sampleEmployee(store, 'agent'), bizId, lines: [] })
      // A record can have several approvals. The last one is taken as the one just submitted.
      const auditInstanceId = store.approvals.by('record', bizId).at(-1)!.id
      // The address holds the new approval's id, so it can't be written into the walk beforehand.
      // The step builds it and hands it to take itself.
      return take(app, at(stop, { id: bizId, auditInstanceId, bizScene: scene.id }))
    },
  ]
  // One renter's lead serves the detail, closing, sharing, follow-up and assignment screens.
  const lead = first(store.clues, ({ kind }) => kind === 'renter').id
  const talk = first(store.messages.consultations)
  // Finds a work order by kind and status. The result is a query as it stands, and the walks also
  // take its id alone. A pair that no order has makes first throw.
  const order = (kind: string, status: number) => ({
    kind,
    id: first(store.workOrders, order => order.kind === kind && order.status === status).id,
  })
  // A step for a question that may or may not come up.
  const agreeToCamera = async ({ page }: App) => {
    const agree = page.getByRole('button', { name: '继续' })
    // isVisible answers at once and doesn't wait, so a walk in which no such button shows simply
    // goes on.
    if (await agree.isVisible()) await agree.click()
  }
  // Starts at the home page, so it stands alone or follows another walk, as in
  // mine/confirmPayment. The code may be a string, or a function where it isn't known until then.
  const scan = (code: Step) => [at('index/home'), '扫码', agreeToCamera, code, '确定']
  const typed = (code: string) => `输入二维码或条形码的内容=${code}`
  // Plays the part of the console that shows the code to be scanned: it asks the back end to start
  // a sign-in and types the text from the reply. Done within the step, so the code is fresh when
  // it is used.
  const typeConsoleCode = async (app: App) => {
    const reply = await app.page.request.post(`${store.origin}/gateway/isc/console/start_sign_in`)
    const { data } = (await reply.json()) as { data: { text: string } }
    await take(app, typed(data.text))
  }
  // Searches the whole outbox and gives the first group of the latest message that matches.
  // Messages that don't match drop out through the empty array, so a later one of another kind
  // does no harm. With no match at all the result is undefined.
  const lastSent = (pattern: RegExp) => store.outbox.flatMap(({ text }) => pattern.exec(text)?.[1] ?? []).at(-1)
  // Goes first in its walk, so the account has a safe password before the payment begins. Only the
  // hash is stored.
  const setSafePassword = () => (store.accounts.accounts[0]!.safePassword = hashPassword('246810'))
  // Ends by asking for the code. The scan that follows then finds the WA_ text in the outbox.
  const withdrawal = [at('wallet/withdrawPre', { id: 'w-shanghai' }), '可提现=100', '下一步', '获取验证码']
  // A function, because the outbox must be read after the withdrawal steps and not while the table
  // is built.
  const typeWithdrawalCode = (app: App) => take(app, typed(lastSent(/(WA_\w+)/)!))
  const typeSmsCode = (app: App) => take(app, `请输入验证码=${lastSent(/验证码 (\d{6})/)}`)
  // Answers the next request for the app's configuration itself, and so must come before the home
  // page is opened. With times set to 1, later requests reach the back end again.
  const announceUpdate = ({ page }: App) =>
    page.route('**/get_app_config', route => route.fulfill({ json: { code: '200', data: { appVersion } } }), {
      times: 1,
    })
  const appVersion = { versionCode: 9999, title: '发现新版本', subtitle: '修复了已知问题' }
  // For approve/partner, only what follows "q=" in the link is kept, because at writes an address
  // of its own around it.
  return {
    'approve/partner': [at('approve/partner', { q: linkInto(store, running, 'e138001').split('q=')[1]! }), '返回'],
    'dashboard/addCustomIndicatorCard': [at('dashboard/configureDashboard'), '自定义(0)', '添加自定义指标卡'],
    'login/grantwebqrcodelogin': scan(typeConsoleCode),
    'mine/confirmPayment': [
      setSafePassword,
      ...withdrawal,
      ...scan(typeWithdrawalCode),
      '获取验证码',
      typeSmsCode,
      '确定',
    ],
    'mine/walletScanAuth': scan(typed('WA_AUTHORIZE_SCAN_REG_1')),
    'mine/description': { apartmentName: '青禾公寓', authCode: '26800138' },
    'register/search': [at('register/addRegister'), '运营覆盖城市'],
    'index/upgrade-popup': [announceUpdate, at('index/home')],
    'plugin/webView': { url: `${store.origin}/gateway/`, isDirect: 1 },

    'approve/search': [
      at('approve/search', { listType: 1 }),
      '标题/内容=方圆',
      ({ page }) => page.keyboard.press('Enter'),
    ],
    'approve/operating': { type: 'turnDown', id: running.id, bizScene: running.scene },
    'approve/comment': { id: running.id },
    'approve/tenantDetail': approval(AuditScene.tenantContract),
    'approve/ownerDetail': handedIn('approve/ownerDetail', ownerSigningScene, first(store.ownerContracts).id),
    'approve/checkInDetail': approval(AuditScene.checkIn),
    'approve/houseBookDetail': approval(AuditScene.reservation),
    'approve/billDetail': approval(AuditScene.billFlow),
    'approve/billDetailNew': approval(AuditScene.paymentApply),
    'approve/recordDetail': approval(AuditScene.invoice),
    'approve/receiptDetail': handedIn(
      'approve/receiptDetail',
      receiptScene,
      first(store.receipts, ({ status }) => status === ReceiptStatus.pending).id,
    ),
    'approve/reimbursementDetail': approval(AuditScene.reimbursement),
    'approve/priceAdjustmentDetail': approval(AuditScene.priceAdjustment),
    'approve/distribution': approval(AuditScene.distribution),
    'approve/couponDetail': approval(AuditScene.coupon),

    'source/detail': { id: lead },
    'source/ownerDetail': { id: first(store.clues, ({ kind }) => kind === 'owner').id },
    'source/onlineResDetail': { id: first(store.enquiries, ({ kind }) => kind === 'online').id },
    'source/delegateDetail': { id: first(store.enquiries, ({ kind }) => kind === 'delegate').id },
    'source/closesource/index': { id: lead, status: 3 },
    'source/shareList/index': { id: lead },
    'source/follow-box/followUp': { sourceId: lead },
    'source/follow-box/remindUp': { sourceId: lead },
    'source/appoint': { type: 'renter', id: lead },
    'source/assigned/assigned': { type: 'renter', id: lead },
    'coupon/couponDetail': { id: first(store.couponIssues).id },
    'coupon/couponList': [at('coupon/index'), '发券'],
    'marketing/houseDropOffList': { ...house, houseId: first(store.listings).roomId },
    'marketing/detail': { id: first(store.equityEntries).id, equityType: 1 },
    'marketing/declarationRecordDetail': { id: first(store.equityAppeals).id },
    'marketing/addAbnormal': [at('marketing/declarationRecord'), '[aria-label="新增"]'],

    // In the first days of a month its ranking is empty.
    'dataAnalysis/workOrderRankDetail': {
      employeeId: repaired.completion!.finisherId!,
      titleName: '朱师傅工单业绩详情',
      beginTime: `${formatDate(repaired.closedAt).slice(0, 7)}-01`,
    },
    'exitTarget/detail': { listType: 1 },
    'exitTarget/inOutRoomTargetSet': { customerNature: 1, monthOffset: 0 },
    'exitTarget/inOutRoomTargetView': { customerNature: 1, monthOffset: 0 },

    'message/noticeDetail': { id: first(store.messages.notices).id },
    'message/tamsinRentConsultChat': { id: talk.id, userId: talk.userId },
    'addressBook/addressInfo': { id: 'e138002' },
    'bulletin/detail': { id: first(store.bulletins).id },
    'knowledge/detail': { id: first(store.knowledge.articles).id },
    'problem/detail': { id: first(store.feedbacks).id },
    'todoShare/pendingDetails': { id: first(store.todos).id },
    'todoShare/assigned': [at('todoShare/list'), '更多操作', '共享'],

    'workorder/list': { kind: 'repair' },
    'workorder/detail': order('repair', 1),
    'workorder/add': { kind: 'repair' },
    'workorder/assignment': [at('workorder/detail', order('repair', 1)), '派单'],
    'workorder/completeClean': order('repair', 2),
    'workorder/acceptance': order('universal', 3),
    'workorder/evaluationIng': order('universal', 3),
    'workorder/houseAddress': [at('workorder/houseAddress', { kind: 'repair' }), '房源编号=文鼎苑'],
    'workorder/followBox': { followUpId: order('repair', 1).id, followUpType: 'repair' },
    'workorder/contractInfo': [at('workorder/detail', order('repair', 1)), '租客合同'],
    'workorder/distribution/goodsDeployment': {
      addConfId: first(store.goods.records, ({ place }) => place.warehouseId).details.goodsId,
    },
  }
}
