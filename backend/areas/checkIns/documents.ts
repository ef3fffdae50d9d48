/*
 * Handles the papers of a stay: the convention that its occupant signs, and the preview of the
 * agreement for moving out. `conventionSigning` tells the signing module what to print and who
 * signs, while `signFlagOf` and `invite` ask it how a signature stands. Both papers take their
 * facts from `stayFacts`, so they describe a stay alike.
 */
import { getCheckInSignLink, getQuitAgreementUrl, sendCheckInSignSms } from '@/areas/checkIns/api'
import { SignFlag } from '@/areas/checkIns/codes'
import type { SignQuery } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import { formatDay } from '@/core/date'
import { answer, fail, type Context } from '../../context'
import { isApproved } from '../approvals/state'
import type { Store } from '../../store'
import { customerOf } from '../people/customers'
import { previewOf, signable } from '../signing/actions'
import { findTemplate } from '../signing/templates'
import { stayFacts } from './approvals'
import { findCheckIn } from './guards'
import type { CheckIn } from './model'

export const conventionSigning = signable('checkIn', {
  templateType: TemplateType.checkIn,
  phoneOf: 'checkIn',
  paperOf(store, id) {
    const stay = store.checkIns.get(id)
    if (!stay) return undefined
    // Stays undefined while the stay runs; once it has ended, this is the reason given for closing
    // the paper.
    const closed = stay.ended && '入住已退房或作废'
    return { tenantId: stay.tenantId, signer: customerOf(store, stay), facts: stayFacts(store, stay), closed }
  },
})

export function signFlagOf(store: Store, { id, templateId }: CheckIn): SignFlag {
  // Without a template there is nothing to sign, so this is settled before any signing is looked
  // up.
  if (!templateId) return SignFlag.notNeeded
  return conventionSigning.signingOf(store, id)?.signedAt ? SignFlag.signed : SignFlag.awaited
}

function invite(context: Context, { id, isResign, isSendSignUrlSms }: SignQuery) {
  const { store } = context
  const stay = findCheckIn(context, id, 'mk_house_chec_in_yqqz')
  if (!isApproved(store, stay.id)) fail('入住审批通过后才可邀请签字')
  // This covers stays already signed and those that need no signature. Asking for a text message
  // then fails, while asking for the link gets an empty answer.
  if (signFlagOf(store, stay) !== SignFlag.awaited) return isSendSignUrlSms ? fail('当前入住已签字，无需再次邀请') : {}
  // The template is passed for the first invitation only; afterwards a signing exists already.
  const templateId = conventionSigning.signingOf(store, id) ? undefined : stay.templateId
  return conventionSigning.invite(context, { id, templateId, isResign, isSendSignUrlSms })
}

export const documentHandlers = [
  answer(getCheckInSignLink, (query, context) => invite(context, query)),
  answer(sendCheckInSignSms, ({ id }, context) => void invite(context, { id, isSendSignUrlSms: 1 })),
  answer(getQuitAgreementUrl, ({ checkInId, templateId }, context) => {
    const { store } = context
    const stay = findCheckIn(context, checkInId, 'mk_house_check_in')
    // While no leaving day is known, the preview shows a blank line to fill in.
    const left = ['退房日期', formatDay(stay.ended?.time) || '________'] as const
    return previewOf(store, findTemplate(templateId, TemplateType.checkOut), [...stayFacts(store, stay), left], {})
  }),
]
