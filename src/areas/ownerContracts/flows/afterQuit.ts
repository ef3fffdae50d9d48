import { isUnderApproval } from '@/areas/approvals/rules/audit'
import { askSignLink, inviteToSignOwnerQuit } from '@/areas/signing/api'
import { InvitationType, TemplateType } from '@/areas/signing/codes'
import { previewDocument } from '@/areas/signing/flows/documents'
import { invitationSign } from '@/areas/signing/flows/invitationSign'
import { ContractMedium } from '@/areas/tenantContracts/codes'
import { confirm } from '@/components/overlay/dialogs'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import {
  checkOwnerQuitEditable,
  checkOwnerQuitRestorable,
  getOwnerQuitConfirmLink,
  getOwnerQuitPreviewUrl,
  restoreOwnerQuit,
} from '../api/operations'
import { OwnerMode } from '../codes'
import { isCompany, ownerLabel } from '../rules/record'
import type { OwnerContract } from './record'

// What can be done with a contract that has been quit.

export async function editQuit({ id, houseScopeType }: OwnerContract): Promise<void> {
  const check = (await okReply(checkOwnerQuitEditable({ id })))?.data
  if (check?.isCanEdit === 1)
    await open('pages/ownerContract/cancelRent', { type: 'type', id, houseScopeType, othernessType: 'true' })
  else if (check)
    toast(check.noType === 1 ? '超过90天的退租合同不允许修改退租信息' : '退租账单已产生实际收支流水，无法修改退租信息')
}

const notRestorable: Partial<Record<number, string>> = {
  1: '超过90天的退租合同不允许还原',
  2: '退租账单已产生实际收支流水，无法还原退租信息',
  4: '历史数据无法还原！',
  6: '轻托管合同，不支持退租还原!',
}

export async function restoreQuit(contract: OwnerContract): Promise<void> {
  const { id, owner } = contract
  if (isUnderApproval(contract)) return toast('退租信息正在审批中，不允许还原')
  if (contract.isCanBeRestored === 0) return toast('旧版本数据不支持还原')
  if (contract.contractMode === OwnerMode.sharedRent) return toast('轻托管业主合同暂不支持退租还原')
  const check = (await okReply(checkOwnerQuitRestorable({ id })))?.data
  if (!check) return
  if (check.isCanReduction !== 1) return toast(notRestorable[check.noType ?? 0] ?? '该合同不支持退租还原')
  const whose = isCompany(owner) ? `${owner.name}(委托人：${ownerLabel(owner)})` : `${owner.name}/${owner.phone}`
  const submit = async () => !!(await okReply(restoreOwnerQuit({ id })))
  if (!(await confirm({ title: `确定要还原「${whose}」的退租信息吗？`, confirmText: '确认还原', submit }))) return
  toast('还原成功')
  emitEvent('globalRefresh')
}

export async function inviteToQuit(
  { id, owner, breakTemplateId }: OwnerContract,
  to: 'confirm' | 'sign',
): Promise<void> {
  const reply =
    to === 'sign'
      ? await okReply(askSignLink(inviteToSignOwnerQuit, id))
      : await okReply(getOwnerQuitConfirmLink({ contractId: id }))
  if (!reply) return
  const data: { signUrl?: string; confirmUrl?: string } = reply.data ?? {}
  const signUrl = to === 'sign' ? data.signUrl : data.confirmUrl
  if (!signUrl) return toast('二维码生成失败')
  const party = { name: owner.name || owner.managerName, phone: owner.phone || owner.managerPhone }
  const invitationData = { id, ...data, ...party, signUrl, contractId: id, templateId: breakTemplateId }
  await invitationSign({ type: InvitationType.ownerQuit, invitationData })
}

export const previewQuitAgreement = ({ id, deptId, contractMedium, breakEcontractId }: OwnerContract) =>
  previewDocument({
    contractId: id,
    deptId,
    type: TemplateType.ownerQuit,
    isPaper: contractMedium === ContractMedium.paper,
    econtractId: breakEcontractId,
    mark: 'mk_contract_owner_yldy',
    async preview(query) {
      const reply = await getOwnerQuitPreviewUrl(query)
      return { ...reply, data: reply.data?.breakViewUrl }
    },
  })
