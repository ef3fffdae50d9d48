import { BleCode, BleError, type Radio } from '@/platform/radio'
import type { BleAdapter } from './adapter'
import { isStaleLinkError } from './errors'
import { delay, ignoring, withTimeout } from './timing'

const CONNECT_TIME = 15_000
/** Some phones never answer, not even that their time is up. */
export const CONNECT_GUARD = 16_000

export const createLink = ({ central }: Radio, deviceId: string): Promise<void> =>
  withTimeout(central.connect(deviceId, CONNECT_TIME), CONNECT_GUARD, 'connect')

/** Closes a link that the phone still holds and makes a new one; if that isn't enough, with a new adapter. */
export async function rebuildLink(radio: Radio, adapter: BleAdapter, deviceId: string): Promise<void> {
  await ignoring(radio.central.disconnect(deviceId))
  await delay(400)
  try {
    await createLink(radio, deviceId)
  } catch (error) {
    if (!isStaleLinkError(error)) throw error
    if (!(await adapter.reset())) throw new BleError(BleCode.switchedOff)
    await delay(200)
    await createLink(radio, deviceId)
  }
}

/** Gives a new link the pauses that phones need, and asks for larger packets where that can be done. */
export async function settleLink({ central, platformType }: Radio, deviceId: string): Promise<void> {
  await delay(platformType === 'ios' ? 800 : 500)
  if (platformType === 'harmony') await ignoring(central.requestMtu?.(deviceId, 512))
  if (platformType === 'android') {
    await ignoring(withTimeout(ignoring(central.requestMtu?.(deviceId, 247)), 3000))
    await delay(200)
  }
}
