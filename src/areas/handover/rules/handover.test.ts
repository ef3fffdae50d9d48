/*
 * Pins down the rules of handover lines, records and settings with plain objects. Most records are
 * built with toRecord, so their values go through the same conversion to numbers as those of a
 * reply.
 */
import { expect, it } from 'vitest'
import type { GoodsLine, MeterLine } from '../api'
import { missingMeters, withDefaultReadings } from './configuration'
import { damageText, isGoodsComplete, isMeterComplete, valueText } from './lines'
import { isBlank, toDeliveryForm, toMoveInForm, toRecord } from './record'

const photo = (id: string) => ({ id, origin: id })
/**
 * Brand 0 is falsy, so these meters count as read by hand, and without a value they are unread.
 */
const meter = (name: string, more: Partial<MeterLine> = {}): MeterLine => ({ name, brand: 0, valueType: 2, ...more })

// One remark is judged twice, as goods and as a meter. The two part at 0: a count of 0 leaves
// remarked goods incomplete, while a reading of 0 completes a meter.
it.each<[Partial<GoodsLine>, boolean, boolean]>([
  [{}, true, true],
  [{ comment: '划痕' }, false, false],
  [{ fileDTOList: [photo('a')], value: 0 }, false, true],
  [{ fileDTOList: [photo('a')], value: 1 }, true, true],
  [{ isDamage: 1, value: 0 }, false, true],
])('wants a value where something is remarked: %j', (line, asGoods, asMeter) => {
  expect([isGoodsComplete({ name: '床', ...line }), isMeterComplete(meter('电表', line))]).toEqual([asGoods, asMeter])
})

it('writes values with their units, and damages', () => {
  const lines = [meter('电表', { value: 125 }), meter('燃气表', { value: 0, valueType: 3 }), meter('中水表')]
  expect(lines.map(valueText)).toEqual(['125度', '0元', '-'])
  // The damages are in fen, so 1050 is written as 10.5. Without a damage level the line counts as
  // one to repair.
  expect(damageText({ name: '床', isDamage: 1, renterDamages: 1050 })).toBe('有损坏（需维修; 维修费10.5元）')
})

it.each<[string, Parameters<typeof toRecord>[0], boolean[]]>([
  ['no line', {}, [true, true, true, true]],
  ['goods that nobody counted', { roomGoodsDeliveryList: [{ name: '床', value: 0 }] }, [false, true, true, true]],
  ['a meter that nobody read', { roomEnergyDeliveryList: [meter('电表')] }, [false, false, true, true]],
  [
    "a meter's account",
    { roomEnergyDeliveryList: [meter('电表', { accountNumber: '1' })] },
    [false, false, false, true],
  ],
  [
    'a new meter that was looked at',
    { roomEnergyDeliveryList: [meter('电表', { value: 0, comment: '新表' })] },
    [false, false, false, false],
  ],
  ['a photo', { fileDTOList: [photo('a')] }, [false, false, false, false]],
])('tells whether anything was handed over: %s', (_what, reply, expected) => {
  // The order has to match the four columns of expected values above.
  const looks = ['checkIn', 'tenantContract', 'ownerContract', 'digest'] as const
  expect(looks.map(look => isBlank(toRecord(reply), look))).toEqual(expected)
})

it('names removed photos, also the last of a line, and cuts brands to the count', () => {
  const chair = { name: '椅子', value: 2, brandList: ['甲', '乙', '丙'], modelList: ['A'], picList: ['x'] }
  const loaded = toRecord({ roomGoodsDeliveryList: [chair], fileDTOList: [photo('a'), photo('b')] })
  // Photo a is gone and c is new since loading, so only a may be named as removed.
  const record = { ...loaded, fileDTOList: [photo('b'), photo('c')] }
  expect(toDeliveryForm(record, { loaded })).toMatchObject({
    fileIds: ['b', 'c'],
    rmFileIds: ['a'],
    roomGoodsDeliveryList: [{ brandList: ['甲', '乙'], modelList: ['A'], fileIds: [], rmFileIds: ['x'], sort: 0 }],
  })
  // The record that a copy was made from keeps its photos, and all that it knows of its goods.
  const copied = toMoveInForm(record, { isOwn: false }).roomGoodsDeliveryList![0]!
  // With isOwn false the form is a copy: the third brand stays although the count is 2, and x
  // isn't named as removed.
  expect([copied.brandList, copied.rmFileIds]).toEqual([chair.brandList, undefined])
})

it('presets only the meters that are read by hand, and requires these and the first smart one of a kind', () => {
  // The water setting "0.0" becomes the reading 0, so that meter isn't missing later.
  const config = { electMeter: { required: 1 }, waterMeter: { required: 1, value: '0.0' }, gasMeter: { required: 1 } }
  const smart = meter('电表', { meterId: 'm', brand: 3 })
  const template = toRecord({
    roomEnergyDeliveryList: [meter('燃气表'), smart, smart, meter('水表'), meter('燃气表')],
    pubEnergyDeliveryList: [meter('电表', { value: 0 })],
  })
  const record = withDefaultReadings(template, config)
  // The public meter's 0 isn't taken for a reading, as the record has no id. Electricity has no
  // default, so that 0 becomes undefined and the meter turns up among the missing.
  expect(record.roomEnergyDeliveryList.map(line => line.value)).toEqual([undefined, undefined, undefined, 0, undefined])
  expect(missingMeters(record, config).map(line => line.name)).toEqual(['电表', '电表', '燃气表', '燃气表'])
  // Without a setting for electricity, the very same object comes back.
  expect(withDefaultReadings(template, { waterMeter: config.waterMeter })).toBe(template)
})
