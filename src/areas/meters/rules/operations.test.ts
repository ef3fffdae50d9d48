/*
 * Pins down the rules for meters in tables: which operations are offered, what stops them, which
 * road they take, and what a recharge may amount to. Each row names just the fields that matter to
 * it; `meterWith` lays them over a common meter, and the result goes to the rule under test. The
 * brands, types and modes are written as bare numbers, so a changed code shows up as a failing
 * row.
 */
import { expect, it } from 'vitest'
import type { MeterDetail } from '../api/detail'
import type { MeterKind } from '../codes'
import { marks } from '../marks'
import { meterOperations, obstacleTo, roadFor, type MeterOperation } from './operations'
import { amountProblem, outcomeText, rechargeBounds } from './recharge'

type Meter = Partial<MeterDetail>
/**
 * By default the meter is prepaid, supplying and in device mode (0); rows switch to platform mode
 * with 9. The cast hides absent fields: `overdraft` is undefined here, which makes a sum with it
 * NaN, so a row about the available balance has to set it.
 */
const meterWith = (more: Meter) =>
  ({
    brand: 1,
    status: 1,
    valveStatus: 1,
    paymentMode: 1,
    meterType: 1,
    runtimeMode: 0,
    priceMode: 0,
    surplusBalance: 5,
    ...more,
  }) as MeterDetail
/**
 * Direct connection without broadcast gives the link "bluetooth". The flags are spread last, so a
 * row can add to that or override it.
 */
const lumio = (type: number, flags: object = {}): Meter => ({
  brand: 99,
  type,
  extraParam: JSON.stringify({ supportBlueDirectCon: 1, ...flags }),
})

// The names stand in the order of the bar, so moving an entry in `offers` breaks these rows as
// well.
it.each<[MeterKind, Meter, string]>([
  ['electric', { runtimeMode: 9 }, '断电 充值电量 修改电费单价 清零 修改透支额度 调整付费模式 关联子表 解绑'],
  ['electric', { brand: 20 }, '断电 充值电量 修改电费单价 清零 解绑'],
  ['electric', { brand: 99, meterType: 2, paymentMode: 2 }, '断电 修改电费单价 解绑'],
  ['electric', { brand: 0, paymentMode: 2 }, '抄表 解绑'],
  [
    'electric',
    { brand: 19, runtimeMode: 9, valveStatus: 2, guaranteeDeadline: 2000 },
    '启动供电 充值电量 清零 关闭保电模式 解绑',
  ],
  [
    'electric',
    { brand: 4, isPubDevice: 1, isPubRoomPrepaid: 1, priceMode: 1 },
    '断电 修改电费单价 清零 调整付费模式 调整分摊模式 解绑',
  ],
  ['water', { brand: 4 }, '断水 充值水量 修改水费单价 修改透支额度 调整付费模式 清零 解绑'],
  ['water', { brand: 17, paymentMode: 2 }, '抄表 修改水费单价 解绑'],
])('offers the %s meter %j: %s', (kind, meter, names) => {
  // All marks are held, so permissions hide nothing and the conditions alone decide. The time is
  // 1000, which is why a `guaranteeDeadline` of 2000 still offers to end the guarantee.
  expect(
    meterOperations(kind, meterWith(meter), new Set(marks), 1000)
      .map(({ name }) => name)
      .join(' '),
  ).toBe(names)
})

