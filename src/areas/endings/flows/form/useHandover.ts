import { shallowRef } from 'vue'
import type { PropertyDelivery } from '@/areas/handover/api'
import { HandoverScene } from '@/areas/handover/codes'
import { editHandover, loadHandover } from '@/areas/handover/flows/editing'
import { toDeliveryForm } from '@/areas/handover/rules/record'
import { isRequired } from '@/core/fieldConfig'
import type { QuitState } from './state'

/** What changes hands with the house. */
export function useHandover({ variant: { holder }, isOfStored, form, record, config }: QuitState) {
  const handover = shallowRef<PropertyDelivery>()
  /** The user has gone through it and saved it. */
  let isDone = false

  const ask = () =>
    loadHandover(holder, {
      ...{ bizId: record.data!.id, houseId: record.data!.houseId },
      ...(holder === 'ownerContract' || isOfStored
        ? { scene: HandoverScene.moveOut, isRealTimeDate: 0 }
        : { scene: HandoverScene.moveIn, isRealTimeDate: 1, quiteDate: form.quiteDate }),
    })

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
    toSend: () => handover.value && toDeliveryForm(handover.value, { keepsBrands: holder === 'ownerContract' }),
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
