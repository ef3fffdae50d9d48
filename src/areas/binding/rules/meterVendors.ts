/*
 * Describes how meters are named in a binding, with one table for electric and one for water
 * meters, because a brand may offer one kind alone or list the two differently. Entries that suit
 * both tables are built once and used in both as the same object, so a change to one reaches both
 * kinds. Where just a part is common, a partial picker is spread and each table adds the rest,
 * while `addressedAs` builds the entries of two vendors that differ in code and address field.
 * `byDeviceCode` stands outside the tables and replaces a picker for some accounts.
 */
import { Brand, type ByBrand } from '@/areas/devices/rules/brands'
import { boundFilter, same, sortBy, stateFilter, type Picker, type Typed, type Vendor } from './descriptors'

/**
 * Having no `missing`, the name may be left empty, as the placeholder tells the user. There is no
 * picker, and the request tests expect no account id for this brand.
 */
const plain: Vendor = {
  code: 'mixBrand',
  typed: { label: '名称', placeholder: '选填', fields: ['name'], maxlength: 50 },
}

/**
 * The form for a single meter words its message by vendor, hence the parameter; a batch's row has
 * one wording for them all. The text goes into `sn` and not into `uuid`.
 */
const bySerial = (missing: string): Typed => ({
  label: '设备序列号',
  fields: ['sn'],
  maxlength: 50,
  missing,
  missingInRow: '请输入设备序列号/SN码',
})

/** The standard edition of Yimaxinnuo, in place of its picker. */
export const byDeviceCode: Typed = {
  label: '设备编码',
  fields: ['uuid', 'sn'],
  maxlength: 50,
  missing: '请输入设备编码!',
  missingInRow: '请填写设备编码',
}

/**
 * Goes along with list requests through `always`. It isn't a default for every vendor: some
 * entries send just `lastDataRowIndex`, and with 0 in place of 1. Spread it where a field is
 * added, as the water tables do with `energyType`, so that the shared object stays as it is.
 */
const fromFirstRow = { fuzzyQueryType: 0, lastDataRowIndex: 1 }

/**
 * What the electric and the water picker have in common. `route` and `takes` are left to the
 * tables, because the electric binding keeps the name `meterId` while the water binding wants that
 * value as `uuid` and `deviceId`. `satisfies` checks these parts without widening them, so the
 * compiler still notices a table that forgets one of the two.
 */
const star = {
  key: 'meterId',
  shows: [
    ['sn', '设备编号'],
    ['name', '设备名称'],
    ['installAddress', '安装地址'],
  ],
  keyword: ['sn', '设备编号'],
  search: [['installAddress', '安装地址']],
  filters: [boundFilter, sortBy('address', '安装地址')],
} satisfies Partial<Picker>

/**
 * `ofWaterKind` can stand in an entry that electric meters share, as it concerns the list of water
 * meters. The record's `roomId` and `homeId` become the vendor's house ids, which the request
 * tests expect inside `houseInfo` for a meter.
 */
const yunding: Vendor = {
  code: 'yunding',
  picker: {
    route: 'pages/smart-meter/selectmeter',
    ofWaterKind: true,
    key: 'uuid',
    shows: [
      ['sn', '表序列号'],
      ['houseAddress', '安装地址'],
    ],
    takes: { ...same('uuid', 'sn', 'houseAddress'), deviceHouseId: 'roomId', deviceHousePid: 'homeId' },
    search: [
      ['address', '详细地址'],
      ['sn', '表序列号'],
      ['houseAddress', '房源地址'],
    ],
    filters: [boundFilter, sortBy('address', '安装地址')],
  },
}

/**
 * A record here is a house, and the meters in its `meterInfoList` are what can be chosen: a house
 * with two of them offers two devices. The address belongs to the house and is handed down to each
 * meter, then sent under both `houseAddress` and `address`.
 */
const powerbee: Vendor = {
  code: 'powerbee',
  picker: {
    route: 'pages/smart-meter/selectmeterFengDian',
    ignoresBound: true,
    nested: 'meterInfoList',
    key: 'uuid',
    shows: [
      ['sn', '表序列号'],
      ['deviceName', '设备名称'],
      ['houseAddress', '安装地址'],
    ],
    takes: { ...same('uuid', 'sn', 'deviceId', 'houseAddress'), address: 'houseAddress' },
    keyword: ['fuzzyKeyword', '表序列号、安装地址'],
  },
}

/**
 * The number the user sees, `deviceNo`, is sent as `uuid`. The vendor's `deviceId` goes along
 * under its own name and can't be spared: a meter whose `deviceId` is empty doesn't count as
 * named, even with its `uuid` filled.
 */
