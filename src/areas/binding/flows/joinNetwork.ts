import { delay } from '@/areas/devices/bluetooth/timing'
import { showBluetoothPrompt } from '@/areas/devices/flows/prompts'
import { viewMeter } from '@/areas/meters/api/detail'
import { checkStarBleResult, createStarBleOperation } from '@/areas/meters/api/bluetooth'
import { ElectricMeterBleQueue, electricMeterSceneList } from '@/areas/meters/bluetooth/queue'
import { METER_SERVICE } from '@/areas/meters/rules/bluetooth'
import { okReply } from '@/core/request'
import { checkStarWifi, type MeterNetwork, type WifiAnswers } from '../api/scan'

const JOINING_TIME = 120_000
/** A meter that has just been connected to overhears what it is told. */
const SETTLING_TIME = 4000
const CHECK_PAUSE = 3000

interface Frames {
  name: string
  /** The one with the password is made from the meter's answer to the first. */
  password: (answer: string) => Promise<string | undefined>
}

/** Finds the meter and writes the network's name and then its password. Brings the two answers, or nothing. */
function exchange(link: ElectricMeterBleQueue, sn: string, frames: Frames): Promise<string[] | undefined> {
  return new Promise(resolve => {
    const answers: string[] = []
    let isFound = false
    let password: Promise<string | undefined> | undefined
    const giveUp = () => resolve(undefined)

    async function hear(hex: string) {
      if (!answers.includes(hex)) answers.push(hex)
      if (answers.length > 1) return resolve(answers.map(answer => answer.toUpperCase()))
      // A meter that repeats its first answer has missed the password.
      const frame = await (password ??= frames.password(hex))
      if (frame) await link.write(frame, giveUp)
      else giveUp()
    }

    link.addReceiveListener(async event => {
      if (event.name === 'find_bles' && !isFound && event.device.localName === `TW_${sn}`) {
        isFound = true
        link.aimAt(event.device, METER_SERVICE)
        await link.connect()
      } else if (event.name === 'subscription_successful') {
        await delay(SETTLING_TIME)
        if (link.isSubscribed) await link.write(frames.name, giveUp)
      } else if (event.name === 'subscribe_change') await hear(event.hex)
      else if (event.name === 'not_author') await showBluetoothPrompt().then(giveUp)
      else if (event.name === 'disconnect' || event.name === 'connect_error') giveUp()
    })
    void link.startScan()
  })
}

/** Tells a Lumio meter its Wi-Fi over Bluetooth. True once it has joined; undefined when it was stopped. */
export async function joinNetwork(network: MeterNetwork, signal: AbortSignal): Promise<boolean | undefined> {
  const { meterId, ssid, pwd } = network
  const link = new ElectricMeterBleQueue()
  let isOver = false

  /** A check that is refused or lost says nothing of the meter, which may be joining meanwhile. */
  async function check(answers: WifiAnswers): Promise<boolean> {
    for (let silent = false; !isOver; silent = true) {
      const reply = await okReply(checkStarWifi({ ...network, ...answers }, { silent }))
      if (reply) return reply.data === 1
      await delay(CHECK_PAUSE)
    }
    return false
  }

  async function join(): Promise<boolean> {
    const meter = (await okReply(viewMeter.electric({ id: meterId })))?.data
    const scene = { cmdScene: electricMeterSceneList.WIFI_CONFIG, id: meterId, extraParam: { ssid, pwd } }
    const command = meter && (await okReply(createStarBleOperation(scene)))?.data
    if (!meter || !command?.content || isOver) return false
    const { preGatewayId, deviceId } = command.extraParam ?? {}
    const [ssidResCmd, pwdResCmd] =
      (await exchange(link, meter.sn, {
        name: command.content,
        password: async respContent =>
          (await okReply(checkStarBleResult({ ...network, respContent, preGatewayId, deviceId })))?.data?.cmdContent,
      })) ?? []
    if (!ssidResCmd || !pwdResCmd) return false
    return check({ ssidResCmd, pwdResCmd, seq: command.traceId })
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
