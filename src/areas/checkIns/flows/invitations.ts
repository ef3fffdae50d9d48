/*
 * Gets the links by which an occupant signs or confirms, and passes them to the invitation views.
 * The convention's invitation can ask for its link again, send it by SMS or have the document made
 * anew. For a check-out, the confirmer set in `perfectInfo` decides which request supplies the
 * link. Documents are shared by the same check-in id, with an agreement preview made from a
 * template.
 */
import { askSignLink, inviteToSignCheckInQuit, type SignQuery } from '@/areas/signing/api'
import { InvitationType, TemplateType } from '@/areas/signing/codes'
import { shareDocument } from '@/areas/signing/flows/documents'
import { showInvitation } from '@/areas/signing/flows/invitation'
import { invitationSign } from '@/areas/signing/flows/invitationSign'
import { toast, withLoading } from '@/core/feedback'
import { isOk, okReply, type Envelope } from '@/core/request'
import {
  getCheckInSignLink,
  getQuitAgreementUrl,
  getQuitConfirmLink,
  sendCheckInSignSms,
  type CheckInEntry,
} from '../api'
import { CheckOutConfirmer } from '../codes'
import { contactOf } from '../rules/record'

/** To sign the convention. */
export async function inviteToSign(stay: CheckInEntry): Promise<void> {
  const { id, templateId } = stay
  const { name, phone } = contactOf(stay)
  // Called without arguments for the current document, and with a template and `isResign` to make
  // a new one.
  async function link(more: Omit<SignQuery, 'id'> = {}) {
    const reply = await okReply(getCheckInSignLink({ id, ...more }))
    const answer = reply?.data
    // The signer named in the reply wins over the contact of the stay, part by part, so a missing
    // phone alone is filled in from the record.
    const signer = `${answer?.signerName ?? name}/${answer?.signerPhone ?? phone}`
    // Undefined means that the request failed; an object without `url` means that it succeeded and
    // nothing is left to sign, the case `noLink` has its text for.
    return reply && { url: answer?.signUrl, signer, title: `邀请「${signer}」签字` }
  }
  await showInvitation({
    purpose: 'sign',
    link,
    caption: '扫码即可完成签字',
    noLink: '当前入住已签字，无需再次邀请',
    sms: {
      send: () => sendCheckInSignSms({ id }),
      question: signer => `确定要给 「${signer}」 发送邀请签字短信吗？`,
      tips: '发送短信后，租客可在手机端直接签字',
      done: '短信发送成功',
    },
    regenerate: { text: '重新生成电子合同，邀请签字', run: () => link({ templateId, isResign: 1 }) },
  })
}

/** To confirm the check-out. */
export async function inviteToConfirm(stay: CheckInEntry): Promise<void> {
  const { id, perfectInfo } = stay
  const templateId = perfectInfo.quiteTemplateId
  // Only the lessor's confirmation goes through signing; an occupant's, or one with no confirmer
  // set, takes the confirm link.
  const reply = await withLoading<Envelope<{ signUrl?: string; confirmUrl?: string }>>(
    perfectInfo.quiteConfirmType === CheckOutConfirmer.lessor
      ? askSignLink(inviteToSignCheckInQuit, id)
      : getQuitConfirmLink({ id, templateId }),
  )
  if (!isOk(reply)) return toast(reply.msg || '系统维护中...')
  // The two requests name their link differently, so it is brought under one name here.
  const signUrl = reply.data?.confirmUrl ?? reply.data?.signUrl
  if (!signUrl) return toast('二维码生成失败')
  // `signUrl` stands last so that it replaces the one spread from the reply. The check-in's own id
  // also serves as `contractId`.
  await invitationSign({
    type: InvitationType.checkOut,
    invitationData: { ...reply.data, ...contactOf(stay), id, contractId: id, templateId, signUrl },
  })
}

/** The document that was sent for signing; without one, the check-out agreement from a template. */
export const offerCheckInDocument = ({ id, deptId, perfectInfo }: CheckInEntry): Promise<void> =>
  shareDocument({
    contractId: id,
    deptId,
    type: TemplateType.checkOut,
    isFixed: true,
    econtractId: perfectInfo.econtractId,
    preview: ({ templateId }) => getQuitAgreementUrl({ checkInId: id, templateId }),
    choice: { title: '选择预览模版', emptyText: '暂无退房协议模版', staysOpen: true },
  })
