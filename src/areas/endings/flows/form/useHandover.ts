import { shallowRef } from 'vue'
import type { DeliveryForm, DeliveryQuery, PropertyDelivery } from '@/areas/handover/api'
import { HandoverScene } from '@/areas/handover/codes'
import { editHandover, loadHandover } from '@/areas/handover/flows/editing'
import { toDeliveryForm, toRecord } from '@/areas/handover/rules/record'
import { isRequired } from '@/core/fieldConfig'
import type { QuitState } from './state'

/** What changes hands with the house. */
export function useHandover({ variant: { holder }, entry, form, record, config, has }: QuitState) {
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
    /**
     * Has it at hand for the lines, with the readings of the present leaving day unless the user has gone through it.
     * False when it didn't come, and the lines would lack what the meters and the damages cost.
     */
    async prepare(): Promise<boolean> {
      const { hasHandover, isRoom } = record.data!
      const isForDay = holder === 'tenantContract' && !isRoom
      if (!has('handover') || !hasHandover || isDone || (handover.value && !isForDay)) return true
      const present = await ask()
      handover.value = present ?? handover.value
      return Boolean(present) || !isForDay
    },
    /** Takes up one that was saved before. */
    takeUp(saved: PropertyDelivery | undefined) {
      handover.value = saved
      isDone = Boolean(saved)
    },
    asLeft: () => (isDone ? handover.value : undefined),
    isMissing: () => record.data!.hasHandover && isRequired(config.fieldsObj.deliveryConfig) && !isDone,
    /** `isSaved`: with the quit, and not only to work its lines out. */
    toSend({ isSaved = false } = {}): DeliveryForm | undefined {
      // A room's quit always brings one, be it empty.
      const present = handover.value ?? (record.data!.isRoom ? toRecord() : undefined)
      // An occupant's and that of a room change come from the moving in, whose record stays as it is.
      const isCopy = holder === 'checkIn' || (isSaved && Boolean(entry.nextBegin))
      const options = { keepsBrands: holder === 'ownerContract', isCopy }
      return present && toDeliveryForm(present, options)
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
