import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'

declare module '@/core/navigation' {
  interface Screens {
    'pages/smartDoorLock/index': Plain
    'pages/plugin/smartDoorLockDetail': { query: { id: string; houseId?: string } & FromMessage }
    'pages/smartDoorLock/singleBinding': {
      query: { houseId: string; fullAddress: string; isBatch?: boolean | number; source?: string }
    }
    'pages/smartDoorLock/addAuthorization': {
      query: { houseId: string; housePid: string; fullAddress: string; houseType: number }
    }
  }
}
