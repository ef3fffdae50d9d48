// The page on which whoever leaves confirms the settlement, and the invitations to it.
import { signed } from '@/areas/bills/rules/amounts'
import { getQuitConfirmLink } from '@/areas/checkIns/api'
import { netOf, ownLines } from '@/areas/endings/rules/settlement'
import type { HolderKind } from '@/areas/handover/screens'
import { getOwnerQuitConfirmLink } from '@/areas/ownerContracts/api/operations'
import * as signing from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import { inviteToConfirmQuit, withdrawQuitConfirmation } from '@/areas/tenantContracts/api/afterQuit'
import { QuitSync } from '@/areas/tenantContracts/codes'
import type { Mark } from '@/core/marks'
import { formatYuan, type Fen } from '@/core/money'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { sitePage } from '../outside/pages'
import { contactOf, customerOf } from '../people/customers'
import { fillClauses, findTemplate } from '../signing/templates'
import { askToConfirm, mirror } from './actions'
import { leaverOf, quitLink } from './state'
import { quitFacts } from './submission'
import { toContractToQuit } from './views'
import { confirmationPaths } from '@/areas/endings/codes'

const toLeaver = (net: Fen) => `${net < 0 ? '您应收' : '您应付'}${formatYuan(Math.abs(net))}`

for (const path of Object.values(confirmationPaths))
  sitePage<{ q: string }>(path, (store, { q }) => {
    const ending =
      store.endings.all().find(one => q && one.confirmation?.key === q) ?? fail('确认单已失效，请联系管家重新发送', 404)
    const { id, kind, request, confirmation } = ending
    const { billDetails: lines, templateId } = request
    function run() {
      confirmation!.confirmedAt = store.now()
      mirror(store, ending)
      return templateId ? '签署成功' : '确认成功'
    }
    return {
      title: kind === 'checkIn' ? '退房确认单' : '退租确认单',
      facts: [
        ...quitFacts(store, leaverOf(store, kind, id), request).slice(0, 3),
        ...ownLines(lines ?? []).map(
          line => [line.feeSubjectName!, toLeaver(signed(line.feeDirection, line.amount ?? 0))] as const,
        ),
        ['合计', lines ? toLeaver(netOf(lines)) : '后续结账'],
      ],
      paragraphs: templateId ? fillClauses(findTemplate(templateId), []) : undefined,
      closed: confirmation!.confirmedAt ? '已确认' : undefined,
      actions: { confirm: { label: templateId ? '确认签署' : '确认无误', run } },
    }
  })

const marks: Record<HolderKind, Mark[]> = {
  tenantContract: ['mk_contract_tenant_yqqr', 'mk_contract_tenant_tzbjz'],
  ownerContract: ['mk_contract_owner_yqqr', 'mk_contract_owner_yqqz', 'mk_contract_owner_tz'],
  checkIn: ['mk_house_chec_in_yqtfqr', 'mk_house_chec_in_tf'],
}

function unconfirmed(context: Context, id: string) {
  const ending = ownRecord(context, context.store.endings.get(id), '没有可确认的退租信息')
  requireRight(context, marks[ending.kind])
  return ending.confirmation?.confirmedAt ? fail('对方已确认，无需再次邀请') : ending
}

const templateTypes: Record<HolderKind, TemplateType> = {
  tenantContract: TemplateType.tenantQuit,
  ownerContract: TemplateType.ownerQuit,
  checkIn: TemplateType.checkOut,
}

function invite(
  { id, templateId, isResign, isSendSignUrlSms }: signing.SignQuery,
  context: Context,
): signing.SignInvitation {
  const { store } = context
  const ending = unconfirmed(context, id)
  if (templateId) findTemplate(templateId, templateTypes[ending.kind])
  if (isResign || !ending.confirmation) askToConfirm(store, ending)
  const leaver = leaverOf(store, ending.kind, id)
  const signUrl = quitLink(store, ending)!
  if (isSendSignUrlSms)
    store.send({ to: contactOf(customerOf(store, leaver)).phone, text: `请确认您的退租结算：${signUrl}` })
  const { name, phone } = toContractToQuit(context, leaver)
  return { signUrl, signerName: name, signerPhone: phone, quiteConfirmId: ending.confirmation!.key }
}

function linkOf(context: Context, id: string) {
  return { confirmUrl: quitLink(context.store, unconfirmed(context, id)) }
}

export const confirmationHandlers = [
  ...[signing.inviteToSignRenterQuit, signing.inviteToSignOwnerQuit, signing.inviteToSignCheckInQuit].map(endpoint =>
    answer(endpoint, invite),
  ),
  ...[signing.sendOwnerQuitSms, signing.sendCheckInQuitSms, inviteToConfirmQuit].map(endpoint =>
    answer(endpoint, ({ id }, context) => void invite({ id, isSendSignUrlSms: 1 }, context)),
  ),
  answer(getQuitConfirmLink, ({ id }, context) => linkOf(context, id)),
  answer(getOwnerQuitConfirmLink, ({ contractId }, context) => linkOf(context, contractId)),

  answer(withdrawQuitConfirmation, ({ id }, context) => {
    requireRight(context, 'mk_contract_tenant_chtzqrd')
    const ending = unconfirmed(context, id)
    if (!ending.confirmation || ending.kind !== 'tenantContract') fail('没有待确认的退租确认单')
    ending.confirmation = undefined
    context.store.tenantContracts.get(id)!.quit!.breakIsSyncTenant = QuitSync.withdrawn
  }),
]
