/*
 * Edits a quit, takes it back or withdraws its confirmation. The first two test the record at
 * hand, then ask the server, and go on only with its permission; the noType of a refusal picks the
 * text, with a general one for numbers that have none. Taking back and withdrawing send their
 * request from within the confirmation dialog, and report success only when that dialog ends in a
 * yes.
 */
import { isUnderApproval } from '@/areas/approvals/rules/audit'
import { confirm, notice } from '@/components/overlay/dialogs'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { checkQuitEditable, checkQuitRestorable, restoreQuit, withdrawQuitConfirmation } from '../api/afterQuit'
import type { ContractRecord } from '../api/record'
import { quitEditTexts, quitRestoreRefusal, quitRestoreTexts } from '../rules/operations'

export async function editQuit(contract: ContractRecord): Promise<void> {
  if (isUnderApproval(contract)) return notice('退租信息正在审批中，不允许修改')
  const { id } = contract
  // Without an answer neither the form nor the notice below opens.
  const answer = (await okReply(checkQuitEditable({ id })))?.data
  // One that is settled later stays so.
  const form = contract.isSettlement === 0 ? 'pages/contract/tenant/cancelRentNo' : 'pages/contract/tenant/cancelRent'
  if (answer?.isCanEdit) await open(form, { id, editFul: 'editFul' })
  else if (answer) await notice(quitEditTexts[answer.noType ?? 0] ?? '该合同的退租信息不允许修改')
}

/** Takes a quit back, so that the contract runs again. */
export async function takeBackQuit(contract: ContractRecord, party: string): Promise<void> {
  // The refusal found in the record itself comes first and spares the request.
  const refusal = quitRestoreRefusal(contract)
  if (refusal) return notice(refusal)
  const { id } = contract
  const answer = (await okReply(checkQuitRestorable({ id })))?.data
  if (!answer?.isCanReduction) return answer && notice(quitRestoreTexts[answer.noType ?? 0] ?? '该合同不允许退租还原')
  const isDone = await confirm({
    icon: 'warning',
    title: `确定要还原「${party}」的退租吗？`,
    tips: '还原后合同恢复为退租前的状态，请核对退租账单',
    confirmText: '确认还原',
    // The reply becomes a boolean here: no usable reply means false, and then neither the toast
    // nor the refresh follows.
    submit: async () => !!(await okReply(restoreQuit({ id }))),
  })
  if (!isDone) return
  toast('还原成功')
  emitEvent('globalRefresh')
}

export async function withdrawConfirmation({ id }: ContractRecord, party: string): Promise<void> {
  const isDone = await confirm({
    icon: 'warning',
    title: `确定要撤回「${party}」的退租确认单吗？`,
    tips: '撤回后，租客将无法再确认该退租确认单',
    confirmText: '撤回',
    submit: async () => !!(await okReply(withdrawQuitConfirmation({ id }))),
  })
  if (isDone) toast('操作成功!')
}
