import { confirm } from '@/components/overlay/dialogs'
import type { Endpoint } from '@/core/endpoint'
import { toast, withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import { askSignLink, econtractBizValidSign, type SignInvitation, type SignQuery, type Template } from '../api'
import { signerText } from '../rules/invitations'
import { fillCustomContents, templatesOf, type ContractDocument } from './documents'
import { showInvitation, type InvitationLink } from './invitation'
import { chooseTemplate } from './templates'

/** A contract that is signed electronically. */
export interface Signable extends ContractDocument {
  invite: Endpoint<SignQuery, SignInvitation>
  /** 1 once it has been sent for signing. */
  isSendEcontract?: number
  /** Its document was made with it, so that no template is asked for. */
  isReady?: boolean
  /** Stands before the signer's name on the poster, such as "业主". */
  party?: string
}

const isResign = 1

async function showCode(contract: Signable): Promise<void> {
  const { contractId: id, invite, templateId, party = '' } = contract
  async function ask(anew?: Omit<SignQuery, 'id'>): Promise<InvitationLink | undefined> {
    const reply = await okReply(anew ? invite({ id, ...anew }) : askSignLink(invite, id))
    // Once it is signed, there may be no answer at all.
    const answer = reply?.data ?? { signUrl: '', signerName: '', signerPhone: '' }
    const signer = signerText(answer)
    return reply && { url: answer.signUrl, signer, title: `邀请${party}「${signer}」签字` }
  }

  const hasLapsed = (await withLoading(okReply(econtractBizValidSign({ id }))))?.data === 0
  const question = { title: '签署链接已失效', tips: '重新生成后即可再次邀请签字', confirmText: '重新生成' }
  if (hasLapsed && !(await confirm(question))) return
  const link = await withLoading(ask(hasLapsed ? { isResign } : undefined))
  if (!link) return
  await showInvitation({
    purpose: 'sign',
    link: () => link,
    sms: { send: () => invite({ id, isSendSignUrlSms: 1 }) },
    regenerate: {
      text: '重新生成电子合同，邀请签字',
      async run() {
        const contents = templateId ? await fillCustomContents(contract, templateId, { isAnew: true }) : {}
        return contents && ask({ isResign, ...contents })
      },
    },
  })
}

async function sendFirst(contract: Signable): Promise<boolean> {
  const { contractId: id, invite, templateId, isReady } = contract
  if (templateId || isReady) {
    const submit = async () => (await okReply(invite({ id, templateId }))) !== undefined
    return confirm({ title: '确定发送电子合同，邀请签字吗？', confirmText: '发送', submit })
  }
  // Only certified templates can be signed, whatever the contract began as.
  const query = templatesOf({ ...contract, isPaper: false })
  async function submit(template: Template): Promise<boolean> {
    const contents = await fillCustomContents(contract, template.id)
    return !!contents && (await okReply(invite({ id, templateId: template.id, ...contents }))) !== undefined
  }
  return !!(await chooseTemplate(query, { title: '请选择电子合同模板', confirmText: '发送', submit }))
}

/** Sends the contract for signing, or shows the code of the one that is out. The record is to be loaded anew afterwards. */
export async function inviteToSign(contract: Signable): Promise<void> {
  if (contract.isSendEcontract === 1) await showCode(contract)
  else if (await sendFirst(contract)) toast('已发送', 1000)
}
