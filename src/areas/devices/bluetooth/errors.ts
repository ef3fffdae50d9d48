import { BleCode, type BleError } from '@/platform/radio/types'

function read(error: unknown) {
  const { code, message = '' } = Object(error) as Partial<BleError>
  return { code, message }
}

export const hasCode = (error: unknown, ...codes: number[]): boolean => codes.includes(Number(read(error).code))

/** The phone still holds a link that the app has given up. */
export const isStaleLinkError = (error: unknown): boolean =>
  read(error).code === BleCode.alreadyConnected || /already\s*connect/i.test(read(error).message)

/** The characteristic doesn't take this kind of write. */
export const isUnsupported = (error: unknown): boolean =>
  hasCode(error, BleCode.unsupported) || read(error).message.includes('property not support')

/** After these the adapter isn't trusted until it has been opened anew. */
export const isAdapterError = (error: unknown): boolean =>
  hasCode(error, BleCode.notOpened, BleCode.switchedOff) || /timeout/i.test(read(error).message)
