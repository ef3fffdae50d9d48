/*
 * Pins down what a binding sends. `fill` names a device through the vendor's own description and
 * returns the source and filling that the request builders take. Its record answers each field
 * with that field's name, so an expected `uuid: 'lockNo'` tells which field of the record was
 * read. Other tests cover empty fields, prices, sharing among sub meters, scanned codes and houses
 * with several meters. One walks the brand tables themselves and so catches a brand that lacks its
 * account or list.
 */
import { expect, it } from 'vitest'
import { accountVendors } from '@/areas/devices/rules/accounts'
import { Brand, brandTables } from '@/areas/devices/rules/brands'
import { AllocationMode, WaterKind } from '@/areas/meters/codes'
import { vendorLists } from '../api/vendors'
import type { DeviceKind } from '../codes'
import type { Fields } from './descriptors'
import { batchRequest, blankFilling, blankTerms, isNamed, singleRequest, subMeterRequest } from './requests'
import { readLockCode, readMeterCode } from './scannedCodes'
import { devicesIn, picked, typedIn, vendorOf, vendors } from './vendors'

/** Every field of the vendor's record holds its own name. */
const record = new Proxy<Fields>({}, { get: (_target, field) => field })
/**
 * The id is expected again in `houseInfo`, and as `roomId` in the lock of brand 15.
 */
const house = { houseId: 'h', fullAddress: '' }

/**
 * `mode` reaches `vendorOf` through the account: brand 24 has a picker without it and a text box
 * with mode 3.
 */
function fill(kind: DeviceKind, brand: number, mode?: number) {
  const source = { kind, account: { id: 'a', brand, mode }, meterType: kind === 'water' ? WaterKind.hot : undefined }
  const { picker, typed } = vendorOf(source)
  // The picker wins where a vendor has both ways. Brand 99 therefore expects `uuid: 'sn'` for its
  // lock, and its typed form isn't tried here.
  const device = picker ? picked(picker, record) : typedIn(typed!, 'typed')
  // The terms are copied on each call, so a test may assign to `filling.terms` without disturbing
  // another. `as const` keeps the pair a tuple that can be spread into `singleRequest`.
  return [source, { ...blankFilling(house, { ...blankTerms(), unitPrice: 1.5 }), device, remark: 'r' }] as const
}

