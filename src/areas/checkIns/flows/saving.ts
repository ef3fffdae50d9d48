import { AuditScene } from '@/areas/approvals/codes'
import { markWorkflowResubmitted } from '@/areas/approvals/flows/resubmission'
import { submitting } from '@/areas/approvals/flows/submitting'
import type { ConfirmedPlan } from '@/areas/billPlan/api'
import type { BillPreviewInput } from '@/areas/billPlan/screens'
import { formatPeriod } from '@/core/date'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { addCheckIn, previewCheckInFees, resubmitCheckIn, type CheckInPayload } from '../api'
import { toFeePreview } from '../rules/payload'
import { settlementText } from '../rules/record'
import { feesOfPlan } from '../rules/stayFees'

/** What stands above a check-in's bills. */
export const stayFacts = (payload: CheckInPayload) =>
  [
    ['房源', payload.fullAddress],
    ['入住人', payload.name],
    ['入住周期', formatPeriod(payload.beginTime, payload.endTime)],
    ['结算方式', settlementText(payload)],
  ] as const

/** Shows the bills that the check-in would make, where it makes any, and saves it. Answers its id, which the gateway may keep to itself; undefined when nothing was saved. */
export async function previewAndSave(
  payload: CheckInPayload,
  left: BillPreviewInput['left'],
): Promise<string | undefined> {
  const replan = async () => {
    const { data, ...reply } = await previewCheckInFees(toFeePreview(payload))
    return { ...reply, data: data?.feeInfoList }
  }
  const preview = await okReply(replan())
  if (!preview) return undefined
  const submit = submitting(payload.id ? resubmitCheckIn : addCheckIn, payload.id, AuditScene.checkIn)
  let id: string | undefined

  async function save(plan?: ConfirmedPlan): Promise<boolean> {
    const reply = await submit({ ...payload, ...plan, billFeeList: plan && feesOfPlan(plan.billInfos) })
    if (!reply) return false
    id = reply.data?.id ?? ''
    if (payload.id) await markWorkflowResubmitted()
    toast(reply.data?.auditFlag ? '添加成功，已提交审批' : '添加成功')
    emitEvent('refreshCheckIn')
    return true
  }

  const groups = preview.data ?? []
  const settles = hasMark('mk_finance_bill_sk')
  if (!groups.length) await save()
  else
    await open(
      'pages/checkin/billPreview',
      {},
      { groups, facts: stayFacts(payload), deptId: payload.deptId, settles, replan, save, left },
    )
  return id
}
