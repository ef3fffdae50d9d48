import { isRequired, type FieldSetting } from '@/core/fieldConfig'
import type { MeterLine, PropertyDelivery } from '../api'
import { MeterName, NOT_SMART, type ValueType } from '../codes'
import { metersOf, toRecord } from './record'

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

export const needsReading = (line: MeterLine, config: DeliveryConfig | undefined): boolean =>
  isRequired(settingOf(line, config))

/** The meters without a reading that the company requires, kind by kind. */
export const missingMeters = (record: PropertyDelivery, config: DeliveryConfig | undefined): MeterLine[] =>
  Object.keys(settingKeys).flatMap(name =>
    metersOf(record).filter(line => line.name === name && line.value === undefined && needsReading(line, config)),
  )

/** Meters that are read by hand begin with what the company has set for their kind, once it has set electricity. */
export function withDefaultReadings(record: PropertyDelivery, config: DeliveryConfig | undefined): PropertyDelivery {
  if (!config?.electMeter) return record
  // In a new record, 0 stands for a meter that nobody has read.
  const isRead = ({ value }: MeterLine) => Boolean(value) || (value === 0 && Boolean(record.id))
  function preset(line: MeterLine): MeterLine {
    const setting = settingOf(line, config)
    if (!setting || line.brand !== NOT_SMART || line.meterId || isRead(line)) return line
    const value = (setting.value ?? '') === '' ? undefined : Number(setting.value)
    return { ...line, valueType: setting.valueType ?? line.valueType, value, disabledFul: value !== undefined }
  }
  return toRecord({
    ...record,
    roomEnergyDeliveryList: record.roomEnergyDeliveryList.map(preset),
    pubEnergyDeliveryList: record.pubEnergyDeliveryList.map(preset),
  })
}
