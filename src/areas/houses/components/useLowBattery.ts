import { ref, type Ref } from 'vue'
import { getBizDecision } from '@/core/api/configuration'
import { isOk } from '@/core/request'

const UNKNOWN = 5

/** The charge, in percent, from which on a door lock counts as low; the company decides it. */
export function useLowBattery(): Ref<number> {
  const percent = ref(0)
  getBizDecision({ bizPoint: 'DOOR_LOCK', mark: 'DOOR_LOCK_LOW_BATTERY_WARNING', module: 'SMART_DEVICE' })
    .then(reply => (percent.value = isOk(reply) && reply.data ? Number(reply.data.value ?? 0) : UNKNOWN))
    .catch(() => (percent.value = UNKNOWN))
  return percent
}
