import type { GeneratedCommand } from '@/areas/devices/api/commands'
import { CommandQueue, type Relay } from '@/areas/devices/bluetooth/queue'
import type { TransportOptions } from '@/areas/devices/bluetooth/link'
import { update } from '@/core/copy'
import { isOk } from '@/core/request'
import {
  checkStarBleResult,
  checkStarWaterBleResult,
  createStarBleOperation,
  createStarWaterBleOperation,
  getStarWaterNextCmd,
  type MeterAnswer,
} from '../api/bluetooth'
import { MeterCommand } from '../rules/bluetooth'

export const electricMeterSceneList = { WIFI_CONFIG: 7 }
type Scene = keyof typeof electricMeterSceneList

/** What goes to the back end with every answer: which meter it is, and the network that it is to join. */
type MeterIdentity = Omit<MeterAnswer, 'resCmd' | 'respContent'>

function takeIds(meter: MeterIdentity, command: GeneratedCommand | undefined): void {
  const told = command?.extraParam
  if (told) update(meter, { preGatewayId: told.preGatewayId, deviceId: told.deviceId })
}

const relayFor = (meter: MeterIdentity): Relay<Scene> => ({
  wifiScene: electricMeterSceneList.WIFI_CONFIG,
  async generate({ sceneKey, extraParam }) {
    const reply = await createStarBleOperation({
      cmdScene: electricMeterSceneList[sceneKey],
      id: meter.meterId,
      extraParam,
    })
    takeIds(meter, reply.data)
    return reply
  },
  respond: respContent => checkStarBleResult({ ...meter, respContent }).catch(() => undefined),
})

/** The link to a Lumio electric meter. Without tasks it is a plain link, whose answers go to its listener alone. */
export class ElectricMeterBleQueue extends CommandQueue<Scene> {
  constructor(options: TransportOptions = {}, meter: MeterIdentity = { meterId: '' }) {
    super(relayFor(meter), options)
  }
}

/** A water meter's scenes have the numbers of the commands that they carry. */
const waterMeterSceneList = {
  SYNC_CONFIG: MeterCommand.sync,
  WATEROFF_CONFIG: MeterCommand.powerOff,
  WATERON_CONFIG: MeterCommand.powerOn,
  READ_CONFIG: MeterCommand.read,
  CLEAR_CONFIG: MeterCommand.clear,
  INIT_CONFIG: MeterCommand.init,
}
type WaterScene = keyof typeof waterMeterSceneList

const waterRelayFor = (meter: MeterIdentity): Relay<WaterScene> => ({
  async generate({ sceneKey, extraParam }) {
    const announced = await createStarWaterBleOperation({})
    if (!isOk(announced)) return { code: announced.code }
    const reply = await getStarWaterNextCmd({ cmdScene: waterMeterSceneList[sceneKey], id: meter.meterId, extraParam })
    takeIds(meter, reply.data)
    return reply
  },
  respond: respContent => checkStarWaterBleResult({ ...meter, respContent }).catch(() => undefined),
})

export class WaterMeterBleQueue extends CommandQueue<WaterScene> {
  constructor(options: TransportOptions, meter: MeterIdentity) {
    super(waterRelayFor(meter), options)
  }

  /** False too for a command that water meters don't know. */
  async carry(command: number, extraParam?: object): Promise<boolean> {
    const sceneKey = (Object.keys(waterMeterSceneList) as WaterScene[]).find(
      key => waterMeterSceneList[key] === command,
    )
    return !!sceneKey && (await this.run({ sceneKey, extraParam })).ok
  }
}
