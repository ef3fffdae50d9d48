import { hexToBuffer } from '@/areas/devices/bluetooth/bytes'
import { hasCode } from '@/areas/devices/bluetooth/errors'
import { delay, ignoring } from '@/areas/devices/bluetooth/timing'
import { showBluetoothPrompt } from '@/areas/devices/flows/prompts'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { BleCode, radio, type Advertisement } from '@/platform/radio'
import { getStarSwitchCmd } from '../api/bluetooth'
import { MeterCommand } from '../rules/bluetooth'

const SERVICE = '000018f0-0000-1000-8000-00805f9b34fb'
const CHARACTERISTIC = '00002af0-0000-1000-8000-00805f9b34fb'
const MOST_FAILURES = 3
const ADVERTISING_TIME = 2000

/** An iPhone can advertise nothing but the ids of services, so there the command travels as one. */
const advertisementOf = (cmd: string): Advertisement =>
  radio.platformType === 'ios'
    ? { serviceUuid: `000018f0-0000-1000-${cmd}` }
    : { manufacturerId: 0x01bb, data: hexToBuffer(`${cmd}00100000f0180000`) }

/** Switches meters to Bluetooth by advertising a command to them. Its failures count for as long as it lives. */
export function createWaker() {
  const { peripheral } = radio
  const stop = () => ignoring(peripheral?.close())
  let failures = 0

  /** "failed": the user has been told why. */
  async function wake(meterId: string): Promise<'done' | 'failed' | 'advertisingFailed'> {
    if (!peripheral) return 'advertisingFailed'
    const askForBluetooth = () => (void showBluetoothPrompt(), 'failed' as const)
    if (
      !(await peripheral.open().then(
        () => true,
        () => false,
      ))
    )
      return askForBluetooth()

    const bleModeAsc = radio.platformType === 'ios' ? 0 : 1
    const reply = await okReply(
      getStarSwitchCmd({ meterId, cmdType: MeterCommand.switchToBluetooth, bleMode: 0, bleModeAsc }),
    )
    const cmd = reply?.data?.cmd
    if (reply && !cmd) toast('获取命令失败')
    if (!cmd) return 'failed'

    do {
      try {
        await peripheral.addService(SERVICE, CHARACTERISTIC)
        await peripheral.advertise(advertisementOf(cmd))
        await delay(ADVERTISING_TIME)
        return 'done'
      } catch (error) {
        if (hasCode(error, BleCode.switchedOff)) return askForBluetooth()
      } finally {
        await stop()
      }
    } while (++failures < MOST_FAILURES)
    return 'advertisingFailed'
  }

  return { wake, stop }
}
