import { CustomerType } from '@/areas/people/codes'
import { viewContractForQuit, type QuitBill } from '@/areas/endings/api'
import {
  inviteToSignRenterContract,
  inviteToSignRenterQuit,
  previewEContract,
  type CustomContents,
} from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import type { ContractDocument } from '@/areas/signing/flows/documents'
import { showInvitation, type InvitationLink } from '@/areas/signing/flows/invitation'
import { inviteToSign } from '@/areas/signing/flows/inviteToSign'
import { toast, withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { parseJsonSafe } from '@/core/text'
import { getBreakPreviewUrl, getContractBillSnapshot, inviteToConfirmQuit } from '../api/afterQuit'
import { getContractCustomParams } from '../api/drafting'
import { getContractConfirmCode, inviteToConfirmContract } from '../api/operations'
import type { ContractRecord } from '../api/record'
import { ContractMedium, QuitSync, TenantStatus } from '../codes'
import { snapshotOf } from '../rules/operations'

const mark = 'mk_contract_tenant_yldy'

/** What was filled in for the template when the contract was saved. */
export async function storedContents(contractId: string, templateId: string): Promise<CustomContents | undefined> {
  const reply = await withLoading(okReply(getContractCustomParams({ contractId, templateId }, { silent: true })))
  return parseJsonSafe<CustomContents | undefined>(reply?.data?.customParamStr, undefined)
}

export const contractDocument = ({
  id,
  deptId,
  status,
  contractMedium,
  isSendEcontract,
  econtractId,
  templateId,
}: ContractRecord): ContractDocument => ({
  contractId: id,
  preview: previewEContract,
  deptId,
  type: TemplateType.tenantContract,
  isPaper: contractMedium === ContractMedium.paper,
  // A view may leave it out; once a contract is signed, its own id leads to the same file.
  econtractId: econtractId || (isSendEcontract && status !== TenantStatus.toSign ? id : undefined),
  ...(contractMedium === ContractMedium.electronic && {
    templateId,
    stored: (chosen: string) => storedContents(id, chosen),
  }),
  name: '租客电子合同',
  mark,
})

export const quitDocument = ({ id, deptId, breakEcontractId }: ContractRecord): ContractDocument => ({
  contractId: id,
  preview: getBreakPreviewUrl,
  deptId,
  type: TemplateType.tenantQuit,
  isPaper: true,
  isFixed: true,
  econtractId: breakEcontractId,
  name: '退租协议',
  mark,
})

export const inviteTenantToSign = (contract: ContractRecord) =>
  inviteToSign({
    ...contractDocument(contract),
    invite: inviteToSignRenterContract,
    isSendEcontract: contract.isSendEcontract,
    templateId: contract.templateId,
  })

/** Shows the code with which the tenant confirms the contract, or its quit. */
export async function inviteToConfirm({ id, status, breakIsSyncTenant }: ContractRecord): Promise<void> {
  const isWithdrawn = breakIsSyncTenant === QuitSync.withdrawn
  const isQuit = isWithdrawn || status === TenantStatus.quit || status === TenantStatus.breached
  const subject = isQuit ? '退租' : '合同'
  const send = () => (isQuit ? inviteToConfirmQuit : inviteToConfirmContract)({ id })

  async function link(): Promise<InvitationLink | undefined> {
    const reply = await okReply(getContractConfirmCode({ contractId: id }))
    const code = reply?.data
    if (!code) return reply && { url: undefined, signer: '', title: '' }
    const signer =
      code.customerType === CustomerType.person
        ? `${code.signerName}/${code.signerPhone}`
        : `${code.managerName}/${code.managerPhone}`
    return { url: code.confirmUrl, signer, title: `邀请「${signer}」确认` }
  }

  /** The lease has ended, so it is the quit's agreement that is made anew, from the template chosen for it. */
  async function resign() {
    const quit = (await okReply(viewContractForQuit({ id })))?.data
    const fresh =
      quit && (await okReply(inviteToSignRenterQuit({ id, templateId: quit.templateId, isResign: 1 })))?.data
    const before = fresh && (await link())
    return before && { ...before, url: fresh.signUrl }
  }

  await showInvitation({
    purpose: 'confirm',
    link,
    noLink: isWithdrawn ? '当前合同退租确认单已被撤销' : '当前合同已确认，无需再次邀请',
    noLinkTip: isWithdrawn ? '请重新生成退租确认二维码' : undefined,
    sms: {
      send,
      question: signer => `确定要给 「${signer}」 发送${subject}确认信息吗？`,
      tips: `发送短信后，租客可在手机端直接确认${subject}信息`,
      done: '短信发送成功',
      renews: isWithdrawn,
    },
    regenerate: isWithdrawn
      ? {
          text: '重新生成退租确认二维码',
          run: async () => (await okReply(send())) && link(),
          done: '短信发送成功',
        }
      : status === TenantStatus.quit && breakIsSyncTenant === QuitSync.awaited
        ? { text: '重新生成电子合同，邀请签字', run: resign }
        : undefined,
  })
}

/**
 * The settlement with which it was quit, or will be once that is approved; nothing where none was kept. Rejects where the
 * connection is lost.
 */
export async function askSettlement(contract: ContractRecord): Promise<QuitBill | undefined> {
  const { query } = snapshotOf('checkOut', contract)
  const { data: snapshot } = await getContractBillSnapshot({ ...query, contractType: 2 }, { silent: true })
  const { actualQuitBill: bill, actualContractBill: next } = snapshot ?? {}
  return bill && { ...bill, totalBreakDeductAmount: query.contractPid ? next?.totalBreakDeductAmount : undefined }
}

/** Shows the bills as they were made at the signing, or at the quit. */
export async function showBillSnapshot(contract: ContractRecord, moment: 'signing' | 'checkOut'): Promise<void> {
  const { billType, query } = snapshotOf(moment, contract)
  const reply = await withLoading(okReply(getContractBillSnapshot({ ...query, contractType: 2 })))
  if (!reply) return
  const snapshot = reply.data
  if (!snapshot?.[moment === 'signing' ? 'actualContractBill' : 'actualQuitBill'])
    return toast('历史合同账单数据无法查看')
  await open(
    'pages/contractSubcontract/previewExpenseBill/index',
    {},
    { ...snapshot, billType, deptId: contract.deptId },
  )
}
