/*
 * Describes, brand by brand, how a lock is named when it is bound: chosen from the vendor's list,
 * typed by hand, or either. The table is data without logic. A `picker` gives the page to open,
 * the record fields to show and, in `takes`, how a chosen record becomes fields of the binding;
 * `typed` gives the label, limits and messages of one text box. The flows in `binding.ts` reach an
 * entry through `vendorOf`, open its route and use its `code` to look up the request that syncs
 * the account's devices.
 */
import { Brand, type ByBrand } from '@/areas/devices/rules/brands'
import { boundFilter, same, sortBy, type Typed, type Vendor } from './descriptors'

/**
 * One text fills all the listed fields, since these vendors take the same ID under more than one
 * name: with Brand.hbs a typed "A12" goes out as both `deviceId` and `sn`, with Brand.chidu as
 * `uuid` and `sn`. There is no `shortest`, so an empty text is what has a message here, and the
 * box ends at 50 characters.
 */
const byDeviceId = (...fields: string[]): Typed => ({ label: '设备ID', fields, maxlength: 50, missing: '请输入设备ID' })

/**
 * Spread into the pickers of the brands that open one common page, each of which adds its own key,
 * rows, mapping and search. The page learns the brand from the source in the picking it is opened
 * with. `as const` keeps the route a literal type, not a plain string.
 */
const sharedPicker = { route: 'pages/smartDoorLock/selectDoorLook', required: '请选择一条数据' } as const
/**
 * The order counts where this serves as `shows`: the first pair is what a device goes by, so a
 * lock of Brand.nation is called by its name, not its serial number. `as const` makes it a tuple,
 * which `shows` needs to prove that it isn't empty.
 */
const nameAndSerial = [
  ['name', '设备名称'],
  ['sn', '设备序列号'],
] as const

/**
 * In `takes` the binding's field stands on the left and the record's on the right. A Brand.guojia
 * record with `lockNo` "L7" and `gwNo` "G2" gives `uuid` "L7", `gwUuid` "G2" and an empty `sn`.
 * With Brand.lumio both ways end in `uuid`, filled from the record's `sn` or from the typed text.
 * A `code` also begins the key the lock is sent under, "yunding" giving `yundingLock`, so changing
 * one changes the request. `key` has to tell records apart, and needn't be among the fields shown.
 */
