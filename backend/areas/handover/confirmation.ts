import type { GoodsLine } from '@/areas/handover/api'
import { HandoverScene } from '@/areas/handover/codes'
import { damageText, isMeter, valueText, valueTypeName } from '@/areas/handover/rules/lines'
import { goodsLists, meterLists } from '@/areas/handover/rules/record'
import {
  getPropertyDeliveryCode,
  inviteOwnerDeliveryConfirm,
  inviteRenterDeliveryConfirm,
  inviteRenterMultipleDeliveryConfirm,
} from '@/areas/signing/api'
import { answer, fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { placeOf } from '../houses/whereabouts'
import { outsidePage, sitePage, type OutsideView } from '../outside/pages'
import { contactOf, customerOf } from '../people/customers'
import { findHolder } from './holders'
import type { Handover } from './model'

const describe = (line: GoodsLine): [string, string] => [
  line.name,
  isMeter(line) ? `${valueTypeName(line.valueType)} ${valueText(line)}` : `${valueText(line)}，${damageText(line)}`,
]

const factsOf = (store: Store, { roomId, lists }: Handover): [string, string][] => [
  ['房源', placeOf(store, roomId).fullAddress],
  ...[...goodsLists, ...meterLists]
    .flatMap((list): GoodsLine[] => lists[list])
    .filter(line => line.value !== undefined)
    .map(describe),
]

/** One page confirms all the houses of a contract in a scene. */
function confirmationView(store: Store, { deliveryId }: { deliveryId?: string }): OutsideView {
  const { bizId, scene } = store.handovers.get(deliveryId) ?? fail('交割记录不存在', 404)
  const all = store.handovers.by('record', bizId).filter(handover => handover.scene === scene)
  function confirm() {
    for (const handover of all) handover.confirmedAt ??= store.now()
    return '确认成功'
  }
  return {
    title: scene === HandoverScene.moveIn ? '入住交割单' : '退租交割单',
    facts: all.flatMap(handover => factsOf(store, handover)),
    paragraphs: all.flatMap(({ comment }) => comment || []),
    closed: all.every(handover => handover.confirmedAt) ? '已确认' : undefined,
    actions: { confirm: { label: '确认交割', run: confirm } },
  }
}

const confirmation = outsidePage('handoverConfirm', confirmationView)
sitePage('/pages/contract/confirmRenterDelivery', confirmationView)
sitePage('/pages/contract/confirmRenterMultipleDelivery', confirmationView)
sitePage('/pages/contract/confirmOwnerDelivery', confirmationView)

function invitationTo({ id }: { id: string }, context: Context) {
  const { store } = context
  const { holder, bizId } = ownRecord(context, store.handovers.get(id), '交割记录不存在')
  const { phone } = contactOf(customerOf(store, findHolder(context, holder, bizId)))
  return { phone, link: confirmation.link(store, { deliveryId: id }) }
}

function invite(query: { id: string }, context: Context): void {
  const { phone, link } = invitationTo(query, context)
  context.store.send({ to: phone, text: `请确认物业交割单：${link}` })
}

export const confirmationHandlers = [
  answer(inviteRenterDeliveryConfirm, invite),
  answer(inviteRenterMultipleDeliveryConfirm, invite),
  answer(inviteOwnerDeliveryConfirm, invite),
  answer(getPropertyDeliveryCode, (query, context) => invitationTo(query, context).link),
]
