import { shallowRef } from 'vue'
import type { DeliveryForm, DeliveryQuery, PropertyDelivery } from '@/areas/handover/api'
import { HandoverScene } from '@/areas/handover/codes'
import { editHandover, loadHandover } from '@/areas/handover/flows/editing'
import { toDeliveryForm } from '@/areas/handover/rules/record'
import { isRequired } from '@/core/fieldConfig'
import type { QuitState } from './state'

/** What changes hands with the house. */
export function useHandover({ variant: { holder }, entry, form, record, config }: QuitState) {
  const handover = shallowRef<PropertyDelivery>()
  /** The user has gone through it and saved it. */
  let isDone = false

  function toQuery(): DeliveryQuery {
    const { id: bizId, houseId, isRoom } = record.data!
    if (holder === 'checkIn') return { bizId, scene: HandoverScene.moveIn }
    if (holder === 'ownerContract') return { bizId, scene: HandoverScene.moveOut }
    const isNew = !entry.isEdit && !entry.resubmit
    return {
      ...{ bizId, houseId: isRoom ? houseId : undefined, quiteDate: form.quiteDate },
      ...{ scene: isNew ? HandoverScene.moveIn : HandoverScene.moveOut, isRealTimeDate: isNew ? 1 : 0 },
    }
  }
  const ask = () => loadHandover(holder, toQuery())

  return {
    handover,
    ask,
    /** Takes up one that was saved before. */
    takeUp(saved: PropertyDelivery | undefined) {
      handover.value = saved
      isDone = Boolean(saved)
    },
    asLeft: () => (isDone ? handover.value : undefined),
    isMissing: () => record.data!.hasHandover && isRequired(config.fieldsObj.deliveryConfig) && !isDone,
    toSend(): DeliveryForm | undefined {
      const sent = handover.value && toDeliveryForm(handover.value, { keepsBrands: holder === 'ownerContract' })
      // An occupant's comes from the moving in, whose record stays as it is.
      return sent && holder === 'checkIn' ? { ...sent, id: undefined } : sent
    },
    /** True once it is saved. */
    async change(): Promise<boolean> {
      const present = handover.value ?? (await ask())
      const editor = holder === 'checkIn' ? 'checkIn' : 'quit'
      const edited = present && (await editHandover(editor, present, { config: config.fieldsObj.deliveryConfig }))
      if (!edited) return false
      handover.value = edited
      return (isDone = true)
    },
  }
}
