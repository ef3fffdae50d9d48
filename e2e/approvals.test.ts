/*
 * Follows approvals through the app from submission to decision, with the submitter and the
 * approvers signing in by turns. Presses go through the page, while the back end's own functions
 * submit or end approvals where another person's step would only be a detour. Outcomes are read
 * both on the screen and in the test's store. Several tests alter a reply on its way to the page,
 * to show that the app copes with gateways that say less or something else.
 */
import type { Page } from '@playwright/test'
import { AuditPlatform, AuditScene, AuditStatus } from '../src/areas/approvals/codes'
import { ClaimStatus } from '../src/areas/payments/codes'
import { end, submitForApproval } from '../backend/areas/approvals/actions'
import { sampleEmployee } from '../backend/areas/approvals/seed'
import { approvalOf, isRunning } from '../backend/areas/approvals/state'
import { claimScene, claimStatus, summaryOfClaim } from '../backend/areas/payments/claims'
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { checkInScene } from '../backend/areas/checkIns/approvals'
import { signingScene } from '../backend/areas/tenantContracts/approvals'
import { ADMINISTRATOR, AGENT, BOOKKEEPER, expect, test, told, type App } from './app'

const CENTRE = 'pages/approve/index'
/**
 * The last match is taken because a sheet over a screen often repeats its button: the first 同意
 * opens the sheet, the second, later in the document, sends the decision.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last()
/**
 * Looked up anew at each use, so a row kept in a constant follows the list when it reloads.
 */
const rowWith = ({ screen }: App, text: string) => screen.locator('.summary', { hasText: text })

/**
 * The stored session has to be cleared before the page is loaded again; otherwise the login form
 * that `signIn` fills in would not appear.
 */
async function switchTo({ page, signIn, visit }: App, phone: string) {
  await page.evaluate(() => localStorage.clear())
  await visit('')
  await signIn(phone)
}

test("the agent's price holds only after the last approval", async ({ app }) => {
  const { page, screen, store, signIn, visit } = app
  const room = store.houses.rooms.get('h1')!
  // Kept to prove later that the first of two approvals leaves the price alone.
  const before = room.price
  await signIn(AGENT)
  await visit('pages/house/index/whole?houseId=h1')
  await button(page, '修改单价').click()
  await screen.locator('.van-field', { hasText: '新房源单价' }).locator('input').fill('3456')
  await button(page, '确定').click()
  await told(page, '调价申请已提交，审批通过后生效')

  await switchTo(app, ADMINISTRATOR)
  await screen.getByText('审批中心').first().click()
  await rowWith(app, '3456元/月').click()
  await button(page, '更多').click()
  await button(page, '评论').click()
  // The markup has to come out as plain text. The @ at the end opens the search for a colleague.
  await screen.locator('textarea').fill('<img src=x onerror=alert(1)>请@')
  await screen.getByPlaceholder('搜索姓名/电话').fill('唐宁')
  await screen.getByRole('button', { name: /唐宁/ }).click()
  // Choosing a colleague must give the focus back, since the next keys are sent to whatever has
  // it.
  await expect(screen.locator('textarea')).toBeFocused()
  await page.keyboard.type('核实')
  await button(page, '发送').click()
  // The app adds the chosen name and a space: 请@ becomes 请@唐宁 , and the typed 核实 follows.
  await expect(screen.locator('.comment')).toContainText('<img src=x onerror=alert(1)>请@唐宁 核实')
  await expect(screen.locator('.mention')).toHaveText('@唐宁')
  await screen.locator('.comment').getByRole('button', { name: '撤销' }).click()
  await expect(screen.locator('.comment')).toContainText('撤回评论')

  await button(page, '加签').click()
  await screen.getByText('审批人员').click()
  await screen.getByPlaceholder('输入姓名/电话回车检索').fill('唐宁')
  await screen.getByRole('checkbox', { name: /唐宁/ }).click()
  await button(page, '确定').click()
  await screen.getByPlaceholder('请输入加签意见').fill('请财务确认')
  // The picker has a 确定 of its own, so it must be gone before that name is pressed again.
  await expect(screen.getByText('选择审批人员', { exact: true })).toBeHidden()
  await button(page, '确定').click()
  await expect(screen.getByText('(待审批)')).toBeVisible()
  await button(page, '同意').click()
  await screen.getByPlaceholder('请输入审批意见').fill('可以')
  await button(page, '同意').click()
  // The added approver comes next, so the administrator's consent doesn't end the approval and the
  // price still stands as it was.
  await expect(screen.getByText('等待唐宁审批')).toBeVisible()
  expect(room.price).toBe(before)
  await button(page, '返回').click()
  // A neighbouring row in sight shows that the list has loaded; without it, the missing row below
  // would prove nothing.
  await expect(rowWith(app, '重新装修')).toBeVisible()
  await expect(rowWith(app, '3456元/月')).toHaveCount(0)

  await switchTo(app, BOOKKEEPER)
  await visit(CENTRE)
  // Some gateways say no more than that it is done.
  await page.route('**/wf/operation/audit', async route => {
    // The decision does reach the back end, but the page gets a reply without details and must
    // still take the row off its list.
    await route.fetch()
    await route.fulfill({ json: { code: 200, data: {} } })
  })
  await rowWith(app, '3456元/月').getByRole('button', { name: '通过' }).click()
  await button(page, '同意').click()
  await expect(screen.getByText('暂无待审批的申请')).toBeVisible()
  // The store counts in hundredths: 3456 as typed becomes 3456 × 100 = 345,600.
  expect(room.price).toBe(345_600)
})

