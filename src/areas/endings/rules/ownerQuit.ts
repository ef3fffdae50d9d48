import { HandoverScene } from '@/areas/handover/codes'
import { toDeliveryForm, toRecord } from '@/areas/handover/rules/record'
import type { QuitRequest } from '../api'

/** The quit of an owner's contract names its handling otherwise, and always holds a handover, be it an empty one. */
export function toOwnerQuit({
  renterPayMethodType,
  renterPayInfo,
  otherAllocationList: _shares,
  actualQuitBill: _actual,
  originalQuitBill: _original,
  ...quit
}: QuitRequest): QuitRequest {
  return {
    ...quit,
    ownerPayMethodType: renterPayMethodType,
    ownerPayInfo: renterPayInfo ?? {},
    propertyDelivery: quit.propertyDelivery ?? { ...toDeliveryForm(toRecord()), sceneType: HandoverScene.moveOut },
  }
}
