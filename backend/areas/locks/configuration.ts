import { on, type Configuration } from '../../core/companySettings'

export const configuration: Configuration = {
  decisions: { DOOR_LOCK_LOW_BATTERY_WARNING: on(20) },
}
