import type { SimulatedDevice } from '@/platform/radio/simulated'
import { answerLink } from '../../context'
import { nearbyLocks } from '../locks/state'
import { nearbyMeters } from '../meters/state'
import { takeAnswer } from './frames'

const sources = [nearbyLocks, nearbyMeters]

/** What the simulated Bluetooth of a browser asks: the devices in range, and what they tell their vendor's cloud. */
export const simulationHandlers = [
  answerLink('/isc/simulated/nearby', (_query, { store }): SimulatedDevice[] => sources.flatMap(of => of(store)), {
    isChange: false,
  }),
  answerLink<{ answer: number[] }>(
    '/isc/simulated/report',
    ({ answer }, { store }) => void takeAnswer(store, Buffer.from(answer).toString('hex')),
  ),
]