const joy: Vendor = {
  code: 'joy',
  picker: {
    route: 'pages/smart-meter/selectmetercy',
    ofWaterKind: true,
    key: 'deviceNo',
    shows: [
      ['deviceNo', '设备编号'],
      ['fullAddress', '安装地址'],
    ],
    takes: { ...same('deviceId', 'deviceType', 'productNo'), uuid: 'deviceNo', houseAddress: 'fullAddress' },
    keyword: ['fuzzyKeyword', '安装地址'],
    search: [['deviceNo', '设备编号']],
    filters: [sortBy('address', '安装地址')],
    always: fromFirstRow,
  },
}

/**
 * The common part of both kinds of meter. The tables add the route, the labels of the status
 * filter and the `energyType` in `always`, which is 1 for electric and 2 for water. The meter goes
 * by its number, since `uuid` is shown first.
 */
const narun = {
  key: 'uuid',
  ignoresBound: true,
  shows: [
    ['uuid', '表号'],
    ['name', '设备名称'],
  ],
  takes: same('uuid', 'deviceId', 'name'),
  keyword: ['name', '设备名称'],
  search: [['uuid', '表号']],
} satisfies Partial<Picker>

/**
 * A record with `deviceId` "D5" fills both `deviceId` and `uuid` with "D5". The name that the
 * device goes by is for display and isn't sent.
 */
const chtqdq: Vendor = {
  code: 'chtqdq',
  picker: {
    route: 'pages/smart-meter/selectmeterTuoQiang',
    ignoresBound: true,
    key: 'deviceId',
    shows: [
      ['deviceName', '设备名称'],
      ['address', '表地址'],
      ['description', '描述'],
    ],
    takes: { ...same('deviceId', 'address'), uuid: 'deviceId' },
    search: [
      ['deviceName', '设备名称'],
      ['description', '描述'],
      ['address', '表地址'],
    ],
  },
}

/**
 * Records are told apart by `deviceId`, while the user sees and searches `uuid`; the binding needs
 * both. An account in mode 3 has no use for this list and types the code instead, as
 * `byDeviceCode` describes.
 */
const ymsino: Vendor = {
  code: 'ymsino',
  picker: {
    route: 'pages/smart-meter/selectmeterYmxn',
    key: 'deviceId',
    shows: [
      ['uuid', '设备编码'],
      ['deviceName', '设备名称'],
      ['rmName', '房间名称'],
    ],
    takes: same('deviceId', 'uuid'),
    search: [
      ['deviceName', '设备名称'],
      ['rmName', '房间名称'],
      ['uuid', '设备编码'],
    ],
  },
}

/** Two vendors with one list, which call the address apart. */
const addressedAs = (code: string, address: string): Vendor => ({
  code,
  picker: {
    route: 'pages/smart-meter/selectmeterList',
    ofWaterKind: true,
    key: 'deviceId',
    shows: [
      ['uuid', '设备编号'],
      ['deviceName', '设备名称'],
      [address, '安装地址'],
    ],
    takes: same('deviceId', 'uuid'),
    keyword: ['fuzzyKeyword', '设备编号、安装地址'],
    search: [
      [address, '安装地址'],
      ['uuid', '设备编号'],
    ],
    always: { lastDataRowIndex: 1 },
  },
})

/**
 * Status filters send a label's position, so the order of the labels matters. Brand.dianwate
 * counts from 1, making 在线 1 and 离线 2; Brand.shibei counts from 0, making 正常 0 and 离线 3. Where a
 * partial picker is spread it comes first, so what is written after it wins. Vendors without a
 * picker, such as Brand.zhifang, have the serial number typed.
 */
