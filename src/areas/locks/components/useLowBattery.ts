import { lowBattery } from '../rules/decisions'
import { useDecision } from '@/components/configured/useDecision'

/** The charge, in percent, from which on a door lock counts as low; the company decides it. */
export const useLowBattery = () => useDecision(lowBattery)