// Each row holds the kind, the brand's number, the key of the request, some of its fields and
// perhaps the account's mode. Fields that a row doesn't list go unchecked. Written as plain
// numbers, the brands also hold `Brand` to its values.
it.each<[DeviceKind, number, string, Fields, number?]>([
  ['lock', 0, 'mixBrandLock', { pwd: 'typed' }],
  ['lock', 1, 'yundingLock', { uuid: 'uuid', sn: 'sn', deviceHouseId: 'roomId', deviceHousePid: 'homeId' }],
  ['lock', 2, 'guojiaLock', { uuid: 'lockNo', gwUuid: 'gwNo', deviceHouseId: 'roomCode', houseAddress: 'address' }],
  ['lock', 8, 'scienerLock', { id: 'id' }],
  ['lock', 9, 'zhiFangLock', { uuid: 'deviceId', custName: 'deviceName' }],
  ['lock', 10, 'marstechLock', { uuid: 'marsDeviceId', deviceId: 'marsDeviceId', sn: 'deviceSn', power: 'rb' }],
  ['lock', 13, 'vooctLock', { uuid: 'typed' }],
  ['lock', 15, 'weiiesLock', { deviceId: 'deviceId', roomId: 'h' }],
  ['lock', 21, 'hbsLock', { deviceId: 'typed', sn: 'typed' }],
  ['lock', 22, 'adelLock', { uuid: 'roomNo', deviceId: 'deviceId' }],
  ['lock', 26, 'sakuraLock', { roomId: 'roomId', deviceId: 'deviceId' }],
  ['lock', 27, 'nationLock', { uuid: 'uuid', sn: 'sn' }],
  ['lock', 29, 'chiduLock', { uuid: 'typed', sn: 'typed' }],
  ['lock', 32, 'ruiweiLock', { uuid: 'lockId', lockId: 'lockId', lockCode: 'lockCode' }],
  ['lock', 35, 'linghuLock', { deviceId: 'typed', sn: 'typed' }],
  ['lock', 99, 'starLock', { uuid: 'sn' }],
  ['electric', 0, 'mixBrandElectricMeter', { name: 'typed', billingMethod: 2 }],
  ['electric', 1, 'yundingElectricMeter', { uuid: 'uuid', sn: 'sn' }],
  ['electric', 3, 'powerbeeElectricMeter', { uuid: 'uuid', deviceId: 'deviceId' }],
  ['electric', 4, 'joyElectricMeter', { uuid: 'deviceNo', deviceId: 'deviceId', houseAddress: 'fullAddress' }],
  ['electric', 7, 'elecwattElectricMeter', { uuid: 'sn', deviceId: 'deviceId' }],
  ['electric', 9, 'zhiFangElectricMeter', { sn: 'typed' }],
  ['electric', 11, 'tkaioElectricMeter', { uuid: 'uuid', addr: 'addr', thirdId: 'thirdId', paymentMode: 2 }],
  ['electric', 14, 'seebestElectricMeter', { uuid: 'keyCode', deviceId: 'deviceId' }],
  ['electric', 16, 'narunElectricMeter', { uuid: 'uuid', deviceId: 'deviceId' }],
  ['electric', 18, 'nanshuoElectricMeter', { sn: 'typed' }],
  ['electric', 19, 'pilotElectricMeter', { uuid: 'deviceId', deviceId: 'deviceId' }],
  ['electric', 20, 'chtqdqElectricMeter', { uuid: 'deviceId', deviceId: 'deviceId' }],
  ['electric', 24, 'ymsinoElectricMeter', { uuid: 'uuid', deviceId: 'deviceId' }],
  ['electric', 24, 'ymsinoElectricMeter', { uuid: 'typed' }, 3],
  ['electric', 31, 'whckybElectricMeter', { uuid: 'uuid', deviceId: 'deviceId' }],
  ['electric', 33, 'cnyiotElectricMeter', { uuid: 'uuid', deviceId: 'deviceId' }],
  ['electric', 99, 'starElectricMeter', { meterId: 'meterId', sn: 'sn', name: 'name' }],
  ['water', 0, 'mixBrandWaterMeter', { name: 'typed', billingMethod: 2 }],
  ['water', 1, 'yundingWaterMeter', { uuid: 'uuid', sn: 'sn' }],
  ['water', 3, 'powerbeeWaterMeter', { uuid: 'uuid', address: 'houseAddress' }],
  ['water', 4, 'joyWaterMeter', { uuid: 'deviceNo', productNo: 'productNo' }],
  ['water', 16, 'narunWaterMeter', { uuid: 'uuid', name: 'name' }],
  ['water', 17, 'xingmiaoWaterMeter', { uuid: 'uuid', sn: 'sn' }],
  ['water', 20, 'chtqdqWaterMeter', { uuid: 'deviceId', address: 'address' }],
  ['water', 24, 'ymsinoWaterMeter', { uuid: 'uuid', deviceId: 'deviceId' }],
  ['water', 31, 'whckybWaterMeter', { uuid: 'uuid', deviceId: 'deviceId' }],
  ['water', 99, 'starWaterMeter', { uuid: 'meterId', deviceId: 'meterId', deviceType: 'type' }],
])('binds a %s of brand %i under %s', (kind, brand, key, fields, mode) => {
  const [source, filling] = fill(kind, brand, mode)
  // For a lock the condition is false and spreads nothing, so no price is expected of it.
  const entry = { ...fields, remark: 'r', ...(kind !== 'lock' && { unitPrice: 1.5 }) }
  // A meter of brand 1 carries the vendor's house ids in `houseInfo`; its lock keeps them among
  // its own fields, as its row above shows.
  const place = kind !== 'lock' && brand === 1 && { deviceHouseId: 'roomId', deviceHousePid: 'homeId' }
  const single = singleRequest(source, filling)
  expect(single).toMatchObject({ brand, [key]: entry })
  // Brand 0 is falsy and has no account, so no id may be sent. The exact comparison also fails if
  // any other filled field slips into `houseInfo`.
  expect([single.authAccountId, single.houseInfo]).toEqual([brand ? 'a' : undefined, { houseId: 'h', ...place }])
  // A batch sends the same entry in a list, `yundingLock` becoming `yundingLockList`, and each row
  // carries its own `houseInfo` where a single request has it beside the entry.
  expect(batchRequest(source, [filling])).toMatchObject({ [`${key}List`]: [{ ...entry, houseInfo: single.houseInfo }] })
})

it('shares no sub meter in a way that only its main meter is offered', () => {
  // An empty list of meters is enough, as the mode is worked out from the brand and the mode asked
  // for.
  const modeOf = (brand: number, mode: AllocationMode) =>
    subMeterRequest({ kind: 'electric', account: { id: 'a', brand } }, [], mode).pubAllocationMode
  // Hitachi devices are sub meters alone, so this mode falls back to `separately`; the next line
  // shows that `none` passes unchanged for another brand.
  expect(modeOf(Brand.hitachi, AllocationMode.byMainMeter)).toBe(AllocationMode.separately)
  expect(modeOf(Brand.chaoyi, AllocationMode.none)).toBe(AllocationMode.none)
})