test('a rejection needs its reason, and the resubmission is offered once', async ({ app }) => {
  const { page, screen, store, signIn, visit } = app
  const contract = currentContract(store, 'h9')!
  // Takes what follows the full-width colon in the summary's second line, which tells this
  // contract's row from the others.
  const tenant = approvalOf(store, contract.id)!.lines[1]!.split('：')[1]!
  await signIn()
  await visit(CENTRE)
  await rowWith(app, tenant).getByRole('button', { name: '驳回' }).click()
  await expect(screen.getByText('发起人： 方圆')).toBeVisible()
  // Without a reason nothing is sent: the message appears and the sheet stays open for the text.
  await button(page, '驳回').click()
  await told(page, '请输入驳回原因')
  await screen.getByPlaceholder('请输入驳回原因').fill('押金不足')
  await button(page, '驳回').click()
  await expect(rowWith(app, tenant)).toHaveCount(0)

  await switchTo(app, AGENT)
  await visit(CENTRE)
  await screen.getByRole('tab', { name: '我发起的' }).click()
  const offer = rowWith(app, tenant).getByRole('button', { name: '重新提交' })
  await expect(offer).toBeVisible()
  const { lines } = approvalOf(store, contract.id)!
  // Submitted again behind the page's back for the same contract, so that two approvals share one
  // `bizId`. The refused one has had its resubmission and the new one is running, so neither row
  // may offer another.
  submitForApproval(store, signingScene, { by: sampleEmployee(store, 'agent'), bizId: contract.id, lines })
  await visit(CENTRE)
  await screen.getByRole('tab', { name: '我发起的' }).click()
  await expect(rowWith(app, tenant)).toHaveCount(2)
  await expect(offer).toHaveCount(0)
})

test('a resubmission that was given up is still offered after another claim was applied for again', async ({ app }) => {
  const { page, screen, store } = app
  const by = sampleEmployee(store, 'agent')
  const { empId } = by
  // Changes the stored claim in place and returns it, so the agent owns the very record that the
  // back end works with.
  const claimThat = (status: ClaimStatus) =>
    Object.assign(
      store.claims.all().find(claim => claimStatus(store, claim) === status)!,
      { empId, applicantId: empId },
    )
  // Both are picked before any status changes. Once the first has been rejected below, a search
  // for a refused claim could find that one again.
  const [open, refused] = [claimThat(ClaimStatus.pending), claimThat(ClaimStatus.refused)]
  submitForApproval(store, claimScene, { by, bizId: open.id, lines: ['报销：打车费'] })
  end(store, approvalOf(store, open.id)!, AuditStatus.rejected)
  await app.signIn(AGENT)
  await app.visit(CENTRE)
  await screen.getByRole('tab', { name: '我发起的' }).click()
  const offer = rowWith(app, '打车费').getByRole('button', { name: '重新提交' })
  // Opens the form and leaves it without submitting, which must not use up the offer.
  await offer.click()
  await expect(button(page, '提交')).toBeVisible()
  await button(page, '返回').click()
  await expect(offer).toBeVisible()
  // Opened over the running app and not by a fresh load, so anything the app remembers of the
  // abandoned form is still there when the other claim is submitted.
  await app.follow(`pages/reimbursement/reimbursementDetail?id=${refused.id}`)
  await button(page, '重新申请报销').click()
  await button(page, '提交').click()
  await expect(screen.getByRole('heading', { name: '报销详情' })).toBeVisible()
  expect(claimStatus(store, refused)).toBe(ClaimStatus.pending)
  // The submission belonged to the second claim, so the first one's approval must not be marked.
  // The field may be false or absent.
  expect(approvalOf(store, open.id)!.isResubmitted).toBeFalsy()
})

