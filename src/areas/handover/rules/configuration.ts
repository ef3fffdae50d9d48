import { isRequired, type FieldSetting } from '@/core/fieldConfig'
import type { MeterLine, PropertyDelivery } from '../api'
import { MeterName, type ValueType } from '../codes'
import { meterLists, toRecord } from './record'

const settingKeys = {
  [MeterName.electric]: 'electMeter',
  [MeterName.water]: 'waterMeter',
  [MeterName.gas]: 'gasMeter',
  [MeterName.reclaimedWater]: 'middleWaterMeter',
  [MeterName.hotWater]: 'hotWaterMeter',
} as const

interface MeterSetting extends FieldSetting {
  valueType?: ValueType
  value?: number | string
}

/** The entry `deliveryConfig` of a form's field settings. */
export type DeliveryConfig = FieldSetting & {
  /** 1: photos come from the camera only. */
  scenePic?: number
} & { [Key in (typeof settingKeys)[MeterName]]?: MeterSetting }

const settingOf = ({ name }: MeterLine, config: DeliveryConfig = {}): MeterSetting | undefined =>
  config[settingKeys[name as MeterName]]

/**
 * The meters that the company wants read. Whoever hands over reads the others by hand; of several smart ones of a kind
 * that hang in the same place, the first will do.
 */
export const requiredMeters = (record: PropertyDelivery, config: DeliveryConfig | undefined): MeterLine[] =>
  meterLists.flatMap(list =>
    record[list].filter(
      (line, index, lines) =>
        isRequired(settingOf(line, config)) &&
        (!line.brand || lines.findIndex(({ name }) => name === line.name) === index),
    ),
  )

/** Those of them without a reading, kind by kind. */
export function missingMeters(record: PropertyDelivery, config: DeliveryConfig | undefined): MeterLine[] {
  const missing = requiredMeters(record, config).filter(({ value }) => value === undefined)
  return Object.keys(settingKeys).flatMap(name => missing.filter(line => line.name === name))
}

/** Meters that are read by hand begin with what the company has set for their kind, once it has set electricity. */
export function withDefaultReadings(record: PropertyDelivery, config: DeliveryConfig | undefined): PropertyDelivery {
  if (!config?.electMeter) return record
  // In a new record, 0 stands for a meter that nobody has read.
  const isRead = ({ value }: MeterLine) => Boolean(value) || (value === 0 && Boolean(record.id))
  function preset(line: MeterLine): MeterLine {
    const setting = settingOf(line, config)
    if (!setting || line.brand || line.meterId || isRead(line)) return line
    const value = (setting.value ?? '') === '' ? undefined : Number(setting.value)
    return { ...line, valueType: setting.valueType ?? line.valueType, value, disabledFul: value !== undefined }
  }
  return toRecord({
    ...record,
    roomEnergyDeliveryList: record.roomEnergyDeliveryList.map(preset),
    pubEnergyDeliveryList: record.pubEnergyDeliveryList.map(preset),
  })
}
