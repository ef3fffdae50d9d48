// How each vendor's cloud writes a device, and by what it knows one again.
import type { ListedVendor } from '@/areas/binding/api/vendors'
import type { DeviceKind } from '@/areas/binding/codes'
import { toMac } from '@/areas/devices/rules/mac'
import type { Store } from '../../store'
import { placeOf } from '../houses/whereabouts'
import type { Held } from './devices'

/**
 * Restates a lock or meter as neutral facts, which the dialects then give the vendors' field
 * names. Gateway, home and room are derived from the sn: 123456 gives GW1234, H123456 and R123456,
 * so numbers that differ just in their last two digits share a gateway.
 */
export function factsOf(store: Store, device: Held) {
  const { id, sn, name, isOnline, mac = '', type } = device
  // States become numbers here, and they do not all run the same way: an online device has online
  // 1 but health 0. A lock has neither isCutOff nor isSingleRate and so gets valve 0 and rates 1.
  return {
    ...{ id, sn, name, type },
    mac: toMac(mac),
    address: device.address ?? placeOf(store, device.roomId).fullAddress,
    model: `M${device.brand}-2`,
    gateway: `GW${sn.slice(-6, -2)}`,
    home: `H${sn.slice(-6)}`,
    room: `R${sn.slice(-6)}`,
    online: isOnline ? 1 : 2,
    health: isOnline ? 0 : 3,
    valve: device.isCutOff ? 1 : 0,
    rates: device.isSingleRate ? 0 : 1,
  }
}

/**
 * Taken from what factsOf returns, so a dialect that names a fact it does not give fails the type
 * check.
 */
export type Fact = keyof ReturnType<typeof factsOf>

/**
 * Ties a vendor's field names to facts: the key is the vendor's word, the value says which fact it
 * holds. Without a record, a vendor has just the way its devices are named in a binding.
 */
export interface Dialect {
  /** The fields of its records; each can also be searched in. */
  record?: Record<string, Fact>
  /** Further criteria of its list. */
  asks?: Record<string, Fact>
  /** The fields of a binding that may name the device, and what they hold. */
  knownBy: readonly [fields: readonly string[], fact: Fact]
}

/**
 * Made to be spread into a dialect: by('id', 'uuid', 'meterId') gives the knownBy [['uuid',
 * 'meterId'], 'id']. The fact comes first, and the order of the fields is the order in which
 * identify tries them.
 */
const by = (fact: Fact, ...fields: string[]) => ({ knownBy: [fields, fact] as const })

/**
 * Serves locks and meters alike, so a change here reaches both. Its uuid holds the id and not the
 * sn, and the name and uuid of the gateway are the same fact.
 */
const yunding: Dialect = {
  record: {
    uuid: 'id',
    sn: 'sn',
    custName: 'name',
    houseAddress: 'address',
    address: 'address',
    roomId: 'room',
    homeId: 'home',
    modelName: 'model',
    gwName: 'gateway',
    gwUuid: 'gateway',
    gwOnlineStatus: 'online',
    onlineStatus: 'online',
  },
  ...by('id', 'uuid'),
}

/**
 * The type demands an entry for each listed vendor and lets others, such as leqi, stand beside
 * them. The same field can mean different things: uuid is the sn for star but the id for nation,
 * so an entry can't be copied from its neighbour unchecked. Sakura's locks are known by their
 * room, which stems from the last six characters of the sn; those must differ between its locks.
 */