export const lockVendors: ByBrand<'lock', Vendor> = {
  [Brand.plain]: {
    code: 'mixBrand',
    typed: {
      label: '门锁密码',
      placeholder: '4-20位数字',
      fields: ['pwd'],
      maxlength: 20,
      isDigits: true,
      missing: '请输入门锁密码',
      shortest: [4, '门锁密码为4-20位数'],
    },
  },
  [Brand.lumio]: {
    code: 'star',
    picker: {
      route: 'pages/smartDoorLockSubcontract/modifyInfoLumio',
      key: 'sn',
      shows: [
        ['name', '门锁名称'],
        ['sn', '门锁编码'],
      ],
      takes: { uuid: 'sn' },
      search: [
        ['name', '门锁名称'],
        ['sn', '门锁编码'],
      ],
      filters: [boundFilter, sortBy('name', '门锁名称')],
    },
    typed: {
      label: '门锁编码',
      fields: ['uuid'],
      maxlength: 32,
      missing: '请输入门锁编码!',
      missingInRow: '请输入门锁编码',
      shortest: [8, '门锁编码最少8位!'],
    },
  },
  [Brand.yunding]: {
    code: 'yunding',
    picker: {
      route: 'pages/smartDoorLock/selectdoor',
      key: 'uuid',
      shows: [
        ['sn', '门锁序列号'],
        ['houseAddress', '房源地址'],
        ['modelName', '型号'],
        ['gwName', '网关'],
      ],
      takes: {
        ...same(
          'uuid',
          'sn',
          'custName',
          'gwName',
          'gwOnlineStatus',
          'gwUuid',
          'houseAddress',
          'modelName',
          'onlineStatus',
        ),
        deviceHouseId: 'roomId',
        deviceHousePid: 'homeId',
      },
      search: [
        ['address', '详细地址'],
        ['sn', '序列号'],
        ['houseAddress', '房源地址'],
      ],
      filters: [boundFilter, sortBy('address', '详细地址')],
    },
  },
  [Brand.guojia]: {
    code: 'guojia',
    picker: {
      route: 'pages/smartDoorLock/selectdoorgj',
      key: 'lockNo',
      shows: [
        ['lockNo', '门锁编码'],
        ['address', '安装地址'],
        ['gwNo', '网关编码'],
      ],
      takes: {
        ...same('gwOnlineStatus', 'model', 'onlineStatus'),
        uuid: 'lockNo',
        gwUuid: 'gwNo',
        deviceHouseId: 'roomCode',
        deviceHousePid: 'houseCode',
        houseAddress: 'address',
        custName: '',
        gwName: '',
        modelName: '',
        sn: '',
      },
      forgetsHidden: true,
      keyword: ['fuzzyKeyword', '门锁编码、安装地址'],
      search: [
        ['lockNo', '门锁编码'],
        ['gwNo', '网关编码'],
        ['houseNo', '房源编号'],
        ['roomNo', '房间编号'],
      ],
    },
  },
  // A gateway and the lock's id there, which have a form of their own.
  [Brand.leqi]: { code: 'leqi' },
  [Brand.sciener]: {
    code: 'sciener',
    picker: {
      route: 'pages/smartDoorLock/selectdoorkjx',
      key: 'id',
      shows: [
        ['lockName', '锁名称'],
        ['lockAlias', '锁别名'],
        ['lockMac', 'MAC地址'],
      ],
      takes: { ...same('id', 'lockMac'), uuid: 'id' },
      keyword: ['fuzzyKeyword', '锁名称、锁别名'],
      search: [
        ['lockMac', 'MAC地址'],
        ['lockName', '锁名称'],
        ['lockAlias', '锁别名'],
      ],
      filters: [boundFilter, sortBy('lockAlias', '锁别名')],
    },
  },
  [Brand.zhifang]: {
    code: 'zhiFang',
    picker: {
      route: 'pages/smartDoorLock/selectdoorzf',
      key: 'deviceId',
      shows: [
        ['deviceName', '设备名称'],
        ['deviceId', '设备ID'],
      ],
      takes: { deviceId: 'deviceId', uuid: 'deviceId', custName: 'deviceName' },
      keyword: ['keyWord', '设备名称、设备ID'],
    },
  },
  // The binding screens offer it once it stands in the table of lock brands.
  [Brand.marstech]: {
    code: 'marstech',
    picker: {
      route: 'pages/smartDoorLock/selectdoormt',
      key: 'marsDeviceId',
      shows: [
        ['deviceSn', '设备序列号'],
        ['deviceName', '设备名称'],
        ['deviceModel', '型号'],
      ],
      takes: {
        uuid: 'marsDeviceId',
        deviceId: 'marsDeviceId',
        sn: 'deviceSn',
        power: 'rb',
        onlineStatus: 'networkStatus',
        mac: 'mac',
        model: 'deviceModel',
        custName: 'deviceName',
      },
      keyword: ['fuzzyKeyword', '设备名称、序列号'],
    },
  },
  [Brand.vooct]: {
    code: 'vooct',
    typed: {
      label: '门锁设备IMEI',
      fields: ['uuid'],
      maxlength: 16,
      missing: '请输入门锁设备IMEI!',
      shortest: [15, '门锁设备IMEI最少15位!'],
    },
  },
  [Brand.weiies]: {
    code: 'weiies',
    picker: {
      route: 'pages/smartDoorLockSubcontract/selectdoorws',
      key: 'deviceId',
      shows: [
        ['deviceId', '设备编号'],
        ['roomNumber', '房间编号'],
      ],
      takes: same('deviceId'),
      forgetsHidden: true,
    },
  },
  [Brand.hbs]: { code: 'hbs', typed: byDeviceId('deviceId', 'sn') },
  [Brand.adel]: {
    code: 'adel',
    picker: {
      ...sharedPicker,
      key: 'roomNo',
      shows: [
        ['roomNo', '设备序列号'],
        ['plRoomName', '房间名称'],
      ],
      takes: { uuid: 'roomNo', deviceId: 'deviceId' },
      search: [
        ['plRoomName', '房间名称'],
        ['roomNo', '设备序列号'],
      ],
    },
  },
  [Brand.sakura]: {
    code: 'sakura',
    picker: {
      ...sharedPicker,
      key: 'roomId',
      shows: [
        ['lockMac', '设备序列号'],
        ['roomName', '房间名称'],
      ],
      takes: { ...same('roomId', 'deviceId', 'lockMac'), uuid: 'roomId' },
      search: [
        ['roomName', '房间名称'],
        ['lockMac', '设备序列号'],
      ],
    },
  },
  [Brand.nation]: {
    code: 'nation',
    picker: {
      ...sharedPicker,
      key: 'uuid',
      shows: nameAndSerial,
      takes: same('uuid', 'sn', 'name'),
      search: nameAndSerial,
    },
  },
  [Brand.chidu]: { code: 'chidu', typed: byDeviceId('uuid', 'sn') },
  [Brand.ruiwei]: {
    code: 'ruiwei',
    picker: {
      ...sharedPicker,
      key: 'lockId',
      shows: [
        ['lockCode', '门锁编码'],
        ['sn', '设备序列号'],
        ['gatewayCode', '网关编码'],
        ['remark', '备注'],
      ],
      takes: { ...same('lockId', 'sn', 'lockCode', 'gatewayCode'), uuid: 'lockId' },
      search: nameAndSerial,
    },
  },
  [Brand.linghu]: { code: 'linghu', typed: byDeviceId('deviceId', 'sn') },
}
