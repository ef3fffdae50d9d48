/*
 * Runs whatever a user picks from the menu of a check-in, by looking the operation up in one table
 * of actions. Actions that could be refused ask the back end first, then the user, and send the
 * change only from the dialog's submit. Each request's outcome is reduced to a boolean that closes
 * the chain: dialog, event, caller. Check-out and room change share their preliminary checks and
 * go on to pages; a check-out on the day of registration may turn into voiding instead.
 */
import { performHere } from '@/areas/approvals/flows/perform'
import { menuActions } from '@/areas/approvals/flows/useApproval'
import type { ApprovalOperation } from '@/areas/approvals/rules/audit'
import { checkContractCanBreak, voidTenantContract } from '@/areas/tenantContracts/api/contracts'
import { VOID_SUBMITTED } from '@/areas/tenantContracts/flows/voidContract'
import { lazy } from '@/components/common/lazy'
import { confirm, notice, openPopup, type MessageOptions } from '@/components/overlay/dialogs'
import { formatDate, getNowDay } from '@/core/date'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'
import {
  checkInOperationCheck,
  checkUndoCheckOut,
  deleteCheckIn,
  openSmartDeviceAccounts,
  sendEvaluationInvite,
  setCheckInDeduction,
  undoCheckOut,
  viewCheckIn,
  voidCheckIn,
  type CheckInEntry,
} from '../api'
import { CheckInStep, Deduction, SHORT_RENT, undoObstacleTexts } from '../codes'
import type { CheckInOperation } from '../rules/menu'
import { contactOf, extensionOf, isOfContract } from '../rules/record'
import { inviteToConfirm, inviteToSign } from './invitations'

const ExtendPopup = lazy(() => import('../components/ExtendPopup.vue'))
const SameDayPopup = lazy(() => import('../components/SameDayPopup.vue'))

/**
 * Joins all values of `contactOf` in the order of their keys, so a field added there would show up
 * in each of these questions.
 */
const personOf = (stay: CheckInEntry) => Object.values(contactOf(stay)).join('/')

/**
 * Shows `done` on success only, and tells the dialog by its result whether the change went
 * through.
 */
async function succeeds(request: Promise<Envelope<unknown>>, done = '操作成功'): Promise<boolean> {
  const reply = await okReply(request)
  if (reply) toast(done)
  return reply !== undefined
}

/**
 * `question` is spread after the defaults and may replace them, but `submit` comes last and can't
 * be overridden.
 */
const confirmAndSend = (question: MessageOptions, send: () => Promise<Envelope<unknown>>, done?: string) =>
  confirm({ icon: 'warning', confirmText: '确定', ...question, submit: () => succeeds(send(), done) })

/**
 * Returns false so that a check can end with it in a single expression.
 */
function refuse(reason: string): false {
  toast(reason)
  return false
}

/**
 * Only an explicit 1 allows the step. Without a reply the answer is false too, and no reason is
 * shown from here.
 */
async function isAllowed({ id }: CheckInEntry, operation: CheckInStep): Promise<boolean> {
  const answer = (await okReply(checkInOperationCheck({ id, operation })))?.data
  return !!answer && (answer.isAllowOperation === 1 || refuse(answer.notAllowReason || '该入住暂不可进行此操作'))
}

/**
 * Goes from the cheapest check to the general one: short-rent stays are refused without a request,
 * a contract is asked about its bills only where the stay has one, and `isAllowed` decides the
 * rest.
 */
async function mayLeave(stay: CheckInEntry, step: '退房' | '换房'): Promise<boolean> {
  if (stay.bizType === SHORT_RENT) return refuse(`当前入住数据由短租订单产生，请于短租模块操作${step}`)
  const isCheckOut = step === '退房'
  const held = isOfContract(stay) ? (await okReply(checkContractCanBreak({ id: stay.contractId! })))?.data : undefined
  if (held?.isCanBreak === 0) {
    const usual = `此合同的账单存在审核中的流水，不允许操作${isCheckOut ? '退租' : step}！请先对该账单流水进行审核！`
    // The back end's own reason is used for a check-out alone; a room change gets the usual text,
    // which names its step.
    return refuse((isCheckOut && held.descirbe) || usual)
  }
  return isAllowed(stay, isCheckOut ? CheckInStep.checkOut : CheckInStep.changeRoom)
}

/**
 * For a stay of a contract it is the whole contract that gets voided, its bills included, hence
 * the different question and request.
 */
async function voidStay(stay: CheckInEntry): Promise<boolean> {
  if (!(await isAllowed(stay, CheckInStep.void))) return false
  const question = isOfContract(stay)
    ? {
        title: `确定要作废 「${personOf(stay)}」 的合同信息吗？`,
        tips: '合同作废后，将同步删除此合同下的所有账单。\n已收的款项不会自动退还，请先确认是否需要退款',
      }
    : {
        title: `确定要将「${personOf(stay)}」的入住信息作废吗？`,
        tips: '作废后不可恢复，请谨慎操作\n已收的款项不会自动退还，请先确认是否需要退款',
      }
  // Doesn't go through `confirmAndSend`, because the message depends on the reply: with
  // `auditFlag` 1 the voiding has only been submitted for approval. That counts as success as
  // well, so the refresh event follows.
  async function submit() {
    if (!isOfContract(stay)) return succeeds(voidCheckIn({ id: stay.id }))
    const reply = await okReply(voidTenantContract({ id: stay.contractId! }))
    if (reply) toast(reply.data?.auditFlag === 1 ? VOID_SUBMITTED : '操作成功')
    return reply !== undefined
  }
  const isVoid = await confirm({ icon: 'warning', confirmText: '确定', ...question, danger: '作废', submit })
  if (isVoid) emitEvent('refreshCheckIn')
  return isVoid
}

