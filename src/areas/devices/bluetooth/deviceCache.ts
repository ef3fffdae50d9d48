import { deviceStorage } from '@/core/storage'

/** The id that this phone has given to the device that advertises the name `uid`. */
interface BleDeviceIdRecord {
  uid: string
  deviceId: string
}

const KEY = 'device_storage'
const MOST = 50

const getDeviceList = () => deviceStorage.get<BleDeviceIdRecord[]>(KEY) ?? []

/** For phones that hide the addresses of devices. */
export const bleDeviceCache = {
  getDeviceList,
  getDeviceId: (uid: string) => getDeviceList().find(entry => entry.uid === uid)?.deviceId,
  addOrUpdateDevice(uid: string, deviceId: string): void {
    const list = getDeviceList()
    const known = list.find(entry => entry.uid === uid)
    if (known) known.deviceId = deviceId
    else list.push({ uid, deviceId })
    deviceStorage.set(KEY, list.slice(-MOST))
  },
  removeDevice(uid: string): void {
    deviceStorage.set(
      KEY,
      getDeviceList().filter(entry => entry.uid !== uid),
    )
  },
}