test('a claim that is deleted from its approval leaves no empty screen behind', async ({ app }) => {
  const { page, screen, store } = app
  const claim = store.claims.all().find(one => claimStatus(store, one) === ClaimStatus.refused)!
  await app.signIn()
  await app.visit(CENTRE)
  // The centre stays open underneath, as the screen to return to when the claim is gone.
  await app.follow(`pages/approve/reimbursementDetail?id=${claim.id}`)
  // The order matters: the claim is voided first and then deleted. Each step asks in a dialog
  // whose button has the same name, hence the search within the dialog.
  for (const action of ['作废', '删除']) {
    await button(page, action).click()
    await page.getByRole('dialog').getByRole('button', { name: action }).click()
  }
  await expect(screen.getByRole('heading', { name: '审批中心' })).toBeVisible()
})

test('what was found and decided on by a search leaves the list behind it', async ({ app }) => {
  const { page, screen } = app
  await app.signIn()
  await app.visit(CENTRE)
  await expect(rowWith(app, '重新装修')).toBeVisible()
  await button(page, '搜索').click()
  await screen.getByPlaceholder('标题/内容').fill('重新装修')
  // The heading opens the detail, while the row's buttons act on the approval directly.
  await rowWith(app, '重新装修').getByRole('heading').click()
  await button(page, '同意').click()
  await expect(screen.getByPlaceholder('请输入审批意见')).toBeVisible()
  await button(page, '同意').click()
  await told(page, '操作成功')
  await button(page, '返回').click()
  // The search was made before the decision, so its result must be brought up to date on the way
  // back, just as the centre's list below it.
  await expect(screen.getByText('没有找到相关审批')).toBeVisible()
  await button(page, '返回').click()
  await expect(screen.getByRole('heading', { name: '审批中心' })).toBeVisible()
  await expect(rowWith(app, '重新装修')).toHaveCount(0)
})

test('a copy of a work order is read once its order was looked at', async ({ app }) => {
  const { page, screen, store } = app
  // Empties the lists of copies in place, leaving the cleaning orders as the ones that can show
  // among the copies.
  for (const { scene, copies } of store.approvals.all()) if (scene !== AuditScene.clean) copies.length = 0
  await app.signIn(BOOKKEEPER)
  await app.visit(`${CENTRE}?listType=4`)
  const copy = rowWith(app, '保洁')
  await copy.click()
  await expect(screen.getByText('跟进记录')).toBeVisible()
  await button(page, '返回').click()
  await expect(screen.getByRole('heading', { name: '审批中心' })).toBeVisible()
  // Looking at the order counts as reading the copy, which then leaves this list.
  await expect(copy).toHaveCount(0)
})

test('somebody else was quicker, and the detail shows it', async ({ app }) => {
  const { page, screen } = app
  await app.signIn()
  await page.route('**/wf/operation/audit', async route => {
    // The same decision is sent twice. The first one ends the approval, and the page is given the
    // reply to the second, as if a colleague had just been faster.
    await route.fetch()
    await route.fulfill({ response: await route.fetch() })
  })
  await app.visit(CENTRE)
  await rowWith(app, '重新装修').getByRole('heading').click()
  await button(page, '同意').click()
  await expect(screen.getByPlaceholder('请输入审批意见')).toBeVisible()
  await button(page, '同意').click()
  await told(page, '该审批已结束')
  // The sheet has to close and the detail to load again, since the approval now has a result that
  // the page didn't know.
  await expect(screen.getByPlaceholder('请输入审批意见')).toHaveCount(0)
  await expect(screen.getByText('审批通过', { exact: true }).first()).toBeVisible()
})