export const electricVendors: ByBrand<'electric', Vendor> = {
  [Brand.plain]: plain,
  [Brand.lumio]: {
    code: 'star',
    picker: {
      ...star,
      route: 'pages/smart-meter/selectElectricMeter',
      takes: same('meterId', 'sn', 'name'),
      required: '请选择电表',
    },
  },
  [Brand.yunding]: yunding,
  [Brand.fengdian]: powerbee,
  [Brand.chaoyi]: joy,
  [Brand.dianwate]: {
    code: 'elecwatt',
    picker: {
      route: 'pages/smart-meter/selectdoordwt',
      ignoresBound: true,
      key: 'sn',
      shows: [
        ['sn', '表序列号'],
        ['model', '型号'],
        ['address', '安装地址'],
      ],
      takes: { ...same('deviceId', 'sn'), uuid: 'sn' },
      keyword: ['fuzzyKeyword', '表序列号、安装地址'],
      search: [
        ['sn', '表序列号'],
        ['model', '型号'],
      ],
      filters: [stateFilter('状态', ['在线', '离线'], 1)],
      always: { lastDataRowIndex: 1 },
    },
  },
  [Brand.zhifang]: { code: 'zhiFang', typed: bySerial('请输入设备序列号!') },
  // The binding screens offer it once it stands in the table of meter brands.
  [Brand.tkaio]: {
    code: 'tkaio',
    picker: {
      route: 'pages/smart-meter/selectdoordyidun',
      key: 'uuid',
      shows: [
        ['addr', '安装地址'],
        ['uuid', '表序列号'],
      ],
      takes: same('uuid', 'addr', 'thirdId'),
      keyword: ['fuzzyKeyword', '表序列号、安装地址'],
      always: fromFirstRow,
    },
  },
  [Brand.shibei]: {
    code: 'seebest',
    picker: {
      route: 'pages/smart-meter/selectdoordshibei',
      ignoresBound: true,
      key: 'keyCode',
      shows: [
        ['keyCode', '表号'],
        ['installAdd', '安装地址'],
      ],
      takes: { deviceId: 'deviceId', uuid: 'keyCode' },
      search: [
        ['keyCode', '表号'],
        ['installAdd', '安装地址'],
      ],
      filters: [stateFilter('状态', ['正常', '故障', '报警', '离线'])],
      always: { lastDataRowIndex: 0 },
    },
  },
  [Brand.nayu]: {
    code: 'narun',
    picker: {
      ...narun,
      route: 'pages/smart-meter/selectdoordnayu',
      filters: [stateFilter('通电状态', ['合闸', '断闸'])],
      always: { lastDataRowIndex: 0, energyType: 1 },
    },
  },
  [Brand.nanshuo]: { code: 'nanshuo', typed: bySerial('请选择输入序列号!') },
  [Brand.painuo]: {
    code: 'pilot',
    picker: {
      route: 'pages/smart-meter/selectmeterPaiNuo',
      ignoresBound: true,
      key: 'deviceId',
      shows: [
        ['deviceName', '设备名称'],
        ['serialNo', '序列号'],
        ['deviceModel', '型号'],
      ],
      takes: { deviceId: 'deviceId', uuid: 'deviceId' },
      keyword: ['fuzzyKeyword', '设备名称、序列号'],
      search: [
        ['deviceName', '设备名称'],
        ['deviceModel', '型号'],
        ['serialNo', '序列号'],
      ],
      always: { lastDataRowIndex: 1 },
    },
  },
  [Brand.tuoqiang]: chtqdq,
  [Brand.yimaxinnuo]: ymsino,
  // Air conditioners, which are only ever sub meters.
  [Brand.hitachi]: {
    code: 'hitachi',
    picker: {
      route: 'pages/smart-meter/selectmeterRiLi',
      key: 'uuid',
      shows: [
        ['installAddress', '安装地址'],
        ['uuid', '设备编号'],
      ],
      takes: {
        ...same('uuid', 'deviceHouseId', 'deviceHousePid'),
        deviceId: 'id',
        name: 'installAddress',
        houseAddress: 'installAddress',
      },
      search: [
        ['installAddress', '安装地址'],
        ['uuid', '设备编号'],
      ],
      size: 20,
    },
  },
  [Brand.weiliu]: addressedAs('whckyb', 'fullAddress'),
  [Brand.chenyu]: addressedAs('cnyiot', 'name'),
}

/**
 * Apart from Brand.plain, each entry here has a picker. A Brand.lumio record with `meterId` "M3"
 * is sent with "M3" as both `uuid` and `deviceId`, and its `type` becomes `deviceType`; the
 * electric table sends the same id as `meterId`. An entry shared with the electric table must suit
 * both kinds before it is changed.
 */
export const waterVendors: ByBrand<'water', Vendor> = {
  [Brand.plain]: plain,
  [Brand.lumio]: {
    code: 'star',
    picker: {
      ...star,
      route: 'pages/smart-meter/smartWater/selectWaterMeter',
      takes: { ...same('sn', 'name'), uuid: 'meterId', deviceId: 'meterId', deviceType: 'type' },
      required: '请选择水表',
    },
  },
  [Brand.yunding]: yunding,
  [Brand.fengdian]: powerbee,
  [Brand.chaoyi]: joy,
  [Brand.nayu]: {
    code: 'narun',
    picker: {
      ...narun,
      route: 'pages/smart-meter/selectmetercyNy',
      ofWaterKind: true,
      filters: [stateFilter('阀门状态', ['合闸', '断闸'])],
      always: { ...fromFirstRow, energyType: 2 },
    },
  },
  [Brand.xingmiao]: {
    code: 'xingmiao',
    picker: {
      route: 'pages/smart-meter/selectmetercyXm',
      ofWaterKind: true,
      ignoresBound: true,
      key: 'sn',
      shows: [
        ['sn', '表序列号'],
        ['installAddress', '安装地址'],
      ],
      takes: same('deviceId', 'sn', 'uuid'),
      keyword: ['installAddress', '安装地址'],
      search: [
        ['sn', '表序列号'],
        ['communityName', '小区名称'],
        ['no', '房号'],
      ],
      always: { ...fromFirstRow, energyType: 2 },
    },
  },
  [Brand.tuoqiang]: chtqdq,
  [Brand.yimaxinnuo]: ymsino,
  [Brand.weiliu]: addressedAs('whckyb', 'fullAddress'),
}
