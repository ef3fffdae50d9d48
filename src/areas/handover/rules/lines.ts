/*
 * Decides for single lines what they are, how they are written and whether they are complete.
 * Meters are told from goods by name alone, and the value type then chooses between a meter's
 * physical unit and money.
 */
import { formatYuan } from '@/core/money'
import type { GoodsLine, HandoverLine, MeterLine } from '../api'
import { DamageLevel, MeterName, NOT_SMART, ValueType } from '../codes'

const valueTypeNames: Record<ValueType, string> = {
  [ValueType.balance]: '余数',
  [ValueType.reading]: '底数',
  [ValueType.amount]: '金额',
  [ValueType.count]: '数量',
}

/**
 * Its keys also serve isMeter: a name missing here is treated as goods and loses its unit.
 */
const units: Record<string, string> = {
  [MeterName.electric]: '度',
  [MeterName.water]: '吨',
  [MeterName.hotWater]: '吨',
  [MeterName.reclaimedWater]: '吨',
  [MeterName.gas]: 'm³',
}

export const valueTypeName = (code: ValueType | undefined): string => (code && valueTypeNames[code]) || '-'

export const meterValueTypes = [ValueType.balance, ValueType.reading, ValueType.amount].map(id => ({
  id,
  name: valueTypeNames[id],
}))

export const isMeter = (line: HandoverLine): line is MeterLine => Object.hasOwn(units, line.name)
/**
 * Both are needed: a meter id, and a brand other than NOT_SMART.
 */
export const isSmart = (line: MeterLine): boolean => Boolean(line.meterId) && line.brand !== NOT_SMART

export function unitOf({ name, valueType }: MeterLine): string {
  if (!valueType) return ''
  // Type amount gives 元 whatever the meter, so a gas reading of 0 is written "0元".
  return valueType === ValueType.balance || valueType === ValueType.reading ? (units[name] ?? '') : '元'
}

/** "125度" for a meter, "2" for goods. */
export const valueText = (line: HandoverLine): string =>
  line.value === undefined ? '-' : `${line.value}${isMeter(line) ? unitOf(line) : ''}`

/**
 * A missing level, or 0, falls back to repair and so needs no compensation.
 */
export const needsCompensation = ({ damageLevel }: GoodsLine): boolean =>
  (damageLevel || DamageLevel.repair) !== DamageLevel.repair

export function damageText(line: GoodsLine): string {
  if (!line.isDamage) return '无损坏'
  const [need, fee] = needsCompensation(line) ? ['需赔偿', '赔偿费'] : ['需维修', '维修费']
  return `有损坏（${need}; ${fee}${formatYuan(line.renterDamages ?? 0)}）`
}

export const hasNotes = ({ comment, fileDTOList }: HandoverLine): boolean => Boolean(comment || fileDTOList?.length)

/** Whatever is remarked on has to be there: goods with a count, a meter with a reading, which may be 0. */
export const isGoodsComplete = (line: GoodsLine): boolean => Boolean(line.value) || !(hasNotes(line) || line.isDamage)
/**
 * Compared with undefined because 0 is a real reading.
 */
export const isMeterComplete = (line: MeterLine): boolean => line.value !== undefined || !hasNotes(line)
