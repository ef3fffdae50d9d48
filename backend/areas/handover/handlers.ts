import * as api from '@/areas/handover/api'
import { HandoverScene } from '@/areas/handover/codes'
import { toRecord } from '@/areas/handover/rules/record'
import type { HolderKind } from '@/areas/handover/screens'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { newestFirst } from '../../queries'
import { findRoom } from '../houses/rooms'
import { draftOf, handoverOf, saveHandover, toDelivery, withNewGoods } from './actions'
import { changeRights, findHolder } from './holders'
import { templateOf } from './template'

function load(holder: HolderKind, query: api.DeliveryQuery, context: Context): api.DeliveryReply {
  const { store } = context
  const { bizId, houseId, isView } = query
  const isForQuit = query.quiteDate || (holder === 'checkIn' && isView === undefined)
  const scene = isForQuit ? HandoverScene.moveOut : (query.scene ?? HandoverScene.moveIn)
  if (!bizId) return toRecord(houseId ? templateOf(store, findRoom(context, houseId)) : {})
  const { roomIds } = findHolder(context, holder, bizId, !!isView)
  const isMeant = houseId && (roomIds.includes(houseId) || handoverOf(store, { bizId, scene, roomId: houseId }))
  const key = { bizId, scene, roomId: isMeant ? houseId : (roomIds[0] ?? '') }
  const saved = handoverOf(store, key)
  if (isView) return saved ? toDelivery(store, saved) : toRecord()
  const draft = draftOf(store, key)
  return saved && scene === HandoverScene.moveOut ? draft : withNewGoods(store, key.roomId, draft)
}

function add(holder: HolderKind, bizId: string, form: api.DeliveryForm & { scene: HandoverScene }, context: Context) {
  requireRight(context, changeRights[holder])
  const key = { holder, bizId, scene: form.scene, roomId: findHolder(context, holder, bizId).roomIds[0] ?? '' }
  if (handoverOf(context.store, key)) fail('已有交割记录，请返回后重新打开')
  saveHandover(context.store, key, form)
}

function edit(form: api.DeliveryForm, context: Context): void {
  const handover = ownRecord(context, context.store.handovers.get(form.id), '交割记录不存在')
  requireRight(context, changeRights[handover.holder])
  saveHandover(context.store, handover, form)
}

export const handoverHandlers = [
  answer(api.getCheckInDelivery, (query, context) => load('checkIn', query, context)),
  answer(api.getContractDelivery, (query, context) => load('tenantContract', query, context)),
  answer(api.viewOwnerPropertyDelivery, (query, context) => load('ownerContract', query, context)),
  answer(api.addCheckInDelivery, (form, context) => add('checkIn', form.houseCheckInId, form, context)),
  answer(api.addContractDelivery, (form, context) => add('tenantContract', form.bizId, form, context)),
  answer(api.addOwnerDelivery, (form, context) => add('ownerContract', form.bizId, form, context)),
  answer(api.editCheckInDelivery, edit),
  answer(api.editContractDelivery, edit),
  answer(api.editOwnerDelivery, edit),

  answer(api.listHouseDeliveredGoods, ({ id }, context) => {
    const [latest] = newestFirst(context.store.handovers.by('room', findRoom(context, id).id))
    const { roomGoodsDeliveryList, pubGoodsDeliveryList } = latest ? toDelivery(context.store, latest) : toRecord()
    return { roomGoodsDeliveryList, pubGoodsDeliveryList }
  }),
]
