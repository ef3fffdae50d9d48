import { delay } from '@/areas/devices/bluetooth/timing'
import { showBluetoothPrompt } from '@/areas/devices/flows/prompts'
import { viewMeter } from '@/areas/meters/api/detail'
import { ElectricMeterBleQueue } from '@/areas/meters/bluetooth/queue'
import { METER_SERVICE } from '@/areas/meters/rules/bluetooth'
import { okReply } from '@/core/request'
import { checkStarWifi, getStarWifiCmd, type MeterNetwork, type WifiFrames } from '../api/scan'

const JOINING_TIME = 120_000
/** A meter that has just been connected to overhears what it is told. */
const SETTLING_TIME = 4000

/** Finds the meter and writes the network's name and then its password. Brings the two answers, or nothing. */
function exchange(link: ElectricMeterBleQueue, sn: string, frames: WifiFrames): Promise<string[] | undefined> {
  return new Promise(resolve => {
    const answers: string[] = []
    let isFound = false
    const giveUp = () => resolve(undefined)
    link.addReceiveListener(async event => {
      if (event.name === 'find_bles' && !isFound && event.device.localName === `TW_${sn}`) {
        isFound = true
        link.aimAt(event.device, METER_SERVICE)
        await link.connect()
      } else if (event.name === 'subscription_successful') {
        await delay(SETTLING_TIME)
        if (link.isSubscribed) await link.write(frames.ssidResCmd, giveUp)
      } else if (event.name === 'subscribe_change' && !answers.includes(event.hex)) {
        if (answers.push(event.hex) === 1) await link.write(frames.pwdResCmd, giveUp)
        else resolve(answers.map(hex => hex.toUpperCase()))
      } else if (event.name === 'not_author') await showBluetoothPrompt().then(giveUp)
      else if (event.name === 'disconnect' || event.name === 'connect_error') giveUp()
    })
    void link.startScan()
  })
}

/** Tells a Lumio meter its Wi-Fi over Bluetooth. True once it has joined; undefined when it was stopped. */
export async function joinNetwork(network: MeterNetwork, signal: AbortSignal): Promise<boolean | undefined> {
  const link = new ElectricMeterBleQueue()
  let isOver = false

  async function join(): Promise<boolean> {
    const meter = (await okReply(viewMeter.electric({ id: network.meterId })))?.data
    const frames = meter && (await okReply(getStarWifiCmd(network)))?.data
    if (!meter || !frames || isOver) return false
    const [ssidResCmd, pwdResCmd] = (await exchange(link, meter.sn, frames)) ?? []
    if (!ssidResCmd || !pwdResCmd) return false
    return (await okReply(checkStarWifi({ ...network, ssidResCmd, pwdResCmd, seq: frames.seq })))?.data === 1
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  const limit = new Promise<false | undefined>(resolve => {
    timer = setTimeout(resolve, JOINING_TIME, false)
    signal.addEventListener('abort', () => resolve(undefined))
  })
  try {
    return await Promise.race([join(), limit])
  } finally {
    isOver = true
    clearTimeout(timer)
    link.closeBluetooth()
  }
}
