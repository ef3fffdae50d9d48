import { computed, shallowRef } from 'vue'
import type { DeliveryForm, PropertyDelivery } from '@/areas/handover/api'
import { editHandover, loadHandover } from '@/areas/handover/flows/editing'
import { toDeliveryForm, toRecord } from '@/areas/handover/rules/record'
import { isRequired } from '@/core/fieldConfig'
import type { QuitState } from './state'
import type { QuitFieldsState } from './useQuitFields'

/** What changes hands with the house. */
export function useHandover({ variant, entry, chosen, record, config }: QuitState, { form, stored }: QuitFieldsState) {
  const { holder, handover: way } = variant
  const loaded = shallowRef<PropertyDelivery>()
  /** A quit that was refused has saved none, so its readings come from the request. */
  const isAsked = entry.again === 'refused'
  /** Gone through and saved by somebody. */
  const done = computed(() => chosen.handover ?? (isAsked ? stored.value?.handover : undefined))
  const handover = computed(() => done.value ?? loaded.value)
  const isWanted = () => Boolean(way && record.data?.hasHandover)

  const ask = () => loadHandover(holder, way!.toQuery(record.data!, form.quiteDate, !entry.again))

  return {
    handover,
    isWanted,
    /** Nobody tells what went with a refused check-out, so the record of the moving in stands there again. */
    isForgotten: computed(() => isAsked && holder === 'checkIn' && !done.value),
    /**
     * Has it at hand for the lines, with the readings of the present leaving day unless somebody has gone through it.
     * False when it didn't come, and the lines would lack what the meters and the damages cost.
     */
    async prepare(): Promise<boolean> {
      if (!isWanted() || done.value || (loaded.value && !way!.isOfDay)) return true
      const present = await ask()
      loaded.value = present ?? loaded.value
      return Boolean(present) || !way!.isOfDay
    },
    isMissing: () => record.data!.hasHandover && isRequired(config.fieldsObj.deliveryConfig) && !done.value,
    /** `isSaved`: with the quit, and not only to work its lines out. */
    toSend({ isSaved = false } = {}): DeliveryForm | undefined {
      const present = handover.value ?? (way?.isOfRoom ? toRecord() : undefined)
      if (!present || !way) return undefined
      const { keepsBrands, isCopy } = way
      const sent = toDeliveryForm(present, {
        keepsBrands,
        isCopy: isCopy === 'always' || (isSaved && isCopy === 'saved'),
      })
      return way.isOfRoom ? { ...sent, buildingHouseEnergyDeliveryList: undefined } : sent
    },
    /** True once it is saved and the lines follow from it. */
    async change(): Promise<boolean> {
      const present = handover.value ?? (await ask())
      const { editor, typesAll } = way!
      const options = { about: `${holder}/quit/${entry.id}`, config: config.fieldsObj.deliveryConfig, typesAll }
      const edited = present && (await editHandover(editor, present, options))
      if (!edited) return false
      chosen.handover = edited
      return Boolean(way!.isCharged)
    },
  }
}

export type QuitHandover = ReturnType<typeof useHandover>
