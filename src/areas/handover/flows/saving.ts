/*
 * Sends an edited handover to the server and answers whether that succeeded. `send` chooses the
 * endpoint by the holder and by whether the form has an id, and `saveHandover` reports the
 * outcome. One house of a contract over several takes another way, through `settleHouse`, which
 * may pass the settling on to a bill screen.
 */
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'
import {
  addCheckInDelivery,
  addContractDelivery,
  addOwnerDelivery,
  editCheckInDelivery,
  editContractDelivery,
  editOwnerDelivery,
  previewHandoverSettlement,
  settleHandover,
  type DeliveryForm,
  type HouseDelivery,
} from '../api'
import { HandoverScene } from '../codes'
import type { HolderKind } from '../screens'

export interface HandoverPlace {
  holder: HolderKind
  bizId: string
  scene: HandoverScene
}

function send({ holder, bizId, scene }: HandoverPlace, form: DeliveryForm): Promise<Envelope<void>> {
  if (holder === 'checkIn') {
    // The list of building meters is taken out here, so a check-in's request goes without it.
    const { buildingHouseEnergyDeliveryList: _building, ...own } = form
    return own.id ? editCheckInDelivery(own) : addCheckInDelivery({ ...own, houseCheckInId: bizId, scene })
  }
  // The add and edit endpoints of either contract take the same shape, so choosing the pair is
  // enough.
  const [add, edit] =
    holder === 'ownerContract' ? [addOwnerDelivery, editOwnerDelivery] : [addContractDelivery, editContractDelivery]
  // An edit is found by the form's own id; only a new handover has to name the record it belongs
  // to.
  return form.id ? edit({ ...form, scene }) : add({ ...form, bizId, scene })
}

export async function saveHandover(place: HandoverPlace, form: DeliveryForm): Promise<boolean> {
  if (!(await okReply(send(place, form)))) return false
  toast('编辑成功')
  return true
}

/** Hands over one house of a contract over several. What a moving out costs is shown as a bill first. */
export async function settleHouse(
  { bizId, scene }: HandoverPlace,
  { houseId, fullAddress }: HouseDelivery,
  { fileIds, rmFileIds, ...form }: DeliveryForm,
): Promise<boolean> {
  // Settling expects the file ids under other names than the form uses, so they are taken out and
  // renamed.
  const settlement = { ...form, scene, bizId, houseId, fileIdList: fileIds, rmFileIdList: rmFileIds }
  // If the preview fails, nothing is settled. If it has lines, the bill screen's answer decides
  // the result; if it has none, the house is settled directly below, as for a moving in.
  if (scene === HandoverScene.moveOut) {
    const preview = await okReply(previewHandoverSettlement(settlement))
    if (!preview) return false
    const lines = preview.data?.detailList ?? []
    if (lines.length)
      return !!(await open('pages/contractSubcontract/tenant/deliveryBill', {}, { fullAddress, settlement, lines }))
  }
  if (!(await okReply(settleHandover(settlement)))) return false
  toast('交割成功')
  return true
}
