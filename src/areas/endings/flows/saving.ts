/*
 * Decides whether a normal quit may go on with unsettled bills, and saves a quit and then invites
 * its party to confirm it. `savingQuit` is set up with a variant and an entry and hands back the
 * function that sends. Once the quit is saved, a postponed invitation or a missing confirmation id
 * still answers true; false means that nothing was carried out.
 */
import { markWorkflowResubmitted } from '@/areas/approvals/flows/resubmission'
import { submitting } from '@/areas/approvals/flows/submitting'
import type { HolderKind } from '@/areas/handover/screens'
import { QuitSigning, quitSigningOf } from '@/areas/ownerContracts/rules/ownerQuit'
import { InvitationType } from '@/areas/signing/codes'
import { invitationSign } from '@/areas/signing/flows/invitationSign'
import { notice } from '@/components/overlay/dialogs'
import { webPageBase } from '@/core/edition'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { checkContractBillsSettled, type QuitRequest } from '../api'
import { confirmationPaths, quitScenes, QuitType } from '../codes'
import type { QuitView } from '../rules/views'
import type { QuitEntry } from './quitValues'
import type { QuitVariant } from './variant'

const invitations: Record<HolderKind, InvitationType> = {
  tenantContract: InvitationType.tenantQuit,
  ownerContract: InvitationType.ownerQuit,
  checkIn: InvitationType.checkOut,
}

/** Whether a normal quit that settles nothing may go on. */
export async function billsAllow(
  { has }: QuitVariant,
  { id, isNeedSettled }: QuitView,
  terminateType: QuitType,
): Promise<boolean> {
  // Any one of these spares the request: a variant without `billCheck`, a record that needs no
  // settling, or a quit that isn't normal.
  if (!has.includes('billCheck') || !isNeedSettled || terminateType !== QuitType.normal) return true
  const reply = await okReply(checkContractBillsSettled({ bizId: id, direction: 1, bizType: 2, billTypeList: [1] }))
  if (reply?.data?.isSettled === 0) await notice({ title: '存在未结清的账单', tips: '请先结清账单，再办理正常退租' })
  // A request that failed also answers false, but without the notice; a reply that lacks
  // `isSettled` passes.
  return reply !== undefined && reply.data?.isSettled !== 0
}

/** What a form sends its quit with, and invites to its confirmation. True once it is saved. */
export const savingQuit = ({ save, has, holder }: QuitVariant, { id: bizId, again }: QuitEntry) => {
  // Spread after the request, so these two replace fields of the same name in it, even where they
  // are undefined.
  const way = {
    resubmit: again === 'refused' ? 1 : undefined,
    isEdit: again === 'standing' ? 1 : undefined,
  } as const
  const submit = submitting(save, bizId, quitScenes[holder])
  return async (view: QuitView, request: QuitRequest): Promise<boolean> => {
    const reply = await submit({ ...request, ...way })
    if (!reply) return false
    const { isAllowHandleBusiness = true, auditFlag = 0, quiteConfirmId = '', signDecision } = reply.data || {}
    if (!isAllowHandleBusiness) {
      await notice({ title: '暂不可办理退租', tips: '该合同存在未处理完的业务，请处理后再试' })
      return false
    }
    // It may free several houses, and changes their bills.
    emitEvent('globalRefresh')
    await markWorkflowResubmitted()
    toast(auditFlag ? '已提交审批，通过后生效' : '操作成功!')
    const signing = quitSigningOf(signDecision)
    // With `auditFlag` 1 and no decision the invitation waits; `atOnce` sends it in spite of the
    // flag, and `onceApproved` holds it back even at flag 0.
    const isInvitedLater = signing === QuitSigning.onceApproved || (auditFlag && signing !== QuitSigning.atOnce)
    if (isInvitedLater || !request.isSendConfirm || !has.includes('invitation')) return true
    if (!quiteConfirmId) {
      toast('对应地址id未返回～')
      return true
    }
    const { id, name, phone } = view
    const { templateId } = request
    const signUrl = `${webPageBase()}/#${confirmationPaths[holder]}?q=${quiteConfirmId}`
    const party = { name, phone, contractId: id }
    // The reply may replace `id`, whereas `contractId` is spread after the reply and stays the id
    // of the view.
    const invitationData = { id, ...reply.data, ...party, signUrl, templateId, templateName: templateId }
    await invitationSign({ type: invitations[holder], invitationData })
    return true
  }
}
