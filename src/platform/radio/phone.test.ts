/*
 * Makes the plugin's write fail with each message and checks the code that the phone radio throws
 * for it.
 */
import { expect, it, vi } from 'vitest'
import { createPhoneRadio } from './phone'
import { BleCode } from './types'

/**
 * `vi.mock` is lifted above the imports, so its factory needs a mock that is lifted too.
 */
const write = vi.hoisted(() => vi.fn())
vi.mock('@capacitor-community/bluetooth-le', () => ({ BleClient: { write } }))

// In the plugin's own words.
it.each([
  ['Writing characteristic failed with status code 200.', BleCode.unsupported],
  ['Writing is not permitted.', BleCode.unsupported],
  ['Not connected to device.', BleCode.linkLost],
  ['Connection timeout.', BleCode.timedOut],
  ['Connection failed with status 133 (GATT_ERROR).', BleCode.connectFailed],
  ['Connection failed with status 8 (GATT_CONN_TIMEOUT).', BleCode.connectFailed],
  ['Permission denied.', BleCode.notOpened],
])('knows what "%s" means', async (message, code) => {
  write.mockRejectedValueOnce(new Error(message))
  const address = { deviceId: 'd', service: 's', characteristic: 'c' }
  // The first matching pattern decides: "Not connected to device." also fits the last one,
  // `/connect/`, but meets `/not connected/` before it and gives `linkLost`.
  await expect(createPhoneRadio().central.write(address, new Uint8Array(1), 'write')).rejects.toMatchObject({ code })
})
