import { PwdType } from '@/areas/locks/codes'
import { on, type Configuration } from '../../core/companySettings'

const bothWays = { pwdTypeList: [PwdType.temporary, PwdType.bluetooth] }

export const configuration: Configuration = {
  decisions: {
    DOOR_LOCK_LOW_BATTERY_WARNING: on(20),
    WORK_ORDER_LOCK_GET_PASSWORD: on(bothWays),
    HOUSE_INSPECTION_LOCK_GET_PASSWORD: on(bothWays),
  },
}
