import { DeviceType } from '@/areas/meters/rules/decisions'
import { on, type Configuration } from '../../core/companySettings'

export const configuration: Configuration = {
  decisions: { ELECTRIC_METER_PUB_AREA_FEE_UNDERTAKER: on({ undertaker: '2', allocationRule: 'dayApportion' }) },
  departments: {
    // The shop in Binjiang bills every recharge of electricity; the one in Shanghai wants the money first.
    d112: { decisions: { ELECTRIC_METER_RECHARGE_SELECT_GEN_BILL: on({ yesValue: 1, yesBillValue: 1 }) } },
    d113: { decisions: { SMART_DEVICES_RECHARGE_COST_SYNC: on({ list: Object.values(DeviceType), offlinePay: 1 }) } },
  },
}