test('the approval of a check-in is found by its record, and tells what was refused before', async ({ app }) => {
  const { page, screen, store } = app
  const { bizId } = store.approvals
    .all()
    .find(({ scene, status }) => scene === AuditScene.checkIn && status === AuditStatus.rejected)!
  // The record now has a refused approval and a running one, so the detail must offer the decision
  // on the new one and still list the old one as history.
  submitForApproval(store, checkInScene, { by: sampleEmployee(store, 'agent'), bizId, lines: [] })
  // Not every gateway says there what the viewer has to do with it.
  await page.route('**/wf/operation/list_biz_audit_instance', async route => {
    const reply = await (await route.fetch()).text()
    // Renaming the field has the same effect as leaving it out: the app finds nothing under the
    // name it knows.
    await route.fulfill({ contentType: 'application/json', body: reply.replaceAll('auditRelationType', 'other') })
  })
  await app.signIn()
  // The address names the record and its scene but no approval, which the app has to look up by
  // these two.
  await app.visit(`pages/approve/checkInDetail?id=${bizId}&bizScene=${AuditScene.checkIn}`)
  await expect(button(page, '同意')).toBeVisible()
  await screen.getByText('审批记录', { exact: true }).click()
  await screen.getByText('历史审批').click()
  await expect(screen.locator('article', { hasText: '展开详情' })).toContainText('审批驳回')
})

/** What some gateways send otherwise than the one here. */
const others: [which: string, path: string, change: (data: Record<string, unknown>) => object][] = [
  ['runs on an outside platform', 'house_check_in/view', data => ({ ...data, auditPlatform: AuditPlatform.outside })],
  [
    'already stands among the past ones',
    'wf/operation/list_biz_audit_instance',
    ({ pendingAuditInstanceList }) => ({ historyAuditInstanceList: pendingAuditInstanceList }),
  ],
]
// Makes one test of each entry. The first changes the platform in the record's own view; the
// second hands over the pending approvals as past ones and leaves the pending list out.
for (const [which, path, change] of others) {
  test(`a refused approval that ${which} can be submitted again`, async ({ app }) => {
    const { page, store } = app
    const { bizId } = store.approvals
      .all()
      .find(({ scene, status }) => scene === AuditScene.checkIn && status === AuditStatus.rejected)!
    await page.route(`**/${path}`, async route => {
      const reply = (await (await route.fetch()).json()) as { data: Record<string, unknown> }
      // Code and message stay as the back end sent them; `data` alone is exchanged.
      await route.fulfill({ json: { ...reply, data: change(reply.data) } })
    })
    await app.signIn(AGENT)
    await app.visit(`pages/checkin/detail?id=${bizId}`)
    await expect(button(page, '重新提交')).toBeVisible()
  })
}

test('a refused check-in that has passed since is not submitted again, even if nobody marked it', async ({ app }) => {
  const { page, store } = app
  const refused = store.approvals
    .all()
    .find(({ scene, status }) => scene === AuditScene.checkIn && status === AuditStatus.rejected)!
  const { id: auditInstanceId, bizId } = refused
  // Gives the same record a second approval that passes, so the refused one is no longer the
  // latest word.
  submitForApproval(store, checkInScene, { by: sampleEmployee(store, 'agent'), bizId, lines: [] })
  end(store, approvalOf(store, bizId)!, AuditStatus.passed)
  // Takes the mark off again, and the empty reply below withholds the list of approvals, so
  // neither can tell the app that the refusal is settled.
  refused.isResubmitted = false
  await page.route('**/wf/operation/list_biz_audit_instance', route =>
    route.fulfill({ json: { code: '200', data: {} } }),
  )
  await app.signIn(AGENT)
  await app.visit(`pages/approve/checkInDetail?id=${bizId}&auditInstanceId=${auditInstanceId}`)
  // Waits for the buttons to be there, as the absence of one means nothing on a screen that is
  // still loading.
  await expect(button(page, '评论')).toBeVisible()
  await expect(button(page, '重新提交')).toHaveCount(0)
})

