import type { SimulatedDevice } from '@/platform/radio/simulated'
import { answerLink, FileReply } from '../../context'
import { nearbyLocks } from '../locks/state'
import { nearbyMeters } from '../meters/state'
import { takeAnswer } from './frames'

const sources = [nearbyLocks, nearbyMeters]

/**
 * What the simulated Bluetooth of a browser asks: the devices in range, and what they tell their vendor's cloud. No
 * gateway knows of this, so the devices come bare, without the envelope of its replies.
 */
export const simulationHandlers = [
  answerLink(
    '/isc/simulated/nearby',
    (_query, { store }) => {
      const devices: SimulatedDevice[] = sources.flatMap(of => of(store))
      return new FileReply(Buffer.from(JSON.stringify(devices)), 'application/json')
    },
    { isChange: false },
  ),
  answerLink<{ answer: number[] }>(
    '/isc/simulated/report',
    ({ answer }, { store }) => void takeAnswer(store, Buffer.from(answer).toString('hex')),
  ),
]
