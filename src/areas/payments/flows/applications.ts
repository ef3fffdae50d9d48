// What is done with applications for payment, alone or together. The caller reads them anew afterwards.
import { openResubmission } from '@/areas/approvals/flows/resubmission'
import { isRefused, isSubmitter, isUnderApproval } from '@/areas/approvals/rules/audit'
import { getBillDetail } from '@/areas/bills/api/bills'
import { directionWord, sumOf } from '@/areas/bills/rules/amounts'
import { getBillOnlinePayInfo } from '@/areas/wallet/api/transactions'
import { lazy } from '@/components/common/lazy'
import { ask, confirm, notice, openPopup } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { toast, withLoading } from '@/core/feedback'
import { isOneOf } from '@/core/menu'
import { formatMoney } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply, outcomeOf, type CallOptions, type Envelope } from '@/core/request'
import { buildSettings } from '@/core/settings'
import {
  batchApplyForAgentPay,
  deleteApplication,
  getOnlinePayBankRemark,
  listPaymentApplyRiskHistory,
  listUndoneHistory,
  viewApplication,
  type ApplicationRecord,
  type ApplicationRow,
} from '../api/applications'
import { ApplicationStatus, BANK_REMARK_LENGTH } from '../codes'
import { isCancellable, isPayable, onlineRefusal, type ApplicationOperation } from '../rules/applications'
import { sending } from './sending'

const ApplicationsPopup = lazy(() => import('../components/ApplicationsPopup.vue'))
const CancelApplicationsPopup = lazy(() => import('../components/CancelApplicationsPopup.vue'))

const idsOf = (applications: readonly ApplicationRow[]) => applications.map(({ id }) => id)

/** One application. Where it names no account to pay to, the payment itself may know of a wallet. */
export async function loadApplication(id: string): Promise<Envelope<ApplicationRecord>> {
  const reply = await viewApplication({ id })
  const application = reply.data
  if (!application || !isPayable(application) || application.recvWalletAlias || application.bankCardNo) return reply
  const recvWalletAlias = (await okReply(getBillOnlinePayInfo({ id }, { silent: true })))?.data?.recvWalletAccountAlias
  return { ...reply, data: { ...application, recvWalletAlias } }
}

/** What the payee's bank is to show; only some gateways suggest one. */
export function suggestBankRemark(id: string, options?: CallOptions): Promise<Envelope<string>> | undefined {
  const { bankRemarkGateways, gatewayBaseUrl } = buildSettings
  return bankRemarkGateways.includes(gatewayBaseUrl) ? getOnlinePayBankRemark({ id }, options) : undefined
}

/** Warns of paying somebody twice. Undefined where the user or the back end has stopped it. */
async function checkRisk(applications: readonly ApplicationRow[]): Promise<'none' | 'accepted' | undefined> {
  const reply = await withLoading(okReply(listPaymentApplyRiskHistory({ idList: idsOf(applications) })))
  if (!reply) return
  const risk = reply.data
  if (!risk?.riskApplyList.length) return 'none'
  const goesOn = await openPopup(ApplicationsPopup, {
    title: '风险提示',
    warning: `近${risk.days}天内，同一收款账号还有以下${risk.riskApplyList.length}笔付款申请，请核对是否重复付款`,
    applications: risk.riskApplyList,
    continueText: '继续付款',
  })
  return goesOn && 'accepted'
}

async function payOnline(application: ApplicationRecord) {
  const { id } = application
  const refusal = onlineRefusal(application)
  if (refusal) return toast(refusal)
  const risk = await checkRisk([application])
  if (!risk) return
  if (risk === 'accepted') {
    const reply = await withLoading(okReply(listUndoneHistory({ id })))
    if (!reply) return
    const undone = reply.data
    if (undone?.historyPaymentApplyList.length) return open('pages/paymentApply/mergeProcess', { id }, undone)
  }
  return open('pages/paymentApply/onlineProcess', { id }, application)
}

/** As they stand now, without those of which nobody knows. */
async function readAnew(applications: readonly { id: string }[]): Promise<ApplicationRecord[]> {
  const replies = await Promise.all(applications.map(({ id }) => okReply(viewApplication({ id }, { silent: true }))))
  return replies.flatMap(reply => reply?.data ?? [])
}

const isTaken = ({ status }: ApplicationRow) => isOneOf(status, ApplicationStatus.inPayment, ApplicationStatus.paid)

/** Without a reply they tell themselves which are being paid, or have been. Those of which nobody knows stay, too. */
export async function withoutTaken<One extends { id: string }>(applications: readonly One[]): Promise<One[]> {
  const taken = (await readAnew(applications)).filter(isTaken).map(({ id }) => id)
  return applications.filter(({ id }) => !taken.includes(id))
}