// The last column is `ofRoom`. It turns the answer both ways: an offline meter of brand 3 may then
// be recharged if electric, but is refused if water. In the `powerOn` row -5 + 5 is 0, which is
// not enough.
it.each<[MeterOperation, MeterKind, Meter, string | undefined, boolean?]>([
  ['clear', 'electric', { brand: 3 }, '该设备不支持电表清零'],
  ['recharge', 'electric', { brand: 3, status: 2 }, '离线设备不支持该操作'],
  ['recharge', 'electric', { brand: 3, status: 2 }, undefined, true],
  ['powerOff', 'electric', { status: -1 }, '设备异常，请检查设备'],
  ['powerOff', 'electric', lumio(202, { isInitialized: 0 }), '请先初始化'],
  ['wifi', 'electric', lumio(202, { isInitialized: 0 }), undefined],
  ['powerOff', 'electric', { ...lumio(202), status: 2 }, undefined],
  ['powerOn', 'water', { brand: 99, surplusBalance: -5, overdraft: 5 }, '可用余额不足，请先充值'],
  ['paymentMode', 'electric', lumio(202), '此设备不支持切换付费模式'],
  ['unbind', 'electric', { isAssociate: 1 }, '请先解绑子表后再解绑主表'],
  ['read', 'water', { brand: 99, status: 2 }, undefined],
  ['read', 'water', { brand: 99, runtimeMode: 9, status: 2 }, '离线设备不支持该操作'],
  ['powerOn', 'water', { brand: 16 }, '该设备暂不支持启动供水'],
  ['recharge', 'water', { brand: 3 }, undefined],
  ['recharge', 'water', { brand: 3 }, '该设备暂不支持充值水量', true],
])('%s on the %s meter %j meets: %s', (type, kind, meter, text, ofRoom = false) => {
  // The obstacle has a single key, `notice` or `toast`. Taking its first value compares the text
  // and leaves open which of the two it was; no obstacle gives undefined.
  expect(Object.values(obstacleTo(type, kind, meterWith(meter), ofRoom) ?? {})[0]).toBe(text)
})

it.each<[MeterOperation, MeterKind, Meter, string]>([
  ['clear', 'electric', lumio(201), 'bluetooth'],
  ['clear', 'electric', lumio(202), 'ask'],
  ['clear', 'electric', { ...lumio(202), runtimeMode: 9 }, 'network'],
  ['paymentMode', 'electric', lumio(201), 'network'],
  ['paymentMode', 'electric', lumio(201, { supportBlueBroadcast: 1 }), 'ask'],
  ['paymentMode', 'electric', { ...lumio(202, { supportBlueBroadcast: 1 }), runtimeMode: 9 }, 'ask'],
  ['recharge', 'water', { ...lumio(302), status: 2 }, 'bluetooth'],
  ['recharge', 'water', { ...lumio(301), runtimeMode: 9 }, 'bluetooth'],
  ['powerOff', 'water', lumio(303), 'ask'],
  ['init', 'water', { ...lumio(301), runtimeMode: 9 }, 'bluetooth'],
])('%s reaches the %s meter %j by: %s', (type, kind, meter, road) => {
  expect(roadFor(type, kind, meterWith(meter))).toBe(road)
})

// Way 1 is money and way 2 a quantity. The last row shows that permission to take back isn't
// enough: a meter that is neither Lumio nor wide keeps the minimum of 0.01.
it.each<[MeterKind, Meter, number, boolean, number, number]>([
  ['electric', { runtimeMode: 9 }, 2, true, -999_999, 999_999],
  ['electric', { runtimeMode: 9 }, 1, false, 0.01, 9_999_999],
  ['electric', { brand: 99 }, 1, true, -9999, 9999],
  ['water', { brand: 1 }, 2, true, -999_999, 99_999],
  ['water', { brand: 31 }, 1, true, 0.01, 9999],
])('bounds a recharge of the %s meter %j', (kind, meter, chargeType, mayTakeBack, min, max) => {
  expect(rechargeBounds(kind, meterWith(meter), chargeType, mayTakeBack)).toEqual({ min, max })
})

// A calculated 0 and an unknown one differ: water accepts 0 as free of charge, but for a quantity
// it needs the cost to be known.
it.each<[MeterKind, number, number | undefined, number | undefined, string | undefined]>([
  ['electric', 1, 50, 0, '充值电量不能为0!'],
  ['water', 1, 50, 0, undefined],
  ['water', 1, 50, undefined, undefined],
  ['water', 2, 50, undefined, '充值金额不能为0!'],
  ['water', 2, undefined, undefined, '请输入充值水量!'],
])('checks a recharge of %s by way %i: %j that comes to %j', (kind, chargeType, typed, calculated, problem) => {
  expect(amountProblem(kind, meterWith({}), chargeType, typed, calculated)).toBe(problem)
})

it('says how much a recharge buys only where the price is known', () => {
  const buys = (brand: number, amount?: number) => outcomeText('water', meterWith({ brand }), 1, amount)
  // Brand 20 has its price kept by the vendor, so even a known amount gives no text; the last call
  // has no amount at all.
  expect([buys(1, 12.5), buys(20, 0), buys(1)]).toEqual(['可充水量 12.5吨', undefined, undefined])
})
