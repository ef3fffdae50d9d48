// What is done with applications for payment, alone or together. The caller reads them anew afterwards.
import { cacheWorkflowResubmitAuditInstanceId } from '@/areas/approvals/flows/resubmission'
import { isRefused, isSubmitter } from '@/areas/approvals/rules/audit'
import { sumOf } from '@/areas/bills/rules/amounts'
import { lazy } from '@/components/common/lazy'
import { ask, confirm, notice, openPopup } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { formatMoney } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { buildSettings } from '@/core/settings'
import {
  batchApplyForAgentPay,
  deleteApplication,
  getOnlinePayBankRemark,
  listPaymentApplyRiskHistory,
  listUndoneHistory,
  type ApplicationRecord,
  type ApplicationRow,
  type BatchApplyResult,
} from '../api/applications'
import { BANK_REMARK_LENGTH } from '../codes'
import { onlineRefusal, type ApplicationOperation } from '../rules/applications'
import { sending } from './sending'

const ApplicationsPopup = lazy(() => import('../components/ApplicationsPopup.vue'))
const CancelApplicationsPopup = lazy(() => import('../components/CancelApplicationsPopup.vue'))

const idsOf = (applications: readonly ApplicationRow[]) => applications.map(({ id }) => id)

/** What the payee's bank is to show; only some gateways suggest one. */
export async function suggestBankRemark(id: string): Promise<string> {
  if (!buildSettings.bankRemarkGateways.includes(buildSettings.gatewayBaseUrl)) return ''
  return (await okReply(getOnlinePayBankRemark({ id })))?.data?.slice(0, BANK_REMARK_LENGTH) ?? ''
}

/** Warns of paying somebody twice. Undefined where the user or the back end has stopped it. */
async function checkRisk(applications: readonly ApplicationRow[]): Promise<'none' | 'accepted' | undefined> {
  const risk = (await withLoading(okReply(listPaymentApplyRiskHistory({ idList: idsOf(applications) }))))?.data
  if (!risk?.riskApplyList.length) return risk ? 'none' : undefined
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
    const undone = (await withLoading(okReply(listUndoneHistory({ id }))))?.data
    if (!undone) return
    if (undone.historyPaymentApplyList.length) return open('pages/paymentApply/mergeProcess', { id }, undone)
  }
  return open('pages/paymentApply/onlineProcess', { id }, application)
}

async function tellResult({ successCount, failList }: BatchApplyResult): Promise<void> {
  const tips = `成功${successCount}笔，失败${failList.length}笔。${successCount ? '请在「线上代付」中确认付款。' : ''}`
  const result = { title: '代付申请结果', tips }
  if (!failList.length) return notice(result)
  if (await confirm({ ...result, confirmText: '查看失败明细', cancelText: '知道了' }))
    await openPopup(ApplicationsPopup, { title: '失败明细', warning: '以下申请未能发起代付', applications: failList })
}

/** True once the request has been answered. */
export async function payAllOnline(applications: readonly ApplicationRow[]): Promise<boolean> {
  if (!(await checkRisk(applications))) return false
  const value = await withLoading(suggestBankRemark(applications[0]!.id))
  const total = formatMoney(
    sumOf(applications, ({ amount }) => amount),
    { unit: true },
  )
  let result: BatchApplyResult | undefined
  await ask({
    title: '批量线上代付',
    tips: [`共${applications.length}笔，合计`, { red: total }, '，银行附言：'],
    input: { value, placeholder: '请输入银行附言', maxlength: BANK_REMARK_LENGTH },
    async submit(bankRemark) {
      result = (await okReply(batchApplyForAgentPay({ idList: idsOf(applications), bankRemark })))?.data
      return !!result
    },
  })
  if (result) await tellResult(result)
  return !!result
}

export const cancelApplications = (applications: readonly ApplicationRow[]) =>
  openPopup(CancelApplicationsPopup, { idList: idsOf(applications) })

export const applicationActions: Record<ApplicationOperation, (application: ApplicationRecord) => unknown> = {
  confirmPayment: ({ id, billId }) =>
    open('pages/bill/confirmPayInfo', { billId, billBizId: id, fromType: 'billDetail' }),
  paymentApplyOffline: one => open('pages/paymentApply/batchOfflineProcess', { from: 'detail' }, [one]),
  paymentApplyOnline: payOnline,
  changePayeeInfo: one => open('pages/paymentApply/editAccount', { id: one.id }, one),
  cancelApply: one => cancelApplications([one]),
  resubmit: ({ id }) => open('pages/paymentApply/resubmitApply', { id }),
  reInitiate(one) {
    if (isRefused(one) && isSubmitter(one)) cacheWorkflowResubmitAuditInstanceId(one.auditInstanceId)
    return open('pages/paymentApply/restartApply', { id: one.id })
  },
  viewAgentPayDetail: ({ billAgentPayId: id = '' }) => open('pages/onlinePayment/detail', { id }),
  deleteApply: ({ id }) =>
    confirm({
      title: '确定删除该付款申请吗？',
      tips: '删除后将不可恢复',
      danger: true,
      submit: sending(() => deleteApplication({ id })),
    }),
}