/** Tells those that can't be paid any more from the others, by how they stand now. Those of which nobody knows stay, too. */
export async function splitPayable<One extends { id: string }>(applications: readonly One[]) {
  const gone = (await readAnew(applications)).filter(one => !isPayable(one))
  return { gone, left: applications.filter(({ id }) => !gone.some(one => one.id === id)) }
}

/**
 * Only those that are being paid by now have been started. One that still waits may be started in a moment, unless
 * its approval holds it up.
 */
async function tellResult(applications: readonly ApplicationRow[]): Promise<void> {
  const known = await withLoading(readAnew(applications))
  const started = known.filter(isTaken).length
  const failed = known.filter(one => !isTaken(one) && !isPayable(one))
  const unknown = applications.length - started - failed.length
  const result = {
    title: '代付申请结果',
    tips: [
      `成功${started}笔，失败${failed.length}笔。`,
      unknown ? { red: `${unknown}笔未查到结果，请在列表中核对。` } : '',
      started ? '请在「线上代付」中确认付款。' : '',
    ],
  }
  if (!failed.length) return notice(result)
  if (await confirm({ ...result, confirmText: '查看失败明细', cancelText: '知道了' }))
    await openPopup(ApplicationsPopup, {
      title: '失败明细',
      warning: '以下申请未能发起代付，请核对其审批状态和收款账户',
      applications: failed,
    })
}

/** True once it was sent, even if no reply came: which of them are paid, they tell themselves. */
export async function payAllOnline(applications: readonly ApplicationRow[]): Promise<boolean> {
  if (!(await checkRisk(applications))) return false
  const suggested = suggestBankRemark(applications[0]!.id)
  const value = suggested && (await withLoading(okReply(suggested)))?.data
  const total = formatMoney(
    sumOf(applications, ({ amount }) => amount),
    { unit: true },
  )
  const waiting = applications.filter(isUnderApproval).length
  const remark = await ask({
    title: '批量线上代付',
    tips: [
      `共${applications.length}笔，合计`,
      { red: total },
      waiting ? `，其中${waiting}笔仍在审批中` : '',
      '，银行附言：',
    ],
    input: { value, placeholder: '请输入银行附言', maxlength: BANK_REMARK_LENGTH },
    submit: async bankRemark =>
      (await outcomeOf(batchApplyForAgentPay({ idList: idsOf(applications), bankRemark }))).kind !== 'refused',
  })
  if (remark === undefined) return false
  await tellResult(applications)
  return true
}

type Notice = InstanceType<typeof CancelApplicationsPopup>['$props']['notice']

export const cancelApplications = (applications: readonly ApplicationRow[], notice?: Notice) =>
  openPopup(CancelApplicationsPopup, {
    idList: idsOf(applications),
    count: applications.filter(isCancellable).length,
    notice,
  })

/** As it stands by now: all of it is saved, and the account may have been corrected since the detail came. */
async function changePayeeInfo({ id }: ApplicationRecord) {
  const present = (await okReply(viewApplication({ id })))?.data
  return present && open('pages/paymentApply/editAccount', { id }, present)
}

/** That makes a new debt, so what is still open of the old one comes first. */
async function payAgain({ id, billId }: ApplicationRecord) {
  const rest = (await withLoading(okReply(getBillDetail({ id: billId }, { silent: true }))))?.data?.notOccurredMoney
  const way =
    rest &&
    (await chooseRecord({
      title: `原账单还有${formatMoney(Math.abs(rest), { unit: true })}待${directionWord(rest)}`,
      choices: [
        { value: 'bill' as const, title: '查看原账单', lines: ['在原账单上结清余款'] },
        { value: 'again' as const, title: '再次付款', lines: ['另外新建一笔待付账单'] },
      ],
    }))
  if (way === 'bill') return open('pages/bill/billDetail', { id: billId })
  return (!rest || way) && open('pages/paymentApply/resubmitApply', { id })
}

export const applicationActions: Record<ApplicationOperation, (application: ApplicationRecord) => unknown> = {
  confirmPayment: ({ id, billId }) =>
    open('pages/bill/confirmPayInfo', { billId, billBizId: id, fromType: 'billDetail' }),
  paymentApplyOffline: one => open('pages/paymentApply/batchOfflineProcess', { from: 'detail' }, [one]),
  paymentApplyOnline: payOnline,
  changePayeeInfo,
  cancelApply: one => cancelApplications([one]),
  resubmit: payAgain,
  reInitiate(one) {
    const refused = isRefused(one) && isSubmitter(one) ? one.auditInstanceId : undefined
    return openResubmission(refused, () => open('pages/paymentApply/restartApply', { id: one.id }))
  },
  viewAgentPayDetail: ({ billAgentPayId: id = '' }) => open('pages/onlinePayment/detail', { id }),
  deleteApply: ({ id }) =>
    confirm({
      title: '确定删除该付款申请吗？',
      tips: '删除后将不可恢复',
      danger: '删除',
      submit: sending(() => deleteApplication({ id })),
    }),
}