const locks: Record<ListedVendor<'lock'>, Dialect> & Record<string, Dialect> = {
  star: { record: { id: 'id', sn: 'sn', name: 'name' }, ...by('sn', 'uuid') },
  yunding,
  guojia: {
    record: {
      lockNo: 'sn',
      gwNo: 'gateway',
      houseCode: 'home',
      roomCode: 'room',
      address: 'address',
      model: 'model',
      onlineStatus: 'online',
      gwOnlineStatus: 'online',
    },
    asks: { houseNo: 'home', roomNo: 'room' },
    ...by('sn', 'uuid'),
  },
  leqi: by('sn', 'lockId'),
  sciener: { record: { id: 'id', lockMac: 'mac', lockName: 'name', lockAlias: 'address' }, ...by('id', 'id') },
  zhiFang: { record: { deviceId: 'sn', deviceName: 'name' }, ...by('sn', 'uuid') },
  marstech: {
    record: {
      marsDeviceId: 'id',
      deviceSn: 'sn',
      deviceName: 'name',
      deviceModel: 'model',
      mac: 'mac',
      networkStatus: 'online',
    },
    ...by('id', 'deviceId'),
  },
  vooct: by('sn', 'uuid'),
  weiies: { record: { deviceId: 'sn', deviceHouseId: 'home', roomNumber: 'room' }, ...by('sn', 'deviceId') },
  hbs: by('sn', 'deviceId'),
  adel: { record: { roomNo: 'sn', deviceId: 'id', plRoomName: 'address' }, ...by('sn', 'uuid') },
  sakura: { record: { roomId: 'room', deviceId: 'id', lockMac: 'mac', roomName: 'address' }, ...by('room', 'roomId') },
  nation: { record: { uuid: 'id', sn: 'sn', name: 'name' }, ...by('id', 'uuid') },
  chidu: by('sn', 'uuid'),
  ruiwei: {
    record: { lockId: 'id', sn: 'sn', lockCode: 'name', gatewayCode: 'gateway', remark: 'address' },
    asks: { name: 'name' },
    ...by('id', 'lockId'),
  },
  linghu: by('sn', 'deviceId'),
}

/**
 * For vendors whose records differ just in what they call the address: numbered('rmName') puts it
 * under rmName. Lists show both id and sn, but a binding names the device by sn.
 */
const numbered = (address: string): Dialect => ({
  record: { deviceId: 'id', uuid: 'sn', deviceName: 'name', [address]: 'address' },
  ...by('sn', 'uuid'),
})

/**
 * One table for electric and water meters. Watch fields that share a name: status is online for
 * elecwatt, health for seebest and valve for narun, and the address of chtqdq holds the sn while
 * its description holds the address.
 */
const meters: Record<ListedVendor<'electric'> | ListedVendor<'water'>, Dialect> & Record<string, Dialect> = {
  star: {
    record: { meterId: 'id', sn: 'sn', name: 'name', installAddress: 'address', type: 'type' },
    asks: { address: 'address' },
    ...by('id', 'uuid', 'meterId'),
  },
  yunding,
  powerbee: { record: { uuid: 'id', deviceId: 'id', sn: 'sn', deviceName: 'name' }, ...by('id', 'uuid') },
  joy: {
    record: {
      deviceNo: 'sn',
      deviceId: 'id',
      deviceType: 'model',
      productNo: 'model',
      fullAddress: 'address',
      peakValley: 'rates',
    },
    asks: { address: 'address' },
    ...by('id', 'deviceId'),
  },
  elecwatt: {
    record: { sn: 'sn', deviceId: 'id', model: 'model', address: 'address', status: 'online' },
    ...by('id', 'deviceId'),
  },
  zhiFang: by('sn', 'sn'),
  tkaio: { record: { uuid: 'sn', addr: 'address', thirdId: 'id' }, ...by('sn', 'uuid') },
  seebest: { record: { keyCode: 'sn', deviceId: 'id', installAdd: 'address', status: 'health' }, ...by('sn', 'uuid') },
  narun: { record: { uuid: 'sn', deviceId: 'id', name: 'name', status: 'valve' }, ...by('sn', 'uuid') },
  xingmiao: {
    record: { sn: 'sn', deviceId: 'id', uuid: 'id', installAddress: 'address' },
    asks: { communityName: 'address', no: 'address' },
    ...by('id', 'uuid'),
  },
  nanshuo: by('sn', 'sn'),
  pilot: {
    record: { deviceId: 'id', deviceName: 'name', serialNo: 'sn', deviceModel: 'model' },
    ...by('id', 'deviceId'),
  },
  chtqdq: {
    record: { deviceId: 'id', deviceName: 'name', address: 'sn', description: 'address' },
    ...by('id', 'deviceId'),
  },
  ymsino: numbered('rmName'),
  hitachi: {
    record: { id: 'id', uuid: 'sn', installAddress: 'address', deviceHouseId: 'room', deviceHousePid: 'home' },
    ...by('sn', 'uuid'),
  },
  whckyb: numbered('fullAddress'),
  cnyiot: numbered('name'),
}

/**
 * Both kinds of meter point to the same object; devicesOf keeps them apart by their water field.
 * identify takes it that the code of a vendor is found here and would throw on a missing one.
 */
export const dialects: Record<DeviceKind, Record<string, Dialect>> = { lock: locks, electric: meters, water: meters }
