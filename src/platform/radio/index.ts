import { isPhone } from '../result'
import { createPhoneRadio } from './phone'
import { createBrowserRadio } from './simulated'
import type { Radio } from './types'

export * from './types'

/** Bluetooth, Wi-Fi and their switches. The build for production leaves the simulated devices out. */
export const radio: Radio =
  import.meta.env.MODE !== 'production' && !isPhone ? createBrowserRadio() : createPhoneRadio()

export const getSystemSwitchState = () => radio.switches()