it("leaves out what a meter's vendor hasn't filled, and refuses a meter without the vendor's number", () => {
  const [source, filling] = fill('electric', 4)
  // Two empty fields with different ends: `productNo` is dropped from the entry, while
  // `houseAddress` stays as an empty text. `sn`, which this vendor never fills, is sent empty as
  // well.
  Object.assign(filling.device!.fields, { productNo: '', houseAddress: '' })
  const { joyElectricMeter } = singleRequest(source, filling)
  expect(joyElectricMeter).toMatchObject({ uuid: 'deviceNo', sn: '', houseAddress: '' })
  expect(joyElectricMeter).not.toHaveProperty('productNo')
  expect(isNamed(source, filling.device)).toBe(true)
  // `uuid` is still filled here, so it is the missing `deviceId` alone that makes the meter
  // unnamed.
  filling.device!.fields.deviceId = ''
  expect(isNamed(source, filling.device)).toBe(false)
})

it.each(['electric', 'water'] as const)('sends a typed device code of an %s meter as no serial number', kind => {
  const entry = singleRequest(...fill(kind, 24, 3))[`ymsino${kind === 'water' ? 'Water' : 'Electric'}Meter`]
  // The typed text fills both `uuid` and `sn` of the choice, yet the request has to send the
  // serial number empty.
  expect(entry).toMatchObject({ uuid: 'typed', sn: '' })
})

it('sends prices by the time of day as text, and marks their fees', () => {
  const [source, filling] = fill('electric', 4)
  // Set as an object and sent as JSON text. Its presence also turns `priceMode` to 1 and gives
  // each extra fee `feeType` 1.
  filling.terms.multiRatePrice = { sharpPrice: 1.2 }
  filling.terms.extraFeeSettingList = [{ feeSubjectId: 's', feeSubjectName: '', feeSubjectPid: '', unitPrice: 0.1 }]
  expect(singleRequest(source, filling).joyElectricMeter).toMatchObject({
    priceMode: 1,
    multiRatePrice: '{"sharpPrice":1.2}',
    extraFeeSettingList: [{ feeType: 1 }],
  })
})

// The form is told from the text. A link gives its `no`, or an empty number without one; "03"
// alone is a form without a number, but "03a1" is a number as a whole. In the parted code the
// commas split first, then the colons of the first part, which leaves 77, 02 and 206. For water,
// "030001" yields no number.
it.each([
  ['electric', 'https://m.example/q?no=2607001', { form: 'boming', deviceNo: '2607001' }],
  ['electric', 'https://m.example/q', { deviceNo: '' }],
  ['electric', '03', { form: 'boming' }],
  ['electric', '03a1', { form: 'single', deviceNo: '03a1' }],
  ['electric', 'SN:77:x,02,206', { form: 'parted', deviceNo: '77', commProviderCode: '02', deviceCode: '206' }],
  ['water', '030001', { deviceNo: '' }],
] as const)('reads the code of an %s meter: %s', (kind, text, read) => {
  expect(readMeterCode(kind, text)).toMatchObject(read)
})

it('reads the code of a lock', () => {
  // A code is cut at "#" and needs checking, 15 digits pass without a check, and 14 are refused.
  // `map` also hands over the index, so a second parameter added to `readLockCode` would receive
  // it.
  expect(['a1b2#01', '1'.repeat(15), '1'.repeat(14)].map(readLockCode)).toEqual([
    { code: 'a1b2', needsCheck: true },
    { code: '1'.repeat(15), needsCheck: false },
    undefined,
  ])
})

it.each(['lock', 'electric', 'water'] as const)('knows the account and the list of every %s brand', kind => {
  const lacking = [...brandTables[kind].keys()].filter(brand => {
    // A brand missing from `vendors` fails here too, because taking `code` from undefined throws.
    const { code, picker } = vendors[kind][brand]!
    // Brand 0 is let off the account, and a vendor whose devices are typed needs no list.
    return (brand && !accountVendors.has(brand)) || (picker && !vendorLists[kind][code])
  })
  // Comparing with an empty list makes a failure name the brands at fault.
  expect(lacking).toEqual([])
})

it('takes the number of a house for none of its meters', () => {
  const { picker } = vendorOf({ kind: 'electric', account: { id: 'a', brand: 3 } })
  // The first meter has no `uuid` of its own while the house has one. It must stay undefined, or
  // the house's "home" would be bound as a meter; the address, by contrast, is taken from the
  // house.
  const home = { uuid: 'home', houseAddress: '1栋101', meterInfoList: [{ sn: 's1' }, { uuid: 'm2', sn: 's2' }] }
  expect(devicesIn(picker!, home)).toMatchObject([
    { uuid: undefined, sn: 's1', houseAddress: '1栋101' },
    { uuid: 'm2', sn: 's2' },
  ])
})