test('the submitter urges and withdraws', async ({ app }) => {
  const { page, store, signIn, visit } = app
  await signIn(AGENT)
  await visit(`${CENTRE}?listType=3`)
  await rowWith(app, '重新装修').getByRole('button', { name: '催办' }).click()
  await button(page, '确定').click()
  await told(page, '催办成功')
  expect(store.outbox.at(-1)?.text).toContain('仍在等待您的审批')

  // A refusal under a code of success: the app has to go by `successFlag` and show the message.
  const refusal = { code: '200', msg: '已有审批人处理，不可撤销', data: { successFlag: 0 } }
  store.faults.add({ path: '/app2b/wf/operation/revoke', times: 1, reply: refusal })
  await rowWith(app, '重新装修').getByRole('button', { name: '撤销' }).click()
  await app.agree()
  await told(page, '已有审批人处理，不可撤销')
  // The question is still open after the refusal and has to be closed to reach the row again.
  await page.getByRole('button', { name: '取消' }).click()

  await rowWith(app, '重新装修').getByRole('heading').click()
  await expect(page).toHaveURL(/priceAdjustmentDetail/)
  await expect(app.screen.getByText('申请时间')).toBeVisible()
  // The fault was good for one reply, so this second attempt, from the detail, is really carried
  // out.
  await button(page, '撤销').click()
  await app.agree()
  await expect(rowWith(app, '审批中').first()).toBeVisible()
  await expect(rowWith(app, '重新装修')).toHaveCount(0)
})

test('three are decided together, and none that a filter has hidden', async ({ app }) => {
  const { page, screen, store, signIn, visit } = app
  // A function, so that it reads the store anew at each call; `hidden` keeps the state from before
  // the decisions.
  const running = () => store.approvals.all().filter(({ status }) => status === AuditStatus.running)
  const hidden = running().filter(({ scene }) => scene !== AuditScene.priceAdjustment)
  await signIn()
  await visit(CENTRE)
  await button(page, '批量').click()
  await button(page, '批量同意').click()
  await told(page, '至少选择一条记录')
  // Everything is selected before the filter is set. The selection must then shrink to the three
  // rows in view, or the hidden ones would be approved along with them.
  await button(page, '全选').click()
  await button(page, '审批类型').click()
  await screen.getByText('调价审批', { exact: true }).click()
  await expect(screen.getByText('已选3条')).toBeVisible()
  await button(page, '批量同意').click()
  await screen.locator('textarea').fill('同意调价')
  // Closing the sheet must not lose the opinion: it is there again when the sheet opens for the
  // second time.
  await page.getByRole('button', { name: '关闭' }).last().click()
  await expect(screen.locator('textarea')).toHaveCount(0)
  await button(page, '批量同意').click()
  await expect(screen.locator('textarea')).toHaveValue('同意调价')
  await button(page, '确认通过').click()
  await expect(screen.getByText('暂无待审批的申请')).toBeVisible()
  // What still runs must be exactly what the filter had hidden, no fewer and no more.
  expect(running()).toEqual(hidden)
})

test('nobody approves another amount than they have read', async ({ app }) => {
  const { page, screen, store, signIn, visit } = app
  const approval = store.approvals.all().find(one => one.scene === AuditScene.reimbursement && isRunning(one))!
  const claim = store.claims.get(approval.bizId)!
  approval.createTime = store.now()
  const row = rowWith(app, '报销金额')
  /** What a co-approver does meanwhile. */
  function correct(money: number) {
    // The claim changes first, because the approval's summary is worked out from it.
    claim.lines = [{ ...claim.lines[0]!, money }]
    approval.lines = summaryOfClaim(store, claim)
  }
  await signIn()
  await visit(CENTRE)
  await expect(row).toBeVisible()
  await row.getByRole('heading').click()
  await expect(button(page, '同意')).toBeVisible()
  // A reply that was just read is kept for a moment.
  await page.waitForTimeout(1600)
  correct(345_600)
  // The first press finds the new amount, 345,600 hundredths or 3,456, and shows it instead of
  // asking for an opinion. The second press matches what is on the screen and opens the sheet.
  await button(page, '同意').click()
  await told(page, '金额已有变化，请核对后再审批')
  await expect(screen.getByText('3,456').first()).toBeVisible()
  await button(page, '同意').click()
  await expect(screen.getByPlaceholder('请输入审批意见')).toBeVisible()
})
