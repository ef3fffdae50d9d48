import { useDecision } from '@/components/configured/useDecision'
import { decision, numberOr } from '@/core/decision'

const lowBattery = decision('SMART_DEVICE', 'DOOR_LOCK', 'DOOR_LOCK_LOW_BATTERY_WARNING', numberOr(5))

/** The charge, in percent, from which on a door lock counts as low; the company decides it. */
export const useLowBattery = () => useDecision(lowBattery)
