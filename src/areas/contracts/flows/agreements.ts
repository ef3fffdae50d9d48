/*
 * Runs the dialogs for supplementary agreements: one adds an agreement to a contract, the other
 * invites somebody to sign it. Adding asks the rules for a refusal before it opens the form.
 * Inviting hands the shared invitation dialog callbacks that fetch a link, send a text message or
 * make a new link.
 */
import { showInvitation, type InvitationLink } from '@/areas/signing/flows/invitation'
import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import { toast } from '@/core/feedback'
import { okReply, type Envelope } from '@/core/request'
import { inviteToSignAgreement, sendAgreementSms } from '../api'
import type { Party } from '../codes'
import { agreementRefusal, type AgreementHolder, type ScopedHouse } from '../rules/agreements'

const SupplementaryAgreement = lazy(() => import('../components/SupplementaryAgreement.vue'))

/** Adds a supplementary agreement to a contract, whose houses decide on the templates. True once it is saved. */
export async function addAgreement(
  party: Party,
  contract: AgreementHolder & { id: string; deptId: string },
  loadHouses: () => Promise<Envelope<ScopedHouse[]>>,
): Promise<boolean> {
  const refusal = agreementRefusal(party, contract)
  if (refusal) toast(refusal)
  const { id: contractId, deptId } = contract
  // A refusal short-circuits to false before the form opens; a form that resolves to something
  // falsy gives false as well.
  return !refusal && !!(await openPopup(SupplementaryAgreement, { party, contractId, deptId, loadHouses }))
}

export async function inviteToAgreement(id: string, partyName: string): Promise<void> {
  async function ask(isResign?: 1): Promise<InvitationLink | undefined> {
    const reply = await okReply(inviteToSignAgreement({ id, isResign }))
    // Once it is signed, there may be no answer at all.
    const { signUrl, signerName, signerPhone } = reply?.data ?? {}
    // A missing part drops out with its slash, so a name alone reads as just the name.
    const signer = [signerName, signerPhone].filter(Boolean).join('/')
    // Without a reply this passes the empty result on; a reply without data still gives an object,
    // with an undefined `url`.
    return reply && { url: signUrl, signer, title: `邀请「${signer}」签字` }
  }
  await showInvitation({
    purpose: 'sign',
    link: () => ask(),
    noLink: '当前补充合同已确认，无需再次邀请',
    sms: {
      send: () => sendAgreementSms({ id }),
      question: signer => `确定要给 「${signer}」 发送补充合同确认信息吗？`,
      tips: `发送短信后，${partyName}可在手机端直接确认补充合同信息`,
      done: '短信发送成功',
    },
    regenerate: { text: '重新生成补充协议,邀请签字', run: () => ask(1) },
  })
}
