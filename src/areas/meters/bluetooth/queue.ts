import { CommandQueue, type Relay } from '@/areas/devices/bluetooth/queue'
import type { TransportOptions } from '@/areas/devices/bluetooth/transport'
import { checkStarBleResult, createStarBleOperation, type MeterAnswer } from '../api/bluetooth'

const electricMeterSceneList = { WIFI_CONFIG: 7 }
type Scene = keyof typeof electricMeterSceneList

/** What goes to the back end with every answer: which meter it is, and the network that it is to join. */
type MeterIdentity = Omit<MeterAnswer, 'resCmd' | 'respContent'>

const relayFor = (meter: MeterIdentity): Relay<Scene> => ({
  wifiScene: electricMeterSceneList.WIFI_CONFIG,
  async generate({ sceneKey, extraParam }) {
    const reply = await createStarBleOperation({
      cmdScene: electricMeterSceneList[sceneKey],
      id: meter.meterId,
      extraParam,
    })
    const told = reply.data?.extraParam
    if (told) Object.assign(meter, { preGatewayId: told.preGatewayId, deviceId: told.deviceId })
    return reply
  },
  respond: respContent => checkStarBleResult({ ...meter, respContent }).catch(() => undefined),
})

/** The link to a Lumio electric meter. Without tasks it is a plain link, whose answers go to its listener alone. */
export class ElectricMeterBleQueue extends CommandQueue<Scene> {
  constructor(options: TransportOptions = {}, meter: MeterIdentity = { meterId: '' }) {
    super(relayFor(meter), { ...options, disconnectSendCmd: false })
  }
}