async function checkOut(stay: CheckInEntry, source?: 'houseFul') {
  if (!(await mayLeave(stay, '退房'))) return
  // A stay created today gets a popup to choose between voiding and checking out; an older one
  // goes straight on. A popup closed without a choice ends the flow here.
  const way = formatDate(stay.createTime) === getNowDay() ? await openPopup(SameDayPopup, {}) : 'checkOut'
  if (way === 'void') await voidStay(stay)
  else if (way) await open('pages/checkin/quit', { checkInId: stay.id, source })
}

function mark(stay: CheckInEntry) {
  // Toggles: charged (1) sends free (2), and any other value sends charged.
  const [deduction, word] =
    stay.deduction === Deduction.charged ? [Deduction.free, '不扣费'] : [Deduction.charged, '扣费']
  return confirmAndSend(
    { title: `确定要将「${personOf(stay)}」标记为${word}吗？`, tips: `标记为${word}后，本月即刻生效` },
    () => setCheckInDeduction({ id: stay.id, deduction }),
  )
}

async function restore(stay: CheckInEntry) {
  const answer = (await okReply(checkUndoCheckOut({ id: stay.id })))?.data
  if (!answer) return
  if (answer.isCanReduction !== 1)
    return notice({ title: '无法退房还原', tips: answer.noType && undoObstacleTexts[answer.noType] })
  // Reached only with `isCanReduction` 1; otherwise the notice has given the obstacle's text, if
  // `noType` named one.
  const title = `确定要还原「${personOf(stay)}」的退房吗？`
  await confirmAndSend({ title, tips: '还原后恢复为已入住，请核对退房账单和入住账单' }, () =>
    undoCheckOut({ id: stay.id }),
  )
}

async function extend({ id }: CheckInEntry) {
  // A colleague may have extended it since the detail came.
  const stay = (await okReply(viewCheckIn({ id })))?.data
  if (!stay) return
  if (isOfContract(stay)) return refuse('合同入住暂不支持直接续时长，建议直接「延期合同」')
  if (!stay.endTime) return refuse('该入住无结束日期，不支持续时长')
  const { first, last } = extensionOf(stay)
  // A missing `last` sets no limit. If `first` is 1 July and `last` 30 June, no day is left and
  // the popup stays closed; equal days still open it. The popup gets the freshly loaded stay, not
  // the one passed in.
  return last && last < first ? refuse('入住已到所属合同的结束日，请先延长合同') : openPopup(ExtendPopup, { stay })
}

async function remove(stay: CheckInEntry): Promise<boolean> {
  const title = `确定要删除「${personOf(stay)}」的入住信息吗？`
  const question = { title, tips: '删除后不可恢复，请谨慎操作', danger: '删除' }
  const isDeleted = await confirmAndSend(question, () => deleteCheckIn({ id: stay.id }), '删除成功')
  if (isDeleted) emitEvent('refreshCheckIn')
  return isDeleted
}

type Action = (stay: CheckInEntry, source?: 'houseFul') => unknown

/**
 * This and `decide` are called while the table below is being built, so as constants they must
 * stand above it, unlike the hoisted functions.
 */
const showTab =
  (tabSign: 'user' | 'property' | 'bill'): Action =>
  ({ id }) =>
    open('pages/checkin/detail', { id, tabSign })

const decide =
  (operation: ApprovalOperation): Action =>
  ({ auditInstanceId = '', auditBizScene, auditEmpNameList }) =>
    performHere(menuActions[operation], { auditInstanceId, bizScene: auditBizScene, auditEmpNameList })

/**
 * The `Record` type makes the compiler demand an action for each operation of the menu.
 */
const actions: Record<CheckInOperation, Action> = {
  checkOut,
  extend,
  restore,
  marker: mark,
  voided: voidStay,
  delete: remove,
  signature: inviteToSign,
  confirmed: inviteToConfirm,
  async change(stay) {
    if (await mayLeave(stay, '换房')) await open('pages/checkin/addCheckin', { isChangeRoom: 1, checkInId: stay.id })
  },
  evaluation: ({ id }) =>
    confirmAndSend(
      { title: '确定要发送邀请填写入住评价短信吗？', tips: '确定后，该住户将会收到邀请填写入住评价的短信' },
      () => sendEvaluationInvite({ id }),
      '短信发送成功',
    ),
  openDevices: ({ id }) =>
    confirmAndSend({ title: '确定现在为智能设备开户吗？', tips: '开户后智能设备将立即抄表/清零，开始计费' }, () =>
      openSmartDeviceAccounts({ id }),
    ),
  userInfo: showTab('user'),
  property: showTab('property'),
  billInfo: showTab('bill'),
  urge: decide('urge'),
  undo: decide('undo'),
  passedOk: decide('passedOk'),
  turnDown: decide('turnDown'),
}

/**
 * Carries out an entry of the detail's bar or of a house's menu (`source`). Afterwards the record is to be
 * loaded anew, unless it was deleted.
 */
export async function operateCheckIn(
  type: CheckInOperation,
  stay: CheckInEntry,
  source?: 'houseFul',
): Promise<'deleted' | undefined> {
  // Only a deletion's result matters to the caller: true after a confirmed and accepted one, false
  // when it was cancelled. Voiding also gives a boolean, but the record still exists then and can
  // be loaded.
  const result = await actions[type](stay, source)
  return type === 'delete' && result ? 'deleted' : undefined
}
