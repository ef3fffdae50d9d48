import { BleCode, type Radio, type WriteType } from '@/platform/radio/types'
import type { Channel } from './channel'
import { hasCode, isUnsupported } from './errors'
import { delay } from './timing'

type Send = (bytes: Uint8Array, type: WriteType | undefined, characteristic?: string) => Promise<void>
type Strategy = (send: Send, channel: Channel, bytes: Uint8Array) => Promise<void>

const HARMONY_SLICE = 512

/** Phones don't always confirm a write: one that hasn't failed within this time counts as done. */
const unlessItFails = (write: Promise<void>, time: number) => Promise.race([write, delay(time)])

const inSlices: Strategy = async (send, { writeType }, bytes) => {
  for (let start = 0; start < bytes.length; start += HARMONY_SLICE) {
    if (start > 0) await delay(20)
    await send(bytes.slice(start, start + HARMONY_SLICE), writeType)
  }
}

/** Android phones misreport what a characteristic takes, so every way is tried; the channel remembers the one that works. */
const everyWay: Strategy = async (send, channel, bytes) => {
  let failure: unknown
  for (const characteristic of new Set([channel.write, ...channel.writable])) {
    for (const type of new Set([channel.writeType, 'writeNoResponse', 'write', undefined] as const)) {
      try {
        await unlessItFails(send(bytes.slice(), type, characteristic), type === 'write' ? 2000 : 200)
        channel.write = characteristic
        channel.writeType = type ?? channel.writeType
        return
      } catch (error) {
        if (!isUnsupported(error) && !hasCode(error, BleCode.timedOut)) throw error
        failure = error
      }
    }
  }
  throw failure
}

const withSecondTry: Strategy = (send, { writeType }, bytes) =>
  unlessItFails(
    send(bytes, writeType).catch(() => send(bytes, 'write')),
    150,
  )

const strategies = { harmony: inSlices, android: everyWay, ios: withSecondTry, web: withSecondTry }

/** Writes one frame in the way that this kind of phone needs. */
export function writeBytes(radio: Radio, deviceId: string, channel: Channel, bytes: Uint8Array): Promise<void> {
  const send: Send = (part, type, characteristic = channel.write) =>
    radio.central.write({ deviceId, service: channel.service, characteristic }, part, type)
  return strategies[radio.platformType](send, channel, bytes)
}
